"""The moon over the login screen, whose middle lies at (512, 384)."""

import math

from art import animation, glow, ink

RADIUS, SIDE = 60, 420


@animation("ani/login/moon", SIDE, SIDE, frames=1, origin=(SIDE // 2 + 362, SIDE // 2 + 244))
def moon(pen, _):
    pen.translate(-362, -244)
    for radius in range(RADIUS + 30, SIDE // 2, 30):
        glow(pen, 0, 0, radius, "fdf6dc", 0.08)
    ink(pen, "fdf6dc")
    pen.arc(0, 0, RADIUS, 0, math.tau)
    pen.fill_preserve()
    pen.clip()
    for x, y, radius in ((-22, -20, 30), (8, -30, 22), (26, 4, 20), (-12, 26, 18), (-40, 12, 16)):
        glow(pen, x, y, radius, "b9b48f", 0.34)
