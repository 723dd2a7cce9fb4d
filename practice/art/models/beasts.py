"""Builds animals on four legs from a table of measures; their bones are taken from it, too. animals.py has the tables.

Measures are in metres: y runs from the nose (-) to the tail, z upwards."""
import math
from dataclasses import dataclass, field

import numpy as np

from paints import flat, noise, over, plain, smooth
from pieces import Piece, both, ended, nudged, strand, tube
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
    toes: float = 0                       # metres of the paw before its last joint, if it is raised by them when the heel is
    hoof: tuple = None                    # its colour
    ears: tuple = (.062, -.62, 1.17, .17, .038)                # x, y, z, length, half width
    tail_paint: callable = None
    shag: float = 0                       # how long its coat is, if that hangs in masses
    hackles: float = 1                    # how far it stands up on the neck
    extras: callable = None               # from the Beast and its paint to more pieces
    sculpt: callable = None               # from the Beast to all of its pieces, if it isn't put together like the others
    size: float = 1.0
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
    parts = [tube(ended(rings(beast.body), after=False), coat, ['hips', 'spine', 'chest', 'neck', 'head'],
                  10 if beast.shag else 14, **LENGTHWISE),
             tube(ended(rings(beast.head)), with_face(beast, coat), ['head'], 14, .92, detail=2.0, **LENGTHWISE),
             tube(ended(jaw), bites, ['jaw'], 8, detail=1.2, **LENGTHWISE),
             tube(ended(tail), beast.tail_paint or coat, ['hips', 'tail', 'brush'], 8, **LENGTHWISE)]
    sided = [ear(beast, coat)]
    for _, (x, *joints), thick, bones, root in beast.legs:
        joints = [np.array((x, *joint)) for joint in joints]
        sided.append(leg(joints, thick, root, coat, bones))
        sided += hoof(joints[-1], thick[-1], beast.hoof, bones[-1:]) if beast.hoof else paw(joints[-1], beast.paw, coat,
                                                                                            bones[-1:])
    return parts + both(sided) + (pelts(beast, coat) if beast.shag else []) + (beast.extras(beast, coat) if beast.extras else [])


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
                       ((x * 1.5, y + .04, z + long), tip, tip * .5)]), coat, ['ears'], 6)


class Pelt(Piece):
    """It is lit like the body below it: only paint and the outline tell one mass of hair from the next."""
    @property
    def normals(self):
        middles = self.rows[:, :-1].mean(1, keepdims=True)
        way = (middles[-1] - middles[0]) / np.linalg.norm(middles[-1] - middles[0])
        out = self.rows - middles
        out = out - (out @ way[0])[..., None] * way
        return out / np.maximum(np.linalg.norm(out, axis=2, keepdims=True), 1e-9)


def pelt(path, points, coat, bones, hangs=.0, raised=.0, deep=.55, shifted=0):
    """Long hair that lies over what comes after it, and ends in so many points. path = (middle, half width, half height), from its
    roots to its points; hangs: metres by which they droop at the sides, raised: by which they stand up on the back; deep: how far one
    sees in between them, as a part of its length; shifted: by how much of a point they are turned around it."""
    path = [(np.array(middle, float), *size) for middle, *size in path]
    back, luck = (path[0][0] - path[-1][0]) * deep, noise(np.arange(points)[:, None] * (3.7, 0, 0) + path[0][0] * 31, 1, 2)

    def jagged(ring, row, angles):
        turn = angles + shifted * 2 * math.pi / points
        middle, wide, high = path[row]
        ring = middle + np.stack([-np.cos(turn) * wide, 0 * turn, np.sin(turn) * high], -1) if shifted else ring
        if row < len(path) - 1:
            return ring
        column = np.arange(len(ring))
        tips, side, up = column % 2 == 1, abs(np.cos(turn)), np.sin(turn)
        short = np.where(tips, .55 * luck[column // 2 % points], 1)
        ring = ring + back * short[:, None]
        ring = ring + (middle - ring) * np.where(tips, 0, .13)[:, None]                        # in between, close to the skin
        return nudged(ring, z=np.where(tips, 1, .3) * (raised * np.clip(up, 0, 1) ** 3 - hangs * side))

    def paint(c):
        """Each mass gets brighter towards its point, in long strands, and has a dark line to the next."""
        beside, towards = 1 - abs(c.around * points % 1 - .5) * 2, c.along / (c.along + c.left)
        strands = noise(np.stack([c.around * points * 3, towards * .5, 0 * towards], -1), 1, 5)
        light = .74 + .32 * smooth(.25, 1, towards) * smooth(-.3, .6, beside) + .44 * (strands - .5)
        c.unshaded[:] = .35
        return coat(c, False) * light[..., None]
    return Pelt(**vars(tube(path, paint, bones, 2 * points, front=(0, 0, 1), warp=jagged, detail=1.2)))


def pelts(beast, coat):
    """The coat's masses, which lie backwards: cheeks, a mane around the neck and the chest, flanks, thighs and the tail."""
    outline, long, trunk = sorted(beast.body), beast.shag, ['hips', 'spine', 'chest', 'neck', 'head']
    first, last = outline[0][0], outline[-1][0]
    made = []

    def ring(y, more):
        z, wide, high = (np.interp(y, *zip(*((row[0], row[i]) for row in outline))) for i in (1, 2, 3))
        return (0, y, z), wide + more, high + more
    for i, (part, size, points, raised) in enumerate(((.03, 1.3, 8, .20), (.17, 1.6, 8, .20), (.36, 1.7, 7, .12), (.60, 1.5, 7, .04))):
        y, size = first + (last - first) * part, long * size
        made.append(pelt([ring(y, -.02), ring(y + size * .45, size * .10), ring(y + size, size * .12)], points, coat, trunk,
                         size * .12, size * raised * beast.hackles, shifted=i % 2 / 2))
    (y, z, wide, high), (ahead, *_) = beast.head[1], beast.head[2]
    made.append(pelt([((0, ahead, z), wide * .90, high * .90), ((0, y + .02, z - .01), wide * 1.22, high * 1.05),
                      ((0, y + long * .55, z - .04), wide * 1.55, high * 1.15)], 7, coat, ['head', 'neck'], long * .2))
    tail = [np.array((0, y, z)) for y, z, _ in beast.tail]
    thick = max(r for *_, r in beast.tail)
    for start, end, points in ((0, 2, 5), (1, 3, 5)):
        made.append(pelt([(tail[start], thick * .5, thick * .5), ((tail[start] + tail[end]) / 2, thick * 1.12, thick * 1.12),
                          (tail[end] + (tail[end] - tail[start]) * .25, thick * .95, thick * .95)], points, coat, ['tail', 'brush'],
                          deep=.45))
    cuffs = []
    for _, (x, a, b, c, _), thick, bones, _ in beast.legs:
        a, b, c = (np.array((x, *joint)) for joint in (a, b, c))
        cuffs.append(pelt([(a, thick[0] * .8, thick[0] * 1.25), ((a + b) / 2, thick[1] * 1.05, thick[1] * 1.5),
                           (b * .75 + c * .25 + (0, .03, 0), thick[2] * 1.5, thick[2] * 2.0)], 5, coat, bones))
    return made + both(cuffs)


def mane(spots, long, thick, paint, bones=('neck', 'chest', 'head')):
    """Bristles along the neck and back: spots = (y, z). Further back they are shorter."""
    bristles, upright = [], dict(sides=4, steps=4, front=(1, 0, 0))
    for i, (y, z) in enumerate(spots):
        reach = long * (1 - .35 * i / len(spots))
        bristles.append(strand((0, y, z - .03), (0, y + reach * .45, z + reach * .36), (0, y + reach, z + reach * .02),
                               thick, paint, bones, **upright))
    return bristles


# ---------------------------------------------------------------- paints

def combed(c, long=.20, wide=.13):
    """Painted tufts that lie backwards and down, one row over the next, like shingles. Answers how bright each point is: dark under a
    point's edge, and bright at the points."""
    flow = np.gradient(c.place, axis=0) @ (0, 1, -.6)
    way = 1 if flow.mean() > 0 else -1
    girth = np.linalg.norm(np.diff(c.place, axis=1), axis=2).sum(1).mean()
    count = max(3, round(girth / wide))
    row = way * c.along / long + .45 * noise(c.place, 6, 3)
    across = c.around * count + .5 * noise(c.place, 5, 4)
    number, age = np.floor(row), row % 1

    def beside(which):
        """How far a point lies from the middle of the tuft of that row, in widths."""
        return abs((across + .5 * (which % 2)) % 1 - .5)
    edge = .56 * np.clip(1 - age, 0, 1) ** .7 - beside(number - 1)             # of the one that lies over it
    above = edge > 0
    shine = np.where(above, .55 + .45 * age, .45 * age)
    shadow = np.where(above, 0, np.exp(-np.maximum(-edge, 0) / .13))
    return .86 + .24 * shine - .20 * shadow


def fur(back, belly, dark, mask=None, low=.35, patches=None):
    """Dark along the back and at the feet, light below; mask: the colour around the muzzle; patches: of another colour."""
    def on(beast):
        def paint(c, lies=True):
            """Tufts that stand out are painted one by one, so that nothing lies on them."""
            up, soft = c.normal[..., 2], .16 * (noise(c.place, 7, 1) - .5)
            colour = flat(back, c)
            colour = over(colour, .95 * smooth(.12, -.22, up + soft) * smooth(.10, .35, c.z), belly)
            colour = over(colour, .92 * smooth(.22, .55, up + soft), dark)
            colour = over(colour, .55 * smooth(low, .05, c.z), dark)
            if patches:
                colour = over(colour, smooth(.52, .60, noise(c.place, 3.2, 8)), patches)
            colour = colour * (combed(c) if lies and beast.shag else .90 + .20 * noise(c.place * (1, .5, 1), 16, 2))[..., None]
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
