"""What stands where few people live: in the snow and in the dunes. Fronts look along -y, as in village.py."""
import math

import numpy as np

from masonry import DESERT, Masonry
from structures import Structure
from village import door


def snow_roof(s, x, y, eave, ridge):
    """A hand's breadth of snow on boards, which has slid a little over the eaves."""
    for side in (-1, 1):
        def point(along, up, lift=0.0):
            return np.array((along * x * -side, side * y * (1 - up), eave + (ridge - eave) * up + lift))
        parts, ups = (-1, -.9, 0, .9, 1), (0, .12, 1)
        lift = lambda along, up: .30 * (1 if up else .55) * (1 if abs(along) < 1 else .75)
        for a, b in zip(parts, parts[1:]):
            for low, high in zip(ups, ups[1:]):
                s.face((point(a, low, lift(a, low)), point(b, low, lift(b, low)), point(b, high, lift(b, high)),
                        point(a, high, lift(a, high))), 'snow', high=.9)
            s.face((point(a, 0), point(b, 0), point(b, 0, lift(b, 0)), point(a, 0, lift(a, 0))), 'snow')
            s.face((point(b, 0), point(a, 0), point(a, 1), point(b, 1)), 'planks')
        for end in (-1, 1):
            for low, high in zip(ups, ups[1:]):
                edge = [point(end, low), point(end, high), point(end, high, lift(end, high)), point(end, low, lift(end, low))]
                s.face(edge if end > 0 else [edge[i] for i in (1, 0, 3, 2)], 'snow')
        for along in np.linspace(-.95, .95, 9):
            long = s.luck.uniform(.12, .42)
            s.turned(point(along, .01, -long), [(.002, 0), (.035, long)], 'snow', 3)


def log_cabin():
    """A hunter's, with a fire inside and snow on its roof."""
    s, x, y, top, ridge = Structure(51), 2.7, 2.1, 2.25, 4.1
    for a, b in (((-x, -y), (x, -y)), ((x, -y), (x, y)), ((x, y), (-x, y)), ((-x, y), (-x, -y))):
        s.face(((*a, 0), (*b, 0), (*b, top), (*a, top)), 'logs')
        s.face(((*a, -.9), (*b, -.9), (*b, 0), (*a, 0)), 'stone')
    for side in (-1, 1):
        for end in (-1, 1):
            s.box((side * x, end * y, -.9), (side * x, end * y, top), .40, .40, up=(0, 1, 0), ends=False)
        s.face(((side * x, -side * y, top), (side * x, side * y, top), (side * x, 0, ridge - .1), (side * x, 0, ridge - .1)),
               'planks')
    snow_roof(s, x + .55, y + .75, top - .35, ridge)
    door(s, -.2, -y, .15, .95, 1.85)
    for place, along in (((1.55, -y, 1.3), (1, 0, 0)), ((-1.75, -y, 1.3), (1, 0, 0)), ((x, 0, 1.3), (0, 1, 0)),
                         ((-x, 0, 1.3), (0, -1, 0))):
        s.window(place, along, .74, .74, False)
        middle = np.array(place) + np.cross(along, (0, 0, 1)) * .12 - (0, 0, .31)
        s.box(middle - np.array(along) * .46, middle + np.array(along) * .46, .22, .10, 'snow')
    s.turned((1.5, .9, 0), [(.46, 2.4), (.42, 4.7), (.52, 4.72), (.52, 4.9), (.30, 5.02), (.02, 5.03)], 'stone', 4, math.pi / 4)
    return s


def sledge():
    """With furs on it, and its runners turned up in front."""
    s = Structure(52)
    for side in (-.36, .36):
        way = [(-1.15, .06), (.85, .06), (1.15, .20), (1.25, .46)]
        for (a, low), (b, high) in zip(way, way[1:]):
            s.box((a, side, low), (b, side, high), .07, .08)
        for x in (-.8, .6):
            s.box((x, side, .08), (x, side, .36), .06, .06, up=(0, 1, 0))
    s.box((-1.1, 0, .38), (.85, 0, .38), .86, .06, 'planks')
    s.turned((-.55, 0, .40), [(.42, 0), (.44, .22), (.24, .40), (.02, .42)], 'dyed wool', 7)
    s.turned((.30, .05, .40), [(.34, 0), (.32, .20), (.02, .30)], 'tent', 7)
    s.turned((-.55, 0, .78), [(.28, 0), (.20, .07), (.02, .09)], 'snow', 7)
    return s


def awning():
    """A caravan's shade: cloth on poles, and below it a carpet, cushions and jars."""
    s, x, y = Structure(53), 2.6, 1.9
    high = lambda a, b: 2.35 + .55 * math.cos(a * 1.45) * (.4 + .6 * b) - .22 * math.sin(math.pi * (b * .5 + .5)) ** 2 + .28 * b
    lines = np.linspace(-1, 1, 7)
    for a, b in zip(lines, lines[1:]):
        corner = lambda u, v, up=0: (u * x, v * y, high(u, v) + up)
        for low, top in ((-1, -.33), (-.33, .33), (.33, 1)):
            s.face((corner(a, low), corner(b, low), corner(b, top), corner(a, top)), 'desert cloth', (a + 1) * x)
        s.face((corner(a, -1, -.32), corner(b, -1, -.32), corner(b, -1), corner(a, -1)), 'desert cloth', (a + 1) * x)
        s.face(((a * x, y + .5, 0), (b * x, y + .5, 0), corner(b, 1), corner(a, 1)), 'desert cloth', (a + 1) * x)
    for u in (-1, 0, 1):
        for v in (-1, 1):
            s.box((u * x, v * y, -.2), (u * x, v * y, high(u, v) + .18), .09, .09, up=(0, 1, 0), ends=False)
    for side in (-1, 1):
        s.box((side * x, -y, high(side, -1)), (side * (x + 1.1), -y - .9, 0), .025, .025, 'straw', ends=False)
    for wide, deep, high_up, look in ((1.9, 1.3, .05, 'dyed wool'), (1.6, 1.0, .07, 'desert cloth')):
        s.face(((-wide, -deep, high_up), (wide, -deep, high_up), (wide, deep, high_up), (-wide, deep, high_up)), look, 0)
    for px, py, look in ((-1.4, .7, 'blue wool'), (-.7, .95, 'pumpkins'), (.1, .9, 'dyed wool')):
        s.turned((px, py, .07), [(.30, 0), (.36, .12), (.26, .25), (.02, .27)], look, 6)
    for px, py, size in ((1.5, .8, 1.0), (1.95, .35, .75), (1.35, .2, .55)):
        s.turned((px, py, .03), [(.16 * size, 0), (.30 * size, .34 * size), (.26 * size, .60 * size), (.12 * size, .74 * size),
                                 (.17 * size, .84 * size)], 'tiles', 7)
    return s


def sunken_pier():
    """Half of a gate in the dunes."""
    s = Masonry(55, DESERT)
    s.lay(-.60, .60, [(-.6, 3.5), (.6, 3.5)], 1.2, -.8)
    for low, high in ((.06, .50), (3.38, 3.78)):                # its foot and its head are wider
        s.stone([(-.76, low), (.76, low), (.76, high), (-.76, high)], 1.46)
    s.strew([(.95, -.7, .42), (-.9, -.85, .30)])
    return s


def sunken_arch():
    """Rests on two piers, 2.1 metres to each side; the wall above it has fallen on one of them."""
    s = Masonry(56, DESERT)
    s.arch([(1.50, 3.4)] + [(1.50 * math.cos(t), 3.75 + 1.50 * math.sin(t)) for t in np.linspace(0, math.pi, 13)]
           + [(-1.50, 3.4)], .85, 1.1)
    for left, right, low, high in ((-2.75, -2.1, 3.76, 4.32), (-2.7, -1.75, 4.3, 4.82), (-2.55, -1.35, 4.8, 5.3), (-1.9, -.85, 5.28, 5.75)):
        s.stone([(left, low), (right, low), (right, high), (left, high)], .95)
    return s


def sunken_column():
    """Its drums have slipped a little, and lean with the dune."""
    s, low = Masonry(54, DESERT), -.7
    for radius, high in ((.66, .86), (.50, .62), (.47, .74), (.44, .52)):
        drum = [(math.cos(t) * radius, math.sin(t) * radius) for t in np.linspace(0, math.tau, 9)[:8]]
        lean = .07 + s.luck.uniform(-.03, .03)
        upright = np.array(((1, lean, 0), (0, 0, -1), (-lean, 1, 0)))
        s.stone(drum, high, (.09 * low + s.luck.uniform(-.03, .03), s.luck.uniform(-.04, .04), low + high / 2), upright, drum=True)
        low += high - .02
    return s


OUTLANDS = {thing.__name__: thing for thing in (log_cabin, sledge, awning, sunken_pier, sunken_arch, sunken_column)}
