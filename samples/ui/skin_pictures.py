"""The small pictures of the skin. Each is a function from a pixel's centre to (r, g, b, opacity from 0 to 1)."""

import math
from typing import Callable, NamedTuple

from drawing import clamp, mix, rgb, smooth, wave

GOLD = rgb("d9b46c")
IVORY = rgb("f2e8d0")


class Picture(NamedTuple):
    width: int
    height: int
    paint: Callable
    border: int = 0  # a picture with one is a frame: its corners keep their size, and the rest stretches


def over(below, colour, opacity):
    total = opacity + below[3] * (1 - opacity)
    return (*mix(below[:3], colour, opacity / total), total) if total else below


def box(top, bottom, opacity, edge, edge_opacity, radius, shadow=0, inlay=0):
    """A rounded box with a line along its edge, a soft shadow around it, and a second line `inlay` pixels inside."""
    side, border = 64, shadow + inlay + radius + 2

    def paint(x, y):
        across, down = (abs(place - side / 2) - (side / 2 - shadow - radius) for place in (x, y))
        outside = math.hypot(max(across, 0), max(down, 0)) + min(max(across, down), 0) - radius
        pixel = (0, 0, 0, 0.4 * (1 - clamp(outside / shadow)) ** 2 if shadow and outside > -1 else 0)
        pixel = over(pixel, mix(rgb(top), rgb(bottom), y / side), opacity * clamp(0.5 - outside))
        pixel = over(pixel, edge, edge_opacity * clamp(1.1 - abs(outside + 0.5)))
        return over(pixel, edge, 0.28 * clamp(1 - abs(outside + 0.5 + inlay))) if inlay else pixel

    return Picture(side, side, paint, border)


def plain(colour, opacity):
    return Picture(4, 4, lambda x, y: (*colour, opacity))


def gloss(x, y):
    """The grey of a rounded rod, to be tinted."""
    light = 255 * (0.62 + 0.38 * math.exp(-((y - 4) / 4.5) ** 2) - 0.1 * y / 16)
    return light, light, light, 1


def knob(x, y):
    outside = math.hypot(x - 16, y - 16) - 13
    pixel = over((0, 0, 0, 0.5 * clamp(1 - outside / 3)), mix(rgb("fbeec6"), rgb("b98c3e"), y / 32), clamp(0.5 - outside))
    return over(pixel, rgb("6b4a1c"), 0.55 * clamp(1 - abs(outside + 5)))


def strokes(side, *lines):
    """Lines from (x, y) to (x, y), in gold."""
    def distance(x, y, x0, y0, x1, y1):
        along = clamp(((x - x0) * (x1 - x0) + (y - y0) * (y1 - y0)) / ((x1 - x0) ** 2 + (y1 - y0) ** 2))
        return math.hypot(x - x0 - along * (x1 - x0), y - y0 - along * (y1 - y0))

    return Picture(side, side, lambda x, y: (*GOLD, clamp(1.7 - min(distance(x, y, *line) for line in lines))))


def rule(x, y):
    """A line that fades towards its ends, with a diamond in its middle."""
    line = clamp(1 - abs(y - 6.5)) * smooth((128 - abs(x - 128)) / 90) * (abs(x - 128) > 10)
    return (*GOLD, max(0.85 * line, clamp(5.5 - abs(x - 128) - abs(y - 6.5))))


def ring():
    """A circle drawn in one stroke of a brush that runs dry."""
    bristles, wobble = wave(128, 5, 2, 5), wave(128, 30, 2, 6)

    def paint(x, y):
        turn = (math.atan2(y - 128, x - 128) / math.tau - 0.3) % 1
        radius = math.hypot(x - 128, y - 128)
        off = radius - 106 - 2.5 * wobble[int(turn * 127)] + 5 * turn
        half = 11 * smooth(turn / 0.03) * (1 - 0.75 * turn)
        ink = clamp(half - abs(off)) * clamp(2.3 - 2.2 * turn + 1.3 * turn * bristles[int(off * 3) % 128])
        return over((8, 6, 12, 0.55 * smooth((116 - radius) / 24)), GOLD, 0.9 * ink * smooth((0.97 - turn) / 0.1))

    return Picture(256, 256, paint)


PICTURES = {
    "Ring": ring(),
    "Rule": Picture(256, 13, rule),
    "Panel": box("151b29", "0a0d15", 1, GOLD, 0.8, radius=8, shadow=10, inlay=5),
    "Button": box("b8402f", "7a1f1a", 1, GOLD, 1, radius=6, shadow=3, inlay=3),
    "QuietButton": box("364257", "1d2534", 0.96, GOLD, 0.55, radius=6, shadow=3),
    "Field": box("04060a", "0f141e", 1, GOLD, 0.45, radius=4),
    "Card": box("2b3548", "1c2433", 0.6, IVORY, 0.14, radius=6),
    "ChosenCard": box("6b512b", "3a2a19", 0.85, GOLD, 1, radius=6),
    "Seal": box("b8322a", "9c2620", 0.95, rgb("f0c9a8"), 0, radius=5, inlay=3),
    "Slot": box("0a0e17", "222c40", 0.95, GOLD, 0.5, radius=6, shadow=2, inlay=3),
    "Halo": box("ffe9a8", "ffd370", 0.1, rgb("ffe08a"), 1, radius=6, inlay=1),
    "Track": box("020306", "121826", 0.95, GOLD, 0.55, radius=2),
    "Gloss": Picture(4, 16, gloss),
    "Knob": Picture(32, 32, knob),
    "Up": strokes(24, (6, 15, 12, 9), (12, 9, 18, 15)),
    "Left": strokes(24, (15, 6, 9, 12), (9, 12, 15, 18)),
    "Right": strokes(24, (9, 6, 15, 12), (15, 12, 9, 18)),
    "Tick": strokes(24, (6, 12, 10, 17), (10, 17, 18, 7)),
    "Cross": strokes(24, (6, 6, 18, 18), (6, 18, 18, 6)),
    "CheckboxMark": strokes(24, (6, 12, 10, 17), (10, 17, 18, 7)),
    "Wrong": strokes(64, (22, 22, 42, 42), (22, 42, 42, 22)),  # stands for an icon that is missing
    "Down": strokes(24, (6, 9, 12, 15), (12, 15, 18, 9)),
    "Shade": plain((0, 0, 0), 0.45),
    "TextBrush": plain((255, 255, 255), 1),
    "Mouse": plain((0, 0, 0), 0),  # a finger needs no pointer
}
