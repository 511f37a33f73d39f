"""The currencies, and the mark on a piece that is offered for sale."""

import math

from art import GOLD, ink, picture, rounded, shade, words

COINS = {"MainControl/Xianjin": ("钱", "e8b878", "9a6428"), "MainControl/bangdingyuanbao": ("宝", "ffe488", "c88818"),
         "MainControl/wencai": ("功", "a8d8f0", "4878a8"), "MainControl/TotalStar": ("星", "e0c0ff", "8860c0"),
         "MainControl10/yuebing": ("月", "f0d0a0", "b07840")}


def coin(name, glyph, top, bottom):
    @picture(name, 28, 28)
    def draw(pen):
        pen.arc(14, 14, 13, 0, math.tau)
        shade(pen, top, bottom, 0, 28)
        pen.fill()
        words(pen, glyph, 14, 14, 16, "3a2410", top)


for name, look in COINS.items():
    coin(name, *look)


@picture("BaseControl/ItemGive", 64, 64)
def offered(pen):
    rounded(pen, 1, 1, 62, 62, 6)
    shade(pen, "6b512b", "3a2a19", 0, 64)
    pen.fill_preserve()
    ink(pen, GOLD)
    pen.set_line_width(2)
    pen.stroke()
