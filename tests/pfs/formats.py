"""Writes our own file formats without any of the C++ code, for the tests to read.

formats.py binary-xml SOURCE TARGET
formats.py meta TARGET     a meta file of version 1.1
formats.py body SOURCE     prints the records of a meta file in hexadecimal
"""
import struct
import sys
import zlib
from xml.etree import ElementTree
from xml.parsers import expat


def compact(n):
    if n < 0x80:
        return bytes([n])
    if n < 0x4000:
        return struct.pack(">H", n | 0x8000)
    if n < 0x20000000:
        return struct.pack(">I", n | 0xC0000000)
    return b"\xe0" + struct.pack(">I", n)


def sized(text):
    units = text.encode("utf-16-le", "surrogatepass")
    return compact(len(units)) + units


def parse(path):
    """Without namespace processing, which ElementTree's own parser would add."""
    builder = ElementTree.TreeBuilder()
    parser = expat.ParserCreate()
    parser.specified_attributes = True
    parser.StartElementHandler = builder.start
    parser.EndElementHandler = builder.end
    parser.CharacterDataHandler = builder.data
    with open(path, "rb") as file:
        parser.ParseFile(file)
    return builder.close()


def binary_xml(source, target):
    strings = {}

    def index(text):
        return compact(strings.setdefault(text, len(strings)) if text else 0xFFFFFFFF)

    def node(kind, name, text, attributes, children):
        pairs = b"".join(index(key) + index(value) for key, value in attributes.items())
        head = compact(kind) + index(name) + index(text) + compact(len(attributes)) + pairs
        return head + compact(len(children)) + b"".join(children)

    def element(e):
        children = [element(child) for child in e] or [node(1, "", e.text, {}, [])]
        return node(0, e.tag, "", e.attrib, children)

    root = element(parse(source))
    with open(target, "wb") as file:
        file.write(b"\x89\xab\xcd\xef" + compact(len(strings)) + b"".join(sized(s + "\0") for s in strings) + root)


def meta(target):
    records = [
        sized("/ui/a.xml") + struct.pack("<BQ4sI", 3, 11, b"ZIP ", 0xC0FFEE) + compact(70000) + compact(300)
        + struct.pack("<Q", 12),
        sized("*\5b.xml") + struct.pack("<BQ4sI", 0, 21, b"X2O ", 0) + compact(0x20000000),
        sized("*\5😀") + struct.pack("<BQQ", 0, 41, 0) + compact(6),
        sized("*\6\uDE01") + struct.pack("<BQQ", 0, 51, 0) + compact(7),  # shares half a character
        sized("/ui/界") + struct.pack("<BQQ", 0, 31, 0) + compact(5),
    ]
    with open(target, "wb") as file:
        file.write(b"MF" + struct.pack("<HHBBII", 0x0101, 16, 0, 1, len(records), 0))
        file.write(zlib.compress(b"".join(records), wbits=-15))


def body(source):
    with open(source, "rb") as file:
        print(file.read(16).hex(), zlib.decompress(file.read(), wbits=-15).hex())


{"binary-xml": binary_xml, "meta": meta, "body": body}[sys.argv[1]](*sys.argv[2:])
