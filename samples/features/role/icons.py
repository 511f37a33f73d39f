"""The icons of the items and skills."""

import math

from art import GOLD, INK, glow, ink, picture, plaque, rounded, shade, words

SIDE = 64


def finish(pen, top, bottom, y0=-26, y1=26):
    shade(pen, top, bottom, y0, y1)
    pen.fill_preserve()
    ink(pen, INK, 0.8)
    pen.set_line_width(1.5)
    pen.stroke()


def shape(pen, top, bottom, *corners):
    for corner in zip(corners[::2], corners[1::2]):
        pen.line_to(*corner)
    pen.close_path()
    finish(pen, top, bottom)


def ball(pen, top, bottom, x, y, radius):
    pen.new_sub_path()
    pen.arc(x, y, radius, 0, math.tau)
    finish(pen, top, bottom, y - radius, y + radius)


def box(pen, top, bottom, x, y, width, height, radius=2):
    rounded(pen, x, y, width, height, radius)
    finish(pen, top, bottom, y, y + height)


def potion(pen):
    box(pen, "cfe3ea", "8fa9b5", -5, -20, 10, 16)
    box(pen, "c89858", "7a5428", -7, -26, 14, 8)
    ball(pen, "ff7060", "8e1414", 0, 8, 17)
    glow(pen, -6, 1, 7, "ffffff", 0.8)


def herb(pen):
    for angle in (-1, 1, -0.5, 0.5, 0):
        pen.save()
        pen.translate(0, 22)
        pen.rotate(angle * 0.8)
        pen.move_to(0, 0)
        pen.curve_to(-12, -20, -8, -34, 0, -46 + 12 * abs(angle))
        pen.curve_to(8, -34, 12, -20, 0, 0)
        finish(pen, "b4ec84", "2c7a3c", -44, 0)
        pen.restore()


def gourd(pen):
    box(pen, "a87840", "6a4420", -3, -28, 6, 8)
    ball(pen, "ffe08a", "b87818", 0, 11, 15)
    ball(pen, "ffe08a", "c88820", 0, -12, 10)
    box(pen, "e04838", "8e1414", -8, -5, 16, 5)


def sword(top, bottom, halo=0):
    def draw(pen):
        glow(pen, 0, 0, 30, bottom, halo)
        pen.rotate(math.pi / 4)
        shape(pen, top, bottom, 0, -37, 5, -29, 5, 14, -5, 14, -5, -29)
        box(pen, "7a4a2a", "3a2010", -3, 16, 6, 15)
        box(pen, GOLD, "8a6420", -12, 12, 24, 6)
        ball(pen, GOLD, "8a6420", 0, 32, 4)
    return draw


def robe(pen):
    shape(pen, "6f9fd0", "284878", -8, -24, 8, -24, 27, -10, 21, 2, 13, -4, 17, 26, -17, 26, -13, -4, -21, 2, -27, -10)
    shape(pen, "f2e8d0", "b8ae98", -8, -24, 0, -8, 8, -24)
    box(pen, GOLD, "8a6420", -14, 2, 28, 6)


def boots(pen):
    for x in (-9, 4):
        shape(pen, "8a94a8", "343c50", x - 12, -22, x + 4, -22, x + 4, 8, x + 22, 13, x + 22, 20, x - 12, 20)
        box(pen, "f2e8d0", "b8ae98", x - 13, 19, 36, 5)


def ruby(size, halo):
    def draw(pen):
        glow(pen, 0, 0, 31, "ff9080", halo)
        pen.scale(size, size)
        shape(pen, "ff8878", "8e1020", -12, -17, 12, -17, 23, -5, 0, 22, -23, -5)
        shape(pen, "ffd0c0", "e03040", 0, -17, 10, -5, 0, 22, -10, -5)
    return draw


def pelt(pen):
    shape(pen, "b8b4ac", "5c5854", 0, -27, 8, -16, 23, -20, 15, -4, 15, 8, 24, 20, 6, 16, 0, 28, -6, 16, -24, 20, -15, 8,
          -15, -4, -23, -20, -8, -16)


def packet(pen):
    box(pen, "f05040", "a01818", -17, -25, 34, 50, 4)
    words(pen, "福", 0, 0, 22, "ffe08a", "7a1010")


def sack(top, bottom):
    def draw(pen):
        shape(pen, top, bottom, -13, -24, 13, -24, 5, -8, -5, -8)
        ball(pen, top, bottom, 0, 7, 19)
        box(pen, GOLD, "8a6420", -9, -14, 18, 5)
    return draw


def letter(pen):
    pen.rotate(0.2)
    box(pen, "f6ecd0", "c8b890", -16, -25, 32, 50)
    box(pen, "d84838", "a01818", -6, -19, 12, 38)


def net(pen):
    pen.arc(0, 0, 25, 0, math.tau)
    for offset in (-12, 0, 12):
        pen.new_sub_path()
        pen.arc(0, 0, 25, 0, math.tau)
        half = math.sqrt(25 ** 2 - offset ** 2)
        for start, end in (((offset, -half), (offset, half)), ((-half, offset), (half, offset))):
            pen.move_to(*start)
            pen.line_to(*end)
    ink(pen, GOLD)
    pen.set_line_width(2.5)
    pen.stroke()


def coin(pen):
    ball(pen, "ffe08a", "b87818", 0, 0, 22)
    box(pen, "3a2a10", "5a4018", -6, -6, 12, 12, 1)


def horn(pen):
    pen.move_to(10, -27)
    pen.curve_to(4, 0, -10, 9, -27, 7)
    pen.line_to(-25, 15)
    pen.curve_to(0, 21, 20, 8, 28, -11)
    pen.close_path()
    finish(pen, "f4dca4", "8a5a28")
    pen.translate(19, -19)
    pen.rotate(0.72)
    pen.scale(1, 0.45)
    ball(pen, "5a3818", "2a1808", 0, 0, 13)


ICONS = {
    1000: potion, 1001: lambda pen: words(pen, "?", 0, 0, 44), 1002: herb, 1003: gourd, 1004: sword("f0f2f4", "8a929c"),
    1005: sword("d8f4ff", "3890e8", 0.7), 1006: robe, 1007: boots, 1008: ruby(0.65, 0), 1009: ruby(0.9, 0.2),
    1010: ruby(1.1, 0.9), 1011: pelt, 1012: packet, 1013: sack("c890e8", "5c2c88"), 1014: letter,
    1015: sack("d8b880", "7a5830"), 1261: net, 1262: coin, 1263: horn,
}
for number, draw in ICONS.items():
    picture(f"itemicon{(number - 1000) // 16}/{number}", SIDE, SIDE)(
        lambda pen: (pen.translate(SIDE / 2, SIDE / 2), draw(pen)))

for first, glyphs, colours in ((1, "鹤翼静", ("5a9ac8", "1e3c64")), (4, "虎啸铁", ("c8823a", "64300e")),
                               (7, "雷雾雨", ("8a6ac8", "382464")), (10, "火捷怒", ("d85a3a", "701c14"))):
    for number, glyph in enumerate(glyphs, first):
        plaque(f"skillicon0/{number}", glyph, SIDE, SIDE, *colours)
