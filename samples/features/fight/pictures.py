"""The round buttons of a battle, the marks in its bag, and what its skills look like."""

import math

from art import GOLD, INK, IVORY, animation, glow, ink, picture, rounded, shade, words

RED, BLUE, GREEN, GREY = ("b8402f", "6a1a16"), ("3d6390", "1a2c48"), ("3f8a5c", "1a4229"), ("4a5468", "1d2330")


def medallion(name, glyph, word, colours):
    @picture(name, 76, 76)
    def draw(pen):
        pen.arc(38, 36, 33, 0, 2 * math.pi)
        shade(pen, *colours, 3, 70)
        pen.fill_preserve()
        ink(pen, GOLD)
        pen.set_line_width(2.5)
        pen.stroke()
        words(pen, glyph, 38, 30, 30, GOLD)
        rounded(pen, 3, 54, 70, 21, 8)
        ink(pen, INK, 0.9)
        pen.fill()
        words(pen, word, 38, 64, 15)


for word, glyph, colours in (("Attack", "攻", RED), ("Skill", "技", BLUE), ("Rage", "怒", RED), ("Defend", "防", GREEN),
                             ("Summon", "召", BLUE), ("Escape", "逃", GREY), ("Items", "药", GREEN)):
    medallion(f"Fight/{word}", glyph, word, colours)

for normal, pushed, glyph, word in (("MainControl3/ReturnNormal", "MainControl3/ReturnPushed", "返", "Back"),
                                    ("MainControl/BattleAutoNormal", "MainControl/BattleAutoPushed", "自", "Auto"),
                                    ("MainControl/BattleAutostop", "MainControl/BattleAutostopPushed", "停", "Stop")):
    medallion(normal, glyph, word, GREY)
    medallion(pushed, glyph, word, GREY[::-1])

for name, code in (("GreenPlus", "6fe07a"), ("BluePlus", "7cc4ff")):
    picture(f"MainControl/{name}", 24, 24)(lambda pen: words(pen, "+", 12, 12, 30, code))


def on_battler(name):
    """draw(pen, time) draws around the chest."""
    return lambda draw: animation(f"ani/fight/{name}", 160, 160, 8, 480, (80, 125))(
        lambda pen, time: (pen.translate(0, -45), draw(pen, time)))


@on_battler("slash")
def slash(pen, time):
    glow(pen, 0, 0, 60, "7cc4ff", 0.7 * (1 - time))
    reach = 20 + 50 * min(2 * time, 1)
    for lean in (-1, 1):
        pen.move_to(-reach * lean, -reach)
        pen.curve_to(0, -18, 0, -18, reach * lean, reach)
        pen.curve_to(0, 8, 0, 8, -reach * lean, -reach)
    ink(pen, IVORY, 1 - time * time)
    pen.fill()


@on_battler("gale")
def gale(pen, time):
    glow(pen, 0, 0, 70, "9fe0ff", 0.6 * (1 - time))
    for turn in range(4):
        start = 2 * math.pi * (time + turn / 4)
        pen.new_sub_path()
        pen.arc(0, 0, 20 + 9 * turn + 24 * time, start, start + 2.2)
    ink(pen, "e4f6ff", 1 - time * time)
    pen.set_line_width(5)
    pen.stroke()
