"""What stands in the practice village and on the moor. Fronts look along -y. practice/land/things.json tells their measures."""
import math

import numpy as np

from goods import APPLES, ORANGES, PEARS, PLUMS, basket, heap, planted_cabbage, planted_gourd, roll, round_fruit, tousled
from masonry import Masonry
from rig import unit
from structures import Structure, ring


def walls(s, x, y, foot, top, posts, look='plaster', foundation=True):
    """Plaster between beams on a stone foot; posts = where they stand on the long sides."""
    corners = [(-x, -y), (x, -y), (x, y), (-x, y)]
    for i, a in enumerate(corners):
        b = corners[(i + 1) % 4]
        s.face(((*a, foot), (*b, foot), (*b, top), (*a, top)), look)
        s.box((*a, foot), (*a, top), .26, .26, up=(0, 1, 0))
        if not foundation:
            continue
        wide = [(px + math.copysign(.10, px), py + math.copysign(.10, py)) for px, py in (a, b)]
        s.face(((*wide[0], -1.0), (*wide[1], -1.0), (*wide[1], foot), (*wide[0], foot)), 'stone')
    for side in (-1, 1):
        for height in (foot + .08, top - .06):
            s.box((-x, side * (y + .03), height), (x, side * (y + .03), height), .16, .20)
            s.box((side * (x + .03), -y, height), (side * (x + .03), y, height), .17, .22)
        for post in posts:
            s.box((post, side * (y + .03), foot), (post, side * (y + .03), top), .15, .17, up=(1, 0, 0))
        for near, far in ((-x, posts[0]), (x, posts[-1])):
            s.box((near, side * (y + .03), foot + .1), (far, side * (y + .03), foot + .55 * (top - foot)), .11, .15)
        for post in (-y / 3, y / 3):
            s.box((side * (x + .03), post, foot), (side * (x + .03), post, top), .14, .17, up=(0, 1, 0))


def gables(s, x, y, eave, ridge, look='plaster'):
    for side in (-1, 1):
        s.face(((side * x, -side * y, eave), (side * x, side * y, eave), (side * x, 0, ridge - .15), (side * x, 0, ridge - .15)),
               look)
        s.box((side * (x + .03), 0, eave), (side * (x + .03), 0, ridge - .2), .13, .17, up=(0, 1, 0))
        s.box((side * (x + .03), -y * .55, (eave + ridge) / 2 - .1), (side * (x + .03), y * .55, (eave + ridge) / 2 - .1), .13,
              .16)


def door(s, x, y, foot, wide=1.1, tall=2.05):
    s.face(((x - wide / 2, y - .06, foot), (x + wide / 2, y - .06, foot), (x + wide / 2, y - .06, foot + tall),
            (x - wide / 2, y - .06, foot + tall)), 'planks')
    for side in (-1, 1):
        s.box((x + side * (wide / 2 + .05), y - .08, foot), (x + side * (wide / 2 + .05), y - .08, foot + tall), .16, .16,
              up=(0, 1, 0))
    s.box((x - wide / 2 - .2, y - .10, foot + tall + .05), (x + wide / 2 + .2, y - .10, foot + tall + .05), .22, .18)
    for step in range(max(1, round(foot / .2))):
        rise = foot - .1 - .2 * step
        s.box((x - wide * .75, y - .35 - .3 * step, rise), (x + wide * .75, y - .35 - .3 * step, rise), .6, .2, 'flagstone')


def chimney(s, place, low, high):
    s.turned((*place, 0), [(.50, low), (.46, high), (.58, high + .04), (.58, high + .22), (.02, high + .24)], 'stone', 4,
             math.pi / 4)


def fence():
    """Three metres, with the posts at its ends."""
    s = Structure(7)
    for x in (-1.5, 0, 1.5):
        s.box((x, 0, -.3), (x + s.luck.uniform(-.04, .04), 0, 1.05 + s.luck.uniform(-.05, .07)), .14, .14, up=(0, 1, 0), taper=.8)
    for height in (.42, .82):
        for x in (-1.5, 0):
            s.box((x - .12, -.09, height + s.luck.uniform(-.04, .04)), (x + 1.62, -.09, height + s.luck.uniform(-.04, .04)), .05,
                  .13)
    return s


def well():
    s = Structure(8)
    s.turned((0, 0, 0), [(1.0, -.3), (.95, .75), (1.02, .78), (1.02, .90), (.72, .90), (.70, .2)], 'stone', 10)
    s.turned((0, 0, 0), [(.70, .25), (.02, .25)], 'iron', 10)
    for side in (-1, 1):
        s.box((side * .95, 0, .3), (side * .95, 0, 2.2), .14, .14, up=(0, 1, 0))
    s.box((-1.05, 0, 1.75), (1.05, 0, 1.75), .13, .13)
    s.turned((0, 0, 0), [(.02, 1.75)], 'timber')
    s.box((-.12, 0, 1.65), (-.12, 0, 1.12), .025, .025, 'straw', up=(0, 1, 0))
    s.turned((-.12, 0, .88), [(.11, 0), (.15, .26), (.11, .24), (.02, .06)], 'timber', 8)
    s.roof(2.5, 1.7, 2.05, 2.75, 4, 'slates', .04)
    return s


def market_stall(awning='red cloth', goods=(ORANGES, APPLES, PEARS, PLUMS), laid_out=None):
    """A table below an awning, with baskets of goods. laid_out: what lies before them, in a row."""
    s = Structure(9)
    for x in (-1.3, 1.3):
        s.box((x, -.8, 0), (x, -.8, 2.02), .10, .10, up=(0, 1, 0))
        s.box((x, .8, 0), (x, .8, 2.52), .10, .10, up=(0, 1, 0))
        s.box((x, -.8, 2.00), (x, .8, 2.49), .08, .09)            # below the cloth
    for part in range(6):
        a, b = -1.5 + .5 * part, -1.0 + .5 * part
        dip = lambda x: -.06 * math.sin(math.pi * (x + 1.5) / 3)
        s.face(((a, -1.15, 1.98 + dip(a)), (b, -1.15, 1.98 + dip(b)), (b, .95, 2.62), (a, .95, 2.62)), awning, shift=a + 1.5)
        s.face(((a, -1.15, 1.74 + dip(a)), (b, -1.15, 1.74 + dip(b)), (b, -1.15, 1.99 + dip(b)), (a, -1.15, 1.99 + dip(a))),
               awning, shift=a + 1.5)
    s.box((-1.35, -.25, .88), (1.35, -.25, .88), .95, .07, 'planks')
    s.face(((-1.3, -.70, .05), (1.3, -.70, .05), (1.3, -.70, .86), (-1.3, -.70, .86)), 'planks')
    for side in (-1, 1):
        s.face(((side * 1.3, -.7 * side, .05), (side * 1.3, .2 * side, .05), (side * 1.3, .2 * side, .86),
                (side * 1.3, -.7 * side, .86)), 'planks')
    for i, x in enumerate((-.95, -.35, .30, .92)):
        basket(s, (x, -.30, .92), goods[i], .23, .6)
    for x in np.arange(-1.15, 1.2, .23) if laid_out else ():
        s.box((x, -.66, .95), (x + s.luck.uniform(-.04, .04), -.48, .96), .10, .07, laid_out, taper=.4)
    return s


def fish_stall():
    return market_stall('blue cloth', ('fish', ORANGES, 'fish', 'linen'), 'fish')


def bread_stall():
    return market_stall('yellow cloth', ('bread', APPLES, 'bread', ORANGES), 'bread')


def clothes_line():
    """Five metres of washing, in the wind."""
    s = Structure(31)
    for x in (-2.5, 2.5):
        s.box((x, 0, -.3), (x, 0, 2.0), .10, .10, up=(0, 1, 0), taper=.8)
    sag = lambda x: 1.92 - .16 * (1 - (x / 2.5) ** 2)
    for a, b in zip(np.linspace(-2.5, 2.5, 6), np.linspace(-2.5, 2.5, 6)[1:]):
        s.box((a, 0, sag(a)), (b, 0, sag(b)), .02, .02, 'straw')
    for x, wide, long, look in ((-1.75, .80, 1.15, 'linen'), (-.80, .62, .85, 'dyed wool'), (.05, .75, 1.20, 'linen'),
                                (.95, .55, .70, 'blue wool'), (1.75, .70, 1.05, 'linen')):
        for part in range(3):                                  # it bulges more and more towards its end
            top, end = part / 3, (part + 1) / 3
            corner = lambda side, down: (x + side * wide / 2 * (1 - .06 * down), .34 * down ** 2 + .03 * side * down,
                                         sag(x) - long * down)
            sheet = (corner(-1, end), corner(1, end), corner(1, top), corner(-1, top))
            s.cloth(sheet, look)
    return s


def tub_of_flowers():
    """Half a barrel of earth. What blooms in it is a plant of its own, see potted_flowers in practice/land/trees.json."""
    s = Structure(32)
    s.turned((0, 0, 0), [(.27, -.05), (.34, .20), (.36, .40), (.31, .40), (.30, .34)], 'planks', 12)
    s.turned((0, 0, 0), [(.31, .33), (.02, .37)], 'tilled earth', 12)
    for height, radius in ((.10, .315), (.30, .352)):
        s.turned((0, 0, 0), [(radius - .01, height - .025), (radius + .012, height - .02), (radius + .016, height + .02),
                             (radius, height + .025)], 'iron', 12)
    return s


def vegetable_bed():
    """Cabbages and pumpkins on ridges of earth between boards."""
    s = Structure(33)
    ridge = lambda y: .16 + .06 * math.cos(math.tau * y / .62)
    earth = [[(x, y, ridge(y) + s.luck.uniform(-.015, .015)) for x in np.linspace(-1.6, 1.6, 5)] for y in np.linspace(-.99, .99, 11)]
    for i, (front, back) in enumerate(zip(earth, earth[1:])):
        s.bent((front, back), 'tilled earth', (.7 * i, .7 * i + 3.2), (i % 2, 1 - i % 2), closed=False)
    for side in (-1, 1):
        s.box((-1.65, side * 1.02, .04), (1.65, side * 1.02, .04), .07, .44)
        s.box((side * 1.62, -1.0, .04), (side * 1.62, 1.0, .04), .07, .44)
    for y, plant, big, count in ((-.62, planted_cabbage, .26, 5), (0, planted_gourd, .20, 5), (.62, planted_cabbage, .26, 5)):
        for x in np.linspace(-1.28, 1.28, count):
            plant(s, (x + s.luck.uniform(-.07, .07), y + s.luck.uniform(-.03, .03), .20), big * s.luck.uniform(.82, 1.14))
    return s


def log(s, start, end, thick):
    """It lies, and shows its light wood at both ends."""
    start, end = np.array(start, float), np.array(end, float)
    along = (end - start) / np.linalg.norm(end - start)
    aside, turn = unit(np.cross(along, (0, 0, 1))), s.luck.random() * math.tau
    bark = [(aside * math.cos(turn + t) + np.cross(aside, along) * math.sin(turn + t)) * thick * s.luck.uniform(.92, 1.08)
            for t in np.arange(6) * math.tau / 6]
    for a, b in zip(bark, bark[1:] + bark[:1]):
        s.face((start + a, start + b, end + b, end + a), 'timber')
    for i in (0, 3):
        half = [bark[(i + k) % 6] for k in range(4)]
        s.face([start + corner for corner in half[::-1]], 'bread')
        s.face([end + corner for corner in half], 'bread')


def chopping_block():
    """With what has been split, and what is still to be."""
    s = Structure(34)
    s.turned((0, 0, -.1), [(.34, 0), (.30, .62)], 'timber', 9)
    s.turned((0, 0, -.1), [(.30, .62), (.02, .625)], 'bread', 9)
    for i in range(9):
        turn, far = i * 2.4, .55 + .05 * i
        x, y = math.cos(turn) * far, math.sin(turn) * far * .7
        s.box((x, y, .05), (x + .34 * math.cos(i), y + .34 * math.sin(i), .07), .11, .10, 'bread' if i % 2 else 'timber')
    for row, count in enumerate((6, 5, 4, 2)):
        for i in range(count):
            x, thick = 1.75 + .29 * (i - (count - 1) / 2), s.luck.uniform(.125, .155)
            near = .45 + s.luck.uniform(-.07, .07)
            log(s, (x, near, .13 + .245 * row), (x + s.luck.uniform(-.02, .02), near + .9, .13 + .245 * row), thick)
    return s


def fruit_stall():
    """Apples, cabbages and oranges in crates that lean towards who buys, and baskets on the ground before them."""
    s = Structure(61)
    low, high, front, back = .34, .74, -.30, .38                   # the crates' rims, and where they stand
    for x, look, big in ((-.82, 'apples', .122), (0, 'cabbages', .18), (.82, 'oranges', .122)):
        for side in (-1, 1):
            s.box((x + side * .37, front, low), (x + side * .37, back, high), .05, .22, 'planks', ends=False)
        s.box((x - .39, front, low), (x + .39, front, low), .05, .24, 'planks')
        s.face(((x - .37, front, low), (x + .37, front, low), (x + .37, back, high), (x - .37, back, high)), look, high=.3)
        s.face(((x + .39, back, high - .12), (x - .39, back, high - .12), (x - .39, back, high + .12), (x + .39, back, high + .12)),
               'planks')
        heap(s, (x, (front + back) / 2, low + .02), .68, .62, look, big, high - low)
    for x in (-1.18, 1.18):
        s.box((x, .30, 0), (x, .30, .74), .07, .07, up=(0, 1, 0), ends=False)
        s.box((x, -.24, 0), (x, -.24, .34), .07, .07, up=(0, 1, 0), ends=False)
    s.face(((-1.2, front, 0), (1.2, front, 0), (1.2, front, low), (-1.2, front, low)), 'planks')
    for x, y, filled in ((-.85, -.72, PEARS), (-.25, -.80, PLUMS), (.62, -.74, APPLES)):
        basket(s, (x, y, 0), filled)
    for x, y, look in ((.16, -.98, 'apples'), (.98, -1.12, 'apples'), (-.62, -1.22, 'oranges')):            # they have rolled down
        round_fruit(s, (x, y, .05), .09, look)
    return s


def cloth_stall():
    """The weaver's: some lie on a low table, one of them unrolled over its edge, and others stand in a tub."""
    s = Structure(62)
    s.quality = 62
    s.box((-.95, 0, .56), (.65, 0, .56), .85, .06, 'planks')
    for x in (-.85, .55):
        for y in (-.34, .34):
            s.box((x, y, 0), (x, y, .55), .07, .07, up=(0, 1, 0), ends=False)
    top, thick = .59, .14
    for row, count in enumerate((4, 3, 2)):
        for i in range(count):
            x, z = -.36 + .285 * (i - (count - 1) / 2), top + thick + .24 * row
            near = -.45 + s.luck.uniform(-.05, .05)
            roll(s, (x, near, z), (x, near + .88, z), thick, (i + 2 * row + row // 2) % 4)
    roll(s, (.30, -.44, top + .12), (.30, .44, top + .12), .12, 0)
    way = ((.30, .005), (.64, .01), (.70, -.04), (.73, -.24), (.71, -.46))          # of its loose end, from below the roll
    s.bent([[(x + .025 * side * (z < -.1), .44 * side, top + z - .03 * side * (z < -.3)) for x, z in way] for side in (-1, 1)],
           'cloths', (.05, .45), (.01, .24), closed=False)
    s.turned((1.0, .12, 0), [(.24, 0), (.28, .5), (.24, .48)], 'planks', 9)
    for i in range(4):
        turn = math.tau * i / 4 + .4
        lean = np.array((math.cos(turn), math.sin(turn), 0))
        roll(s, lean * .10 + (1.0, .12, .1), lean * .19 + (1.0, .12, 1.05 + .12 * (i % 3)), .085, i, stands=True)
    return s


def signpost():
    """No wider than what stays whole beside a character: its boards would vanish before the eye."""
    s = Structure(15)
    s.box((0, 0, -.3), (0, 0, 2.55), .13, .13, up=(0, 1, 0), taper=.85)
    for height, turn, long in ((2.25, 15, .60), (1.93, 200, .55), (1.61, 80, .50)):
        c, d = math.cos(math.radians(turn)), math.sin(math.radians(turn))
        s.box((-.1 * c, -.1 * d, height), (long * c, long * d, height), .05, .25, 'planks')
        s.box((long * c, long * d, height), ((long + .17) * c, (long + .17) * d, height), .05, .25, 'planks', taper=.1)
    return s


def lantern():
    s = Structure(16)
    s.turned((0, 0, -.3), [(.25, 0), (.24, .46), (.14, .54)], 'stone', 6)
    s.box((0, 0, .2), (0, 0, 2.8), .13, .13, up=(0, 1, 0), taper=.8)
    s.box((-.16, 0, 2.62), (.64, 0, 2.66), .07, .09)
    s.box((.03, 0, 2.16), (.38, 0, 2.62), .05, .06, up=(0, 1, 0))
    s.box((.54, 0, 2.62), (.54, 0, 2.46), .015, .015, 'iron', up=(0, 1, 0))
    s.turned((.54, 0, 2.06), [(.02, 0), (.12, .01), (.13, .04)], 'iron', 6)
    s.turned((.54, 0, 2.06), [(.10, .04), (.12, .28)], 'lamplight', 6)
    s.turned((.54, 0, 2.06), [(.18, .28), (.04, .41)], 'iron', 6)
    return s


def jetty(half=.95):
    """Eight metres out onto the lake."""
    s = Structure(19)
    for i in range(20):
        y = .4 * i - 3.8
        s.box((-half + s.luck.uniform(-.06, .06), y, .42 + s.luck.uniform(-.01, .01)), (half + s.luck.uniform(-.06, .06), y, .42),
              .36, .07, 'old timber')
    for y in (-3.5, -1.2, 1.2, 3.7):
        for side in (-1, 1):
            s.box((side * (half + .05), y, -2.2), (side * (half + .05), y, .95 + s.luck.uniform(-.1, .1)), .17, .17, 'old timber',
                  up=(0, 1, 0))
        s.box((-half - .1, y, .30), (half + .1, y, .30), .12, .16, 'old timber')
    return s


def pier():
    """One that people walk on: the land rises to just below its boards, and carries them."""
    s = jetty(1.35)
    s.corners = [[np.asarray(corner) - (0, 0, .44) for corner in face] for face in s.corners]
    return s


def tent():
    """Where highwaymen camp."""
    s, tall = Structure(20), 2.1
    for side in (-1, 1):
        rows = [(side * 1.5, -side * 1.7, 0), (side * 1.5, side * 1.7, 0), (side * .03, side * 1.7, tall),
                (side * .03, -side * 1.7, tall)]
        middle = [(side * .72, -side * 1.7, .86), (side * .72, side * 1.7, .86)]
        s.cloth((rows[0], rows[1], middle[1], middle[0]), 'tent')
        s.cloth((middle[0], middle[1], rows[2], rows[3]), 'tent')
        s.cloth([(0, 1.7, 0), (side * 1.5, 1.7, 0), (side * .72, 1.7, .86), (0, 1.7, tall)], 'tent')
    for y in (-1.75, 1.75):
        s.box((0, y, 0), (0, y, tall + .2), .08, .08, up=(0, 1, 0))
    s.box((0, -1.9, tall), (0, 1.9, tall), .07, .07)
    return s


def campfire():
    s = Structure(21)
    for i, place in enumerate(ring((0, 0), .55, 9, 0)):
        s.turned((*place[:2], -.05), [(.16, 0), (.15, .12), (.07, .22), (.02, .22)], 'stone', 5, i)
    for turn in range(0, 180, 45):
        c, d = math.cos(math.radians(turn)), math.sin(math.radians(turn))
        s.box((-.42 * c, -.42 * d, .06), (.12 * c, .12 * d, .32), .09, .09)
    s.turned((0, 0, 0), [(.34, .02), (.15, .10), (.02, .12)], 'hot coals', 8)
    return s


def cottage():
    s, x, y, foot, top, ridge = Structure(), 3.7, 2.85, .45, 2.85, 5.7
    walls(s, x, y, foot, top, (-2.3, -.75, .75, 2.3))
    gables(s, x, y, top, ridge)
    s.roof(2 * x + 1.1, 2 * y + 1.3, top - .24, ridge, 10)
    chimney(s, (1.9, 1.1), 3.4, 6.2)
    door(s, 0, -y, foot)
    for place, along in (((-1.52, -y, 1.8), (1, 0, 0)), ((1.52, -y, 1.8), (1, 0, 0)), ((x, 0, 1.8), (0, 1, 0)),
                         ((-1.52, y, 1.8), (-1, 0, 0)), ((1.52, y, 1.8), (-1, 0, 0)),
                         ((-x, 0, 1.8), (0, -1, 0)), ((x, 0, 3.6), (0, 1, 0)), ((-x, 0, 3.6), (0, -1, 0))):
        s.window(place, along)
    return s


def farmhouse():
    """Long, low and thatched, with a barn door."""
    s, x, y, foot, top, ridge = Structure(24), 5.1, 3.1, .40, 2.75, 6.3
    walls(s, x, y, foot, top, (-3.6, -2.1, -.6, .6, 2.1, 4.2))
    gables(s, x, y, top, ridge, 'planks')
    s.roof(2 * x + 1.2, 2 * y + 1.5, top - .30, ridge, 5, 'thatch', .22)
    chimney(s, (-3.0, .8), 4.2, 6.9)
    door(s, 0, -y, foot)
    door(s, 3.15, -y, foot, 1.9, 2.1)
    for place, along in (((-2.85, -y, 1.75), (1, 0, 0)), ((-1.35, -y, 1.75), (1, 0, 0)), ((1.35, -y, 1.75), (1, 0, 0)),
                         ((-2.85, y, 1.75), (-1, 0, 0)), ((0, y, 1.75), (-1, 0, 0)),
                         ((-x, 0, 1.75), (0, -1, 0)), ((-x, 0, 3.9), (0, -1, 0))):
        s.window(place, along)
    return s


def inn():
    """Two floors, the upper one jutting out, and a sign over the door."""
    s, x, y = Structure(2), 5.6, 3.7
    walls(s, x, y, .5, 3.1, (-3.6, -1.25, 1.25, 3.6), 'stone')
    for side in (-1, 1):
        s.box((-x - .2, side * (y + .30), 3.15), (x + .2, side * (y + .30), 3.15), .24, .26)
        s.box((side * (x + .25), -y - .3, 3.15), (side * (x + .25), y + .3, 3.15), .24, .26)
        for post in np.linspace(-x, x, 8):
            s.box((post, side * (y - .1), 3.05), (post, side * (y + .42), 3.05), .14, .16)
    walls(s, x + .25, y + .3, 3.2, 5.5, (-3.9, -2.3, -.8, .8, 2.3, 3.9), foundation=False)
    s.face(((-x - .25, y + .3, 3.2), (x + .25, y + .3, 3.2), (x + .25, -y - .3, 3.2), (-x - .25, -y - .3, 3.2)), 'timber')
    gables(s, x + .25, y + .3, 5.5, 9.2)
    s.roof(2 * x + 1.7, 2 * y + 2.0, 5.25, 9.2, 12, sag=.28)
    chimney(s, (-3.4, 1.4), 6.0, 9.9)
    chimney(s, (3.6, -1.2), 6.0, 9.6)
    door(s, 0, -y, .5, 1.5, 2.25)
    for post in (-2.45, 2.45):
        s.window((post, -y, 1.9), (1, 0, 0), .85, 1.0)
        s.window((post, y, 1.9), (-1, 0, 0), .85, 1.0)
    for post in (-3.1, -1.55, 0, 1.55, 3.1):
        s.window((post, -y - .3, 4.4), (1, 0, 0), shutters=post in (-3.1, 0, 3.1))
        s.window((post, y + .3, 4.4), (-1, 0, 0), shutters=False)
    for side in (-1, 1):
        s.window((side * (x + .25), 0, 4.4), (0, side, 0))
        s.window((side * (x + .25), 0, 6.8), (0, side, 0), .6, .8, False)
    s.box((1.35, -y - .2, 3.0), (1.35, -y - 1.7, 3.0), .08, .10)
    for edge in (-y - .65, -y - 1.50):
        s.box((1.35, edge, 2.95), (1.35, edge, 2.75), .02, .03, 'iron', up=(0, 1, 0))
    s.box((1.35, -y - .52, 2.42), (1.35, -y - 1.62, 2.42), .07, .68, 'planks')
    return s


def smithy():
    """An open shed with a forge, an anvil and a trough."""
    s, x, y = Structure(4), 4.0, 2.9
    for post in (-x, -x / 3, x / 3, x):
        s.box((post, -y, 0), (post, -y, 2.9), .26, .26, up=(0, 1, 0))
        for side in (-1, 1):
            if abs(post + side * .7) < x:
                s.box((post, -y, 2.2), (post + side * .65, -y, 2.85), .12, .14)
    s.box((-x - .2, -y, 2.92), (x + .2, -y, 2.92), .24, .26)
    s.box((-x, y - .15, 1.3), (x, y - .15, 1.3), .4, 3.2, 'stone')
    for side in (-1, 1):
        s.box((side * (x - .16), -y, .45), (side * (x - .16), y, .45), .34, 1.5, 'stone')
        s.box((side * (x - .16), -y, 1.25), (side * (x - .16), y, 1.25), .42, .14, 'flagstone')
    gables(s, x, y, 2.95, 5.4, 'planks')
    s.roof(2 * x + 1.1, 2 * y + 1.4, 2.72, 5.4, 9, 'slates')
    s.turned((1.9, 1.4, 0), [(1.15, 0), (1.10, .90), (.88, .91), (.78, .82), (.02, .84)], 'stone', 8)
    s.turned((1.9, 1.4, 0), [(.76, .85), (.34, .96), (.02, .98)], 'hot coals', 8)
    s.turned((1.9, 1.55, 0), [(1.05, 1.9), (.50, 2.9), (.46, 6.1), (.60, 6.15), (.60, 6.35), (.02, 6.36)], 'stone', 6)
    s.turned((-.9, -.6, 0), [(.32, 0), (.28, .58), (.02, .59)], 'timber', 8)
    s.box((-1.28, -.6, .74), (-.56, -.6, .74), .22, .18, 'iron')
    s.box((-1.28, -.6, .74), (-1.70, -.6, .77), .18, .14, 'iron', taper=.1)
    s.box((-.9, -.6, .58), (-.9, -.6, .66), .26, .18, 'iron', up=(0, 1, 0))
    for side in (-1, 1):
        s.box((-3.0, 1.5 + side * .30, .32), (-1.8, 1.5 + side * .30, .32), .06, .56, 'planks')
        s.box((-2.4 + side * .6, 1.2, .32), (-2.4 + side * .6, 1.8, .32), .06, .56, 'planks')
    s.face(((-2.95, 1.23, .48), (-1.85, 1.23, .48), (-1.85, 1.77, .48), (-2.95, 1.77, .48)), 'slates', high=.3)
    return s


def mill():
    """Eight walls of plaster on stone, and four sails."""
    s = Structure(25)
    turn = math.pi / 8
    s.turned((0, 0, 0), [(3.0, -.5), (2.95, 0), (2.85, 1.5)], 'stone', 8, turn)
    s.turned((0, 0, 0), [(2.78, 1.5), (2.10, 6.4)], 'plaster', 8, turn)
    for height, radius in ((1.55, 2.86), (3.9, 2.52), (6.35, 2.18)):
        edge = ring((0, 0), radius, 8, height, turn)
        for i in range(8):
            s.box(edge[i], edge[(i + 1) % 8], .16, .20)
    low, high = ring((0, 0), 2.82, 8, 1.5, turn), ring((0, 0), 2.14, 8, 6.4, turn)
    for a, b in zip(low, high):
        s.box(a, b, .20, .20, up=(a[0], a[1], 0))
    s.turned((0, 0, 0), [(2.65, 6.2), (2.35, 6.9), (1.60, 8.0), (.70, 8.9), (.02, 9.3)], 'thatch', 8, turn)
    door(s, 0, -2.70, .0, 1.2, 2.1)
    s.window((0, -2.42, 4.1), (1, 0, 0), .6, .8, False)
    for side in (-1, 1):
        s.window((side * 2.52, 0, 3.2), (0, side, 0), .6, .8, False)
    hub = np.array((0, -3.0, 7.0))
    s.box((0, -1.0, 7.15), hub, .30, .30)
    for i in range(4):
        angle = math.radians(28 + 90 * i)
        out, across = np.array((math.cos(angle), 0, math.sin(angle))), np.array((-math.sin(angle), 0, math.cos(angle)))
        s.box(hub, hub + out * 3.9, .12, .14, up=(0, 1, 0))
        corners = [hub + out * 1.0 + across * .10, hub + out * 3.8 + across * .10, hub + out * 3.8 + across * 1.0,
                   hub + out * 1.0 + across * 1.0]
        s.face(corners, 'sailcloth')
        s.face([corners[k] + (0, .02, 0) for k in (1, 0, 3, 2)], 'sailcloth')
        s.box(corners[3], corners[2], .05, .07, up=(0, 1, 0))
        for part in np.linspace(1.0, 3.8, 6):
            s.box(hub + out * part - (0, .03, 0), hub + out * part + across * 1.0 - (0, .03, 0), .04, .05, up=(0, 1, 0))
    return s


def pillar(tall):
    s = Structure(26)
    s.turned((0, 0, 0), [(.98, -.6), (.95, .35), (.78, .45), (.72, tall - .35), (.92, tall - .15), (.92, tall), (.02, tall + .02)],
             'stone', 4, math.pi / 4)
    return s


def gate():
    """An arch of stone, through which one leaves for elsewhere."""
    s = Structure(5)
    for side in (-1, 1):
        s.add(pillar(3.2), (side * 2.5, 0, 0))
        a, b, c = side * 2.5, -.60, .34
        s.face(((a - c, b, 1.2), (a + c, b, 1.2), (a + c, b + .02, 2.75), (a - c, b + .02, 2.75)), 'banner', 0)
    arch = [np.array((-2.5 * math.cos(t), 0, 3.1 + 2.1 * math.sin(t))) for t in np.linspace(0, math.pi, 12)]
    for a, b in zip(arch, arch[1:]):
        s.box(a, b + (b - a) * .04, .80, .62, 'stone')
    s.box((0, 0, 4.75), (0, 0, 5.75), .62, .95, 'flagstone', up=(0, 1, 0), taper=1.25)
    return s


def barrel():
    s = Structure(10)
    s.turned((0, 0, 0), [(.27, 0), (.33, .25), (.34, .45), (.33, .65), (.27, .90), (.25, .88), (.02, .87)], 'planks', 12)
    for height, radius in ((.18, .325), (.70, .33)):
        s.turned((0, 0, 0), [(radius - .01, height - .03), (radius + .008, height - .03), (radius + .008, height + .03),
                             (radius - .01, height + .03)], 'iron', 12)
    return s


def crate(size):
    s, half = Structure(11), size / 2
    s.box((-half, 0, half), (half, 0, half), size, size, 'planks')
    for x in (-half, half):
        for y in (-half, half):
            s.box((x, y, 0), (x, y, size), .09, .09, up=(0, 1, 0))
    for z in (.05, size - .05):
        for side in (-half, half):
            s.box((-half, side, z), (half, side, z), .09, .10)
            s.box((side, -half, z), (side, half, z), .09, .10)
    return s


def barrels():
    """And crates, as they stand beside houses."""
    s = Structure(12)
    s.add(crate(.72), (-.42, .10, 0), 8)
    s.add(crate(.5), (-.40, .12, .72), 30)
    s.add(barrel(), (.42, -.22, 0))
    s.add(barrel(), (.30, .42, 0), 40, .9)
    return s


def wheel(s, middle, radius, side, spokes=7):
    """It stands along x; side: where its outer face lies."""
    place = lambda turn, far, out: np.add(middle, (math.cos(turn) * far, side * out, math.sin(turn) * far))
    sides = 2 * spokes
    for i in range(sides):
        a, b = math.tau * i / sides, math.tau * (i + 1) / sides
        section = ((radius - .11, .045), (radius, .045), (radius, -.045), (radius - .11, -.045))
        for k, (one, other) in enumerate(zip(section, section[1:] + section[:1])):
            s.face((place(a, *one), place(b, *one), place(b, *other), place(a, *other)), 'timber', .24 * i)
        if i % 2:
            s.box(place(a, .05, 0), place(a, radius - .09, 0), .05, .06, up=(0, side, 0), ends=False)
    s.box(place(0, 0, -.10), place(0, 0, .12), .17, .17)


def cart():
    """With a load of hay, of which it has lost some; its shafts point to the right."""
    s = Structure(13)
    s.quality = 62
    s.box((-1.45, 0, .72), (.75, 0, .72), 1.1, .08, 'planks')
    for side in (-1, 1):
        s.box((-1.45, side * .56, .95), (.75, side * .56, .95), .06, .40, 'planks')
        s.box((.60, side * .42, .66), (1.90, side * .36, .58), .08, .09)
        wheel(s, (-.35, side * .72, .60), .62, side)
    s.box((-.35, -.80, .60), (-.35, .80, .60), .10, .10, ends=False)
    s.box((-1.45, -.5, .95), (-1.45, .5, .95), .06, .40, 'planks')
    tousled(s, (-.38, 0, .80), 2.0, 1.06, .80)
    return s


def haystack():
    s = Structure(27)
    # It reaches into the ground, which may fall away.
    s.turned((0, 0, 0), [(1.32, -.7), (1.42, .5), (1.28, 1.2), (.85, 1.9), (.30, 2.35), (.02, 2.45)], 'straw', 11)
    s.box((0, 0, 2.2), (.05, 0, 2.85), .07, .07, up=(0, 1, 0))
    s.box((1.82, -.6, -.6), (1.05, -.2, 1.75), .05, .05, up=(0, 1, 0))
    return s


def bench():
    s = Structure(28)
    s.box((-.85, 0, .45), (.85, 0, .45), .38, .07, 'planks')
    s.box((-.85, .20, .82), (.85, .20, .82), .05, .22, 'planks')
    for side in (-1, 1):
        s.box((side * .65, -.12, 0), (side * .65, -.12, .43), .09, .09, up=(0, 1, 0))
        s.box((side * .65, .16, 0), (side * .65, .22, .95), .09, .09, up=(0, 1, 0))
    return s


def training_dummy():
    """A post in a coat of straw."""
    s = Structure(17)
    s.box((0, 0, -.3), (0, 0, 1.95), .11, .11, up=(0, 1, 0))
    s.turned((0, 0, 0), [(.10, .75), (.21, .85), (.23, 1.15), (.25, 1.40), (.10, 1.52)], 'straw', 9)
    s.turned((0, 0, 0), [(.08, 1.54), (.14, 1.62), (.145, 1.74), (.08, 1.86), (.02, 1.88)], 'straw', 8)
    s.box((-.62, 0, 1.38), (.62, 0, 1.38), .09, .09)
    for side in (-1, 1):
        s.box((side * .22, 0, 1.38), (side * .52, 0, 1.38), .17, .17, 'straw')
    for height, radius in ((.98, .235), (1.30, .255)):
        s.turned((0, 0, 0), [(radius, height - .025), (radius + .012, height), (radius, height + .025)], 'timber', 9)
    return s


def archery_target():
    s = Structure(18)
    for x, y, lean in ((-.5, -.05, .15), (.5, -.05, -.15), (0, .45, 0)):
        s.box((x, y, -.2), (x + lean, .12 if y < 0 else .10, 1.7), .08, .08, up=(0, 1, 0))
    for radius, y, look in ((.58, .00, 'straw'), (.42, -.012, 'red cloth'), (.26, -.024, 'straw'), (.12, -.036, 'tiles')):
        edge = ring((0, 0), radius, 14, 0)
        for i in range(14):
            j = (i + 1) % 14
            s.face(((0, y, 1.05), (edge[i][0], y, 1.05 + edge[i][1]), (edge[j][0], y, 1.05 + edge[j][1]), (0, y, 1.05)), look, 0,
                   high=.4)
            if radius == .58:
                s.face([(edge[k][0], depth, 1.05 + edge[k][1]) for k, depth in ((i, 0), (i, .16), (j, .16), (j, 0))], look)
                s.face(((0, .16, 1.05), (edge[j][0], .16, 1.05 + edge[j][1]), (edge[i][0], .16, 1.05 + edge[i][1]),
                        (0, .16, 1.05)), look)
    return s


def boat():
    """Its bow lies towards the back; the water stands at its middle."""
    s = Structure(29)
    section = ((1.0, .42), (.86, .05), (.45, -.18), (0, -.24), (-.45, -.18), (-.86, .05), (-1.0, .42))
    rows = []
    for t in np.linspace(0, 1, 8):
        wide = .74 * (1 - max(0, (t - .35) / .65) ** 2.2) * (.82 + .18 * min(1, t * 4))
        rises = .22 * (2 * t - .8) ** 2 * (t > .4)
        rows.append([np.array((x * wide, -1.95 + 3.9 * t, z + rises)) for x, z in section])
    for a, b in zip(rows, rows[1:]):
        for i in range(6):
            s.face((a[i + 1], b[i + 1], b[i], a[i]), 'old timber')
            inner = [p * (.93, 1, 1) + (0, 0, .03) for p in (a[i], b[i], b[i + 1], a[i + 1])]
            s.face(inner, 'old timber')
        for i in (0, 6):
            s.box(a[i], b[i], .09, .07)
        # Its floor lies above the water, or that would stand in the boat.
        floor = [row[0] * (.84, 1, 0) + (0, 0, .31 + row[3][2]) for row in (a, b)]
        s.face((floor[0], floor[0] * (-1, 1, 1), floor[1] * (-1, 1, 1), floor[1]), 'planks')
    s.face([rows[0][i] for i in (0, 1, 5, 6)][::-1], 'old timber')
    s.face([rows[0][i] for i in (1, 2, 4, 5)][::-1], 'old timber')
    for y in (-1.0, .25):
        s.box((-.66, y, .24), (.66, y, .24), .26, .06, 'planks')
    s.box((-.35, -1.5, .40), (.30, 1.2, .46), .05, .05, up=(0, 0, 1))
    return s


def sailing_boat():
    s = boat()
    s.box((0, .35, -.1), (0, .30, 4.6), .11, .11, 'old timber', up=(0, 1, 0), taper=.6)
    s.box((0, .30, .95), (0, -1.75, 1.05), .07, .07, 'old timber')
    full = lambda up, back: (.42 * math.sin(math.pi * min(1, up + .15)) * math.sin(math.pi * min(1, back * .8 + .1)),
                             .25 - 1.95 * back * (1 - .92 * up), 1.05 + 3.3 * up)
    for i in range(5):
        for k in range(3):
            quad = [full(up / 5, back / 3) for up, back in ((i, k), (i, k + 1), (i + 1, k + 1), (i + 1, k))]
            s.cloth(quad, 'dyed wool')
    return s


def worn(s, lean, squeeze):
    """Bends a structure as time and frost do."""
    bend = lambda p: np.array((p[0] + lean * p[2] + .06 * math.sin(p[2] * 3 + p[1] * 4),
                               p[1] * squeeze + .05 * math.sin(p[2] * 2.2), p[2] + .12 * p[0]))
    s.corners = [[bend(np.asarray(p)) for p in face] for face in s.corners]
    return s


def standing_stone():
    s, tall = Structure(22), 2.9
    s.turned((0, 0, 0), [(.78, -.5), (.76, .3), (.68, tall * .55), (.52, tall * .88), (.25, tall), (.02, tall)], 'bare rock', 7)
    return worn(s, .10, .58)


def grave():
    s = Structure(30)
    s.turned((0, 0, 0), [(.40, -.3), (.40, .55), (.34, .78), (.18, .92), (.02, .94)], 'bare rock', 8)
    worn(s, .05, .32)
    s.turned((0, -.95, 0), [(.55, -.1), (.42, .12), (.02, .18)], 'mossy earth', 8)
    return s


def ruined_wall():
    s = Masonry(23)
    s.lay(-2.4, 2.4, [(-2.4, 2.6), (-1.1, 2.35), (-.2, 1.9), (.6, 1.5), (1.2, .75), (2.4, .45)], .70)
    s.strew([(.9, -.85, .50), (1.7, .75, .42), (2.25, -.65, .34), (1.45, -1.2, .24), (-1.9, -.8, .32)])
    s.ivy(-1.7, .9, 2.2, .70, 65)
    return s


def brazier():
    """Coals in an iron bowl, as high as one's hip."""
    s = Structure(43)
    for part in range(3):
        turn = part * math.tau / 3
        c, d = math.cos(turn), math.sin(turn)
        s.box((.42 * c, .42 * d, -.1), (.16 * c, .16 * d, .85), .06, .06, 'iron', up=(0, 1, 0))
    s.turned((0, 0, .78), [(.12, 0), (.34, .12), (.46, .34), (.42, .34), (.30, .24)], 'iron', 9)
    s.turned((0, 0, .78), [(.40, .22), (.22, .36), (.02, .40)], 'hot coals', 8)
    return s


def chest():
    """With iron bands and a lock, and closed."""
    s = Structure(44)
    s.box((-.62, 0, .30), (.62, 0, .30), .76, .56, 'planks')
    arch = [(.40 * math.cos(t), .58 + .30 * math.sin(t)) for t in np.linspace(math.pi, 0, 6)]
    for (a, low), (b, high) in zip(arch, arch[1:]):
        s.face(((.64, a, low), (-.64, a, low), (-.64, b, high), (.64, b, high)), 'timber')
    for side in (-1, 1):
        middle = [(side * .64, y, z) for y, z in arch][::side]
        for k in range(1, len(middle) - 1):
            s.face((middle[0], middle[k], middle[k + 1], middle[k + 1]), 'timber')
    for x in (-.50, 0, .50):
        s.box((x, -.40, .02), (x, -.40, .60), .09, .03, 'iron', up=(0, 1, 0))
        for (a, low), (b, high) in zip(arch, arch[1:]):
            s.box((x, a * 1.03, low + .01), (x, b * 1.03, high + .01), .09, .04, 'iron')
    s.box((0, -.43, .62), (0, -.43, .44), .17, .07, 'lamplight', up=(0, 1, 0))
    return s


THINGS = {thing.__name__: thing for thing in (
    cottage, farmhouse, inn, smithy, mill, market_stall, fish_stall, bread_stall, clothes_line, tub_of_flowers, vegetable_bed,
    fruit_stall, cloth_stall, chopping_block, sailing_boat, well, gate, fence, bench, lantern, signpost, barrels, cart,
    haystack, training_dummy, archery_target, jetty, pier, boat, standing_stone, ruined_wall, grave, tent, campfire, brazier,
    chest)}
