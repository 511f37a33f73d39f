"""Lists, trees and all else that scrolls. A finger does the scrolling, so the bars only tell where it is."""

from look_parts import *

HEADER_HEIGHT = 40
SEGMENT_STATES = "Normal Hover SplitterHover Disabled"


def scrollbar(vertical):
    return Look("CEGUI/Scrollbar", "Scrollbar", [
        preset("VerticalScrollbar", vertical), named_area("ThumbTrackArea", area()),
        child("incbtn", "QuietButton", NOWHERE), child("decbtn", "QuietButton", NOWHERE),
        child("thumb", "Thumb", area(bottom=(0, 32)) if vertical else area(right=(0, 32))),
        *states("Enabled Disabled")])


def vertical_scrollbar(top=6):
    return child("vscrollbar", "VerticalScrollbar", area((1, -8), (0, top), (1, -4), (1, -6)))


def scrollbars(top=6):
    return vertical_scrollbar(top), child("hscrollbar", "HorizontalScrollbar", area((0, 6), (1, -8), (1, -12), (1, -4)))


def listbox(target, *ground):
    return Look(target, "Listbox", [named_area("ItemRenderingArea", inset(14, 6)), *scrollbars(), *still(*ground)])


def multi_column_list(header_height=HEADER_HEIGHT, header="ListHeader"):
    return Look("CEGUI/MultiColumnList", "MultiColumnList", [
        named_area("ItemRenderingArea", area((0, 4), (0, header_height + 2), (1, -4), (1, -4))),
        child("listheader", header, area((0, 4), (0, 2), (1, -4), (0, header_height))),
        *scrollbars(header_height + 4), *still(frame("Field"))])


def list_header(segment="ListHeaderSegment"):
    line = tinted("TextBrush", "60D9B46C", area(top=(1, -1)))
    return Look("CEGUI/ListHeader", "ListHeader",
                [preset("SegmentWidgetType", f"TaharezLook/{segment}"), *still(line)])


def header_segment(form="LeftAligned"):
    return Look("CEGUI/ListHeaderSegment", "ListHeaderSegment", [
        preset("Font", "simhei-10"), *drawn(f"{SEGMENT_STATES} DragGhost", text(area(), GOLD, form)),
        *drawn("AscendingSortIcon GhostAscendingSortIcon", picture("Up", area(left=(1, -24)))),
        *drawn("DescendingSortIcon GhostDescendingSortIcon", picture("Down", area(left=(1, -24))))])


def branch_buttons(*kinds):
    return [section(f"{action}{kind}Button", picture(arrow, inset(-3, -3), "Stretched"))
            for kind, arrows in kinds for action, arrow in zip(("Open", "Close"), arrows)]


def column(target, renderer, *parts):
    return Look(target, renderer, [named_area("ItemRenderingArea", inset(8, 6)), *parts, *still(frame("Field"))])


BRANCH = ("Tree", ("Right", "Down"))

LIST_LOOKS = {
    "VerticalScrollbar": scrollbar(True),
    "HorizontalScrollbar": scrollbar(False),
    "Thumb": button(tinted("TextBrush", "A0D9B46C"), target="CEGUI/Thumb"),
    "ScrollablePane": Look("CEGUI/ScrollablePane", "ScrollablePane",
                           [named_area("ViewableArea", area()), *scrollbars(), *states("Enabled Disabled")]),
    "Listbox": listbox("CEGUI/Listbox", frame("Field")),
    "ComboDropList": listbox("CEGUI/ComboDropList", frame("Field"), frame("Field")),
    "Combobox": Look("CEGUI/Combobox", "Default", [
        child("editbox", "Editbox", area(right=(1, -56), bottom=(0, 48))),
        child("droplist", "ComboDropList", area(top=(0, 48))),
        child("button", "DropButton", area(left=(1, -54), bottom=(0, 48))), *states("Enabled Disabled")]),
    "MultiColumnList": multi_column_list(),
    "HeadlessList": multi_column_list(header_height=0),
    "RaceList": multi_column_list(header_height=57),  # for whole rows in the height that the client gives it
    "ListHeader": list_header(),
    "ListHeaderSegment": header_segment(),
    # For the one whose rows the client centres.
    "CentredList": multi_column_list(header="CentredHeader"),
    "CentredHeader": list_header("CentredHeaderSegment"),
    "CentredHeaderSegment": header_segment("CentreAligned"),
    "Tree": column("CEGUI/Tree", "Tree", *scrollbars(), *branch_buttons(BRANCH)),
    "SpecialTree": column("CEGUI/SpecialTree", "SpecialTree", vertical_scrollbar(),
                          *branch_buttons(BRANCH, ("Info", ("Left", "Cross")))),
    "GroupBtnTree": column("CEGUI/GroupBtnTree", "GroupBtnTree", vertical_scrollbar()),
    "Panelbox": column("CEGUI/Panelbox", "GroupBtnTree", vertical_scrollbar(), preset("Font", "simhei-10")),
}
