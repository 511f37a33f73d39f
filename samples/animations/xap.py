"""Writes animation packs (.xap) and the picture files that go with them. All numbers are little-endian."""

import struct
import zlib
from dataclasses import dataclass

# The directions that each direction mode stores, in file order: 0 is the top, and they run clockwise.
STORED_DIRECTIONS = {1: [0], 2: range(8), 3: [1, 3, 5, 7], 4: [3, 4, 5], 5: range(5), 6: [2], 7: [3, 7], 8: [3]}
TEXTURE_FORMAT_32_BITS = 21


@dataclass
class Section:
    """One layer of one frame. The picture's name follows the pack's path, so it starts with a slash."""

    rect: tuple
    picture: str
    uv: tuple = (0, 0, 1, 1)
    outline: tuple = ()


def ints(*values):
    return struct.pack(f"<{len(values)}i", *values)


def text(value):
    units = value.encode("utf-16-le")
    return ints(len(units) // 2) + units


def pack(section_of, *, version=14, mode=1, frames=1, layers=1, milliseconds=1000, blend=0, system_level=0,
         bind_type=0, base=((-10, 0), (10, 0)), origin=(0, 0)):
    """The bytes of a pack whose sections are section_of(direction, frame, layer)."""
    sections = [section_of(direction, frame, layer)
                for direction in STORED_DIRECTIONS[mode] for frame in range(frames) for layer in range(layers)]
    lefts, tops, rights, bottoms = zip(*(section.rect for section in sections))

    data = ints(version, 0, TEXTURE_FORMAT_32_BITS, blend, milliseconds, layers, frames, mode, 0, system_level,
                bind_type)
    if version <= 10:
        unused = (77, 77)
        data += ints(*origin, *base[0], *unused, *base[1], *unused)
    else:
        data += ints(*base[0], *base[1]) + (ints(*origin) if version >= 12 else b"")
    data += ints(min(lefts), min(tops), max(rights), max(bottoms))

    # Version 10 measures rectangles from a corner, in which the origin has a place of its own.
    shift = origin * 2 if version <= 10 else (0, 0, 0, 0)
    for section in sections:
        data += ints(*(edge + by for edge, by in zip(section.rect, shift)))
        data += text(section.picture) + struct.pack("<4f", *section.uv)
        if version >= 14:
            data += ints(len(section.outline)) + b"".join(ints(*point) for point in section.outline)
    return data


def png_file(width, rows, colour_type, palette=b""):
    def chunk(kind, content):
        return struct.pack(">I", len(content)) + kind + content + struct.pack(">I", zlib.crc32(kind + content))

    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", width, len(rows), 8, colour_type, 0, 0, 0))
            + (chunk(b"PLTE", palette) if palette else b"")
            + chunk(b"IDAT", zlib.compress(b"".join(b"\0" + row for row in rows))) + chunk(b"IEND", b""))


def png(width, height, rgba_at):
    """A PNG whose pixels are rgba_at(x, y)."""
    return png_file(width, [b"".join(bytes(rgba_at(x, y)) for x in range(width)) for y in range(height)], 6)


def indexed_png(rows, palette):
    """A PNG whose rows are bytes, each the place of an (r, g, b) in the palette."""
    return png_file(len(rows[0]), rows, 3, b"".join(map(bytes, palette)))


def plain_dxt1(side, rgb565):
    """A square DDS file of one colour."""
    blocks = struct.pack("<HHI", rgb565, 0, 0) * (side // 4) ** 2
    header = ints(124, 0x81007, side, side, len(blocks), 0, 0) + bytes(44)
    pixel_format = ints(32, 4) + b"DXT1" + bytes(20)
    return b"DDS " + header + pixel_format + ints(0x1000, 0, 0, 0, 0) + blocks
