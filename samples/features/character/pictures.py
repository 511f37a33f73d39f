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


@picture("righttoppet0/30200", 64, 64)
def fox(pen):
    medallion(pen)
    for code, points in (("e07a35", [(14, 11), (26, 22), (38, 22), (50, 11), (53, 36), (32, 54), (11, 36)]),
                         (IVORY, [(11, 36), (26, 39), (32, 50), (38, 39), (53, 36), (32, 54)])):
        for point in points:
            pen.line_to(*point)
        ink(pen, code)
        pen.fill()
    ink(pen, INK)
    for x, y in ((24, 33), (40, 33), (32, 51)):
        pen.arc(x, y, 2.5, 0, math.tau)
        pen.fill()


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
