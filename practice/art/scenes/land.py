"""The landscape of the pictures: a long lake between wooded banks, mountains behind, and a village meadow."""
import math
import random

from mathutils import Vector, noise

from kit import Shape, copy_of, height_field, pattern_for_copies, smooth, steps, surface

CASTLE_HILL, CASTLE_HEIGHT = Vector((56.0, 70.0)), 21.0


def fractal(x, y, scale, octaves=5):
    return noise.fractal(Vector((x / scale, y / scale, 0.37)), 1.0, 2.0, octaves)


# ---------------------------------------------------------------- the lake valley

def valley(x, y):
    """Metres above the lake, which widens towards the camera."""
    shore = 24.0 + 0.10 * (40 - y) + 5.0 * fractal(y, 3.0, 40.0, 3)
    bank = abs(x + 2.0) - shore
    far_end = y - 118.0 - 12.0 * fractal(x, 9.0, 50.0, 3)
    land = max(bank, far_end)
    height = -2.0 + 2.9 * smooth(-3.0, 4.0, land) + 13.0 * smooth(2.0, 75.0, land)
    height += smooth(4.0, 30.0, land) * 2.6 * fractal(x, y, 26.0)
    hill = smooth(30.0, 11.0, (Vector((x, y)) - CASTLE_HILL).length)
    return height * (1 - hill) + hill * (CASTLE_HEIGHT + (0.6 + 7.0 * (1 - hill)) * fractal(x, y, 8.0))


def mountains(height):
    """Ridges that grow with the distance; lower in the middle, where the sky is to be seen."""
    def ridge(x, y):
        crest = max(0.0, 1.0 - abs(noise.fractal(Vector((x / 260, y / 260, 5.2)), 1.15, 2.1, 5)))
        side = 0.42 + 0.58 * smooth(20, 330, abs(x - 75))
        return smooth(200, 560, y) * crest ** 2.4 * height * side - 6.0
    return ridge


def lake_and_mountains(height=150.0):
    height_field('land', steps(-150, 150, 260), steps(-130, 190, 290), valley, 'ground')
    height_field('peaks', steps(-620, 620, 420), steps(165, 700, 150), mountains(height), 'peaks')
    height_field('lake', [-700, 700], [-220, 700], lambda x, y: 0.0, 'water')


# ---------------------------------------------------------------- the meadow before the village

def meadow(x, y):
    return 0.35 * noise.fractal(Vector((x / 14, y / 14, 2)), 1.0, 2.0, 3) * smooth(4, 12, math.hypot(x, y)) + smooth(26, 90, y) * 9


def from_path(x, y):
    """Metres to the middle of the path that winds from the camera to the village."""
    return abs(x - 0.9 * math.sin(y * 0.16) - 0.05 * y)


def meadow_with_path():
    ground = height_field('meadow', steps(-70, 70, 280), steps(-14, 130, 288), meadow, 'meadow')
    paint = ground.data.color_attributes.new('path', 'FLOAT_COLOR', 'POINT').data
    for point, spot in zip(ground.data.vertices, paint):
        spot.color = (smooth(2.1, 0.9, from_path(point.co.x, point.co.y)),) * 3 + (1,)


def grass(count):
    """Tufts of a dozen blades, thick near the camera and never on the path."""
    luck = random.Random(8)
    points, faces = [], []
    for _ in range(14):
        x, y, turn = luck.gauss(0, .10), luck.gauss(0, .10), luck.random() * math.tau
        lean, tall, dx, dy = luck.uniform(.02, .12), luck.uniform(.10, .24), math.cos(turn), math.sin(turn)
        faces.append(range(len(points), len(points) + 3))
        points += [(x - dy * .010, y + dx * .010, 0), (x + dy * .010, y - dx * .010, 0), (x + dx * lean, y + dy * lean, tall)]
    tuft = pattern_for_copies(surface('tuft', points, faces, 'blades'))
    while count:
        y = -6 + 34 * luck.random() ** 1.5
        x = luck.uniform(-1, 1) * (7 + 0.75 * (y + 6))
        if from_path(x, y) > 1.25 + luck.random() * 0.9:
            copy_of(tuft, (x, y, meadow(x, y) - 0.02), luck.random() * 360, luck.uniform(0.7, 1.35))
            count -= 1


# ---------------------------------------------------------------- trees

def pine(seed):
    """Whorls of boughs, each a spine with needles hanging on both sides; they droop, and their tips turn up again."""
    luck = random.Random(seed)
    points, faces = [], []
    for tier in range(17):
        share = tier / 17
        foot, reach = 0.9 + 8.7 * share, 2.25 * (1 - share) ** 0.85 + 0.12
        for i in range(10 if tier < 12 else 7):
            turn = math.tau * i / (10 if tier < 12 else 7) + tier * 0.7 + luck.uniform(-.2, .2)
            out, aside = Vector((math.cos(turn), math.sin(turn), 0)), Vector((-math.sin(turn), math.cos(turn), 0))
            long, low = reach * luck.uniform(0.70, 1.15), foot + luck.uniform(-.32, .32)
            spine = [out * long * t + Vector((0, 0, low + 0.55 - long * (0.62 * t - 0.26 * t ** 3))) for t in (0, .3, .62, .86, 1.08)]
            for k, wide in enumerate((0.30, 0.36, 0.26, 0.12)):
                near, far = spine[k], spine[k + 1]
                for side in (-1, 1):
                    first = len(points)
                    points += [near, far, near.lerp(far, 0.75) + aside * side * wide * long * 0.62 - Vector((0, 0, 0.12 + 0.16 * wide * long))]
                    faces.append(range(first, first + 3))
    first = len(points)
    points += [(.16, 0, -.5), (-.08, .14, -.5), (-.08, -.14, -.5), (0, 0, 10.6)]
    faces += [(first + i, first + (i + 1) % 3, first + 3) for i in range(3)]
    return surface('pine', points, faces, 'needles')


CROWN = (((0, 0, 3.75), 1.25), ((.95, .25, 3.1), .95), ((-.95, .1, 3.2), 1.0), ((.1, -.9, 3.05), .95),
         ((0, .95, 3.2), .95), ((.35, 0, 4.55), .80), ((-.55, -.5, 4.25), .75))       # balls of leaves: (middle, radius)


def broad_tree(seed, leaves=5200):
    """A trunk with boughs, and leaves on the skins of a few overlapping balls."""
    luck = random.Random(seed)
    wood = Shape()
    wood.turned((0, 0, -0.1), [(.42, 0), (.27, .25), (.20, .8), (.17, 1.7), (.12, 2.6), (.03, 3.8)], 'timber', 9)
    for middle, _ in CROWN[1:5]:
        wood.box((0.03, 0.02, 1.6 + luck.random() * .3), middle, .12, .12, 'timber', taper=0.3)
    points, faces = [], []
    for _ in range(leaves):
        middle, radius = luck.choice(CROWN)
        out = Vector([luck.gauss(0, 1) for _ in range(3)]).normalized()
        spot = Vector(middle) + out * radius * luck.uniform(0.80, 1.08)
        lie = (out + Vector([luck.gauss(0, .6) for _ in range(3)])).normalized()
        long = lie.orthogonal().normalized() * luck.uniform(.07, .12)
        wide = lie.cross(long) * 0.55
        faces.append(range(len(points), len(points) + 4))
        points += [spot - long, spot + wide, spot + long, spot - wide]
    return wood.place('trunk'), surface('crown', points, faces, 'leaves')


def broad_trees(places):
    """Leafy trees at (x, y, size) on the meadow."""
    parts = [pattern_for_copies(part) for part in broad_tree(3)]
    for number, (x, y, size) in enumerate(places):
        for part in parts:
            copy_of(part, (x, y, meadow(x, y)), number * 77, size)


def forest(count, land, area, keep_free=(), everywhere=False):
    """Scatters pines in groves over the land; area = ((x, x), (y, y)), keep_free = places as (x, y, radius)."""
    luck = random.Random(11)
    kinds = [pattern_for_copies(pine(seed)) for seed in range(4)]
    while count:
        x, y = luck.uniform(*area[0]), luck.uniform(*area[1])
        height = land(x, y)
        grove = everywhere or fractal(x + 90, y, 34.0, 2) > -0.05
        if grove and (everywhere or height > 1.6) and all(math.hypot(x - a, y - b) > r for a, b, r in keep_free):
            copy_of(luck.choice(kinds), (x, y, height - 0.5), luck.random() * 360, luck.uniform(0.75, 1.45))
            count -= 1
