"""Converts configuration tables from their XML form to the binary form, which loads faster.

Unlike the client, which reads what it can, it refuses a misspelt field or a number that isn't one.
"""

import argparse
import struct
import sys
from decimal import Decimal
from pathlib import Path
from xml.etree import ElementTree

from generator.resolver import load
from generator.tables import table_name

ITEM_TAGS = {"int32": "int", "int64": "long", "double": "double", "wstring": "string"}


def encode_text(text):
    units = text.encode("utf-16-le")
    return struct.pack("<I", len(units)) + units


def encode_double(text):
    """A whole number and the power of ten that divides it."""
    value = Decimal(text or 0)
    places = max(0, -value.normalize().as_tuple().exponent)
    return struct.pack("<qB", int(value.scaleb(places)), places)


ENCODERS = {
    "int32": lambda text: struct.pack("<i", int(text or 0)),
    "int64": lambda text: struct.pack("<q", int(text or 0)),
    "bool": lambda text: struct.pack("?", text == "true"),
    "double": encode_double,
    "wstring": encode_text,
}


def encode_field(field, row):
    if not field.type.is_container:
        return ENCODERS[field.type.name](row.get(field.name, ""))
    kind = field.type.element.name
    lists = row.findall(field.name)
    items = lists[-1].findall(ITEM_TAGS[kind]) if lists else []
    return struct.pack("<I", len(items)) + b"".join(ENCODERS[kind](item.text or "") for item in items)


def encode_row(table, row):
    where = f"{table_name(table)}, row {row.get('id')}"
    for name in {*row.attrib, *(child.tag for child in row)} - {field.name for field in table.fields}:
        sys.exit(f"{where}: the table has no field '{name}'")
    for field in table.fields:
        try:
            yield encode_field(field, row)
        except (ValueError, TypeError, ArithmeticError, struct.error):
            sys.exit(f"{where}: '{field.name}' is no {field.type}")


def rows_of_chain(path):
    """The rows of a file and of the further files that it names."""
    seen = set()
    while path not in seen:
        seen.add(path)
        try:
            root = ElementTree.parse(path).getroot()
        except (OSError, ElementTree.ParseError) as error:
            sys.exit(f"{path}: {error}")
        yield from root
        path = path.parent / (root.get("nextfile") or path.name).lower()


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("xml", type=Path, help="the folder of the XML files, named in lower case as in a package")
    parser.add_argument("binary", type=Path, help="the folder to write into")
    arguments = parser.parse_args()

    arguments.binary.mkdir(parents=True, exist_ok=True)
    for table in load(Path(__file__).parent / "tables").tables:
        name = table_name(table).lower()
        source, target = arguments.xml / f"{name}.xml", arguments.binary / f"{name}.bin"
        if source.exists():
            target.write_bytes(b"".join(field for row in rows_of_chain(source) for field in encode_row(table, row)))
        else:
            target.unlink(missing_ok=True)


if __name__ == "__main__":
    main()
