"""The toad and the lurker of the moor: short legs, broad heads, wet skin. beasts.py tells what the measures mean."""

import numpy as np

from beasts import Beast
from paints import flat, lighter, noise, over, plain, smooth
from pieces import ball, both, ended, strand, tube


def skin(back, belly, warts):
    def on(beast):
        def paint(c):
            up = c.normal[..., 2]
            colour = flat(back, c) * (.80 + .34 * noise(c.place, 9, 2))[..., None]
            colour = over(colour, .9 * smooth(.05, -.5, up), belly)
            colour = over(colour, .75 * smooth(.60, .72, noise(c.place, 15, 4)) * smooth(-.1, .4, up), warts)
            return over(colour, .35 * smooth(.75, .98, up), lighter(back, .6))
        return paint
    return on


def bulging_eyes(x, y, z, size, colour, coat):
    """With lying pupils, each in a lid of skin."""
    def paint(c):
        c.unshaded[:] = .6
        off = np.hypot((c.y - y + size * .55) / size, (c.z - z) / size)
        return over(flat(colour, c), smooth(.50, .38, abs(c.z - z) / size * 1.6 + .25 * off), (.06, .05, .05))
    return both([ball((x, y, z - size * .25), size * 1.25, coat, ['head']),
                 ball((x * 1.12, y - size * .30, z + size * .12), size, paint, ['head'])])


# ---------------------------------------------------------------- the toad

TOAD = Beast(
    body=[(.36, .20, .050, .040), (.33, .21, .160, .100), (.24, .24, .235, .165), (.10, .27, .265, .205), (-.04, .29, .265, .215),
          (-.16, .30, .245, .195), (-.25, .31, .215, .165), (-.31, .32, .185, .135)],
    head=[(-.24, .335, .200, .130), (-.31, .345, .205, .118), (-.37, .340, .190, .100), (-.43, .325, .160, .078),
          (-.48, .310, .110, .052), (-.505, .305, .050, .026)],
    jaw=[(-.28, .245, .180, .060), (-.37, .240, .165, .045), (-.45, .250, .110, .030), (-.48, .255, .050, .014)],
    tail=[(.30, .20, .030), (.35, .19, .020), (.37, .18, .004)],
    front=(.22, (-.16, .24), (-.10, .15), (-.19, .07), (-.24, .01)),
    hind=(.24, (.20, .20), (.02, .16), (.22, .07), (.12, .01)),
    thick=((.062, .050, .040, .034, .030), (.100, .080, .055, .042, .034)), paw=(.060, .17),
    fur=skin((.40, .46, .24), (.82, .80, .58), (.60, .58, .28)), ears=(.10, -.27, .40, .02, .02),
    extras=lambda beast, coat: bulging_eyes(.125, -.335, .445, .050, (.88, .62, .18), coat),
    size=1.25, gaits={'walk': (.9, .55), 'run': (.36, 4)})


# ---------------------------------------------------------------- the lurker

def reeds(coat):
    """Grow on its back, so that nobody sees it coming."""
    green, brown = plain((.46, .54, .26), .4), plain((.42, .27, .16))
    luck, parts = np.random.RandomState(4), []
    for i in range(15):
        y, x, high, lean = -.45 + .085 * i, luck.uniform(-.10, .10), luck.uniform(.20, .42), luck.uniform(-.06, .10)
        parts.append(strand((x, y, .42), (x * 1.3, y + lean * .4, .46 + high * .6), (x * 1.8, y + lean + .08, .46 + high), .020,
                            green,
                            ['spine', 'hips', 'chest'], .3, 4, 4, front=(1, 0, 0)))
        if i % 4 == 1:
            top = .44 + high * .9
            parts.append(tube(ended([((x, y, top), .014), ((x, y + .01, top + .08), .014)]), brown, ['spine', 'hips'], 6))
    return parts


def teeth():
    roots = [np.array((.050 - .012 * i, -.86 - .10 * i, .345)) for i in range(4)]
    return both([tube([(root, .009), (root - (0, 0, .04), .001)], plain((.92, .88, .74)), ['head'], 4) for root in roots])


LURKER = Beast(
    body=[(.56, .30, .050, .050), (.50, .30, .125, .105), (.36, .31, .185, .145), (.14, .32, .215, .160), (-.10, .33, .220, .165),
          (-.30, .34, .200, .150), (-.46, .35, .165, .130), (-.58, .36, .135, .115), (-.66, .37, .120, .105)],
    head=[(-.60, .385, .125, .105), (-.68, .390, .140, .100), (-.77, .385, .130, .085), (-.86, .370, .095, .062),
          (-1.00, .355, .075, .044), (-1.14, .350, .068, .040), (-1.20, .348, .040, .026)],
    jaw=[(-.68, .320, .115, .040), (-.84, .315, .080, .028), (-1.02, .318, .064, .020), (-1.15, .322, .045, .012)],
    tail=[(.44, .30, .120), (.70, .27, .095), (.98, .20, .065), (1.25, .13, .038), (1.48, .10, .004)],
    front=(.215, (-.34, .30), (-.26, .19), (-.33, .08), (-.38, .01)),
    hind=(.215, (.30, .28), (.18, .18), (.32, .08), (.24, .01)),
    thick=((.075, .060, .046, .038, .034), (.095, .075, .052, .040, .034)), paw=(.060, .16),
    fur=skin((.34, .38, .24), (.68, .66, .48), (.24, .26, .16)), ears=(.10, -.66, .45, .02, .02),
    extras=lambda beast, coat: reeds(coat) + teeth() + bulging_eyes(.080, -.735, .470, .028, (.92, .72, .20), coat),
    size=1.15, gaits={'walk': (1.1, .9), 'run': (.44, 4)})


MOOR_ANIMALS = {'bog_toad': TOAD, 'reed_lurker': LURKER}
