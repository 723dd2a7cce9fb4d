"""The map on which a kingdom is chosen: three painted countries in an old sea.

The screen lays each country over the map in its own colour, and asks its opacity where the player has pressed."""
import math
import random

import cairo
import numpy as np
from PIL import Image

from draw import Canvas, across, down, from_image, from_pixels, mix, round_glow, to_image
from emblems import kingdom_flag
from frames import tiled_noise
from style import *

WIDTH, HEIGHT = 495, 357
FINE = 3                                  # it is painted so many times larger
STORED = 1.5                              # and kept so much larger: as sharp as the screen shows it
COUNTRIES = {                             # where the picture lies on the map, its size, where its small flag lies
    'a': ((43, 201), (250, 140), (167, 235)),
    'b': ((17, 16), (215, 165), (70, 42)),
    'c': ((314, 33), (165, 240), (357, 78)),
}
MIDDLES = {'a': (168, 272, 118, 60), 'b': (126, 98, 91, 74), 'c': (401, 150, 66, 98)}         # x, y and how far the land reaches
GROUNDS = {'a': ('#66703e', '#aa9a5c'), 'b': ('#c09a38', '#e6c868'), 'c': ('#98b8d6', '#e4edf6')}        # rock, corn and snow
SHORES = {'a': '#3d2617', 'b': '#3d2617', 'c': '#31516e'}

# What stands on each country, in pixels of the map. Rivers and roads run through their points, rivers on into the sea.
RIVERS = {'a': (((96, 258), (92, 272), (100, 288), (90, 306), (94, 336)), ((232, 272), (222, 288), (230, 306), (222, 322), (230, 348))),
          'b': (((92, 84), (104, 102), (94, 120), (108, 138), (106, 152), (118, 178)), ((168, 52), (158, 68), (166, 84), (164, 96), (198, 102))),
          'c': (((426, 104), (412, 120), (420, 134), (428, 156)), ((400, 172), (410, 190), (402, 206), (412, 222)))}
FJORDS = {'c': (((314, 164), (344, 152), (364, 158), (386, 150)), ((484, 168), (456, 156), (438, 162), (424, 154)),
                ((420, 276), (412, 246), (420, 230), (410, 216)))}
ROADS = {'a': (((72, 292), (98, 300), (130, 304), (168, 300), (204, 306), (244, 300)),),
         'b': (((40, 84), (70, 104), (100, 112), (140, 120), (166, 142)), ((140, 120), (150, 96), (146, 62))),
         'c': (((392, 70), (410, 88), (396, 122), (374, 134), (350, 132)), ((352, 208), (376, 194), (398, 210), (396, 240)))}
TOWNS = {'a': ((70, 292), (206, 302), (246, 306)), 'b': ((46, 84), (166, 144), (138, 60)), 'c': ((394, 128), (384, 198), (446, 196))}
PEAKS = {'a': ((76, 264, 18), (92, 258, 26), (116, 262, 36), (142, 254, 30), (160, 240, 22), (152, 270, 18),
               (222, 270, 22), (240, 276, 27), (252, 284, 16)),
         'b': (), 'c': ((384, 70, 17), (418, 98, 25), (436, 108, 32), (450, 126, 21), (440, 186, 18), (424, 182, 24))}
WOODS = {'a': ((78, 276, 9), (160, 284, 10), (112, 316, 8), (212, 286, 9), (186, 290, 9), (246, 318, 5),
               (188, 246, 12), (206, 258, 9), (182, 228, 7)),
         'b': ((104, 40, 8), (180, 60, 6), (64, 120, 7), (132, 156, 8), (176, 118, 5)),
         'c': ((350, 108, 10), (396, 146, 8), (376, 176, 12), (450, 146, 7), (446, 214, 10), (394, 236, 12), (352, 186, 5))}
MILLS = {'a': (), 'b': ((62, 92), (170, 84), (114, 150), (104, 44)), 'c': ()}


def land(letter, fine=1):
    """How far inside its coast each point of the map lies, above 0 on land."""
    x, y = np.meshgrid(np.arange(WIDTH), np.arange(HEIGHT))
    middle_x, middle_y, wide, high = MIDDLES[letter]
    bays = tiled_noise(512, seed=ord(letter), details=((0.012, 1.0), (0.05, 0.22)))[:HEIGHT, :WIDTH]
    away = np.hypot((x - middle_x) / wide, (y - middle_y) / high)
    inside = np.minimum(1 - away + 0.14 * bays, 1.16 - away)   # no islets far out, where the country's picture has ended
    for fjord in FJORDS.get(letter, ()):
        for k, ((ax, ay), (bx, by)) in enumerate(zip(fjord, fjord[1:])):
            along = np.clip(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0, 1)
            wide = 8.5 - 2.2 * (k + along)                     # narrower inland
            inside = np.minimum(inside, (np.hypot(x - ax - along * (bx - ax), y - ay - along * (by - ay)) - wide) / 70)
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


def peak(c, x, y, size, snow, light='#dcc6a4', shade='#665346'):
    """Lit from the left, with spurs running down; snow = how far down it lies."""
    luck = random.Random(x * 7 + size)
    jag = [luck.uniform(-.05, .05) for _ in range(6)]
    left, right = (x - size * .82, y), (x + size * .86, y)
    west, east = (x - size * (.40 + jag[0]), y - size * (.56 + jag[1])), (x + size * (.36 + jag[2]), y - size * (.62 + jag[3]))
    ridge = ((x, y - size), (x + size * .07, y - size * .70), (x - size * .08, y - size * .42), (x + size * (.12 + jag[4]), y))
    c.lines(left, west, *ridge).fill(down(y - size, y, light, mix(light, shade, .5)))
    c.lines(right, east, *ridge).fill(down(y - size, y, shade, mix(shade, '#40402a', .35)))
    for share in (.30, .62):                                   # spurs: a light side in the shade, a dark one in the light
        foot = x + size * (.12 + share * .74)
        c.lines((x + size * share * .42, y - size * (1 - share * .72)), (foot, y), (foot - size * .17, y)).fill(('#a08a6c', .55))
        foot = x - size * share * .80
        c.lines((x - size * share * .44, y - size * (1 - share * .76)), (foot, y), (foot + size * .15, y)).fill(('#6f5a42', .50))
    if snow:
        low = y - size * (1 - snow)
        c.pen.save()
        c.lines(left, west, (x, y - size), east, right).pen.clip()
        c.lines((x - size, y - size * 1.1), (x, y - size * 1.1), (x + size * .06, y - size * .72), (x - size * .04, low),
                (x - size * .16, low - size * .14), (x - size * .28, low + size * .05), (x - size * .42, low - size * .12), (x - size, low)).fill('#fffdf6')
        c.lines((x + size, y - size * 1.1), (x, y - size * 1.1), (x + size * .06, y - size * .72), (x - size * .04, low),
                (x + size * .12, low - size * .13), (x + size * .25, low + size * .04), (x + size * .38, low - size * .12), (x + size, low)).fill('#a9bfd6')
        c.pen.restore()
    c.lines(left, west, (x, y - size), east, right, closed=False).line(('#2e1e12', .85), .8)


def fir(c, x, y, size):
    c.lines((x - size * .5, y), (x, y - size * 1.6), (x + size * .5, y)).fill('#24402a')
    c.lines((x - size * .5, y), (x, y - size * 1.6), (x - size * .05, y)).fill('#4f7a3e')


def snowy_fir(c, x, y, size):
    c.lines((x - size * .5, y), (x, y - size * 1.6), (x + size * .5, y)).fill('#2c5060')
    c.lines((x - size * .5, y), (x, y - size * 1.6), (x - size * .02, y - size * .5), (x - size * .22, y - size * .25)).fill('#f4fafc')


def broad_tree(c, x, y, size):
    c.box(x - .4, y - size * .5, .8, size * .5).fill('#4a3018')
    c.ball(x, y - size * .8, size * .52).fill('#4c6a26').ball(x - size * .12, y - size * .92, size * .34).fill('#8aa03c')


def cottage(c, x, y, size, roof):
    c.box(x - size * .5, y - size * .55, size, size * .55).fill('#f4e6c4')
    c.lines((x - size * .68, y - size * .5), (x, y - size * 1.15), (x + size * .68, y - size * .5)).fill(roof, keep=True)
    c.line(('#3a1c10', .8), .5)


def mill(c, x, y, size, cap='#b8502a'):
    """Four sails before a white tower."""
    c.lines((x - size * .20, y), (x - size * .13, y - size * .62), (x + size * .13, y - size * .62), (x + size * .20, y)).fill(
        across(x - size * .2, x + size * .2, '#fff6dc', '#f0dcb4', '#a88c60'), keep=True).line(('#4a2a14', .8), .6)
    c.lines((x - size * .18, y - size * .60), (x, y - size * .86), (x + size * .18, y - size * .60)).fill(cap, keep=True).line(('#4a2a14', .8), .6)
    c.box(x - size * .05, y - size * .16, size * .1, size * .16).fill('#4a2a14')
    hub = y - size * .62
    for turn in range(4):
        c.pen.save()
        c.pen.translate(x, hub)
        c.pen.rotate(math.radians(24 + 90 * turn))
        c.box(0, -size * .02, size * .50, size * .045).fill('#4a2a14')
        c.box(size * .12, size * .02, size * .38, size * .13).fill('#fffaea', keep=True).line(('#7a5a34', .9), .5)
        c.pen.restore()
    c.ball(x, hub, size * .045).fill('#3a2010')


def great_mill(c, x, y):
    """Of Kestiv: on its hill among sheaves."""
    c.pen.save()
    c.pen.translate(x, y + 5)
    c.pen.scale(1, .32)
    c.ball(0, 0, 23).fill('#a8a044').ball(-2, -3, 19).fill('#c8bc58')
    c.pen.restore()
    cottage(c, x + 12, y + 4, 10, '#d8982c')
    mill(c, x, y + 3, 52, '#d88a1c')
    for dx, dy in ((-15, 6), (-10, 8.5), (-18, 2)):
        c.lines((x + dx - 2.6, y + dy), (x + dx, y + dy - 6), (x + dx + 2.6, y + dy)).fill('#f4d470', keep=True).line(('#8a6420', .8), .5)


def forge(c, x, y):
    """Of Vorhel: a hall of stone with fire in its mouth and smoke above its chimneys."""
    c.ball(x, y - 4, 30).fill(round_glow(x, y - 4, 30, ('#ff9a30', .60), ('#ff7a20', .22), ('#ff6a10', 0)))
    luck = random.Random(2)
    for dx, top in ((-14, 34), (13, 28)):
        for i in range(7):
            c.ball(x + dx + i * 2.4 + luck.gauss(0, .7), y - top - 2 - i * 3.1, 2.2 + i * .62).fill((mix('#5a4a44', '#d8ccc0', i / 7), .62 - i * .06))
        c.lines((x + dx - 4, y), (x + dx - 3, y - top), (x + dx + 3, y - top), (x + dx + 4, y)).fill(
            across(x + dx - 4, x + dx + 4, '#b09a84', '#6a5648', '#42342c'), keep=True).line(('#24160e', .9), .7)
        c.box(x + dx - 3.6, y - top - 1, 7.2, 2.4).fill('#ff8a2a')
    c.box(x - 18, y - 13, 36, 13).fill(across(x - 18, x + 18, '#a8937c', '#75604e'), keep=True).line(('#24160e', .9), .7)
    c.lines((x - 21, y - 12), (x - 13, y - 24), (x + 13, y - 24), (x + 21, y - 12)).fill(down(y - 24, y - 12, '#b83a28', '#7a2018'), keep=True)
    c.line(('#24160e', .9), .7)
    c.pen.move_to(x - 7, y)
    c.pen.line_to(x - 7, y - 6)
    c.pen.arc(x, y - 6, 7, math.pi, math.tau)
    c.pen.line_to(x + 7, y)
    c.fill(round_glow(x, y - 1, 12, '#fff4b0', '#ffb03a', '#d8481a'), keep=True).line('#33201a', 1.2)
    for side in (-13, 13):
        c.box(x + side - 1.6, y - 9, 3.2, 4.4).fill('#ffc050')
    c.lines((x - 5, y - 3.6), (x + 5.4, y - 3.6), (x + 2, y - 1.4), (x + 2.8, y + 1.6), (x - 2.8, y + 1.6), (x - 2, y - 1.4)).fill('#2a1c18')


def lighthouse(c, x, y):
    """Of Ovrin: on a rock, with its light over the sea."""
    top = y - 42
    for side, far in ((-1, 62), (1, 40)):
        beam = across(x, x + side * far, ('#fff2a8', .85), ('#fff2a8', 0)) if side > 0 else across(x - far, x, ('#fff2a8', 0), ('#fff2a8', .85))
        c.lines((x, top - 1), (x + side * far, top - 11), (x + side * far, top + 9)).fill(beam)
    c.lines((x - 14, y + 4), (x - 9, y - 4), (x - 2, y - 6), (x + 8, y - 4), (x + 14, y + 4))
    c.fill(across(x - 14, x + 14, '#a8a4a4', '#54525c'), keep=True).line(('#22222c', .9), .7)
    cottage(c, x + 10, y + 2, 9, '#3a68b0')
    wide = lambda share: 6.4 - 2.4 * share
    for i in range(6):
        low, high = i / 6, (i + 1) / 6
        paints = ('#ffffff', '#e8ecf2', '#9aa8bc') if i % 2 else ('#5a90dc', '#2f62b0', '#1a3870')
        c.lines((x - wide(low), y - 4 - 34 * low), (x - wide(high), y - 4 - 34 * high), (x + wide(high), y - 4 - 34 * high),
                (x + wide(low), y - 4 - 34 * low)).fill(across(x - 6, x + 6, *paints))
    c.lines((x - wide(0), y - 4), (x - wide(1), y - 38), (x + wide(1), y - 38), (x + wide(0), y - 4)).line(('#14203c', .9), .7)
    c.box(x - 5.6, y - 39, 11.2, 1.8).fill('#22304c')
    c.ball(x, top, 9).fill(round_glow(x, top, 9, ('#fff8c0', .95), ('#ffe880', 0)))
    c.box(x - 3, y - 45, 6, 6).fill('#fff4a0', keep=True).line('#22304c', .8)
    c.lines((x - 4.6, y - 45), (x, y - 51), (x + 4.6, y - 45)).fill('#2f62b0', keep=True).line(('#14203c', .9), .7)


LANDMARKS = {'a': (forge, (128, 304)), 'b': (great_mill, (142, 116)), 'c': (lighthouse, (348, 204))}
TREES = {'a': fir, 'b': broad_tree, 'c': snowy_fir}
ROOFS = {'a': '#8a3428', 'b': '#dc9a30', 'c': '#4474b8'}
ROCKS = {'a': (.26, '#dcc6a4', '#665346'), 'c': (.60, '#b8c4d4', '#54657e')}                      # how far snow lies down the peaks, light, shade


def stored(c, width, height):
    """A picture of so many of the map's pixels, as it is kept."""
    return from_image(to_image(c).resize((round(width * STORED), round(height * STORED)), Image.BOX))


def furnish(c, letter):
    """Rivers, roads, woods and towns; what lies farther south covers what lies north of it."""
    c.pen.set_operator(cairo.OPERATOR_ATOP)                    # rivers end at the coast
    for river in RIVERS[letter]:
        for paint, wider in (('#2f5a78', 1.3), ('#7cc4dc', 0)):
            for start in range(len(river) - 1):                # and grow on their way there
                through(c, river[start:]).line(paint, wider + 1.2 + .5 * start)
    c.pen.set_operator(cairo.OPERATOR_OVER)
    for road in ROADS[letter]:
        through(c, road).line(('#5a3a1c', .55), 2.6)
        through(c, road).line('#f0dcae', 1.5)
    luck, things = random.Random(ord(letter)), []
    things += [(y, peak, (x, y, size, *ROCKS[letter])) for x, y, size in PEAKS[letter]]
    things += [(y, mill, (x, y, 21)) for x, y in MILLS[letter]]
    for x, y, count in WOODS[letter]:
        for _ in range(count):
            spot = x + luck.gauss(0, 6.0), y + luck.gauss(0, 3.4)
            things.append((spot[1], TREES[letter], (*spot, luck.uniform(4.6, 6.6))))
    for x, y in TOWNS[letter]:
        things += [(y + dy, cottage, (x + dx, y + dy, size, ROOFS[letter]))
                   for dx, dy, size in ((-6.5, -2, 6.8), (2, -5, 6.4), (8.5, 0, 6.4), (-1, 3.5, 7.4))]
    landmark, (x, y) = LANDMARKS[letter]
    things.append((y, landmark, (x, y)))
    for _, draw, where in sorted(things, key=lambda thing: thing[0]):
        draw(c, *where)


def corn_fields(pixels, inside):
    """Long fields between hedges, each with its own colour and furrows."""
    y, x = np.mgrid[:pixels.shape[0], :pixels.shape[1]] / FINE
    u, v = x * .94 + y * .34 + 3 * np.sin(y / 19), y * .94 - x * .34 + 3 * np.sin(x / 23)
    row = np.floor(v / 12)
    u = u + row * 7.3
    column = np.floor(u / 19)
    luck = np.random.default_rng(6).integers(0, 5, (97, 89))[row.astype(int) % 97, column.astype(int) % 89]
    paints = np.array([rgb(colour) for colour in ('#f0cc5c', '#dcae40', '#a8ac4a', '#f4dc8c', '#c89434')])[luck]
    furrows = 1 + .10 * np.sin(np.where(luck % 2, u, v) * 2.6)
    hedge = np.minimum(np.minimum(u % 19, 19 - u % 19), np.minimum(v % 12, 12 - v % 12)) < .55
    painted = np.where(hedge[..., None], rgb('#7c7a2c'), paints * furrows[..., None])
    share = soft(inside - .13, .05)[..., None] * .85
    return pixels * (1 - share) + painted * share


def country(letter):
    """The whole map with only this land on it, finely painted."""
    inside = land(letter, FINE)
    rough = larger(tiled_noise(512, seed=40 + ord(letter), details=((0.022, 1.0), (0.05, 0.40), (0.12, 0.12)))[:HEIGHT, :WIDTH], FINE)
    height = 1.4 * np.clip(inside, 0, .5) + 0.16 * rough
    slope = np.gradient(height, axis=1) + np.gradient(height, axis=0)
    low, high = (rgb(colour) for colour in GROUNDS[letter])
    share = np.clip(0.5 + 0.45 * rough, 0, 1)[..., None]
    sand = np.exp(-np.maximum(inside, 0) / 0.045)[..., None]
    pixels = (low * (1 - share) + high * share) * (1 - sand) + np.array([0.96, 0.86, 0.62]) * sand
    if letter == 'b':
        pixels = corn_fields(pixels, inside)
    pixels = pixels * np.clip(1 + 24 * slope, 0.74, 1.24)[..., None]
    coast = np.exp(-(inside / 0.013) ** 2)[..., None]
    pixels = pixels * (1 - coast) + rgb(SHORES[letter]) * coast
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
    return stored(c.edge(7, 7, WIDTH - 14, HEIGHT - 14, 0, (GOLD_DEEP, .8), 1), WIDTH, HEIGHT)


def territory(letter):
    """The country once more, in full sun; only its shore burns in the kingdom's colour."""
    (x, y), (width, height), _ = COUNTRIES[letter]
    window = np.s_[y * FINE:(y + height) * FINE, x * FINE:(x + width) * FINE]
    inside, cloth = land(letter, FINE)[window], rgb(KINGDOMS[letter][0])
    own = country(letter).pixels()[window][..., :3]
    shore = np.exp(-(np.maximum(inside, 0) / 0.055) ** 2)[..., None] * .62
    pixels = np.clip(own * 1.07, 0, 1) * (1 - shore) + np.clip(cloth * 1.2 + .06, 0, 1) * shore
    rim = np.exp(-((inside - .012) / 0.013) ** 2)[..., None]
    pixels = pixels * (1 - rim) + (cloth * .4 + rgb(GOLD_LIGHT) * .6) * rim
    return stored(from_pixels(np.dstack([pixels, soft(inside, 0.02)])), width, height)


def territory_flag(letter, width=52, height=58):
    """A small banner on a pole."""
    c = Canvas(width * 4, height * 4)
    c.box(20, 8, 10, 216, 5).fill(mix(GOLD_DEEP, INK, 0.3)).box(22, 8, 4, 216, 2).fill(GOLD)
    c.ball(25, 10, 10).fill(GOLD_LIGHT)
    c.paste(kingdom_flag(letter), 30, 20, 172, 104)
    return stored(c, width, height)
