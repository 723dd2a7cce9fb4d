"""The map on which a kingdom is chosen: an old parchment with three countries.

The screen lays each country over the map in its own colour, and asks its opacity where the player has pressed."""
import numpy as np

from draw import Canvas, from_pixels, mix
from emblems import kingdom_flag
from frames import tiled_noise
from signs import sign
from style import *

WIDTH, HEIGHT = 495, 357
COUNTRIES = {                             # where the picture lies on the map, its size, where its small flag lies
    'a': ((43, 201), (250, 140), (167, 235)),
    'b': ((17, 16), (215, 165), (70, 42)),
    'c': ((314, 33), (165, 240), (357, 78)),
}
MIDDLES = {'a': (168, 272, 118, 60), 'b': (126, 98, 91, 74), 'c': (401, 150, 66, 98)}         # x, y and how far the land reaches
SHORE = np.array([0.30, 0.19, 0.10])


def land(letter):
    """How far inside its coast each point of the map lies, above 0 on land."""
    x, y = np.meshgrid(np.arange(WIDTH), np.arange(HEIGHT))
    middle_x, middle_y, wide, high = MIDDLES[letter]
    bays = tiled_noise(512, seed=ord(letter), details=((0.012, 1.0), (0.05, 0.22)))[:HEIGHT, :WIDTH]
    away = np.hypot((x - middle_x) / wide, (y - middle_y) / high)
    return np.minimum(1 - away + 0.14 * bays, 1.16 - away)     # no islets far out, where the country's picture has ended


def soft(values, width):
    return np.clip(values / width + 0.5, 0, 1)


def atlas():
    """Sea and land as ink on parchment, with mountains, woods and a compass."""
    grain = tiled_noise(512, seed=5)[:HEIGHT, :WIDTH]
    paper = np.array([0.80, 0.68, 0.47]) * (1 + 0.045 * grain)[..., None]
    inside = np.max([land(letter) for letter in COUNTRIES], axis=0)
    sea = paper * np.array([0.40, 0.60, 0.96])
    rings = 0.10 * (np.sin(inside * 95) > 0.55) * np.clip(1 + inside * 4.5, 0, 1) * (inside < 0)       # lines along the coast
    pixels = np.where((inside > 0)[..., None], paper, sea * (1 - rings)[..., None])
    coast = np.exp(-(inside / 0.012) ** 2)[..., None]
    pixels = pixels * (1 - coast) + SHORE * coast
    x, y = np.meshgrid(np.linspace(-1, 1, WIDTH), np.linspace(-1, 1, HEIGHT))
    pixels *= (1 - 0.42 * np.clip(np.maximum(abs(x), abs(y)) ** 6, 0, 1))[..., None]
    c = from_pixels(np.dstack([pixels, np.ones((HEIGHT, WIDTH))]))
    ink = ('#4d3119', 0.75)
    for drawing, size, places in (
            ('peaks', 30, ((110, 285), (134, 296), (205, 262), (228, 280), (90, 262))),
            ('pine-tree', 17, ((70, 120), (82, 128), (96, 118), (150, 70), (164, 78), (385, 190), (398, 200), (412, 188),
                               (400, 96), (415, 104))),
            ('wheat', 17, ((130, 118), (146, 126), (118, 136))),
            ('elven-castle', 26, ((160, 292), (112, 88), (386, 140))),
            ('caravel', 30, ((262, 178), (285, 60))),
            ('compass', 52, ((288, 288),))):
        for px, py in places:
            c.paste(sign(drawing, size * 2, ink), px, py, size, size)
    c.edge(0, 0, WIDTH, HEIGHT, 0, INK, 2).edge(4, 4, WIDTH - 8, HEIGHT - 8, 0, GOLD_DEEP, 2)
    return c.edge(8, 8, WIDTH - 16, HEIGHT - 16, 0, ('#4d3119', 0.5))


def territory(letter):
    """The country in its colour: strong along the border and clear within."""
    (x, y), (width, height), _ = COUNTRIES[letter]
    inside = land(letter)[y:y + height, x:x + width]
    cloth = np.array([int(KINGDOMS[letter][0][i:i + 2], 16) / 255 for i in (1, 3, 5)])
    border = np.exp(-(np.maximum(inside, 0) / 0.09) ** 2)
    pixels = cloth * (0.95 + 0.5 * np.exp(-((inside - 0.015) / 0.012) ** 2))[..., None]
    return from_pixels(np.dstack([pixels, soft(inside, 0.02) * (0.42 + 0.45 * border)]))


def territory_flag(letter, width=52, height=58):
    """A small banner on a pole."""
    c = Canvas(width * 4, height * 4)
    c.box(20, 8, 10, 216, 5).fill(mix(GOLD_DEEP, INK, 0.3)).box(22, 8, 4, 216, 2).fill(GOLD)
    c.ball(25, 10, 10).fill(GOLD_LIGHT)
    c.paste(kingdom_flag(letter), 30, 20, 172, 104)
    return c.smaller(4)
