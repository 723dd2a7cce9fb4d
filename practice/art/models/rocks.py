"""Rocks: cut from a ball by planes, with moss, snow or sand where they lie flat."""
import math

import numpy as np

from glb import Glb
from paints import noise, over, smooth
from pieces import Model, Piece
from rig import unit

GREY, RED = (.60, .57, .53), (.74, .49, .33)
MOSS, SNOW, SAND = (.38, .45, .20), (.94, .96, 1.0), (.86, .69, .46)


def rock(seed, size, flat=.72, made_of=GREY, under=MOSS):
    luck = np.random.RandomState(seed)
    cuts = [(unit(luck.normal(0, 1, 3) * (1, 1, .7)), luck.uniform(.62, .90)) for _ in range(13)]
    rows = []
    for height in np.sin(np.linspace(-.7, math.pi / 2, 11)):
        angles = np.radians(90 + 360 * np.arange(19) / 18)
        flat_part = math.sqrt(max(1e-8, 1 - min(1, abs(height)) ** 2))
        ways = np.stack([np.cos(angles) * flat_part, np.sin(angles) * flat_part, np.full(19, height)], -1)
        reach = np.min([far / np.maximum(ways @ cut, 1e-3) for cut, far in cuts] + [np.full(19, 1.05)], 0)
        rows.append(ways * reach[:, None] * np.array((1, .8, flat)) * size)
    rows = np.array(rows)
    rows[:, -1] = rows[:, 0]

    def paint(c):
        rough = .5 * noise(c.place / size, 3.2, seed) + .5 * noise(c.place / size, 9, seed + 1)
        fine = noise(c.place / size, 26, seed + 2)
        stone = np.array(made_of) * (.66 + .50 * rough + .18 * fine)[..., None]
        stone = over(stone, .5 * smooth(.60, .72, noise(c.place / size * (1, 1, 2.5), 4, seed + 3)), (.44, .41, .40))
        return over(stone, .8 * smooth(.62, .88, c.normal[..., 2] + .6 * (rough - .5) + .3 * (fine - .5)), under)
    return Model([Piece(rows, paint)]), size


ROCKS = {
    'rock': lambda: rock(3, .95),
    'boulder': lambda: rock(8, 2.2, .85),
    'snowy_boulder': lambda: rock(14, 1.9, .8, under=SNOW),
    'red_boulder': lambda: rock(21, 1.9, .9, RED, SAND),
}


def save_rock(name, path):
    model, size = ROCKS[name]()
    file = Glb()
    texture = file.texture(model.paint(256, grain=.12 * size, reach=.5 * size), 82)
    file.mesh('rock', model.surface(), file.material('rock', texture))
    file.save(path)
