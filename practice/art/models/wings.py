"""Feathered wings, worn on the back. Their origin is the bone that carries them."""
import math

import numpy as np

from paints import flat, over, smooth
from pieces import both, strand

ROOT = np.array((.045, .135, .10))                             # of the left one


def feather(turn, long, thick, back, paint):
    """From the root outwards, so many degrees above the level; the middle stands further back than the tip."""
    way = np.array((math.cos(math.radians(turn)), 0, math.sin(math.radians(turn))))
    middle, end = ROOT + way * long * .55 + (0, back + .05, .05), ROOT + way * long + (0, back, 0)
    return strand(ROOT + (0, back * .3, 0), middle, end, thick, paint, (), .16, 6, 6)


def wing(colour, tips):
    def paint(c):
        away = np.linalg.norm(c.place * (1, 0, 1) - ROOT * (1, 0, 1), axis=-1)
        return over(flat(colour, c), smooth(.28, .48, away), tips) * (.90 + .10 * np.sin(c.around * 40))[..., None]
    flight = [feather(74 - 16 * i, .52 - .018 * i, .050, .06 + .012 * i, paint) for i in range(9)]
    cover = [feather(66 - 17 * i, .28 - .010 * i, .042, .020 + .010 * i, paint) for i in range(7)]
    return both(flight + cover)


WINGS = {'swan_wings': lambda: wing((.95, .94, .91), (.68, .78, .88)), 'raven_wings': lambda: wing((.13, .12, .16), (.28, .22, .42))}
