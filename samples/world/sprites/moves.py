"""The poses of each action. People and beasts make of them what their bodies can."""

import math
from typing import NamedTuple


class Pose(NamedTuple):
    lean: float = 0  # Ahead, in degrees.
    ahead: float = 0
    up: float = 0
    stride: float = 0  # From -1 to 1.
    left_arm: float = 8  # Angles as in puppet.reach.
    right_arm: float = 30
    weapon: float = 166
    sway: float = 0  # Of hair and tails, from -1 to 1.
    fall: float = 0  # From 0 to 1.
    magic: float = 0  # The radius of the light that it gathers.
    eyes_shut: bool = False


def cycle(frames, pose_at):
    return [pose_at(math.sin(math.tau * frame / frames), math.cos(math.tau * frame / frames)) for frame in range(frames)]


ON_GUARD = Pose(lean=7, stride=0.5, left_arm=45, right_arm=60, weapon=145)
HURT = Pose(lean=-18, ahead=-6, stride=-0.3, left_arm=60, right_arm=45, sway=-1, eyes_shut=True)
LYING = Pose(fall=1, ahead=24, left_arm=-5, right_arm=-5, weapon=5, eyes_shut=True)

# Milliseconds and poses.
MOVES = {
    "stand1": (1400, cycle(4, lambda sin, cos: Pose(lean=sin * 1.5, up=cos * 0.7, left_arm=8 + 3 * sin, sway=sin / 3))),
    "stand2": (1000, [LYING]),
    "run": (560, cycle(6, lambda sin, cos: Pose(lean=11, up=3 * abs(cos) - 1, stride=sin * 1.15, left_arm=10 - 55 * sin,
                                                right_arm=10 + 45 * sin, weapon=120 + 20 * sin, sway=cos))),
    "stand3": (900, cycle(4, lambda sin, cos: ON_GUARD._replace(up=cos - 2, weapon=145 + 4 * sin, sway=sin / 2))),
    "attack1": (600, [Pose(lean=-4, stride=0.4, right_arm=110, weapon=185),
                      Pose(lean=-13, ahead=-4, up=4, stride=0.3, left_arm=50, right_arm=160, weapon=235, sway=-1),
                      Pose(lean=10, ahead=8, up=5, stride=0.9, right_arm=125, weapon=140),
                      Pose(lean=24, ahead=16, up=-3, stride=1, left_arm=-45, right_arm=85, weapon=80, sway=1),
                      Pose(lean=16, ahead=9, up=-2, stride=0.8, left_arm=-20, right_arm=55, weapon=70)]),
    "magic1": (900, [Pose(lean=3, left_arm=55, right_arm=55, magic=3, eyes_shut=True),
                     Pose(lean=-5, up=3, left_arm=95, right_arm=95, weapon=170, magic=6, sway=-1, eyes_shut=True),
                     Pose(lean=-9, up=7, left_arm=135, right_arm=135, weapon=180, magic=10, sway=1),
                     Pose(lean=13, ahead=5, stride=0.7, left_arm=100, right_arm=100, weapon=110, magic=13)]),
    "attacked": (300, [HURT, HURT._replace(lean=-9, ahead=-3, left_arm=30, sway=0)]),
    "defend": (400, [Pose(lean=12, ahead=-3, up=-4, stride=0.6, left_arm=115, right_arm=100, weapon=182,
                          eyes_shut=True)]),
    "death": (700, [HURT, HURT._replace(fall=0.25, ahead=4), HURT._replace(fall=0.65, lean=0, ahead=16), LYING]),
    "death2": (1000, [LYING]),
    "jump1": (600, [Pose(lean=16, up=-5, left_arm=-40, right_arm=-30),
                    Pose(lean=4, up=8, stride=1, left_arm=130, right_arm=110, sway=-1),
                    Pose(lean=9, up=5, stride=-0.5, left_arm=80, right_arm=70, sway=1)]),
    "hello": (900, [Pose(lean=lean, left_arm=70, right_arm=70, weapon=170, eyes_shut=lean > 15)
                    for lean in (6, 20, 28, 12)]),
    "happy": (700, cycle(4, lambda sin, cos: Pose(up=4 + 4 * sin, left_arm=140 + 20 * cos, right_arm=140 - 20 * cos,
                                                  weapon=175, sway=cos, eyes_shut=True))),
}
MOVES["hstand"] = MOVES["stand1"]
MOVES["hrun"] = (600, cycle(3, lambda sin, cos: Pose(lean=12, up=cos, stride=0.5, left_arm=-35, right_arm=-20,
                                                     weapon=-60, sway=sin)))
