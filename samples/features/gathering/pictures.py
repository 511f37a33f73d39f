import math

from art import animation, glow


@animation("ani/gathering/glow", 80, 88, milliseconds=1400, origin=(40, 68))
def sparkle(pen, time):
    glow(pen, 0, -14, 32, "d6ffb0", 0.22 + 0.1 * math.sin(2 * math.pi * time))
    for spark in range(5):
        rise = (time + spark * 0.41) % 1
        glow(pen, (spark - 2) * 11, -8 - 52 * rise, 5, "ffffe0", 1 - rise)


@animation("ani/gathering/touched", 96, 96, milliseconds=480, origin=(48, 62))
def touched(pen, time):
    glow(pen, 0, -14, 16 + 30 * time, "f0ffd0", 0.8 * (1 - time))
