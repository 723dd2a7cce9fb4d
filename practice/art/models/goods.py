"""What lies on the market's tables and carts: fruit, baskets, rolls of cloth and hay, and what of it has fallen down.

All of them are soft shapes of few faces. Their strips paint what these leave out: how fruit shines, and how baskets are woven."""
import math

import numpy as np

from paints import smooth
from rig import unit
from structures import LOOKS, PERIOD, WIDE, across, clouds, ring, tinted

FRONT = .75                               # of the way around a thing: there the sun glints, since there one sees it from


# ---------------------------------------------------------------- looks

def fruit(skin, blush, dimple=.12):
    """Two of them, a metre of the strip each: dark below, with a glint above and a hollow at the stalk."""
    def paint(high):
        x, up = across(high)
        blushed = smooth(.38, .66, clouds(high, 3, 8, 71))[..., None]
        light = .62 + .48 * smooth(0, .55, up) - .45 * smooth(1 - dimple, 1, up)
        glint = np.exp(-((x % 1 - FRONT) / .10) ** 2 - ((up - .60) / .11) ** 2)[..., None]
        return tinted(skin, light) * (1 - blushed) + tinted(blush, light) * blushed + .42 * glint
    return paint


def gourd(high):
    """Two of them, a metre of the strip each: round ribs, with shade between them and around the stalk."""
    x, up = across(high)
    groove = abs(x * 9 % 1 - .5) * 2
    light = (.50 + .56 * smooth(0, .55, up)) * (1 - .46 * groove ** 4) * (1 - .40 * smooth(.84, 1, up))
    return tinted((.95, .50, .10), light * (.90 + .2 * clouds(high, 4, 20, 78))) + tinted((.05, .14, .08), 1 - groove)


def tilled_earth(high):
    """Crumbs of all sizes, and damp between them."""
    crumbs = .5 * clouds(high, 14, 100, 79) + .5 * clouds(high, 22, 170, 80)
    return tinted((.40, .28, .18), .42 + 1.1 * crumbs * (.7 + .6 * clouds(high, 4, 16, 81)))


def cabbage(high):
    """Curled leaves with pale ribs, lighter towards the heart; each has a bright edge, and shade behind it."""
    x, up = across(high)
    colour = tinted((.70, .82, .44), .80 + .3 * up)
    for number, (top, leaves) in enumerate(((.86, 2), (.62, 3), (.36, 3))):
        along = x * leaves + .37 * number
        edge = top - .16 * abs(along % 1 - .5) * 2 + .022 * np.sin(x * math.pi * 26 + number)
        ribs = np.exp(-((along % 1 - .5) / (.02 + .05 * np.clip(edge - up, 0, 1))) ** 2)
        veins = .4 * (abs((abs(along % 1 - .5) * 4 - up * 5) % 1 - .5) < .12)
        light = (.70 + .10 * (2 - number) + .34 * up) * (.88 + .24 * clouds(high, 8, 40, 72 + number))
        pale = np.maximum(ribs, veins) + .8 * np.exp(-((up - edge) / .03) ** 2)
        leaf = tinted((.40, .60, .24), light) + pale[..., None] * (.20, .18, .12)
        before = smooth(0, .02, edge - up)[..., None]
        colour = colour * (1 - .5 * np.exp(-np.clip(up - edge, 0, 1) / .05))[..., None] * (1 - before) + leaf * before
    return colour


APPLES, ORANGES, PLUMS, PEARS = range(4)
PILES = ((.84, .22, .13), (.95, .58, .14), (.42, .20, .40), (.72, .76, .26))             # their colours


def piles(high):
    """Small round fruit side by side; half a metre of the strip for each kind."""
    x, up = across(high)
    size, tall = PERIOD / 32, high / WIDE * PERIOD
    rows = max(1, round(tall / size))
    row = np.floor(up * rows)
    aside, above = (x / size + .5 * (row % 2)) % 1 * 2 - 1, up * rows % 1 * 2 - 1
    far = np.hypot(aside, above)
    kind = (x / .5).astype(int) % len(PILES)
    light = (.28 + .80 * np.sqrt(np.clip(1 - .85 * far * far, 0, 1))) * (.9 + .2 * clouds(high, rows, 32, 73))
    glint = np.exp(-((aside + .2) / .3) ** 2 - ((above - .35) / .3) ** 2)[..., None]
    return np.array(PILES)[kind] * light[..., None] + .30 * glint


def wicker(high):
    """Twigs that go before and behind upright ones, in turn."""
    x, up = across(high)
    rows, column = 6, x / .08
    row, part = np.floor(up * rows), up * rows % 1
    before = .5 + .5 * np.cos(math.pi * (column + row))
    light = (.56 + .50 * before) * (.55 + .5 * np.sin(math.pi * part)) * (.9 + .2 * clouds(high, 5, 40, 74))
    return tinted((.80, .58, .32), light + .08)


def hay(high):
    """Stalks across each other, the upper ones lighter."""
    luck = np.random.RandomState(75)
    picture = tinted((.66, .51, .23), .75 + .4 * clouds(high, 4, 24, 76))
    for i in range(900):
        turn, long = luck.normal(0, .8), luck.uniform(14, 42)
        steps = np.arange(0, long, .7)
        bow = luck.uniform(-3, 3) * np.sin(math.pi * steps / long)
        columns = luck.uniform(0, WIDE) + steps * math.cos(turn) - bow * math.sin(turn)
        rows = luck.uniform(0, high) + steps * math.sin(turn) + bow * math.cos(turn)
        tone = (.72 + .42 * i / 900) * luck.uniform(.85, 1.12)
        picture[rows.astype(int) % high, columns.astype(int) % WIDE] = np.array((.98, .81, .43)) * tone
    return picture


CLOTHS = (((.70, .20, .16), (.95, .84, .60)), ((.20, .34, .56), (.92, .90, .82)),                # ground and figures
          ((.90, .85, .73), (.70, .24, .20)), ((.27, .45, .27), (.93, .74, .32)))


def cloths(high):
    """Four of them, one above the other, as wide as they are woven, and half as long as they will be: all have borders, and
    diamonds or stripes between."""
    x, up = across(high)
    kind, part = np.minimum((up * 4).astype(int), 3), up * 4 % 1
    middle = abs(part - .5)
    borders = (abs(middle - .36) < .045) | (middle > .46)
    diamonds = abs(abs(x / .1 % 1 - .5) * 2 + middle * 4.5 - .62) < .26
    stripes = (abs(x / .05 % 1 - .5) < .17) & (middle < .27)
    figures = borders | np.where(kind % 2 == 0, diamonds, stripes)
    grounds, drawn = (np.array(colours)[kind] for colours in zip(*CLOTHS))
    return np.where(figures[..., None], drawn, grounds) * (.86 + .22 * clouds(high, 16, 60, 77))[..., None]


def rolled_ends(high):
    """Cloth seen from the side on which it is rolled: a disc each quarter of a metre, in the order of the cloths."""
    x, up = across(high)
    aside, above = x / .25 % 1 * 2 - 1, up * 2 - 1
    far, turn = np.hypot(aside, above), np.arctan2(above, aside) / math.tau
    between = abs((far * 4.2 - turn) % 1 - .5) * 2                              # 1 where one layer ends
    grounds = np.array([colour for colour, _ in CLOTHS])[(x / .25).astype(int) % 4]
    light = 1.14 - .72 * smooth(.45, .85, between) - .5 * smooth(.16, .08, far)
    return (grounds * .72 + .25) * light[..., None]


LOOKS.update({
    'apples': (32, fruit((.80, .15, .10), (.93, .55, .20))),
    'oranges': (32, fruit((.93, .44, .05), (.97, .56, .10), .05)),
    'cabbages': (48, cabbage),
    'gourds': (32, gourd),
    'tilled earth': (48, tilled_earth),
    'piles': (48, piles),
    'wicker': (40, wicker),
    'hay': (96, hay),
    'cloths': (128, cloths),
    'rolled ends': (48, rolled_ends),
})


# ---------------------------------------------------------------- shapes

def round_fruit(s, place, big, look, sides=7):
    """It lies on others: nobody sees its lower third."""
    turn, half = s.luck.uniform(-.08, .08), s.luck.choice((0, 1))
    rings = [ring(place, big * wide, sides, place[2] + big * high, turn) for wide, high in ((.98, 0), (.80, .62), (0, .86))]
    s.bent(rings, look, (half, half + 1))


def leaf(s, place, turn, long):
    """Folded, with its tip up."""
    at = lambda along, aside, up: place + np.array((math.cos(turn) * along - math.sin(turn) * aside,
                                                    math.sin(turn) * along + math.cos(turn) * aside, up)) * long
    s.bent([[at(0, 0, 0), at(.5, -.30, .30)], [at(.5, .30, .30), at(1, 0, .35)]], 'cabbages', (0, .2), (.40, .60), closed=False)


def planted_cabbage(s, place, big):
    """Its head sits in open leaves, which reach over the earth."""
    place, first = np.array(place, float), s.luck.random() * math.tau
    s.bent([ring(place, big * wide, 6, place[2] + big * high, first) for wide, high in ((.60, .1), (.62, .56), (0, 1.0))],
           'cabbages', (0, 1), (.3, 1))
    for i in range(5):
        turn, long = first + i * math.tau / 5, big * s.luck.uniform(1.05, 1.3)
        out, aside = np.array((math.cos(turn), math.sin(turn), 0)), np.array((-math.sin(turn), math.cos(turn), 0))
        at = lambda far, wide, high: place + (out * far + aside * wide + (0, 0, high)) * long
        s.bent([[at(.30, .16, .02), at(.30, -.16, .02)], [at(.72, .44, .34), at(.72, -.44, .34)],
                [at(1.02, .20, .30), at(1.02, -.20, .30)]], 'cabbages', (i * .25, i * .25 + .25), (0, .34), closed=False)


def planted_gourd(s, place, big):
    """Broad and ribbed, with its stalk."""
    place, turn = np.array(place, float), s.luck.random() * math.tau
    s.bent([ring(place, big * wide, 8, place[2] + big * high, turn) for wide, high in ((.84, 0), (1.0, .40), (.74, .86), (0, .88))],
           'gourds')
    s.box(place + (0, 0, .84 * big), place + (.10 * big, .06 * big, 1.2 * big), .05, .05, up=(0, 1, 0), taper=.7, ends=False)


def heap(s, middle, wide, deep, look, big, rises=0.0):
    """Fruit side by side, highest in its middle, with leaves between; rises: how much higher its back lies than its front."""
    columns, rows = max(1, round(wide / big / 1.8)), max(1, round(deep / big / 1.8))
    for i in range(columns * rows):
        x, y = ((i % columns + .5) / columns - .5), ((i // columns + .5) / rows - .5)
        lies = np.array((x * wide, y * deep, rises * (y + .5) + .30 * big * (1 - 4 * x * x) + s.luck.uniform(-.01, .02)))
        round_fruit(s, lies + middle, big * s.luck.uniform(.96, 1.08), look)
        if i % 2 == 0:
            leaf(s, lies + middle + (0, 0, .6 * big), s.luck.uniform(0, math.tau), .15)


def basket(s, place, filled, big=.26, tall=.95):
    """Heaped high; filled: with APPLES or other small fruit, or with what look."""
    rings = lambda *profile: [ring(place, big * wide, 8, place[2] + big * high) for wide, high in profile]
    s.bent(rings((.74, 0), (1, tall)), 'wicker')
    s.bent(rings((1.09, tall), (.90, tall + .12)), 'wicker', up=(.4, .6))
    look, part = ('piles', (.5 * filled, .5 * filled + .5)) if isinstance(filled, int) else (filled, (0, PERIOD))
    s.bent(rings((.92, tall + .04), (.62, tall + .42), (0, tall + .56)), look, part)


def roll(s, start, end, thick, kind, stands=False):
    """Of cloth: kind is its place among the cloths. Nobody sees the lower end of one that stands."""
    start, end = np.array(start, float), np.array(end, float)
    along = unit(end - start)
    aside = unit(np.cross(along, (0, 0, 1) if abs(along[2]) < .8 else (0, 1, 0)))
    turns = math.tau * np.arange(8) / 8 + s.luck.random()
    edge = [(aside * math.cos(t) + np.cross(aside, along) * math.sin(t)) * thick for t in turns]
    s.bent([start + edge, end + edge], 'cloths', (0, .4), (.25 * kind + .01, .25 * kind + .24))
    on_disc = [(.25 * kind + .125 + .12 * math.cos(t), .5 + .48 * math.sin(t)) for t in turns]
    for middle in (end,) if stands else (start, end):
        for part in ((0, 1, 2, 3), (0, 3, 4, 7), (4, 5, 6, 7)):
            s.corners.append([middle + edge[i] for i in part][::1 if middle is end else -1])
            s.places.append([on_disc[i] for i in part][::1 if middle is end else -1])
            s.looks.append('rolled ends')


def tousled(s, middle, wide, deep, high, sides=12):
    """A heap of hay, from which stalks stand out."""
    rings = []
    for far, up in ((1, 0), (1.06, .34), (.90, .70), (.50, .98), (0, 1.12)):
        uneven = [1 + s.luck.uniform(-.09, .09) for _ in range(sides)]
        edge = ring((0, 0), far, sides, 0) * (wide / 2, deep / 2, 1) * np.array(uneven)[:, None]
        edge[:, 2] = high * up + (0 < up < 1) * np.array([s.luck.uniform(-.07, .07) for _ in range(sides)]) * high
        rings.append(edge + middle)
    s.bent(rings, 'hay', (0, 2 * PERIOD), (.02, .98))
    half = np.array((wide / 2, deep / 2, high))
    for i in range(40):                                        # locks that lie on it, with their tips a little off
        lower, k = 1 + i % 3, s.luck.randrange(sides)
        foot = (rings[lower][k] * .6 + rings[lower + 1][k] * .4 - middle) / half              # as if it were a ball
        tip = foot + [s.luck.gauss(0, .25) for _ in range(3)]
        foot, tip = foot * 1.02 * half, tip / np.linalg.norm(tip) * np.linalg.norm(foot) * 1.12 * half
        aside = .035 * unit(np.cross(foot, tip))
        s.face((middle + foot + aside, middle + foot - aside, middle + tip, middle + tip), 'hay', low=.3, high=.6)
