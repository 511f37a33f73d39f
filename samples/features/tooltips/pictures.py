"""The marks in tooltips, the reminders' seal and the timed bar's light."""

import io
import math

import cairo

from art import GOLD, colour, files, glow, ink, picture, plaque, render, shade


def separator(name, width):
    @picture(name, width, 7)
    def draw(pen):
        fading = cairo.LinearGradient(0, 0, width, 0)
        for place, opacity in ((0, 0.8), (0.6, 0.6), (1, 0)):
            fading.add_color_stop_rgba(place, *colour(GOLD, opacity))
        pen.set_source(fading)
        pen.rectangle(0, 3, width, 1)
        pen.fill()


def disc(name, side, top, bottom):
    @picture(name, side, side)
    def draw(pen):
        pen.arc(side / 2, side / 2, side / 2 - 2, 0, math.tau)
        shade(pen, top, bottom, 0, side)
        pen.fill_preserve()
        ink(pen, GOLD)
        pen.stroke()


separator("MainControl/TipsSeparator", 280)
separator("MainControl/TipsSeparatorShort", 170)
disc("MainControl/stone0", 24, "10151f", "232c3d")
disc("MainControl/maleOn", 24, "ff7a6a", "a01820")
disc("MainControl/Reminder", 56, "d9863a", "8a3a14")
plaque("MainControl5/Locked", "锁", 22, 22)
plaque("MainControl5/TimeLock", "时", 22, 22)
plaque("skillicon1/30", "雨", 64, 64, "5a8ac8", "1e3a5a")

for figure, tint in enumerate(("3a4458", GOLD)):
    @picture(f"emotionicon0/{10000 + 100 * (149 + figure)}", 32, 32)
    def star(pen):
        for point in range(10):
            radius, turn = 14 if point % 2 == 0 else 6, math.pi * point / 5
            pen.line_to(16 + radius * math.sin(turn), 17 - radius * math.cos(turn))
        pen.close_path()
        ink(pen, tint)
        pen.fill()

light = io.BytesIO()
render(8, 20, lambda pen: (pen.scale(0.4, 1), glow(pen, 10, 10, 12, "fff4c8"))).save(light, "TGA")
files["/image/ProgressBarLights.tga"] = light.getvalue()
