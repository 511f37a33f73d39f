"""How each type of window is drawn: the looks of the skin, in the older file form that the game uses."""

from itertools import product
from typing import NamedTuple

from markup import tag

IVORY, GOLD, GREYED, PRESSED = "FFF2E8D0", "FFE3C07B", "FF8A8A8A", "FFC0C0C0"
TITLE_HEIGHT = 56
FRAME_PARTS = [["TopLeftCorner", "TopEdge", "TopRightCorner"],
               ["LeftEdge", "Background", "RightEdge"],
               ["BottomLeftCorner", "BottomEdge", "BottomRightCorner"]]


class Look(NamedTuple):
    target: str
    renderer: str
    parts: list


def area(left=(0, 0), top=(0, 0), right=(1, 0), bottom=(1, 0)):
    """Each edge is a share of the window's size and an offset in pixels."""
    edges = {"LeftEdge": left, "TopEdge": top, "RightEdge": right, "BottomEdge": bottom}
    return tag("Area", *(tag("Dim", tag("UnifiedDim", scale=scale, offset=offset, type=edge), type=edge)
                         for edge, (scale, offset) in edges.items()))


def inset(across, down):
    return area((0, across), (0, down), (1, -across), (1, -down))


def colours(argb):
    return tag("Colours", topLeft=argb, topRight=argb, bottomLeft=argb, bottomRight=argb)


def frame(name, where=None):
    images = (tag("Image", type=part, imageset="component", image=name + part) for row in FRAME_PARTS for part in row)
    return tag("FrameComponent", where or area(), *images)


def picture(name, where, form="CentreAligned"):
    return tag("ImageryComponent", where, tag("Image", imageset="component", image=name),
               tag("VertFormat", type=form), tag("HorzFormat", type=form))


def text(where, argb=IVORY, form="CentreAligned"):
    return tag("TextComponent", where, colours(argb), tag("VertFormat", type="CentreAligned"),
               tag("HorzFormat", type=form))


def section(name, *components):
    return tag("ImagerySection", *components, name=name)


def states(names, *sections, tint=None):
    drawn = [tag("Section", *([colours(tint)] if tint else []), section=name) for name in sections]
    return [tag("StateImagery", tag("Layer", *drawn), name=name) for name in names.split()]


def named_area(name, where):
    return tag("NamedArea", where, name=name)


def child(suffix, look, where, *presets):
    return tag("Child", where, *presets, type=f"TaharezLook/{look}", nameSuffix=f"__auto_{suffix}__")


def own_properties(**initial):
    return [tag("PropertyDefinition", name=name, initialValue=value, redrawOnWrite="true")
            for name, value in initial.items()]


def preset(name, value):
    return tag("Property", name=name, value=value)


def still(*components):
    return [section("all", *components), *states("Enabled Disabled", "all")]


def pressable(section_name, prefix=""):
    return [*states(f"{prefix}Normal", section_name), *states(f"{prefix}Pushed", section_name, tint=PRESSED),
            *states(f"{prefix}Disabled", section_name, tint=GREYED)]


def button(*components, target="CEGUI/PushButton"):
    return Look(target, "Button", [section("all", *components), *pressable("all")])


def toggle(target, off, on):
    return Look(target, "ToggleButton",
                [section("off", *off), section("on", *on), *pressable("off"), *pressable("on", "Selected")])


def static_text():
    formatted = tag("TextComponent", area(), tag("ColourRectProperty", name="TextColours"),
                    tag("VertFormatProperty", name="VertFormatting"), tag("HorzFormatProperty", name="HorzFormatting"))
    return Look("DefaultWindow", "Default", [
        *own_properties(TextColours=IVORY, HorzFormatting="LeftAligned", VertFormatting="CentreAligned"),
        *still(formatted)])


def static_image():
    stretched = tag("ImageryComponent", area(), tag("ImageProperty", name="Image"),
                    tag("VertFormat", type="Stretched"), tag("HorzFormat", type="Stretched"))
    return Look("DefaultWindow", "StaticImage", [
        preset("FrameEnabled", "False"), preset("BackgroundEnabled", "False"), section("image", stretched),
        *states("Enabled Disabled"), *states("NoFrameImage WithFrameImage", "image")])


def editbox():
    return Look("CEGUI/Editbox", "Editbox", [
        *own_properties(NormalTextColour=IVORY, SelectedTextColour=GOLD), preset("BlinkCarat", "True"),
        named_area("TextArea", inset(12, 6)),
        section("box", frame("Field")),
        section("selection", picture("Shade", area(), "Stretched")),
        section("Carat", picture("TextBrush", area(top=(0, 4), right=(0, 2), bottom=(1, -4)), "Stretched")),
        *states("Enabled ReadOnly Disabled", "box"), *states("ActiveSelection InactiveSelection", "selection")])


def frame_window():
    titles, frames = ("WithTitle", "NoTitle"), ("WithFrame", "NoFrame")
    kinds = ["".join(words) for words in product(titles, frames)]
    activities = " ".join(map("".join, product(("Active", "Inactive", "Disabled"), kinds)))
    in_frame = preset("NonClient", "True")
    return Look("CEGUI/FrameWindow", "FrameWindow", [
        preset("SizingEnabled", "False"), preset("RollUpEnabled", "False"),
        *(named_area("Client" + kind, area(top=(0, TITLE_HEIGHT if "WithTitle" in kind else 0))) for kind in kinds),
        child("titlebar", "Titlebar", area((0, 60), (0, 16), (1, -60), (0, TITLE_HEIGHT)), in_frame),
        child("closebutton", "SystemButton", area((1, -60), (0, 16), (1, -20), (0, TITLE_HEIGHT)), in_frame),
        section("all", frame("Panel")), *states(activities, "all")])


def scrollbar(vertical):
    nowhere = area(right=(0, 0), bottom=(0, 0))
    return Look("CEGUI/Scrollbar", "Scrollbar", [
        preset("VerticalScrollbar", vertical), named_area("ThumbTrackArea", area()),
        child("incbtn", "QuietButton", nowhere), child("decbtn", "QuietButton", nowhere),
        child("thumb", "Thumb", area(bottom=(0, 32)) if vertical else area(right=(0, 32))),
        *states("Enabled Disabled")])


CHECK_BOX = area((0, 0), (0.5, -13), (0, 26), (0.5, 13))
CHECK_LABEL = text(area(left=(0, 36)), form="LeftAligned")

LOOKS = {
    "StaticText": static_text(),
    "StaticImage": static_image(),
    "Panel": Look("DefaultWindow", "Default", still(frame("Panel"))),
    "Notice": Look("DefaultWindow", "Default",
                   still(frame("Panel"), text(inset(28, 12), form="WordWrapCentreAligned"))),
    "Seal": Look("DefaultWindow", "Default", still(frame("Seal"), text(area()))),
    "Tooltip": Look("CEGUI/Tooltip", "Tooltip",
                    [named_area("TextArea", inset(10, 6)), *still(frame("Field"), text(area()))]),
    "Button": button(frame("Button"), text(area())),
    "QuietButton": button(frame("QuietButton"), text(area())),
    "SystemButton": button(picture("Cross", area())),
    "DropButton": button(frame("QuietButton"), picture("Down", area())),
    "Thumb": button(frame("ChosenCard"), target="CEGUI/Thumb"),
    "Checkbox": toggle("CEGUI/Checkbox", [frame("Field", CHECK_BOX), CHECK_LABEL],
                       [frame("Field", CHECK_BOX), picture("Tick", CHECK_BOX), CHECK_LABEL]),
    "RadioButton": toggle("CEGUI/RadioButton", [frame("Card"), text(area())], [frame("ChosenCard"), text(area())]),
    "Editbox": editbox(),
    "Titlebar": Look("CEGUI/Titlebar", "Titlebar",
                     [section("all", text(area(), GOLD)), *states("Active Inactive Disabled", "all")]),
    "FrameWindow": frame_window(),
    "VerticalScrollbar": scrollbar(True),
    "HorizontalScrollbar": scrollbar(False),
    "ComboDropList": Look("CEGUI/ComboDropList", "Listbox", [
        named_area("ItemRenderingArea", inset(12, 6)),
        child("hscrollbar", "HorizontalScrollbar", area(top=(1, -16))),
        child("vscrollbar", "VerticalScrollbar", area(left=(1, -16))), *still(frame("Field"), frame("Field"))]),
    "Combobox": Look("CEGUI/Combobox", "Default", [
        child("editbox", "Editbox", area(right=(1, -56), bottom=(0, 48))),
        child("droplist", "ComboDropList", area(top=(0, 48))),
        child("button", "DropButton", area(left=(1, -54), bottom=(0, 48))), *states("Enabled Disabled")]),
}
