"""Country dances, for one or for two who face each other, PARTNER metres apart."""
import math

import numpy as np

from poses import ANKLE, FIST_ON_HIP, Poses
from rig import Clip, Reach, degrees, moved, times

PARTNER = .94                              # the practice service places them so
LENGTH, STEPS = 2.4, 8                     # of each dance: whoever begins the next one stays in step with all others,
SPARE = .25                                # and goes on until he is told to


class Dancing(Poses):
    def clips(self):
        going_on = lambda dance: lambda t: dance(t * (LENGTH + SPARE) / LENGTH)
        return {f'action_dance_{number}': Clip(LENGTH + SPARE, going_on(dance), 12)
                for number, dance in enumerate((self.twirl, self.kicks, self.reel), 1)}

    def twirl(self, t):
        """Once around, with the arms up, from one foot to the other."""
        up, side = height(t), free_leg(t)
        left, right = max(0, side), max(0, -side)
        feet = {'left': (.11, -.02 - .16 * left, .36 * left), 'right': (-.11, -.02 - .16 * right, .36 * right)}
        dancing = self.leaping(.09 * up, feet, right=(-.42, -.12, 1.80 + .06 * side), left=(.42, -.12, 1.80 - .06 * side),
                               hips=(0, 4 * side, 0), spine=(-3, -6 * side, 0), chest=(-6, -7 * side, 0), head=(-6, 8 * side, 0),
                               cape=(20, 0, 8), train=(16, 0, 8))
        return self.turned(dancing, 360 * t)

    def kicks(self, t):
        """One hand on the hip, the other up; each leg is thrown forward in turn."""
        up, side = height(t), free_leg(t)
        left, right = max(0, side), max(0, -side)
        feet = {'left': (.11 + .16 * left, -.02 - .52 * left, .46 * left),
                'right': (-.11 - .16 * right, -.02 - .52 * right, .46 * right)}
        return self.leaping(.08 * up, feet, right=(-.34, -.14, 1.80 + .06 * up), left=(.225, -.02, 1.07), **FIST_ON_HIP,
                            hips=(0, 4 * side, 8 * side), spine=(-6, -5 * side, 0), chest=(-5, -6 * side, -10 * side),
                            head=(0, 7 * side, 6 * side), cape=(10 + 8 * up, 0, 6 * side), train=(10 + 8 * up, 0, 6 * side))

    def reel(self, t):
        """For two: hand in hand around each other, with leaps to the left."""
        up, apart = height(t), .5 + .5 * math.cos(2 * math.pi * STEPS * t)
        feet = {'left': (.10 + .20 * apart, -.02, .10 * up), 'right': (-.10 - .16 * apart, .04, .20 * up)}
        dancing = self.leaping(.07 * up, feet, right=(-.23, -.45, 1.20 + .05 * up), left=(.23, -.45, 1.20 + .05 * up),
                               hips=(-4, 4, 0), spine=(-6, 5, 0), chest=(-6, 3, 0), neck=(2, 0, 0), head=(2, 6, 12),
                               cape=(16, 0, 14), train=(14, 0, 10))
        return self.turned(dancing, -360 * t, (0, -PARTNER / 2))

    def leaping(self, up, feet, left, right, other=None, other_bends=None, **turns):
        """feet: how far to the left, how far back, and how high each is, besides what all of him rises."""
        legs = [Reach('leg' + side, (x * (.9 if self.woman else 1), y, ANKLE + high + max(0, up)),
                      (60 * min(1, 3 * high), 0, s * 14), bends=(s * .3, -1, 0))
                for side, s, (x, y, high) in (('_l', 1, feet['left']), ('_r', -1, feet['right']))]
        arms = [Reach('arm_l', left, blade=other, bends=other_bends), Reach('arm_r', right)]
        return self.rig.pose((0, 0, up - .05), turns, legs + arms)

    def turned(self, pose, angle, around=(0, 0)):
        """All of him, about a place on the ground."""
        turn, middle = degrees(0, 0, angle), np.array((*around, 0))
        hips = np.array(self.rig.bones['hips'].start)
        place = middle + moved(turn, hips + pose['offset'] - middle)
        return pose | {'hips': times(turn, pose.get('hips', degrees(0))), 'offset': place - hips}


def height(t):
    """How far up a leap has brought him, 0 to 1."""
    return math.sin(math.pi * (STEPS * t % 1))


def free_leg(t):
    """1: the left one is as high as it goes; -1: the right one."""
    return math.sin(math.pi * STEPS * t / 2 + math.pi / 4)
