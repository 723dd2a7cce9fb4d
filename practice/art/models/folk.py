"""Those who walk upright but are no players: merchants, highwaymen and the drowned."""
from dataclasses import dataclass, replace

import numpy as np

from classes import BLUE, DARK, FAIR, GREEN, TAN, Person, only_left, only_right
from clothes import CLAY, GOLD, LINEN, ROSE, bracer, cape, panel, pauldron, scarf, shirt, spike, vest, wrists
from falling import Falling
from fighting import BareHands, GreatSword, Sword
from faces import FACES
from haircuts import bald, curled, grey_ring, long_beard, matted, shaggy, side_swept, under_a_cloth, wet
from headwear import broad_hat, headband, kerchief, shell, straw_hat
from lurking import Lurking
from paints import cloth, darker, flat, laced, leather, metal, noise, over, plain, smooth
from pieces import Piece, both, ended, strand, tube
from weapons import IRON, hammer, in_hand, sabre, sword
from working import Working

# ---------------------------------------------------------------- the merchants


def smith(body):
    skin, linen = plain(body.who.skin), cloth((.72, .66, .54))
    pieces = shirt(body, linen, linen, .40) + both([tube(body.arm(.30, 1.0, .001, 7), skin, ['arm_l', 'fore_l'], 10)])
    pieces += body.skirt(.15, .002, linen, grow=.006, steps=3, deep=.01)
    pieces += body.trousers(cloth((.36, .30, .25))) + body.belt(leather((.27, .18, .12))) + apron(body, leather((.44, .28, .18)))
    pieces += bracer(body, leather((.32, .21, .14)), .78, .99, .008, .004) + body.hand(skin) + body.boots(leather((.28, .20, .15)),
                                                                                                          .70)
    return pieces + in_hand(hammer(), body.rig) + in_hand(tongs(), body.rig, 'hold_l')


def tongs():
    """With the iron that he is working on."""
    arm = (.020, -.10, .007), (.008, .16, .008), (-.016, .26, .009), (-.010, .34, .007)
    arms = [tube([((side * x, 0, z), thick) for x, z, thick in arm], metal(IRON), sides=5) for side in (-1, 1)]
    return arms + [tube(ended([((0, 0, .30), .012), ((0, 0, .44), .013), ((0, 0, .50), .008)]), glowing, sides=6, square=.6)]


def glowing(c):
    c.unshaded[:] = 1
    return over(flat((.62, .16, .10), c), smooth(.02, .12, c.along), (1, .62, .20))


def apron(body, paint):
    """Over the chest and down to the knees, only in front."""
    rows = []
    for height in np.linspace(.52, 1.36, 9):
        (_, behind, _), wide, deep = body.at(max(height, .94), .030 + .045 * smooth(1.0, .5, height))
        reach = 62 - 34 * smooth(1.12, 1.3, height)            # degrees to both sides
        angles = np.radians(270 + np.linspace(-reach, reach, 11))
        rows.append(np.stack([np.cos(angles) * wide, behind + np.sin(angles) * deep, np.full(11, height)], -1))
    front = Piece(np.array(rows), paint, lambda points: body.hangs(1.04)(points) | {'chest': smooth(1.10, 1.25, points[:, 2])},
                  closed=False)
    back = replace(front, rows=front.rows[:, ::-1] + (0, .004, 0), twin=front)
    strap = tube([(place, .013, .005) for place in ((.080, -.145, 1.34), (.085, -.094, 1.470), (.080, -.010, 1.514),
                                                    (.070, .096, 1.476), (.062, .152, 1.37),
                                                    (.052, .138, 1.22), (.045, .128, 1.06))],
                 paint, ['chest'], 6, front=(0, -1, .5))
    return [front, back] + both([strap])


def storekeeper(body):
    """Carries the keys of all his chests on his belt."""
    blue, brass = (.24, .30, .42), (.78, .60, .26)
    pieces = shirt(body, cloth(LINEN), cloth(LINEN), .98) + body.trousers(cloth((.34, .30, .28)))
    pieces += [vest(body, cloth(blue, start=GOLD, hem=GOLD, wide=.010), .93)] + apron(body, leather((.34, .24, .16)))
    pieces += body.belt(leather((.26, .17, .11))) + scarf(body, cloth((.66, .26, .20), folds=.3))
    for at, length in ((-.19, .12), (-.165, .15), (-.14, .10)):
        pieces.append(tube([(place, .007, .004) for place in ((at, -.105, .98), (at - .01, -.112, .98 - length))], metal(brass),
                           ['hips'], 6, front=(0, -1, .2)))
    return pieces + body.hand(plain(body.who.skin)) + body.boots(leather((.26, .19, .14)), .70)


def herbalist(body):
    green = (.36, .48, .30)
    pieces = shirt(body, cloth(LINEN), cloth(LINEN), .86) + body.trousers(cloth((.50, .42, .34)), .78) + wrists(body)
    pieces += body.skirt(.82, .13, cloth(green, (.80, .72, .48), .025, folds=.25), plain(darker(green, .6)))
    pieces += [vest(body, laced((.48, .30, .22), LINEN, cloth((.48, .30, .22), start=GOLD, hem=GOLD, wide=.010)), 1.04, 1.36, .013, 1.25),
               panel(body, cloth(LINEN, ROSE, .14, folds=.2), .125, .62, flare=1.25, off=.030, over=.150)]
    pieces += body.belt(leather((.40, .26, .17)), metal(GOLD)) + body.hand(plain(body.who.skin)) + body.boots(leather((.40, .28,
                                                                                                                       .20)), .78)
    return pieces + pouch_of_herbs() + kerchief((.80, .62, .34))


def weaver(body):
    """Wears what she sells."""
    blue, red = (.26, .38, .52), (.70, .28, .22)
    pieces = shirt(body, cloth((.80, .74, .60)), cloth((.80, .74, .60), red, .02), .80) + body.trousers(cloth((.50, .42, .34)), .78)
    pieces += wrists(body)
    pieces += body.skirt(.84, .17, cloth(blue, (.88, .70, .34), .045, folds=.3), plain(darker(blue, .6)), folds=10)
    pieces += [vest(body, cloth(red, start=GOLD, hem=GOLD, wide=.010), 1.04, 1.36, .013, 1.25)]
    pieces += scarf(body, cloth((.88, .70, .34), red, .014, folds=.3)) + body.belt(cloth((.88, .70, .34), folds=.2))
    return pieces + body.hand(plain(body.who.skin)) + body.boots(leather((.40, .28, .20)), .78) + straw_hat()


def pouch_of_herbs():
    path = [((.165, -.06, .88), .045, .030), ((.168, -.06, .93), .058, .040), ((.160, -.055, .99), .030, .022)]
    sprigs = [strand((.15 + .012 * i, -.07, .98), (.16 + .02 * i, -.10, 1.04), (.15 + .035 * i, -.10 + .02 * i, 1.10), .012,
                     plain((.36, .52, .24)), ['pelvis'], .5, 4, 4) for i in range(-1, 3)]
    return [tube(ended(path), leather((.50, .34, .22)), ['pelvis', 'thigh_l'], 8)] + sprigs


# ---------------------------------------------------------------- those one should fear

def highwayman(body):
    brown, coat = (.40, .30, .22), (.33, .25, .20)
    pieces = shirt(body, cloth((.74, .68, .56)), cloth(coat), .80) + body.trousers(cloth((.30, .27, .26)))
    pieces += body.skirt(.52, .075, cloth(coat, brown, .02, folds=.25), plain(darker(coat, .6)), split=.75, grow=.016)
    pieces += [vest(body, leather(brown), 1.05, grow=.014)] + body.belt(leather((.25, .16, .11)), metal(GOLD))
    pieces += bracer(body, leather(brown), .60, .99, .008, .008) + body.hand(leather((.25, .18, .14), seams=False))
    pieces += body.boots(leather((.24, .17, .13)), .56, cuff=leather(brown)) + scarf(body, cloth(CLAY, folds=.35))
    mask = shell(((1.53, .022), (1.58, .016), (1.62, .014), (1.648, .012), (1.652, .002)), cloth(CLAY, folds=.2), closed=False)
    pieces.append(replace(mask, rows=mask.rows + (0, -.006, 0)))
    return pieces + broad_hat(leather((.22, .16, .13), seams=False), plain(CLAY)) + in_hand(sabre(), body.rig)


def rusty(colour, rust):
    steel = metal(colour)
    return lambda c: over(steel(c), .85 * smooth(.50, .66, noise(c.place, 13, 5)), rust)


def drowned(body):
    """He has lost a pauldron, and weeds still hang from him."""
    plate, wool = rusty((.46, .42, .38), (.40, .25, .15)), (.30, .34, .30)
    pieces = shirt(body, cloth((.34, .38, .34)), cloth(wool)) + body.trousers(cloth((.26, .27, .25)))
    pieces += body.skirt(.40, .040, cloth(wool, folds=.4), plain((.18, .20, .18)), split=.3)
    pieces += [body.plate(plate)] + body.belt(leather((.24, .20, .16))) + bracer(body, plate) + body.hand(plain(body.who.skin))
    pieces += body.boots(leather((.22, .20, .17)), .62, cuff=plate) + only_left(pauldron(body, (.44, .40, .36), (.38, .25, .16),
                                                                                         1.1, 2))
    pieces += [shell(((1.705, .020), (1.705, .034), (1.720, .034), (1.726, .026), (1.770, .028), (1.805, .026), (1.830, .014),
                      (1.840, 0)), plate),
               tube(ended([((0, -.010, 1.835), .020, .020), ((0, -.010, 1.872), .004, .004)]), plate, ['head'], 8)]
    return pieces + weeds((.28, .36, .26)) + in_hand(sword(.86, .042, .11, .10, (.66, .64, .60), (.44, .34, .22)), body.rig)


def weeds(colour):
    luck, strands = np.random.RandomState(7), []
    for _ in range(9):
        x, y = luck.uniform(-.20, .20), luck.choice((-.12, .13))
        top, long = luck.uniform(1.30, 1.46), luck.uniform(.25, .50) * (1 if y < 0 else .5)  # behind, his stoop lifts them
        strands.append(strand((x, y * .8, top), (x * 1.15, y * 1.35, top - long * .4), (x * 1.1, y * 1.30, top - long), .022,
                              plain(colour, .4),
                              ['chest', 'spine', 'hips'], .35, 4, 5))
    return strands


def captain(body):
    """He went down with his cape on, and has kept both pauldrons."""
    other = only_right(pauldron(body, (.44, .40, .36), (.38, .25, .16), 1.1, 2))
    red, gold = cloth((.34, .12, .11), (.46, .40, .24), .10, folds=.5), metal((.50, .44, .26))
    hanging = matted(body.who, [(x, 1.42 + abs(x)) for x in (-.040, -.015, .015, .040)])
    return drowned(body) + other + cape(body, red, .98, 1.05, .05) + [headband(gold, 1.735, .034)] + hanging


def moor_king(body):
    plate, bone = rusty((.30, .31, .35), (.22, .30, .26)), plain((.80, .75, .62), .3)
    green, gold = (.20, .34, .30), (.62, .54, .30)
    pieces = shirt(body, cloth((.22, .26, .28)), cloth((.20, .24, .26))) + body.trousers(cloth((.18, .20, .22)))
    pieces += body.skirt(.72, .10, cloth(green, gold, .02, folds=.35), plain((.12, .16, .16)), split=.5, grow=.016)
    pieces += [body.plate(plate, grow=.018)] + body.belt(leather((.20, .17, .15)), metal(gold), high=.065)
    pieces += bracer(body, plate, grow=.016) + body.hand(plain((.34, .38, .36))) + body.boots(leather((.17, .17, .18)), .58,
                                                                                              cuff=plate)
    pieces += pauldron(body, (.32, .33, .37), gold, 1.38, 3) + cape(body, cloth(green, gold, .24, folds=.4), 1.12, 1.1, .09)
    shoulder = np.array(body.rig.bones['arm_l'].start)
    pieces += both([spike(shoulder + (.02 + .035 * i, 0, .105 - .03 * i), (.55 + .25 * i, .1, .8 - .2 * i), .17, .019, bone,
                          ['clav_l'], (0, 0, .05))
                    for i in range(3)])
    pieces += [headband(metal(gold), 1.772, .028)] + antlers(bone) + matted(body.who,
                                                                           [(x, 1.40 + abs(x)) for x in (-.045, -.022, 0, .022,
                                                                                                         .045)])
    return pieces + in_hand(sword(1.10, .045, .17, .24, (.40, .44, .46), gold), body.rig)


def antlers(paint):
    """Each a beam with three tines: where they begin, bend and end, and how thick they are."""
    grown = []
    for start, middle, end, thick in (((.060, -.02, 1.80), (.20, .00, 1.92), (.22, .04, 2.16), .021),
                                      ((.145, -.01, 1.895), (.24, -.10, 1.95), (.25, -.15, 2.05), .014),
                                      ((.205, .02, 2.02), (.30, .02, 2.08), (.34, .02, 2.20), .012),
                                      ((.075, -.05, 1.79), (.10, -.16, 1.84), (.09, -.20, 1.95), .014)):
        start, middle, end = (np.array(place) for place in (start, middle, end))
        grown.append(tube([(start, thick), (start * .4 + middle * .6, thick * .85), ((middle + end) / 2, thick * .6), (end, .002)],
                          paint, ['head'], 6,
                          front=(.2, 1, .1)))
    return both(grown)


# ---------------------------------------------------------------- who they are

@dataclass(frozen=True)
class Character:
    who: Person
    style: type = BareHands               # how it holds what it has in its hand
    size: float = 1.0
    texture: int = 384                    # points each way
    works: callable = None                # from a rig, and whether it is a woman's, to the clips of who has something to do

    def clips(self, rig):
        """Under the plain names that monsters and merchants use. Merchants only stand there."""
        if self.works:
            return self.works(rig, self.who.woman)
        style = self.style(rig, self.who.woman)
        armed = style.clips
        if self.style is BareHands:
            return {'wait': armed['wait']}
        falling = Falling(rig, self.who.woman).clips()
        return {'walk': style.walk(), 'run': style.run(4 / self.size)} \
            | {name: falling[name] for name in ('front_damage', 'damage_flying', 'standup', 'dead')} \
            | {'wait': armed['wait'], 'attack': armed['combo_01'], 'attack1': armed['combo_02'], 'special': armed['combo_04']}


def at_work(work):
    return lambda rig, woman: {'wait': work(Working(rig, woman))}


BANDITS = {
    'highwayman': Character(Person(TAN, (.20, .14, .11), DARK, highwayman, shaggy, build=1.04, face=FACES['highwayman'],
                                   hands=('ready', 'holds')), Sword),
    'drowned_soldier': Character(Person((.50, .60, .54), (.20, .25, .22), (.85, .85, .45), drowned, wet, build=1.05,
                                        face=FACES['drowned']), Lurking, 1.06),
    'drowned_captain': Character(Person((.46, .56, .52), (.30, .36, .32), (.95, .70, .35), captain, wet, build=1.16,
                                        face=FACES['drowned']), Lurking, 1.28),
    'moor_king': Character(Person((.46, .54, .50), (.62, .66, .62), (.35, .95, .60), moor_king, wet, build=1.18,
                                  face=FACES['drowned']), GreatSword, 1.5),
}
MERCHANTS = {
    'smith': Character(Person((.78, .54, .41), (.36, .20, .12), BLUE, smith, bald, build=1.18, beard=long_beard, face=FACES['smith'],
                           hands=('holds', 'holds')),
                       works=at_work(Working.hammering)),
    'storekeeper': Character(Person(FAIR, (.70, .68, .66), BLUE, storekeeper, grey_ring, build=1.10, beard=curled,
                                    face=FACES['storekeeper'], hands=('rests', 'rests')),
                             works=at_work(Working.keeping_shop)),
    'herbalist': Character(Person(FAIR, (.60, .56, .54), GREEN, herbalist, under_a_cloth, woman=True, build=1.04, face=FACES['herbalist'],
                               hands=('rests', 'rests')),
                           works=at_work(Working.listening), size=.94),
    'weaver': Character(Person(TAN, (.22, .13, .09), DARK, weaver, side_swept, woman=True, face=FACES['weaver'], hands=('rests', 'rests')),
                        works=at_work(Working.showing_off), size=.96),
}
