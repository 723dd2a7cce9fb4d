"""Small paintings of the places of trial, 64 units wide: far things pale, near things dark, and one light that draws the eye."""
import math
import random

import cairo

from draw import Canvas, down, mix, round_glow
from signs import sign
from style import GOLD_DEEP, INK

SIDE = 256                                # they are painted at four times their size


def ground(*paints):
    return Canvas(SIDE, SIDE).box(0, 0, SIDE, SIDE).fill(down(0, SIDE, *paints))


def shine(c, x, y, radius, colour, strength=1.0):
    """Light is added to what lies there."""
    c.pen.set_operator(cairo.OPERATOR_ADD)
    c.box(0, 0, SIDE, SIDE).fill(round_glow(x, y, radius, (colour, strength), (colour, strength * .32), (colour, 0)))
    c.pen.set_operator(cairo.OPERATOR_OVER)


def ridge(c, level, rough, paint, seed, steps=22, slope=0.0):
    """Hills or rocks from edge to edge."""
    luck = random.Random(seed)
    line = [(SIDE * i / steps, level + slope * abs(i / steps - .5) * SIDE + luck.uniform(-rough, rough)) for i in range(steps + 1)]
    c.lines(*line, (SIDE, SIDE), (0, SIDE)).fill(paint)


def teeth(c, paint, seed, count, long, from_above=True, lit=None):
    """Stalactites, icicles or flames: long at the sides and short in the middle."""
    luck = random.Random(seed)
    foot, way = (0, 1) if from_above else (SIDE, -1)
    for i in range(count):
        x, wide = SIDE * (i + luck.uniform(.2, .8)) / count, luck.uniform(.55, .95) * SIDE / count
        tip = foot + way * long * luck.uniform(.45, 1.0) * (.35 + 1.5 * abs(x / SIDE - .5))
        c.lines((x - wide, foot), (x + wide, foot), (x + wide * .25, (foot + 2 * tip) / 3), (x, tip)).fill(paint)
        if lit:
            c.lines((x + wide * .5, foot), (x + wide * .2, (foot + 2 * tip) / 3), (x, tip), closed=False).line(lit, 2.5)


def cast(c, name, x, y, size, paint, glow=None, turned=False):
    """A figure from the silhouettes; with a rim of light, if it has a glow."""
    shape = sign(name, size, paint)
    if turned:
        mirrored = Canvas(size, size)
        mirrored.pen.translate(size, 0)
        mirrored.pen.scale(-1, 1)
        shape = mirrored.paste(shape)
    if glow:
        halo = shape.tinted(0, 0, 0)
        halo = Canvas(size, size).paste(sign(name, size, glow)) if not turned else halo
        c.paste(halo.blurred(5), x, y, opacity=.9).paste(halo, x - 2.5, y - 2.5)
    c.paste(shape, x, y)


def candle(c, x, foot, high, wide=13):
    c.box(x - wide / 2, foot - high, wide, high, 3).fill(down(foot - high, foot, '#fff0c0', '#c98a4a', '#5a3320'))
    shine(c, x, foot - high - 12, 62, '#ff9a35', .75)
    c.lines((x - 6, foot - high - 5), (x, foot - high - 28), (x + 6, foot - high - 5), (x, foot - high)).fill('#fff2b0')


def skull(c, x, y, size, bone='#d9c8a0'):
    """Seen from the front, lit from the left."""
    light = round_glow(x - size * .3, y - size * .35, size * 1.7, mix(bone, '#ffffff', .45), bone, mix(bone, INK, .72))
    c.box(x - size * .52, y + size * .25, size * 1.04, size * .72, size * .2).fill(light)
    c.ball(x, y, size * .86).fill(light)
    for side in (-1, 1):
        c.ball(x + side * size * .36, y + size * .12, size * .25).fill('#140a08')
        c.lines((x + side * size * .18, y + size * .62), (x + side * size * .18, y + size * .95), closed=False).line('#2a1810', size * .09)
    c.lines((x, y + size * .26), (x - size * .11, y + size * .50), (x + size * .11, y + size * .50)).fill('#140a08')


def hall(c, near, far, light, ways=4):
    """Pillars on both sides that grow smaller towards the light."""
    for i in reversed(range(ways)):
        share = .5 ** (i * .72)
        paint = mix(near, far, i / ways)
        for side in (-1, 1):
            x, wide = SIDE / 2 + side * SIDE * .50 * share, 30 * share
            top, foot = SIDE * (.42 - .55 * share), SIDE * (.60 + .42 * share)
            c.box(x - wide / 2, top, wide, foot - top).fill(paint)
            for y, more in ((foot - 12 * share, 1.5), (top + 18 * share, 1.5)):
                c.box(x - wide * more / 2, y, wide * more, 14 * share).fill(paint)
            inner = x - side * (wide / 2 - 2)
            c.lines((inner, top), (inner, foot), closed=False).line((light, .8), 5 * share)


# ---------------------------------------------------------------- the places

def devils_tower():
    c = ground('#3a0b18', '#a51f1c', '#f0702a', '#ffc65a')
    c.ball(150, 122, 66).fill(round_glow(150, 122, 66, '#fff3b8', '#ffd070', '#ff9a42'))
    shine(c, 150, 122, 150, '#ff7a2a', .55)
    for y, x, long in ((58, 10, 120), (84, 150, 100), (112, 0, 74), (138, 170, 90)):
        c.box(x, y, long, 9, 4.5).fill(('#5a1020', .55))
    ridge(c, 196, 12, '#8a2420', 3)
    tower, dark = ((88, 232), (102, 92), (90, 78), (90, 52), (76, 22), (108, 44), (128, 40), (148, 44), (180, 22), (166, 52), (166, 78),
                   (154, 92), (168, 232)), '#1c070d'
    c.lines(*tower).fill(dark)
    c.lines((180, 22), (166, 52), (166, 78), (154, 92), (168, 232), closed=False).line('#ffb050', 4)
    for x, y, high in ((128, 58, 18), (128, 108, 20), (118, 150, 16), (138, 178, 16)):
        c.box(x - 5, y, 10, high, 5).fill('#ffd45a')
        shine(c, x, y + high / 2, 26, '#ff5a1a', .7)
    ridge(c, 226, 13, '#12050a', 8, 16)
    for x, y, size in ((44, 58, 15), (66, 96, 10), (214, 74, 12)):
        c.lines((x - size, y - size * .5), (x - size * .4, y - size * .2), (x, y), (x + size * .4, y - size * .2), (x + size, y - size * .5),
                (x + size * .4, y + size * .3), (x, y + size * .5), (x - size * .4, y + size * .3)).fill('#1c070d')
    return c


def spiders_den():
    c = ground('#1b1030', '#3b2360', '#241440')
    c.ball(128, 118, 108).fill(round_glow(128, 112, 108, '#e6c8ff', '#a678e0', ('#5a3494', .9), ('#3b2360', 0)))
    ridge(c, 206, 10, '#2c1848', 4)
    web = ('#fbf3ff', .85)
    rays = [(128 + 170 * math.cos(a), 112 + 170 * math.sin(a)) for a in (math.tau * i / 12 + .13 for i in range(12))]
    for x, y in rays:
        c.lines((128, 112), (x, y), closed=False).line(web, 2.4)
    for share in (.18, .31, .45, .60, .76):
        for (x, y), (u, v) in zip(rays, rays[1:] + rays[:1]):
            a, b = (128 + (x - 128) * share, 112 + (y - 112) * share), (128 + (u - 128) * share, 112 + (v - 112) * share)
            c.pen.move_to(*a)
            middle = (128 + ((a[0] + b[0]) / 2 - 128) * .86, 112 + ((a[1] + b[1]) / 2 - 112) * .86)
            c.pen.curve_to(*middle, *middle, *b)
            c.line(web, 2)
    teeth(c, '#120a20', 5, 9, 92)
    ridge(c, 232, 12, '#120a20', 9, 14, -.12)
    cast(c, 'spider-alt', 62, 52, 136, '#160a22', '#f0a8ff')
    for x, y in ((121, 136), (135, 136), (124, 146), (132, 146)):
        c.ball(x, y, 3.6).fill('#ff4a4a')
        shine(c, x, y, 13, '#ff2a2a', .8)
    return c


def dragon(c, x, y, size, paint, light):
    """In flight, seen from the side: wings up, neck stretched out to the left."""
    at = lambda *points: [(x + u * size, y + v * size) for u, v in points]
    far = at((-.10, -.06), (.02, -.62), (.16, -.98), (.34, -.60), (.48, -.42), (.40, -.22), (.26, .0))
    near = at((-.14, .0), (-.36, -.52), (-.58, -.92), (.0, -.74), (.16, -.46), (.34, -.40), (.30, -.18), (.42, -.02), (.18, .08))
    body = at((-.98, -.20), (-.80, -.34), (-.66, -.42), (-.70, -.30), (-.54, -.20), (-.34, -.10), (-.10, -.08), (.16, -.02), (.42, .12),
              (.70, .16), (.94, .02), (1.02, -.14), (1.08, .04), (.92, .20), (.66, .30), (.36, .28), (.20, .26), (.24, .46), (.12, .30),
              (-.06, .22), (-.10, .40), (-.20, .20), (-.40, .06), (-.58, -.04), (-.74, -.10), (-.94, -.10))
    c.lines(*far).fill(mix(paint, light, .25))
    c.lines(*body).fill(paint)
    c.lines(*near).fill(paint)
    c.lines(*near[:4], closed=False).line(light, size * .035)
    for tip in (near[4], near[6]):
        c.lines(near[0], tip, closed=False).line((light, .45), size * .025)
    c.lines(*body[:8], closed=False).line(light, size * .03)


def dragons_gorge():
    c = ground('#2f5f9c', '#7fb4d8', '#ffe3a6', '#e8a06a')
    shine(c, 132, 140, 130, '#ffe9a0', .7)
    for level, reach, paint in ((0, 96, '#8393b4'), (1, 70, '#50648c'), (2, 40, '#22304e')):
        luck = random.Random(15 + level)
        for side in (0, 1):
            edge = [(reach - 30 * math.sin(k / 8 * 2.6) + luck.uniform(-10, 10), 264 * k / 8 - 4) for k in range(9)]
            cliff = [(SIDE - x if side else x, y) for x, y in [(-4, -4)] + edge + [(-4, 260)]]
            c.lines(*cliff).fill(paint)
            c.lines(*cliff[1:-1], closed=False).line(('#ffe0a0', .8 if side == 0 else .35), 3)
    c.lines((116, 186), (142, 186), (168, 256), (90, 256)).fill(down(186, 256, '#fff0c0', '#5aa0c8'))
    dragon(c, 136, 112, 84, '#5a1222', '#ffb45a')
    c.lines((52, 94), (10, 112), (2, 134), (20, 128), (34, 122)).fill(round_glow(54, 96, 60, '#fff6c0', '#ffb030', ('#ff4a10', .7)))
    shine(c, 30, 114, 56, '#ff6a1a', .8)
    return c


def catacombs():
    c = ground('#241a26', '#3b2a30', '#201518')
    for row in range(9):
        for column in range(-1, 6):
            x, y = column * 50 + (row % 2) * 25, row * 24
            c.box(x + 1.5, y + 1.5, 47, 21, 3).fill(mix('#4a3a42', '#2c2028', (row * 7 + column * 5) % 6 / 5))
    c.box(72, 96, 112, 160).arc(128, 96, 56, 180, 360).fill(round_glow(128, 180, 140, '#5fae94', '#1f4a48', '#0a1418'))
    c.arc(128, 96, 62, 180, 360).line('#7a6658', 13)
    for x in (66, 190):
        c.lines((x, 96), (x, 200), closed=False).line('#7a6658', 13)
    shine(c, 128, 176, 70, '#7affd0', .35)
    c.box(0, 204, SIDE, 52).fill(down(204, 256, '#4a3528', '#1a100c'))
    candle(c, 34, 212, 66, 16)
    candle(c, 222, 212, 48, 16)
    candle(c, 200, 220, 28)
    for x, y, size in ((82, 190, 30), (172, 192, 28), (128, 150, 36), (128, 208, 36)):
        skull(c, x, y, size)
    shine(c, 60, 176, 110, '#ff8a30', .22)
    return c


def halls_of_fire():
    c = ground('#3a0c08', '#b8320f', '#ffae3a', '#7a1808')
    shine(c, 128, 128, 110, '#ffe070', .95)
    hall(c, '#1c0806', '#a03a18', '#ffb648')
    c.lines((116, 152), (140, 152), (214, 256), (42, 256)).fill(down(152, 256, '#fff6c0', '#ffb52a', '#ff5a10'))
    luck = random.Random(5)
    for _ in range(9):
        y = luck.uniform(170, 246)
        x, wide = 128 + luck.uniform(-.6, .6) * (y - 138), luck.uniform(5, 13) * (y - 130) / 90
        c.lines((x - wide, y), (x, y - wide * .4), (x + wide, y), (x, y + wide * .45)).fill('#5a1408')
    for x, foot, high in ((128, 158, 84), (106, 158, 54), (150, 158, 58)):
        for share, paint in ((1, '#ff6a14'), (.68, '#ffb52e'), (.38, '#fff4b8')):
            wide, tall = 21 * share, high * share
            c.pen.move_to(x, foot - tall)
            c.pen.curve_to(x + wide * .2, foot - tall * .6, x + wide * 1.3, foot - tall * .45, x + wide * .5, foot)
            c.pen.curve_to(x, foot + 5, x - wide * .5, foot, x - wide * .5, foot)
            c.pen.curve_to(x - wide * 1.3, foot - tall * .4, x - wide * .1, foot - tall * .55, x, foot - tall)
            c.fill(paint)
    for _ in range(26):
        c.ball(luck.uniform(20, 236), luck.uniform(10, 200), luck.uniform(1.5, 3.8)).fill('#ffd76a')
    return c


def crystal(c, x, foot, high, wide, lean=0.0):
    """Three faces: lit, clear and in the shade."""
    tip, left, right = (x + lean, foot - high), (x - wide + lean * .7, foot - high * .72), (x + wide + lean * .7, foot - high * .76)
    middle = (x + lean * .7, foot - high * .66)
    c.lines(tip, left, (x - wide, foot), (x, foot), middle).fill(down(foot - high, foot, '#ffffff', '#9fe0ff', '#3f8fd0'))
    c.lines(tip, middle, (x, foot), (x + wide, foot), right).fill(down(foot - high, foot, '#8fd0ff', '#3a80c8', '#17396e'))
    c.lines(tip, middle, (x, foot), closed=False).line(('#ffffff', .8), 2.5)


def halls_of_ice():
    c = ground('#14366e', '#4f9fdc', '#d8f6ff', '#3f86c4')
    shine(c, 128, 124, 110, '#e8ffff', .8)
    hall(c, '#17386c', '#78b8e6', '#f2ffff')
    c.lines((112, 152), (144, 152), (256, 256), (0, 256)).fill(down(152, 256, '#ffffff', '#8fcdf2', '#2c66a6'))
    teeth(c, '#cfefff', 6, 10, 74, lit='#ffffff')
    for x, foot, high, wide, lean in ((128, 186, 96, 17, 0), (102, 190, 60, 13, -14), (156, 190, 66, 13, 14), (26, 252, 92, 20, -8),
                                      (62, 256, 52, 14, 8), (232, 254, 104, 20, 8), (196, 256, 50, 14, -8)):
        crystal(c, x, foot, high, wide, lean)
    luck = random.Random(7)
    for _ in range(26):
        c.ball(luck.uniform(8, 248), luck.uniform(40, 240), luck.uniform(1.5, 3.6)).fill('#ffffff')
    return c


def hydras_sea():
    c = ground('#10283c', '#2f6f7a', '#b8e6c0', '#1c4a5c')
    c.ball(190, 62, 26).fill('#f6ffe0')
    shine(c, 190, 62, 110, '#bff0c8', .6)
    cast(c, 'hydra', 36, 40, 180, '#0c2a2c', '#9cf0b0')
    for level, paint in ((188, '#2a7a86'), (208, '#1a5668'), (230, '#0c3044')):
        c.pen.move_to(0, level)
        for i in range(4):
            c.pen.rel_curve_to(16, -22, 44, -16, 64, 0)
        c.pen.line_to(SIDE, SIDE)
        c.pen.line_to(0, SIDE)
        c.fill(paint, keep=True).line(('#c8fff0', .6), 3)
    return c


def red_dragons_lair():
    c = ground('#2a0a10', '#7a1a18', '#d8641e')
    shine(c, 128, 190, 150, '#ff9a2a', .8)
    teeth(c, '#1c060a', 3, 9, 90)
    cast(c, 'dragon-head', 34, 26, 188, '#4a0c14', '#ffb04a')
    luck = random.Random(2)
    for i in range(90):
        x, y = luck.uniform(0, 256), 206 + 50 * (i / 90) + luck.uniform(-6, 6)
        c.ball(x, y, 8).fill('#7a4410').ball(x - 1, y - 2, 7).fill(mix('#ffd45a', '#e89a20', luck.random()))
    return c


def monkeys_temple():
    c = ground('#3f8f6a', '#a8d88a', '#fff0a8', '#4a7a3a')
    shine(c, 128, 110, 120, '#fff6b0', .6)
    ridge(c, 140, 18, '#6fae7a', 3, 12)
    for i in range(5):
        c.box(48 + i * 16, 190 - i * 26, 160 - i * 32, 28).fill(mix('#6a5a3c', '#d0b070', i / 5))
        c.box(48 + i * 16, 190 - i * 26, 160 - i * 32, 5).fill('#f4dc98')
    cast(c, 'monkey', 66, 92, 124, '#3a1f10', '#ffe08a')
    for seed, paint in ((4, '#1f4a24'), (9, '#0f2c18')):
        teeth(c, paint, seed, 13, 62)
        teeth(c, paint, seed + 1, 15, 52, from_above=False)
    return c


def pyramids():
    c = ground('#2f6aa8', '#f0b070', '#ffe2a0', '#d8964a')
    c.ball(196, 84, 24).fill('#fffbe0')
    shine(c, 196, 84, 120, '#ffd070', .8)
    for x, foot, wide in ((60, 178, 54), (204, 182, 40), (126, 194, 88)):
        high = wide * 1.25
        c.lines((x, foot - high), (x - wide, foot), (x + wide * .25, foot)).fill(down(foot - high, foot, '#8a5030', '#b8703c'))
        c.lines((x, foot - high), (x + wide * .25, foot), (x + wide, foot)).fill(down(foot - high, foot, '#fff0b8', '#f0b860'))
    ridge(c, 200, 7, '#c8813c', 3, 8)
    ridge(c, 226, 9, '#7a4420', 6, 7)
    return c


PLACES = {'demon_tower': devils_tower, 'baroness': spiders_den, 'beran': dragons_gorge, 'azrael': catacombs, 'razador': halls_of_fire,
          'nemere': halls_of_ice, 'hidra': hydras_sea, 'meley': red_dragons_lair, 'wukongdg': monkeys_temple, 'piramide': pyramids}


def place_picture(name):
    c = PLACES[name]()
    c.edge(0, 0, SIDE, SIDE, 0, INK, 8)
    return c.edge(6, 6, SIDE - 12, SIDE - 12, 0, GOLD_DEEP, 5).smaller(4)
