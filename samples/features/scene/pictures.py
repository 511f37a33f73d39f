import io
import math

import art
from art import GOLD, animation, glow, ink, words


def ring(pen, radius, code, opacity, width=3):
    """On the ground, and so flattened."""
    pen.save()
    pen.scale(1, 0.55)
    pen.arc(0, 0, radius, 0, 2 * math.pi)
    pen.restore()
    ink(pen, code, opacity)
    pen.set_line_width(width)
    pen.stroke()


@animation("ani/scene/touch", 64, 40, milliseconds=420)
def touch(pen, time):
    ring(pen, 8 + 22 * time, "fff3c4", 1 - time)
    ring(pen, 3 + 11 * time, GOLD, 1 - time, 2)


@animation("ani/scene/gate", 128, 112, milliseconds=1200, origin=(64, 76))
def gate(pen, time):
    glow(pen, 0, -8, 44, "9fe8ff", 0.45)
    for wave in (time, (time + 0.5) % 1):
        ring(pen, 22 + 38 * wave, "c8f4ff", 1 - wave)
    for spark in range(7):
        rise = (time + spark * 0.37) % 1
        glow(pen, (spark - 3) * 13, -66 * rise, 5, "ffffff", 1 - rise)


@animation("ani/scene/dream", 1024, 768, frames=1)
def dream(pen, time):
    glow(pen, 0, 0, 640, "cdb8ff", 0.3)


def sign(name, text, code):
    @animation(name, 128, 160, milliseconds=960, origin=(64, 156))
    def draw(pen, time):
        words(pen, text, 0, -136 + 3 * math.sin(2 * math.pi * time), 19, code)


sign("ani/scene/autowalk", "On the way", "9fe8ff")
sign("ani/scene/pacing", "Patrolling", "ffd27a")

for name, code in (("movieblack", "000000"), ("movie", "f2e8d0")):
    content = io.BytesIO()
    art.render(8, 8, lambda pen: (ink(pen, code), pen.paint())).save(content, "TGA")
    art.files[f"/image/movie/{name}.tga"] = content.getvalue()
