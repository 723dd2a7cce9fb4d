"""The four classes in both sexes: who they are, and what they wear."""
from dataclasses import dataclass, replace

import numpy as np

from body import Body
from clothes import (BLOOD, BROWN, CLAY, DARK_BROWN, DARK_STEEL, GOLD, INK, LINEN, NIGHT, ROSE, SAGE, SILVER, STEEL, VIOLET, WINE,
                     bracer, cape,
                     collar, mantle, panel, pauldron, pouch, sash, scarf, shirt, sleeve, spike, strap, vest, wrists)
from faces import FACES, Face, head
from haircuts import BARE_HEADED, OVER_EARS, bound, flowered, high_tail, parted, short, side_swept, straight, swept_back, wild
from headwear import hood
from paints import breastplate, cloth, darker, diamond, flapped, laced, leather, lames, metal, plain
from pieces import both
from wolfman import wolf_head, wolfman


@dataclass(frozen=True)
class Look:
    """What changes from one outfit of a class to the next. Grand ones have more pieces; the others share all but the colours."""
    cloth: tuple
    accent: tuple                         # of sashes, scarves and linings
    metal: tuple
    rim: tuple
    grand: bool = False
    cut: callable = None                  # of the hair, where one's own has no room


@dataclass(frozen=True)
class Person:
    skin: tuple
    hair: tuple
    eyes: tuple
    dress: callable                       # from a Body, and a Look if there are any, to pieces
    cut: callable                         # of the hair: from a Person to pieces
    woman: bool = False
    build: float = 1.0
    beard: callable = None                # as the cut
    face: Face = Face()
    hands: tuple = ('ready', 'ready')     # the left one and the right one: see body.FINGERS
    weapon_bones: tuple = ('equip_left', 'equip_right')
    looks: tuple = ()                     # by the number of the client's body shape


def figure(who, shape=0):
    body = Body(who)
    look = who.looks[shape] if who.looks else None
    cut = look and look.cut or who.cut
    hair = cut(who) + (who.beard(who) if who.beard else [])
    return body, (head(who, crown=cut in BARE_HEADED, ears=cut not in OVER_EARS) + hair
                  + (who.dress(body, look) if look else who.dress(body)))


def warrior(body, look):
    steel = metal(look.metal, look.rim, .029, start=look.rim)
    pieces = shirt(body, cloth(look.cloth), cloth(look.cloth)) + body.trousers(cloth((.27, .21, .19)))
    pieces += body.skirt(.33, .040, cloth(look.cloth, look.rim, folds=.25), plain(darker(look.cloth, .5)), grow=.014, folds=12,
                         deep=.045)
    pieces += [body.plate(breastplate(look.metal, look.rim, diamond))] + body.belt(leather(BROWN), metal(look.rim))
    pieces += bracer(body, steel) + body.hand(leather(BROWN, seams=False)) + body.boots(leather(DARK_BROWN), .60, greave=steel)
    pieces += pouch(body, flapped((.46, .29, .17), look.rim))
    if not look.grand:
        return pieces + pauldron(body, look.metal, look.rim, 1.16, 2)
    for aside in (-.085, .085):
        pieces.append(panel(body, lames(look.metal, look.rim), .056, .25, top=1.03, flare=1.15, off=.032, shift=aside, over=.030))
    return pieces + pauldron(body, look.metal, look.rim, 1.34, 3) + cape(body, cloth(look.accent, look.rim, .21, folds=.3), 1.02)


def assassin(body, look):
    hide, boots = (.30, .21, .19), leather((.20, .16, .17))
    pieces = shirt(body, cloth(look.cloth), cloth(look.cloth), .58) + body.trousers(cloth(INK))
    pieces += body.skirt(.27, .024, cloth(look.cloth, look.accent, .012, folds=.2), plain(INK), grow=.018, split=.45)
    pieces += [vest(body, laced((.32, .22, .19), (.78, .66, .50)))] + strap(body, leather(hide))
    pieces += sash(body, cloth(look.accent, folds=.3), cloth(look.accent, folds=.2)) + scarf(body, cloth(look.accent, folds=.35))
    pieces += bracer(body, leather(hide, studs=SILVER), .54, .99, .009, .004) + body.hand(leather(INK, seams=False))
    if not look.grand:
        return pieces + pauldron(body, look.metal, look.rim, .94, 1) + body.boots(boots, .58, grow=.010)
    pieces += pauldron(body, look.metal, look.rim, 1.04, 2) + hood(look.cloth, look.accent)
    return pieces + body.boots(boots, .58, grow=.010, greave=metal(look.metal, look.rim, .024, start=look.rim))


def sura(body, look):
    steel = metal(look.metal, look.rim, .030, start=look.rim)
    pieces = shirt(body, cloth(look.cloth), cloth(darker(look.cloth, .75))) + body.trousers(cloth((.17, .15, .22)))
    pieces += body.skirt(.66, .085, cloth(look.cloth, look.rim, .014, folds=.3), plain(look.accent), split=.62, grow=.014)
    pieces += [body.plate(breastplate(look.metal, look.rim, diamond))] + collar(body, cloth(look.cloth, start=look.rim))
    pieces += body.belt(leather(INK), metal(look.rim), high=.060) + body.hand(leather((.24, .18, .22), seams=False))
    pieces += body.boots(leather((.19, .16, .20)), .60, greave=steel) + horns(body, metal(look.metal), 3 if look.grand else 2)
    pieces += only_left(demon_arm(body, metal((.48, .12, .15), look.rim, .036, start=look.rim))) + only_right(bracer(body, steel))
    if not look.grand:
        return pieces + pauldron(body, look.metal, look.rim, 1.08, 2)
    return pieces + pauldron(body, look.metal, look.rim, 1.24, 3) + cape(body, cloth(look.accent, look.rim, .21, folds=.35), 1.08,
                                                                         over=.075)


def horns(body, paint, count):
    """On the shoulders."""
    shoulder = np.array(body.rig.bones['arm_l'].start)
    grown = [spike(shoulder + base, way, long, .020, paint, ['clav_l'], (0, 0, .045)) for base, way, long in (
        ((.030, .0, .085), (.75, .1, .8), .135), ((.055, -.03, .045), (1, -.15, .45), .10), ((.00, .03, .10), (.45, .3, 1), .19))]
    return both(grown[:count])


def demon_arm(body, paint):
    """The one that holds the magic."""
    return bracer(body, paint, .50, .99, .020, .020) + [spike(place + (wide, 0, 0), (1, .2, .9), .085, .013, paint, ['fore_l'])
                                                       for place, wide, _ in body.arm(.58, .84, .014, 3)]


def only_left(pieces):
    return [piece for piece in pieces if piece.twin is None]


def only_right(pieces):
    return [replace(piece, twin=None) for piece in pieces if piece.twin]


def shaman(body, look):
    """The sash has the colour of the metal."""
    robe, ribbon = cloth(look.cloth), cloth(look.accent, look.rim, .014, folds=.15)
    pieces = shirt(body, robe, robe, grow=-.005) + body.trousers(cloth((.62, .55, .46)), .78)
    pieces += body.skirt(.80, .120, cloth(look.cloth, look.accent, .030, folds=.22), plain(darker(look.cloth, .62)), grow=.010)
    pieces += sleeve(body, cloth(look.cloth, look.accent, .020, folds=.2), plain(darker(look.cloth, .6)),
                     .105 if look.grand else .085)
    pieces += sash(body, cloth(look.metal, folds=.3), cloth(look.metal, look.rim, .012, folds=.2), 1.07, .10, .100, behind=True)
    pieces += [panel(body, ribbon, .060, .62, flare=1.3, off=.034, over=.135)]
    pieces += mantle(body, cloth(look.accent, look.rim, .042, folds=.12), metal(look.rim))
    pieces += wrists(body, .55) + body.hand(plain(body.who.skin)) + body.boots(leather((.46, .33, .23)), .74, grow=.010)
    if not look.grand:
        return pieces
    return pieces + [panel(body, ribbon, .075, .70, False, flare=1.35, off=.034, over=.140)] + body.skirt(
        .56, .150, cloth(look.accent, look.rim, .022, folds=.2), plain(darker(look.accent, .6)), grow=.022, split=1.15)


# ---------------------------------------------------------------- who they are

FAIR, PALE, TAN = (.89, .66, .49), (.92, .73, .59), (.76, .54, .39)
BLUE, GREEN, DARK, RED = (.22, .42, .58), (.25, .46, .30), (.28, .18, .12), (.66, .20, .14)

WARRIOR = dict(dress=warrior, weapon_bones=('Left Hand', 'equip_right_hand'), looks=(
    Look(WINE, WINE, STEEL, GOLD),
    Look((.18, .30, .47), (.18, .30, .47), (.56, .60, .68), SILVER),
    Look((.44, .13, .12), (.50, .12, .11), (.52, .53, .58), GOLD, grand=True)))
ASSASSIN = dict(dress=assassin, looks=(
    Look(NIGHT, CLAY, (.34, .26, .25), CLAY),
    Look((.22, .27, .22), (.72, .56, .26), (.32, .30, .25), (.72, .56, .26)),
    Look((.17, .16, .22), (.58, .13, .16), (.36, .36, .42), SILVER, grand=True, cut=short)))
SURA = dict(dress=sura, weapon_bones=('Left Hand', 'equip_right'), looks=(
    Look(VIOLET, BLOOD, DARK_STEEL, SILVER),
    Look((.36, .13, .17), (.22, .18, .26), (.30, .29, .34), GOLD),
    Look((.17, .15, .26), (.40, .10, .16), (.30, .29, .38), GOLD, grand=True)))
SHAMAN = dict(dress=shaman, looks=(
    Look(LINEN, SAGE, ROSE, GOLD),
    Look((.76, .76, .80), (.34, .42, .66), (.78, .62, .34), SILVER),
    Look((.83, .79, .70), (.62, .22, .26), (.30, .50, .42), GOLD, grand=True)))
WOLFMAN = dict(dress=wolfman, weapon_bones=('equip_left', 'equip_right'), looks=(Look((.36, .20, .13), CLAY, (.40, .36, .34), GOLD),))

PEOPLE = {
    'warrior_m': Person(FAIR, (.34, .20, .11), BLUE, cut=swept_back, build=1.08, face=FACES['warrior_m'], **WARRIOR),
    'warrior_f': Person(FAIR, (.78, .58, .32), BLUE, cut=side_swept, woman=True, build=1.03, face=FACES['warrior_f'], **WARRIOR),
    'assassin_m': Person(TAN, (.13, .11, .13), DARK, cut=wild, build=.95, face=FACES['assassin_m'], **ASSASSIN),
    'assassin_f': Person(PALE, (.13, .11, .14), GREEN, cut=high_tail, woman=True, build=.96, face=FACES['assassin_f'], **ASSASSIN),
    'sura_m': Person(PALE, (.66, .64, .66), RED, cut=parted, face=FACES['sura_m'], **SURA),
    'sura_f': Person(PALE, (.14, .12, .17), RED, cut=straight, woman=True, face=FACES['sura_f'], **SURA),
    'shaman_m': Person(TAN, (.36, .23, .14), GREEN, cut=bound, build=.96, face=FACES['shaman_m'], **SHAMAN),
    'shaman_f': Person(FAIR, (.62, .29, .13), GREEN, cut=flowered, woman=True, build=.97, face=FACES['shaman_f'], **SHAMAN),
    'wolfman_m': Person((.30, .27, .28), (.22, .20, .23), DARK, cut=wolf_head, build=1.14, **WOLFMAN),
}
# By the client's numbers.
RACES = ('warrior_m', 'assassin_f', 'sura_m', 'shaman_f', 'warrior_f', 'assassin_m', 'sura_f', 'shaman_m', 'wolfman_m')
ARMOURS = {armour + grade: 2 for armour in (200, 220, 240, 260) for grade in range(10)}   # which look an item brings
ARMOURS |= {costume: 1 for costume in range(41001, 41005)}
