"""Garments and armour, cut from the measures of a Body. Each function answers pieces."""
from dataclasses import replace

import numpy as np

from paints import metal, open_at_neck, plain, smooth, tailored
from pieces import Piece, both, ended, lipped, nudged, tube

STEEL, DARK_STEEL, GOLD, SILVER = (.62, .64, .68), (.36, .36, .42), (.84, .65, .30), (.74, .74, .80)
WINE, CLAY, ROSE, BLOOD = (.52, .12, .11), (.62, .20, .15), (.80, .36, .38), (.55, .10, .12)
NIGHT, INK, VIOLET, SAGE, LINEN = (.21, .20, .27), (.13, .12, .16), (.25, .20, .40), (.27, .50, .38), (.82, .78, .69)
BROWN, DARK_BROWN = (.40, .25, .15), (.25, .16, .11)


def pulled_by(**shares):
    """For tube(bones=...): the same for all points."""
    return lambda points: {bone: np.full(len(points), share) for bone, share in shares.items()}


# ---------------------------------------------------------------- on the body

def shirt(body, paint, sleeve, end=.62, collar=1.495, grow=.005):
    """end: how far down the arm its sleeves go."""
    paint = open_at_neck(paint, body.who.skin, body.who.woman)
    heights = (.95, 1.05, 1.13, 1.22, 1.30, 1.37, 1.44, collar)
    return [tube([body.at(height, .004) for height in heights], paint, ['pelvis', 'spine', 'chest'], 24, .9, warp=body.bust())] \
        + both([tube(body.arm(-1, end, grow, 6), sleeve, ['clav_l', 'arm_l', 'fore_l'], 10)])


def wrists(body, start=.70):
    """Bare forearms, for sleeves that end before the hand."""
    return both([tube(body.arm(start, 1.0, .001, round(10 - 10 * start)), plain(body.who.skin), ['arm_l', 'fore_l'], 8)])


def vest(body, paint, low=1.06, high=1.478, grow=.012, bust=1.05):
    """One that reaches the neck lies on the shoulders and is cut out in front."""
    path, around_bust = lipped(body.torso(low, high, grow, 10), .012), body.bust(bust)
    depth = lambda height: np.interp(height, [row[0] for row in body.measures], [row[2] for row in body.measures])

    def cut_out(ring, i, angles):
        if around_bust:
            ring = around_bust(ring, i, angles)
        x, y, z = ring.T
        low = z - .085 * smooth(1.40, 1.478, z) * np.maximum(0, -np.sin(angles)) ** 4
        return np.stack([x, y * depth(low) / depth(z) - .15 * (z - low), low], -1)
    return tube(path, tailored(paint), ['spine', 'chest'], 24, .9, warp=cut_out, detail=1.3)


def sleeve(body, paint, lining, wide=.085):
    """Wide and open at the wrist."""
    rows = []
    for (place, across, deep), share in zip(body.arm(.44, .94, .010, 4), np.linspace(0, 1, 4) ** 1.4):
        rows.append((place, across + wide * share * .8, deep + wide * share * 1.4))
    inside = [(place, across - .008, deep - .008) for place, across, deep in rows[::-1]]
    drop = lambda ring, i, angles: nudged(ring, z=-.05 * (i / 3) ** 2 * np.maximum(0, np.sin(angles)))
    return both([tube(rows, paint, ['arm_l', 'fore_l'], 10, warp=drop),
                 tube(inside, lining, ['arm_l', 'fore_l'], 10, warp=lambda ring, i, a: drop(ring, 3 - i, a), detail=.4)])


def bracer(body, paint, start=.56, end=.98, grow=.012, flare=.012):
    path = body.arm(start, end, grow, 4)
    place, wide, deep = path[0]
    path[0] = place, wide + flare, deep + flare
    return both([tube(lipped(path, .014 + flare, after=True), paint, ['fore_l'], 10)])


def strap(body, paint):
    """A belt from the shoulder to the hip."""
    angles = np.linspace(0, 2 * np.pi, 25)
    rows = []
    for edge in (-.022, .022):
        ring = []
        for c, s in zip(np.cos(angles), np.sin(angles)):
            height = 1.24 + edge + .17 * c
            (_, behind, _), wide, deep = body.at(height, .020)
            over_bust = 1.30 if body.who.woman and s < 0 else 1.02
            ring.append((c * wide * .98, behind + s * deep * over_bust, height))
        rows.append(ring)
    return [Piece(np.array(rows), paint, ['spine', 'chest'])]


# ---------------------------------------------------------------- around the waist

def panel(body, paint, wide, length, front=True, top=1.04, flare=1.25, off=.030, shift=0.0, over=.035):
    """A strip of cloth that hangs from the belt; over: how far its end stands off, because of a skirt below it."""
    (_, behind, _), across, deep = body.at(.97, off)
    s, down = -1 if front else 1, (0, 0, -1)
    aside = shift / across
    ahead = (1 - aside ** 2) ** .5                             # at the side, it lies further back and looks outwards
    path = []
    for share in np.linspace(0, 1, 5):
        place = shift, behind + s * (deep * ahead + over * share ** .8), top - length * share
        path.append((place, wide * (1 + (flare - 1) * share), .006, down))
    turned = lambda x: 1.6 * x ** 2 + deep / across * aside / ahead * x
    around_body = lambda ring, i, angles: nudged(ring, y=-s * turned(ring[:, 0] - shift))
    return tube(ended(path, before=False), paint, body.hangs(top), 10, .35, warp=around_body)


def sash(body, paint, end, height=1.06, high=.085, over=.035, behind=False):
    """A broad cloth, tied at the side, or behind."""
    band = lipped(body.torso(height - high / 2, height + high / 2, .017, 4), .016, after=True)
    knot, parts = 0 if behind else .070, [tube(band, paint, ['pelvis', 'spine'], 24, .9)]
    for wide, length, off, aside in ((.030, .34, .038, knot + .018), (.026, .27, .044, knot - .018)):
        hanging = panel(body, end, wide, length, not behind, height - .01, off=off, shift=aside, over=over)
        # The legs pull it as a whole: it would be twisted between them.
        pulled = lambda points, aside=aside, hangs=hanging.bones: hangs(np.where((True, False, False), aside, points))
        parts.append(replace(hanging, bones=pulled))
    return parts


def pouch(body, paint):
    """On the belt, behind the right hip."""
    (_, behind, _), wide, deep = body.at(1.02, .034)
    x, y = -.60 * wide, behind + .80 * deep
    path = [((x, y + out, z), half, thick) for z, out, half, thick in (
        (.915, .026, .036, .016), (.935, .024, .047, .028), (.990, .012, .050, .030), (1.022, .004, .042, .020))]
    return [tube(ended(path), paint, ['pelvis'], 8, .7, warp=lambda ring, i, angles: nudged(ring, y=.55 * (ring[:, 0] - x)))]


# ---------------------------------------------------------------- on the shoulders

def pauldron(body, paint, rim, size=1.0, lames=2):
    """A dome over the shoulder, and bands that hang below it along the arm."""
    shoulder, elbow = (np.array(body.rig.bones[name].start) for name in ('arm_l', 'fore_l'))
    down, tilt = (elbow - shoulder) / np.linalg.norm(elbow - shoulder), np.array((.50, 0, .86))
    wide = .090 * size * (.92 if body.who.woman else 1)
    parts = []
    for i in reversed(range(lames)):
        top, r = shoulder + down * (.046 * i), wide * (.96 - .07 * i)
        parts.append(tube([(top, r * .84, r * .90), (top + down * .075, r, r * 1.06), (top + down * .070, r * .86, r * .92)],
                          metal(paint, rim, .026), pulled_by(clav_l=.25, arm_l=.75), 12))
    middle = shoulder + (-.020, 0, .018)
    dome = [(middle + tilt * wide * up, wide * r, wide * r * 1.08, tilt) for up, r in
            ((-.26, .90), (-.32, 1.10), (-.18, 1.12), (.14, 1.03), (.45, .82), (.70, .48), (.80, .002))]
    return both(parts + [tube(dome, metal(paint, None, start=rim, wide=.036), pulled_by(clav_l=.55, arm_l=.45), 12)])


def spike(base, direction, length, thick, paint, bones, bend=(0, 0, 0)):
    base, way = np.array(base, float), np.array(direction, float) / np.linalg.norm(direction)
    middle, tip = base + way * length * .55 + np.array(bend) * .4, base + way * length + np.array(bend)
    return tube([(base - way * .02, thick), (middle, thick * .62), (tip, .002)], paint, bones, 6, front=(.3, .2, 1))


def scarf(body, paint):
    """Loose, so that the chin stays free."""
    wraps = [((0, .016, 1.432), .100, .084), ((0, .006, 1.450), .122, .110), ((0, .002, 1.482), .118, .114),
             ((0, .006, 1.510), .098, .098), ((0, .010, 1.500), .066, .066)]
    end = [((.050, .100, 1.480), .034, .012), ((.060, .135, 1.380), .046, .010), ((.052, .150, 1.200), .052, .010),
           ((.060, .165, 1.040), .040, .008)]
    loose = lambda ring, i, angles: nudged(ring, z=.010 * np.sin(angles * 3 + i) - .016 * np.maximum(0, -np.sin(angles)) * (i > 1))
    return [tube(wraps, paint, ['chest', 'neck'], 16, warp=loose), tube(ended(end), paint, ['chest', 'cape'], 6)]


def collar(body, paint):
    """High, and open in front."""
    rows = [((0, .014, 1.450), .112, .090), ((0, .020, 1.500), .092, .086), ((0, .026, 1.550), .112, .108),
            ((0, .026, 1.548), .102, .098),
            ((0, .018, 1.490), .070, .066)]
    dip = lambda ring, i, angles: nudged(ring, z=-.065 * (i in (1, 2, 3)) * np.maximum(0, -np.sin(angles)) ** 2)
    return [tube(rows, paint, ['chest', 'neck'], 16, warp=dip)]


def turned_down(body, paint):
    """The collar of a shirt, with two points in front."""
    size = .86 if body.who.woman else 1.0
    rows = [((0, .010, 1.472), .128 * size, .110), ((0, .010, 1.474), .134 * size, .118), ((0, .012, 1.496), .112 * size, .100),
            ((0, .017, 1.512), .078 * size, .074), ((0, .018, 1.492), .070 * size, .066)]

    def points(ring, i, angles):
        front, low = np.maximum(0, -np.sin(angles)), (.044, .044, .026, .014, .008)[i]
        return nudged(ring, y=-.016 * (i < 3) * front ** 2, z=-low * front ** 3 + .034 * (i < 2) * front ** 40)
    return [tube(rows, paint, ['chest'], 20, warp=points)]


def mantle(body, paint, brooch):
    """Lies on the shoulders and goes a little with the arms."""
    wide = .88 if body.who.woman else 1.0
    rows = [((0, .016, 1.512), .072, .070), ((0, .014, 1.486), .130, .098), ((0, .008, 1.460), .232 * wide, .124),
            ((0, .004, 1.395), .290 * wide, .154), ((0, .002, 1.320), .314 * wide, .180), ((0, .002, 1.326), .298 * wide, .166)]

    def lies(ring, i, angles):
        if i < 2:
            return ring
        c, s = np.cos(angles), np.sin(angles)
        return nudged(ring, .016 * c, -.030 * body.who.woman * np.maximum(0, -s) ** 2, .022 * c ** 2 - .045 * (i > 2) * s ** 2)

    def follows(points):
        side = smooth(.10, .24, abs(points[:, 0])) * .62
        return {'chest': 1 - side, 'arm_l': side * (points[:, 0] > 0), 'arm_r': side * (points[:, 0] <= 0)}
    pin = [((0, y, z), r, r, (0, -1, .2)) for y, z, r in ((-.150, 1.405, .026), (-.166, 1.408, .024), (-.176, 1.410, .012))]
    return [tube(rows, paint, follows, 20, warp=lies), tube(ended(pin), brooch, ['chest'], 8, front=(0, 0, 1))]


def cape(body, paint, length=1.05, wide=1.0, over=0.0):
    """Falls from the shoulders, in folds; over: how far a skirt below it stands off."""
    share = np.linspace(0, 1, 7)
    heights = 1.462 - length * share
    out = np.interp(share, [0, .12, .35, 1], [.122, .158, .176 + over * .5, .240 + over])
    across = np.interp(share, [0, .15, .5, 1], [.125, .170, .205, .280]) * wide * (.86 if body.who.woman else 1)

    def drape(ring, i, angles):
        x = ring[:, 0]
        return nudged(ring, y=.0045 * i * np.sin(x / (.034 + .011 * i) * 1.7) - (1.5 if i < 2 else .9) * x * x)

    def follows(points):
        z = points[:, 2]
        return {'chest': smooth(1.36, 1.46, z), 'cape': smooth(1.46, 1.36, z) * smooth(.72, 1.14, z),
                'train': smooth(1.14, .72, z)}
    rows = [((0, y, z), half, .007, (0, 0, -1)) for y, z, half in zip(out, heights, across)]
    return [tube(ended(rows), paint, follows, 20, .4, warp=drape)]
