"""What is worn over the hair. Players find these under the numbers of their hair."""
import numpy as np

from body import on_head
from paints import cloth, flat, leather, line, metal, noise, plain
from pieces import Piece, both, ended, strand, tube


def hat(paint, band):
    """Broad and pulled low."""
    crown = [(1.744, .215, .235), (1.750, .225, .245), (1.760, .150, .165), (1.768, .105, .128), (1.800, .100, .122), (1.880, .088, .108), (1.900, .060, .075), (1.902, .001, .001)]
    curl = lambda ring, i, a: ring + np.stack([0 * a, 0 * a, (.045 if i < 2 else .02 if i == 2 else 0) * np.cos(a) ** 2], -1)
    under = [((0, .004, 1.750), .10, .12), ((0, .004, 1.752), .215, .235)]
    return [tube([((0, .004, z), w, d) for z, w, d in crown], paint, ['head'], 18, warp=curl), tube(under, paint, ['head'], 18, warp=lambda r, i, a: curl(r, 3 if i == 0 else 0, a), detail=.4),
            tube([((0, .004, 1.772), .108, .131), ((0, .004, 1.798), .105, .128)], band, ['head'], 18)]


def straw(c):
    """Plaited in rings."""
    rings = .80 + .16 * np.sin(c.along * 330) + .20 * noise(c.place, 60, 3)
    return flat((.84, .70, .42), c) * rings[..., None]


def straw_hat():
    """Wide and pointed, for the fields."""
    cone = [(1.742, .245, .265), (1.748, .250, .270), (1.800, .150, .165), (1.862, .050, .058), (1.885, .001, .001)]
    return [tube([((0, .004, z), w, d) for z, w, d in cone], straw, ['head'], 20), tube([((0, .004, 1.800), .10, .12), ((0, .004, 1.746), .245, .265)][::-1], straw, ['head'], 20, detail=.4),
            tube([((0, .004, 1.786), .181, .198), ((0, .004, 1.800), .155, .170)], plain((.62, .20, .15)), ['head'], 20)]


def shell(heights, paint):
    rows = [on_head(min(height, 1.818), np.linspace(90, 450, 21), grow) + (0, 0, max(0, height - 1.818)) for height, grow in heights]
    rows[-1][:] = rows[-1].mean(0)
    return Piece(np.array(rows), paint, ['head'])


def leather_cap():
    """With flaps over the ears."""
    hide = leather((.46, .29, .18))
    cap = shell(((1.722, .018), (1.722, .040), (1.745, .044), (1.785, .050), (1.818, .050), (1.845, .040), (1.864, .018), (1.870, 0)), hide)
    flap = tube(ended([((.118, .010, 1.735), .012, .044), ((.124, .010, 1.690), .012, .040), ((.112, .004, 1.640), .010, .024)]), hide, ['head'], 8)
    return [cap] + both([flap])


def wreath():
    """Leaves and flowers."""
    leaf, parts = plain((.34, .50, .24), .3), []
    for i in range(18):
        angle = 20.0 * i
        place, ahead = on_head(1.770, np.array([angle, angle + 24.0]), .036)
        parts.append(strand(place, (place + ahead) / 2 + (0, 0, .022 * (-1) ** i), ahead + (0, 0, .012 * (-1) ** i), .016, leaf, ['head'], .4, 4, 4, front=(0, 0, 1)))
    for i, colour in enumerate(((.90, .52, .56), (.95, .90, .78), (.92, .76, .34)) * 3):
        place = on_head(1.778, np.array([40.0 * i + 10]), .050)[0]
        parts.append(tube(ended([(place - (0, 0, .014), .012), (place, .019), (place + (0, 0, .012), .012)]), plain(colour), ['head'], 7))
    return parts


HATS = {1: straw_hat, 2: leather_cap, 3: wreath}
