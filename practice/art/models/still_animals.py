"""Animals that stay where they are, so that they need no bones: ducks on a pond, a cat on a barrel, a hen in a boat,
sheep that graze, and a heron.

They look along -y."""
from dataclasses import replace

import numpy as np

from beasts import LENGTHWISE
from birds import HEN, BirdMoves
from paints import flat, noise, over, plain, smooth
from pieces import Solid, ball, both, ended, laid, strand, tube
from rig import degrees, moved


# ---------------------------------------------------------------- ducks

def duck(head, breast, back, tail, bill, ring=None):
    """It swims: the water stands at its middle."""
    body = [((0, .27, .15), .014, .010), ((0, .18, .11), .080, .052), ((0, .02, .07), .126, .098), ((0, -.13, .08), .104, .090),
            ((0, -.215, .105), .036, .042)]
    chest = [((0, -.10, .085), .112, .094), ((0, -.175, .10), .080, .074), ((0, -.228, .115), .028, .030)]
    neck = [((0, -.140, .10), .064, .068), ((0, -.185, .185), .040, .044), ((0, -.200, .270), .036, .040)]
    skull = [((0, -.150, .285), .020, .022), ((0, -.193, .295), .052, .054), ((0, -.240, .289), .042, .040),
             ((0, -.266, .280), .022, .018)]
    beak = [((0, -.250, .278), .020, .014), ((0, -.300, .265), .023, .009), ((0, -.332, .261), .012, .004)]
    wing = [((.078, -.11, .125), .018, .032), ((.112, .02, .122), .020, .056), ((.038, .235, .165), .003, .008)]
    parts = [tube(ended(body), plain(back, .3), sides=7, **LENGTHWISE),
             tube(ended(chest, before=False), plain(breast, .2), sides=7, **LENGTHWISE),
             tube(neck, plain(breast), sides=5), tube(ended(skull), plain(head), sides=6, **LENGTHWISE),
             tube(beak, plain(bill), sides=4, **LENGTHWISE),
             strand((0, .20, .13), (0, .27, .16), (0, .30, .22), .036, plain(tail), [], .5, 3, 4)]
    if ring:
        parts.append(tube([((0, -.178, .172), .047, .050), ((0, -.183, .190), .046, .049)], plain(ring), sides=5))
    eye = tube([((.042, -.222, .312), .011), ((.049, -.222, .312), .001)], plain((.05, .04, .04)), sides=4)
    return parts + both([tube(ended(wing), plain(back, .4), sides=4, **LENGTHWISE), eye])


def duckling():
    """All head."""
    yellow, brown = (.97, .85, .40), (.80, .62, .28)
    body = [((0, .10, .085), .012, .012), ((0, .04, .050), .062, .052), ((0, -.06, .055), .056, .054)]
    skull = [((0, -.035, .135), .016, .018), ((0, -.075, .140), .043, .044), ((0, -.115, .134), .026, .024)]
    beak = [((0, -.110, .130), .014, .010), ((0, -.145, .124), .010, .003)]
    return [tube(ended(body), plain(brown, .4), sides=6, **LENGTHWISE), tube(ended(skull), plain(yellow), sides=5, **LENGTHWISE),
            tube(beak, plain((.84, .50, .22)), sides=3, **LENGTHWISE)]


def ducks():
    """A drake, and a duck with her young behind her."""
    drake = duck((.10, .36, .24), (.42, .24, .16), (.74, .72, .68), (.16, .15, .17), (.90, .76, .26), ring=(.94, .93, .90))
    mother = duck((.50, .37, .24), (.62, .46, .30), (.52, .38, .25), (.36, .26, .18), (.84, .52, .20))
    family = laid(drake, (.85, .50, 0), (0, 0, 70), 1.1) + laid(mother, (0, 0, 0), (0, 0, 20), 1.02)
    for i, (aside, behind, turn) in enumerate(((.08, .46, 8), (-.14, .70, 30), (.12, .92, -14), (-.02, 1.18, 22))):
        family += laid(duckling(), (aside - .22 * behind, behind, 0), (0, 0, turn), 1.05)
    return Solid(family, .9)


# ---------------------------------------------------------------- the cat

BARREL = .90                              # how high it sits, see barrel() in village.py


def cat():
    """It watches the hens, its tail hanging over the edge."""
    ginger, cream, dark = (.84, .50, .22), (.96, .90, .80), (.56, .28, .12)

    def fur(c):
        stripes = smooth(.35, .75, np.sin(c.z * 78 + 45 * abs(c.x) + 2 * noise(c.place, 11, 4) - .75))
        colour = over(flat(ginger, c), .75 * stripes * smooth(-.5, .3, c.normal[..., 1] + .3), dark)
        return over(colour, smooth(-.25, -.8, c.normal[..., 1]) * smooth(.04, .016, abs(c.x)), cream)

    body = [((0, .06, 0), .115, .125), ((0, .06, .07), .128, .135), ((0, .035, .17), .104, .112), ((0, -.01, .27), .078, .082),
            ((0, -.035, .33), .056, .058)]
    head = [((0, .030, .405), .030, .030), ((0, .000, .410), .074, .066), ((0, -.040, .405), .078, .068), ((0, -.080, .392), .048, .042),
            ((0, -.102, .385), .022, .018)]
    ear = [((.045, -.015, .450), .026, .012), ((.056, -.012, .490), .013, .007), ((.062, -.010, .515), .002, .002)]
    leg = [((.042, -.030, .25), .036), ((.042, -.085, .12), .026), ((.042, -.100, .02), .027), ((.042, -.125, .012), .022)]
    thigh = ball((.088, .030, .065), .070, fur, [], 6)
    eye = tube(ended([((.034, -.092, .412), .011), ((.036, -.102, .412), .008)]), plain((.16, .30, .12)), sides=4, **LENGTHWISE)
    tail = strand((.04, .15, .03), (.20, .20, .04), (.24, .18, -.26), .030, fur, [], 1, 6, 5)
    pieces = [tube(ended(body), fur, sides=9), tube(ended(head), fur, sides=9, **LENGTHWISE), tail,
              *both([tube(ended(ear), plain(ginger), sides=5), tube(ended(leg), plain(cream), sides=5), thigh, eye])]
    return Solid(laid(pieces, (0, 0, BARREL), size=1.25), .5)


# ---------------------------------------------------------------- the red hen

BENCH = (0, -1.0, .27)                    # the one at the stern, see boat() in village.py


def red_hen():
    """She has taken the fisherman's boat, and looks along the shore."""
    red = replace(HEN, back=(.47, .13, .08), breast=(.62, .27, .15), tail=(.16, .07, .08), neck=.11)
    size, belly = 1.35, .15
    x, y, z = BENCH
    sits_on = {'thigh_l', 'thigh_r', 'foot_l', 'foot_r'}
    seen = [piece for piece in BirdMoves(red).pieces() if not sits_on & set(piece.bones)]
    return Solid(laid(seen, (x, y, z - belly * size), (0, 0, 65), size), .5)


# ---------------------------------------------------------------- sheep

WOOL, FACE = (.97, .94, .86), (.17, .13, .13)


def sheep(neck, head, aside=0):
    """Its dark head has to be seen from across a meadow: it is large, and held well before the wool. neck and head are paths,
    and it looks aside by so many degrees."""
    def curls(c):
        return flat(WOOL, c) * (.76 + .26 * noise(c.place, 9, 2) + .10 * noise(c.place, 26, 3))[..., None]

    def tufts(ring, i, angles):
        """No two of them are alike, and every second ring has them where the last one had none."""
        bulges = np.sin(4 * angles + 2.4 * i) + .5 * np.sin(2 * angles + 1.3 * i)
        return ring + (ring - ring[:-1].mean(0)) * (.10 * bulges)[:, None]

    body = [((0, .54, .66), .17, .16), ((0, .42, .66), .32, .30), ((0, .20, .65), .37, .34), ((0, -.02, .67), .36, .32),
            ((0, -.24, .67), .37, .34), ((0, -.42, .69), .29, .28), ((0, -.52, .70), .15, .14)]
    legs = [tube([((.19, y, .50), .095), ((.19, y + .02, .24), .056), ((.19, y, -.14), .062)], plain(FACE), sides=5)
            for y in (.33, -.30)]
    tail = tube(ended([((0, .53, .72), .07), ((0, .62, .62), .075), ((0, .62, .52), .04)]), curls, sides=5)
    brow, nose = (np.array(step[0]) for step in (head[1], head[-1]))
    ear = strand(brow + (.07, .02, .03), brow + (.18, .03, .05), brow + (.27, .02, -.03), .060, plain(FACE), [], .45, 4, 4)
    fringe = .75 * brow + .25 * nose + (0, 0, .07)
    cap = tube(ended([(brow + (0, .07, .03), .09, .08), (brow + (0, .02, .09), .10, .07), (fringe, .05, .04)]), curls, sides=6,
               **LENGTHWISE)
    face = laid([tube(ended(head), plain(FACE), sides=7, **LENGTHWISE), cap, *both([ear])],
                brow - moved(degrees(0, 0, aside), brow), (0, 0, aside))
    return Solid([tube(ended(body), curls, sides=11, warp=tufts, **LENGTHWISE), tube(neck, curls, sides=7, **LENGTHWISE), tail,
                  *face, *both(legs)], .8)


def grazing_sheep():
    return sheep(neck=[((0, -.34, .68), .25, .24), ((0, -.60, .55), .20, .19), ((0, -.74, .42), .14, .13)],
                 head=[((0, -.68, .46), .09, .09), ((0, -.78, .38), .130, .120), ((0, -.91, .25), .108, .100),
                       ((0, -1.00, .13), .080, .070)])


def watching_sheep():
    """It has heard something."""
    return sheep(neck=[((0, -.32, .74), .26, .25), ((0, -.54, .86), .20, .20), ((0, -.64, .98), .14, .13)],
                 head=[((0, -.58, 1.02), .09, .09), ((0, -.70, 1.03), .130, .120), ((0, -.86, .96), .108, .100),
                       ((0, -.99, .89), .080, .070)],
                 aside=35)


# ---------------------------------------------------------------- the heron

def heron():
    """Stands in shallow water and waits for a fish. Nobody has ever seen it move."""
    grey, white, black = (.50, .56, .64), (.90, .91, .90), (.12, .13, .18)

    def feathers(c):
        rows = .80 + .30 * noise(c.place * (1, .35, 1), 26, 2)
        colour = over(flat(grey, c) * rows[..., None], smooth(.2, -.5, c.normal[..., 2]), white)
        return over(colour, .8 * smooth(.16, .30, c.y) * smooth(.62, .54, c.z), black)

    def throat(c):
        return over(flat(white, c), .8 * smooth(.55, .75, c.normal[..., 1]), grey)

    body = [((0, .36, .48), .012, .010), ((0, .26, .53), .050, .040), ((0, .12, .59), .090, .085), ((0, -.02, .64), .095, .100),
            ((0, -.12, .69), .065, .075), ((0, -.17, .74), .036, .042)]
    neck = [((0, -.15, .71), .040, .044), ((0, -.21, .80), .029, .030), ((0, -.17, .90), .023, .024), ((0, -.10, .98), .022, .023),
            ((0, -.11, 1.06), .023, .024), ((0, -.17, 1.10), .027, .029), ((0, -.23, 1.095), .016, .018)]
    beak = [((0, -.22, 1.098), .014, .016), ((0, -.30, 1.085), .009, .010), ((0, -.40, 1.068), .001, .001)]
    crest = strand((0, -.18, 1.125), (0, -.08, 1.13), (0, .04, 1.07), .010, plain(black), [], .6, 5, 4)
    legs = [tube([((x, .04, .56), .016), ((x, bend, .30), .011), ((x, bend - .01, .28), .014), ((x, .03, -.25), .009)],
                 plain((.58, .50, .30)), sides=5) for x, bend in ((.035, .08), (-.035, .05))]
    return Solid([tube(ended(body), feathers, sides=10), tube(ended(neck), throat, sides=8), tube(beak, plain((.88, .66, .24)), sides=6),
                  crest, *legs], .4)


STILL_ANIMALS = {'ducks': ducks, 'cat': cat, 'red_hen': red_hen, 'sheep': grazing_sheep, 'watching_sheep': watching_sheep, 'heron': heron}
