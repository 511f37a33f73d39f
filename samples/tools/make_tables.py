"""Gathers the features' rows into the XML tables: make_tables.py <folder> <project's root> <rows file>...

A line that isn't indented names a table, and may give values that all rows below it share. Each of those begins with
its id:

    item.CItemAttr maxNum=99
      1001 name="Potion" icon=12 prices=[10,20] words=["a","b"]
      1..60 name="Level {id}" nextexp={50*id*id}    # in a range, braces hold Python

A quoted word without a field's name goes into the table's first text field. `Backticks` quote a text that has both
kinds of quotation mark. Several files may fill one table, and different fields of one row.

A string or tip whose id stands in the game's code, and that no feature has written, gets "s2037" or "t140783 ...".
"""

import json
import re
import sys
from collections import defaultdict
from pathlib import Path

import source
from convert_tables import ITEM_TAGS
from generator.resolver import load
from generator.tables import table_name
from markup import tag, write_xml

NAMESPACE = "kestal.gsp."
CODE = ["app", "ui", "game"]
GENERATED_TEXTS = {
    "message.CStringRes": (range(1000, 4000), {"msg": "s{id}"}),
    "message.CMessageTip": (range(130000, 170000), {"type": "1", "msg": "t{id} $parameter1$ $parameter2$"}),
}


def values_of(table, words):
    fields = {field.name: field for field in table.fields}
    for word in words:
        if source.is_quoted(word):
            name, value = next(field.name for field in table.fields if field.type.name == "wstring"), word
        else:
            name, _, value = word.partition("=")
        if name not in fields:
            raise ValueError(f"{table.name} has no field '{name}': {', '.join(fields)}")
        yield name, source.unquoted(value)


def worked_out(value, row_id):
    return re.sub(r"\{([^{}]*)\}", lambda code: str(eval(code[1], {"id": row_id})), value)


def add_rows(rows, table, shared, line):
    first, _, last = line.words[0].partition("..")
    for row_id in range(int(first), int(last or first) + 1):
        row = rows.setdefault(row_id, {})
        for name, value in {**shared, **dict(values_of(table, line.words[1:]))}.items():
            value = worked_out(value, row_id) if last else value
            if row.setdefault(name, (value, line))[0] != value:
                raise ValueError(f"'{name}' of row {row_id} has another value at {row[name][1].place}")


def add_generated_texts(contents, root):
    code = (file.read_text() for folder in CODE for pattern in ("[!.]*.h", "[!.]*.cpp")
            for file in (root / folder).rglob(pattern))
    numbers = {int(number) for text in code for number in re.findall(r"\b\d{4,6}\b", text)}
    for name, (ids, fields) in GENERATED_TEXTS.items():
        for row_id in filter(ids.__contains__, numbers):
            contents[name].setdefault(row_id, {key: (text.format(id=row_id), None) for key, text in fields.items()})


def record_of(table, row_id, row):
    record = tag("record", id=row_id)
    for field in (field for field in table.fields if field.name in row):
        value, line = row[field.name]
        if field.type.name == "bool" and value not in ("true", "false"):
            sys.exit(f"{line.place}: '{field.name}' is true or false, not '{value}'")
        if not field.type.is_container:
            record.set(field.name, value)
            continue
        record.append(tag(field.name))
        with line.blamed():
            for item in json.loads(value):
                record[-1].append(tag(ITEM_TAGS[field.type.element.name]))
                record[-1][-1].text = str(item)
    return record


def read_schemas(root):
    return {table_name(table).removeprefix(NAMESPACE): table for table in load(root / "schema/tables").tables}


def read_rows(tables, files):
    """For each table its rows by their ids: each field's value as it is written, and the line that gives it."""
    contents = defaultdict(dict)
    for heading in (line for file in files for line in source.read(file)):
        with heading.blamed():
            name = heading.words[0]
            if name not in tables:
                raise ValueError(f"there is no table {name}")
            shared = dict(values_of(tables[name], heading.words[1:]))
        for line in heading.children:
            with line.blamed():
                add_rows(contents[name], tables[name], shared, line)
    return contents


def main(folder, root, files):
    tables = read_schemas(root)
    contents = read_rows(tables, files)
    add_generated_texts(contents, root)

    for name, table in tables.items():
        path = folder / f"{table_name(table).lower()}.xml"
        if contents[name]:
            write_xml(path, tag("data", *(record_of(table, *row) for row in sorted(contents[name].items()))))
        else:
            path.unlink(missing_ok=True)


if __name__ == "__main__":
    main(Path(sys.argv[1]), Path(sys.argv[2]), map(Path, sys.argv[3:]))
