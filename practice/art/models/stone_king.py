"""The king of stone who sits behind the tower's treasure: one of the moor's figures, hewn more coarsely."""
from dataclasses import replace

import numpy as np

from classes import figure
from drowned import Drowned
from folk import BANDITS
from glb import Glb
from paints import noise, over, smooth
from pieces import Model
from rig import Reach, degrees, moved

UNSEEN = {1, 2, 3, *range(5, 19), 23, 24, *range(32, 35), *range(38, 41), 56}  # pieces below others, or behind its back


def weathered(canvas, colour):
    """Whatever it was painted with is stone now, and moss grows where rain stays."""
    light = colour @ (.35, .45, .20)
    rough = noise(canvas.place, 9, 3)
    stone = np.array((.24, .28, .32)) * (.45 + 1.1 * light ** .8 + .25 * (rough - .5))[..., None]
    stone = over(stone, .5 * smooth(.56, .75, noise(canvas.place * (1, 1, .2), 9, 5)), (.20, .24, .23))
    return over(stone, .7 * smooth(.45, .95, canvas.normal[..., 2] + .8 * (rough - .5)), (.24, .31, .17))


def bent(rig, surface, pose):
    """The surface as it is while the bones are in that pose."""
    places, normals = np.zeros_like(surface.points), np.zeros_like(surface.points)
    for number, (name, bone) in enumerate(rig.bones.items()):
        pull = (surface.weights * (surface.joints == number)).sum(1, keepdims=True)
        place, (w, x, y, z) = rig.standing(pose, name)
        turn = np.array(((1 - 2 * (y * y + z * z), 2 * (x * y - w * z), 2 * (x * z + w * y)),
                         (2 * (x * y + w * z), 1 - 2 * (x * x + z * z), 2 * (y * z - w * x)),
                         (2 * (x * z - w * y), 2 * (y * z + w * x), 1 - 2 * (x * x + y * y))))
        places += pull * (place + (surface.points - bone.start) @ turn.T)
        normals += pull * (surface.normals @ turn.T)
    return places, normals / np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-9)


def hewn(piece):
    """Of every other row and column: a statue is coarser than who it shows."""
    rows, columns = (np.unique(np.r_[0:count:2, count - 1]) for count in piece.rows.shape[:2])
    return replace(piece, rows=piece.rows[rows][:, columns], twin=None)


def save_king(path):
    """He sits on his throne, twice as tall as in life, leans on his sword and looks down on whoever comes."""
    size, foot, seat = 2.1, .25, .52
    body, pieces = figure(BANDITS['moor_king'].who)
    model = Model([hewn(piece) for i, piece in enumerate(pieces) if i not in UNSEEN])
    picture = model.paint(256, finish=weathered)
    king = model.surface(body.rig)
    turns = {'head': degrees(12), 'neck': degrees(6), 'chest': degrees(4), 'offset': np.array((0, 0, seat - .95))}
    for side, s in (('_l', 1), ('_r', -1)):
        body.rig.stretch(turns, Reach('leg' + side, (s * .20, -.42, .10), (0, 0, s * 12), bends=(s * .3, -1, .6)))
    body.rig.stretch(turns, Reach('arm_r', (-.045, -.52, .98), blade=(0, -.04, -1)))
    body.rig.stretch(turns, Reach('arm_l', (.055, -.52, 1.02)))
    points, king.normals = bent(body.rig, king, turns)
    king.points = points * size + (0, .1, foot)
    s = Drowned(52)
    s.upright(0, -.3, -.4, foot, 3.4, 2.9)
    s.upright(0, .45, foot, foot + seat * size - .2, 1.7, 1.5)
    s.upright(0, 1.0, foot, 3.3, 1.9, .35)
    for x in (-1, 1):
        s.upright(x * .95, .45, foot, 1.75, .28, 1.4)
        s.upright(x * .95, 1.0, foot, 3.7, .34, .45)
        s.upright(x * .95, 1.0, 3.7, 4.3, .34, .34, taper=.1)
    cloth = foot + seat * size - .2
    s.face(((-.72, .81, cloth), (.72, .81, cloth), (.72, .81, 3.15), (-.72, .81, 3.15)), 'old banner', .84)
    for x in (-1.62, 1.62):
        s.face([(x + i, 1.35, z) for i, z in ((-.42, 1.3), (.42, 1.3), (.42, 4.4), (-.42, 4.4))], 'old banner', 0)
    place, turn = body.rig.standing(turns, 'head')
    for x in (-.034, .034):                                    # embers, where his eyes were
        eye = (place + moved(turn, np.array((x, -.098, 1.665)) - body.rig.bones['head'].start)) * size + (0, .1, foot)
        s.turned(eye - (0, 0, .03), [(.035, 0), (.045, .03), (.01, .06)], 'lamplight', 6)
    file = Glb()
    file.mesh('king', king, file.material('king', file.texture(picture, 78)))
    s.write(file)
    file.save(path)
