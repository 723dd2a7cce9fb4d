"""Old walls, laid stone by stone: no two are alike, their corners are chipped, moss lies on what stands open, and some have fallen.

    wall = Masonry(seed=3)
    wall.lay(-2.4, 2.4, top=[(-2.4, 2.5), (2.4, .3)])
    wall.strew([(1.3, -.9, .4)])
    wall.save('wall.glb')

x runs along the wall and z up. Everything shares one small picture: rough stone, and below its upper edge a strip of moss."""
import dataclasses
import math
import random

import numpy as np

from glb import Glb
from paints import smooth
from pieces import Surface, openness
from structures import WIDE, clouds, ground_around, tinted

STONE, MOSS = 208, 48                     # points of the picture: how high each part is
SCALE = 2.4                               # metres that it shows from left to right
HIGH = STONE + MOSS
ROUNDED = .055                            # metres from a stone's face to its joints
SHADE = np.array((.36, .35, .42))         # what sees no sky
IVY_LEAF = ((0, .25, -.25), (-.85, .65, .2), (0, -1.05, .1), (.85, .65, .2))     # x, up, and behind


@dataclasses.dataclass(frozen=True)
class Land:
    """What a country does to its walls."""
    stone: tuple = (.56, .57, .55)
    stains: tuple = (.27, .34, .15)       # what grows or blows over it, most of all at its foot
    mossy: bool = True                    # whether cushions of moss lie on open edges


WET, DESERT = Land(), Land((.82, .65, .44), (.86, .70, .48), False)


def rough_stone(high, land):
    """Chiselled once, then weathered: broad strokes, a few cracks and pale lichen. The further right, the more stains."""
    x = np.linspace(0, 1, WIDE)[None]
    broad, strokes = clouds(high, 5, 12, 51), clouds(high, 24, 30, 52)
    cracks = smooth(.022, .008, abs(clouds(high, 6, 11, 54) - .5)) * smooth(.50, .66, clouds(high, 4, 8, 55))
    lichen = smooth(.68, .80, clouds(high, 9, 20, 56))[..., None] * .30
    warm = smooth(.30, .70, clouds(high, 2, 5, 61))[..., None]                  # no two stones come from the same layer
    tone = (.90, .95, 1.03) * (1 - warm) + (1.10, 1.03, .92) * warm
    stone = tinted(land.stone, (.70 + .32 * broad + .24 * strokes) * (1 - .36 * cracks)) * tone
    stone = stone * (1 - lichen) + 1.25 * np.array(land.stone) * lichen
    patches = .72 * clouds(high, 5, 13, 53) + .28 * clouds(high, 17, 48, 60)
    stained = (.85 * smooth(.66, .86, patches + .40 * smooth(.45, .80, x)))[..., None]
    return stone * (1 - stained) + tinted(land.stains, .76 + .48 * clouds(high, 20, 60, 62)) * stained


def cushions_of_moss(high):
    tufts = .5 * clouds(high, 7, 44, 57) + .5 * clouds(high, 14, 96, 58)
    return tinted((.50, .60, .22), .36 + 1.15 * tufts * tufts + .25 * clouds(high, 3, 9, 59))


class Masonry:
    quality = 55                              # of its picture's JPEG

    def __init__(self, seed, land=WET):
        self.land, self.luck = land, random.Random(seed)
        self.points, self.places, self.light, self.triangles = [], [], [], []
        self.count = 0

    # ---- single pieces

    def add(self, points, places, light, triangles):
        self.points.append(np.asarray(points, float))
        self.places.append(np.asarray(places, float))
        self.light.append(np.broadcast_to(light, len(points)))
        self.triangles.append(np.asarray(triangles) + self.count)
        self.count += len(points)

    def stone(self, outline, deep, moved=(0, 0, 0), turn=np.eye(3), drum=False):
        """Its outline as (x, z), counter-clockwise as one sees it from the front; a drum lies on its side until it is turned."""
        luck, middle = self.luck, np.mean(outline, axis=0)
        rim = self.chipped(np.array(outline, float))
        count, from_middle = len(rim), rim - middle
        face = middle + from_middle * (1 - ROUNDED * luck.uniform(.9, 1.5) / np.maximum(np.linalg.norm(from_middle, axis=1), .08))[:, None]
        lean, push = luck.uniform(-.05, .05), luck.uniform(-.028, .028)       # no face lies quite level with the next
        ring = lambda at, y, slope=0: np.column_stack([at[:, 0], y + slope * (at[:, 0] - middle[0]), at[:, 1]])
        points = np.concatenate([ring(face, -deep / 2 + push, lean), ring(rim, -deep / 2 + ROUNDED + push),
                                 ring(rim, deep / 2 - ROUNDED - push), ring(face, deep / 2 - push, -lean)])
        i = np.arange(count)
        j, back = (i + 1) % count, 3 * count
        triangles = [(0, k, k + 1) for k in range(1, count - 1)] + [(back, back + k + 1, back + k) for k in range(1, count - 1)]
        for a in (0, count, 2 * count):
            b = a + count
            triangles += [*zip(b + i, b + j, a + j), *zip(b + i, a + j, a + i)]
        from_middle = points - (middle[0], 0, middle[1])
        places = self.on_picture(from_middle, drum, stained=middle[1] < .45)
        light = np.full(4 * count, luck.uniform(.84, 1.0))
        light[count:back] *= .55                               # the joints are darker
        self.add(from_middle @ np.asarray(turn).T + (middle[0], 0, middle[1]) + np.array(moved), places, light, triangles)

    def chipped(self, corners):
        """Some have broken off, which leaves two in the place of one."""
        luck, middle, size = self.luck, corners.mean(0), np.ptp(corners, axis=0).min()
        left = []
        for i, corner in enumerate(corners):
            if luck.random() < .38:
                chip = luck.uniform(.18, .42) * size
                for way in (corners[i - 1] - corner, corners[(i + 1) % len(corners)] - corner):
                    long = np.linalg.norm(way)
                    left.append(corner + way / long * min(chip * luck.uniform(.5, 1), .45 * long))
            else:
                left.append(corner + (middle - corner) * luck.uniform(-.03, .07))
        return np.array(left)

    def on_picture(self, points, drum, stained):
        """Each stone shows another part of it. It is laid on a little from above and aside, so that it doesn't smear over any side;
        on a drum it goes around, and back again on the other side."""
        x, y, z = points.T
        radius = np.ptp(x) / 2
        laid = np.stack([np.arccos(np.clip(x / radius, -1, 1)) * radius, y + .3 * z] if drum else [x + .8 * y, z + .45 * y], 1)
        laid -= laid.min(0)
        size, room = laid.max(0), np.array((SCALE, SCALE * STONE / WIDE))
        start = np.maximum(room - size, 0) * (1 if stained else .55 * self.luck.random(), self.luck.random())
        return (laid * np.minimum(1, room / size) + start) / SCALE * (1, WIDE / HIGH)

    def moss(self, left, right, top, deep):
        """A cushion on an open edge, hanging over it here and there."""
        luck, parts = self.luck, max(2, round((right - left) / .28))
        rows = []
        for i in range(parts + 1):
            x, end = left + (right - left) * i / parts, i in (0, parts)
            hangs = .08 if end else luck.uniform(.10, .22)
            thick, out = (.02 if end else luck.uniform(.04, .08)), deep / 2 + (.05 if end else luck.uniform(.06, .08))
            rows += [(x, -out, top - hangs), (x, -out + .07, top + thick), (x, out - .07, top + thick), (x, out, top - hangs)]
        rows, a = np.array(rows), np.arange(parts)[:, None] * 4 + np.arange(3)
        a = a.reshape(-1)
        places = np.column_stack([np.clip((rows[:, 0] - left) / SCALE + luck.random() * .4, 0, 1),
                                  np.tile((.03, .35, .75, .97), parts + 1) * MOSS / HIGH + STONE / HIGH])
        self.add(rows, places, np.tile([.7, 1, 1, .7], parts + 1),
                 [*zip(a, a + 4, a + 5), *zip(a, a + 5, a + 1)])

    def ivy(self, foot, reach, high, deep, leaves):
        """Climbs the front from its foot, ever thinner, and hangs out in tufts. Its leaves point down."""
        luck, tufts = self.luck, []
        for i in range(max(4, leaves // 9)):
            up = luck.random() ** 1.3
            tufts.append((foot + reach * up + luck.gauss(0, .22 * (1.2 - up)), high * up + .1, .20 * (1.35 - up)))
        for i in range(leaves):
            x, z, wide = tufts[i % len(tufts)]
            x, z = np.clip(x + luck.gauss(0, wide), *self.ends), max(.1, z + luck.gauss(0, wide * 1.1))
            y, size, lean = -deep / 2 - luck.uniform(.04, .10), luck.uniform(.085, .135), luck.uniform(-.5, .5)
            c, s = math.cos(lean) * size, math.sin(lean) * size
            v = (STONE + MOSS * luck.uniform(.2, .8)) / HIGH
            self.add([(x + a * c - b * s, y + out * size, z + a * s + b * c) for a, b, out in IVY_LEAF],
                     [(luck.random(), v)] * len(IVY_LEAF),
                     luck.uniform(.35, .9), [(0, i, i + 1) for i in (1, 2)])

    # ---- walls

    def lay(self, left, right, top, deep=.66, low=-.55, opening=None):
        """Rows of stones up to `top`, points of (x, height) from left to right, which time has broken to uneven steps.
        opening(height) is half of how wide it is open around x = 0."""
        luck, heights, self.ends = self.luck, [low, .06], (left + .1, right - .1)
        while heights[-1] < max(high for _, high in top):
            heights.append(heights[-1] + luck.choice((.28, .34, .44, .54)) * luck.uniform(.92, 1.08))
        open_above = []                                        # of the row below: where each stone lies, and how high
        for below, above in zip(heights, heights[1:]):
            half = opening((below + above) / 2) if opening else 0
            spans = [(left, -half), (half, right)] if half > 0 else [(left, right)]
            row = []
            for start, end in spans:
                x = start - (luck.uniform(0, .10) if start == left else 0)
                while x < end - .08:
                    wide = luck.choice((.38, .54, .74, 1.0)[:4 if above < 2.5 else 3]) * luck.uniform(.9, 1.1)
                    until = end if end - x - wide < .32 else x + wide
                    middle = (x + until) / 2
                    carried = below == low or abs(middle) < half + .5 or any(a - .05 < middle < b + .05 for a, b, _ in open_above)
                    if carried and (above + below) / 2 < np.interp(middle, *zip(*top)) + luck.uniform(-.05, .05):
                        row.append((x, until))
                    x = until
            for x, until in row:
                over = .012                                    # they reach into each other's joints
                self.stone([(x - over, below - over), (until + over, below - over), (until + over, above + over), (x - over, above + over)],
                           deep * (1.06 if below < 0 else 1))
            self.leave_moss(open_above, row, deep)
            open_above = [(x, until, above) for x, until in row]
        self.leave_moss(open_above, [], deep)

    def leave_moss(self, below, row, deep):
        for x, until, top in below if self.land.mossy and below and below[0][2] > .1 else ():
            free = [(x, until)]
            for start, end in row:
                free = [part for a, b in free for part in ((a, min(b, start)), (max(a, end), b)) if part[1] - part[0] > .16]
            for start, end in free:
                if self.luck.random() < .8:
                    self.moss(start + .02, end - .02, top, deep)

    def arch(self, way, thick=.36, deep=.74):
        """Wedges around an opening whose edge runs through these points (x, z), from right to left."""
        way = np.array(way, float)
        steps = np.concatenate([[0], np.cumsum(np.linalg.norm(np.diff(way, axis=0), axis=1))])
        count = max(3, round(steps[-1] / .40))
        marks = np.linspace(0, steps[-1], count + 1) + np.array([0, *(self.luck.uniform(-.05, .05) for _ in range(count - 1)), 0])
        edge = np.column_stack([np.interp(marks, steps, way[:, axis]) for axis in (0, 1)])
        along = np.gradient(edge, axis=0)
        out = np.column_stack([along[:, 1], -along[:, 0]]) / np.linalg.norm(along, axis=1)[:, None]
        for i in range(count):
            far = thick * self.luck.uniform(.9, 1.15)
            self.stone([edge[i], edge[i] + out[i] * far, edge[i + 1] + out[i + 1] * far, edge[i + 1]], deep)

    def strew(self, fallen):
        """Stones that lie about: (x, y, how wide)."""
        for x, y, wide in fallen:
            high, turn, tilt = wide * self.luck.uniform(.55, .85), self.luck.uniform(0, math.tau), self.luck.uniform(-.45, .45)
            c, s, d, t = math.cos(turn), math.sin(turn), math.cos(tilt), math.sin(tilt)
            rolled = np.array(((c, -s, 0), (s, c, 0), (0, 0, 1))) @ np.array(((d, 0, t), (0, 1, 0), (-t, 0, d)))
            self.stone([(-wide / 2, 0), (wide / 2, 0), (wide / 2, high), (-wide / 2, high)], wide * self.luck.uniform(.6, .9),
                       (x, y, -.22 * high), rolled)

    # ---- the file

    def surface(self):
        points, triangles = np.concatenate(self.points), np.concatenate(self.triangles)
        a, b, c = points[triangles].transpose(1, 0, 2)
        faces = np.cross(b - a, c - a)                         # large sides decide how their corners look
        normals = np.zeros_like(points)
        for corner in range(3):
            np.add.at(normals, triangles[:, corner], faces * np.linalg.norm(faces, axis=1)[:, None] ** .5)
        normals /= np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-9)
        spread = [a * s + b * t + c * (1 - s - t) for s in np.arange(.07, 1, .14) for t in np.arange(.07, 1 - s, .14)]
        around = np.concatenate([*spread, ground_around(points)])
        light = openness(points + normals * .06, normals, around, .10, .9)
        light = np.clip(light * 1.15, 0, 1)[:, None] ** .8
        foot = smooth(.9, .02, points[:, 2])[:, None]           # no rain washes it
        colours = np.concatenate(self.light)[:, None] * (1 - .35 * foot) * (SHADE + (1 - SHADE) * light)
        return Surface(points, normals, np.clip(np.concatenate(self.places), 0, 1), triangles, colours=colours)

    def save(self, path):
        file = Glb()
        picture = np.concatenate([rough_stone(STONE, self.land), cushions_of_moss(MOSS)])
        file.mesh('masonry', self.surface(), file.material('masonry', file.texture(picture, self.quality)))
        file.save(path)
