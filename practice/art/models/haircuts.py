"""How people wear their hair: a closed shell, and strands over it. Each function turns a Person into pieces."""
import numpy as np

from body import hair_cap, on_head
from clothes import CLAY, GOLD, ROSE, SAGE
from paints import cloth, hair, plain
from pieces import Piece, both, ended, strand, tube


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
