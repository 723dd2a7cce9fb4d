"""A person's build: bones, and measures from which clothes are cut.

Clothes are tubes around the body: `torso(low, high, grow)`, `arm(...)` and `leg(...)` answer the path for one that stands off the
skin by `grow` metres. A woman has measures of her own, but the same bones, so that all move by the same clips."""
import math
from dataclasses import replace

import numpy as np

from paints import leather, metal, plain, shod, smooth
from pieces import both, ended, lipped, mirrored, nudged, tube
from rig import Bone, Limb, Rig

# height, half width, half depth, how far it lies behind the middle
MAN = [(.88, .150, .112, .006), (.96, .166, .124, .006), (1.04, .150, .112, .002), (1.12, .143, .106, .000),
       (1.21, .160, .116, -.004), (1.30, .183, .128, -.004), (1.37, .190, .126, .000), (1.425, .168, .104, .008),
       (1.470, .112, .080, .014), (1.505, .068, .064, .018)]
WOMAN = [(.88, .152, .112, .008), (.965, .172, .126, .010), (1.05, .143, .104, .004), (1.13, .112, .086, .000),
         (1.21, .127, .094, -.002), (1.30, .154, .106, .000), (1.37, .160, .106, .004), (1.425, .140, .090, .010),
         (1.470, .094, .070, .016), (1.505, .055, .054, .018)]
ARM = [(0, .068, .072), (.15, .060, .066), (.32, .054, .057), (.48, .047, .049), (.55, .048, .050),
       (.68, .045, .047), (.85, .036, .039), (1, .028, .033)]                       # by the share of the way to the wrist
LEG = [(-.06, .082, .100), (.10, .086, .097), (.28, .073, .083), (.45, .058, .066), (.52, .055, .062), (.62, .054, .064),
       (.72, .052, .062), (.88, .040, .046), (1, .039, .044)]

# How fingers are bent: see bent_hand().
FINGERS = {
    'rests': (8, 26, 24, 0),
    'ready': (14, 46, 40, .4),            # at rest as well as around whatever comes
    'holds': (26, 72, 62, 1),
    'plucks': (34, 40, 18, .8),
}


def bones(woman, weapon_bones):
    """All people have the same long bones; shoulders and hips differ."""
    shoulder, hip = (.158, .088) if woman else (.187, .092)
    b = {
        'hips': ('Bip01', None, (0, 0, .96), (0, 0, 1.08)),
        'pelvis': ('Bip01 Pelvis', 'hips', (0, 0, .96), (0, 0, 1.0)),
        'spine': ('Bip01 Spine', 'hips', (0, 0, 1.08), (0, 0, 1.24)),
        'chest': ('Bip01 Spine2', 'spine', (0, .005, 1.24), (0, .01, 1.45)),
        'neck': ('Bip01 Neck', 'chest', (0, .02, 1.49), (0, .01, 1.575)),
        'head': ('Bip01 Head', 'neck', (0, .01, 1.575), (0, 0, 1.8)),
        'cape': ('Cape', 'chest', (0, .12, 1.40), (0, .17, .95)),
        'train': ('Cape End', 'cape', (0, .17, .95), (0, .20, .40)),
    }
    for side, name, s in (('_l', 'L', 1), ('_r', 'R', -1)):
        arm, fore = (s * shoulder, .01, 1.425), (s * (shoulder + .13), .02, 1.19)
        hand, grip = (s * (shoulder + .235), -.01, .965), (s * (shoulder + .262), -.030, .890)
        knee, ankle, ball = (s * (hip + .012), -.005, .50), (s * (hip + .02), .015, .095), (s * (hip + .03), -.10, .03)
        b |= {
            'clav' + side: (f'Bip01 {name} Clavicle', 'chest', (s * .03, .01, 1.44), arm),
            'arm' + side: (f'Bip01 {name} UpperArm', 'clav' + side, arm, fore),
            'fore' + side: (f'Bip01 {name} Forearm', 'arm' + side, fore, hand),
            'hand' + side: (f'Bip01 {name} Hand', 'fore' + side, hand, grip),
            'finger' + side: (f'Bip01 {name} Finger2', 'hand' + side, grip, grip),
            'hold' + side: (weapon_bones[s < 0], 'hand' + side, grip, grip),
            'thigh' + side: (f'Bip01 {name} Thigh', 'pelvis', (s * hip, 0, .93), knee),
            'calf' + side: (f'Bip01 {name} Calf', 'thigh' + side, knee, ankle),
            'foot' + side: (f'Bip01 {name} Foot', 'calf' + side, ankle, ball),
            'toe' + side: (f'Bip01 {name} Toe0', 'foot' + side, ball, (s * (hip + .03), -.2, .03)),
        }
    limbs = {}
    for side, s in (('_l', 1), ('_r', -1)):
        limbs['arm' + side] = Limb('arm' + side, 'fore' + side, 'hand' + side, (s * .5, .7, -.6))
        limbs['leg' + side] = Limb('thigh' + side, 'calf' + side, 'foot' + side, (s * .12, -1, 0))
    return Rig({name: Bone(*bone) for name, bone in b.items()}, limbs)


# ---------------------------------------------------------------- measures for clothes

class Body:
    def __init__(self, who):
        self.who, self.build = who, who.build
        self.rig = bones(who.woman, who.weapon_bones)
        self.measures = WOMAN if who.woman else MAN
        self.limb = .82 if who.woman else 1.0

    def at(self, height, grow=0.0):
        """The torso's ring at that height."""
        wide, deep, behind = (np.interp(height, [m[0] for m in self.measures], [m[k] for m in self.measures]) for k in (1, 2, 3))
        return np.array((0, behind, height)), wide * self.build + grow, deep * (.5 + .5 * self.build) + grow

    def torso(self, low, high, grow=0.0, steps=8):
        return [self.at(height, grow) for height in np.linspace(low, high, steps)]

    def bust(self, grow=1.0):
        """For tube(warp=...) around a woman's chest."""
        if not self.who.woman:
            return None

        def warp(ring, i, angles):
            x, y, z = ring.T
            lift = .042 * grow * np.exp(-((abs(x) - .062) / .044) ** 2 - ((z - 1.290) / .055) ** 2) * smooth(0, -.06, y)
            return nudged(ring, y=-lift)
        return warp

    def along(self, upper, lower, measures, start, end, grow, steps, thick):
        """From the joint above (0) to the one at the end of the limb (1)."""
        a, b, c = (np.array(p) for p in (self.rig.bones[upper].start, self.rig.bones[lower].start, self.rig.bones[lower].end))
        path = []
        for share in np.linspace(start, end, steps):
            place = a + (b - a) * share * 2 if share < .5 else b + (c - b) * (share * 2 - 1)
            wide, deep = (np.interp(share, [m[0] for m in measures], [m[k] for m in measures]) for k in (1, 2))
            path.append((place, wide * thick + grow, deep * thick + grow))
        return path

    def arm(self, start, end, grow=0.0, steps=6):
        """A start below 0 begins inside the chest, so that the shoulder is round."""
        thick = self.limb * (.4 + .6 * self.build)
        shoulder = np.array(self.rig.bones['arm_l'].start)
        root = [(shoulder + (-.085, 0, -.044), .040 * thick + grow, .052 * thick + grow),
                (shoulder + (-.050, 0, -.034), .052 * thick + grow, .062 * thick + grow),
                (shoulder + (-.022, 0, -.032), .058 * thick + grow, .067 * thick + grow),
                (shoulder + (-.004, 0, -.040), .061 * thick + grow, .069 * thick + grow),
                (shoulder + (.008, 0, -.056), .062 * thick + grow, .068 * thick + grow)] if start < 0 else []
        return root + self.along('arm_l', 'fore_l', ARM, max(start, .17 if root else 0), end, grow, steps, thick)

    def leg(self, start, end, grow=0.0, steps=6):
        return self.along('thigh_l', 'calf_l', LEG, start, end, grow, steps,
                          (.92 if self.who.woman else 1) * (.5 + .5 * self.build))

    def hand(self, paint):
        """Both, each bent as the person's work asks for; a little larger than in life, as heads are."""
        left, right = (self.bent_hand(paint, FINGERS[bent]) for bent in self.who.hands)
        return left + [replace(mirrored(piece), twin=twin) for piece, twin in zip(right, left)]

    def bent_hand(self, paint, bends):
        """The left one. bends = by how many degrees a finger turns in at each of its joints, and how far the thumb does."""
        *joints, thumb_in = bends
        wrist, grip = (np.array(self.rig.bones[name].start) for name in ('hand_l', 'hold_l'))
        size = .98 if self.who.woman else 1.12
        down = (grip - wrist) / np.linalg.norm(grip - wrist)

        def skin(c):
            """Bright enough to be read from afar, warmer at the tips, and with soft lines between the fingers."""
            c.unshaded[:] = .55
            painted = paint(c) * (1 - .30 * smooth(.55, .95, abs(c.normal[..., 1])) * (c.left < .07))[..., None]
            return painted * (1 - .20 * smooth(.035, 0, c.left)[..., None] * (0, .5, .6))

        def part(path, sides=5, **more):
            """path = (down from the wrist, forward, outward, half width[, half depth])"""
            rings = [(wrist + (down * along + (aside, -forward, 0)) * size, *(size * half for half in thick))
                     for along, forward, aside, *thick in path]
            return tube(ended(rings, before=False), skin, ['hand_l'], sides, **more)
        parts = [part([(-.012, 0, 0, .025, .030), (.018, .003, .006, .020, .036), (.050, .009, .013, .018, .042),
                       (.072, .011, .014, .013, .040)], 8, square=.8)]
        for i, long in enumerate((.92, 1.04, .98, .78)):
            along, forward, aside, turn = .064, .0395 - .0215 * i, .015, 4 * i
            spread = .06 - .04 * i
            path = [(along, forward, aside, .0108)]
            for joint, bone, thick in zip(joints, (.033, .024, .019), (.0108, .0100, .0078)):
                turn += joint
                along += long * bone * math.cos(math.radians(turn))
                aside -= long * bone * math.sin(math.radians(turn))
                forward += spread * bone
                path.append((along, forward, aside, thick))
            parts.append(part(path, detail=.8))
        return parts + [part([(.008, .024, .000, .0145), (.040, .048 - .008 * thumb_in, -.008 - .010 * thumb_in, .0125),
                              (.072, .056 - .026 * thumb_in, -.016 - .020 * thumb_in, .0090)], detail=.8)]

    def boots(self, paint, top=.72, cuff=None, grow=.012, greave=None):
        """top = the share of the way down from the hip where they begin. greave: armour over the shin and the knee."""
        x, size = self.rig.bones['foot_l'].start[0], .92 if self.who.woman else 1.0
        shaft = self.leg(top, .96, grow, 5)
        heel = [((x, .004, .050), .047 * size, .068 * size), ((x, .002, .001), .048 * size, .072 * size), ((x, .002, 0), 1e-4, 1e-4)]
        toes = [((x + aside, y, z), wide, high) for aside, y, z, wide, high in (
            (.001, .02, .050, .043, .048), (.005, -.05, .047, .048 * size, .045), (.010, -.105, .036, .049 * size, .033),
            (.012, -.145, .026, .039 * size, .023), (.011, -.166, .021, .022 * size, .014))]
        parts = [tube(shaft + heel, shod(paint), ['calf_l', 'foot_l'], 10),
                 tube(ended(toes, before=False), shod(paint), ['foot_l', 'toe_l'], 8, square=.75, front=(0, 0, 1)), self.sole(x, size)]
        parts += self.ankle_strap(x, size * .9)
        if greave:
            parts += self.greave(greave, grow + .008)
        if cuff:
            place, wide, deep = shaft[0]
            band = [((0, 0, up), wide + off, deep + off) for up, off in ((-.055, .006), (-.055, .012), (.012, .020), (.0156, .004))]
            parts.append(tube([(place + up, wide, deep) for up, wide, deep in band], cuff,
                              ['calf_l'] if top > .5 else ['thigh_l', 'calf_l'], 10))
        return both(parts)

    def sole(self, x, size):
        """Stands out a little, and is narrow before the heel."""
        def foot(ring, i, angles):
            forward = .046 - ring[:, 1]
            waist = 1 - .16 * np.exp(-((forward - .03) / .035) ** 2)
            return np.stack([x + (ring[:, 0] - x) * waist + .05 * np.maximum(forward, 0), ring[:, 1], ring[:, 2]], -1)
        path = [((x, -.048, up), wide * size, long) for up, wide, long in ((0, .055, .131), (.024, .048, .123))]
        return tube(path, plain((.13, .09, .07)), ['foot_l', 'toe_l'], 12, .8, warp=foot, detail=.5)

    def ankle_strap(self, x, size):
        """With its buckle on the outer side."""
        band = [((x, .004 - ahead, up), .053 * size, .060 * size) for up, ahead in ((.088, .010), (.112, .002))]
        outside = [((x + .058 * size, -.012, .099), .017, .015, (1, -.25, 0))]
        return [tube(band, leather((.17, .11, .08), seams=False), ['calf_l', 'foot_l'], 10),
                tube(ended(outside, before=False), metal((.78, .62, .32)), ['calf_l', 'foot_l'], 6, .5, front=(0, 0, 1))]

    def greave(self, paint, grow):
        """With a cap over the knee."""
        guard = lipped(self.leg(.53, .90, grow, 6), .012, after=True)
        knee, ahead = np.array(guard[0][0]) + (0, -.012, .030), (0, -1, .1)
        cap = [(knee + (0, y, up), wide, high, ahead) for y, up, wide, high in (
            (.020, 0, .058, .050), (-.040, .004, .052, .048), (-.062, .008, .026, .026))]
        return [tube(guard, paint, ['calf_l'], 10), tube(ended(cap, before=False), paint, ['thigh_l', 'calf_l'], 10, front=(0, 0, 1))]

    def trousers(self, paint, end=.80):
        return both([tube(self.leg(-.03, end, .004, 8), paint, ['pelvis', 'thigh_l', 'calf_l'], 10)])

    def skirt(self, length, flare, paint, lining=None, top=1.045, grow=.012, split=0.0, folds=8, deep=.05, sides=24, steps=None):
        """Hangs from the belt and goes with the thighs. split: how far it opens in front; folds: how many, and how deep."""
        steps = steps or 4 + int(length > .35) + int(length > .6)

        def warp(ring, i, angles):
            share = i / (steps - 1)
            x, y, z = ring.T
            out = 1 + deep * share ** .7 * np.cos(angles * folds)
            rise = split * share * length * np.maximum(0, np.cos(angles - math.radians(270))) ** 8
            return np.stack([x * out, y * out, z + rise + .006 * share * np.cos(angles * folds)], -1)
        path = []
        for share in np.linspace(0, 1, steps):
            height = top - length * share
            (_, _, _), wide, thick = self.at(max(height, .96), grow * min(1, .4 + 3 * share))
            path.append(((0, .006, height), wide + flare * share ** .8, thick + flare * 1.1 * share ** .8))
        parts = [tube(path, paint, self.hangs(top), sides, .92, warp=warp)]
        if lining:
            inner = [(place, wide - .008, thick - .008) for place, wide, thick in path[::-1]]
            parts.append(tube(inner, lining, self.hangs(top), sides, .92, warp=lambda r, i, a: warp(r, steps - 1 - i, a),
                              detail=.35))
        return parts

    def plate(self, paint, low=1.085, high=1.440, grow=.014):
        """Armour for the chest, with a ridge along its middle."""
        rings = self.torso(low, high, grow, 9)
        bust = self.bust(1.12)

        def warp(ring, i, angles):
            if bust:
                ring = bust(ring, i, angles)
            x, y, z = ring.T
            out = .010 * np.exp(-(x / .022) ** 2)
            if not bust:
                out = out + .014 * np.exp(-((abs(x) - .080) / .055) ** 2 - ((z - 1.335) / .065) ** 2)
            return nudged(ring, y=-out * smooth(-.03, -.08, y))
        neck = (0, .016, high + .032), .104 * (.9 if bust else 1), .082
        return tube(lipped(rings, .014) + [neck], paint, ['spine', 'chest'], 24, .9, warp=warp, detail=1.5)

    def hangs(self, top):
        """How a skirt follows the legs: not at all at the belt, and long ones also follow the calves."""
        def weigh(points):
            x, _, z = points.T
            thigh, left = .88 * smooth(top, top - .30, z), smooth(-.08, .08, x)
            calf = .55 * smooth(.48, .12, z)
            return {'pelvis': 1 - thigh, 'thigh_l': thigh * left * (1 - calf), 'thigh_r': thigh * (1 - left) * (1 - calf),
                    'calf_l': thigh * left * calf, 'calf_r': thigh * (1 - left) * calf}
        return weigh

    def belt(self, paint, buckle=None, height=1.045, high=.050, grow=.018):
        place, wide, deep = self.at(height, grow)
        up, ahead = np.array((0, 0, high / 2)), (0, -1, 0)
        parts = [tube(lipped([(place - up, wide, deep), (place + up, wide - .003, deep - .003)], .016, after=True), paint,
                      ['pelvis', 'spine'], 24, .9)]
        if buckle:
            front = place[1] - deep
            path = [((0, front + .012, height), .036, .030, ahead), ((0, front - .006, height), .036, .030, ahead),
                    ((0, front - .012, height), .026, .021, ahead)]
            parts.append(tube(ended(path, before=False), buckle, ['pelvis', 'spine'], 8, .6, front=(0, 0, 1)))
        return parts
