"""The pictures that widgets look up by name."""

import math

import art
from art import GOLD, IVORY, ink, picture, rounded, shade


def plate(pen, width, height, top, bottom, edge, edge_opacity, radius=5):
    rounded(pen, 0.5, 1.5, width - 1, height - 3, radius)
    shade(pen, top, bottom, 0, height)
    pen.fill_preserve()
    ink(pen, edge, edge_opacity)
    pen.set_line_width(1)
    pen.stroke()


QUIET, CHOSEN = ("2b3548", "1c2433", IVORY, 0.14), ("6b512b", "3a2a19", GOLD, 1)
ROW, LACQUER, SPENT = ("182031", "131a28", IVORY, 0.06), ("b8402f", "7a1f1a", GOLD, 1), ("1b1e24", "121418", IVORY, 0.1)


def add_plate(name, width, height, style):
    picture(name, width, height)(lambda pen: plate(pen, width, height, *style))


def add_brush(names, style):
    whole = art.render(24, 40, lambda pen: plate(pen, 24, 40, *style))
    for index, name in enumerate(names.split()):
        art.add(f"component5/{name}", whole.crop((8 * index, 0, 8 * index + 8, 40)))


add_brush("SelectionBrushLeft SelectionBrushMiddle SelectionBrushRight", CHOSEN)
add_brush("NormalBrushLeft NormalBrushMinddle NormalBrushRight", ROW)
add_plate("component5/TreeItemSelected", 24, 40, CHOSEN)
add_plate("component/ListBoxItemMouseOn", 24, 40, QUIET)

for name, style in {"Normal": QUIET, "Pushed": QUIET, "LittleNormal": CHOSEN, "LittlePushed": LACQUER}.items():
    add_plate(f"MainControl3/Track{name}", 220, 44, style)

for size, height in {"Small": 54, "Big": 100}.items():
    add_plate(f"MainControl15/AchievementNormal{size}", 380, height, QUIET)
    add_plate(f"MainControl15/AchievementDisable{size}", 380, height, SPENT)

    @picture(f"MainControl15/AchievementHover{size}", 380, height)
    def hover(pen):
        rounded(pen, 1, 2, 378, height - 4, 5)
        ink(pen, GOLD)
        pen.stroke()


@picture("MainControl15/AchievementDisable", 50, 50)
def veil(pen):
    rounded(pen, 0, 0, 50, 50, 6)
    ink(pen, art.INK, 0.6)
    pen.fill()


@picture("BaseControl/ItemLock", 72, 72)
def lock(pen):
    plate(pen, 72, 72, "07090e", "151a26", GOLD, 0.25, 6)
    ink(pen, "6b6350")
    pen.set_line_width(4)
    pen.arc(36, 31, 8, math.pi, 0)
    pen.rel_line_to(0, 4)
    pen.move_to(28, 31)
    pen.rel_line_to(0, 4)
    pen.stroke()
    rounded(pen, 23, 34, 26, 19, 3)
    shade(pen, "8a7c58", "554a33", 34, 53)
    pen.fill()
    ink(pen, art.INK)
    pen.arc(36, 43, 3, 0, math.tau)
    pen.fill()


# What is pressed in parts: a rose of four petals, and a wheel of seven sectors.

def sector(pen, side, inner, share, first):
    """The path of a part of a ring, from `first` on; both are shares of a turn from the top."""
    start, gap = math.tau * (first - 0.25), 0.05
    pen.new_sub_path()
    pen.arc(side / 2, side / 2, side / 2 - 2, start + gap, start + math.tau * share - gap)
    pen.arc_negative(side / 2, side / 2, inner, start + math.tau * share - 2 * gap, start + 2 * gap)
    pen.close_path()


for petal in range(4):
    for state, (top, bottom, edge, opacity) in {"Normal": QUIET, "Hover": CHOSEN, "Pushed": LACQUER,
                                                "Disable": SPENT}.items():
        @picture(f"CartoonBtn/roseArea{petal + 1}{state}", 90, 90)
        def rose(pen):
            sector(pen, 90, 14, 0.25, petal / 4)
            shade(pen, top, bottom, 0, 90)
            pen.fill_preserve()
            ink(pen, edge, max(opacity, 0.4))
            pen.set_line_width(1.5)
            pen.stroke()


@picture("CartoonBtn/wheel", 90, 90)
def wheel(pen):
    for place in range(7):
        sector(pen, 90, 18, 1 / 7, place / 7)
        shade(pen, *(LACQUER if place == 0 else QUIET)[:2], 0, 90)
        pen.fill_preserve()
        ink(pen, GOLD, 0.6)
        pen.set_line_width(1.5)
        pen.stroke()
