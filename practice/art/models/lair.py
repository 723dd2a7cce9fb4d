"""Where wolves live: a den that they have dug under the roots of a broken tree, what they have left of their meals, and what lies
about in such a wood."""
import numpy as np

from paints import flat, noise, over, smooth
from pieces import Solid, both, ended, laid, nudged, strand, tube
from remains import bone, limb, ribs
from rocks import MOSS

BARK, BARE_WOOD, EARTH = (.43, .33, .24), (.86, .69, .45), (.46, .34, .22)


def bark(c):
    """In long furrows, with moss in places."""
    furrows, up = noise(c.place * (.16, 1, 1), 15, 2), c.normal[..., 2]
    colour = flat(BARK, c) * (.50 + .80 * furrows)[..., None]
    colour = over(colour, .8 * smooth(.62, .80, up * .45 + .7 * noise(c.place, 3.2, 3)), MOSS)
    return over(colour, smooth(.06, .02, c.left), BARE_WOOD)


def clawed(c):
    """Bark that is torn where claws were sharpened."""
    colour, high, in_front = bark(c), (c.normal[..., 2] + .25) / 1.05, c.normal[..., 1] < 0   # high: 0 where a stroke ends
    for first, count in ((1.35, 3), (2.15, 4)):
        stroke = (c.x + .38 * c.z + .10 * high - first) / .13
        deep = np.sin(np.pi * np.clip(high + .10 * np.sin(np.floor(stroke) * 2.4), 0, 1))
        deep = deep * (stroke > 0) * (stroke < count) * in_front
        off = abs(stroke % 1 - .5)
        colour = over(colour, .5 * smooth(.48, .25, off) * (deep > .1), (.20, .13, .09))
        colour = over(colour, smooth(.30 * deep + .02, .16 * deep, off) * (deep > .15), BARE_WOOD)
    return colour


def earth(c):
    clods = .5 * noise(c.place, 7, 4) + .5 * noise(c.place, 22, 5)
    return flat(EARTH, c) * (.55 + .8 * clods)[..., None]


def dug_out(c):
    """Grass has grown over the bank, but not where they slip in and out."""
    worn = np.hypot(c.x / 1.0, c.z / 1.05) + .25 * (noise(c.place, 5, 6) - .5)
    bare = smooth(1.1, .8, worn) * smooth(.1, -.2, c.normal[..., 1])
    grown = smooth(-.05, .30, c.normal[..., 2] + .5 * (noise(c.place, 5, 7) - .5)) * (1 - bare)
    return over(earth(c), grown, MOSS)


def darkness(c):
    """What one sees of a tunnel: some earth where it begins, and nothing further in."""
    return over(earth(c) * .55, smooth(.02, .16, c.along), (.035, .03, .03))


def stag_skull():
    """With its antlers; it looks along -y."""
    def paint(c):
        eyes = np.hypot((c.y + .17) / .045, (c.z - .10) / .035)
        return over(bone(c), smooth(1.1, .8, eyes) * (abs(c.x) > .04), (.08, .06, .05))
    head = tube(ended([((0, .02, .10), .075, .075), ((0, -.10, .11), .095, .085), ((0, -.22, .08), .070, .065),
                       ((0, -.42, .04), .042, .040)]), paint, sides=8, front=(0, 0, 1))
    beam = [strand((.05, -.03, .16), (.34, .16, .30), (.30, .10, .78), .026, bone, (), 1, 5, 4)]
    tines = [strand(start, middle, end, .018, bone, (), 1, 3, 4) for start, middle, end in (
        ((.12, .02, .24), (.16, -.14, .28), (.13, -.20, .42)), ((.27, .10, .42), (.34, -.04, .48), (.33, -.08, .62)))]
    return [head] + both(beam + tines)


def gnawed_bones():
    """Of a stag: more than one wolf can eat."""
    parts = laid(stag_skull(), (.42, -.40, .0), (0, 24, 50), 1.25) + laid(ribs(), (-.20, .10, 0), (0, 0, 70), 2.3)
    parts += [limb((.30, .45, .04), (.78, .30, .03), .024), limb((-.62, -.42, .03), (-.22, -.62, .04), .022),
              limb((.05, -.75, .03), (.28, -.95, .03), .018)]
    return Solid(parts, texture=128)


def wolf_den():
    """A hole in a bank, below the roots of a tree that has broken off. It looks along -y. But for the stump it stays as low as
    a man's breast, so that it hides nobody who fights there."""
    def front(ring, row, angles):                            # the bank is steep where they have dug, and uneven all around
        steep = np.clip(-np.sin(angles), 0, 1) ** 2
        return nudged(ring, y=.30 * steep * (row < 3), x=.10 * np.sin(3 * angles + row))
    bank = tube(ended([((0, 1.0, -.40), 2.30, 1.55), ((0, 1.0, .15), 2.05, 1.30), ((-.05, 1.0, .62), 1.55, 1.10),
                       ((-.10, 1.05, .92), .95, .72)]), dug_out, sides=16, warp=front, detail=1.3)
    # Higher than wide, and standing on the ground: an oval would look back at whoever sees it.
    hole = tube(ended([((.02, .30, -.05), .50, .78, (0, -1, 0)), ((.02, -.15, -.05), .56, .84, (0, -1, 0))], before=False),
                darkness, sides=12, square=.85, front=(0, 0, 1))
    stump = tube(ended([((-.12, .72, .40), .86, .66), ((-.10, .74, .80), .62, .54), ((-.06, .78, 1.10), .47, .44),
                        ((-.04, .80, 1.34), .44, .42)]), bark, sides=11, detail=1.4)
    splinters = [tube(ended([((x, y, 1.2), wide, .14), ((x - .04, y, (1.2 + top) / 2), wide * .8, .10),
                             ((x - .10, y, top), wide * .2, .05)]), bark, sides=6)
                 for x, y, wide, top in ((-.16, 1.02, .30, 1.74), (.22, .96, .17, 1.48))]

    def root(thick, *places):                                # from the stump into the ground
        share = np.linspace(1, .45, len(places))
        return tube(ended([(place, thick * part) for place, part in zip(places, share)]), bark, sides=7, front=(0, 0, 1))
    roots = [root(.25, (-.35, .45, .98), (-.62, .10, .90), (-.74, -.18, .52), (-.70, -.36, .15), (-.84, -.62, -.10)),
             root(.29, (.25, .45, .98), (.58, .08, .94), (.80, -.16, .60), (.78, -.36, .22), (1.00, -.66, -.10)),
             root(.20, (-.45, .60, .95), (-1.05, .32, .84), (-1.50, .16, .48), (-2.02, .02, -.05)),
             root(.22, (.35, .65, .95), (1.05, .45, .84), (1.60, .30, .46), (1.95, -.05, -.08)),
             root(.12, (-.70, .0, .75), (-1.05, -.16, .45), (-1.25, -.45, -.06))]
    hanging = strand((-.45, .20, 1.0), (-.20, -.34, .98), (-.34, -.26, .34), .055, bark, (), 1, 6, 4)
    trunk = tube(ended([((.80, 1.95, .46), .36), ((1.7, 1.70, .40), .33), ((3.3, 1.20, .27), .28)]), clawed, sides=9,
                 front=(0, 0, 1), detail=1.2)
    return Solid(laid([bank, hole, stump, *splinters, *roots, hanging, trunk], (0, -.6, 0)), texture=384)    # in the middle


def fallen_branch():
    """A storm has torn it from an oak: as long as two men, and no higher than one's knee."""
    def limb_of_oak(*places):                                # with how thick it is at each
        return tube(ended([((x, y, z), thick) for x, y, z, thick in places]), bark, sides=8, front=(0, 0, 1))
    return Solid([limb_of_oak((-1.55, .10, .13, .150), (-.85, -.02, .15, .135), (-.10, .06, .17, .115), (.60, .0, .24, .085),
                              (1.25, .16, .22, .055), (1.80, .14, .36, .018)),
                  limb_of_oak((-.15, .06, .17, .075), (.15, .36, .30, .060), (.50, .62, .26, .040), (1.00, .98, .40, .012)),
                  limb_of_oak((.55, .0, .24, .055), (.85, -.28, .38, .040), (1.30, -.50, .34, .012)),
                  limb_of_oak((-.80, -.02, .18, .050), (-.66, -.16, .42, .036), (-.70, -.22, .56, .030))], texture=192)


LAIR = {'wolf_den': wolf_den, 'gnawed_bones': gnawed_bones, 'fallen_branch': fallen_branch}
