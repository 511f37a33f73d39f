"""Writes well-formed server messages with wild values. One line each: type number, name, payload in hexadecimal."""

import random
import sys
from pathlib import Path

from generator.resolver import load
from sample_payloads import Encoder

VARIANTS = 6
# Ids of the sample game, without which most handlers would stop at their first look-up.
KNOWN = [1, 1, 1, 9001, 9002, 101, 102, 5101, 5102, 201, 301, 1001, 1002, 11, 33041, 35001, 40001, 111101, 200001, 200003]
TEXTS = ["", "Ann", "<T t='", "[colour='x'][font='y']\\[", "&\"'<>#12#999", "$parameter1$ %s %n", "\u4e71\U0001f600" * 300]
FRACTIONS = [0, 1, -1, 0.5, 1e30, -1e30, float("inf"), float("nan")]


class Wild(Encoder):
    def __init__(self, seed):
        super().__init__(self.number)
        self.random = random.Random(seed)
        self.extremes = self.random.choice([0, 0.1, 0.5])
        self.containers = 0

    def number(self, low, high):
        if self.random.random() < self.extremes:
            return self.random.choice([low, high, max(low, -1), self.random.randint(low, high)])
        return max(low, min(high, self.random.choice([self.random.choice(KNOWN), self.random.randint(0, 30),
                                                      self.random.randint(0, 3)])))

    def text(self):
        return self.random.choice(TEXTS)

    def fraction(self):
        return self.random.choice(FRACTIONS)

    def element_count(self):
        self.containers += 1
        return self.random.choice([0, 1, 2, 3, 30 if self.containers == 1 else 1])


def main(folder, output):
    messages = [message for message in load(Path(folder)).messages if message.path.split("::")[-1].startswith("S")]
    lines = []
    for variant in range(VARIANTS):
        random.Random(variant).shuffle(messages)
        lines += [f"{message.number} {message.path}/{variant} {Wild(message.number * VARIANTS + variant).fields(message).hex()}\n"
                  for message in messages]
    Path(output).write_text("".join(lines))


if __name__ == "__main__":
    main(*sys.argv[1:])
