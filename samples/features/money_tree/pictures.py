"""The money tree."""

import math

from art import GOLD, ink, picture


def tree(pen, coins):
    def disc(x, y, radius, code):
        pen.arc(x, y, radius, 0, math.tau)
        ink(pen, code)
        pen.fill()

    pen.rectangle(90, 110, 20, 86)
    ink(pen, "6b4a32")
    pen.fill()
    for x, y, radius, code in ((56, 96, 46, "2f6b47"), (144, 96, 46, "2f6b47"), (100, 62, 56, "3f8a5a")):
        disc(x, y, radius, code)
    for x, y in coins:
        disc(x, y, 10, GOLD)
        pen.rectangle(x - 3, y - 3, 6, 6)
        ink(pen, "6b4a32")
        pen.fill()


COINS = (44, 100), (76, 50), (116, 34), (104, 84), (142, 70), (158, 112), (72, 118)
picture("MoneyTree/tree", 200, 200)(lambda pen: tree(pen, COINS))
picture("MoneyTree/bare", 200, 200)(lambda pen: tree(pen, ()))
