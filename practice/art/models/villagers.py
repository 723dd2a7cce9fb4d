"""People who have their work in the village, and nothing to sell."""
import numpy as np

from classes import BLUE, DARK, FAIR, GREEN, PALE, TAN, Person
from clothes import CLAY, GOLD, LINEN, panel, scarf, shirt, turned_down, vest, wrists
from faces import FACES
from folk import Character
from haircuts import full_beard, goatee, shaggy, swept_back, under_a_cloth, wavy, wild
from headwear import disc, kerchief, straw_hat
from paints import cloth, darker, laced, leather, metal, plain
from pieces import ended, nudged, tube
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
    return [tube(ended(rings, after=False), plain(PLAITED, .4), bones, 10), tube(heap, plain(filled, .5), bones, 9, detail=.6)]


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
    quill = [((-.110, -.060, 1.800), .004, .004), ((-.160, -.010, 1.862), .024, .005), ((-.200, .065, 1.900), .032, .005),
             ((-.228, .150, 1.905), .026, .005), ((-.240, .225, 1.870), .003, .002)]
    return [cap, tube(ended(quill), plain((.93, .90, .82), .2), ['head'], 6, front=(.6, .7, -.2))]


def lute():
    """Held before him; its neck points to his left hand."""
    along = np.array((.86, -.05, .42))
    along /= np.linalg.norm(along)
    place = lambda far: np.array((-.08, -.220, 1.08)) + along * far
    bowl = [(place(-.17), .02, .02), (place(-.13), .09, .045), (place(-.03), .130, .060), (place(.09), .095, .045),
            (place(.19), .030, .025)]
    neck = [(place(.17), .020, .014), (place(.52), .017, .012), (place(.60), .026, .010)]
    wood = leather((.66, .42, .22), seams=False)
    hole = tube(ended([(place(.01) + (0, -.060, 0), .034, .034, (0, -1, 0)), (place(.01) + (0, -.065, 0), .034, .034, (0, -1, 0))]),
                plain((.16, .10, .08)), ['chest'], 10, front=(0, 0, 1))
    return [tube(ended(bowl), wood, ['chest'], 12, front=(0, -1, 0)),
            tube(ended(neck), leather((.30, .20, .14), seams=False), ['chest'], 6), hole]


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
    'fisherman': villager(Person(TAN, (.62, .60, .58), BLUE, fisherman, shaggy, beard=full_beard, face=FACES['fisherman'], hands=('holds', 'holds')), Working.fishing),
    'woodcutter': villager(Person(FAIR, (.52, .24, .12), DARK, woodcutter, swept_back, build=1.12, beard=full_beard,
                                  face=FACES['woodcutter'], hands=('holds', 'holds')), Working.chopping),
    'minstrel': villager(Person(PALE, (.30, .20, .14), BLUE, minstrel, wavy, beard=goatee, face=FACES['minstrel'],
                                hands=('holds', 'plucks')), Working.playing),
    'porter': villager(Person(TAN, (.20, .15, .12), DARK, porter, wild, build=1.05, face=FACES['porter'], hands=('holds', 'rests')), Working.carrying,
                       ('walk', Working.walking_laden)),
}
