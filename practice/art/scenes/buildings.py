"""A castle, a jetty and the terrace on which characters are chosen."""
import math
import random

from mathutils import Vector

from kit import Shape, light, ring
from land import CASTLE_HEIGHT, CASTLE_HILL
from looks import CANDLE


# ---------------------------------------------------------------- a castle

def tower(s, middle, radius, foot, top, roof=0.0, sides=20):
    """Round, with courses that stand out and a jutting crown: battlements, or a pointed roof of that height."""
    s.turned((*middle, 0), [(radius * 1.10, foot), (radius, foot + 5), (radius, top - 0.9), (radius * 1.20, top + 0.3),
                            (radius * 1.20, top + 1.7), (0.1, top + 1.71)], 'castle', sides)
    for height in (foot + (top - foot) * 0.55, top - 1.1, top + 1.5):
        wide = radius * (1.22 if height > top else 1.0)
        s.turned((*middle, 0), [(wide, height), (wide + 0.14, height + 0.1), (wide + 0.14, height + 0.38), (wide, height + 0.48)],
                 'trim', sides)
    if roof:
        rows = [(radius * 1.46 * (1 - k / 9) ** 1.22 + .02, top + 1.6 + roof * k / 9)
                for k in range(10)]     # slightly hollow: it looks lighter
        s.turned((*middle, 0), rows, 'slates', sides)
        banner(s, (*middle, top + 1.4 + roof))
    else:
        crown = ring(middle, radius * 1.14, sides, top + 2.1)
        for i in range(0, sides, 2):
            s.box(crown[i - 1], crown[i], 0.4, 0.9, 'castle')
    for angle, height in ((-1.9, 0.42), (-1.2, 0.66), (-1.75, 0.86)):
        out = Vector((math.cos(angle), math.sin(angle), 0))
        slit = Vector((*middle, foot + (top - foot) * height)) + out * (radius + 0.05)
        across = Vector((-out.y, out.x, 0)) * 0.24
        s.face([slit + across * x + Vector((0, 0, z)) for x, z in ((-1, -.7), (1, -.7), (1, .45), (0, .9), (-1, .45))], 'window')


def banner(s, foot):
    """A pole with a long pennant in the wind."""
    foot = Vector(foot)
    s.box(foot, foot + Vector((0, 0, 3.0)), 0.10, 0.10, 'timber', up=(0, 1, 0))
    for i in range(5):
        near, far = (Vector((0.62 * k, 0.2 * math.sin(k * 1.1), 2.9 - 0.10 * k)) for k in (i, i + 1))
        tall, less = (Vector((0, 0, 1.05 * (1 - k / 5.5))) for k in (i, i + 1))
        s.face((foot + near - tall, foot + far - less, foot + far, foot + near), 'banner')


def curtain_wall(s, start, end, foot, top):
    start, end = Vector((*start, 0)), Vector((*end, 0))
    rise = Vector((0, 0, 1))
    s.box(start + rise * (foot + top) / 2, end + rise * (foot + top) / 2, 1.2, top - foot, 'castle')
    s.box(start + rise * (top - 0.5), end + rise * (top - 0.5), 1.6, 0.35, 'trim')
    length = (end - start).length
    for i in range(0, int(length / 0.9), 2):
        a, b = start.lerp(end, i * 0.9 / length), start.lerp(end, min(1, (i + 1) * 0.9 / length))
        s.box(a + rise * (top + 0.4), b + rise * (top + 0.4), 1.2, 0.9, 'castle')


def castle():
    """Keep, towers and walls on the hill, seen from the south; the gate stands open."""
    s, (x, y), ground = Shape(), CASTLE_HILL, CASTLE_HEIGHT - 1.5
    corners = [(x - 13, y - 8), (x + 12, y - 9), (x + 13, y + 8), (x - 12, y + 9)]
    for i, corner in enumerate(corners):
        curtain_wall(s, corner, corners[(i + 1) % 4], ground - 4, ground + 7.5)
    for middle, radius, foot, top, roof in (
            (corners[0], 2.7, -7, 12.5, 8.5), (corners[1], 2.6, -7, 10.5, 7.5), (corners[2], 2.6, -3, 14.0, 8.0),
            (corners[3], 2.3, -3, 15.0, 8.0), ((x + 2.5, y + 1.5), 4.8, 0, 16.5, 0), ((x - 2.6, y + 1.0), 2.3, 0, 22.5, 9.5),
            ((x + 5.9, y - 0.6), 1.7, 0, 20.0, 7.0), ((x - 7.4, y + 2.0), 1.8, 0, 17.5, 7.5),
            ((x - 2.6, y - 9.2), 1.7, -5, 10.0, 5.5), ((x + 2.8, y - 9.2), 1.7, -5, 10.0, 5.5)):
        tower(s, middle, radius, ground + foot, ground + top, roof)
    gate = Vector((x + .1, y - 9.45, ground + 1.4))
    s.face([gate + Vector((1.25 * a, 0, b)) for a, b in ((-1, 0), (1, 0), (1, 2.4), (.7, 3.3), (0, 3.8), (-.7, 3.3), (-1, 2.4))],
           'window')
    s.place('castle')


CASTLE_ROAD = ((33, 26), (39, 36), (49, 41.5), (57.5, 44.5), (59.5, 48), (53, 50.5), (46.5, 53), (47, 57), (52, 59.5), (56.1, 61.5))


def road_to_castle(land):
    """Winds up to the gate behind a low wall, with a lantern at every few steps."""
    marks, points = [Vector(mark) for mark in CASTLE_ROAD], []
    for before, a, b, after in zip(marks[:1] + marks, marks, marks[1:], marks[2:] + marks[-1:]):
        for t in (0, .2, .4, .6, .8):
            points.append(0.5 * (2 * a + (b - before) * t + (2 * before - 5 * a + 4 * b - after) * t ** 2
                                 + (3 * a - before - 3 * b + after) * t ** 3))
    heights = [land(*point) for point in points]
    for _ in range(4):
        heights = [sum(heights[max(0, i - 1):i + 2]) / len(heights[max(0, i - 1):i + 2]) for i in range(len(heights))]
    s, last = Shape(), None
    for i, (point, height) in enumerate(zip(points, heights)):
        along = (points[min(i + 1, len(points) - 1)] - points[max(i - 1, 0)]).normalized()
        aside = Vector((along.y, -along.x, 0)) * (1 if along.x > 0 else -1)                    # towards the valley
        middle = Vector((*point, height + 0.5))
        rows = [middle - aside * 1.6, middle + aside * 1.4] + [middle + aside * x + Vector((0, 0, z)) for x, z in
                                                               ((1.4, .75), (1.75, .75), (1.95, -4.0))]
        if last:
            for k, look in enumerate(('road', 'trim', 'trim', 'castle')):
                s.face((last[k + 1], rows[k + 1], rows[k], last[k]), look, (i * 1.3, 0))
        if i % 4 == 2:
            s.box(rows[3], rows[3] + Vector((0, 0, 1.7)), .16, .16, 'timber', up=(0, 1, 0))
            lamp(rows[3] + Vector((0, 0, 1.9)), radius=0.26)
        last = rows
    s.place('road')


# ---------------------------------------------------------------- by the water

def lamp(at, power=0, radius=0.16):
    """A small glowing ball; with a light inside, if it has power."""
    ball = Shape()
    ball.turned((0, 0, 0), [(radius * math.sin(math.pi * k / 6) + 1e-4, -radius * math.cos(math.pi * k / 6))
                            for k in range(7)], 'lamp', 12)
    ball.place('lamp', at).visible_shadow = False
    if power:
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
    INLAY = (('brass', 0.80, 0.83), ('inlay', 0.87, 1.04), ('brass', 1.08, 1.12))              # rings round a star
    RAYS, STAR = 16, 0.7                      # how many it has; it lies a little behind the feet, where the name's field ends

    def __init__(self, foot=(0, -118, 1.1), turn=-8.5):
        self.foot, self.turn = Vector(foot), math.radians(turn)

    def at(self, right, forward, up=0.0):
        c, s = math.cos(self.turn), math.sin(self.turn)
        return self.foot + Vector((right * c - forward * s, right * s + forward * c, up))

    def build(self, fire_power=46):
        s = Shape()
        s.face((self.at(-9, -5.5), self.at(9, -5.5), self.at(9, 5.5), self.at(-9, 5.5)), 'flagstone')
        s.box(self.at(-9, 5.5, -0.02), self.at(9, 5.5, -0.02), 0.45, 0.16, 'flagstone')
        for look, inner, outer in self.INLAY:
            s.band(*(ring(self.at(0, self.STAR), radius, 72, self.foot.z + 0.004) for radius in (inner, outer)), look)
        for i in range(self.RAYS):
            corners = (0.40, i - 0.42), (0.66 if i % 2 else 0.77, i), (0.40, i + 0.42)
            ray = [(out, math.tau * turn / self.RAYS) for out, turn in corners]
            s.face([self.at(out * math.sin(turn), self.STAR + out * math.cos(turn), 0.004) for out, turn in ray],
                   'brass' if i % 2 else 'inlay')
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


def campfire(at, power, size=1.0):
    """A fire that one sits beside: veils of glowing air, each thin at its rims. Where many lie behind each other, low in the middle,
    they shine pale yellow; single tongues around and above them are deep orange."""
    luck = random.Random(3)                                    # chosen for tongues of many heights
    for look, count, reach, tall, wide in (('outer flame', 13, 0.23, (0.34, 0.92), 0.064), ('inner flame', 8, 0.14, (0.30, 0.62), 0.060),
                                           ('heart of fire', 5, 0.07, (0.24, 0.42), 0.060)):
        for i in range(count):
            angle, out = i * 2.4 + luck.uniform(-.3, .3), reach * math.sqrt((i + .3) / count)
            high = luck.uniform(*tall) * (1 - 1.4 * out)
            curl, twist = luck.uniform(0.025, 0.060), luck.uniform(0, math.tau)
            rings = []
            for k in range(19):
                up = k / 18
                full = wide * math.sin(math.pi * (0.10 + 0.90 * up) ** 0.62) ** 1.15           # full below, drawn out above
                sway = curl * up * 1.6
                middle = (-0.6 * out * up * math.cos(angle) + sway * math.sin(twist + up * 5.5),
                          -0.6 * out * up * math.sin(angle) + sway * math.cos(twist + up * 4.5))
                rings.append(ring([size * x for x in middle], size * max(full, 1e-3), 16, size * high * up))
            tongue = Shape()
            for low, above in zip(rings, rings[1:]):
                tongue.band(low, above, look)
            flame = tongue.place('flame', Vector(at) + Vector((math.cos(angle), math.sin(angle), 0)) * out * size)
            flame.visible_shadow = flame.visible_diffuse = False
            flame.data.polygons.foreach_set('use_smooth', [True] * len(flame.data.polygons))
    light('POINT', Vector(at) + Vector((0, 0, 0.35)), power, CANDLE, shadow_soft_size=0.2)


def sparks(at, count, high):
    """They rise from a fire, ever fewer and smaller, and the wind takes them."""
    luck, glow = random.Random(5), Shape()
    for _ in range(count):
        up = high * luck.random() ** 1.7
        size = luck.uniform(0.004, 0.010) * (1 - 0.4 * up / high)
        glow.turned((luck.gauss(0.10 * up, 0.10 + 0.12 * up), luck.gauss(0, 0.10 + 0.12 * up), up),
                    [(1e-4, -1.7 * size), (0.8 * size, -0.8 * size), (size, 0), (0.8 * size, 0.8 * size),
                     (1e-4, 1.7 * size)], 'flame', 8)
    glow.place('sparks', at).visible_shadow = False
