"""Twelve animated faces. A frame's picture is named 10000 + 100 * emotion + frame; the table is in emotions.rows."""

import math

import cairo

from art import ink, picture, shade

SIDE, FRAMES = 32, 6
BROWN, RED, BLUE, WHITE = "4a2a10", "e0403a", "5ab4f0", "ffffff"


def line(pen, *points, colour=BROWN):
    pen.new_path()
    for point in points:
        pen.line_to(*point)
    ink(pen, colour)
    pen.stroke()


def dot(pen, x, y, width, height, colour=BROWN, opacity=1):
    pen.save()
    pen.translate(x, y)
    pen.scale(width, max(height, 0.4))
    pen.arc(0, 0, 1, 0, math.tau)
    pen.restore()
    ink(pen, colour, opacity)
    pen.fill()


def bow(pen, x, y, half, depth):
    """Hangs down for a positive depth."""
    line(pen, *((x + half * step / 4, y + depth * (1 - (step / 4) ** 2)) for step in range(-4, 5)))


def heart(pen, x, y, size):
    pen.move_to(x, y + size)
    pen.curve_to(x - 2.2 * size, y - 0.4 * size, x - 0.6 * size, y - 1.6 * size, x, y - 0.4 * size)
    pen.curve_to(x + 0.6 * size, y - 1.6 * size, x + 2.2 * size, y - 0.4 * size, x, y + size)
    ink(pen, RED)
    pen.fill()


# Each draws the features around (0, 0). The beat runs from 0 to 1 and back.

def smile(pen, beat):
    for x in (-5, 5):
        dot(pen, x, -3, 1.7, 2.6 if beat < 0.9 else 0)
    bow(pen, 0, 4, 6, 3.5)


def laugh(pen, beat):
    for x in (-5, 5):
        bow(pen, x, -3, 2.5, -2.5)
    dot(pen, 0, 5, 5.5, 2.5 + 2 * beat)
    dot(pen, 0, 6.5 + beat, 3, 1 + beat, RED)


def wink(pen, beat):
    dot(pen, -5, -3, 1.7, 2.6)
    dot(pen, 5, -3, 1.7 + beat, 2.6 * (1 - beat))
    dot(pen, 2, 7.5, 2.4, 1.5 + 1.5 * beat, RED)
    bow(pen, 0, 4, 6, 2.5)


def love(pen, beat):
    for x in (-5.5, 5.5):
        heart(pen, x, -3, 3 + 1.3 * beat)
    bow(pen, 0, 5, 4.5, 3)


def cry(pen, beat):
    for x in (-5.5, 5.5):
        dot(pen, x, 1 + 3 * beat, 1.8, 3 + 3 * beat, BLUE)
        bow(pen, x, -4, 2.5, 1.5)
    bow(pen, 0, 8, 3, -3)


def angry(pen, beat):
    dot(pen, 0, 0, 13.5, 13.5, RED, 0.25 + 0.4 * beat)
    for side in (-1, 1):
        dot(pen, 5 * side, -1.5, 1.6, 1.8)
        line(pen, (8 * side, -7), (2.5 * side, -4))
    bow(pen, 0, 8, 4.5, -2.5)


def amazed(pen, beat):
    for x in (-5, 5):
        dot(pen, x, -3.5, 3 + beat, 3.4 + beat, WHITE)
        dot(pen, x, -3.5, 1.3, 1.3)
    dot(pen, 0, 7, 2 + beat, 2 + 1.5 * beat)


def sleep(pen, beat):
    for x in (-5, 5):
        bow(pen, x, -2, 2.5, 1.8)
    dot(pen, -1, 7, 1.8, 1.2 + beat)
    dot(pen, 5 + 2 * beat, 4, 2 + 3 * beat, 2 + 3 * beat, BLUE, 0.7)


def shy(pen, beat):
    for side in (-1, 1):
        dot(pen, 8 * side, 3, 3.2, 2, RED, 0.25 + 0.5 * beat)
        dot(pen, 4.5 * side + 2 * beat - 1, -2, 1.5, 2)
    bow(pen, 0, 6, 2.5, 1.3)


def cool(pen, beat):
    line(pen, (-12, -6), (12, -6), colour="101010")
    for x in (-5.5, 5.5):
        dot(pen, x, -3.5, 4.6, 3.4, "101010")
        dot(pen, x - 2.5 + 5 * beat, -4, 0.8, 1.5, WHITE, 0.8)
    line(pen, (-3, 7), (2, 7), (5.5, 5))


def sweat(pen, beat):
    for x in (-5, 5):
        line(pen, (x - 2.5, -2), (x + 2.5, -2))
    line(pen, (-4, 7), (4, 7))
    dot(pen, 10, -8 + 6 * beat, 2.4, 3.6, BLUE)


def dizzy(pen, beat):
    for x in (-5.5, 5.5):
        line(pen, *((x + turn / 6 * math.cos(turn / 2 + 4 * beat), -3 + turn / 6 * math.sin(turn / 2 + 4 * beat))
                    for turn in range(22)))
    line(pen, *((x, 7 + math.sin(x + 3 * beat)) for x in range(-5, 6)))


for emotion, features in enumerate((smile, laugh, wink, love, cry, angry, amazed, sleep, shy, cool, sweat, dizzy)):
    for frame in range(FRAMES):
        @picture(f"emotionicon0/{10000 + 100 * emotion + frame}", SIDE, SIDE)
        def face(pen):
            beat = 1 - abs(2 * frame / FRAMES - 1)
            pen.translate(SIDE / 2, SIDE / 2 + 0.5 - beat)
            pen.set_line_cap(cairo.LINE_CAP_ROUND)
            pen.set_line_width(1.4)
            pen.arc(0, 0, 14, 0, math.tau)
            shade(pen, "ffe88a", "f0a830", -14, 14)
            pen.fill_preserve()
            ink(pen, "9a6414")
            pen.stroke()
            features(pen, beat)
