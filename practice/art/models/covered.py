"""Leaves out what nobody ever sees of a figure: the shirt below a breastplate, the shin in a boot."""
from dataclasses import replace

import numpy as np

from pieces import views

GRAIN = .005                              # metres: how finely one looks
CELLS = 4096                              # so many of these lie beside each other on a picture of the figure, with room to spare


def without_covered(surface):
    """Only what moves by the same bone can cover something: nothing shows when a cape flies up."""
    used = surface.triangles[seen(surface)]
    kept, triangles = np.unique(used, return_inverse=True)
    return replace(surface, triangles=triangles.reshape(-1, 3), **{
        name: getattr(surface, name)[kept] for name in ('points', 'normals', 'places', 'joints', 'weights')})


def seen(surface):
    """For each triangle, whether any part of it is."""
    corners = surface.points[surface.triangles]
    normals = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    normals /= np.linalg.norm(normals, axis=1)[:, None]
    bones = strongest_bones(surface)
    points, owners = dots(corners)

    found = np.zeros(len(corners), bool)
    for eye, picture in views():
        facing = (normals @ eye)[owners]
        turned = facing > .05                                  # nobody sees their backs
        facing, owner, near = facing[turned], owners[turned], points[turned] @ eye
        cells = np.rint(points[turned] @ picture / GRAIN).astype(np.int64) + CELLS // 2
        cells = (bones[owner] * CELLS + cells[:, 0]) * CELLS + cells[:, 1]
        order = np.lexsort((near, cells))
        last = np.flatnonzero(np.append(np.diff(cells[order]) > 0, True))
        front = np.repeat(near[order][last], np.diff(np.append(-1, last)))
        slope = np.sqrt(1 - np.minimum(facing, 1) ** 2) / facing
        bare = near[order] > front - (.002 + GRAIN * slope[order])
        found[owner[order][bare & (facing[order] > .3)]] = True
    return found


def strongest_bones(surface):
    """The one that pulls most at each triangle."""
    pulls = np.zeros((len(surface.triangles), surface.joints.max() + 1))
    for corner in surface.triangles.T:
        for joint, weight in zip(surface.joints[corner].T, surface.weights[corner].T):
            np.add.at(pulls, (np.arange(len(pulls)), joint), weight)
    return pulls.argmax(1)


def dots(corners):
    """Points all over triangles, and whose they are."""
    parts = np.ceil(np.linalg.norm(corners - np.roll(corners, 1, 1), axis=2).max(1) / (.7 * GRAIN)).astype(int)
    points, owners = [], []
    for count in np.unique(parts):
        i, j = np.meshgrid(np.arange(count + 1), np.arange(count + 1))
        i, j = i[i + j <= count] / count, j[i + j <= count] / count
        some = np.flatnonzero(parts == count)
        points.append((np.stack([1 - i - j, i, j], 1) @ corners[some]).reshape(-1, 3))
        owners.append(np.repeat(some, len(i)))
    return np.concatenate(points), np.concatenate(owners)
