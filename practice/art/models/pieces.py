"""Builds painted models out of pieces, each a surface of rows of points: a sleeve, a boot, a lock of hair.

    boot = tube([((0, 0, .3), .06), ((0, 0, 0), .05)], leather(BROWN), bones=['calf_l', 'foot_l'])
    model = Model([boot, mirrored(boot)])
    picture = model.paint(256)

A piece knows its paint: a function that gets a Canvas with the places of all points of its texture, and answers their colours.
All pieces share one texture. Corners and crevices are darkened by what stands around them."""
import math
from dataclasses import dataclass, field, replace

import numpy as np

from glb import USHORT
from rig import degrees, moved

PAD = 2                                   # points of the texture that go on around each piece, against seams


@dataclass(frozen=True)
class Piece:
    rows: np.ndarray                      # points as (row, column, 3); seen from outside, the next row lies to the left
    paint: object
    bones: object = ()                    # names, of which the nearest move a point; or a function from points to weights
    closed: bool = True                   # the last column is the first one again
    detail: object = 1.0                  # how much of the texture it gets; or how much across, and how much along
    twin: 'Piece' = None                  # shares the texture of that one

    @property
    def bends(self):
        """How far each row lies from the first, along the surface."""
        steps = np.linalg.norm(np.diff(self.rows, axis=0), axis=2).mean(1)
        return np.concatenate([[0], np.cumsum(np.maximum(steps, 1e-5))])

    @property
    def width(self):
        return np.linalg.norm(np.diff(self.rows, axis=1), axis=2).sum(1).max()

    @property
    def normals(self):
        a, b, c, d = self.rows[:-1, :-1], self.rows[:-1, 1:], self.rows[1:, 1:], self.rows[1:, :-1]
        faces = np.cross(c - a, d - b)
        sums = np.zeros_like(self.rows)
        for rows in (slice(None, -1), slice(1, None)):
            for columns in (slice(None, -1), slice(1, None)):
                sums[rows, columns] += faces
        if self.closed:
            sums[:, 0] = sums[:, -1] = sums[:, 0] + sums[:, -1]
        points = np.ptp(self.rows, axis=1).max(1) < 1e-3                     # rows that are one point: a tip has one normal
        sums[points] = sums[points].sum(1, keepdims=True)
        return sums / np.maximum(np.linalg.norm(sums, axis=2, keepdims=True), 1e-12)


@dataclass(frozen=True)
class Lit(Piece):
    """Light falls on it as `lit` tells, not as its shape does: so no seam shows between it and its neighbours."""
    lit: np.ndarray = None
    normals = property(lambda self: self.lit)


# ---------------------------------------------------------------- making pieces

def tube(path, paint, bones=(), sides=10, square=1.0, front=(0, 1, 0), warp=None, detail=1.0):
    """Rings around a path of (middle, half width[, half depth[, direction]]). A power below 1 makes them squarer. Columns are
    counted from the side that `front` names; warp(points, row, angles) moves the points of one ring."""
    middles = [np.array(step[0], float) for step in path]
    angles = np.radians(90 + 360 * np.arange(sides + 1) / sides)
    rows, last, way = [], np.array(front, float), None
    for i, step in enumerate(path):
        along = np.array(step[3], float) if len(step) > 3 else middles[min(i + 1, len(path) - 1)] - middles[max(i - 1, 0)]
        if np.linalg.norm(along) < 1e-6:
            along = way if way is not None else middles[min(i + 2, len(path) - 1)] - middles[i]
        along = along / max(np.linalg.norm(along), 1e-9)
        if way is not None and along @ way < -.3:              # a rim that is folded back isn't turned over
            along = -along
        way = along
        up = np.array(front, float) - along * np.dot(front, along)
        if np.linalg.norm(up) < .05 or last @ up < 0:          # the path runs towards the front: it goes on as before
            up = last - along * (last @ along)
        last = up = up / np.linalg.norm(up)
        side = np.cross(up, along)
        c, s = np.cos(angles), np.sin(angles)
        c, s = np.sign(c) * abs(c) ** square, np.sign(s) * abs(s) ** square
        wide, deep = step[1], step[2] if len(step) > 2 else step[1]
        ring = middles[i] + side * (c * wide)[:, None] + up * (s * deep)[:, None]
        rows.append(warp(ring, i, angles) if warp else ring)
    rows = np.array(rows)
    rows[:, -1] = rows[:, 0]
    return Piece(rows, paint, bones, detail=detail)


def ended(path, before=True, after=True):
    """The same path with closed, slightly rounded ends."""
    path = [tuple(step) for step in path]
    first, last = path[0], path[-1]
    tip = lambda step: (step[0], 1e-4, 1e-4, *step[3:])
    return ([tip(first)] if before else []) + path + ([tip(last)] if after else [])


def lipped(path, lip, after=False):
    """The same path with its first ring, or with both, folded inwards by so much."""
    inside = lambda step: (step[0], step[1] - lip, step[2] - lip, *step[3:])
    return [inside(path[0])] + list(path) + ([inside(path[-1])] if after else [])


def nudged(ring, x=0, y=0, z=0):
    """For warps: the points of a ring, each moved by so much."""
    return ring + np.stack(np.broadcast_arrays(x, y, z, ring[:, 0])[:3], -1)


def strand(start, middle, end, thick, paint, bones, flat=.5, steps=5, sides=5, front=(0, 1, 0)):
    """Bends towards its middle; it is full there and pointed at its end."""
    start, middle, end = (np.array(p, float) for p in (start, middle, end))
    path = []
    for i in range(steps):
        t = i / (steps - 1)
        full = max(.02, math.sin(math.pi * min(1, .22 + .80 * t)))
        path.append((start * (1 - t) ** 2 + middle * 2 * t * (1 - t) + end * t * t, thick * full, thick * flat * full))
    return tube(path, paint, bones, sides, front=front, detail=.8)


def ball(middle, radius, paint, bones, sides=8):
    angles = np.radians(np.linspace(-90, 90, 7))
    return tube([(np.add(middle, (0, 0, radius * math.sin(a))), max(1e-4, radius * math.cos(a))) for a in angles], paint, bones,
                sides)


def mirrored(piece):
    """The same on the other side; the bones ending in _l become those ending in _r."""
    rows = piece.rows[:, ::-1] * (-1, 1, 1)
    if callable(piece.bones):
        weigh = piece.bones
        bones = lambda points: {other_side(bone): weight for bone, weight in weigh(points * (-1, 1, 1)).items()}
    else:
        bones = [other_side(bone) for bone in piece.bones]
    return replace(piece, rows=rows, bones=bones, twin=piece)


def both(pieces):
    return pieces + [mirrored(piece) for piece in pieces]


def other_side(bone):
    return bone[:-2] + {'_l': '_r', '_r': '_l'}.get(bone[-2:], bone[-2:])


def laid(pieces, at, turn=(0, 0, 0), size=1.0):
    """The same things elsewhere, turned by degrees as bones are. Their paint still finds its place, but light comes from above."""
    basis = np.array([moved(degrees(*turn), axis) for axis in np.eye(3)]) * size

    moved_to = {}                         # by the piece that it was; twins come after what they share a texture with
    for piece in pieces:
        own = lambda c, paint=piece.paint: paint(replace(c, place=(c.place - at) @ basis.T / size ** 2))
        twin = moved_to[id(piece.twin)] if piece.twin else None
        moved_to[id(piece)] = replace(piece, rows=piece.rows @ basis + at, paint=own, twin=twin)
    return list(moved_to.values())


# ---------------------------------------------------------------- painting

@dataclass
class Canvas:
    """What a paint knows about the points of a piece's texture: arrays of the same height and width."""
    place: np.ndarray
    normal: np.ndarray
    along: np.ndarray                     # metres from the first row
    left: np.ndarray                      # metres to the last row
    around: np.ndarray                    # 0 to 1
    unshaded: np.ndarray = field(default=None)                 # how much the paint keeps out of the shade
    relief: np.ndarray = field(default=None)                   # metres by which the paint raises folds, seams and rims

    x = property(lambda self: self.place[..., 0])
    y = property(lambda self: self.place[..., 1])
    z = property(lambda self: self.place[..., 2])


def canvas_of(piece, width, height):
    bends = piece.bends
    inner = lambda count: np.clip((np.arange(count) - PAD + .5) / (count - 2 * PAD), 0, 1)
    along, around = inner(height) * bends[-1], inner(width)
    row, column = np.interp(along, bends, np.arange(len(bends))), around * (piece.rows.shape[1] - 1)
    place, normal = between(piece.rows, row, column), between(piece.normals, row, column)
    normal /= np.maximum(np.linalg.norm(normal, axis=2, keepdims=True), 1e-9)
    along = np.broadcast_to(along[:, None], place.shape[:2])
    around = np.broadcast_to(around[None], place.shape[:2])
    return Canvas(place, normal, along, bends[-1] - along, around, np.zeros(place.shape[:2]), np.zeros(place.shape[:2]))


def between(grid, row, column):
    i, j = np.minimum(row.astype(int), len(grid) - 2), np.minimum(column.astype(int), grid.shape[1] - 2)
    s, t = (row - i)[:, None, None], (column - j)[None, :, None]
    at = lambda di, dj: grid[np.ix_(i + di, j + dj)]
    return (at(0, 0) * (1 - t) + at(0, 1) * t) * (1 - s) + (at(1, 0) * (1 - t) + at(1, 1) * t) * s


def packed(sizes, side):
    """Places for rectangles of (width, height) on a square, all made larger or smaller alike: (x, y, width, height)."""
    order = sorted(range(len(sizes)), key=lambda i: (-sizes[i][1], i))

    def places(scale):
        shelves, top, found = [], 0, {}                        # each shelf: how far it is filled, and its y
        for i in order:
            wide, high = (max(3, int(size * scale)) + 2 * PAD for size in sizes[i])
            shelf = next((shelf for shelf in shelves if shelf[0] + wide <= side), None)
            if shelf is None:
                if wide > side or top + high > side:
                    return None
                shelf = [0, top]
                shelves.append(shelf)
                top += high
            found[i] = (*shelf, wide, high)
            shelf[0] += wide
        return found

    low, high = 1.0, 20000.0
    for _ in range(40):
        middle = (low + high) / 2
        low, high = (middle, high) if places(middle) else (low, middle)
    return places(low)


VIEWS = 48                                # from all sides
GOLDEN = 2.399963                         # the angle by which each is turned from the one before, so that they spread evenly


def views():
    """Each as the direction to the eye, and how places lie on the picture that it sees: right and up."""
    for i in range(VIEWS):
        height, turn = 1 - (2 * i + 1) / VIEWS, i * GOLDEN
        flat = math.sqrt(1 - height * height)
        eye = np.array((math.cos(turn) * flat, math.sin(turn) * flat, height))
        side = np.cross(eye, (.3, .5, .8))
        side /= np.linalg.norm(side)
        yield eye, np.stack([side, np.cross(eye, side)], 1)


def openness(points, normals, around, grain, reach):
    """How much of the sky each point sees: from all sides one looks which points of `around` lie in front. What stands further
    away than `reach` hardly counts."""
    seen, total = np.zeros(len(points)), np.zeros(len(points))
    for light, picture in views():
        walls, eyes = around @ (picture / grain), points @ (picture / grain)
        corner = np.minimum(walls.min(0), eyes.min(0))
        walls, eyes = (walls - corner).astype(np.int32), (eyes - corner).astype(np.int32)
        wide = max(walls[:, 1].max(), eyes[:, 1].max()) + 1
        front = np.full((max(walls[:, 0].max(), eyes[:, 0].max()) + 1) * wide, -1e9)
        depth = around @ light
        order = np.argsort(depth, kind='stable')
        front[(walls[:, 0] * wide + walls[:, 1])[order]] = depth[order]      # the last one written is the nearest to the light
        facing = normals @ light
        slope = np.sqrt(np.maximum(1 - facing ** 2, 0)) / np.maximum(facing, .25)
        gap = front[eyes[:, 0] * wide + eyes[:, 1]] - points @ light - grain * (1 + 1.2 * slope)
        hidden = np.clip(gap / grain, 0, 1) / (1 + (np.maximum(gap, 0) / reach) ** 2)
        share = np.maximum(facing, 0) * (.6 + .4 * light[2])
        seen += share * (1 - hidden)
        total += share
    return seen / np.maximum(total, 1e-6)


def carved(canvas):
    """How bright a painted relief is: light comes from above and from one side, and grooves lie in the shade."""
    slope = 0
    for axis in (0, 1):
        step = np.gradient(canvas.place, axis=axis)
        rise = np.gradient(canvas.relief, axis=axis) / np.maximum((step ** 2).sum(2), 1e-6)
        slope = slope + step * rise[..., None]
    lit = -(slope @ (.45, -.30, .85))
    return 1 + np.clip(.9 * lit, -.45, .40) + np.clip(25 * canvas.relief, -.28, .12)


SHADE = np.array((.40, .33, .38))         # warm, rather than grey


class Model:
    """Pieces with one texture."""

    def __init__(self, pieces):
        self.pieces = pieces

    def paint(self, side, grain=.012, reach=.22, finish=None):
        own = [piece for piece in self.pieces if piece.twin is None]
        sizes = [np.broadcast_to(piece.detail, 2) * (piece.width, piece.bends[-1]) for piece in own]
        places = packed(sizes, side)
        self.places = {id(piece): places[i] for i, piece in enumerate(own)}
        self.side = side
        canvases = [canvas_of(piece, *places[i][2:]) for i, piece in enumerate(own)]
        points = np.concatenate([canvas.place.reshape(-1, 3) for canvas in canvases])
        normals = np.concatenate([canvas.normal.reshape(-1, 3) for canvas in canvases])
        mirrored = {id(piece.twin) for piece in self.pieces}
        twins = np.concatenate([canvas.place.reshape(-1, 3) for piece, canvas in zip(own, canvases) if id(piece) in mirrored]
                               or [points[:0]]) * (-1, 1, 1)
        around = np.concatenate([points[::5], twins[::5]])     # enough of them to be dense
        open_sky = openness(points, normals, around, grain, reach)
        picture = np.full((side, side, 3), .5)
        start = 0
        for i, (piece, canvas) in enumerate(zip(own, canvases)):
            x, y, wide, high = places[i]
            light = softened(softened(open_sky[start:start + wide * high].reshape(high, wide)))
            start += wide * high
            colour = np.broadcast_to(piece.paint(canvas), (high, wide, 3))
            if finish:
                colour = finish(canvas, colour)
            seen = np.clip(light / .12, 0, 1)[..., None]       # what lies below something else needs no drawing: it would cost bytes
            colour = colour * seen + colour.mean((0, 1)) * (1 - seen)
            canvas.relief *= seen[..., 0]
            light = np.clip(light * 1.12, 0, 1) ** 1.25
            light = (light + (1 - light) * canvas.unshaded)[..., None]
            shade = SHADE + .30 * colour ** 2                  # bright stuffs throw light into their own folds
            picture[y:y + high, x:x + wide] = colour * (shade + (1 - shade) * light) * carved(canvas)[..., None]
        return np.clip(picture, 0, 1)

    def surface(self, bones=None):
        """All pieces as triangles. bones = a Rig, for models that move."""
        parts = [self.part(piece, bones) for piece in self.pieces]
        first = np.cumsum([0] + [len(part.points) for part in parts])
        join = lambda name: None if getattr(parts[0], name) is None else np.concatenate([getattr(p, name) for p in parts])
        return Surface(join('points'), join('normals'), join('places'),
                       np.concatenate([part.triangles + start for part, start in zip(parts, first)]),
                       joints=join('joints'), weights=join('weights'))

    def part(self, piece, bones):
        high, wide = piece.rows.shape[:2]
        x, y, width, height = self.places[id(piece.twin or piece)]
        u = np.linspace(0, 1, wide) if piece.twin is None else np.linspace(1, 0, wide)
        bends = piece.bends
        u, v = np.meshgrid(x + PAD + u * (width - 2 * PAD), y + PAD + bends / bends[-1] * (height - 2 * PAD))
        i, j = (a.reshape(-1) for a in np.meshgrid(np.arange(high - 1), np.arange(wide - 1), indexing='ij'))
        a = i * wide + j
        quads = np.stack([a, a + 1, a + wide + 1, a + wide], 1)
        triangles = quads[:, [[0, 1, 2], [0, 2, 3]]].reshape(-1, 3)
        points = piece.rows.reshape(-1, 3)
        corners = points[triangles]
        area = np.linalg.norm(np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0]), axis=1)
        joints, weights = bones.weights(points, piece.bones) if bones else (None, None)
        return Surface(points, piece.normals.reshape(-1, 3), np.stack([u, v], -1).reshape(-1, 2) / self.side,
                       triangles[area > 1e-9], joints=joints, weights=weights)


@dataclass(frozen=True)
class Solid:
    """A thing without bones."""
    pieces: list
    size: float = 1.0                     # metres, roughly; shade falls half as far
    texture: int = 256                    # points along each side of it


def softened(values):
    values = np.pad(values, 1, 'edge')
    return (values[:-2, 1:-1] + values[2:, 1:-1] + values[1:-1, :-2] + values[1:-1, 2:] + 2 * values[1:-1, 1:-1]) / 6


@dataclass
class Surface:
    points: np.ndarray
    normals: np.ndarray
    places: np.ndarray                    # on the texture
    triangles: np.ndarray
    colours: np.ndarray = None
    joints: np.ndarray = None
    weights: np.ndarray = None
    place_kind: tuple = (USHORT,)
