"""The pet panels' stage, bars and boxes, and the heads of the catalogue."""

import math

from art import GOLD, animation, glow, ink, picture, plaque, rounded, shade


def box(name, width, height, top, bottom, rim, line=1):
    @picture(name, width, height)
    def draw(pen):
        rounded(pen, line / 2, line / 2, width - line, height - line, 5)
        shade(pen, top, bottom, 0, height)
        pen.fill_preserve()
        ink(pen, GOLD, rim)
        pen.set_line_width(line)
        pen.stroke()


box("BaseControl/PetStage", 250, 196, "131a2a", "35484a", 0.3)
box("BaseControl/AptitudeTrack", 200, 22, "0b0f18", "1a2233", 0.3)
box("BaseControl/AptitudeFill", 200, 22, "4f9a6a", "245238", 0.2)
box("MainControl3/LuckyWheelNormalBox", 84, 84, "0b0f18", "1a2233", 0.3)
box("MainControl3/LuckyWheelMiddleBox", 84, 84, "6b512b", "3a2a19", 1, 3)

plaque("skillicon2/40", "甲", 64, 64, "8a7a58", "40341c")
plaque("skillicon2/41", "忘", 64, 64, "5a6070", "262a34")
for icon, glyph, top, bottom in ((1283, "书", "6a8ac8", "243c6a"), (1284, "符", "c8b06a", "5a4618"),
                                 (1285, "符", "e06a5a", "7a1c14")):
    plaque(f"itemicon17/{icon}", glyph, 64, 64, top, bottom)
for head, glyph, top, bottom in ((9201, "狐", "e08a3c", "8a3c14"), (9301, "狼", "8a94a8", "3a4254"),
                                 (9302, "豕", "9a6c48", "4a2e1a"), (9303, "菇", "d0544a", "701e1e"),
                                 (9304, "鬼", "5a9a62", "22482a")):
    plaque(f"roleandmonster{(head - 9000) // 4}/{head}", glyph, 96, 96, top, bottom)


@picture("BaseControl/PetSkillLock", 64, 64)
def lock(pen):
    ink(pen, "3c465c")
    pen.set_line_width(4)
    pen.arc(32, 28, 8, math.pi, 0)
    pen.stroke()
    rounded(pen, 19, 28, 26, 20, 3)
    pen.fill()


def ring(pen, x, y, opacity=1):
    rounded(pen, x + 3, y + 3, 90, 90, 8)
    ink(pen, "ffe27a", opacity)
    pen.set_line_width(4)
    pen.stroke()


picture("BaseControl/SkillMark", 96, 96)(lambda pen: ring(pen, 0, 0))
animation("animation/pets/skill", 96, 96)(lambda pen, time: ring(pen, -48, -48, 0.6 + 0.4 * math.sin(math.tau * time)))
animation("animation/pets/raised", 96, 96)(lambda pen, time: glow(pen, 0, 0, 20 + 28 * time, "ffe9a8", 1 - time))
