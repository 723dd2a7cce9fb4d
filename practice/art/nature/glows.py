"""The small pictures that effects are made of, most of them white: the effect gives the colour. Rain, snow, and numbers."""
import math
import random

import numpy as np

import dragon
from draw import Canvas, across, down, from_pixels, mix, round_glow
from signs import sign
from style import DISPLAY_FACE

WHITE = '#ffffff'
SIZE = 128
NUMBERS = {                  # from top to bottom, and the outline
    'damage': ('#ffb0a0', '#d8382a', '#3a0a06'),               # what hurts the player
    'target': ('#ffffff', '#e8d9b0', '#2a2014'),
    'target_crit': ('#fff6b0', '#f0a020', '#4a2404'),
    'target_pierce': ('#d8f4ff', '#58a8e8', '#0c2440'),
    'target_critpierce': ('#f4e0ff', '#b068e8', '#2c0c48'),
}


def by_distance(brightness, squeeze=1.0):
    """A picture whose opacity follows from how far a pixel lies from the middle (1: at the edge) and in which direction."""
    y, x = np.mgrid[0:SIZE, 0:SIZE] / (SIZE - 1) * 2 - 1
    alpha = np.clip(brightness(np.minimum(np.hypot(x, y / squeeze), 1), np.arctan2(y, x)), 0, 1)
    return np.concatenate([np.ones((SIZE, SIZE, 3)), alpha[..., None]], 2)


def star(away, angle):
    """Four thin rays and a small bright middle."""
    x, y = np.abs(away * np.cos(angle)), np.abs(away * np.sin(angle))
    rays = np.exp(-y / .035) * (1 - x) ** 3 + np.exp(-x / .035) * (1 - y) ** 3
    return (rays * .9 + np.exp(-(away / .13) ** 2) + .35 * np.exp(-(away / .3) ** 2)) * np.clip((1 - away) * 6, 0, 1)


def rays(away, angle):
    """Light that streams from the middle, to be turned slowly."""
    beams = sum(np.abs(np.sin(angle * waves / 2 + shift)) ** 9 for waves, shift in ((7, .4), (11, 1.3), (5, 2.2)))
    return beams * .45 * (1 - away) ** 1.3 * np.clip(away * 5, 0, 1)


def with_glow(canvas, radius, strength):
    """Shines around its lines."""
    lines, around = canvas.pixels(), canvas.blurred(radius).pixels()
    lines[..., :3] = 1
    lines[..., 3] = np.clip(lines[..., 3] * .9 + around[..., 3] * strength, 0, 1)
    return lines


def runes():
    """Signs between two circles, around a star of seven rays."""
    size, middle = 512, 256
    c = Canvas(size, size)
    for radius, width, opacity in ((236, 5, 1), (226, 1.6, .6), (170, 3, .8), (96, 2.2, .55)):
        c.ball(middle, middle, radius).line((WHITE, opacity), width)
    spoke = lambda i, away: (middle + math.cos(i * math.tau / 7) * away, middle + math.sin(i * math.tau / 7) * away)
    c.lines(*(spoke(i * 3, 168) for i in range(7))).line((WHITE, .5), 2)
    for i in range(7):
        c.ball(*spoke(i, 170), 9).fill((WHITE, .9))
    for i, letter in enumerate('ᚠᚢᚦᚨᚱᚲᚷᚹᚺᚾᛁᛃᛇᛈᛉᛊᛏᛒᛖᛗᛚ'):
        c.pen.save()
        c.pen.translate(middle, middle)
        c.pen.rotate(i * math.tau / 21)
        c.text(letter, -30, -222, 60, 46, size=36, face='Noto Sans Runic', align='centre', paint=(WHITE, .95))
        c.pen.restore()
    return from_pixels(with_glow(c, 9, .5)).smaller(2).pixels()


def arcs():
    """Four arcs whose ends fade, over a thin circle."""
    def brightness(away, angle):
        along = (angle / math.tau * 4 + .5) % 1                     # of a quarter
        ends = np.clip(np.minimum(along - .1, .9 - along) * 6, 0, 1)
        bow = np.exp(-((away - .8) / .035) ** 2) + .3 * np.exp(-((away - .78) / .1) ** 2)
        return bow * ends + .5 * np.exp(-((away - .64) / .014) ** 2) + .12 * np.clip(1 - np.abs(away - .6) / .35, 0, 1)
    return by_distance(brightness)


def smoke():
    r = random.Random(3)
    c = Canvas(SIZE, SIZE)
    for _ in range(26):
        angle, away = r.uniform(0, math.tau), math.sqrt(r.random()) * 34
        x, y, radius = 64 + math.cos(angle) * away, 64 + math.sin(angle) * away, r.uniform(14, 27)
        c.ball(x, y, radius).fill(round_glow(x, y, radius, (WHITE, .34), (WHITE, 0)))
    return c.pixels()


def arrow():
    """It flies to the right."""
    c = Canvas(512, 64)
    c.lines((30, 30), (440, 29), (440, 35), (30, 34)).fill('#b08a58')
    c.lines((30, 30), (440, 29), (440, 31), (30, 32)).fill('#d8b888')
    for side in (-1, 1):
        c.lines((20, 32), (4, 32 + side * 24), (70, 32 + side * 22), (104, 32)).fill(('#e8e2d4', .95))
        c.lines((38, 32 + side * 22), (46, 32 + side * 23), (74, 32), (66, 32)).fill('#b03a2a')
    c.lines((430, 20), (508, 32), (430, 44), (444, 32)).fill(across(430, 508, '#7c8490', '#e4e9ee'))
    return c.smaller(4).pixels()


def sheath():
    """Light along something long, strongest in its middle."""
    y, x = np.mgrid[0:SIZE, 0:SIZE] / (SIZE - 1) * 2 - 1
    ends = np.clip((1 - np.abs(y)) / .35, 0, 1)
    alpha = np.exp(-(x / .2) ** 2) * .8 + np.exp(-(x / .42) ** 2) * .35
    alpha = alpha * ends * ends * (3 - 2 * ends) * np.clip((1 - np.abs(x)) * 5, 0, 1)
    return np.concatenate([np.ones((SIZE, SIZE, 3)), np.clip(alpha, 0, 1)[..., None]], 2)


def butterfly(opened):
    """From above. opened: how much of its wings one sees."""
    c = Canvas(SIZE, SIZE)
    for side in (-1, 1):
        at = lambda x, y: (64 + side * x * opened, y)
        for (x, y), (out, high), (end, low), shade in (((3, 66), (16, 4), (58, 10), 0), ((3, 68), (54, 70), (34, 122), .12)):
            c.pen.move_to(*at(x, y))
            c.pen.curve_to(*at(out, high), *at(end, low), *at(end - 4, (y + low) / 2 + 6))
            c.pen.curve_to(*at(end - 12, y + 8), *at(x + 8, y + 6), *at(x, y))
            c.fill(mix(WHITE, '#6a5040', shade), keep=True)
            c.line('#4a3428', 5)
    c.lines((64, 46), (64, 92), closed=False).line('#3a2a22', 7)
    return c.smaller(2).pixels()


def petal():
    c = Canvas(64, 64)
    c.pen.move_to(32, 58)
    c.pen.curve_to(4, 36, 14, 4, 32, 14)
    c.pen.curve_to(50, 4, 60, 36, 32, 58)
    c.fill(down(8, 58, WHITE, '#f0b4c8'))
    return c.smaller(2).pixels()


def pane():
    """One of many that make a dome: one sees through it, but not over its bright edges."""
    y, x = np.abs(np.mgrid[0:SIZE, 0:SIZE] / (SIZE - 1) * 2 - 1)
    edge = np.maximum(x, y)
    alpha = np.exp(-((1 - edge) / .05) ** 2) + .3 * edge ** 6 + .1
    return np.concatenate([np.ones((SIZE, SIZE, 3)), np.clip(alpha, 0, 1)[..., None]], 2)


def mirror():
    """An upright oval in a frame, with light slanting over its glass."""
    c = Canvas(SIZE, SIZE)
    c.ball(64, 64, 54).fill(down(10, 118, ('#e8f8ff', .62), ('#9cc8e0', .4)))
    c.pen.save()
    c.ball(64, 64, 50)
    c.pen.clip()
    for left, width in ((36, 20), (66, 8)):
        c.lines((left + 30, 0), (left + 30 + width, 0), (left - 30 + width, 128), (left - 30, 128)).fill((WHITE, .75))
    c.pen.restore()
    c.ball(64, 64, 55).line('#ffffff', 7)
    return c.pixels()


def number(kind, digit):
    """Nearly as wide as all others: the client sets them at equal distances."""
    top, bottom, edge = NUMBERS[kind]
    c = Canvas(SIZE, SIZE)
    c.text(str(digit), 0, 0, SIZE, SIZE, size=104, face=DISPLAY_FACE, bold=True, align='centre',
           paint=down(28, 100, top, bottom), outline=(edge, 14))
    inked = np.flatnonzero(c.pixels()[..., 3].max(axis=0))
    wide = inked[-1] - inked[0] + 1
    even = .35 * wide + .65 * 78
    glyph = c.part(inked[0], 0, wide, SIZE)
    return Canvas(SIZE, SIZE).paste(glyph, (SIZE - even) / 2, 0, even, SIZE).smaller(2).pixels()


SAYINGS = {                  # in the bubble over somebody's head
    'sweat': ('tear-tracks', '#3a78b8'), 'money': ('two-coins', '#b07a18'), 'happy': ('cheerful', '#d08a18'),
    'love': ('lips', '#c8324a'), 'angry': ('angry-eyes', '#b02a1c'), 'aha': ('sun', '#d09a18'), 'gloom': ('broken-heart', '#5a5a70'),
    'sorry': ('prayer', '#6a5a8a'), 'fish': ('fishing-pole', '#2a6a78'), 'attention': '!', 'question': '?'}


def bubble(saying):
    c = Canvas(SIZE, SIZE)
    for grown, paint in ((4, '#2a2014'), (0, '#fbf6e8')):
        c.ball(64, 56, 48 + grown).fill(paint)
        c.lines((46 - grown, 92), (64, 122 + grown * 1.5), (78 + grown, 92)).fill(paint)
    if isinstance(saying, tuple):
        c.paste(sign(saying[0], 72, saying[1]), 28, 20)
    else:
        c.text(saying, 0, 0, SIZE, 112, size=84, face=DISPLAY_FACE, bold=True, align='centre', paint='#a8321c')
    return c.smaller(2).pixels()


def miss():
    c = Canvas(SIZE * 2, SIZE * 2)
    c.text('miss', 0, 0, SIZE * 2, SIZE * 2, size=100, face=DISPLAY_FACE, bold=True, italic=True, align='centre',
           paint=down(80, 170, '#ffffff', '#b8b4a8'), outline=('#2a2620', 14))
    return c.smaller(2).pixels()


def pointer():
    c = Canvas(SIZE, SIZE)
    c.lines((64, 8), (112, 112), (64, 84), (16, 112)).fill(WHITE)
    return c.blurred(1.5).pixels()


def swing():
    """The light behind a blade: above, where the blade is now, as long as that, and below where it was. The path of its tip, on the
    right, is a thin bright line that gets thinner; one sees through all the rest, where only some streaks run along the way."""
    height, width = 64, 128
    age, x = np.mgrid[0:height, 0:width] / np.reshape((height - 1, width - 1), (2, 1, 1))
    left = 1 - age
    rim = np.exp(-((x - .955) / (.010 + .022 * left)) ** 2) * left ** .7 + .22 * np.exp(-((x - .955) / .10) ** 2) * left
    streaks = np.clip(np.sin(x * 43 + 2 * np.sin(x * 17)), 0, 1) ** 2
    inside = x ** 3 * (.07 + .09 * streaks) * left ** 1.5
    edge = np.exp(-age / .035) * np.clip(x * 5, 0, 1)               # along the blade itself
    alpha = (rim + inside + .45 * edge) * np.clip((1 - x) * 40, 0, 1)
    return np.concatenate([np.ones((height, width, 3)), np.clip(alpha, 0, 1)[..., None]], 2)


def drop():
    """A streak of rain."""
    c = Canvas(32, 128)
    c.lines((16, 0), (18, 118), (16, 127), (14, 118)).fill(down(0, 127, ('#c8d8e4', 0), ('#dce8f0', .55), ('#f4f9fc', .8)))
    return c.pixels()


def glow_files():
    folder = 'EffettiKalvo/'
    yield folder + 'glow', by_distance(lambda d, a: (1 - d) ** 2 * 1.2)
    yield folder + 'spark', by_distance(lambda d, a: (1 - d) ** 1.5 * 1.8, squeeze=.16)
    yield folder + 'ring', by_distance(lambda d, a: np.exp(-((d - .8) / .06) ** 2) + .25 * np.exp(-((d - .72) / .14) ** 2))
    yield folder + 'star', by_distance(star)
    yield folder + 'rays', by_distance(rays)
    yield folder + 'runes', runes()
    yield folder + 'arcs', arcs()
    yield folder + 'smoke', smoke()
    yield folder + 'sheath', sheath()
    yield folder + 'pane', pane()
    yield folder + 'mirror', mirror()
    yield folder + 'dragon', dragon.body()
    yield folder + 'dragon_wings', dragon.wings()
    yield folder + 'arrow', arrow()
    for picture, opened in enumerate((1, .62, .22)):
        yield f'{folder}butterfly_{picture}', butterfly(opened)
    yield folder + 'petal', petal()
    yield folder + 'swing', swing()
    for kind in NUMBERS:
        for digit in range(10):
            yield f'{folder}{kind}_{digit}', number(kind, digit)
    for name, saying in SAYINGS.items():
        yield f'{folder}says_{name}', bubble(saying)
    yield folder + 'miss', miss()
    yield folder + 'pointer', pointer()
    yield 'Textures/Meteo/rain', drop()
    yield 'Textures/Meteo/snow', by_distance(lambda d, a: (1 - d) ** .8 * 1.1)
