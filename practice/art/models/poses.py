"""What all moves of people are made of: ways to stand, to strike and to walk.

Hands and feet are told where to be, in metres, and what they hold where to point. The man's right is -x, and he looks along -y."""
import math

import numpy as np

from paints import smooth
from rig import Clip, Reach, degrees, keyed, times

ANKLE = .095
FEET = {'left': (.115, -.02), 'right': (-.115, .03)}
LUNGE = {'left': (.13, -.36), 'right': (-.15, .30)}
BACK = {'left': (.13, .05), 'right': (-.17, .26)}

ARMS_DOWN = dict(right=(-.228, -.10, .950), left=(.292, -.01, .925),               # nobody hangs both alike,
                 feet={'left': (.085, .02), 'right': (-.165, -.10)}, weight=1)    # or stands on both feet alike
FIST_ON_HIP = dict(other=(0, .4, 1), other_bends=(1, .5, .3))                   # with its back to the front
ON_LUTE = dict(blade=(.7, 0, .7), bends=(-1, -.1, -.2), other=(.86, -.05, .42), other_bends=(.8, .3, -1))      # see villagers.lute()
HANDS_FOLDED = dict(right=(-.078, -.200, 1.030), left=(.072, -.255, 1.050), bends=(-1, -.2, -.2), other_bends=(1, -.2, -.2),
                    feet={'left': (.08, .02), 'right': (-.16, -.10)}, weight=1)
QUICK, STEADY, HEAVY = (.17, .28, .40, .72), (.20, .32, .43, .80), (.30, .42, .54, 1.0)     # of a blow: see Style.blow


class Poses:
    rate = 15                             # poses a second that told() keeps

    def __init__(self, rig, woman):
        self.rig, self.woman = rig, woman

    def told(self, *keys, rate=None):
        """From rest and back to it."""
        return keyed((0, self.at_rest), *keys[:-1], (keys[-1], self.at_rest), rate=rate or self.rate)

    def pose(self, offset=(0, 0, -.015), feet=FEET, left=None, right=None, blade=None, other=None, bends=None, other_bends=None,
             weight=0, **turns):
        """left and right: where the wrists are; blade and other: where the things in the right and the left hand point; bends and
        other_bends: where those elbows do. weight: 1 with all of it on the left leg, -1 on the right one: that hip is higher, and the
        shoulder above it lower. The rest: how bones are turned, by name."""
        if weight:
            offset = np.add(offset, (.075 * weight, 0, 0))
            for name, tilt, turn in (('hips', -12, -6), ('spine', 11, 0), ('chest', 9, 6), ('neck', -3, 0), ('head', -9, 0)):
                turns[name] = np.add(turns.get(name, 0), (0, tilt * weight, turn * weight))
        narrow = .84 if self.woman else 1
        reach = []
        for side, word, s, turn in (('_l', 'left', 1, 14), ('_r', 'right', -1, 20)):
            free = max(0, -s * weight)                         # that leg rests: its knee and its foot turn outwards
            reach.append(Reach('leg' + side, (feet[word][0] * narrow, feet[word][1], ANKLE + max(0, offset[2])),
                               (0, 0, s * (turn + 16 * free)), bends=(s * (.12 + .55 * free), -1, 0)))
        if left is not None:
            reach.append(Reach('arm_l', left, blade=other, bends=other_bends))
        if right is not None:
            reach.append(Reach('arm_r', right, blade=blade, bends=bends))
        return self.rig.pose(offset, turns, reach)

    def wound(self, **more):
        """Weight on the right leg, turned away to draw back."""
        return self.pose((-.02, .07, -.07), BACK, **dict(
            hips=(-3, 0, -16), spine=(-3, 0, -12), chest=(-4, 0, -22), neck=(2, 0, 20), head=(2, 0, 22), cape=(4, 0, -6),
            left=(.26, -.34, 1.28)) | more)

    def lunged(self, deep=.13, **more):
        """A long step forward, so many metres lower: the lower, the longer."""
        deep += .05
        feet = {'left': (.15, -.32 - .80 * deep), 'right': (-.19, .26 + .70 * deep)}
        return self.pose((0, -.10, -deep), feet, **dict(
            hips=(8, 0, 12), spine=(6, 0, 12), chest=(8, 0, 20), neck=(-4, 0, -18), head=(-6, 0, -20), cape=(12, 0, 8),
            train=(12, 0, 0),
            left=(.44, .16, 1.15)) | more)

    def breathing(self, length, right, left, blade=None, other=None, feet=FEET, **more):
        """Stands there. more: as for pose()."""
        def pose(t):
            breath, slow = math.sin(2 * math.pi * t), math.sin(2 * math.pi * t - .9)
            turns = dict(spine=(1 + .8 * breath, 0, 0), chest=(1 - 1.6 * breath, 0, 0), neck=(2, 0, 0),
                         head=(-2 + .8 * slow, 0, 2.5 * slow), cape=(2 + 1.5 * slow, 0, 0), train=(2 + 2 * breath, 0, 0))
            held = {name: np.add(turns[name], value) if name in turns else value for name, value in more.items()}
            up = np.array((0, 0, .006 * breath))
            return self.pose((.012 * slow, 0, -.022 + .005 * breath), feet, np.add(left, up), np.add(right, up), blade, other,
                             **turns | held)
        return Clip(length, pose, 8)

    def looking_about(self, clip, far=20):
        """Every other breath he turns to somebody else."""
        def pose(t):
            standing, aside = clip.pose(2 * t % 1), far * smooth(.40, .50, t) * smooth(.90, .80, t)
            return standing | {'head': times(degrees(0, 0, aside), standing['head'])}
        return Clip(2 * clip.length, pose, clip.rate)

    def idle(self):
        return self.breathing(3.2, **ARMS_DOWN, chest=(0, 0, -3))

    # ---- going

    def walk(self):
        def arms(swing):
            return dict(arm_l=(2 + 20 * swing, 12, 0), arm_r=(2 - 20 * swing, -12, 0), fore_l=(-20 + 8 * swing, 0, 8),
                        fore_r=(-20 - 8 * swing, 0, -8))
        return self.gait(1.0, stride=.62, contact=.60, lift=.09, lean=2, drop=-.03, arms=arms, rate=15)

    def run(self, speed=8):
        """So many metres a second, at which no foot slides. The faster, the longer both feet are in the air."""
        length, contact, lift, lean = (np.interp(speed, (2.5, 4, 8), values) for values in (
            (.74, .62, .48), (.44, .34, .25), (.16, .23, .32), (5, 8, 13)))

        def arms(swing):
            return dict(arm_l=(8 + 44 * swing, 16, 0), arm_r=(8 - 44 * swing, -16, 0), fore_l=(-78 + 22 * swing, 0, 16),
                        fore_r=(-78 - 22 * swing, 0, -16), hand_r=(50, 0, 0))
        return self.gait(length, speed * contact * length, contact, lift, lean, drop=-.060, arms=arms, rate=25)

    def gait(self, length, stride, contact, lift, lean, drop, arms, rate):
        """stride: how far a foot goes back on the ground; contact: for which part of the time it stands there."""
        def pose(t):
            t -= .25                                           # a foot touches the ground a quarter through, the other one later
            turn = 2 * math.pi * t
            swing, bob = math.cos(turn), math.cos(2 * turn - 2 * math.pi * contact)
            turns = dict(hips=(lean, 5 * math.sin(turn) if self.woman else 0, 9 * swing), spine=(lean * .3, 0, -6 * swing),
                         chest=(lean * .3, 0, -13 * swing), neck=(-lean * .6, 0, 4 * swing), head=(-lean * .8, 0, 6 * swing),
                         cape=(lean * 3.2 + 4 * bob, 0, 3 * swing),
                         train=(lean * 1.6 + 8 * math.cos(2 * turn - 1.4), 0, 5 * math.cos(turn - .6)))
            reach = []
            for side, s, start in (('_l', 1, 0), ('_r', -1, .5)):
                back, up, pitch = step((t + start) % 1, stride, contact, lift)
                reach.append(Reach('leg' + side, (s * (.085 if lift > .15 else .10), back, ANKLE + up), (pitch, 0, s * 5)))
            return self.rig.pose((0, 0, drop - .08 * lift * bob), turns | arms(swing), reach)
        return Clip(length, pose, rate)


def step(u, stride, contact, lift):
    """Where a foot is: how far back, how high, and how far its heel has risen, in degrees."""
    if u < contact:
        part = u / contact
        rolls = max(0, (part - .6) / .4) ** 1.3                # onto the toes, before it leaves the ground
        return stride * (part - .46), .085 * rolls, -14 * max(0, 1 - part * 4) + 42 * rolls
    part = (u - contact) / (1 - contact)
    eased = part * part * (3 - 2 * part)
    up = .085 * (1 - part) + lift * math.sin(math.pi * min(1, part * 1.06)) * (1.15 - .45 * part)
    return stride * (.54 - eased), up, 42 + 34 * math.sin(math.pi * min(1, part * 1.7)) - 56 * eased


class Style(Poses):
    """A way to fight: how one waits, and the blows."""

    def __init__(self, rig, woman):
        super().__init__(rig, woman)
        self.clips, self.hits = {}, {}                         # hits: seconds until a blow lands
        self.learn()

    def ready(self, *place, **more):
        self.clips['wait'] = self.breathing(*place, **more)
        self.at_rest = self.clips['wait'].pose(0)

    def blow(self, name, times, *stages):
        """Draws back, strikes faster and faster, swings out and comes back: three poses, and when each is reached."""
        drawn, hit, out = stages
        self.hits[name] = times[1]
        self.clips[name] = keyed((0, self.at_rest), (times[0], drawn, 'settle'), (times[1], hit, 'strike'),
                                 (times[2], out, 'settle'),
                                 (times[2] + .06, out, 'even'), (times[3], self.at_rest), rate=24)
