"""The pictures of the screens before the game: login, loading, characters and the choice of a kingdom."""
import os

import numpy as np

from draw import Canvas, drawn_by_client, from_pixels, mix, round_glow
from emblems import LANGUAGES, kingdom_flag, language_flag
from frames import (character_row, fading_line, intro_button, intro_panel, medallion, picture_button, well)
from signs import sign
from style import *
from words import class_name, word_mark
from world_map import atlas, territory, territory_flag

CLASSES = ('warrior', 'assassin', 'sura', 'shaman', 'wolfman')
BUTTONS = {'connect': 'gold', 'start': 'gold', 'create': 'bronze', 'confirm': 'gold', 'delete': 'red',
           'exit': 'dark', 'quit': 'dark', 'back': 'dark', 'change': 'dark'}
SMALL_SIGNS = {'user_14': 'user', 'lock_14': 'padlock', 'globe_13': 'world'}


def face(name, size=128):
    """A head on a warm ground, cut round: it lies above its ring. Its rim is dark, so that it sits in it."""
    c, m = Canvas(size, size), size / 2
    c.ball(m, m, m).fill(round_glow(m * 0.75, m * 0.6, size * 0.8, '#8a6a47', '#3b2a1c', '#17100b'))
    c.pen.save()
    c.ball(m, m, m - 0.5).pen.clip()
    c.paste(drawn_by_client(os.path.join(RENDERS, 'faces', f'{name}.png')), 0, 0, size, size)
    c.pen.restore()
    return c.ball(m, m, m - 1.5).line((INK, 0.75), 3)


def square_face(name, size=64):
    """For the windows in the game, which frame faces themselves."""
    c = Canvas(size, size)
    c.box(0, 0, size, size).fill(round_glow(size * .4, size * .3, size * .8, '#8a6a47', '#3b2a1c', '#17100b'))
    c.paste(drawn_by_client(os.path.join(RENDERS, 'faces', f'{name}.png')), 0, 0, size, size)
    return c.edge(0, 0, size, size, 0, INK)


def people():
    return [f'{job}_{sex}' for job in CLASSES[:4] for sex in 'mw'] + ['wolfman_m']


def foot_shadow(width=328, height=58):
    """Soft ellipse under the figure."""
    c = Canvas(width, height)
    c.pen.scale(1, height / width)
    return c.ball(width / 2, width / 2, width / 2).fill(round_glow(width / 2, width / 2, width / 2, (INK, 0.85), (INK, 0.45),
                                                                   (INK, 0)))


# ---------------------------------------------------------------- the ground of the kingdom choice

def weave(size=64):
    """Dark cloth with a small lozenge; repeats without a seam."""
    c = Canvas(size, size)
    c.box(0, 0, size, size).fill('#15100c')
    for x, y in ((0, 0), (size, 0), (0, size), (size, size), (size / 2, size / 2)):
        c.diamond(x, y, size * .23).line(('#3a2a18', 0.55), 1)
        c.diamond(x, y, 3).fill(('#5a4224', 0.55))
    return c


def ornament_strip(size=42):
    """A border that repeats from left to right."""
    c = Canvas(size, size)
    c.box(0, 0, size, size).fill(mix(GROUND, INK, 0.4))
    for y in (2, size - 4):
        c.box(0, y, size, 2).fill(GOLD_DEEP)
    c.diamond(size / 2, size / 2, 9).line(GOLD, 1.6)
    c.diamond(size / 2, size / 2, 3.4).fill(GOLD_LIGHT)
    for x in (0, size):
        c.ball(x, size / 2, 2.4).fill(GOLD)
        c.lines((x - 10, size / 2), (x + 10, size / 2), closed=False).line((GOLD, 0.6), 1)
    return c


def dark_rim(width=320, height=180):
    """Clear in the middle and dark towards the edges; stretched over the screen."""
    x, y = np.meshgrid(np.linspace(-1, 1, width), np.linspace(-1, 1, height))
    opacity = np.clip((x * x + y * y - 0.25) * 0.62, 0, 0.88)
    return from_pixels(np.dstack([np.full((height, width, 3), 0.02), opacity]))


# ---------------------------------------------------------------- files

def ambra_files():
    for name in ('login', 'sel_left', 'sel_right'):
        yield f'panel_{name}', intro_panel()
    yield 'panel_server', intro_panel(header=False)
    for name, metal in BUTTONS.items():
        for state in range(3):
            yield f'btn_{name}_0{state}', intro_button(metal, state)
    for name, turn in (('prev', 'left'), ('next', 'right')):
        for state in range(3):
            yield f'btn_{name}_0{state}', picture_button(turn, 84, 60, state)
    yield 'field_294x32', well(294, 32)
    yield 'field_294x32_on', well(294, 32, focused=True)
    for width, height in ((292, 232), (294, 30), (290, 34), (320, 106)):
        yield f'inset_{width}x{height}', well(width, height, depth=0.62)
    yield 'gauge_166x15', well(166, 15)
    yield 'medallion_62', medallion()
    yield 'rule_400', fading_line(400, 11)
    yield 'vrule_252', fading_line(3, 252)
    for name, state in (('slot_empty', 'empty'), ('slot_char_00', 'full'), ('slot_char_02', 'chosen')):
        yield name, character_row(state)
    for name, drawing in SMALL_SIGNS.items():
        yield f'icon_{name}', sign(drawing, 44)


def creation_files():
    looks = {'prev_btn': ('left', 56, 40), 'next_btn': ('right', 56, 40), 'sex_m_btn': ('male', 62, 62),
             'sex_w_btn': ('female', 62, 62), 'shape1_btn': ('shirt', 62, 62), 'shape2_btn': ('chest-armor', 62, 62),
             'addcharacter_btn': ('check', 213, 60), 'cancel_btn': ('cross', 127, 60)}
    for name, (drawing, width, height) in looks.items():
        for state in range(3):
            yield f'{name}_0{state + 1}', picture_button(drawing, width, height, state, 'gold' if drawing == 'check' else 'dark')


def empire_files():
    yield 'atlas', atlas()
    yield 'title', word_mark('QUENMAR', 66, 512, 90)
    yield 'background_alpha', dark_rim()
    for letter in KINGDOMS:
        yield f'flag_{letter}', kingdom_flag(letter)
        yield f'area_{letter}', territory(letter)
        yield f'area_flag_{letter}', territory_flag(letter)


def before_game_files():
    for folder, files in (('ambra', ambra_files), ('create', creation_files), ('empire', empire_files)):
        for name, picture in files():
            yield f'intro/{folder}/{name}', picture
    yield 'intro/pattern/background_pattern', weave()
    yield 'intro/pattern/line_pattern', ornament_strip()
    yield 'intro/shadow/shadow', foot_shadow()
    for code in LANGUAGES:
        for state in range(3):
            yield f'flags/{code}_{state}', language_flag(code, state)
    for job in CLASSES:
        yield f'intro/names/name_{"wolf" if job == "wolfman" else job}', class_name(job.capitalize())
    for name in people():
        yield f'intro/faces/face_{name}', face(name)
        yield f'icon/face/{name}', square_face(name)
