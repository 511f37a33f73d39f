"""How a feature's Python files add pictures to the sample game. Each draws with cairo, in pixels:

    @picture("MainControl/bag", 64, 64)
    def bag(pen): ...

    for number, colour in POTIONS.items():
        picture(f"ItemIcon0/{number}", 64, 64)(lambda pen: potion(pen, colour))
"""

import io
import math
from collections import defaultdict
from typing import NamedTuple

import cairo
from PIL import Image

import xap
from drawing import rgb

FONT = "WenQuanYi Micro Hei"
GOLD, IVORY, INK = "d9b46c", "f2e8d0", "0a0d15"


class Entry(NamedTuple):
    image: Image.Image
    border: int = 0  # a picture with one is a frame: it also comes in nine parts


imagesets = defaultdict(dict)
files = {}


def render(width, height, draw):
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, width, height)
    draw(cairo.Context(surface))
    return Image.frombuffer("RGBA", (width, height), bytes(surface.get_data()), "raw", "BGRa", surface.get_stride())


def encoded(image):
    content = io.BytesIO()
    image.save(content, "PNG", compress_level=3)
    return content.getvalue()


def add(name, image, border=0):
    """`name` is "imageset/picture". Of two features that need the same picture, the first one's holds."""
    imageset, own = name.split("/", 1)
    imagesets[imageset].setdefault(own, Entry(image, border))


def picture(name, width, height, border=0):
    return lambda draw: add(name, render(width, height, draw), border)


def picture_file(path, width, height):
    """A PNG file of the package, such as "/image/battle/ground.png"."""
    return lambda draw: files.update({path: encoded(render(width, height, draw))})


def animation(name, width, height, frames=8, milliseconds=640, origin=None, blend=0):
    """The effect `name`, which starts with "ani". draw(pen, time) draws around (0, 0), which lies at `origin` or in the
    middle; the time runs from 0 to just under 1."""
    x, y = origin or (width // 2, height // 2)

    def section(direction, frame, layer):
        return xap.Section((-x, -y, width - x, height - y), "/frames.png", (frame / frames, 0, (frame + 1) / frames, 1))

    def add_frames(draw):
        strip = Image.new("RGBA", (width * frames, height))
        for frame in range(frames):
            strip.paste(render(width, height, lambda pen: (pen.translate(x, y), draw(pen, frame / frames))),
                        (frame * width, 0))
        files[f"/effect/{name}/frames.png"] = encoded(strip)
        files[f"/effect/{name}.xap"] = xap.pack(section, frames=frames, milliseconds=milliseconds, blend=blend)

    return add_frames


# Strokes that many pictures have. Colours are written "d9b46c".

def colour(code, opacity=1):
    return (*(channel / 255 for channel in rgb(code)), opacity)


def ink(pen, code, opacity=1):
    pen.set_source_rgba(*colour(code, opacity))


def shade(pen, top, bottom, y0, y1):
    """Sets a source that runs from one colour to another."""
    gradient = cairo.LinearGradient(0, y0, 0, y1)
    gradient.add_color_stop_rgba(0, *colour(top))
    gradient.add_color_stop_rgba(1, *colour(bottom))
    pen.set_source(gradient)


def glow(pen, x, y, radius, code, opacity=1):
    gradient = cairo.RadialGradient(x, y, 0, x, y, max(radius, 0.01))
    gradient.add_color_stop_rgba(0, *colour(code, opacity))
    gradient.add_color_stop_rgba(1, *colour(code, 0))
    pen.set_source(gradient)
    pen.paint()


def rounded(pen, x, y, width, height, radius):
    """The path of a box with round corners."""
    pen.new_sub_path()
    for quarter, (right, low) in enumerate(((1, 1), (0, 1), (0, 0), (1, 0))):
        pen.arc(x + (width - radius if right else radius), y + (height - radius if low else radius), radius,
                quarter * math.pi / 2, (quarter + 1) * math.pi / 2)
    pen.close_path()


def words(pen, text, x, y, size, code=IVORY, outline=INK):
    """Outlined text, centred on the point."""
    pen.select_font_face(FONT)
    pen.set_font_size(size)
    box = pen.text_extents(text)
    pen.move_to(x - box.x_bearing - box.width / 2, y - box.y_bearing - box.height / 2)
    pen.text_path(text)
    pen.set_line_join(cairo.LINE_JOIN_ROUND)
    pen.set_line_width(size / 6)
    ink(pen, outline)
    pen.stroke_preserve()
    ink(pen, code)
    pen.fill()


def plaque(name, text, width=48, height=48, top="b8402f", bottom="7a1f1a"):
    """A lacquered plate with a word or a glyph on it: enough for most marks and badges."""
    @picture(name, width, height)
    def draw(pen):
        rounded(pen, 1.5, 1.5, width - 3, height - 3, min(width, height) / 5)
        shade(pen, top, bottom, 0, height)
        pen.fill_preserve()
        ink(pen, GOLD)
        pen.set_line_width(1.5)
        pen.stroke()
        words(pen, text, width / 2, height / 2, min(0.6 * height, 1.5 * width / max(len(text), 1)))
