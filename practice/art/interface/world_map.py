"""The map on which a kingdom is chosen: three painted countries in an old sea.

The screen lays each country over the map in its own colour, and asks its opacity where the player has pressed."""
import math
import random

import cairo
import numpy as np

from draw import Canvas, down, from_pixels, mix
from emblems import kingdom_flag
from frames import tiled_noise
from style import *

WIDTH, HEIGHT = 495, 357
FINE = 3                                  # it is painted so many times larger
COUNTRIES = {                             # where the picture lies on the map, its size, where its small flag lies
    'a': ((43, 201), (250, 140), (167, 235)),
    'b': ((17, 16), (215, 165), (70, 42)),
    'c': ((314, 33), (165, 240), (357, 78)),
}
MIDDLES = {'a': (168, 272, 118, 60), 'b': (126, 98, 91, 74), 'c': (401, 150, 66, 98)}         # x, y and how far the land reaches
GRASS = {'a': ('#8d9a4e', '#c2b36a'), 'b': ('#b3a548', '#e0c66c'), 'c': ('#7fa06a', '#c4cc9a')}
SHORE = np.array([0.24, 0.15, 0.09])

# What stands on each country, in pixels of the map. Rivers and roads run through their points.
RIVERS = {'a': (((118, 262), (124, 276), (140, 284), (146, 300), (160, 318), (168, 336)), ((222, 262), (206, 274), (204, 290), (214, 312))),
          'b': (((96, 66), (112, 82), (108, 100), (122, 116), (124, 132), (140, 158)), ((168, 78), (150, 92), (122, 116))),
          'c': (((402, 92), (392, 112), (404, 130), (400, 152), (416, 172), (410, 196), (418, 230)), ((366, 152), (384, 158), (400, 152)))}
ROADS = {'a': (((78, 278), (110, 292), (172, 296), (200, 300), (252, 284)), ((172, 296), (176, 262), (160, 226))),
         'b': (((44, 92), (76, 104), (106, 98), (150, 112), (176, 128)), ((106, 98), (132, 70), (160, 46))),
         'c': (((396, 60), (412, 96), (386, 136), (384, 172), (398, 212)), ((386, 136), (430, 128), (452, 150)))}
CASTLES = {'a': (174, 292), 'b': (104, 96), 'c': (386, 136)}
TOWNS = {'a': ((80, 280), (248, 284), (118, 304)), 'b': ((50, 92), (172, 128), (150, 58)), 'c': ((408, 82), (444, 146), (396, 206))}
PEAKS = {'a': ((98, 264, 17), (114, 258, 23), (131, 265, 18), (206, 262, 17), (222, 258, 23), (239, 266, 17), (146, 254, 14)),
         'b': ((90, 66, 15), (104, 62, 19)), 'c': ((382, 92, 15), (396, 82, 15), (430, 102, 19), (445, 110, 14))}
WOODS = {'a': ((150, 262, 9), (92, 298, 11), (226, 296, 10), (192, 314, 9)), 'b': ((160, 92, 13), (80, 126, 10), (146, 68, 8)),
         'c': ((366, 176, 12), (428, 186, 12), (364, 122, 8), (428, 118, 7), (406, 222, 6))}
FIELDS = {'a': ((146, 308), (206, 284)), 'b': ((74, 82), (134, 98), (92, 114), (140, 134), (108, 142), (128, 84), (152, 122), (62, 108)),
          'c': ((372, 150), (420, 152), (404, 176))}


def land(letter, fine=1):
    """How far inside its coast each point of the map lies, above 0 on land."""
    x, y = np.meshgrid(np.arange(WIDTH), np.arange(HEIGHT))
    middle_x, middle_y, wide, high = MIDDLES[letter]
    bays = tiled_noise(512, seed=ord(letter), details=((0.012, 1.0), (0.05, 0.22)))[:HEIGHT, :WIDTH]
    away = np.hypot((x - middle_x) / wide, (y - middle_y) / high)
    inside = np.minimum(1 - away + 0.14 * bays, 1.16 - away)   # no islets far out, where the country's picture has ended
    return larger(inside, fine)


def larger(values, factor):
    """The same field with more points, straight between the old ones."""
    for axis in (0, 1):
        count = values.shape[axis]
        at = np.clip((np.arange(count * factor) + 0.5) / factor - 0.5, 0, count - 1)
        low = np.minimum(at.astype(int), count - 2)
        share = (at - low)[:, None] if axis == 0 else (at - low)[None]
        values = np.take(values, low, axis) * (1 - share) + np.take(values, low + 1, axis) * share
    return values


def soft(values, width):
    return np.clip(values / width + 0.5, 0, 1)


def rgb(colour):
    return np.array([int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)])


# ---------------------------------------------------------------- what one finds on a map

def through(c, points):
    """A soft line through all points."""
    c.pen.move_to(*points[0])
    for before, a, b, after in zip(points[:1] + points, points, points[1:], points[2:] + points[-1:]):
        c.pen.curve_to(a[0] + (b[0] - before[0]) / 6, a[1] + (b[1] - before[1]) / 6,
                       b[0] - (after[0] - a[0]) / 6, b[1] - (after[1] - a[1]) / 6, *b)
    return c


def peak(c, x, y, size):
    """Lit from the left, with snow on top."""
    ridge = ((x, y - size), (x + size * .08, y - size * .55), (x - size * .06, y - size * .25), (x + size * .1, y))
    c.lines((x - size * .78, y), *ridge).fill(down(y - size, y, '#d8c4a0', '#a8946c'))
    c.lines((x + size * .82, y), *ridge).fill(down(y - size, y, '#7a6450', '#6f6a48'))
    c.lines((x, y - size), (x - size * .30, y - size * .60), (x - size * .14, y - size * .66), (x + size * .03, y - size * .50),
            (x + size * .16, y - size * .66), (x + size * .31, y - size * .60)).fill('#fbf6e8')
    c.lines((x - size * .78, y), (x, y - size), (x + size * .82, y), closed=False).line(('#3a2614', .85), .8)


def tree(c, x, y, size):
    c.lines((x - size * .5, y), (x, y - size * 1.5), (x + size * .5, y)).fill('#2f4f28')
    c.lines((x - size * .5, y), (x, y - size * 1.5), (x - size * .05, y)).fill('#5f8a3c')


def cottage(c, x, y, size, roof='#b8432a'):
    c.box(x - size * .5, y - size * .55, size, size * .55).fill('#f4e6c4')
    c.lines((x - size * .68, y - size * .5), (x, y - size * 1.15), (x + size * .68, y - size * .5)).fill(roof, keep=True)
    c.line(('#3a1c10', .8), .5)


def castle(c, x, y, roof):
    """Four towers around a keep, on a mound."""
    c.pen.save()
    c.pen.translate(x, y)
    c.pen.scale(1.3, 1.3)
    x = y = 0
    c.arc(x, y + 3, 14, 180, 360).fill('#7c8848')
    for dx, high, wide in ((-8.5, 11, 4.4), (8.5, 11, 4.4), (0, 18, 6), (-4.4, 13, 3.6), (4.4, 13, 3.6)):
        c.box(x + dx - wide / 2, y - high, wide, high).fill('#f2e4c6').box(x + dx + wide * .1, y - high, wide * .4, high).fill('#b09a78')
        c.lines((x + dx - wide * .75, y - high), (x + dx, y - high - wide * 1.7), (x + dx + wide * .75, y - high)).fill(roof, keep=True)
        c.line(('#2a1410', .8), .5)
    c.box(x - 9, y - 5, 18, 5).fill('#e0ceaa').box(x - 1.6, y - 4, 3.2, 4).fill('#3a2414')
    c.pen.restore()


def fields(c, x, y, seed):
    luck = random.Random(seed)
    for dx, dy in ((-6, -3), (4, -4), (-3, 4), (7, 3)):
        paint, furrow = luck.choice((('#e8c860', '#b48a30'), ('#b8b850', '#7f8a34'), ('#f0d888', '#c8a048')))
        corners = [(x + dx + u, y + dy + v) for u, v in ((-4.5, -2.5), (4, -3.5), (5, 2.5), (-4, 3.2))]
        c.lines(*corners).fill(paint, keep=True).line(('#5a4a20', .6), .5)
        for k in (.25, .5, .75):
            (ax, ay), (bx, by), (cx, cy), (ex, ey) = corners
            c.lines((ax + (bx - ax) * k, ay + (by - ay) * k), (ex + (cx - ex) * k, ey + (cy - ey) * k), closed=False).line(furrow, .6)


def furnish(c, letter):
    """Rivers, roads, woods, fields and towns; what lies farther south covers what lies north of it."""
    c.pen.set_operator(cairo.OPERATOR_ATOP)                    # rivers end at the coast
    for river in RIVERS[letter]:
        for paint, wide in (('#2f5a78', 3.6), ('#7cc4dc', 2.2)):
            through(c, river).line(paint, wide)
    c.pen.set_operator(cairo.OPERATOR_OVER)
    for road in ROADS[letter]:
        through(c, road).line(('#5a3a1c', .55), 2.6)
        through(c, road).line('#f0dcae', 1.5)
    for x, y in FIELDS[letter]:
        fields(c, x, y, x)
    luck, things = random.Random(ord(letter)), []
    things += [(y, peak, (x, y, size)) for x, y, size in PEAKS[letter]]
    for x, y, count in WOODS[letter]:
        for _ in range(count):
            spot = x + luck.gauss(0, 6.5), y + luck.gauss(0, 3.8)
            things.append((spot[1], tree, (*spot, luck.uniform(4, 5.6))))
    for x, y in TOWNS[letter]:
        things += [(y + dy, cottage, (x + dx, y + dy, size)) for dx, dy, size in ((-6.5, -2, 6.4), (2, -5, 6.2), (8.5, 0, 6), (-1, 3.5, 6.8))]
    x, y = CASTLES[letter]
    things.append((y, castle, (x, y, mix(KINGDOMS[letter][0], '#ffffff', .08))))
    for _, draw, where in sorted(things, key=lambda thing: thing[0]):
        draw(c, *where)


def country(letter):
    """The whole map with only this land on it, finely painted."""
    inside = land(letter, FINE)
    rough = larger(tiled_noise(512, seed=40 + ord(letter), details=((0.022, 1.0), (0.05, 0.40), (0.12, 0.12)))[:HEIGHT, :WIDTH], FINE)
    height = 1.4 * np.clip(inside, 0, .5) + 0.16 * rough
    slope = np.gradient(height, axis=1) + np.gradient(height, axis=0)
    low, high = (rgb(colour) for colour in GRASS[letter])
    share = np.clip(0.5 + 0.45 * rough, 0, 1)[..., None]
    sand = np.exp(-np.maximum(inside, 0) / 0.045)[..., None]
    pixels = (low * (1 - share) + high * share) * (1 - sand) + np.array([0.96, 0.86, 0.62]) * sand
    pixels = pixels * np.clip(1 + 24 * slope, 0.74, 1.24)[..., None]
    coast = np.exp(-(inside / 0.013) ** 2)[..., None]
    pixels = pixels * (1 - coast) + SHORE * coast
    c = from_pixels(np.dstack([pixels, soft(inside + .012, 0.010)]))
    c.pen.scale(FINE, FINE)
    furnish(c, letter)
    return c


def sea():
    """Lighter and ringed along the coasts, crossed by the lines that sailors steer by."""
    inside = np.max([land(letter, FINE) for letter in COUNTRIES], axis=0)
    grain = larger(tiled_noise(512, seed=5)[:HEIGHT, :WIDTH], FINE)
    shallow = np.clip(1 + inside * 3.2, 0, 1)[..., None] ** 1.6
    pixels = np.array([0.10, 0.30, 0.42]) * (1 - shallow) + np.array([0.36, 0.66, 0.68]) * shallow
    pixels = pixels * (1 + 0.05 * grain)[..., None]
    for away, strength in ((.055, .55), (.11, .38), (.17, .24), (.24, .13)):
        pixels += (strength * np.exp(-((inside + away) / 0.0065) ** 2))[..., None] * np.array([0.45, 0.45, 0.38])
    c = from_pixels(np.dstack([pixels, np.ones(inside.shape)]))
    c.pen.scale(FINE, FINE)
    for i in range(32):
        a = math.tau * i / 32
        c.lines((314, 314), (314 + 600 * math.cos(a), 314 + 600 * math.sin(a)), closed=False).line(('#f4e2b0', .22 if i % 4 else .4), .6)
    luck = random.Random(3)
    for _ in range(90):
        x, y = luck.uniform(12, WIDTH - 24), luck.uniform(12, HEIGHT - 12)
        if inside[int(y * FINE), int(x * FINE)] < -.3:
            for k in (0, 5):
                c.arc(x + k, y, 2.5, 200, 340).line(('#d8f0e8', .5), .8)
    return c


def compass(c, x, y, size):
    c.ball(x, y, size * .74).line('#f4dc98', 1.4).ball(x, y, size * .62).line(('#f4dc98', .6), .7)
    for turn, long in [(i * 90 + 45, .62) for i in range(4)] + [(i * 90, 1.0) for i in range(4)]:
        at = lambda angle, reach: (x + size * reach * math.sin(math.radians(angle)), y - size * reach * math.cos(math.radians(angle)))
        c.lines(at(turn, long), at(turn - 45, .2), (x, y)).fill('#fff0c0' if turn else '#ff8a60')
        c.lines(at(turn, long), at(turn + 45, .2), (x, y)).fill('#a8742c' if turn else '#a8321c')


def ship(c, x, y, size, sail='#fff4d8'):
    c.lines((x - size, y - size * .25), (x + size * 1.05, y - size * .35), (x + size * .7, y + size * .25), (x - size * .7, y + size * .25)).fill('#5a2f16')
    for dx, high, wide in ((-.45, 1.3, .5), (.25, 1.7, .62)):
        left, top = x + size * (dx - wide * .5), y - size * high
        c.pen.move_to(left, top)
        c.pen.curve_to(left + size * wide * 1.5, top + size * .3, left + size * wide * 1.5, y - size * .7, left, y - size * .4)
        c.fill(sail, keep=True).line(('#5a3a1c', .8), .5)
    for dy in (3, 5.5):
        c.lines((x - size * 1.1, y + dy), (x + size * .9, y + dy), closed=False).line(('#e0f4ec', .55), .8)


def atlas():
    c = sea()
    for letter in COUNTRIES:
        picture = country(letter)
        c.pen.save()
        c.pen.identity_matrix()
        c.paste(picture.tinted(0, 0, 0).blurred(9), 6, 9, opacity=.45).paste(picture.tinted(.84, .83, .84))            # the chosen one is brighter
        c.pen.restore()
    compass(c, 314, 314, 28)
    for x, y, size, sail in ((276, 176, 11, '#fff4d8'), (282, 66, 9, '#f0b8a0'), (450, 306, 10, '#b8d0f0'), (30, 200, 8, '#f4d890')):
        ship(c, x, y, size, sail)
    c.edge(0, 0, WIDTH, HEIGHT, 0, INK, 2).edge(3, 3, WIDTH - 6, HEIGHT - 6, 0, GOLD, 2)
    return c.edge(7, 7, WIDTH - 14, HEIGHT - 14, 0, (GOLD_DEEP, .8), 1).smaller(FINE)


def territory(letter):
    """The country once more, in bright sun: its border burns in the kingdom's colour, and so does the water around it."""
    (x, y), (width, height), _ = COUNTRIES[letter]
    window = np.s_[y:y + height, x:x + width]
    inside, cloth = land(letter)[window], rgb(KINGDOMS[letter][0])
    own = country(letter).smaller(FINE).pixels()[window][..., :3]
    bright = np.clip(cloth * 1.25 + .08, 0, 1)
    border = np.exp(-(np.maximum(inside, 0) / 0.13) ** 2)[..., None] * .84 + .16
    pixels = np.clip(own * 1.22 + .03, 0, 1) * (1 - border) + bright * (.45 + .75 * own.mean(2, keepdims=True)) * border
    rim = np.exp(-((inside - .012) / 0.016) ** 2)[..., None]
    pixels = pixels * (1 - rim) + (bright * .45 + .55) * rim
    return from_pixels(np.dstack([pixels, soft(inside, 0.02)]))


def territory_flag(letter, width=52, height=58):
    """A small banner on a pole."""
    c = Canvas(width * 4, height * 4)
    c.box(20, 8, 10, 216, 5).fill(mix(GOLD_DEEP, INK, 0.3)).box(22, 8, 4, 216, 2).fill(GOLD)
    c.ball(25, 10, 10).fill(GOLD_LIGHT)
    c.paste(kingdom_flag(letter), 30, 20, 172, 104)
    return c.smaller(4)
