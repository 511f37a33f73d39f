"""The bytes of the particle systems' files. In the binary ones every number takes four bytes, little-endian."""

import struct
from itertools import chain
from typing import NamedTuple


def ints(*numbers):
    return struct.pack(f"<{len(numbers)}i", *numbers)


def floats(*numbers):
    return struct.pack(f"<{len(numbers)}f", *numbers)


def counted(records):
    return ints(len(records), *chain(*records))


def description(textures=(), version=4, line_end="\n", **keys):
    keys |= {"TextureNum": len(textures)} | {f"Texture{i}": name for i, name in enumerate(textures)}
    lines = [f"\ufeff[ParticleSystem {version}.00]", ""] + [f"{key} = {value}" for key, value in keys.items()]
    return "".join(line + line_end for line in lines).encode("utf-16-le")


class KeyPoint(NamedTuple):
    position: tuple
    incoming: tuple
    outgoing: tuple


def path_of_points(points):
    return ints(3, 1, 0) + counted(points)


def path_of_keys(keys, version=3, straight=False):
    header = ints(version, 0) + (ints(straight) if version > 1 else b"")
    trailer = (7,) if version >= 3 else ()
    return header + counted([(*key.position, -1, -1, *key.incoming, *key.outgoing, *trailer) for key in keys])


def shapes(outlines, version=4, shape_type=2):
    """Each fragment is anchored at the mean of its corners."""
    def vertex(x, y):
        return (floats(-1, -1) if version <= 2 else b"") + floats(x, y)

    def shape(outline):
        anchor = (sum(axis) / len(outline) for axis in zip(*outline))
        return ints(len(outline)) + vertex(*anchor) + b"".join(vertex(*corner) for corner in outline)

    header = ints(version) + (ints(shape_type, 11, 12) if version >= 2 else b"") + (ints(13) if version >= 4 else b"")
    return header + ints(len(outlines)) + b"".join(map(shape, outlines))


def parameters(spin, line_length, rect_size, blind_areas, block_lines, reflect_lines):
    lists = counted(blind_areas) + counted(block_lines) + counted(reflect_lines)
    return ints(1) + floats(spin, line_length, *rect_size) + lists


def groups(*entries):
    def group(name, first, second):
        return ints(4 * len(name)) + name.encode("utf-32-le") + ints(first, second)

    return ints(1, len(entries)) + b"".join(group(*entry) for entry in entries)
