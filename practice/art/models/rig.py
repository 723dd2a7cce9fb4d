"""Bones, the poses that they take, and clips of them.

    rig = Rig({'hips': Bone('Bip01', None, (0, 0, .97), (0, 0, 1.1)), ...})
    ready = rig.pose(turns={'chest': (10, 0, -20)}, reach=[Reach('arm_r', (-.3, -.4, 1.2), blade=(0, -.3, 1))])

No bone is turned at rest, so angles are plain degrees about the figure's own axes: x leans it forward, y tilts it to its left,
z turns it to its left. A limb is told where its end shall be, and finds its angles itself."""
import math
from dataclasses import dataclass

import numpy as np

FRAMES = 30                               # a second
STILL = np.array((1.0, 0, 0, 0))


# ---------------------------------------------------------------- turns, as w, x, y, z

def times(a, b):
    return np.array((a[0] * b[0] - a[1:] @ b[1:], *(a[0] * b[1:] + b[0] * a[1:] + np.cross(a[1:], b[1:]))))


def back(turn):
    return turn * (1, -1, -1, -1)


def moved(turn, point):
    point = np.asarray(point, float)
    twice = 2 * np.cross(turn[1:], point)
    return point + turn[0] * twice + np.cross(turn[1:], twice)


def about(axis, degrees):
    half = math.radians(degrees) / 2
    return np.array((math.cos(half), *(math.sin(half) * np.asarray(axis, float))))


def degrees(x, y=0, z=0):
    return times(about((0, 0, 1), z), times(about((1, 0, 0), x), about((0, 1, 0), y)))


def unit(vector):
    vector = np.asarray(vector, float)
    return vector / max(np.linalg.norm(vector), 1e-9)


def arc(start, end):
    """The shortest turn that brings one direction to another."""
    start, end = unit(start), unit(end)
    if start @ end < -.9999:
        return about(unit(np.cross(start, (.3, .8, .1))), 180)
    return unit((1 + start @ end, *np.cross(start, end)))


def slerp(a, b, t):
    dot = a @ b
    if dot < 0:
        b, dot = -b, -dot
    if dot > .9995:
        return unit(a + (b - a) * t)
    angle = math.acos(dot)
    return (a * math.sin((1 - t) * angle) + b * math.sin(t * angle)) / math.sin(angle)


def from_axes(forward, up):
    """The turn that brings -y to `forward` and z as near as it can to `up`."""
    y = -unit(forward)
    x = unit(np.cross(y, up))
    z = np.cross(x, y)
    m = np.stack([x, y, z], 1)
    w = math.sqrt(max(0, 1 + m[0, 0] + m[1, 1] + m[2, 2])) / 2
    if w > .1:
        return unit((w, (m[2, 1] - m[1, 2]) / (4 * w), (m[0, 2] - m[2, 0]) / (4 * w), (m[1, 0] - m[0, 1]) / (4 * w)))
    first = arc((0, -1, 0), forward)
    return times(arc(moved(first, (0, 0, 1)), z), first)


# ---------------------------------------------------------------- bones

@dataclass(frozen=True)
class Bone:
    name: str                             # in the file
    above: str
    start: tuple
    end: tuple


@dataclass(frozen=True)
class Limb:
    """Two bones that bend between them, and what hangs on them."""
    upper: str
    lower: str
    last: str
    bends: tuple                          # the elbow or knee points there


@dataclass(frozen=True)
class Reach:
    limb: str
    place: tuple                          # of the wrist or ankle
    turn: tuple = None                    # of the foot or paw, in degrees; None: it goes on as the limb does
    blade: tuple = None                   # where the thing in the hand points
    bends: tuple = None


class Rig:
    def __init__(self, bones, limbs):
        self.bones, self.limbs = bones, limbs
        self.numbers = {name: i for i, name in enumerate(bones)}

    def written(self):
        """For Glb.skeleton: under the names of the file."""
        return {bone.name: (self.bones[bone.above].name if bone.above else None, bone.start) for bone in self.bones.values()}

    def weights(self, points, moved_by):
        """Four bones for each point, and how strongly they pull: the nearer, the more."""
        if callable(moved_by):
            shares = moved_by(points)
        else:
            shares = {}
            for name in moved_by:
                start, end = np.array(self.bones[name].start), np.array(self.bones[name].end)
                along = end - start
                t = np.clip((points - start) @ along / max(along @ along, 1e-9), 0, 1)
                shares[name] = 1 / (np.linalg.norm(points - start - t[:, None] * along, axis=1) + .012) ** 5
        joints = np.array([self.numbers[name] for name in shares])
        pulls = np.stack([np.broadcast_to(share, len(points)) for share in shares.values()], 1).astype(float)
        if len(joints) < 4:
            joints = np.concatenate([joints, np.zeros(4 - len(joints), int)])
            pulls = np.pad(pulls, ((0, 0), (0, 4 - pulls.shape[1])))
        strongest = np.argsort(-pulls, axis=1, kind='stable')[:, :4]
        pulls = np.take_along_axis(pulls, strongest, 1)
        pulls /= pulls.sum(1, keepdims=True)
        pulls[pulls < .04] = 0
        return np.where(pulls > 0, joints[strongest], 0), pulls / pulls.sum(1, keepdims=True)

    # ---- poses: {'bone': turn, 'offset': how far the root has moved}

    def pose(self, offset=(0, 0, 0), turns=None, reach=()):
        pose = {name: degrees(*angles) for name, angles in (turns or {}).items()}
        pose['offset'] = np.array(offset, float)
        for each in reach:
            self.stretch(pose, each)
        return pose

    def standing(self, pose, name):
        """Where a bone begins in this pose, and how it is turned."""
        bone = self.bones[name]
        own = pose.get(name, STILL)
        if not bone.above:
            return np.array(bone.start) + pose['offset'], own
        place, turn = self.standing(pose, bone.above)
        return place + moved(turn, np.subtract(bone.start, self.bones[bone.above].start)), times(turn, own)

    def stretch(self, pose, reach):
        limb = self.limbs[reach.limb]
        starts = [np.array(self.bones[name].start) for name in (limb.upper, limb.lower, limb.last)]
        upper, lower = starts[1] - starts[0], starts[2] - starts[1]
        for name in (limb.upper, limb.lower, limb.last):
            pose.pop(name, None)
        root, turn = self.standing(pose, limb.upper)
        way = np.array(reach.place, float) - root
        long, short = np.linalg.norm(upper), np.linalg.norm(lower)
        far = min(max(np.linalg.norm(way), abs(long - short) + .01), (long + short) * .998)
        way = unit(way)
        bends = np.array(reach.bends or limb.bends, float)
        out = unit(bends - way * (bends @ way))
        middle = (far * far + long * long - short * short) / (2 * far)
        knee = way * middle + out * math.sqrt(max(0, long * long - middle * middle))
        first = times(arc(moved(turn, upper), knee), turn)
        second = times(arc(moved(first, lower), way * far - knee), first)
        if reach.blade is not None:                            # the fist holds it across the forearm
            last = from_axes(reach.blade, -moved(second, lower))
            last, second = self.shared_twist(second, last, unit(lower))
        else:
            last = degrees(*reach.turn) if reach.turn is not None else second
        pose[limb.upper] = times(back(turn), first)
        pose[limb.lower] = times(back(first), second)
        pose[limb.last] = times(back(second), last)

    @staticmethod
    def shared_twist(forearm, hand, axis):
        """The forearm turns with the wrist, as real ones do."""
        own = times(back(forearm), hand)
        twist = unit((own[0], *(axis * (own[1:] @ axis))))
        return hand, times(forearm, slerp(STILL, twist if twist[0] >= 0 else -twist, .6))


def mix(a, b, t):
    """A pose between two others."""
    names = [name for name in {**a, **b} if name != 'offset']
    pose = {name: slerp(a.get(name, STILL), b.get(name, STILL), t) for name in names}
    pose['offset'] = a['offset'] + (b['offset'] - a['offset']) * t
    return pose


# ---------------------------------------------------------------- clips

EASE = {
    'even': lambda t: t,
    'soft': lambda t: t * t * (3 - 2 * t),
    'strike': lambda t: t ** 2.2,         # gets faster and faster
    'settle': lambda t: 1 - (1 - t) ** 2.2,
}


@dataclass(frozen=True)
class Clip:
    length: float                         # seconds
    pose: object                          # by the time, from 0 to 1
    rate: int = FRAMES                    # poses a second that are stored


def keyed(*keys, rate=FRAMES):
    """keys = (seconds, pose[, how one gets there])."""
    keys = [(*key, 'soft')[:3] for key in keys]
    length = keys[-1][0]

    def pose(t):
        now = t * length
        for (start, before, _), (end, after, ease) in zip(keys, keys[1:]):
            if now <= end:
                return mix(before, after, EASE[ease]((now - start) / (end - start)))
        return keys[-1][1]
    return Clip(length, pose, rate)


def needed(moments, turns, places):
    """The moments without those that lie on the way between their neighbours. turns = (moment, bone, 4), places = (moment, 3)."""
    keep, open_parts = {0, len(moments) - 1}, [(0, len(moments) - 1)]
    while open_parts:
        first, last = open_parts.pop()
        if last - first < 2:
            continue
        part = ((moments[first + 1:last] - moments[first]) / (moments[last] - moments[first]))[:, None]
        between = turns[first] + (turns[last] - turns[first]) * part[..., None]
        between = between / np.maximum(np.linalg.norm(between, axis=2, keepdims=True), 1e-9)
        off = np.maximum(np.linalg.norm(turns[first + 1:last] - between, axis=2).max(1) / .004,              # half a degree
                         np.linalg.norm(places[first + 1:last] - places[first] - (places[last] - places[first]) * part, axis=1) / .003)
        if off.max() > 1:
            middle = first + 1 + int(off.argmax())
            keep.add(middle)
            open_parts += [(first, middle), (middle, last)]
    return sorted(keep)


def tracks(rig, clip):
    """For Glb.clip. Bones that don't move in the clip get one key, or none if they are at rest, for there the client leaves them."""
    count = max(2, round(clip.length * clip.rate) + 1)
    moments = np.linspace(0, clip.length, count)
    poses = [clip.pose(moment / clip.length) for moment in moments]
    turns = np.array([[pose.get(name, STILL) for name in rig.bones] for pose in poses])
    for i in range(1, count):
        turns[i] *= np.where((turns[i] * turns[i - 1]).sum(1) < 0, -1, 1)[:, None]
    kept = needed(moments, turns, np.array([pose['offset'] for pose in poses]))
    moments, poses, turns = moments[kept], [poses[i] for i in kept], turns[kept]
    found = {}

    def put(name, path, values):
        if np.ptp(values, axis=0).max() < 2e-3:
            found[name, path] = moments[:1], values[:1]
        else:
            found[name, path] = moments, values

    for values, bone in zip(turns.transpose(1, 0, 2), rig.bones.values()):
        if not bone.above or np.abs(values - STILL).max() > 2e-3:
            put(bone.name, 'rotation', values)
        if not bone.above:
            put(bone.name, 'translation', np.array(bone.start) + np.array([pose['offset'] for pose in poses]))
    return found
