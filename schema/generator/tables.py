"""Writes the C++ of the configuration tables: a record, a table class and an accessor for each."""

from .output import doc_comment, in_namespaces, indented, notice

GROUP_COUNT = 10
GROUP_SIZE = 27

# A 64-bit field is a long long, because the file streams store a long in four bytes.
SCALARS = {"int32": "int", "int64": "long long", "bool": "bool", "double": "double", "wstring": "std::wstring"}


def cpp_type(field_type):
    return f"std::vector<{cpp_type(field_type.element)}>" if field_type.is_container else SCALARS[field_type.name]


def table_name(table):
    """What the table's files are called, without their ending."""
    return table.cpp_name.replace("::", ".")


def accessor(table):
    return f"Get{table.name}TableInstance"


def index_field(table):
    return next(field for field in table.fields if field.name == table.index)


def index_lookup(table):
    return f"getRecorderBy{table.index[0].upper()}{table.index[1:]}"


def groups_of(tables):
    """The tables marked `first` are group 0; the others fill the further groups in the order of their names."""
    first = sorted((table for table in tables if table.first), key=lambda table: table.first)
    rest = sorted((table for table in tables if not table.first), key=table_name)
    groups = [first] + [[] for _ in range(1, GROUP_COUNT)]
    for position, table in enumerate(rest):
        groups[min(1 + position // GROUP_SIZE, GROUP_COUNT - 1)].append(table)
    return groups


def member(field):
    comment = f" ///< {field.comment}" if field.comment else ""
    return f"{cpp_type(field.type)} {field.name}{{}};{comment}"


def declaration(table):
    name = table.name
    base, lookups = f"Table<{name}>", []
    if table.index:
        key = cpp_type(index_field(table).type)
        base = f"IndexedTable<{name}, {key}, &{name}::{table.index}>"
        lookups = [f"const {name}& {index_lookup(table)}(const {key}& key) const {{ return getRecorderByKey(key); }}"]
    constructor = base.partition("<")[0]
    return [
        *doc_comment(table.comment),
        f"struct {name} {{",
        *indented([*map(member, table.fields), "", "void visitFields(XMLCONFIG::FieldVisitor& visit);"]),
        "};",
        f"class {name}Table : public XMLCONFIG::{base} {{",
        "public:",
        *indented([f"using {constructor}::{constructor};", *lookups]),
        "};",
        f"{name}Table& {accessor(table)}();",
    ]


def definition(table, group):
    name = table.name
    return [
        f"void {name}::visitFields(XMLCONFIG::FieldVisitor& visit)",
        "{",
        *indented(f'visit(L"{field.name}", this->{field.name});' for field in table.fields),
        "}",
        f"{name}Table& {accessor(table)}()",
        "{",
        *indented([
            f'static {name}Table table(L"{table_name(table)}", {group});',
            "table.loadIfEmpty();",
            "return table;",
        ]),
        "}",
    ]


def group_files(schema, groups):
    signatures = [
        (f"void InitializeTableInstances{group}(CConfigManager& manager)", f"manager.openGroup({group});",
         f"void UninitializeTableInstances{group}()", f"closeGroup({group});")
        for group in range(GROUP_COUNT)
    ]
    yield "table_groups.h", [
        notice(), "#pragma once", "", '#include "config/framework/manager.h"', "", "namespace XMLCONFIG {", "",
        *(f"{initialize};\n{uninitialize};" for initialize, _, uninitialize, _ in signatures), "",
        "/// Every table, group by group; each is loaded as by its accessor.",
        "std::vector<TableBase*> allTables();", "",
        "} // namespace XMLCONFIG",
    ]
    yield "table_groups.cpp", [
        notice(), '#include "config/table_groups.h"', "",
        *(f'#include "config/{module.name}.h"' for module in schema.modules), "", "namespace XMLCONFIG {", "",
        *("{} {{ {} }}\n{} {{ {} }}".format(*signature) for signature in signatures), "",
        "std::vector<TableBase*> allTables()", "{",
        *indented([
            "return {",
            *indented(f"&kestal::gsp::{'::'.join((*table.namespace, accessor(table)))}(),"
                      for group in groups for table in group),
            "};",
        ]),
        "}", "", "} // namespace XMLCONFIG",
    ]


def emit(schema):
    groups = groups_of(schema.tables)
    group_of = {table: number for number, group in enumerate(groups) for table in group}
    for module in schema.modules:
        yield f"{module.name}.h", [
            notice(module), "#pragma once", "", '#include "config/framework/table.h"',
            *in_namespaces(module.tables, declaration),
        ]
        yield f"{module.name}.cpp", [
            notice(module), f'#include "config/{module.name}.h"',
            *in_namespaces(module.tables, lambda table: definition(table, group_of[table])),
        ]
    yield from group_files(schema, groups)
