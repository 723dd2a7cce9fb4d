"""The four classes in both sexes: who they are, and what they wear."""
from dataclasses import dataclass, replace

import numpy as np

from body import Body, hair_cap, head, on_head
from paints import cloth, darker, hair, leather, lighter, metal, plain
from pieces import Piece, both, ended, strand, tube


@dataclass(frozen=True)
class Person:
    skin: tuple
    hair: tuple
    eyes: tuple
    dress: callable                       # from a Body to pieces
    cut: callable                         # of the hair: from a Person to pieces
    woman: bool = False
    build: float = 1.0
    beard: bool = False
    weapon_bones: tuple = ('equip_left', 'equip_right')


def figure(who):
    body = Body(who)
    return body, head(who) + who.cut(who) + who.dress(body)


# ---------------------------------------------------------------- hair

def falling(who, part, ends, thick=.020):
    """Locks over the forehead, from the parting at `part` to where each ends: (x, z)."""
    return [strand((part * .7 + x * .25, -.050, 1.834), ((part + x * 1.3) / 2, -.134 + .25 * abs(x), 1.826),
                   (x, -.113 + 4.6 * x * x, z), thick, hair(who.hair), ['head']) for x, z in ends]


def sides(who, low, forward=-.052):
    return both([strand((.055, depth, 1.815), (.120, depth, 1.745), (.094, depth + .004, end), .028, hair(who.hair), ['head'])
                 for depth, end in ((forward, low + .012), (-.016, low), (.030, low - .018))])


def behind(who, low, count=7, thick=.036):
    locks = []
    for angle in np.radians(np.linspace(18, 162, count)):
        x, y = np.cos(angle), np.sin(angle)
        locks.append(strand((x * .06, y * .075, 1.790), (x * .128, y * .150, 1.690), (x * .100, y * .118 + .012, low + .014 * np.cos(angle * 9)),
                            thick, hair(who.hair), ['head']))
    return locks


def tail(who, band):
    """Bound high at the back."""
    path = [((0, .100, 1.762), .026, .026), ((0, .150, 1.775), .034, .034), ((0, .205, 1.700), .042, .036), ((0, .215, 1.560), .036, .028),
            ((0, .190, 1.440), .018, .014)]
    return [tube(ended(path), hair(who.hair), ['head'], 8),
            tube([((0, .110, 1.764), .030, .030), ((0, .128, 1.768), .031, .031)], plain(band), ['head'], 8)]


def headband(paint, height=1.752, high=.018):
    rows = [on_head(z, np.linspace(90, 450, 21), grow) for z, grow in ((height - high, .010), (height - high, .021), (height, .021), (height, .010))]
    return Piece(np.array(rows), paint, ['head'])


def swept_back(who):
    return [hair_cap(who, high_front=1.772, thick=.014)] + falling(who, .030, [(-.074, 1.742), (-.056, 1.752), (-.034, 1.768), (.062, 1.748), (.078, 1.730)], .018) \
        + sides(who, 1.672) + behind(who, 1.575)


def wild(who):
    return [hair_cap(who)] + falling(who, .040, [(-.080, 1.690), (-.060, 1.708), (-.036, 1.716), (-.012, 1.732), (.014, 1.722), (.046, 1.744), (.074, 1.715)], .021) \
        + sides(who, 1.650) + behind(who, 1.545, 8)


def parted(who):
    return [hair_cap(who, low_sides=1.60, high_front=1.775)] + falling(who, .004, [(-.092, 1.655), (-.076, 1.700), (-.050, 1.748), (.050, 1.748), (.076, 1.700), (.092, 1.655)], .022) \
        + sides(who, 1.500, -.046) + behind(who, 1.370, 8, .042)


def bound(who):
    return [hair_cap(who, high_front=1.775, thick=.012), headband(cloth(SAGE, GOLD, .004, start=GOLD))] \
        + falling(who, 0, [(-.086, 1.690), (.086, 1.690)], .013) + tail(who, GOLD)


def side_swept(who):
    return [hair_cap(who, low_sides=1.60)] + falling(who, .052, [(-.090, 1.655), (-.078, 1.690), (-.058, 1.712), (-.034, 1.734), (-.006, 1.752), (.074, 1.728), (.090, 1.680)], .022) \
        + sides(who, 1.520) + behind(who, 1.395, 8, .042)


def high_tail(who):
    return [hair_cap(who)] + falling(who, .015, [(-.086, 1.640), (-.062, 1.706), (-.038, 1.718), (-.014, 1.710), (.012, 1.722), (.038, 1.712), (.064, 1.718), (.088, 1.648)], .019) \
        + sides(who, 1.650, -.030) + tail(who, CLAY)


def straight(who):
    return [hair_cap(who, low_sides=1.60)] + falling(who, 0, [(x, 1.716 - 3.5 * x * x) for x in (-.070, -.050, -.030, -.010, .010, .030, .050, .070)], .019) \
        + sides(who, 1.480) + behind(who, 1.300, 9, .044)


def flowered(who):
    locks = [hair_cap(who, low_sides=1.60, high_front=1.775)] + falling(who, -.010, [(-.094, 1.640), (-.076, 1.694), (-.052, 1.740), (.046, 1.742), (.074, 1.700), (.094, 1.640)], .023) \
        + sides(who, 1.500) + behind(who, 1.360, 8, .044)
    middle = np.array((.098, -.060, 1.745))
    for i in range(5):
        petal = middle + .019 * np.array((.35 * np.cos(i * 1.257), -.8 * np.cos(i * 1.257), np.sin(i * 1.257)))
        locks.append(tube(ended([(petal, .012, .012, (.9, -.4, .1)), (petal + (.008, -.004, 0), .010, .010, (.9, -.4, .1))]), plain(ROSE), ['head'], 6))
    return locks + [tube(ended([(middle, .008, .008, (.9, -.4, .1)), (middle + (.014, -.007, 0), .006, .006, (.9, -.4, .1))]), plain(GOLD), ['head'], 6)]


# ---------------------------------------------------------------- clothes

STEEL, GOLD, DARK_STEEL = (.62, .64, .68), (.84, .65, .30), (.36, .36, .42)
WINE, BROWN, DARK_BROWN = (.52, .12, .11), (.40, .25, .15), (.25, .16, .11)


def pauldron(body, paint, rim, size=1.0, lames=2):
    """A dome over the shoulder, and bands that hang below it along the arm."""
    shoulder, elbow = (np.array(body.rig.bones[name].start) for name in ('arm_l', 'fore_l'))
    down = (elbow - shoulder) / np.linalg.norm(elbow - shoulder)
    wide = .090 * size * (.92 if body.who.woman else 1)
    parts = []
    for i in reversed(range(lames)):
        at, r = .030 + .046 * i, wide * (.96 - .07 * i)
        parts.append(tube([(shoulder + down * (at - .03), r * .84, r * .90), (shoulder + down * (at + .045), r, r * 1.06),
                           (shoulder + down * (at + .040), r * .86, r * .92)], metal(paint, rim, .010),
                          lambda p: {'clav_l': np.full(len(p), .25), 'arm_l': np.full(len(p), .75)}, 12))
    tilt = np.array((.50, 0, .86))
    middle = shoulder + (-.020, 0, .018)
    parts.append(tube([(middle + tilt * wide * a, wide * b, wide * b * 1.08, tilt)
                       for a, b in ((-.26, .90), (-.32, 1.10), (-.18, 1.12), (.14, 1.03), (.45, .82), (.70, .48), (.80, .002))],
                      metal(paint, None, start=rim, wide=.016),
                      lambda p: {'clav_l': np.full(len(p), .55), 'arm_l': np.full(len(p), .45)}, 12))
    return both(parts)


def bracer(body, paint, start=.56, end=.98, grow=.012, flare=.012):
    path = body.arm(start, end, grow, 4)
    place, wide, deep = path[0]
    return both([tube([(place, wide - .014, deep - .014), (place, wide + flare, deep + flare)] + path[1:]
                      + [(path[-1][0], path[-1][1] - .012, path[-1][2] - .012)], paint, ['fore_l'], 10)])


def shirt(body, paint, sleeve, end=.62, collar=1.495):
    return [tube(body.torso(.95, collar, .004, 10), paint, ['pelvis', 'spine', 'chest'], 18, .9, warp=body.bust())] \
        + both([tube(body.arm(-.10, end, .005, 8), sleeve, ['clav_l', 'arm_l', 'fore_l'], 10)])


def warrior(body):
    red = cloth(WINE, GOLD, folds=.25)
    steel = metal(STEEL, GOLD)
    pieces = shirt(body, cloth(WINE), cloth(WINE))
    pieces += body.trousers(cloth((.27, .21, .19)))
    pieces += body.skirt(.34, .050, red, plain(darker(WINE, .5)), grow=.014)
    plate = body.torso(1.085, 1.440, .014, 8)
    pieces.append(tube([(plate[0][0], plate[0][1] - .014, plate[0][2] - .014)] + plate + [((0, .016, 1.472), .104, .082)],
                       metal(STEEL, GOLD, start=GOLD), ['spine', 'chest'], 18, .9, warp=body.bust(1.1)))
    pieces += body.belt(leather(BROWN), metal(GOLD))
    pieces += pauldron(body, STEEL, GOLD, 1.18)
    pieces += bracer(body, metal(STEEL, GOLD, start=GOLD))
    pieces += body.hand(leather(BROWN, seams=False))
    pieces += body.boots(leather(DARK_BROWN), .60, cuff=metal(STEEL, GOLD, start=GOLD))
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
    return [tube([inner(first)] + rings + [inner(last)], paint, ['pelvis', 'spine'], 18, .9),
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


def cape(body, paint, lining, length=1.05, wide=1.0):
    """Falls from the shoulders, in folds."""
    heights = np.linspace(1.462, 1.462 - length, 7)
    out = np.interp(np.linspace(0, 1, 7), [0, .12, .35, 1], [.098, .140, .165, .235])
    across = np.interp(np.linspace(0, 1, 7), [0, .15, .5, 1], [.125, .170, .205, .280]) * wide * (.86 if body.who.woman else 1)

    def drape(ring, i, angles):
        x = ring[:, 0]
        fold = .0045 * i * np.sin(x / (.034 + .011 * i) * 1.7)
        return ring + np.stack([0 * x, fold - (1.5 if i < 2 else .9) * x * x, 0 * x], -1)
    rows = [((0, y, z), w, .007, (0, 0, -1)) for y, z, w in zip(out, heights, across)]
    bones = lambda p: {'chest': np.clip((p[:, 2] - 1.36) / .1, 0, 1), 'cape': np.clip((1.46 - p[:, 2]) / .1, 0, 1) * np.clip((p[:, 2] - .72) / .42, 0, 1),
                       'train': np.clip((1.14 - p[:, 2]) / .42, 0, 1)}
    return [tube(ended(rows), paint, bones, 20, .4, warp=drape)]


# ---------------------------------------------------------------- the classes

NIGHT, CLAY, INK = (.21, .20, .27), (.62, .20, .15), (.13, .12, .16)
VIOLET, SILVER, BLOOD = (.25, .20, .40), (.74, .74, .80), (.55, .10, .12)
LINEN, SAGE, ROSE = (.90, .87, .79), (.27, .50, .38), (.80, .36, .38)


def assassin(body):
    dark = cloth(NIGHT, folds=.2)
    pieces = shirt(body, cloth(NIGHT), cloth(NIGHT), .58)
    pieces += body.trousers(cloth(INK))
    pieces += body.skirt(.27, .022, cloth(NIGHT, CLAY, .012, folds=.2), plain(INK), grow=.012, split=.45)
    vest = body.torso(1.06, 1.440, .012, 8)
    pieces.append(tube([(vest[0][0], vest[0][1] - .012, vest[0][2] - .012)] + vest, leather((.30, .21, .19)), ['spine', 'chest'], 18, .9, warp=body.bust(1.05)))
    pieces += sash(body, cloth(CLAY, folds=.3), cloth(CLAY, folds=.2))
    pieces += pauldron(body, (.34, .26, .25), CLAY, .82, 1)
    pieces += bracer(body, leather((.30, .21, .19), studs=SILVER), .54, .99, .009, .004)
    pieces += body.hand(leather(INK, seams=False))
    pieces += body.boots(leather((.20, .16, .17)), .58, grow=.010)
    return pieces + scarf(body, cloth(CLAY, folds=.35))


def sura(body):
    coat = cloth(VIOLET, SILVER, .014, folds=.3)
    pieces = shirt(body, cloth(VIOLET), cloth(darker(VIOLET, .75)))
    pieces += body.trousers(cloth((.17, .15, .22)))
    pieces += body.skirt(.66, .085, coat, plain(BLOOD), split=.62, grow=.014)
    plate = body.torso(1.10, 1.435, .013, 8)
    pieces.append(tube([(plate[0][0], plate[0][1] - .014, plate[0][2] - .014)] + plate, metal(DARK_STEEL, SILVER, start=SILVER, wide=.022),
                       ['spine', 'chest'], 18, .9, warp=body.bust(1.08)))
    pieces += body.belt(leather(INK), metal(SILVER), high=.060)
    pieces.append(tube([((0, .014, 1.450), .112, .090), ((0, .020, 1.510), .092, .086), ((0, .026, 1.580), .112, .108), ((0, .026, 1.578), .102, .098),
                        ((0, .018, 1.50), .070, .066)], cloth(VIOLET, start=SILVER), ['chest', 'neck'], 16,
                       warp=lambda ring, i, a: ring - np.stack([0 * a, 0 * a, (.075 if i in (1, 2, 3) else 0) * np.maximum(0, -np.sin(a)) ** 2], -1)))
    pieces += pauldron(body, DARK_STEEL, SILVER, 1.08, 2)
    shoulder = np.array(body.rig.bones['arm_l'].start)
    horn = lambda base, way, long: spike(shoulder + base, way, long, .020, metal(DARK_STEEL), ['clav_l'], (0, 0, .045))
    pieces += both([horn((.030, .0, .085), (.75, .1, .8), .135), horn((.055, -.03, .045), (1, -.15, .45), .10)])
    claw = metal((.42, .12, .14), SILVER, start=SILVER)                       # the arm that holds the magic
    arm = bracer(body, claw, .50, .99, .020, .020) + [spike(place + np.array((wide, 0, 0)), (1, .2, .9), .085, .013, claw, ['fore_l'])
                                                     for place, wide, _ in body.arm(.58, .84, .014, 3)]
    pieces += [piece for piece in arm if piece.twin is None]
    pieces += [replace(piece, twin=None) for piece in bracer(body, metal(DARK_STEEL, SILVER, start=SILVER)) if piece.twin]
    pieces += body.hand(leather((.24, .18, .22), seams=False))
    return pieces + body.boots(leather((.19, .16, .20)), .60, cuff=metal(DARK_STEEL, SILVER, start=SILVER))


def shaman(body):
    robe = cloth(LINEN, SAGE, .030, folds=.22)
    pieces = shirt(body, cloth(LINEN), cloth(LINEN))
    pieces += body.trousers(cloth((.62, .55, .46)), .78)
    pieces += body.skirt(.80, .120, robe, plain(darker(LINEN, .62)), grow=.010)
    pieces += sleeve(body, cloth(LINEN, SAGE, .020, folds=.2), plain(darker(LINEN, .6)))
    pieces += sash(body, cloth(ROSE, folds=.3), cloth(ROSE, GOLD, .012, folds=.2), 1.07, .10, .085)
    pieces.append(panel(body, cloth(SAGE, GOLD, .014), .060, .62, flare=1.3, off=.034, over=.135))
    wide = .86 if body.who.woman else 1.0
    rows = [((0, .016, 1.512), .072, .070), ((0, .014, 1.486), .130, .098), ((0, .008, 1.455), .218 * wide, .122), ((0, .004, 1.395), .276 * wide, .150),
            ((0, .002, 1.320), .304 * wide, .178), ((0, .002, 1.326), .288 * wide, .164)]
    dip = lambda ring, i, a: ring + np.stack([0 * a, -.030 * (body.who.woman and i > 1) * np.maximum(0, -np.sin(a)) ** 2, -.045 * (i > 2) * np.sin(a) ** 2], -1)

    def follows(p):
        side = np.clip((abs(p[:, 0]) - .10) / .14, 0, 1) * .62
        return {'chest': 1 - side, 'arm_l': side * (p[:, 0] > 0), 'arm_r': side * (p[:, 0] <= 0)}
    pieces.append(tube(rows, cloth(SAGE, GOLD, .022, folds=.12), follows, 20, warp=dip))
    pieces.append(tube(ended([((0, -.150, 1.405), .026, .026, (0, -1, .2)), ((0, -.166, 1.408), .024, .024, (0, -1, .2)), ((0, -.176, 1.410), .012, .012, (0, -1, .2))]),
                       metal(GOLD), ['chest'], 8, front=(0, 0, 1)))
    pieces += body.hand(plain(body.who.skin))
    return pieces + body.boots(leather((.46, .33, .23)), .74, grow=.010)


FAIR, PALE, TAN = (.86, .64, .50), (.90, .73, .63), (.74, .53, .40)
BLUE, GREEN, DARK, RED = (.22, .42, .58), (.25, .46, .30), (.28, .18, .12), (.66, .20, .14)
ONE_HAND = dict(weapon_bones=('Left Hand', 'equip_right_hand'))
SURA_HANDS = dict(weapon_bones=('Left Hand', 'equip_right'))
PEOPLE = {
    'warrior_m': Person(FAIR, (.34, .20, .11), BLUE, warrior, swept_back, build=1.08, beard=True, **ONE_HAND),
    'warrior_f': Person(FAIR, (.78, .58, .32), BLUE, warrior, side_swept, woman=True, build=1.03, **ONE_HAND),
    'assassin_m': Person(TAN, (.13, .11, .13), DARK, assassin, wild, build=.95),
    'assassin_f': Person(PALE, (.13, .11, .14), GREEN, assassin, high_tail, woman=True, build=.96),
    'sura_m': Person(PALE, (.66, .64, .66), RED, sura, parted, **SURA_HANDS),
    'sura_f': Person(PALE, (.14, .12, .17), RED, sura, straight, woman=True, **SURA_HANDS),
    'shaman_m': Person(TAN, (.36, .23, .14), GREEN, shaman, bound, build=.96),
    'shaman_f': Person(FAIR, (.62, .29, .13), GREEN, shaman, flowered, woman=True, build=.97),
}

RACES = ('warrior_m', 'assassin_f', 'sura_m', 'shaman_f', 'warrior_f', 'assassin_m', 'sura_f', 'shaman_m')       # by the client's numbers
