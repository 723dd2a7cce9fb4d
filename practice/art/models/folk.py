"""Those who walk upright but are no players: merchants, highwaymen and the drowned."""
from dataclasses import dataclass, replace

import numpy as np

from body import hair_cap, on_head
from moves import Moves
from paints import cloth, darker, flat, hair, leather, metal, noise, over, plain, smooth
from classes import BLUE, DARK, FAIR, GREEN, TAN, Person
from clothes import CLAY, GOLD, LINEN, ROSE, STEEL, bracer, cape, panel, pauldron, scarf, shirt, spike
from haircuts import behind, headband, sides
from hats import hat
from pieces import Piece, both, ended, strand, tube
from weapons import hammer, in_hand, sabre, sword


def apron(body, paint):
    """Over the chest and down to the knees, only in front."""
    rows = []
    for height in np.linspace(.52, 1.36, 9):
        place, wide, deep = body.at(max(height, .94), .030 + .045 * smooth(1.0, .5, height))
        reach = 62 if height < 1.12 else 62 - 34 * smooth(1.12, 1.3, height)
        angles = np.radians(270 + np.linspace(-reach, reach, 11))
        rows.append(np.stack([np.cos(angles) * wide, place[1] + np.sin(angles) * deep, np.full(11, height)], -1))
    front = Piece(np.array(rows), paint, lambda p: body.hangs(1.04)(p) | {'chest': smooth(1.10, 1.25, p[:, 2])}, closed=False)
    strap = lambda side: tube([((side * .075, -.135, 1.34), .012, .005), ((side * .085, -.060, 1.475), .012, .005), ((side * .060, .075, 1.46), .012, .005), ((side * .03, .130, 1.30), .012, .005)],
                              paint, ['chest'], 6, front=(0, -1, .5))
    return [front, replace(front, rows=front.rows[:, ::-1] + (0, .004, 0), twin=front), strap(-1), strap(1)]


# ---------------------------------------------------------------- who they are

def highwayman(body):
    brown, coat = (.40, .30, .22), (.33, .25, .20)
    pieces = shirt(body, cloth((.74, .68, .56)), cloth(coat), .80)
    pieces += body.trousers(cloth((.30, .27, .26)))
    pieces += body.skirt(.52, .075, cloth(coat, brown, .02, folds=.25), plain(darker(coat, .6)), split=.75, grow=.016)
    vest = body.torso(1.05, 1.445, .014, 8)
    pieces.append(tube([(vest[0][0], vest[0][1] - .012, vest[0][2] - .012)] + vest, leather(brown), ['spine', 'chest'], 18, .9))
    pieces += body.belt(leather((.25, .16, .11)), metal(GOLD)) + bracer(body, leather(brown), .60, .99, .008, .008)
    pieces += body.hand(leather((.25, .18, .14), seams=False)) + body.boots(leather((.24, .17, .13)), .56, cuff=leather(brown))
    mask = Piece(np.array([on_head(z, np.linspace(90, 450, 21), grow) for z, grow in ((1.53, .022), (1.58, .016), (1.62, .014), (1.648, .012), (1.652, .002))]) + (0, -.006, 0), cloth(CLAY, folds=.2), ['head'])
    return pieces + scarf(body, cloth(CLAY, folds=.35)) + [mask] + hat(leather((.22, .16, .13), seams=False), plain(CLAY)) + in_hand(sabre(), body.rig)


def weeds(body, colour, count=9):
    """Wet strands that still hang from him."""
    luck, strands = np.random.RandomState(7), []
    for i in range(count):
        x, y = luck.uniform(-.20, .20), luck.choice((-.12, .13))
        top, long = luck.uniform(1.30, 1.46), luck.uniform(.25, .50)
        strands.append(strand((x, y * .8, top), (x * 1.15, y * 1.35, top - long * .4), (x * 1.1, y * 1.30, top - long), .022, plain(colour, .4), ('chest', 'spine', 'hips'), .35, 4, 5))
    return strands


def rusty(colour, moss):
    steel = metal(colour)
    return lambda c: over(steel(c), .85 * smooth(.50, .66, noise(c.place, 13, 5)), moss)


def drowned(body):
    plate, green = rusty((.46, .42, .38), (.40, .25, .15)), (.28, .36, .26)
    pieces = shirt(body, cloth((.34, .38, .34)), cloth((.30, .34, .30)))
    pieces += body.trousers(cloth((.26, .27, .25))) + body.skirt(.40, .040, cloth((.30, .34, .30), folds=.4), plain((.18, .20, .18)), split=.3)
    pieces.append(body.plate(plate))
    pieces += body.belt(leather((.24, .20, .16))) + bracer(body, plate) + body.hand(plain(body.who.skin)) + body.boots(leather((.22, .20, .17)), .62, cuff=plate)
    pieces += [piece for piece in pauldron(body, (.44, .40, .36), (.38, .25, .16), 1.1, 2) if piece.twin is None]       # he lost the other one
    helmet = Piece(np.array([on_head(min(z, 1.818), np.linspace(90, 450, 21), grow) + (0, 0, max(0, z - 1.818)) for z, grow in ((1.705, .020), (1.705, .034), (1.720, .034), (1.726, .026), (1.770, .028), (1.805, .022), (1.836, .012))]),
                   plate, ['head'])
    return pieces + [helmet, tube(ended([((0, -.010, 1.835), .020, .020), ((0, -.010, 1.872), .004, .004)]), plate, ['head'], 8)] + weeds(body, green) + in_hand(sword(.72, .030, .09, .10, (.48, .40, .34), (.40, .30, .20)), body.rig)


def moor_king(body):
    black, bone, green = rusty((.30, .31, .35), (.22, .30, .26)), plain((.80, .75, .62), .3), (.20, .34, .30)
    pieces = shirt(body, cloth((.22, .26, .28)), cloth((.20, .24, .26))) + body.trousers(cloth((.18, .20, .22)))
    pieces += body.skirt(.72, .10, cloth(green, (.62, .54, .30), .02, folds=.35), plain((.12, .16, .16)), split=.5, grow=.016)
    pieces.append(body.plate(black, grow=.018))
    pieces += body.belt(leather((.20, .17, .15)), metal((.62, .54, .30)), high=.065) + bracer(body, black, grow=.016) + body.hand(plain((.34, .38, .36))) + body.boots(leather((.17, .17, .18)), .58, cuff=black)
    pieces += pauldron(body, (.32, .33, .37), (.62, .54, .30), 1.38, 3)
    shoulder = np.array(body.rig.bones['arm_l'].start)
    pieces += both([spike(shoulder + (.02 + .035 * i, 0, .105 - .03 * i), (.55 + .25 * i, .1, .8 - .2 * i), .17, .019, bone, ['clav_l'], (0, 0, .05)) for i in range(3)])
    pieces += cape(body, cloth(green, (.62, .54, .30), .03, folds=.4), 1.12, 1.1, .09)
    circlet = headband(metal((.62, .54, .30)), 1.772, .028)
    antler = []
    for start, middle, end, thick in (((.060, -.02, 1.80), (.20, .00, 1.92), (.22, .04, 2.16), .021), ((.145, -.01, 1.895), (.24, -.10, 1.95), (.25, -.15, 2.05), .014), ((.205, .02, 2.02), (.30, .02, 2.08), (.34, .02, 2.20), .012),
                                      ((.075, -.05, 1.79), (.10, -.16, 1.84), (.09, -.20, 1.95), .014)):
        antler.append(tube([(start, thick), (np.multiply(start, .4) + np.multiply(middle, .6), thick * .85), (np.multiply(middle, .5) + np.multiply(end, .5), thick * .6), (end, .002)], bone, ['head'], 6, front=(.2, 1, .1)))
    beard = [strand((x, -.088, 1.585), (x * 1.2, -.135, 1.53), (x * .8, -.115, 1.40 + abs(x)), .020, hair(body.who.hair), ['head']) for x in (-.045, -.022, 0, .022, .045)]
    return pieces + [circlet] + both(antler) + beard + in_hand(sword(1.10, .045, .17, .24, (.40, .44, .46), (.62, .54, .30)), body.rig)


def smith(body):
    pieces = shirt(body, cloth((.72, .66, .54)), cloth((.72, .66, .54)), .40)
    pieces += both([tube(body.arm(.30, 1.0, .001, 7), plain(body.who.skin), ['arm_l', 'fore_l'], 10)])
    pieces += body.trousers(cloth((.36, .30, .25))) + body.belt(leather((.27, .18, .12))) + apron(body, leather((.44, .28, .18)))
    pieces += bracer(body, leather((.32, .21, .14)), .78, .99, .008, .004) + body.hand(plain(body.who.skin)) + body.boots(leather((.28, .20, .15)), .70)
    beard = [strand((x, -.078, 1.582), (x * 1.25, -.112, 1.545), (x * .9, -.096, 1.462 + abs(x) * .9), .024, hair(body.who.hair), ['head']) for x in (-.058, -.038, -.018, .004, .024, .044, .060)]
    return pieces + beard + in_hand(hammer(), body.rig)


def herbalist(body):
    green = (.36, .48, .30)
    pieces = shirt(body, cloth(LINEN), cloth(LINEN), .86) + body.trousers(cloth((.50, .42, .34)), .78)
    pieces += body.skirt(.82, .13, cloth(green, (.80, .72, .48), .025, folds=.25), plain(darker(green, .6)))
    bodice = body.torso(1.04, 1.36, .013, 10)
    pieces.append(tube([(bodice[0][0], bodice[0][1] - .012, bodice[0][2] - .012)] + bodice, cloth((.48, .30, .22), start=GOLD, hem=GOLD, wide=.010), ['spine', 'chest'], 18, .9, warp=body.bust(1.25)))
    pieces.append(panel(body, cloth(LINEN, ROSE, .016, folds=.2), .125, .62, flare=1.25, off=.030, over=.150))
    pieces += body.belt(leather((.40, .26, .17)), metal(GOLD))
    pieces += body.hand(plain(body.who.skin)) + body.boots(leather((.40, .28, .20)), .78)
    pouch = tube(ended([((.165, -.06, .88), .045, .030), ((.168, -.06, .93), .058, .040), ((.160, -.055, .99), .030, .022)]), leather((.50, .34, .22)), ['pelvis', 'thigh_l'], 8)
    sprigs = [strand((.15 + .012 * i, -.07, .98), (.16 + .02 * i, -.10, 1.04), (.15 + .035 * i, -.10 + .02 * i, 1.10), .012, plain((.36, .52, .24)), ['pelvis'], .5, 4, 4) for i in range(-1, 3)]
    kerchief = Piece(np.array([on_head(min(z, 1.818), np.linspace(90, 450, 21), grow) + (0, 0, .012 * (z > 1.79)) for z, grow in ((1.60, -.02), (1.66, .004), (1.71, .020), (1.745, .028), (1.785, .030), (1.81, .024), (1.821, .006))]),
                     cloth(ROSE, LINEN, .01, folds=.12), ['head'])
    over_face = kerchief.rows[:, :, 1] < -.03
    kerchief.rows[..., 2] += np.where(over_face & (kerchief.rows[..., 2] < 1.76), (1.762 - kerchief.rows[..., 2]) * .98, 0)
    return pieces + [pouch, kerchief] + sprigs


bald = lambda who: []
wet = lambda who: [hair_cap(who, thick=.008)] + behind(who, 1.44, 7, .030) + sides(who, 1.52)
tied = lambda who: [hair_cap(who, high_front=1.750, thick=.008)] + [lock for lock in behind(who, 1.52, 7, .026)]


@dataclass(frozen=True)
class Character:
    who: Person
    style: object                         # how it holds what it has in its hand
    size: float = 1.0
    folder: str = 'Monsters'


FOLK = {
    'highwayman': Character(Person(TAN, (.20, .14, .11), DARK, highwayman, wet, build=1.04), Moves.sword),
    'drowned_soldier': Character(Person((.50, .60, .54), (.20, .25, .22), (.85, .85, .45), drowned, wet, build=1.05), Moves.sword, 1.06),
    'moor_king': Character(Person((.46, .54, .50), (.62, .66, .62), (.35, .95, .60), moor_king, wet, build=1.18), Moves.great_sword, 1.5),
    'smith': Character(Person((.78, .54, .41), (.36, .20, .12), BLUE, smith, bald, build=1.18, beard=True), Moves.fists, 1.0, 'NPCs'),
    'herbalist': Character(Person(FAIR, (.60, .56, .54), GREEN, herbalist, tied, woman=True, build=1.04), Moves.fists, .94, 'NPCs'),
}


def folk_clips(rig, character):
    """Under the plain names that monsters and merchants use."""
    moves = Moves(rig, character.who.woman)
    bare, armed, hurt = moves.fists(), character.style(moves), moves.hurt()
    clips = {name: bare[name] for name in ('wait', 'walk', 'run')} | {'wait': armed['wait']}
    if character.folder == 'NPCs':
        return {'wait': clips['wait']}
    clips |= {'attack': armed['combo_01'], 'attack1': armed['combo_02'], 'special': armed['combo_04']}
    return clips | {name: hurt[name] for name in ('front_damage', 'damage_flying', 'standup', 'dead')}
