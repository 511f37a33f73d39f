"""The portraits of the hero, the heroine and the villagers."""

import math

from art import GOLD, ink, picture, shade

HAIR, SKIN = "221d2a", "f7d9b8"


def oval(pen, x, y, width, height, code, start=0):
    pen.save()
    pen.translate(x, y)
    pen.scale(width, height)
    pen.arc(0, 0, 1, start, math.tau)
    pen.restore()
    ink(pen, code)
    pen.fill()


def head(number, robe, buns=(), hair=HAIR, hat=None, beard=False):
    @picture(f"roleandmonster{(number - 9000) // 4}/{number}", 96, 96)
    def draw(pen):
        pen.arc(48, 48, 46, 0, math.tau)
        shade(pen, "4a5a78", "232c3d", 0, 96)
        pen.fill_preserve()
        ink(pen, GOLD)
        pen.stroke_preserve()
        pen.clip()
        oval(pen, 48, 100, 34, 28, robe)
        for x, y in buns:
            oval(pen, x, y, 10, 10, hair)
        oval(pen, 48, 47, 27, 26, hair)
        oval(pen, 48, 54, 22, 22, SKIN)
        oval(pen, 48, 46, 24, 18, hair, math.pi)
        if hat:
            oval(pen, 48, 41, *hat, math.pi)
        if beard:
            oval(pen, 48, 78, 12, 16, hair)
        for x in (39, 57):
            oval(pen, x, 56, 2.6, 3.8, HAIR)
        oval(pen, 48, 67, 4, 1.5, "b8584a")


head(9000, "3a74b8", [(48, 17)])
head(9001, "e884a4", [(25, 26), (71, 26)])
head(9101, "8d7fae", [(48, 17)], hair="eceae6", beard=True)
head(9102, "c98a3a", hat=(28, 25, "7c3b2e"))
head(9103, "b8403c", hat=(27, 30, "33304a"))
head(9104, "69b394", [(25, 26), (71, 26)], hair="5b3d2e")
head(9105, "8c9a62", hat=(43, 22, "d9b866"))
