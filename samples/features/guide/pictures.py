import math

from art import animation, glow, ink

BRIGHT = "ffe68a"


@animation("ani/guide/spark", 32, 32)
def spark(pen, time):
    glow(pen, 0, 0, 12 + 3 * math.sin(math.tau * time), BRIGHT)
    glow(pen, 0, 0, 5, "ffffff")


@animation("ani/guide/press", 80, 80, milliseconds=900)
def press(pen, time):
    pen.arc(0, 0, 8 + 28 * time, 0, math.tau)
    ink(pen, BRIGHT, 1 - time)
    pen.set_line_width(4)
    pen.stroke()


def corner(number, across, down):
    @animation(f"ani/guide/corner{number}", 56, 56, milliseconds=900)
    def draw(pen, time):
        pen.scale(across, down)
        out = -3 - 2 * math.sin(math.tau * time)
        for x, y in ((0, 22), (0, 0), (22, 0)):
            pen.line_to(out + x, out + y)
        ink(pen, BRIGHT)
        pen.set_line_width(4)
        pen.stroke()


for number, towards_inside in enumerate(((1, 1), (1, -1), (-1, 1), (-1, -1))):
    corner(number, *towards_inside)
