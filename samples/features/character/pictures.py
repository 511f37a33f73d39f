"""The marks and lights of the portraits and the experience bar."""

import math

from art import GOLD, INK, IVORY, animation, glow, ink, picture, plaque, shade

plaque("MainControl/LevelUp", "↑", 26, 26, "4fa050", "256a2c")
plaque("MainControl/FreePoints", "+", 26, 26)
plaque("MainControl/OthersHidden", "隐", 24, 24, "4a5a78", "232c3d")
for rank in range(4):
    plaque(f"MainControl24/vip{rank}", f"VIP {rank}", 56, 24)

for icon, glyph in enumerate("睛眠空晓", 43):
    plaque(f"skillicon2/{icon}", glyph, 64, 64, "9a5ac8", "3c1c60")
plaque("itemicon18/1291", "虎", 64, 64, "c89a4a", "5a3c14")

picture("MainControl/Notch", 3, 12)(lambda pen: (ink(pen, INK, 0.8), pen.paint()))
picture("MainControl/Awakened", 132, 132)(lambda pen: glow(pen, 66, 66, 80, "b060ff"))


def medallion(pen):
    pen.arc(32, 32, 30, 0, math.tau)
    shade(pen, "4a5a78", "232c3d", 0, 64)
    pen.fill_preserve()
    ink(pen, GOLD)
    pen.stroke()


picture("MainControl/Head", 64, 64)(medallion)


def pet(number, *parts):
    """A part is a colour with a polygon's corners, or with one disc (x, y, radius) or more."""
    @picture(f"righttoppet0/{number}", 64, 64)
    def draw(pen):
        medallion(pen)
        for code, *shape in parts:
            ink(pen, code)
            if len(shape[0]) == 2:
                for corner in shape:
                    pen.line_to(*corner)
                pen.fill()
            else:
                for x, y, radius in shape:
                    pen.arc(x, y, radius, 0, math.tau)
                    pen.fill()


HOUND = (14, 11), (26, 22), (38, 22), (50, 11), (53, 36), (32, 54), (11, 36)
MUZZLE = (11, 36), (26, 39), (32, 50), (38, 39), (53, 36), (32, 54)
pet(30200, ("e07a35", *HOUND), (IVORY, *MUZZLE), (INK, (24, 33, 2.5), (40, 33, 2.5), (32, 51, 2.5)))
pet(30201, ("8a94a8", *HOUND), (IVORY, *MUZZLE), (GOLD, (24, 32, 3.5), (40, 32, 3.5)),
    (INK, (24, 32, 1.8), (40, 32, 1.8), (32, 51, 2.5)))
pet(30202, ("9a6c48", (12, 20), (20, 13), (27, 19), (37, 19), (44, 13), (52, 20), (54, 40), (42, 54), (22, 54), (10, 40)),
    (IVORY, (23, 48), (15, 36), (27, 42)), (IVORY, (41, 48), (49, 36), (37, 42)), ("d89a86", (32, 45, 9)),
    (INK, (29, 45, 1.8), (35, 45, 1.8), (23, 30, 2.5), (41, 30, 2.5)))
pet(30203, (IVORY, (20, 34), (44, 34), (42, 55), (22, 55)),
    ("d0443c", (8, 37), (12, 22), (24, 12), (40, 12), (52, 22), (56, 37)),
    (IVORY, (22, 24, 4.5), (38, 19, 3.5), (45, 30, 3)), (INK, (27, 44, 2.5), (37, 44, 2.5)))
pet(30204, (IVORY, (18, 24), (13, 6), (27, 19)), (IVORY, (46, 24), (51, 6), (37, 19)),
    ("5a9a62", (14, 24), (22, 17), (42, 17), (50, 24), (50, 44), (40, 56), (24, 56), (14, 44)),
    (INK, (22, 44), (42, 44), (38, 51), (26, 51)), (IVORY, (25, 46), (31, 46), (28, 38)), (IVORY, (33, 46), (39, 46), (36, 38)),
    (GOLD, (24, 31, 4), (40, 31, 4)), (INK, (24, 31, 1.8), (40, 31, 1.8)))


def pulse(time):
    return 0.7 + 0.3 * math.sin(math.tau * time)


@animation("ani/character/spark", 24, 24, frames=4)
def spark(pen, time):
    glow(pen, 0, 0, 12 * pulse(time), "fff6c8")


@animation("ani/character/full", 400, 20, frames=4, milliseconds=1200)
def full(pen, time):
    pen.scale(20, 1)
    glow(pen, 0, 0, 10, "fff6c8", pulse(time))


@animation("ani/character/low", 100, 20, frames=4)
def low(pen, time):
    pen.scale(5, 1)
    glow(pen, 0, 0, 10, "ff4030", pulse(time))


@animation("ani/character/ring", 80, 80, frames=4)
def ring(pen, time):
    pen.arc(0, 0, 33 + 4 * time, 0, math.tau)
    ink(pen, "ffe066", 1 - 0.7 * time)
    pen.set_line_width(4)
    pen.stroke()
