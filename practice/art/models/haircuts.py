"""How people wear hair and beards. A cut is a Comb; tails, plaits and flowers are added to it. Each turns a Person into pieces."""
import numpy as np

from clothes import CLAY, GOLD, ROSE, SAGE
from faces import MOUTH, in_face, on_head
from headwear import NAPE, all_around, headband
from paints import cloth, hair, plain
from pieces import Piece, both, ended, strand, tube
from locks import Comb, around_bald_head, back_from_forehead, combed, up_to_tail


def tail(who, band):
    """Bound high at the back."""
    path = [((0, .075, 1.785), .026, .026), ((0, .118, 1.828), .036, .036), ((0, .180, 1.815), .050, .044), ((0, .222, 1.720), .052, .042),
            ((0, .228, 1.590), .044, .034), ((0, .208, 1.490), .026, .020), ((0, .192, 1.440), .006, .006)]
    return [tube(ended(path), hair(who.hair), ['head'], 8),
            tube([((0, .084, 1.796), .034, .034), ((0, .102, 1.815), .036, .036)], plain(band), ['head'], 8)]


def flower(middle):
    """In the hair, on the left side."""
    outward, middle = (.9, -.4, .1), np.array(middle)
    disc = lambda place, size, high, colour: tube(ended([(place, size, size, outward),
                                                         (place + np.array(outward) * high, size * .8, size * .8, outward)]),
                                                  plain(colour), ['head'], 6)
    petals = [middle + .019 * np.array((.35 * c, -.8 * c, s)) for c, s in ((np.cos(a), np.sin(a)) for a in 1.257 * np.arange(5))]
    return [disc(petal, .012, .009, ROSE) for petal in petals] + [disc(middle, .008, .016, GOLD)]


# ---------------------------------------------------------------- cuts

def swept_back(who):
    return combed(who, Comb(((90, 1.590), (140, 1.618), (172, 1.680), (205, 1.665), (222, 1.728), (240, 1.756)),
                            way=back_from_forehead, over=.7, wide=.64, locks=11, thick=.022, lies=NAPE, curl=.012,
                            loose=((268, 246, 1.716), (262, 240, 1.728))))


def side_swept(who):
    """From a parting on the right across the forehead, down to the shoulders."""
    return combed(who, Comb(((90, 1.470), (180, 1.490), (213, 1.520), (226, 1.700), (240, 1.765), (255, 1.762), (285, 1.735),
                             (306, 1.705), (319, 1.530), (0, 1.490)), locks=13, parting=-.03, aside=16, bow=.02))


def wild(who):
    return combed(who, Comb(((90, 1.590), (140, 1.618), (172, 1.668), (205, 1.650), (222, 1.715), (250, 1.738)),
                            locks=13, thick=.020, ragged=.026, curl=.016, lies=NAPE, flick=.010))


def short(who):
    """With a lock before each ear."""
    return combed(who, Comb(((90, 1.610), (160, 1.660), (190, 1.655), (204, 1.585), (214, 1.600), (224, 1.715), (270, 1.736)),
                            locks=14, thick=.018, ragged=.016, lies=NAPE))


def high_tail(who):
    return short(who) + tail(who, CLAY)


def parted(who):
    return combed(who, Comb(((90, 1.450), (180, 1.470), (216, 1.500), (229, 1.690), (250, 1.745), (270, 1.772)),
                            locks=12, parting=.004, aside=24, bow=.02, ragged=.030))


def wavy(who):
    """To the jaw."""
    return combed(who, Comb(((90, 1.545), (180, 1.560), (210, 1.575), (222, 1.640), (236, 1.735), (262, 1.762)),
                            locks=12, thick=.020, parting=.010, aside=24, bow=.02, ragged=.030, curl=.020))


def straight(who):
    """Cut above the brows."""
    return combed(who, Comb(((90, 1.420), (180, 1.440), (212, 1.470), (224, 1.716), (270, 1.728)),
                            locks=15, thick=.014, ragged=.010, curl=.003))


def bound(who):
    band = headband(cloth(SAGE, GOLD, .004, start=GOLD))
    return combed(who, Comb(((90, 1.600), (165, 1.650), (205, 1.660), (225, 1.740), (270, 1.772)),
                            way=up_to_tail, ends=1.800, locks=15, thick=.010, ragged=0, lies=NAPE,
                            loose=((222, 220, 1.650), (318, 322, 1.640)))) + [band] + tail(who, GOLD)


def flowered(who):
    return combed(who, Comb(((90, 1.440), (180, 1.460), (214, 1.500), (227, 1.695), (246, 1.748), (262, 1.770), (290, 1.735),
                             (310, 1.695), (323, 1.500), (0, 1.460)),
                            locks=12, thick=.019, parting=-.012, aside=20, bow=.02, ragged=.030, curl=.022)) + flower((.096, -.076, 1.740))


def shaggy(who):
    """Not combed, and over the ears."""
    return combed(who, Comb(((90, 1.520), (180, 1.550), (212, 1.590), (228, 1.720), (270, 1.755)),
                            locks=13, ragged=.040, curl=.020, flick=.010))


def wet(who):
    return combed(who, Comb(((90, 1.520), (180, 1.560), (214, 1.590), (230, 1.730), (270, 1.765)),
                            locks=13, thick=.010, ragged=.040, curl=.006, flick=0))


def under_a_cloth(who):
    """Parted, and plaited behind."""
    plait = [((0, y, z), thick, thick * .8) for y, z, thick in (
        (.075, 1.650, .022), (.112, 1.595, .036), (.128, 1.545, .025), (.138, 1.500, .034), (.146, 1.455, .023), (.152, 1.415, .030),
        (.156, 1.375, .014), (.160, 1.335, .022), (.162, 1.300, .004))]
    return combed(who, Comb(((90, 1.620), (165, 1.640), (205, 1.610), (222, 1.690), (245, 1.738), (270, 1.772)),
                            locks=15, thick=.011, parting=0, aside=20, ragged=.014, covered=True,
                            loose=((238, 224, 1.668), (302, 316, 1.655)))) + [tube(plait, hair(who.hair), ['head', 'chest'], 7)]


def bald(who):
    return []


def grey_ring(who):
    """All that is left."""
    return combed(who, Comb(((90, 1.590), (165, 1.610), (200, 1.650), (216, 1.685), (226, 1.752)),
                            way=around_bald_head, top=1.744, locks=14, thick=.018, ragged=.014, curl=.010, lies=NAPE, flick=.006))


BARE_HEADED = bald, grey_ring
OVER_EARS = side_swept, parted, wavy, straight, flowered, shaggy


# ---------------------------------------------------------------- beards

def beard(who, long, thick=.016, locks=9):
    """Around the jaw, from ear to ear, and so much longer than the chin."""
    angles = np.linspace(198, 342, 19)
    front = np.maximum(0, -np.sin(np.radians(angles))) ** 4
    top = all_around(((198, 1.676), (222, 1.640), (243, 1.628), (252, 1.617), (260, 1.6035)), angles)
    rows = []
    for share, off in ((0, -.35), (.04, .45), (.25, .9), (.50, 1.15), (.74, 1.15), (.92, .75), (1, -.6)):
        wave = .5 + .5 * np.cos(np.radians((angles - 270) * 2.5 * locks) * (1 - .25 * share))
        height = top + (1.574 - long * front - top) * share - .012 * wave * share ** 3
        ring = on_head(np.maximum(height, 1.5955), angles, thick * off * (.75 + .4 * wave * share) * (.45 + .55 * front), who.face)
        ring[:, 1] -= front * (.006 - .25 * np.maximum(0, 1.5955 - height) * (1 - share ** 4))
        ring[:, 0] *= 1 - np.clip((1.590 - height) * 4.5, 0, .7)
        ring[:, 2] = height
        rows.append(ring)
    return [Piece(np.array(rows[::-1]), hair(who.hair), ['head'], closed=False)]


def moustache(who, thick=.0085, droop=.010):
    """It hides the upper lip."""
    path = []
    for x, down, full in ((.001, 0, .55), (.012, .000, 1), (.024, .25, .95), (.036, .75, .6), (.045, 1, .1)):
        place = in_face(np.array([x]), np.array([MOUTH[1] + .0095 - down * droop]), who)[0]
        path.append((place - (0, .0030, 0), thick * full, thick * full * .8))
    return both([tube(ended(path), hair(who.hair), ['head'], 6, front=(0, 0, 1), detail=2.5)])


def goatee(who):
    """And a moustache that is cared for."""
    chin = [(in_face(np.array([0.0]), np.array([z]), who)[0] - (0, ahead, 0), wide, deep) for z, ahead, wide, deep in (
        (1.602, .000, .006, .004), (1.592, .003, .014, .008), (1.580, .004, .012, .009))]
    tip = chin[-1][0] - (0, .006, .022)
    return moustache(who, .0062, -.004) + [tube(ended(chin + [(tip, .002, .002)]), hair(who.hair), ['head'], 7)]


def curled(who):
    """A moustache whose ends turn up."""
    return moustache(who, .0100, -.006)


def full_beard(who):
    return beard(who, .012) + moustache(who)


def long_beard(who):
    return beard(who, .075, .020, 7) + moustache(who, .0105, .014)


def matted(who, ends, thick=.020):
    """What water leaves of a beard. ends: (x, z) of where its strands end."""
    strands = [strand((x, 7 * x * x - .092, 1.604 - 4 * x * x), (x * 1.2, 6 * x * x - .118, 1.555), (x * .85, -.100, z), thick,
                      hair(who.hair), ['head']) for x, z in ends]
    return strands + moustache(who)
