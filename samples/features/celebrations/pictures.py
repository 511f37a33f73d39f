"""The effects of a new level, a finished quest and a gift of roses."""

import math
import random

from art import GOLD, animation, glow, ink, rounded, shade, words


def faded(pen, time, draw):
    """Comes quickly, stays, and goes."""
    pen.push_group()
    draw()
    pen.pop_group_to_source()
    pen.paint_with_alpha(min(1, 0.3 + 5 * time, 4 * (1 - time)))


def rays(pen, time):
    glow(pen, 0, 0, 40 + 40 * time, "ffe08a", 0.6)
    ink(pen, "ffe9a8", 0.55)
    for ray in range(12):
        angle = math.tau * (ray + time) / 12
        pen.move_to(0, 0)
        pen.arc(0, 0, 50 + 34 * time, angle, angle + 0.14)
    pen.fill()


animation("ani/celebration/rays", 170, 170, frames=12, milliseconds=1200)(
    lambda pen, time: faded(pen, time, lambda: rays(pen, time)))
animation("ani/celebration/level", 170, 170, frames=12, milliseconds=1500)(
    lambda pen, time: faded(pen, time, lambda: (rays(pen, time), words(pen, "Level up!", 0, -16 * time, 34, "ffe08a"))))


# The client shows it where tips float up, so it is drawn farther down, below the hero.
BANNER_DROP = 170


def banner(pen, text):
    pen.translate(0, BANNER_DROP)
    rounded(pen, -122, -24, 244, 48, 24)
    shade(pen, "b8402f", "6a1a16", -24, 24)
    pen.fill_preserve()
    ink(pen, GOLD)
    pen.stroke()
    words(pen, text, 0, 0, 25, "ffe9a8")


for name, text in (("finished", "Quest complete"), ("taken", "New quest")):
    animation(f"ani/celebration/{name}", 250, 54, milliseconds=1600, origin=(125, 27 - BANNER_DROP))(
        lambda pen, time: faded(pen, time, lambda: banner(pen, text)))


@animation("ani/celebration/petals", 256, 256, milliseconds=1200, origin=(128, 0))
def petals(pen, time):
    chance = random.Random(7)
    for _ in range(24):
        x, y = chance.uniform(-118, 118), (chance.random() + time) % 1
        ink(pen, chance.choice(("f0607a", "ffa8b8")), 1 - y)
        pen.arc(x + 5 * math.sin(9 * y), 256 * y, 4, 0, math.tau)
        pen.fill()
