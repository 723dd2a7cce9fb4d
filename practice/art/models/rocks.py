"""Rocks: cut from a ball by planes, with moss, snow or sand where they lie flat. And the bones that lie among them."""
import dataclasses
import math

import numpy as np

from paints import noise, over, smooth
from pieces import Piece, Solid, both, ended, tube
from rig import unit

GREY, RED = (.60, .57, .53), (.66, .42, .28)
MOSS, SNOW, SAND = (.38, .45, .20), (.94, .96, 1.0), (.86, .69, .46)


def units(vectors):
    return vectors / np.maximum(np.linalg.norm(vectors, axis=-1, keepdims=True), 1e-9)


@dataclasses.dataclass(frozen=True)
class Hewn(Piece):
    """Light falls on it as on flat sides with edges between them, of which it has more than corners."""
    sides: np.ndarray = None              # where each point's side looks

    @property
    def normals(self):
        return units(super().normals * .25 + self.sides * .75)


def rock(seed, size, flat=.72, made_of=GREY, under=MOSS, at=(0, 0), covered=.62, facets=0.0, bands=0.0, cut_by=()):
    """Moss, snow or sand stay where it looks up more than `covered`. facets and bands: how clearly one sees where it has split,
    and the layers that it is made of. cut_by: planes that make it angular, as (direction, how far out)."""
    luck = np.random.RandomState(seed)
    cuts = [(unit(way), far) for way, far in cut_by] or [(unit(luck.normal(0, 1, 3) * (1, 1, .7)), luck.uniform(.62, .90))
                                                         for _ in range(13)]
    count, sides = (11, 18) if size > .9 else (8, 11) if size > .25 else (5, 7)
    rows = []
    for height in np.sin(np.linspace(-.7, math.pi / 2, count)):
        angles = np.radians(90 + 360 * np.arange(sides + 1) / sides)
        flat_part = math.sqrt(max(1e-8, 1 - min(1, abs(height)) ** 2))
        ways = np.stack([np.cos(angles) * flat_part, np.sin(angles) * flat_part, np.full(sides + 1, height)], -1)
        reach = np.min([far / np.maximum(ways @ cut, 1e-3) for cut, far in cuts] + [np.full(sides + 1, 1.05)], 0)
        ledge = 1 + bands * .35 * (len(rows) % 3 - 1)              # hard layers stand out
        rows.append(ways * reach[:, None] * np.array((ledge, .8 * ledge, flat)) * size + (*at, 0))
    rows = np.array(rows)
    rows[:, -1] = rows[:, 0]
    seen = units((rows - (*at, 0)) / (1, .8, flat))
    nearest = np.argmin([far / np.maximum(seen @ cut, 1e-3) for cut, far in cuts], 0)
    sides = units(np.array([cut for cut, _ in cuts])[nearest] / (1, .8, flat))

    def paint(c):
        place = (c.place - (*at, 0)) / size
        rough = .5 * noise(place, 3.2, seed) + .5 * noise(place, 9, seed + 1)
        fine = noise(place, 26, seed + 2)
        stone = np.array(made_of) * (.66 + .50 * rough + .18 * fine)[..., None]
        stone = over(stone, .5 * smooth(.60, .72, noise(place * (1, 1, 2.5), 4, seed + 3)), (.44, .41, .40))
        if bands:
            layer = noise(place * (.05, .05, 1) + .03 * rough[..., None], 8, seed + 5)
            stone = stone * (1 + bands * 2 * (layer - .5))[..., None]
        up = c.normal[..., 2]
        if facets:
            ways = units(place / (1, .8, flat))
            reaches = np.stack([far / np.maximum(ways @ cut, 1e-3) for cut, far in cuts] + [np.full(ways.shape[:-1], 1.05)], -1)
            side, nearest = np.argmin(reaches, -1), np.sort(reaches, -1)
            edge = smooth(.07, 0, nearest[..., 1] - nearest[..., 0])
            slopes = np.array([cut[2] for cut, _ in cuts] + [0])[side]
            tone = .80 + .34 * luck.rand(14)[side] + .25 * slopes + .14 * edge * (.4 + fine)
            stone, up = stone * (1 + facets * (tone - 1))[..., None], up + facets * .3 * (slopes - up)
        return over(stone, .8 * smooth(covered, covered + .26, up + .6 * (rough - .5) + .3 * (fine - .5)), under)
    return Hewn(rows, paint, sides=sides) if cut_by else Piece(rows, paint)


# Where frost has split what lies on a meadow: a leaning top, a broken front, and steep sides between them.
SPLIT = (((.30, .10, 1), .62), ((-.75, -.35, .75), .74), ((.1, -1, .25), .60), ((1, -.35, .12), .72), ((.65, .8, .15), .74),
         ((-.35, 1, .30), .70), ((-1, .2, .05), .78), ((.75, -.55, .70), .80), ((-.5, -.9, .1), .74))


def group(size, *rocks, **look):
    """Each as (seed, size, how high it is for its width, where)."""
    return Solid([rock(seed, wide, flat, at=at, **look) for seed, wide, flat, at in rocks], size)


def old_bones():
    """Ribs and a skull of a beast that didn't find the water."""
    def bone(c):
        worn = noise(c.place, 5, 3) * .6 + noise(c.place, 19, 4) * .4
        from_eye = np.linalg.norm(np.stack([abs(c.x) - .20, c.y + 1.93, c.z - .16], -1), axis=-1)
        old = over(np.array((.90, .82, .66)) * (.72 + .4 * worn)[..., None], .7 * smooth(.25, -.05, c.z), SAND)
        return over(old, smooth(.11, .07, from_eye), (.16, .11, .08))

    ribs = []
    for y, size, lean in ((-1.1, .70, -.10), (-.62, .95, .04), (-.1, 1.08, -.02), (.42, 1.0, .08), (.92, .80, .02),
                          (1.36, .55, .14)):
        bow = ((.50, -.25, .03), (.80, .30, .045), (.78, .78, .055), (.52, 1.14, .055), (.02, 1.32, .05))
        ribs.append(tube(ended([((side * size, y + lean * i, high * size), thick) for i, (side, high, thick) in enumerate(bow)]),
                         bone, sides=5))
    line = ((2.9, -.10), (2.35, .22), (1.8, .55), (1.36, .76), (.92, 1.08), (.42, 1.34), (-.1, 1.42), (-.62, 1.24),
            (-1.1, .88), (-1.5, .36))
    spine = []
    for (y, z), (after, low) in zip(line, line[1:]):               # three joints to each piece
        for part in np.arange(0, 1, 1 / 6):
            thick = .105 if round(part * 6) % 2 else .060
            spine.append(((0, y + (after - y) * part, z + (low - z) * part), thick * (.55 if y > 2 else 1)))
    horn = tube([((.16, -1.78, .17), .075), ((.46, -1.70, .25), .065), ((.66, -1.78, .47), .045), ((.70, -1.98, .69), .01)], bone,
                sides=5)
    skull = tube(ended([((0, -1.55, .11), .17, .15), ((0, -1.78, .14), .24, .20), ((0, -2.05, .08), .20, .17),
                        ((0, -2.40, .01), .13, .12), ((0, -2.62, -.03), .12, .09)]), bone, sides=7, front=(0, 0, 1))
    return Solid([*both([*ribs, horn]), tube(ended(spine), bone, sides=5), skull])


SNOWY = {'under': SNOW, 'covered': .42, 'facets': 1.0}
MOSSY = {'made_of': (.47, .49, .47), 'covered': .52, 'facets': 1.0, 'bands': .12, 'cut_by': SPLIT}
LAYERED = {'made_of': RED, 'under': SAND, 'facets': .8, 'bands': .25}

ROCKS = {
    'rock': lambda: group(.95, (3, .95, .85, (0, 0)), (6, .42, .85, (.90, -.45)), **MOSSY),
    'boulder': lambda: group(2.2, (8, 2.1, 1.15, (0, 0)), (12, .95, .95, (1.75, -.75)), (19, .5, .85, (-1.55, -1.05)), **MOSSY),
    'snowy_boulder': lambda: group(1.9, (14, 1.6, .78, (0, 0)), (17, .9, .85, (1.45, -.5)), (19, .5, .8, (-1.35, -.9)), **SNOWY),
    'red_boulder': lambda: group(1.9, (22, 1.5, .95, (0, 0)), (25, .9, .75, (1.4, -.6)), (27, .5, .8, (-1.4, -.9)), **LAYERED),
    'pebbles': lambda: group(.5, (51, .20, .6, (0, 0)), (52, .13, .7, (.42, .20)), (53, .09, .7, (-.35, .42)), (54, .15, .5, (-.62, -.30)),
                             (55, .08, .7, (.25, -.55)), covered=2),
    'old_bones': old_bones,
    'red_spire': lambda: group(3, (31, 1.9, 2.6, (0, 0)), (33, 1.6, 1.7, (1.9, .3)), (35, 1.3, .9, (-1.8, -.7)),
                               (36, .7, .8, (1.2, -1.7)), **LAYERED),
}
