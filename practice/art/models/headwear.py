"""What is worn on the head. Players find some of it under the numbers of their hair."""
import numpy as np

from faces import on_head
from paints import cloth, darker, flat, leather, noise, over, plain, smooth
from pieces import Piece, both, ended, nudged, strand, tube

AROUND = np.linspace(90, 450, 21)


def shell(heights, paint, closed=True):
    """Goes around the skull: (height, how far it stands off). Above the crown it is drawn together."""
    rows = np.array([on_head(min(height, 1.818), AROUND, off) + (0, 0, max(0, height - 1.818)) for height, off in heights])
    if closed:
        rows[-1] = rows[-1].mean(0)
    return Piece(rows, paint, ['head'])


def disc(rows, paint, warp=None, detail=1.0):
    """Rings around the head: (height, half width, half depth)."""
    return tube([((0, .004, height), wide, deep) for height, wide, deep in rows], paint, ['head'], 20, warp=warp, detail=detail)


def headband(paint, height=1.752, high=.018):
    return shell(((height - high, .004), (height - high, .016), (height, .016), (height, .004)), paint, closed=False)


def broad_hat(paint, band):
    """Pulled low, with its brim turned up at the sides."""
    crown = [(1.744, .215, .235), (1.750, .225, .245), (1.760, .150, .165), (1.768, .105, .128), (1.800, .100, .122),
             (1.880, .088, .108),
             (1.900, .060, .075), (1.902, .001, .001)]
    turned_up = lambda ring, i, angles: nudged(ring, z=(.045, .045, .020, 0)[min(i, 3)] * np.cos(angles) ** 2)
    below = [(1.750, .100, .120), (1.752, .215, .235)]
    return [disc(crown, paint, turned_up), disc(below, paint, lambda ring, i, angles: turned_up(ring, 3 * (1 - i), angles), .4),
            disc([(1.772, .108, .131), (1.798, .105, .128)], band)]


# ---------------------------------------------------------------- what lies close

TOP = 1.821                               # of the skull
WIDEST, NAPE = 1.672, 1.600               # heights: long hair lies on the head as far as the first, short hair as far as the other


def all_around(places, angles):
    """Values between those at some angles: 90 is the nape, 180 the right ear, 270 the nose and 360 the left ear. What is told from 90
    to 270 only is the same on both sides."""
    at, values = zip(*places)
    if max(at) <= 270:
        return np.interp(270 - abs((angles - 90) % 360 - 180), at, values)
    return np.interp(angles, at, values, period=360)


def fold_at(angle, share, long, folds, sweep):
    """How far around its fold a point lies, which is that share of the way up: 0 on the ridge, 1/2 in the furrow. No fold is as
    wide as the next one, or quite straight if it is long."""
    turn = np.radians(angle)
    uneven = 9 * np.sin(2 * turn + .7) + 5 * np.sin(5 * turn)
    return ((angle + uneven) / 360 * folds + sweep * share + .18 * np.clip(5 * long - .4, 0, 1) * np.sin(5 * share + 3 * turn)) % 1


def cover(hem, paint, bones, *, thick, folds=0, sweep=0.0, quiff=0.0, under=0.0, lies=WIDEST):
    """A cloth that is bound around the head, or a cap.

    hem: how low it hangs, by the angle; folds: how many, if any; sweep: how many folds' widths these turn aside on their way down;
    quiff: how much further it stands off above the forehead; under: how thick is what lies below; lies: from that height on it
    falls straight down, instead of lying on the head."""
    angles = np.linspace(90, 450, max(33, round(3.5 * folds)))
    low, front = all_around(hem, angles), np.maximum(0, -np.sin(np.radians(angles))) ** 3
    grows = smooth(0, .03, TOP - low)
    rows = []
    for share, full in ((0, 0), (0, .50), (.08, .80), (.24, 1), (.46, 1), (.64, 1), (.78, 1), (.89, 1), (.96, .95), (1, .6)):
        wave = .5 + .5 * np.cos(2 * np.pi * fold_at(angles, share, TOP - low, folds, sweep)) if folds else 1
        height = low + (TOP - low) * share
        off = thick * full * (.62 + .55 * wave * (1 - share ** 3)) + quiff * front * smooth(.05, .4, share) * smooth(1, .7, share)
        off = under + np.maximum(off, .012 * (share > .7))    # no skin shines through the crown
        below = np.maximum(0, lies - height)                   # what is long swings out a little, and in again at its end
        off = off + .05 * below - .45 * below ** 2 if full else 0 * off             # its hem goes in to the skin: nobody looks below it
        skin = on_head(np.clip(height, lies, TOP), angles)
        out = skin - (0, .006, 1.690)
        out[:, 2] *= height > 1.70
        skin[:, 2] = height
        rows.append(skin + out / np.linalg.norm(out, axis=1)[:, None] * np.where(grows > 0, off * grows, -.01)[:, None])
    rows[-1] = np.broadcast_to(rows[-1].mean(0), rows[-1].shape)
    return Piece(np.array(rows), paint, bones, detail=.8)


def falls(points):
    """What hangs below the chin lies on the shoulders."""
    head = .25 + .75 * smooth(1.44, 1.60, points[:, 2])
    return {'head': head, 'chest': 1 - head}


def hood(colour, hem):
    """It stands out above the forehead."""
    opening = (90, 1.495), (165, 1.500), (205, 1.530), (222, 1.590), (236, 1.700), (252, 1.762)
    return [cover(opening, cloth(colour, start=hem, wide=.050, folds=.1), falls, thick=.014, quiff=.030, under=.032, lies=1.630)]


def kerchief(colour):
    """Knotted at the nape; in front it leaves some hair free."""
    stuff = cloth(colour, darker(colour, .8), .006, folds=.12)
    bound = cover(((90, 1.600), (160, 1.610), (195, 1.635), (225, 1.725), (270, 1.768)), stuff,
                  ['head'], thick=.012, folds=8, sweep=.5, under=.014, lies=1.625)
    ends = both([strand((.006, .098, 1.640), (.030, .140, 1.605), (.042, .135, 1.500), .028, stuff, ['head'], .35, 4, 5)])
    return [bound] + ends


# ---------------------------------------------------------------- for players

def straw(c):
    """Plaited in rings."""
    return flat((.84, .70, .42), c) * (.80 + .16 * np.sin(c.along * 330) + .20 * noise(c.place, 60, 3))[..., None]


def straw_hat():
    """Wide and pointed, for the fields."""
    cone = [(1.742, .245, .265), (1.748, .250, .270), (1.808, .158, .172), (1.874, .064, .072), (1.902, .001, .001)]
    below = [(1.746, .245, .265), (1.800, .100, .120)]
    return [disc(cone, straw), disc(below, straw, detail=.4), disc([(1.793, .188, .204), (1.808, .163, .177)],
                                                                   plain((.62, .20, .15)))]


def leather_cap():
    """A ranger's: pinched along its top, pointed in front, with its brim turned up behind, a ribbon and a feather."""
    hide, dark, ribbon = (.50, .31, .17), (.34, .20, .11), (.20, .30, .16)

    def pointed(ring, i, angles):
        """A beak in front; the brim rises towards the back."""
        brim = (.4, 1, 1, .6, 0)[min(i, 4)]
        ahead, behind = np.maximum(0, -np.sin(angles)), np.maximum(0, np.sin(angles))
        return nudged(ring, y=-.055 * brim * ahead ** 4, z=.030 * brim * behind - .022 * brim * ahead ** 2 + .012)

    def pinched(ring, i, angles):
        """Its ridge falls towards the front."""
        return nudged(ring, z=.012 + (0, 0, .008, .020, .022)[i] * np.sin(angles))

    def with_ribbon(c):
        return over(leather(hide)(c), smooth(1.812, 1.808, c.place[..., 2]), ribbon)

    brim = disc([(1.738, .118, .140), (1.744, .142, .166), (1.786, .158, .180), (1.790, .150, .172), (1.768, .122, .146)],
                leather(dark), pointed)
    crown = disc([(1.768, .122, .146), (1.822, .113, .140), (1.864, .084, .122), (1.890, .030, .098), (1.884, .001, .080)],
                 with_ribbon, pinched)
    feather = strand((-.126, .000, 1.785), (-.160, .085, 1.925), (-.150, .260, 1.890), .024, plain((.80, .27, .18), .3), ['head'],
                     .15, 9, 6, front=(-1, .1, .2))
    return [brim, crown, feather]


def wreath():
    """Leaves and flowers."""
    leaf, parts = plain((.34, .50, .24), .3), []
    for i in range(18):
        place, ahead = on_head(1.770, np.array([20.0 * i, 20.0 * i + 24]), .040)
        wave = (-1) ** i
        parts.append(strand(place, (place + ahead) / 2 + (0, 0, .022 * wave), ahead + (0, 0, .012 * wave), .016, leaf, ['head'],
                            .4, 4, 4,
                            front=(0, 0, 1)))
    for i, colour in enumerate(((.90, .52, .56), (.95, .90, .78), (.92, .76, .34)) * 3):
        place = on_head(1.778, np.array([40.0 * i + 10]), .050)[0]
        parts.append(tube(ended([(place - (0, 0, .014), .012), (place, .019), (place + (0, 0, .012), .012)]), plain(colour),
                          ['head'], 7))
    return parts


HATS = {1: straw_hat, 2: leather_cap, 3: wreath}
