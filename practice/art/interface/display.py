"""What lies over the world: the display on the desktop and on touch screens, and the pointer."""
import math

from draw import Canvas, down, mix, round_glow
from frames import (brass_frame, classic_button, gauge_fill, gauge_slot, item_slot, medallion, sign_button, walnut, well)
from icons import DAWN, FOREST, FROST, painted_icon
from signs import sign
from style import *

# The client multiplies these colours when it draws: the pictures are stored divided by them.
TINTS = {'slot': (2.0, 1.7, 1.3), 'button': (1.6, 1.4, 1.1), 'board': (2.2, 1.7, 0.9),
         'gauge_red': (1.5, 0.8, 0.7), 'gauge_blue': (0.7, 0.9, 1.5), 'gauge_yellow': (1.3, 1.1, 0.5)}


# ---------------------------------------------------------------- the pointer

def gauntlet(c):
    """The plain arrow: gold with a dark rim, its tip at 0, 0."""
    c.lines((2, 2), (2, 82), (22, 64), (38, 100), (54, 92), (38, 58), (66, 56)).fill(down(0, 100, '#fff3cf', GOLD, GOLD_DEEP),
                                                                                     keep=True).line(INK, 6)
    return c


def pointer(drawing=None, centred=False):
    """32 on a side, drawn at four times that; a sign hangs below the arrow, or stands alone in the middle."""
    c = Canvas(128, 128)
    if not centred:
        gauntlet(c)
    if drawing:
        side, x, y = (104, 12, 12) if centred else (76, 50, 50)
        rim = sign(drawing, side, INK)
        for i in range(8):
            c.paste(rim, x + 5 * math.cos(i * math.pi / 4), y + 5 * math.sin(i * math.pi / 4))
        c.paste(sign(drawing, side, down(0, side, '#fff3cf', GOLD_LIGHT, GOLD)), x, y)
    return c.smaller(4)


def double_arrow(*angles):
    """Arrows out of the middle, for edges that can be pulled."""
    c = Canvas(128, 128)
    for rim in (True, False):
        for angle in angles:
            c.pen.save()
            c.pen.translate(64, 64)
            c.pen.rotate(math.radians(angle))
            c.lines((0, -7), (30, -7), (30, -22), (56, 0), (30, 22), (30, 7), (0, 7))
            c.line(INK, 12) if rim else c.fill(GOLD_LIGHT)
            c.pen.restore()
    return c.smaller(4)


def cursor_sheet():
    c = Canvas(256, 64)
    cells = (pointer(), pointer('crossed-swords'), pointer('two-coins'), pointer('eyeball'), pointer('wooden-chair'),
             pointer('wooden-door'), double_arrow(0, 180), double_arrow(0, 90, 180, 270),
             pointer('cancel', centred=True), pointer('grab'), pointer('swap-bag'), pointer('chat-bubble'),
             double_arrow(90, 270), pointer('clockwise-rotation'))
    for number, cell in enumerate(cells):
        c.paste(cell, number % 8 * 32, number // 8 * 32)
    return c.paste(sign('fishing-pole', 88, GOLD_LIGHT).smaller(4), 234, 42)


# ---------------------------------------------------------------- touch: the status block and the small map

def status_frame():
    """158 x 47, shown larger: a ring for the portrait and two wells for health and magic."""
    c = Canvas(158 * 4, 47 * 4)
    c.pen.scale(4, 4)
    c.box(30, 9, 127, 30, 3).fill((INK, 0.80)).edge(30, 9, 127, 30, 3, GOLD_DEEP, 0.8)
    for y in (13, 23):
        c.box(58, y, 97, 13, 2).fill(WELL)
        c.edge(58, y, 97, 13, 2, BRONZE, 0.7)
    c.paste(medallion(), 2, 0, 48, 48)
    return c.smaller(4)


def experience_board():
    """Four sockets; an orb fills each quarter of a level."""
    c = Canvas(105 * 4, 37 * 4)
    c.pen.scale(4, 4)
    c.box(0, 4, 105, 29, 4).fill((INK, 0.72)).edge(0, 4, 105, 29, 4, GOLD_DEEP, 0.8)
    for x in (5, 30, 55, 80):
        c.ball(x + 9.5, 18.5, 10.6).fill(GOLD_DEEP).ball(x + 9.5, 18.5, 9.6).fill(WELL)
    return c.smaller(4)


def orb(size=19, colour='#d99a2b'):
    c = Canvas(size * 4, size * 4)
    m = size * 2
    c.ball(m, m, m - 2).fill(round_glow(m * .75, m * .6, m * 1.5, '#fff0c0', colour, mix(colour, INK, 0.65)))
    return c.ball(m * .72, m * .55, m * .2).fill(('#ffffff', 0.6)).smaller(4)


def round_button(drawing, size=32, held=False):
    """Touch buttons are cut round by what lies under them."""
    c, m = Canvas(size * 4, size * 4), size * 2
    c.ball(m, m, m - 2).fill(INK).ball(m, m, m - 5).fill(down(0, 4 * size, GOLD_LIGHT, GOLD, GOLD_DEEP))
    c.ball(m, m, m - 11).fill(round_glow(m * .8, m * .6, m * 1.6, *((RAISED, INK) if held else (LIT, GROUND))))
    side = round(size * 4 * .58)
    return c.paste(sign(drawing, side, GOLD if held else GOLD_LIGHT), m - side / 2, m - side / 2).smaller(4)


TASKBAR_BUTTONS = {'broadsword': (232, 87), 'user': (263, 0), 'chat-bubble': (359, 0), 'knapsack': (455, 0), 'cog': (320, 127)}


def taskbar_atlas():
    c = Canvas(512, 180)
    c.paste(status_frame(), 0, 0).paste(experience_board(), 158, 0).paste(orb(), 487, 0)
    for drawing, place in TASKBAR_BUTTONS.items():
        c.paste(round_button(drawing), *place)
    c.paste(round_button('broadsword', held=True), 296, 87)
    for state in range(3):
        c.paste(sign_button('quill', 20, 18, state), 62 + 20 * state, 159)                     # writes on the guild's board
    return c


def minimap_atlas(size=136):
    """The ring of the round map, and the player's arrow."""
    c, m = Canvas(250, 163), size / 2
    for radius, paint, thick in ((m - 3, INK, 6), (m - 3.5, down(0, size, GOLD_LIGHT, GOLD, GOLD_DEEP), 3), (m - 7, INK, 1.5)):
        c.ball(m, m + 1, radius).line(paint, thick)
    for i in range(4):
        c.diamond(m + math.cos(i * math.pi / 2) * (m - 4), m + 1 + math.sin(i * math.pi / 2) * (m - 4), 4).fill(GOLD_LIGHT)
    arrow = Canvas(40, 44).lines((20, 2), (37, 41), (20, 31), (3, 41)).fill(GOLD_LIGHT, keep=True).line(INK, 4)
    return c.paste(arrow, 240, 152, 10, 11)


def moving_gauge(colour, frame, frames=7, width=95, height=11):
    """Light that wanders through the liquid, one step a picture."""
    c = gauge_fill(colour, width, height)
    for turn in (-1, 0, 1):
        x = (frame / frames + turn) * width
        for i in range(12):
            c.box(x + i * 2 - 12, 1, 2, height - 2).fill(('#ffffff', 0.20 * math.sin(math.pi * (i + .5) / 12)))
    return c


def equipment_board(width=155, height=187):
    """Wells for what is worn; the middle of the body stands behind them."""
    wells = ((42, 40, 32, 64), (42, 5, 32, 32), (42, 148, 32, 32), (78, 70, 32, 32), (6, 6, 32, 96), (117, 70, 32, 32),
             (117, 38, 32, 32), (5, 148, 32, 32), (78, 148, 32, 32), (117, 5, 32, 32), (78, 38, 32, 32), (115, 147, 32, 32))
    c = well(width, height, depth=0.75)
    c.paste(sign('person', 130, (GOLD_DEEP, 0.28)), 12, 26)
    for x, y, wide, high in wells:
        c.nine(item_slot(32), x, y, wide, high, 4)
    return c


# ---------------------------------------------------------------- files

BAG_BUTTONS = {'storage': 'chest', 'shop': 'shop', 'search': 'magnifying-glass', 'Costume': 'shirt', 'bonus': 'spell-book',
               'equip': 'cog'}
LONE_ICONS = {'game/farm/premium_pickup': ('grab', DAWN), 'pattern/horsestate/00': ('horse-head', DAWN),
              'game/autohunt': ('bullseye', FOREST), 'game/minimapa/dungeon_0': ('dungeon-gate', FROST)}


def desktop_files():
    yield 'board_9slice', brass_frame(262, 456, walnut()).before_tint(*TINTS['board'])
    yield 'bio/gold_slot', item_slot(42, lit=True).before_tint(*TINTS['slot'])
    yield 'belt_inventory/slot_normal', item_slot(42).before_tint(*TINTS['slot'])
    for state in range(3):
        yield f'bio/button_{state}', classic_button(50, 24, state).before_tint(*TINTS['button'])
        yield f'bio/large_button_{state}', classic_button(88, 30, state)
    for name, colour in (('red', HEALTH), ('blue', MAGIC), ('yellow', EXPERIENCE)):
        yield f'gauges/pattern/gauge_{name}', gauge_fill(colour).before_tint(*TINTS[f'gauge_{name}'])
    for end in ('left', 'center', 'right'):
        yield f'gauges/pattern/gauge_slot_{end}', gauge_slot(end)
    yield 'cursor', cursor_sheet()


def touch_files():
    yield 'taskbar', taskbar_atlas()
    yield 'minimap', minimap_atlas()
    yield 'minimap_image_filter', Canvas(128, 128).ball(64, 64, 63).fill('#ffffff')
    yield 'patch_zembrin/equipment_bg_without_ring', equipment_board()
    for folder, colour in (('hpgauge', HEALTH), ('spgauge', MAGIC)):
        for frame in range(7):
            yield f'gauges/{folder}/{frame + 1:02d}', moving_gauge(colour, frame)
    for name, drawing in BAG_BUTTONS.items():
        for state in range(3):
            yield f'game/new_inventory/{name}_{state}', sign_button(drawing, 32, 32, state)
    for name, (drawing, look) in LONE_ICONS.items():
        yield name, painted_icon(drawing, look)


def display_files():
    yield from desktop_files()
    yield from touch_files()
