"""Houses, a castle, a jetty and the terrace on which characters are chosen."""
import math
import random

from mathutils import Vector

from kit import Shape, light, ring
from land import CASTLE_HILL
from looks import CANDLE


# ---------------------------------------------------------------- a timbered house

def gable_roof(s, length, depth, eave, ridge, rows=11, columns=8):
    """Rows of tiles that overlap; the eaves turn up a little and the ridge sags."""
    def point(side, along, up, lift=0.0):
        sag = 0.20 * math.sin(math.pi * along) * (0.3 + 0.7 * up) + 0.16 * math.sin(math.pi * up)
        return Vector(((along - 0.5) * length, side * depth / 2 * (1 - up), eave + (ridge - eave) * up - sag + lift))
    for side in (-1, 1):
        for row in range(rows):
            low, high = row / rows, min(1, (row + 1.12) / rows)
            for column in range(columns):
                a, b = column / columns, (column + 1) / columns
                shift = (a * length + 0.13 * row * row, 0)
                s.face((point(side, a, low, .10), point(side, b, low, .10), point(side, b, high, .015),
                        point(side, a, high, .015)), 'tiles', shift)
                s.face((point(side, a, low), point(side, b, low), point(side, b, low, .10), point(side, a, low, .10)), 'tiles',
                       shift)
        for end in (0, 1):
            for k in range(4):
                s.box(point(side, end, k / 4, -.02), point(side, end, (k + 1) / 4, -.02), .10, .24, 'timber')
    for column in range(columns):
        s.box(point(1, column / columns, 1, .05), point(1, (column + 1) / columns, 1, .05), .30, .16, 'tiles')


def window(s, middle, along, wide=0.66, tall=0.86):
    """Panes, a sill and shutters; along is the direction of the wall."""
    middle, along = Vector(middle), Vector(along)
    out, half, rise = along.cross((0, 0, 1)), along * wide / 2, Vector((0, 0, tall / 2))
    pane = middle + out * 0.05
    s.face((pane - half - rise, pane + half - rise, pane + half + rise, pane - half + rise), 'window')
    s.box(middle - half * 1.3 - rise + out * .08, middle + half * 1.3 - rise + out * .08, .22, .10, 'timber')
    s.box(middle - half * 1.2 + rise + out * .06, middle + half * 1.2 + rise + out * .06, .14, .10, 'timber')
    for side in (-1, 1):
        shutter = middle + half * side * 1.55 + out * 0.07
        s.box(shutter - rise, shutter + rise, half.length * .95, .05, 'planks', up=out)


def house():
    """Six metres by four and a half: a stone foot, plaster between beams, tiles above. The door looks towards -y."""
    s, x, y, foot, wall, ridge = Shape(), 3.0, 2.2, 0.45, 2.75, 5.2
    corners = [(-x, -y), (x, -y), (x, y), (-x, y)]
    for i, a in enumerate(corners):
        b = corners[(i + 1) % 4]
        s.face(((*a, foot), (*b, foot), (*b, wall), (*a, wall)), 'plaster')
        wider = [(px * 1.03, py * 1.04) for px, py in (a, b)]
        s.face(((*wider[0], -1), (*wider[1], -1), (*wider[1], foot), (*wider[0], foot)), 'stone')  # on slopes, too
        s.box((*a, foot), (*a, wall), .26, .26, 'timber', up=(0, 1, 0))
    for side in (-1, 1):
        s.face(((side * x, -y, wall), (side * x, y, wall), (side * x, 0, ridge - .15)), 'plaster')
        for height in (foot + .08, wall - .04):
            s.box((-x, side * (y + .03), height), (x, side * (y + .03), height), .16, .20, 'timber')
            s.box((side * (x + .03), -y, height), (side * (x + .03), y, height), .17, .22, 'timber')
        for post in (-1.65, -.55, .75, 1.95):
            s.box((post, side * (y + .03), foot), (post, side * (y + .03), wall), .15, .17, 'timber', up=(1, 0, 0))
        for near, far in ((-x, -1.65), (x, 1.95)):
            s.box((near, side * (y + .03), foot + .1), (far, side * (y + .03), 1.6), .11, .15, 'timber')
        for post in (-.75, .75):
            s.box((side * (x + .03), post, foot), (side * (x + .03), post, wall), .14, .17, 'timber', up=(0, 1, 0))
            s.box((side * (x + .03), post * 2.6, foot + .1), (side * (x + .03), post, wall - .1), .11, .16, 'timber')
        s.box((side * (x + .03), 0, wall), (side * (x + .03), 0, ridge - .2), .13, .17, 'timber', up=(0, 1, 0))
        s.box((side * (x + .03), -1.15, 3.85), (side * (x + .03), 1.15, 3.85), .13, .16, 'timber')
    gable_roof(s, 2 * x + 1.1, 2 * y + 1.24, wall - .24, ridge)
    s.turned((1.5, .9, 3.2), [(.48, 0), (.42, 2.35), (.56, 2.4), (.56, 2.6), (.40, 2.6)], 'stone', 4)
    s.face(((-.48, -y - .06, .2), (.68, -y - .06, .2), (.68, -y - .06, 2.3), (-.48, -y - .06, 2.3)), 'planks')
    s.box((-.56, -y - .1, 2.34), (.76, -y - .1, 2.34), .16, .18, 'timber')
    s.box((-.65, -y - .3, .1), (.85, -y - .3, .1), .6, .22, 'stone')
    for place, along in (((-1.1, -y, 1.75), (1, 0, 0)), ((1.35, -y, 1.75), (1, 0, 0)), ((x, 0, 1.75), (0, 1, 0)),
                         ((-1.1, y, 1.75), (-1, 0, 0)), ((-x, 0, 1.75), (0, -1, 0)), ((x, 0, 3.3), (0, 1, 0))):
        window(s, place, along)
    return s


def fence(posts=5):
    s, luck = Shape(), random.Random(2)
    for i in range(posts):
        s.box((i * 1.6, 0, -.1), (i * 1.6 + luck.uniform(-.05, .05), 0, 1.05 + luck.uniform(-.06, .08)), .15, .15, 'timber',
              up=(0, 1, 0), taper=.8)
        for height in (.42, .82) if i else ():
            s.box((i * 1.6 - 1.7, -.08, height + luck.uniform(-.05, .05)),
                  (i * 1.6 + .1, -.08, height + luck.uniform(-.05, .05)), .05, .13, 'timber')
    return s


# ---------------------------------------------------------------- a castle

def tower(s, middle, radius, foot, top, roof=0.0, sides=16):
    """Round, with a jutting crown: battlements, or a pointed roof of that height."""
    s.turned((*middle, 0), [(radius, foot), (radius, top - 0.4), (radius * 1.18, top + 0.5), (radius * 1.18, top + 1.7),
                            (0.1, top + 1.71)], 'stone', sides)
    if roof:
        rows = [(radius * 1.42 * (1 - k / 7) ** 1.18 + .02, top + 1.5 + roof * k / 7)
                for k in range(8)]      # slightly hollow: it looks lighter
        s.turned((*middle, 0), rows, 'tiles', sides)
    else:
        crown = ring(middle, radius * 1.12, sides, top + 2.1)
        for i in range(0, sides, 2):
            s.box(crown[i - 1], crown[i], 0.4, 0.9, 'stone')
    for angle, height in ((-1.9, 0.35), (-1.2, 0.62), (-1.75, 0.85)):
        out = Vector((math.cos(angle), math.sin(angle), 0))
        slit = Vector((*middle, foot + (top - foot) * height)) + out * (radius + 0.03)
        across, rise = Vector((-out.y, out.x, 0)) * 0.26, Vector((0, 0, 0.75))
        s.face((slit - across - rise, slit + across - rise, slit + across + rise, slit - across + rise), 'window')


def curtain_wall(s, start, end, foot, top):
    start, end = Vector((*start, 0)), Vector((*end, 0))
    rise = Vector((0, 0, 1))
    s.box(start + rise * (foot + top) / 2, end + rise * (foot + top) / 2, 1.2, top - foot, 'stone')
    length = (end - start).length
    for i in range(0, int(length / 0.9), 2):
        a, b = start.lerp(end, i * 0.9 / length), start.lerp(end, min(1, (i + 1) * 0.9 / length))
        s.box(a + rise * (top + 0.4), b + rise * (top + 0.4), 1.2, 0.9, 'stone')


def castle():
    """Keep, towers and walls on the hill, seen from the south."""
    s, (x, y), ground = Shape(), CASTLE_HILL, 16.0
    corners = [(x - 13, y - 8), (x + 12, y - 9), (x + 13, y + 8), (x - 12, y + 9)]
    for i, corner in enumerate(corners):
        curtain_wall(s, corner, corners[(i + 1) % 4], ground - 4, ground + 7.5)
    for middle, radius, foot, top, roof in (
            (corners[0], 2.9, -5, 12.5, 7.5), (corners[1], 2.7, -5, 10.5, 0), (corners[2], 2.6, -3, 14.0, 7.0),
            (corners[3], 2.4, -3, 12.0, 6.0), ((x + 1.5, y + 1.5), 5.0, 0, 19.5, 0), ((x - 1.8, y + 0.5), 2.0, 0, 27.0, 8.5),
            ((x - 2.2, y - 8.6), 1.9, -4, 10.0, 4.5), ((x + 2.6, y - 8.6), 1.9, -4, 10.0, 4.5)):
        tower(s, middle, radius, ground + foot, ground + top, roof)
    s.place('castle')


# ---------------------------------------------------------------- by the water

def lamp(at, power, radius=0.16):
    """A small glowing ball with a light inside."""
    ball = Shape()
    ball.turned((0, 0, 0), [(radius * math.sin(math.pi * k / 6) + 1e-4, -radius * math.cos(math.pi * k / 6))
                            for k in range(7)], 'lamp', 12)
    ball.place('lamp', at).visible_shadow = False
    light('POINT', at, power, CANDLE, shadow_soft_size=0.25)


def jetty():
    """Planks over the water with a lantern at the end."""
    s = Shape()
    for i in range(26):
        s.box((-25.5 + i * 0.42, -23.4, 0.55), (-25.5 + i * 0.42, -21.4, 0.55), 0.38, 0.09, 'planks')
    for i in range(6):
        for y in (-23.3, -21.5):
            s.box((-24.8 + i * 2.0, y, -1.5), (-24.8 + i * 2.0, y, 0.95), 0.2, 0.2, 'timber', up=(0, 1, 0))
    s.box((-14.8, -21.5, 0), (-14.8, -21.5, 2.9), 0.16, 0.16, 'timber', up=(0, 1, 0))
    s.place('jetty')
    lamp((-14.8, -21.5, 3.05), 60)


# ---------------------------------------------------------------- the terrace of the character screens

class Terrace:
    """Flagstones with two fires, high over the lake. Places on it are given as (right, forward, up) of the figure."""

    FIRES = ((-1.42, 2.3), (1.42, 2.3))

    def __init__(self, foot=(0, -118, 1.1), turn=-8.5):
        self.foot, self.turn = Vector(foot), math.radians(turn)

    def at(self, right, forward, up=0.0):
        c, s = math.cos(self.turn), math.sin(self.turn)
        return self.foot + Vector((right * c - forward * s, right * s + forward * c, up))

    def build(self, fire_power=46):
        s = Shape()
        s.face((self.at(-9, -5.5), self.at(9, -5.5), self.at(9, 5.5), self.at(-9, 5.5)), 'flagstone')
        s.box(self.at(-9, 5.5, -0.02), self.at(9, 5.5, -0.02), 0.45, 0.16, 'flagstone')
        for right, forward in self.FIRES:
            s.turned(self.at(right, forward), [(0.30, 0.0), (0.30, 0.07), (0.20, 0.13), (0.105, 0.24), (0.095, 0.52), (0.15, 0.60),
                                               (0.27, 0.70), (0.31, 0.80), (0.27, 0.80), (0.20, 0.74)], 'stone')
        s.place('terrace')
        for right, forward in self.FIRES:
            fire(self.at(right, forward, 0.74), fire_power)
        light('SPOT', self.at(0, 0.3, 5.2), 950, (1.0, 0.72, 0.45), shadow_soft_size=0.3, spot_size=math.radians(62),
              spot_blend=1.0)


def fire(at, power, size=1.0):
    """Tongues that lean and twist, high in the middle and low at the rim, and the light they give."""
    luck = random.Random(4)
    for i in range(15):
        angle, out = i * 2.4, 0.20 * math.sqrt(i / 15)
        tall = size * luck.uniform(0.34, 0.52) * (1 - 2.6 * out)
        lean, twist = luck.uniform(-.06, .06), luck.uniform(0, 6)
        tongue = Shape()
        rings = []
        for k in range(9):
            up = k / 8
            wide = size * 0.062 * (math.sin(math.pi * min(1, up * 1.25 + .12)) if up < .7 else (1 - up) * 1.55)
            sway = size * up * (lean + 0.035 * math.sin(twist + up * 5))
            rings.append(ring((sway, size * up * 0.03 * math.cos(twist + up * 4)), max(wide, 1e-3), 10, tall * up))
        for low, high in zip(rings, rings[1:]):
            tongue.band(low, high, 'flame')
        flame = tongue.place('flame', Vector(at) + Vector((math.cos(angle), math.sin(angle), 0)) * out * size)
        flame.visible_shadow = False
        flame.data.polygons.foreach_set('use_smooth', [True] * len(flame.data.polygons))
    light('POINT', Vector(at) + Vector((0, 0, 0.35)), power, CANDLE, shadow_soft_size=0.2)
