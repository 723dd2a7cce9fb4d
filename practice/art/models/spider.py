"""The marsh spider: eight legs that step in turn."""
import math

import numpy as np

from beasts import LENGTHWISE
from paints import flat, noise, over, plain, smooth
from pieces import ball, both, ended, tube
from rig import Bone, Clip, Limb, Reach, Rig, keyed

ANGLES = (62, 22, -22, -60)               # of the four legs on each side, in degrees; 0 is straight aside
SHAPE = ((.13, .42), (.42, .78), (.78, .34), (.92, .0))        # of a leg: how far out and how high its joints are
PARTS = ('thigh', 'shin', 'foot')


class Spider:
    def __init__(self):
        bones = {'hips': Bone('Bip01', None, (0, 0, .42), (0, -.2, .42)),
                 'abdomen': Bone('Abdomen', 'hips', (0, .12, .44), (0, .6, .55)),
                 'head': Bone('Bip01 Head', 'hips', (0, -.16, .42), (0, -.34, .40))}
        limbs = {}
        for side, s in (('_l', 1), ('_r', -1)):
            for i, angle in enumerate(np.radians(ANGLES)):
                joints = [(s * math.cos(angle) * out, -.02 - math.sin(angle) * out, high) for out, high in SHAPE]
                names = [f'{part}{i}{side}' for part in PARTS]
                for name, above, start, end in zip(names, ('hips', *names), joints, joints[1:]):
                    bones[name] = Bone(name, above, start, end)
                limbs[f'leg{i}{side}'] = Limb(*names, (0, 0, 1))
        self.rig = Rig(bones, limbs)

    # ---- pieces

    def pieces(self):
        abdomen = [((0, .14, .44), .07, .06), ((0, .22, .48), .20, .17), ((0, .38, .53), .275, .245), ((0, .55, .53), .245, .225),
                   ((0, .68, .48), .13, .12), ((0, .74, .44), .03, .03)]
        front = [((0, .16, .430), .070, .060), ((0, .08, .430), .150, .095), ((0, -.08, .430), .175, .105),
                 ((0, -.20, .420), .140, .100),
                 ((0, -.30, .405), .085, .070)]
        fang = [((.040, -.31, .40), .034), ((.048, -.36, .35), .026), ((.034, -.385, .27), .003)]
        eyes = [ball(place, radius, eye, ['head'], 6) for place, radius in (
            ((.030, -.315, .455), .022), ((.075, -.285, .470), .016), ((.028, -.290, .495), .014), ((.105, -.235, .470), .012))]
        return [tube(ended(abdomen), coat, ['abdomen'], 14, **LENGTHWISE),
                tube(ended(front), coat, ['hips', 'head'], 12, **LENGTHWISE)] \
            + both(eyes + [tube(fang, plain((.14, .10, .10)), ['head'], 6)] + [self.leg(i) for i in range(4)])

    def leg(self, i):
        bones = [f'{part}{i}_l' for part in PARTS]
        root, knee, ankle = (np.array(self.rig.bones[bone].start) for bone in bones)
        return tube([(root, .034), ((root + knee) / 2 + (0, 0, .03), .042), (knee, .034), (knee * .45 + ankle * .55, .030),
                     (ankle, .022),
                     (np.array(self.rig.bones[bones[-1]].end), .006)], banded, bones, 6)

    # ---- moves

    def pose(self, offset=(0, 0, 0), feet=None, spread=1.0, **turns):
        """feet = {'leg0_l': (forward, up)}: how far from where they rest; spread: how far out all of them stand."""
        reach = []
        for name, limb in self.rig.limbs.items():
            rest = np.array(self.rig.bones[limb.last].start)
            forward, up = (feet or {}).get(name, (0, 0))
            place = rest * (spread, spread, 1) + (0, -forward, up)
            reach.append(Reach(name, tuple(place), (0, 0, 0), bends=tuple(rest * (.4, .4, 0) + (0, 0, 1.2))))
        return self.rig.pose(offset, turns, reach)

    def gait(self, length, stride, rate=16):
        """Half of the legs stand while the others swing."""
        def pose(t):
            feet = {}
            for name in self.rig.limbs:
                u = (t + .5 * ((int(name[3]) + (name[-1] == 'l')) % 2)) % 1
                swing = (u - .6) / .4
                feet[name] = (stride * (.5 - u / .6), 0) if u < .6 else (stride * (swing - .5), .14 * math.sin(math.pi * swing))
            bob = math.sin(4 * math.pi * t)
            return self.pose((0, 0, .012 * bob), feet, abdomen=(3 * bob, 0, 4 * math.sin(2 * math.pi * t)))
        return Clip(length, pose, rate)

    def waiting(self, t):
        """Now and then it feels the ground with a foot."""
        slow, tap = math.sin(2 * math.pi * t), max(0, math.sin(4 * math.pi * t))
        return self.pose((0, 0, -.015 + .012 * slow), {'leg0_l': (.03 * tap, .05 * tap)}, abdomen=(4 * slow, 0, 0),
                         head=(3 * math.sin(2 * math.pi * t + 1), 0, 0))

    def threatening(self, t):
        """Before its foe it lifts its front legs."""
        slow, quick = math.sin(2 * math.pi * t), math.sin(4 * math.pi * t)
        raised = {'leg0_l': (.06, .46 + .05 * slow), 'leg0_r': (.06, .42 - .05 * slow), 'leg1_l': (.04, .03), 'leg1_r': (.04, .03)}
        return self.pose((0, .08, .02 + .010 * quick), raised, hips=(-15 + 2 * quick, 0, 3 * slow), abdomen=(14 + 3 * slow, 0, 0),
                         head=(-6, 0, 0))

    def on_its_back(self):
        """With its legs drawn in."""
        drawn_in = self.pose(feet={name: (0, -.22) for name in self.rig.limbs}, spread=.30)
        return drawn_in | {key: turn for key, turn in self.pose((0, 0, -.12), hips=(0, 172, 0), abdomen=(10, 0, 0)).items()
                           if key in ('offset', 'hips', 'abdomen')}

    def clips(self):
        rest = self.pose()
        risen = self.pose((0, .12, .10), {'leg0_l': (.10, .55), 'leg0_r': (.10, .55), 'leg1_l': (.05, .25), 'leg1_r': (.05, .25)},
                          hips=(-28, 0, 0), abdomen=(18, 0, 0))
        bite = self.pose((0, -.26, -.10), {'leg0_l': (.30, 0), 'leg0_r': (.30, 0)}, hips=(14, 0, 0), head=(10, 0, 0),
                         abdomen=(-14, 0, 0))
        flinch = self.pose((.08, .22, -.20), {'leg0_l': (-.16, .20), 'leg0_r': (-.10, .34), 'leg1_l': (-.08, .10)}, spread=.86,
                           hips=(-12, 12, 14), abdomen=(22, 0, -10))
        dead = self.on_its_back()
        return {
            'wait': Clip(2.6, self.waiting, 8), 'guard': Clip(1.6, self.threatening, 10), 'walk': self.gait(.8, .26),
            'run': self.gait(.25, .60, 40),
            'attack': keyed((0, rest), (.28, risen, 'settle'), (.42, bite, 'strike'), (.56, bite, 'even'), (.90, rest), rate=18),
            'front_damage': keyed((0, rest), (.09, flinch, 'settle'), (.45, rest), rate=16),
            'dead': keyed((0, rest), (.12, flinch, 'settle'), (.60, dead, 'strike'), (1.2, dead, 'even'), rate=18),
        }


# ---------------------------------------------------------------- paints

def coat(c):
    """Hairy, with a bright mark along the abdomen."""
    colour = flat((.27, .22, .22), c) * (.70 + .65 * noise(c.place * (2, 1, 2), 34, 3))[..., None]
    mark = smooth(.075, .05, abs(c.x) + .05 * np.sin(c.y * 24)) * (c.y > .18) * smooth(.2, .6, c.normal[..., 2])
    return over(colour, mark, (.80, .46, .18))


def banded(c):
    return over(coat(c), .7 * smooth(.2, .6, np.sin(c.along * 40)), (.55, .42, .30))


def eye(c):
    c.unshaded[:] = .8
    return over(flat((.75, .12, .08), c), smooth(.4, .9, c.normal[..., 2]), (1, .75, .6))
