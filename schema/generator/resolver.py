"""Joins the files of a schema: finds the records that fields name, and refuses what makes no sense."""

from pathlib import Path

from .model import INTEGER_BITS, Record, Schema, SchemaError, Table
from .parser import parse_file

WIRE_SCALARS = {*INTEGER_BITS, "float", "octets", "wstring"}
TABLE_ELEMENTS = {"int32", "int64", "double", "wstring"}
TABLE_TYPES = {"bool", *TABLE_ELEMENTS, *(f"list<{element}>" for element in TABLE_ELEMENTS)}


def load(*folders: Path) -> Schema:
    """The schema of every .schema file in the folders; raises SchemaError at the first mistake."""
    schema = Schema([parse_file(path) for folder in folders for path in sorted(folder.glob("[!.]*.schema"))])
    refuse_repeats(schema.declarations, lambda declaration: f"the name '{declaration.path}'")
    refuse_repeats(schema.messages, lambda message: f"the type number 0x{message.number:X}")
    records = {record.path: record for record in schema.records}
    for declaration in schema.declarations:
        if isinstance(declaration, Table):
            check_table(declaration)
        else:
            resolve_fields(declaration, records)
    for declaration in schema.records + schema.messages:
        check_carried(declaration, [declaration])
    return schema


def refuse_repeats(items, describe):
    places = {}
    for item in items:
        description = describe(item)
        if description in places:
            raise SchemaError(item.place, f"{description} is already used at {places[description]}")
        places[description] = item.place


def check_table(table):
    refuse_repeats(table.fields, lambda field: f"the name '{field.name}'")
    for field in table.fields:
        if str(field.type) not in TABLE_TYPES:
            raise SchemaError(field.place, f"a table cannot hold '{field.type}'")
        if field.checks or field.default is not None:
            raise SchemaError(field.place, "a table's field has neither checks nor a default value")
    if [(field.name, field.type.name) for field in table.fields[:1]] != [("id", "int32")]:
        raise SchemaError(table.place, "a table's first field must be 'id int32'")
    if table.index and table.index not in (field.name for field in table.fields):
        raise SchemaError(table.place, f"the index '{table.index}' is no field of the table")


def resolve_fields(declaration, records):
    refuse_repeats(declaration.constants + declaration.fields, lambda member: f"the name '{member.name}'")
    for constant in declaration.constants:
        check_fits(constant.value, "int32", constant.place)
    for field in declaration.fields:
        for leaf in field.type.leaves():
            if leaf.name not in WIRE_SCALARS:
                leaf.record = find_record(leaf.name, declaration.namespace, records, field.place)
        if field.type.name in ("set", "map") and not field.type.arguments[0].is_integer:
            raise SchemaError(field.place, f"the key of '{field.type}' must be an integer")
        if field.default is not None:
            check_fits(field.default, field.type.name, field.place)
        for check in field.checks:
            check_applies(check, field)


def check_carried(declaration, carriers):
    for record in declaration.carried:
        if record in carriers:
            raise SchemaError(record.place, f"'{record.path}' holds itself")
        if declaration.script and not record.script:
            raise SchemaError(declaration.place, f"scripts need '{record.path}' too: mark it 'script'")
        check_carried(record, [*carriers, record])


def find_record(name, namespace, records, place) -> Record:
    """Looks from the field's own module outwards, as C++ does; "::Name" is the top level's."""
    scopes = [()] if name.startswith("::") else [namespace[:depth] for depth in range(len(namespace), -1, -1)]
    for scope in scopes:
        if record := records.get("::".join((*scope, name.removeprefix("::")))):
            return record
    raise SchemaError(place, f"unknown type '{name}'")


def check_fits(number, type_name, place):
    bits = INTEGER_BITS.get(type_name)
    if not bits or not -(1 << bits - 1) <= number < 1 << bits - 1:
        raise SchemaError(place, f"{number} is no value of '{type_name}'")


def subjects_of(field_type):
    """What a check on a field of this type may be about, and the type of each such subject."""
    if field_type.name == "map":
        return {"len": "int32", "key": field_type.arguments[0].name, "value": field_type.element.name}
    if field_type.is_container:
        return {"len": "int32", "element": field_type.element.name}
    return {"len": "int32"} if field_type.name in ("wstring", "octets") else {"": field_type.name}


def check_applies(check, field):
    subject_type = subjects_of(field.type).get(check.subject)
    if subject_type == "float":
        return
    if subject_type not in INTEGER_BITS:
        raise SchemaError(field.place, f"this check does not apply to '{field.type}'")
    for _, limit in check.bounds:
        check_fits(limit, subject_type, field.place)
