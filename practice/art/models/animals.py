"""The measures of each animal; beasts.py tells what they mean."""
import math
from dataclasses import replace

import numpy as np

from beasts import LENGTHWISE, Beast, fur
from boar_and_bear import BEAR, BOAR
from coats import Furred, Ruff, coat_of, tipped
from paints import cloth, leather, noise, over, plain, smooth
from pieces import Piece, both, ended, strand, tube
from wolves import GREYBACK, WOLF

# ---------------------------------------------------------------- the dog

def patched(coat, dyed):
    """Here and there a coat is dyed by so much."""
    def on(beast):
        below = coat(beast)

        def paint(c):
            colour = below(c)
            return over(colour, smooth(.50, .56, noise(c.place, 3.2, 8)), colour * dyed)
        return paint
    return on


# A wolf's small cousin, with a short coat and its tail up.
DOG = replace(
    WOLF, ruffs=(), tail=[(.50, .90, .040), (.58, .98, .046), (.66, 1.10, .046), (.66, 1.22, .036), (.60, 1.30, .006)],
    fur=patched(coat_of((.90, .82, .70), (.93, .87, .77), (.97, .93, .86)), (.68, .47, .31)), muzzle=(.97, .93, .86),
    eye=(.70, .40, .14), eye_size=.24, hollow=(.70, .48, .40), ears=(.120, -.670, 1.394, .120, .085), size=.62, gaits={'run': (.36, 4)})

# ---------------------------------------------------------------- the tiger

def striped(coat, dark):
    """Stripes run down the sides, and around the legs and the tail."""
    def on(beast):
        plain_coat = coat(beast)

        def paint(c):
            wavy = 1.9 * noise(c.place, (5, 4, 4), 3) + .9 * noise(c.place, (12, 9, 9), 5)
            leg, tail = smooth(.58, .48, c.z), c.y > beast.body[0][0] + .02
            along = np.where(tail, c.y * 52, np.where(leg > .5, c.z * 62, c.y * 40 - abs(c.x) * 6)) + wavy * 3.1
            narrow = .52 + .26 * smooth(.3, -.5, c.normal[..., 2]) + .16 * leg
            stripe = smooth(narrow, narrow + .16, np.sin(along))
            return over(plain_coat(c), .93 * stripe * (c.y > beast.head[4][0]), dark)
        return paint
    return on


TIGER = Furred(
    body=[(.62, .80, .060, .060), (.58, .80, .135, .150), (.46, .80, .182, .200), (.28, .79, .172, .185), (.06, .79, .170, .190),
          (-.14, .81, .190, .220), (-.32, .83, .205, .245), (-.46, .88, .195, .225), (-.57, .95, .165, .190), (-.66, 1.02, .135, .155)],
    head=[(-.57, 1.030, .135, .140), (-.65, 1.060, .200, .180), (-.76, 1.060, .212, .180), (-.855, 1.025, .178, .148),
          (-.93, .985, .132, .108), (-1.02, .962, .106, .080), (-1.065, .978, .050, .034)],
    jaw=[(-.74, .920, .130, .052), (-.84, .888, .104, .040), (-.94, .874, .082, .030), (-1.01, .880, .048, .017)],
    ruffs=(Ruff([(-.79, 1.030, .170, .130), (-.72, 1.010, .245, .190), (-.61, .990, .265, .215), (-.57, .980, .245, .200),
                 (-.575, .980, .140, .140)], 7, .06, .12, ['head', 'neck']),),
    tail=[(.56, .88, .044), (.68, .84, .050), (.84, .68, .048), (.98, .50, .044), (1.14, .41, .042), (1.30, .43, .040),
          (1.36, .46, .012)],
    front=(.122, (-.34, .70), (-.23, .47), (-.28, .13), (-.34, .01)),
    hind=(.118, (.42, .74), (.30, .46), (.48, .22), (.40, .01)),
    thick=((.125, .112, .088, .074, .068), (.150, .128, .092, .070, .064)), paw=(.092, .20), toes=.08,
    fur=striped(coat_of((.80, .40, .13), (.86, .48, .17), (.95, .90, .80), .3), (.11, .08, .08)), tips=tipped((.96, .92, .84)),
    muzzle=(.96, .92, .84), eye=(.90, .78, .20), eye_size=.22, mask=(.01, -.06), marks=.3, nose=(.46, .24, .21), hollow=(.80, .62, .50),
    ears=(.150, -.660, 1.200, .075, .075), size=1.12, prowls=True, proud=.5, gaits={'run': (.50, 4)})

# ---------------------------------------------------------------- the pony

HORSEHAIR = plain((.24, .16, .13), .35)


def horse_mane(beast):
    """Hangs to both sides; a few tufts stand on the crest, and one falls over the forehead."""
    outline = sorted((y, z + high) for y, z, _, high in beast.body)
    flat = dict(sides=5, front=(1, 0, 0))
    tufts = [strand((0, -.90, 1.69), (.02, -1.05, 1.70), (.01, -1.13, 1.54), .040, HORSEHAIR, ['head'], .6, 4, 5)]
    for i in range(12):
        y = -.93 + .048 * i
        z = np.interp(y, *zip(*outline))
        bones = ['head', 'neck'] if i < 3 else ['neck', 'chest']
        tufts += both([strand((-.02, y, z - .02), (.115, y + .05, z + .015), (.165, y + .08, z - .27 + .02 * (i % 2)), .062,
                              HORSEHAIR, bones, .42, 4, **flat)])
        tufts.append(strand((0, y - .02, z - .04), (0, y + .02, z + .075), (0, y + .10, z - .02), .040, HORSEHAIR, bones, .8, 4,
                            **flat))
    return tufts


def feathers(beast):
    """Long pale hair over the hooves."""
    tufts, pale = [], plain((.80, .70, .57), .3)
    for _, (x, *joints), thick, bones, _ in beast.legs:
        y, round_leg = joints[-1][0] + .03, thick[-1]
        for angle in np.radians(range(0, 360, 45)):
            out = np.array((math.cos(angle), math.sin(angle), 0))
            top = np.array((x, y, .25)) + out * round_leg * .7
            tufts.append(strand(top, top + out * .05 - (0, 0, .12), top + out * .045 - (0, 0, .225), .056, pale, bones[-1:],
                                .4, 4, 4, front=out))
    return tufts


def blanket(beast, start, end, drop, off, paint):
    """Lies over the back from y to y, and hangs so many degrees below its middle."""
    angles = np.radians(np.linspace(180 + drop, -drop, 15))
    rows = []
    for y in np.linspace(start, end, 5):
        z, wide, high = (np.interp(y, *zip(*sorted((ring[0], ring[i]) for ring in beast.body))) for i in (1, 2, 3))
        rows.append(np.stack([np.cos(angles) * (wide + off), np.full(15, y), z + np.sin(angles) * (high + off)], -1))
    return Piece(np.array(rows), paint, ['hips', 'spine', 'chest', 'neck', 'head'], closed=False)


def harness(beast, coat):
    hide = leather((.45, .25, .15))
    seat = [((0, -.20, 1.395), .10, .035), ((0, -.14, 1.410), .15, .045), ((0, .00, 1.372), .17, .035),
            ((0, .14, 1.395), .16, .045),
            ((0, .20, 1.430), .10, .035)]
    girth = [((0, y, 1.10), .236, .274, (0, 1, 0)) for y in (-.06, 0)]
    parts = [blanket(beast, -.26, .28, 20, .012, cloth((.60, .15, .13), (.86, .68, .32), .03)),
             blanket(beast, -.16, .16, 8, .022, hide),
             tube(ended(seat), hide, ['spine'], 12, **LENGTHWISE), tube(girth, hide, ['spine'], 16, **LENGTHWISE)]
    ahead = (0, -1, -.35)
    for y, z, wide, high in ((-1.16, 1.475, .078, .088), (-1.02, 1.545, .100, .125)):
        parts.append(tube([((0, y, z), wide, high, ahead), ((0, y - .018, z), wide, high, ahead)], hide, ['head'], 12,
                          **LENGTHWISE))
    stirrup = tube([((.255, 0, 1.10), .010, .014), ((.285, -.02, .88), .008, .012), ((.290, -.03, .76), .010, .012)], hide,
                   ['spine'], 5)
    rein = tube([((.080, -1.16, 1.46), .006), ((.175, -.78, 1.40), .006), ((.11, -.45, 1.42), .006),
                 ((.05, -.19, 1.41), .006)], hide,
                ['head', 'neck', 'chest', 'spine'], 4)
    return horse_mane(beast) + parts + both([stirrup, rein] + feathers(beast))


PONY = Beast(
    body=[(.70, 1.10, .090, .090), (.66, 1.10, .190, .195), (.52, 1.11, .245, .258), (.28, 1.08, .238, .270),
          (.02, 1.07, .228, .275),
          (-.24, 1.09, .235, .290), (-.42, 1.13, .222, .280), (-.56, 1.25, .170, .240), (-.72, 1.41, .132, .195),
          (-.86, 1.53, .105, .150)],
    head=[(-.86, 1.590, .070, .090), (-.93, 1.600, .088, .110), (-1.00, 1.565, .088, .112), (-1.08, 1.510, .076, .092),
          (-1.17, 1.445, .062, .072), (-1.27, 1.375, .054, .058), (-1.32, 1.345, .036, .040)],
    jaw=[(-.98, 1.470, .056, .050), (-1.10, 1.405, .044, .034), (-1.22, 1.335, .036, .024), (-1.27, 1.315, .022, .014)],
    tail=[(.66, 1.26, .040), (.76, 1.24, .062), (.84, 1.12, .085), (.885, .94, .105), (.90, .72, .100), (.885, .52, .065),
          (.87, .36, .008)], tail_paint=HORSEHAIR,
    front=(.130, (-.34, 1.00), (-.26, .76), (-.31, .24), (-.33, .01)),
    hind=(.125, (.50, 1.04), (.36, .74), (.60, .46), (.54, .01)),
    thick=((.145, .118, .085, .066, .056), (.185, .145, .094, .068, .058)),
    fur=fur((.62, .40, .25), (.70, .49, .33), (.46, .28, .18), mask=(.50, .32, .22), low=.55), eye=(.16, .09, .07),
    nose=(.34, .24, .22),
    hoof=(.24, .20, .18), ears=(.052, -.90, 1.68, .13, .026), extras=harness, saddle=(.0, 1.47),
    gaits={'walk': (1.0, .62), 'run': (.50, 8)})

BEASTS = {'stray_dog': DOG, 'wolf': WOLF, 'old_greyback': GREYBACK, 'boar': BOAR, 'bear': BEAR, 'hill_tiger': TIGER, 'pony': PONY}
