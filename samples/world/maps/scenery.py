"""What stands on the maps. Each thing is drawn around (0, 0), the middle of its foot line."""

import math
import random
from dataclasses import dataclass
from functools import cached_property, partial

from art import GOLD, glow, render, shade, words
from brush import OUTLINE, box, curve, line, oval, shape, spot, stroke

WOOD, DARK_WOOD, LACQUER, STONE = "9a6b42", "5f4130", "b8402f", "b5b1a4"


@dataclass(eq=False)
class Thing:
    name: str
    draw: callable
    reach: int  # to either side
    height: int
    half_foot: int  # of the ground that it takes up
    depth: int

    @cached_property
    def image(self):
        def draw(pen):
            pen.translate(self.reach, self.height)
            self.draw(pen)
        return render(2 * self.reach, self.height + 12, draw)


def lantern(pen, x, y):
    glow(pen, x, y + 16, 20, "ffd27a", 0.5)
    line(pen, [(x, y), (x, y + 32)], GOLD, 2)
    spot(pen, x, y + 16, 9, 10, "e0452f", outline=OUTLINE)
    spot(pen, x, y + 16, 4, 9, "ff8a4a")


def roof(pen, half, eaves, rise, colours, ridge_share=0.68):
    """Its corners sweep up."""
    light, dark = colours
    ridge, top = half * ridge_share, eaves - rise
    edge = [(half * at / 20, eaves - 18 * abs(at / 20) ** 5) for at in range(-20, 21)]
    flank = curve([edge[-1], (ridge + (half - ridge) * 0.35, eaves - rise * 0.48), (ridge, top)])
    shade(pen, dark, light, top, eaves)
    shape(pen, edge + flank + [(-x, y) for x, y in reversed(flank)], outline=OUTLINE)
    for x, y in edge[2:-2:2]:
        share = x / half
        line(pen, curve([(x, y), (share * (ridge + (half - ridge) * 0.35), eaves - rise * 0.48), (share * ridge, top)]),
             dark, 2.5, 0.7)
    line(pen, edge, OUTLINE, 7)
    line(pen, edge, light, 4)
    crest = [(ridge * at / 9, top - 9 * abs(at / 10) ** 8) for at in range(-10, 11)]
    line(pen, crest, OUTLINE, 10)
    line(pen, crest, dark, 7)


def house(pen, half, colours, posts=DARK_WOOD, sign=None, storeys=1):
    box(pen, -half - 8, -14, 2 * half + 16, 14, STONE)
    shade(pen, "b9a98c", "f6ecd6", -112, -66)
    box(pen, -half, -112, 2 * half, 98)
    box(pen, -half, -34, 2 * half, 20, "9c9a94")
    box(pen, -26, -88, 52, 74, "7a2f24")
    line(pen, [(0, -88), (0, -14)], OUTLINE, 1.5)
    box(pen, -38, -8, 76, 12, "cfcabb")
    for side in (-1, 1):
        spot(pen, side * 7, -48, 3, 3, GOLD)
        middle = side * (half + 34) / 2
        box(pen, middle - 20, -80, 40, 36, "ffe2a0")
        for bar in (-10, 0, 10):
            line(pen, [(middle + bar, -80), (middle + bar, -44)], DARK_WOOD, 2)
            line(pen, [(middle - 20, -62 + bar), (middle + 20, -62 + bar)], DARK_WOOD, 2)
        for x in (34, half - 2):
            box(pen, side * x - 4, -112, 8, 98, posts)
    roof(pen, half + 34, -104, 84 if storeys == 1 else 56, colours)
    if storeys > 1:
        box(pen, -half * 0.62, -196, half * 1.24, 44, posts)
        for pane in range(-3, 3):
            box(pen, pane * half * 0.19 + 4, -182, half * 0.19 - 8, 22, "ffe2a0")
        roof(pen, half * 0.62 + 34, -190, 66, colours)
    if sign:
        box(pen, -46, -116, 92, 24, "2c2438")
        words(pen, sign, 0, -104, 15, GOLD)
        for side in (-1, 1):
            lantern(pen, side * (half + 14), -106)


def pavilion(pen):
    shape(pen, [(-84, 0), (84, 0), (70, -44), (-70, -44)], STONE, outline=OUTLINE)
    for x, foot in ((-48, -36), (48, -36), (-64, -6), (64, -6)):
        box(pen, x - 4, -126, 8, 126 + foot, LACQUER)
    roof(pen, 106, -116, 76, ("5fa08c", "2f6258"), 0.06)
    spot(pen, 0, -204, 7, 9, GOLD, outline=OUTLINE)


def arch(pen, sign):
    for x in (-70, 70):
        box(pen, x - 6, -140, 12, 130, LACQUER)
        box(pen, x - 11, -18, 22, 18, STONE)
    box(pen, -88, -134, 176, 12, LACQUER)
    roof(pen, 112, -144, 30, ("6f8296", "3d4a5c"), 0.8)
    box(pen, -48, -138, 96, 26, "2c2438")
    words(pen, sign, 0, -125, 15, GOLD)


def tree(pen, colours, seed):
    chance = random.Random(seed)
    shade(pen, DARK_WOOD, "86603f", -90, 0)
    shape(pen, [*curve([(-17, 2), (-8, -16), (-9, -60), (-30, -105)]), (0, -80),
                *curve([(28, -108), (7, -58), (9, -16), (18, 2)])], outline=OUTLINE)
    clumps = [(math.cos(turn) * 52 + chance.uniform(-6, 6), -130 + math.sin(turn) * 36, chance.uniform(27, 34))
              for turn in (number * math.tau / 9 for number in range(9))] + [(-16, -134, 36), (20, -122, 32)]
    for x, y, size in clumps:
        spot(pen, x, y, size + 2, size * 0.85 + 2, colours[0])
    for x, y, size in sorted(clumps, key=lambda clump: -clump[1]):
        shade(pen, colours[2], colours[1], y - size, y + size * 0.7)
        spot(pen, x, y, size, size * 0.85)
        for _ in range(14):
            spot(pen, x + chance.gauss(-3, size / 3), y + chance.gauss(-7, size / 4), 4, 2.4, colours[3], 0.65)


def pine(pen):
    box(pen, -6, -50, 12, 50, DARK_WOOD)
    for tier in range(5):
        half, foot = 62 - tier * 11, -38 - tier * 31
        hem = [(half * at / 4, foot + 10 * (1 - (at / 4) ** 2) - 7 * (at % 2)) for at in range(-4, 5)]
        shade(pen, "27523f", "4f9066", foot - 44, foot + 8)
        shape(pen, [*hem, (half * 0.4, foot - 26), (0, foot - 56), (-half * 0.4, foot - 26)], outline="1f3d31")


def bamboo(pen):
    chance = random.Random(3)
    for foot in (-22, 14, -8, 24, 3):
        height, lean = chance.uniform(140, 190), foot * 1.1
        joints = [(foot + lean * (at / 7) ** 2, -height * at / 7) for at in range(8)]
        line(pen, joints, "3c6436", 6)
        for low, high in zip(joints, joints[1:]):
            line(pen, [(low[0], low[1] - 4), high], "9cc262", 3.5)
        for x, y in joints[3:] * 4:
            reach, drop = chance.choice((-1, 1)) * chance.uniform(16, 30), chance.uniform(-12, 16)
            shape(pen, [(x, y), (x + reach / 2, y + drop / 2 - 5), (x + reach, y + drop), (x + reach / 2, y + drop / 2 + 2)],
                  chance.choice(("4f8a42", "6fae50", "8cc460")))


def rock(pen, size):
    def scaled(*points):
        return [(x * size, y * size) for x, y in points]

    shade(pen, "a5a8a6", "6f757a", -size, 0)
    shape(pen, scaled((-1, 0), (-0.85, -0.6), (-0.4, -1.1), (0.3, -1.2), (0.8, -0.7), (1, 0), (0.2, 0.1)), outline="4a4c52")
    shape(pen, scaled((-0.8, -0.6), (-0.38, -1.06), (0.28, -1.16), (0.45, -0.7), (-0.15, -0.5)), "c9cbc2")
    line(pen, scaled((-0.15, -0.5), (-0.05, -0.1)), "5c6066", 1.5)
    spot(pen, -0.55 * size, -0.04 * size, 0.35 * size, 0.11 * size, "5f9448")


def well(pen):
    box(pen, -30, -30, 60, 30, STONE)
    spot(pen, 0, -30, 30, 12, "d5d1c3", outline=OUTLINE)
    spot(pen, 0, -30, 21, 7, "27465c")
    line(pen, [(0, -80), (0, -34)], "d8c08a", 2)
    for x in (-33, 27):
        box(pen, x, -84, 6, 62, WOOD)
    roof(pen, 50, -76, 24, ("c9a45c", "8a6a36"))


def stall(pen):
    for x in (-52, 47):
        box(pen, x, -92, 5, 92, DARK_WOOD)
    box(pen, -54, -36, 108, 30, WOOD)
    for x, code in zip(range(-38, 39, 19), ("e0452f", "f0b040", "7fb850", "f0b040", "a060b0")):
        spot(pen, x, -41, 9, 7, code, outline=OUTLINE)
    for stripe in range(-3, 3):
        shape(pen, [(stripe * 17, -116), (stripe * 17 + 17, -116), (stripe * 21 + 21, -82), (stripe * 21, -82)],
              LACQUER if stripe % 2 else "f6ecd6", outline=OUTLINE)


def lamp(pen):
    box(pen, -3, -96, 6, 96, DARK_WOOD)
    box(pen, -8, -94, 32, 4, DARK_WOOD)
    lantern(pen, 18, -92)


def fence(pen):
    for y in (-28, -15):
        box(pen, -48, y, 96, 5, WOOD)
    for x in (-36, -12, 12, 36):
        box(pen, x - 3, -36, 6, 36, "b58654")


def bridge_arc(lift):
    return [(at * 18, -lift - 20 * (1 - (at / 8) ** 2)) for at in range(-8, 9)]


def rail(pen, lift=0):
    line(pen, bridge_arc(lift + 24), OUTLINE, 7)
    line(pen, bridge_arc(lift + 24), LACQUER, 4)
    for x, y in bridge_arc(lift)[::2]:
        box(pen, x - 3, y - 30, 6, 32, LACQUER)
        spot(pen, x, y - 32, 4, 4, GOLD, outline=OUTLINE)


def deck(pen):
    near, far = bridge_arc(0), bridge_arc(96)
    shape(pen, [*near, (144, 10), *[(x * 0.8, y + 14) for x, y in reversed(near)], (-144, 10)], DARK_WOOD, outline=OUTLINE)
    for plank in range(16):
        shape(pen, [*near[plank:plank + 2], far[plank + 1], far[plank]], ("c49a62", "b98d58")[plank % 2], outline="7a5636")
    rail(pen, 96)


def banner(pen):
    """Of 64 x 32 pixels, from its corner."""
    shape(pen, [(0, 2), (62, 16), (0, 30)], "d8402f", outline=GOLD)
    spot(pen, 16, 16, 6, 6, GOLD)


def ripple(pen, time):
    for start in (0, 0.5):
        age = (time + start) % 1
        oval(pen, 0, 0, 4 + 24 * age, 2 + 9 * age)
        stroke(pen, "ffffff", 1.5, 0.6 * math.sin(math.pi * age))


def glints(pen, time):
    """One cell of open water, from its corner."""
    chance = random.Random(1)
    for _ in range(9):
        x, y, turn = chance.uniform(16, 100), chance.uniform(6, 122), (time + chance.random()) * math.tau
        x += 5 * math.cos(turn)
        line(pen, curve([(x - 9, y), (x - 3, y - 2), (x + 4, y + 1), (x + 12, y - 1)], 3), "ffffff", 1.5,
             0.3 + 0.3 * math.sin(turn))


def building(name, half, colours, **looks):
    return Thing(name, partial(house, half=half, colours=colours, **looks), half + 44, 276 if "storeys" in looks else 208,
                 half + 8, 96)


def leafy(name, *colours):
    return Thing(name, partial(tree, colours=colours, seed=name), 100, 208, 16, 16)


SLATE = ("7f92a6", "434f62")
HALL = building("hall", 150, ("5fa08c", "2f6258"), posts=LACQUER, sign="Elder's Hall", storeys=2)
SHOP = building("shop", 110, ("c9764a", "84402c"), sign="Wares")
CLINIC = building("clinic", 104, SLATE, sign="Healer")
COTTAGE = building("cottage", 92, SLATE)
FARM = building("farm", 100, ("dcbc6c", "9c7a3c"))
OAK = leafy("oak", "2c5232", "3f7a40", "79b356", "a9d474")
PEACH = leafy("peach", "9c4c68", "dc7f9c", "f9c0cf", "fff0f2")
MAPLE = leafy("maple", "7c3422", "c2562e", "f09c44", "ffd070")
PINE = Thing("pine", pine, 66, 222, 14, 16)
BAMBOO = Thing("bamboo", bamboo, 84, 208, 26, 16)
ROCK = Thing("rock", partial(rock, size=26), 30, 36, 24, 16)
CRAG = Thing("crag", partial(rock, size=80), 84, 100, 76, 48)
PAVILION = Thing("pavilion", pavilion, 114, 218, 80, 44)
WELL = Thing("well", well, 56, 116, 32, 28)
STALL = Thing("stall", stall, 66, 120, 54, 28)
LAMP = Thing("lamp", lamp, 40, 100, 6, 8)
POLE = Thing("pole", lambda pen: box(pen, -2, -150, 4, 150, DARK_WOOD), 6, 154, 6, 8)
FENCE = Thing("fence", fence, 50, 40, 48, 16)
TO_HILLS = Thing("to_hills", partial(arch, sign="The Hills"), 120, 192, 80, 12)
TO_VILLAGE = Thing("to_village", partial(arch, sign="The Village"), 120, 192, 80, 12)
DECK = Thing("deck", deck, 152, 156, 0, 0)
RAIL = Thing("rail", rail, 152, 60, 144, 0)
