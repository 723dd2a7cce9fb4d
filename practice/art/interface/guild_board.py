"""Pictures of the board on which guilds and players look for each other. The program carries them inside: see guild_board in
make.py. All texts are the client's."""
import math

from draw import Canvas, down, mix
from frames import classic_button, value_field, well
from signs import sign
from style import *

TABS, TAB, HIGH, PITCH = 5, 77, 32, 79                         # their faces lie in the middle of a strip
STRIP = 466, 46
HEADINGS, PAGES = 24, 23                                       # how high the list's first and last part are
ARROWS = {'back_last': ('first', 14), 'back_btn': ('left', 10), 'next_btn': ('right', 10), 'next_last': ('last', 13)}


def tab_face(chosen):
    c = Canvas(TAB, HIGH)
    top, bottom = (mix(LIT, GOLD, .12), RAISED) if chosen else (mix(GROUND, RAISED, .4), mix(GROUND, INK, .25))
    c.box(0, 0, TAB, HIGH + 4, 4).fill(down(0, HIGH, top, bottom))
    c.edge(0, 0, TAB, HIGH + 4, 4, GOLD if chosen else GOLD_DEEP)
    return c.box(3, 1, TAB - 6, 1).fill(('#ffe9b8', .28 if chosen else .10))


def strip(chosen):
    """The tabs stand on a golden line, and the chosen one runs into what lies below it."""
    width, height = STRIP
    c, left, foot = Canvas(width, height), (width - PITCH * (TABS - 1) - TAB) // 2, (height + HIGH) // 2
    for i in range(TABS):
        c.paste(tab_face(i == chosen), left + PITCH * i, foot - HIGH)
    c.box(0, foot, width, 1).fill(GOLD).box(0, foot + 1, width, 1).fill(INK)
    c.box(left + PITCH * chosen + 1, foot, TAB - 2, 1).fill(RAISED)
    for x in (2, width - 2):
        c.diamond(x, foot + .5, 2.5).fill(GOLD_LIGHT)
    return c


def list_ground(width=442, height=247):
    """Headings lie above, the pages' numbers below."""
    c = well(width, height)
    c.box(1, 1, width - 2, HEADINGS - 2).fill(down(1, HEADINGS, LIT, RAISED))
    for y in (HEADINGS - 1, height - PAGES):
        c.box(1, y, width - 2, 1).fill(GOLD_DEEP)
    return c


def line(lit, person, width=435, height=21):
    """A guild's is flat; a person's looks like what it is, a button."""
    if person:
        return classic_button(width, height, int(lit))
    c = Canvas(width, height)
    c.box(0, 0, width, height, 2).fill(down(0, height, LIT, RAISED) if lit else (RAISED, .45))
    return c.edge(0, 0, width, height, 2, GOLD if lit else BRONZE)


def waiting(size=32):
    """It turns: a ring that fades out behind its head."""
    c, middle = Canvas(size * 4, size * 4), size * 2
    for i in range(60):
        c.arc(middle, middle, middle - 16, 5 * i, 5 * i + 6).line((GOLD, i / 60), 11)
    angle = math.radians(300)
    c.ball(middle + (middle - 16) * math.cos(angle), middle + (middle - 16) * math.sin(angle), 10).fill(GOLD_LIGHT)
    return c.smaller(4)


def arrow(drawing, width, lit):
    return Canvas(width, 10).paste(sign(drawing, 40, GOLD_LIGHT if lit else GOLD_DIM).smaller(4), (width - 10) / 2, 0)


def guild_board_files():
    yield 'board', list_ground()
    for kind in range(2):
        for lit in range(2):
            yield f'item_{kind}_{lit}', line(lit, person=kind)
    yield 'load_', waiting()
    yield 'editline', value_field(114, 17)
    for name, sizes in (('search_name', ((85, 18), (86, 19), (86, 19))), ('refresh', ((85, 18), (85, 17), (86, 17)))):
        for state, size in enumerate(sizes):
            yield f'{name}_{state}', classic_button(*size, state)
    for chosen in range(TABS):
        yield f'tab_{chosen}', strip(chosen)
    for name, (drawing, width) in ARROWS.items():
        for lit in range(2):
            yield f'{name}_{lit}', arrow(drawing, width, lit)
    for state in range(2):
        yield f'page_btn_{state}', classic_button(32, 16, 1 - state)
    yield 'btn', tab_face(False)
