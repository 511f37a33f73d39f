"""Writes how each server message lies in its payload. One line each: type number, name, layout.

1, 2, 4 and 8 are whole numbers of so many bytes, f is a float, t a text, o a byte string, and (...) a counted list.
"""

import sys
from pathlib import Path

from generator.model import INTEGER_BITS
from generator.resolver import load

LETTERS = {"float": "f", "wstring": "t", "octets": "o"}


def layout(of_type):
    if of_type.record:
        return fields(of_type.record)
    if of_type.name == "array":
        return layout(of_type.element) * of_type.length
    if of_type.is_container:
        return "(" + "".join(map(layout, of_type.arguments)) + ")"
    return str(INTEGER_BITS[of_type.name] // 8) if of_type.is_integer else LETTERS[of_type.name]


def fields(declaration):
    return "".join(layout(field.type) for field in declaration.fields)


def main(folder, output):
    messages = [message for message in load(Path(folder)).messages if message.path.split("::")[-1].startswith("S")]
    Path(output).write_text("".join(f"{message.number} {message.path} {fields(message)}\n" for message in messages))


if __name__ == "__main__":
    main(*sys.argv[1:])
