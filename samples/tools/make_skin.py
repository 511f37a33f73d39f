"""Writes the sample game's two schemes with their looks, fonts and imagesets, in the older file form, and whatever
else the features draw: make_skin.py <package> <a feature's Python file>..."""

import runpy
import sys
from pathlib import Path

import numpy
from PIL import Image

import art
from drawing import write
from looks import FRAME_PARTS, LOOKS
from markup import tag, write_xml
from skin_pictures import PICTURES

SHEET_SIDES = [64, 128, 256, 512, 1024, 2048]
MARGIN = 2  # of repeated pixels, so that a stretched picture takes no colour from its neighbour
FONT_SIZES = [10, 12, 16, 64]
FIRST_SCREEN = ["component", "BaseControl", "LoginBack2"]  # the other imagesets are in the second scheme


def image_of(picture):
    pixels = [picture.paint(x + 0.5, y + 0.5) for y in range(picture.height) for x in range(picture.width)]
    channels = (numpy.array(pixels) * (1, 1, 1, 255)).round().astype(numpy.uint8)
    return Image.fromarray(channels.reshape(picture.height, picture.width, 4))


def add_skin_pictures():
    for name, picture in PICTURES.items():
        art.add(f"component/{name}", image_of(picture), picture.border)
    art.add("BaseControl/cell", art.imagesets["component"]["Field"].image)
    art.add("LoginBack2/CommonBack", art.imagesets["component"]["Shade"].image)


def corners_on(side, entries):
    """Lays the pictures side by side in rows, the tallest first. None when they don't fit."""
    corners = {}
    x = y = row_end = 0
    for name, (image, _) in sorted(entries.items(), key=lambda entry: -entry[1].image.height):
        width, height = image.width + 2 * MARGIN, image.height + 2 * MARGIN
        if x + width > side:
            x, y = 0, row_end
        corners[name] = (x + MARGIN, y + MARGIN)
        x, row_end = x + width, max(row_end, y + height)
        if max(x, row_end) > side:
            return None
    return corners


def pack(imageset, entries):
    """The smallest sheet that holds the pictures, and the corner of each."""
    for side in SHEET_SIDES:
        if corners := corners_on(side, entries):
            sheet = Image.new("RGBA", (side, side))
            for name, (x, y) in corners.items():
                padded = numpy.pad(numpy.asarray(entries[name].image), ((MARGIN,) * 2, (MARGIN,) * 2, (0, 0)), "edge")
                sheet.paste(Image.fromarray(padded), (x - MARGIN, y - MARGIN))
            return sheet, corners
    sys.exit(f"the pictures of {imageset} do not fit on one sheet")


def image(name, x, y, width, height):
    return tag("Image", Name=name, XPos=x, YPos=y, Width=width, Height=height)


def images_of(name, entry, corner):
    """The picture as a whole and, for a frame, its nine parts."""
    (x, y), (width, height), border = corner, entry.image.size, entry.border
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


def write_drawn_imageset(ui, name):
    entries, file = art.imagesets[name], f"{name.lower()}.png"
    sheet, corners = pack(name, entries)
    write(ui / "imagesets" / file, art.encoded(sheet))
    return write_imageset(ui, name, file,
                          [part for own, entry in entries.items() for part in images_of(own, entry, corners[own])])


def write_font(ui, size, family="simhei"):
    name = f"{family}-{size}"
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


def main(package, feature_files):
    add_skin_pictures()
    for file in feature_files:
        sys.path.insert(0, str(file.parent))
        runpy.run_path(file)
    for path, content in art.files.items():
        write(package / path.lstrip("/").lower(), content)

    ui = package / "ui"
    write_xml(ui / "schemes/taharezlook.scheme", tag(
        "GUIScheme", *(write_drawn_imageset(ui, name) for name in FIRST_SCREEN),
        *(write_font(ui, size) for size in FONT_SIZES),
        write_font(ui, 14, "hkhb"), *write_looks(ui), Name="TaharezLook"))
    write_xml(ui / "schemes/taharezlook2.scheme", tag(
        "GUIScheme", write_imageset(ui, "Dusk", "dusk.png", [image("Painting", 0, 0, 1280, 720)]),
        *(write_drawn_imageset(ui, name) for name in art.imagesets if name not in FIRST_SCREEN), Name="TaharezLook2"))


if __name__ == "__main__":
    main(Path(sys.argv[1]), map(Path, sys.argv[2:]))
