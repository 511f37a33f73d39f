"""How each type of window is drawn: the looks of the skin. The plain ones are here, the others in files by kind."""

from itertools import product

from bar_looks import BAR_LOOKS
from cell_looks import CELL_LOOKS
from choice_looks import CHOICE_LOOKS
from list_looks import LIST_LOOKS, scrollbars
from look_parts import *

TITLE_HEIGHT = 56


def static_text(target="DefaultWindow", renderer="StaticText"):
    return Look(target, renderer, [
        preset("FrameEnabled", "False"), preset("BackgroundEnabled", "False"), preset("TextColours", IVORY),
        named_area("WithFrameTextRenderArea", inset(12, 6)), named_area("NoFrameTextRenderArea", area()), *backing()])


def backing():
    """Of a static text or image. The frame brings its own ground."""
    return [*states("Enabled Disabled WithFrameEnabledBackground WithFrameDisabledBackground"),
            *drawn("EnabledFrame DisabledFrame", frame("Field")),
            *drawn("NoFrameEnabledBackground NoFrameDisabledBackground", picture("Shade", area(), "Stretched"))]


def static_image():
    return Look("DefaultWindow", "StaticImage", [
        *own_properties(ImageColours="tl:FFFFFFFF tr:FFFFFFFF bl:FFFFFFFF br:FFFFFFFF"),
        preset("FrameEnabled", "False"), preset("BackgroundEnabled", "False"),
        section("image", picture_in("Image", tag("ColourRectProperty", name="ImageColours"))),
        named_area("ImageArea", area()), *backing(), *states("NoFrameImage WithFrameImage", "image")])


def image_button():
    return Look("CEGUI/PushButton", "Button", [
        *own_properties(NormalImage="", HoverImage="", PushedImage="", DisabledImage=""),
        section("all", picture_in("NormalImage"), text(area())), *pressable("all")])


def editbox():
    return Look("CEGUI/Editbox", "Editbox", [
        *own_properties(SelectedTextColour=GOLD), preset("BlinkCarat", "True"),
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


def multi_line_editbox():
    return Look("CEGUI/MultiLineEditbox", "MultiLineEditbox", [
        *own_properties(NormalTextColour=IVORY, SelectedTextColour=GOLD, ActiveSelectionColour="FF6B512B",
                        InactiveSelectionColour="FF364257"),
        preset("SelectionBrushImage", "component/TextBrush"), preset("BlinkCarat", "True"),
        named_area("TextArea", inset(14, 8)), *scrollbars(), *drawn("Enabled ReadOnly Disabled", frame("Field")),
        section("Carat", picture("TextBrush", area(right=(0, 2)), "Stretched"))])


CHECK_BOX = area((0, 0), (0.5, -13), (0, 26), (0.5, 13))
CHECK_LABEL = text(area(left=(0, 36)), form="LeftAligned")

LOOKS = {
    "StaticText": static_text(),
    "AutoScrollStaticText": static_text("CEGUI/AutoScrollStaticText", "AutoScrollStaticText"),
    "AnimateText": static_text("CEGUI/AnimateText", "AnimateText"),
    "StaticImage": static_image(),
    "Panel": Look("DefaultWindow", "Default", still(frame("Panel"))),
    "Seal": Look("DefaultWindow", "Default", still(frame("Seal"), text(area()))),
    "Tooltip": Look("CEGUI/Tooltip", "Tooltip",
                    [named_area("TextArea", inset(10, 6)), *still(frame("Field"), text(area()))]),
    "Button": button(frame("Button"), text(area())),
    "QuietButton": button(frame("QuietButton"), text(area())),
    "ImageButton": image_button(),
    "SystemButton": button(picture("Cross", area())),
    "DropButton": button(frame("QuietButton"), picture("Down", area())),
    "Checkbox": toggle("CEGUI/Checkbox", [frame("Field", CHECK_BOX), CHECK_LABEL],
                       [frame("Field", CHECK_BOX), picture("Tick", CHECK_BOX), CHECK_LABEL]),
    "RadioButton": toggle("CEGUI/RadioButton", [frame("Card"), text(area())], [frame("ChosenCard"), text(area())]),
    "Editbox": editbox(),
    "Titlebar": Look("CEGUI/Titlebar", "Titlebar",
                     [section("all", text(area(), GOLD)), *states("Active Inactive Disabled", "all")]),
    "FrameWindow": frame_window(),
    "MultiLineEditbox": multi_line_editbox(),
    **BAR_LOOKS, **CELL_LOOKS, **CHOICE_LOOKS, **LIST_LOOKS,
}
