"""Writes the files of a map. All numbers are little-endian, and all names lower case."""

import io
import math
import struct
from dataclasses import dataclass, field
from pathlib import Path

from xap import Section, ints, pack, text

CELL_WIDTH, CELL_HEIGHT = 24, 16  # of the maze, in pixels; in logic units a cell is 16 x 16
BLOCK = 512
WHITE = -1

# Object layers.
ON_GROUND, ABOVE_WATER, STANDING, STANDING_HIGH, OVERHEAD = 0, 2, 8, 9, 10
# What a maze cell blocks.
BLOCKS_GROUND, BLOCKS_UPPER_LEVEL = 1, 8


def floats(*values):
    return struct.pack(f"<{len(values)}f", *values)


def counted(items):
    items = list(items)
    return ints(len(items)) + b"".join(items)


def encoded(image, kind="PNG", **options):
    file = io.BytesIO()
    image.save(file, kind, **options)
    return file.getvalue()


class Package:
    def __init__(self, folder):
        self.folder = Path(folder)

    def write(self, path, content):
        file = self.folder / path.lstrip("/")
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_bytes(content.encode() if isinstance(content, str) else content)

    def picture(self, path, image, foot_line=((0, 0), (0, 0))):
        """Writes <path>.img and its blocks. The foot line, from left to right, is where it stands."""
        lefts, tops = range(0, image.width, BLOCK), range(0, image.height, BLOCK)
        blocks = [(x, y, min(x + BLOCK, image.width), min(y + BLOCK, image.height)) for y in tops for x in lefts]
        for number, block in enumerate(blocks):
            self.write(f"{path}_{number}", encoded(image.crop(block)))
        left, right = foot_line
        self.write(path + ".img", ints(6, 0, 0, *left, 0, 0, *right, 0, 0, len(tops), len(lefts))
                   + counted(ints(*block) for block in blocks) + ints(0, *image.size, 0, 4) + b"DXT5")

    def waving(self, path, image, foot_line, amplitudes, mesh_type=0, strength=0.2, period=2.0):
        """Writes <path>.dis. The amplitudes, in cells of 16 pixels, are spread evenly over the picture."""
        self.picture(path, image, foot_line)
        curve = counted(floats(at / (len(amplitudes) - 1), size) for at, size in enumerate(amplitudes))
        self.write(path + ".dis", ints(4) + text(path + ".img") + text("") + b"\0" + ints(mesh_type)
                   + floats(strength) + curve + floats(period))

    def plant(self, path, parts):
        """Writes <path>.lko of (image, pivot) that swing by 5 degrees; the first is the main one."""
        records = []
        for number, (image, pivot) in enumerate(parts):
            self.picture(f"{path}{number}", image)
            records.append(text(f"{path}{number}.img") + bytes([number == 0]) + ints(*image.size, 0, 0, 0, 0, 0, *pivot)
                           + floats(-5, 5, 5) + ints(0, 0, 1, 5, 5) + floats(-2, 2, 0, 0, 2, 2))
        self.write(path + ".lko", ints(9, 0, 0, -10, 0, 0, 0, 10, 0, 0, 0, 0, 0, 0, 0) + b"\0" + floats(0, 0)
                   + counted(records))

    def animation(self, name, frames, milliseconds, corner=(0, 0)):
        """Writes the effect of that name."""
        rect = (*corner, corner[0] + frames[0].width, corner[1] + frames[0].height)
        for number, frame in enumerate(frames):
            self.write(f"/effect/{name}/{number}.png", encoded(frame))
        self.write(f"/effect/{name}.xap", pack(lambda _, frame, __: Section(rect, f"/{frame}.png"),
                                               frames=len(frames), milliseconds=milliseconds))

    def maze(self, path, rows):
        self.write(path, ints(12, len(rows[0]), len(rows)) + b"".join(map(bytes, rows)))

    def regions(self, path, rows, value_format="B"):
        """One of the scene's files that give cells a number."""
        cells = [struct.pack("<I" + value_format, x << 16 | y, row[x])
                 for x in range(len(rows[0])) for y, row in enumerate(rows) if row[x]]
        self.write(path, b"QUYU" + ints(len(rows[0]), len(rows)) + counted(cells))


class ObjectSection:
    def __init__(self, with_point=True, with_scale=False):
        self.with_point, self.with_scale = with_point, with_scale
        self.names, self.layers = [], [[] for _ in range(12)]

    def file_id(self, name):
        if name not in self.names:
            self.names.append(name)
        return self.names.index(name) + 1

    def add(self, name, layer, rect, point=(0, 0)):
        self.layers[layer].append(ints(self.file_id(name), *rect) + (ints(*point) if self.with_point else b"")
                                  + ints(WHITE) + (floats(1, 1, 0) if self.with_scale else b""))

    def __bytes__(self):
        return (counted(ints(self.file_id(name)) + text(name) for name in self.names)
                + b"".join(map(counted, self.layers)))


@dataclass
class MapFile:
    """A "map.rmp". Its grids are dictionaries by (column, row)."""

    width: int
    height: int
    water_name: str = ""
    water: set = field(default_factory=set)
    corner_colours: dict = field(default_factory=dict)
    small_tiles: dict = field(default_factory=dict)
    middle_tiles: dict = field(default_factory=dict)
    big_tiles: dict = field(default_factory=dict)
    pictures: ObjectSection = field(default_factory=lambda: ObjectSection(with_point=False))
    effects: ObjectSection = field(default_factory=lambda: ObjectSection(with_scale=True))
    plants: ObjectSection = field(default_factory=ObjectSection)
    waving: ObjectSection = field(default_factory=ObjectSection)
    depths: list = field(default_factory=list)  # of (depth, border, rectangle)
    balances: dict = field(default_factory=dict)  # six numbers by time
    masks: dict = field(default_factory=dict)  # (picture, strength) by time
    triggers: dict = field(default_factory=dict)  # rectangle by name
    backdrops: list = field(default_factory=list)  # of (picture, parallax), repeated over the map

    def grid(self, cells, kind, width, height, extra=0, empty=0):
        columns, rows = math.ceil(self.width / width) + extra, math.ceil(self.height / height) + extra
        return struct.pack(f"<{columns * rows}{kind}",
                           *(cells.get((x, y), empty) for y in range(rows) for x in range(columns)))

    def ground(self):
        return (text(self.water_name) + text("") * 2 + self.grid(dict.fromkeys(self.water, 0x10), "B", 128, 128)
                + self.grid(self.corner_colours, "I", 128, 64, extra=1, empty=0xFFFFFFFF) + bytes([0b11100100])
                + self.grid(self.small_tiles, "H", 128, 64) + self.grid({}, "H", 128, 64) * 3
                + self.grid(self.middle_tiles, "H", 256, 256) + self.grid({}, "H", 256, 256)
                + self.grid(self.big_tiles, "H", 512, 512))

    def __bytes__(self):
        backdrops = counted(text("sky") + ints(self.width // 2, self.height // 2) + floats(parallax, parallax)
                            + ints(0, 0, self.width, self.height, 0, 0, 1, 1) + b"\1\1" + ints(self.pictures.file_id(name))
                            for name, parallax in self.backdrops)
        return (b"RMAP" + ints(50, self.width, self.height, 0) + self.ground()
                + counted(ints(number, depth, border, 1, *rect) for number, (depth, border, rect) in enumerate(self.depths))
                + b"".join(map(bytes, (self.pictures, self.effects, self.plants, self.waving))) + counted([])
                + counted(ints(time) + floats(*values) for time, values in self.balances.items())
                + counted(ints(time) + text(picture) + ints(0) + bytes([strength, 0])
                          for time, (picture, strength) in self.masks.items())
                + counted(text(name) + counted([ints(*range(10))]) + counted([ints(*rect)])
                          for name, rect in self.triggers.items())
                + backdrops)
