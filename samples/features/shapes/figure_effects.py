"""What shows around a figure in the world. An effect's origin lies at the figure's feet."""

import math

from art import GOLD, INK, animation, glow, ink, picture_file, rounded, shade, words

HEAD = -122  # The middle of a mark.

for kind, radius in ((1, 18), (2, 25), (3, 34)):
    @animation(f"ani/figure/shadow{kind}", 2 * radius + 12, radius + 8, frames=1)
    def shadow(pen, time):
        pen.scale(1, 0.45)
        glow(pen, 0, 0, radius + 6, INK, 0.6)


def over_head(name):
    """A mark that bobs; draw(pen) draws it around (0, 0)."""
    def add(draw):
        @animation(f"ani/figure/{name}", 40, 48, frames=6, milliseconds=900, origin=(20, 24 - HEAD))
        def bob(pen, time):
            pen.translate(0, HEAD + 3 * math.sin(2 * math.pi * time))
            draw(pen)

    return add


def stroke(pen, points, code, width):
    for own, broader in ((INK, 2.5), (code, 0)):
        for point in points:
            pen.line_to(*point)
        ink(pen, own)
        pen.set_line_width(width + broader)
        pen.stroke()


for effect, (sign, code) in {10147: ("!", "ffd23f"), 10148: ("?", "b9bec8"), 10149: ("?", "ffd23f"),
                             10150: ("!", "6fc8ff"), 10151: ("!", "ff6b57")}.items():
    over_head(f"quest{effect}")(lambda pen: (glow(pen, 0, 0, 20, code, 0.5), words(pen, sign, 0, 0, 36, code)))


@over_head("fighting")
def crossed_swords(pen):
    for side in (-1, 1):
        stroke(pen, [(-13 * side, -13), (13 * side, 13)], "e8eef5", 3)
        stroke(pen, [(3 * side, 12), (12 * side, 3)], GOLD, 3)


@over_head("leader")
def pennant(pen):
    for point in ((-8, -15), (15, -7), (-8, 2)):
        pen.line_to(*point)
    ink(pen, "d8402f")
    pen.fill()
    stroke(pen, [(-8, -17), (-8, 16)], GOLD, 2)


@over_head("watching")
def eye(pen):
    for radius, squeeze, code in ((16, 0.6, INK), (14, 0.55, "f2e8d0"), (6, 1, "33304a")):
        pen.save()
        pen.scale(1, squeeze)
        pen.arc(0, 0, radius, 0, 2 * math.pi)
        pen.restore()
        ink(pen, code)
        pen.fill()


for name, code in (("visited", "8dffa0"), ("leap", "e8f6ff")):
    @animation(f"ani/figure/{name}", 80, 40, frames=6)
    def ripple(pen, time):
        pen.scale(1, 0.45)
        pen.arc(0, 0, 24 + 12 * time, 0, 2 * math.pi)
        ink(pen, code, 1 - 0.7 * time)
        pen.set_line_width(4)
        pen.stroke()


# The pieces of a number that pops up stand by their left edges, and rise.
for name, text, width in [("_exp", "EXP", 60), *((sign, sign, 16) for sign in "+0123456789")]:
    @animation(f"ani/figure/gain{name}", width, 64, frames=10, milliseconds=1000, origin=(0, 160))
    def gain(pen, time):
        words(pen, text, width / 2, -110 - 36 * time, 23, "ffe066")


@picture_file("/image/title/champion.png", 112, 28)
def champion(pen):
    rounded(pen, 1, 1, 110, 26, 13)
    shade(pen, "b8402f", "7a1f1a", 0, 28)
    pen.fill()
    words(pen, "Champion", 56, 14, 17, GOLD)


for path, text, code in (("title/GM", "GM", GOLD), ("role/campred", "R", "d8402f"), ("role/campblue", "B", "3f78d8")):
    @picture_file(f"/image/{path}.tga", 24, 24)
    def badge(pen):
        pen.arc(12, 12, 11, 0, 2 * math.pi)
        ink(pen, code)
        pen.fill()
        words(pen, text, 12, 12, 12)
