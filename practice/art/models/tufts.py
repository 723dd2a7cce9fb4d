"""Single locks of fur that grow from a beast's skin in rows, like tiles on a roof: a mane, or soft tufts at its elbows."""
from dataclasses import dataclass, replace
from itertools import product

import numpy as np

from paints import darker, flat, lighter, noise, over, smooth
from pieces import Lit, between, mirrored, other_side

BACKWARDS = (0, 1, -.35)                  # how fur lies on a body
FULL = (.60, 1, .54, .02)                 # how wide a lock is on its way to its tip


@dataclass(frozen=True)
class Tufts:
    """A row of locks."""
    on: str                               # the part from which they grow
    ring: float                           # where on it: counted in its rings
    around: tuple                         # from where to where: 0 is above, or behind a leg; .25 is on the left, or outside
    count: int
    long: float                           # metres of a lock
    wide: float                           # half of its width
    paint: object                         # see lock_of()
    lifts: float = .03                    # metres by which its tip stands off
    way: tuple = BACKWARDS


def dense(grid, times=4):
    """More points between those of a piece."""
    high, wide = grid.shape[:2]
    return between(grid, np.linspace(0, high - 1, times * high), np.linspace(0, wide - 1, times * wide)).reshape(-1, 3)


def grown(rows, parts):
    """parts = {name: Piece}. All locks of one paint share their texture."""
    surfaces = [*parts.values(), *(mirrored(part) for part in parts.values() if is_left(part))]
    skin = [np.concatenate([dense(grid) for grid in grids]) for grids in zip(*((each.rows, each.normals) for each in surfaces))]
    luck, first, locks = np.random.RandomState(5), {}, []
    for tufts in rows:
        part = parts[tufts.on]
        for side, i in product((1, -1) if is_left(part) else (1,), range(tufts.count)):
            share = (i + .5 + .3 * luck.uniform(-1, 1)) / tufts.count
            around = (tufts.around[0] + (tufts.around[1] - tufts.around[0]) * share) % 1
            ring, column = tufts.ring + .2 * luck.uniform(-1, 1), around * (part.rows.shape[1] - 1)
            root = between(part.rows, np.array([ring]), np.array([column]))[0, 0] * (side, 1, 1)
            bones = part.bones if side > 0 else [other_side(bone) for bone in part.bones]
            lock = combed(root, replace(tufts, long=tufts.long * luck.uniform(.75, 1.2)), skin, bones)
            twin = first.setdefault(tufts.paint, lock)
            locks.append(lock if twin is lock else replace(lock, twin=twin))
    return locks


def is_left(part):
    """Then there is another one on the right."""
    return any(bone.endswith('_l') for bone in part.bones)


def combed(root, tufts, skin, bones):
    """Over the skin, along the way that fur lies there; its ridge stands off, and its edges sink into the fur below."""
    places, outs = skin
    points, normals, step = [], [], tufts.long / (len(FULL) - 1)
    for _ in FULL:
        near = np.exp(-((places - root) ** 2).sum(1) / .04 ** 2) + 1e-12
        out = near @ outs
        out /= np.linalg.norm(out)
        above = (places - root) @ out
        near *= np.exp(np.clip(above, -.1, .1) / .015)         # where one part lies in another, the outer one counts
        root = root + out * (near @ above / near.sum())
        points.append(root)
        normals.append(out)
        along = np.array(tufts.way) - out * np.dot(tufts.way, out)
        root = root + step * along / np.linalg.norm(along)
    points, normals = np.array(points), np.array(normals)
    share = np.linspace(0, 1, len(FULL))[:, None]
    points = points + normals * (tufts.lifts * share ** 1.5 - .025 * (share == 0))          # its root lies below the skin
    side = np.cross(np.gradient(points, axis=0), normals)
    side /= np.linalg.norm(side, axis=1)[:, None]
    wide = tufts.wide * np.array(FULL)[:, None]
    ridge = points + normals * .45 * wide
    lit = np.stack([normals - .4 * side, normals, normals + .4 * side], 1)
    return Lit(np.stack([points - side * wide, ridge, points + side * wide], 1), tufts.paint, bones, closed=False, detail=2.5,
                lit=lit / np.linalg.norm(lit, axis=2, keepdims=True))


def lock_of(root, tip):
    """Painted in strands, from one colour to another; its edges lie in the shadow of its neighbours."""
    def paint(c):
        c.unshaded[:] = .8
        share = c.along / (c.along + c.left)
        strands = .5 * (noise(np.stack([c.around * 6, share * 1.6, 0 * share], -1), 1, 4)
                        + noise(np.stack([c.around * 14, share * 2.4, 0 * share], -1), 1, 8))
        colour = over(flat(root, c), smooth(.05, .75, share + .45 * (strands - .5)), tip)
        colour = over(colour, .60 * smooth(.50, .75, strands) * smooth(.1, .4, share), lighter(tip, .35))
        edge = smooth(.24, .02, np.minimum(c.around, 1 - c.around)) * smooth(1, .5, share)
        colour = over(colour, .50 * smooth(.48, .28, strands), root)
        return over(colour, .45 * edge, darker(root, .6))
    return paint
