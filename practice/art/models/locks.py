"""Hair as thick locks. They lie over a close cap, which shows between them, and are combed from a parting or from the crown down to a
hem, where their tips end unevenly."""
from dataclasses import dataclass, replace

import numpy as np

from faces import ROUND, Face, measures, on_head
from headwear import TOP, WIDEST, all_around, falls
from paints import darker, flat, lighter, noise, over, smooth
from pieces import Piece

MIDDLE = np.array((0, .006, 1.690))       # of the skull: hair stands off from there
CROWN = np.array((.010, .060, 1.812))     # where it turns around itself
FACE, EYES = 62, 1.695                    # degrees from the nose to where hair may hang beside it, and from where on it does
SKIN_ENDS = 1.768                         # above it there is only hair
STEPS = 6                                 # rows of a lock


# ---------------------------------------------------------------- ways to comb
# Each tells of a lock, by its share of the way around the head, where it begins, at which angle it ends, and how long it is.

def down_from_crown(comb, share):
    """Near the forehead they are swept away from the parting."""
    angle = 90 + 360 * share
    long = TOP - all_around(comb.hem, np.array([angle % 360]))[0]
    if comb.parting is None:
        return CROWN, angle, long
    beside = (angle - 270 - 600 * comb.parting + 180) % 360 - 180
    front = max(0, -np.sin(np.radians(angle)))
    return CROWN + (np.array((comb.parting, -.080, 1.785)) - CROWN) * front ** .8, \
        angle + comb.aside * np.sign(beside) * np.exp(-(beside / 55) ** 2), long


def around_bald_head(comb, share):
    """For him who has only some left at the sides and behind."""
    angle = 90 + 360 * share
    return on_head(np.array([comb.top + .004]), np.array([angle]))[0], angle, .13


def back_from_forehead(comb, share):
    """From temple to temple, to the nape."""
    aside = 132 * (share - .5)
    start = on_head(all_around(comb.hem, np.array([270 + aside])) + .014, np.array([270 + aside]))[0]
    return start, 90 - .85 * aside, .30


def up_to_tail(comb, share):
    """That is bound high at the back."""
    angle = 90 + 360 * share
    return on_head(all_around(comb.hem, np.array([angle % 360])) + .004, np.array([angle]))[0], 90, 0


@dataclass(frozen=True)
class Comb:
    """hem: how low hair hangs, by the angle; see headwear.all_around()."""
    hem: tuple
    way: callable = down_from_crown
    locks: int = 12                       # around the head
    wide: float = .86                     # all of them together
    thick: float = .016
    parting: float = None                 # how far to the left it reaches the forehead; None: all starts at the crown
    ragged: float = .020                  # how much lower than the hem the lowest tips are
    curl: float = .010                    # how far locks bend aside on their way
    over: float = 0.0                     # how much they rather go over the top than around the head
    bow: float = 0.0                      # how far those beside the face bend back, for the eyes
    aside: float = 0.0                    # degrees by which they sweep away from the parting at the forehead
    lies: float = WIDEST                  # below that height it hangs straight down
    flick: float = .004                   # how far tips stand off
    top: float = TOP                      # above it one is bald
    ends: float = 0.0                     # where all locks end, instead of at the hem
    covered: bool = False                 # by a cloth, from the temples on
    loose: tuple = ()                     # strands that have escaped: from the hem at an angle to another angle and height


# ---------------------------------------------------------------- locks

def combed(who, comb):
    """The cap and all locks. Those of each side share their texture."""
    parts, luck = [], np.random.RandomState(comb.locks)
    wide = comb.wide / comb.locks / 2

    def grow(root, angle, height, wide, thick, bend):
        points, out = course(root, angle, height, comb, bend)
        parts.append(Piece(lock(points, out, wide, thick, comb.flick), strands(who.hair), falls, closed=False, detail=2.5))

    for layer in (0, 1):
        for i in range(comb.locks):
            share = (i + .5 * layer + .2 * luck.uniform(-1, 1)) / comb.locks
            root, angle, long = comb.way(comb, share)
            if layer and long < .12 or comb.covered and np.sin(np.radians(angle)) > -.2:
                continue
            low = comb.ends or all_around(comb.hem, np.array([angle % 360]))[0]
            if low > comb.top - .015:
                continue
            height = low + long * luck.uniform(.30, .42) if layer else low - comb.ragged * luck.uniform(0, 1)
            angle = beside_face(angle, height)
            near_face = smooth(80, FACE, abs((angle - 90) % 360 - 180)) * (height < EYES)
            grow(root, angle, height, wide, comb.thick * (1 + .30 * layer),
                 comb.curl * luck.uniform(-1, 1) + comb.bow * near_face * np.cos(np.radians(angle)))
    for start, angle, height in comb.loose:
        low = all_around(comb.hem, np.array([start]))
        grow(on_head(low + .024, np.array([start]))[0], angle, height, .011, .012, .006)
    return [cap(who, comb)] + sharing(parts)


def beside_face(angle, height):
    """Long locks leave the eyes free."""
    from_nose = (angle - 90) % 360 - 180
    return angle if height > EYES or abs(from_nose) > FACE else 270 + np.copysign(FACE, from_nose)


def skin_there(ways):
    """The points of the skull that lie in these directions from its middle."""
    ways = ways / np.linalg.norm(ways, axis=1)[:, None]
    near, far = np.full(len(ways), .02), np.full(len(ways), .25)
    for _ in range(16):
        half = (near + far) / 2
        x, y, z = (MIDDLE + ways * half[:, None]).T
        wide, front, behind = measures(z, Face())
        inside = (abs(x) / wide) ** (2 / ROUND) + (abs(y - .004) / np.where(y < .004, front, behind)) ** (2 / ROUND) < 1
        inside &= z < TOP
        near, far = np.where(inside, half, near), np.where(inside, far, half)
    return MIDDLE + ways * near[:, None]


def course(root, angle, height, comb, bend):
    """Over the skull and, below its widest part, straight down. Answers points on the skin and the way out from there."""
    turns = on_head(np.array([max(height, comb.lies)]), np.array([angle]))[0] - MIDDLE
    start, share = root - MIDDLE, np.linspace(0, 1, 24)[:, None]
    start, turns = start / np.linalg.norm(start), turns / np.linalg.norm(turns)
    across = np.cross(start, turns)
    ways = start * (1 - share) + turns * share + (across * bend / .1 + (0, 0, comb.over)) * np.sin(np.pi * share)
    points = skin_there(ways)
    out = points - MIDDLE
    out[:, 2] *= smooth(1.66, 1.73, points[:, 2])
    if height < comb.lies:
        down = np.linspace(0, comb.lies - height, 13)[1:]
        hangs = points[-1] + out[-1] / np.linalg.norm(out[-1]) * (.05 * down - .45 * down ** 2)[:, None] - down[:, None] * (0, 0, 1)
        hangs += np.cross(out[-1], (0, 0, 1)) * (bend * np.sin(down * 22) / .1)[:, None]
        points, out = np.concatenate([points, hangs]), np.concatenate([out, np.repeat(out[-1:], len(hangs), 0)])
    steps = np.linalg.norm(np.diff(points, axis=0), axis=1) * np.where(points[1:, 2] < comb.lies, .40, 1)  # denser where it bends
    far = np.concatenate([[0], np.cumsum(steps)])
    at = np.linspace(0, far[-1], STEPS)
    evenly = lambda values: np.stack([np.interp(at, far, column) for column in values.T], -1)
    points, out = evenly(points), evenly(out)
    return points, out / np.linalg.norm(out, axis=1)[:, None]


def lock(points, out, wide, thick, flick):
    """Its ridge lies outside, both edges in the cap."""
    share = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(points, axis=0), axis=1))])
    share /= share[-1]
    wide = wide * np.interp(share, (0, .20, .50, .80, 1), (.66, 1, 1, .72, .03))[:, None]
    high = thick * np.interp(share, (0, .2, .8, 1), (.3, .95, 1, .55))[:, None] + flick * share[:, None] ** 3
    side = np.cross(np.gradient(points, axis=0), out)
    side = side / np.linalg.norm(side, axis=1)[:, None] * wide
    sinks = .80 * thick * np.interp(share, (0, .6, 1), (1, 1, 0))[:, None]     # its tip is as thin as it is narrow
    edge = points + out * (high - sinks - wide ** 2 / .22)                     # the head is round below it
    return np.stack([edge - side, points + out * high, edge + side], 1)


def cap(who, comb):
    """It ends before the locks do."""
    angles = np.linspace(90, 450, 22)
    low = all_around(comb.hem, angles % 360)
    low = np.minimum(low + .10 * smooth(.12, .40, TOP - low) + .007, min(SKIN_ENDS, comb.top))
    rows = []
    for height, off in ((low, -.5), (low, .8), ((np.maximum(low, 1.738) + low) / 2, 1), (1.738, 1), (1.774, 1), (1.803, 1), (TOP, .8)):
        height = np.minimum(np.maximum(height, low), comb.top)                 # rows are dense where the head is round
        points = on_head(np.maximum(height, comb.lies), angles, max(.007, .5 * comb.thick) * np.where(low < comb.top, off, -1))
        points[:, 2] = height
        rows.append(points)
    if comb.top < TOP:
        rows[-1] = on_head(np.full(len(angles), comb.top + .006), angles, -.004)
    else:
        rows[-1] = np.broadcast_to(rows[-1].mean(0) + (0, 0, .004), rows[-1].shape)
    return Piece(np.array(rows), under(who.hair), falls, detail=.5)


def sharing(parts):
    """A piece's texture is turned over on those that share it: so the first one on each side serves for the other."""
    on_left = [part.rows[..., 0].mean() > 0 for part in parts]
    first = {side: parts[on_left.index(side)] for side in (True, False)}
    return [part if part is first[side] else replace(part, twin=first[not side]) for part, side in zip(parts, on_left)]


# ---------------------------------------------------------------- paint

def under(colour):
    """In the shadow of the locks above it."""
    return lambda c: flat(colour, c) * (.42 + .50 * noise(c.place * (1, 1, .12), 75, 4))[..., None]


def strands(colour):
    """Light on the ridge and on one side, dark where it goes below its neighbour."""
    def paint(c):
        c.unshaded[:] = .60
        share = c.along / c.along.max()
        fine = noise(np.stack([c.around * 9, c.along * 12, 0 * share], -1), 1, 4)
        painted = flat(colour, c) * (.88 + .36 * fine)[..., None]
        painted = over(painted, .85 * smooth(.26, .04, c.around) + .70 * smooth(.74, .98, c.around), darker(colour, .36))
        lit = np.exp(-((c.around - .42) / .16) ** 2)
        painted = over(painted, .45 * lit * (.5 + .5 * fine), lighter(colour, .30))
        painted = over(painted, .55 * lit * np.exp(-((share - .32 - .12 * fine) / .09) ** 2), lighter(colour, .55))
        painted = over(painted, .45 * smooth(.16, 0, share), darker(colour, .45))
        return over(painted, .25 * smooth(.7, 1, share), lighter(colour, .2))
    return paint
