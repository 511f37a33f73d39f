"""Fails when a text breaks inside a word or number in a window that shows it, or runs over its end or into the value
there: check_texts.py <project's root>

A rich box breaks a line wherever it is full. What doesn't fit is shortened, or breaks its lines itself:

    "<T t='Qian keeps the store, west of the'></T><B></B><T t='square.'></T>"
"""

import json
import re
import sys
from collections import defaultdict
from dataclasses import dataclass
from pathlib import Path

from glyph_widths import text_width, width_of
from make_layouts import read_layouts
from make_tables import read_rows, read_schemas
from shown_texts import BUBBLE, BUBBLE_WIDTH, FIGURES, SCRIPTED, SHOWN, TIP, TIP_WIDTH

USUAL_POINTS = 12
RICH_BORDER, FRAME_BORDER = 14, 24
# They stand for what the client puts in place of $parameters$. Where a line is full depends on the first name.
FIRST_NAMES, NAME, FIGURE = ("Autumn Reed", "Iron Ox", "Mei"), "Merchant", "999"
VALUE = " 99999"  # at the end of its caption
PARAMETER, NUMBER = r"\$\w+\$", r"\$\w*Number\d?\$"
FIRST_IDEOGRAPH = "\u2e80"  # a line may break between these
STRINGS = "message.CStringRes"


@dataclass
class Box:
    name: str
    width: int
    points: int = USUAL_POINTS
    is_rich: bool = True
    wraps_words: bool = False

    def cuts(self, text):
        """The lines that are cut, each with a mark where."""
        if self.is_rich:
            return [cut for line in lines_of(text) for cut in self.breaks(line)]
        return [piece for piece in (text.split() if self.wraps_words else [text])
                if text_width(piece, self.points) > self.width]

    def breaks(self, line):
        room = self.width
        for place, character in enumerate(line):
            width = width_of(character, self.points)
            if width > room:
                if all(" " < neighbour < FIRST_IDEOGRAPH for neighbour in line[place - 1:place + 1]):
                    yield f"{line[:place]}|{line[place:]}"
                room = self.width
            room -= width


def lines_of(text):
    """What a mark-up shows, or the plain text."""
    if not text.startswith("<"):
        return [text]
    lines = [""]
    for kind, attributes in re.findall(r"<([A-Z])\b([^>]*)>", text):
        if kind == "B":
            lines.append("")
        elif shown := re.search(r"""\bt=(["'])(.*?)\1""", attributes):
            lines[-1] += shown[2]
    return lines


def points_of(window):
    return int(window.properties.get("Font", "").rpartition("-")[2] or USUAL_POINTS)


def lies_at_end(window):
    """Whether it is written over its parent, at the end of that one's text."""
    return window.size[0] == "*" and window.properties.get("HorzFormatting") == "RightAligned"


def boxes_in(window, parent_width=960):
    """The window and all inside it, each with the text that the outline gives it."""
    width = parent_width if window.size[0] == "*" else window.size[0]
    is_rich = window.type.endswith("RichEditbox")
    border = RICH_BORDER * is_rich + FRAME_BORDER * (window.properties.get("FrameEnabled") == "True")
    wraps_words = window.properties.get("HorzFormatting", "").startswith("WordWrap")
    text = window.properties.get("Text", "") if window.kind != "pane" else ""  # a page's text is on its tab
    value = max((text_width(VALUE, points_of(child)) for child in window.children if lies_at_end(child)), default=0)
    yield Box(window.name, width - border - value, points_of(window), is_rich, wraps_words), text
    for child in window.children:
        yield from boxes_in(child, width)


def ids_in(text):
    for first, last in re.findall(r"(\d+)(?:\.\.(\d+))?", text):
        yield from range(int(first), int(last or first) + 1)


def texts_of(selection, tables, named):
    """Each text of a column with the place where it is written. `named` are the rows that other selections take."""
    parts, table, field, ids = re.fullmatch(r"((?:{\w+})*)(\w+\.\w+)\.(\w+)(?: (.+))?", selection).groups()
    before = "".join("$name$" if part == "name" else tables[STRINGS][int(part)]["msg"][0]
                     for part in re.findall(r"\w+", parts))
    chosen = tables[table].keys()
    if ids:
        chosen = chosen - named[table] if ids == "rest" else chosen & set(ids_in(ids))
        named[table].update(chosen)
    for row_id in sorted(chosen):
        if field in (row := tables[table][row_id]):
            value, line = row[field]
            value = re.sub(PARAMETER if row_id in FIGURES else NUMBER, FIGURE, value)
            for text in json.loads(value) if value.startswith('["') else [value]:
                for name in FIRST_NAMES:
                    yield line.place, re.sub(PARAMETER, NAME, re.sub(PARAMETER, name, before + text, count=1))


def shown_texts(root):
    """The place of each text that a window shows, the window's box, and the text."""
    features = root / "samples/features"
    boxes = {TIP: Box(TIP, TIP_WIDTH - RICH_BORDER), BUBBLE: Box(BUBBLE, BUBBLE_WIDTH - RICH_BORDER)}
    for layout, window in read_layouts(features.glob("*/[!.]*.outline")):
        for box, text in boxes_in(window):
            boxes[box.name] = box
            yield layout.place, box, text

    tables, named = read_rows(read_schemas(root), features.glob("*/[!.]*.rows")), defaultdict(set)
    for windows, selections in SHOWN:
        if lacking := set(windows) - boxes.keys():
            sys.exit(f"shown_texts.py names windows that no outline has: {', '.join(lacking)}")
        for place, text in (text for selection in selections for text in texts_of(selection, tables, named)):
            yield from ((place, boxes[window], text) for window in windows)

    for file in features.rglob("[!.]*.lua"):
        for window, pattern in SCRIPTED:
            yield from ((file, boxes[window], text) for text in re.findall(pattern, file.read_text()))


def main(root):
    mistakes = {f"{place}: cut in {box.name}: {cut}": None
                for place, box, text in shown_texts(root) for cut in box.cuts(text)}
    if mistakes:
        sys.exit("\n".join([*mistakes, f"{__file__} tells what helps."]))


if __name__ == "__main__":
    main(Path(sys.argv[1]))
