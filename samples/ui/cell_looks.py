"""The boxes that show an icon, and the widgets that show pictures of their own."""

from look_parts import *


def item_cell(margin):
    return Look("CEGUI/ItemCell", "ItemCell", [
        preset("Font", "simhei-10"), named_area("ItemCellRenderingArea", inset(margin, margin)),
        *drawn("Enabled ItemInCell", frame("Slot")), *states("BackGroundDisable MouseOnEnabled MouseOnBackGround"),
        *drawn("SelectedEnabled SelectedBackGround", frame("Halo", inset(1, 1))),
        *drawn("SelectedMouseEnabled SelectedMouseBackGround", frame("Halo", inset(1 - margin, 1 - margin)))])


def icon_box(name, margin):
    return Look(f"CEGUI/{name}", name, [
        preset("Font", "simhei-10"), named_area("SkillBoxEmptyRenderingArea", inset(2, 2)),
        named_area("GameBoxRenderingArea" if name == "GameBox" else "SkillBoxRenderingArea", inset(margin, margin)),
        *drawn("Enabled Disabled", frame("Slot")), *drawn("MouseOnBackGround", frame("Halo", inset(1, 1)))])


def bare(name, drawing_area):
    return Look(f"CEGUI/{name}", name, [named_area(drawing_area, area()), *states("Enabled Disabled")])


CELL_LOOKS = {
    "ItemCell": item_cell(3),
    "BufferCell": item_cell(2),
    "ItemTable": bare("ItemTable", "TableRenderingArea"),
    "ItemCellGeneral": icon_box("ItemCellGeneral", 7),
    "SkillBox": icon_box("SkillBox", 8),
    "GameBox": icon_box("GameBox", 4),
    "AnimationButton": bare("AnimationButton", "AniBtnRenderingArea"),
    "IrregularButton": bare("IrregularButton", "IrregularButtonRenderingArea"),
    "IrregularFigure": bare("IrregularFigure", "IrregularFigureRenderingArea"),
}
