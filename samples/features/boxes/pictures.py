"""The strip of waiting requests, and the light around the system board."""

import math

from art import GOLD, animation, glow, ink, picture, plaque, rounded, shade

STATES = {"Normal": ("b8402f", "7a1f1a"), "Hover": ("c9503c", "8a2a22"), "Pushed": ("7a1f1a", "551410")}
GLYPHS = {"MainControl5/Mark": "信", "MainControl5/Team": "队", "MainControl5/Gang": "帮", "MainControl5/Trade": "商",
          "MainControl5/PK": "战", "MainControl5/Game": "戏", "MainControl5/Group": "群", "MainControl5/Activity": "活",
          "MainControl/TaskBtn": "任", "MainControl/FriendBtn": "缘"}

for name, glyph in GLYPHS.items():
    for state, colours in STATES.items():
        plaque((name + state).replace("FriendBtnPushed", "FreindBtnPushed"), glyph, 52, 52, *colours)


def slot(name, top, rim):
    @picture(name, 76, 76)
    def draw(pen):
        rounded(pen, 1, 1, 74, 74, 10)
        shade(pen, top, "10151f", 0, 76)
        pen.fill_preserve()
        ink(pen, GOLD, rim)
        pen.stroke()


slot("MainControl5/ControlBack", "232c3d", 0.4)
slot("MainControl5/ControlLight", "8a6a2c", 1)


def sparks(pen, time, strength):
    for side in (-1, 1):
        for spark in range(4):
            way = (time + spark / 4) % 1
            glow(pen, side * (20 + 95 * way), 34, 7, "ffe9a8", strength * math.sin(math.pi * way))


animation("animation/ui/board", 250, 84, milliseconds=960)(lambda pen, time: sparks(pen, time, 1))
animation("animation/ui/board_fade", 250, 84, milliseconds=960)(lambda pen, time: sparks(pen, time, 1 - time))
animation("animation/ui/chat_flash", 80, 80)(lambda pen, time: glow(pen, 0, 0, 16 + 24 * time, "ffe9a8", 1 - time))
