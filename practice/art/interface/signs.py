"""Small signs in one paint: sign('horse-head', 32, GOLD) is a canvas with a horse's head.

The few that must stay sharp at ten pixels are drawn here. All others are silhouettes from silhouettes.json; who drew them
stands in practice/CREDITS.md."""
import json
import os

import gi

gi.require_version('Rsvg', '2.0')
from gi.repository import Rsvg                                 # noqa: E402

from draw import Canvas                                        # noqa: E402
from style import GOLD_DIM, HERE                                     # noqa: E402

with open(os.path.join(HERE, 'silhouettes.json')) as file:
    SILHOUETTES = json.load(file)


def arrow(turn):
    return lambda c, paint: c.lines((11 + 4 * turn, 11), (11 - 3 * turn, 4.5), (11 - 3 * turn, 17.5)).fill(paint)


def arrow_to_end(turn):
    def draw(c, paint):
        arrow(turn)(c, paint)
        c.box(11 + 5.5 * turn - 1.2, 4.5, 2.4, 13).fill(paint)
    return draw


def check(c, paint):
    c.lines((4.5, 11.5), (9, 16.5), (17.5, 5.5), closed=False).line(paint, 2.8)


def cross(c, paint):
    c.lines((6, 6), (16, 16), closed=False).line(paint, 2.6)
    c.lines((16, 6), (6, 16), closed=False).line(paint, 2.6)


def user(c, paint):
    c.ball(11, 7, 3.9).fill(paint)
    c.arc(11, 20, 7.6, 180, 360).fill(paint)


def plus(c, paint):
    c.box(4, 9.4, 14, 3.2).fill(paint)
    c.box(9.4, 4, 3.2, 14).fill(paint)


def minus(c, paint):
    c.box(4, 9.4, 14, 3.2).fill(paint)


def dots(c, paint):
    for x in (5, 11, 17):
        c.ball(x, 11, 2.1).fill(paint)


# On a square of 22 units
DRAWN = {'left': arrow(-1), 'right': arrow(1), 'first': arrow_to_end(-1), 'last': arrow_to_end(1),
         'check': check, 'cross': cross, 'plus': plus, 'minus': minus, 'dots': dots, 'user': user}


def sign(name, size, paint=GOLD_DIM):
    if name in DRAWN:
        c = Canvas(size, size)
        c.pen.scale(size / 22, size / 22)
        DRAWN[name](c, paint)
        return c
    shape, c = Canvas(size, size), Canvas(size, size)
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">{SILHOUETTES[name]}</svg>'
    place = Rsvg.Rectangle()
    place.x = place.y = 0
    place.width = place.height = size
    Rsvg.Handle.new_from_data(svg.encode()).render_document(shape.pen, place)
    c.choose(paint)
    c.pen.mask_surface(shape.surface)
    return c
