"""Renders the pictures that lie behind the interface.

    blender --background --python views.py -- [draft] [NAME ...]       all of them without a name

They go to build/art/ in the root folder, from where ../interface takes them."""
import math
import os
import random
import sys
from dataclasses import replace

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

import kit                                                     # noqa: E402
import looks                                                   # noqa: E402
from buildings import CASTLE_ROAD, Terrace, campfire, castle, jetty, road_to_castle, sparks    # noqa: E402
from land import (CASTLE_HILL, broad_trees, fallen_leaves, flowers, forest, grass, hearth, lake_and_mountains, log, meadow,    # noqa: E402
                  meadow_with_path, path, valley)
from looks import Air                                          # noqa: E402

# ---------------------------------------------------------------- times of day and seasons

SUNSET = Air(haze=[(0.0, (0.66, 0.36, 0.24)), (0.25, (0.46, 0.29, 0.30)), (0.75, (0.20, 0.18, 0.32))],
             sky=[(0.0, (1.60, 0.80, 0.28)), (0.15, (1.20, 0.52, 0.24)), (0.27, (0.62, 0.31, 0.33)), (0.42, (0.17, 0.19, 0.37)),
                  (0.75, (0.030, 0.070, 0.20))],
             clouds=[(0.0, (2.0, 1.0, 0.36)), (0.18, (1.80, 0.72, 0.30)), (0.36, (1.15, 0.42, 0.30)), (0.6, (0.50, 0.25, 0.34))],
             sun_at=-0.42, reach=1100.0, mist=0.10, cover=1.0, window_light=6.0,
             grass=((0.070, 0.095, 0.030), (0.13, 0.16, 0.045)), rock=(0.21, 0.17, 0.15), needles=(0.030, 0.060, 0.034),
             lights=[((-0.92, -0.08, 0.25), 11.0, (1.0, 0.57, 0.28), 1),
                     ((0.5, -0.8, 0.7), 0.25, (0.50, 0.56, 1.0), 30)])
DAY = Air(haze=[(0.0, (0.62, 0.60, 0.52)), (0.5, (0.36, 0.46, 0.56)), (1.0, (0.27, 0.39, 0.54))],
          sky=[(0.0, (0.52, 0.58, 0.60)), (0.18, (0.27, 0.41, 0.58)), (0.7, (0.09, 0.20, 0.42))],
          clouds=[(0.0, (0.80, 0.77, 0.72)), (1.0, (0.80, 0.78, 0.76))],
          sun_at=-0.5, reach=420.0, mist=0, window_light=0,
          grass=((0.045, 0.082, 0.016), (0.115, 0.145, 0.034)), needles=(0.030, 0.058, 0.026), paint=0.85,
          lights=[((-0.66, -0.58, 0.50), 5.2, (1.0, 0.80, 0.54), 1)])
AUTUMN = Air(haze=[(0.0, (0.95, 0.62, 0.30)), (0.3, (0.60, 0.42, 0.28)), (0.8, (0.30, 0.30, 0.33))],
             sky=[(0.0, (1.0, 0.66, 0.32)), (0.12, (0.78, 0.56, 0.38)), (0.35, (0.36, 0.40, 0.46)), (0.8, (0.14, 0.22, 0.36))],
             clouds=[(0.0, (1.2, 0.80, 0.42)), (0.3, (0.90, 0.62, 0.45)), (0.8, (0.5, 0.45, 0.45))],
             reach=420.0, mist=0.5, window_light=2.5,
             grass=((0.16, 0.105, 0.022), (0.30, 0.19, 0.045)), needles=(0.115, 0.052, 0.014),
             leaves=((0.30, 0.045, 0.012), (0.52, 0.13, 0.014), (0.66, 0.27, 0.02), (0.74, 0.44, 0.05)),
             lights=[((0.55, 0.60, 0.28), 3.6, (1.0, 0.66, 0.34), 1),
                     ((-0.5, -0.8, 0.7), 0.55, (0.75, 0.72, 0.85), 30)])
GOLDEN_WOOD = replace(AUTUMN, sun_at=0.04, reach=75.0, mist=0.2, grass=((0.085, 0.070, 0.016), (0.19, 0.135, 0.028)),
                      haze=[(0.0, (3.0, 2.1, 1.0)), (0.12, (1.7, 1.08, 0.46)), (0.35, (0.72, 0.46, 0.24)), (0.8, (0.36, 0.27, 0.20))],
                      lights=[((0.10, 0.66, 0.56), 15.0, (1.0, 0.74, 0.42), 0.6), ((-0.5, -0.8, 0.7), 1.5, (0.85, 0.76, 0.80), 30)])
WINTER = Air(haze=[(0.0, (0.66, 0.62, 0.66)), (0.4, (0.42, 0.50, 0.64)), (0.9, (0.26, 0.36, 0.54))],
             sky=[(0.0, (0.78, 0.68, 0.66)), (0.12, (0.46, 0.52, 0.66)), (0.4, (0.20, 0.32, 0.54)), (0.8, (0.08, 0.17, 0.38))],
             clouds=[(0.0, (0.9, 0.78, 0.74)), (0.5, (0.66, 0.70, 0.80))],
             reach=360.0, mist=0.35, window_light=3.5, rock=(0.10, 0.10, 0.115),
             grass=((0.40, 0.43, 0.50), (0.66, 0.69, 0.76)), needles=(0.055, 0.080, 0.078),
             spires=((0.55, 0.58, 0.64), (0.42, 0.45, 0.52)), snow=0.9,
             lights=[((-0.70, -0.25, 0.34), 2.6, (1.0, 0.78, 0.62), 2),
                     ((0.5, -0.8, 0.7), 0.4, (0.55, 0.68, 1.0), 30)])
HARVEST = Air(haze=[(0.0, (0.78, 0.66, 0.44)), (0.5, (0.46, 0.50, 0.52)), (1.0, (0.30, 0.40, 0.52))],
              sky=[(0.0, (0.88, 0.74, 0.50)), (0.10, (0.56, 0.60, 0.58)), (0.30, (0.28, 0.42, 0.56)), (0.8, (0.10, 0.22, 0.42))],
              clouds=[(0.0, (1.05, 0.86, 0.60)), (0.4, (0.84, 0.78, 0.70))],
              reach=520.0, mist=0.1, window_light=1.2,
              grass=((0.27, 0.185, 0.045), (0.46, 0.33, 0.10)), needles=(0.050, 0.062, 0.018),
              lights=[((-0.62, 0.10, 0.42), 3.4, (1.0, 0.78, 0.48), 1),
                      ((0.5, -0.8, 0.7), 0.4, (0.7, 0.78, 1.0), 30)])
NIGHT = Air(haze=[(0.0, (0.060, 0.085, 0.130)), (0.4, (0.030, 0.045, 0.082)), (0.9, (0.014, 0.022, 0.048))],
            sky=[(0.0, (0.070, 0.100, 0.150)), (0.15, (0.030, 0.048, 0.092)), (0.5, (0.010, 0.018, 0.045))],
            clouds=[(0.0, (0.14, 0.17, 0.23)), (0.5, (0.05, 0.07, 0.12))],
            sun_at=-0.2, reach=260.0, mist=0.75, window_light=5.0, grass=((0.030, 0.040, 0.030), (0.050, 0.062, 0.042)),
            lights=[((-0.45, 0.30, 0.62), 0.55, (0.50, 0.66, 1.0), 2)])

MOONLIT_WOOD = replace(NIGHT, sun_at=0.12, reach=45.0, mist=0.3, flames=1.7,
                       haze=[(0.0, (0.17, 0.24, 0.36)), (0.25, (0.085, 0.125, 0.21)), (0.8, (0.030, 0.045, 0.085))],
                       lights=[((0.35, 0.55, 0.62), 1.2, (0.50, 0.66, 1.0), 1)])

# Behind the characters the air is clear: the land has its own strong colours, and the sun comes from the side.
TERRACE_SUNSET = replace(SUNSET, sun_at=0.10, lights=[((-0.55, 0.55, 0.22), 5.0, (1.0, 0.52, 0.26), 1),
                                                      ((0.5, -0.8, 0.7), 0.45, (0.55, 0.55, 1.0), 30)])
CLEAR_AUTUMN = replace(AUTUMN, reach=1000.0, mist=0.15, grass=((0.12, 0.115, 0.022), (0.24, 0.20, 0.045)), needles=(0.20, 0.085, 0.014),
                       haze=[(0.0, (0.95, 0.60, 0.34)), (0.25, (0.44, 0.36, 0.42)), (0.8, (0.20, 0.27, 0.46))], rock=(0.12, 0.10, 0.11),
                       sky=[(0.0, (1.15, 0.66, 0.26)), (0.14, (0.80, 0.50, 0.32)), (0.34, (0.26, 0.36, 0.52)), (0.8, (0.06, 0.16, 0.38))],
                       lights=[((-0.80, -0.30, 0.36), 5.5, (1.0, 0.66, 0.36), 1), ((0.5, -0.8, 0.7), 0.45, (0.70, 0.72, 0.95), 30)])
CLEAR_HARVEST = replace(HARVEST, reach=1500.0, mist=0.0, cloth=(0.70, 0.36, 0.03),
                        sky=[(0.0, (0.70, 0.74, 0.66)), (0.12, (0.34, 0.54, 0.72)), (0.40, (0.10, 0.28, 0.58)), (0.8, (0.04, 0.14, 0.42))],
                        lights=[((-0.75, -0.35, 0.46), 5.0, (1.0, 0.80, 0.52), 1), ((0.5, -0.8, 0.7), 0.4, (0.6, 0.74, 1.0), 30)])
CLEAR_WINTER = replace(WINTER, reach=1300.0, mist=0.1, cloth=(0.03, 0.13, 0.62),
                       sky=[(0.0, (1.00, 0.62, 0.52)), (0.12, (0.56, 0.50, 0.66)), (0.34, (0.14, 0.28, 0.60)), (0.8, (0.04, 0.12, 0.38))],
                       lights=[((-0.80, -0.20, 0.30), 3.6, (1.0, 0.68, 0.50), 1), ((0.5, -0.8, 0.7), 0.5, (0.45, 0.62, 1.0), 30)])


def begin(air):
    kit.empty_scene()
    looks.breathe(air)
    looks.sky()
    for light in air.lights:
        kit.sun(*light)


# ---------------------------------------------------------------- places

SHORE_HOUSES = [(-34, 6, 62, 'cottage'), (-41, -5, 80, 'farmhouse'), (-35.5, 21, 50, 'inn'), (-48, 11, 75, 'cottage'),
                (-37, 36, 40, 'cottage'), (-29, 130, 20, 'mill'), (-58, 1, 85, 'cottage'), (-31.5, 48, 35, 'cottage'),
                (-46, 44, 50, 'farmhouse'), (34, 17, -40, 'cottage'), (43, 22, -15, 'farmhouse'), (28, 31, -60, 'cottage')]
VILLAGE = [(-9.8, 14.5, 28, 'cottage'), (9.8, 19.0, -16, 'farmhouse'), (-6.5, 32.0, 8, 'inn'), (20.5, 12.0, -40, 'cottage'),
           (-22, 26, 30, 'farmhouse'), (13, 36, -10, 'cottage'), (4.6, 9.2, -35, 'market_stall'), (-4.3, 8.2, 15, 'well'),
           (-6.6, 5.4, 60, 'cart'), (6.9, 6.2, 20, 'tub_of_flowers'), (-5.6, 11.2, 0, 'tub_of_flowers'), (2.7, 13.5, 0, 'lantern'),
           (1.35, 4.3, -62, 'NPCs/weaver'), (0.25, 4.9, 48, 'NPCs/porter'), (-2.3, 10.6, 20, 'NPCs/minstrel'),
           (-1.75, 4.0, -38, 'NPCs/hen_keeper'),
           (-2.6, 3.2, 120, 'NPCs/goose'), (-3.3, 3.9, 95, 'NPCs/goose'), (-3.0, 4.8, 70, 'NPCs/goose')]           # x, y, turn, model
FLOWERS = [(-6.2, 9.4, 1.3, 130, 'mallow'), (-8.6, 8.0, 1.2, 110, 'daisy'), (7.2, 13.0, 1.6, 150, 'poppy'),
           (4.2, 13.6, 0.9, 80, 'cornflower'), (2.9, 3.6, 0.7, 80, 'poppy'), (3.8, 2.2, 0.8, 80, 'daisy'),
           (2.6, 1.0, 0.5, 40, 'cornflower'), (-2.4, 1.4, 0.6, 70, 'buttercup'), (-3.6, 0.6, 0.7, 70, 'daisy'),
           (-2.2, 6.6, 0.5, 50, 'buttercup'), (6.4, 3.8, 0.9, 70, 'buttercup'), (-4.9, 2.2, 0.6, 50, 'cornflower'),
           (6.9, 6.2, 0.20, 60, 'mallow', 0.45)]          # x, y, reach, count, kind, in a tub
CAMP = (-2.9, 4.4)                        # where its fire burns; the rest of it is placed from there
CAMPERS = [(-1.62, 0.10, 62, 'minstrel'), (-0.66, 1.32, 22, 'shaman'), (0.62, 1.34, -18, 'warrior'), (2.07, 0.47, -60, 'assassin'),
           (0.96, -0.60, 0, 'dog')]    # x, y, turn, who: see ../models/campers.py
LOGS = [((-1.95, -0.55), (-1.45, 0.75), 0.23), ((-1.25, 1.42), (1.30, 1.50), 0.25), ((1.95, 1.13), (2.35, -0.17), 0.23)]
BAGGAGE = [(-4.5, 4.7, 28, 'tent'), (4.5, 5.2, -30, 'barrels')]


def models(places, land):
    """Things of the game at (x, y, turn, name); nothing lies lower than the water."""
    patterns = {name: kit.model(name if '/' in name else f'Objects/{name}') for name in sorted({name for *_, name in places})}
    for x, y, turn, name in places:
        lowest = min(land(x + aside, y + behind) for aside in (-1.5, 1.5) for behind in (-1.5, 1.5))
        kit.copy_of(patterns[name], (x, y, max(0.0, lowest)), turn)


def lake_valley(air, trees=560, peaks=150.0):
    begin(air)
    lake_and_mountains(peaks)
    castle()
    road_to_castle(valley)
    models(SHORE_HOUSES, valley)
    free = [(x, y, 6.5) for x, y, *_ in SHORE_HOUSES] + [(x, y, 5.5) for x, y in CASTLE_ROAD] + [
        (*CASTLE_HILL, 21), (0, -52, 26), (-38, 12, 15)]
    forest(trees, valley, ((-130, 130), (-42, 165)), free)


def village(air):
    begin(air)
    meadow_with_path()
    grass(5200)
    models(VILLAGE, meadow)
    flowers(FLOWERS)
    broad_trees([(-8.4, 5.6, 1.25), (11.5, 9.0, 1.1), (2.2, 23.5, 1.5), (-15, 19, 1.3), (22, 21, 1.5), (9.5, 25, 1.35),
                 (-27, 14, 1.5)])
    forest(90, meadow, ((-62, 62), (44, 105)), everywhere=True)


def woods(air, clearing=(0, -99), tufts=4200):
    """A path under leafy trees, none of them in the clearing; the wood goes on behind them."""
    begin(air)
    meadow_with_path()
    grass(tufts)
    luck = random.Random(21)
    trees = [(path(y) + side * (luck.uniform(3.6, 5.4) + row * luck.uniform(4.5, 7)), y + luck.uniform(-1.6, 1.6),
              luck.uniform(1.15, 1.9)) for row in range(4) for y in range(2 + row * 2, 62, 5) for side in (-1, 1)]
    broad_trees([tree for tree in trees if math.dist(tree[:2], clearing) > 6])


# ---------------------------------------------------------------- the pictures

def on_terrace(air, exposure, **land):
    """Behind the characters: their feet come to rest at 585 of 720 pixels, their heads at 155."""
    lake_valley(air, **land)
    terrace = Terrace()
    terrace.build()
    kit.camera(terrace.at(0, -5.2, 0.70), terrace.at(0, 0, 0.95), lens=35, sharp_at=5.2)
    return exposure


def login():
    lake_valley(replace(SUNSET, reach=1700.0), peaks=200.0)
    jetty()
    kit.soft_light((-10, -33, 8), (-18, -20, 0.5), 5, 5000, (1.0, 0.66, 0.36))                  # or planks and boat are lost in the water
    models([(23, -7, 60, 'sailing_boat'), (-17.5, -18.5, 75, 'boat')], valley)
    kit.camera((0, -58, 7.5), (-1.0, 40, 17.0), lens=30)        # village and castle beside the board, which hides the middle
    return 0.20


def castle_at_dawn():
    lake_valley(AUTUMN)
    kit.camera((2, -18, 3.5), (44, 66, 23.5), lens=32)
    return -0.1


def winter_lake():
    lake_valley(WINTER, peaks=210.0)
    kit.camera((16, -20, 5.0), (-22, 40, 12.0), lens=30)
    return 0.0


def village_by_day():
    village(DAY)
    kit.camera((0.15, -6.5, 3.15), (0.1, 3.2, 1.75), lens=27)
    return 0.1


def woods_in_autumn():
    woods(GOLDEN_WOOD)
    fallen_leaves(16000)
    kit.camera((0.3, -5.5, 1.9), (1.2, 12, 3.2), lens=28)
    return 0.0


def camp_at_night():
    woods(MOONLIT_WOOD, CAMP, tufts=11000)
    at = lambda x, y: (CAMP[0] + x, CAMP[1] + y)
    ground = meadow(*CAMP)
    for start, end, thick in LOGS:
        log(at(*start), at(*end), thick)
    for x, y, turn, who in CAMPERS:
        kit.copy_of(kit.model(who, os.path.join(kit.RENDERS, 'campers')), (*at(x, y), meadow(*at(x, y))), turn)
    models([(*at(x, y), turn, name) for x, y, turn, name in BAGGAGE], meadow)
    hearth(*CAMP)
    campfire((*CAMP, ground + 0.10), 210, size=1.35)
    sparks((*CAMP, ground + 0.6), 100, 2.4)
    kit.soft_light((*at(0, -2.6), 1.9), (*at(0, 1.2), 1.0), 2.2, 65, (1.0, 0.60, 0.30))        # the fire alone lights chins
    for side in (-1, 1):                                       # the moon on hair and shoulders
        kit.soft_light((*at(side * 3.4, 4.4), 3.2), (*at(side * 0.8, 0.6), 1.0), 1.6, 130, (0.55, 0.70, 1.0))
    tent = BAGGAGE[0]
    kit.light('POINT', (*at(*tent[:2]), ground + 1.0), 28, looks.CANDLE, shadow_soft_size=0.2)
    kit.camera((*at(0, -5.4), 1.85), (*at(0, 0.4), 0.44), lens=36)
    return 1.0


def moonlit_lake():
    lake_valley(NIGHT)
    jetty()
    kit.camera((-6, -46, 3.2), (-22, 10, 7.5), lens=34)
    return 1.2


VIEWS = {                                 # name: (what to build, samples)
    'login': (login, 50),
    'select': (lambda: on_terrace(TERRACE_SUNSET, 0.0, peaks=210.0), 120),
    'vorhana': (lambda: on_terrace(CLEAR_AUTUMN, -0.1, peaks=260.0), 120),
    'kestiv': (lambda: on_terrace(CLEAR_HARVEST, 0.0, trees=120, peaks=60.0), 120),
    'ovrin': (lambda: on_terrace(CLEAR_WINTER, 0.0, trees=380, peaks=210.0), 120),
    'village': (village_by_day, 24),                           # from here on they are seen while the game loads
    'dawn': (castle_at_dawn, 20),
    'winter': (winter_lake, 20),
    'woods': (woods_in_autumn, 40),
    'camp': (camp_at_night, 64),
    'moon': (moonlit_lake, 28),
}

if __name__ == '__main__':
    wanted = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
    draft = 'draft' in wanted
    for name in [word for word in wanted if word != 'draft'] or VIEWS:
        build, samples = VIEWS[name]
        exposure = build()
        width, samples = (640, samples // 2) if draft else (1920, samples)
        kit.render(name, (width, width * 9 // 16), samples, exposure=exposure)
