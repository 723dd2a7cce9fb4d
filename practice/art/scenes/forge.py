"""Small smooth things: turned, drawn out along a path, or cut from a sheet. Each function puts one into the scene.

    turned([(.1, 0), (.3, .2), (.1, .8)], GLASS)       a vase: (radius, height)
    drawn([((0, 0, 0), .1), ((0, 0, 1), .02)], IVORY)  a thorn: (point, radius)
    cut([(-1, 0), (1, 0), (0, 1)], .1, STEEL)          a flat triangle, a tenth thick, in the plane of x and z"""
import math

import bpy
from mathutils import Matrix, Vector

import looks
from kit import link


def body(rings, look, closed=True, finer=0, edge=38, loop=True):
    """A smooth skin over rings of equally many points; edges sharper than that many degrees stay sharp.
    Without loop the rings are strips, and the skin is an open sheet."""
    count = len(rings[0])
    points = [tuple(p) for r in rings for p in r]
    faces = [(k * count + i, k * count + (i + 1) % count, (k + 1) * count + (i + 1) % count, (k + 1) * count + i)
             for k in range(len(rings) - 1) for i in range(count if loop else count - 1)]
    if closed:
        faces += [tuple(range(count))[::-1], tuple(range(len(points) - count, len(points)))]
    return solid(points, faces, look, finer, edge)


def solid(points, faces, look, finer=0, edge=38):
    mesh = bpy.data.meshes.new('thing')
    mesh.from_pydata(points, [], faces)
    mesh.polygons.foreach_set('use_smooth', [True] * len(faces))
    mesh.use_auto_smooth, mesh.auto_smooth_angle = True, math.radians(edge)
    mesh.materials.append(looks.material(look))
    item = link(bpy.data.objects.new('thing', mesh))
    if finer:
        item.modifiers.new('finer', 'SUBSURF').render_levels = finer
    return item


def turned(profile, look, sides=40, flat=1.0, at=(0, 0, 0), lean=(0, 0, 0), edge=38):
    """flat squeezes it from front to back; lean turns it about the three axes, in degrees."""
    rings = [[(math.cos(math.tau * i / sides) * r, math.sin(math.tau * i / sides) * r * flat, z) for i in range(sides)]
             for r, z in profile]
    return moved(body(rings, look, edge=edge), at, lean)


def drawn(path, look, sides=12, flat=1.0, finer=0, at=(0, 0, 0), lean=(0, 0, 0)):
    """A round rod along a path of (point, radius); flat squeezes it across."""
    points = [Vector(p) for p, _ in path]
    rings, across = [], Vector((0, 1, 0))
    for i, (_, radius) in enumerate(path):
        along = (points[min(i + 1, len(path) - 1)] - points[max(i - 1, 0)]).normalized()
        across = (across - along * across.dot(along)).normalized()
        side = along.cross(across)
        angles = [math.tau * k / sides for k in range(sides)]
        rings.append([points[i] + (side * math.cos(a) + across * math.sin(a) * flat) * radius for a in angles])
    return moved(body(rings, look, finer=finer), at, lean)


def curve(start, middle, end, thick, thin, steps=12):
    """A path for drawn() that bends towards its middle and changes its radius evenly."""
    start, middle, end = Vector(start), Vector(middle), Vector(end)
    return [(start * (1 - t) ** 2 + middle * 2 * t * (1 - t) + end * t * t, thick + (thin - thick) * t)
            for t in (i / steps for i in range(steps + 1))]


def hoop(radius, thick, look, tall=1.0, at=(0, 0, 0), lean=(0, 0, 0), share=1.0, sides=48):
    """A ring, or a share of one; tall stretches its section along the axis."""
    rings = []
    for i in range(sides + (share < 1)):
        a = math.tau * share * i / sides
        rings.append([((radius + math.cos(b) * thick) * math.cos(a), (radius + math.cos(b) * thick) * math.sin(a),
                       math.sin(b) * thick * tall)
                      for b in (math.tau * k / 14 for k in range(14))])
    if share == 1:
        rings.append(rings[0])
    return moved(body(rings, look, closed=share < 1), at, lean)


def cut(outline, thick, look, bevel=0.02, at=(0, 0, 0), lean=(0, 0, 0)):
    count = len(outline)
    points = [(x, y, z) for y in (-thick / 2, thick / 2) for x, z in outline]
    faces = [tuple(range(count)), tuple(range(2 * count - 1, count - 1, -1))]
    faces += [((i + 1) % count, i, count + i, count + (i + 1) % count) for i in range(count)]
    item = solid(points, faces, look)
    edge = item.modifiers.new('bevel', 'BEVEL')
    edge.width, edge.segments = bevel, 3
    return moved(item, at, lean)


def mirrored(half):
    """The whole outline from its right half, given from the top down."""
    return half + [(-x, z) for x, z in half[::-1] if x]


def moved(item, at, lean):
    x, y, z = (Matrix.Rotation(math.radians(degrees), 4, axis) for degrees, axis in zip(lean, 'XYZ'))
    item.matrix_world = Matrix.Translation(at) @ z @ x @ y
    return item


def turn_all(degrees, axis='Z'):
    """Turns everything that is in the scene so far."""
    for item in bpy.context.scene.objects:
        item.matrix_world = Matrix.Rotation(math.radians(degrees), 4, axis) @ item.matrix_world


def lean_all(degrees):
    """To the right: most things look livelier aslant."""
    turn_all(degrees, 'Y')
