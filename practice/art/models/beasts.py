"""Builds animals on four legs from a table of measures; their bones are taken from it, too. animals.py has the tables.

Measures are in metres: y runs from the nose (-) to the tail, z upwards."""
from dataclasses import dataclass, field

import numpy as np

from paints import flat, noise, over, plain, smooth
from pieces import both, ended, tube
from rig import Bone, Limb, Rig

LENGTHWISE = dict(front=(0, 0, 1))        # for tubes that run from the tail to the nose
TRUNK = ['hips', 'spine', 'chest', 'neck', 'head']             # the bones of such a one


@dataclass(frozen=True)
class Beast:
    body: list                            # rings from the rump to the neck: (y, z, half width, half height)
    head: list                            # from the back of the skull to the nose
    jaw: list
    tail: list                            # (y, z, radius)
    front: tuple                          # x, then (y, z) of shoulder, elbow, wrist and toe
    hind: tuple                           # x, then (y, z) of hip, knee, hock and toe
    thick: tuple                          # half widths of the legs: front and hind, from above down
    fur: callable                         # from the Beast to a paint
    eye: tuple = None                     # its colour; None: it has eyes that stand out, among the extras
    eye_size: float = .22                 # for each metre of the face's height
    nose: tuple = (.12, .10, .11)
    paw: tuple = (.058, .13)              # half width and length
    toes: float = 0                       # metres of the paw before its last joint, if it is raised by them when the heel is
    hoof: tuple = None                    # its colour
    ears: tuple = (.062, -.62, 1.17, .17, .038)                # x, y, z, length, half width
    tail_paint: callable = None
    extras: callable = None               # from the Beast and its paint to more pieces
    sculpt: callable = None               # from the Beast to all of its pieces, if it isn't put together like the others
    size: float = 1.0
    texture: int = 256                    # points along each side of it
    bites: bool = True                    # or it strikes with a paw
    prowls: bool = False                  # as long as it has no foe
    proud: float = 0                      # 1: it holds its head up as it prowls, and before a foe
    saddle: tuple = None                  # (y, z) where a rider's hips are
    gaits: dict = field(default_factory=dict)                  # as in beast_moves.py

    @property
    def legs(self):
        """With their names, the bones that move them, and how far inside the body they begin."""
        return (('front', self.front, self.thick[0], ['chest', 'arm_l', 'fore_l', 'hand_l'], .5),
                ('hind', self.hind, self.thick[1], ['hips', 'thigh_l', 'calf_l', 'foot_l'], .6))


def rig_of(beast):
    at = lambda ring: (0, ring[0], ring[1])
    rump, middle, neck = (beast.body[i] for i in (2, len(beast.body) // 2, -2))
    skull, brush = beast.head[1], beast.tail[len(beast.tail) // 2]
    withers = beast.front[1][0], beast.front[1][1] + .08
    bones = {
        'hips': ('Bip01', None, at(rump), at(middle)),
        'spine': ('Bip01 Spine', 'hips', at(middle), at(withers)),
        'chest': ('Bip01 Spine2', 'spine', (0, withers[0] + .04, withers[1]), at(neck)),
        'neck': ('Bip01 Neck', 'chest', at(neck), at(skull)),
        'head': ('Bip01 Head', 'neck', at(skull), at(beast.head[-1])),
        'jaw': ('Jaw', 'head', at(beast.jaw[0]), at(beast.jaw[-1])),
        'ears': ('Ears', 'head', (0, *beast.ears[1:3]), (0, beast.ears[1], beast.ears[2] + beast.ears[3])),
        'tail': ('Tail', 'hips', at(beast.tail[0]), at(brush)),
        'brush': ('Tail End', 'tail', at(brush), at(beast.tail[-1])),
    }
    if beast.saddle:
        bones['saddle'] = ('saddle', 'spine', at(beast.saddle), at(beast.saddle))
    limbs = {}
    elbow_bends = (0, 1, 0) if beast.front[2][0] > beast.front[1][0] else (0, -1, 0)
    for side, letter, s in (('_l', 'L', 1), ('_r', 'R', -1)):
        for leg, names, words, above in (('front', ('arm', 'fore', 'hand'), ('UpperArm', 'Forearm', 'Hand'), 'chest'),
                                         ('hind', ('thigh', 'calf', 'foot'), ('Thigh', 'Calf', 'Foot'), 'hips')):
            x, *joints = getattr(beast, leg)
            joints = [(s * x, *joint) for joint in joints]
            for name, word, start, end in zip(names, words, joints, joints[1:]):
                bones[name + side] = (f'Bip01 {letter} {word}', above, start, end)
                above = name + side
            limbs[leg + side] = Limb(*(name + side for name in names), elbow_bends if leg == 'front' else (0, -1, 0))
    return Rig({name: Bone(*bone) for name, bone in bones.items()}, limbs)


# ---------------------------------------------------------------- pieces

def pieces_of(beast):
    if beast.sculpt:
        return beast.sculpt(beast)
    coat = beast.fur(beast)
    rings = lambda rows: [((0, y, z), wide, high) for y, z, wide, high in rows]
    y, z, wide, high = beast.jaw[0]
    jaw = [((0, y + .13, z + .055), wide * .6, high * .8)] + rings(beast.jaw)                # it begins inside the neck
    bites = with_teeth(beast, coat) if beast.bites and not beast.hoof else coat
    tail = [((0, y, z), radius, radius) for y, z, radius in beast.tail]
    parts = [tube(ended(rings(beast.body), after=False), coat, TRUNK, 14, **LENGTHWISE),
             tube(ended(rings(beast.head)), with_face(beast, coat), ['head'], 14, .92, detail=2.0, **LENGTHWISE),
             tube(ended(jaw), bites, ['jaw'], 8, detail=1.2, **LENGTHWISE),
             tube(ended(tail), beast.tail_paint or coat, ['hips', 'tail', 'brush'], 8, **LENGTHWISE)]
    sided = [ear(beast, coat)]
    for _, (x, *joints), thick, bones, root in beast.legs:
        joints = [np.array((x, *joint)) for joint in joints]
        sided.append(leg(joints, thick, root, coat, bones))
        sided += hoof(joints[-1], thick[-1], beast.hoof, bones[-1:]) if beast.hoof else paw(joints[-1], beast.paw, coat,
                                                                                            bones[-1:])
    return parts + both(sided) + (beast.extras(beast, coat) if beast.extras else [])


def leg(joints, thick, root, coat, bones):
    """Deeper than wide, down to the joint above the foot."""
    a, b, c, d = joints
    inside = a + ((root - 1) * a[0], 0, .06)
    down = (0, 0, -1)
    return tube([(inside, thick[0] * .6, thick[0] * .9), (a, thick[0] * .86, thick[0] * 1.35),
                 ((a + b) / 2, thick[1] * .92, thick[1] * 1.35), (b, thick[2], thick[2] * 1.25),
                 ((b + c) / 2, thick[3], thick[3] * 1.15), (c, thick[4], thick[4] * 1.15),
                 (c * .45 + d * .55 + (0, .02, .02), thick[4], thick[4] * 1.1, down),
                 (d + (0, .035, .022), thick[4] * 1.05, thick[4] * 1.2, down)], coat, bones, 8)


def hoof(toe, thick, colour, bones):
    down = (0, 0, -1)
    return [tube(ended([(toe + (0, .012, .075), thick * 1.02, thick * 1.08, down),
                        (toe + (0, 0, .002), thick * 1.32, thick * 1.55, down)]),
                 plain(colour), bones, 9)]


def paw(toe, size, coat, bones):
    wide, long = size
    path = [(toe + (0, long * .42, .040), wide * .75, .036), (toe + (0, -.02, .038), wide, .038),
            (toe + (0, long * -.45, .026), wide * .92, .026), (toe + (0, long * -.58, .018), wide * .5, .014)]
    return [tube(ended(path), coat, bones, 8, .8, **LENGTHWISE)] + claws(toe + (0, long * -.50, .026), wide, bones)


def claws(edge, wide, bones, size=1):
    """edge: the middle of a paw's front."""
    roots, point = [edge + (aside * wide, 0, 0) for aside in (-.55, 0, .55)], np.array((0, -.035, -.020)) * size
    return [tube([(root, .008 * size), (root + point, .001)], plain((.20, .17, .16)), bones, 4, **LENGTHWISE) for root in roots]


def ear(beast, coat):
    """Pointed when it is long, or else round."""
    x, y, z, long, wide = beast.ears
    tip = .003 if long > 2.5 * wide else wide * .55
    return tube(ended([((x, y, z), wide, wide * .5), ((x * 1.25, y + .02, z + long * .5), wide * .9, wide * .38),
                       ((x * 1.5, y + .04, z + long), tip, tip * .5)]), coat, ['ears'], 6)


# ---------------------------------------------------------------- paints

def fur(back, belly, dark, mask=None, low=.35):
    """Dark along the back and at the feet, light below; mask: the colour around the muzzle."""
    def on(beast):
        def paint(c):
            up, soft = c.normal[..., 2], .16 * (noise(c.place, 7, 1) - .5)
            colour = flat(back, c)
            colour = over(colour, .95 * smooth(.12, -.22, up + soft) * smooth(.10, .35, c.z), belly)
            colour = over(colour, .92 * smooth(.22, .55, up + soft), dark)
            colour = over(colour, .55 * smooth(low, .05, c.z), dark)
            colour = colour * (.90 + .20 * noise(c.place * (1, .5, 1), 16, 2))[..., None]
            return over(colour, .9 * (c.y < beast.head[2][0]) * smooth(.30, -.15, up), mask) if mask else colour
        return paint
    return on


def with_teeth(beast, coat):
    """Above, the lower jaw is a tongue between teeth."""
    (start, _, wide, _), end = beast.jaw[0], beast.jaw[-1][0]

    def paint(c):
        inside = smooth(.45, .65, c.normal[..., 2]) * (c.y < start)
        half = wide * np.clip((c.y - end) / (start - end), .25, 1) ** .6
        row = smooth(.50, .62, abs(c.x) / half)
        colour = over(coat(c), inside, (.66, .24, .24))
        c.unshaded[:] = .5 * inside
        return over(colour, inside * row * (.6 + .4 * (np.sin(c.y * 260) > -.3)), (.96, .93, .84))
    return paint


def with_face(beast, coat):
    """Eyes at the fourth ring of the head, and a nose at its end."""
    if beast.eye is None:
        return coat
    (y, z, wide, high), tip = beast.head[3], beast.head[-1]
    y, z, size = y + .01, z + high * .38, max(.016, high * beast.eye_size)

    def paint(c):
        side = abs(c.x) > wide * .35
        ahead, up = (y - c.y) / size, (c.z - z) / size
        lid = smooth(.62, .42, up + .45 * ahead) if beast.bites else 1                       # it hangs towards the nose: an angry look
        spot = lambda part: np.clip((1 - np.hypot(ahead / 1.45, up) / part) * 3.5 * part, 0, 1) * side
        glint = np.clip((1 - np.hypot(ahead - .30, up - .10) / .34) * 3, 0, 1) * side
        colour = coat(c)
        for part, other in ((1.6, (.10, .07, .07)), (1, beast.eye), (.42, (.04, .03, .03))):
            colour = over(colour, spot(part) * (lid if part <= 1 else 1), other)
        colour = over(colour, .9 * glint * lid, (1, 1, 1))
        c.unshaded[:] = .7 * spot(1.3)
        return over(colour, smooth(tip[0] + .035, tip[0] + .02, c.y) * (c.z > tip[1] - tip[3] * .6), beast.nose)
    return paint
