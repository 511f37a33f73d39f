"""The tavern's cards, stars and lights."""

import math

from art import GOLD, IVORY, animation, files, glow, ink, picture, plaque, rounded, words

for name, top, bottom in (("white", "6d7482", "3a404c"), ("green", "3f8a5a", "1f4a30"), ("blue", "3a74b8", "1c3a66"),
                          ("purple", "8555b0", "43265f"), ("orange", "d07a2c", "7a3c14"), ("gold", "dcb545", "86601a")):
    plaque(f"MainControl12/NPCback{name}", " ", 100, 125, top, bottom)
picture("roleandmonster16/9067", 96, 96)(lambda pen: words(pen, "侠", 48, 48, 72, GOLD))


@picture("MainControl12/chosen", 104, 104)
def chosen(pen):
    rounded(pen, 2, 2, 100, 100, 12)
    ink(pen, GOLD)
    pen.set_line_width(3)
    pen.stroke()


def star(name, width):
    @picture(f"MainControl1/{name}", 28, 28)
    def draw(pen):
        pen.rectangle(0, 0, width, 28)
        pen.clip()
        for corner in range(10):
            radius, angle = 6 if corner % 2 else 14, corner * math.pi / 5
            pen.line_to(14 + radius * math.sin(angle), 15 - radius * math.cos(angle))
        ink(pen, "ffd23f")
        pen.fill()


star("BattleLevelstar1", 28)
star("BattleLevelstar2", 14)


@animation("ani/tavern/turn", 320, 320, 6, 750)
def turn(pen, time):
    for ray in range(12):
        angle = (ray + time) * math.tau / 12
        glow(pen, 136 * math.cos(angle), 136 * math.sin(angle), 20, GOLD, 0.9)


animation("ani/tavern/glow", 200, 200, 6, 1000)(lambda pen, time: glow(pen, 0, 0, 30 + 70 * time, IVORY, 0.9))

# What dims the screen while a card is turned. One black pixel: the header of an uncompressed 32-bit picture, and its
# colour.
files["/image/blackback.tga"] = bytes([0, 0, 2] + [0] * 9 + [1, 0, 1, 0, 32, 8] + [0, 0, 0, 150])
