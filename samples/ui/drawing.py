"""What the paintings and the skin's pictures are both made with."""

import math
import random


def clamp(value):
    return 0 if value < 0 else 1 if value > 1 else value


def smooth(value):
    value = clamp(value)
    return value * value * (3 - 2 * value)


def mix(first, second, share):
    return tuple(a + (b - a) * share for a, b in zip(first, second))


def rgb(code):
    return tuple(bytes.fromhex(code))


def wave(length, longest, octaves, seed):
    """Noise from about -1 to 1 whose end joins its start. Its widest bumps are `longest` apart."""
    chance = random.Random(seed)
    values = [0.0] * length
    for octave in range(octaves):
        knots = [chance.uniform(-1, 1) / 1.9 ** octave for _ in range(math.ceil(length / longest) << octave)]
        for place in range(length):
            knot, share = divmod(place * len(knots) / length, 1)
            before, after = knots[int(knot)], knots[(int(knot) + 1) % len(knots)]
            values[place] += before + (after - before) * smooth(share)
    return values


def write(path, content):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(content)
