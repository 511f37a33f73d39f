"""Writes one picture in every file format that the client reads.

The picture is 32 x 32, in four plain quarters. Since no block of a lossy format holds two colours, the encoders
have nothing to search for.
"""

import itertools
import struct
import sys
import zlib
from pathlib import Path

SIZE = 32
QUARTERS = [[(255, 0, 0, 255), (0, 255, 0, 255)], [(0, 0, 255, 255), (255, 255, 255, 136)]]


def rows(step=1):
    """The colour of every square of step x step pixels, row by row from the top."""
    places = range(0, SIZE, step)
    return [[QUARTERS[2 * y // SIZE][2 * x // SIZE] for x in places] for y in places]


def encoded(encode, step=1):
    return b"".join(encode(*colour) for row in rows(step) for colour in row)


def bgra(r, g, b, a):
    return bytes([b, g, r, a])


def rgb565(r, g, b):
    return r >> 3 << 11 | g >> 2 << 5 | b >> 3


def rgb555(r, g, b):
    return r >> 3 << 10 | g >> 3 << 5 | b >> 3


def png():
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    lines = b"".join(b"\0" + bytes(itertools.chain(*row)) for row in rows())
    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">II5B", SIZE, SIZE, 8, 6, 0, 0, 0))
            + chunk(b"IDAT", zlib.compress(lines)) + chunk(b"IEND", b""))


def jpeg():
    """Baseline. A plain block is its mean alone: the code of its size in four bits, its value, and "0" to end it."""
    def segment(marker, data):
        return struct.pack(">BBH", 0xFF, marker, len(data) + 2) + data

    bits, previous = "", [0, 0, 0]
    for r, g, b, _ in itertools.chain(*rows(8)):
        luma = 0.299 * r + 0.587 * g + 0.114 * b
        for component, mean in enumerate([luma - 128, (b - luma) / 1.772, (r - luma) / 1.402]):
            value = round(8 * mean)
            change, previous[component] = value - previous[component], value
            size = abs(change).bit_length()
            digits = f"{change if change > 0 else change + (1 << size) - 1:0{size}b}" if size else ""
            bits += f"{size:04b}{digits}0"
    bits += "1" * (-len(bits) % 8)
    scan = int(bits, 2).to_bytes(len(bits) // 8, "big").replace(b"\xff", b"\xff\0")

    return b"".join([
        b"\xff\xd8",
        segment(0xDB, bytes([0] + [1] * 64)),
        segment(0xC0, struct.pack(">BHHB", 8, SIZE, SIZE, 3) + bytes([1, 0x11, 0, 2, 0x11, 0, 3, 0x11, 0])),
        segment(0xC4, bytes([0x00, 0, 0, 0, 12] + [0] * 12 + list(range(12)))),
        segment(0xC4, bytes([0x10, 1] + [0] * 15 + [0])),
        segment(0xDA, bytes([3, 1, 0, 2, 0, 3, 0, 0, 63, 0])),
        scan,
        b"\xff\xd9",
    ])


def tga_header(kind, bits, descriptor):
    return struct.pack("<2xB9xHHBB", kind, SIZE, SIZE, bits, descriptor)


def tga():
    """With alpha, bottom row first."""
    return tga_header(2, 32, 8) + b"".join(bgra(*colour) for row in reversed(rows()) for colour in row)


def tga_runs():
    """Without alpha, top row first; the left half of a row as a run, the right half spelt out."""
    half = SIZE // 2
    return tga_header(10, 24, 0x20) + b"".join(
        bytes([0x80 | half - 1]) + bgra(*row[0])[:3] + bytes([half - 1]) + bgra(*row[-1])[:3] * half for row in rows())


def dds(data, code=b"", bits=0, masks=(0, 0, 0, 0)):
    flags = 0x4 if code else 0x41 if masks[3] else 0x40
    return struct.pack("<4s4I56x2I4s5II16x", b"DDS ", 124, 0x1007, SIZE, SIZE, 32, flags, code, bits, *masks,
                       0x1000) + data


def dxt1_block(r, g, b, a):
    return struct.pack("<HHI", rgb565(r, g, b), 0, 0)


def explicit_alpha(a):
    return bytes([(a >> 4) * 17] * 8)


def dxt3_block(r, g, b, a):
    return explicit_alpha(a) + dxt1_block(r, g, b, a)


def dxt5_block(r, g, b, a):
    return struct.pack("<B7x", a) + dxt1_block(r, g, b, a)


def argb4444(r, g, b, a):
    return struct.pack("<H", a >> 4 << 12 | r >> 4 << 8 | g >> 4 << 4 | b >> 4)


def pkm(channels):
    def block(*colour):
        return bytes((value >> 4) * 17 for value in channels(*colour)) + bytes(5)

    return struct.pack(">6s5H", b"PKM 10", 0, SIZE, SIZE, SIZE, SIZE) + encoded(block, 4)


def etc1():
    return pkm(lambda r, g, b, a: (r, g, b)) + pkm(lambda r, g, b, a: (a, a, a))


def pvr():
    """Every pixel takes its block's second colour. Blocks lie with the bits of row and column interleaved."""
    def block(r, g, b, a):
        colour = 0x8000 | rgb555(r, g, b) if a == 255 else a >> 5 << 12 | r >> 4 << 8 | g >> 4 << 4 | b >> 4
        return struct.pack("<IHH", 0xFFFFFFFF, 0, colour)

    def every_other_bit(number):
        return int(f"{number:016b}"[1::2], 2)

    blocks = rows(4)
    data = b"".join(block(*blocks[every_other_bit(i)][every_other_bit(i >> 1)]) for i in range(len(blocks) ** 2))
    note = b"some metadata.."
    return struct.pack("<4sIQ9I", b"PVR\3", 0, 3, 0, 0, SIZE, SIZE, 1, 1, 1, 1, len(note)) + note + data


def atc():
    def block(r, g, b, a):
        return explicit_alpha(a) + struct.pack("<HHI", rgb555(r, g, b), 0, 0)

    return struct.pack("<3I4x", 0x11111111, SIZE, SIZE) + encoded(block, 4)


def main(folder):
    files = {
        ".png": png(),
        ".jpg": jpeg(),
        ".tga": tga(),
        "_runs.tga": tga_runs(),
        "_dxt1.dds": dds(encoded(dxt1_block, 4), b"DXT1"),
        "_dxt3.dds": dds(encoded(dxt3_block, 4), b"DXT3"),
        "_dxt5.dds": dds(encoded(dxt5_block, 4), b"DXT5"),
        "_8888.dds": dds(encoded(bgra), bits=32, masks=(0xFF0000, 0xFF00, 0xFF, 0xFF000000)),
        "_4444.dds": dds(encoded(argb4444), bits=16, masks=(0xF00, 0xF0, 0xF, 0xF000)),
        "_888.dds": dds(encoded(lambda *colour: bgra(*colour)[:3]), bits=24, masks=(0xFF0000, 0xFF00, 0xFF, 0)),
        ".pkm": etc1(),
        ".pvr": pvr(),
        ".atc": atc(),
    }
    folder.mkdir(parents=True, exist_ok=True)
    for ending, content in files.items():
        (folder / f"quarters{ending}").write_bytes(content)


if __name__ == "__main__":
    main(Path(sys.argv[1]))
