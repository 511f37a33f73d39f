"""Writes a TrueType font of a few hundred bytes whose glyphs are plain boxes.

At 20 pixels every edge lies between two pixels, so tests know each pixel of it, and can damage every byte of it.
"""

import struct
import sys
from pathlib import Path

EM, ADVANCE = 1000, 500
ASCENDER, DESCENDER, LINE_GAP = 800, -200, 100
UNDERLINE_TOP, UNDERLINE_THICKNESS = -50, 100

# Left, bottom, right and top. The first is the glyph of unknown characters; the others are "A", "B" and so on.
BOXES = [
    (0, 0, 50, 50),
    (100, 0, 400, 500),
    (-100, 700, 100, 900),  # juts out at the top left
    (400, -600, 800, 0),  # juts out at the bottom right
]


def glyph(left, bottom, right, top):
    """One contour without instructions; each point is given as the step from the one before."""
    width, height = right - left, top - bottom
    return struct.pack(">5h2H4B8h", 1, left, bottom, right, top, 3, 0, 1, 1, 1, 1,
                       left, 0, width, 0, bottom, height, 0, -height)


def tables():
    count = len(BOXES)
    glyphs = [glyph(*box) for box in BOXES]
    return {
        b"cmap": struct.pack(">4HI2H3I3I", 0, 1, 3, 10, 12, 12, 0, 28, 0, 1, ord("A"), ord("A") + count - 2, 1),
        b"glyf": b"".join(glyphs),
        b"head": struct.pack(">I8xI2H16x4h6x2h", 0x10000, 0x5F0F3CF5, 0, EM, -EM, -EM, EM, EM, 1, 0),
        b"hhea": struct.pack(">I3hH22xH", 0x10000, ASCENDER, DESCENDER, LINE_GAP, ADVANCE, count),
        b"hmtx": b"".join(struct.pack(">Hh", ADVANCE, box[0]) for box in BOXES),
        b"loca": b"".join(struct.pack(">I", i * len(glyphs[0])) for i in range(count + 1)),
        # It claims room for instructions: FreeType would hint a font without any by itself.
        b"maxp": struct.pack(">I3H4xH10xH4x", 0x10000, count, 4, 1, 2, 1),
        b"name": struct.pack(">3H", 0, 0, 6),
        b"post": struct.pack(">I4x2h20x", 0x30000, UNDERLINE_TOP, UNDERLINE_THICKNESS),
    }


def font():
    content = tables()
    directory, data = struct.pack(">IH6x", 0x10000, len(content)), b""
    start = len(directory) + 16 * len(content)
    for tag, table in content.items():
        directory += struct.pack(">4s4x2I", tag, start + len(data), len(table))
        data += table + bytes(-len(table) % 4)
    return directory + data


if __name__ == "__main__":
    file = Path(sys.argv[1])
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_bytes(font())
