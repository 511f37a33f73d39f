import math

import cairo

from art import GOLD, animation, colour, glow, ink, picture, plaque

# A quest in a menu: on offer, under way, ready.
plaque("MainControl/1", "!", 26, 26, "d9a03a", "8a5a14")
plaque("MainControl/2", "?", 26, 26, "6b7588", "364257")
plaque("MainControl/3", "?", 26, 26, "4aa868", "1f6638")
plaque("itemicon6/1100", "钱", 64, 64, "d9a03a", "8a5a14")
plaque("itemicon6/1101", "历", 64, 64, "4a86c8", "1f3f74")


@picture("Talk/shade", 8, 64)
def shade(pen):
    dusk = cairo.LinearGradient(0, 0, 0, 64)
    dusk.add_color_stop_rgba(0, *colour("0b0f18", 0))
    dusk.add_color_stop_rgba(1, *colour("0b0f18", 0.8))
    pen.set_source(dusk)
    pen.paint()


@animation("ani/talk/more", 32, 32, milliseconds=800)
def more(pen, time):
    pen.translate(0, 3 * math.sin(math.tau * time))
    for x, y in ((-9, -6), (9, -6), (0, 7)):
        pen.line_to(x, y)
    ink(pen, GOLD)
    pen.fill()


@animation("ani/talk/dream", 48, 48, milliseconds=1200)
def dream(pen, time):
    glow(pen, 0, 0, 18 + 5 * math.sin(math.tau * time), "e6dcff")
