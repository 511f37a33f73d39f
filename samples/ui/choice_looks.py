"""What chooses a page, a number or one of two."""

from look_parts import *

OUTLINE = "FF0A0D15"


def group_button():
    target, renderer, parts = toggle("CEGUI/GroupButton", [frame("QuietButton")], [frame("Button")])
    captions = {"Normal": "FFC9CFDA", "Hover": IVORY, "Pushed": IVORY, "Disabled": GREYED, "Selected": "FFFFF0C0"}
    return Look(target, renderer, [
        *own_properties(**{f"{state}TextColour": colour for state, colour in captions.items()},
                        **{f"{state}BorderColour": OUTLINE for state in captions}),
        named_area("TextRenderArea", area()), *parts])


def tab_button():
    return Look("CEGUI/TabButton", "TabButton", [
        named_area("TextRenderArea", area(bottom=(1, -4))), *drawn("Normal TopNormal", frame("QuietButton")),
        *drawn("TopSelected BottomSelected LeftSelected", frame("Button"))])


def tab_control():
    def tab_height(edge):
        return tag("Dim", tag("PropertyDim", name="TabHeight", type="Height"), type=edge)

    def with_edge(index, edge):
        where = area()
        where[index] = tab_height(edge)
        return where

    def arrow(side, where):
        return child(f"TabPane__Scroll{side}", f"{side}Button", where, preset("Visible", "False"), closed=False)

    return Look("CEGUI/TabControl", "TabControl", [
        preset("TabButtonType", "TaharezLook/TabButton"), preset("TabHeight", "{0,52}"),
        preset("TabTextPadding", "{0,24}"), child("TabPane", "TabContentPane", with_edge(1, "TopEdge")),
        child("TabPane__Buttons", "TabButtonPane", with_edge(3, "BottomEdge"), closed=False),
        arrow("Left", area((1, -80), right=(1, -40), bottom=(0, 52))),
        arrow("Right", area((1, -40), bottom=(0, 52))), *states("Enabled Disabled")])


def spinner():
    return Look("CEGUI/Spinner", "Default", [
        child("decbtn", "LeftButton", area(right=(0, 48))), child("incbtn", "RightButton", area(left=(1, -48))),
        child("editbox", "Editbox", area((0, 50), (0, 3), (1, -50), (1, -3))), *states("Enabled Disabled")])


def slider():
    return Look("CEGUI/Slider", "Slider", [
        preset("VerticalSlider", "False"), named_area("ThumbTrackArea", area()),
        child("thumb", "SliderThumb", area(right=(0, 32))), *still(frame("Track", area((0, 8), (0.5, -5), (1, -8), (0.5, 5))))])


def switch():
    def side(status, ground, left):
        knob = picture("Knob", area(left, right=(left[0], left[1] + 32)))
        return drawn(" ".join(status + state for state in ("Normal", "Hover", "Pushed", "Disabled")), frame(ground), knob)

    # Sliding to the left turns it on.
    return Look("CEGUI/Switch", "Switch", [*side("ON", "Button", (0, 6)), *side("OFF", "QuietButton", (1, -38))])


CHOICE_LOOKS = {
    "GroupButton": group_button(),
    "TabButton": tab_button(),
    "TabControl": tab_control(),
    "TabContentPane": Look("DefaultWindow", "Default", still(frame("Card"))),
    "TabButtonPane": Look("DefaultWindow", "Default", states("Enabled Disabled")),
    "LeftButton": button(frame("QuietButton"), picture("Left", area())),
    "RightButton": button(frame("QuietButton"), picture("Right", area())),
    "Spinner": spinner(),
    "Slider": slider(),
    "SliderThumb": button(picture("Knob", area()), target="CEGUI/Thumb"),
    "Switch": switch(),
}
