"""Where wolves live: a den that they have dug below a fallen tree, and what they have left of their meals."""
import numpy as np

from paints import flat, noise, over, smooth
from pieces import Model, both, ended, strand, tube
from remains import bone, laid, limb, ribs
from rocks import MOSS

BARK, BARE_WOOD, EARTH = (.43, .33, .24), (.86, .69, .45), (.46, .34, .22)


def bark(c):
    """In long furrows, with moss in places, and torn where claws were sharpened."""
    furrows, up = noise(c.place * (.16, 1, 1), 15, 2), c.normal[..., 2]
    colour = flat(BARK, c) * (.50 + .80 * furrows)[..., None]
    colour = over(colour, .8 * smooth(.62, .80, up * .45 + .7 * noise(c.place, 3.2, 3)), MOSS)
    high, in_front = (up + .25) / 1.05, c.normal[..., 1] < 0     # high: from a stroke's lower end to where it began
    for first, count in ((.55, 3), (1.75, 4)):
        stroke = (c.x + .38 * c.z + .10 * high - first) / .13
        deep = np.sin(np.pi * np.clip(high + .10 * np.sin(np.floor(stroke) * 2.4), 0, 1))
        deep = deep * (stroke > 0) * (stroke < count) * in_front
        off = abs(stroke % 1 - .5)
        colour = over(colour, .5 * smooth(.48, .25, off) * (deep > .1), (.20, .13, .09))
        colour = over(colour, smooth(.30 * deep + .02, .16 * deep, off) * (deep > .15), BARE_WOOD)
    return over(colour, smooth(.06, .02, c.left), BARE_WOOD)


def earth(c):
    clods = .5 * noise(c.place, 7, 4) + .5 * noise(c.place, 22, 5)
    return flat(EARTH, c) * (.55 + .8 * clods)[..., None]


def dug_out(c):
    """Grass has grown over the mound, but not around the hole."""
    from_hole = np.hypot((c.x - .95) / .62, (c.z - .10) / .62) + .16 * (noise(c.place, 6, 6) - .5)
    facing = smooth(.1, -.2, c.normal[..., 1])
    grown = smooth(.25, .65, c.normal[..., 2] + .5 * (noise(c.place, 5, 7) - .5)) * smooth(1.2, 1.7, from_hole)
    colour = over(earth(c), grown, MOSS)
    return over(colour, facing * smooth(1.0, .80, from_hole), (.05, .04, .05))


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
    return Model(parts), 1


def wolf_den():
    """The hole looks along -y. It stays as low as a man's breast, so that it hides nobody who fights there."""
    trunk = tube(ended([((-1.30, .18, .86), .66), ((-1.0, .16, .94), .48), ((-.4, .12, .97), .37), ((.9, .05, .92), .33),
                        ((2.1, -.04, .66), .29), ((3.3, -.12, .36), .25)]), bark, sides=9, front=(0, 0, 1), detail=1.6)
    boughs = [strand((2.2, .02, .80), (2.5, .35, 1.15), (2.55, .75, 1.30), .09, bark, (), 1, 4, 5),
              strand((1.6, -.10, 1.0), (1.8, -.42, 1.25), (2.15, -.55, 1.45), .07, bark, (), 1, 4, 5)]
    plate = tube(ended([((-1.52, .18, .66), .40, .46), ((-1.40, .18, .70), .82, .80), ((-1.16, .17, .76), .74, .72),
                        ((-.95, .16, .88), .42, .40)]),
                 earth, sides=10, front=(0, 0, 1))
    middle, roots = np.array((-1.30, .18, .80)), []
    for i, turn in enumerate(np.radians((-20, 12, 48, 80, 115, 150, 185, 215))):
        out = np.array((0, np.cos(turn), np.sin(turn)))
        reach, bent = 1.15 + .12 * (i * 3 % 4), np.array((0, -out[2], out[1])) * (.35 if i % 2 else -.30)
        roots.append(strand(middle + out * .30 + (.12, 0, 0), middle + out * reach * .75 + bent - (.30, 0, 0),
                            middle + out * reach + (.10 - .35 * (i % 2), 0, 0), .15, bark, (), 1, 5, 5, front=(1, 0, 0)))
    mound = tube(ended([((.9, .75, -.35), 1.95, 1.45), ((.9, .72, .15), 1.72, 1.22), ((.9, .70, .52), 1.35, .92),
                        ((.9, .72, .74), .80, .52)]), dug_out, sides=14, detail=1.4)
    return Model([trunk, *boughs, plate, *roots, mound]), 1


LAIR = {'wolf_den': (wolf_den, 384), 'gnawed_bones': (gnawed_bones, 128)}           # with the sides of their textures
