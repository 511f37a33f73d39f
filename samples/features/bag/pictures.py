"""The bag's empty slots and rows, and the lights on its cells."""

import math

from art import GOLD, IVORY, animation, glow, ink, picture, plaque, rounded, shade, words

SLOTS = {"Weapon": "剑", "Cuff": "腕", "Accessories": "佩", "Armour": "衣", "Belt": "带", "Shoe": "靴", "Head": "冠",
         "Back": "囊", "Mask": "面", "Fashion": "裳", "Single": ""}


def plate(name, width, height, top, bottom, rim, glyph="", colour="56607a"):
    @picture(name, width, height)
    def draw(pen):
        rounded(pen, 0.5, 0.5, width - 1, height - 1, 6)
        shade(pen, top, bottom, 0, height)
        pen.fill_preserve()
        ink(pen, GOLD, rim)
        pen.set_line_width(1)
        pen.stroke()
        words(pen, glyph, width / 2, height / 2, 30, colour, top)


for name, glyph in SLOTS.items():
    plate(f"BaseControl/{name}", 64, 64, "0b0f18", "1a2233", 0.3 if glyph else 0.8, glyph)
plate("BaseControl/EquipBroken", 64, 64, "4a1414", "200a0a", 0.3)
plate("BaseControl/EquipNiche", 140, 348, "131a2a", "2c3850", 0.2)
plate("MainControl5/EquipX", 64, 64, "0b0f18", "1a2233", 0.3, "×", "b8402f")
plate("MainControl9/shopcellnormal", 308, 84, "232c3d", "182031", 0.15)
plate("MainControl9/shopcellchoose", 308, 84, "6b512b", "3a2a19", 1)

for number, glyph in enumerate("金木水火土", 1016):
    plaque(f"itemicon1/{number}", glyph, 40, 40, "8a6ac8", "382464")


@picture("BaseControl/Ingot", 48, 48)
def ingot(pen):
    pen.arc(24, 22, 10, 0, math.tau)
    ink(pen, "ffe9a8")
    pen.fill()
    pen.move_to(3, 16)
    pen.curve_to(14, 28, 34, 28, 45, 16)
    pen.curve_to(42, 44, 6, 44, 3, 16)
    shade(pen, "ffd868", "b87818", 16, 38)
    pen.fill()


def rim(code):
    def draw(pen, time):
        rounded(pen, -34, -34, 68, 68, 7)
        ink(pen, code, 0.6 + 0.35 * math.sin(math.tau * time))
        pen.set_line_width(3)
        pen.stroke()
    return draw


def ripple(pen, time):
    pen.scale(1, 0.3)
    pen.arc(0, 0, 24 + 30 * time, 0, math.tau)
    ink(pen, GOLD, 0.7 * (1 - time))
    pen.set_line_width(4)
    pen.stroke()


animation("animation/bag/new", 80, 80, milliseconds=960)(rim("ffe27a"))
animation("animation/bag/wearable", 80, 80, milliseconds=960)(rim("8fe08a"))
animation("animation/bag/ground", 120, 40, milliseconds=1600)(ripple)
animation("animation/bag/burst", 200, 200)(lambda pen, time: glow(pen, 0, 0, 40 + 60 * time, "ffe9a8", 1 - time))
animation("animation/bag/light", 48, 48)(lambda pen, time: glow(pen, 0, 0, 18 + 5 * math.sin(math.tau * time), "ffe9a8"))
animation("animation/bag/swipe", 200, 48, milliseconds=1200)(lambda pen, time: glow(pen, 70 - 140 * time, 0, 22, IVORY))
