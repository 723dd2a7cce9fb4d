"""What gives walkers a goal: a bridge, a chapel and the ruins of one, the place where hens live, and what grows or
hangs beside their way."""
import math

import numpy as np

from masonry import Masonry
from structures import Structure
from village import log


def ruined_gable():
    """What is left of a chapel's end: a pointed doorway, and on one side more of the wall than on the other."""
    s, spring, tall = Masonry(111), 1.75, 3.35
    edge = [(half, high) for half, high in ((.98, .06), (1.0, .9), (.98, spring), (.84, 2.32), (.52, 2.88), (0, tall))]
    opening = lambda high: float(np.interp(high, *zip(*[(z, x + .24) for x, z in edge], (tall + .45, -1))))
    s.lay(-2.55, 2.55, [(-2.55, 2.3), (-1.7, 3.1), (-.9, 4.0), (-.25, 4.35), (.35, 4.2), (.9, 3.6), (1.3, 2.7), (1.6, 1.7),
          (2.1, 1.4), (2.55, .7)],
          opening=opening)
    s.arch(edge + [(-x, z) for x, z in edge[-2::-1]], deep=.78)
    s.strew([(1.55, -.95, .52), (2.3, -.75, .36), (2.0, -1.35, .26), (-1.6, -.85, .34), (1.9, .9, .46), (-2.4, .7, .38)])
    s.ivy(-2.2, 1.2, 2.9, .66, 80)
    return s


def ruined_arch():
    """A doorway that has lost its house, and a stump of the wall beside it."""
    s = Masonry(28)
    bow = [(.90 * math.cos(t), 1.9 + .90 * math.sin(t)) for t in np.linspace(0, math.pi, 9)]
    edge = [(.90, .06), (.90, 1.0), *bow, (-.90, 1.0), (-.90, .06)]
    s.lay(-2.0, 2.6, [(-2.0, .9), (-1.5, 1.7), (-1.2, 2.2), (-1.1, .1), (1.1, .1), (1.15, 2.3), (1.7, 1.9), (2.6, .8)],
          opening=lambda high: 1.1)
    s.arch(edge, .38, .80)
    s.strew([(1.7, -.85, .46), (-1.75, -.75, .34), (2.4, .75, .38)])
    s.ivy(1.9, -.7, 2.0, .68, 45)
    return s


def chapel():
    """Small and white, with a bell below its spire: one sees it from far away."""
    s, x, y, foot, top, ridge = Structure(36), 2.6, 1.9, .3, 2.7, 4.9
    for a, b in (((-x, -y), (x, -y)), ((x, -y), (x, y)), ((x, y), (-x, y)), ((-x, y), (-x, -y))):
        s.face(((*a, -1.9), (*b, -1.9), (*b, foot + .2), (*a, foot + .2)), 'plaster', high=.3)
        s.face(((*a, foot + .2), (*b, foot + .2), (*b, top), (*a, top)), 'plaster')
    for side in (-1, 1):
        s.face(((side * x, -side * y, top), (side * x, side * y, top), (side * x, 0, ridge - .1), (side * x, 0, ridge - .1)),
               'plaster')
        s.window((side * .9, -y, 1.7), (1, 0, 0), .5, 1.1, False)
        s.window((side * .9, y, 1.7), (-1, 0, 0), .5, 1.1, False)
    s.roof(2 * x + .7, 2 * y + .8, top - .2, ridge, 5, 'slates', .06)
    s.face(((-x - .04, .5, foot), (-x - .04, -.5, foot), (-x - .04, -.5, 2.2), (-x - .04, .5, 2.2)), 'planks')
    s.box((-1.75, 0, 3.9), (-1.75, 0, 5.6), 1.1, 1.1, 'plaster', up=(0, 1, 0))
    for a in (-.42, .42):
        for b in (-.42, .42):
            s.box((-1.75 + a, b, 5.6), (-1.75 + a, b, 6.35), .16, .16, up=(0, 1, 0), ends=False)
    s.turned((-1.75, 0, 5.62), [(.26, .05), (.20, .35), (.02, .50)], 'iron', 7)
    s.turned((-1.75, 0, 6.3), [(.98, 0), (.52, .75), (.02, 2.3)], 'slates', 4, math.pi / 4)
    s.box((-1.75, 0, 8.5), (-1.75, 0, 9.2), .07, .07, 'iron', up=(0, 1, 0))
    s.box((-1.75, -.22, 8.95), (-1.75, .22, 8.95), .07, .07, 'iron')
    return s


def hen_house():
    """On legs, for the fox; with a ladder, and straw in its door."""
    s = Structure(37)
    for x in (-.75, .75):
        for y in (-.5, .5):
            s.box((x, y, -.2), (x, y, 1.35), .10, .10, up=(0, 1, 0), ends=False)
    s.box((-.8, 0, .55), (.8, 0, .55), 1.1, .06, 'planks')
    for a, b in (((-.75, -.5), (.75, -.5)), ((.75, -.5), (.75, .5)), ((.75, .5), (-.75, .5)), ((-.75, .5), (-.75, -.5))):
        s.face(((*a, .55), (*b, .55), (*b, 1.35), (*a, 1.35)), 'planks')
    for side in (-1, 1):
        s.face(((side * .75, -side * .5, 1.35), (side * .75, side * .5, 1.35), (side * .75, 0, 1.85), (side * .75, 0, 1.85)), 'planks')
    s.roof(1.95, 1.5, 1.22, 1.92, 3, 'thatch', .04)
    s.face(((-.45, -.52, .60), (-.02, -.52, .60), (-.02, -.52, 1.12), (-.45, -.52, 1.12)), 'timber', high=.1)
    s.box((-.42, -.54, .62), (-.05, -.54, .62), .10, .10, 'thatch')
    s.box((-.24, -.55, .58), (-.24, -1.45, .02), .36, .04, 'planks')
    for part in np.linspace(.15, .9, 5):
        s.box((-.42, -.55 - .9 * part, .62 - .56 * part), (-.06, -.55 - .9 * part, .62 - .56 * part), .04, .04, ends=False)
    return s


def feeding_place():
    """A trough, and grain that hens have left around it."""
    s = Structure(38)
    s.box((-.6, 0, .07), (.6, 0, .07), .26, .06)
    for side in (-1, 1):
        s.box((-.62, side * .16, .17), (.62, side * .16, .17), .05, .20)
        s.box((side * .60, -.15, .16), (side * .60, .15, .16), .05, .22)
    s.face(((-.58, -.14, .19), (.58, -.14, .19), (.58, .14, .19), (-.58, .14, .19)), 'straw')
    for i in range(45):
        turn, far = i * 2.4, .40 + 1.1 * s.luck.random() ** .8
        x, y, size = math.cos(turn) * far, math.sin(turn) * far * .8 - .3, s.luck.uniform(.02, .036)
        a, b, c = (np.array((x + math.cos(turn + k) * size, y + math.sin(turn + k) * size, 0)) for k in (0, 2.1, 4.2))
        tip = np.array((x, y, .06))
        for low, high in ((a, b), (b, c), (c, a)):
            s.face((low, high, tip, tip), 'straw', .3, .4, .9)
    return s


def glowing_mushrooms():
    """A family of them, which shine in the shade of a wet wood."""
    s = Structure(57)
    for x, y, tall, wide in ((0, 0, .27, .11), (.15, .06, .17, .075), (-.13, .08, .20, .085), (.05, -.15, .11, .055)):
        s.turned((x, y, 0), [(.026, -.05), (.018, tall)], 'linen', 3)
        s.turned((x, y, tall), [(wide, -.025), (wide * .72, .045), (.004, .085)], 'glowing caps', 6)
    return s


def wall_along_top(s, at, sides, foot, top, high=.5):
    """A piece of a wall whose courses run along its top, however that bends. at(x, z) is where a point of it lies."""
    for course in range(math.ceil(max(t - f for t, f in zip(top, foot)) / high)):
        upper, lower = ([max(t - down * high, f) for t, f in zip(top, foot)] for down in (course, course + 1))
        s.corners.append([np.array(at(x, z)) for x, z in ((sides[0], lower[0]), (sides[1], lower[1]), (sides[1], upper[1]),
                                                          (sides[0], upper[0]))])
        part = [1 - (u - l) / high for u, l in zip(upper, lower)]             # of the course that the foot cuts off
        shift = .61 * course
        s.places.append([(shift - sides[0], part[0]), (shift - sides[1], part[1]), (shift - sides[1], 1), (shift - sides[0], 1)])
        s.looks.append('weathered stone')


def stone_bridge():
    """Over a brook, for who goes along x. Its top lies at the middle, and the land below its deck bends as the deck does:
    that carries whoever crosses, see practice/maker/land.h."""
    s, half, aside, thick = Structure(49), 4.7, 1.55, .52
    deck = lambda x: .04 - .04 * x * x
    rail = lambda x: deck(x) + .60
    corners = (-5.5, -5, -3, -1, 1, 3, 5, 5.5)                            # the land's own: between them it is level
    for a, b in zip(corners, corners[1:]):
        low, high = (deck(x) if abs(x) <= 5 else -1.1 for x in (a, b))
        s.face(((b, -aside, high), (b, aside, high), (a, aside, low), (a, -aside, low)), 'cobbles')

    span, springs, crown = 1.75, -1.6, -.42                               # the vault stands in the water
    vault = lambda x: springs + (crown - springs) * math.sqrt(max(1 - (x / span) ** 2, 0))
    bow = span * np.cos(np.linspace(math.pi, 0, 11))
    places = [-half, -4.0, -3.2, -2.4, *bow, 2.4, 3.2, 4.0, half]
    for side in (-1, 1):
        at = lambda x, y, z: (-side * x, side * y, z)                     # both sides are built as one sees them from outside
        inner, outer = aside, aside + thick
        for a, b in zip(places[::-1], places[-2::-1]):
            foot = [vault(x) if abs(x) <= span and abs(a + b) < 2 * span else -2.6 for x in (a, b)]
            wall_along_top(s, lambda x, z: at(x, outer, z), (a, b), foot, (rail(a), rail(b)))
            s.face((at(b, inner, deck(b) - .1), at(a, inner, deck(a) - .1), at(a, inner, rail(a)), at(b, inner, rail(b))),
                   'weathered stone')
            if abs(a + b) < 2 * span:                                     # below the vault it is dark
                s.face((at(a, outer - .16, -2.6), at(b, outer - .16, -2.6), at(b, outer - .16, foot[1]), at(a, outer - .16, foot[0])),
                       'iron', high=.1)
        rim = [at((span + .10) * math.cos(t), outer - .09, springs + (crown - springs + .10) * math.sin(t))
               for t in np.linspace(math.pi, 0, 11)]
        for start, end in zip(rim, rim[1:]):                              # its stones stand out a little
            s.box(start, end, .24 + .05 * s.luck.random(), .26, 'weathered stone', up=(0, 1, 0), ends=False)
        x = -half
        while x < half - .2:                                              # coping stones, each cut by itself
            end = min(x + s.luck.uniform(.55, .95), half)
            tall, wide = s.luck.uniform(.15, .20), thick + s.luck.uniform(.08, .16)
            middle = aside + thick / 2
            s.box(at(x + .012, middle, rail(x) + tall / 2), at(end - .012, middle, rail(end) + tall / 2), wide, tall, 'mossy stone',
                  ends=False)
            x = end
        for end in (-1, 1):
            x, y, foot = end * (half + .22), side * (aside + thick / 2), rail(half) - .10
            s.box((x, y, -2.2), (x, y, foot + .38), .66, .66, 'weathered stone', up=(0, 1, 0), ends=False)
            s.box((x, y, foot + .38), (x, y, foot + .52), .80, .80, 'mossy stone', up=(0, 1, 0))
            s.turned((x, y, foot + .52), [(.50, 0), (.30, .12), (.01, .17)], 'mossy stone', 4, math.pi / 4)
    return s


def log_step():
    """Lies across a steep path and is half dug in; the hill rises to the north."""
    s = Structure(50)
    log(s, (-1.1, 0, .03), (1.1, .04, .05), .15)
    for side in (-1, 1):
        s.box((side * .78, -.17, -.3), (side * .78, -.15, .22), .08, .08, up=(0, 1, 0))
        s.turned((side * 1.2, .10, -.14), [(.22, 0), (.18, .22), (.03, .32)], 'bare rock', 5, side)
    return s


def water_lilies():
    """Round leaves on still water, and a few blossoms between them."""
    s = Structure(48)
    for i in range(13):
        turn, far, size = i * 2.4, .95 * math.sqrt(i / 13) + .05, s.luck.uniform(.13, .22)
        x, y = math.cos(turn) * far, math.sin(turn) * far * .8
        edge = [np.array((x + math.cos(turn + t) * size, y + math.sin(turn + t) * size, .015 + .002 * i))
                for t in np.linspace(.25, math.tau - .25, 7)]          # with a notch
        middle = np.array((x, y, .012 + .002 * i))
        for a, b in zip(edge, edge[1:]):
            s.face((a, b, middle, middle), 'leaves', .3, .3, .9)
        if i % 4 == 1:
            s.turned((x, y, .02), [(.03, 0), (.10, .05), (.07, .10)], 'linen', 6)
            s.turned((x, y, .05), [(.035, 0), (.002, .05)], 'pumpkins', 5)
    return s


def pennants():
    """Nine metres of them between two masts, high enough for riders."""
    s, half, tall = Structure(47), 4.5, 4.3
    for side in (-1, 1):
        s.box((side * half, 0, -.3), (side * half, 0, tall + .25), .11, .11, up=(0, 1, 0), taper=.7)
    hangs = lambda x: tall - .75 * (1 - (x / half) ** 2)
    places = np.linspace(-half, half, 14)
    for i, (a, b) in enumerate(zip(places, places[1:])):
        s.box((a, 0, hangs(a)), (b, 0, hangs(b)), .025, .025, 'straw', ends=False)
        look = ('dyed wool', 'pumpkins', 'blue wool', 'linen')[i % 4]
        left, right, middle = a + .05, b - .05, (a + b) / 2
        tip = (middle + .04, .14, hangs(middle) - .72)
        flag = [(left, 0, hangs(left)), tip, tip, (right, 0, hangs(right))]
        s.cloth(flag, look, high=.9)
    return s


WAYSIDE = {thing.__name__: thing for thing in (
    glowing_mushrooms, pennants, stone_bridge, log_step, water_lilies, ruined_gable, ruined_arch, chapel, hen_house,
    feeding_place)}
