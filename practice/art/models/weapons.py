"""What people hold. Each thing stands upright on its grip: the blade points up (z), its edges along y, and what the holder
sees lies on the side of +y."""
import math
from dataclasses import replace

import numpy as np

from paints import flat, leather, line, metal, over, plain, smooth
from pieces import Piece, ended, tube

STEEL, GOLD, BRONZE, IRON, WOOD = (.72, .74, .78), (.84, .65, .30), (.72, .50, .26), (.42, .42, .46), (.55, .38, .23)


def blade(colour, groove=True):
    """Bright edges, and a groove along the middle."""
    def paint(c):
        painted = metal(colour)(c)
        middle = abs(c.around % .5 - .25) < .10
        return over(painted, .45 * middle * groove * smooth(0, .05, c.along) * smooth(.02, .10, c.left), (.36, .37, .43))
    return paint


def rod(low, high, thick, paint, bow=0.0):
    return tube(ended([((0, bow * math.sin(math.pi * t), low + (high - low) * t), thick, thick) for t in (0, .5, 1)]), paint,
                sides=7)


def sword(long, wide, guard, grip=.10, colour=STEEL, trim=GOLD):
    foot, across = grip * .55, (0, 1, 0)
    steel = [((0, 0, foot + long * up), thick, wide * share) for up, thick,
             share in ((0, .007, 1), (.5, .0065, .92), (.86, .005, .80), (1, .0008, .08))]
    pommel = [((0, 0, -foot - down), r, r) for down, r in ((.030, .010), (.018, .021), (0, .011))]
    bar = [((0, side * guard, foot + up), deep, high, across) for side, up, deep, high in
           ((-1, .018, .008, .008), (-.8, .006, .010, .012), (0, 0, .013, .016), (.8, .006, .010, .012), (1, .018, .008, .008))]
    return [tube(steel, blade(colour), sides=8, square=1.5), rod(-foot, foot, .0125, leather((.30, .18, .13))),
            tube(ended(pommel), metal(trim), sides=8), tube(ended(bar), metal(trim), sides=7, front=(0, 0, 1))]


def dagger():
    return sword(.34, .019, .05, .09, (.62, .62, .68), (.62, .20, .15))


def bow():
    """Its string is on the holder's side."""
    half = [((0, .00, 0), .016, .020), ((0, -.015, .12), .012, .016), ((0, .015, .36), .010, .013), ((0, .095, .60), .008, .009),
            ((0, .130, .70), .007, .006), ((0, .105, .75), .003, .003)]
    wood = [(tuple(np.multiply(place, (1, 1, -1))), *thick) for place, *thick in half[:0:-1]] + half
    string = [((0, .128, -.70), .0022), ((0, .130, 0), .0022), ((0, .128, .70), .0022)]
    return [tube(ended(wood), leather(WOOD, seams=False), sides=7), tube(string, plain((.90, .86, .76)), sides=4),
            rod(-.07, .07, .021, leather((.34, .20, .14)))]


def bell():
    """A hand bell with ribbons."""
    cup = [(.012, .10), (.030, .115), (.038, .15), (.046, .20), (.062, .235), (.068, .245), (.060, .240), (.040, .18), (.001, .16)]
    return [rod(-.07, .11, .012, leather((.50, .14, .12))), tube([((0, 0, z), r, r) for r, z in cup],
                                                                 metal(BRONZE, GOLD, start=GOLD), sides=14),
            tube(ended([((0, 0, .18), .004), ((0, 0, .24), .013), ((0, 0, .262), .010)]), metal(IRON), sides=6),
            tube(ended([((0, 0, -.07), .012, .003), ((.01, .01, -.16), .018, .003), ((.0, .02, -.26), .014, .003)]),
                 plain((.78, .24, .20)), sides=6)]


def fan():
    """Open, of painted paper between ribs."""
    angles = np.radians(np.linspace(-62, 62, 15))
    fold = np.where(np.arange(15) % 2, .006, -.006)
    rows = np.array([np.stack([fold * (r / .3), np.sin(angles) * r, np.cos(angles) * r], -1) for r in (.10, .17, .24, .30)])

    def paint(c):
        r, side = np.hypot(c.y, c.z), np.arctan2(c.y, c.z)
        painted = flat((.93, .89, .78), c) * (.90 + .12 * (np.sin(c.around * 2 * np.pi * 7) > 0))[..., None]
        painted = over(painted, line(r, .285, .009), (.75, .22, .20))
        for at, size in ((-.45, .035), (.1, .045), (.55, .030)):
            painted = over(painted, smooth(1, .8, np.hypot((side - at) * .22, r - .22 - .02 * at) / size), (.82, .32, .34))
        return over(painted, .8 * line(r, .17 + .03 * np.sin(side * 5), .004), (.30, .40, .30))
    front = Piece(rows, paint, closed=False)
    return [front, Piece(rows[:, ::-1] + (-.001, 0, 0), paint, closed=False, twin=front),
            rod(-.07, .06, .011, leather((.42, .16, .14)))] \
        + [tube([((.004, 0, 0), .005), ((.004, math.sin(a) * .30, math.cos(a) * .30), .004)], plain((.42, .16, .14)),
                sides=4) for a in (angles[0], angles[-1])]


def shield():
    """Round, with an iron boss; worn on the arm."""
    profile = [(.002, .045), (.045, .042), (.06, .022), (.20, .012), (.285, -.012), (.300, -.020), (.302, -.032), (.28, -.030),
               (.002, -.008)]

    def paint(c):
        r = np.hypot(c.y, c.z)
        painted = leather((.55, .20, .15), seams=False)(c)
        painted = over(painted, .9 * ((np.floor(np.arctan2(c.y, c.z) / (np.pi / 2) + .5) % 2 == 0) & (r > .07)), (.88, .82, .68))
        rim = (r > .268) | (r < .062)
        return np.where(rim[..., None], metal((.55, .55, .60))(c), painted)
    return [tube([((x, 0, 0), r, r, (-1, 0, 0)) for r, x in profile], paint, sides=20, front=(0, 0, 1))]


def hammer():
    return [rod(-.08, .30, .014, leather(WOOD, seams=False)),
            tube(ended([((0, -.085, .31), .026, .026, (0, 1, 0)), ((0, -.05, .31), .030, .030, (0, 1, 0)),
                        ((0, .05, .31), .030, .030, (0, 1, 0)), ((0, .09, .31), .014, .028, (0, 1, 0))]),
                 metal(IRON), sides=8, square=.5, front=(0, 0, 1))]


def sabre():
    steel = [((0, .00, .05), .006, .020), ((0, -.012, .30), .006, .022), ((0, .005, .55), .005, .024),
             ((0, .055, .74), .001, .003)]
    return [tube(steel, blade((.62, .62, .64), False), sides=8, square=1.5),
            rod(-.05, .05, .013, leather((.25, .17, .13))),
            tube(ended([((0, -.045, .05), .008, .010, (0, 1, 0)), ((0, .045, .05), .008, .010, (0, 1, 0))]), metal(BRONZE),
                 sides=7, front=(0, 0, 1))]


def sack(colour=(.52, .38, .24), cord=(.80, .68, .42)):
    """What lies on the ground and has no shape of its own."""
    cloth = [(.06, .0), (.15, .004), (.185, .05), (.175, .13), (.11, .20), (.052, .235), (.075, .275), (.09, .30), (.05, .28),
             (.001, .25)]
    return [tube([((0, 0, z), r, r * .92) for r, z in cloth], leather(colour), sides=11),
            tube(ended([((0, 0, .222), .060, .056), ((0, 0, .234), .068, .063), ((0, 0, .246), .060, .056)]), plain(cord), sides=9)]


def purse():
    """Money, some of which has rolled out."""
    coin = lambda x, y, z=.0: tube(ended([((x, y, z + .004), .036), ((x, y, z + .014), .036)]), metal((.93, .74, .28)), sides=9)
    return sack((.45, .22, .16), (.93, .78, .40)) + [coin(.22, .03), coin(.19, -.10), coin(.25, -.05), coin(.215, -.035, .014),
                                                      coin(-.05, .23), coin(.04, -.24)]


WEAPONS = {
    'short_sword': lambda: sword(.58, .026, .075), 'long_sword': lambda: sword(.82, .027, .10, .12),
    'great_sword': lambda: sword(1.18, .042, .16, .26), 'twin_daggers': dagger, 'hunting_bow': bow, 'bronze_bell': bell,
    'paper_fan': fan, 'round_shield': shield, 'sack': sack, 'purse': purse,
}


def in_hand(pieces, rig, bone='hold_r', size=1.0):
    """For those who never put it down: the thing as a part of the figure."""
    place = np.array(rig.bones[bone].start)
    turn = lambda rows: np.stack([rows[..., 0], -rows[..., 2], rows[..., 1]], -1) * size + place
    return [replace(piece, rows=turn(piece.rows), bones=[bone]) for piece in pieces]
