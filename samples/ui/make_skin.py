"""Writes the sample game's skin: its two schemes with their looks, fonts and imagesets, in the older file form."""

import sys
from pathlib import Path

from drawing import write
from looks import FRAME_PARTS, LOOKS
from markup import tag, write_xml
from skin_pictures import PICTURES
from xap import png

SHEET = 512
MARGIN = 2  # of repeated pixels, so that a stretched picture takes no colour from its neighbour
FONT_SIZES = [10, 12, 16, 64]


def pack(pictures):
    """Lays the pictures side by side in rows. Answers the sheet and the corner of each."""
    corners, pixels = {}, {}
    x = y = row_end = 0
    for name, picture in pictures.items():
        width, height = picture.width + 2 * MARGIN, picture.height + 2 * MARGIN
        if x + width > SHEET:
            x, y = 0, row_end
        corners[name] = (x + MARGIN, y + MARGIN)
        for down in range(height):
            for across in range(width):
                *colour, opacity = picture.paint(min(max(across - MARGIN, 0), picture.width - 1) + 0.5,
                                                 min(max(down - MARGIN, 0), picture.height - 1) + 0.5)
                pixels[x + across, y + down] = [round(channel) for channel in (*colour, 255 * opacity)]
        x, row_end = x + width, max(row_end, y + height)
    if row_end > SHEET:
        raise ValueError("the pictures do not fit on their sheet")
    return png(SHEET, SHEET, lambda x, y: pixels.get((x, y), bytes(4))), corners


def image(name, x, y, width, height):
    return tag("Image", Name=name, XPos=x, YPos=y, Width=width, Height=height)


def images_of(name, corner):
    """The picture as a whole and, for a frame, its nine parts."""
    (x, y), (width, height, _, border) = corner, PICTURES[name]
    yield image(name, x, y, width, height)

    def thirds(start, length):
        return (start, border), (start + border, length - 2 * border), (start + length - border, border)

    for row, (top, high) in zip(FRAME_PARTS if border else [], thirds(y, height)):
        for part, (left, wide) in zip(row, thirds(x, width)):
            yield image(name + part, left, top, wide, high)


def write_imageset(ui, name, picture_file, images):
    file = f"{name.lower()}.imageset"
    write_xml(ui / "imagesets" / file, tag("Imageset", *images, Name=name, Imagefile=picture_file))
    return tag("Imageset", Filename=file)


def write_font(ui, size):
    name = f"simhei-{size}"
    write_xml(ui / "fonts" / f"{name}.font", tag("Font", Name=name, Filename="simhei.ttf", Type="FreeType", Size=size))
    return tag("Font", Filename=f"{name}.font")


def write_looks(ui):
    looks = (tag("WidgetLook", *look.parts, name=f"TaharezLook/{name}") for name, look in LOOKS.items())
    write_xml(ui / "looknfeel/taharezlook.looknfeel", tag("Falagard", *looks))
    yield tag("LookNFeel", Filename="TaharezLook.looknfeel")
    yield tag("WindowRendererSet", Filename="CEGUIFalagardWRBase")
    for name, look in LOOKS.items():
        yield tag("FalagardMapping", WindowType=f"TaharezLook/{name}", TargetType=look.target,
                  Renderer=f"Falagard/{look.renderer}", LookNFeel=f"TaharezLook/{name}")


def main(ui):
    sheet, corners = pack(PICTURES)
    write(ui / "imagesets/skin.png", sheet)

    def borrowed(name, picture):
        return [image(name, *corners[picture], PICTURES[picture].width, PICTURES[picture].height)]

    write_xml(ui / "schemes/taharezlook.scheme", tag(
        "GUIScheme",
        write_imageset(ui, "component", "skin.png", [part for entry in corners.items() for part in images_of(*entry)]),
        write_imageset(ui, "BaseControl", "skin.png", borrowed("cell", "Field")),
        write_imageset(ui, "LoginBack2", "skin.png", borrowed("CommonBack", "Shade")),
        *(write_font(ui, size) for size in FONT_SIZES), *write_looks(ui), Name="TaharezLook"))
    write_xml(ui / "schemes/taharezlook2.scheme", tag(
        "GUIScheme", write_imageset(ui, "Dusk", "dusk.png", [image("Painting", 0, 0, 1280, 720)]), Name="TaharezLook2"))


if __name__ == "__main__":
    main(Path(sys.argv[1]))
