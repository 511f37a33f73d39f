"""Paints the ink-wash landscapes behind the login and on the loading screen, and the lights of the loading bar.

A painting is columns of tones from 0 (ink) to 1 (paper), and a palette gives it its hour of the day. The client tells
a picture's format by its content, so these are PNG files under the names that it asks for.
"""

import math
import random
import sys
from pathlib import Path
from typing import NamedTuple

from drawing import clamp, mix, rgb, smooth, wave, write
from xap import indexed_png, png

WIDTH, HEIGHT = 1280, 800

NIGHT = ["05080e", "111c2d", "263a54", "52708a", "a5bac2", "fdf6dc"]
DAWN = ["12151a", "333d44", "6c7b7c", "b4b8a8", "e6dcc2", "fff3d6"]
DUSK = ["0b070d", "25162a", "552c40", "a2584e", "e3a06c", "fff0c8"]


class Ridge(NamedTuple):
    foot: int  # where it is lost in the mist
    peaks: list  # of (x, height, width)
    ink: float
    mist: float


def sky(top, horizon):
    gradient = [top + (horizon - top) * smooth(y / 560) for y in range(HEIGHT)]
    bands, drift = wave(HEIGHT, 70, 3, 1), wave(WIDTH, 500, 3, 2)
    return [[tone + 0.022 * bands[y - 60 + int(26 * drift[x])] for y, tone in enumerate(gradient)] for x in range(WIDTH)]


def moonlight(columns, moon_x, moon_y, radius):
    """The same with a moon, its halo and cranes that cross it."""
    seas, lit = wave(WIDTH, 45, 3, 3), [list(column) for column in columns]
    for x in range(moon_x - 6 * radius, min(moon_x + 6 * radius, WIDTH)):
        for y in range(max(moon_y - 6 * radius, 0), moon_y + 6 * radius):
            outside = math.hypot(x - moon_x, y - moon_y) - radius
            halo = 0.36 * (1 - clamp(outside / (5 * radius))) ** 4
            face = 0.97 + 0.05 * seas[x - 50 + int(22 * seas[y])] * seas[y + int(22 * seas[x - 300])]
            lit[x][y] += (face - lit[x][y]) * max(halo, clamp(0.5 - outside))
    fly_cranes(lit, [(moon_x - 24, moon_y + 20, 15), (moon_x - 70, moon_y + 44, 12), (moon_x - 112, moon_y + 34, 10),
                     (moon_x - 140, moon_y + 64, 8)])
    return lit


def crest_of(ridge, seed):
    sway, rock = wave(WIDTH, 90, 3, seed), wave(WIDTH, 60, 5, seed + 1)

    def height_at(x):
        return sum((height * math.exp(-abs((x - at) / width) ** 1.7)) ** 4 for at, height, width in ridge.peaks) ** 0.25

    return [ridge.foot - 40 - height_at(x + 14 * sway[x]) + 11 * rock[x] for x in range(WIDTH)]


def paint_ridge(columns, ridge, seed):
    """Darkest along its crest, with gullies that run down from it. Answers the crest."""
    crest = crest_of(ridge, seed)
    slope = [crest[min(x + 9, WIDTH - 1)] - crest[max(x - 9, 0)] for x in range(WIDTH)]
    gullies, wander, banks = wave(WIDTH, 34, 4, seed + 2), wave(HEIGHT, 70, 4, seed + 3), wave(WIDTH, 260, 3, seed + 4)
    fog = [smooth(depth / 250) for depth in range(-HEIGHT, 2 * HEIGHT)]
    last = min(ridge.foot + 160, HEIGHT)  # the next ridge hides the rest
    for x, column in enumerate(columns):
        top, fog_line = crest[x], int(ridge.foot - 190 + 30 * banks[x])
        for y in range(int(top), last):
            depth = y - top
            along = (x + int(wander[y - int(top) // 2] * min(depth, 70) * 0.3)) % WIDTH
            rock = ridge.ink + 0.05 * clamp(depth / 45) + 0.022 * gullies[along] + 0.0011 * slope[along]
            tone = rock + (ridge.mist - rock) * fog[HEIGHT + y - fog_line]
            column[y] += (tone - column[y]) * clamp(depth + 1)
    return crest


def stamp(columns, x, y, reach, ink, half_width):
    """A shape that stands on (x, y) and is half_width(share of its height) wide to either side."""
    for row in range(reach):
        half = half_width(row / reach)
        for across in range(-int(half) - 1, int(half) + 2):
            column = columns[min(max(x + across, 0), WIDTH - 1)]
            column[y - row] += (ink - column[y - row]) * clamp(half - abs(across) + 0.5)


def pagoda(share):
    storey, within = divmod(share * 6, 1)
    if storey == 5:
        return 1.2 - within
    wall = 12 - 1.7 * storey
    return wall if within < 0.5 else (wall + 12) * (1.5 - within) ** 1.6


def plant_pines(columns, crest, ink, tallest, seed):
    chance, groves = random.Random(seed), wave(WIDTH, 130, 2, seed)
    for x in range(0, WIDTH, tallest // 4):
        if groves[x] > chance.uniform(0, 0.7) and crest[x] < HEIGHT - 12:
            height = int(tallest * chance.uniform(0.5, 1))
            stamp(columns, x, int(crest[x]) + 8, height, ink,
                  lambda share: height * 0.24 * (1 - share) * (1.15 - 0.65 * (share * 6 % 1)))


def fly_cranes(columns, flock):
    for x, y, span in flock:
        for across in range(-span, span + 1):
            out = abs(across) / span
            wing = y - span * 0.5 * math.sin(out * 2.2) + across * 0.2
            for row in range(int(wing) - 3, int(wing) + 4):
                columns[x + across][row] *= 1 - 0.85 * clamp(1.9 - 1.3 * out - abs(row - wing))


def landscape(top, horizon, ridges, pagoda_x, seed):
    columns = sky(top, horizon)
    crests = [paint_ridge(columns, ridge, seed + 10 * index) for index, ridge in enumerate(ridges[:-1])]
    plant_pines(columns, crests[-1], ridges[-2].ink, 26, seed)
    stamp(columns, pagoda_x, int(crests[-1][pagoda_x]) + 10, 104, ridges[-2].ink, pagoda)
    plant_pines(columns, paint_ridge(columns, ridges[-1], seed + 50), ridges[-1].ink, 66, seed + 1)
    return columns


def shade_foreground(columns):
    """The loading bar and the white tip below it need a dark ground."""
    shade = [1 - 0.8 * smooth((y - 590) / 120) for y in range(HEIGHT)]
    return [[tone * share for tone, share in zip(column, shade)] for column in columns]


def developed(columns):
    return [bytes(int(255 * clamp(tone)) for tone in row) for row in zip(*columns)]


def coloured(rows, stops):
    def colour(tone):
        stop, share = divmod(tone / 256 * (len(stops) - 1), 1)
        return [round(channel) for channel in mix(rgb(stops[int(stop)]), rgb(stops[int(stop) + 1]), share)]

    return indexed_png(rows, [colour(tone) for tone in range(256)])


def strip(x, y):
    core = 1 - abs(y - 4) / 5
    return (255, round(170 + 70 * core), round(70 + 110 * core ** 2), round(255 * core * (0.45 + 0.55 * x / 63)))


def glow(x, y):
    across, down = (x - 68) / 68, (y - 54) / 40
    light = clamp(1 - math.hypot(across * 1.7, down)) ** 3 + clamp(1 - math.hypot(across, down * 9)) ** 2
    return (255, 238, 190, round(255 * clamp(light)))


def main(package):
    night = landscape(0.13, 0.56, [
        Ridge(560, [(90, 190, 130), (400, 120, 150), (760, 110, 120), (1180, 170, 140)], 0.40, 0.60),
        Ridge(650, [(250, 290, 95), (370, 190, 80), (900, 200, 100), (1090, 240, 85)], 0.27, 0.55),
        Ridge(770, [(60, 330, 130), (620, 70, 220), (1130, 230, 170)], 0.13, 0.43),
        Ridge(900, [(-20, 260, 300), (1330, 220, 330), (640, 70, 500)], 0.02, 0.12)], 1128, seed=7)
    misty = landscape(0.60, 0.84, [
        Ridge(540, [(180, 130, 140), (620, 200, 110), (1000, 150, 170)], 0.60, 0.82),
        Ridge(640, [(790, 330, 90), (930, 240, 80), (1190, 280, 100), (420, 110, 130)], 0.42, 0.78),
        Ridge(750, [(200, 250, 160), (1080, 150, 150), (600, 50, 200)], 0.20, 0.66),
        Ridge(880, [(1320, 300, 280), (-40, 170, 320), (600, 125, 900)], 0.03, 0.10)], 200, seed=23)
    misty = developed(shade_foreground(moonlight(misty, 400, 210, 52)))

    files = {
        # Stretched over the screen: its moon is an effect, and stays round (features/login/moon.py).
        "image/login/zhongnanshan.jpg": coloured(developed(night)[40:-40], NIGHT),
        "image/loading/waiting.jpg": coloured(misty, DAWN),
        "image/loading/dusk.png": coloured(misty, DUSK),
        "ui/imagesets/dusk.png": coloured([row[::-1] for row in developed(moonlight(night, 1010, 190, 66))[40:-40]], DUSK),
        "image/loading/progressbarlights.tga": png(64, 9, strip),
        "image/loading/progressbarlighthover.tga": png(137, 95, glow),
    }
    for name, content in files.items():
        write(package / name, content)


if __name__ == "__main__":
    main(Path(sys.argv[1]))
