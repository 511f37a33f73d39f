"""Draws figures that are put together from balls, rods and cones, seen from above at a slant.

A point is (to the figure's left, ahead of it, above the ground), in pixels; angles are in degrees.
"""

import functools
import math
from typing import NamedTuple

import cairo

SIN, COS = 0.42, 0.91  # Of the angle at which the ground is seen.


class Shape(NamedTuple):
    start: tuple
    end: tuple
    start_radius: float
    end_radius: float
    colour: str
    cut: bool = False  # Its ends are flat, not round.
    inked: bool = True
    nearer: float = 0  # Decides among shapes that are about as near.
    part: str = "body"


def rod(start, end, start_radius, end_radius, colour, **options):
    return Shape(start, end, start_radius, end_radius, colour, **options)


def ball(centre, radius, colour, **options):
    return Shape(centre, centre, radius, radius, colour, **options)


def cone(*arguments, **options):
    return rod(*arguments, cut=True, **options)


def dot(*arguments, **options):
    return ball(*arguments, inked=False, **options)


def plus(point, other):
    return point[0] + other[0], point[1] + other[1], point[2] + other[2]


def reach(start, length, angle, outwards=0):
    """From `start` on: at 0 downwards, at 90 ahead, at 180 upwards."""
    angle = math.radians(angle)
    return plus(start, (outwards, length * math.sin(angle), -length * math.cos(angle)))


def changed(shapes, change, scale=1):
    return [Shape(change(shape.start), change(shape.end), shape.start_radius * scale, shape.end_radius * scale,
                  *shape[4:]) for shape in shapes]


def moved(shapes, by):
    return changed(shapes, lambda point: plus(point, by))


def scaled(shapes, scale):
    return changed(shapes, lambda point: (point[0] * scale, point[1] * scale, point[2] * scale), scale)


def tilted(shapes, angle, height=0, sideways=False):
    """Leaning ahead, or to the left, around a point that high."""
    sin, cos = math.sin(math.radians(angle)), math.cos(math.radians(angle))

    def tilt(point):
        left, ahead, up = point[0], point[1], point[2] - height
        if sideways:
            return left * cos + up * sin, ahead, height + up * cos - left * sin
        return left, ahead * cos + up * sin, height + up * cos - ahead * sin

    return changed(shapes, tilt) if angle else shapes


class Stroke(NamedTuple):
    """A shape as the screen shows it."""

    depth: float
    x: float
    y: float
    dx: float
    dy: float
    squash: float  # Of its ends, along its length.
    shape: Shape

    def bounds(self):
        first, second = self.shape.start_radius + 2, self.shape.end_radius + 2
        return (min(self.x - first, self.x + self.dx - second), min(self.y - first, self.y + self.dy - second),
                max(self.x + first, self.x + self.dx + second), max(self.y + first, self.y + self.dy + second))


def seen(shapes, direction):
    """From back to front, for a figure that faces that way: 0 is up, and they run clockwise."""
    sin, cos = math.sin(direction * math.pi / 4), -math.cos(direction * math.pi / 4)

    def view(point):
        towards = point[1] * cos - point[0] * sin
        return point[0] * cos + point[1] * sin, towards * SIN - point[2] * COS, towards + 0.25 * point[2]

    strokes = []
    for shape in shapes:
        (x, y, near), (end_x, end_y, end_near) = view(shape.start), view(shape.end)
        squash = 1
        if shape.cut:
            shown = math.hypot(end_x - x, end_y - y) / math.dist(shape.start, shape.end)
            squash = math.sqrt(max(1 - shown * shown, 0.04))
        strokes.append(Stroke((near + end_near) / 2 + shape.nearer, x, y, end_x - x, end_y - y, squash, shape))
    return sorted(strokes, key=lambda stroke: stroke.depth)


def bounds(strokes):
    lefts, tops, rights, bottoms = zip(*(stroke.bounds() for stroke in strokes))
    return math.floor(min(lefts)), math.floor(min(tops)), math.ceil(max(rights)), math.ceil(max(bottoms))


@functools.cache
def tones(colour):
    """Light, plain, shade and ink."""
    plain = [byte / 255 for byte in bytes.fromhex(colour)]

    def towards(other, share):
        return [own + (theirs - own) * share for own, theirs in zip(plain, other)]

    return towards((1, 0.98, 0.9), 0.25), plain, towards((0.15, 0.12, 0.3), 0.25), towards((0.1, 0.06, 0.12), 0.7)


def outline(context, stroke):
    first, second = stroke.shape.start_radius, stroke.shape.end_radius
    length = math.hypot(stroke.dx, stroke.dy) / stroke.squash
    context.save()
    context.translate(stroke.x, stroke.y)
    context.rotate(math.atan2(stroke.dy, stroke.dx))
    context.scale(stroke.squash, 1)
    if length <= abs(first - second):
        context.arc(0 if first > second else length, 0, max(first, second), 0, math.tau)
    else:
        touch = math.acos((first - second) / length)
        context.arc(0, 0, first, touch, math.tau - touch)
        context.arc(length, 0, second, -touch, touch)
    context.close_path()
    context.restore()


def paint(context, stroke):
    light, plain, shade, ink = tones(stroke.shape.colour)
    outline(context, stroke)
    if stroke.shape.inked:
        context.set_source_rgb(*ink)
        context.stroke_preserve()
        left, top, right, bottom = stroke.bounds()
        gradient = cairo.LinearGradient(left, top, right, bottom)
        for place, tone in (0.15, light), (0.5, plain), (0.9, shade):
            gradient.add_color_stop_rgb(place, *tone)
        context.set_source(gradient)
    else:
        context.set_source_rgb(*plain)
    context.fill()


def draw(context, strokes, own):
    """Draws the strokes of the parts `own`. The others only cut out what they cover."""
    context.set_line_width(1.8)
    context.set_line_join(cairo.LINE_JOIN_ROUND)
    begun = False
    for stroke in strokes:
        is_own = stroke.shape.part in own
        begun = begun or is_own
        if is_own:
            context.set_operator(cairo.OPERATOR_OVER)
            paint(context, stroke)
        elif begun:
            context.set_operator(cairo.OPERATOR_DEST_OUT)
            context.set_source_rgb(0, 0, 0)
            outline(context, stroke)
            if stroke.shape.inked:
                context.stroke_preserve()
            context.fill()
