"""Beasts, plants and things."""

import math
from dataclasses import dataclass

from people import GOLD, INK, light
from puppet import ball, cone, dot, moved, plus, reach, rod, scaled, tilted


def eyes(pose, apart, ahead, up, colour=INK):
    across, down, radius = (1.8, 0, 0.8) if pose.eyes_shut else (0, 0.9, 1.8)
    return [rod((apart * side - across, ahead, up + down), (apart * side + across, ahead, up - down), radius, radius,
                colour, inked=False, nearer=1) for side in (-1, 1)]


@dataclass
class Beast:
    fur: str
    pale: str
    size: float
    girth: float = 9
    snout: float = 2.2
    tail: float = 7
    ears: float = 13
    tusks: bool = False
    eye: str = INK

    def head(self, pose):
        shapes = [ball((0, 0, 0), 11.5, self.fur), rod((0, 7, -3.5), (0, 16, -4), 5.5, self.snout + 0.8, self.pale),
                  ball((0, 18, -3), self.snout, "d98f8a" if self.tusks else INK), *eyes(pose, 5.4, 9, 3.5, self.eye)]
        for side in -1, 1:
            shapes.append(cone((6.5 * side, -2, 6), (10 * side, -3, 6 + self.ears), 5.2, 0.6, self.fur, nearer=-2))
            if self.tusks:
                shapes.append(rod((6 * side, 12, -6), (9 * side, 17, 2), 1.9, 0.6, "fbf3dc"))
        return moved(shapes, (0, 17, 32))

    def __call__(self, pose):
        tip = (9 * pose.sway, -33, 38)
        shapes = [rod((0, -11, 21), (0, 8, 22), self.girth, self.girth + 1, self.fur),
                  dot((0, 13, 20), self.girth - 2, self.pale),
                  rod((0, -17, 24), (6 * pose.sway, -28, 32), 2.5, self.tail, self.fur),
                  rod((7 * pose.sway, -30, 34), plus(tip, (0, -3, 4)), self.tail * 0.8, 1, self.pale),
                  *self.head(pose), *light((0, 42, 32), pose.magic * 0.7)]
        for side in -1, 1:
            for ahead in -12, 10:
                top = (5.5 * side, ahead, 17)
                paw = reach(top, 14, 42 * pose.stride * side * math.copysign(1, ahead))
                shapes += [rod(top, paw, 4, 2.6, self.fur, nearer=-7), ball(paw, 3, self.pale, nearer=-4.5)]
        whole = tilted(tilted(shapes, pose.lean * 0.6, 20), 85 * pose.fall, 9, sideways=True)
        return scaled(moved(whole, (-8 * pose.fall, pose.ahead * (1 - pose.fall), max(pose.up, 0))), self.size)


def toadstool(pose):
    top = [rod((0, 0, 16), (0, 0, 28), 13, 11, "f3e6c9"), cone((0, 0, 39), (0, 0, 53), 26, 14, "c9483f", nearer=13),
           cone((0, 0, 53), (0, 0, 57), 14, 6, "d4584a", nearer=13), *eyes(pose, 5, 11, 23),
           *light((0, 26, 26), pose.magic * 0.8)]
    top += [dot((19 * math.sin(turn * math.tau / 7), 19 * math.cos(turn * math.tau / 7), 45), 3, "fff3dd", nearer=12)
            for turn in range(7)]
    feet = [ball((7 * side, 2 + 7 * pose.stride * side, 4), 4.8, "b98d62", nearer=-4) for side in (-1, 1)]
    whole = tilted(feet + tilted(top, pose.lean, 8), -80 * pose.fall, 12)
    return moved(whole, (0, pose.ahead * (1 - pose.fall / 2), max(pose.up, 0)))


def herb(pose):
    shapes = []
    for turn in range(7):
        left, ahead = math.sin(turn * math.tau / 7), math.cos(turn * math.tau / 7)
        middle = (11 * left, 11 * ahead, 9)
        shapes += [rod((0, 0, 1), middle, 1, 4.4, "4f9a58"),
                   rod(middle, (21 * left, 21 * ahead, 11 + 2 * pose.sway), 4.4, 0.5, "62b068", nearer=1)]
    for left, ahead, up in (-8, 0, 30), (1, -2, 40), (9, 3, 27):
        bloom = (left + pose.sway * up / 6, ahead, up)
        shapes += [rod((0, 0, 4), bloom, 1, 0.8, "4f9a58"), dot(bloom, 2.2, GOLD, nearer=9)]
        shapes += [ball(plus(bloom, (4 * math.sin(turn * math.tau / 5), 0, 4 * math.cos(turn * math.tau / 5))), 3,
                        "c9a6f2", nearer=6) for turn in range(5)]
    return shapes


def bundle(_):
    return [ball((0, 0, 11), 13, "b5814e"), cone((0, 0, 23), (0, 0, 31), 3.5, 8, "c8975f", nearer=2),
            cone((0, 0, 22), (0, 0, 24), 5, 5, "c8403a", nearer=4), ball((0, 12, 11), 4, GOLD)]


def planted_sword(pose):
    """With `fall`, its upper half lies on the ground."""
    upper = [cone((0, 0, 10), (0, 0, 26), 3, 3.4, "cfd6de"), rod((-8, 0, 27), (8, 0, 27), 2, 2, GOLD),
             rod((0, 0, 29), (0, 0, 38), 2, 2, "6a4a34")]
    return [cone((0, 0, 0), (0, 0, 10), 3, 3, "cfd6de")] + moved(tilted(upper, -85 * pose.fall, 3), (12 * pose.fall, 0, 0))


def arrow(_):
    return [cone((0, -16, 30), (0, 16, 30), 1.6, 1.6, "9a7448"), cone((0, 16, 30), (0, 25, 30), 4, 0.5, "dfe6ee"),
            cone((0, -20, 30), (0, -11, 30), 4, 1.5, "c8403a")]


def cloud(pose):
    puffs = (0, 0, 12), (-15, 2, 9), (15, 2, 9), (0, 17, 9), (-9, -15, 9), (9, -15, 9), (0, -28, 6)
    return [ball((left, ahead, 6 + pose.sway * (-1) ** number), radius, "eef4fb", part="cloud")
            for number, (left, ahead, radius) in enumerate(puffs)]
