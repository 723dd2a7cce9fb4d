"""People at their work: each does one thing, over and over. Measures and angles are as in poses.py."""
import math

import numpy as np

from poses import BACK, FEET, FIST_ON_HIP, HANDS_FOLDED, ON_LUTE, Poses
from rig import Clip, Reach, keyed, moved


class Working(Poses):
    def loop(self, *keys, rate=16):
        """Ends as it begins."""
        return keyed(*keys, (keys[-1][0] + .5, keys[0][1]), rate=rate)

    def hammering(self):
        """Two blows on the anvil, and a look at what has become of it."""
        tongs = dict(left=(.16, -.46, 1.00), other=(-.3, -.9, 0))
        looks = self.pose((0, -.03, -.04), BACK, right=(-.30, -.22, 1.10), blade=(.1, -.6, .8), chest=(14, 0, 0),
                          head=(16, 0, 0), **tongs)
        up = self.pose((0, .02, -.01), BACK, right=(-.30, -.08, 1.72), blade=(0, .4, .9), chest=(-2, 0, -12),
                       head=(12, 0, 8), **tongs)
        down = self.pose((0, -.05, -.07), BACK, right=(-.06, -.44, 1.10), blade=(.1, -.95, -.1), chest=(20, 0, 6),
                         head=(4, 0, 0), **tongs)
        blows = []
        for start in (.5, 1.3):
            blows += [(start + .35, up, 'settle'), (start + .50, down, 'strike'), (start + .62, down, 'even')]
        return self.loop((0, looks), (.5, looks, 'even'), *blows, (2.5, looks), (3.2, looks, 'even'))

    def chopping(self):
        """With both hands on the axe."""
        def axe(place, blade):
            blade = np.array(blade) / np.linalg.norm(blade)
            return dict(right=place, blade=blade, left=np.array(place) - blade * .22 + (.03, 0, 0), other=blade)
        rests = self.pose((0, 0, -.03), {'left': (.18, -.12), 'right': (-.11, .03)}, weight=-.8, chest=(2, 0, 6), head=(4, 0, -10),
                          **axe((-.13, -.32, 1.10), (-.70, -.25, .65)))
        up = self.pose((0, .03, .0), FEET, chest=(-14, 0, 0), spine=(-6, 0, 0), head=(10, 0, 0),
                       **axe((-.05, -.04, 1.84), (0, .8, .6)))
        down = self.pose((0, -.06, -.14), FEET, chest=(26, 0, 0), spine=(10, 0, 0), head=(-6, 0, 0),
                         **axe((-.03, -.52, .90), (0, -.97, -.15)))
        return self.loop((0, rests), (.6, rests, 'even'), (1.15, up, 'settle'), (1.35, down, 'strike'),
                         (1.8, down, 'even'), (2.4, rests))

    def feeding(self):
        """From the basket on her arm."""
        def scatters(right, weight, chest, head, offset=(0, 0, -.02)):
            standing = self.pose(offset, {'left': (.08, .01), 'right': (-.17, -.12)}, weight=weight, chest=chest, head=head)
            return self.holding(standing, right, (.185, -.165, 1.065), other_bends=(.8, .6, -.2))
        takes = scatters((.045, -.245, 1.165), 1, (4, 0, 6), (12, 0, 10))
        throws = scatters((-.24, -.40, 1.13), .6, (8, 0, -10), (12, 0, -6), (0, -.02, -.03))
        opens = scatters((-.33, -.31, 1.17), .5, (6, 0, -16), (12, 0, -10), (0, -.02, -.03))
        return self.loop((0, takes), (.5, takes, 'even'), (.95, throws, 'strike'), (1.2, opens, 'settle'),
                         (1.9, opens, 'even'), (2.6, takes))

    def fishing(self):
        """He waits; now and then something bites."""
        rod = lambda up: dict(right=(-.10, -.34, 1.06 + up), left=(.05, -.26, .98 + up), blade=(0, -.9, .42 + 3 * up),
                              other=(0, -.9, .42 + 3 * up))
        waits, breathes = (self.pose((0, 0, -.02), {'left': (.10, .02), 'right': (-.16, -.10)}, weight=weight, chest=(4 + lean, 0, 0),
                                     head=(8, 0, turn), **rod(0)) for lean, turn, weight in ((0, -6, 1), (-2, 8, .8)))
        pulls = self.pose((0, .05, -.04), BACK, chest=(-10, 0, 0), head=(10, 0, 0), **rod(.12))
        return self.loop((0, waits), (1.8, breathes), (3.6, waits), (3.8, pulls, 'settle'), (4.3, pulls, 'even'), (5.0, waits),
                         rate=12)

    def playing(self):
        """The lute. He strums and sways, and looks from one listener to the next."""
        def pose(t):
            beat, slow = math.sin(8 * math.pi * t), math.sin(2 * math.pi * t)
            standing = self.pose((.020 * slow, 0, -.02 + .008 * beat), {'left': (.20, -.15), 'right': (-.07, .03)},
                                 weight=-.70 + .30 * slow, chest=(1, 5 * slow, 6 * slow), head=(2 + 3 * beat, 7 * slow, 4 + 14 * slow))
            return self.holding(standing, (-.150 + .015 * beat, -.308, 1.165 + .040 * beat),
                                (.310 - .03 * slow, -.180, 1.265 - .015 * slow), **ON_LUTE)
        return Clip(2.4, pose, 16)

    def holding(self, pose, right, left, blade=None, bends=None, other=None, other_bends=None):
        """What hangs on the chest goes with it, and so do the hands that are told where to be on it."""
        start, turn = self.rig.standing(pose, 'chest')
        there = lambda place: start + moved(turn, np.subtract(place, self.rig.bones['chest'].start))
        points = lambda way: None if way is None else moved(turn, way)
        self.rig.stretch(pose, Reach('arm_r', there(right), blade=points(blade), bends=bends))
        self.rig.stretch(pose, Reach('arm_l', there(left), blade=points(other), bends=other_bends))
        return pose

    # ---- those who wait for customers

    def keeping_shop(self):
        """One hand on his belly, the other on the hip."""
        return self.looking_about(self.breathing(
            3.8, (-.065, -.235, 1.10), (.232, -.010, 1.075), feet={'left': (.20, -.11), 'right': (-.08, .03)}, weight=-1,
            bends=(-1, -.1, -.3), **FIST_ON_HIP, chest=(-4, 0, 4), head=(2, 0, 6)), -24)

    def listening(self):
        """With folded hands."""
        return self.looking_about(self.breathing(4.2, **HANDS_FOLDED, chest=(3, 0, -4), head=(4, 0, 8)), -24)

    def showing_off(self):
        """A hand on the hip, the other at her skirt."""
        return self.looking_about(self.breathing(
            3.6, (-.30, -.10, .985), (.205, -.010, 1.085), feet={'left': (.18, -.13), 'right': (-.07, .03)}, weight=-1,
            **FIST_ON_HIP, chest=(-3, 0, 10), head=(0, 0, -8)))

    def carrying(self):
        """Stands with a sack on the left shoulder."""
        return self.breathing(3.2, (-.25, -.05, .955), (.33, -.25, 1.50), feet={'left': (.10, .02), 'right': (-.15, -.08)}, weight=.8,
                              chest=(0, -3, 0), head=(0, -6, -6))

    def walking_laden(self):
        """One hand stays on the load."""
        going = self.walk()

        def pose(t):
            laden = going.pose(t)
            self.rig.stretch(laden, Reach('arm_l', (.33, -.26, 1.48)))
            return laden
        return Clip(going.length, pose, going.rate)
