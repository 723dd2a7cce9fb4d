"""Where people talk to the player: the board with its corners, the paper of letters, and faces beside what they say."""
import os

import numpy as np

from draw import Canvas, across, down, drawn_by_client, from_pixels, mix, round_glow
from signs import sign
from style import *

PAPER, PAPER_SHADE, SEAL = '#dcc79c', '#a5854f', '#8a2a22'


def talk_board(size=48):
    """Half see-through, so that the world stays near; framed in gold with a small leaf in each corner. Cut 16 on all sides."""
    large = size * 4
    c = Canvas(large, large)
    c.pen.scale(4, 4)
    c.box(0, 0, size, size, 5).fill((INK, 0.55))
    c.box(1, 1, size - 2, size - 2, 4).fill((mix(GROUND, INK, 0.35), 0.80))
    c.box(1.5, 1.5, size - 3, size - 3, 4).line(GOLD_DEEP, 1)
    c.box(2.5, 2.5, size - 5, size - 5, 3).line((GOLD, 0.85), 0.8)
    c.notched_box(5.5, 5.5, size - 11, size - 11, 6).line((GOLD, 0.38), 0.7)
    for x in (6.2, size - 6.2):
        for y in (6.2, size - 6.2):
            c.diamond(x, y, 3.4).fill(INK)
            c.diamond(x, y, 2.5).fill(GOLD_LIGHT)
    return c.smaller(4)


def letter(width=256, height=333):
    """A sheet of old paper. Text begins 120 pixels down; above it a wreath and a seal say who writes."""
    c = Canvas(width, height)
    edge = 7
    shadow = Canvas(width, height)
    shadow.box(edge, edge + 2, width - 2 * edge, height - 2 * edge, 4).fill((INK, 0.75))
    c.paste(shadow.blurred(3))
    sheet = Canvas(width, height)
    sheet.box(edge, edge - 1, width - 2 * edge, height - 2 * edge, 3).fill(
        down(0, height, mix(PAPER, '#ffffff', 0.14), PAPER, mix(PAPER, PAPER_SHADE, 0.35)))
    sheet.box(edge, edge - 1, width - 2 * edge, height - 2 * edge, 3).fill(
        round_glow(width / 2, height * .45, height * .62, (0, (PAPER_SHADE, 0)), (0.72, (PAPER_SHADE, 0)), (1, (PAPER_SHADE, 0.6))))
    for y in (height * .36, height * .68):                     # where it was folded
        sheet.box(edge, y, width - 2 * edge, 1).fill((PAPER_SHADE, 0.45))
        sheet.box(edge, y + 1, width - 2 * edge, 1).fill(('#ffffff', 0.25))
    c.paste(sheet)
    c.edge(edge + 4, edge + 3, width - 2 * edge - 8, height - 2 * edge - 8, 2, ('#7a5a2c', 0.5))
    middle = width / 2
    laurel = sign('laurel-crown', 76, ('#6a4a22', 0.85))
    c.paste(laurel, middle - 38, 24)
    c.ball(middle, 62, 15).fill((INK, 0.35))
    c.ball(middle, 60.5, 14.5).fill(round_glow(middle - 5, 55, 24, mix(SEAL, '#ffffff', 0.35), SEAL, mix(SEAL, INK, 0.5)))
    c.ball(middle, 60.5, 10.5).line((mix(SEAL, INK, 0.55), 0.9), 1)
    c.paste(sign('high-five', 60, mix(SEAL, '#ffd9b0', 0.55)).smaller(4), middle - 7.5, 53)
    c.box(40, 108, width - 80, 1).fill(across(40, width - 40, ('#6a4a22', 0), ('#6a4a22', 0.8), ('#6a4a22', 0)))
    return c


def applause(width=220, height=37):
    """Shown for a moment when a song has ended."""
    c = Canvas(width * 4, height * 4)
    c.pen.scale(4, 4)
    y, middle = height / 2, width / 2
    for side in (-1, 1):
        far = middle + side * (middle - 4)
        near = middle + side * 24
        c.box(min(far, near), y - 0.5, abs(far - near), 1).fill(across(far, near, (GOLD, 0), GOLD_LIGHT))
        c.diamond(middle + side * 30, y, 3).fill(GOLD_LIGHT)
        c.diamond(middle + side * 44, y, 2).fill(GOLD)
    c = c.smaller(4)
    glow = sign('music-spell', 32, GOLD_LIGHT)
    c.paste(glow.blurred(3), middle - 16, 2, opacity=0.7)
    return c.paste(glow, middle - 16, 2)


def portrait(name, width=320, height=360):
    """The client shows it at the left of the board, on small screens only its right half: so it stands there, and fades out where
    the body ends."""
    figure = drawn_by_client(os.path.join(RENDERS, 'portraits', f'{name}.png'))
    c = Canvas(width, height)
    tall = height * 0.86
    wide = tall * figure.width / figure.height
    shape = Canvas(width, height).paste(figure, width * 0.70 - wide / 2, height - tall, wide, tall)
    dark = shape.tinted(0, 0, 0)
    c.paste(dark.blurred(5), 0, 2, opacity=0.6).paste(shape)
    faded = c.pixels()
    rows = np.clip((height - np.arange(height)) / (height * 0.16), 0, 1)
    columns = np.clip((width - np.arange(width)) / 24, 0, 1)
    faded[..., 3] *= rows[:, None] * columns[None, :]
    return from_pixels(faded)


def quest_files():
    yield 'mobile/thinboard_9slice', talk_board()
    yield 'game/questboard/letter', letter()
    yield 'game/questboard/applause', applause()
    for name in ('hen_keeper', 'fisherman', 'minstrel'):
        yield f'game/questboard/{name}', portrait(name)
