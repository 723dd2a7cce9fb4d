"""A short way to build things in Blender, to light them and to take their picture.

    hut = Shape()
    hut.box((0, 0, 1), (4, 0, 1), width=0.2, height=0.3, look='timber')
    hut.place('hut', at=(10, 5, 0), turn=30)

One unit is a metre and z points up. A look is the name of a material in looks.py."""
import math
import os

import addon_utils
import bpy
import numpy as np
from mathutils import Matrix, Vector

import looks

HERE = os.path.dirname(os.path.abspath(__file__))
RENDERS = os.path.join(HERE, '..', '..', '..', 'build', 'art')
MODELS = os.path.join(HERE, '..', '..', 'content', 'Assets', 'Models')
UP = Vector((0, 0, 1))


def smooth(low, high, x):
    """0 below low, 1 above high, and a soft way between."""
    t = max(0.0, min(1.0, (x - low) / (high - low)))
    return t * t * (3 - 2 * t)


def steps(start, end, count):
    return [start + (end - start) * i / (count - 1) for i in range(count)]


def ring(centre, radius, sides, height=0.0):
    """Points of a level circle, counter-clockwise."""
    return [Vector((centre[0] + math.cos(math.tau * i / sides) * radius,
                    centre[1] + math.sin(math.tau * i / sides) * radius, height)) for i in range(sides)]


# ---------------------------------------------------------------- shapes

class Shape:
    """Flat faces of several looks. Textures are measured in metres along each face's first edge and upwards from it."""

    def __init__(self):
        self.points, self.faces, self.texture, self.looks = [], [], [], []

    def face(self, points, look, shift=(0.0, 0.0)):
        points = [Vector(p) for p in points]
        right = (points[1] - points[0]).normalized()
        across = points[-1] - points[0]
        up = (across - right * across.dot(right)).normalized()
        first = len(self.points)
        self.points += points
        self.faces.append(range(first, first + len(points)))
        self.texture += [((p - points[0]).dot(right) + shift[0], (p - points[0]).dot(up) + shift[1]) for p in points]
        self.looks.append(look)

    def box(self, start, end, width, height, look, up=UP, taper=1.0):
        """A beam from start to end; its height is measured towards up."""
        start, end = Vector(start), Vector(end)
        side = (end - start).cross(Vector(up)).normalized()
        rise = side.cross(end - start).normalized()
        corners = [side * x * width / 2 + rise * y * height / 2 for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
        near, far = [start + c for c in corners], [end + c * taper for c in corners]
        for i in range(4):
            self.face((near[i], far[i], far[i - 3], near[i - 3]), look, (i * 1.7, 0))
        self.face(near, look)
        self.face(far, look)

    def band(self, low, high, look, height=0.0):
        """Faces between two rings of points; height is where this band's texture begins."""
        for i in range(len(low)):
            self.face((low[i - 1], low[i], high[i], high[i - 1]), look, (i * (low[i] - low[i - 1]).length, height))

    def turned(self, foot, profile, look, sides=18):
        """A body from the lathe; profile = [(radius, height above the foot)]."""
        foot = Vector(foot)
        rings = [ring(foot, radius, sides, foot.z + height) for radius, height in profile]
        for low, high in zip(rings, rings[1:]):
            self.band(low, high, look, low[0].z)

    def place(self, name, at=(0, 0, 0), turn=0.0, size=1.0):
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata(self.points, [], self.faces)
        names = list(dict.fromkeys(self.looks))
        for look in names:
            mesh.materials.append(looks.material(look))
        mesh.polygons.foreach_set('material_index', [names.index(look) for look in self.looks])
        mesh.uv_layers.new(name='metres').data.foreach_set('uv', [x for mark in self.texture for x in mark])
        return link(bpy.data.objects.new(name, mesh), at, turn, size)


def link(item, at=(0, 0, 0), turn=0.0, size=1.0):
    """Puts a Blender object into the scene; turn is in degrees."""
    bpy.context.scene.collection.objects.link(item)
    item.location, item.rotation_euler.z, item.scale = at, math.radians(turn), (size,) * 3
    return item


def copy_of(item, at, turn=0.0, size=1.0):
    """Another one of the same mesh: costs no memory."""
    return link(bpy.data.objects.new(item.name, item.data), at, turn, size)


def pattern_for_copies(item):
    item.hide_render = True
    return item


def model(name, folder=MODELS):
    """What stands in the game, by its place among the models, as a pattern for copies in metres; people wait. Looks towards -y."""
    np.bool = bool                                             # the importer still knows it by this name
    addon_utils.enable('io_scene_gltf2')
    bpy.ops.import_scene.gltf(filepath=os.path.join(folder, f'{name}.glb'))
    imported = bpy.context.selected_objects
    item = next(thing for thing in imported if thing.type == 'MESH' and thing.data.materials)
    picture = next(node.image for node in item.active_material.node_tree.nodes if node.type == 'TEX_IMAGE')
    mesh = bpy.data.meshes.new_from_object(item.evaluated_get(bpy.context.evaluated_depsgraph_get()))
    mesh.transform(Matrix.Scale(0.01, 4) @ item.matrix_world)
    for thing in imported:
        bpy.data.objects.remove(thing)
    mesh.materials.clear()
    mesh.materials.append(looks.painted(name, picture, lit='Col' in mesh.color_attributes))
    return pattern_for_copies(link(bpy.data.objects.new(name, mesh)))


def surface(name, points, faces, look, soft=False):
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata(points, [], faces)
    mesh.polygons.foreach_set('use_smooth', [soft] * len(faces))
    mesh.materials.append(looks.material(look))
    return link(bpy.data.objects.new(name, mesh))


def height_field(name, xs, ys, height, look):
    points = [(x, y, height(x, y)) for y in ys for x in xs]
    wide = len(xs)
    faces = [(j * wide + i, j * wide + i + 1, (j + 1) * wide + i + 1, (j + 1) * wide + i)
             for j in range(len(ys) - 1) for i in range(wide - 1)]
    return surface(name, points, faces, look, soft=True)


# ---------------------------------------------------------------- light

def towards(place, target):
    return (Vector(place) - Vector(target)).to_track_quat('Z', 'Y').to_euler()


def light(kind, at, power, colour, **settings):
    lamp = bpy.data.lights.new(kind.lower(), kind)
    lamp.energy, lamp.color = power, colour
    for name, value in settings.items():
        setattr(lamp, name, value)
    return link(bpy.data.objects.new(kind.lower(), lamp), at)


def soft_light(at, target, size, power, colour):
    light('AREA', at, power, colour, size=size).rotation_euler = towards(at, target)


def sun(direction, strength, colour, softness=2.0):
    """Shines from that direction."""
    light('SUN', (0, 0, 0), strength, colour, angle=math.radians(softness)).rotation_euler = towards(direction, (0, 0, 0))


# ---------------------------------------------------------------- camera

def camera(at, target, lens=32.0, sharp_at=None):
    """What lies behind that distance is a little soft, if one is given."""
    eye = link(bpy.data.objects.new('camera', bpy.data.cameras.new('camera')), at)
    eye.rotation_euler = towards(at, target)
    eye.data.lens, eye.data.clip_end = lens, 3000
    if sharp_at:
        eye.data.dof.use_dof, eye.data.dof.focus_distance, eye.data.dof.aperture_fstop = True, sharp_at, 5.0
    bpy.context.scene.camera = eye


def empty_scene():
    bpy.ops.wm.read_factory_settings(use_empty=True)
    looks.forget()


def render(name, size, samples, transparent=False, exposure=0.0, contrast='Medium High Contrast'):
    scene = bpy.context.scene
    scene.render.engine = 'CYCLES'
    scene.cycles.samples = samples
    scene.cycles.use_denoising = False                         # Debian's Blender is built without the denoiser
    scene.cycles.max_bounces, scene.cycles.transparent_max_bounces = 4, 48
    scene.cycles.sample_clamp_indirect = 3.0
    scene.render.film_transparent = transparent
    scene.view_settings.view_transform = 'Filmic'
    scene.view_settings.look = contrast
    scene.view_settings.exposure = exposure
    scene.render.resolution_x, scene.render.resolution_y = size
    scene.render.image_settings.color_mode = 'RGBA' if transparent else 'RGB'
    scene.render.filepath = os.path.join(RENDERS, name + '.png')
    bpy.ops.render.render(write_still=True)
