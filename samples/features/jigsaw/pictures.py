"""The painting of the jigsaw, the veil over a stray piece, and its effects."""

import io
import math

from art import animation, files, glow, ink, render, shade, words


def painting(pen):
    shade(pen, "5a7ab8", "f8d8a0", 0, 240)
    pen.paint()
    glow(pen, 205, 110, 110, "fff4d0", 0.9)
    ink(pen, "e8503a")
    pen.arc(205, 110, 58, 0, math.tau)
    pen.fill()
    for code, level, phase in (("6a7e98", 180, 0), ("3e5a68", 225, 2), ("1c3830", 275, 4)):
        for x in range(0, 321, 4):
            pen.line_to(x, level - 30 * math.sin(x / 47 + phase) - 12 * math.sin(x / 17 + phase) + x / 12)
        pen.line_to(320, 320)
        pen.line_to(0, 320)
        ink(pen, code)
        pen.fill()
    for row, glyph in enumerate("日出"):
        words(pen, glyph, 40, 42 + 44 * row, 38)


for path, form, image in (("morvessa.jpg", "JPEG", render(320, 320, painting).convert("RGB")),
                          ("puzzle.tga", "TGA", render(16, 16, lambda pen: (ink(pen, "ffffff"), pen.paint())))):
    content = io.BytesIO()
    image.save(content, form)
    files[f"/image/jigsaw/{path}"] = content.getvalue()


@animation("ani/jigsaw/chosen", 160, 160, frames=4, origin=(0, 0))
def chosen(pen, time):
    pen.rectangle(3, 3, 154, 154)
    pen.set_line_width(6)
    ink(pen, "ffd23f", 0.8 + 0.2 * math.sin(math.tau * time))
    pen.stroke()


for name, text in (("intro", "Ready?"), ("solved", "Whole again!")):
    animation(f"ani/jigsaw/{name}", 256, 64, frames=4)(
        lambda pen, time: words(pen, text, 0, 3 * math.sin(math.tau * time), 38, "ffe08a"))
