"""The Devils' Tower: what stands in its courts. Fronts look along -y; walls have their better side behind, towards the court."""
import math

import numpy as np

from drowned import STONE, TRIM, Drowned
from structures import PERIOD, ring

HALF = 2.6                                # of a piece of wall
CORNICE = 4.9
FLOOR = ((.06, .8, 5), (.84, 1.35, 10), (1.39, 2.3, 13), (2.34, 3.2, 17), (3.24, 3.6, 25), (3.64, 4.7, 24), (4.74, 5.4, 32))
DARK = (10, 25)                           # the rings of so many slabs


def pier(s, x):
    """It hides where two pieces of wall meet: half a column on the side of the court, and a plain pillar behind."""
    s.upright(x, .10, -.4, .95, 1.30, 1.62, ends=False)
    s.upright(x, .10, .95, 1.12, 1.30, 1.62, TRIM, .88)
    s.upright(x, -.20, 1.0, CORNICE + 1.6, .95, 1.05)
    for low, high, wide, top, look in ((1.0, 4.2, .45, .43, STONE), (4.2, 4.34, .52, .50, TRIM), (4.34, 4.8, .44, .62, TRIM)):
        first = len(s.corners)
        way = np.linspace(-.15, math.pi + .15, 8)
        for t, u in zip(way, way[1:]):
            at = lambda angle, r, z: (x + r * math.cos(angle), .42 + r * math.sin(angle), z)
            s.face((at(t, wide, low), at(u, wide, low), at(u, top, high), at(t, top, high)), look, wide * t)
        s.round.append((4 * first, 4 * len(s.corners), (x, .42)))


def crowned(s, talls):
    """A foot below, and above a cornice with what is left of the battlements."""
    s.upright(0, 0, -.2, .76, 2 * HALF, 1.36, ends=False)
    s.upright(0, 0, .76, .90, 2 * HALF, 1.36, TRIM, .95)
    s.box((-HALF, 0, CORNICE), (HALF, 0, CORNICE), 1.44, .22, TRIM, ends=False)
    for x in np.arange(-1.8, 2.3, .7):                         # corbels: their backs are in the wall
        low, high, near, far = CORNICE - .40, CORNICE - .11, .45, .65
        for a, b in (((x + .13, far), (x - .13, far)), ((x + .13, near), (x + .13, far)), ((x - .13, far), (x - .13, near))):
            s.face(((*a, low), (*b, low), (*b, high), (*a, high)), TRIM)
    for i, tall in enumerate(talls):
        s.upright(-1.72 + .75 * i, 0, CORNICE + .1, CORNICE + .1 + tall, .75, .9)
    pier(s, -HALF)


def tower_wall():
    """Five metres of a fortress that nobody mends any more."""
    s = Drowned(41, around_court=True)
    s.upright(0, 0, .7, CORNICE, 2 * HALF, 1.0, ends=False)
    crowned(s, (1.2, .5, 1.15, .8, .3, 1.2))
    return s


def tower_arch():
    """The same with a blind arch on the side of the court."""
    s = Drowned(46, around_court=True)
    half, spring, foot, back = 1.30, 2.45, .85, .12
    at = lambda x, z, y=.5: (-x, y, z)                         # seen from the court, x runs to the right
    s.face(((-HALF, -.5, 0), (HALF, -.5, 0), (HALF, -.5, CORNICE), (-HALF, -.5, CORNICE)), STONE)
    s.face((at(-half, foot, back), at(half, foot, back), at(half, 4.5, back), at(-half, 4.5, back)), STONE)
    arch = [(half * math.cos(t), spring + 1.9 * math.sin(t) ** .85) for t in np.linspace(0, math.pi, 9)]
    for left, right in ((-HALF, -half), (half, HALF)):
        s.face((at(left, foot), at(right, foot), at(right, CORNICE), at(left, CORNICE)), STONE)
    for (right, high), (left, low) in zip(arch, arch[1:]):
        s.face((at(left, low), at(right, high), at(right, CORNICE), at(left, CORNICE)), STONE)
        s.box(at(right, high, .33), at(left, low, .33), .46, .26, TRIM, ends=False)
    for x in (-half, half):
        s.upright(x, .33, foot - .2, spring, .26, .46, TRIM, ends=False)
    crowned(s, (.8, 1.25, .4, .9, 1.2, .6))
    return s


def gate_tower():
    """Two of them stand beside each gate, taller than all walls."""
    s = Drowned(42)
    s.upright(0, 0, -.5, 1.0, 2.3, 2.5, ends=False)
    s.upright(0, 0, 1.0, 1.2, 2.3, 2.5, TRIM, .88)
    s.upright(0, 0, 1.0, 6.4, 2.0, 2.2, ends=False)
    s.upright(0, 0, 6.4, 6.7, 2.3, 2.5, TRIM)
    for x, y, tall in ((-.78, -.85, 1.0), (.78, -.85, .5), (-.78, .85, .35), (.78, .85, 1.1)):
        s.upright(x, y, 6.7, 6.7 + tall, .62, .70)
    for side in (-1, 1):
        s.face([(-side * x, side * 1.14, z) for x, z in ((-.42, 2.3), (.42, 2.3), (.42, 5.6), (-.42, 5.6))], 'old banner', 0)
        s.upright(0, side * 1.14, 5.58, 5.68, 1.05, .08, 'iron')
    return s


def tower_gate():
    """Hangs between two towers, with its grille drawn up."""
    s = Drowned(45)
    s.box((-2.4, 0, 5.4), (2.4, 0, 5.4), 1.5, 1.3, STONE)
    arch = [(2.3 * math.cos(t), 4.1 + .75 * math.sin(t)) for t in np.linspace(0, math.pi, 8)]
    for a, b in zip(arch, arch[1:]):
        s.box((a[0], 0, a[1]), (b[0], 0, b[1]), 1.7, .34, TRIM)
    s.box((-2.4, 0, 6.15), (2.4, 0, 6.15), 1.8, .2, TRIM)
    for x, tall in ((-1.8, .8), (-.6, .35), (.6, .8), (1.8, .6)):
        s.upright(x, 0, 6.2, 6.2 + tall, .7, .8)
    for x in np.linspace(-1.8, 1.8, 7):
        s.upright(x, 0, 3.55, 4.9, .09, .09, 'iron')
    s.box((-2.0, 0, 4.05), (2.0, 0, 4.05), .07, .08, 'iron')
    return s


def slab(s, corners, thick, look, heave=(0, 0, 0), middle=None):
    """Flat corners, counter-clockwise from above: the first two lie at its outer edge. Frost or roots have lifted it by heave[0],
    and its far sides to x and y by the others. Parts of one slab share its middle."""
    middle = np.mean(corners, 0) if middle is None else middle
    lifted = [np.array((*p, thick + heave[0] + np.dot(np.subtract(p, middle), heave[1:]))) for p in corners]
    s.face(lifted, look)
    if any(heave):
        for a, b in zip(lifted, np.roll(lifted, -1, 0)):
            if min(a[2], b[2]) > .05:                          # lower edges hardly show
                s.face((a * (1, 1, 0), b * (1, 1, 0), b, a), look, high=.4)


def tower_floor():
    """Rings of worn slabs in the middle of a court, a finger high, with moss between them. Some have cracked, some were heaved
    up, and some have sunk."""
    s = Drowned(47)
    for near, far in ((.05, 1.6), (1.6, 3.6), (3.6, 5.5)):     # the moss below
        far, near = (ring((0, 0), radius, 20, .012) for radius in (far, near))
        for a, b, c, d in zip(far, np.roll(far, -1, 0), np.roll(near, -1, 0), near):
            s.face((a, b, c, d), 'drowned moss')
    for near, far, slabs in FLOOR:
        turn, each = s.luck.random(), math.tau / slabs
        for i in range(slabs):
            worn, fate = s.luck.random() if far > 2 else 1, s.luck.random() if far > 2.4 else 1
            look = STONE if slabs in DARK else TRIM if worn < .18 else 'drowned slab'
            high, gap = .018 if fate < .07 else s.luck.uniform(.026, .040), .025 / (near + far)
            at = lambda t, r: (r * math.cos(t + turn), r * math.sin(t + turn))
            start, end = i * each + gap, (i + 1) * each - gap
            if .07 <= fate < .36:
                tilt = lambda most: s.luck.uniform(-most, most)
                crack = start + (end - start) * s.luck.uniform(.35, .65)
                parts = ((start, crack - .5 * gap), (crack + gap, end)) if fate < .24 else ((start, end),)
                for t, u in parts:
                    slant = s.luck.uniform(-.25, .25) * (far - near) / far * (len(parts) > 1)
                    slab(s, (at(t, far), at(u, far), at(u + slant * (u == parts[0][1]), near), at(t + slant * (t != start), near)), high,
                         look, (s.luck.uniform(.02, .05), tilt(.07), tilt(.07)))
                continue
            cuts = np.linspace(start, end, 2 + (each > .3) + (each > .6))
            shift = s.luck.random() * PERIOD
            for t, u in zip(cuts, cuts[1:]):
                s.face([(*p, high) for p in (at(t, far), at(u, far), at(u, near), at(t, near))], look, shift + far * t)
    return s


def moss_bed(s, wide, deep):
    """An oval hump of moss in rows, so that its blades all lie one way."""
    rows, columns = np.linspace(-.98, .98, 8), np.linspace(-1, 1, 6)
    def at(column, row):
        x = column * math.sqrt(1 - row * row)
        return x * wide, row * deep, .09 * (1 - x * x - row * row) - .02
    for low, high in zip(rows, rows[1:]):
        shift = s.luck.random() * PERIOD
        for left, right in zip(columns, columns[1:]):
            s.face((at(left, low), at(right, low), at(right, high), at(left, high)), 'drowned moss', shift + left * wide)


def heaved_slabs():
    """Flagstones that roots and water have lifted out of the setts; one stands on its edge."""
    s = Drowned(53)
    moss_bed(s, 1.9, 1.5)
    for x, y, wide, deep, turn, heave in ((-.85, .30, 1.15, .95, 12, (.06, .05, -.12)), (.42, .42, 1.10, .90, -7, (.10, .16, .05)),
                                          (-.25, -.62, 1.20, .80, 5, (.04, -.06, .10)), (1.15, -.42, .85, .85, 24, (.07, -.15, .08)),
                                          (-1.45, -.55, .70, .60, -20, (.03, .10, .04)), (1.55, .55, .55, .62, 40, (.02, .0, .12))):
        c, d = math.cos(math.radians(turn)), math.sin(math.radians(turn))
        broken = s.luck.uniform(.25, .75)                      # a corner has come off
        outline = ((-.5, -.5), (.5, -.5), (.5, broken - .5), (broken - .5, .5), (-.5, .5))
        points = [(x + c * u * wide - d * v * deep, y + d * u * wide + c * v * deep) for u, v in outline]
        slab(s, [points[i] for i in (0, 1, 2, 3)], .05, 'drowned slab', heave, (x, y))
        slab(s, [points[i] for i in (0, 3, 4, 4)], .05, 'drowned slab', heave, (x, y))
    rubble(s, 6, 1.8, 1.3, .20)
    return s


def tower_step():
    """One worn step as wide as a gate. It reaches to the next, and climbs a little towards it, as the ground below does."""
    s = Drowned(54)
    s.sunk = .44
    near, far, climbs, worn = -.34, .38, .05, .08            # a worn edge slants, and so catches light from above
    cuts = (-2.15, -.95, .20, 1.30, 2.15)
    for a, b in zip(cuts, cuts[1:]):
        top, front = .47 + s.luck.uniform(-.01, .01), near + s.luck.uniform(-.02, .02)
        at = lambda x, y, z: (x + (.008 if x == a else -.008), y, z)
        s.face((at(a, front - worn, .2), at(b, front - worn, .2), at(b, front, top), at(a, front, top)), 'drowned slab')
        s.face((at(a, front, top), at(b, front, top), at(b, far, top + climbs), at(a, far, top + climbs)), 'drowned slab')
    return s


def candles(s, places):
    """Each as (x, y, height of the wax): some have burnt low."""
    for x, y, tall in places:
        s.turned((x, y, 0), [(.060, 0), (.040, tall), (.01, tall)], 'linen', 4)
        s.turned((x, y, tall), [(.022, .02), (.004, .11)], 'lamplight', 3)


def tower_candles():
    """Somebody lights them for those who didn't come back."""
    s = Drowned(55)
    candles(s, ((0, 0, .30), (.13, .07, .16), (-.12, .09, .21), (.05, -.13, .09), (-.16, -.08, .11), (.24, -.05, .07)))
    return s


def wall_brazier():
    """A basket of coals on the wall behind it, higher than heads."""
    s = Drowned(57)
    s.box((0, .55, 2.15), (0, .0, 2.15), .06, .07, 'iron')
    s.box((0, .50, 1.75), (0, .08, 2.12), .05, .05, 'iron', ends=False)
    s.turned((0, 0, 2.10), [(.05, 0), (.16, .06), (.23, .26), (.20, .26), (.12, .20)], 'iron', 7)
    s.turned((0, 0, 2.10), [(.19, .20), (.10, .28), (.02, .30)], 'hot coals', 6)
    return s


def fallen_banner():
    """Torn off, with its pole; it lies in folds over the stones."""
    s, rows, columns = Drowned(56), 9, 5
    def at(i, j):
        u, v = i / rows, j / columns - .5
        torn = 1 if i < rows else 1 - .12 * (j * 7 % 3)
        fold = .05 * math.sin(u * 17 + 3 * v) + .035 * math.sin(u * 7 - 9 * v)
        return np.array((2.3 * u * torn - 1.1, 1.0 * v * (1 + .15 * math.sin(5 * u)) + .22 * math.sin(3.2 * u),
                         .075 + fold * min(1, 3 * u)))
    for i in range(rows):
        for j in range(columns):
            s.corners.append([at(i + 1, j), at(i + 1, j + 1), at(i, j + 1), at(i, j)])
            part = lambda a, b: (.84 * b / columns, a / rows)
            s.places.append([part(rows - i - 1, j), part(rows - i - 1, j + 1), part(rows - i, j + 1), part(rows - i, j)])
            s.looks.append('old banner')
    s.box((-1.16, -.85, .10), (-1.02, .80, .05), .06, .06, 'old timber')
    return s


def column(s, drums, wide=.52):
    """Of drums that have shifted a little."""
    s.upright(0, 0, -.4, .35, 1.5, 1.5)
    s.upright(0, 0, .35, .5, 1.5, 1.5, TRIM, .8)
    high = .5
    for i in range(drums):
        tall = s.luck.uniform(.85, 1.1)
        place = (s.luck.uniform(-.03, .03), s.luck.uniform(-.03, .03), high)
        s.turned(place, [(wide, 0), (wide, tall - .05), (wide - .05, tall)], 'drowned slab', 10, s.luck.random())
        high, wide = high + tall, wide * .985
    return high, wide


def tower_column():
    """It carried a roof once."""
    s = Drowned(48)
    high, wide = column(s, 5)
    s.turned((0, 0, high), [(wide, 0), (wide + .10, .10), (wide + .02, .16), (wide + .34, .55), (.02, .56)], TRIM, 10)
    s.upright(0, 0, high + .52, high + .80, 1.7, 1.7, TRIM)
    s.upright(.25, .1, high + .8, high + 1.5, 1.0, .9, taper=.7)
    return s


def tower_ruin():
    """What is left of a column, and what fell from it."""
    s = Drowned(49)
    high, wide = column(s, 1)
    s.turned((0, 0, high), [(wide, 0), (wide * .7, .35), (.1, .5), (.02, .5)], 'drowned slab', 7)
    for x, y, turn in ((1.35, -.35, 25), (.9, 1.25, 130)):
        c, d = math.cos(math.radians(turn)) * .45, math.sin(math.radians(turn)) * .45
        rim = [np.array((-d * math.cos(t) * 1.05, c * math.cos(t) * 1.05, .46 * math.sin(t) + .38))
               for t in np.linspace(0, math.tau, 11)]
        at = lambda p, end: (x + p[0] + end * c, y + p[1] + end * d, p[2])
        for a, b in zip(rim, rim[1:]):
            s.face((at(a, -1), at(b, -1), at(b, 1), at(a, 1)), 'drowned slab', high=.8)
        for end in (-1, 1):
            for a, b in zip(rim, rim[1:]):
                middle = at((0, 0, .38), end)
                s.face((*(at(p, end) for p in (a, b)[::end]), middle, middle), 'drowned slab', high=.5)
    rubble(s, 12, 1.7)
    return s


def rubble(s, count, wide, deep=None, largest=.42):
    for _ in range(count):
        x, y = s.luck.uniform(-wide, wide), s.luck.uniform(-(deep or wide), deep or wide)
        size, turn = s.luck.uniform(.12, largest), s.luck.uniform(0, math.pi)
        c, d = math.cos(turn) * size * .7, math.sin(turn) * size * .7
        s.box((x - c, y - d, size * .3), (x + c, y + d, size * s.luck.uniform(.2, .55)), size, size * .8, TRIM,
              taper=s.luck.uniform(.7, 1))


def tower_rubble():
    """Fallen from a wall, at whose foot it lies."""
    s = Drowned(50)
    s.turned((0, 0, -.1), [(1.5, 0), (1.0, .30), (.4, .50), (.02, .54)], 'drowned moss', 9)
    s.corners = [[np.multiply(p, (1, .62, 1)) for p in face] for face in s.corners]
    rubble(s, 9, 1.4, .7)
    for x, y, z, turn in ((-.4, .05, .45, 12), (.45, -.15, .38, -25), (.05, .35, .62, 40)):
        c, d = math.cos(math.radians(turn)) * .42, math.sin(math.radians(turn)) * .42
        s.box((x - c, y - d, z - .08), (x + c, y + d, z + .10), .5, .42, TRIM)
    return s


def tower_treasure():
    """What lies around the chest: coins, cups and candles."""
    s = Drowned(51)
    for x, y, wide, tall in ((-1.15, .05, .75, .42), (1.20, .0, .85, .50), (0, .55, 1.2, .45), (-1.8, -.25, .35, .14),
                             (1.95, -.3, .4, .16), (-.85, -.42, .3, .1)):
        s.turned((x, y, -.02), [(wide, 0), (wide * .75, tall * .40), (wide * .36, tall * .82), (.02, tall)], 'coins', 9, x)
    for _ in range(14):
        x, y = s.luck.choice((-1, 1)) * s.luck.uniform(.7, 2.5), s.luck.uniform(-.9, .3)
        s.turned((x, y, 0), [(.05, .012), (.01, .02)], 'coins', 4)
    for x, y, z, size in ((-1.2, -.28, .22, 1.0), (1.55, -.30, .20, 1.2), (.95, .15, .45, .9)):
        cup = ((.07, 0), (.02, .05), (.08, .16), (.09, .27), (.01, .20))
        s.turned((x, y, z), [(radius * size, high * size) for radius, high in cup], 'coins', 6)
    candles(s, [((-1, 1)[i % 2] * (1.75 + .17 * (i // 2)), .30 - .13 * (i * 5 % 7), s.luck.uniform(.10, .34)) for i in range(11)])
    return s


TOWER = {thing.__name__: thing for thing in (tower_wall, tower_arch, gate_tower, tower_gate, tower_floor, tower_step,
                                              tower_column, tower_ruin, tower_rubble, tower_treasure, tower_candles, wall_brazier,
                                              heaved_slabs, fallen_banner)}
