"""Beasts in soft fur: one body without seams, over which thick fur lies in ruffs of locks. wolves.py, boar_and_bear.py and
animals.py have their measures; beasts.py tells what those mean."""
import math
from dataclasses import dataclass, replace

import numpy as np

from beasts import LENGTHWISE, TRUNK, Beast, claws, hoof, with_teeth
from paints import flat, noise, over, plain, smooth
from pieces import Lit, Piece, both, ended, tube
from rig import unit
from tufts import dense, grown

IVORY = (.97, .95, .87)


# ---------------------------------------------------------------- one body out of many pieces

class Fringe(Piece):
    """Its last row is folded in below its edge, which looks on to where the fur does."""
    @property
    def normals(self):
        seen = Piece(self.rows[:-1], self.paint).normals
        return np.concatenate([seen, seen[-1:]])


def melted(pieces, reach):
    """The same pieces, of which each point looks where all surfaces within reach look together."""
    skins = [(dense(piece.rows), dense(piece.normals)) for piece in pieces]
    made = {}
    for piece, skin in zip(pieces, skins):
        points = piece.rows.reshape(-1, 3)
        sums = piece.normals.reshape(-1, 3)
        for other in skins:
            if other is skin:
                continue
            places, normals = other
            near = np.exp(-((points[:, None] - places[None]) ** 2).sum(2) / (reach * reach))
            sums = sums + near @ normals / np.maximum(near.sum(1), 1e-9)[:, None] * near.max(1)[:, None]
        lit = (sums / np.maximum(np.linalg.norm(sums, axis=1, keepdims=True), 1e-9)).reshape(piece.rows.shape)
        twin = made[id(piece.twin)] if piece.twin else None
        made[id(piece)] = Lit(**vars(piece) | {'twin': twin}, lit=lit)
    return list(made.values())


# ---------------------------------------------------------------- shape

@dataclass(frozen=True)
class Ruff:
    """Thick fur that grows backwards, and ends in soft locks."""
    rings: list                           # (y, z, half width, half height), the last one below the skin
    locks: int
    long: float                           # metres of a lock
    roots: float                          # how much of it keeps the coat's colours
    bones: list
    points: int = 4                       # around each lock: with more of them it is rounder
    detail: float = 1                     # how much of the texture it gets


def furred(beast):
    """All of its pieces."""
    coat = beast.fur(beast)
    rings = lambda rows: [((0, y, z), wide, high) for y, z, wide, high in rows]
    trunk = beast.body[:-3] if len(beast.ruffs) > 1 else beast.body                            # the rest lies below a ruff
    parts = {'trunk': tube(ended(rings(trunk), after=False), coat, TRUNK, 14, **LENGTHWISE),
             'head': tube(ended(rings(beast.head)), face(beast, coat), ['head'], 14, .94, detail=2.0, **LENGTHWISE),
             'tail': tail(beast, coat)}
    parts |= {name: ruff(fur, beast.tips(coat, fur.roots)) for name, fur in zip(('cheeks', 'collar'), beast.ruffs)}
    soft = list(parts.values())
    soft += [crest(beast.crest, coat)] if beast.crest else []
    sided = []
    for name, (x, *joints), thick, bones, root in beast.legs:
        joints = [np.array((x, *joint)) for joint in joints]
        parts[name] = leg(joints, thick, root, coat, bones)
        sided.append(parts[name])
        sided += foot(beast, joints[-1], thick[-1], coat, bones[-1:])
    left, right = both([ear(beast, coat)])
    hard = [left, torn(right) if beast.torn_ear else right] + jaws(beast, coat) + (beast.extras(beast, coat) if beast.extras else [])
    return melted(soft + both(sided), .07) + hard + grown(beast.tufts, parts)


@dataclass(frozen=True)
class Furred(Beast):
    sculpt: callable = furred
    ruffs: tuple = ()
    tufts: tuple = ()                     # locks that grow out of all this, see tufts.py
    crest: tuple = ()                     # (y, z, metres of a lock) along its back, if hair stands up there
    tips: callable = None                 # from the coat's paint, and a Ruff's roots, to the paint of that Ruff, see tipped()
    muzzle: tuple = (.95, .88, .78)
    mask: tuple = (.08, 0)                # metres behind its eyes where its face begins to have that colour, and where it has it all
    marks: float = 1                      # how much of a dark bridge it has, and of pale brows; without them, its muzzle is pale above, too
    hollow: tuple = (.475, .44, .39)      # inside of its ears
    bares_teeth: bool = False             # its lips are always drawn up
    clawed: bool = False                  # one sees its claws although it bites
    torn_ear: bool = False                # the right one
    scars: tuple = ()                     # on its left cheek, as one sees it from the side: each from (y, z) to (y, z)


def ruff(fur, coat):
    rings, locks, long = fur.rings, fur.locks, fur.long
    ahead, behind = (np.array((0, *ring[:2])) for ring in (rings[0], rings[-2]))
    way = unit(behind - ahead)
    edge = len(rings) - 2
    reach = {edge - 1: .4, edge: 1, edge + 1: .8}              # the locks grow longer than the rings there

    def combed(ring, row, angles):
        around = angles / (2 * math.pi) - .25
        uneven = 1 + .30 * np.sin(7.3 * (np.rint(around * locks) % locks))
        lock = (lock_at(locks, around) * uneven * reach.get(row, 0))[:, None]
        hangs = np.clip(-np.sin(angles), 0, 1)[:, None]        # on the chest
        stands_off = (.14 + .26 * hangs) * (ring - ring.mean(0)) if row >= edge else 0
        return ring + lock * (way * long + stands_off)
    path = [((0, y, z), wide, high, way) for y, z, wide, high in rings]
    return Fringe(**vars(tube(path, coat(locks), fur.bones, fur.points * locks, warp=combed, detail=fur.detail, **LENGTHWISE)))


def crest(spots, coat):
    """Soft bristles along the back, which lean backwards: each rises from one spot, and ends above the next."""
    path, rise = [], []
    for (y, z, long), (behind, low, _) in zip(spots, spots[1:]):
        path += [((0, y, z), .075, .05), ((0, y * .4 + behind * .6, z * .4 + low * .6), .085, .05)]
        long *= 1 + .1 * math.sin(40 * y)                      # no two are alike
        rise += [(0, .55 * long), (.9 * long, .72 * long)]
    path.append(((0, behind, low), .04, .03))

    def combed(ring, row, angles):
        back, up = rise[row - 1] if 0 < row <= len(rise) else (0, 0)
        return ring + np.clip(np.sin(angles), 0, 1)[:, None] ** 2 * (0, back, up)
    return tube(ended(path), coat, TRUNK, 4, warp=combed, **LENGTHWISE)


def lock_at(locks, around):
    """1 along the middle of each lock of a ruff, and less than 0 between them."""
    return abs(np.cos(math.pi * locks * around)) * 1.6 - .6


def tail(beast, coat):
    path = [((0, y, z), radius, radius) for y, z, radius in beast.tail]
    return tube(ended(path), coat, ['hips', 'tail', 'brush'], 10, **LENGTHWISE)


def leg(joints, thick, root, coat, bones):
    """Full where it leaves the body, slender below, with some more fur behind its joints."""
    a, b, c, d = joints
    inside = a + ((root - 1) * a[0], 0, .08)
    down, behind = (0, 0, -1), np.array((0, .012, 0))
    return tube([(inside - 2 * behind, thick[0] * .6, thick[0] * .70), (a - 2 * behind, thick[0] * .86, thick[0] * 1.08),
                 (a * .45 + b * .55, thick[1] * .94, thick[1] * 1.18), (b + behind, thick[2], thick[2] * 1.25),
                 (b * .62 + c * .38, thick[3], thick[3] * 1.18), (c + behind, thick[4], thick[4] * 1.22),
                 (c * .60 + d * .40, thick[4] * .92, thick[4] * 1.02),
                 (d + (0, .030, .03), thick[4] * 1.1, thick[4] * 1.2, down)], coat, bones, 8)


def foot(beast, toe, thick, coat, bones):
    if beast.hoof:
        return hoof(toe, thick * 1.15, beast.hoof, bones)
    wide, long = beast.paw
    strikes = [] if beast.bites and not beast.clawed else claws(toe + (0, long * -.36, .034), wide, bones, 1.8)
    return [paw(toe, beast.paw, coat, bones)] + strikes


def paw(toe, size, coat, bones):
    """With lines between its toes."""
    wide, long = size

    def paint(c):
        aside, ahead = abs(abs(c.x) - toe[0]) / wide, (toe[1] - c.y) / long
        return over(coat(c), .7 * smooth(.13, .04, abs(aside - .36)) * smooth(.02, .20, ahead), (.20, .16, .16))
    path = [(toe + (0, long * .60, .048), wide * .75, .042), (toe + (0, long * .05, .046), wide, .047),
            (toe + (0, long * -.36, .030), wide * .90, .032)]
    return tube(ended(path), paint, bones, 8, .85, detail=1.3, **LENGTHWISE)


def ear(beast, coat):
    """Pointed when it is long, or else round."""
    x, y, z, long, wide = beast.ears

    def paint(c):
        """Dark behind, and pale in its hollow."""
        hollow = smooth(.45, .80, -c.normal[..., 1]) * smooth(0, .03, c.left)
        return over(coat(c) * .8, .9 * hollow, beast.hollow)
    pointed = [((x, y, z - .04), wide, wide * .50), ((x * 1.12, y + .005, z + long * .45), wide * .78, wide * .36),
               ((x * 1.28, y + .025, z + long), .014, .010)]
    rounded = [((x, y, z - .04), wide * .80, wide * .50), ((x * 1.08, y + .005, z + long * .40), wide, wide * .40),
               ((x * 1.14, y + .015, z + long * .80), wide * .74, wide * .26), ((x * 1.16, y + .020, z + long), wide * .30, wide * .10)]
    return tube(ended(pointed if long > 1.3 * wide else rounded), paint, ['ears'], 6)


def torn(ear):
    """The same without its tip, and with a notch there."""
    rows = ear.rows.copy()
    rows[-2] = .55 * rows[-3] + .45 * rows[-2]
    rows[-1] = .40 * rows[-3].mean(0) + .60 * rows[-2].mean(0)
    return replace(ear, rows=rows)


def jaws(beast, coat):
    """The lower one, with a tongue, and two pairs of fangs unless it has hooves or bares all its teeth."""
    y, z, wide, high = beast.jaw[0]
    path = [((0, y + .10, z + .04), wide * .6, high * .8)] + [((0, y, z), wide, high) for y, z, wide, high in beast.jaw]
    lower = tube(ended(path), with_teeth(beast, coat), ['jaw'], 8, detail=1.2, **LENGTHWISE)
    return [lower] + (bared_teeth(beast) if beast.bares_teeth else [] if beast.hoof else fangs(beast))


def fangs(beast):
    (y, z, wide, high), (low_y, low_z, low_wide, _) = beast.head[-2], beast.jaw[-2]
    fang = lambda root, tip, thick, bone: tube([(root, thick), (tip, .001)], plain(IVORY), [bone], 4)
    return both([fang((wide * .74, y + .02, z - high * .45), (wide * .78, y + .010, z - high * .55 - .060), .016, 'head'),
                 fang((low_wide * .7, low_y - .01, low_z + .01), (low_wide * .75, low_y - .015, low_z + .055), .012, 'jaw')])


def bared_teeth(beast):
    """Pointed ones along both jaws, between lips that are drawn up, and a dark throat behind them."""
    (back, low, wide, _), (ahead, below, slim, _) = beast.jaw[0], beast.jaw[-2]
    (tip, up, narrow, tall), (_, cheek, broad, high) = beast.head[-2], beast.head[4]
    throat, palate = back - .05, cheek - .7 * high
    moves = lambda points: {'head': points[:, 2] > palate - .01, 'jaw': points[:, 2] <= palate - .01}
    gullet = Piece(np.array([[(.01, y, z) for y in (throat - .16, throat, throat + .10)] for z in (low, palate)]),
                   plain((.30, .06, .07)), moves, closed=False, detail=.3)
    return both([gullet,
                 teeth_between((narrow * .80, tip - .01, up - tall * .72), (broad * .98, throat, palate), -.060, 'head'),
                 teeth_between((slim * .90, ahead + .01, below + .010), (wide * .92, throat - .01, low + .026), .045, 'jaw')])


def teeth_between(front, behind, long, bone, count=4):
    """The first one is a fang. long: metres of the others, upwards, or downwards if it is negative."""
    share = np.linspace(0, 1, 2 * count + 1)[:, None]
    roots = np.array(front) * (1 - share) + np.array(behind) * share
    pointed = .1 + np.arange(2 * count + 1)[:, None] % 2 * np.where(share < 1 / count, 1.6, 1.1 - .4 * share)
    tips, lips = roots + pointed * (0, 0, long), roots - (.012, 0, .3 * long)
    upper = long < 0

    def paint(c):
        c.unshaded[:] = .9
        return over(flat(IVORY, c), smooth(.020, .010, c.left if upper else c.along), (.55, .16, .17))
    return Piece(np.array([tips, lips] if upper else [lips, tips]), paint, [bone], closed=False, detail=1.5)


# ---------------------------------------------------------------- paint

def brushed(place, falls):
    """Soft strokes that follow the fur: backwards, and down where it falls. From 0 to 1."""
    back = place @ np.array(((1, 0, 0), (0, .92, -.40), (0, .40, .92)))
    strokes = lambda long, wide, seed: (noise(back * (wide, long, wide), 1, seed) * (1 - falls)
                                        + noise(place * (wide, wide, long), 1, seed + 1) * falls)
    return .55 * strokes(4, 24, 2) + .45 * strokes(7, 48, 5)


def clumped(place, falls):
    """Painted tufts in rows, each in the shadow of the pointed ones above it. From 0 to 1."""
    x, y, z = np.moveaxis(place + .07 * np.stack([noise(place, 9, seed) for seed in (3, 4, 5)], -1), 2, 0)
    down = 6.5 * ((.92 * y - .40 * z) * (1 - falls) - z * falls)
    row = np.floor(down)
    aside = 10 * ((.40 * y + .92 * z) * (1 - falls) + y * falls + abs(x)) + .5 * row
    part = down - row + 1.5 * abs(aside - np.rint(aside))
    return smooth(-.05, .75, np.where(part < 1, part, part - 1))


def coat_of(back, flank, pale, socks=.8, feet=None, broad=1, bold=0):
    """A dark back, warm flanks, and pale below: belly, chest, muzzle and the insides of the legs. socks: how much of that its feet
    have, or of a colour of their own; broad: how wide its strokes are; bold: how much of them are tufts that one sees from afar."""
    def on(beast):
        elbow = beast.front[2][1]

        def paint(c):
            (_, ahead, up), legs = np.moveaxis(c.normal * (1, -1, 1), 2, 0), smooth(elbow + .14, elbow - .06, c.z) * (c.y < .62)
            strokes = brushed(c.place / broad, legs)
            if bold:
                tufts = bold * (1 - .5 * legs)
                strokes = strokes * (1 - tufts) + clumped(c.place, legs) * tufts
            ragged = .55 * (strokes - .5)                      # colours meet in strokes, too
            belly = .95 * smooth(.05, -.45, up + ragged) * (1 - legs)
            chest = .90 * smooth(.45, .85, ahead + ragged) * (c.y < -.30) * (1 - legs)
            inside = .85 * smooth(0, .6, -np.sign(c.x) * c.normal[..., 0] * legs)
            colour = flat(flank, c)
            for share in (belly, chest, inside):
                colour = over(colour, share, pale)
            colour = over(colour, socks * smooth(elbow - .06, .12, c.z + .3 * ragged) * legs, feet or pale)
            colour = over(colour, .95 * smooth(.10, .55, up + ragged) * smooth(elbow + .02, elbow + .14, c.z), back)
            colour = over(colour, .90 * smooth(.92, 1.04, c.y + .2 * ragged), back)           # the end of its tail
            return colour * (1 + (.52 + .40 * bold) * (strokes - .5))[..., None]
        return paint
    return on


def tipped(tips, back=.15):
    """For manes: the coat's colours at its roots, and others towards the locks' ends. back: how much of that there is above."""
    def on(coat, roots):
        def of(locks):
            def paint(c):
                part, turn = c.along / (c.along + c.left), 2 * math.pi * c.around
                around = lambda fine: np.stack([np.cos(turn) * fine, np.sin(turn) * fine, part * 1.5], -1)
                strands = .5 * (noise(around(6), 1, 5) + noise(around(13), 1, 5))
                share = .9 * smooth(roots - .3, roots + .5, part + .7 * (strands - .5))
                share = share * (1 - (1 - back) * smooth(.1, .6, c.normal[..., 2]))
                gaps = smooth(.35, -.5, lock_at(locks, c.around + .012 * np.sin(part * 9))) * smooth(.05, .5, part)
                folded = smooth(.85, .92, part)                # in below the edge
                light = (.80 + .44 * strands) * (1 - .30 * gaps) * (1 - .5 * folded)
                return over(coat(c), share, np.array(tips)) * light[..., None]
            return paint
        return of
    return on


def face(beast, coat):
    def paint(c):
        colour = coat(c)
        for layer in (mask, teeth, scars, eyes):
            colour = layer(beast, c, colour)
        y, z, _, high = beast.head[-1]
        return over(colour, smooth(y + .045, y + .03, c.y) * (c.z > z - high * .6), beast.nose)
    return paint


def mask(beast, c, colour):
    """A pale muzzle and cheeks, and a dark bridge to the nose."""
    y, up = beast.head[3][0], c.normal[..., 2]
    sides, (begins, all_of_it) = smooth(.70, .30, up) if beast.marks else 1, beast.mask
    colour = over(colour, .92 * sides * smooth(y + begins, y + all_of_it, c.y), beast.muzzle)
    return over(colour, beast.marks * .7 * smooth(.055, .022, abs(c.x)) * smooth(.2, .6, up) * (c.y < y + .03), beast.nose)


def teeth(beast, c, colour):
    """The upper ones around the palate, which one sees when the jaws open."""
    down, throat = -c.normal[..., 2], beast.jaw[0][0]
    mouth = smooth(.62, .70, down) * smooth(throat, throat - .03, c.y) * (c.y > beast.head[-1][0] + .03)
    colour = over(colour, mouth, (.50, .15, .16))
    return over(colour, mouth * smooth(.93, .85, down) * (.55 + .45 * (np.sin(c.y * 190) > -.6)), IVORY)


def eyes(beast, c, colour):
    """Bright ones that look ahead, with dark rims; their outer corners are higher, and so are the pale brows."""
    y, z, wide, high = beast.head[3]
    off = (np.stack([abs(c.x), c.y, c.z], -1) - (wide * .72, y - .038, z + high * .30)) / (high * beast.eye_size)
    back = off @ (.55, .83, 0)                                 # along the side of its head
    up = off[..., 2] - .32 * back
    spot = lambda size, long=1.5: np.clip((1 - np.hypot(back / long, up) / size) * 3.5 * size, 0, 1) * (abs(c.x) > wide * .3)
    lid = smooth(.62, .42, up - .12 * back)
    colour = over(colour, beast.marks * .5 * np.exp(-((back + .2) / 1.2) ** 2 - ((up - 1.9) / .5) ** 2), beast.muzzle)
    colour = over(colour, spot(1.42), (.09, .07, .08))
    colour = over(colour, spot(1) * lid, beast.eye)
    c.unshaded[:] = .8 * spot(1.3)
    return over(colour, spot(.46, 1) * lid, (.04, .03, .03))


def scars(beast, c, colour):
    for start, end in beast.scars:
        way, off = np.subtract(end, start), c.place[..., 1:] - start
        part = np.clip(off @ way / (way @ way), 0, 1)
        far = np.linalg.norm(off - part[..., None] * way, axis=2) / np.maximum(.3, np.sin(math.pi * part))
        colour = over(colour, .9 * smooth(.022, .008, far) * (c.x > .02), (.66, .45, .45))
    return colour
