"""Eggs, islands, pills, and the boxes that hold them."""

import math

from art import GOLD, animation, glow, ink, picture, plaque, rounded, shade, words

PLAIN, CHOSEN, BARRED = ("1c2538", "111724", 0.4, 1), ("6b512b", "3a2a19", 1, 3), ("15171c", "15171c", 0.08, 1)


def box(name, width, height, look):
    top, bottom, rim, line = look

    @picture(name, width, height)
    def draw(pen):
        rounded(pen, line / 2, line / 2, width - line, height - line, 7)
        shade(pen, top, bottom, 0, height)
        pen.fill_preserve()
        ink(pen, GOLD, rim)
        pen.set_line_width(line)
        pen.stroke()


for unit, island, look in (("Normal", "normal", PLAIN), ("Select", "selected", CHOSEN), ("Disable", "disable", BARRED)):
    box(f"MainControl2/PetChoose{unit}", 197, 66, look)
    box(f"MainControl8/petbtn{island}", 150, 116, look)
box("MainControl1/PetBox", 116, 132, PLAIN)
box("MainControl1/PetLight", 116, 132, CHOSEN)

plaque("MainControl1/PetTaken", "Taken", 64, 26, "4aa868", "1f6638")
for count in range(6):
    plaque(f"MainControl1/{count}", str(count), 40, 40)
plaque("itemicon5/1080", "童", 64, 64, "5ab88a", "1f6648")
plaque("itemicon5/1081", "童", 64, 64, "d9a03a", "8a5a14")
plaque("itemicon5/1082", "血", 64, 64, "d0544a", "701e1e")


def disc(pen, x, y, radius):
    pen.arc(x, y, radius, 0, math.tau)
    pen.fill()


@picture("MainControl1/PetEgg", 88, 88)
def egg(pen):
    pen.move_to(44, 5)
    pen.curve_to(72, 5, 94, 84, 44, 84)
    pen.curve_to(-6, 84, 16, 5, 44, 5)
    shade(pen, "fff6dc", "c0a070", 5, 84)
    pen.fill()
    ink(pen, "6aa08a", 0.7)
    for spot in ((36, 30, 5), (56, 46, 7), (30, 60, 6), (50, 70, 4)):
        disc(pen, *spot)


for level in range(35, 106, 10):
    @picture(f"MainControl2/ZP{level}", 130, 96)
    def isle(pen):
        pen.move_to(10, 58)
        pen.curve_to(35, 50, 35, -20 + level / 5, 68, 26)
        pen.curve_to(90, 0, 100, 50, 120, 58)
        shade(pen, "8fd0a0", "2c6a4c", 10, 58)
        pen.fill()
        rounded(pen, 2, 56, 126, 7, 3)
        ink(pen, "4a86c8")
        pen.fill()
        words(pen, f"Level {level}", 65, 80, 19)


@animation("animation/pet_services/shell", 128, 128, milliseconds=480)
def shell(pen, time):
    glow(pen, 0, 0, 30 + 30 * time, "fff6dc", time)
    ink(pen, "fff6dc")
    for splinter in range(9):
        disc(pen, 56 * time * math.cos(splinter * 0.7), 56 * time * math.sin(splinter * 0.7), 5 - 3 * time)


animation("animation/pet_services/birth", 200, 200)(lambda pen, time: glow(pen, 0, 0, 40 + 60 * time, "c8ffd8", 1 - time))
animation("animation/pet_services/smoke", 96, 96)(lambda pen, time: glow(pen, 0, 0, 24 + 24 * time, "a0a4b0", 1 - time))
