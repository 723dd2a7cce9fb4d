"""Puts the pictures together as the client does, to look at them: python3 screens.py [NAME ...]

The screens go to build/art/screens. No figure stands in them: those are models."""
import os
import sys

from before_game import CLASSES
from draw import Canvas
from display import TINTS
from frames import tab
from signs import sign
from style import *
from widgets import (SCREEN, button, classic_board, field, flat_panel, gauge, inset, item, label, panel, portrait, public,
                     small, stat_bar, three_part_bar, title, title_bar, ui, veil)
from world_map import COUNTRIES, STORED


# ---------------------------------------------------------------- login

def login():
    c = Canvas(*SCREEN).paste(ui('intro/login_bg.jpg'), 0, 0, *SCREEN)
    veil(c, 396, 0.55)
    x, y = 280, 185
    panel(c, 'login', x, y, 721, 470)
    title(c, 'Welcome back', x + 22, y + 6, 677, 24)
    login_form(c, x + 22, y + 50)
    c.paste(ui('intro/ambra/vrule_252'), x + 424, y + 50, 3, 348)
    saved_accounts(c, x + 449, y + 50)
    for i, code in enumerate(('en', 'es', 'it', 'pl', 'pt', 'ro', 'tr', 'de', 'ae')):
        c.paste(ui(f'flags/{code}_{2 if code == "en" else 0}'), x + 131 + i * 52, y + 406 + 6, 44, 44 * 56 / 78)
    label(c, 'QuenmarWorld  v1.0.0', 16, 684, 300, 14, HINT)
    button(c, 'Report a problem', 'delete', 1062, 16, 202, 52, 18)
    return c


def login_form(c, x, y, width=380):
    label(c, 'Account', x, y, width, 18, GOLD_DIM)
    field(c, 'Mirabelle', 'user_14', x, y + 29, width)
    label(c, 'Password', x, y + 97, width, 18, GOLD_DIM)
    field(c, '•••••••••', 'lock_14', x, y + 126, width, focused=True)
    inset(c, 'inset_294x30', x, y + 196, width, 42, 6)
    c.paste(ui('intro/ambra/icon_globe_13'), x + 12, y + 207, 20, 20)
    label(c, 'Realm', x + 42, y + 196, 120, 18, GOLD_DIM, height=42)
    label(c, 'QUENMAR', x + 42, y + 196, width - 54, 19, GOLD_LIGHT, height=42, align='right')
    button(c, 'Connect', 'connect', x, y + 254, 237, 62, 24)
    button(c, 'Exit', 'exit', x + 249, y + 254, 131, 62, 20)


def saved_accounts(c, x, y, width=250):
    label(c, 'Saved accounts', x, y, width, 18, GOLD_DIM)
    inset(c, 'inset_292x232', x, y + 31, width, 255)
    for i, name in enumerate(('Mirabelle', 'Şahin_Łucja', 'Ștefan88')):
        button(c, name, 'exit', x + 10, y + 39 + i * 52, 176, 48, 19, align='left')
        button(c, 'X', 'delete', x + 192, y + 39 + i * 52, 48, 48, 18)
    c.nine(ui('intro/ambra/field_294x32_on'), x, y + 305, 30, 30, 6).paste(sign('check', 88, GOLD_LIGHT), x + 4, y + 309, 22, 22)
    label(c, 'Remember me', x + 40, y + 292, 200, 18, height=56)


# ---------------------------------------------------------------- characters

CHARACTERS = (('Aldermar', 'warrior', 'm', 47), ('Şirin', 'assassin', 'w', 32), ('Wojsława', 'shaman', 'w', 18))


def characters():
    c = Canvas(*SCREEN).paste(ui('intro/select_bg.jpg'), 0, 0, *SCREEN)
    veil(c, 468, 0.60)
    c.paste(ui('intro/shadow/shadow'), 476, 558, 328, 58)
    character_list(c, 16, 52, 346)
    description(c, 918, 112, 346)
    button(c, 'Enter the world', 'start', 398, 640, 300, 64, 22)
    button(c, 'Exit', 'quit', 712, 640, 170, 64, 20)
    return c


def character_list(c, x, y, width):
    panel(c, 'sel_left', x, y, width, 616)
    x, width = x + 22, width - 44
    title(c, 'Characters', x, y + 6, width)
    inset(c, 'inset_290x34', x, y + 50, width, 46)
    c.paste(ui('intro/empire/flag_a'), x + 8, y + 56, 56, 34)
    label(c, 'Vorhana', x + 74, y + 50, 110, 18, '#ff0000', height=46)
    label(c, 'Mirabelle', x + 150, y + 50, width - 162, 16, TEXT_DIM, height=46, align='right')
    for i in range(5):
        top = y + 104 + i * 82
        if i >= len(CHARACTERS):
            c.paste(ui('intro/ambra/slot_empty'), x, top, width, 76)
            label(c, 'New character', x, top, width, 17, HINT, height=76, align='centre')
            continue
        name, job, sex, level = CHARACTERS[i]
        c.paste(ui(f'intro/ambra/slot_char_0{0 if i else 2}'), x, top, width, 76)
        portrait(c, job, sex, x + 10, top + 8, 60)
        label(c, name, x + 82, top + 13, width - 90, 19, '#f7de99' if i == 0 else '#e3dbcf')
        label(c, f'Level {level}', x + 82, top + 39, width - 90, 15, '#edcc82')
    c.paste(ui('intro/ambra/rule_400'), x + (width - 270) / 2, y + 516, 270, 11)
    button(c, 'Create', 'create', x, y + 534, width / 2 - 4, 56, 20)
    button(c, 'Delete', 'delete', x + width / 2 + 4, y + 534, width / 2 - 4, 56, 20)


def description(c, x, y, width):
    panel(c, 'sel_right', x, y, width, 496)
    x, width = x + 22, width - 44
    title(c, 'Warrior', x, y + 6, width)
    portrait(c, 'warrior', 'm', x, y + 52, 72)
    c.paste(ui('intro/names/name_warrior'), x + 74, y + 54)
    inset(c, 'inset_320x106', x, y + 134, width, 206)
    label(c, 'Description', x + 12, y + 142, 150, 17, GOLD_DIM, height=36)
    c.paste(ui('intro/create/prev_btn_01'), x + width - 118, y + 142, 52, 36)
    c.paste(ui('intro/create/next_btn_01'), x + width - 62, y + 142, 52, 36)
    c.text('Where the line must hold, a warrior stands. Heavy steel, a broad blade and a stubborn heart: few '
           'fall slower, and none are missed more when they do.', x + 12, y + 186, width - 24, size=16, paint=TEXT,
           face=TEXT_FACE, wrap=True)
    for i, (name, value) in enumerate((('Vitality', 62), ('Intellect', 18), ('Strength', 78), ('Dexterity', 35))):
        top = y + 350 + i * 30
        label(c, name, x, top, 90, 16, TEXT_DIM, height=26)
        stat_bar(c, x + 92, top + 4, width - 132, value, 90, STATS[i])
        label(c, str(value), x + width - 34, top, 34, 16, GOLD_DIM, height=26, align='right')


def creation():
    """The left board of the creation screen, before the picture of a kingdom."""
    c = Canvas(*SCREEN).paste(ui('intro/empire/empire_vorhel.jpg'), 0, 0, *SCREEN)
    veil(c, 468, 0.60)
    c.paste(ui('intro/shadow/shadow'), 476, 558, 328, 58)
    panel(c, 'sel_left', 16, 90, 346, 540)
    title(c, 'New character', 38, 96, 302)
    inset(c, 'inset_290x34', 38, 140, 302, 46)
    c.paste(ui('intro/empire/flag_a'), 46, 146, 56, 34)
    label(c, 'Vorhana', 112, 140, 110, 18, '#ff0000', height=46)
    for i, job in enumerate(CLASSES[:4]):
        top = 194 + i * 72
        c.paste(ui(f'intro/ambra/slot_char_0{2 if i == 1 else 0}'), 38, top, 302, 66)
        portrait(c, job, 'm', 48, top + 6, 54)
        label(c, job.capitalize(), 116, top, 200, 19, GOLD_LIGHT if i == 1 else TEXT, height=66)
    for i, name in enumerate(('sex_m', 'sex_w', 'shape1', 'shape2')):
        c.paste(ui(f'intro/create/{name}_btn_0{2 if i in (1, 2) else 1}'), 38 + i * 70 + (i > 1) * 18, 500, 62, 62)
    description(c, 918, 112, 346)
    field(c, 'Aldermar', 'user_14', 470, 560, 340, focused=True)
    c.paste(ui('intro/create/addcharacter_btn_01'), 466, 632).paste(ui('intro/create/cancel_btn_01'), 690, 632)
    return c


def kingdoms(chosen='b'):
    c = Canvas(*SCREEN)
    c.box(0, 0, *SCREEN).fill('#080505')
    c.tile(ui('intro/pattern/background_pattern'), 0, 25, 1280, 670).paste(ui('intro/empire/background_alpha'), 0, 0, *SCREEN)
    strip = Canvas(1280, 25)
    for x in range(0, 1280, 25):
        strip.paste(ui('intro/pattern/line_pattern'), x, 0, 25, 25)
    c.paste(strip, 0, 0).paste(strip, 0, 695)
    c.paste(ui('intro/empire/title'), 584, 18, 410 * 1.0, 72)
    scale, left, top = 1.47, 425, 98
    c.paste(ui('intro/empire/atlas'), left, top, 495 * scale, 357 * scale)
    (x, y), _, (flag_x, flag_y) = COUNTRIES[chosen]
    for name, px, py in ((f'area_{chosen}', x, y), (f'area_flag_{chosen}', flag_x, flag_y)):
        picture = ui(f'intro/empire/{name}')
        c.paste(picture, left + px * scale, top + py * scale, picture.width * scale / STORED, picture.height * scale / STORED)
    for name, px in (('prev', 615), ('next', 879)):
        c.paste(ui(f'intro/ambra/btn_{name}_00'), px, 632, 84, 60)
    panel(c, 'sel_left', 20, 70, 346, 580)
    c.paste(ui(f'intro/empire/flag_{chosen}'), 69, 124, 248, 150)
    inset(c, 'inset_320x106', 42, 290, 302, 200)
    c.text('Kestiv lies in the sun. Its people sow the wide plains, ride before they walk, and settle a quarrel over bread.',
           54, 302, 278, size=16, paint=TEXT, face=TEXT_FACE, wrap=True)
    button(c, 'Choose', 'confirm', 42, 560, 146, 60)
    button(c, 'Exit', 'back', 198, 560, 146, 60)
    return c


# ---------------------------------------------------------------- in the game

def game():
    c = Canvas(*SCREEN).paste(ui('intro/slides/slide_001.jpg'), 0, 0, *SCREEN)
    status(c, 4, 4)
    target(c, 510, 4)
    experience(c)
    chat(c, 2, 536)
    quickslots(c, 320, 656)
    bag(c, 1014, 200)
    storage(c, 560, 130)
    return c.paste(ui('cursor').part(0, 0, 32, 32), 1052, 300)


def status(c, x, y):
    flat_panel(c, x, y, 256, 106, 0.85)
    c.text('Aldermar', x + 10, y + 6, 150, 16, size=14, paint='#f2d159', face=TEXT_FACE, bold=True, shadow=INK)
    small(c, 'Lv 47', x + 150, y + 6, 96, 16, 12, '#f2d159', align='right')
    for top, tall, name, colour, share, words, paint in ((25, 26, 'HP', 'red', 0.82, '2.460 / 3.000', '#ff6650'),
                                                         (54, 24, 'MP', 'blue', 0.56, '448 / 800', '#7fa6ff')):
        small(c, name, x + 10, y + top, 20, tall, 11, paint, bold=True)
        gauge(c, colour, x + 30, y + top, 216, tall, share, words.replace('.', ''))
    small(c, 'Vazo: 1.284.500', x + 10, y + 81, 236, 16, 12, '#f0e6c2', align='right')


def target(c, x, y):
    flat_panel(c, x, y, 260, 54)
    small(c, 'Grey Wolf  Lv 12', x, y + 6, 260, 20, 13, '#ff8a66', align='centre', bold=True)
    gauge(c, 'red', x + 8, y + 31, 244, 15, 0.64, '64%', 10)


def experience(c):
    c.box(2, 658, 1276, 1).fill((GOLD_DIM, 0.6))
    slot = lambda end: ui(f'gauges/pattern/gauge_slot_{end}')
    c.tile(slot('center'), 18, 660, 1244, 14).paste(slot('left'), 2, 660).paste(slot('right'), 1262, 660)
    c.paste(ui('gauges/pattern/gauge_yellow').tinted(*TINTS['gauge_yellow']), 4, 661, 1272 * 0.83, 12)
    for i in range(1, 20):
        c.box(4 + i * 63.6, 661, 1, 12).fill((INK, 0.45))
    c.text('EXP 83.0%', 962, 660, 200, 14, size=10, paint='#ffffff', face=TEXT_FACE, bold=True, outline=((INK, 0.85), 2.4))


def chat(c, x, y):
    flat_panel(c, x, y, 288, 122)
    for i, (words, paint) in enumerate((('All', '#ffffff'), ('Shout', '#ffe46b'), ('Party', '#8fe08a'), ('Guild', '#ffa633'))):
        left = x + 4 + i * 70
        c.paste(tab(i == 0), left, y + 3)
        small(c, words, left, y + 3, 69, 17, 11, paint, align='centre')
    lines = (('Łucja: the road to the lake is open again', TEXT), ('[Party] Şirin: on my way', '#8fe08a'),
             ('You receive: Red Potion x5', GOLD_LIGHT), ('Grey Wolf attacks you!', WARNING))
    for i, (words, paint) in enumerate(lines):
        small(c, words, x + 8, y + 23 + i * 18, 274, 18, 13, paint, cut=True)
    c.box(x + 3, y + 97, 282, 22, 2).fill((INK, 0.9))
    c.edge(x + 3, y + 97, 282, 22, 2, (GOLD_DEEP, 0.9))
    small(c, 'Press Enter to speak', x + 10, y + 97, 260, 22, 12, HINT)


def quickslots(c, x, y):
    flat_panel(c, x, y, 640, 64, 0.9)
    slot, sheet = ui('bio/gold_slot').tinted(*TINTS['slot']), ui('skillwarrior')
    for i in range(9):
        left = x + 9 + i * 45
        c.paste(slot, left, y + 14)
        if i < 4:
            c.paste(sheet.part(i % 3 * 64, i // 3 * 32, 32, 32), left + 5, y + 19)
        elif i in (5, 6):
            item(c, 401 + i - 5, left + 4, y + 18, 34)
        c.text(f'F{i + 1}', left, y + 42, 40, size=9, paint=TEXT, face=TEXT_FACE, align='right', outline=((INK, 0.9), 2.2))
    for i, words in enumerate(('INV', 'PG', 'SK', 'ESC')):
        left = x + 426 + i * 52
        c.paste(ui(f'bio/button_{int(i == 0)}').tinted(*TINTS['button']), left, y + 20, 50, 24)
        small(c, words, left, y + 19, 50, 24, 10, '#ffeb8c', align='centre', bold=True)


BAG = {0: (40, 2), 1: (210, 2), 2: (100, 3), 3: (301, 1), 4: (330, 1), 8: (370, 1), 9: (350, 1), 10: (401, 1), 11: (402, 1),
       13: (405, 1), 14: (601, 1), 15: (80, 2), 16: (250, 2), 17: (60, 1), 18: (140, 1), 19: (120, 1), 22: (512, 1),
       23: (505, 1), 24: (502, 1), 25: (311, 1), 26: (340, 1), 27: (360, 1), 28: (630, 1), 29: (620, 1)}   # cell: (item, cells)


def bag(c, x, y):
    """Board image cut 7, five columns of 40 with gaps of 2."""
    width = 262
    c.nine(ui('board_9slice').tinted(*TINTS['board'], 0.95), x, y, width, 456, 7)
    c.text('Inventory', x, y + 8, width, 22, size=16, paint='#e8c568', face=TITLE_FACE, bold=True, align='centre', shadow=INK)
    places = [(x + 27 + i % 5 * 42, y + 34 + i // 5 * 42) for i in range(45)]
    for place in places:
        c.nine(ui('public/parameter_slot_05'), *place, 40, 40, 2)
    for i, (number, cells) in BAG.items():
        item(c, number, places[i][0] + 1, places[i][1] + 1, 38, 25 if number in (401, 402) else None, cells)
    small(c, 'Vazo: 1.284.500', x + 14, y + 424, 200, 16, 12, '#e8c568')


def storage(c, x, y):
    """A classic window with slots, fields and buttons from the atlases."""
    classic_board(c, x, y, 400, 300)
    title_bar(c, 'Guild storage', x, y, 400)
    for i in range(55):
        c.paste(public(0, 348, 32, 32), x + 14 + i % 11 * 34, y + 44 + i // 11 * 34)
    for i, number in enumerate((401, 402, 403, 404, 405, 406, 407, 410, 501, 503, 504, 505, 506, 507, 508, 510, 511, 512, 513,
                                514, 602, 610, 611, 700)):
        item(c, number, x + 14 + i % 11 * 34, y + 44 + i // 11 * 34, 32, 12 if i < 7 else None)
    three_part_bar(c, 'horizontalbar', x + 14, y + 222, 372, 17)
    c.paste(public(30, 124, 100, 18), x + 16, y + 246)
    small(c, '1.284.500', x + 16, y + 246, 100, 18, 12, TEXT, align='centre')
    for i, words in enumerate(('Deposit', 'Withdraw', 'Sort')):
        c.paste(public(*((155, 0), (106, 142), (0, 181))[i], 88, 21), x + 118 + i * 91, y + 264)
        small(c, words, x + 118 + i * 91, y + 264, 88, 20, 12, '#ffffff', align='centre')


def touch():
    """The status block at 1.6 times its size, the round map at 1.2, and the fan of buttons."""
    c = Canvas(*SCREEN).paste(ui('intro/slides/slide_004.jpg'), 0, 0, *SCREEN)
    bars, x, y = ui('taskbar'), 12, 8
    c.paste(bars.part(0, 0, 158, 47), x, y, 253, 75)
    c.paste(ui('intro/faces/face_warrior_m'), x + 16, y + 13, 54, 54)
    c.paste(ui('gauges/hpgauge/03'), x + 94, y + 22, 120, 18).paste(ui('gauges/spgauge/05'), x + 94, y + 38, 90, 18)
    c.paste(bars.part(158, 0, 105, 37), x + 253, y + 16, 168, 59)
    for i in range(3):
        c.paste(bars.part(487, 0, 19, 19), x + 261 + i * 40, y + 30, 30, 30)
    c.paste(ui('minimap').part(0, 0, 136, 137), 1100, 8, 163, 164).paste(ui('minimap').part(240, 152, 10, 11), 1176, 84, 12, 13)
    for i, (px, py) in enumerate(((455, 0), (263, 0), (320, 127), (359, 0))):
        c.paste(bars.part(px, py, 32, 32), 1210, 190 + i * 58, 50, 50)
    c.paste(bars.part(232, 87, 32, 32), 1084, 524, 152, 152)
    for px, py, name in ((1018, 330, 'game/farm/premium_pickup'), (1180, 400, 'game/new_inventory/search_0'),
                         (1176, 470, 'pattern/horsestate/00')):
        c.paste(ui(name), px, py, 64, 64)
    for i in range(4):
        c.nine(public(0, 348, 32, 32), 900 + i * 34, 610 - i * 62, 80, 80,
               4).paste(ui('skillshaman').part(i % 3 * 64, 96 + i // 3 * 32, 32, 32), 908 + i * 34, 618 - i * 62, 64, 64)
    return c


SCREENS = {'login': login, 'characters': characters, 'creation': creation, 'kingdoms': kingdoms, 'game': game, 'touch': touch}

if __name__ == '__main__':
    for name in sys.argv[1:] or SCREENS:
        SCREENS[name]().save(os.path.join(RENDERS, 'screens', f'{name}.png'))
