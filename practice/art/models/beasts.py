"""Builds animals on four legs from a table of measures; their bones are taken from it, too. animals.py has the tables.

Measures are in metres: y runs from the nose (-) to the tail, z upwards."""
import math
from dataclasses import dataclass, field, replace

import numpy as np

from paints import flat, noise, over, plain, smooth
from pieces import Piece, both, ended, strand, tube
from rig import Bone, Limb, Rig

LENGTHWISE = dict(front=(0, 0, 1))        # for tubes that run from the tail to the nose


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
    hoof: tuple = None                    # its colour
    ears: tuple = (.062, -.62, 1.17, .17, .038)                # x, y, z, length, half width
    tail_paint: callable = None
    shag: float = 0                       # how long its coat is, where that shows on its outline
    extras: callable = None               # from the Beast and its paint to more pieces
    size: float = 1.0
    bites: bool = True                    # or it strikes with a paw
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
    coat = beast.fur(beast)
    rings = lambda rows: [((0, y, z), wide, high) for y, z, wide, high in rows]
    y, z, wide, high = beast.jaw[0]
    jaw = [((0, y + .13, z + .055), wide * .6, high * .8)] + rings(beast.jaw)                # it begins inside the neck
    bites = with_teeth(beast, coat) if beast.bites and not beast.hoof else coat
    tail = [((0, y, z), radius, radius) for y, z, radius in beast.tail]
    parts = [tube(ended(rings(beast.body), after=False), coat, ['hips', 'spine', 'chest', 'neck', 'head'], 14, **LENGTHWISE),
             tube(ended(rings(beast.head)), with_face(beast, coat), ['head'], 14, .92, detail=2.0, **LENGTHWISE),
             tube(ended(jaw), bites, ['jaw'], 8, detail=1.2, **LENGTHWISE),
             tube(ended(tail), beast.tail_paint or coat, ['hips', 'tail', 'brush'], 8, **LENGTHWISE)]
    sided = [ear(beast, coat)]
    for _, (x, *joints), thick, bones, root in beast.legs:
        joints = [np.array((x, *joint)) for joint in joints]
        sided.append(leg(joints, thick, root, coat, bones))
        sided += hoof(joints[-1], thick[-1], beast.hoof, bones[-1:]) if beast.hoof else paw(joints[-1], beast.paw, coat,
                                                                                            bones[-1:])
    return parts + both(sided) + (locks(beast, coat) if beast.shag else []) + (beast.extras(beast, coat) if beast.extras else [])


def leg(joints, thick, root, coat, bones):
    """Deeper than wide, down to the joint above the foot."""
    a, b, c, d = joints
    inside = a + ((root - 1) * a[0], 0, .06)
    down = (0, 0, -1)
    return tube([(inside, thick[0] * .6, thick[0] * .9), (a, thick[0] * .86, thick[0] * 1.35),
                 ((a + b) / 2, thick[1] * .92, thick[1] * 1.35), (b, thick[2], thick[2] * 1.25),
                 ((b + c) / 2, thick[3], thick[3] * 1.15), (c, thick[4], thick[4] * 1.15),
                 (c * .45 + d * .55 + (0, .02, .02), thick[4], thick[4] * 1.1, down),
                 (d + (0, .035, .022), thick[4] * 1.05, thick[4] * 1.2, down)], coat, bones, 9)


def hoof(toe, thick, colour, bones):
    down = (0, 0, -1)
    return [tube(ended([(toe + (0, .012, .075), thick * 1.02, thick * 1.08, down),
                        (toe + (0, 0, .002), thick * 1.32, thick * 1.55, down)]),
                 plain(colour), bones, 9)]


def paw(toe, size, coat, bones):
    """With three claws."""
    wide, long = size
    path = [(toe + (0, long * .42, .040), wide * .75, .036), (toe + (0, -.02, .038), wide, .038),
            (toe + (0, long * -.45, .026), wide * .92, .026), (toe + (0, long * -.58, .018), wide * .5, .014)]
    claws = []
    for aside in (-.55, 0, .55):
        root = toe + (aside * wide, long * -.50, .026)
        claws.append(tube([(root, .008), (root + (0, -.035, -.020), .001)], plain((.20, .17, .16)), bones, 4, **LENGTHWISE))
    return [tube(ended(path), coat, bones, 8, .8, **LENGTHWISE)] + claws


def ear(beast, coat):
    """Pointed when it is long, or else round."""
    x, y, z, long, wide = beast.ears
    tip = .003 if long > 2.5 * wide else wide * .55
    return tube(ended([((x, y, z), wide, wide * .5), ((x * 1.25, y + .02, z + long * .5), wide * .9, wide * .38),
                       ((x * 1.5, y + .04, z + long), tip, tip * .5)]), coat, ['head'], 6)


class Lock(Piece):
    """A tuft of hair, of two triangles. It is lit like the skin that it grows from, so that it shows only on the outline."""
    @property
    def normals(self):
        return np.broadcast_to(np.cross(self.rows[1, 1] - self.rows[0, 1], self.rows[0, 0] - self.rows[0, 2]), self.rows.shape)


def lock(root, way, long, wide, coat, bones, out):
    """It takes the coat's colour where it grows."""
    root, way, out = (np.array(vector, float) / (np.linalg.norm(vector) if i else 1) for i, vector in enumerate((root, way, out)))
    side = np.cross(out, way)
    side /= np.linalg.norm(side)
    place, normal = root, out

    def paint(c):
        shape = c.place.shape
        there = replace(c, normal=np.broadcast_to(normal, shape), place=place + (c.place - place) * .5)
        c.unshaded[:] = .5
        return coat(there) * (.86 + .26 * smooth(0, long, c.along))[..., None]
    back, tip = root - way * long * .25 - out * .015, root + way * long + out * wide * .3
    return Lock(np.array([[back + side * wide, root + out * wide * .30 - way * long * .2, back - side * wide], [tip] * 3]), paint, bones, closed=False,
                detail=.6)


def locks(beast, coat):
    """The coat's outline: tufts that lie backwards on the neck, the chest and the flanks, behind the legs and around the tail."""
    outline, made, long = sorted(ring for ring in beast.body), [], beast.shag
    trunk = ['hips', 'spine', 'chest', 'neck', 'head']
    first, last = outline[0][0], outline[-3][0]
    for row, y in enumerate(np.arange(first + .02, last, long * .66)):
        z, wide, high = (np.interp(y, *zip(*((ring[0], ring[i]) for ring in outline))) for i in (1, 2, 3))
        fore = smooth(0, first * .5, y)                        # longest at the neck
        for angle in np.radians((20, 62, 104, 146) if row % 2 else (41, 83, 125, 163)):
            out = np.array((math.sin(angle), 0, math.cos(angle)))
            root = np.array((out[0] * wide, y, z + out[2] * high))
            made.append(lock(root, (.30 * out[0], 1, -.40 + .30 * out[2]), long * (.85 + .6 * fore), long * .36, coat, trunk, out))
    for _, (x, a, b, c, _), thick, bones, _ in beast.legs:
        for part in (.15, .50, .85):
            y, z = np.add(a, np.subtract(b, a) * part)
            made.append(lock((x + thick[1] * .2, y + thick[1] * (1.15 - .35 * part), z), (.1, .8, -.9), long * .95, long * .34, coat, bones, (.3, 1, 0)))
    sides = both(made)
    for (y, z, r), (next_y, next_z, _) in zip(beast.tail[1:-1], beast.tail[2:]):
        way = np.array((0, next_y - y, next_z - z))
        for out in ((0, -way[2], way[1]), (0, way[2], -way[1]), (1, 0, 0), (-1, 0, 0)):
            out = np.array(out) / np.linalg.norm(out)
            sides.append(lock((0, y, z) + out * r * .8, way / np.linalg.norm(way) + out * .30, long * 1.2, long * .40, coat, ['tail', 'brush'], out))
    return sides


def mane(spots, long, thick, paint, bones=('neck', 'chest', 'head')):
    """Tufts along the neck and back: spots = (y, z, half width there). Further back they are shorter."""
    tufts, upright = [], dict(sides=4, steps=4, front=(1, 0, 0))
    for i, (y, z, wide) in enumerate(spots):
        reach = long * (1 - .35 * i / len(spots))
        tufts.append(strand((0, y, z - .03), (0, y + reach * .45, z + reach * .36), (0, y + reach, z + reach * .02),
                            thick, paint, bones, **upright))
        if wide:
            tufts += both([strand((wide, y + .02, z - .09), (wide * 1.35, y + reach * .5, z - .04),
                                  (wide * 1.25, y + reach * .95, z - .13), thick, paint, bones, **upright)])
    return tufts


# ---------------------------------------------------------------- paints

def fur(back, belly, dark, mask=None, low=.35, patches=None):
    """Dark along the back and at the feet, light below, with ragged edges between; mask: the colour around the muzzle; patches: of
    another colour."""
    def on(beast):
        def paint(c):
            up = c.normal[..., 2]
            strands = .5 * noise(c.place * (3, .8, 2.2), 20, 1) + .5 * noise(c.place * (1, .35, 1), 55, 2)
            tufts = abs((9 * c.y + 4 * c.z + 1.4 * noise(c.place, 6, 3)) % 1 - .5) * 2             # points that hang backwards
            ragged = .36 * (tufts - .5) + .42 * (strands - .5)
            colour = flat(back, c)
            colour = over(colour, .95 * smooth(.06, -.26, up + ragged) * smooth(.10, .35, c.z), belly)
            colour = over(colour, .92 * smooth(.20, .48, up + ragged), dark)
            colour = over(colour, .55 * smooth(low, .05, c.z), dark)
            if patches:
                colour = over(colour, smooth(.52, .60, noise(c.place, 3.2, 8)), patches)
            colour = colour * (.66 + .42 * strands + .22 * tufts)[..., None]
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
        spot = lambda part: np.clip((1 - np.hypot((c.y - y) / (size * part * 1.35), (c.z - z) / (size * part))) * 3.5, 0, 1) * side
        glint = np.clip((1 - np.hypot(c.y - y + size * .35, c.z - z - size * .35) / (size * .4)) * 3, 0, 1) * side
        colour = coat(c)
        for part, other in ((1.6, (.10, .07, .07)), (1, beast.eye), (.45, (.04, .03, .03))):
            colour = over(colour, spot(part), other)
        colour = over(colour, .9 * glint, (1, 1, 1))
        c.unshaded[:] = .7 * spot(1.3)
        return over(colour, smooth(tip[0] + .035, tip[0] + .02, c.y) * (c.z > tip[1] - tip[3] * .6), beast.nose)
    return paint
