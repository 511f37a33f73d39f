"""Reads the lines of one schema file. Whether they make sense together is for `resolver` to say."""

import re
from pathlib import Path

from .model import SEQUENCES, Check, Constant, Field, Message, Module, Place, Record, SchemaError, Table, Type

NAME = r"[A-Za-z_]\w*"
PATH = rf"(?:::)?{NAME}(?:::{NAME})*"
NUMBER = r"-?(?:0x[0-9A-Fa-f]+|0|[1-9]\d*)"

KINDS = {"message": Message, "record": Record, "table": Table}
ARGUMENT_COUNTS = {**dict.fromkeys(SEQUENCES, 1), "map": 2}


def expect(pattern, text, what, place):
    match = re.fullmatch(pattern, text, re.ASCII)
    if not match:
        raise SchemaError(place, f"expected {what}, found '{text}'" if text else f"expected {what}")
    return match


def parse_name(text, place):
    return expect(NAME, text, "a name", place)[0]


def parse_number(text, place):
    return int(expect(NUMBER, text, "a number", place)[0], 0)


def parse_type(text, place):
    pattern = rf"({PATH})(?:<({PATH}(?:,{PATH})*)>|\[([1-9]\d*)\])?"
    name, arguments, length = expect(pattern, text, "a type", place).groups()
    if length:
        return Type("array", (Type(name),), int(length))
    arguments = arguments.split(",") if arguments else []
    wanted = ARGUMENT_COUNTS.get(name, 0)
    if len(arguments) != wanted:
        raise SchemaError(place, f"'{name}' takes {wanted} type argument(s), not {len(arguments)}")
    return Type(name, tuple(map(Type, arguments)))


def parse_check(text, place):
    pattern = rf"(?:(len|element|key|value) )?(?:([<>]=?) ?({NUMBER})|({NUMBER})\.\.({NUMBER}))"
    subject, operator, limit, low, high = expect(pattern, text, "a check such as '> 0' or '0..3'", place).groups()
    if operator:
        return Check(subject or "", ((operator, int(limit, 0)),))
    if int(low, 0) > int(high, 0):
        raise SchemaError(place, f"the range {low}..{high} is empty")
    return Check(subject or "", ((">=", int(low, 0)), ("<=", int(high, 0))))


def parse_field(words, place, comment):
    name, type_text, *rest = [*words, ""] if len(words) == 1 else words
    field = Field(parse_name(name, place), parse_type(type_text, place), place, comment=comment)
    if rest[-2:-1] == ["="]:
        field.default = parse_number(rest[-1], place)
        rest = rest[:-2]
    if rest:
        field.checks = [parse_check(check.strip(), place) for check in " ".join(rest).split(",")]
    return field


def parse_constants(words, place, comment):
    pairs = [expect(rf"({NAME})=({NUMBER})", word, "NAME=number", place).groups() for word in words or [""]]
    return [Constant(name, int(value, 0), place, comment) for name, value in pairs]


# The words that may follow a declaration's name: the attribute each sets, and the reader of its value if it has one.
OPTIONS = {
    Message: {"prior": ("priority", parse_number), "max": ("max_size", parse_number), "script": ("script", None)},
    Record: {"script": ("script", None)},
    Table: {"index": ("index", parse_name), "first": ("first", parse_number)},
}


class FileParser:
    def __init__(self, path):
        self.module = Module(path.stem, path)
        self.namespace = None
        self.declaration = None

    def parse(self, text):
        comments = []  # those directly above a line belong to it, like the one at its end
        for number, line in enumerate(text.splitlines(), 1):
            code, has_comment, comment = line.partition("#")
            if has_comment:
                comments.append(comment.strip())
            if code.strip():
                parse_line = self.parse_member if code[0].isspace() else self.parse_heading
                parse_line(code.split(), Place(self.module.path, number), " ".join(comments))
            if code.strip() or not has_comment:
                comments = []
        return self.module

    def parse_heading(self, words, place, comment):
        keyword, *words = words
        if keyword == "module":
            path = expect(rf"({NAME}(::{NAME})*)?", " ".join(words), "a module's name", place)[0]
            self.namespace = tuple(path.split("::")) if path else ()
            self.declaration = None
        elif keyword not in KINDS:
            raise SchemaError(place, f"expected 'module', 'message', 'record' or 'table', found '{keyword}'")
        elif self.namespace is None:
            raise SchemaError(place, f"a 'module' line must come before the first {keyword}")
        else:
            self.parse_declaration(KINDS[keyword], iter(words), place, comment)

    def parse_declaration(self, kind, words, place, comment):
        declaration = kind(parse_name(next(words, ""), place), self.namespace, self.module, place, comment)
        if kind is Message:
            declaration.number = parse_number(next(words, ""), place)
        for word in words:
            if word not in OPTIONS[kind]:
                raise SchemaError(place, f"expected one of {', '.join(OPTIONS[kind])}, found '{word}'")
            attribute, parse_value = OPTIONS[kind][word]
            setattr(declaration, attribute, parse_value(next(words, ""), place) if parse_value else True)
        self.module.declarations.append(declaration)
        self.declaration = declaration

    def parse_member(self, words, place, comment):
        if self.declaration is None:
            raise SchemaError(place, "an indented line must follow a message, record or table")
        if words[0] != "const":
            self.declaration.fields.append(parse_field(words, place, comment))
        elif isinstance(self.declaration, Table):
            raise SchemaError(place, "a table has no constants")
        else:
            self.declaration.constants += parse_constants(words[1:], place, comment)


def parse_file(path: Path) -> Module:
    return FileParser(path).parse(path.read_text(encoding="utf-8"))
