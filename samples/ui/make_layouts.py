"""Turns outlines into layout files, in the older file form: make_layouts.py <folder> <outline>...

A line that isn't indented names a layout file, or several alike. Each line below it is a window, inside the one that
it is indented under:

    button Shop/buy 160x48 @-20,c "Buy" Font=simhei-16

    kind    one of KINDS
    name    in full. "cell{1..7}" makes seven, and inside each "#" stands for its number
    size    WIDTHxHEIGHT or WIDTH alone; "*" fills the parent
    @x,y    from the parent's start; with "-" from its end; "c", "c+9" or "c-9" from its centre
    "text"  and any number of Property=value; pictures as Image=set/picture

Windows without a place are put in rows, so that none hides another; a parent without a height grows to hold them.
A top-level window without a place is centred. " # " starts a comment.
"""

import re
import sys
from dataclasses import dataclass, field
from pathlib import Path

from looks import TITLE_HEIGHT
from markup import tag, write_xml

GAP, PADDING = 8, 24
GOLD, MUTED = "FFE3C07B", "FFA9B2C0"
CENTRED = {"HorzFormatting": "CentreAligned"}

# Each kind's window type, usual size and properties.
KINDS = {
    "pane": ("DefaultWindow", (400, None), {}),
    "panel": ("TaharezLook/Panel", (400, None), {}),
    "frame": ("TaharezLook/FrameWindow", (400, None), {}),
    "image": ("TaharezLook/StaticImage", (64, 64), {}),
    "rule": ("TaharezLook/StaticImage", (256, 13), {"Image": "component/Rule"}),
    "seal": ("TaharezLook/Seal", (46, 46), {"Font": "simhei-16"}),
    "label": ("TaharezLook/StaticText", (160, 32), {}),
    "note": ("TaharezLook/StaticText", (160, 26), {"Font": "simhei-10", "TextColours": MUTED}),
    "prose": ("TaharezLook/StaticText", (320, 64), {"HorzFormatting": "WordWrapCentreAligned"}),
    "heading": ("TaharezLook/StaticText", ("*", 44), {"Font": "simhei-16", "TextColours": GOLD, **CENTRED}),
    "glyphs": ("TaharezLook/StaticText", ("*", 160), {"Font": "simhei-64", **CENTRED}),
    "button": ("TaharezLook/Button", (160, 54), {}),
    "quiet": ("TaharezLook/QuietButton", (160, 54), {}),
    "check": ("TaharezLook/Checkbox", (200, 36), {"Font": "simhei-10"}),
    "card": ("TaharezLook/RadioButton", (400, 72), {}),
    "edit": ("TaharezLook/Editbox", (240, 48), {}),
    "combo": ("TaharezLook/Combobox", (240, 200), {}),
}
PRESSABLE = {"button", "quiet", "card"}


@dataclass
class Line:
    indent: int
    words: list
    children: list = field(default_factory=list)


@dataclass
class Window:
    kind: str
    name: str
    size: list
    properties: dict
    place: list = None
    children: list = field(default_factory=list)


def read_outline(path):
    """The lines that name layouts, with their windows below them."""
    open_lines = [Line(-1, [])]
    for text in path.read_text(encoding="utf-8").splitlines():
        if words := re.findall(r'"[^"]*"|\S+', re.sub(r"(^| )# .*", "", text)):
            line = Line(len(text) - len(text.lstrip()), words)
            while open_lines[-1].indent >= line.indent:
                open_lines.pop()
            open_lines[-1].children.append(line)
            open_lines.append(line)
    return open_lines[0].children


def windows_of(line, number=""):
    if repeat := re.search(r"\{(\d+)\.\.(\d+)\}", line.words[1]):
        return [window_of(line, line.words[1].replace(repeat[0], "#"), str(each))
                for each in range(int(repeat[1]), int(repeat[2]) + 1)]
    return [window_of(line, line.words[1], number)]


def window_of(line, name, number):
    kind = line.words[0]
    _, size, properties = KINDS[kind]
    window = Window(kind, name.replace("#", number), list(size), dict(properties))
    for word in line.words[2:]:
        if word.startswith('"'):
            window.properties["Text"] = word[1:-1]
        elif word.startswith("@"):
            window.place = word[1:].split(",")
        elif "=" in word:
            window.properties.update([word.split("=", 1)])
        else:
            lengths = [length if length == "*" else int(length) for length in word.split("x")]
            window.size[:len(lengths)] = lengths
    window.children = [child for below in line.children for child in windows_of(below, number)]
    arrange(window)
    return window


def arrange(parent):
    padding = PADDING if parent.kind in ("panel", "frame") else 0
    x, y, bottom = padding, padding, padding
    for child in parent.children:
        if parent.kind in PRESSABLE:
            child.properties["MousePassThroughEnabled"] = "True"
        if child.place:
            continue
        if "*" in (parent.size[0], *child.size):
            raise ValueError(f"{child.name} needs a place")
        if x > padding and x + child.size[0] > parent.size[0] - padding:
            x, y = padding, bottom + GAP
        child.place = [str(x), str(y)]
        x, bottom = x + child.size[0] + GAP, max(bottom, y + child.size[1])
    if parent.size[1] is None:
        parent.size[1] = bottom + padding + (TITLE_HEIGHT if parent.kind == "frame" else 0)


def edges(place, length):
    """Start and end along one axis, each as a share of the parent and an offset."""
    if length == "*":
        return "{0,0}", "{1,0}"
    if place.startswith("c"):
        share, offset = 0.5, int(place[1:] or 0) - length // 2
    else:
        share, offset = (1, int(place) - length) if place.startswith("-") else (0, int(place))
    return f"{{{share},{offset}}}", f"{{{share},{offset + length}}}"


def element_of(window):
    (left, right), (top, bottom) = map(edges, window.place or "cc", window.size)
    properties = {"UnifiedAreaRect": f"{{{left},{top},{right},{bottom}}}", **window.properties}
    if "Image" in properties:
        properties["Image"] = "set:{} image:{}".format(*properties["Image"].split("/"))
    return tag("Window", *(tag("Property", Name=name, Value=value) for name, value in properties.items()),
               *map(element_of, window.children), Type=KINDS[window.kind][0], Name=window.name)


def main(folder, outlines):
    for layout in (line for outline in outlines for line in read_outline(outline)):
        (root,) = windows_of(*layout.children)
        if root.place or "*" in root.size:  # it keeps to the screen's edges by itself
            root.properties["DisplaySizeChangePosEnabled"] = "False"
        for name in layout.words:
            write_xml(folder / name.lower(), tag("GUILayout", element_of(root)))


if __name__ == "__main__":
    main(Path(sys.argv[1]), map(Path, sys.argv[2:]))
