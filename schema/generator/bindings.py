"""Emits what scripts see of the schema: for each module a tolua++ description of its tables and of the messages and
records marked `script`, and one source that binds the containers in their fields."""

from . import classes, tables
from .messages import records_header
from .model import Message, Table
from .output import in_namespaces, indented, notice

# getAllID fills one of these, whether or not a field has the type.
ID_LIST = "std::vector<int>"


def emit(schema):
    visible = [declaration for declaration in schema.records + schema.messages if declaration.script]
    for name in sorted({module.name for module in schema.modules}):
        own = [declaration for declaration in visible + schema.tables if declaration.module.name == name]
        yield f"{name}.pkg", [
            notice(), *sorted({f'$#include "{header(declaration)}"' for declaration in own}),
            "$template <class T> static T copyOf(const T* message) { return *message; }",
            *(f"$template <> constexpr bool script::kOutlivesScripts<{table.cpp_name}{suffix}> = true;"
              for table in own if isinstance(table, Table) for suffix in ("", "Table")),
            *description(own),
        ]
    yield "containers.cpp", containers_source(visible, schema.tables)


def header(declaration):
    return f"{'config' if isinstance(declaration, Table) else 'protocol'}/{declaration.module.name}.h"


def lines_of(declaration):
    return table_lines(declaration) if isinstance(declaration, Table) else class_lines(declaration)


def description(declarations):
    """tolua++ knows no "namespace a::b", so each level is opened by itself."""
    for line in in_namespaces(declarations, lines_of):
        if line.startswith("namespace "):
            names = line.split()[1].split("::")
            yield from (f"namespace {name} {{" for name in names)
        elif line.startswith("} // namespace"):
            yield from ["}"] * len(names)
        else:
            yield line


def wire_type(field_type):
    """Scripts know a class by the spelling of its name, so it must be the one that the tables use."""
    return classes.cpp_type(field_type).replace("int32_t", "int").replace(", ", ",")


def table_type(field_type):
    return "int64_t" if field_type.name == "int64" else tables.cpp_type(field_type)


def parameter(field):
    by_value = not (field.type.is_container or field.type.record or field.type.name == "octets")
    return f"{wire_type(field.type)} {field.name}" if by_value else f"const {wire_type(field.type)}& {field.name}"


def class_lines(declaration):
    name, is_message = declaration.name, isinstance(declaration, Message)
    constants = ["PROTOCOL_TYPE"] * is_message + [constant.name for constant in declaration.constants]
    members = ["enum {", *indented(f"{constant}," for constant in constants), "};"] if constants else []
    members += [f"{wire_type(field.type)} {field.name};" for field in declaration.fields]
    if classes.has_field_constructor(declaration):  # the first, since its errors are told when none fits
        members.append(f"{name}({', '.join(map(parameter, declaration.fields))});")
    members += [f"{name}();", f"~{name}();", "bool _validator_() const;"]
    if classes.is_ordered(declaration):
        members.append(f"bool operator<(const {declaration.cpp_name}& other) const;")
    if is_message:
        members.append(f"tolua_outside {declaration.cpp_name} copyOf @ Clone() const;")
    return [f"class {name} : public {'aio::Protocol' if is_message else 'GNET::Marshal'} {{", *indented(members), "};"]


def table_lines(table):
    row = f"const {table.cpp_name}&"
    fields = [f"tolua_readonly const {table_type(field.type)} {field.name};" for field in table.fields]
    lookups = [f"{row} getRecorder(int id) const;", f"void getAllID({ID_LIST}& ids) const;", "int getSize() const;"]
    if table.index:
        lookups.append(f"{row} {tables.index_lookup(table)}({table_type(tables.index_field(table).type)} key) const;")
    return [f"class {table.name} {{", *indented(fields), "};",
            f"class {table.name}Table {{", *indented(lookups), "};",
            f"{table.cpp_name}Table& {tables.accessor(table)}();"]


def containers_source(visible, all_tables):
    containers = {}  # by the name that scripts know: the C++ type, and the name of the class it holds, if any
    for field_type in (field.type for declaration in visible for field in declaration.fields):
        if field_type.is_container:
            containers[wire_type(field_type)] = classes.cpp_type(field_type), wire_type(field_type.element)
    for field_type in (field.type for table in all_tables for field in table.fields):
        if field_type.is_container:
            containers[table_type(field_type)] = tables.cpp_type(field_type), table_type(field_type.element)
    containers[ID_LIST] = ID_LIST, "int"
    calls = [f'script::ContainerBinding<{cpp_type}>::open(state, "{name}", "{element}");'
             for name, (cpp_type, element) in sorted(containers.items())]
    includes = {f'#include "{records_header(record.module)}"' for owner in visible for record in owner.carried}
    return [notice(), '#include "script/containers.h"', *sorted(includes), "",
            *(f"#include <{name}>" for name in ("list", "map", "set", "vector")), "",
            "void openContainerBindings(lua_State* state)", "{", *indented(calls), "}"]
