"""Writes the sample game's particle systems, with a file of every kind and version that goes with them."""

import math
import sys
from pathlib import Path

from particle_files import KeyPoint, description, groups, parameters, path_of_keys, path_of_points, shapes
from xap import png

CELL = 32
ADDITIVE = 2


def cells(opacity, columns=1, rows=1, colour=(255, 255, 255)):
    """`opacity(x, y, frame)` is asked for x and y from -1 to 1 across each cell."""
    def pixel(x, y):
        across, down = ((place % CELL + 0.5) / CELL * 2 - 1 for place in (x, y))
        return (*colour, round(255 * min(max(opacity(across, down, y // CELL * columns + x // CELL), 0), 1)))

    return png(CELL * columns, CELL * rows, pixel)


def glow(x, y, frame):
    return 1 - math.hypot(x, y)


def star(x, y, frame):
    return 3 * (1 - math.sqrt(abs(x)) - math.sqrt(abs(y)))


def growing_ring(x, y, frame):
    return 1 - 8 * abs(math.hypot(x, y) - 0.2 * (frame + 1))


TEXTURES = {
    "glow.png": cells(glow),
    "rings.png": cells(growing_ring, 2, 2),
    "stars/red.png": cells(star, colour=(255, 64, 64)),
    "stars/green.png": cells(star, colour=(64, 255, 64)),
    "stars/blue.png": cells(star, colour=(64, 128, 255)),
}


def life(least, most):
    return {"fParticleLifeMin": least, "fParticleLifeMax": most}


def speed(least, most):
    return {"fSpeedMin": least, "fSpeedMax": most}


def size(start, end):
    return {"fParSizeStrtX": start, "fParSizeStrtY": start, "fParSizeEndX": end, "fParSizeEndY": end}


def colours(start, end=None):
    ends = {"Strt": start, "End": end or start}
    channels = {f"nParColor{when}{name}": value for when, rgb in ends.items() for name, value in zip("RGB", rgb)}
    return channels | {"bParticleColorChange": int(end is not None)}


WHITE = colours((255, 255, 255))
OPAQUE = {"nParAlphaMid": 255, "nParAlphaEnd": 255}

SYSTEMS = {
    "fire": description(
        ["glow.png"], nPosType=1, fPointX0=-18, fPointX1=18, nSysMaxParticles=200, nEmissionRate=150, fSysLife=2,
        fEmissionDirection=90, fEmissionSpread=20, nDestBlendMode=ADDITIVE, fParColorVar=0.7,
        **life(0.6, 1.2), **speed(50, 110), **size(1.3, 0.3), **colours((255, 200, 60), (255, 30, 0))),
    # As the oldest editor wrote them.
    "fountain": description(
        ["Glow.PNG"], version=1, line_end="\r\n", nSysMaxParticles=300, nEmissionRate=150, fSysLife=2,
        fEmissionDirection=90, fEmissionSpread=30, fGravityMin=25, fGravityMax=35,
        **life(1.2, 1.6), **speed(200, 260), **size(0.3, 0.5), **colours((200, 230, 255), (40, 90, 255))),
    "sparkle": description(
        ["stars\\red.png", "stars\\green.png", "stars\\blue.png"], version=2, bEmitterType=0, nSysMaxParticles=40,
        fSysLife=0.1, nPosType=2, nSysPosRadiusX=30, nSysPosRadiusY=30, fEmissionSpread=360, nParticleRandAngle=1,
        **life(0.7, 0.9), **speed(40, 90), **size(0.8, 0.4), **WHITE),
    "ripples": description(
        ["rings.png"], nRowNum=2, nColNum=2, nTextureNum=4, bSingleParticleAni=1, bParticleAniTextureIndex1=1,
        nAniPlaySpeed=6, nPosType=2, bParFillMode=1, nSysPosRadiusX=90, nSysPosRadiusY=40, nSysMaxParticles=20,
        nEmissionRate=20, fSysLife=2, **life(0.55, 0.55), **speed(0, 0), **colours((150, 220, 255))),
    "snow": description(
        ["glow.png"], version=3, nMoveType=2, nPosType=1, nSysMaxParticles=400, nEmissionRate=50, fEmissionDirection=260,
        fEmissionSpread=25, fSizeRandom=0.1, **life(6, 8), **speed(70, 130), **size(0.25, 0.25), **WHITE, **OPAQUE),
    # Runs around a button.
    "frame": description(
        ["glow.png"], nPosType=3, nMotionToPath=1, bPathOrder=1, nMoveType=1, nRctLeft=-70, nRctRight=70, nRctTop=-30,
        nRctBottom=30, nSysMaxParticles=150, nEmissionRate=40, fSysLife=3, nDestBlendMode=ADDITIVE,
        **life(3.5, 3.5), **speed(120, 120), **size(0.5, 0.3), **colours((255, 220, 90))),
    "comet": description(
        ["glow.png"], nPosType=4, strFullPathFile="Loop3.path", nNumPointFullPath=100, bPathOrder=1, nEmitterSpeed=50,
        nSysMaxParticles=100, nEmissionRate=60, fSysLife=2, nDestBlendMode=ADDITIVE, BlendMode="D3DTOP_MODULATE2X",
        **life(1.2, 1.2), **speed(0, 6), **size(0.8, 0.1), **colours((60, 127, 60), (0, 60, 127))),
    # To be stretched between two points.
    "beam": description(
        ["glow.png"], nPosType=1, bEmitterType=0, nSysMaxParticles=60, fSysLife=1, fEmissionSpread=360,
        nDestBlendMode=ADDITIVE, **life(0.4, 0.4), **speed(0, 15), **size(0.5, 0.4), **colours((200, 90, 255))),
    "shatter": description(
        nAbsrtactPsl=1, strVtxsObjectPath="tiles4.vtx", nDirMotion=1, fSysLife=0.5, fGravity=10, fParSpinEnd=90,
        **life(1, 1), **speed(100, 100), **WHITE, **OPAQUE),
}

LOOP = [KeyPoint((-80, 0), (-80, 0), (-80, 70)), KeyPoint((80, 0), (80, 70), (80, -70)),
        KeyPoint((-80, 0), (-80, -70), (-80, 0))]

PATHS = {f"loop{version}.path": path_of_keys(LOOP, version) for version in (1, 2, 3)} | {
    "straight.path": path_of_keys(LOOP, straight=True),
    "stairs.path": path_of_points([(0, 0), (10, 0), (10, 10), (20, 10), (20, 20)]),
}

TILES = [[((column + x) / 4, (row + y) / 4) for x, y in ((0, 0), (1, 0), (1, 1), (0, 1))]
         for row in range(4) for column in range(4)]

FOLDERS = {
    "texture": TEXTURES,
    "psl": {f"{name}.psl": content for name, content in SYSTEMS.items()},
    "path": PATHS,
    "vertex": {f"tiles{version}.vtx": shapes(TILES, version) for version in (1, 2, 3, 4)},
    "editor": {
        "yard.param": parameters(0.5, 120, (60, 40), [(-5, -6, 7, 8)], [(0, 0, 9, 9), (1, 2, 3, 4)], [(9, 0, 0, 9)]),
        "all.group": groups(("fire", 1, 2), ("雪花", 3, 4)),
    },
}


def main(particles):
    for folder, files in FOLDERS.items():
        for name, content in files.items():
            path = particles / folder / name
            path.parent.mkdir(parents=True, exist_ok=True)
            path.write_bytes(content)


if __name__ == "__main__":
    main(Path(sys.argv[1]))
