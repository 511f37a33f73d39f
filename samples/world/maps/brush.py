"""Strokes that the ground and the scenery share."""

import math

from art import ink

OUTLINE = "3a2c2a"


def oval(pen, x, y, across, down):
    pen.save()
    pen.translate(x, y)
    pen.scale(across, down)
    pen.new_sub_path()
    pen.arc(0, 0, 1, 0, math.tau)
    pen.restore()


def trace(pen, points):
    pen.new_sub_path()
    for point in points:
        pen.line_to(*point)


def fill(pen, code=None, opacity=1, outline=None):
    """Without a colour, in the pen's own."""
    if code:
        ink(pen, code, opacity)
    pen.fill_preserve()
    if outline:
        stroke(pen, outline, 1.5)
    pen.new_path()


def stroke(pen, code, width, opacity=1):
    ink(pen, code, opacity)
    pen.set_line_width(width)
    pen.set_line_cap(1)
    pen.set_line_join(1)
    pen.stroke()


def line(pen, points, code, width, opacity=1):
    trace(pen, points)
    stroke(pen, code, width, opacity)


def shape(pen, points, code=None, opacity=1, outline=None):
    trace(pen, points)
    pen.close_path()
    fill(pen, code, opacity, outline)


def box(pen, x, y, width, height, code=None):
    pen.rectangle(x, y, width, height)
    fill(pen, code, outline=OUTLINE)


def spot(pen, x, y, across, down, code=None, opacity=1, outline=None):
    oval(pen, x, y, across, down)
    fill(pen, code, opacity, outline)


def curve(points, step=10):
    """Points about `step` apart on a smooth line through the given ones."""
    knots, result = [points[0], *points, points[-1]], []
    for a, b, c, d in zip(knots, knots[1:], knots[2:], knots[3:]):
        count = max(round(math.dist(b, c) / step), 1)
        for t in (number / count for number in range(count)):
            result.append(tuple(q + t * (r - p + t * (2 * p - 5 * q + 4 * r - s + t * (3 * (q - r) + s - p))) / 2
                                for p, q, r, s in zip(a, b, c, d)))
    return [*result, points[-1]]
