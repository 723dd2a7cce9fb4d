"""Builds what carpenters and masons build: flat faces of a few looks, darkened where little sky reaches them.

    hut = Structure()
    hut.box((0, 0, 1), (4, 0, 1), wide=.2, high=.3, look='timber')
    hut.face([(0, 0, 0), (4, 0, 0), (4, 0, 2), (0, 0, 2)], 'plaster')
    hut.save('hut.glb')

Each look is a strip of the texture that repeats every two metres along it. A model only carries the strips that it uses."""
import math
import random
from dataclasses import replace

import numpy as np

from glb import FLOAT, Glb
from paints import smooth
from pieces import Surface, openness

PERIOD = 2.0                              # metres
WIDE = 512                                # points of the texture in them


# ---------------------------------------------------------------- the looks

def clouds(high, rows, columns, seed):
    """Soft noise that repeats from left to right."""
    grid = np.random.RandomState(seed).rand(rows + 2, columns)
    y, x = np.linspace(0, rows, high, endpoint=False), np.linspace(0, columns, WIDE, endpoint=False)
    i, j = y.astype(int), x.astype(int)
    s, t = (y - i)[:, None], (x - j)[None]
    s, t, k = s * s * (3 - 2 * s), t * t * (3 - 2 * t), (j + 1) % columns
    return (grid[i][:, j] * (1 - t) + grid[i][:, k] * t) * (1 - s) + (grid[i + 1][:, j] * (1 - t) + grid[i + 1][:, k] * t) * s


def across(high):
    """How far each point lies to the right and up: metres, and 0 to 1."""
    return np.meshgrid(np.arange(WIDE) / WIDE * PERIOD, np.arange(high) / high)


def tinted(colour, light):
    return np.array(colour) * light[..., None]


def tiles(colour):
    """One row of roof tiles, their round ends below."""
    def paint(high):
        x, up = across(high)
        number, part = (x / .2).astype(int), x / .2 % 1
        luck = np.random.RandomState(3).rand(11)
        light = (.78 + .36 * luck[number]) * np.clip(1.22 - .62 * up, 0,
                                                     2) * (.84 + .24 * np.sin(part * np.pi) ** .5) * (.9 + .2 * clouds(high, 6, 60,
                                                                                                                       5))
        round_end = .22 * abs(part * 2 - 1) ** 3
        light = light * np.where((abs(part - .5) > .455) | (up < round_end), .42, 1)
        return tinted(colour, light)
    return paint


def timber(colour, seed=1):
    def paint(high):
        _, up = across(high)
        grain = .6 * clouds(high, 14, 8, seed) + .4 * clouds(high, 26, 22, seed + 1)
        light = (.62 + .72 * grain) * np.clip(np.minimum(up, 1 - up) * 12, .6, 1) + .16 * np.exp(-((up - .88) / .06) ** 2)
        return tinted(colour, light)
    return paint


def plaster(colour):
    def paint(high):
        _, up = across(high)
        uneven = .6 * clouds(high, 5, 10, 7) + .4 * clouds(high, 14, 34, 8)
        light = (.86 + .20 * uneven) * (1 - .22 * np.exp(-up * 8) - .07 * np.exp(-(1 - up) * 9))      # damp below, dusty above
        return tinted(colour, light * (1 - .12 * np.clip((clouds(high, 5, 9, 11) - .55) * 3, 0, 1)))
    return paint


def stones(colour, courses=2, seed=9):
    """Courses of cut stones of different lengths; they join above and beside each other."""
    def paint(high):
        x, up = across(high)
        course = (up * courses).astype(int)
        borders = np.array([0, .26, .60, .82, 1.12, 1.42, 1.74, 2.0])
        place = (x + course * .37) % PERIOD
        stone = np.searchsorted(borders, place, side='right') - 1
        edge = np.minimum(np.minimum(place - borders[stone], borders[stone + 1] - place) / .022,
                          np.minimum(up * courses % 1, 1 - up * courses % 1) / .09)
        luck = np.random.RandomState(seed).rand(40)
        light = (.74 + .40 * luck[(stone * 3 + course) % 40]) * (.84 + .28 * clouds(high, 10, 44, 4)) * np.clip(.42 + edge * .5, 0,
                                                                                                                1)
        return tinted(colour, light * (1 + .12 * (up * courses % 1 > .75)))
    return paint


def cobbles(colour):
    """Round stones of all sizes, as one finds them in a brook, with earth between them. They go on above and beside it."""
    def paint(high):
        x, up = across(high)
        tall, across_it = high / WIDE * PERIOD, 9
        down, luck, size = max(1, round(tall / PERIOD * across_it)), np.random.RandomState(23), PERIOD / across_it
        nearest, second, tone = np.full(x.shape, 9.0), np.full(x.shape, 9.0), np.zeros(x.shape)
        for row in range(down):
            for column in range(across_it):
                at = ((column + .5 * (row % 2) + luck.uniform(-.30, .30)) * size, (row + .5 + luck.uniform(-.24, .24)) * tall / down)
                beside, above = (abs(x - at[0]), abs(up * tall - at[1]))
                far = np.hypot(np.minimum(beside % PERIOD, PERIOD - beside % PERIOD), np.minimum(above, tall - above)) / size
                closer = far < nearest
                second = np.where(closer, nearest, np.minimum(second, far))
                nearest, tone = np.where(closer, far, nearest), np.where(closer, luck.uniform(-1, 1), tone)
        stone = smooth(.05, .24, second - nearest + .08 * (clouds(high, 16, 60, 24) - .5))
        light = (.92 + .13 * tone - .30 * nearest ** 2 + .22 * (clouds(high, 14, 50, 25) - .5)) * (.55 + .45 * stone)
        return tinted(colour, light) * stone[..., None] + tinted((.42, .37, .26), light) * (1 - stone[..., None])
    return paint


def mossy(below):
    """The same with moss, which grows from some places outwards."""
    def paint(high):
        _, up = across(high)
        grows = .75 * clouds(high, 3, 7, 41) + .25 * clouds(high, 20, 70, 42) + .10 * up
        covers = smooth(.58, .66, grows)[..., None]
        tufts = tinted((.37, .46, .19), .55 + .8 * clouds(high, 22, 90, 43))
        return below(high) * (1 - .35 * smooth(.48, .60, grows)[..., None]) * (1 - covers) + tufts * covers
    return paint


def worn_stones(colour, courses, wide=3, drawn=.45):
    """Large old stones. One sees the edges of that part of them: elsewhere they are filled and worn."""
    def paint(high):
        x, up = across(high)
        luck = np.random.RandomState(17)
        course, part = (up * courses).astype(int), up * courses % 1
        starts = (np.arange(wide) + luck.uniform(-.26, .26, (courses, wide))) * PERIOD / wide
        starts = starts + luck.uniform(0, PERIOD, (courses, 1))
        from_start = (x[..., None] - starts[course]) % PERIOD                # of each stone in this course
        stone, metre = from_start.argmin(-1), high / courses * PERIOD / WIDE
        upright = np.minimum(from_start.min(-1), (-from_start % PERIOD).min(-1)) + .008 * clouds(high, 14, 30, 12)
        level = np.minimum(part, 1 - part) * metre + .008 * clouds(high, 20, 22, 13)
        seen = (luck.permutation(courses * wide).reshape(courses, wide) < drawn * courses * wide)[course, stone]
        seen = np.where(seen, .65 + .35 * clouds(high, 8, 12, 14), .12)
        joint = smooth(.026, .008, np.minimum(upright, level)) * seen
        lit = smooth(.034, .020, (1 - part) * metre) * seen * (1 - joint)
        tone = luck.uniform(-1, 1, (courses, wide))[course, stone]
        light = .84 + .07 * tone * seen + .16 * (clouds(high, 4, 6, 15) - .5) + .14 * (clouds(high, 26, 60, 16) - .5)
        return tinted(colour, light * (1 - .55 * joint) + .10 * lit)
    return paint


def drowned_foot(high):
    """Where water stood for long: dark, slimy and green, with its last level as a pale line."""
    _, up = across(high)
    stones = worn_stones((.30, .34, .36), 2, 3, .5)(high)
    edge = up + .34 * (clouds(high, 4, 12, 31) - .5) + .10 * (clouds(high, 12, 40, 32) - .5)
    moss = (smooth(.62, .30, edge) * (.55 + .45 * smooth(.35, .6, clouds(high, 12, 46, 33))))[..., None]
    green = tinted((.21, .27, .13), .55 + .9 * clouds(high, 22, 80, 34))
    return stones * (1 - moss) + green * moss


def moss(high):
    tufts = .55 * clouds(high, 6, 40, 35) + .45 * clouds(high, 14, 100, 36)
    return tinted((.20, .25, .14), .35 + 1.5 * tufts * tufts)


def old_banner(high):
    """Dark red, with horns of tarnished gold."""
    x, up = across(high)
    x, y = (x - .42) / .42, (up - .60) * 3.6                   # from its middle, in halves of its width
    horns = (np.hypot(x, y) < .58) & (np.hypot(x, y - .32) > .50)
    gold = horns | (abs(x) / .16 + abs(y + .62) / .34 < 1) | ((abs(x) > .84) & (abs(x) < .92))
    worn = .60 + .55 * clouds(high, 9, 20, 37)
    return np.where(gold[..., None], tinted((.52, .40, .18), worn), tinted((.34, .065, .06), worn)) * (.55 + .5 * up)[..., None]


def coins(high):
    light = .40 + 1.0 * clouds(high, 8, 64, 21) * clouds(high, 5, 40, 22) + .5 * (clouds(high, 14, 128, 23) > .80)
    return tinted((1.0, .72, .27), light)


def planks(colour):
    """Boards that stand upright."""
    def paint(high):
        x, up = across(high)
        board, part = (x / .2).astype(int), x / .2 % 1
        luck = np.random.RandomState(5).rand(11)
        light = (.78 + .36 * luck[board]) * (.82 + .32 * clouds(high, 3, 90, 6)) * np.where(abs(part - .5) > .46, .42, 1)
        return tinted(colour, light * (1 - .18 * np.exp(-up * 10)))
    return paint


def window(high):
    """Leaded panes with a candle behind them, two in a row, in wooden frames."""
    x, up = across(high)
    x = x % 1
    lead = np.minimum((x + up) * 6 % 1, (x - up) * 6 % 1) < .13
    light = 1.08 - .55 * np.hypot(x - .5, up - .4)
    glass = np.where(lead[..., None], (.21, .16, .13), tinted((.97, .76, .40), light))
    frame = (np.minimum(x, 1 - x) < .075) | (np.minimum(up, 1 - up) < .075) | (abs(x - .5) < .028)
    return np.where(frame[..., None], tinted((.33, .21, .12), .8 + .4 * clouds(high, 10, 30, 2)), glass)


def stripes(first, second):
    """Cloth of awnings and flags."""
    def paint(high):
        x, up = across(high)
        shade = (.90 + .14 * clouds(high, 6, 12, 3)) * (1 - .14 * (abs(x / .25 % 1 - .5) > .46))
        return np.where(((x / .25).astype(int) % 2 == 0)[..., None], first, second) * shade[..., None]
    return paint


def straw(high):
    light = .62 + .62 * (.5 * clouds(high, 10, 90, 3) + .5 * clouds(high, 22, 170, 4))
    return tinted((.86, .70, .36), light)


def bare_rock(high):
    """Weathered, with lichen."""
    light = .66 + .34 * clouds(high, 4, 9, 3) + .26 * clouds(high, 12, 34, 5)
    spots = smooth(.62, .74, clouds(high, 7, 16, 8))[..., None]
    return tinted((.54, .54, .50), light) * (1 - .55 * spots) + tinted((.58, .60, .36), light) * .55 * spots


def banner(high):
    """Red, with a golden border and a diamond."""
    x, up = across(high)
    aside = abs(x - .34)
    gold = (aside > .27) | (up < .07) | (up > .95) | (aside / .15 + abs(up - .55) / .16 < 1)
    return np.where(gold[..., None], tinted((.86, .68, .32), .85 + .2 * clouds(high, 8, 20, 3)),
                    tinted((.60, .15, .13), .82 + .3 * clouds(high, 5, 14, 4)))


def thatch(high):
    """Reeds that run down the roof, darkest at the end of each layer."""
    _, up = across(high)
    light = (.56 + .46 * clouds(high, 3, 128, 3) + .16 * clouds(high, 5, 40, 6)) * (.62 + .42 * np.clip(up * 3, 0, 1))
    return tinted((.76, .64, .42), light)


def snow(high):
    return tinted((.97, .98, 1.0), .93 + .09 * clouds(high, 4, 10, 12))


def logs(high):
    """Three of them, one on the other."""
    _, up = across(high)
    log, part = (up * 3).astype(int), up * 3 % 1
    grain = .6 * clouds(high, 24, 9, 2) + .4 * clouds(high, 48, 20, 3)
    light = (.72 + .12 * log) * (.70 + .55 * grain) * np.sin(np.pi * np.clip(part, .03, .97)) ** .5
    return tinted((.62, .43, .28), light)


def iron(high):
    _, up = across(high)
    return tinted((.36, .36, .40), .75 + .35 * clouds(high, 6, 30, 2) + .35 * np.exp(-((up - .75) / .10) ** 2))


LOOKS = {                                 # how high the strip is on the texture, and what is on it
    'tiles': (80, tiles((.66, .36, .27))),
    'slates': (80, tiles((.44, .46, .49))),
    'timber': (48, timber((.42, .28, .18))),
    'old timber': (48, timber((.50, .46, .42), 4)),
    'plaster': (112, plaster((.92, .85, .71))),
    'stone': (128, stones((.63, .60, .56))),
    'weathered stone': (128, stones((.55, .56, .50), 2, 13)),
    'drowned stone': (256, worn_stones((.37, .42, .48), 4, drawn=.4)),
    'drowned trim': (64, worn_stones((.47, .51, .55), 1, 2, 1)),
    'drowned slab': (48, worn_stones((.54, .57, .60), 1, 1, 0)),
    'drowned foot': (128, drowned_foot),
    'drowned moss': (48, moss),
    'old banner': (112, old_banner),
    'coins': (48, coins),
    'bare rock': (128, bare_rock),
    'mossy earth': (48, plaster((.40, .42, .24))),
    'cobbles': (256, cobbles((.66, .62, .55))),
    'flagstone': (112, stones((.66, .62, .56), 1, 4)),
    'mossy stone': (112, mossy(stones((.66, .62, .56), 1, 4))),
    'planks': (112, planks((.52, .35, .21))),
    'window': (112, window),
    'red cloth': (64, stripes((.72, .20, .16), (.93, .88, .78))),
    'blue cloth': (64, stripes((.22, .40, .58), (.93, .90, .82))),
    'yellow cloth': (64, stripes((.86, .64, .22), (.95, .91, .80))),
    'logs': (112, logs),
    'snow': (32, snow),
    'desert cloth': (64, stripes((.52, .15, .12), (.74, .52, .28))),
    'linen': (32, plaster((.93, .90, .82))),
    'dyed wool': (32, plaster((.72, .26, .20))),
    'blue wool': (32, plaster((.30, .44, .62))),
    'leaves': (48, plaster((.34, .50, .20))),
    'pumpkins': (32, plaster((.92, .54, .16))),
    'fish': (32, plaster((.62, .70, .74))),
    'bread': (32, plaster((.80, .56, .30))),
    'banner': (112, banner),
    'sailcloth': (64, stripes((.88, .84, .74), (.86, .82, .72))),
    'tent': (64, stripes((.66, .56, .40), (.62, .52, .37))),
    'straw': (64, straw),
    'thatch': (112, thatch),
    'iron': (32, iron),
    'hot coals': (32, lambda high: tinted((1.0, .42, .10), .35 + 1.0 * clouds(high, 6, 50, 8))),
    'glowing caps': (32, lambda high: tinted((.30, .66, .62), .55 + .75 * clouds(high, 5, 30, 8))),
    'lamplight': (32, lambda high: tinted((1.0, .86, .55), .9 + .2 * clouds(high, 6, 50, 8))),
}
SHINING = ('window', 'lamplight', 'hot coals', 'glowing caps')         # in the dark
HEIGHTS = {                               # in metres; faces of these are cut into courses
    'stone': .5, 'weathered stone': .5, 'flagstone': .5, 'cobbles': 1.0, 'logs': .75}


# ---------------------------------------------------------------- building

def ring(middle, radius, sides, height, turn=0.0):
    angles = turn + math.tau * np.arange(sides) / sides
    return np.stack([middle[0] + np.cos(angles) * radius, middle[1] + np.sin(angles) * radius, np.full(sides, height)], 1)


def ground_around(points):
    """The level ground below a thing and a metre around it, as dots: it throws shade, too."""
    (left, front), (right, back) = points[:, :2].min(0) - 1, points[:, :2].max(0) + 1
    return np.stack(np.meshgrid(np.arange(left, right, .12), np.arange(front, back, .12), [0.0]), -1).reshape(-1, 3)


def welded(surface):
    """Corners that lie and look alike are stored once, as bright as they are on average: alike to half a millimetre, a degree
    and a point of the texture."""
    alike = np.concatenate([surface.points * 2000, surface.normals * 60, surface.places * (500, 1000)], 1).round()
    _, kept, number = np.unique(alike, axis=0, return_index=True, return_inverse=True)
    number = number.reshape(-1)
    colours = np.stack([np.bincount(number, channel) for channel in surface.colours.T], 1) / np.bincount(number)[:, None]
    return replace(surface, points=surface.points[kept], normals=surface.normals[kept], places=surface.places[kept],
                   triangles=number[surface.triangles], colours=colours)


class Structure:
    quality = 78                               # of its picture's JPEG

    def __init__(self, seed=1):
        self.corners, self.places, self.looks = [], [], []     # of each face: four points, and where they lie on the strip
        self.soft = []                                         # faces over which light goes smoothly: each first and last one
        self.luck = random.Random(seed)

    def face(self, points, look, shift=None, low=0.0, high=1.0):
        """Four corners, counter-clockwise from the lower left. low and high: which part of the strip it shows."""
        a, b, c, d = (np.array(p, float) for p in points)
        rise, width = max(np.linalg.norm(d - a), np.linalg.norm(c - b)), np.linalg.norm(b - a)
        shift = self.luck.random() * PERIOD if shift is None else shift
        rows = max(1, round(rise / HEIGHTS[look])) if look in HEIGHTS and high - low == 1 else 1
        steps = max(1, round(width / 1.4))
        cuts = max(rows, round(rise / 1.4))
        cuts += -cuts % rows
        at = lambda s, t: (a * (1 - s) + b * s) * (1 - t) + (d * (1 - s) + c * s) * t
        for j in range(cuts):
            each = cuts // rows
            v0, v1 = (low + (high - low) * part / each for part in (j % each, j % each + 1))
            course = shift + .61 * (j // each)
            for i in range(steps):
                s0, s1, t0, t1 = i / steps, (i + 1) / steps, j / cuts, (j + 1) / cuts
                self.corners.append([at(s0, t0), at(s1, t0), at(s1, t1), at(s0, t1)])
                u0, u1 = course + s0 * width, course + s1 * width
                self.places.append([(u0, v0), (u1, v0), (u1, v1), (u0, v1)])
                self.looks.append(look)

    def cloth(self, points, look, high=1.0):
        """A face with a back. They lie a little apart: at the same place each would shimmer through the other."""
        first = len(self.corners)
        self.face(points, look, high=high)
        for face, places in zip(self.corners[first:], self.places[first:]):
            a, b, c, d = face
            across = np.cross(c - a, d - b)
            apart = .006 * across / np.linalg.norm(across)
            self.corners.append([corner - apart for corner in (a, d, c, b)])
            self.places.append([places[i] for i in (0, 3, 2, 1)])
            self.looks.append(look)
            face[:] = [corner + apart for corner in face]

    def bent(self, rows, look, along=(0.0, PERIOD), up=(0.0, 1.0), closed=True):
        """Soft and round things: rows of points, each row above the last one, and closed to a ring or not. along, up: which part of
        the strip lies on them all."""
        rows = [np.asarray(row, float) for row in rows]
        first, count = len(self.corners), len(rows[0]) - (not closed)
        far = np.cumsum([0] + [np.linalg.norm(b - a, axis=1).mean() for a, b in zip(rows, rows[1:])])
        heights, sides = np.interp(far, (0, far[-1]), up), np.linspace(*along, count + 1)
        for a, b, v0, v1 in zip(rows, rows[1:], heights, heights[1:]):
            for i in range(count):
                j, u0, u1 = (i + 1) % len(a), sides[i], sides[i + 1]
                self.corners.append([a[i], a[j], b[j], b[i]])
                self.places.append([(u0, v0), (u1, v0), (u1, v1), (u0, v1)])
                self.looks.append(look)
        self.soft.append((first, len(self.corners)))

    def box(self, start, end, wide, high, look='timber', up=(0, 0, 1), taper=1.0, ends=True):
        """A beam; its height is measured towards `up`."""
        start, end = np.array(start, float), np.array(end, float)
        along = (end - start) / np.linalg.norm(end - start)
        side = np.cross(along, up)
        side /= np.linalg.norm(side)
        rise = np.cross(side, along)
        corners = [side * x * wide / 2 + rise * y * high / 2 for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
        near, far = [start + corner for corner in corners], [end + corner * taper for corner in corners]
        for i in range(4):
            self.face((near[i], far[i], far[(i + 1) % 4], near[(i + 1) % 4]), look)
        if ends:
            self.face(near, look, high=.7)
            self.face(far[::-1], look, high=.7)

    def turned(self, middle, profile, look, sides=12, turn=0.0):
        """Round things: profile = (radius, height) from the foot up."""
        rings = [ring(middle, radius, sides, middle[2] + height, turn) for radius, height in profile]
        for low, high in zip(rings, rings[1:]):
            for i in range(sides):
                j = (i + 1) % sides
                self.face((low[i], low[j], high[j], high[i]), look, i * np.linalg.norm(low[0] - low[1]))

    def roof(self, length, depth, eave, ridge, rows=9, look='tiles', sag=.18):
        """Rows of tiles that overlap; the eaves turn up a little and the ridge sags."""
        def point(side, along, up, lift=0.0):
            drop = sag * math.sin(math.pi * along) * (.3 + .7 * up) + .14 * math.sin(math.pi * up)
            return np.array(((along - .5) * length * -side, side * depth / 2 * (1 - up), eave + (ridge - eave) * up - drop + lift))
        parts = max(3, round(length / 1.4))
        for side in (-1, 1):
            for row in range(rows):
                low, high = row / rows, min(1, (row + 1.1) / rows)
                for part in range(parts):
                    a, b = part / parts, (part + 1) / parts
                    shift = a * length + .13 * row * row
                    self.face((point(side, a, low, .10), point(side, b, low, .10), point(side, b, high, .015),
                               point(side, a, high, .015)), look, shift)
                    self.face((point(side, a, low, .0), point(side, b, low, .0), point(side, b, low, .10),
                               point(side, a, low, .10)), look, shift, high=.15)
            for part in range(parts):                          # seen from below the eaves
                a, b = part / parts, (part + 1) / parts
                self.face((point(side, b, 0), point(side, a, 0), point(side, a, .35), point(side, b, .35)), 'timber')
            for end in (0, 1):
                for k in range(4):
                    self.box(point(side, end, k / 4, -.03), point(side, end, (k + 1) / 4 + .01, -.03), .10, .26)
        for part in range(parts):
            self.box(point(1, part / parts, 1, .06), point(1, (part + 1) / parts, 1, .06), .30, .16, look)

    def window(self, middle, along, wide=.66, tall=.86, shutters=True):
        """Panes, a sill and shutters; `along` is the direction of the wall, seen from outside to the right."""
        middle, along = np.array(middle, float), np.array(along, float)
        out, half, rise = np.cross(along, (0, 0, 1)), along * wide / 2, np.array((0, 0, tall / 2))
        pane = middle + out * .05
        a, b, c, d = pane - half - rise, pane + half - rise, pane + half + rise, pane - half + rise
        self.corners.append([a, b, c, d])
        self.places.append([(0, 0), (1, 0), (1, 1), (0, 1)])
        self.looks.append('window')
        self.box(middle - half * 1.3 - rise + out * .08, middle + half * 1.3 - rise + out * .08, .22, .09)
        self.box(middle - half * 1.2 + rise + out * .06, middle + half * 1.2 + rise + out * .06, .14, .09)
        for side in (-1, 1) if shutters else ():
            shutter = middle + half * side * 1.58 + out * .07
            self.face((shutter - half * .48 - rise, shutter + half * .48 - rise, shutter + half * .48 + rise,
                       shutter - half * .48 + rise), 'planks')

    def add(self, other, at=(0, 0, 0), turn=0.0, size=1.0):
        """Puts a copy of another structure into this one."""
        c, s = math.cos(math.radians(turn)) * size, math.sin(math.radians(turn)) * size
        basis = np.array(((c, s, 0), (-s, c, 0), (0, 0, size)))
        self.soft += [(first + len(self.corners), last + len(self.corners)) for first, last in other.soft]
        self.corners += [[np.asarray(corner) @ basis + at for corner in face] for face in other.corners]
        self.places += other.places
        self.looks += other.looks

    # ---- the file

    def sheet(self):
        """The strips in use, and where each begins and ends."""
        names = [name for name in LOOKS if name in self.looks]
        strips = [LOOKS[name][1](LOOKS[name][0]) for name in names]
        borders = np.cumsum([0] + [len(strip) for strip in strips])
        return np.concatenate(strips), {name: (low + 1.0, high - 1.0) for name, low, high in zip(names, borders, borders[1:])}

    def normals(self, corners):
        """Of all corners: that of their face, or where light goes smoothly, that of all soft faces which meet there."""
        across = np.cross(corners[:, 2] - corners[:, 0], corners[:, 3] - corners[:, 1])
        normals = np.repeat(across[:, None], 4, 1)
        if self.soft:
            soft = np.concatenate([np.arange(*part) for part in self.soft])
            _, number = np.unique(corners[soft].reshape(-1, 3).round(3), axis=0, return_inverse=True)
            number = number.reshape(-1)
            meeting = np.stack([np.bincount(number, axis) for axis in normals[soft].reshape(-1, 3).T], 1)
            normals[soft] = meeting[number].reshape(-1, 4, 3)
        return normals / np.maximum(np.linalg.norm(normals, axis=2, keepdims=True), 1e-9)

    def surface(self, places):
        """Darkened where little sky reaches them: four points for each, in the order in which they were built."""
        corners, marks = np.array(self.corners), np.array(self.places)
        normals = self.normals(corners)
        a, b, c, d = corners.transpose(1, 0, 2)
        parts = np.linspace(.06, .94, 7)
        spread = [(a * (1 - s) + b * s) * (1 - t) + (d * (1 - s) + c * s) * t for s in parts for t in parts]
        around = np.concatenate([*spread, ground_around(corners.reshape(-1, 3))])
        eyes = corners * .7 + corners.mean(1, keepdims=True) * .3 + normals * .04
        normals = normals.reshape(-1, 3)
        light = openness(eyes.reshape(-1, 3), normals, around, .10, 1.1)
        light = np.clip(light * 1.12, 0, 1)[:, None] ** .9
        shade = np.array((.40, .36, .42))
        u = marks[..., 0] / PERIOD
        v = np.array([np.interp(mark[:, 1], (0, 1), places[look]) for mark, look in zip(marks, self.looks)]) / places['all']
        first = 4 * np.arange(len(corners))[:, None]
        triangles = (first + [[0, 1, 2, 0, 2, 3]]).reshape(-1, 3)
        points = corners.reshape(-1, 3)
        edges = points[triangles]
        area = np.linalg.norm(np.cross(edges[:, 1] - edges[:, 0], edges[:, 2] - edges[:, 0]), axis=1)
        marks = np.stack([u, v], -1).reshape(-1, 2)
        colours = shade + (1 - shade) * light
        shines = np.repeat([look in SHINING for look in self.looks], 4)
        if shines.any():                                       # the client sees it by the opacity
            colours = np.column_stack([colours, 1 - .5 * shines])
        return Surface(points, normals, marks, triangles[area > 1e-7], colours=colours, place_kind=(FLOAT,))

    def write(self, file):
        picture, places = self.sheet()
        places['all'] = len(picture)
        file.mesh('structure', welded(self.surface(places)), file.material('structure', file.texture(picture, self.quality)))

    def save(self, path):
        file = Glb()
        self.write(file)
        file.save(path)
