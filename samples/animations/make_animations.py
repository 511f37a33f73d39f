"""Writes the sample game's animations into <package>/effect/ani. Their flat colours tell what is shown."""

import sys
from pathlib import Path

from xap import STORED_DIRECTIONS, Section, pack, plain_dxt1, png

CLEAR = (0, 0, 0, 0)


def spark():
    """Eight frames of 100 ms, cut from one strip. Frame n has red 30 n."""
    def cell(direction, frame, layer):
        return Section((-8, -8, 8, 8), "/strip.png", (frame / 8, 0, (frame + 1) / 8, 1))

    strip = png(128, 16, lambda x, y: (30 * (x // 16), 0, 255, 255))
    return pack(cell, frames=8, milliseconds=800), {"strip.png": strip}


def walker():
    """Five directions of two frames, with red 50 times the direction and green 100 times the frame. The body
    stands to the right of the origin and its lower half is clear; a white hat is a second layer."""
    def part(direction, frame, layer):
        if layer == 1:
            return Section((0, -40, 8, -32), "/hat.png")
        return Section((0, -32, 16, 0), f"/{direction}{frame}.png", outline=((0, 0), (16, 32), (0, 32)))

    def body(direction, frame):
        return png(16, 32, lambda x, y: (50 * direction, 100 * frame, 200, 255) if y < 16 else CLEAR)

    pictures = {f"{direction}{frame}.png": body(direction, frame) for direction in range(5) for frame in range(2)}
    pictures["hat.png"] = png(8, 8, lambda x, y: (255, 255, 255, 255))
    return pack(part, mode=5, frames=2, layers=2, milliseconds=400, bind_type=1), pictures


def arrow():
    """Points to the right, and is turned for the other directions."""
    shaft = Section((0, -4, 40, 4), "/shaft.png")
    return pack(lambda *_: shaft, mode=6), {"shaft.png": png(40, 8, lambda x, y: (0, 255, 0, 255))}


def glow():
    """Compressed red, added to what lies below, and only on the best devices."""
    light = Section((-8, -8, 8, 8), "/light.dds")
    return pack(lambda *_: light, blend=1, system_level=2), {"light.dds": plain_dxt1(16, 0x8000)}


def compass(mode, version=14):
    """One picture for each direction that the mode stores, with red 30 times the direction."""
    def needle(direction, frame, layer):
        return Section((0, 0, 8, 4), f"/{direction}.png", outline=((0, 0), (7, 0), (7, 3), (0, 3)))

    pictures = {f"{direction}.png": png(8, 4, lambda x, y: (30 * direction, 255, 0, 255))
                for direction in STORED_DIRECTIONS[mode]}
    return pack(needle, mode=mode, version=version, base=((-3, 1), (4, 2)), origin=(20, 30)), pictures


def main(package):
    animations = {"spark": spark(), "walker": walker(), "arrow": arrow(), "glow": glow()}
    animations |= {f"compass/mode{mode}": compass(mode) for mode in STORED_DIRECTIONS}
    animations |= {f"compass/version{version}": compass(7, version) for version in range(10, 14)}

    for name, (description, pictures) in animations.items():
        folder = package / "effect" / "ani" / name
        folder.mkdir(parents=True, exist_ok=True)
        folder.with_suffix(".xap").write_bytes(description)
        for picture, content in pictures.items():
            (folder / picture).write_bytes(content)


if __name__ == "__main__":
    main(Path(sys.argv[1]))
