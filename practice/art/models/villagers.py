"""People who have their work in the village, and nothing to sell."""
import numpy as np

from classes import BLUE, DARK, FAIR, GREEN, PALE, TAN, Person
from clothes import CLAY, GOLD, LINEN, panel, scarf, shirt, turned_down, vest, wrists
from faces import FACES
from folk import Character
from haircuts import full_beard, goatee, shaggy, swept_back, under_a_cloth, wavy, wild
from headwear import disc, kerchief, straw_hat
from paints import cloth, darker, flat, laced, leather, metal, noise, over, plain, smooth
from pieces import ended, nudged, strand, tube
from weapons import IRON, WOOD, in_hand, rod
from working import Working

PLAITED = (.76, .60, .34)


def dressed(body, tunic, trousers, boots=.66, sleeves=.80, below_belt=.17):
    """What nearly everybody wears below the rest. below_belt: how far the tunic hangs down."""
    pieces = shirt(body, cloth(tunic), cloth(tunic), sleeves) + body.trousers(cloth(trousers), .80)
    pieces += wrists(body, sleeves - .1) + body.belt(leather((.34, .22, .15))) + body.hand(plain(body.who.skin))
    if below_belt:
        pieces += body.skirt(below_belt, .016, cloth(tunic, darker(tunic, .7), .014, folds=.15), grow=.014, steps=3)
    return pieces + body.boots(leather((.34, .24, .17)), boots)


def basket(middle, size, filled, bones):
    x, y, z = middle
    rings = [((x, y, z), size * .70, size * .60), ((x, y, z + size * .55), size, size * .85),
             ((x, y, z + size * .60), size * 1.05, size * .90), ((x, y, z + size * .60), size * .90, size * .75)]
    heap = [((x, y, z + size * .45), size * .90, size * .75), ((x, y, z + size * .75), size * .55, size * .45),
            ((x, y, z + size * .82), .002)]
    return [tube(ended(rings, after=False), plaited, bones, 14), tube(heap, plain(filled, .5), bones, 12, detail=.6)]


def plaited(c):
    """Rods that go over and under each other."""
    over_under = np.sin(c.along * 260) * np.sin(c.around * 2 * np.pi * 18)
    return flat(PLAITED, c) * (.80 + .26 * over_under)[..., None]


# ---------------------------------------------------------------- who works there

def hen_keeper(body):
    skirt = (.56, .20, .17)
    pieces = dressed(body, LINEN, (.50, .42, .34), .78, below_belt=0)
    pieces += body.skirt(.80, .14, cloth(skirt, GOLD, .02, folds=.3), plain(darker(skirt, .6)))
    pieces += [vest(body, laced((.28, .38, .50), LINEN, cloth((.28, .38, .50), start=GOLD)), 1.04, 1.36, .013, 1.25),
               panel(body, cloth(LINEN, folds=.2), .125, .58, flare=1.25, off=.030, over=.150)]
    return pieces + kerchief(LINEN) + basket((.17, -.27, 1.02), .15, (.90, .78, .46), ['chest'])


def fisherman(body):
    pieces = dressed(body, (.38, .46, .52), (.46, .40, .32)) + scarf(body, cloth(CLAY, folds=.3)) + straw_hat()
    line = tube([((0, .03, 2.35), .004), ((0, -.70, 2.00), .004), ((0, -1.45, 1.65), .004)], plain((.92, .92, .88)), sides=3)
    pole = tube(ended([((0, 0, -.30), .016), ((0, 0, .9), .012), ((0, .03, 2.35), .004)]), leather(WOOD, seams=False), sides=6)
    return pieces + in_hand([pole, line], body.rig)


def woodcutter(body):
    pieces = dressed(body, (.52, .34, .20), (.30, .32, .30), .58, .46)
    pieces += [vest(body, leather((.36, .25, .17)), 1.05)]
    across = (0, 1, 0)
    head = tube(ended([((0, -.02, .50), .016, .030, across), ((0, .05, .50), .014, .045, across),
                       ((0, .13, .50), .003, .075, across)]),
                metal(IRON), sides=8, front=(0, 0, 1))
    return pieces + in_hand([rod(-.30, .56, .015, leather(WOOD, seams=False)), head], body.rig)


def minstrel(body):
    red, green = (.60, .16, .16), (.22, .42, .32)
    pieces = dressed(body, (.80, .74, .60), green, .58, below_belt=0)
    pieces += body.skirt(.26, .05, cloth(red, GOLD, .016, folds=.3), plain(darker(red, .6)))
    pieces += [vest(body, laced(red, GOLD, cloth(red, start=GOLD, hem=GOLD, wide=.012)), 1.04)] + turned_down(body, cloth(LINEN))
    return pieces + feathered_cap(red) + lute()


def feathered_cap(colour):
    """Pulled over one ear."""
    askew = lambda ring, i, angles: nudged(ring, x=.012, z=-.20 * ring[:, 0] - .10 * ring[:, 1])
    cap = disc([(1.752, .105, .122), (1.760, .118, .136), (1.786, .144, .160), (1.822, .142, .156), (1.848, .095, .104),
                (1.856, .001, .001)], cloth(colour, folds=.1, start=GOLD, wide=.012), askew)
    feather = strand((-.108, -.064, 1.795), (-.185, .000, 2.010), (-.250, .235, 1.845), .036, plain((.93, .90, .82), .2),
                     ['head'], .15, 9, 6, front=(.6, .7, -.2))
    return [cap, feather]


def lute():
    """Held before him; its neck points to his left hand."""
    along, ahead = np.array((.86, -.05, .42)) / np.linalg.norm((.86, -.05, .42)), np.array((0, -1, 0))
    place = lambda far, aside=0.0, out=0.0: np.array((-.08, -.215, 1.08)) + along * far + np.cross(along, ahead) * aside + ahead * out
    board = .024                                               # how far its flat front lies before the middle

    def pear(ring, i, angles):
        """Round behind, flat in front."""
        out = (ring - place(0)) @ ahead
        return ring - np.maximum(out - board, 0)[:, None] * ahead

    def wood(c):
        """Dark ribs; before them a light board with a rose and a bridge."""
        far, aside = ((c.place - place(0)) @ way for way in (along, np.cross(along, ahead)))
        ribs = over(flat((.50, .26, .13), c), .6 * smooth(.16, .04, abs(c.around * 16 % 1 - .5)), (.30, .14, .07))
        light = over(flat((.88, .68, .38), c), .35 * noise(np.stack([far * 12, aside * 150, 0 * far], -1), 1, 2), (.70, .46, .22))
        rose = np.hypot(far - .035, aside)
        light = over(light, smooth(.046, .040, rose), (.50, .27, .12))
        light = over(light, smooth(.034, .028, rose), (.13, .08, .06))
        light = over(light, smooth(.009, .005, abs(far + .095)) * (abs(aside) < .050), (.30, .16, .09))
        return over(ribs, smooth(board - .004, board - .001, (c.place - place(0)) @ ahead), light)
    bowl = [(place(far), wide, deep) for far, wide, deep in (
        (-.168, .050, .030), (-.150, .088, .050), (-.110, .122, .066), (-.050, .134, .072), (.020, .120, .066), (.085, .090, .052),
        (.145, .055, .038), (.190, .026, .028))]
    neck = [(place(.16, out=.012), .020, .013), (place(.50, out=.012), .016, .011), (place(.512, out=.010), .018, .012),
            (place(.60, out=-.034), .013, .009)]
    dark = leather((.28, .17, .11), seams=False)
    pegs = [tube([(place(far, -.034, out), .005), (place(far, .034, out), .005)], dark, ['chest'], 4)
            for far, out in ((.535, 0), (.565, -.016))]
    strings = [tube([(place(-.095, aside, board + .005), .0016), (place(.505, aside * .5, .026), .0016)], plain((.95, .92, .80)),
                    ['chest'], 3)
               for aside in (-.018, -.006, .006, .018)]
    return [tube(ended(bowl), wood, ['chest'], 16, front=ahead, warp=pear, detail=2),
            tube(ended(neck), dark, ['chest'], 6, front=ahead)] + pegs + strings


def porter(body):
    pieces = dressed(body, (.74, .66, .50), (.38, .32, .28), .70, .60)
    pieces += [vest(body, cloth((.30, .42, .34)), 1.05)] + scarf(body, cloth((.82, .66, .30), folds=.3))
    sack = [((.28, .34, 1.50), .05, .05), ((.28, .24, 1.54), .12, .12), ((.275, .02, 1.59), .135, .13), ((.27, -.18, 1.56), .11, .11),
            ((.27, -.27, 1.53), .05, .05)]
    return pieces + [tube(ended(sack), cloth((.78, .68, .48), folds=.2), ['chest'], 10, front=(0, 0, 1))]


def villager(who, work, *going):
    """going: names of clips, and what they are."""
    return Character(who, texture=384, works=lambda rig, woman: {'wait': work(Working(rig, woman))} | {
        name: clip(Working(rig, woman)) for name, clip in going})


VILLAGERS = {
    'hen_keeper': villager(Person(FAIR, (.62, .38, .20), GREEN, hen_keeper, under_a_cloth, woman=True, face=FACES['hen_keeper'],
                                  hands=('holds', 'plucks')),
                           Working.feeding),
    'fisherman': villager(Person(TAN, (.62, .60, .58), BLUE, fisherman, shaggy, beard=full_beard, face=FACES['fisherman'],
                                 hands=('holds', 'holds')), Working.fishing),
    'woodcutter': villager(Person(FAIR, (.52, .24, .12), DARK, woodcutter, swept_back, build=1.12, beard=full_beard,
                                  face=FACES['woodcutter'], hands=('holds', 'holds')), Working.chopping),
    'minstrel': villager(Person(PALE, (.30, .20, .14), BLUE, minstrel, wavy, beard=goatee, face=FACES['minstrel'],
                                hands=('holds', 'plucks')), Working.playing),
    'porter': villager(Person(TAN, (.20, .15, .12), DARK, porter, wild, build=1.05, face=FACES['porter'],
                              hands=('holds', 'rests')), Working.carrying,
                       ('walk', Working.walking_laden)),
}
