"""Renders the places of trial for their window, each with one thing that draws the eye.

    blender --background --python trials.py -- [NAME ...]              all of them without a name

They go to build/art/trials. The camera stands on the ground and looks along y; what is far is pale, what is near is dark."""
import json
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

import addon_utils                                             # noqa: E402
import bpy                                                     # noqa: E402
from mathutils import Matrix, Vector, noise                    # noqa: E402

import kit                                                     # noqa: E402
import looks                                                   # noqa: E402
from buildings import fire, tower                              # noqa: E402
from forge import curve, cut, drawn, turned                    # noqa: E402
from kit import Shape, smooth, steps                           # noqa: E402
from land import broad_tree, pine                              # noqa: E402
from looks import Air, shining                                 # noqa: E402
from views import begin                                        # noqa: E402

SIZE = (424, 236)                         # twice what the game stores
SILHOUETTES = os.path.join(kit.HERE, '..', 'interface', 'silhouettes.json')


def glowing(colour, strength=1.0):
    return lambda n: n.add('Emission', {0: (*colour, 1), 1: strength}).outputs[0]


def scales(colour, size=5.0):
    """The skin of dragons: each scale lighter in its middle."""
    def build(n):
        cells = n.add('TexVoronoi', {0: n.position(), 'Scale': size}).outputs['Distance']
        skin = n.ramp(cells, [(0.1, tuple(1.5 * c for c in colour)), (0.75, tuple(0.22 * c for c in colour))])
        relief = n.add('Bump', {'Strength': 0.9, 'Distance': 0.12, 'Height': n.math('SUBTRACT', 1.0, cells)}).outputs[0]
        return n.add('BsdfPrincipled', {'Base Color': skin, 'Roughness': 0.32, 'Normal': relief}).outputs[0]
    return build


def lava(n):
    """Bright veins between dark crusts."""
    bright, red, dark = (1.0, 0.26, 0.02), (0.85, 0.07, 0.005), (0.10, 0.008, 0.004)
    heat = n.ramp(n.noise(n.position(), 0.9, 4.0), [(0.40, bright), (0.50, red), (0.62, dark)])
    return n.add('Emission', {0: heat, 1: 2.0}).outputs[0]


WEB, COIN = glowing((0.86, 0.72, 1.0), 0.75), shining((1.0, 0.62, 0.14), 1.0, 0.28)
ICE, SNOW = shining((0.22, 0.56, 0.92), 0.1, 0.10, 0.12), shining((0.62, 0.76, 0.95), 0, 0.5)
SAND, SANDSTONE = shining((0.80, 0.40, 0.12), 0, 0.9), shining((0.86, 0.50, 0.18), 0, 0.8)
DARK_ROCK, BLUE_ROCK = shining((0.055, 0.035, 0.035), 0, 0.8), shining((0.16, 0.30, 0.40), 0, 0.9)
MOSSY_STONE, BONE = shining((0.36, 0.34, 0.15), 0, 0.9), shining((0.80, 0.70, 0.52), 0, 0.5)


def air(haze, sky, sun, reach, **more):
    """One colour of haze, the sky from the horizon up, and the sun as (direction, strength, colour)."""
    clouds = [(0.0, tuple(1.6 * c for c in sky[0][1])), (0.6, sky[-1][1])]
    from_behind = (0.4, -0.9, 0.6), 0.5, tuple(0.5 + 0.5 * c for c in haze), 40
    return Air(haze=[(0.0, haze), (1.0, haze)], sky=sky, clouds=clouds, lights=[(*sun, 2), from_behind],
               reach=reach, mist=0, **more)


# ---------------------------------------------------------------- what they share

def land(height, look, wide=60, far=120):
    kit.height_field('land', steps(-wide, wide, 160), steps(-8, far, 200), height, look)


def rough(x, y, scale, seed=0.0):
    return noise.fractal(Vector((x / scale, y / scale, seed)), 1.0, 2.0, 5)


def model(name, at, turn=0.0, size=1.0):
    kit.copy_of(kit.model(name), at, turn, size)


def relief(name, at, size, look, turn=0.0, thick=0.12):
    """A silhouette as a thick plate that stands upright and looks towards the camera; size is its height."""
    with open(SILHOUETTES) as file:
        paths = json.load(file)[name]
    drawing = os.path.join(bpy.app.tempdir, f'{name}.svg')
    with open(drawing, 'w') as file:
        file.write(f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512" width="512" height="512">{paths}</svg>')
    addon_utils.enable('io_curve_svg')
    before = set(bpy.data.objects)
    bpy.ops.import_curve.svg(filepath=drawing)
    for item in set(bpy.data.objects) - before:
        corners = [Vector(corner) for corner in item.bound_box]
        low, high = (Vector(map(pick, zip(*corners))) for pick in (min, max))
        scale = size / (high.y - low.y)
        item.data.dimensions, item.data.fill_mode = '2D', 'BOTH'
        item.data.extrude, item.data.bevel_depth = thick / 2 / scale, 0.012 * size / scale
        item.data.materials.clear()
        item.data.materials.append(looks.material(look))
        upright = Matrix.Rotation(math.radians(turn), 4, 'Z') @ Matrix.Rotation(math.pi / 2, 4, 'X')
        foot = Matrix.Translation((-(low.x + high.x) / 2, -low.y, 0))
        item.matrix_world = Matrix.Translation(at) @ upright @ Matrix.Scale(scale, 4) @ foot


def columns(look, top, ways=6, aside=3.4, apart=5.0, thick=0.62):
    """Two rows that lead towards the light at their end."""
    profile = [(1.6, 0), (1.6, .5), (1, .9), (.9, top - 1), (1.5, top - .4), (1.5, top)]
    for i in range(ways):
        for side in (-1, 1):
            s = Shape()
            s.turned((0, 0, 0), [(thick * wide, height) for wide, height in profile], look, 14)
            s.place('column', (side * aside, 2 + i * apart, 0))


def egg(at, wide, tall, look):
    turned([(wide * math.sin(turn), -tall * math.cos(turn)) for turn in (math.pi * i / 12 for i in range(13))], look, 24, at=at)


def crystal(at, tall, wide, lean, look=ICE):
    turned([(wide, 0), (wide * 1.15, tall * .72), (0, tall)], look, 6, at=at, lean=lean, edge=10)


def skull(x, y, z):
    turned([(0, 0), (.40, .03), (.44, .34), (.34, .46), (.66, .68), (.68, 1.0), (.46, 1.28), (0, 1.38)], BONE, 24, at=(x, y, z),
           edge=60)
    for eye in (-.25, .25):
        turned([(0, -.2), (.13, -.14), (.19, 0), (.13, .14), (0, .2)], DARK_ROCK, 14, at=(x + eye, y - .60, z + .80))
    turned([(0, -.1), (.07, -.06), (0, .12)], DARK_ROCK, 3, at=(x, y - .62, z + .52))


# ---------------------------------------------------------------- the places

def demon_tower():
    kit.camera((0, -13, 1.4), (0.8, 20, 11.6), lens=30)
    land(lambda x, y: 5.0 * smooth(17, 6, math.dist((x, y), (0, 26))) - 1 + 1.8 * rough(x, y, 9), DARK_ROCK)
    turned([(0, 0), (30, 0)], glowing((1.0, 0.50, 0.10), 2.2), 60, at=(14, 150, 34), lean=(90, 0, 0))        # the sun
    s = Shape()
    tower(s, (0, 26), 2.7, 2, 19, 7)
    turrets = (-4.2, 25, 1.2, 11, 5), (4.2, 25, 1.3, 13, 6), (-2.4, 23, .9, 15.5, 4), (2.6, 23.2, .8, 17.5, 4)
    for x, y, radius, top, roof in turrets:
        tower(s, (x, y), radius, 2, top, roof)
    s.place('tower')
    for x, y in ((-7, 4), (6.5, 5), (-2.4, 9)):
        fire((x, y, 1.0), 300, 3.2)


def spider(at):
    """It hangs in its web, head down, with its knees towards the eye."""
    x, y, z = at
    skin, eyes = shining((0.045, 0.012, 0.075), 0, 0.25), glowing((1, .03, .02), 9)
    egg((x, y, z + 1.25), .92, 1.22, skin)
    egg((x, y - .15, z - .15), .56, .62, skin)
    for side in (-1, 1):
        for turn, reach in ((64, 2.5), (24, 2.9), (-18, 2.8), (-56, 2.3)):
            out, up = side * math.cos(math.radians(turn)), math.sin(math.radians(turn))
            hip, foot = (x + out * .4, y - .2, z + up * .4), (x + out * reach, y, z + up * reach - .25)
            knee = x + out * reach * .55, y - 1.3, z + up * reach * .55 + .75
            drawn(curve(hip, knee, foot, .15, .045), skin, 10)
        for across, high in ((.13, -.38), (.30, -.22)):
            egg((x + side * across, y - .62, z + high), .075, .075, eyes)


def baroness():
    kit.camera((0, -5, 1.5), (0, 6, 2.0), lens=32)
    land(lambda x, y: 0.35 * rough(x, y, 5) + 2.5 * smooth(4, 14, abs(x)), DARK_ROCK, 30, 50)
    middle, turns = Vector((0, 9, 3.3)), [math.tau * i / 16 for i in range(16)]
    ends = [middle + Vector((math.cos(turn) * 6.6, 0, math.sin(turn) * 4.6)) for turn in turns]
    for i, end in enumerate(ends):
        drawn([(middle, .018), (end, .03)], WEB, 5)
        for share in (.2, .34, .5, .68, .88):
            a, b = middle.lerp(end, share), middle.lerp(ends[i - 1], share)
            drawn([(a, .016), (a.lerp(b, .5).lerp(middle, .07), .016), (b, .016)], WEB, 5)
    spider((0, 8.2, 3.0))
    kit.soft_light((0, 14, 4), (0, 8, 3), 6, 900, (0.72, 0.32, 1.0))
    kit.soft_light((-4, 2, 6), (0, 8, 3), 2, 500, (0.80, 0.50, 1.0))
    for x, y in ((-5, 7), (5.2, 8), (-7, 12), (7.5, 13)):
        kit.copy_of(kit.pattern_for_copies(pine(3)), (x, y, 0), x * 40, 1.1)


def dragon_neck(at, look, size=1.0, looks_to=1, deep=0.0):
    """It rises from its shoulders, or from so much deeper, and ends in a head that is seen from the side."""
    def path(*points):
        return [((x * size * looks_to, y * size, z * size), radius * size) for (x, y, z), radius in points]
    def bent(*ends):
        return path(*((tuple(point), radius) for point, radius in curve(*ends, 20)))
    drawn(bent((0, 0, .4 - deep), (-1.3 - deep * .3, -.3, 2.0), (.1, -.4, 3.6), .80, .36), look, 16, at=at)
    drawn(path(((-.2, -.4, 3.5), .34), ((.4, -.4, 3.6), .42), ((1.2, -.4, 3.3), .27), ((1.9, -.4, 3.2), .13)), look, 14, at=at)
    drawn(path(((.3, -.4, 3.3), .20), ((1.0, -.4, 2.8), .15), ((1.5, -.4, 2.6), .05)), look, 12, at=at)                  # jaw
    egg([a + b * size for a, b in zip(at, (.42 * looks_to, -.80, 3.72))], .09 * size, .09 * size, glowing((1.0, 0.62, 0.05), 7))
    for y in (-.7, -.1):                                                                                              # horns
        drawn(bent((.1, y, 3.8), (-.4, y, 4.4), (-1.2, y, 4.5), .15, .02), look, 8, at=at)


WING = ((0, .5), (1.5, 2.3), (3.4, 3.3), (6.6, 2.5), (5.5, 1.5), (5.2, .1), (4.1, .8), (3.5, -.9), (2.5, .1), (1.7, -1.2),
        (.9, -.3), (0, -.7))


def flying_dragon(at):
    """Dark before the sun, which shines through its wings."""
    skin, web = shining((0.05, 0.012, 0.012), 0, 0.4), glowing((0.62, 0.07, 0.015), 0.8)
    for side in (-1, 1):
        shoulder, lean = (side * 1.5, 0, 2.3), (0, 0, side * 12)
        cut([(side * x, z) for x, z in WING], .05, web, at=at, lean=lean)
        drawn([((0, 0, .3), .3), (shoulder, .17)], skin, 10, at=at, lean=lean)
        for x, z in WING[3::2]:
            drawn([(shoulder, .13), ((side * x, 0, z), .04)], skin, 8, at=at, lean=lean)
        leg = curve((side * .4, 0, -.9), (side * 1.2, -.6, -1.5), (side * .8, -.3, -2.6), .30, .08)
        drawn(leg, skin, 8, at=at)
    dragon_neck(at, skin)
    body_and_tail = curve((0, 0, .8), (-.4, .2, -3.4), (3.0, .4, -4.6), .86, .05, 20)
    drawn(body_and_tail, skin, 16, at=at)
    cut([(2.6, -4.6), (3.3, -3.9), (4.1, -4.8), (3.2, -5.2)], .05, skin, at=at)


def beran():
    kit.camera((0, -6, 2.2), (0, 20, 9.0), lens=30)
    def cliffs(x, y):
        return -1 + 34 * smooth(5.5 + 2.2 * rough(x * .3, y, 9), 13, abs(x - 1.5 * math.sin(y * .12))) * (1 + .25 * rough(x, y, 6))
    land(cliffs, BLUE_ROCK, 30, 90)
    kit.height_field('river', [-9, 9], [-8, 90], lambda x, y: -0.6, 'water')
    turned([(0, 0), (24, 0)], glowing((1.0, 0.74, 0.34), 2.2), 60, at=(0, 150, 62), lean=(90, 0, 0))         # the sun
    flying_dragon((0, 14, 7.6))


def azrael():
    kit.camera((0, -5, 1.5), (0, 5, 1.7), lens=30)
    s = Shape()
    s.face([(-9, -6, 0), (9, -6, 0), (9, 20, 0), (-9, 20, 0)], 'flagstone')
    s.face([(-9, 9, 0), (9, 9, 0), (9, 9, 9), (-9, 9, 9)], 'castle')
    for side in (-1, 1):
        s.face([(side * 6, -6, 0), (side * 6, 9, 0), (side * 6, 9, 9), (side * 6, -6, 9)], 'castle')
    arch = [(-1.5, 0), (1.5, 0), (1.5, 2.6), (1.2, 3.5), (.6, 4.0), (0, 4.15), (-.6, 4.0), (-1.2, 3.5), (-1.5, 2.6)]
    s.face([(x, 8.95, z) for x, z in arch], glowing((0.10, 0.85, 0.55), 1.3))
    s.place('crypt')
    for x, y, z in ((-1.3, 4.6, 0), (0, 4.4, 0), (1.3, 4.6, 0), (-.66, 4.9, 1.16), (.66, 4.9, 1.16), (0, 5.2, 2.3)):
        skull(x, y, z)
    for x, y, tall in ((-3.4, 4.6, .9), (-2.9, 4.0, .5), (3.3, 4.4, 1.0), (3.8, 5.2, .6), (-4.3, 6, 1.3), (4.4, 6.4, 1.4)):
        turned([(.16, 0), (.14, tall), (0, tall)], BONE, 14, at=(x, y, 0))
        fire((x, y, tall), 60, .9)
    kit.soft_light((0, 0, 5), (0, 6, 1), 2, 160, (1.0, 0.66, 0.36))


def razador():
    kit.camera((0, -7, 1.8), (0, 12, 3.0), lens=28)
    land(lambda x, y: .5 * smooth(1.3, 1.9, abs(x + .5 * math.sin(y * .5))) + .15 * rough(x, y, 3), DARK_ROCK, 16, 45)
    kit.height_field('lava', [-3, 3], [-8, 60], lambda x, y: 0.22, lava)
    columns('castle', 9)
    fire((0, 13, .4), 5200, 9)
    for i in range(4):
        for side in (-1, 1):
            fire((side * 2.5, 1 + i * 5, .5), 260, 1.6)


def nemere():
    kit.camera((0, -7, 1.8), (0, 12, 3.2), lens=28)
    land(lambda x, y: .2 * rough(x, y, 4) + 2 * smooth(4, 9, abs(x)), SNOW, 16, 50)
    columns(ICE, 10, thick=.7)
    throne = ((0, 14, 7.4, 1.0, 0), (-1.7, 13.4, 4.8, .7, -14), (1.8, 13.2, 5.2, .7, 14), (-.9, 12.4, 2.6, .5, -8),
              (1.0, 12.2, 2.4, .5, 10))
    near = (-3.2, -1.6, 2.2, .35, -12), (3.3, -1.2, 2.6, .4, 12), (2.6, .4, 1.3, .3, -10), (-2.5, .8, 1.2, .25, 10)
    for x, y, tall, wide, lean in throne + near:
        crystal((x, y, 0), tall, wide, (0, lean, 12))
    luck = random.Random(3)
    for _ in range(60):
        x, y = luck.uniform(-6, 6), luck.uniform(0, 26)
        turned([(.16, 0), (0, -luck.uniform(.8, 3))], ICE, 6, at=(x, y, 10.2))
    kit.soft_light((0, 20, 5), (0, 10, 3), 5, 5200, (0.70, 0.92, 1.0))
    kit.soft_light((-2, -6, 7), (0, 12, 2), 2, 1800, (1.0, 0.78, 0.86))


def hidra():
    kit.camera((0, -9, 1.9), (0, 10, 4.2), lens=30)
    def waves(x, y):
        return .28 * math.sin(y * .9 + .6 * math.sin(x * .5)) * smooth(60, 0, y)
    kit.height_field('sea', steps(-80, 80, 200), steps(-12, 160, 200), waves, 'water')
    turned([(0, 0), (9, 0)], glowing((0.86, 1.0, 0.72), 1.5), 48, at=(17, 110, 38), lean=(90, 0, 0))             # the moon
    skin = scales((0.03, 0.34, 0.20), 3.2)
    for x, y, size, looks_to in ((0, 11, 1.7, 1), (-2.6, 10, 1.25, -1), (2.9, 10, 1.2, 1), (-4.9, 9, .85, -1), (5.3, 9, .8, 1)):
        dragon_neck((x, y, .3), skin, size, looks_to, deep=1.5)
    kit.soft_light((-7, 0, 8), (0, 10, 4), 3, 1500, (0.55, 1.0, 0.80))
    for x, y, size in ((-8, 14, 1.0), (8.5, 17, 1.0), (-11, 26, 1.2)):
        model('Objects/sunken_column', (x, y, -.5), x * 20, size)


def meley():
    kit.camera((0, -7, 2.0), (0, 8, 3.4), lens=30)
    def heap(x, y):
        return 2.1 * smooth(9, 0, math.dist((x * .8, y), (0, 6))) + .12 * rough(x, y, 1.2)
    land(heap, COIN, 20, 30)
    luck = random.Random(2)
    for _ in range(420):
        x, y = luck.gauss(0, 4.2), luck.uniform(-4, 9)
        lean = luck.uniform(-50, 50), luck.uniform(-50, 50), 0
        turned([(0, 0), (.17, 0), (.17, .05), (0, .05)], COIN, 12, at=(x, y, heap(x, y) + .03), lean=lean)
    ruby, sapphire, emerald = (0.9, .02, .04), (.03, .3, 1.0), (.03, .8, .25)
    for x, y, colour in ((-2.4, -1.6, ruby), (2.2, -2.0, sapphire), (-.6, -2.6, emerald), (3.4, .6, ruby)):
        turned([(0, -.22), (.22, 0), (0, .22)], shining(colour, 0, .05, .6), 8, at=(x, y, 1.05), lean=(20, 20, 0), edge=10)
    dragon_neck((-.6, 8.5, -.5), scales((0.55, 0.025, 0.025), 3.0), 1.7)
    kit.soft_light((-6, 1, 7), (0, 8, 4), 3, 2600, (1.0, 0.55, 0.24))
    kit.soft_light((4, 14, 4), (0, 8, 4), 4, 4200, (1.0, 0.40, 0.10))
    kit.soft_light((0, -6, 6), (0, 3, 1), 2, 900, (1.0, 0.86, 0.60))


def wukongdg():
    kit.camera((0, -9, 1.8), (0, 12, 4.6), lens=30)
    land(lambda x, y: .25 * rough(x, y, 5), 'ground', 50, 90)
    s = Shape()
    for i in range(5):
        half, z = 6.6 - i * 1.15, i * 1.15
        s.box((-half, 16, z + .575), (half, 16, z + .575), 2 * half, 1.15, MOSSY_STONE, up=(0, 0, 1))
    for i in range(12):
        s.box((-1.3, 8.9 + i * .46, .2 + i * .46), (1.3, 8.9 + i * .46, .2 + i * .46), .6, .46, SANDSTONE)
    s.place('temple')
    relief('monkey', (0, 14.2, 5.6), 4.4, COIN, 0, .9)
    parts = [kit.pattern_for_copies(part) for part in broad_tree(3)]
    trees = (-9, 9, 2.0), (9.5, 10, 2.1), (-12, 18, 2.6), (12.5, 20, 2.7), (-6, 27, 2.6), (7, 28, 2.6), (0, 32, 2.8)
    for i, (x, y, size) in enumerate(trees):
        for part in parts:
            kit.copy_of(part, (x, y, 0), i * 77, size)
    for side in (-1, 1):
        fire((side * 2.6, 7, .9), 90, 1.8)
        turned([(.2, 0), (.15, .6), (.4, .9), (0, .9)], MOSSY_STONE, at=(side * 2.6, 7, 0))


def piramide():
    kit.camera((0, -9, 1.8), (0, 30, 8.4), lens=30)
    land(lambda x, y: 1.1 * rough(x, y, 16) + .10 * math.sin(2.6 * y + 3 * rough(x, y, 9)), SAND, 130, 190)
    for x, y, half in ((5, 66, 20), (-30, 84, 13), (42, 100, 15)):
        s, courses = Shape(), 48
        for i in range(courses):
            side, tall = half * (1 - i / courses), half * 1.2 / courses
            low, high = ([Vector((a * side, b * side, z)) for a, b in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
                         for z in (i * tall, (i + 1) * tall))
            s.band(low, high, SANDSTONE)
            s.face(high, SANDSTONE)
        s.place('pyramid', (x, y, 0), 32)
    caravan = (-4.6, 7, 'NPCs/porter'), (-2.4, 7.4, 'Monsters/pony'), (.6, 8, 'Monsters/pony'), (3.2, 8.6, 'NPCs/herbalist')
    for x, y, who in caravan:
        model(who, (x, y, 1.1 * rough(x, y, 16)), 100, 1.25)


FIERY = air((0.55, 0.09, 0.03), [(0.0, (1.5, 0.42, 0.06)), (0.25, (0.85, 0.10, 0.04)), (0.7, (0.16, 0.01, 0.05))],
            ((0.5, 0.7, 0.2), 3.5, (1.0, 0.4, 0.12)), 160)
HOARD = air((0.06, 0.010, 0.04), [(0.0, (0.34, 0.05, 0.07)), (0.4, (0.07, 0.008, 0.05)), (0.9, (0.01, 0.002, 0.02))],
            ((-0.4, -0.5, 0.7), 1.6, (1.0, 0.80, 0.50)), 60)
VIOLET = air((0.16, 0.05, 0.36), [(0.0, (0.52, 0.20, 1.0)), (0.4, (0.16, 0.04, 0.42)), (0.9, (0.04, 0.01, 0.12))],
             ((-0.4, 0.5, 0.6), 1.2, (0.7, 0.45, 1.0)), 40)
MORNING = air((0.92, 0.62, 0.30), [(0.0, (1.5, 0.95, 0.40)), (0.3, (0.50, 0.62, 0.50)), (0.8, (0.04, 0.20, 0.30))],
              ((0.1, 0.9, 0.35), 3.5, (1.0, 0.74, 0.42)), 60)
CRYPT = air((0.02, 0.05, 0.05), [(0.0, (0.02, 0.05, 0.05)), (1.0, (0.02, 0.03, 0.04))],
            ((0, -1, 1), 0.1, (0.6, 0.8, 1.0)), 400)
FROZEN = air((0.30, 0.62, 1.0), [(0.0, (0.62, 1.0, 1.4)), (0.3, (0.10, 0.38, 0.90)), (0.9, (0.02, 0.08, 0.34))],
             ((0.4, 0.6, 0.7), 1.6, (0.8, 0.92, 1.0)), 110)
MOONLIT = air((0.05, 0.20, 0.24), [(0.0, (0.25, 0.60, 0.52)), (0.3, (0.06, 0.26, 0.34)), (0.9, (0.01, 0.05, 0.14))],
              ((0.3, 0.8, 0.5), 1.6, (0.7, 1.0, 0.85)), 120)
SUNNY = air((0.72, 0.74, 0.48), [(0.0, (1.0, 0.92, 0.56)), (0.25, (0.20, 0.54, 0.90)), (0.8, (0.03, 0.18, 0.60))],
            ((-0.6, -0.4, 0.7), 5.0, (1.0, 0.84, 0.56)), 150,
            leaves=((0.06, 0.18, 0.02), (0.14, 0.32, 0.04)), grass=((0.06, 0.13, 0.02), (0.14, 0.24, 0.04)))
DESERT = air((0.95, 0.68, 0.40), [(0.0, (1.1, 0.74, 0.44)), (0.2, (0.20, 0.48, 0.86)), (0.8, (0.02, 0.14, 0.56))],
             ((-0.85, -0.12, 0.40), 5.5, (1.0, 0.70, 0.36)), 1500)

TRIALS = {                                # name: (what to build, air, exposure)
    'demon_tower': (demon_tower, FIERY, 0.1), 'baroness': (baroness, VIOLET, 0.5), 'beran': (beran, MORNING, 0.0),
    'azrael': (azrael, CRYPT, 0.4), 'razador': (razador, FIERY, 0.0), 'nemere': (nemere, FROZEN, 0.0),
    'hidra': (hidra, MOONLIT, 0.4), 'meley': (meley, HOARD, 0.3), 'wukongdg': (wukongdg, SUNNY, 0.1),
    'piramide': (piramide, DESERT, 0.0),
}


if __name__ == '__main__':
    wanted = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
    for name in wanted or TRIALS:
        build, its_air, exposure = TRIALS[name]
        begin(its_air)
        build()
        kit.render(f'trials/{name}', SIZE, 96, exposure=exposure)
