"""Fails when a text's colour is hard to read on the skin's dark ground:
check_colours.py <project's root>
"""

import re
import sys
from pathlib import Path

from drawing import rgb

GROUND, LEAST_CONTRAST = "1b2333", 4.5
COLOUR = re.compile(r"""(?:TextColours=|\bc=["']|colour=["'])FF([0-9A-Fa-f]{6})""")


def luminance(code):
    """As eyes weigh it, from 0 to 1."""
    channels = [channel / 255 for channel in rgb(code)]
    linear = [channel / 12.92 if channel < 0.04 else ((channel + 0.055) / 1.055) ** 2.4 for channel in channels]
    return sum(share * channel for share, channel in zip((0.2126, 0.7152, 0.0722), linear))


def contrast(code):
    return (luminance(code) + 0.05) / (luminance(GROUND) + 0.05)


def main(root):
    lines = ((f"{file}:{number}", line) for ending in ("outline", "rows", "lua")
             for file in root.glob(f"samples/features/*/[!.]*.{ending}")
             for number, line in enumerate(file.read_text(encoding="utf-8").splitlines(), 1))
    mistakes = [f"{place}: {code} is too dark for a text: its contrast is {contrast(code):.1f}, not {LEAST_CONTRAST}"
                for place, line in lines for code in COLOUR.findall(line) if contrast(code) < LEAST_CONTRAST]
    if mistakes:
        sys.exit("\n".join(mistakes))


if __name__ == "__main__":
    main(Path(sys.argv[1]))
