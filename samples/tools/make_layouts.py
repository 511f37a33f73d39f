"""Turns outlines into layout files, in the older file form: make_layouts.py <folder> <outline>...

A line that isn't indented names a layout file, or several alike. Each line below it is a window, inside the one that
it is indented under:

    button Shop/buy 160x48 @-20,c "Buy" Font=simhei-16

    kind    one of KINDS, or any window type: "ItemCell" is "TaharezLook/ItemCell"
    name    in full. "cell{1..7}" and "cell{Top,Left}" repeat the window with all inside it; there, and in its texts
            and properties, "#" stands for the number. In nested repeats a name's last "#" is the innermost one's
    size    WIDTHxHEIGHT or WIDTH alone; "*" fills the parent
    @x,y    from the parent's start; with "-" from its end; "c", "c+9" or "c-9" from its centre
    "text"  and any number of Property=value; pictures as Image=set/picture
    cols=5 gap=4    a repeat with a place is a grid of that many columns (one row, unless told), placed as a whole
    Columns="Rank:0.3,Name:0.7"    of a MultiColumnList, each with its share of the width
    574..500    a height that gives way on a low screen, to 500 on the lowest. All that lies in the window keeps its share
            of the height, but for a length that names both ends too: 300x96..60, @20,40..32, gap=8..2

Windows without a place are put in rows, so that none hides another; a parent without a height grows to hold them.
A top-level window without a place is centred. " # " starts a comment.
"""

import math
import re
import sys
from dataclasses import dataclass, field
from pathlib import Path

import source
from kinds import KINDS, PRESSABLE
from looks import TITLE_HEIGHT
from markup import tag, write_xml
from placing import GAP, LENGTH, PLACE, SIZE, ends, placed

PADDING = 24
USUAL_SIZE = (160, 40)
REPEAT = re.compile(r"\{(?:(\d+)\.\.(\d+)|([^{}]*,[^{}]*))\}")


@dataclass
class Window:
    kind: str
    type: str
    name: str
    size: list
    properties: dict
    place: list = None
    options: dict = field(default_factory=dict)
    grid: list = None  # for each axis: how many windows it has, and which of them this one is
    lowest: dict = field(default_factory=dict)  # the "height", "y" and "gap" that it names for the lowest screen
    children: list = field(default_factory=list)

    def high_end(self, what, length):
        high, low = ends(length)
        if low:
            self.lowest[what] = low
        return high

    def along(self, axis):
        return (self.place or "cc")[axis], self.size[axis], self.options.get("gap", GAP), self.grid and self.grid[axis]


def kind_of(word):
    if word in KINDS:
        return KINDS[word]
    if not word[0].isupper():
        raise ValueError(f"'{word}' is no kind of window: {', '.join(KINDS)}, or a window type")
    return word if "/" in word or word == "DefaultWindow" else f"TaharezLook/{word}", USUAL_SIZE, {}


def numbered(text, numbers):
    """The last "#" gets the innermost number, the one before it the next, and so on; those left get the outermost."""
    first, *pieces = text.split("#")
    if not numbers:
        return text
    taken = (numbers[:1] * len(pieces) + numbers)[-len(pieces):]
    return first + "".join(number + piece for number, piece in zip(taken, pieces))


def windows_of(line, numbers):
    with line.blamed():
        if len(line.words) < 2:
            raise ValueError("a window needs a kind and a name")
        name = line.words[1]
        if not (repeat := REPEAT.search(name)):
            return [window_of(line, name, numbers)]
        values = repeat[3].split(",") if repeat[3] else map(str, range(int(repeat[1]), int(repeat[2]) + 1))
        windows = [window_of(line, name.replace(repeat[0], "#"), [*numbers, value]) for value in values]
        if windows[0].place:
            form_grid(windows)
        return windows


def window_of(line, name, numbers):
    window_type, size, properties = kind_of(line.words[0])
    window = Window(line.words[0], window_type, numbered(name, numbers), list(size), dict(properties))
    for word in line.words[2:]:
        if source.is_quoted(word):
            window.properties["Text"] = numbered(source.unquoted(word), numbers)
        elif word.startswith("@"):
            window.place = word[1:].split(",")
            if len(window.place) != 2 or not all(map(PLACE.fullmatch, window.place)):
                raise ValueError(f"'{word}' is no place")
            window.place[1] = window.high_end("y", window.place[1])
        elif option := re.fullmatch(rf"(cols|gap)=({LENGTH})", word):
            window.options[option[1]] = int(window.high_end(option[1], option[2]))
        elif "=" in word:
            key, value = word.split("=", 1)
            window.properties[key] = numbered(source.unquoted(value), numbers)
        elif SIZE.fullmatch(word):
            lengths = window.high_end("height", word).split("x")
            window.size[:len(lengths)] = [length if length == "*" else int(length) for length in lengths]
        else:
            raise ValueError(f"'{word}' is no size, place, text or property")
    window.children = [child for below in line.children for child in windows_of(below, numbers)]
    arrange(window)
    return window


def form_grid(windows):
    columns = windows[0].options.get("cols", len(windows))
    counts = columns, math.ceil(len(windows) / columns)
    for index, window in enumerate(windows):
        window.grid = list(zip(counts, reversed(divmod(index, columns))))


def arrange(parent):
    padding = PADDING if parent.kind in ("panel", "frame") else 0
    x, y, bottom = padding, padding, padding
    for child in parent.children:
        child.properties.setdefault("RiseOnClick", "False")  # a tapped window would hide those that lie over it
        if parent.kind in PRESSABLE:
            child.properties.setdefault("MousePassThroughEnabled", "True")
        if child.place:
            continue
        if "*" in (parent.size[0], *child.size):
            raise ValueError(f"{child.name} needs a place")
        if x > padding and x + child.size[0] > parent.size[0] - padding:
            x, y = padding, bottom + GAP
        child.place = [str(x), str(y)]
        x, bottom = x + child.size[0] + child.options.get("gap", GAP), max(bottom, y + child.size[1])
    if parent.size[1] is None:
        parent.size[1] = bottom + padding + (TITLE_HEIGHT if parent.kind == "frame" else 0)


def element_of(window, taken_names, room=None):
    if window.name in taken_names:
        raise ValueError(f"two windows are named {window.name}")
    taken_names.add(window.name)
    placement, inside = placed(window, room)
    properties = {**placement, **window.properties}
    for key, value in properties.items():
        if key.endswith("Image") and "/" in value:
            properties[key] = "set:{} image:{}".format(*value.split("/", 1))
    columns = [column.split(":") for column in properties.pop("Columns", "").split(",") if column]
    headers = [("ColumnHeader", f"text:{text} width:{{{share},0}} id:{id}") for id, (text, share) in enumerate(columns)]
    return tag("Window", *(tag("Property", Name=name, Value=value) for name, value in [*properties.items(), *headers]),
               *(element_of(child, taken_names, inside) for child in window.children), Type=window.type, Name=window.name)


def read_layouts(outlines):
    """Each layout's line, and its top-level window."""
    for layout in (line for outline in outlines for line in source.read(outline)):
        with layout.blamed():
            if not all(name.lower().endswith(".layout") for name in layout.words):
                raise ValueError(f"'{' '.join(layout.words)}' names no layout file")
            if len(layout.children) != 1:
                raise ValueError("a layout has one top-level window")
            (root,) = windows_of(layout.children[0], [])
        yield layout, root


def main(folder, outlines):
    written = {}
    for layout, root in read_layouts(outlines):
        with layout.blamed():
            if root.place or "*" in root.size:  # it keeps to the screen's edges by itself
                root.properties["DisplaySizeChangePosEnabled"] = "False"
            for name in map(str.lower, layout.words):
                if written.setdefault(name, layout.place) != layout.place:
                    raise ValueError(f"{name} is outlined at {written[name]} too")
                write_xml(folder / name, tag("GUILayout", element_of(root, set())))


if __name__ == "__main__":
    main(Path(sys.argv[1]), map(Path, sys.argv[2:]))
