"""The flash in the middle of the screen with which a battle opens."""

from art import IVORY, animation, glow


@animation("ani/battle/flash", 256, 256, 6, 420, (128, 128))
def flash(pen, time):
    glow(pen, 0, 0, 40 + 85 * time, IVORY, 0.9 * (1 - time))
