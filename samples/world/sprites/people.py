"""People, from a few colours and what they wear and carry."""

from dataclasses import dataclass

from puppet import ball, cone, dot, moved, plus, reach, rod, scaled, tilted

SKIN, INK, STEEL, WOOD, GOLD, RED, BOOTS = "f6d2b0", "2b2030", "d5dfe8", "8a5a36", "e6b848", "c8403a", "3d3440"
HIP, HEAD = 30, 72


def light(centre, radius):
    return [dot(centre, radius, "8fd8ff", nearer=3), dot(centre, radius * 0.65, "f2fcff", nearer=4)] if radius else []


# Weapons: `along(distance)` is a point of the line through the hand.

def sword(along):
    return [rod(along(6), along(38), 2.6, 1.2, STEEL), cone(along(4), along(6), 5, 5, GOLD),
            rod(along(-6), along(3), 1.6, 1.6, RED)]


def spear(along):
    return [rod(along(-22), along(34), 1.4, 1.4, WOOD), ball(along(35), 3.8, RED, nearer=1),
            cone(along(37), along(53), 3.4, 0.3, STEEL)]


def staff(along):
    return [rod(along(-30), along(30), 1.4, 1.9, WOOD), ball(along(33), 4.5, "7fd0a8")]


def club(along):
    return [rod(along(-4), along(30), 1.8, 5.5, WOOD)]


def pennant(along):
    return [rod(along(-28), along(56), 1.3, 1.3, WOOD), ball(along(58), 2.6, GOLD),
            cone(plus(along(46), (-1, 0, 0)), plus(along(42), (-22, -10, 0)), 9, 0.5, RED)]


# What is worn on the head, around its centre.

def topknot(hair, sway):
    return [ball((0, -3, 20), 6.5, hair, part="hair"), cone((0, -2, 15), (0, -2.3, 17), 5, 5, GOLD, nearer=2),
            rod((0, -13, 10), (3 * sway, -21 - 3 * sway, -10), 4.5, 1.5, hair, part="hair")]


def buns(hair, sway):
    return [shape for side in (-1, 1) for shape in (
        ball((13 * side, -2, 13), 7, hair, part="hair"), ball((13 * side, 4, 9), 2.6, "ffd9e4", nearer=4),
        rod((13 * side, -7, 2), (15 * side + 2 * sway, -11 - 3 * sway, -22), 4.5, 2, hair, part="hair"))]


def beard(hair, sway):
    return [ball((0, -3, 19), 5, hair), rod((0, 12, -10), (sway, 14, -27), 5.5, 1, hair, nearer=7)]


def straw_hat(*_):
    return [cone((0, 0, 11), (0, 0, 25), 25, 1, "d9b871", nearer=16)]


def cap(colour):
    return lambda *_: [cone((0, -1, 12), (0, -2, 22), 14, 11, colour, nearer=14), ball((0, -2, 25), 3.2, GOLD, nearer=17)]


def horns(*_):
    return [rod((8 * side, 4, 13), (13 * side, 5, 25), 3.4, 0.6, "f1e6c8", nearer=8) for side in (-1, 1)]


@dataclass
class Person:
    robe: str
    trim: str
    hair: str
    headgear: callable
    carries: callable = None
    hem: float = 15  # How high the robe ends.
    girth: float = 1
    size: float = 1
    skin: str = SKIN

    def head(self, pose):
        shapes = [ball((0, -2, 2), 16.5, self.hair, part="hair"), ball((0, 3.5, -2), 13.5, self.skin, nearer=1.5)]
        for side in -1, 1:
            locks = ((4, 9, 10.5), 5.5), ((9, 4, 10), 6), ((9, -3, 7), 8), ((11, -5, -1), 6.5)
            shapes += [dot((left * side, ahead, up), radius, self.hair, part="hair")
                       for (left, ahead, up), radius in locks]
            eye = (5.6 * side, 14, 0)
            first, second, radius = ((-2, 0, 0), (2, 0, 0), 0.8) if pose.eyes_shut else ((0, 0, 1.2), (0, 0, -1.2), 1.7)
            shapes += [rod(plus(eye, first), plus(eye, second), radius, radius, INK, inked=False, nearer=2),
                       dot((9 * side, 10.5, -5.5), 2.2, "f2a79a", nearer=1)]
        return moved(shapes + self.headgear(self.hair, pose.sway), (0, 0, HEAD))

    def arm(self, side, angle):
        shoulder = (9.5 * side * self.girth, 0, 52)
        cuff, hand = reach(shoulder, 15, angle, 5 * side), reach(shoulder, 19, angle, 6 * side)
        return [rod(shoulder, cuff, 3.8, 5.2, self.robe, part="cloth"), ball(hand, 3.4, self.skin, nearer=3)], hand

    def legs(self, pose):
        shapes = []
        for side in -1, 1:
            hip = (4.8 * side, 0, HIP)
            foot = reach(hip, 26 + min(pose.up, 0), 38 * pose.stride * side)
            shapes += [rod(hip, foot, 4.6, 3.4, "e9e2d2", nearer=-14),
                       rod(foot, plus(foot, (0, 4, -0.5)), 3.8, 3.2, BOOTS, nearer=-9)]
        return shapes

    def __call__(self, pose, weapons=None):
        """`weapons` are parts by name, in place of what it carries."""
        waist = 9 * self.girth
        (left_arm, left_hand), (right_arm, right_hand) = self.arm(1, pose.left_arm), self.arm(-1, pose.right_arm)
        top = [cone((0, 0, 39), (0, 0, 50), waist, waist + 1, self.robe, part="cloth"),
               ball((0, 0, 50), waist, self.robe, part="cloth", inked=False),
               cone((0, 0, 35), (0, 0, 39), waist + 1, waist + 0.6, self.trim),
               *(rod((5 * side, waist - 3, 56), (-side, waist - 0.5, 46), 1.2, 1.2, self.trim, inked=False)
                 for side in (-1, 1)),
               *left_arm, *right_arm, *self.head(pose), *light((0, left_hand[1] + 14, left_hand[2] + 4), pose.magic)]
        for part, weapon in (weapons or ({"body": self.carries} if self.carries else {})).items():
            top += [shape._replace(part=part)
                    for shape in weapon(lambda way: reach(right_hand, way, pose.weapon, -0.22 * way))]

        hem, flare = (0, -pose.lean / 4 - pose.sway, self.hem), waist + (40 - self.hem) / 4
        skirt = [cone((0, 0, 37), hem, waist, flare, self.robe, part="cloth"),
                 cone(hem, plus(hem, (0, 0, -2.5)), flare, flare + 0.7, self.trim, nearer=-4)]
        whole = tilted(self.legs(pose) + skirt + tilted(top, pose.lean, HIP + 6), -88 * pose.fall, 10)
        return scaled(moved(whole, (0, pose.ahead, pose.up)), self.size)
