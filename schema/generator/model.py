"""What a schema holds, as the parser delivers it and the emitters read it."""

from __future__ import annotations

from dataclasses import dataclass, field
from pathlib import Path

INTEGER_BITS = {"int8": 8, "int16": 16, "int32": 32, "int64": 64}
SEQUENCES = ("list", "vector", "set")
DEFAULT_PRIORITY = 1
DEFAULT_MAX_SIZE = 65535


@dataclass(frozen=True)
class Place:
    """A line of a schema file."""

    path: Path
    line: int

    def __str__(self):
        return f"{self.path}:{self.line}"


class SchemaError(Exception):
    """A mistake in a schema file; reads like a compiler's error."""

    def __init__(self, place: Place, text: str):
        super().__init__(f"{place}: error: {text}")


@dataclass
class Type:
    """A scalar or record (by its name), or "list", "vector", "set", "map" or "array" of `arguments`."""

    name: str
    arguments: tuple[Type, ...] = ()
    length: int = 0  # of an array
    record: Record | None = field(default=None, repr=False, compare=False)  # what a record's name resolved to

    @property
    def is_integer(self):
        return self.name in INTEGER_BITS

    @property
    def is_container(self):
        return bool(self.arguments)

    @property
    def element(self):
        """What a container holds; of a map, the value."""
        return self.arguments[-1]

    def leaves(self):
        return self.arguments or (self,)

    def __str__(self):
        if self.name == "array":
            return f"{self.element}[{self.length}]"
        return f"{self.name}<{','.join(map(str, self.arguments))}>" if self.arguments else self.name


@dataclass(frozen=True)
class Check:
    """`subject` ("", "len", "element", "key" or "value") must meet every (operator, number) of `bounds`."""

    subject: str
    bounds: tuple[tuple[str, int], ...]


@dataclass
class Field:
    name: str
    type: Type
    place: Place
    checks: list[Check] = field(default_factory=list)
    default: int | None = None
    comment: str = ""


@dataclass
class Constant:
    name: str
    value: int
    place: Place
    comment: str = ""


@dataclass(eq=False)
class Declaration:
    name: str
    namespace: tuple[str, ...]  # below kestal::gsp
    module: Module = field(repr=False)
    place: Place
    comment: str = ""
    fields: list[Field] = field(default_factory=list)

    @property
    def path(self):
        """The name as another module writes it: "item::fashion::CBuy"."""
        return "::".join((*self.namespace, self.name))

    @property
    def cpp_name(self):
        return f"kestal::gsp::{self.path}"

    @property
    def carried(self):
        """The records that the fields hold, alone or in containers."""
        return [leaf.record for field in self.fields for leaf in field.type.leaves() if leaf.record]


@dataclass(eq=False)
class Record(Declaration):
    constants: list[Constant] = field(default_factory=list)
    script: bool = False


@dataclass(eq=False)
class Message(Declaration):
    constants: list[Constant] = field(default_factory=list)
    script: bool = False
    number: int = 0
    priority: int = DEFAULT_PRIORITY
    max_size: int = DEFAULT_MAX_SIZE


@dataclass(eq=False)
class Table(Declaration):
    index: str | None = None  # the field of a second index, beside the id
    first: int | None = None  # the position among the tables that are needed first


@dataclass(eq=False)
class Module:
    """One schema file. Its name, the file's, also names what is generated from it."""

    name: str
    path: Path
    declarations: list[Declaration] = field(default_factory=list)

    def of_kind(self, kind):
        return [declaration for declaration in self.declarations if isinstance(declaration, kind)]

    @property
    def messages(self):
        return self.of_kind(Message)

    @property
    def records(self):
        return self.of_kind(Record)

    @property
    def tables(self):
        return self.of_kind(Table)


@dataclass
class Schema:
    modules: list[Module]

    @property
    def declarations(self):
        return [declaration for module in self.modules for declaration in module.declarations]

    @property
    def messages(self):
        return [message for module in self.modules for message in module.messages]

    @property
    def records(self):
        return [record for module in self.modules for record in module.records]

    @property
    def tables(self):
        return [table for module in self.modules for table in module.tables]
