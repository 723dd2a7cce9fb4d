"""What stands in the practice village and on the moor. Doors look along -y."""
import math

import numpy as np

from structures import Structure, ring


def walls(s, x, y, foot, top, posts, look='plaster'):
    """Plaster between beams on a stone foot; posts = where they stand on the long sides."""
    corners = [(-x, -y), (x, -y), (x, y), (-x, y)]
    for i, a in enumerate(corners):
        b = corners[(i + 1) % 4]
        s.face(((*a, foot), (*b, foot), (*b, top), (*a, top)), look)
        wide = [(px + math.copysign(.10, px), py + math.copysign(.10, py)) for px, py in (a, b)]
        s.face(((*wide[0], -.4), (*wide[1], -.4), (*wide[1], foot), (*wide[0], foot)), 'stone')
        s.box((*a, foot), (*a, top), .26, .26, up=(0, 1, 0))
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
        s.face(((side * x, -side * y, eave), (side * x, side * y, eave), (side * x, 0, ridge - .15), (side * x, 0, ridge - .15)), look)
        s.box((side * (x + .03), 0, eave), (side * (x + .03), 0, ridge - .2), .13, .17, up=(0, 1, 0))
        s.box((side * (x + .03), -y * .55, (eave + ridge) / 2 - .1), (side * (x + .03), y * .55, (eave + ridge) / 2 - .1), .13, .16)


def door(s, x, y, foot, wide=1.1, tall=2.05):
    s.face(((x - wide / 2, y - .06, foot), (x + wide / 2, y - .06, foot), (x + wide / 2, y - .06, foot + tall), (x - wide / 2, y - .06, foot + tall)), 'planks')
    for side in (-1, 1):
        s.box((x + side * (wide / 2 + .05), y - .08, foot), (x + side * (wide / 2 + .05), y - .08, foot + tall), .16, .16, up=(0, 1, 0))
    s.box((x - wide / 2 - .2, y - .10, foot + tall + .05), (x + wide / 2 + .2, y - .10, foot + tall + .05), .22, .18)
    for step in range(max(1, round(foot / .2))):
        rise = foot - .1 - .2 * step
        s.box((x - wide * .75, y - .35 - .3 * step, rise), (x + wide * .75, y - .35 - .3 * step, rise), .6, .2, 'flagstone')


def chimney(s, place, low, high):
    s.turned((*place, 0), [(.50, low), (.46, high), (.58, high + .04), (.58, high + .22), (.02, high + .24)], 'stone', 4, math.pi / 4)


def cottage(look='tiles'):
    s, x, y, foot, top, ridge = Structure(), 3.0, 2.2, .45, 2.75, 5.2
    walls(s, x, y, foot, top, (-1.85, -.55, .75, 1.95))
    gables(s, x, y, top, ridge)
    s.roof(2 * x + 1.1, 2 * y + 1.24, top - .24, ridge, look=look)
    chimney(s, (1.5, .9), 3.2, 5.6)
    door(s, .10, -y, foot)
    for place, along in (((-1.2, -y, 1.75), (1, 0, 0)), ((1.35, -y, 1.75), (1, 0, 0)), ((x, 0, 1.75), (0, 1, 0)), ((-1.2, y, 1.75), (-1, 0, 0)),
                         ((1.35, y, 1.75), (-1, 0, 0)), ((-x, 0, 1.75), (0, -1, 0)), ((x, 0, 3.3), (0, 1, 0))):
        s.window(place, along)
    return s


def inn():
    """Two floors, the upper one jutting out, and a sign over the door."""
    s, x, y = Structure(2), 4.4, 2.9
    walls(s, x, y, .5, 3.0, (-3.0, -1.2, 1.2, 3.0), 'stone')
    for side in (-1, 1):
        s.box((-x - .2, side * (y + .30), 3.05), (x + .2, side * (y + .30), 3.05), .24, .26)
        s.box((side * (x + .25), -y - .3, 3.05), (side * (x + .25), y + .3, 3.05), .24, .26)
        for post in np.linspace(-x, x, 7):
            s.box((post, side * (y - .1), 2.95), (post, side * (y + .42), 2.95), .14, .16)
    upper = Structure(3)
    walls(upper, x + .25, y + .3, 3.1, 5.3, (-3.1, -1.05, 1.05, 3.1))
    keep = [i for i, look in enumerate(upper.looks) if look != 'stone']
    s.corners += [upper.corners[i] for i in keep]
    s.places += [upper.places[i] for i in keep]
    s.looks += [upper.looks[i] for i in keep]
    s.face(((-x - .25, y + .3, 3.1), (x + .25, y + .3, 3.1), (x + .25, -y - .3, 3.1), (-x - .25, -y - .3, 3.1)), 'timber')
    gables(s, x + .25, y + .3, 5.3, 8.4)
    s.roof(2 * x + 1.7, 2 * y + 2.0, 5.05, 8.4, 12, sag=.25)
    chimney(s, (-2.6, 1.1), 5.4, 9.0)
    door(s, 0, -y, .5, 1.4, 2.2)
    for post in (-2.1, 2.1):
        s.window((post, -y, 1.85), (1, 0, 0), .80, .95)
        s.window((post, y, 1.85), (-1, 0, 0), .80, .95)
    for post in (-2.05, 0, 2.05):
        s.window((post, -y - .3, 4.25), (1, 0, 0))
        s.window((post, y + .3, 4.25), (-1, 0, 0))
    for side in (-1, 1):
        s.window((side * (x + .25), 0, 4.25), (0, side, 0))
        s.window((side * (x + .25), 0, 6.2), (0, side, 0), .6, .8, False)
    s.box((1.05, -y - .2, 2.95), (1.05, -y - 1.5, 2.95), .08, .10)
    for edge in (-y - .55, -y - 1.35):
        s.box((1.05, edge, 2.9), (1.05, edge, 2.72), .02, .03, 'iron', up=(0, 1, 0))
    s.box((1.05, -y - .45, 2.42), (1.05, -y - 1.45, 2.42), .07, .62, 'planks')
    return s


def smithy():
    """An open shed with a forge, an anvil and a trough."""
    s, x, y = Structure(4), 3.2, 2.3
    for px, py in ((-x, -y), (0, -y), (x, -y)):
        s.box((px, py, 0), (px, py, 2.7), .24, .24, up=(0, 1, 0))
        for side in (-1, 1):
            if abs(px + side * .7) < x:
                s.box((px, py, 2.0), (px + side * .65, py, 2.65), .12, .14)
    s.box((-x - .2, -y, 2.72), (x + .2, -y, 2.72), .22, .24)
    s.face(((x, y, 0), (-x, y, 0), (-x, y, 2.8), (x, y, 2.8)), 'stone')
    s.face(((-x, y - .3, 0), (x, y - .3, 0), (x, y - .3, 2.8), (-x, y - .3, 2.8)), 'stone')
    for side in (-1, 1):
        for inner in (0, 1):
            a, b = ((side * (x - .28 * inner), -side * y * (-1 if inner else 1), 0), (side * (x - .28 * inner), side * y * (-1 if inner else 1), 0))
            s.face((a, b, (*b[:2], 1.2), (*a[:2], 1.2)), 'stone')
        s.box((side * (x - .14), -y, 1.25), (side * (x - .14), y, 1.25), .36, .14, 'flagstone')
    gables(s, x, y, 2.75, 4.7, 'planks')
    s.roof(2 * x + 1.1, 2 * y + 1.3, 2.55, 4.7, 8, 'slates')
    s.turned((1.5, 1.0, 0), [(1.05, 0), (1.0, .85), (.80, .86), (.70, .78), (.02, .80)], 'stone', 8)
    s.turned((1.5, 1.0, 0), [(.68, .80), (.30, .90), (.02, .92)], 'hot coals', 8)
    s.turned((1.5, 1.15, 0), [(.95, 1.75), (.45, 2.7), (.42, 5.5), (.55, 5.55), (.55, 5.75), (.02, 5.76)], 'stone', 6)
    s.turned((-.9, -.6, 0), [(.30, 0), (.26, .55), (.02, .56)], 'timber', 8)
    s.box((-1.25, -.6, .68), (-.60, -.6, .68), .20, .16, 'iron')
    s.box((-1.25, -.6, .68), (-1.62, -.6, .70), .16, .12, 'iron', taper=.1)
    s.box((-.9, -.6, .55), (-.9, -.6, .62), .24, .16, 'iron', up=(0, 1, 0))
    for side in (-1, 1):
        s.box((-2.55, side * .28 - .1, .32), (-1.55, side * .28 - .1, .32), .06, .5, 'planks')
        s.box((-2.05 + side * .5, -.4, .32), (-2.05 + side * .5, .2, .32), .06, .5, 'planks')
    return s


def stone_gate():
    """Two towers with a walk above the way through."""
    s = Structure(5)
    for side in (-1, 1):
        s.turned((side * 3.4, 0, 0), [(1.75, -1), (1.6, 0), (1.5, 5.6), (1.8, 6.1), (1.8, 6.5), (1.5, 6.5), (.05, 6.4)], 'stone', 12)
        crown = ring((side * 3.4, 0), 1.65, 12, 6.85)
        for i in range(0, 12, 2):
            s.box(crown[i], crown[(i + 1) % 12], .32, .75, 'stone')
        for front in (-1, 1):
            s.box((side * 3.4, front * 1.56, 3.2), (side * 3.4, front * 1.56, 4.1), .14, .10, 'iron', up=(0, 1, 0))
    for front in (-1, 1):
        y = front * .85
        for k in range(8):                                     # the arch
            a, b = (math.pi * (k + i) / 8 for i in (0, 1))
            low = [(-math.cos(t) * 2.0 * front, y, 2.6 + math.sin(t) * 1.4) for t in (a, b)]
            high = [(p[0], y, 5.4) for p in low]
            s.face((*(low if front < 0 else low), high[1], high[0]) if front < 0 else (low[0], low[1], high[1], high[0]), 'stone')
    for k in range(8):
        a, b = (math.pi * (k + i) / 8 for i in (0, 1))
        p, q = ((-math.cos(t) * 2.0, 2.6 + math.sin(t) * 1.4) for t in (a, b))
        s.face(((p[0], .85, p[1]), (q[0], .85, q[1]), (q[0], -.85, q[1]), (p[0], -.85, p[1])), 'flagstone', high=.999)
    s.face(((-2.2, -.85, 5.4), (2.2, -.85, 5.4), (2.2, .85, 5.4), (-2.2, .85, 5.4)), 'flagstone')
    for front in (-1, 1):
        for x in np.arange(-1.75, 2, .88):
            s.box((x - .25, front * .75, 5.75), (x + .25, front * .75, 5.75), .25, .75, 'stone')
    s.face(((-.55, -.93, 3.95), (.55, -.93, 3.95), (.55, -.93, 5.2), (-.55, -.93, 5.2)), 'red cloth')
    return s


def wall():
    """Four metres of the village's wall, to be put in a row."""
    s = Structure(6)
    s.box((-2, 0, 1.2), (2, 0, 1.2), .8, 3.6, 'stone')
    s.box((-2, 0, 3.05), (2, 0, 3.05), .95, .14, 'flagstone')
    for x in (-1.5, -.5, .5, 1.5):
        s.box((x - .28, -.32, 3.4), (x + .28, -.32, 3.4), .28, .62, 'stone')
    return s


def fence():
    """Three metres, with the posts at its ends."""
    s = Structure(7)
    for x in (-1.5, 0, 1.5):
        s.box((x, 0, -.3), (x + s.luck.uniform(-.04, .04), 0, 1.05 + s.luck.uniform(-.05, .07)), .14, .14, up=(0, 1, 0), taper=.8)
    for height in (.42, .82):
        for x in (-1.5, 0):
            s.box((x - .12, -.09, height + s.luck.uniform(-.04, .04)), (x + 1.62, -.09, height + s.luck.uniform(-.04, .04)), .05, .13)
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


def stall(cloth='red cloth'):
    """A table below an awning, with baskets of goods."""
    s = Structure(9)
    for x in (-1.3, 1.3):
        s.box((x, -.8, 0), (x, -.8, 2.1), .10, .10, up=(0, 1, 0))
        s.box((x, .8, 0), (x, .8, 2.55), .10, .10, up=(0, 1, 0))
        s.box((x, -.8, 2.08), (x, .8, 2.52), .08, .09)
    for part in range(6):
        a, b = -1.5 + .5 * part, -1.0 + .5 * part
        dip = lambda x: -.06 * math.sin(math.pi * (x + 1.5) / 3)
        for back in (0, 1):
            rows = [(a, -1.15, 1.98 + dip(a)), (b, -1.15, 1.98 + dip(b)), (b, .95, 2.62), (a, .95, 2.62)]
            s.face(rows if not back else [rows[i] for i in (1, 0, 3, 2)], cloth, shift=a + 1.5)
        s.face(((a, -1.15, 1.74 + dip(a)), (b, -1.15, 1.74 + dip(b)), (b, -1.15, 1.99 + dip(b)), (a, -1.15, 1.99 + dip(a))), cloth, shift=a + 1.5)
    s.box((-1.35, -.25, .88), (1.35, -.25, .88), .95, .07, 'planks')
    s.face(((-1.3, -.70, .05), (1.3, -.70, .05), (1.3, -.70, .86), (-1.3, -.70, .86)), 'planks')
    for side in (-1, 1):
        s.face(((side * 1.3, -.7 * side, .05), (side * 1.3, .2 * side, .05), (side * 1.3, .2 * side, .86), (side * 1.3, -.7 * side, .86)), 'planks')
    for i, x in enumerate((-.95, -.35, .30, .92)):
        s.turned((x, -.30, .92), [(.20, 0), (.25, .16), (.21, .15)], 'straw', 8)
        s.turned((x, -.30, .92), [(.22, .12), (.13, .21), (.02, .24)], ('hot coals', 'tiles', 'straw', 'slates')[i], 8)
    return s


def barrel():
    s = Structure(10)
    s.turned((0, 0, 0), [(.27, 0), (.33, .25), (.34, .45), (.33, .65), (.27, .90), (.25, .88), (.02, .87)], 'planks', 12)
    for height, radius in ((.18, .325), (.70, .33)):
        s.turned((0, 0, 0), [(radius - .01, height - .03), (radius + .008, height - .03), (radius + .008, height + .03), (radius - .01, height + .03)], 'iron', 12)
    return s


def crate(size=.8):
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


def goods():
    """Barrels and crates, as they stand beside houses."""
    s = Structure(12)
    s.add(crate(), (0, 0, 0), 8)
    s.add(crate(.6), (.05, .05, .8), 30)
    s.add(barrel(), (.85, -.1, 0))
    s.add(barrel(), (.55, .72, 0), 40)
    return s


def cart():
    s = Structure(13)
    s.box((0, -1.2, .75), (0, 1.2, .75), 1.2, .08, 'planks')
    for side in (-1, 1):
        s.box((side * .62, -1.2, 1.0), (side * .62, 1.2, 1.0), .06, .42, 'planks')
        s.box((side * .45, -1.1, .68), (side * .40, -2.9, .60), .08, .09)
        wheel = Structure(14)
        outer, inner = ring((0, 0), .62, 12, 0), ring((0, 0), .50, 12, 0)
        place = lambda p, x: (side * x, .25 + p[0], .62 + p[1])
        for i in range(12):
            j = (i + 1) % 12
            s.box(place((outer[i] + inner[i]) / 2, .78), place((outer[j] + inner[j]) / 2, .78), .09, .12, up=(side, 0, 0))
        for i in range(0, 12, 2):
            s.box(place((0, 0), .78), place(inner[i], .78), .06, .06, up=(side, 0, 0))
    s.box((-.86, .25, .62), (.86, .25, .62), .10, .10)
    s.box((-.55, 1.2, 1.0), (.55, 1.2, 1.0), .06, .42, 'planks')
    s.turned((0, .2, .78), [(.60, 0), (.62, .25), (.40, .55), (.05, .68)], 'straw', 9)
    return s


def signpost():
    s = Structure(15)
    s.box((0, 0, -.3), (0, 0, 2.4), .13, .13, up=(0, 1, 0), taper=.85)
    for height, turn, long in ((2.05, 15, .95), (1.70, 200, .85)):
        c, d = math.cos(math.radians(turn)), math.sin(math.radians(turn))
        s.box((-.1 * c, -.1 * d, height), (long * c, long * d, height), .05, .24, 'planks')
        s.box((long * c, long * d, height), ((long + .18) * c, (long + .18) * d, height), .05, .24, 'planks', taper=.1)
    return s


def lantern():
    s = Structure(16)
    s.box((0, 0, -.3), (0, 0, 2.7), .13, .13, up=(0, 1, 0), taper=.8)
    s.box((0, 0, 2.62), (.62, 0, 2.70), .07, .08)
    s.box((.52, 0, 2.62), (.52, 0, 2.48), .015, .015, 'iron', up=(0, 1, 0))
    s.turned((.52, 0, 2.10), [(.02, 0), (.12, .01), (.13, .04)], 'iron', 6)
    s.turned((.52, 0, 2.10), [(.10, .04), (.12, .28)], 'hot coals', 6)
    s.turned((.52, 0, 2.10), [(.17, .28), (.04, .40)], 'iron', 6)
    return s


def dummy():
    """To practise on: a post in a coat of straw."""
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


def target():
    """For archers."""
    s = Structure(18)
    for x, y, lean in ((-.5, -.05, .15), (.5, -.05, -.15), (0, .75, 0)):
        s.box((x, y, -.2), (x + lean, .12 if y < 0 else .10, 1.9), .08, .08, up=(0, 1, 0))
    for radius, y, look in ((.60, .00, 'straw'), (.42, -.012, 'red cloth'), (.26, -.024, 'straw'), (.12, -.036, 'tiles')):
        edge = ring((0, 0), radius, 14, 0)
        for i in range(14):
            j = (i + 1) % 14
            s.face(((0, y, 1.2), (edge[i][0], y, 1.2 + edge[i][1]), (edge[j][0], y, 1.2 + edge[j][1]), (0, y, 1.2)), look, 0, high=.4)
            if radius == .60:
                s.face([(edge[k][0], depth, 1.2 + edge[k][1]) for k, depth in ((i, 0), (i, .16), (j, .16), (j, 0))], look)
                s.face(((0, .16, 1.2), (edge[j][0], .16, 1.2 + edge[j][1]), (edge[i][0], .16, 1.2 + edge[i][1]), (0, .16, 1.2)), look)
    return s


def jetty():
    """Eight metres out onto the lake."""
    s = Structure(19)
    for i in range(20):
        y = .2 + .4 * i
        s.box((-.95 + s.luck.uniform(-.06, .06), y, .42 + s.luck.uniform(-.01, .01)), (.95 + s.luck.uniform(-.06, .06), y, .42), .36, .07, 'old timber')
    for y in (.5, 2.8, 5.2, 7.7):
        for side in (-1, 1):
            s.box((side * 1.0, y, -2.2), (side * 1.0, y, .95 + s.luck.uniform(-.1, .1)), .17, .17, 'old timber', up=(0, 1, 0))
        s.box((-1.05, y, .30), (1.05, y, .30), .12, .16, 'old timber')
    return s


def tent():
    """Where highwaymen camp."""
    s, tall = Structure(20), 2.1
    for back in (0, 1):
        for side in (-1, 1):
            rows = [(side * 1.5, -side * 1.7, 0), (side * 1.5, side * 1.7, 0), (side * .03, side * 1.7, tall), (side * .03, -side * 1.7, tall)]
            middle = [(side * .72, -side * 1.7, .86), (side * .72, side * 1.7, .86)]
            for quad in ((rows[0], rows[1], middle[1], middle[0]), (middle[0], middle[1], rows[2], rows[3])):
                s.face([quad[i] for i in (1, 0, 3, 2)] if back else quad, 'tent')
            s.face([(0, 1.7, 0), (side * 1.5, 1.7, 0), (side * .72, 1.7, .86), (0, 1.7, tall)][::(1 if (side < 0) == bool(back) else -1)], 'tent')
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


def standing_stone(tall=2.6, lean=.12):
    s = Structure(22)
    s.turned((0, 0, 0), [(.62, -.4), (.60, .3), (.55, tall * .55), (.42, tall * .88), (.20, tall), (.02, tall)], 'flagstone', 7)
    warp = lambda p: np.array((p[0] + lean * p[2] + .06 * math.sin(p[2] * 3 + p[1] * 4), p[1] * .55 + .05 * math.sin(p[2] * 2.2), p[2] + .12 * p[0]))
    s.corners = [[warp(p) for p in face] for face in s.corners]
    return s


def ruin():
    """A broken arch and what is left of a wall."""
    s = Structure(23)
    for x, tall in ((-1.6, 3.0), (1.6, 2.2)):
        s.box((x, 0, -.4), (x, 0, tall), .75, .75, 'stone', up=(0, 1, 0))
    for k in range(5):
        a, b = (math.pi - .48 * (k + i) for i in (0, 1))
        s.box((1.6 * math.cos(a), 0, 3.0 + 1.3 * math.sin(a)), (1.6 * math.cos(b), 0, 3.0 + 1.3 * math.sin(b)), .7, .45, 'stone')
    for x, tall in ((-2.6, 1.9), (-3.5, 1.3), (-4.4, .6), (2.6, .9), (3.5, .5)):
        s.box((x, 0, tall / 2 - .2), (x + .92 * (1 if x < 0 else -1), 0, tall / 2 - .2), .6, tall + .4, 'stone')
    for x, y, size in ((.3, -1.1, .5), (-.8, .9, .4), (2.3, -.9, .45)):
        s.box((x, y, size * .3), (x + size, y + .3, size * .35), size, size * .8, 'stone')
    return s


BUILDINGS = {
    'cottage': cottage, 'slate_cottage': lambda: cottage('slates'), 'inn': inn, 'smithy': smithy, 'c1-034-stonedoor': stone_gate, 'village_wall': wall,
    'fence': fence, 'well': well, 'red_stall': stall, 'blue_stall': lambda: stall('blue cloth'), 'barrel': barrel, 'crate': crate, 'goods': goods,
    'cart': cart, 'signpost': signpost, 'lantern': lantern, 'dummy': dummy, 'target': target, 'jetty': jetty, 'tent': tent, 'campfire': campfire,
    'standing_stone': standing_stone, 'ruin': ruin,
}
