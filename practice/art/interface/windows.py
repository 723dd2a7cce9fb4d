"""The skin of the windows in the game: boards, bars, and the atlases from which they cut their buttons."""
from draw import Canvas, down
from frames import (brass_frame, classic_button, close_button, gauge_fill, gauge_slot, inlaid_bar, item_slot,
                    sign_button, thin_board, title_bar, value_field, walnut, well)
from signs import sign
from style import *

# ---------------------------------------------------------------- public.png

# Fields as (x, y, width), and buttons by their width: where they lie at rest, under the pointer and held down
FIELDS = (121, 232, 39), (196, 163, 52), (60, 232, 61), (106, 163, 90), (130, 124, 115), (0, 106, 220), (30, 124, 100)
BUTTONS = {43: ((210, 181), (192, 348), (0, 380)), 61: ((194, 142), (88, 181), (149, 181)), 88: ((155, 0), (106, 142), (0, 181))}


def public_atlas():
    c = Canvas(256, 448)
    for x, y, width in FIELDS:
        c.paste(value_field(width), x, y)
    for width, places in BUTTONS.items():
        for state, place in enumerate(places):
            c.paste(classic_button(width, 21, state), *place)
    c.paste(item_slot(32), 0, 348)
    c.paste(sign('check', 64, GOLD_LIGHT).smaller(4), 224, 106)
    for state in range(3):
        c.paste(close_button(state), 25 + 15 * state, 425)
    return c


# ---------------------------------------------------------------- windows.png

PARTY_ROLES = {'user': ((244, 295), (266, 295), (288, 295)), 'crown': ((178, 295), (200, 295), (222, 295)),
               'crossed-swords': ((266, 259), (288, 259), (310, 259)), 'battle-axe': ((332, 259), (354, 259), (376, 259)),
               'checked-shield': ((376, 295), (398, 295), (420, 295)), 'stone-wall': ((464, 259), (486, 259), (156, 295)),
               'healing': ((398, 259), (420, 259), (442, 259)), 'star-swirl': ((310, 295), (332, 295), (354, 295)),
               'exit-door': ((485, 73), (156, 259), (178, 259))}
WINDOW_BUTTONS = (                        # sign, width, height, places: at rest, under the pointer, held down, switched off
    *((drawing, 22, 36, places) for drawing, places in PARTY_ROLES.items()),
    ('right', 111, 20, ((391, 20), (227, 53), (338, 53))),
    ('left', 111, 20, ((280, 0), (391, 0), (280, 20))),
    ('heart-plus', 32, 32, ((476, 195), (156, 227), (188, 227))),
    ('broken-heart', 32, 32, ((284, 195), (316, 195), (348, 195))),
    ('exit-door', 32, 32, ((380, 195), (412, 195), (444, 195))),
    ('plus', 21, 18, ((420, 227), (441, 227), (462, 227), (483, 227))),
    ('chat-bubble', 21, 18, ((340, 340), (361, 340), (382, 340), (403, 340))),
    ('minus', 21, 18, ((4, 340), (25, 340), (46, 340), (67, 340))),
    ('flying-flag', 21, 18, ((88, 340), (109, 340), (130, 340), (151, 340))),
    ('plus', 13, 13, ((495, 135), (482, 135), (469, 135))),
    (None, 32, 19, ((324, 227), (356, 227), (388, 227))),      # page tabs of the bag
)
PARTY_BONUSES = {'star-swirl': (244, 246), 'crossed-swords': (220, 246), 'checked-shield': (232, 246), 'battle-axe': (292, 246),
                 'stone-wall': (280, 246), 'plus': (256, 246), 'sun': (268, 246)}
STATES = {(359, 135): SUCCESS, (344, 135): TEXT_DIM, (329, 135): '#8fb4e8'}                    # online, offline, on a phone


def windows_atlas():
    c = Canvas(512, 364)
    for drawing, width, height, places in WINDOW_BUTTONS:
        for state, place in enumerate(places):
            c.paste(sign_button(drawing, width, height, state), *place)
    for drawing, place in PARTY_BONUSES.items():
        c.paste(sign(drawing, 48, GOLD_LIGHT).smaller(4), *place)
    for (x, y), light in STATES.items():
        c.ball(x + 7.5, y + 8, 5.5).fill(INK).ball(x + 7.5, y + 8, 4.2).fill(light)
        c.ball(x + 6.3, y + 6.6, 1.2).fill(('#ffffff', 0.6))
    c.paste(sign_button('minus', 15, 15, 0), 389, 135).paste(sign_button('plus', 15, 15, 0), 374, 135)
    return c.paste(coin(16), 313, 135)


def coin(size):
    c = Canvas(size * 4, size * 4)
    m = size * 2
    c.ball(m, m, m - 2).fill(INK).ball(m, m, m - 5).fill(GOLD_DEEP).ball(m, m - 1.5, m - 7).fill(GOLD)
    c.ball(m, m - 1, m - 14).line(GOLD_LIGHT, 3)
    return c.diamond(m, m - 1, m * .32).fill(GOLD_LIGHT).smaller(4)


# ---------------------------------------------------------------- guild.png, chattingoption.png, public_intro_multi.png

def guild_atlas():
    c = Canvas(192, 32)
    c.paste(well(180, 13), 0, 0)
    for state in range(3):
        c.paste(sign_button('clockwise-rotation', 20, 18, state), 20 * state, 13)
    return c.box(180, 0, 3, 10).fill(GOLD)


def check_field():
    return Canvas(256, 256).paste(value_field(27), 141, 161)


def refine_atlas():
    c = Canvas(512, 512)
    for drawing, x, y, width in (('first', 486, 338, 13), ('left', 502, 338, 10), ('right', 486, 324, 10), ('last', 499, 324, 13)):
        c.paste(sign(drawing, 88, GOLD), x + (width - 10) / 2, y, 10, 10)
    return c.paste(value_field(32, 16), 420, 450)


# ---------------------------------------------------------------- frames of private shops

SHOP_FRAMES = {'fire': ('wildfires', '#ff9a4a', '#4a1408'), 'ice': ('gems', '#a8dcff', '#12304a'),
               'paper': ('quill', '#f0d9a0', '#4a3418'), 'ribon': ('charm', '#ff9cc4', '#4a1230'),
               'wing': ('angel-wings', '#f4eedd', '#34302a')}
SHOP_FRAME_PARTS = {'left_top': (0, 0, 48, 32), 'left_bottom': (0, 32, 48, 16), 'right_top': (80, 0, 68, 32),
                    'right_bottom': (80, 32, 68, 16), 'left': (12, 16, 16, 16), 'right': (94, 16, 16, 16),
                    'top': (48, 0, 32, 32), 'bottom': (48, 32, 32, 16)}
THIN_BOARD_PARTS = {'corner_lefttop': (0, 0), 'corner_leftbottom': (0, 32), 'corner_righttop': (32, 0),
                    'corner_rightbottom': (32, 32), 'line_left': (0, 16), 'line_right': (32, 16), 'line_top': (16, 0),
                    'line_bottom': (16, 32)}


def shop_frame(drawing, light, ground):
    """A plate with an emblem at its right end; the middle is repeated for longer titles, which lie a little to the left."""
    c = Canvas(148, 48)
    left, top, width, height = 8, 14, 112, 30
    c.box(left, top, width, height, 5).fill(down(top, top + height, (ground, .94), (INK, .88)))
    c.edge(left, top, width, height, 5, INK)
    c.edge(left + 1, top + 1, width - 2, height - 2, 4, light, 2)
    c.edge(left + 4, top + 4, width - 8, height - 8, 2, (light, .3))
    c.diamond(left + 1, top + height / 2, 7).fill(INK).diamond(left + 1, top + height / 2, 5).fill(light)
    c.ball(118, 25, 22).fill(INK).ball(118, 25, 20.5).fill(light).ball(118, 25, 18.5).fill(down(6, 44, ground, INK))
    return c.paste(sign(drawing, 120, light).smaller(4), 103, 10)


def shop_frame_files():
    for style, look in SHOP_FRAMES.items():
        for part, place in SHOP_FRAME_PARTS.items():
            yield f'pattern/myshop/{style}/p_{style}_{part}', shop_frame(*look).part(*place)
    for part, place in THIN_BOARD_PARTS.items():
        yield f'pattern/thinboard_{part}', thin_board(48).part(*place, 16, 16)


# ---------------------------------------------------------------- files

BOARD_PARTS = {                           # of a board 128 on a side: name in pattern/, name in public/board_back/, place
    'corner_lefttop': ('mainboxlefttop', 0, 0), 'corner_righttop': ('mainboxrighttop', 96, 0),
    'corner_leftbottom': ('mainboxleftbottom', 0, 96), 'corner_rightbottom': ('mainboxrightbottom', 96, 96),
    'line_left': ('leftcenterimg', 0, 48), 'line_right': ('rightcenterimg', 96, 48), 'line_top': ('topcenterimg', 48, 0),
    'line_bottom': ('bottomcenterimg', 48, 96)}


def window_files():
    frame = brass_frame(128, 128)                              # lies over the wood
    yield 'pattern/board_base', walnut()
    for name, (back_name, x, y) in BOARD_PARTS.items():
        yield f'pattern/board_{name}', frame.part(x, y, 32, 32)
        yield f'public/board_back/boardback_{back_name}', frame.part(x, y, 32, 32)
    yield 'public/board_back/boardback_centerimg', brass_frame(96, 96, walnut())
    for end in ('left', 'center', 'right'):
        yield f'pattern/titlebar_{end}', title_bar(end)
        yield f'pattern/horizontalbar_{end}', inlaid_bar(end)
        yield f'pattern/gauge_slot_{end}', gauge_slot(end, knob=12)
    yield 'pattern/gauge_red', gauge_fill(HEALTH, 64, 14, frame=1)
    yield 'pattern/spgauge/01', gauge_fill(MAGIC, 64, 9)
    yield 'public', public_atlas()
    yield 'windows', windows_atlas()
    yield 'guild', guild_atlas()
    yield 'chattingoption', check_field()
    yield 'public_intro_multi', refine_atlas()
    yield 'public/parameter_slot_05', item_slot(40)
    for state in range(3):
        yield f'public/small_button_0{state + 1}', classic_button(43, 21, state)
        yield f'public/large_button_0{state + 1}', classic_button(88, 21, state)
        yield f'ishop/close_{state}', close_button(state)
    yield from shop_frame_files()
