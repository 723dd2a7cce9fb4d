"""A dog asleep beside a fire: curled up, its head on its paws and its tail around them.

It stays as it is, so that it needs no bones. One looks at it along y; measures are metres from the middle of the curl."""
import math
from dataclasses import replace

import numpy as np

from beasts import LENGTHWISE
from paints import flat, noise, over, plain, smooth
from pieces import ball, ended, strand, tube
from rig import unit

TAN, SADDLE, CREAM, DARK = (.74, .47, .24), (.40, .23, .13), (.96, .89, .76), (.13, .08, .07)
COLLAR = (.78, .12, .10)
SIZE = .90                                # of the measures below; paints see the dog as large as it gets


def coat(c):
    """Tan, with a dark saddle on the back and pale where it lies on the ground."""
    up, shag = c.normal[..., 2], noise(c.place, (26, 26, 60), 3)
    colour = flat(TAN, c) * (.86 + .26 * shag)[..., None]
    colour = over(colour, .85 * smooth(.15, .60, up + .35 * (shag - .5)) * smooth(.13, .19, c.z), SADDLE)
    return over(colour, .9 * smooth(.15, -.35, up), CREAM)


def tipped(c):
    """Of the tail: pale at its end."""
    return over(flat(SADDLE, c), smooth(.16, .12, c.left), CREAM)


def face(c):
    """Pale, with a tan patch around the ear and the eye."""
    patch = smooth(.135, .165, c.left + .02 * noise(c.place, 40, 3)) * smooth(.95, .75, c.normal[..., 2])
    return over(flat(CREAM, c), patch, TAN)


def flowing(path, steps=4):
    """The same path with more rings, without corners, and with round ends."""
    path = np.array(path, float)
    held = np.concatenate([2 * path[:1] - path[1:2], path, 2 * path[-1:] - path[-2:-1]])
    rings = []
    for a, b, c, d in zip(held, held[1:], held[2:], held[3:]):
        for t in np.arange(steps) / steps:
            rings.append(b + .5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a))))
    rings.append(path[-1])
    return dome(rings[0], rings[1])[::-1] + rings + dome(rings[-1], rings[-2])


def dome(last, before):
    """Rings that close the end of a path."""
    out = unit((last - before)[:3])
    return [np.concatenate([last[:3] + out * last[3:].min() * math.sin(turn), last[3:] * math.cos(turn)])
            for turn in np.radians((28, 55, 78))]


def lying(path, paint, sides=12):
    """A body along a path of (x, y, height of its middle, half width, half height)."""
    return tube(ended([(ring[:3], *ring[3:]) for ring in flowing(path)]), paint, sides=sides, **LENGTHWISE)


def curl(*rings):
    """Such a path from (degrees on the curl, half width, half height): 0 lies to the right, 90 behind."""
    return [(.235 * math.cos(math.radians(turn)), .165 * math.sin(math.radians(turn)) + .03, high * .92, wide, high)
            for turn, wide, high in rings]


def head():
    """Lies on the paws and looks to the right, so that one sees its whole profile, with the eye closed."""
    nose, neck = np.array((.235, -.300, .098)), np.array((-.085, -.225, .180))
    along = unit(nose - neck)
    near = unit(np.cross(along, (0, 0, 1)))                    # towards who looks at it
    up = np.cross(near, along)
    at = lambda ahead, aside=0.0, high=0.0: neck + along * ahead + near * aside + up * high
    skull = [(*at(ahead, high=high), wide, tall) for ahead, high, wide, tall in (
        (-.02, .000, .080, .082), (.035, .014, .106, .102), (.100, .014, .106, .100), (.158, -.005, .080, .075),
        (.202, -.016, .058, .053), (.270, -.018, .053, .048), (.325, -.018, .044, .039))]
    lid = strand(at(.128, .094, .036), at(.155, .094, .004), at(.184, .070, .028), .012, plain(DARK), [], 1, 6, 5)
    mouth = strand(at(.336, .030, -.034), at(.276, .056, -.046), at(.205, .060, -.034), .006, plain(DARK), [], 1, 5, 4)
    ears = [strand(at(.030, side * .062, .090), at(.000, side * .175, .095), at(.045, side * .150, -.050), .064, plain(SADDLE, .3), [],
                   .28, 9, 10, front=near) for side in (1, -1)]
    return [lying(skull, face, 14), ball(at(.362, 0, .008), .029, plain(DARK), []), lid, mouth, *ears]


def sleeping_dog():
    body = lying(curl((-28, .085, .090), (-5, .125, .132), (25, .138, .152), (55, .132, .160), (90, .130, .170),
                      (125, .138, .172), (160, .146, .164), (190, .134, .150), (208, .105, .125)), coat, 16)
    neck = lying([(-.215, -.04, .150, .120, .125), (-.165, -.135, .160, .096, .100), (-.085, -.205, .165, .080, .084)], coat)
    collar = tube([((-.165, -.135, .162), .104, .108, (.75, -.66, 0)), ((-.142, -.157, .164), .101, .105, (.75, -.66, 0))], plain(COLLAR),
                  sides=14, **LENGTHWISE)
    thigh = lying([(.275, .030, .125, .050, .070), (.235, -.055, .125, .090, .118), (.175, -.125, .090, .070, .085),
                   (.130, -.155, .060, .040, .050)], coat)
    paws = [lying([(-.20, -.13, .050, .050, .048), (-.09, -.24 - off, .042, .040, .040), (.06, -.300 - off, .036, .034, .034),
                   (.150 + ahead, -.325 - off, .036, .040, .034), (.185 + ahead, -.330 - off, .030, .030, .026)], plain(CREAM, .2), 10)
            for off, ahead in ((.0, .075), (.066, -.055))]
    tail = lying([(.270, .06, .070, .040, .044), (.365, -.04, .050, .042, .044), (.375, -.17, .046, .046, .044),
                  (.320, -.270, .042, .042, .040), (.255, -.330, .034, .022, .022)], tipped, 10)
    return [replace(piece, rows=piece.rows * SIZE) for piece in (body, neck, collar, thigh, *paws, tail, *head())]
