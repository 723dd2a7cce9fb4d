"""Pictures of the windows that stand beside the game: storages, tasks, dungeons, cards, duels, the settings' skies."""
import os

from backgrounds import background
from draw import Canvas, down, load, mix, round_glow
from emblems import kingdom_flag
from frames import classic_button, item_slot, sign_button, well
from icons import BLOOD, DAWN, EMBER, FOREST, FROST, NIGHT, STEEL, STORM
from signs import sign
from style import *
from windows import coin
from words import word_mark

# ---------------------------------------------------------------- special storages and tasks

STORAGES = {'upp': 'anvil', 'book': 'spell-book', 'stone': 'gems', 'change': 'recycle', 'costume': 'shirt', 'normal': 'chest',
            'ishop': 'shop'}
TASK_BUTTONS = {'normal': 0, 'hover': 1, 'down': 2}


def storage_files():
    yield 'game/special_inventory/bg_buttons', well(158, 78)
    for name, drawing in STORAGES.items():
        for state in range(3):
            yield f'game/special_inventory/{name}_storage_{state}', sign_button(drawing, 32, 32, state)


def task_files():
    board = well(314, 228, depth=0.6)
    for y in (58, 160):
        board.box(14, y, 286, 1).fill((GOLD_DEEP, 0.8))
    yield 'bio/bg', board
    yield 'bio/grey_slot', item_slot(42)
    for name, state in TASK_BUTTONS.items():
        yield f'bio/btn_{name}', classic_button(110, 26, state)
    for state in range(3):
        yield f'bio/btn_shop_{state}', sign_button('shop', 32, 32, state)


# ---------------------------------------------------------------- trade and messages

def big_arrow(turn, lit):
    paint = down(0, 88, '#c9f0a8', '#5c9a3c') if lit else GOLD_DEEP
    c = Canvas(128, 88)
    c.pen.translate(64, 44)
    c.pen.scale(turn, 1)
    c.lines((-56, -13), (4, -13), (4, -34), (56, 0), (4, 34), (4, 13), (-56, 13)).fill(paint, keep=True).line(INK, 6)
    return c.smaller(4)


def trade_files():
    for owner, turn in (('own', 1), ('target', -1)):
        for number, lit in (('01', False), ('03', True)):
            yield f'sunaro_patch_4/game/exchange/{owner}_arrow_{number}', big_arrow(turn, lit)
    yield 'patch_offline_shop/game/windows/money_icon', coin(16)
    away = Canvas(60, 64)
    away.ball(30, 32, 22).fill(INK).ball(30, 32, 17).fill('#e0b04a').lines((30, 20), (30, 33), (39, 38), closed=False).line(INK, 5)
    yield 'game/windows/messenger_list_afk', away.smaller(4)
    yield 'International_patch_2/tekro/buffnpc/icon_face_empty', item_slot(64).paste(sign('user', 44, (GOLD_DEEP, 0.7)), 10, 10)


# ---------------------------------------------------------------- duels and the war of the kingdoms

def duel_files():
    for words in ('1', '2', '3', 'go'):
        yield f'game/pvp_advanced/{words}', word_mark(words.upper(), 118, 260, 170)


def war_files():
    for name, letter in (('vorhana', 'a'), ('kestiv', 'b'), ('ovrin', 'c')):
        yield f'kingdoms_war/flag_{name}', Canvas(32, 20).paste(kingdom_flag(letter), 0, 0, 32, 20)
    yield 'kingdoms_war/clock', sign('hourglass', 80, GOLD_LIGHT).smaller(4)


# ---------------------------------------------------------------- dungeons

TIMERS = {                                # place of the background, place of the clock face, what it shows
    'barones': ((450, 694), (130, 248), ('spider-alt', NIGHT)), 'basilisk': ((600, 533), (260, 248), ('snake', FOREST)),
    'beran': ((750, 533), (520, 124), ('spiked-dragon-head', STORM)), 'crystal': ((450, 533), (390, 248), ('gems', FROST)),
    'demon': ((150, 533), (520, 248), ('daemon-skull', BLOOD)), 'devil': ((0, 694), (0, 0), ('evil-tower', BLOOD)),
    'green_lion': ((300, 694), (390, 0), ('lion', FOREST)), 'hydra': ((600, 694), (130, 0), ('hydra', FROST)),
    'jotun': ((750, 694), (650, 0), ('ice-golem', FROST)), 'meley': ((0, 533), (130, 124), ('dragon-head', BLOOD)),
    'mushroom': ((150, 694), (0, 124), ('super-mushroom', EMBER)), 'nemere': ((300, 533), (260, 0), ('ice-bolt', FROST)),
    'orc': ((0, 372), (260, 124), ('orc-head', FOREST)), 'razador': ((600, 372), (520, 0), ('burning-meteor', EMBER)),
    'sahmeran': ((300, 372), (390, 124), ('snake', DAWN)), 'trex': ((750, 372), (650, 248), ('dinosaur-rex', FOREST)),
    'vespik': ((450, 372), (650, 124), ('wasp-sting', DAWN)), 'viserion': ((150, 372), (0, 248), ('dragon-head', FROST))}


def timer_board(drawing, look):
    """150 x 161: the dungeon's sign in a ring, and a plate below for floor and time."""
    c = Canvas(150, 161)
    c.ball(75, 66, 64).fill((INK, 0.85)).ball(75, 66, 61).line(down(0, 130, GOLD_LIGHT, GOLD, GOLD_DEEP), 3)
    c.ball(75, 66, 57).fill(round_glow(62, 48, 90, mix(look[0], '#ffffff', 0.15), look[0], mix(look[0], INK, 0.8)))
    c.paste(sign(drawing, 76, (look[1], 0.85)), 37, 24)
    c.box(18, 112, 114, 44, 4).fill((GROUND, 0.95)).edge(18, 112, 114, 44, 4, GOLD_DEEP)
    return c


def timer_face(light):
    """130 x 124: a bright rim that empties as the time runs out."""
    return Canvas(130, 124).ball(65, 62, 57).line((light, 0.9), 6)


def timer_atlas():
    c = Canvas(900, 855)
    for place, face_place, (drawing, look) in TIMERS.values():
        c.paste(timer_board(drawing, look), *place).paste(timer_face(look[1]), *face_place)
    return c


TRIALS = ('demon_tower', 'baroness', 'beran', 'azrael', 'razador', 'nemere', 'hidra', 'meley', 'wukongdg', 'piramide')


def trial_picture(name):
    """A view of the place, framed in gold."""
    c = background(f'trials/{name}', 1.05, bloom=0.35, colour=1.08).smaller(2)
    return c.edge(0, 0, c.width, c.height, 0, INK).edge(1, 1, c.width - 2, c.height - 2, 0, GOLD)


CARD_STATES = {'available': SUCCESS, 'closed': WARNING, 're_enter': GOLD_LIGHT}


def dungeon_card(light, width=293, height=134):
    """Leather with a band for the place's name."""
    c = well(width, height, depth=0.8)
    c.box(1, 1, width - 2, 24).fill(down(1, 25, mix(light, INK, 0.58), mix(light, INK, 0.80)))
    return c.box(1, 25, width - 2, 1).fill(GOLD)


def check_box(checked, side=18):
    c = Canvas(side, side).paste(well(side, side))
    c.edge(0, 0, side, side, 2, GOLD_DEEP)
    return c.paste(sign('check', side * 4, GOLD_LIGHT).smaller(4), 0, 0) if checked else c


def dungeon_files():
    yield 'timer', timer_atlas()
    yield 'game/dungeontimer/fenrir_back', timer_board('wolf-head', STEEL)
    yield 'game/dungeontimer/fenrir_timer', timer_face(STEEL[1])
    for name in TRIALS:
        yield f'game/track/avatar/{name}', trial_picture(name)
    track = 'game/track/orvudesign'
    yield f'{track}/bg', well(612, 470, depth=0.6)
    for name, drawing, width, height in (('dungeon', 'dungeon-gate', 40, 32), ('open_shop', 'shop', 40, 32),
                                         ('button', 'portal', 60, 24)):
        for state in range(3):
            yield f'{track}/{name}_{state}', sign_button(drawing, width, height, state)
    yield f'{track}/checkbox', check_box(False)
    yield f'{track}/checked', check_box(True)
    for state, light in CARD_STATES.items():
        yield f'{track}/dungeon_{state}', dungeon_card(light)


# ---------------------------------------------------------------- the player's character

STRENGTHS = (('lion', HEALTH), ('wingfoot', '#4f9a3c'), ('heart-plus', EXPERIENCE), ('spell-book', MAGIC))
IN_FIGHTS = 'crossed-swords', 'checked-shield', 'burning-meteor', 'magic-shield', 'whirlwind', 'boot-stomp', 'hourglass'


def gem(drawing, colour, size=56):
    """A sign cut into a round stone that brass holds."""
    c, m = Canvas(size, size), size / 2
    c.ball(m, m + 1, m - 1).fill((INK, 0.8))
    c.ball(m, m, m - 2).fill(down(2, size - 2, GOLD_LIGHT, GOLD, GOLD_DEEP))
    c.ball(m, m, m - 5).fill(INK)
    c.ball(m, m, m - 6).fill(round_glow(m, size * 0.3, size * 0.62, mix(colour, '#ffffff', 0.25), colour, mix(colour, INK, 0.72)))
    side = size * 0.60
    c.paste(sign(drawing, 96, (INK, 0.7)), m - side / 2, m - side / 2 + 2, side, side)
    return c.paste(sign(drawing, 96, '#fff3d0'), m - side / 2, m - side / 2, side, side)


def character_files():
    """The gems lie above, the small signs and a coin below, all at twice their size."""
    c = Canvas(256, 88)
    for i, (drawing, colour) in enumerate(STRENGTHS):
        c.paste(gem(drawing, colour), i * 56, 0)
    for i, drawing in enumerate(IN_FIGHTS):
        c.paste(sign(drawing, 28, (INK, 0.8)), i * 32 + 2, 60).paste(sign(drawing, 28, GOLD), i * 32 + 2, 58)
    yield 'game/windows/character_signs', c.paste(coin(28), len(IN_FIGHTS) * 32 + 2, 58)


# ---------------------------------------------------------------- the game of cards

def card(number=None, finished=False):
    """44 x 58; without a number it lies on its face."""
    c = Canvas(176, 232)
    paper = ('#efe0bd', '#cdb483') if number and not finished else ('#8f8372', '#6b6154') if number else ('#6e211b', '#3d100d')
    c.box(2, 2, 172, 228, 14).fill(down(0, 232, *paper), keep=True).line(INK, 5)
    c.edge(14, 14, 148, 204, 8, ('#6e211b' if number else GOLD, 0.9), 4)
    if not number:
        c.diamond(88, 116, 52).line(GOLD, 5)
        return c.diamond(88, 116, 22).fill(GOLD_LIGHT).smaller(4)
    c.text(str(number), 0, 58, 176, 116, size=116, paint='#4a1511', face=TITLE_FACE, bold=True, align='centre')
    return c.smaller(4)


def card_frame(light):
    return Canvas(60, 74).box(0, 0, 60, 74, 5).fill((INK, 0.7)).edge(0, 0, 60, 74, 5, light, 3)


def card_files():
    folder = 'minigame/catchking'
    yield f'{folder}/bg', well(250, 320)
    yield f'{folder}/card_number_k', card()
    for number in range(1, 7):
        yield f'{folder}/card_number_{number}', card(number)
        yield f'{folder}/end_card_number_{number}', card(number, finished=True)
    cover = Canvas(44, 58).box(0, 0, 44, 58, 4).fill((GOLD_LIGHT, 0.35))
    yield f'{folder}/card_cover_bingo', cover.edge(0, 0, 44, 58, 4, GOLD_LIGHT, 2)
    yield f'{folder}/card_bg_gold', card_frame(GOLD)
    yield f'{folder}/card_bg_silver', card_frame('#a9adb8')


# ---------------------------------------------------------------- the skies of the settings

SKIES = ('village', 'login', 'dawn', 'kestiv', 'winter', 'woods', 'vorhana', 'select', 'ovrin', 'moon', 'camp', 'login')


def sky_picture(view, state, width=84, height=52):
    """A little window into the view: dim at rest, bright under the pointer, framed in gold when chosen."""
    render = load(os.path.join(RENDERS, f'{view}.png'))
    c = Canvas(width, height).paste(render.part(render.width * .15, 0, render.width * .7, render.height * .77), 0, 0, width, height)
    if state == 0:
        c.box(0, 0, width, height).fill((INK, 0.28))
    return c.edge(0, 0, width, height, 0, INK).edge(1, 1, width - 2, height - 2, 0, GOLD_LIGHT if state == 2 else GOLD_DEEP,
                                                    2 if state == 2 else 1)


def settings_files():
    folder = 'game/gameoption'
    for number, view in enumerate(SKIES, 1):
        for state, ending in enumerate(('_d', '', '_o') if number < 5 else ('d', '', 'o')):
            yield f'{folder}/sky{number}{ending}', sky_picture(view, state)
    for state in range(3):
        yield f'{folder}/check_{state}', check_box(state == 2)


def side_window_files():
    for files in (storage_files, task_files, trade_files, duel_files, war_files, dungeon_files, character_files, card_files,
                  settings_files):
        yield from files()
