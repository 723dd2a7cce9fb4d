"""The landscape of the pictures: a long lake between wooded banks, mountains behind, and a village meadow."""
import math
import random

from mathutils import Vector, noise

import looks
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
    """A chain of pointed summits with spurs between their gullies; lower in the middle, where the sky is to be seen."""
    luck = random.Random(12)
    summits = [(x + luck.uniform(-30, 30), luck.uniform(360, 500), luck.uniform(0.70, 1.05), luck.random() * math.tau)
               for x in range(-660, 661, 88)]
    summits = [(x, y, tall * (0.46 + 0.54 * smooth(20, 300, abs(x - 75))), phase) for x, y, tall, phase in summits]

    def rise(x, y):
        wander = 26 * noise.noise(Vector((x / 70, y / 70, 3))), 26 * noise.noise(Vector((x / 70, y / 70, 9)))
        highest = 0.0
        for summit_x, summit_y, tall, phase in summits:
            aside, behind = x - summit_x + wander[0], y - summit_y + wander[1]
            away = math.hypot(aside, behind)
            if away < 260:
                turn = math.atan2(behind, aside)
                spurs = 1 + 0.20 * math.cos(3 * turn + phase) + 0.13 * abs(math.cos(4 * turn - phase)) + 0.05 * math.cos(11 * turn)
                highest = max(highest, tall - away / (225 * spurs))
        rocks = noise.ridged_multi_fractal(Vector((x / 95, y / 95, 5.2)), 1.0, 2.1, 5, 1.0, 2.0) - 1.0
        return smooth(190, 330, y) * height * (highest + 0.13 * rocks * min(1.0, 3 * highest)) - 6.0
    return rise


def lake_and_mountains(height=150.0):
    height_field('land', steps(-150, 150, 260), steps(-130, 190, 290), valley, 'ground')
    height_field('peaks', steps(-620, 620, 540), steps(165, 560, 230), mountains(height), 'peaks')
    height_field('lake', [-700, 700], [-220, 700], lambda x, y: 0.0, 'water')


# ---------------------------------------------------------------- the meadow before the village

def meadow(x, y):
    return 0.35 * noise.fractal(Vector((x / 14, y / 14, 2)), 1.0, 2.0, 3) * smooth(4, 12, math.hypot(x, y)) + smooth(26, 90, y) * 9


def path(y):
    """The middle of the path that winds from the camera to the village."""
    return 0.9 * math.sin(y * 0.16) + 0.05 * y


def from_path(x, y):
    """Metres to its middle."""
    return abs(x - path(y))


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
                    points += [near, far,
                               near.lerp(far, 0.75) + aside * side * wide * long * 0.62 - Vector((0, 0, 0.12 + 0.16 * wide * long))]
                    faces.append(range(first, first + 3))
    first = len(points)
    points += [(.16, 0, -.5), (-.08, .14, -.5), (-.08, -.14, -.5), (0, 0, 10.6)]
    faces += [(first + i, first + (i + 1) % 3, first + 3) for i in range(3)]
    return surface('pine', points, faces, 'needles')


LEAF = ((0, 0), (-.30, .22), (-.34, .50), (-.17, .80), (0, 1), (.17, .80), (.34, .50), (.30, .22))         # across and along


class Growth:
    """Round limbs and loose leaves; they become a mesh each."""

    def __init__(self, luck):
        self.luck = luck
        self.points, self.faces = [], []

    def limb(self, spine, thick, sides=9, furrows=0.0):
        """A round body along its spine; thick = its radius at every point. Furrows run along it."""
        first = len(self.points)
        for k, (middle, radius) in enumerate(zip(spine, thick)):
            along = (spine[min(k + 1, len(spine) - 1)] - spine[max(k - 1, 0)]).normalized()
            right = along.cross(Vector((0.1, 1, 0))).normalized()
            back = along.cross(right)
            for i in range(sides):
                turn = math.tau * i / sides
                own = radius * (1 + furrows * noise.noise(Vector((math.cos(turn) * 3, math.sin(turn) * 3, middle.z * 0.7))))
                self.points.append(middle + (right * math.cos(turn) + back * math.sin(turn)) * own)
        for k in range(len(spine) - 1):
            low, high = first + k * sides, first + (k + 1) * sides
            self.faces += [(low + i, low + (i + 1) % sides, high + (i + 1) % sides, high + i) for i in range(sides)]

    def leaf(self, stem, along, out, long):
        """Pointed at its end, a little folded along its middle."""
        along = along.normalized()
        aside = along.cross(out).normalized()
        lift = aside.cross(along)
        first = len(self.points)
        self.points += [stem + (aside * x + along * y + lift * abs(x) * 0.5) * long for x, y in LEAF]
        self.faces += [tuple(first + i for i in (0, 1, 2, 3, 4)), tuple(first + i for i in (0, 4, 5, 6, 7))]

    def any_way(self):
        return Vector([self.luck.gauss(0, 1) for _ in range(3)]).normalized()


def broad_tree(seed, leaves=11000):
    """A bent trunk with roots, boughs that rise from it, and a cloud of leaves round the end of each."""
    luck = random.Random(seed)
    wood, crown = Growth(luck), Growth(luck)
    lean, sway, phase = luck.uniform(-.30, .30), luck.uniform(.10, .22), luck.random() * math.tau
    trunk = [Vector((lean * t + sway * math.sin(3.6 * t + phase), 0.7 * sway * math.cos(3.1 * t + phase), 4.0 * t - 0.15))
             for t in steps(0, 1, 15)]
    trunk = [point - Vector((trunk[0].x, trunk[0].y, 0)) for point in trunk]
    wood.limb(trunk, [0.165 * (1 - 0.70 * t) + 0.09 * math.exp(-9 * t) for t in steps(0, 1, 15)], 26, furrows=0.30)
    for i in range(5):                                         # roots
        turn = phase + math.tau * (i + luck.uniform(-.3, .3)) / 5
        out = Vector((math.cos(turn), math.sin(turn), 0))
        wood.limb([out * far + Vector((0, 0, high)) for far, high in ((.0, .60), (.18, .20), (.38, .03), (.62, -.08))],
                   (.04, .10, .08, .03))
    clouds = [(trunk[-1] + Vector((0, 0, .35)), 0.95)]
    for i in range(9):
        start = trunk[6 + i * 8 // 9]
        turn = phase + 2.4 * i
        out = Vector((math.cos(turn), math.sin(turn), 0)) * luck.uniform(1.15, 1.75) * (1 - 0.04 * i)
        rise = luck.uniform(0.55, 1.15)
        bough = [start + out * t + Vector((0, 0, rise * t ** 0.7 + 0.10 * math.sin(7 * t + i))) for t in steps(0, 1, 7)]
        wood.limb(bough, steps(0.085, 0.015, 7), 7)
        clouds += [(bough[-1], luck.uniform(.62, .90)), (bough[4] + Vector((0, 0, .25)), luck.uniform(.45, .65))]
    sizes = [radius ** 2 for _, radius in clouds]
    for middle, radius in luck.choices(clouds, sizes, k=leaves):
        out = crown.any_way()
        stem = middle + Vector((out.x, out.y, out.z * 0.72)) * radius * luck.uniform(0.35, 1.12) ** 0.6
        crown.leaf(stem, out + crown.any_way() * 0.9 - Vector((0, 0, 0.5)), crown.any_way() + Vector((0, 0, 1.0)), luck.uniform(.06, .115))
    return surface('trunk', wood.points, wood.faces, 'bark', soft=True), surface('crown', crown.points, crown.faces, 'leaves')


def broad_trees(places, kinds=4):
    """Leafy trees at (x, y, size) on the meadow."""
    patterns = [[pattern_for_copies(part) for part in broad_tree(3 + seed)] for seed in range(kinds)]
    for number, (x, y, size) in enumerate(places):
        for part in patterns[number % kinds]:
            copy_of(part, (x, y, meadow(x, y)), number * 77, size)


def log(start, end, radius):
    """A felled trunk to sit on. Its ends lie on the meadow."""
    start, end = (Vector((x, y, meadow(x, y) + radius * 0.86)) for x, y in (start, end))
    bark, along = Growth(random.Random(int(90 * radius + 7 * start.x))), (end - start).normalized()
    bark.limb([start.lerp(end, t) for t in steps(0, 1, 9)], [radius] * 9, 22, furrows=0.16)
    surface('log', bark.points, bark.faces, 'bark', soft=True)
    cut = Shape()
    for middle, out in ((start, -along), (end, along)):
        aside = out.cross(Vector((0, 0, 1)))
        cut.face([middle + out * 0.004 + (aside * math.cos(turn) + aside.cross(out) * math.sin(turn)) * radius * 0.93
                  for turn in steps(0, math.tau, 21)[:-1]], 'cut wood')
    cut.place('cut')


def hearth(x, y, reach=0.52):
    """Field stones around half-burnt boughs that lean on each other, and embers between them."""
    luck, foot = random.Random(6), Vector((x, y, meadow(x, y)))
    stones, boughs = Growth(luck), Growth(luck)
    for turn in steps(0, math.tau, 13)[:-1]:
        out = Vector((math.cos(turn), math.sin(turn), 0))
        middle, size, seed = foot + out * reach * luck.uniform(0.94, 1.08), luck.uniform(0.105, 0.150), luck.random() * 99
        rings = [[Vector((math.cos(a) * math.cos(b), math.sin(a) * math.cos(b), 0.72 * math.sin(b))) for a in steps(0, math.tau, 13)[:-1]]
                 for b in steps(-1.5, 1.5, 8)]
        first = len(stones.points)
        stones.points += [middle + way * size * (1 + 0.55 * noise.noise(way * 1.1 + Vector((seed, 0, 0)))) + Vector((0, 0, size * 0.35))
                          for ring in rings for way in ring]
        stones.faces += [(first + k * 12 + i, first + k * 12 + (i + 1) % 12, first + k * 12 + 12 + (i + 1) % 12, first + k * 12 + 12 + i)
                         for k in range(7) for i in range(12)]
        stones.faces.append(tuple(first + 7 * 12 + i for i in range(12)))
    for turn in steps(0.3, math.tau + 0.3, 8)[:-1]:
        out = Vector((math.cos(turn), math.sin(turn), 0))
        boughs.limb([foot + out * reach * 0.74 + Vector((0, 0, 0.04)), foot + out * 0.16 + Vector((0, 0, 0.22)),
                     foot - out * 0.06 + Vector((0, 0, 0.36))], (0.050, 0.046, 0.034), 9, furrows=0.3)
    coals = Growth(random.Random(3))
    for i in range(70):
        out, turn = reach * 0.66 * math.sqrt((i + 0.5) / 70), i * 2.4
        middle = foot + Vector((math.cos(turn) * out, math.sin(turn) * out, 0.075 - 0.12 * out))
        long = coals.any_way() * coals.luck.uniform(0.020, 0.040)
        coals.limb([middle + long * t for t in (-1.0, -0.7, 0.7, 1.0)], [size * coals.luck.uniform(0.022, 0.036) for size in (0.1, 1, 1, 0.1)], 7)
    surface('embers', coals.points, coals.faces, 'embers').visible_shadow = False
    surface('hearth', stones.points, stones.faces, 'field stone', soft=True)
    surface('boughs', boughs.points, boughs.faces, 'charred', soft=True)


PETALS = {'poppy': ((0.62, 0.030, 0.012), (0.80, 0.085, 0.02)), 'daisy': ((0.72, 0.70, 0.62), (0.85, 0.84, 0.80)),
          'cornflower': ((0.07, 0.12, 0.62), (0.16, 0.24, 0.80)), 'buttercup': ((0.80, 0.48, 0.02), (0.86, 0.62, 0.05)),
          'mallow': ((0.62, 0.10, 0.32), (0.78, 0.26, 0.50))}


def flowers(drifts):
    """Drifts at (x, y, reach, count, kind); one that has a height grows in a tub."""
    luck = random.Random(15)
    stems, heads = Growth(luck), {kind: Growth(luck) for kind in PETALS}
    for x, y, reach, count, kind, *height in drifts:
        for _ in range(count):
            foot = Vector((x + luck.gauss(0, reach), y + luck.gauss(0, reach * 0.6), 0))
            if not height and from_path(foot.x, foot.y) < 1.15:
                continue
            foot.z = height[0] if height else meadow(foot.x, foot.y)
            lean = Vector((luck.gauss(0, .10), luck.gauss(0, .10), 1)).normalized()
            top = foot + lean * luck.uniform(.20, .46)
            stems.limb([foot, top], (.008, .005), 3)
            for _ in range(3):
                stems.leaf(foot.lerp(top, luck.uniform(0, .5)), stems.any_way() + Vector((0, 0, .8)), lean, luck.uniform(.10, .20))
            faces = (lean + Vector((0, -0.7, 0))).normalized()
            side = faces.orthogonal().normalized()
            back, large = faces.cross(side), luck.uniform(.045, .070)
            for i in range(6):
                turn = math.tau * i / 6
                heads[kind].leaf(top, side * math.cos(turn) + back * math.sin(turn) + faces * 0.25, faces, large)
    surface('stems', stems.points, stems.faces, 'blades')
    for kind, growth in heads.items():
        surface(kind, growth.points, growth.faces, looks.leaf(*PETALS[kind]))


def fallen_leaves(count):
    """On the path and beside it, thick near the camera."""
    litter = Growth(random.Random(4))
    luck = litter.luck
    for _ in range(count):
        y = -5 + 40 * luck.random() ** 1.8
        x = path(y) + luck.gauss(0, 2.6 + 0.06 * y)
        if from_path(x, y) < 0.9 and luck.random() < 0.7:      # where people walk
            continue
        turn = luck.random() * math.tau
        litter.leaf(Vector((x, y, meadow(x, y) + luck.uniform(.01, .05))), Vector((math.cos(turn), math.sin(turn), luck.gauss(0, .25))),
                    Vector((luck.gauss(0, .3), luck.gauss(0, .3), 1)), luck.uniform(.09, .16))
    surface('litter', litter.points, litter.faces, 'leaves')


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
