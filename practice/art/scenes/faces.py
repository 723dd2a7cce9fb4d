"""Renders the portraits: a man and a woman of each class, and the wolfman.

    blender --background --python faces.py -- [draft] [warrior_m ...]

Everybody looks towards -y, a little aside; sizes are in metres from the middle of the neck. To build/art/faces."""
import math
import os
import sys
from dataclasses import dataclass

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))

import kit                                                     # noqa: E402
import looks                                                   # noqa: E402
from forge import body, curve, drawn, hoop, turn_all, turned             # noqa: E402
from kit import Vector                                         # noqa: E402
from looks import Air, shining                                 # noqa: E402
from things import BLACK, DARK_STEEL, GOLD, LINEN, RUBY, SILVER, STEEL    # noqa: E402

# The skull from the chin up: (height, half width, how far the face stands out, the back of the head)
SKULL = [(.056, .024, .070, -.010), (.066, .044, .095, .020), (.090, .059, .100, .050), (.116, .068, .097, .070),
         (.140, .074, .095, .086), (.164, .077, .093, .096), (.190, .080, .090, .102), (.215, .082, .094, .106),
         (.245, .082, .094, .106), (.282, .072, .078, .094), (.306, .050, .048, .068), (.318, .020, .018, .033)]


@dataclass
class Person:
    skin: tuple
    hair: tuple
    eyes: tuple
    dress: callable                       # what is worn below the chin and on the head
    woman: bool = False
    cut: str = 'short'                    # of the hair: short, long, or hooded when little of it shows
    beard: bool = False


def on_head(height, angle, grow=0.0, jaw=1.0):
    """A point of the skull's surface, or so far above it; angle 270 is the nose."""
    i = next((k for k in range(len(SKULL) - 2) if SKULL[k + 1][0] > height), len(SKULL) - 2)
    low, high = SKULL[i], SKULL[i + 1]
    t = max(0.0, min(1.0, (height - low[0]) / (high[0] - low[0])))
    wide, front, back = (low[k] + (high[k] - low[k]) * t for k in (1, 2, 3))
    wide *= jaw if height < .15 else 1
    c, s = math.cos(math.radians(angle)), math.sin(math.radians(angle))
    c, s = math.copysign(abs(c) ** .88, c), math.copysign(abs(s) ** .88, s)
    return Vector((c * (wide + grow), s * ((front if s < 0 else back) + grow), height))


def face(who):
    """Few, large features: they are read at forty pixels."""
    skin = shining(who.skin, 0, .5)
    jaw = .90 if who.woman else 1.03
    body([[on_head(row[0], 360 * i / 20, jaw=jaw) for i in range(20)] for row in SKULL], skin, finer=2)
    neck = .046 if who.woman else .058
    drawn([((0, .014, -.10), neck * 1.25), ((0, .014, .0), neck), ((0, .010, .09), neck)], skin, 20)
    nose = .8 if who.woman else 1.0
    drawn([((0, -.084, .192), .010), ((0, -.100, .165), .011 * nose), ((0, -.113, .142), .015 * nose),
           ((0, -.104, .130), .012 * nose)], skin, finer=1)
    white, iris = shining((.80, .78, .74), 0, .2), shining(who.eyes, 0, .1, .15)
    hair = shining(tuple(c * .6 for c in who.hair), 0, .6)
    for side in (-1, 1):
        turned([(.001, -.012), (.012, -.007), (.0165, 0), (.012, .007), (.001, .012)], white, 20, at=(side * .033, -.078, .186))
        turned([(.001, -.0095), (.0080, -.005), (.0098, 0), (.0080, .005), (.001, .0095)], iris, 20,
               at=(side * .0325, -.0865, .186))
        turned([(.001, -.005), (.0050, 0), (.001, .005)], BLACK, 16, at=(side * .0325, -.0938, .186))
        lid = .0042 if who.woman else .0030
        drawn(curve((side * .014, -.091, .191), (side * .034, -.100, .2025), (side * .055, -.078, .192), lid, lid * .7), BLACK, 8)
        drawn(curve((side * .013, -.094, .210), (side * .036, -.102, .222 if who.woman else .217), (side * .061, -.074, .209),
                    .0042 if who.woman else .0065, .002), hair, 8)
        drawn([((side * .080, .012, .160), .008), ((side * .088, .018, .182), .017), ((side * .088, .022, .200), .012)], skin,
              flat=.5, finer=1)
    lips = shining(tuple(a * b for a, b in zip(who.skin, (1.0, .40, .42) if who.woman else (.82, .60, .56))), 0, .4)
    wide = .021 if who.woman else .024
    drawn(curve((-wide, -.092, .1085), (0, -.109, .104), (wide, -.092, .1085), .0048, .0048), lips, 10)
    drawn(curve((-wide * .7, -.093, .103), (0, -.108, .097), (wide * .7, -.093, .103), .0046 if who.woman else .003, .003),
          lips, 10)


def lock(start, middle, end, thick, look):
    """A strand that is thin where it grows, full in the middle and pointed at its end."""
    path = curve(start, middle, end, 1, 0)
    drawn([(point, max(.002, thick * math.sin(math.pi * min(1, .18 + .84 * i / (len(path) - 1)))))
           for i, (point, _) in enumerate(path)], look, 10, flat=.6)


def hair(who):
    """A closed shell that dips under the skin at the hairline, and strands over it."""
    look = shining(who.hair, 0, .42)
    rings = []
    for height in (.085, .115, .15, .185, .215, .240, .262, .285, .306, .318):
        row = []
        for i in range(24):
            front = -math.sin(math.radians(15 * i))            # 1 at the forehead, -1 at the back
            line = .262 if front > .45 else .165 if front > -.05 else .085
            row.append(on_head(height, 15 * i, .020 if height > line else -.02) + Vector((0, 0, .020 * (height > .27))))
        rings.append(row)
    body(rings, look, finer=1)
    for k in range(9):                                         # swept to one side
        x = -.074 + .0185 * k
        lock((x * .35 + .026, -.020, .336), (x * 1.15 + .006, -.132, .335),
             (x * 1.28 - .006, -.106 + abs(x) * .55, .232 + .005 * (k % 3)), .019, look)
    if who.cut == 'hooded':
        return
    falls = .17 if who.cut == 'long' else 0
    for side in (-1, 1):
        for depth, low in ((-.056, .165), (-.024, .130), (.012, .105), (.050, .095)):
            lock((side * .030, depth * .5, .335), (side * .138, depth, .280),
                 (side * (.104 if falls else .090), depth, low - falls), .032, look)
    for k in range(7):
        a = math.radians(20 + 140 * k / 6)
        x, y = math.cos(a), math.sin(a)
        lock((x * .03, y * .04, .330), (x * .14, y * .17, .24), (x * .11, y * .12, .08 - falls), .044, look)


def beard(who):
    rings = [[on_head(height, a, grow) + Vector((0, 0, drop)) for a in range(195, 346, 10)]
             for height, grow, drop in ((.125, -.004, 0), (.112, .007, 0), (.088, .011, 0), (.066, .012, -.006),
                                        (.057, .004, -.016), (.057, -.02, -.014))]
    body(rings, shining(tuple(c * .8 for c in who.hair), 0, .7), closed=False, finer=2)
    for side in (-1, 1):
        lock((0, -.108, .1175), (side * .020, -.108, .119), (side * .036, -.088, .100), .0065,
             shining(tuple(c * .8 for c in who.hair), 0, .7))


# ---------------------------------------------------------------- what the classes wear

def shoulders(cloth, wide=.20):
    turned([(wide * 1.15, -.34), (wide * 1.10, -.14), (wide * .92, -.075), (.10, -.030), (.07, -.010)], cloth, flat=.62,
           at=(0, .02, 0))


def plate(cloth, metal, trim):
    def wear():
        shoulders(cloth)
        turned([(.19, -.30), (.185, -.12), (.13, -.065), (.10, -.055)], metal, flat=.70, at=(0, .008, 0))
        turned([(.105, -.065), (.098, -.02), (.088, .028), (.094, .034), (.082, .034)], metal, flat=.95, at=(0, .014, 0))
        hoop(.092, .006, trim, at=(0, .014, .034))
        for side in (-1, 1):
            for lower in range(2):
                turned([(.105, -.05), (.112, -.035), (.095, .02), (.055, .05), (.002, .062)], metal,
                       at=(side * (.205 + .02 * lower), .02, -.085 - .05 * lower), lean=(0, side * 30, 0))
            hoop(.110, .007, trim, at=(side * .222, .02, -.118), lean=(0, side * 30, 0))
    return wear


def hood(cloth, scarf):
    """Open in front, with a hem that stands off the face."""
    def wear():
        shoulders(cloth)
        rows = [[on_head(height, a, grow) + Vector((0, 0, lift)) for a in range(-52, 233, 12)]
                for height, grow, lift in ((.02, .055, -.02), (.07, .050, 0), (.13, .048, 0), (.19, .046, 0),
                                           (.24, .048, .012), (.28, .050, .032), (.306, .038, .050), (.318, .004, .058))]
        body(rows, cloth, closed=False, finer=2, loop=False)
        hem = [row[-1] for row in rows[1:]] + [row[0] for row in rows[:0:-1]]
        drawn([(point, .013) for point in hem], cloth, finer=1)
        for height, wide in ((-.035, .115), (-.002, .104), (.028, .094)):
            hoop(wide, .024, scarf, at=(0, .012, height), lean=(6 - height * 200, 0, 0))
    return wear


def high_collar(cloth, trim, stone, metal):
    def wear():
        shoulders(cloth)
        turned([(.13, -.09), (.108, -.05), (.106, .00), (.122, .062), (.114, .062), (.095, .0)], cloth, at=(0, .018, 0))
        hoop(.119, .006, trim, at=(0, .018, .062))
        for side in (-1, 1):
            turned([(.11, -.05), (.118, -.03), (.08, .035), (.02, .085), (.002, .13)], metal, at=(side * .205, .02, -.10),
                   lean=(0, side * 34, 0))
        circlet = [on_head(.244 - .010 * (math.sin(math.radians(a)) < -.9), a, .034) for a in range(0, 361, 12)]
        drawn([(p, .0055) for p in circlet], trim)
        turned([(.001, -.017), (.012, 0), (.001, .017)], stone, 8, at=(0, -.138, .236), edge=10)
    return wear


def mantle(cloth, cape, flower):
    def wear():
        shoulders(cloth)
        turned([(.245, -.32), (.24, -.16), (.185, -.085), (.115, -.035), (.085, -.005), (.075, .002)], cape, flat=.68,
               at=(0, .018, 0))
        drawn(curve((-.10, -.06, -.04), (0, -.21, -.16), (.10, -.06, -.04), .007, .007), GOLD)
        band = [on_head(.250, a, .036) for a in range(0, 361, 12)]
        drawn([(p, .0075) for p in band], cape, flat=.6)
        for i in range(6):
            a = math.tau * i / 6
            turned([(.001, -.012), (.013, 0), (.001, .012)], flower, 12,
                   at=(.092 + .016 * math.cos(a), -.092, .252 + .016 * math.sin(a)))
        turned([(.001, -.009), (.010, 0), (.001, .009)], GOLD, 12, at=(.094, -.104, .252))
    return wear


WINE, NIGHT, VIOLET, CLAY = (shining(c, 0, .7) for c in ((.30, .028, .024), (.105, .090, .125), (.050, .045, .12),
                                                         (.28, .045, .035)))
SAGE, ROSE = shining((.045, .17, .085), 0, .7), shining((.75, .16, .20), 0, .5)
PALE, FAIR, TAN = (.72, .50, .38), (.66, .41, .28), (.47, .26, .155)
BROWN, BLACK_HAIR, ASH, COPPER, WHEAT = (.085, .040, .018), (.012, .010, .014), (.42, .40, .40), (.26, .070, .022), (.46, .27, .10)
BLUE_EYES, GREEN_EYES, DARK_EYES, RED_EYES = (.05, .16, .30), (.06, .22, .10), (.06, .030, .015), (.36, .05, .03)

PEOPLE = {
    'warrior_m': Person(FAIR, BROWN, BLUE_EYES, plate(WINE, STEEL, GOLD), beard=True),
    'warrior_w': Person(FAIR, WHEAT, BLUE_EYES, plate(WINE, STEEL, GOLD), woman=True, cut='long'),
    'assassin_m': Person(TAN, BLACK_HAIR, DARK_EYES, hood(NIGHT, CLAY), cut='hooded'),
    'assassin_w': Person(PALE, BLACK_HAIR, GREEN_EYES, hood(NIGHT, CLAY), woman=True, cut='hooded'),
    'sura_m': Person(PALE, ASH, RED_EYES, high_collar(VIOLET, SILVER, RUBY, DARK_STEEL), cut='long'),
    'sura_w': Person(PALE, BLACK_HAIR, RED_EYES, high_collar(VIOLET, SILVER, RUBY, DARK_STEEL), woman=True, cut='long'),
    'shaman_m': Person(TAN, BROWN, GREEN_EYES, mantle(LINEN, SAGE, LINEN), cut='long'),
    'shaman_w': Person(FAIR, COPPER, GREEN_EYES, mantle(LINEN, SAGE, ROSE), woman=True, cut='long'),
}


def wolfman():
    fur, dark, amber = shining((.15, .13, .13), 0, .8), shining((.045, .038, .042), 0, .6), shining((.85, .42, .04), 0, .1, .5)
    shoulders(shining((.12, .05, .025), 0, .6))
    body([[on_head(row[0], 360 * i / 20, .012) for i in range(20)] for row in SKULL], fur, finer=2)
    drawn([((0, -.04, .155), .075), ((0, -.11, .136), .056), ((0, -.180, .120), .042), ((0, -.225, .116), .032),
           ((0, -.245, .116), .014)], fur, 18, finer=1)
    turned([(.001, -.012), (.017, 0), (.001, .013)], dark, at=(0, -.246, .134))
    drawn(curve((-.046, -.12, .100), (0, -.36, .080), (.046, -.12, .100), .005, .005), dark)
    for side in (-1, 1):
        drawn(curve((side * .050, .01, .29), (side * .085, .0, .36), (side * .092, -.01, .43), .040, .002), fur, flat=.5)
        turned([(.001, -.010), (.015, 0), (.001, .010)], amber, at=(side * .036, -.100, .196))
        turned([(.001, -.006), (.005, 0), (.001, .006)], BLACK, at=(side * .035, -.114, .196))
        drawn(curve((side * .010, -.106, .204), (side * .036, -.122, .222), (side * .066, -.080, .222), .011, .006), dark)
        for k in range(4):
            lock((side * .04, .02, .18 - .03 * k), (side * .125, -.03, .17 - .03 * k), (side * .135, -.05, .10 - .045 * k),
                 .034, fur)


def photograph(name, draft):
    kit.empty_scene()
    looks.breathe(Air(haze=[], sky=[(0.0, (0.30, 0.22, 0.18)), (0.5, (0.06, 0.07, 0.10))],
                      clouds=[(0.0, (0.4, 0.3, 0.25)), (1.0, (0.1, 0.1, 0.2))]))
    looks.sky(0.9)
    if name == 'wolfman_m':
        wolfman()
    else:
        who = PEOPLE[name]
        face(who)
        hair(who)
        if who.beard:
            beard(who)
        who.dress()
    turn_all(-22)
    kit.soft_light((-0.9, -1.5, 1.0), (0, 0, .15), 0.7, 26, (1.0, 0.88, 0.74))
    kit.soft_light((1.2, 0.7, 0.5), (0, 0, .15), 0.5, 30, looks.CANDLE)
    kit.soft_light((1.0, -1.4, 0.0), (0, 0, .15), 1.0, 5, (0.55, 0.65, 1.0))
    kit.camera((0, -2.2, 0.20), (0, 0, 0.155), lens=168)
    kit.render(f'faces/{name}', (96, 96) if draft else (256, 256), 16 if draft else 72, transparent=True, exposure=0.1)


if __name__ == '__main__':
    wanted = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
    for name in [word for word in wanted if word != 'draft'] or [*PEOPLE, 'wolfman_m']:
        photograph(name, 'draft' in wanted)
