"""What masons built and water has had for long."""
import math

import numpy as np

from paints import noise, smooth
from structures import PERIOD, Structure

STONE, TRIM = 'drowned stone', 'drowned trim'
COURSE, COURSES = .5, 4                   # of that stone: how high one is, and how many its strip shows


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
    quality = 60

    def __init__(self, seed, around_court=False):
        super().__init__(seed)
        self.seed, self.around_court = seed, around_court
        self.sunk = 0                                          # metres of its foot that the ground hides, but no shade
        self.round = []                                        # of round things: their first and last corner, and their middle

    def face(self, points, look, shift=None, low=0.0, high=1.0):
        heights = [point[2] for point in points]
        if look == STONE and max(heights) < 1.2 and np.ptp(heights) > .4:
            return super().face(points, 'drowned foot', shift, low, high)
        if look != STONE:
            return super().face(points, look, shift, low, high)
        a, b, c, d = (np.array(p, float) for p in points)
        rise, width = max(np.linalg.norm(d - a), np.linalg.norm(c - b)), max(np.linalg.norm(b - a), np.linalg.norm(c - d))
        shift = self.luck.random() * PERIOD if shift is None else shift
        rows, parts, first = max(1, round(rise / COURSE)), max(1, round(width / 1.6)), 2 * self.luck.randrange(2)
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
        made.points[:, 2] -= self.sunk
        return made

    def upright(self, x, y, low, high, wide, deep, look=STONE, taper=1.0, ends=True):
        """A block whose courses lie level, as those of a beam on its end would not."""
        ground, top = ([(x + i * wide * size / 2, y + j * deep * size / 2, z) for i, j in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
                       for z, size in ((low, 1), (high, taper)))
        for i in range(4):
            self.face((ground[i], ground[(i + 1) % 4], top[(i + 1) % 4], top[i]), look)
        if ends:
            self.face(top, look, high=.7)
