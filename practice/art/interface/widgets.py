"""The widgets that the client builds from the pictures, repeated for the mock-ups of screens.py.

Numbers are the client's: a piece that fits here fits there."""
import functools

from before_game import BUTTONS
from display import TINTS
from draw import down, load, mix
from frames import LIGHT_METALS
from make import file_of
from style import *

SCREEN = (1280, 720)
EDGE = ((INK, 0.85), 3)                                        # dark edge of text that lies over pictures


@functools.lru_cache(None)
def ui(name):
    return load(file_of(name if '.' in name else name + '.png'))


# ---------------------------------------------------------------- before the game

def label(c, words, x, y, width, size=18, paint=TEXT, height=None, outline=True, **more):
    """`etichetta`; a line of text is about 1.36 times its size high."""
    return c.text(words, x, y, width, height or round(size * 1.36), size=size, paint=paint, face=TEXT_FACE,
                  outline=EDGE if outline else None, **more)


def title(c, words, x, y, width, size=22):
    c.text(words, x, y, width, 36, size=size, paint=GOLD_LIGHT, face=TITLE_FACE, bold=True, align='centre', outline=EDGE)


def panel(c, name, x, y, width, height):
    c.nine(ui(f'intro/ambra/panel_{name}'), x, y, width, height, 64, 48, 64, 56)


def inset(c, name, x, y, width, height, margin=8):
    c.nine(ui(f'intro/ambra/{name}'), x, y, width, height, margin)


def button(c, words, kind, x, y, width, height, size=20, state=0, align='centre'):
    """`bottone`: dark text on gold, light text with a dark edge on the others."""
    metal = {**BUTTONS, 'prev': 'dark', 'next': 'dark'}[kind]
    paint = {'dark': GOLD_LIGHT, 'red': WARNING}.get(metal, TEXT_ON_GOLD)
    c.nine(ui(f'intro/ambra/btn_{kind}_0{state}'), x, y, width, height, 10 if height >= 30 else 5)
    c.text(words, x + 14, y, width - 28, height - 2, size=size, paint=paint, face=TITLE_FACE, bold=True, align=align,
           outline=None if metal in LIGHT_METALS else ((INK, 0.8), 3), cut=True)


def field(c, words, sign, x, y, width, focused=False, caret=False):
    """`campo`: 56 high, its icon 22 x 22 at 14 from the left, text from 46."""
    c.nine(ui('intro/ambra/field_294x32' + ('_on' if focused else '')), x, y, width, 56, 6)
    c.paste(ui(f'intro/ambra/icon_{sign}'), x + 14, y + 17, 22, 22)
    c.text(words, x + 46, y, width - 60, 56, size=22, paint=TEXT, face=TEXT_FACE)
    if caret:
        c.box(x + 46 + 11.6 * len(words), y + 15, 2, 26).fill(GOLD_LIGHT)


def portrait(c, job, sex, x, y, side):
    """`medaglione`: the ring first, then the face on it, 9.5/62 further in."""
    c.paste(ui('intro/ambra/medallion_62'), x, y, side, side)
    inner = side * 9.5 / 62
    c.paste(ui(f'intro/faces/face_{job}_{sex}'), x + inner, y + inner, side - 2 * inner, side - 2 * inner)


def stat_bar(c, x, y, width, value, most, paint):
    """`barra_stat`: a flat colour lies over the frame, 3 in from its edges."""
    c.nine(ui('intro/ambra/gauge_166x15'), x, y, width, 18, 4)
    share = min(1, value / most)
    c.box(x + 3, y + 3, width * share - (6 if share == 1 else 3), 12).fill(paint)


def veil(c, top, opacity):
    """`velo` from the bottom."""
    c.box(0, top, SCREEN[0], SCREEN[1] - top).fill(down(top, SCREEN[1], ('#000000', 0), ('#000000', opacity)))


# ---------------------------------------------------------------- in the game

def classic_board(c, x, y, width, height):
    part = lambda name: ui(f'pattern/board_{name}')
    c.tile(part('base'), x + 4, y + 4, width - 8, height - 8)
    c.tile(part('line_left'), x, y + 32, 32, height - 64).tile(part('line_right'), x + width - 32, y + 32, 32, height - 64)
    c.tile(part('line_top'), x + 32, y, width - 64, 32).tile(part('line_bottom'), x + 32, y + height - 32, width - 64, 32)
    c.paste(part('corner_lefttop'), x, y).paste(part('corner_righttop'), x + width - 32, y)
    c.paste(part('corner_leftbottom'), x, y + height - 32).paste(part('corner_rightbottom'), x + width - 32, y + height - 32)


def three_part_bar(c, name, x, y, width, height):
    c.tile(ui(f'pattern/{name}_center'), x + 32, y, width - 64, height)
    c.paste(ui(f'pattern/{name}_left'), x, y).paste(ui(f'pattern/{name}_right'), x + width - 32, y)


def title_bar(c, words, x, y, board_width):
    width = board_width - 15
    three_part_bar(c, 'titlebar', x + 8, y + 7, width, 23)
    small(c, words, x + 8, y + 9, width, 18, 12, '#ffffff', align='centre', bold=True)
    c.paste(public(25, 425, 15, 15), x + width - 10, y + 10)


def public(x, y, width, height):
    return ui('public').part(x, y, width, height)


def small(c, words, x, y, width, height, size=12, paint=TEXT, **more):
    """Text of the game's windows: small, with a shadow of one pixel."""
    return c.text(words, x, y, width, height, size=size, paint=paint, face=TEXT_FACE, shadow=(INK, 0.9), **more)


def flat_panel(c, x, y, width, height, opacity=0.75):
    """What `GameHUD` gives the chat and the target when it starts."""
    c.box(x, y, width, height, 3).fill((INK, opacity))
    c.edge(x, y, width, height, 3, (GOLD_DIM, 0.8))


LIQUID = {'red': HEALTH, 'blue': MAGIC, 'yellow': EXPERIENCE}


def gauge(c, colour, x, y, width, height, share, words, size=11):
    """Frame colour, dark ground, tinted fill, a fine bronze outline, figures."""
    c.box(x, y, width, height).fill(INK)
    fill = ui(f'gauges/pattern/gauge_{colour}').tinted(*TINTS[f'gauge_{colour}'])
    c.box(x + 2, y + 2, width - 4, height - 4).fill(mix(LIQUID[colour], INK, 0.82))
    c.paste(fill, x + 2, y + 2, round((width - 4) * share), height - 4)
    c.edge(x, y, width, height, 0, (GOLD_DIM, 0.7))
    c.text(words, x, y, width, height, size=size, paint='#ffffff', face=TEXT_FACE, bold=True, align='centre',
           outline=((INK, 0.85), 2.4))


def item(c, number, x, y, size, count=None, cells=1):
    c.paste(ui(f'icon/item/{number}'), x, y, size, size * cells)
    if count:
        c.text(str(count), x, y + size * cells - 13, size - 1, size=10, paint='#ffffff', face=TEXT_FACE, bold=True,
               align='right', outline=((INK, 0.9), 2.4))
