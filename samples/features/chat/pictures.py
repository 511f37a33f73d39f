"""The badges that head chat lines, and the chat window's buttons."""

from art import GOLD, ink, picture, plaque, rounded

GREY, GREEN, BLUE = ("66728a", "3a4458"), ("4f9460", "2b6038"), ("4a7ab4", "2b4a7a")
RED, AMBER, PLUM = ("b8402f", "7a1f1a"), ("c08a35", "7a5220"), ("8a5aa8", "523070")

for name, word, colours in (
        ("InPresentNormal", "Near", GREY), ("InTeamNormal", "Team", BLUE), ("InSchoolNormal", "School", PLUM),
        ("InFactionNormal", "Guild", GREEN), ("InWorldNormal", "World", AMBER), ("SysNormal", "System", RED),
        ("NewsNormal", "News", GREY), ("FamilyNormal", "Family", GREEN), ("laba", "Horn", RED),
        ("InCampNormal", "Camp", PLUM), ("InBianJieNormal", "Recruit", BLUE), ("quanfu", "Realms", AMBER)):
    plaque(f"MainControl/{name}", word, 58, 22, *colours)
plaque("MainControl/campred", "赤", 22, 22, *RED)
plaque("MainControl/campblue", "青", 22, 22, *BLUE)

for name, glyph, colours in (("MainControl23/unlock", "开", GREY), ("MainControl23/locked", "锁", RED),
                             ("Chat/insert", "+", GREY), ("Chat/again", "↑", GREY), ("Chat/horn", "号", AMBER),
                             ("Chat/edit", "笔", GREY)):
    plaque(name, glyph, 42, 42, *colours)


@picture("Chat/light", 70, 68)
def light(pen):
    rounded(pen, 2, 2, 66, 64, 6)
    ink(pen, GOLD)
    pen.set_line_width(3)
    pen.stroke()
