"""Writes payloads for every message of a schema, with an encoder that shares nothing with the C++ under test.

One line each: "sound" or "unsound", the type number, a description, and the payload in hexadecimal.
"""

import random
import struct
import sys
from pathlib import Path

from generator.model import INTEGER_BITS
from generator.resolver import load

TEXT = "a\u00e9\u4e71\U0001f600"
ELEMENT_COUNT = 2


def allowed_range(bounds, bits):
    low, high = -(1 << bits - 1), (1 << bits - 1) - 1
    for operator, limit in bounds:
        if operator in (">", ">="):
            low = limit + (operator == ">")
        else:
            high = limit - (operator == "<")
    return low, high


def counted(count, data):
    size, mark = (1, 0) if count < 0x80 else (2, 0x8000) if count < 0x4000 else (4, 0xC0000000)
    return (mark | count).to_bytes(size, "big") + data


def fitted(value, bounds):
    low, high = allowed_range(bounds, 32)
    return max(low, min(value, high))


class Encoder:
    """Fills a message with what `choose(low, high)` picks. Its bounds are numbered in the order they are met; the
    value under the one numbered `breach` is put just beyond it."""

    def __init__(self, choose, breach=None):
        self.choose = choose
        self.breach = breach
        self.bounds_met = 0

    def text(self):
        return TEXT[:self.choose(0, len(TEXT))]

    def fraction(self):
        return self.choose(-1000, 1000) / 8

    def element_count(self):
        return ELEMENT_COUNT

    def beyond(self, bounds):
        value = None
        for operator, limit in bounds:
            if self.bounds_met == self.breach:
                value = {">": limit, ">=": limit - 1, "<": limit, "<=": limit + 1}[operator]
            self.bounds_met += 1
        return value

    def fields(self, declaration):
        return b"".join(self.value(field.type, {check.subject: check.bounds for check in field.checks})
                        for field in declaration.fields)

    def value(self, of_type, checks):
        if of_type.record:
            return self.fields(of_type.record)
        if of_type.is_container:
            return self.container(of_type, checks)
        if of_type.is_integer:
            bits, bounds = INTEGER_BITS[of_type.name], checks.get("", ())
            beyond = self.beyond(bounds)
            number = self.choose(*allowed_range(bounds, bits)) if beyond is None else beyond
            return number.to_bytes(bits // 8, "big", signed=True)
        if of_type.name == "float":
            return struct.pack(">f", fitted(self.fraction(), checks[""]) if checks.get("") else self.fraction())
        text = self.text()
        if "len" in checks:
            text = "a" * fitted(len(text), checks["len"])
        data = text.encode("utf-16-le" if of_type.name == "wstring" else "utf-8")
        return counted(len(data), data)

    def container(self, of_type, checks):
        def element():
            return self.value(of_type.element, {"": checks.get("element") or checks.get("value", ())})

        if of_type.name == "array":
            return b"".join(element() for _ in range(of_type.length))
        wrong_count = self.beyond(checks.get("len", ()))
        count = fitted(self.element_count(), checks.get("len", ())) if wrong_count is None else wrong_count
        if of_type.name in ("list", "vector"):
            return counted(count, b"".join(element() for _ in range(count)))

        key_type, key_bounds = of_type.arguments[0], checks.get("key") or checks.get("element", ())
        size = INTEGER_BITS[key_type.name] // 8
        if wrong_count is not None:
            keys = [key.to_bytes(size, "big") for key in range(wrong_count)]
        else:
            keys = {self.value(key_type, {"": key_bounds}) for _ in range(count)}
        keys = sorted(keys, key=lambda key: int.from_bytes(key, "big", signed=True))
        return counted(len(keys), b"".join(key + (element() if of_type.name == "map" else b"") for key in keys))


def samples(message):
    anywhere = random.Random(message.number).randint
    yield "sound", "lowest", Encoder(min).fields(message)
    yield "sound", "highest", Encoder(max).fields(message)
    encoder = Encoder(anywhere)
    yield "sound", "random", encoder.fields(message)
    for breach in range(encoder.bounds_met):
        breaching = Encoder(anywhere, breach)
        payload = breaching.fields(message)
        if breach < breaching.bounds_met:  # not so when two random keys fell together
            yield "unsound", f"bound{breach}", payload


def main(folder, output):
    lines = [f"{verdict} {message.number} {message.path}/{name} {payload.hex()}\n"
             for message in load(Path(folder)).messages for verdict, name, payload in samples(message)]
    Path(output).write_text("".join(lines))


if __name__ == "__main__":
    main(*sys.argv[1:])
