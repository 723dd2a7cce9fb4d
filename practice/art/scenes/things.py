"""Renders the things that lie in bags and shops: one picture for each number of an item.

    blender --background --python things.py -- [NUMBER ...]            all of them without a number

A cell is two units wide; things of two or three cells are as much taller. The pictures go to build/art/items."""
import math
import os
import random
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

import bpy                                                     # noqa: E402

import kit                                                     # noqa: E402
import looks                                                   # noqa: E402
from forge import body, curve, cut, drawn, hoop, lean_all, mirrored, turn_all, turned    # noqa: E402
from looks import Air, shining                                 # noqa: E402

CELL = 128                                # pixels: twice what the game stores

STEEL = shining((0.55, 0.60, 0.68), 1.0, 0.24)
DARK_STEEL = shining((0.16, 0.17, 0.22), 1.0, 0.28)
BLUE_STEEL = shining((0.25, 0.42, 0.72), 1.0, 0.20)
BRONZE = shining((0.62, 0.34, 0.14), 1.0, 0.28)
GOLD = shining((0.95, 0.62, 0.20), 1.0, 0.22)
SILVER = shining((0.82, 0.84, 0.88), 1.0, 0.18)
LEATHER = shining((0.20, 0.085, 0.035), 0.0, 0.55)
PALE_LEATHER = shining((0.42, 0.24, 0.11), 0.0, 0.6)
WOOD = shining((0.28, 0.13, 0.05), 0.0, 0.5)
IVORY = shining((0.82, 0.72, 0.54), 0.0, 0.4)
PAPER = shining((0.72, 0.54, 0.30), 0.0, 0.7)
LINEN = shining((0.74, 0.68, 0.56), 0.0, 0.8)
FUR = shining((0.23, 0.19, 0.17), 0.0, 0.9)
GLASS = shining((0.70, 0.78, 0.80), 0.0, 0.10)
CORK = shining((0.42, 0.24, 0.11))
STONE = shining((0.22, 0.21, 0.21), 0.0, 0.7)
LEAF = shining((0.08, 0.30, 0.05), 0.0, 0.5)
BLACK = shining((0.006, 0.006, 0.008), 0.0, 0.9)


def dye(red, green, blue):
    return shining((red, green, blue), 0.0, 0.6)


def gem(red, green, blue):
    return shining((red, green, blue), 0.0, 0.05, 0.18)


RED, BLUE, GREEN, VIOLET = dye(0.42, 0.035, 0.03), dye(0.03, 0.09, 0.36), dye(0.04, 0.22, 0.07), dye(0.20, 0.05, 0.32)
RUBY, SAPPHIRE, EMERALD, AMETHYST = gem(0.70, 0.02, 0.03), gem(0.03, 0.22, 0.75), gem(0.03, 0.50, 0.14), gem(0.36, 0.09, 0.72)


# ---------------------------------------------------------------- weapons

def sword(tall, wide=.15, blade=STEEL, metal=GOLD, grip=LEATHER, guard=.42, stone=None, lean=9):
    """Upright, tall units from pommel to point."""
    foot = -tall / 2
    hilt = foot + .30 + .13 * tall
    cut(mirrored([(0, tall / 2), (wide * .8, tall / 2 - .26), (wide, hilt)]), .08, blade, .035)
    cut(mirrored([(wide * .22, tall / 2 - .45), (wide * .22, hilt)]), .10, blade, .02)
    cut(mirrored([(guard, hilt + .05), (guard * .9, hilt - .08), (.08, hilt - .12)]), .20, metal, .03)
    drawn([((0, 0, hilt - .1), .07), ((0, 0, (hilt + foot) / 2), .085), ((0, 0, foot + .08), .065)], grip)
    turned([(.02, -.12), (.11, -.06), (.13, 0), (.11, .06), (.02, .12)], metal, at=(0, 0, foot + .08))
    if stone:
        turned([(.01, -.08), (.08, 0), (.01, .08)], stone, 8, at=(0, -.10, hilt - .03))
    lean_all(lean)


def daggers(blade=STEEL, metal=BRONZE, grip=LEATHER):
    for side in (-1, 1):
        lean, at = (0, side * 40, 0), (side * .04, side * .12, 0)
        cut(mirrored([(0, 1.02), (.11, .72), (.13, -.10)]), .06, blade, .03, at, lean)
        cut(mirrored([(.26, -.08), (.22, -.20)]), .14, metal, .03, at, lean)
        tip = math.radians(side * 40)
        drawn([((math.sin(tip) * z + at[0], at[1], math.cos(tip) * z), r)
               for z, r in ((-.18, .065), (-.45, .08), (-.74, .06), (-.80, .09), (-.86, .05))], grip)


def bow(wood=WOOD, metal=GOLD):
    limb = [((-.42 + .78 * math.cos(a) ** 2 - .22 * abs(math.sin(a)) ** 6, 0, 1.72 * math.sin(a)), .085 - .05 * abs(math.sin(a)))
            for a in (math.pi * (i / 24 - .5) for i in range(25))]
    drawn(limb, wood, flat=.8)
    drawn([((.36, 0, -.24), .12), ((.37, 0, 0), .125), ((.36, 0, .24), .12)], LEATHER)
    for end in (-1, 1):
        drawn([((.34, 0, end * .27), .125), ((.345, 0, end * .33), .125)], metal)
    drawn([((-.62, 0, -1.70), .014), ((-.62, 0, 1.70), .014)], LINEN)
    lean_all(8)


def bell(metal=BRONZE, ribbon=RED):
    turned([(.02, .42), (.22, .40), (.34, .22), (.40, -.20), (.52, -.52), (.60, -.66), (.52, -.66), (.30, -.50)], metal,
           at=(0, 0, -.14))
    turned([(.405, -.06), (.43, -.03), (.43, .05), (.395, .08)], GOLD, at=(0, 0, -.14))
    drawn([((0, 0, .24), .07), ((0, 0, .55), .10), ((0, 0, .84), .07), ((0, 0, .92), .10), ((0, 0, .98), .03)], WOOD)
    turned([(.01, -.12), (.11, -.05), (.11, .05), (.01, .12)], metal, at=(0, 0, -.84))
    drawn(curve((.08, -.06, .30), (.55, -.2, .35), (.62, -.2, -.15), .045, .03), ribbon, flat=.3)
    lean_all(16)


def fan(cloth=RED, ribs=IVORY):
    foot, count = -.72, 9
    for i in range(count):
        a = math.radians(-62 + 124 * i / (count - 1))
        tip = (math.sin(a) * 1.42, -.03, foot + math.cos(a) * 1.42)
        drawn([((0, -.03, foot), .03), (tip, .022)], ribs)
    arc = [(math.sin(math.radians(d)), math.cos(math.radians(d))) for d in range(-62, 63, 4)]
    cut([(x * 1.36, foot + z * 1.36) for x, z in arc] + [(x * .62, foot + z * .62) for x, z in arc[::-1]], .03, cloth, .01)
    cut([(x * 1.40, foot + z * 1.40) for x, z in arc] + [(x * 1.28, foot + z * 1.28) for x, z in arc[::-1]], .05, GOLD, .01)
    turned([(.01, -.1), (.09, -.04), (.09, .04), (.01, .1)], GOLD, at=(0, -.04, foot), lean=(90, 0, 0))


def arrows():
    for x, turn in ((-.16, -6), (0, 0), (.16, 6)):
        top = math.sin(math.radians(turn)) * .9
        drawn([((x - top, 0, -.85), .028), ((x + top, 0, .66), .028)], WOOD)
        cut([(0, .28), (.10, 0), (0, .06), (-.10, 0)], .06, STEEL, .01, (x + top, 0, .62), (0, turn, 0))
        cut([(-.10, 0), (-.03, .05), (.03, .05), (.10, 0), (.10, .30), (.02, .40), (-.02, .40), (-.10, .30)], .03, RED, .01,
            (x - top, 0, -.88), (0, turn, 0))
    hoop(.22, .05, LEATHER, at=(0, 0, -.10), lean=(0, 0, 0))
    lean_all(38)


# ---------------------------------------------------------------- clothes

def suit(cloth, trim, chest=None, shoulders=None, skirt=-1.55, belt=LEATHER):
    """Armour as it hangs on a stand, two cells tall."""
    def shell(profile, look, depth=.55):
        turned([(r, z) for r, z in profile], look, flat=depth)
    shell([(.84, skirt), (.80, skirt + .1), (.62, -.62), (.50, -.30), (.60, .25), (.70, .78), (.52, 1.12), (.24, 1.24)], cloth)
    shell([(.86, skirt - .02), (.87, skirt + .04), (.845, skirt + .16), (.83, skirt + .17)], trim)
    shell([(.53, -.40), (.56, -.38), (.545, -.20), (.51, -.18)], belt, .60)
    turned([(.01, -.05), (.13, -.03), (.13, .03), (.01, .05)], GOLD, at=(0, -.35, -.29), lean=(90, 0, 0))
    shell([(.26, 1.16), (.29, 1.18), (.27, 1.40), (.23, 1.40)], trim, .8)
    for side in (-1, 1):
        drawn(curve((side * .58, 0, .92), (side * .98, 0, .80), (side * .92, -.05, -.10), .21, .17), cloth, flat=.9)
        drawn([((side * .93, -.04, .02), .19), ((side * .915, -.05, -.14), .185)], trim, flat=.9)
        if shoulders:
            for lower in range(2):
                turned([(.40, -.13), (.42, -.09), (.36, .10), (.20, .22), (.02, .26)], shoulders,
                       at=(side * (.70 + .08 * lower), 0, 1.00 - .17 * lower), lean=(0, side * 34, 0), flat=.85)
    if chest:
        shell([(.55, -.14), (.66, .22), (.765, .74), (.60, 1.04), (.30, 1.14)], chest, .62)
        cut(mirrored([(.05, .95), (.05, -.10)]), .05, trim, .01, (0, -.46, 0))


def cap(look, trim=GOLD):
    turned([(.66, -.40), (.68, -.30), (.62, .06), (.46, .36), (.24, .50), (0, .54)], look, flat=.95)
    turned([(.68, -.44), (.72, -.42), (.72, -.24), (.67, -.22)], trim, flat=.95)
    turned([(.01, -.06), (.09, 0), (.01, .09)], trim, at=(0, 0, .55))
    lean_all(-8)


def ranger_hat():
    """Its brim is turned up, and a feather stands in its ribbon."""
    turned([(.56, -.34), (.84, -.40), (.98, -.14), (.94, -.10), (.78, -.28), (.58, -.26)], LEATHER, lean=(-10, 8, 0), flat=1.1)
    turned([(.60, -.30), (.58, .02), (.44, .38), (.20, .52), (0, .52)], LEATHER, lean=(-10, 8, 0), flat=1.1)
    turned([(.61, -.26), (.63, -.24), (.61, -.06), (.59, -.04)], GREEN, lean=(-10, 8, 0), flat=1.1)
    drawn(curve((.42, -.50, -.14), (.66, -.46, .62), (.98, -.2, .86), .10, .02), RED, flat=.3)


def helm(metal=STEEL, trim=GOLD, crest=None):
    turned([(.56, -.74), (.60, -.46), (.58, .10), (.50, .42), (.30, .64), (0, .74)], metal)
    turned([(.61, -.78), (.65, -.74), (.64, -.60), (.59, -.57)], trim)
    for x in (-.25, .25):
        cut([(x - .18, .10), (x + .18, .10), (x + .16, 0), (x - .16, 0)], .10, BLACK, .01, (0, -.56, 0))
    cut(mirrored([(.05, .66), (.05, -.62)]), .10, trim, .02, (0, -.57, 0))
    if crest:
        drawn(curve((0, -.20, .70), (0, .2, 1.15), (0, .8, .35), .12, .05), crest, flat=.4)
    turn_all(-28)


def boots(look, trim):
    for x, back in ((-.30, .25), (.30, 0)):
        drawn([((x, back, .74), .24), ((x, back, .40), .22), ((x, back, -.10), .18), ((x, back - .02, -.42), .20),
               ((x, back - .05, -.60), .21), ((x, back - .05, -.68), .19)], look, flat=1.1)
        drawn([((x, back + .10, -.52), .17), ((x, back - .20, -.53), .19), ((x, back - .46, -.57), .17),
               ((x, back - .62, -.60), .08)], look, flat=.9, finer=1)
        drawn([((x, back, .80), .25), ((x, back, .62), .255)], trim, flat=1.1)
    turn_all(-52)


def shield(round_one, field=RED, metal=STEEL, trim=GOLD):
    lean = (6, 0, -24)
    if round_one:
        circle = [(.78 * math.sin(math.tau * i / 40), .78 * math.cos(math.tau * i / 40)) for i in range(40)]
    else:
        circle = mirrored([(0, .80), (.36, .78), (.64, .68), (.64, .08), (.52, -.34), (.28, -.68), (0, -.90)])
    cut(circle, .12, metal, .05, lean=lean)
    cut([(x * .84, z * .84) for x, z in circle], .20, field, .05, lean=lean)
    if round_one:
        turned([(.26, 0), (.25, .08), (.16, .18), (0, .22)], trim, lean=(96, 0, -24), at=(-.04, -.09, 0))
        for i in range(8):
            a = math.tau * i / 8
            turned([(.045, 0), (.03, .05), (0, .06)], trim, 12, lean=(96, 0, -24),
                   at=(.66 * math.sin(a) * math.cos(.42), -.07 - .27 * math.sin(a), .66 * math.cos(a)))
    else:
        cut(mirrored([(.07, .64), (.07, -.68)]), .25, trim, .03, lean=lean)
        cut(mirrored([(.50, .24), (.50, .10)]), .25, trim, .03, lean=lean)


# ---------------------------------------------------------------- jewels

def finger_ring(metal=GOLD, stone=SAPPHIRE):
    hoop(.50, .10, metal, at=(0, 0, -.20), lean=(66, 0, 18))
    turned([(0, -.30), (.28, 0), (.19, .13), (0, .15)], stone, 8, at=(0, -.06, .48), edge=10)
    turned([(.10, -.24), (.24, -.08), (.25, -.02), (.20, -.02)], metal, at=(0, -.06, .48))


def bracelet(metal, stone):
    hoop(.62, .10, metal, tall=2.4, lean=(24, 0, 0))
    for edge in (-1, 1):
        hoop(.66, .05, GOLD, at=(0, edge * -.09, edge * .20), lean=(24, 0, 0))
    turned([(.01, -.14), (.16, 0), (.01, .14)], stone, 8, at=(0, -.72, -.24), edge=10)


def necklace(metal, stone):
    for i in range(30):
        a = math.radians(-250 + 320 * i / 29) + math.pi * .38
        hoop(.070, .022, metal, at=(.62 * math.cos(a), 0, .30 + .58 * math.sin(a)),
             lean=(90 * (i % 2), 0, math.degrees(a) if i % 2 else 0), sides=16)
    turned([(0, -.30), (.26, 0), (.16, .14), (0, .17)], stone, 6, at=(0, -.04, -.52), edge=10)
    hoop(.25, .045, metal, at=(0, -.04, -.52))


def earrings(metal, stone):
    for x, z in ((-.38, .12), (.38, -.06)):
        hoop(.20, .035, metal, at=(x, 0, z + .42), lean=(90, 0, 0))
        turned([(0, -.34), (.20, -.08), (.12, .14), (0, .24)], stone, 8, at=(x, 0, z - .16), edge=10)
        turned([(.13, .10), (.14, .14), (.05, .26)], metal, at=(x, 0, z - .16))


# ---------------------------------------------------------------- what is drunk, eaten and gathered

BOTTLES = {'round': [(0, -.66), (.34, -.64), (.52, -.46), (.57, -.20), (.46, .08), (.20, .28), (.15, .38)],
           'tall': [(0, -.74), (.34, -.74), (.38, -.68), (.38, .02), (.32, .18), (.16, .32), (.14, .42)],
           'flask': [(0, -.72), (.58, -.70), (.60, -.62), (.34, -.10), (.18, .22), (.15, .38)]}


def potion(colour, bottle='round'):
    turned(BOTTLES[bottle], shining(colour, 0.0, 0.08, 0.25))
    turned([(.15, .36), (.15, .58), (.22, .60), (.22, .68), (.13, .69)], GLASS)
    turned([(.13, .64), (.15, .88), (0, .90)], CORK)
    lean_all(10)


def scroll(ribbon=RED, ends=GOLD):
    drawn([((-.74, 0, 0), .21), ((.74, 0, 0), .21)], PAPER, 32)
    drawn([((-.12, 0, 0), .225), ((.12, 0, 0), .225)], ribbon, 32)
    for end in (-1, 1):
        drawn([((end * .72, 0, 0), .11), ((end * .86, 0, 0), .11), ((end * .92, 0, 0), .06)], ends, 24)
    lean_all(-34)


def open_scroll():
    """A sheet that is still rolled at both ends."""
    cut([(-.56, -.66), (.56, -.66), (.56, .66), (-.56, .66)], .03, PAPER, .01)
    for end in (-1, 1):
        drawn([((-.62, -.05, end * .68), .13), ((.62, -.05, end * .68), .13)], PAPER, 24)
        for side in (-1, 1):
            drawn([((side * .62, -.05, end * .68), .075), ((side * .80, -.05, end * .68), .075)], GOLD, 16)
    for row in range(5):
        drawn([((-.40, -.02, .38 - row * .17), .020), ((.40 - .22 * (row == 4), -.02, .38 - row * .17), .020)], LEATHER, 6, flat=.3)
    lean_all(-10)


def book(cover, stone):
    cut([(-.58, -.74), (.58, -.74), (.58, .74), (-.58, .74)], .34, cover, .04, lean=(0, 0, -26))
    cut([(-.50, -.70), (.64, -.70), (.64, .70), (-.50, .70)], .24, PAPER, .01, lean=(0, 0, -26))
    for x in (-.48, .48):
        for z in (-.64, .64):
            cut([(x - .1, z - .1), (x + .1, z - .1), (x + .1, z + .1), (x - .1, z + .1)], .38, GOLD, .02, lean=(0, 0, -26))
    turned([(.26, 0), (.24, .05), (.10, .07)], GOLD, at=(0, -.16, 0), lean=(90, 0, -26))
    turned([(.15, 0), (.09, .10), (0, .12)], stone, 8, at=(0, -.20, 0), lean=(90, 0, -26), edge=10)
    lean_all(-8)


def coins():
    luck = random.Random(3)
    for x, y, count in ((-.30, .1, 6), (.36, .15, 4), (.04, -.42, 2)):
        for i in range(count):
            turned([(0, 0), (.34, 0), (.36, .03), (.36, .09), (.34, .12), (.27, .12), (.26, .10), (0, .10)], GOLD,
                   at=(x + luck.gauss(0, .02), y + luck.gauss(0, .02), -.56 + i * .125))


def crystals(look):
    for x, z, size, tilt in ((0, 0, 1.05, 6), (-.36, -.34, .60, -22), (.38, -.30, .66, 26)):
        turned([(0, -.62 * size), (.20 * size, -.50 * size), (.27 * size, .34 * size), (0, .84 * size)], look, 6, at=(x, 0, z),
               lean=(0, tilt, 17), edge=10)


def ore(vein):
    luck = random.Random(5)
    for x, z, size in ((-.10, -.08, .66), (.44, -.36, .36), (-.52, -.42, .30)):
        rings = [[(x + math.cos(a) * r * size * luck.uniform(.85, 1.1), math.sin(a) * r * size, z + h * size)
                  for a in (math.tau * i / 7 for i in range(7))]
                 for r, h in ((.5, -.8), (.95, -.45), (1, .1), (.7, .6), (.25, .85))]
        body(rings, STONE, edge=5)
    for x, y, z, size in ((-.32, -.52, .10, .13), (.06, -.60, -.12, .16), (.20, -.46, .28, .11), (.44, -.34, -.34, .10),
                          (-.10, -.50, .38, .10)):
        turned([(0, -size), (size, 0), (0, size)], vein, 6, at=(x, y, z), lean=(20, 30, 0), edge=5)


def pelt(look, underside):
    outline = mirrored([(.10, .86), (.22, .70), (.22, .52), (.66, .62), (.80, .44), (.46, .22), (.44, -.20), (.74, -.52),
                        (.58, -.68), (.26, -.48), (.10, -.60), (.05, -.94)])
    cut(outline, .16, look, .07, lean=(0, 0, -12))
    cut([(x * 1.07, z * 1.06) for x, z in outline], .06, underside, .02, (0, .05, 0), (0, 0, -12))
    lean_all(14)


def tusks(look=IVORY, count=2):
    for i in range(count):
        shift = (i - (count - 1) / 2) * .46
        drawn(curve((shift - .35, 0, -.62), (shift + .55, 0, -.50), (shift + .30, -.1, .74), .20, .01), look, 18)
        drawn(curve((shift - .42, 0, -.62), (shift - .36, 0, -.62), (shift - .26, 0, -.60), .21, .205, 2), LEATHER, 18)


def herb(flower):
    for angle in (-50, -24, 2, 28, 54):
        a = math.radians(angle)
        tip = (math.sin(a) * .95, 0, -.80 + math.cos(a) * 1.30)
        drawn(curve((0, 0, -.85), (math.sin(a) * .3, 0, -.2), tip, .035, .02), LEAF)
        cut(mirrored([(0, .36), (.11, .12), (.08, -.10), (0, -.22)]), .03, LEAF, .01,
            (tip[0] * .72, -.05, -.80 + (tip[2] + .80) * .70), (0, angle * 1.5, 0))
        turned([(0, -.10), (.13, .02), (.10, .12), (0, .16)], flower, 10, at=tip)
    hoop(.09, .03, PAPER, at=(0, 0, -.56), tall=2)


def mushroom(look):
    for x, z, size in ((-.12, 0, 1), (.46, -.34, .55)):
        turned([(.16, -.80), (.14, -.3), (.12, .1)], LINEN, at=(x, 0, z * size), flat=1)
        turned([(.10, .02), (.56, -.04), (.58, .06), (.42, .40), (.16, .56), (0, .58)], look, at=(x, 0, z))
        for a in (-2.2, -1.5, -.9):
            turned([(.07, 0), (.04, .03), (0, .04)], LINEN, 10, at=(x + math.cos(a) * .42 * size, math.sin(a) * .42, z + .28),
                   lean=(50, 0, 0))


def straw_hat():
    turned([(0, .60), (.10, .56), (.42, .22), (.98, -.16), (1.0, -.20), (.95, -.21), (.40, .10)], PAPER, lean=(-16, 10, 0))
    hoop(.47, .045, RED, at=(.03, -.05, .19), lean=(-16, 10, 0))


def wreath():
    hoop(.70, .075, LEAF, lean=(34, 8, 0))
    for i, look in enumerate((RED, IVORY, dye(.75, .42, .05), IVORY) * 3):
        turn = math.tau * i / 12
        x, y = .70 * math.cos(turn), .70 * math.sin(turn)
        turned([(0, -.10), (.13, -.03), (.15, .03), (.06, .10), (0, .10)], look, at=(x, y * .83, y * .56 + .05), lean=(34, 8, 0))


def wings(look):
    """Each feather further out than the one before."""
    for side in (-1, 1):
        for i in range(7):
            turn = math.radians(66 - 21 * i)
            long = .92 - .055 * i
            end = (side * (.10 + long * math.cos(turn)), .04 * i, .12 + long * math.sin(turn))
            drawn([((side * .06, .04 * i, .10), .05), ((side * .06 + (end[0] - side * .06) * .55, .04 * i, .10 + (end[2] - .10) * .6), .13),
                   (end, .02)], look, 14, flat=.35)


def meat():
    drawn([((-.50, 0, -.46), .06), ((-.20, 0, -.18), .07)], IVORY)
    for dz in (-.07, .07):
        turned([(0, -.09), (.09, 0), (0, .09)], IVORY, at=(-.56 - dz, 0, -.50 + dz))
    drawn([((-.26, 0, -.24), .10), ((-.05, 0, -.04), .34), ((.24, 0, .24), .46), ((.50, 0, .46), .34), ((.62, 0, .58), .08)],
          shining((0.36, 0.10, 0.035), 0, .35), 24, finer=1)


def key(metal=GOLD):
    hoop(.30, .08, metal, at=(0, 0, .52), lean=(90, 0, 0))
    drawn([((0, 0, .24), .075), ((0, 0, -.86), .065)], metal)
    for z, wide in ((-.78, .34), (-.54, .26)):
        cut([(0, z - .08), (wide, z - .08), (wide, z + .08), (0, z + .08)], .10, metal, .02)
    hoop(.10, .03, metal, at=(0, 0, .22))
    lean_all(38)


def feather(look):
    drawn(curve((-.60, 0, -.86), (-.10, 0, -.20), (.42, 0, .92), .03, .008), IVORY)
    cut([(-.34, -.48), (-.06, -.38), (.22, -.02), (.44, .44), (.46, .94), (.12, .74), (-.16, .34), (-.34, -.06)], .03, look,
        .01, (0, .02, 0))


def bag():
    turned([(0, -.72), (.46, -.70), (.62, -.44), (.58, -.06), (.34, .26), (.20, .36), (.26, .50), (.34, .60), (.20, .56)],
           PALE_LEATHER)
    hoop(.23, .05, RED, at=(0, 0, .37))
    turned([(.18, 0), (.17, .03), (.10, .04)], GOLD, at=(0, -.60, -.26), lean=(84, 0, 0))


def bundle(look, ribbon=RED):
    """Folded cloth."""
    for i, wide in enumerate((.78, .74, .70)):
        drawn([((-wide, 0, -.40 + i * .30), .17), ((wide, 0, -.40 + i * .30), .17)], look, 20, flat=2.2)
    cut([(-.10, -.60), (.10, -.60), (.10, .44), (-.10, .44)], .86, ribbon, .05)
    lean_all(-6)


# ---------------------------------------------------------------- the list: number, cells, how it is made

ITEMS = {
    10: (2, lambda: sword(3.3, metal=BRONZE)),
    20: (2, lambda: sword(3.5, .19, metal=STEEL, guard=.34)),
    30: (2, lambda: sword(3.6, .13, DARK_STEEL, SILVER, guard=.50)),
    40: (2, lambda: sword(3.7, stone=RUBY)),
    50: (2, lambda: sword(3.7, .17, BLUE_STEEL, GOLD, BLUE, .50, SAPPHIRE)),
    60: (1, daggers),
    70: (1, lambda: daggers(DARK_STEEL, GOLD, RED)),
    80: (2, bow),
    90: (2, lambda: bow(shining((0.10, 0.045, 0.03), 0, .35), SILVER)),
    100: (3, lambda: sword(5.5, .27, guard=.56, lean=4)),
    110: (3, lambda: sword(5.6, .30, DARK_STEEL, GOLD, RED, .62, RUBY, lean=4)),
    120: (1, bell),
    130: (1, lambda: bell(SILVER, BLUE)),
    140: (1, fan),
    150: (1, lambda: fan(BLUE, WOOD)),
    160: (1, arrows),
    200: (2, lambda: suit(RED, PALE_LEATHER)),
    210: (2, lambda: suit(RED, GOLD, STEEL, STEEL)),
    220: (2, lambda: suit(shining((0.10, 0.07, 0.06), 0, .5), LEATHER, skirt=-1.2)),
    230: (2, lambda: suit(shining((0.06, 0.06, 0.08), 0, .5), VIOLET, LEATHER, skirt=-1.2)),
    240: (2, lambda: suit(shining((0.05, 0.05, 0.11), 0, .5), SILVER, DARK_STEEL, DARK_STEEL)),
    250: (2, lambda: suit(BLUE, GOLD, BLUE_STEEL, BLUE_STEEL)),
    260: (2, lambda: suit(LINEN, GREEN, skirt=-1.7)),
    270: (2, lambda: suit(GREEN, GOLD, skirt=-1.7, belt=GOLD)),
    300: (1, ranger_hat),
    301: (1, helm),
    302: (1, lambda: helm(DARK_STEEL, SILVER, RED)),
    303: (1, lambda: cap(GREEN)),
    304: (1, straw_hat),
    305: (1, wreath),
    310: (1, lambda: boots(PAPER, LEATHER)),
    311: (1, lambda: boots(LEATHER, PALE_LEATHER)),
    312: (1, lambda: boots(DARK_STEEL, GOLD)),
    320: (1, lambda: shield(True, WOOD)),
    330: (1, lambda: shield(False)),
    331: (1, lambda: shield(False, BLUE, SILVER)),
    340: (1, lambda: bracelet(BRONZE, EMERALD)),
    341: (1, lambda: bracelet(SILVER, AMETHYST)),
    350: (1, lambda: necklace(GOLD, RUBY)),
    351: (1, lambda: necklace(SILVER, EMERALD)),
    360: (1, lambda: earrings(GOLD, SAPPHIRE)),
    361: (1, lambda: earrings(SILVER, RUBY)),
    370: (1, finger_ring),
    371: (1, lambda: finger_ring(SILVER, AMETHYST)),
    401: (1, lambda: potion((0.78, 0.03, 0.02))),
    402: (1, lambda: potion((0.02, 0.13, 0.80))),
    403: (1, lambda: potion((0.78, 0.03, 0.02), 'tall')),
    404: (1, lambda: potion((0.02, 0.13, 0.80), 'tall')),
    405: (1, lambda: potion((0.05, 0.42, 0.05), 'flask')),
    406: (1, lambda: potion((0.75, 0.42, 0.03), 'flask')),
    407: (1, lambda: potion((0.32, 0.06, 0.55), 'flask')),
    410: (1, meat),
    501: (1, lambda: pelt(FUR, PALE_LEATHER)),
    502: (1, tusks),
    503: (1, lambda: pelt(shining((0.20, 0.09, 0.035), 0, .9), PALE_LEATHER)),
    504: (1, lambda: tusks(shining((0.10, 0.08, 0.075), 0, .3), 3)),
    505: (1, lambda: herb(RUBY)),
    506: (1, lambda: herb(AMETHYST)),
    507: (1, lambda: mushroom(RED)),
    508: (1, lambda: feather(shining((0.05, 0.06, 0.10), 0, .4))),
    510: (1, lambda: ore(GOLD)),
    511: (1, lambda: ore(SILVER)),
    512: (1, lambda: crystals(AMETHYST)),
    513: (1, lambda: crystals(SAPPHIRE)),
    514: (1, lambda: bundle(LINEN)),
    601: (1, scroll),
    602: (1, lambda: scroll(BLUE, SILVER)),
    603: (1, open_scroll),
    610: (1, lambda: book(RED, SAPPHIRE)),
    611: (1, lambda: book(BLUE, RUBY)),
    620: (1, key),
    630: (1, bag),
    700: (1, coins),
    85001: (1, lambda: wings(shining((.80, .82, .86), 0, .5))),
    85002: (1, lambda: wings(shining((.035, .04, .06), 0, .4))),
}


def photograph(number, cells, make):
    kit.empty_scene()
    looks.breathe(Air(haze=[], sky=[(0.0, (0.50, 0.40, 0.34)), (0.5, (0.12, 0.13, 0.18))],
                      clouds=[(0.0, (0.60, 0.45, 0.40)), (1.0, (0.2, 0.2, 0.3))]))
    looks.sky(1.2)
    make()
    for x, y, z, size, power, colour in ((-2.2, -2.6, 3.2, 1.6, 420, (1.0, 0.93, 0.82)),
                                         (2.6, 0.8, 0.6, 1.2, 420, (1.0, 0.58, 0.24)),
                                         (-2.0, 1.8, 1.0, 1.2, 420, (0.50, 0.70, 1.0))):
        kit.soft_light((x, y, z * cells), (0, 0, 0), size * cells, power * cells ** 1.5, colour)
    kit.camera((0, -8, 2.6 if cells == 1 else 1.2), (0, 0, 0))
    eye = bpy.context.scene.camera.data
    eye.type, eye.ortho_scale = 'ORTHO', 2.08 * cells
    kit.render(f'items/{number}', (CELL, CELL * cells), 48, transparent=True, exposure=-0.1)


if __name__ == '__main__':
    wanted = [int(word) for word in sys.argv[sys.argv.index('--') + 1:]] if '--' in sys.argv else []
    for number in wanted or ITEMS:
        photograph(number, *ITEMS[number])
