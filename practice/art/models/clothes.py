"""Garments and armour, cut from the measures of a Body. Each function answers pieces."""
import numpy as np

from paints import cloth, leather, metal, plain
from pieces import both, ended, mirrored, tube

STEEL, DARK_STEEL, GOLD, SILVER = (.62, .64, .68), (.36, .36, .42), (.84, .65, .30), (.74, .74, .80)
WINE, CLAY, ROSE, BLOOD = (.52, .12, .11), (.62, .20, .15), (.80, .36, .38), (.55, .10, .12)
NIGHT, INK, VIOLET, SAGE, LINEN = (.21, .20, .27), (.13, .12, .16), (.25, .20, .40), (.27, .50, .38), (.90, .87, .79)
BROWN, DARK_BROWN = (.40, .25, .15), (.25, .16, .11)


def pauldron(body, paint, rim, size=1.0, lames=2):
    """A dome over the shoulder, and bands that hang below it along the arm."""
    shoulder, elbow = (np.array(body.rig.bones[name].start) for name in ('arm_l', 'fore_l'))
    down = (elbow - shoulder) / np.linalg.norm(elbow - shoulder)
    wide = .090 * size * (.92 if body.who.woman else 1)
    parts = []
    for i in reversed(range(lames)):
        at, r = .030 + .046 * i, wide * (.96 - .07 * i)
        parts.append(tube([(shoulder + down * (at - .03), r * .84, r * .90), (shoulder + down * (at + .045), r, r * 1.06),
                           (shoulder + down * (at + .040), r * .86, r * .92)], metal(paint, rim, .026),
                          lambda p: {'clav_l': np.full(len(p), .25), 'arm_l': np.full(len(p), .75)}, 12))
    tilt = np.array((.50, 0, .86))
    middle = shoulder + (-.020, 0, .018)
    parts.append(tube([(middle + tilt * wide * a, wide * b, wide * b * 1.08, tilt)
                       for a, b in ((-.26, .90), (-.32, 1.10), (-.18, 1.12), (.14, 1.03), (.45, .82), (.70, .48), (.80, .002))],
                      metal(paint, None, start=rim, wide=.036),
                      lambda p: {'clav_l': np.full(len(p), .55), 'arm_l': np.full(len(p), .45)}, 12))
    return both(parts)


def bracer(body, paint, start=.56, end=.98, grow=.012, flare=.012):
    path = body.arm(start, end, grow, 4)
    place, wide, deep = path[0]
    return both([tube([(place, wide - .014, deep - .014), (place, wide + flare, deep + flare)] + path[1:]
                      + [(path[-1][0], path[-1][1] - .012, path[-1][2] - .012)], paint, ['fore_l'], 10)])


def shirt(body, paint, sleeve, end=.62, collar=1.495, grow=.005):
    return [tube(body.torso(.95, collar, .004, 10), paint, ['pelvis', 'spine', 'chest'], 24, .9, warp=body.bust())] \
        + both([tube(body.arm(-1, end, grow, 6), sleeve, ['clav_l', 'arm_l', 'fore_l'], 10)])


def warrior(body):
    red = cloth(WINE, GOLD, folds=.25)
    steel = metal(STEEL, GOLD)
    pieces = shirt(body, cloth(WINE), cloth(WINE))
    pieces += body.trousers(cloth((.27, .21, .19)))
    pieces += body.skirt(.33, .040, red, plain(darker(WINE, .5)), grow=.014, folds=12, deep=.045)
    pieces.append(body.plate(breastplate(STEEL, GOLD, diamond)))
    pieces += body.belt(leather(BROWN), metal(GOLD))
    pieces += pauldron(body, STEEL, GOLD, 1.18)
    pieces += bracer(body, metal(STEEL, GOLD, .030, start=GOLD))
    pieces += body.hand(leather(BROWN, seams=False))
    pieces += body.boots(leather(DARK_BROWN), .60, greave=metal(STEEL, GOLD, .028, start=GOLD))
    return pieces


def panel(body, paint, wide, length, front=True, top=1.04, flare=1.25, off=.030, shift=0.0, over=.035):
    """A strip of cloth that hangs from the belt; over: how far its end stands off, because of a skirt below it."""
    (_, behind, _), _, deep = body.at(.97, off)
    s = -1 if front else 1
    path = []
    for share in np.linspace(0, 1, 5):
        path.append(((shift, behind + s * (deep + over * share ** .8), top - length * share), wide * (1 + (flare - 1) * share), .006, (0, 0, -1)))
    round_ = lambda ring, i, angles: ring - np.stack([0 * ring[:, 0], s * 1.6 * (ring[:, 0] - shift) ** 2, 0 * ring[:, 0]], -1)
    return tube(path + [(path[-1][0], 1e-4, 1e-4, (0, 0, -1))], paint, body.hangs(top), 10, .35, warp=round_)


def sash(body, paint, end, height=1.06, high=.085, over=.035):
    """A broad cloth around the waist, tied at the side."""
    rings = [(place, wide, deep) for place, wide, deep in body.torso(height - high / 2, height + high / 2, .017, 4)]
    first, last = rings[0], rings[-1]
    inner = lambda ring: (ring[0], ring[1] - .016, ring[2] - .016)
    return [tube([inner(first)] + rings + [inner(last)], paint, ['pelvis', 'spine'], 24, .9),
            panel(body, end, .030, .34, top=height - .01, off=.038, shift=.085, over=over), panel(body, end, .026, .27, top=height - .01, off=.044, shift=.055, over=over)]


def scarf(body, paint):
    wraps = [((0, .016, 1.452), .096, .080), ((0, .008, 1.475), .110, .100), ((0, .004, 1.515), .104, .104), ((0, .006, 1.552), .090, .092),
             ((0, .010, 1.545), .066, .066)]
    wave = lambda ring, i, angles: ring + np.stack([0 * angles, 0 * angles, .010 * np.sin(angles * 3 + i)], -1)
    tail = [((.050, .100, 1.500), .034, .012), ((.060, .135, 1.380), .046, .010), ((.052, .150, 1.200), .052, .010), ((.060, .165, 1.040), .040, .008)]
    return [tube(wraps, paint, ['chest', 'neck'], 16, warp=wave), tube(ended(tail), paint, ['chest', 'cape'], 6)]


def sleeve(body, paint, lining, wide=.085):
    """Wide and open at the wrist."""
    path = body.arm(.44, .94, .010, 4)
    rows = [(place, w + wide * share ** 1.4 * .8, d + wide * share ** 1.4 * 1.4) for (place, w, d), share in zip(path, np.linspace(0, 1, 4))]
    drop = lambda ring, i, angles: ring - np.stack([0 * angles, 0 * angles, .05 * (i / 3) ** 2 * np.maximum(0, np.sin(angles))], -1)
    inside = [(place, w - .008, d - .008) for place, w, d in rows[::-1]]
    return both([tube(rows, paint, ['arm_l', 'fore_l'], 10, warp=drop),
                 tube(inside, lining, ['arm_l', 'fore_l'], 10, warp=lambda ring, i, a: drop(ring, 3 - i, a), detail=.4)])


def spike(base, direction, length, thick, paint, bones, bend=(0, 0, 0)):
    base, direction = np.array(base, float), np.array(direction, float) / np.linalg.norm(direction)
    middle, tip = base + direction * length * .55 + np.array(bend) * .4, base + direction * length + np.array(bend)
    return tube([(base - direction * .02, thick), (middle, thick * .62), (tip, .002)], paint, bones, 6, front=(.3, .2, 1))


def cape(body, paint, length=1.05, wide=1.0, over=0.0):
    """Falls from the shoulders, in folds; over: how far a skirt below it stands off."""
    heights = np.linspace(1.462, 1.462 - length, 7)
    out = np.interp(np.linspace(0, 1, 7), [0, .12, .35, 1], [.098, .140, .168 + over * .5, .240 + over])
    across = np.interp(np.linspace(0, 1, 7), [0, .15, .5, 1], [.125, .170, .205, .280]) * wide * (.86 if body.who.woman else 1)

    def drape(ring, i, angles):
        x = ring[:, 0]
        fold = .0045 * i * np.sin(x / (.034 + .011 * i) * 1.7)
        return ring + np.stack([0 * x, fold - (1.5 if i < 2 else .9) * x * x, 0 * x], -1)
    rows = [((0, y, z), w, .007, (0, 0, -1)) for y, z, w in zip(out, heights, across)]
    bones = lambda p: {'chest': np.clip((p[:, 2] - 1.36) / .1, 0, 1), 'cape': np.clip((1.46 - p[:, 2]) / .1, 0, 1) * np.clip((p[:, 2] - .72) / .42, 0, 1),
                       'train': np.clip((1.14 - p[:, 2]) / .42, 0, 1)}
    return [tube(ended(rows), paint, bones, 20, .4, warp=drape)]


def collar(body, paint):
    """High, and open in front."""
    dip = lambda ring, i, a: ring - np.stack([0 * a, 0 * a, (.075 if i in (1, 2, 3) else 0) * np.maximum(0, -np.sin(a)) ** 2], -1)
    return [tube([((0, .014, 1.450), .112, .090), ((0, .020, 1.510), .092, .086), ((0, .026, 1.580), .112, .108), ((0, .026, 1.578), .102, .098), ((0, .018, 1.50), .070, .066)],
                 paint, ['chest', 'neck'], 16, warp=dip)]


def mantle(body, paint, brooch):
    """Lies on the shoulders and goes a little with the arms."""
    wide, woman = (.88, 1) if body.who.woman else (1.0, 0)
    rows = [((0, .016, 1.512), .072, .070), ((0, .014, 1.486), .130, .098), ((0, .008, 1.460), .232 * wide, .124), ((0, .004, 1.395), .290 * wide, .154),
            ((0, .002, 1.320), .314 * wide, .180), ((0, .002, 1.326), .298 * wide, .166)]
    lie = lambda ring, i, a: ring + (i > 1) * np.stack([.016 * np.cos(a), -.030 * woman * np.maximum(0, -np.sin(a)) ** 2, .022 * np.cos(a) ** 2 - .045 * (i > 2) * np.sin(a) ** 2], -1)

    def follows(points):
        side = np.clip((abs(points[:, 0]) - .10) / .14, 0, 1) * .62
        return {'chest': 1 - side, 'arm_l': side * (points[:, 0] > 0), 'arm_r': side * (points[:, 0] <= 0)}
    pin = [((0, y, z), r, r, (0, -1, .2)) for y, z, r in ((-.150, 1.405, .026), (-.166, 1.408, .024), (-.176, 1.410, .012))]
    return [tube(rows, paint, follows, 20, warp=lie), tube(ended(pin), brooch, ['chest'], 8, front=(0, 0, 1))]
