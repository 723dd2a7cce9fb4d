"""A person's build: bones, skin and face, and measures from which clothes are cut.

Clothes are tubes around the body: `torso(low, high, grow)`, `arm(...)` and `leg(...)` answer the path for one that stands off the
skin by `grow` metres. A woman has measures of her own, but the same bones, so that all move by the same clips."""
import math

import numpy as np

from paints import hair, leather, lighter, line, metal, noise, over, plain, shod, smooth
from pieces import Piece, both, ended, lipped, nudged, tube
from rig import Bone, Limb, Rig

# height, half width, half depth, how far it lies behind the middle
MAN = [(.88, .150, .112, .006), (.96, .166, .124, .006), (1.04, .150, .112, .002), (1.12, .143, .106, .000),
       (1.21, .160, .116, -.004), (1.30, .183, .128, -.004), (1.37, .190, .126, .000), (1.425, .168, .104, .008),
       (1.470, .112, .080, .014), (1.505, .068, .064, .018)]
WOMAN = [(.88, .152, .112, .008), (.965, .172, .126, .010), (1.05, .143, .104, .004), (1.13, .112, .086, .000),
         (1.21, .127, .094, -.002), (1.30, .154, .106, .000), (1.37, .160, .106, .004), (1.425, .140, .090, .010),
         (1.470, .094, .070, .016), (1.505, .055, .054, .018)]
ARM = [(0, .072, .075), (.15, .064, .068), (.32, .054, .057), (.48, .047, .049), (.55, .048, .050),
       (.68, .045, .047), (.85, .036, .039), (1, .028, .033)]                       # by the share of the way to the wrist
LEG = [(-.06, .082, .100), (.10, .086, .097), (.28, .073, .083), (.45, .058, .066), (.52, .055, .062), (.62, .054, .064),
       (.72, .052, .062), (.88, .040, .046), (1, .039, .044)]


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


# ---------------------------------------------------------------- the head

# height, half width, how far the front and the back lie from the middle
SKULL = [(1.5665, .028, .052, .000), (1.567, .050, .086, .030), (1.583, .064, .096, .052), (1.603, .073, .096, .070),
         (1.624, .079, .096, .084), (1.646, .083, .096, .095), (1.668, .085, .094, .102), (1.690, .086, .092, .106),
         (1.714, .087, .097, .109), (1.745, .087, .098, .110), (1.775, .080, .089, .102), (1.800, .062, .064, .082),
         (1.815, .036, .034, .050), (1.821, .0005, .0005, .0005)]
LOOKS = np.array([90, 112, 134, 156, 176, 194, 208, 220, 231, 241, 250, 257, 263.5, 270,
                  276.5, 283, 290, 299, 309, 320, 332, 346, 364, 384, 406, 428, 450], float)   # denser in the face


def on_head(height, angle, grow=0.0, jaw=1.0):
    """A point of the skull, or so far above it; angle 270 is the nose."""
    heights = [row[0] for row in SKULL]
    wide, front, behind = (np.interp(height, heights, [row[k] for row in SKULL]) for k in (1, 2, 3))
    wide = wide * (1 - (1 - jaw) * smooth(1.66, 1.58, height))
    c, s = np.cos(np.radians(angle)), np.sin(np.radians(angle))
    c, s = np.sign(c) * abs(c) ** .88, np.sign(s) * abs(s) ** .88
    return np.stack([c * (wide + grow), .004 + s * (np.where(s < 0, front, behind) + grow), height + 0 * c], -1)


def head(who):
    """Nose, brow, lips and cheeks are pushed out of the skull where they belong."""
    jaw = .83 if who.woman else 1.02
    bump = lambda x, z, at, size: np.exp(-((abs(x) - at[0]) / size[0]) ** 2 - ((z - at[1]) / size[1]) ** 2)
    rows = []
    for height in [row[0] for row in SKULL]:
        ring = on_head(height, LOOKS, jaw=jaw)
        x, z = ring[:, 0], ring[:, 2]
        front = smooth(-.02, -.07, ring[:, 1])
        ridge = np.interp(z, [1.618, 1.628, 1.639, 1.654, 1.690, 1.712],
                          [0, .010, .026, .022, .006, 0]) * np.exp(-(x / .0125) ** 2)
        push = ridge * (.85 if who.woman else 1.05)
        push -= .008 * bump(x, z, (.034, 1.684), (.016, .013))                      # eyes
        push += (.001 if who.woman else .005) * bump(x, z, (.030, 1.712), (.028, .010))
        push += .0055 * bump(x, z, (0, 1.600), (.020, .010))                        # lips
        push += (.003 if who.woman else .007) * bump(x, z, (0, 1.560), (.020, .014))
        push += .003 * bump(x, z, (.050, 1.652), (.016, .016))
        ring[:, 1] -= push * front
        rows.append(ring)
    skin = Piece(np.array(rows), face_paint(who), ['head'], detail=3.1)
    ear = tube(ended([((.082, .014, 1.652), .006, .013), ((.094, .024, 1.668), .008, .020), ((.096, .030, 1.692), .004, .013)]),
               plain(who.skin), ['head'], 6)
    neck = .050 if who.woman else .062
    throat = tube([((0, .018, 1.43), neck * 1.5, .062), ((0, .020, 1.49), neck * 1.05, neck),
                   ((0, .014, 1.59), neck * .96, neck * .95)],
                  throat_paint(who), ['chest', 'neck', 'head'], 10)
    return [skin, throat] + both([ear])


def face_paint(who):
    """Few, clear features: they are read from afar. Eyes lie in the shade of the brow."""
    skin, woman, dark = np.array(who.skin), who.woman, np.array(who.skin) * (.66, .47, .42)

    def paint(c):
        x, z = abs(c.x), c.z
        face = (c.y < -.03) & (c.z > 1.53)
        spot = lambda at, size, soft=3.5: np.clip((1 - np.hypot((x - at[0]) / size[0], (z - at[1]) / size[1])) * soft, 0, 1) * face
        painted = plain(who.skin, .05)(c)
        painted = over(painted, .30 * spot((.050, 1.645), (.034, .026), 1.3), (.88, .42, .34))               # cheeks
        painted = over(painted, .40 * smooth(.062, .086, x) * smooth(1.75, 1.70, z), dark)                  # the sides
        painted = over(painted, .60 * smooth(1.582, 1.556, z), dark)                                        # below the chin
        if who.beard:
            whiskers = .62 + .38 * noise(np.stack([c.x * 190, c.y * 60, z * 55], -1), 1, 3)
            edge = 1.6190 + .75 * np.maximum(x - .030, 0)
            ragged = smooth(edge + .004, edge - .005, z) * face * (1 - spot((0, 1.6005), (.027, .0100)))
            painted = over(painted, .86 * ragged * whiskers, np.array(who.hair) * .80)
        # the nose: its sides are in the shade, its back and its tip in the light
        painted = over(painted, (.26 if woman else .40) * smooth(.0055, .0095, x) * smooth(.0190, .0115, x) * smooth(1.628, 1.640, z) * smooth(1.712, 1.690, z) * face, dark)
        painted = over(painted, .32 * smooth(.0055, .0015, x) * smooth(1.631, 1.642, z) * smooth(1.700, 1.670, z) * face, lighter(who.skin, .55))
        painted = over(painted, .75 * spot((0, 1.6250), (.0155, .0046), 2), dark * .85)
        painted = over(painted, .80 * spot((.0078, 1.6282), (.0046, .0030)), dark * .45)
        # the eyes
        eye = 1.16 if woman else 1.0
        lid = 1.6850 + .0098 * eye - 16 * (x - .0335) ** 2 + .06 * (x - .0335)
        beneath = smooth(lid + .0012, lid - .0012, z)
        eyes = np.array(who.eyes)
        painted = over(painted, (.42 if woman else .55) * spot((.0325, 1.6915), (.0300, .0200), 1.6), dark)
        painted = over(painted, beneath * spot((.0340, 1.6835), (.0205, .0108 * eye)), (.90, .87, .84))
        painted = over(painted, beneath * spot((.0335, 1.6845), (.0118, .0122 * eye)), eyes * .30)
        painted = over(painted, beneath * spot((.0335, 1.6835), (.0090, .0094 * eye), 2.5), lighter(who.eyes, .12))
        painted = over(painted, beneath * spot((.0335, 1.6845), (.0052, .0058)), (.04, .03, .04))
        glint = np.clip((1 - np.hypot((c.x - .003 - np.sign(c.x) * .0335) / .0040, (z - 1.6885) / .0038)) * 3, 0, 1) * face
        painted = over(painted, .9 * glint, (1, 1, 1))
        lash = line(z, lid + .0008, .0036 if woman else .0028) * smooth(.0235, .0205, abs(x - .0350)) * face
        painted = over(painted, lash, (.10, .06, .06))
        # brows, and the mouth
        arch = 1.7110 + (.0040 if woman else 0) - 13 * (x - .038) ** 2 + .03 * (x - .033)
        thick = (.0037 if woman else .0052) * smooth(.066, .040, x)
        painted = over(painted, .92 * np.clip(1.5 - abs(z - arch) / np.maximum(thick, 1e-4), 0, 1) * smooth(.0100, .0150, x) * (x < .061) * face,
                       np.array(who.hair) * .50)
        mouth = 1.6005 + 9.5 * x ** 2
        lips = np.clip((1 - np.hypot(x / .0265, (z - mouth + .0012) / (.0095 if woman else .0078))) * 3, 0, 1) * face
        painted = over(painted, (.85 if woman else .55) * lips, (.74, .30, .28) if woman else (.70, .36, .30))
        painted = over(painted, .40 * spot((0, 1.5965), (.012, .0032)), (1, .78, .72))                       # light on the lower lip
        painted = over(painted, .95 * line(z, mouth, .0026) * smooth(.0275, .0235, x) * face, (.30, .11, .10))
        painted = over(painted, (.20 if who.beard else .45) * spot((0, 1.5870), (.016, .0050), 2), dark)
        c.unshaded[:] = .85 * face * smooth(.095, .065, x) * smooth(1.53, 1.57, z) * smooth(1.765, 1.725, z)    # hair throws its shadow
        return painted
    return paint


def throat_paint(who):
    """The head throws its shadow on it."""
    skin = plain(who.skin)
    return lambda c: over(skin(c), .75 * smooth(1.475, 1.535, c.z), np.array(who.skin) * (.58, .42, .38))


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
        root = [(shoulder + (-.085, 0, -.052), .044 * thick + grow, .056 * thick + grow),
                (shoulder + (-.050, 0, -.030), .058 * thick + grow, .066 * thick + grow),
                (shoulder + (-.020, 0, -.022), .066 * thick + grow, .071 * thick + grow),
                (shoulder + (.000, 0, -.030), .068 * thick + grow, .072 * thick + grow),
                (shoulder + (.010, 0, -.050), .064 * thick + grow, .069 * thick + grow)] if start < 0 else []
        return root + self.along('arm_l', 'fore_l', ARM, max(start, .17 if root else 0), end, grow, steps, thick)

    def leg(self, start, end, grow=0.0, steps=6):
        return self.along('thigh_l', 'calf_l', LEG, start, end, grow, steps,
                          (.92 if self.who.woman else 1) * (.5 + .5 * self.build))

    def hand(self, paint):
        """At rest, with bent fingers: they also close around a grip, the little one more than the first."""
        wrist, grip = (np.array(self.rig.bones[name].start) for name in ('hand_l', 'hold_l'))
        size = .86 if self.who.woman else 1.0
        down = (grip - wrist) / np.linalg.norm(grip - wrist)

        def part(path, sides=5, **more):
            """path = (down from the wrist, forward, outward, half width[, half depth])"""
            rings = [(wrist + (down * along + (aside, -forward, 0)) * size, *(size * half for half in thick))
                     for along, forward, aside, *thick in path]
            return tube(ended(rings, before=False), paint, ['hand_l'], sides, **more)
        palm = part([(-.012, 0, 0, .026, .031), (.018, .004, .004, .021, .037), (.052, .010, .008, .020, .043),
                     (.074, .012, .006, .016, .040)], 8, square=.8)
        fingers = []
        for i, (long, bent) in enumerate(((.96, .0), (1.04, .3), (.98, .6), (.80, 1.0))):
            ahead = .040 - .0225 * i
            fingers.append(part([(.066, ahead, .009, .0112), (.066 + .030 * long, ahead + .001, .008, .0108),
                                 (.066 + (.056 - .010 * bent) * long, ahead + .002, -.006 - .004 * bent, .0100),
                                 (.066 + (.066 - .026 * bent) * long, ahead + .002, -.025 - .004 * bent, .0078)], detail=.8))
        thumb = part([(.010, .026, -.004, .0130), (.042, .047, -.011, .0120), (.074, .050, -.021, .0088)], detail=.8)
        return both([palm, *fingers, thumb])

    def boots(self, paint, top=.72, cuff=None, grow=.012, greave=None):
        """top = the share of the way down from the hip where they begin. greave: armour over the shin and the knee."""
        x, size = self.rig.bones['foot_l'].start[0], .82 if self.who.woman else .93
        shaft = self.leg(top, .96, grow, 5)
        heel = [((x, .004, .050), .047 * size, .068 * size), ((x, .002, .001), .048 * size, .072 * size), ((x, .002, 0), 1e-4, 1e-4)]
        toes = [((x + aside, y, z), wide, high) for aside, y, z, wide, high in (
            (.001, .02, .050, .043, .048), (.005, -.05, .047, .048 * size, .045), (.010, -.105, .036, .049 * size, .033),
            (.012, -.145, .026, .039 * size, .023), (.011, -.166, .021, .022 * size, .014))]
        parts = [tube(shaft + heel, shod(paint), ['calf_l', 'foot_l'], 10),
                 tube(ended(toes, before=False), shod(paint), ['foot_l', 'toe_l'], 8, square=.75, front=(0, 0, 1)), self.sole(x, size)]
        parts += self.ankle_strap(x, size)
        if greave:
            parts += self.greave(greave, grow + .008)
        if cuff:
            place, wide, deep = shaft[0]
            band = [((0, 0, up), wide + off, deep + off) for up, off in ((-.055, .006), (-.055, .012), (.012, .020), (.0156, .004))]
            parts.append(tube([(place + up, wide, deep) for up, wide, deep in band], cuff, ['calf_l'] if top > .5 else ['thigh_l', 'calf_l'], 10))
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


# ---------------------------------------------------------------- hair

def hair_cap(who, low_sides=1.655, low_behind=1.570, high_front=1.765, thick=.016):
    """A closed shell that dips under the skin at the hairline."""
    angles = np.linspace(90, 450, 21)
    front = -np.sin(np.radians(angles))
    border = np.where(front > .42, high_front - .035 * np.cos(np.radians(angles)) ** 2,
                      np.where(front > -.15, low_sides, low_behind))
    rows = []
    for height in (1.545, 1.575, 1.605, 1.635, 1.665, 1.695, 1.725, 1.752, 1.780, 1.803, 1.818, 1.824):
        off = np.where(height > border, thick + .005 * np.sin(angles * .12 + height * 60), -.022)
        ring = on_head(min(height, 1.818), angles, off) + (0, 0, .014 * (height > 1.79))
        if height > 1.82:
            ring = np.broadcast_to(ring.mean(0), ring.shape) + (0, 0, .008)
        rows.append(ring)
    return Piece(np.array(rows), hair(who.hair), ['head'], detail=.9)
