"""Writes models as GLB files: meshes, their textures, bones and clips.

The scripts build in metres with z up, and figures look along -y. The files are in centimetres with y up, and look along z,
as the client expects them. The same model always gives the same bytes."""
import io
import json
import struct

import numpy as np
from PIL import Image

from rig import times

FLOAT, BYTE, UBYTE, SHORT, USHORT = 5126, 5120, 5121, 5122, 5123
KINDS = {FLOAT: np.float32, BYTE: np.int8, UBYTE: np.uint8, SHORT: np.int16, USHORT: np.uint16}
WIDTHS = {1: 'SCALAR', 2: 'VEC2', 3: 'VEC3', 4: 'VEC4', 16: 'MAT4'}
VERTICES, TRIANGLES = 34962, 34963
MOVES = -1                                # stands for the view of all clips until the file is saved


def turned(points):
    """From the scripts' axes to the file's."""
    points = np.asarray(points, float)
    return np.stack([points[..., 0], points[..., 2], -points[..., 1]], -1)


# Bones keep the scripts' axes, as the client has it: what it hangs on one it turns up again. Only the first bone is turned over,
# and those that hold weapons are turned back, so that blades point ahead. Turns as w, x, y, z.
OVER, BACK = np.array((.5 ** .5, -.5 ** .5, 0, 0)), np.array((.5 ** .5, .5 ** .5, 0, 0))


def holds_weapon(bone):
    return bone.startswith('equip')


class Glb:
    def __init__(self, size=1.0):
        self.size = 100 * size
        self.bytes = bytearray()
        self.moves = bytearray()                               # the numbers of all clips
        self.lists = {}
        self.json = {'asset': {'version': '2.0'}, 'scene': 0, 'scenes': [{'nodes': []}], 'nodes': [], 'meshes': [],
                     'accessors': [], 'bufferViews': [], 'materials': []}

    def add(self, kind, thing):
        """Appends to one of the document's lists and tells the number."""
        entries = self.json.setdefault(kind, [])
        entries.append(thing)
        return len(entries) - 1

    # ---- lists of numbers

    def view(self, data, **more):
        self.bytes += bytes(-len(self.bytes) % 4)
        start = len(self.bytes)
        self.bytes += data
        return self.add('bufferViews', {'buffer': 0, 'byteOffset': start, 'byteLength': len(data), **more})

    def numbers(self, values, kind=FLOAT, target=None, whole=False, limits=False):
        """values = one row for each entry. Whole numbers are stored as they are, others of a small kind as parts of one."""
        values = np.atleast_1d(np.asarray(values))
        rows = values.reshape(len(values), -1)
        parts = kind != FLOAT and not whole
        if parts:
            rows = np.rint(rows * np.iinfo(KINDS[kind]).max)
        rows = np.ascontiguousarray(rows.astype(KINDS[kind]))
        key = (rows.tobytes(), rows.shape, kind, target)
        if key in self.lists:                                  # many clips have the same times
            return self.lists[key]
        entry = {'componentType': kind, 'count': len(rows), 'type': WIDTHS[rows.shape[1]]}
        if target:
            more, stored = {'target': target}, rows
            if target == VERTICES and rows.strides[0] % 4:
                stored = np.zeros((len(rows), rows.shape[1] + -rows.shape[1] % (4 // rows.itemsize)), rows.dtype)
                stored[:, :rows.shape[1]] = rows
                more['byteStride'] = stored.strides[0]
            entry['bufferView'] = self.view(stored.tobytes(), **more)
        else:
            entry['bufferView'], entry['byteOffset'] = MOVES, len(self.moves)
            self.moves += rows.tobytes() + bytes(-rows.nbytes % 4)
        if parts:
            entry['normalized'] = True
        if limits:
            entry['min'], entry['max'] = rows.min(0).tolist(), rows.max(0).tolist()
        self.lists[key] = self.add('accessors', entry)
        return self.lists[key]

    # ---- looks

    def texture(self, picture, quality=82):
        """picture = rows of colours from 0 to 1, the lowest first."""
        pixels = np.rint(np.clip(picture[::-1], 0, 1) * 255).astype(np.uint8)
        file = io.BytesIO()
        Image.fromarray(pixels).save(file, 'JPEG', quality=quality, optimize=True)
        image = self.add('images', {'bufferView': self.view(file.getvalue()), 'mimeType': 'image/jpeg'})
        return self.add('textures', {'source': image})

    def material(self, name, texture):
        look = {'baseColorTexture': {'index': texture}, 'metallicFactor': 0}
        return self.add('materials', {'name': name, 'pbrMetallicRoughness': look})

    # ---- shapes

    def mesh(self, name, surface, material, skin=None):
        """surface.points, normals, places on the texture (0 to 1, upwards), triangles; colours, joints and weights if any."""
        arrays = {'POSITION': self.numbers(turned(surface.points) * self.size, target=VERTICES, limits=True),
                  'NORMAL': self.numbers(turned(surface.normals), BYTE, VERTICES),
                  'TEXCOORD_0': self.numbers(surface.places * (1, -1) + (0, 1), *surface.place_kind, VERTICES)}
        if surface.colours is not None:
            arrays['COLOR_0'] = self.numbers(surface.colours, UBYTE, VERTICES)
        if skin is not None:
            arrays['JOINTS_0'] = self.numbers(surface.joints, UBYTE, VERTICES, whole=True)
            arrays['WEIGHTS_0'] = self.numbers(even_weights(surface.weights), UBYTE, VERTICES)
        self.json['extensionsUsed'] = self.json['extensionsRequired'] = ['KHR_mesh_quantization']      # for the normals
        triangles = self.numbers(surface.triangles.reshape(-1), USHORT, TRIANGLES, whole=True)
        mesh = self.add('meshes', {'name': name, 'primitives': [
            {'attributes': arrays, 'indices': triangles, 'material': material}]})
        node = {'name': name, 'mesh': mesh}
        if skin is not None:
            node['skin'] = skin
        return self.node(node)

    def node(self, node, parent=None):
        number = self.add('nodes', node)
        above = self.json['scenes'][0]['nodes'] if parent is None else self.json['nodes'][parent].setdefault('children', [])
        above.append(number)
        return number

    # ---- bones

    def skeleton(self, bones, sizes={}):
        """bones = {name: (name of the bone above or None, where it begins)}. sizes = {bone: (how much larger, how many metres higher)}
        what moves with it is drawn."""
        numbers = {}
        for name, (above, place) in bones.items():
            start = np.subtract(place, bones[above][1]) if above else turned(place)
            bone = {'name': name, 'translation': rounded(start * self.size)}
            if not above or holds_weapon(name):
                bone['rotation'] = np.roll(BACK if above else OVER, -1).round(6).tolist()
            if name in sizes:
                bone['scale'] = [sizes[name][0]] * 3
            numbers[name] = self.node(bone, numbers[above] if above else None)
        binds = []
        for name, (_, place) in bones.items():
            bind = np.eye(4)
            if not holds_weapon(name):
                bind[1:3, 1:3] = (0, 1), (-1, 0)
            bind[3, :3] = -(turned(place) if holds_weapon(name) else np.asarray(place)) * self.size
            bind[3, 2] += sizes.get(name, (1, 0))[1] * self.size
            binds.append(bind.reshape(-1))
        return self.add('skins', {'joints': list(numbers.values()), 'inverseBindMatrices': self.numbers(binds)}), numbers

    def clip(self, name, tracks, nodes):
        """tracks = {(bone, 'rotation' or 'translation'): (times, values)}, in the scripts' axes."""
        samplers, channels = [], []
        first = self.json['scenes'][0]['nodes']
        for (bone, path), (moments, values) in tracks.items():
            is_first = nodes[bone] in first
            if path == 'rotation':                             # w, x, y, z
                turns = [times(OVER, turn) if is_first else times(turn, BACK) if holds_weapon(bone) else turn for turn in values]
                output = self.numbers(np.roll(turns, -1, 1), SHORT)
            else:
                output = self.numbers((turned(values) if is_first else values) * self.size)
            samplers.append({'input': self.numbers(moments, limits=True), 'output': output})
            channels.append({'sampler': len(samplers) - 1, 'target': {'node': nodes[bone], 'path': path}})
        self.add('animations', {'name': name, 'samplers': samplers, 'channels': channels})

    def save(self, path):
        if self.moves:
            view = self.view(self.moves)
            for entry in self.json['accessors']:
                if entry['bufferView'] == MOVES:
                    entry['bufferView'] = view
        self.json['buffers'] = [{'byteLength': len(self.bytes)}]
        text = json.dumps({key: value for key, value in self.json.items() if value}, separators=(',', ':')).encode()
        text += b' ' * (-len(text) % 4)
        data = bytes(self.bytes) + bytes(-len(self.bytes) % 4)
        with open(path, 'wb') as file:
            file.write(struct.pack('<4sII', b'glTF', 2, 28 + len(text) + len(data)))
            file.write(struct.pack('<I4s', len(text), b'JSON') + text + struct.pack('<I4s', len(data), b'BIN\0') + data)


def rounded(values):
    return [round(float(value), 3) for value in values]


def even_weights(weights):
    """Stored in 255 steps, they still add up to one."""
    steps = np.rint(weights * 255)
    steps[np.arange(len(steps)), weights.argmax(1)] += 255 - steps.sum(1)
    return steps / 255
