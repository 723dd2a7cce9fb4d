"""Animals on four legs: dogs, wolves, boars, bears and the pony. Each is a table of measures, from which its bones are taken too.

Measures are in metres: y runs from the nose (-) to the tail, z upwards."""
import math
from dataclasses import dataclass, field

import numpy as np

from paints import cloth, darker, flat, leather, lighter, line, metal, noise, over, plain, smooth
from pieces import Piece, both, ended, strand, tube
from rig import Bone, Clip, Limb, Reach, Rig, degrees, keyed, moved


@dataclass(frozen=True)
class Beast:
    body: list                            # rings from the rump to the neck: (y, z, half width, half height)
    head: list                            # from the back of the skull to the nose
    jaw: list
    front: tuple                          # x, then (y, z) of shoulder, elbow, wrist and toe
    hind: tuple                           # x, then (y, z) of hip, knee, hock and toe
    thick: tuple                          # half widths of the legs: front and hind, from above down
    tail: list                            # (y, z, radius)
    paint: object                         # of the fur
    paw: tuple = (.058, .13)              # half width and length
    hoof: tuple = None                    # colour
    ears: tuple = (.062, -.62, 1.17, .17, .038)                # x, y, z, length, half width
    extras: object = None                 # from a Beast to more pieces
    size: float = 1.0
    tail_paint: object = None
    bite: bool = True                     # or it strikes with a paw
    gait: dict = field(default_factory=dict)
    saddle: tuple = None                  # (y, z) where a rider's hips are


def fur(back, belly, dark, mask=None, stripes=0.0, nose=(.12, .10, .11), eye=(.85, .55, .15), low=.35, patches=None):
    """Dark above, light below. The face has eyes and a nose; mask: the colour around them."""
    def paint(beast):
        skull, tip = beast.head[2], beast.head[-1]
        eye_at = beast.head[3][0] + .012, beast.head[3][1] + beast.head[3][3] * .42

        def painted(c):
            x, up = abs(c.x), c.normal[..., 2]
            strands = .5 * noise(c.place * (3, .8, 2.2), 20, 1) + .5 * noise(c.place * (1, .35, 1), 55, 2)
            colour = flat(back, c)
            colour = over(colour, .95 * smooth(.10, -.45, up) * smooth(.15, .4, c.z), belly)
            colour = over(colour, .9 * smooth(.15, .75, up + .5 * (strands - .5)), dark)
            colour = over(colour, .55 * smooth(low, .05, c.z), dark)
            if stripes:
                bands = np.sin(c.y * 34 + 1.8 * noise(c.place, 5, 3) * 2) * smooth(-.5, .4, up)
                colour = over(colour, stripes * smooth(.35, .7, bands), darker(dark, .5))
            if patches:
                colour = over(colour, smooth(.52, .60, noise(c.place, 3.2, 8)), patches)
            colour = colour * (.78 + .42 * strands)[..., None]
            face = c.y < skull[0]
            if mask:
                colour = over(colour, face * .9 * smooth(.30, -.15, up), mask)
            return colour
        return painted
    return paint, eye, nose


def head_paint(beast, base, eye, nose):
    """The fur of the head, with eyes, nose and mouth."""
    tip = beast.head[-1]
    at = beast.head[3]
    ey, ez, er = at[0] + .01, at[1] + at[3] * .38, max(.016, at[3] * .22)

    def paint(c):
        colour = base(c)
        if eye is None:                                        # they stand out, as a toad's
            return colour
        x = abs(c.x)
        side = x > at[2] * .35
        spot = lambda r: np.clip((1 - np.hypot((c.y - ey) / (r * 1.35), (c.z - ez) / r)) * 3.5, 0, 1) * side
        colour = over(colour, spot(er * 1.6), (.10, .07, .07))
        colour = over(colour, spot(er), eye)
        colour = over(colour, spot(er * .45), (.04, .03, .03))
        glint = np.clip((1 - np.hypot((c.y - ey + er * .35) / (er * .4), (c.z - ez - er * .35) / (er * .4))) * 3, 0, 1) * side
        colour = over(colour, .9 * glint, (1, 1, 1))
        colour = over(colour, smooth(tip[0] + .035, tip[0] + .02, c.y) * (c.z > tip[1] - tip[3] * .6), nose)
        c.unshaded[:] = .7 * spot(er * 1.3)
        return colour
    return paint


def rig_of(beast):
    (fx, shoulder, elbow, wrist, toe), (hx, hip, knee, hock, foot) = beast.front, beast.hind
    spine = [beast.body[i] for i in (2, len(beast.body) // 2, -3, -2)]
    at = lambda ring: (0, ring[0], ring[1])
    neck, skull = beast.body[-2], beast.head[1]
    b = {
        'hips': ('Bip01', None, at(spine[0]), at(spine[1])),
        'spine': ('Bip01 Spine', 'hips', at(spine[1]), (0, shoulder[0], shoulder[1] + .08)),
        'chest': ('Bip01 Spine2', 'spine', (0, shoulder[0] + .04, shoulder[1] + .08), at(neck)),
        'neck': ('Bip01 Neck', 'chest', at(neck), at(skull)),
        'head': ('Bip01 Head', 'neck', at(skull), at(beast.head[-1])),
        'jaw': ('Jaw', 'head', at(beast.jaw[0]), at(beast.jaw[-1])),
        'tail': ('Tail', 'hips', at(beast.tail[0]), at(beast.tail[len(beast.tail) // 2])),
        'brush': ('Tail End', 'tail', at(beast.tail[len(beast.tail) // 2]), at(beast.tail[-1])),
    }
    if beast.saddle:
        b['saddle'] = ('saddle', 'spine', (0, *beast.saddle), (0, *beast.saddle))
    limbs = {}
    for side, name, s in (('_l', 'L', 1), ('_r', 'R', -1)):
        b |= {
            'arm' + side: (f'Bip01 {name} UpperArm', 'chest', (s * fx, *shoulder), (s * fx, *elbow)),
            'fore' + side: (f'Bip01 {name} Forearm', 'arm' + side, (s * fx, *elbow), (s * fx, *wrist)),
            'hand' + side: (f'Bip01 {name} Hand', 'fore' + side, (s * fx, *wrist), (s * fx, *toe)),
            'thigh' + side: (f'Bip01 {name} Thigh', 'hips', (s * hx, *hip), (s * hx, *knee)),
            'calf' + side: (f'Bip01 {name} Calf', 'thigh' + side, (s * hx, *knee), (s * hx, *hock)),
            'foot' + side: (f'Bip01 {name} Foot', 'calf' + side, (s * hx, *hock), (s * hx, *foot)),
        }
        limbs['front' + side] = Limb('arm' + side, 'fore' + side, 'hand' + side, (0, 1, 0) if elbow[0] > shoulder[0] else (0, -1, 0))
        limbs['hind' + side] = Limb('thigh' + side, 'calf' + side, 'foot' + side, (0, -1, 0))
    return Rig({name: Bone(*bone) for name, bone in b.items()}, limbs)


def pieces_of(beast):
    make, eye, nose = beast.paint
    coat = make(beast)
    rings = lambda rows: [((0, y, z), w, h) for y, z, w, h in rows]
    y, z, w, h = beast.jaw[0]
    lengthwise = dict(front=(0, 0, 1))
    parts = [tube(ended(rings(beast.body), after=False), coat, ['hips', 'spine', 'chest', 'neck', 'head'], 14, **lengthwise),
             tube(ended(rings(beast.head)), head_paint(beast, coat, eye, nose), ['head'], 14, .92, detail=2.0, **lengthwise),
             tube(ended([((0, y + .13, z + .055), w * .6, h * .8)] + rings(beast.jaw)), coat, ['jaw'], 8, detail=1.2, **lengthwise),
             tube(ended([((0, y, z), r, r) for y, z, r in beast.tail]), beast.tail_paint or coat, ['hips', 'tail', 'brush'], 8, **lengthwise)]
    sided = []
    for (x, *joints), bones, thick, root in ((beast.front, ['chest', 'arm_l', 'fore_l', 'hand_l'], beast.thick[0], .5), (beast.hind, ['hips', 'thigh_l', 'calf_l', 'foot_l'], beast.thick[1], .6)):
        a, b, c, d = (np.array((x, *joint)) for joint in joints)
        inner = a + ((root - 1) * x, 0, .06)
        path = [(inner, thick[0] * .6, thick[0] * .9), (a, thick[0] * .86, thick[0] * 1.35), (a * .5 + b * .5, thick[1] * .92, thick[1] * 1.35), (b, thick[2], thick[2] * 1.25),
                (b * .5 + c * .5, thick[3], thick[3] * 1.15), (c, thick[4], thick[4] * 1.15), (c * .45 + d * .55 + (0, .02, .02), thick[4], thick[4] * 1.1, (0, 0, -1)), (d + (0, .035, .022), thick[4] * 1.05, thick[4] * 1.2, (0, 0, -1))]
        sided.append(tube(path, coat, bones, 9))
        wide, long = beast.paw
        if beast.hoof:
            sided.append(tube(ended([(d + (0, .012, .075), thick[4] * 1.02, thick[4] * 1.08, (0, 0, -1)), (d + (0, 0, .002), thick[4] * 1.32, thick[4] * 1.55, (0, 0, -1))]), plain(beast.hoof), [bones[-1]], 9))
        else:
            sided.append(tube(ended([(d + (0, long * .42, .040), wide * .75, .036), (d + (0, -.02, .038), wide, .038), (d + (0, -long * .45, .026), wide * .92, .026), (d + (0, -long * .58, .018), wide * .5, .014)]),
                              coat, [bones[-1]], 8, .8, **lengthwise))
            claw = plain((.20, .17, .16))
            sided += [tube([(d + (dx * wide, -long * .50, .026), .008), (d + (dx * wide, -long * .50 - .035, .006), .001)], claw, [bones[-1]], 4, **lengthwise) for dx in (-.55, 0, .55)]
    x, y, z, long, wide = beast.ears
    tip = .003 if long > 2.5 * wide else wide * .55              # short ears are round
    sided.append(tube(ended([((x, y, z), wide, wide * .5), ((x * 1.25, y + .02, z + long * .5), wide * .9, wide * .38), ((x * 1.5, y + .04, z + long), tip, tip * .5)]), coat, ['head'], 6))
    return parts + both(sided) + (beast.extras(beast, coat) if beast.extras else [])


# ---------------------------------------------------------------- moves

class Beasts:
    """Clips for all of them: feet are put where they belong, the rest is a little sway."""

    def __init__(self, beast):
        self.beast, self.rig = beast, rig_of(beast)
        self.tall = beast.body[3][1]

    def feet(self, where, pitch=None):
        """where = {'front_l': (forward, up[, aside]), ...} from where the paw rests."""
        reach = []
        for limb, joints in (('front', self.beast.front), ('hind', self.beast.hind)):
            for side, s in (('_l', 1), ('_r', -1)):
                forward, up, *aside = where.get(limb + side, (0, 0))
                x, ankle, toe = joints[0], np.array((0, *joints[3])), np.array((0, *joints[4]))
                tip = (pitch or {}).get(limb + side, 0)
                place = toe + (s * (x + (aside[0] if aside else 0)), -forward, up) - moved(degrees(tip), toe - ankle)
                reach.append(Reach(limb + side, tuple(place), (tip, 0, 0)))
        return reach

    def pose(self, offset=(0, 0, 0), where=None, pitch=None, **turns):
        return self.rig.pose(offset, turns, self.feet(where or {}, pitch))

    def wait(self):
        def pose(t):
            breath, slow = math.sin(4 * math.pi * t), math.sin(2 * math.pi * t)
            return self.pose((0, 0, -.012 + .005 * breath), neck=(4 + 2 * breath, 0, 5 * slow), head=(-3 - 2 * breath, 0, 6 * slow), jaw=(3 + 3 * breath, 0, 0),
                             tail=(0, 0, 9 * slow), brush=(0, 0, 12 * math.sin(2 * math.pi * t - .8)))
        return Clip(3.0, pose, 8)

    def gait(self, length, stride, lift, starts, contact, heave, rate=16):
        """starts: when each leg touches the ground."""
        def pose(t):
            where, pitch = {}, {}
            for limb, start in starts.items():
                u = (t - start) % 1
                if u < contact:
                    part = u / contact
                    where[limb] = (stride * (.5 - part), 0)
                    pitch[limb] = 24 * max(0, part - .75) / .25
                else:
                    part = (u - contact) / (1 - contact)
                    eased = part * part * (3 - 2 * part)
                    where[limb] = (stride * (eased - .5), lift * math.sin(math.pi * part))
                    pitch[limb] = 24 + 40 * math.sin(math.pi * min(1, part * 1.35)) - 24 * part
            turn = 2 * math.pi * t
            if heave:                                          # a gallop: the back bends and stretches
                rock = math.sin(turn)
                return self.pose((0, 0, -.02 + heave * .5 * math.cos(turn)), where, pitch, hips=(heave * 60 * rock, 0, 0), spine=(-heave * 75 * rock, 0, 0), chest=(-heave * 20 * rock, 0, 0),
                                 neck=(6 + heave * 50 * rock, 0, 0), head=(-6 - heave * 20 * rock, 0, 0), jaw=(12, 0, 0), tail=(-22 + heave * 80 * rock, 0, 0), brush=(-8 + heave * 90 * math.sin(turn - 1), 0, 0))
            sway = math.sin(turn)
            return self.pose((0, 0, -.015 + .008 * math.sin(2 * turn)), where, pitch, hips=(0, 0, 4 * sway), spine=(0, 0, -4 * sway), chest=(0, 0, -3 * sway),
                             neck=(7 + 2 * math.sin(2 * turn), 0, 2 * sway), head=(-5, 0, 2 * sway), tail=(-4, 0, 10 * sway), brush=(0, 0, 14 * math.sin(turn - 1)))
        return Clip(length, pose, rate)

    def attack(self):
        at, t = self.wait().pose(0), self.tall
        back = self.pose((0, .10 * t, -.14 * t), chest=(6, 0, 0), neck=(16, 0, 0), head=(-22, 0, 0), jaw=(12, 0, 0), tail=(-20, 0, 0))
        if self.beast.bite:
            leap = self.pose((0, -.32 * t, .06 * t), {'front_l': (.30 * t, .16 * t), 'front_r': (.34 * t, .10 * t)}, {'front_l': 30, 'front_r': 24}, hips=(-8, 0, 0), spine=(-6, 0, 0), neck=(-8, 0, 0), head=(-4, 0, 0), jaw=(38, 0, 0), tail=(-28, 0, 0))
            snap = self.pose((0, -.36 * t, -.04 * t), {'front_l': (.30 * t, 0), 'front_r': (.34 * t, 0)}, neck=(14, 0, 10), head=(6, 0, 8), jaw=(0, 0, 0), tail=(-10, 0, 0))
        else:
            leap = self.pose((0, .06 * t, .10 * t), {'front_l': (.10 * t, .42 * t), 'front_r': (.26 * t, .80 * t)}, {'front_l': 40, 'front_r': 10}, hips=(-30, 0, -6), spine=(-12, 0, 0), neck=(16, 0, 0), head=(14, 0, 0), jaw=(34, 0, 0))
            snap = self.pose((0, -.16 * t, -.06 * t), {'front_l': (.10 * t, 0), 'front_r': (.36 * t, .04 * t, -.12 * t)}, hips=(2, 0, 8), spine=(4, 0, 8), neck=(10, 0, 6), head=(4, 0, 0), jaw=(10, 0, 0))
        return keyed((0, at), (.26, back, 'settle'), (.44, leap, 'strike'), (.54, snap, 'strike'), (.66, snap, 'even'), (1.0, at), rate=20)

    def hurt(self):
        at, t = self.wait().pose(0), self.tall
        flinch = self.pose((0, .14 * t, -.10 * t), neck=(-14, 0, 16), head=(-12, 10, 14), jaw=(24, 0, 0), tail=(20, 0, 0), spine=(0, 6, 6))
        return keyed((0, at), (.09, flinch, 'settle'), (.18, flinch, 'even'), (.48, at), rate=18)

    def dead(self):
        """Its legs give way and it falls on its side."""
        at, t = self.wait().pose(0), self.tall
        flinch = self.pose((0, .10 * t, -.10 * t), neck=(-16, 0, 12), head=(-10, 0, 10), jaw=(28, 0, 0))
        knees = self.pose((0, .04 * t, -.42 * t), {'front_l': (-.10 * t, 0), 'front_r': (.08 * t, 0)}, neck=(20, 0, 0), head=(10, 0, 0), jaw=(14, 0, 0), hips=(0, 10, 0))
        girth = max(ring[2] for ring in self.beast.body)
        root = self.rig.bones['hips'].start
        flat_legs = {'arm_l': (-24, 0, 0), 'fore_l': (-14, 0, 0), 'hand_l': (30, 0, 0), 'arm_r': (14, 0, 0), 'fore_r': (-20, 0, 0), 'hand_r': (30, 0, 0),
                     'thigh_l': (-18, 0, 0), 'calf_l': (14, 0, 0), 'foot_l': (10, 0, 0), 'thigh_r': (14, 0, 0), 'calf_r': (10, 0, 0)}
        lying = self.rig.pose((.10 * t, 0, girth * .92 - root[2]), {'hips': (0, 86, 0), 'neck': (0, 6, -6), 'head': (6, 8, -6), 'jaw': (14, 0, 0), 'tail': (0, 0, 0), **flat_legs})
        bounce = self.rig.pose((.10 * t, 0, girth * .92 - root[2] + .04 * t), {'hips': (0, 76, 0), 'neck': (0, -8, -6), 'head': (6, -6, 0), 'jaw': (20, 0, 0), **flat_legs})
        return keyed((0, at), (.12, flinch, 'settle'), (.42, knees), (.68, lying, 'strike'), (.78, bounce, 'settle'), (.90, lying, 'strike'), (1.3, lying, 'even'), rate=18)

    def clips(self):
        g = {'walk': (1.05, .34), 'run': (.46, .85)} | self.beast.gait
        t = self.tall
        order = {'hind_l': 0, 'front_l': .25, 'hind_r': .5, 'front_r': .75}
        gallop = {'hind_l': 0, 'hind_r': .10, 'front_l': .48, 'front_r': .60}
        return {'wait': self.wait(), 'walk': self.gait(g['walk'][0], g['walk'][1] * t, .11 * t, order, .64, 0), 'run': self.gait(g['run'][0], g['run'][1] * t, .20 * t, gallop, .34, .16, 20),
                'attack': self.attack(), 'front_damage': self.hurt(), 'dead': self.dead()}


# ---------------------------------------------------------------- the animals

def mane(spots, long, thick, paint, bones=('neck', 'chest', 'head'), back=.9):
    """Tufts along the neck and back: spots = (y, z, half width there)."""
    tufts = []
    for i, (y, z, wide) in enumerate(spots):
        share = long * (1 - .35 * i / len(spots))
        tufts.append(strand((0, y, z - .03), (0, y + share * .45, z + share * .55), (0, y + share * back, z + share * .18), thick, paint, bones, sides=5, steps=4, front=(1, 0, 0)))
        if wide:
            tufts += both([strand((wide, y + .02, z - .09), (wide * 1.35, y + share * .5, z - .04), (wide * 1.25, y + share * .95, z - .13), thick, paint, bones, sides=5, steps=4, front=(1, 0, 0))])
    return tufts


CANINE = dict(
    body=[(.56, .84, .05, .05), (.52, .84, .105, .12), (.42, .84, .140, .165), (.26, .85, .135, .150), (.08, .855, .130, .150), (-.10, .84, .160, .205), (-.26, .84, .175, .240),
          (-.40, .88, .158, .220), (-.51, .97, .128, .178), (-.62, 1.06, .100, .128)],
    head=[(-.56, 1.085, .070, .070), (-.63, 1.10, .098, .095), (-.70, 1.098, .100, .092), (-.76, 1.080, .074, .068), (-.83, 1.060, .050, .048), (-.92, 1.046, .040, .036), (-.95, 1.043, .024, .024)],
    jaw=[(-.66, 1.028, .062, .032), (-.76, 1.010, .050, .024), (-.86, 1.004, .034, .017), (-.91, 1.006, .018, .011)],
    front=(.105, (-.30, .72), (-.19, .50), (-.235, .15), (-.27, .01)), hind=(.100, (.38, .78), (.27, .50), (.47, .28), (.40, .01)),
    thick=((.090, .072, .050, .038, .036), (.110, .088, .054, .038, .036)),
    tail=[(.50, .88, .035), (.60, .86, .055), (.74, .78, .068), (.88, .67, .055), (1.0, .55, .008)],
)
GREY = fur((.50, .48, .50), (.86, .80, .72), (.25, .24, .28), mask=(.84, .79, .72))
WOLF = Beast(**CANINE, paint=GREY, size=.78, extras=lambda b, coat: mane([(-.60, 1.15, .07), (-.50, 1.12, .09), (-.40, 1.07, .11), (-.28, 1.03, .12)], .20, .050, coat))
DOG = Beast(**CANINE | dict(tail=[(.50, .90, .030), (.58, .98, .034), (.66, 1.10, .036), (.66, 1.22, .030), (.60, 1.30, .006)]),
            paint=fur((.66, .47, .28), (.90, .80, .64), (.45, .30, .18), mask=(.30, .20, .15), eye=(.45, .28, .14), patches=(.90, .84, .74)), size=.62, ears=(.080, -.61, 1.16, .10, .040))
GREYBACK = Beast(**CANINE, paint=fur((.36, .35, .40), (.70, .68, .68), (.80, .80, .84), mask=(.22, .21, .25), eye=(.95, .30, .10)), size=1.18,
                 extras=lambda b, coat: mane([(-.62 + .09 * i, 1.17 - .03 * i, .07 + .012 * i if i < 5 else 0) for i in range(8)], .30, .062, coat))


def tusks(beast, coat):
    ivory = plain((.92, .86, .72))
    bristles = mane([(-.42 + .11 * i, .985 + .025 * math.sin(i * .8), 0) for i in range(7)], .17, .045, plain((.20, .15, .13)), ('neck', 'chest', 'spine'))
    snout = tube(ended([((0, -.955, .585), .058, .060, (0, -1, -.1)), ((0, -.985, .580), .060, .062, (0, -1, -.1))]), plain((.62, .42, .38)), ['head'], 10, front=(0, 0, 1))
    return bristles + [snout] + both([tube([((.055, -.86, .55), .015), ((.095, -.90, .585), .013), ((.105, -.895, .66), .002)], ivory, ['head'], 5)])


BOAR = Beast(
    body=[(.56, .70, .06, .06), (.52, .71, .14, .17), (.40, .72, .185, .225), (.22, .73, .200, .235), (.02, .75, .205, .245), (-.18, .77, .205, .260), (-.34, .76, .185, .245), (-.46, .73, .160, .205), (-.56, .70, .135, .160), (-.62, .68, .110, .130)],
    head=[(-.54, .70, .110, .135), (-.62, .69, .118, .130), (-.70, .665, .105, .112), (-.78, .635, .082, .088), (-.87, .605, .064, .068), (-.96, .585, .056, .058)],
    jaw=[(-.64, .59, .080, .045), (-.76, .555, .060, .034), (-.88, .540, .044, .022), (-.93, .540, .024, .012)],
    front=(.13, (-.26, .56), (-.18, .38), (-.22, .14), (-.24, .01)), hind=(.12, (.36, .60), (.26, .38), (.40, .22), (.36, .01)),
    thick=((.095, .072, .048, .036, .032), (.115, .085, .052, .036, .032)), tail=[(.54, .80, .016), (.62, .76, .014), (.66, .66, .012), (.67, .58, .018), (.67, .53, .002)],
    paint=fur((.42, .31, .24), (.52, .40, .31), (.25, .18, .15), eye=(.75, .30, .10), nose=(.55, .36, .32)), hoof=(.20, .16, .14), ears=(.085, -.58, .80, .13, .036), extras=tusks, size=.88,
    gait={'run': (.42, .75)})

BEAR = Beast(
    body=[(.62, .84, .08, .08), (.58, .84, .20, .21), (.44, .85, .265, .275), (.22, .85, .280, .305), (.00, .88, .278, .310), (-.22, .93, .270, .325), (-.40, .94, .240, .300), (-.53, .95, .190, .235), (-.64, .98, .150, .170), (-.70, .99, .12, .14)],
    head=[(-.62, 1.01, .120, .125), (-.71, 1.02, .145, .138), (-.79, 1.01, .138, .126), (-.86, .985, .098, .092), (-.94, .960, .072, .066), (-1.01, .948, .058, .052), (-1.04, .945, .030, .030)],
    jaw=[(-.74, .905, .085, .042), (-.86, .885, .066, .030), (-.96, .880, .046, .020), (-1.0, .882, .022, .012)],
    front=(.150, (-.30, .78), (-.22, .46), (-.28, .10), (-.36, .01)), hind=(.140, (.40, .76), (.30, .42), (.44, .12), (.34, .01)),
    thick=((.125, .118, .096, .084, .076), (.150, .132, .100, .082, .074)), tail=[(.56, .98, .04), (.61, .98, .055), (.655, .95, .045), (.67, .92, .005)], paw=(.092, .20),
    paint=fur((.43, .30, .21), (.50, .36, .26), (.31, .21, .15), mask=(.66, .50, .36), eye=(.20, .12, .08), low=.5), ears=(.100, -.68, 1.11, .085, .052), size=1.12, bite=False, gait={'run': (.56, .72)})


def harness(beast, coat):
    """Mane, forelock, saddle, girth and bridle."""
    hair, hide, red = plain((.24, .16, .13), .35), leather((.45, .25, .15)), cloth((.60, .15, .13), (.86, .68, .32), .03)
    crest = lambda y: np.interp(y, [ring[0] for ring in beast.body[::-1]], [ring[1] + ring[3] for ring in beast.body[::-1]])
    tufts = []
    for i in range(12):
        y = -.93 + .048 * i
        z, bones = crest(y), ('head', 'neck') if i < 3 else ('neck', 'chest')
        tufts.append(strand((-.02, y, z - .02), (.090, y + .05, z + .015), (.135, y + .08, z - .25 + .02 * (i % 2)), .062, hair, bones, .42, 5, 5, front=(1, 0, 0)))
        tufts.append(strand((0, y - .02, z - .04), (0, y + .02, z + .075), (0, y + .10, z - .02), .040, hair, bones, .8, 4, 5, front=(1, 0, 0)))
    tufts.append(strand((0, -.90, 1.69), (.02, -1.05, 1.70), (.01, -1.13, 1.54), .040, hair, ('head',), .6, 4, 5))

    def blanket(grow, y0, y1, drop, paint, detail=1.0):
        rows = []
        for y in np.linspace(y0, y1, 4):
            angles = np.radians(np.linspace(-drop, 180 + drop, 15))
            rows.append(np.stack([np.cos(angles) * (.226 + grow), np.full(15, y), 1.10 + np.sin(angles) * (.262 + grow)], -1))
        rows = np.array(rows)
        return Piece(rows[:, ::-1], paint, ['spine'], closed=False, detail=detail)
    seat = [((0, -.20, 1.395), .10, .035), ((0, -.14, 1.410), .15, .045), ((0, .00, 1.372), .17, .035), ((0, .14, 1.395), .16, .045), ((0, .20, 1.430), .10, .035)]
    girth = [((0, y, 1.10), .236, .274, (0, 1, 0)) for y in (-.06, .0)]
    parts = [blanket(.012, -.26, .28, 20, red), blanket(.024, -.16, .16, 8, hide), tube(ended(seat), hide, ['spine'], 12, front=(0, 0, 1)), tube(girth, hide, ['spine'], 16, front=(0, 0, 1))]
    for at, wide, high, z in ((-1.16, .078, .088, 1.475), (-1.02, .100, .125, 1.545)):
        parts.append(tube([((0, at, z), wide, high, (0, -1, -.35)), ((0, at - .018, z), wide, high, (0, -1, -.35))], hide, ['head'], 12, front=(0, 0, 1)))
    stirrup = [tube([((.255, .0, 1.10), .010, .014), ((.285, -.02, .88), .008, .012), ((.290, -.03, .76), .010, .012)], hide, ['spine'], 5)]
    rein = [tube([((.080, -1.16, 1.46), .006), ((.13, -.80, 1.38), .006), ((.06, -.30, 1.42), .006)], hide, ['head', 'neck', 'chest', 'spine'], 4)]
    return tufts + parts + both(stirrup + rein)


PONY = Beast(
    body=[(.70, 1.10, .08, .08), (.66, 1.10, .17, .18), (.52, 1.11, .225, .245), (.28, 1.08, .230, .265), (.02, 1.07, .228, .275), (-.24, 1.09, .222, .280), (-.42, 1.13, .195, .260), (-.56, 1.25, .135, .215), (-.72, 1.41, .105, .170), (-.86, 1.53, .090, .130)],
    head=[(-.86, 1.59, .070, .090), (-.93, 1.60, .088, .110), (-1.00, 1.565, .088, .112), (-1.08, 1.510, .076, .092), (-1.17, 1.445, .062, .072), (-1.27, 1.375, .054, .058), (-1.32, 1.345, .036, .040)],
    jaw=[(-.98, 1.47, .056, .050), (-1.10, 1.405, .044, .034), (-1.22, 1.335, .036, .024), (-1.27, 1.315, .022, .014)],
    front=(.130, (-.34, 1.00), (-.26, .76), (-.31, .24), (-.33, .01)), hind=(.125, (.50, 1.04), (.36, .74), (.60, .46), (.54, .01)),
    thick=((.125, .098, .066, .050, .044), (.165, .125, .076, .052, .046)), tail=[(.68, 1.24, .035), (.78, 1.21, .060), (.87, 1.00, .095), (.90, .74, .100), (.87, .42, .020)], tail_paint=plain((.24, .16, .13), .35),
    paint=fur((.62, .40, .25), (.70, .49, .33), (.46, .28, .18), mask=(.50, .32, .22), eye=(.16, .09, .07), nose=(.34, .24, .22), low=.55), hoof=(.24, .20, .18), ears=(.052, -.90, 1.68, .13, .026),
    extras=harness, saddle=(.0, 1.47), gait={'walk': (1.0, .62), 'run': (.50, 1.35)})

BEASTS = {'stray_dog': DOG, 'wolf': WOLF, 'old_greyback': GREYBACK, 'boar': BOAR, 'bear': BEAR, 'pony': PONY}
