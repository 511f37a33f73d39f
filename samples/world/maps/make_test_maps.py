"""Writes the maps of the tests, in which every thing has a flat colour of its own: one pixel tells what is seen."""

import sys

from PIL import Image

from map_files import (ABOVE_WATER, BLOCKS_GROUND, CELL_HEIGHT, CELL_WIDTH, OVERHEAD, STANDING, STANDING_HIGH, MapFile,
                       Package, encoded)
from xap import ints

FLAT_SET = 7  # its key among the tile sets of every size


def plain(width, height, colour):
    return Image.new("RGBA", (width, height), "#" + colour)


def maze(map_file, walls=()):
    def blocked(x, y):
        return any(left <= x < right and top <= y < bottom for left, top, right, bottom in walls)

    return [[BLOCKS_GROUND * blocked(x, y) for x in range(0, map_file.width, CELL_WIDTH)]
            for y in range(0, map_file.height, CELL_HEIGHT)]


def write_parts(package):
    for piece, colour in enumerate(["204020", "306030"]):
        package.write(f"/map/tiles/smalltile/flat/0-{piece}.png", encoded(plain(128, 64, colour)))
    for piece in range(32):
        package.write(f"/map/tiles/midtile/flat/{piece}.png", encoded(plain(4, 4, f"{piece * 8:02x}8080")))
    package.picture("/map/flat/house", plain(128, 128, "c00000"), ((0, 120), (128, 120)))
    package.picture("/map/flat/bridge", plain(128, 64, "0000c0"), ((0, 0), (128, 0)))
    package.picture("/map/flat/treetop", plain(64, 64, "00c000"))
    package.picture("/map/flat/sky", plain(256, 256, "80c0ff"))
    package.waving("/map/flat/flag", plain(64, 64, "ffff00"), ((0, 64), (64, 64)), [1, 1])
    package.plant("/map/flat/reed", [(plain(16, 64, "804000"), (0, 0)), (plain(32, 32, "ff8000"), (0, -48))])
    package.animation("ani/flat/water", [plain(4, 4, "00c0c0"), plain(4, 4, "00e0e0")], 1000)
    package.animation("ani/flat/square", [plain(40, 40, "ff00ff")], 500, (-20, -20))
    package.write("/map/flat/dusk.png", encoded(plain(4, 4, "000000")))
    package.write("/map/flat/battle.png", encoded(plain(400, 200, "604020")))


def write_flat(package):
    """One of everything, all of it in the first 960 x 640 pixels."""
    flat = MapFile(1536, 768, "ani/flat/water", water={(5, 0)}, depths=[(100, 20, (640, 0, 768, 128))],
                   backdrops=[("/map/flat/sky", 0.5)], triggers={"door": (440, 320, 480, 340)},
                   balances={1_000_000: (1, 2, 3, 5, 6, 4), 7_000_000: (0,) * 6},
                   masks={0: ("/map/flat/dusk.png", 255), 3_600_000: ("/map/flat/dusk.png", 0)})
    flat.small_tiles = {(x, y): FLAT_SET << 8 | (x + y) % 2 for x in range(12) for y in range(12) if (x, y) != (6, 9)}
    flat.corner_colours = {(0, 10): 0xFF000000}
    flat.pictures.add("/map/flat/house", STANDING, (408, 200, 536, 328))
    flat.pictures.add("/map/flat/bridge", STANDING_HIGH, (700, 400, 828, 464))
    flat.pictures.add("/map/flat/treetop", OVERHEAD, (200, 400, 264, 464))
    flat.waving.add("/map/flat/flag.dis", STANDING, (100, 100, 164, 164))
    flat.plants.add("/map/flat/reed.lko", STANDING, (280, 30, 320, 132), (300, 100))
    flat.effects.add("ani/flat/square", ABOVE_WATER, (580, 480, 620, 520), (600, 500))
    package.write("/map/flat/map.rmp", bytes(flat))
    package.maze("/map/flat/maze.dat", maze(flat, [(408, 288, 528, 320)]))
    package.write("/map/flat/sound.mps", "<sounds/>")
    package.write("/map/flat/ssm.ssm", b"SSMP" + ints(0, 24, 12) + bytes(range(24)) * 12)


def write_wide(package):
    """Two pictures of its own in each column of regions."""
    wide = MapFile(4096, 512, middle_tiles={(x, y): FLAT_SET << 5 | 2 * x + y for x in range(16) for y in range(2)})
    package.write("/map/wide/map.rmp", bytes(wide))
    package.maze("/map/wide/maze.dat", maze(wide))


if __name__ == "__main__":
    for write in (write_parts, write_flat, write_wide):
        write(Package(sys.argv[1]))
