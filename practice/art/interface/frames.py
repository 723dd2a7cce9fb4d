"""What every screen is built from: boards, buttons, fields, slots, gauges, tabs.

Each function draws one piece. A state is 0 at rest, 1 under the pointer, 2 held down."""
import math

import numpy as np

from draw import Canvas, across, down, from_pixels, mix, round_glow
from signs import sign
from style import *


# ---------------------------------------------------------------- screens before the game

def intro_panel(header=True, width=224, height=196):
    """A board with a soft shadow. The client cuts it 64 | 48 top | 56 bottom: all ornament lies in those corners,
    and what crosses the middle is straight, because the middle stretches."""
    s = SHADOW
    shade = Canvas(width, height)
    shade.box(s, s + 1, width - 2 * s, height - 2 * s - 1, 8).fill((INK, 0.85))
    c = shade.blurred(s / 2)
    x, y, w, h = s, s - 1, width - 2 * s, height - 2 * s
    c.box(x, y, w, h, RADIUS).fill(down(y, y + h, (mix(GROUND, RAISED, 0.35), 0.95), (GROUND, 0.95),
                                        (mix(GROUND, INK, 0.35), 0.96)))
    if header:
        c.box(x + 1, y + 1, w - 2, 36, RADIUS).fill(down(y, y + 37, (LIT, 0.75), (RAISED, 0.25)))
    c.edge(x, y, w, h, RADIUS, INK)
    c.edge(x + 1, y + 1, w - 2, h - 2, RADIUS - 1, down(y, y + h, GOLD, GOLD_DEEP, GOLD_DEEP))
    c.notched_box(x + 5.5, y + 5.5, w - 11, h - 11, 7).line((GOLD, 0.30))
    for cx in (x + 5.5, x + w - 5.5):
        for cy in (y + 5.5, y + h - 5.5):
            c.diamond(cx, cy, 2.6).fill(GOLD)
    if header:
        title_rule(c, x, y + 37.5, w)                            # with its diamonds above pixel 48, or they are stretched
    return c


def title_rule(c, x, y, width):
    """A line under the title that fades towards both ends, with a small diamond where it begins."""
    c.box(x + 12, y - 0.5, width - 24, 1).fill(across(x + 12, x + width - 12, (0, (GOLD, 0)), (0.20, (GOLD, 0.75)),
                                                      (0.80, (GOLD, 0.75)), (1, (GOLD, 0))))
    for cx in (x + 42, x + width - 42):
        c.diamond(cx, y, 3.6).fill(INK)
        c.diamond(cx, y, 2.6).fill(GOLD_LIGHT)


METALS = {                   # top, middle, bottom, edge, light line under the edge
    'gold': ('#ecd193', '#c89f58', '#9f7437', '#4b3315', '#fff0c4'),
    'bronze': ('#cbb17f', '#a78956', '#81643a', '#40301a', '#e2cfa4'),                        # beside a gold one that matters more
    'dark': (LIT, RAISED, mix(RAISED, INK, 0.35), GOLD_DEEP, '#6a5236'),
    'red': ('#57251d', '#3b1712', '#260e0b', '#8c4a3c', '#7d3d31'),
}
LIGHT_METALS = ('gold', 'bronze')                              # dark text lies on them


def intro_button(metal, state, width=96, height=56):
    """state 0 normal, 1 under the pointer, 2 held down. Cut 10 on all sides."""
    top, middle, bottom, rim, gleam = METALS[metal]
    if state == 1:
        top, middle, bottom = (mix(p, GOLD_LIGHT, 0.35 if metal in LIGHT_METALS else 0.16) for p in (top, middle, bottom))
        rim = '#7a5524' if metal in LIGHT_METALS else GOLD_LIGHT
    if state == 2:
        top, middle, bottom = (mix(p, INK, 0.28) for p in (bottom, middle, top))
        gleam = bottom
    c = Canvas(width, height)
    c.box(0, 1, width, height - 1, RADIUS + 1).fill((INK, 0.75))                      # a low, hard shadow
    c.box(1, 0, width - 2, height - 2, RADIUS).fill(down(2, height - 4, top, middle, bottom))
    c.edge(1, 0, width - 2, height - 2, RADIUS, rim)
    c.box(4, 1, width - 8, 1).fill((gleam, 0.8 if state < 2 else 0.25))
    if metal == 'gold':
        c.edge(3, 2, width - 6, height - 6, RADIUS - 1, ('#fff0c4', 0.22 if state < 2 else 0.08))
    return c


def well(width, height, focused=False, depth=0.88):
    """Anything that lies lower than its board: fields, lists, descriptions. Cut 6 or 8 on all sides."""
    c = Canvas(width, height)
    c.box(0, 0, width, height, RADIUS_SMALL + 1).fill((WELL, depth))
    c.box(1, 1, width - 2, 5, RADIUS_SMALL).fill(down(1, 6, (INK, 0.9), (INK, 0)))
    c.edge(0, 0, width, height, RADIUS_SMALL + 1, GOLD_LIGHT if focused else BRONZE)
    if focused:
        c.edge(1, 1, width - 2, height - 2, RADIUS_SMALL, (GOLD, 0.35))
    else:
        c.box(3, height - 1, width - 6, 1).fill((GOLD_DEEP, 0.9))                      # the lower edge catches light
    return c


def character_row(state, width=302, height=76):
    """'empty', 'full' or 'chosen': a row of the character list."""
    c = Canvas(width, height)
    if state == 'empty':
        c.box(0, 0, width, height, RADIUS).fill((INK, 0.35))
        c.edge(0, 0, width, height, RADIUS, (GOLD_DEEP, 0.45))
        return c
    chosen = state == 'chosen'
    left, right = (('#5a4222', 0.95), (RAISED, 0.85)) if chosen else ((RAISED, 0.95), (RAISED, 0.55))
    c.box(0, 0, width, height, RADIUS).fill(across(0, width, left, right))
    c.edge(0, 0, width, height, RADIUS, GOLD_LIGHT if chosen else BRONZE)
    c.box(3, 1, width - 6, 1).fill(('#ffffff', 0.10))
    if chosen:
        c.edge(1, 1, width - 2, height - 2, RADIUS - 1, (GOLD, 0.4))
        c.box(1, 4, 3, height - 8).fill(GOLD_LIGHT)
    return c


def medallion(size=124):
    """Ring of the portraits, drawn at twice its size. The face (43 of 62 wide) lies ABOVE it and must be round itself."""
    c, m = Canvas(size, size), size / 2
    c.ball(m, m + 1, m - 1).fill((INK, 0.7))
    c.ball(m, m, m - 3).fill(down(0, size, GOLD_LIGHT, GOLD, GOLD_DEEP))
    c.ball(m, m, m - 6).fill(down(0, size, mix(RAISED, INK, 0.3), LIT))
    c.ball(m, m, m - 15).fill(down(0, size, GOLD_DEEP, GOLD))
    c.ball(m, m, m - 18).fill(INK)
    for i in range(4):
        angle = i * math.pi / 2 + math.pi / 4
        c.diamond(m + math.cos(angle) * (m - 10.5), m + math.sin(angle) * (m - 10.5), 4).fill(GOLD_LIGHT)
    return c


def fading_line(width, height):
    """Rules of the boards. No ornament in the middle: the client stretches them to any length."""
    c = Canvas(width, height)
    if width > height:
        c.box(0, height // 2, width, 1).fill(across(0, width, (GOLD, 0), (GOLD, 0.75), (GOLD, 0)))
        c.box(0, height // 2 + 1, width, 1).fill(across(0, width, (INK, 0), (INK, 0.8), (INK, 0)))
    else:
        c.box(1, 0, 1, height).fill(down(0, height, (GOLD, 0), (GOLD, 0.60), (GOLD, 0)))
        c.box(2, 0, 1, height).fill(down(0, height, (INK, 0), (INK, 0.8), (INK, 0)))
    return c


def picture_button(drawing, width, height, state, metal='dark'):
    """A button that says with a sign what others say with a word (the creation screen has no text on these)."""
    c = Canvas(width, height).nine(intro_button(metal, state), 0, 0, width, height, 10)
    side = min(height * 0.62, 34)
    paint = TEXT_ON_GOLD if metal == 'gold' else (GOLD_LIGHT if state else GOLD)
    return c.paste(sign(drawing, 88, paint), (width - side) / 2, (height - side) / 2 - 1 + (state == 2), side, side)


# ---------------------------------------------------------------- classic windows

def tiled_noise(size, seed=3, details=((0.05, 1.0), (0.16, 0.6)), drawn_out=1):
    """Soft grain that repeats without a seam; details = (how fine, how strong). It may be drawn out upwards."""
    rng = np.random.default_rng(seed)
    grain = np.zeros((size, size))
    x, y = np.meshgrid(np.fft.fftfreq(size), np.fft.fftfreq(size))
    for detail, strength in details:
        waves = np.fft.fft2(rng.standard_normal((size, size))) * np.exp(-(np.hypot(x, y * drawn_out) / detail) ** 2)
        layer = np.real(np.fft.ifft2(waves))
        grain += strength * layer / layer.std()
    return grain / grain.std()


def walnut(size=256, rings=9):
    """The ground of every window: polished wood that repeats without a seam. Its rings run upwards, with fine pores."""
    ring = np.arange(size) / size * rings + 0.5 * tiled_noise(size, 5, ((0.020, 1.0),), drawn_out=6)
    grain = 0.16 * (np.abs(np.cos(math.pi * ring)) - 0.64) + 0.035 * tiled_noise(size, 8, ((0.35, 1.0),), drawn_out=14)
    pixels = Canvas(size, size).box(0, 0, size, size).fill(GROUND).pixels()
    pixels[..., :3] *= 1 + grain[..., None]
    return from_pixels(pixels)


def shade_inside(c, left, top, width, height, reach, strength):
    """The edge of a board's inside lies in the shade of its frame."""
    for depth in range(reach):
        c.edge(left + depth, top + depth, width - 2 * depth, height - 2 * depth, 0, (INK, strength * (1 - depth / reach) ** 2))


FRAME = INK, GOLD_DEEP, GOLD_LIGHT, GOLD, GOLD_DEEP, INK      # the lines of a board's frame, from outside


def corner_mount():
    """The upper left corner, where the frame widens round a jewel: its lines run on through it without a break."""
    c = Canvas(4 * 32, 4 * 32)
    c.pen.scale(4, 4)
    for i, paint in enumerate((INK, GOLD_DEEP, round_glow(5, 5, 16, GOLD_LIGHT, GOLD, GOLD))):
        c.lines((i, 17), (i, i), (17, i), (17, 6 - i), closed=False)             # inside the line before
        c.pen.arc_negative(17, 17, 11 + i, -math.pi / 2, -math.pi)
        c.pen.close_path()
        c.fill(paint)
    for x, y, width, height in ((16, 1, 1, 4), (1, 16, 4, 1)):                   # a seam to the straight parts
        c.box(x, y, width, height).fill(BRONZE)
    c.diamond(5.6, 5.6, 3.7).fill(INK).diamond(5.6, 5.6, 2.8).fill(down(3, 8.5, '#ff8a70', HEALTH, '#6a120d'))
    c.diamond(5.1, 4.6, 1.0).fill(('#ffffff', 0.7))
    return c.smaller(4)


def brass_frame(width, height, ground=None):
    """The frame of a board with its corners, over a repeated ground or over nothing. The title bar begins 8 and 7 pixels
    from the corner, so the frame itself is only 6 wide."""
    c = Canvas(width, height)
    if ground:
        c.tile(ground, 0, 0, width, height)
    shade_inside(c, 6, 6, width - 12, height - 12, 26, 0.30)
    for i, paint in enumerate(FRAME):
        c.edge(i, i, width - 2 * i, height - 2 * i, 0, paint)
    mount = corner_mount()
    for x in (1, -1):
        for y in (1, -1):
            c.pen.save()
            c.pen.translate(0 if x > 0 else width, 0 if y > 0 else height)
            c.pen.scale(x, y)
            c.paste(mount)
            c.pen.restore()
    return c


def title_bar(end, size=32, height=23):
    """'left', 'center' or 'right'; the middle repeats every 32 pixels. Enamel in brass, with a diamond beside the cross."""
    c = Canvas(size, height)
    c.box(0, 0, size, height).fill(down(0, height, *ENAMEL))
    c.box(0, 0, size, 1).fill(GOLD_DEEP).box(0, 1, size, 1).fill(('#ffffff', 0.16))
    c.box(0, height - 3, size, 1).fill(GOLD).box(0, height - 2, size, 1).fill(GOLD_DEEP).box(0, height - 1, size, 1).fill(INK)
    if end == 'center':
        return c
    x = 25 if end == 'left' else size - 25
    return c.diamond(x, height / 2 - 1, 3.4).fill(INK).diamond(x, height / 2 - 1, 2.4).fill(GOLD_LIGHT)


def inlaid_bar(end, size=32, height=17):
    """Between the parts of a window: a band that fades into the wood at both ends, so that headings can be read on it."""
    c = Canvas(size, height)
    tips = {'left': (0, 1), 'center': (1, 1), 'right': (1, 0)}[end]
    c.box(0, 2, size, height - 4).fill(across(0, size, *((INK, 0.42 * tip) for tip in tips)))
    for y, paint in ((2, GOLD), (height - 3, GOLD_DEEP)):
        c.box(0, y, size, 1).fill(across(0, size, *((paint, tip) for tip in tips)))
    if end != 'center':
        x = 20 if end == 'left' else size - 20
        c.diamond(x, height / 2, 4.2).fill(INK).diamond(x, height / 2, 3.2).fill(GOLD_LIGHT)
    return c


def classic_button(width, height, state, metal='dark'):
    """Small buttons of the windows: 21 high with 12-point text, so only one line of edge and one of light."""
    c = Canvas(width, height)
    top, bottom, edge = ((mix(LIT, GOLD, 0.16), RAISED, mix(GOLD_DEEP, GOLD, 0.5)), (mix(LIT, GOLD, 0.42), LIT, GOLD_LIGHT),
                         (INK, RAISED, GOLD_DEEP))[state]
    if metal == 'red':
        top, bottom, edge = (mix(p, '#c03a2a', 0.42) for p in (top, bottom, edge))
    c.box(0, 0, width, height, 2).fill(INK)
    c.box(0, 0, width, height - 1, 2).fill(down(0, height, top, bottom))
    c.edge(0, 0, width, height - 1, 2, edge)
    if state < 2:
        c.box(2, 1, width - 4, 1).fill(('#ffe9b8', 0.22))
    return c


def close_button(state, size=15):
    c = classic_button(size, size, state, 'red')
    return c.paste(sign('cross', 88, '#ffffff' if state == 1 else '#f6dcc0'), size * .1, size * .07 + (state == 2) * .5,
                   size * .8, size * .8)


def sign_button(drawing, width, height, state):
    """A small button with a sign; state 3 is switched off, no drawing leaves it plain."""
    c = classic_button(width, height, min(state, 2) if state < 3 else 0)
    if drawing:
        side = min(width, height) - (4 if min(width, height) < 20 else 8)
        paint = (GOLD_LIGHT, '#fff3cf', GOLD, TEXT_DIM)[state]
        c.paste(sign(drawing, side * 4, paint).smaller(4), (width - side) // 2, (height - side) // 2 + (state == 2))
    return c


def item_slot(size, lit=False):
    """One cell: a dark well, light from below, a quiet gold edge."""
    c = Canvas(size, size)
    c.box(0, 0, size, size, 2).fill(INK)
    c.box(1, 1, size - 2, size - 2, 1).fill(down(1, size, mix(WELL, INK, 0.3), GROUND, mix(RAISED, LIT, 0.25)))
    c.edge(0, 0, size, size, 2, GOLD if lit else mix(GOLD_DEEP, BRONZE, 0.35))
    c.box(2, 1, size - 4, 2).fill((INK, 0.8))
    return c


def tab(chosen, width=69, height=17):
    """The chosen tab is lit and underlined with gold. Tabs are opaque: in the chat they cover older captions."""
    c = Canvas(width, height)
    c.box(0, 0, width, height + 3, 3).fill(down(0, height, LIT, RAISED) if chosen else mix(GROUND, RAISED, 0.5))
    if chosen:
        c.box(2, height - 1, width - 4, 1).fill(GOLD)
    return c


def value_field(width, height=18):
    c = Canvas(width, height)
    c.box(0, 0, width, height, 2).fill(WELL)
    c.edge(0, 0, width, height, 2, BRONZE)
    c.box(2, height - 1, width - 4, 1).fill(GOLD_DEEP)
    return c


# ---------------------------------------------------------------- over the world

def thin_board(size=48):
    """Panels that lie over the world: half see-through, one line of gold. Cut 16 on all sides."""
    c = Canvas(size, size)
    c.box(0, 0, size, size, 4).fill((INK, 0.72))
    c.edge(0, 0, size, size, 4, (INK, 0.9))
    c.edge(1, 1, size - 2, size - 2, 3, (GOLD_DIM, 0.75))
    return c


def gauge_fill(colour, width=64, height=18, frame=0):
    """Liquid light: the same in every column, so that it may be stretched or repeated. Above and below it leaves the frame
    of its slot free."""
    c = Canvas(width, height)
    c.box(0, frame, width, height - 2 * frame).fill(down(0, height, (0, mix(colour, '#ffffff', 0.34)), (0.14, mix(colour, '#ffffff', 0.20)),
                                         (0.48, colour), (0.52, mix(colour, INK, 0.16)), (1, mix(colour, INK, 0.46))))
    return c


def gauge_slot(end, height=14, width=16, knob=0):
    """One that isn't filled to its ends has knobs there, so many pixels wide."""
    c = Canvas(width, height)
    c.box(0, 0, width, height).fill(WELL)
    c.box(0, 0, width, 1).fill(GOLD_DEEP).box(0, height - 1, width, 1).fill(GOLD)
    c.box(0, 1, width, 3).fill((INK, 0.8))
    if end != 'center':
        c.box(0 if end == 'left' else width - 2, 0, 2, height).fill(GOLD)
    if end != 'center' and knob:
        x = 0 if end == 'left' else width - knob
        c.box(x, 0, knob, height).fill(GOLD_DEEP)
        c.box(x + 1, 1, knob - 2, height - 2).fill(down(0, height, LIT, RAISED))
        c.diamond(x + knob / 2, height / 2, 3).fill(GOLD)
    return c
