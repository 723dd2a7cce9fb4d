"""How people wear their hair: a closed shell, and strands over it. Each cut turns a Person into pieces."""
import numpy as np

from body import hair_cap
from clothes import CLAY, GOLD, ROSE, SAGE
from headwear import headband
from paints import cloth, hair, plain
from pieces import both, ended, strand, tube


def falling(who, part, thick, ends):
    """Locks over the forehead, from the parting at `part` to where each ends: (x, z)."""
    return [strand((part * .7 + x * .25, -.050, 1.834), ((part + x * 1.3) / 2, -.134 + .25 * abs(x), 1.826),
                   (x, -.113 + 4.6 * x * x, z),
                   thick, hair(who.hair), ['head']) for x, z in ends]


def curtains(who, part, thick, ends):
    """The same on both sides; the ends are given for the left one."""
    return falling(who, part, thick, list(ends) + [(-x, z) for x, z in ends])


def sides(who, low, forward=-.052):
    return both([strand((.055, depth, 1.815), (.114, depth, 1.745), (.091, depth + .004, end), .027, hair(who.hair), ['head'])
                 for depth, end in ((forward, low + .012), (-.016, low), (.030, low - .018))])


def behind(who, low, count=7, thick=.036):
    locks = []
    for angle in np.radians(np.linspace(18, 162, count)):
        x, y = np.cos(angle), np.sin(angle)
        locks.append(strand((x * .06, y * .075, 1.790), (x * .128, y * .150, 1.690),
                            (x * .100, y * .118 + .012, low + .014 * np.cos(angle * 9)),
                            thick, hair(who.hair), ['head']))
    return locks


def tail(who, band):
    """Bound high at the back."""
    path = [((0, .100, 1.762), .026, .026), ((0, .150, 1.775), .034, .034), ((0, .205, 1.700), .042, .036),
            ((0, .215, 1.560), .036, .028),
            ((0, .190, 1.440), .018, .014)]
    return [tube(ended(path), hair(who.hair), ['head'], 8),
            tube([((0, .110, 1.764), .030, .030), ((0, .128, 1.768), .031, .031)], plain(band), ['head'], 8)]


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
    return [hair_cap(who, high_front=1.772, thick=.014)] + sides(who, 1.672) + behind(who, 1.575) \
        + falling(who, .030, .018, [(-.074, 1.742), (-.056, 1.752), (-.034, 1.768), (.062, 1.748), (.078, 1.730)])


def side_swept(who):
    return [hair_cap(who, low_sides=1.60)] + sides(who, 1.520) + behind(who, 1.395, 8, .042) + falling(who, .052, .022, [
        (-.090, 1.655), (-.078, 1.690), (-.058, 1.712), (-.034, 1.734), (-.006, 1.752), (.074, 1.728), (.090, 1.680)])


def wild(who):
    return [hair_cap(who)] + sides(who, 1.650) + behind(who, 1.545, 8) + falling(who, .040, .021, [
        (-.080, 1.690), (-.060, 1.708), (-.036, 1.716), (-.012, 1.732), (.014, 1.722), (.046, 1.744), (.074, 1.715)])


def high_tail(who):
    return [hair_cap(who)] + sides(who, 1.650, -.030) + tail(who, CLAY) + falling(who, .015, .019, [
        (-.086, 1.640), (-.062, 1.706), (-.038, 1.718), (-.014, 1.710), (.012, 1.722), (.038, 1.712), (.064, 1.718),
        (.088, 1.648)])


def parted(who):
    return [hair_cap(who, low_sides=1.60, high_front=1.775)] + sides(who, 1.500, -.046) + behind(who, 1.370, 8, .042) \
        + curtains(who, .004, .022, [(.050, 1.748), (.076, 1.700), (.092, 1.655)])


def straight(who):
    return [hair_cap(who, low_sides=1.60)] + sides(who, 1.480) + behind(who, 1.300, 9, .044) \
        + curtains(who, 0, .019, [(x, 1.716 - 3.5 * x * x) for x in (.010, .030, .050, .070)])


def bound(who):
    band = headband(cloth(SAGE, GOLD, .004, start=GOLD))
    return [hair_cap(who, high_front=1.775, thick=.012), band] + tail(who, GOLD) + curtains(who, 0, .013, [(.086, 1.690)])


def flowered(who):
    return [hair_cap(who, low_sides=1.60, high_front=1.775)] + sides(who, 1.500) + behind(who, 1.360, 8, .044) \
        + curtains(who, -.010, .023, [(.049, 1.741), (.075, 1.697), (.094, 1.640)]) + flower((.098, -.060, 1.745))


def wet(who):
    return [hair_cap(who, thick=.008)] + behind(who, 1.44, 7, .030) + sides(who, 1.52)


def under_a_cloth(who):
    """Parted, and plaited behind."""
    plait = [((0, y, z), thick, thick * .8) for y, z, thick in (
        (.100, 1.650, .022), (.136, 1.590, .036), (.150, 1.545, .025), (.158, 1.500, .034), (.162, 1.455, .023), (.166, 1.415, .030),
        (.168, 1.375, .014), (.170, 1.335, .022), (.170, 1.300, .004))]
    return [hair_cap(who, high_front=1.778, thick=.008), tube(plait, hair(who.hair), ['head', 'chest'], 7)] \
        + curtains(who, 0, .024, [(.056, 1.736), (.088, 1.668)])


def bald(who):
    return []


def beard(who, ends, thick=.020):
    """From the lip and the jaw down: (x, z) of where its strands end."""
    strands = [strand((x, 7 * x * x - .092, 1.604 - 4 * x * x), (x * 1.2, 6 * x * x - .118, 1.555), (x * .85, -.100, z), thick, hair(who.hair), ['head'])
               for x, z in ends]
    return strands + both([strand((.002, -.104, 1.617), (.022, -.108, 1.618), (.036, -.088, 1.590), .0065, hair(who.hair), ['head'])])
