"""Writes the sample game's maps and battle grounds. The README lists their places."""

import sys

from PIL import Image

from art import render
from land import BANNER, RIPPLE, WATER, Land, middle_of
from map_files import BLOCKS_GROUND, BLOCKS_UPPER_LEVEL, Package, encoded
from scenery import (BAMBOO, CLINIC, COTTAGE, CRAG, FARM, FENCE, HALL, LAMP, MAPLE, OAK, PAVILION, PEACH, PINE, ROCK, SHOP,
                     STALL, TO_HILLS, TO_VILLAGE, WELL, banner, glints, ripple)

VILLAGE, HILLS = 1001, 1002
VILLAGERS = {101: (43, 40), 102: (27, 43), 103: (52, 46), 104: (61, 42), 105: (31, 75)}
VILLAGE_GATE, HILLS_GATE, MONSTERS = (101, 50), (4, 50), (58, 56)
VILLAGE_PLACES = [*VILLAGERS.values(), (44, 54), (94, 50), (84, 30), (92, 70), (14, 50)]
HILLS_PLACES = [MONSTERS, (11, 50), (78, 40), (20, 30), (46, 78), (62, 26)]
BEYOND_THE_GAP = [(90, 40), (97, 48)]
HILL_GREENS = ("7ca35c", "a8bc6c", "54824c")


def village():
    land = Land("village", ("86b45e", "b0d078", "5f9850"))
    land.path((1050, 820), (1400, 840), (1650, 805), (1850, 800), (2150, 815), (2600, 800))
    land.path((1050, 820), (800, 790), (650, 720), (620, 610))
    land.path((1380, 830), (1470, 720), (1480, 590), radius=34)
    land.path((1050, 800), (1050, 570), radius=56)
    land.path((1000, 880), (880, 1060), (720, 1190), (480, 1170), radius=34)
    land.path((1120, 900), (1200, 1130), (1300, 1260), (1450, 1230), radius=30)
    land.water(land.course((1700, -60), (1800, 300), (1850, 620), (1850, 950), (1930, 1250), (1860, 1600), radius=84))
    land.water(land.course((230, 290), (330, 320), (440, 300), radius=170))
    land.lilies((170, 240, 500, 380))
    land.square(1050, 810, 290, 150)
    land.field(810, 1210, 330, 190)
    land.bridge(1850, 800)
    land.keep_clear([VILLAGE_GATE, *VILLAGE_PLACES])
    for thing, *places in ((HALL, (1050, 570)), (SHOP, (620, 610)), (CLINIC, (1480, 590)), (FARM, (480, 1140)),
                           (COTTAGE, (1450, 1200), (2190, 620)), (WELL, (900, 800)), (STALL, (470, 720)),
                           (TO_HILLS, (2436, 760)), (PEACH, (810, 540), (1290, 530), (1620, 1010), (650, 990)),
                           (LAMP, (950, 660), (1150, 660), (1670, 750), (2030, 750)),
                           (FENCE, (880, 1430), (976, 1430), (1072, 1430))):
        land.put(thing, *places)
    land.banner(1320, 730)
    land.grow([BAMBOO], 30, (1950, 100, 2560, 420))
    land.grow([OAK, OAK, OAK, PEACH, BAMBOO, ROCK], 170)
    return land


def hills():
    land = Land("hills", HILL_GREENS)
    land.path((-40, 800), (300, 815), (560, 800), (900, 800), (1150, 850), (1400, 900), (1680, 760), (1900, 650), radius=36)
    land.path((1330, 900), (1470, 905), radius=150)
    land.path((2140, 650), (2260, 640), (2340, 570), radius=30)
    land.water(land.course((900, -60), (790, 300), (760, 640), (760, 950), (640, 1200), (480, 1300), radius=76)
               + land.course((280, 1330), (400, 1320), (540, 1340), radius=170))
    land.chasm((1940, -60), (2040, 300), (2028, 650), (2060, 1000), (1960, 1300), (2020, 1600))
    land.bridge(760, 800)
    land.keep_clear([HILLS_GATE, *HILLS_PLACES, *BEYOND_THE_GAP])
    land.keep_clear([MONSTERS], 240)
    for thing, *places in ((TO_VILLAGE, (124, 760)), (PAVILION, (2340, 560)), (MAPLE, (2480, 620), (1060, 700)),
                           (CRAG, (1240, 600), (1720, 1120), (1130, 260), (1270, 220), (1730, 300), (2300, 1150))):
        land.put(thing, *places)
    land.banner(1860, 570)
    land.grow([PINE, PINE, PINE, PINE, MAPLE, OAK, ROCK, ROCK, CRAG], 300)
    return land


def glade():
    land = Land("glade", HILL_GREENS, 1280, 720)
    land.path((470, 400), (640, 400), (810, 400), radius=330)
    land.put(CRAG, (90, 190), (1210, 700))
    land.put(PINE, (30, 330), (200, 110), (1110, 120), (1250, 300), (20, 700))
    land.put(MAPLE, (1220, 170), (340, 60))
    land.put(ROCK, (960, 80), (130, 660), (1240, 480))
    return land


def jpeg(image):
    return encoded(image, "JPEG", quality=82, subsampling=0)


def elements(rows):
    return "<data>\n" + "".join("<item " + " ".join(f'{key}="{value}"' for key, value in row.items()) + "/>\n"
                                for row in rows) + "</data>\n"


def write_map(package, land, tile_set, gate, leads_to, places, villagers):
    folder = f"/map/{land.name}/"
    # The engine goes by a picture's content, and every test copies the package.
    for piece, tile in enumerate(land.tiles(tile_set)):
        package.write(f"/map/tiles/bigtile/{land.name}/{piece}.png", jpeg(tile))
    package.write(folder + "map.rmp", bytes(land.file))
    package.write(folder + "overview.jpg", jpeg(land.whole().reduce(4)))

    islands = land.islands()
    for x, y in places:
        assert islands[y][x] == islands[gate[1]][gate[0]] != 0, f"nobody can walk to {x}, {y} of the {land.name}"
        assert not land.hides(*middle_of((x, y))), f"nobody sees who stands at {x}, {y} of the {land.name}"
    package.maze(folder + "maze.dat", [[BLOCKS_UPPER_LEVEL | (0 if number else BLOCKS_GROUND) for number in row] for row in islands])
    nothing = [[0] * len(row) for row in islands]
    package.regions(folder + "island.dat", islands)
    package.regions(folder + "island2.dat", islands)
    package.regions(folder + "jumpblock.dat", nothing)
    package.regions(folder + "regiontypeinfo.dat", nothing, "H")
    package.write(folder + "goto.dat", elements(dict(posx=gate[0] + x, posy=gate[1] + y, destmap=leads_to)
                                                for x in range(-2, 3) for y in range(-2, 3)))
    package.write(folder + "npc.dat", elements(dict(id=npc, dir=4, posx=16 * x + 8, posy=16 * y + 8)
                                               for npc, (x, y) in villagers.items()))


def write_scenery(package, things):
    for thing in things:
        foot_line = [(thing.reach + side * thing.half_foot, thing.height) for side in (-1, 1)]
        package.picture(f"/map/scenery/{thing.name}", thing.image, foot_line)
    package.waving(BANNER, render(64, 32, banner), ((0, 148), (8, 148)), [0, 0.35], strength=-1.2, period=1.1)

    times = [frame / 12 for frame in range(12)]
    package.animation(WATER, [render(128, 128, lambda pen: glints(pen, time)) for time in times], 2400)
    package.animation(RIPPLE, [render(64, 32, lambda pen: (pen.translate(32, 16), ripple(pen, time))) for time in times],
                      1800, (-32, -16))


def main(package):
    lands = village(), hills()
    write_map(package, lands[0], 1, VILLAGE_GATE, HILLS, VILLAGE_PLACES, VILLAGERS)
    write_map(package, lands[1], 2, HILLS_GATE, VILLAGE, HILLS_PLACES, {})
    write_scenery(package, {thing for land in lands for thing, _, _ in land.things})
    package.write("/map/battleground/glade.jpg", jpeg(glade().whole()))
    package.write("/map/battleground/battleback.tga", encoded(Image.new("RGBA", (16, 16), "#101828a0"), "TGA"))


if __name__ == "__main__":
    main(Package(sys.argv[1]))
