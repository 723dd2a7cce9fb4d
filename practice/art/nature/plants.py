"""Grass, leaves and bark: pictures with holes in them, for surfaces that stand in the landscape."""
import math
import random

import numpy as np

from draw import Canvas, down, mix, round_glow

# ---------------------------------------------------------------- grass

TUFT = 256                   # pixels for 1.6 metres on both sides
GROUND, DEEPEST = 112, 176   # the client sinks tufts into the earth, some less than others
GRASS = ('#597c32', '#638a34', '#84ab3e')   # the first is the ground's own, see practice/land/grounds.json
LUSH = ('#2c4a24', '#55803a', '#8fb456')
HEATH = ('#4a4a2a', '#7f7c46', '#b3a86c')
SHORE = ('#46592c', '#80904a', '#bdbb72')
STALKS = ('#31562a', '#4a7634', '#76a348')   # and leaves of flowers


def blade(c, x, foot, tip, lean, width, paints):
    """A leaf of grass from the foot up to the tip, which hangs over by `lean`."""
    middle = foot + (tip - foot) * .55
    c.pen.move_to(x - width, foot)
    c.pen.curve_to(x - width * .8, middle, x + lean * .35, tip + 8, x + lean, tip)
    c.pen.curve_to(x + lean * .35 + width, tip + 10, x + width * .8, middle, x + width, foot)
    c.pen.close_path()
    c.fill(down(tip, foot, *paints))


def blossom(c, x, y, size, petals, heart, shade, count=8, broad=1.0, turn=0.0):
    """As one sees it from above: petals around a heart, dark at their root and lightest at their rim."""
    wide = math.sin(math.pi / count) * 1.25 * broad
    glow = round_glow(x, y, size, (.2, shade), (.55, petals), (1, mix(petals, '#ffffff', .22)))
    for i in range(count):
        forth = np.array((math.cos(turn + i * math.tau / count), math.sin(turn + i * math.tau / count)))
        aside = np.array((-forth[1], forth[0])) * size * wide
        tip, middle = (x, y) + forth * size, (x, y) + forth * size * .62
        c.pen.move_to(x, y)
        c.pen.curve_to(*(middle - aside), *(tip - aside), *tip)
        c.pen.curve_to(*(tip + aside), *(middle + aside), x, y)
        c.pen.close_path()
        c.fill(glow, keep=True)
        c.line((shade, .6), size * .05)
    c.ball(x, y + size * .05, size * .30).fill(mix(heart, '#3a200c', .4))
    c.ball(x, y, size * .25).fill(heart)


def clump(seed, blossoms, count=11, size=21, high=175):
    """Flowers of a meadow as one plant, seen a little from above: those behind stand higher, all out of a cushion of leaves
    that goes on below the ground, for slopes. Twice as large as needed."""
    r = random.Random(seed)
    c = Canvas(TUFT * 2, TUFT * 2)
    ground, foot, half = GROUND * 2, DEEPEST * 2, 150
    places = []
    for _ in range(4000):
        aside = r.gauss(0, .45)
        x, y = TUFT + aside * half, ground - 14 - high * r.random() * (1 - aside * aside)      # round, like a cushion
        if abs(aside) < 1 and all(math.hypot(x - other_x, y - other_y) > size * 2 for other_x, other_y in places):
            places.append((x, y))                              # none hides another
        if len(places) == count:
            break
    for i in range(110):                                       # the last ones stand in front, and are the lightest
        front, aside = i / 110, r.uniform(-1, 1)
        x = TUFT + aside * half * .9
        top = ground - (high * .62 * (1 - .75 * front) + 16) * math.sqrt(1 - .8 * aside * aside) * r.uniform(.6, 1.1)
        green = mix(mix(STALKS[0], STALKS[1], front), STALKS[2], .7 * front * r.random())
        root = TUFT + (x - TUFT) * .3, ground + r.uniform(0, 50) if i % 3 else foot
        leaflet(c, *root, x + aside * 26 + r.uniform(-16, 16), top, r.uniform(9, 15), green)
    for x, y in sorted(places, key=lambda place: place[1]):
        c.lines((x, y), (x + (TUFT - x) * .6, ground + 20), closed=False).line(STALKS[1], 5)
        c.ball(x + size * .15, y + size * .45, size * .9).fill((STALKS[0], .6))               # its shade
        blossom(c, x, y, size * r.uniform(.72, 1.15), *blossoms, turn=r.random())
    return c.smaller(2)


def flower(c, x, y, size, petals, heart):
    for i in range(5):
        angle = i * math.tau / 5 + x
        c.ball(x + math.cos(angle) * size * .62, y + math.sin(angle) * size * .5, size * .5).fill(petals)
    c.ball(x, y, size * .34).fill(heart)


def bell(c, x, y, size, petals, heart):
    """Of those that hang from one stem, one above the other."""
    for i in range(5):
        c.ball(x + (i % 2 * 2 - 1) * size * .5, y + i * size * .95, size * (.3 + .09 * i))
        c.fill(mix(petals, heart, i / 9))


def ear(c, x, y, size, grains, _):
    """Of a grass that blooms."""
    for i in range(9):
        c.ball(x + (i % 2 * 2 - 1) * size * .16, y + i * size * .34, size * .2).fill(grains)


def bulrush(c, x, y, size, brown, tip):
    c.lines((x, y - size), (x, y), closed=False).line(tip, 4)
    c.box(x - size * .4, y, size * .8, size * 3.6, size * .4).fill(brown)


def wool(c, x, y, size, white, shade):
    for i in range(9):
        c.ball(x + math.cos(i * 2.4) * size * .5, y + i * size * .12, size * .45).fill(mix(white, shade, (8 - i) / 14))


def mushroom(c, x, y, size, cap, stem):
    y = GROUND * 2 - size * 2.2                                # they stand low, whatever was asked
    c.box(x - size * .25, y, size * .5, size * 4, 4).fill(stem)
    c.pen.arc(x, y + size * .3, size, math.pi, math.tau)
    c.pen.close_path()
    c.fill(down(y - size, y + size * .3, mix(cap, '#ffffff', .3), cap))


def tuft(seed, colours, blades=90, tall=1.0, lean=46, width=7, blooms=None, count=7):
    """Twice as large as needed; the blades in front are drawn last and are the lightest. Those of a meadow melt into its
    ground: at their foot all have its colour."""
    r = random.Random(seed)
    c = Canvas(TUFT * 2, TUFT * 2)
    ground, foot = GROUND * 2, DEEPEST * 2
    for i in range(blades):
        part = i / blades
        x = TUFT + (TUFT - 36) * (r.random() - r.random()) * (.55 + .45 * r.random())   # few stand at its sides
        aside = x / TUFT - 1                                   # lower towards the sides, and leaning out there
        tip = ground - r.uniform(.3, 1) * (1 - aside * aside * .8) * tall * 190
        dark, body, light = (mix(colour, '#16240c', .34 * (1 - part)) for colour in colours)
        root = colours[0] if colours is GRASS else dark
        blade(c, x, foot, tip, aside * 40 + r.uniform(-lean, lean), r.uniform(width / 2, width),
              (light, body, ((ground - tip) / (foot - tip), root), root))
    if blooms:
        shape, size, *paints = blooms
        for i in range(count):
            x, y = r.uniform(90, TUFT * 2 - 90), max(ground - r.uniform(60, 150) * tall, 20)
            if shape is not mushroom:
                c.lines((x, y), (x + r.uniform(-9, 9), foot), closed=False).line(mix(colours[1], colours[0], .5), 6)
            shape(c, x, y, r.uniform(.75, 1.15) * size, *paints)
    return c.smaller(2)


def fern(seed, fronds=9):
    """Leaves that bow to all sides from one root; each is dark at its foot, and throws a shadow on those behind it."""
    r = random.Random(seed)
    c = Canvas(TUFT * 2, TUFT * 2)
    sides = sorted((((i + .5) / fronds * 2 - 1) * 1.05 + r.uniform(-.1, .1) for i in range(fronds)), key=lambda side: r.random())
    for i, side in enumerate(sides):
        front = i / fronds
        step, steps = r.uniform(13, 17) * (1 - .22 * front), 17
        x, y, angle = TUFT + side * 14, GROUND * 2 + 34, math.pi / 2 - side * .62
        c.lines((TUFT + side * 8, DEEPEST * 2), (x, y), closed=False).line(LUSH[0], 5)
        ribs = []
        for k in range(steps):
            part = k / steps
            ribs.append((x, y, angle, part))
            x, y = x + math.cos(angle) * step, y - math.sin(angle) * step
            angle -= side * .11 * (.3 + part)
        for shadow in (True, False):
            for x, y, angle, part in ribs:
                long = 50 * math.sin(math.pi * (.16 + .80 * part)) ** .8 + 4
                for aside in (-1, 1):
                    way = angle + aside * (1.25 - .35 * part)
                    tip = x + math.cos(way) * long, y - math.sin(way) * long + long * .12
                    green = mix(mix('#1d3318', LUSH[1], .35 + .65 * part), LUSH[2], (.25 + .6 * part) * (.5 + .5 * front))
                    green = mix(green, '#14240f', .34 if (aside > 0) == (side > 0) else 0)     # the half that looks down
                    leaflet(c, x, y + 7 * shadow, *tip, 7.5 - 2.5 * part, ('#14240f', .55) if shadow else green)
            if not shadow:
                c.lines(*((x, y) for x, y, *_ in ribs), closed=False).line(mix(LUSH[2], LUSH[1], .4), 2.5)
    return c.smaller(2)


def leaflet(c, x, y, tip_x, tip_y, wide, paint):
    aside = np.array((y - tip_y, tip_x - x)) / max(math.hypot(tip_x - x, tip_y - y), 1) * wide
    middle = np.array((x * .65 + tip_x * .35, y * .65 + tip_y * .35))
    c.pen.move_to(x, y)
    c.pen.curve_to(*(middle + aside), *(middle + aside), tip_x, tip_y)
    c.pen.curve_to(*(middle - aside), *(middle - aside), x, y)
    c.pen.close_path()
    c.fill(paint)


def heath(seed, tall=.8):
    """Heather in bloom. It is as high as wide, so that the two sheets which cross there look like one bush."""
    c = Canvas(TUFT * 2, TUFT * 2)
    heather_bush(c, random.Random(seed), TUFT, GROUND * 2, 128, tall * 215, DEEPEST * 2)
    return c.smaller(2)


TWIGS = ('#23261a', '#343a20', '#4a5330', '#3a2c28')              # of heather, below its bells
BELLS = (('#3f2545', '#7c4c82', '#bb93c0'), ('#472648', '#8c5586', '#cba6c6'), ('#38274e', '#6e528c', '#a78fc2'))


def heather_bush(c, r, middle, ground, half, height, foot):
    """Sprigs that spread from one root, each with a tip of its own. Those behind stand higher, and lie in the shade."""
    for i in range(round(half * 2.2)):                         # twigs without bells; on slopes one sees below them, too
        aside = r.uniform(-1, 1)
        x, y = middle + aside * half * .86, r.uniform(ground - .55 * height * (1 - aside * aside), foot)
        c.lines((x, y), (x + aside * 12 + r.uniform(-6, 6), y - r.uniform(14, 30)), closed=False)
        c.line(r.choice(TWIGS), r.uniform(3, 6))
    count = round(half * .58)
    for i in range(count):
        front = i / count
        aside = r.uniform(-1, 1)
        top = height * math.sqrt(1 - .8 * aside * aside) * (1 - .50 * front) * r.uniform(.76, 1.06)
        root = middle + aside * half * .62, ground + 8
        sprig(c, r, root, (middle + aside * half * r.uniform(.86, 1.06), ground - top), front, r.choice(BELLS))


def sprig(c, r, root, tip, front, bells):
    """An upright twig: needles at its foot, then bells all around it, which are small, young and light at its tip."""
    along = lambda part: (root[0] + (tip[0] - root[0]) * part ** 1.6, root[1] + (tip[1] - root[1]) * part)
    long = max(root[1] - tip[1], 30)
    blooms = max(.35, 1 - r.uniform(62, 96) / long)            # from here on
    for k in range(round(long / 8)):
        x, y = along(blooms * r.random())
        c.lines((x, y), (x + r.uniform(-9, 9), y - 9), closed=False).line(mix(TWIGS[0], '#65713c', front * r.random()), 3)
    dark, body, light = bells
    steps = max(5, round(long * (1 - blooms) / 6))
    for k in range(steps):
        part = k / (steps - 1)
        x, y = along(blooms + (1 - blooms) * part)
        colour = mix(mix(dark, body, min(1, .25 + 1.1 * part + .2 * front)), light, max(0, part - .35) * (.5 + .8 * front))
        for side in (-1, 1):
            size = (6.4 - 4.4 * part) * r.uniform(.75, 1.2)
            c.ball(x + side * size * r.uniform(.6, 1.2), y + r.uniform(-3, 3), size)
            c.fill(mix(colour, dark, r.uniform(.2, .55) if side > 0 else 0))


def grass():
    """Tufts, 1.6 metres wide: a row for each kind of land, laid out as src/World/Nature/tuft.h tells."""
    white, yellow, violet = (
        ('#f1ecdd', '#dfae3a', '#c6c6b8'), ('#ecd058', '#d3922c', '#d2a63a'), ('#ad93cf', '#f0e3b4', '#80689f')
    )
    rows = [
        [tuft(1, GRASS, tall=.6), tuft(2, GRASS), tuft(3, GRASS, tall=.8, lean=70), tuft(4, GRASS, 60, .9, width=9),
         tuft(5, GRASS, 70, .7, lean=60, width=9),
         clump(6, white), clump(7, yellow, 12, 18, 140), clump(8, violet, 12, 18)],
        [heath(21), heath(22, .65), heath(23, .95), heath(24, .8), tuft(25, HEATH, 80, .8, lean=80, width=6),
         tuft(26, HEATH, 80, .8, lean=70, width=6, blooms=(wool, 15, '#f6f2e6', '#b9ad98'), count=9),
         heath(27), heath(28, .7)],
        [tuft(31, SHORE, 70, 1, 40, 8), tuft(32, SHORE, 60, 1.1, 60, 8), tuft(33, SHORE, 80, .7, 70, 6),
         tuft(34, SHORE, 60, 1.1, 30, 9), tuft(35, SHORE, 70, .9, 60, 8),
         tuft(36, SHORE, 60, 1, 40, 8, (bulrush, 11, '#5c3c22', '#8f8850'), 6),
         tuft(37, SHORE, 60, 1, 50, 8, (bulrush, 10, '#6a4628', '#8f8850'), 4),
         tuft(38, SHORE, 60, .9, blooms=(ear, 15, '#a08a5a', ''))],
        [tuft(41, LUSH, tall=.6), tuft(42, LUSH, tall=.85), tuft(43, LUSH, 70, .7, 70, 9), tuft(44, LUSH, tall=1), fern(45),
         tuft(46, LUSH, tall=.7, blooms=(bell, 11, '#7f86d8', '#5560b8'), count=9),
         tuft(47, LUSH, 70, .6, blooms=(mushroom, 15, '#a5552f', '#d8ccb0'), count=2),
         tuft(48, LUSH, tall=.5, blooms=(flower, 9, '#eef0ea', '#c8c070'), count=6)],
    ]
    c = Canvas(TUFT * 8, TUFT * len(rows))
    for y, row in enumerate(rows):
        for x, kind in enumerate(row):
            c.paste(kind, TUFT * x, TUFT * y)
    return with_colour_outside(c)


def with_colour_outside(c):
    """What is transparent takes the colour of its surroundings, or edges turn black from afar."""
    pixels = c.pixels()
    spread = c.blurred(6).pixels()
    seen = pixels[..., 3:] > .02
    pixels[..., :3] = np.where(seen, pixels[..., :3], spread[..., :3])
    return pixels


# ---------------------------------------------------------------- trees

LEAVES = {                   # size and shape of a leaf, dark, middle and light green, the wood's dark and light
    'oak': (24, .62, ('#2f4a1c', '#557431', '#8aa04a'), ('#3a2f25', '#7d6a55')),
    'birch': (15, .7, ('#4a6426', '#7c9440', '#b4c060'), ('#625c54', '#c6beb0')),
    'pine': (34, .09, ('#1f3a26', '#35583a', '#5c7c52'), ('#3b2a20', '#80604a')),
    'willow': (36, .17, ('#4d6a34', '#7d954f', '#adb96f'), ('#40382c', '#857860')),
    'palm': (0, 0, ('#3a5a2a', '#63853a', '#98ab55'), ('#4a3a28', '#9a805c')),
    'dead_tree': (12, .6, ('#4a3f30', '#6a5a42', '#8a7856'), ('#38322b', '#857b6c')),
}


def twig(name, size=256):
    """A bunch of leaves on a few twigs, seen flat: the card that a tree is covered with."""
    if name == 'pine':
        return bough(size)
    if name == 'palm':
        return frond(size)
    long, slim, greens, (dark_wood, _) = LEAVES[name]
    r = random.Random(name)
    c = Canvas(size * 2, size * 2)
    for layer in range(4):
        for i in range({'willow': 110, 'dead_tree': 12}.get(name, 95)):
            angle = r.uniform(0, math.tau)
            away = math.sqrt(r.random()) * size * .84 * (.55 + .45 * abs(math.cos(2.5 * angle + layer * .6)))
            x, y = size + math.cos(angle) * away, size + math.sin(angle) * away * .92
            green = mix(greens[min(2, int(layer * .8))], greens[r.randrange(3)], .35)
            leaf(c, x, y, long, slim, r.uniform(0, math.tau), green)
        if layer == 0:
            for _ in range(9):
                angle = r.uniform(0, math.tau)
                c.lines((size, size), (size + math.cos(angle) * size * .7, size + math.sin(angle) * size * .7), closed=False)
                c.line(dark_wood, 6)
    return with_colour_outside(c.smaller(2))


BLOSSOMS = {                 # how many, how large, and the colours of their petals and hearts
    'cherry': (150, 15, (('#fbe3ec', '#e58aa6'), ('#f6c3d5', '#d9728f'), ('#efa3bf', '#c65a7c'))),
    'roses': (26, 25, (('#e23a5c', '#981a38'), ('#e23a5c', '#981a38'), ('#f07c9a', '#c23a5a'), ('#fbe9e4', '#ecb6ac'))),
}


def twig_in_bloom(name, size=256):
    """Blossoms over leaves; those that lie deeper are darker."""
    r = random.Random(name)
    count, large, colours = BLOSSOMS[name]
    c = Canvas(size * 2, size * 2)
    leaves, greens = (230, ('#2f4a1c', '#5a7a33', '#8ca64e')) if name == 'roses' else (60, ('#5d4a3a', '#7c7a45', '#a3a05a'))
    for i in range(leaves):
        angle, away = r.uniform(0, math.tau), math.sqrt(r.random()) * size * .84
        leaf(c, size + math.cos(angle) * away, size + math.sin(angle) * away * .92, 24, .6, r.uniform(0, math.tau),
             mix(greens[3 * i // leaves], greens[r.randrange(3)], .35))
    for i in range(count):
        angle, away = i * 2.4, math.sqrt(r.random()) * size * .80 * (.6 + .4 * abs(math.cos(2.5 * i * 2.4)))
        petals, heart = (mix(colour, '#6a3048', .42 * (1 - i / count)) for colour in r.choice(colours))
        x, y, wide = size + math.cos(angle) * away, size + math.sin(angle) * away * .92, large * r.uniform(.8, 1.2)
        if name == 'roses':
            rose(c, x, y, wide, petals, heart)
        else:
            flower(c, x, y, wide, petals, heart)
    return with_colour_outside(c.smaller(2))


def rose(c, x, y, size, petals, heart):
    """Seen from the front: petals that close around each other."""
    for ring, part in enumerate((1, .68, .36)):
        for i in range(5):
            angle = i * math.tau / 5 + ring * .6 + x
            c.ball(x + math.cos(angle) * size * part * .5, y + math.sin(angle) * size * part * .5, size * part * .55)
            c.fill(mix(petals, heart, .18 * (i % 2) + .36 * ring))


def bough(size):
    """Of a pine: twigs that hang over to both sides, with needles below them. The tree is made of tiers of these."""
    greens, (dark_wood, _) = LEAVES['pine'][2:]
    r = random.Random('bough')
    c = Canvas(size * 2, size * 2)
    twigs = [(layer, r.uniform(-1, 1)) for layer in range(5) for _ in range(12)]
    for layer, side in twigs:
        long = size * r.uniform(.55, .98) * (1 - .08 * layer)
        top = size * (.30 + .10 * layer) + r.uniform(-20, 20)
        droop = size * (r.uniform(.35, .75) + .3 * abs(side))
        steps = 16
        for i in range(steps, 0, -1):
            part = i / steps
            x, y = size + side * long * part, top + droop * part * part
            for _ in range(3):
                needle = r.uniform(20, 46) * (1.1 - .5 * part)
                angle = math.pi / 2 + r.uniform(-1.0, 1.0) - side * .45
                green = mix(greens[min(2, layer // 2 + (r.random() < .3))], greens[0], r.uniform(0, .45))
                end = (x + math.cos(angle) * needle, y + math.sin(angle) * needle)
                c.lines((x, y), end, closed=False).line(green, 3.2)
        if layer < 2:
            c.lines((size, top), (size + side * long * .6, top + droop * .36), closed=False).line(dark_wood, 4)
    return with_colour_outside(c.smaller(2))


def frond(size):
    """One leaf of a palm, with its foot below."""
    greens = LEAVES['palm'][2]
    r = random.Random('palm')
    c = Canvas(size, size * 2)
    for i in range(64, -1, -1):                                # those near the foot lie on top
        part = i / 64
        y, long = size * (1.96 - 1.78 * part), size * .48 * math.sin(math.pi * (.14 + .80 * part)) ** .7
        for side in (-1, 1):
            rise = r.uniform(.45, .62) + .8 * part ** 2
            tip = (size / 2 + side * long * math.cos(rise), y - long * math.sin(rise))
            c.lines((size / 2, y), tip, closed=False)
            c.line(mix(greens[r.randrange(3)], greens[1], .4), 7 - 2 * part)
    c.lines((size / 2, size * 2), (size / 2, size * .2), closed=False).line(greens[2], 5)
    return with_colour_outside(c.smaller(2))


def fern_frond(wide=128, high=256):
    """One leaf of a fern, with its foot below: narrow feathers in pairs, longest in the lower half, dark where they grow from the rib."""
    dark, body, light = LUSH[0], LUSH[1], LUSH[2]
    c = Canvas(wide * 2, high * 2)
    pairs, middle = 24, wide
    height_of = lambda part: high * (1.74 - 1.70 * part)
    for i in range(pairs - 1, -1, -1):                         # those near the foot lie on top
        part = i / (pairs - 1)
        y, long = height_of(part), wide * .96 * math.sin(math.pi * (.24 + .74 * part)) ** .9 + 3
        for side in (-1, 1):
            tip = middle + side * long, y - long * (.18 + .6 * part)
            paint = mix(mix(body, light, .25 + .6 * part), dark, .28 if side > 0 else 0)
            leaflet(c, middle, y, *tip, 13.5 - 6 * part, paint)
            leaflet(c, middle, y, (middle + tip[0]) / 2, (y + tip[1]) / 2, 5, mix(paint, dark, .45))
    c.lines((middle, high * 2), (middle, height_of(1)), closed=False).line(mix(body, '#5c4a2c', .4), 5)
    return with_colour_outside(c.smaller(2))


def leaf(c, x, y, long, slim, angle, colour):
    c.pen.save()
    c.pen.translate(x, y)
    c.pen.rotate(angle)
    c.pen.move_to(-long, 0)
    c.pen.curve_to(-long * .3, -long * slim * 1.3, long * .5, -long * slim, long, 0)
    c.pen.curve_to(long * .5, long * slim, -long * .3, long * slim * 1.3, -long, 0)
    c.fill(colour, keep=True)
    c.line((mix(colour, '#0c1408', .5), .5), 1)
    c.lines((-long, 0), (long * .8, 0), closed=False).line((mix(colour, '#ffffff', .25), .6), 1)
    c.pen.restore()


def bark(name, size=256):
    """Furrows that run along the trunk; it fits to itself on both sides and along its length."""
    dark, light = LEAVES[name][3]
    r = np.random.default_rng(abs(sum(map(ord, name))))
    heights = np.zeros((size, size))
    for turns, strength in ((9, .5), (19, .35), (41, .25)):
        shape = r.standard_normal((size, size))
        waves = np.fft.fft2(shape)
        fy, fx = np.meshgrid(np.fft.fftfreq(size) * size, np.fft.fftfreq(size) * size, indexing='ij')
        waves *= np.exp(-((np.abs(fx) - turns) / 4) ** 2 - (fy / 5) ** 2)
        layer = np.real(np.fft.ifft2(waves))
        heights += strength * layer / np.abs(layer).max()
    heights = np.clip(.5 + heights * 1.1, 0, 1)
    if name == 'birch':                                        # white, with dark scars across
        scars = np.clip(np.real(np.fft.ifft2(np.fft.fft2(r.standard_normal((size, size))) *
                                             np.exp(-(fx / 9) ** 2 - ((np.abs(fy) - 14) / 7) ** 2))), 0, None)
        heights = .75 + heights * .25 - np.clip(scars / scars.max() * 2.2 - 1, 0, 1)
    tones = [np.array([int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)]) for colour in (dark, light)]
    heights = np.clip(heights, 0, 1)[..., None]
    return np.concatenate([tones[0] * (1 - heights) + tones[1] * heights, np.ones((size, size, 1))], 2)


def reeds():
    """Leaves and brown heads, 256 pixels for two metres."""
    r = random.Random(5)
    c = Canvas(512, 512)
    for i in range(46):
        x, part = r.uniform(60, 452), i / 46
        dark, body, light = (mix(colour, '#16240c', .5 * (1 - part)) for colour in ('#47602e', '#7a8f48', '#aab56c'))
        top = r.uniform(90, 300)
        blade(c, x, 505, top, r.uniform(-50, 50), r.uniform(4, 7), (light, body, dark))
        if i % 5 == 4:
            c.lines((x, 500), (x + 4, top - 40), closed=False).line(body, 4)
            c.box(x - 4, top - 60, 15, 62, 7).fill('#5c3c22')
    return with_colour_outside(c.smaller(2))


def in_depth(blades, colours, shade, share=.5):
    """What each blade of a clump is painted with: those behind, which come first, lie in the shade."""
    for i in range(blades):
        dark, body, light = (mix(colour, shade, share * (1 - i / blades)) for colour in colours)
        yield light, body, dark


def sedge():
    """What grows on a moor: yellow, and bent by the wind."""
    r = random.Random(11)
    c = Canvas(512, 256)
    for paint in in_depth(110, ('#5a5630', '#8f8850', '#c4b57c'), '#20200f', .55):
        x = r.uniform(70, 410)
        blade(c, x, 252, r.uniform(40, 190), r.uniform(-10, 70), r.uniform(3, 6), paint)
    return with_colour_outside(c.smaller(2))


def heather():
    """One of the bunches that a bush of it is made of. The low sun of the moor reddens them more than tufts on the ground."""
    c = Canvas(384, 384)
    heather_bush(c, random.Random(19), 192, 300, 165, 275, 375)
    return with_colour_outside(c.smaller(2)) * (.95, 1, 1.04, 1)


def cotton_grass():
    r = random.Random(29)
    c = Canvas(384, 320)
    for paint in in_depth(70, HEATH, '#20200f', .55):
        side = r.uniform(-1, 1)
        blade(c, 192 + 80 * side, 316, r.uniform(130, 260), 70 * side + r.uniform(-16, 16), r.uniform(2.2, 4), paint)
    for i in range(8):
        x, y = 40 + 300 * (i * .618 % 1), r.uniform(30, 140)
        c.lines((x, y), (192 + (x - 192) * .5, 312), closed=False).line(HEATH[1], 3)
        wool(c, x, y, r.uniform(8, 12), '#f3efe2', '#b3a999')
    return with_colour_outside(c)


FLOWERS = {                  # of most, and of each fourth: petals, heart, shade; how many petals, and how broad
    'flowers': (('#f4f0e2', '#e9b02a', '#c4c4b4', 10, .85), ('#ecd062', '#c58630', '#cfa23e', 7, 1)),
    'poppies': (('#cc4230', '#33201a', '#8a2a20', 4, 1), ('#e08058', '#3c241a', '#b04c34', 4, 1)),
    'potted_flowers': (('#de4058', '#f2cc66', '#a42440', 6, 1), ('#f4b4c4', '#e8b84e', '#d87f9a', 6, 1)),
    'cornflowers': (('#6684d2', '#353a80', '#4258a0', 8, .75), ('#a994d4', '#ece0b0', '#7c69ac', 8, .85)),
    'wayside': (('#ecce58', '#dfaa38', '#d0a23a', 12, .9), ('#f0dc8c', '#e0b04a', '#d2b05c', 11, .9)),
}


def flower_bed(name, size=256):
    """On the left leaves, which grow upwards, and on the right four blossoms, seen from above."""
    r = random.Random(name)
    c = Canvas(size * 2, size)
    if name == 'wayside':                                      # broad leaves that lie low
        for depth in range(3):
            for i in range(9):
                side = (i + .5) / 9 * 2 - 1
                tip = size * (.5 + side * .46), size * (.12 + .5 * abs(side) + .14 * depth) + r.uniform(-12, 12)
                leaflet(c, size * .5, size - 2, *tip, 17, mix(STALKS[depth], STALKS[1], r.random() * .5))
    else:
        for paint in in_depth(46, STALKS, '#16240c', .35):
            side = r.uniform(-1, 1)
            tip = size * r.uniform(.05, .5) + size * .25 * side * side
            lean = size * .15 * side + r.uniform(-14, 14)
            blade(c, size * (.5 + .26 * side), size - 2, tip, lean, r.uniform(5, 9), paint)
    for quarter in range(4):
        paints = FLOWERS[name][quarter == 3]
        x, y = size * (1.25 + .5 * (quarter % 2)), size * (.25 + .5 * (quarter // 2))
        blossom(c, x, y, size * .215, *paints, turn=r.random())
    return with_colour_outside(c.smaller(2))


SNOW = ('#b9c8de', '#e6eef8', '#fbfdff')


def drift(c, r, middle, foot, half, high):
    """Snow that has gathered at the foot of a plant."""
    for i in range(26):
        aside = r.uniform(-1, 1)
        size = high * (1 - .75 * aside * aside) * r.uniform(.5, .75)
        c.ball(middle + aside * half, foot - size * .5, size).fill(down(foot - size * 1.5, foot + size * .5, *reversed(SNOW)))


def dry_grass(snowed=False):
    """A clump that opens like a fountain, for sand and snow: that lies on its bent blades, and around its foot."""
    r = random.Random(23)
    c = Canvas(512, 384)
    for i, paint in enumerate(in_depth(96, ('#7d6a38', '#b89d5c', '#e2cf94'), '#3a2c14')):
        side = r.uniform(-1, 1)
        tip = 20 + 250 * side ** 2 + r.uniform(0, 130) * (1 - abs(side))
        blade(c, 256 + 62 * side, 380, tip, 180 * side + r.uniform(-16, 16), r.uniform(2.2, 4), paint)
        if snowed and i % 4 == 0:
            for k in range(12):                                # on the outer half, where it hangs over
                part = .55 + .03 * k
                x, y = 256 + 62 * side + 180 * side * part ** 2.4, 380 + (tip - 380) * part
                c.ball(x, y - 3, 7.5 - 22 * abs(part - .72)).fill(mix(SNOW[1], SNOW[2], r.random()))
    if snowed:
        drift(c, r, 256, 384, 74, 34)
    return with_colour_outside(c.smaller(2))


def berry_twigs():
    """Bare twigs with red berries; snow lies on all of them, and around their foot."""
    r = random.Random(31)
    c = Canvas(512, 512)
    berries = []

    def grow(x, y, angle, long, thick):
        end = x + math.sin(angle) * long, y - math.cos(angle) * long
        c.lines((x, y), end, closed=False).line('#4a3128', thick)
        c.lines((x - 2, y - thick * .6), (end[0] - 2, end[1] - thick * .6), closed=False).line(SNOW[2], thick * .6 + 2)
        if thick < 3:
            berries.extend((end[0] + r.uniform(-17, 17), end[1] + r.uniform(-8, 26)) for _ in range(r.randint(2, 4)))
            return
        for side in (-1, 1):
            grow(*end, angle * .8 + side * r.uniform(.22, .55), long * r.uniform(.66, .86), thick * .66)

    for i in range(5):
        grow(256 + 14 * (i - 2), 508, .2 * (i - 2) + r.uniform(-.08, .08), r.uniform(100, 135), 8)
    for i, (x, y) in enumerate(berries):
        size = r.uniform(7, 10)
        c.ball(x, y, size).fill(r.choice(('#c3202a', '#d9342f', '#a81624')))
        c.ball(x - 1, y - size * .8, size * (.55 if i % 3 else 1.1)).fill(SNOW[2])
    drift(c, r, 256, 512, 80, 36)
    return with_colour_outside(c.smaller(2))


def plant_files():
    yield 'Terrain/_erba/erba', grass()
    for name in LEAVES:
        yield f'Trees/{name}_leaves', twig(name)
        yield f'Trees/{name}_bark', bark(name)
    for name in BLOSSOMS:
        yield f'Trees/{name}_leaves', twig_in_bloom(name)
    yield 'Trees/reeds_leaves', reeds()
    for name in FLOWERS:
        yield f'Trees/{name}_leaves', flower_bed(name)
    yield 'Trees/sedge_leaves', sedge()
    yield 'Trees/fern_leaves', fern_frond()
    yield 'Trees/heather_leaves', heather()
    yield 'Trees/cotton_grass_leaves', cotton_grass()
    yield 'Trees/dry_grass_leaves', dry_grass()
    yield 'Trees/snowy_grass_leaves', dry_grass(snowed=True)
    yield 'Trees/berry_bush_leaves', berry_twigs()
