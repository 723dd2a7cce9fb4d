"""The Devils' Tower: what stands in its courts. Fronts look along -y, and walls are seen from both sides."""
import math
from dataclasses import replace

import numpy as np

from files import path_to
from folk import BANDITS
from classes import figure
from glb import Glb
from paints import noise, over, smooth
from pieces import Model
from rig import Reach, degrees, moved
from structures import PERIOD, Structure, ring

STONE, TRIM = 'drowned stone', 'drowned trim'
COURSE, COURSES = .5, 4                   # of that stone: how high one is, and how many its strip shows
HALF = 2.6                                # of a piece of wall
CORNICE = 4.9


def welded(surface):
    """Corners that lie and look alike are one."""
    alike = np.rint(np.column_stack([surface.points * 1000, surface.normals * 40, surface.places * 500]))
    _, first, number = np.unique(alike, axis=0, return_index=True, return_inverse=True)
    number = number.reshape(-1)
    counts = np.bincount(number)[:, None]
    colours = np.stack([np.bincount(number, channel) for channel in surface.colours.T], 1) / counts
    return replace(surface, points=surface.points[first], normals=surface.normals[first], places=surface.places[first],
                   triangles=number[surface.triangles], colours=colours)


def let_look_in(wall):
    """The client leaves a wall out while it stands between the eye and the character. For that the opacity of each corner tells
    how far its normal has to be turned to point across the wall: see oggetto_kalvo.glsl."""
    level = np.hypot(*wall.normals[:, :2].T) < .1
    wall.normals[level, 1] = .12                               # so that these point somewhere, too
    x, y, _ = wall.normals.T
    turn = np.rint(np.degrees(-math.pi / 2 - np.arctan2(-y, x))) + 180
    wall.colours = np.column_stack([wall.colours, .45 * (turn % 360) / 360])


class Drowned(Structure):
    """Water once stood in here: stones are dark and green at their feet, and it still runs down from above."""

    def __init__(self, seed, around_court=False):
        super().__init__(seed)
        self.around_court = around_court
        self.seed, self.round = seed, []                       # of round things: their first and last face, and their middle

    def face(self, points, look, shift=None, low=0.0, high=1.0):
        heights = [point[2] for point in points]
        if look == STONE and max(heights) < 1.2 and np.ptp(heights) > .4:
            return super().face(points, 'drowned foot', shift, low, high)
        if look != STONE:
            return super().face(points, look, shift, low, high)
        a, b, c, d = (np.array(p, float) for p in points)
        rise, width = max(np.linalg.norm(d - a), np.linalg.norm(c - b)), max(np.linalg.norm(b - a), np.linalg.norm(c - d))
        shift = self.luck.random() * PERIOD if shift is None else shift
        rows, parts, first = max(1, round(rise / COURSE)), max(1, round(width / 1.1)), 2 * self.luck.randrange(2)
        at = lambda s, t: (a * (1 - s) + b * s) * (1 - t) + (d * (1 - s) + c * s) * t
        for row in range(0, rows, 2):
            end = min(row + 2, rows)
            v0 = (first + row) % COURSES / COURSES
            v1 = v0 + min(end - row, rise / COURSE) / COURSES
            for part in range(parts):
                s0, s1, t0, t1 = part / parts, (part + 1) / parts, row / rows, end / rows
                self.corners.append([at(s0, t0), at(s1, t0), at(s1, t1), at(s0, t1)])
                u0, u1 = shift + s0 * width, shift + s1 * width
                self.places.append([(u0, v0), (u1, v0), (u1, v1), (u0, v1)])
                self.looks.append(look)

    def write(self, file, quality=60):
        super().write(file, quality)

    def turned(self, middle, profile, look, sides=12, turn=0.0):
        first = len(self.corners)
        super().turned(middle, profile, look, sides, turn)
        self.round.append((4 * first, 4 * len(self.corners), middle[:2]))

    def surface(self, places):
        made = super().surface(places)
        for first, last, middle in self.round:                 # light goes smoothly around them
            outwards, flat = made.points[first:last, :2] - middle, made.normals[first:last]
            outwards /= np.maximum(np.linalg.norm(outwards, axis=1, keepdims=True), 1e-6)
            flat[:, :2] = outwards * np.linalg.norm(flat[:, :2], axis=1, keepdims=True)
        z = made.points[:, 2]
        foot = smooth(1.9, 0, z + 1.4 * (noise(made.points, .8, self.seed) - .5))
        runs = smooth(.50, .75, noise(made.points * (1, 1, .15), 1.1, self.seed + 1))
        wet = np.clip(.75 * foot + .40 * runs, 0, 1)[:, None]
        made.colours[:, :3] *= 1 - wet * (.64, .48, .62)
        if self.around_court:
            let_look_in(made)
        return welded(made)

    def upright(self, x, y, low, high, wide, deep, look=STONE, taper=1.0, ends=True):
        """A block whose courses lie level, as those of a beam on its end would not."""
        ground, top = ([(x + i * wide * size / 2, y + j * deep * size / 2, z) for i, j in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
                       for z, size in ((low, 1), (high, taper)))
        for i in range(4):
            self.face((ground[i], ground[(i + 1) % 4], top[(i + 1) % 4], top[i]), look)
        if ends:
            self.face(top, look, high=.7)

    def proud_stones(self, count, depth):
        """They stand out of a wall, as no two stones have worn alike."""
        for i in range(count):
            long, x = self.luck.uniform(.5, .9), self.luck.uniform(-1.6, 1.7)
            z = COURSE * self.luck.randrange(2, 8) + .25
            self.box((x - long / 2, depth, z), (x + long / 2, depth, z), self.luck.uniform(.08, .16), .45, STONE)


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
    for x in np.arange(-1.8, 2.3, .7):
        s.upright(x, .45, CORNICE - .40, CORNICE - .11, .26, .40, TRIM, ends=False)
    for i, tall in enumerate(talls):
        s.upright(-1.72 + .75 * i, 0, CORNICE + .1, CORNICE + .1 + tall, .75, .9)
    pier(s, -HALF)


def tower_wall():
    """Five metres of a fortress that nobody mends any more."""
    s = Drowned(41, around_court=True)
    s.upright(0, 0, .7, CORNICE, 2 * HALF, 1.0, ends=False)
    s.proud_stones(6, .5)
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


def tower_floor():
    """Rings of worn slabs in the middle of a court, a finger high, with moss between them. Some have cracked."""
    s = Drowned(47)
    edge = ring((0, 0), 5.5, 40, .012)
    for a, b in zip(edge, np.roll(edge, -1, 0)):
        s.face((a, b, b * (.5, .5, 1), a * (.5, .5, 1)), 'drowned moss', high=.4)
        s.face((a * (.5, .5, 1), b * (.5, .5, 1), (0, 0, .012), (0, 0, .012)), 'drowned moss', high=.4)
    for near, far, slabs in ((.06, .8, 5), (.84, 1.35, 10), (1.39, 2.3, 14), (2.34, 3.2, 18), (3.24, 3.6, 30), (3.64, 4.7, 26), (4.74, 5.4, 40)):
        turn, each = s.luck.random(), math.tau / slabs
        for i in range(slabs):
            worn = s.luck.random() if far > 2 else 1
            look = STONE if slabs in (10, 30) else TRIM if worn < .18 else 'drowned slab'
            high, gap = s.luck.uniform(.026, .040), .025 / (near + far)
            cuts = np.linspace(i * each + gap, (i + 1) * each - gap, 2 + (each > .3) + (each > .6)) + turn
            at = lambda t, r: (r * math.cos(t), r * math.sin(t), high)
            shift = s.luck.random() * PERIOD
            for t, u in zip(cuts, cuts[1:]):
                s.face((at(t, far), at(u, far), at(u, near), at(t, near)), look, shift + far * t)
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
        rim = [np.array((-d * math.cos(t) * 1.05, c * math.cos(t) * 1.05, .46 * math.sin(t) + .38)) for t in np.linspace(0, math.tau, 11)]
        for a, b in zip(rim, rim[1:]):
            s.face([(x + p[0] + e * c, y + p[1] + e * d, p[2]) for p, e in ((a, 1), (b, 1), (b, -1), (a, -1))][::-1], 'drowned slab', high=.8)
        for e in (-1, 1):
            for a, b in zip(rim, rim[1:]):
                a, b = (a, b) if e > 0 else (b, a)
                s.face([(x + e * c + p[0], y + e * d + p[1], p[2]) for p in (a, b, (0, 0, .38), (0, 0, .38))], 'drowned slab', high=.5)
    rubble(s, 12, 1.7)
    return s


def rubble(s, count, wide, deep=None):
    for _ in range(count):
        x, y = s.luck.uniform(-wide, wide), s.luck.uniform(-(deep or wide), deep or wide)
        size, turn = s.luck.uniform(.12, .42), s.luck.uniform(0, math.pi)
        c, d = math.cos(turn) * size * .7, math.sin(turn) * size * .7
        s.box((x - c, y - d, size * .3), (x + c, y + d, size * s.luck.uniform(.2, .55)), size, size * .8, TRIM, taper=s.luck.uniform(.7, 1))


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
    for x, y, wide, tall in ((-1.15, .05, .75, .42), (1.20, .0, .85, .50), (0, .55, 1.2, .45), (-1.8, -.25, .35, .14), (1.95, -.3, .4, .16), (-.85, -.42, .3, .1)):
        s.turned((x, y, -.02), [(wide, 0), (wide * .75, tall * .40), (wide * .36, tall * .82), (.02, tall)], 'coins', 10, x)
    for _ in range(22):
        x, y = s.luck.choice((-1, 1)) * s.luck.uniform(.7, 2.5), s.luck.uniform(-.9, .3)
        s.turned((x, y, 0), [(.05, .012), (.01, .02)], 'coins', 4)
    for x, y, z, size in ((-1.2, -.28, .22, 1.0), (1.55, -.30, .20, 1.2), (.95, .15, .45, .9)):
        s.turned((x, y, z), [(.07 * size, 0), (.02 * size, .05 * size), (.08 * size, .16 * size), (.09 * size, .27 * size), (.01, .20 * size)], 'coins', 7)
    for i in range(11):
        side, far = (-1, 1)[i % 2], 1.75 + .17 * (i // 2)
        x, y, tall = side * far, .30 - .13 * (i * 5 % 7), s.luck.uniform(.10, .34)
        s.turned((x, y, 0), [(.05, 0), (.042, tall), (.01, tall)], 'linen', 5)
        s.turned((x, y, tall), [(.022, .02), (.004, .11)], 'lamplight', 4)
    return s


# ---------------------------------------------------------------- the king

def weathered(canvas, colour):
    """Whatever it was painted with is stone now, and moss grows where rain stays."""
    light = colour @ (.35, .45, .20)
    rough = noise(canvas.place, 9, 3)
    stone = np.array((.24, .28, .32)) * (.45 + 1.1 * light ** .8 + .25 * (rough - .5))[..., None]
    stone = over(stone, .5 * smooth(.56, .75, noise(canvas.place * (1, 1, .2), 9, 5)), (.20, .24, .23))
    return over(stone, .7 * smooth(.45, .95, canvas.normal[..., 2] + .8 * (rough - .5)), (.24, .31, .17))


def bent(rig, surface, pose):
    """The surface as it is while the bones are in that pose."""
    places, normals = np.zeros_like(surface.points), np.zeros_like(surface.points)
    for number, (name, bone) in enumerate(rig.bones.items()):
        pull = (surface.weights * (surface.joints == number)).sum(1, keepdims=True)
        place, (w, x, y, z) = rig.standing(pose, name)
        turn = np.array(((1 - 2 * (y * y + z * z), 2 * (x * y - w * z), 2 * (x * z + w * y)),
                         (2 * (x * y + w * z), 1 - 2 * (x * x + z * z), 2 * (y * z - w * x)),
                         (2 * (x * z - w * y), 2 * (y * z + w * x), 1 - 2 * (x * x + y * y))))
        places += pull * (place + (surface.points - bone.start) @ turn.T)
        normals += pull * (surface.normals @ turn.T)
    return places, normals / np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-9)


UNSEEN = {1, 2, 3, *range(5, 18), 18, 23, 24, 56}                # of the king's pieces: below others, or behind his back


def hewn(piece):
    """Of every other row and column: a statue is coarser than who it shows."""
    rows, columns = (np.unique(np.r_[0:count:2, count - 1]) for count in piece.rows.shape[:2])
    return replace(piece, rows=piece.rows[rows][:, columns], twin=None)


def save_king(path):
    """He sits on his throne, twice as tall as in life, leans on his sword and looks down on whoever comes."""
    size, foot, seat = 2.1, .25, .52
    body, pieces = figure(BANDITS['moor_king'].who)
    model = Model([hewn(piece) for i, piece in enumerate(pieces) if i not in UNSEEN])
    picture = model.paint(256, finish=weathered)
    king = model.surface(body.rig)
    turns = {'head': degrees(12), 'neck': degrees(6), 'chest': degrees(4), 'offset': np.array((0, 0, seat - .95))}
    for limb in [Reach('leg' + side, (s * .20, -.42, .10), (0, 0, s * 12), bends=(s * .3, -1, .6)) for side, s in (('_l', 1), ('_r', -1))] \
            + [Reach('arm_r', (-.045, -.52, .98), blade=(0, -.04, -1)), Reach('arm_l', (.055, -.52, 1.02))]:
        body.rig.stretch(turns, limb)
    points, king.normals = bent(body.rig, king, turns)
    king.points = points * size + (0, .1, foot)
    s = Drowned(52)
    s.upright(0, -.3, -.4, foot, 3.4, 2.9)
    s.upright(0, .45, foot, foot + seat * size - .2, 1.7, 1.5)
    s.upright(0, 1.0, foot, 3.3, 1.9, .35)
    for x in (-1, 1):
        s.upright(x * .95, .45, foot, 1.75, .28, 1.4)
        s.upright(x * .95, 1.0, foot, 3.7, .34, .45)
        s.upright(x * .95, 1.0, 3.7, 4.3, .34, .34, taper=.1)
    s.face([(x, .81, z) for x, z in ((-.72, foot + seat * size - .2), (.72, foot + seat * size - .2), (.72, 3.15), (-.72, 3.15))], 'old banner', .84)
    for x in (-1.62, 1.62):
        s.face([(x + i, 1.35, z) for i, z in ((-.42, 1.3), (.42, 1.3), (.42, 4.4), (-.42, 4.4))], 'old banner', 0)
    place, turn = body.rig.standing(turns, 'head')
    for x in (-.034, .034):                                    # embers, where his eyes were
        eye = (place + moved(turn, np.array((x, -.098, 1.665)) - body.rig.bones['head'].start)) * size + (0, .1, foot)
        s.turned(eye - (0, 0, .03), [(.035, 0), (.045, .03), (.01, .06)], 'lamplight', 6)
    file = Glb()
    file.mesh('king', king, file.material('king', file.texture(picture, 78)))
    s.write(file)
    file.save(path)


TOWER = {thing.__name__: thing for thing in (tower_wall, tower_arch, gate_tower, tower_gate, tower_floor,
                                              tower_column, tower_ruin, tower_rubble, tower_treasure)}
