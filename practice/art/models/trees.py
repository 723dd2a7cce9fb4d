"""Trees, bushes and rocks.

A tree is written twice: as a model, and in the client's own form for trees, in which leaves are cards that turn to the eye."""
import math
import struct
from dataclasses import dataclass

import numpy as np
from PIL import Image

from glb import FLOAT, Glb
from paints import noise, over, smooth
from pieces import Model, Piece, Surface, ended, tube
from rig import unit


# ---------------------------------------------------------------- pictures

def bark(colour, stripes=0.0, seed=3):
    """Repeats both ways."""
    size = 128
    y, x = np.mgrid[0:size, 0:size] / size
    place = np.stack([np.cos(x * 2 * np.pi) * 1.6, np.sin(x * 2 * np.pi) * 1.6, np.cos(y * 2 * np.pi) * .8], -1)
    rough = .5 * noise(place, 2.4, seed) + .5 * noise(place * (1, 1, .4), 6.5, seed + 1)
    picture = np.array(colour) * (.58 + .80 * rough)[..., None]
    marks = smooth(.66, .74, noise(np.stack([np.cos(x * 2 * np.pi), np.sin(x * 2 * np.pi), np.sin(y * 2 * np.pi) * 5], -1), 1.5, seed + 5))
    return over(picture, marks * stripes, (.18, .16, .16))


def leaf_spray(dark, light, leaves, long, slim=.46, seed=5, hang=0.0):
    """Leaves on a transparent ground, drawn from the back to the front: dark first, light last."""
    size = 256
    luck = np.random.RandomState(seed)
    y, x = np.mgrid[0:size, 0:size] / size
    picture = np.zeros((size, size, 4)) + (*((np.array(dark) + light) / 2), 0)
    for i in range(leaves):
        near = i / leaves
        angle, reach = luck.rand() * math.tau, .37 * math.sqrt(luck.rand()) * (1.02 - .25 * near)
        middle = .5 + math.cos(angle) * reach, .5 + math.sin(angle) * reach
        way = angle + luck.uniform(-.7, .7) if not hang else -math.pi / 2 + luck.uniform(-hang, hang)
        reach = long * luck.uniform(.8, 1.2)
        along = ((x - middle[0]) * math.cos(way) + (y - middle[1]) * math.sin(way)) / reach
        across = (y - middle[1]) * math.cos(way) - (x - middle[0]) * math.sin(way)
        half = reach * slim * np.clip(1 - along * along, 0, 1) ** .75 * (1 - .25 * along)
        inside = (abs(along) < 1) & (abs(across) < half)
        colour = (np.array(dark) * (1 - near) + np.array(light) * near) * luck.uniform(.86, 1.14)
        shade = np.where(across > 0, 1.0, .82) * np.where(abs(across) < .004, 1.2, 1) * (.86 + .18 * along)
        picture[inside, :3] = (colour * shade[..., None])[inside]
        picture[inside, 3] = 1
    return picture


# ---------------------------------------------------------------- growing

@dataclass(frozen=True)
class Kind:
    trunk: list                           # (place, radius), from the root up
    crown: list                           # balls of leaves: (middle, radius)
    bark: np.ndarray
    leaves: np.ndarray
    cards: int = 130
    size: float = .62                     # of a card: half its width
    branches: bool = True
    flat: float = 1.0                     # squeezes the balls


@dataclass
class Card:
    middle: np.ndarray
    normal: np.ndarray
    corners: list                         # in space
    light: float


def grown(kind, seed=3):
    """The wood as pieces, and the cards of its leaves."""
    luck = np.random.RandomState(seed)
    rough = lambda ring, i, angles: ring + np.stack([np.cos(angles), np.sin(angles), 0 * angles], -1) \
        * ((.26, .10, .02)[i] * kind.trunk[0][1] * np.cos(angles * 5)[:, None] if i < 3 else 0)
    wood = [tube([(place, radius) for place, radius in kind.trunk], None, sides=9, warp=rough)]
    top = np.array(kind.trunk[-1][0], float)
    if kind.branches:
        for middle, radius in kind.crown[1:]:
            middle = np.array(middle, float)
            start = np.array([np.interp(middle[2] - .95 * np.hypot(*middle[:2]) - .35, [p[2] for p, _ in kind.trunk], [p[k] for p, _ in kind.trunk]) for k in range(3)])
            thick = np.interp(start[2], [p[2] for p, _ in kind.trunk], [r for _, r in kind.trunk]) * .55
            wood.append(tube([(start, thick), (start * .5 + middle * .5 + (0, 0, -.12), thick * .7), (middle, thick * .2)], None, sides=6))
    balls = [(np.array(middle, float), radius) for middle, radius in kind.crown]
    heart = np.mean([middle for middle, _ in balls], 0) if balls else top
    whole = sum(radius ** 2 for _, radius in balls)
    reach = max((np.linalg.norm(middle - heart) + radius for middle, radius in balls), default=1)
    cards = []
    for middle, radius in balls:
        count = max(5, round(kind.cards * radius ** 2 / whole)) if kind.cards else 0
        for i in range(count):
            height = 1 - 2 * (i + .5) / count
            turn = i * 2.39996 + luck.rand() * .4
            way = np.array((math.cos(turn) * math.sqrt(1 - height ** 2), math.sin(turn) * math.sqrt(1 - height ** 2), height * kind.flat))
            place = middle + way * radius * luck.uniform(.72, .98)
            if any(np.linalg.norm(place - other) < r * .60 for other, r in balls if other is not middle):
                continue                                       # hidden inside another ball
            face = unit(way + luck.normal(0, .36, 3))
            side = unit(np.cross(face, (.3, .2, .9)))
            up = np.cross(face, side)
            turn = luck.rand() * math.tau
            side, up = side * math.cos(turn) + up * math.sin(turn), up * math.cos(turn) - side * math.sin(turn)
            size = kind.size * luck.uniform(.85, 1.18)
            corners = [place + (side * x + up * y) * size - face * size * (.26 if x * y > 0 else .03) for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
            normal = unit(unit(place - middle) * .6 + unit(place - heart) * .7 + (0, 0, .2))
            depth = min(1, np.linalg.norm(place - heart) / reach)
            light = min(1, (.42 + .58 * depth) * (.74 + .30 * smooth(-1, 1, (place[2] - heart[2]) / reach)))
            cards.append(Card(place, normal, corners, float(light)))
    return wood, cards


def wood_surface(pieces):
    """The bark goes around the trunk twice, and up once a metre."""
    points, normals, places, triangles, first = [], [], [], [], 0
    for piece in pieces:
        high, wide = piece.rows.shape[:2]
        u, v = np.meshgrid(np.linspace(0, 2 if piece.width > .8 else 1, wide), piece.bends)
        i, j = (a.reshape(-1) for a in np.meshgrid(np.arange(high - 1), np.arange(wide - 1), indexing='ij'))
        a = first + i * wide + j
        triangles.append(np.stack([a, a + 1, a + wide + 1, a, a + wide + 1, a + wide], 1).reshape(-1, 3))
        points.append(piece.rows.reshape(-1, 3))
        normals.append(piece.normals.reshape(-1, 3))
        places.append(np.stack([u, v], -1).reshape(-1, 2))
        first += high * wide
    points = np.concatenate(points)
    shade = .62 + .38 * smooth(0, .8, points[:, 2:]) * np.ones((1, 3))
    return Surface(points, np.concatenate(normals), np.concatenate(places), np.concatenate(triangles), colours=shade, place_kind=(FLOAT,))


def leaf_surface(cards):
    """Each card has two faces with the same normal: leaves are as bright from behind."""
    points = np.concatenate([card.corners for card in cards])
    normals = np.repeat([card.normal for card in cards], 4, 0)
    corners = np.tile([(0, 0), (1, 0), (1, 1), (0, 1)], (len(cards), 1)).astype(float)
    light = np.repeat([card.light for card in cards], 4)[:, None] * (1.0, 1.0, .92)
    first = 4 * np.arange(len(cards))[:, None]
    return Surface(points, normals, corners, (first + [[0, 1, 2, 0, 2, 3, 2, 1, 0, 3, 2, 0]]).reshape(-1, 3), colours=light, place_kind=(FLOAT,))


def save_model(kind, path):
    wood, cards = grown(kind)
    file = Glb()
    file.mesh('wood', wood_surface(wood), file.material('bark', file.texture(kind.bark, 80)))
    if cards:
        file.mesh('leaves', leaf_surface(cards), file.material('leaves', file.texture(kind.leaves), cut_out=True))
    file.save(path)


def save_tree(kind, path):
    """In centimetres, z up: wood, no fronds, and leaf cards as a middle with four offsets."""
    wood, cards = grown(kind)
    surface = wood_surface(wood)
    with open(path, 'wb') as file:
        file.write(b'QWST' + bytes(28) + struct.pack('<HH', 0, 0))
        file.write(struct.pack('<I', len(surface.points)))
        file.write(np.concatenate([surface.points * 100, surface.normals, surface.places * (1, -1)], 1).astype('<f4').tobytes())
        file.write(struct.pack('<I', surface.triangles.size) + surface.triangles.astype('<i4').tobytes())
        file.write(struct.pack('<III', 0, 0, len(cards)))
        for card in cards:
            size = np.linalg.norm(np.subtract(card.corners[1], card.corners[0])) * 50
            corners = [value for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1)) for value in (x * size, y * size, (x + 1) / 2, (1 - y) / 2)]
            file.write(struct.pack('<22f', *(card.middle * 100), *card.normal, *corners))


def save_picture(picture, path):
    pixels = np.rint(np.clip(picture[::-1], 0, 1) * 255).astype(np.uint8)
    if pixels.shape[2] == 4:
        Image.fromarray(pixels).quantize(128, dither=0).save(path, optimize=True)
    else:
        Image.fromarray(pixels).save(path, quality=84)


# ---------------------------------------------------------------- the kinds

GREEN = leaf_spray((.20, .33, .11), (.52, .66, .24), 95, .105)
OAK = Kind([((0, 0, -.2), .46), ((.01, 0, .12), .32), ((.05, .02, .6), .235), ((.10, 0, 1.3), .19), ((.04, .04, 2.1), .16), ((.12, .08, 3.0), .08), ((.16, .1, 3.7), .02)],
           [((0, 0, 3.75), 1.25), ((.95, .25, 3.1), .95), ((-.95, .1, 3.2), 1.0), ((.1, -.9, 3.05), .95), ((0, .95, 3.2), .95), ((.35, 0, 4.55), .80), ((-.55, -.5, 4.25), .75)],
           bark((.45, .34, .25)), GREEN, 140)
TALL_OAK = Kind([(tuple(np.multiply(place, (1, 1, 1.45))), radius * 1.25) for place, radius in OAK.trunk],
                [((0, 0, 5.6), 1.5), ((1.2, .3, 4.7), 1.15), ((-1.15, .4, 4.9), 1.2), ((.2, -1.2, 4.6), 1.15), ((-.2, 1.2, 4.8), 1.1), ((.5, .1, 6.7), 1.0), ((-.7, -.6, 6.3), .95)],
                OAK.bark, GREEN, 170, .72)
BIRCH = Kind([((0, 0, -.2), .20), ((0, 0, .1), .15), ((.04, 0, 1.2), .12), ((.02, .05, 2.6), .10), ((.10, .04, 4.2), .06), ((.12, .02, 5.4), .02)],
             [((.1, 0, 4.5), .85), ((.55, .1, 3.5), .65), ((-.45, .2, 3.7), .65), ((.1, -.5, 3.2), .6), ((0, .5, 4.0), .6), ((.1, 0, 5.4), .6)],
             bark((.88, .86, .80), .85, 8), leaf_spray((.36, .46, .14), (.74, .78, .32), 110, .070, .55, 6), 110, .50)
PINE = Kind([((0, 0, -.2), .30), ((0, 0, .15), .22), ((0, 0, 1.5), .18), ((.03, 0, 3.5), .12), ((0, .02, 5.5), .06), ((0, 0, 7.2), .01)],
            [((0, 0, 1.55 + .80 * i), 1.75 - .225 * i) for i in range(8)],
            bark((.46, .30, .22), 0, 12), leaf_spray((.14, .27, .17), (.42, .56, .32), 170, .135, .10, 9), 230, .60, branches=False, flat=.16)
WILLOW = Kind([((0, 0, -.2), .48), ((0, 0, .15), .36), ((-.08, 0, .9), .28), ((-.02, .05, 1.9), .22), ((.12, 0, 2.9), .12), ((.2, 0, 3.6), .03)],
              [((0, 0, 3.5), 1.2), ((1.25, .2, 2.7), .95), ((-1.2, .3, 2.7), .95), ((.2, -1.25, 2.6), .95), ((0, 1.25, 2.7), .95), ((.95, -.9, 1.9), .65), ((-.95, -.8, 1.9), .65), ((.9, .95, 1.9), .6), ((-.9, 1.0, 1.9), .6)],
              bark((.44, .38, .29), 0, 21), leaf_spray((.30, .40, .16), (.66, .74, .36), 130, .12, .14, 11, hang=.35), 170, .66)
DEAD = Kind([((0, 0, -.2), .40), ((.02, 0, .15), .28), ((.10, .03, 1.0), .21), ((.02, .10, 1.9), .16), ((.20, .02, 2.9), .10), ((.12, -.12, 3.8), .05), ((.24, -.10, 4.5), .01)],
            [((0, 0, 3), .01), ((1.1, .3, 3.2), .01), ((-1.0, -.2, 3.4), .01), ((.3, -1.1, 3.0), .01), ((-.5, .9, 4.0), .01), ((.9, -.5, 4.3), .01)],
            bark((.40, .37, .36), 0, 17), None, 0)
BUSH = Kind([((0, 0, -.1), .05), ((0, 0, .2), .03), ((0, 0, .5), .01)],
            [((0, 0, .45), .55), ((.45, .1, .35), .40), ((-.42, .15, .36), .42), ((.05, -.42, .32), .38)], OAK.bark, GREEN, 42, .42, branches=False)
TREES = {'oak': OAK, 'tall_oak': TALL_OAK, 'birch': BIRCH, 'pine': PINE, 'willow': WILLOW, 'dead_tree': DEAD, 'bush': BUSH}


# ---------------------------------------------------------------- rocks

def rock(seed, size, flat=.72):
    """Cut from a ball by planes; moss grows where it lies flat."""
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
        stone = np.array((.60, .57, .53)) * (.66 + .50 * rough + .18 * fine)[..., None]
        stone = over(stone, .5 * smooth(.60, .72, noise(c.place / size * (1, 1, 2.5), 4, seed + 3)), (.44, .41, .40))
        return over(stone, .8 * smooth(.62, .88, c.normal[..., 2] + .6 * (rough - .5) + .3 * (fine - .5)), (.38, .45, .20))
    return Model([Piece(rows, paint)]), size


ROCKS = {'rock': lambda: rock(3, .75), 'boulder': lambda: rock(8, 1.7, .9), 'pebbles': lambda: rock(5, .35, .6)}


def save_rock(name, path):
    model, size = ROCKS[name]()
    file = Glb()
    texture = file.texture(model.paint(256, grain=.12 * size, reach=.5 * size), 82)
    file.mesh('rock', model.surface(), file.material('rock', texture))
    file.save(path)
