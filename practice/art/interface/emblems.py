"""Flags: of the three kingdoms and of the nine languages."""
import math

import numpy as np

from draw import Canvas, down, from_pixels, mix
from style import *

def mountain_device(c, paint, shade):
    c.lines((62, 112), (104, 44), (124, 74), (146, 36), (190, 112)).fill(paint)
    c.lines((104, 44), (124, 74), (114, 78), (106, 66), (96, 74), (91, 66)).fill(shade)
    c.lines((146, 36), (165, 69), (156, 76), (147, 64), (137, 73), (129, 64)).fill(shade)


def sun_device(c, paint, shade):
    for i in range(16):
        angle, reach = i * math.tau / 16, 47 if i % 2 else 38
        c.lines(*[(124 + math.cos(angle + a) * r, 75 + math.sin(angle + a) * r)
                  for a, r in ((-0.13, 27), (0, reach), (0.13, 27))]).fill(paint)
    c.ball(124, 75, 23).fill(paint)
    c.ball(124, 75, 14).line(shade, 3)


def wave_device(c, paint, shade):
    for row, half in enumerate((58, 47, 36)):
        wave = [(124 + x, 50 + row * 25 - 8 * math.cos(x / half * math.pi * 2.5)) for x in range(-half, half + 1, 2)]
        c.lines(*wave, closed=False).line(paint, 9)


DEVICES = {'a': mountain_device, 'b': sun_device, 'c': wave_device}


def kingdom_flag(letter, width=248, height=150):
    """A cloth with soft folds. Its device is bold, because the character screen shows it 56 x 34."""
    cloth, shade, device = KINGDOMS[letter]
    c = Canvas(width, height)
    c.box(0, 0, width, height).fill(down(0, height, mix(cloth, '#ffffff', 0.06), cloth, mix(cloth, shade, 0.65)))
    c.edge(9, 9, width - 18, height - 18, 0, (device, 0.75), 4)
    DEVICES[letter](c, device, shade)
    pixels = c.pixels()
    x, y = np.meshgrid(np.arange(width), np.arange(height))
    folds = np.sin(x / width * 15 + y / height * 1.1) * 0.10 + np.sin(x / width * 6.1 + 1) * 0.07
    pixels[..., :3] *= (0.97 + folds)[..., None]
    return from_pixels(pixels).edge(0, 0, width, height, 0, shade, 2)


def stripes(c, colours, shares=None, upright=False):
    """The field of a flag, 66 x 44."""
    shares = shares or [1] * len(colours)
    at, total = 0, sum(shares)
    for colour, share in zip(colours, shares):
        size = (66 if upright else 44) * share / total
        c.box(at if upright else 0, 0 if upright else at, size if upright else 66, 44 if upright else size).fill(colour)
        at += size


def union_flag(c):
    c.box(0, 0, 66, 44).fill('#1f3f7c')
    for a, b in (((0, 0), (66, 44)), ((66, 0), (0, 44))):
        c.lines(a, b, closed=False).line('#f2efe8', 9)
        c.lines(a, b, closed=False).line('#c0282d', 3.5)
    for paint, thick in (('#f2efe8', 14), ('#c0282d', 8)):
        c.box(33 - thick / 2, 0, thick, 44).fill(paint)
        c.box(0, 22 - thick / 2, 66, thick).fill(paint)


def turkish_flag(c):
    c.box(0, 0, 66, 44).fill('#cf2331')
    c.ball(25, 22, 11).fill('#f4f1ea')
    c.ball(27.8, 22, 8.8).fill('#cf2331')
    c.lines(*[(40 + math.cos(math.pi + i * math.pi / 5) * (5.6 if i % 2 == 0 else 2.2),
               22 + math.sin(math.pi + i * math.pi / 5) * (5.6 if i % 2 == 0 else 2.2)) for i in range(10)]).fill('#f4f1ea')


def emirates_flag(c):
    stripes(c, ('#1f7a3f', '#f4f1ea', '#1b1a1a'))
    c.box(0, 0, 17, 44).fill('#cf2331')


def portuguese_flag(c):
    stripes(c, ('#1f6b3a', '#cf2331'), (2, 3), upright=True)
    c.ball(26.4, 22, 8).fill('#e8c33b')
    c.box(22.8, 17.5, 7.2, 9, 2).fill('#f4f1ea')
    c.box(24.4, 19.2, 4, 5.4, 1).fill('#29529c')


LANGUAGES = {
    'en': union_flag, 'tr': turkish_flag, 'ae': emirates_flag, 'pt': portuguese_flag,
    'es': lambda c: stripes(c, ('#c0282d', '#e8b62f', '#c0282d'), (1, 2, 1)),
    'it': lambda c: stripes(c, ('#2f8a4a', '#f4f1ea', '#c93038'), upright=True),
    'pl': lambda c: stripes(c, ('#f4f1ea', '#cf2f42')),
    'ro': lambda c: stripes(c, ('#23479a', '#eac33a', '#c52c35'), upright=True),
    'de': lambda c: stripes(c, ('#1b1a1a', '#c52c2f', '#e6bb3c')),
}


def language_flag(code, state):
    """0 normal: a little dim; 1 under the pointer: full colour; 2 held or in use: with a gold frame."""
    cloth = Canvas(66, 44)
    cloth.box(0, 0, 66, 44, 5).pen.clip()
    LANGUAGES[code](cloth)
    cloth.box(0, 0, 66, 44).fill(down(0, 44, ('#ffffff', 0.16), ('#ffffff', 0), (INK, 0.22)))
    if state == 0:
        cloth.box(0, 0, 66, 44).fill((GROUND, 0.38))
    c = Canvas(78, 56).paste(cloth, 6, 6)
    if state == 2:
        c.edge(1, 1, 76, 54, 8, GOLD_LIGHT, 3)
    else:
        c.edge(5, 5, 68, 46, 6, (INK, 0.9), 2)
    return c
