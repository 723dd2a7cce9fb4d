"""What lives on the moor and fits no common table: the toad, the lurker in the reeds, the spider and the will-o'-the-wisp."""
import math

import numpy as np

from beasts import Beast, fur
from paints import flat, lighter, noise, over, plain, smooth
from pieces import both, ended, strand, tube
from rig import Bone, Clip, Limb, Reach, Rig, keyed


# ---------------------------------------------------------------- the toad and the lurker: short legs, broad heads

def hide(back, belly, warts):
    """Wet skin with warts."""
    def make(beast):
        def paint(c):
            bumps = smooth(.60, .72, noise(c.place, 15, 4))
            colour = flat(back, c) * (.80 + .34 * noise(c.place, 9, 2))[..., None]
            colour = over(colour, .9 * smooth(.05, -.5, c.normal[..., 2]), belly)
            colour = over(colour, .75 * bumps * smooth(-.1, .4, c.normal[..., 2]), warts)
            return over(colour, .35 * smooth(.75, .98, c.normal[..., 2]), lighter(back, .6))
        return paint
    return make, None, back


def ball(middle, radius, paint, bones, sides=8, squash=1.0):
    steps = np.linspace(-90, 90, 7)
    return tube([(np.add(middle, (0, 0, radius * squash * math.sin(math.radians(a)))), max(1e-4, radius * math.cos(math.radians(a)))) for a in steps], paint, bones, sides)


def bulging_eyes(x, y, z, size, colour):
    def paint(c):
        place = np.hypot((c.y - y + size * .55) / size, (c.z - z) / size)
        colours = over(flat(colour, c), smooth(.50, .38, abs(c.z - z) / size * 1.6 + .25 * place), (.06, .05, .05))
        c.unshaded[:] = .6
        return colours
    return lambda beast, coat: both([ball((x, y, z - size * .25), size * 1.25, coat, ['head']), ball((x * 1.12, y - size * .30, z + size * .12), size, paint, ['head'])])


TOAD = Beast(
    body=[(.36, .20, .05, .04), (.33, .21, .16, .10), (.24, .24, .235, .165), (.10, .27, .265, .205), (-.04, .29, .265, .215), (-.16, .30, .245, .195), (-.25, .31, .215, .165), (-.31, .32, .185, .135)],
    head=[(-.24, .335, .200, .130), (-.31, .345, .205, .118), (-.37, .340, .190, .100), (-.43, .325, .160, .078), (-.48, .310, .110, .052), (-.505, .305, .050, .026)],
    jaw=[(-.28, .245, .180, .060), (-.37, .240, .165, .045), (-.45, .250, .110, .030), (-.48, .255, .050, .014)],
    front=(.22, (-.16, .24), (-.10, .15), (-.19, .07), (-.24, .01)), hind=(.24, (.20, .20), (.02, .16), (.22, .07), (.12, .01)),
    thick=((.062, .050, .040, .034, .030), (.100, .080, .055, .042, .034)), tail=[(.30, .20, .03), (.35, .19, .02), (.37, .18, .004)], paw=(.060, .17),
    paint=hide((.40, .46, .24), (.82, .80, .58), (.60, .58, .28)), ears=(.10, -.27, .40, .02, .02),
    extras=bulging_eyes(.125, -.335, .445, .050, (.88, .62, .18)), size=1.25, gait={'walk': (.9, .55), 'run': (.55, 1.1)})


def reeds(beast, coat):
    """Grow on its back, so that nobody sees it coming."""
    green, brown = plain((.46, .54, .26), .4), plain((.42, .27, .16))
    luck, parts = np.random.RandomState(4), []
    for i in range(15):
        y, x = -.45 + .085 * i, luck.uniform(-.10, .10)
        high = luck.uniform(.20, .42)
        lean = luck.uniform(-.06, .10)
        parts.append(strand((x, y, .42), (x * 1.3, y + lean * .4, .46 + high * .6), (x * 1.8, y + lean + .08, .46 + high), .020, green, ('spine', 'hips', 'chest'), .3, 4, 4, front=(1, 0, 0)))
        if i % 4 == 1:
            parts.append(tube(ended([((x, y, .44 + high * .9), .014), ((x, y + .01, .52 + high * .9), .014)]), brown, ('spine', 'hips'), 6))
    teeth = [tube([((.050 - .012 * i, -.86 - .10 * i, .345), .009), ((.050 - .012 * i, -.86 - .10 * i, .305), .001)], plain((.92, .88, .74)), ['head'], 4) for i in range(4)]
    return parts + both(teeth)


LURKER = Beast(
    body=[(.56, .30, .05, .05), (.50, .30, .125, .105), (.36, .31, .185, .145), (.14, .32, .215, .160), (-.10, .33, .220, .165), (-.30, .34, .200, .150), (-.46, .35, .165, .130), (-.58, .36, .135, .115), (-.66, .37, .120, .105)],
    head=[(-.60, .385, .125, .105), (-.68, .390, .140, .100), (-.77, .385, .130, .085), (-.86, .370, .095, .062), (-1.00, .355, .075, .044), (-1.14, .350, .068, .040), (-1.20, .348, .040, .026)],
    jaw=[(-.68, .320, .115, .040), (-.84, .315, .080, .028), (-1.02, .318, .064, .020), (-1.15, .322, .045, .012)],
    front=(.215, (-.34, .30), (-.26, .19), (-.33, .08), (-.38, .01)), hind=(.215, (.30, .28), (.18, .18), (.32, .08), (.24, .01)),
    thick=((.075, .060, .046, .038, .034), (.095, .075, .052, .040, .034)), tail=[(.44, .30, .12), (.70, .27, .095), (.98, .20, .065), (1.25, .13, .038), (1.48, .10, .004)], paw=(.060, .16),
    paint=hide((.34, .38, .24), (.68, .66, .48), (.24, .26, .16)), ears=(.10, -.66, .45, .02, .02), extras=lambda b, coat: reeds(b, coat) + bulging_eyes(.080, -.735, .470, .028, (.92, .72, .20))(b, coat),
    size=1.15, gait={'walk': (1.1, .9), 'run': (.50, 1.5)})


# ---------------------------------------------------------------- the spider

class Spider:
    size = 1.0
    ANGLES = (62, 22, -22, -60)           # of the four legs on each side; 0 is straight aside

    def __init__(self):
        bones = {'hips': Bone('Bip01', None, (0, 0, .42), (0, -.2, .42)), 'abdomen': Bone('Abdomen', 'hips', (0, .12, .44), (0, .6, .55)),
                 'head': Bone('Bip01 Head', 'hips', (0, -.16, .42), (0, -.34, .40))}
        limbs = {}
        for side, s in (('_l', 1), ('_r', -1)):
            for i, angle in enumerate(self.ANGLES):
                way = np.array((s * math.cos(math.radians(angle)), -math.sin(math.radians(angle)), 0))
                root, knee, ankle, tip = ((0, -.02, .42) + way * .13, (0, -.02, .78) + way * .42, (0, -.02, .34) + way * .78, (0, -.02, .0) + way * .92)
                names = [f'{part}{i}{side}' for part in ('thigh', 'shin', 'foot')]
                for name, above, start, end in zip(names, ('hips', *names), (root, knee, ankle), (knee, ankle, tip)):
                    bones[name] = Bone(name, above, tuple(start), tuple(end))
                limbs[f'leg{i}{side}'] = Limb(*names, (0, 0, 1))
        self.rig = Rig(bones, limbs)

    def pieces(self):
        def coat(c):
            hairs = noise(c.place * (2, 1, 2), 34, 3)
            colour = flat((.27, .22, .22), c) * (.70 + .65 * hairs)[..., None]
            mark = smooth(.075, .05, abs(c.x) + .05 * np.sin(c.y * 24)) * (c.y > .18) * smooth(.2, .6, c.normal[..., 2])
            return over(colour, mark, (.80, .46, .18))

        def leg(c):
            bands = smooth(.2, .6, np.sin(c.along * 40))
            return over(coat(c), .7 * bands, (.55, .42, .30))
        lengthwise = dict(front=(0, 0, 1))
        parts = [tube(ended([((0, .14, .44), .07, .06), ((0, .22, .48), .20, .17), ((0, .38, .53), .275, .245), ((0, .55, .53), .245, .225), ((0, .68, .48), .13, .12), ((0, .74, .44), .03, .03)]), coat, ['abdomen'], 14, **lengthwise),
                 tube(ended([((0, .16, .43), .07, .06), ((0, .08, .43), .15, .095), ((0, -.08, .43), .175, .105), ((0, -.20, .42), .14, .10), ((0, -.30, .405), .085, .070)]), coat, ['hips', 'head'], 12, **lengthwise)]
        eye = lambda c: (c.unshaded.__setitem__(slice(None), .8), over(flat((.75, .12, .08), c), smooth(.4, .9, c.normal[..., 2]), (1, .75, .6)))[1]
        sided = [ball((x, y, z), r, eye, ['head'], 6) for x, y, z, r in ((.030, -.315, .455, .022), (.075, -.285, .470, .016), (.028, -.290, .495, .014), (.105, -.235, .470, .012))]
        sided.append(tube([((.040, -.31, .40), .034), ((.048, -.36, .35), .026), ((.034, -.385, .27), .003)], plain((.14, .10, .10)), ['head'], 6))
        for i in range(4):
            root, knee, ankle = (np.array(self.rig.bones[f'{part}{i}_l'].start) for part in ('thigh', 'shin', 'foot'))
            tip = np.array(self.rig.bones[f'foot{i}_l'].end)
            path = [(root, .034), (root * .5 + knee * .5 + (0, 0, .03), .042), (knee, .034), (knee * .45 + ankle * .55, .030), (ankle, .022), (tip, .006)]
            sided.append(tube(path, leg, [f'{part}{i}_l' for part in ('thigh', 'shin', 'foot')], 6))
        return parts + both(sided)

    def pose(self, offset=(0, 0, 0), steps=None, **turns):
        """steps = {'leg0_l': (forward, up)}"""
        reach = []
        for limb in self.rig.limbs:
            foot = self.rig.limbs[limb].last
            place = np.array(self.rig.bones[foot].start)
            forward, up = (steps or {}).get(limb, (0, 0))
            reach.append(Reach(limb, tuple(place + (0, -forward, up)), (0, 0, 0), bends=tuple(place * (.4, .4, 0) + (0, 0, 1.2))))
        return self.rig.pose(offset, turns, reach)

    def gait(self, length, stride):
        def pose(t):
            steps = {}
            for limb in self.rig.limbs:
                u = (t + .5 * ((int(limb[3]) + (limb[-1] == 'l')) % 2)) % 1
                steps[limb] = (stride * (.5 - u / .6), 0) if u < .6 else (stride * ((u - .6) / .4 - .5), .14 * math.sin(math.pi * (u - .6) / .4))
            return self.pose((0, 0, .012 * math.sin(4 * math.pi * t)), steps, abdomen=(3 * math.sin(4 * math.pi * t), 0, 4 * math.sin(2 * math.pi * t)))
        return Clip(length, pose, 16)

    def clips(self):
        rest = self.pose()
        wait = Clip(2.6, lambda t: self.pose((0, 0, -.015 + .012 * math.sin(2 * math.pi * t)), {'leg0_l': (.03 * max(0, math.sin(4 * math.pi * t)), .05 * max(0, math.sin(4 * math.pi * t)))},
                                             abdomen=(4 * math.sin(2 * math.pi * t), 0, 0), head=(3 * math.sin(2 * math.pi * t + 1), 0, 0)), 8)
        up = self.pose((0, .12, .10), {'leg0_l': (.10, .55), 'leg0_r': (.10, .55), 'leg1_l': (.05, .25), 'leg1_r': (.05, .25)}, hips=(-28, 0, 0), abdomen=(18, 0, 0))
        strike = self.pose((0, -.26, -.10), {'leg0_l': (.30, 0), 'leg0_r': (.30, 0)}, hips=(14, 0, 0), head=(10, 0, 0), abdomen=(-14, 0, 0))
        flinch = self.pose((0, .16, -.12), hips=(-10, 0, 6), abdomen=(16, 0, 0))
        curled = {limb: (np.sign(self.rig.bones[self.rig.limbs[limb].last].start[1]) * .30, .30) for limb in self.rig.limbs}
        dead = self.pose((0, 0, -.20), curled, hips=(0, 172, 0), abdomen=(10, 0, 0))
        dead |= {name: turn for name, turn in self.pose((0, 0, 0), {limb: (0, .50) for limb in self.rig.limbs}).items() if name not in ('offset', 'hips', 'abdomen')}
        return {'wait': wait, 'walk': self.gait(.8, .26), 'run': self.gait(.40, .42), 'attack': keyed((0, rest), (.28, up, 'settle'), (.42, strike, 'strike'), (.56, strike, 'even'), (.90, rest), rate=18),
                'front_damage': keyed((0, rest), (.09, flinch, 'settle'), (.45, rest), rate=16),
                'dead': keyed((0, rest), (.12, flinch, 'settle'), (.60, dead, 'strike'), (1.2, dead, 'even'), rate=18)}


# ---------------------------------------------------------------- the will-o'-the-wisp

class Wisp:
    size = 1.0

    def __init__(self):
        names = ('hips', 'flame', 'tongue', 'tip')
        self.rig = Rig({name: Bone('Bip01' if name == 'hips' else name.title(), names[i - 1] if i else None, (0, 0, .95 + .18 * i), (0, 0, 1.13 + .18 * i)) for i, name in enumerate(names)}, {})

    def pieces(self):
        def fire(c):
            c.unshaded[:] = 1
            heat = smooth(1.55, .90, c.z + .12 * noise(c.place, 9, 2))
            colour = over(flat((.14, .42, .78), c), heat, (.45, .88, .95))
            return over(colour, smooth(.72, .95, heat), (.95, 1.0, .92))

        def face(c):
            colour = fire(c)
            for x in (-.062, .062):
                colour = over(colour, smooth(1, .7, np.hypot((c.x - x) / .030, (c.z - 1.03 - .2 * abs(x)) / .042)) * (c.y < 0), (.05, .12, .25))
            return over(colour, smooth(1, .7, np.hypot(c.x / .032, (c.z - .935) / .020)) * (c.y < 0), (.05, .12, .25))
        body = [((0, 0, .74), .010), ((0, 0, .79), .105), ((0, 0, .90), .175), ((0, 0, 1.02), .185), ((0, .01, 1.15), .150), ((0, .03, 1.30), .095), ((.02, .05, 1.46), .050), ((.04, .08, 1.62), .003)]
        parts = [tube(body, face, ['hips', 'flame', 'tongue', 'tip'], 14, detail=1.6)]
        for i in range(7):
            angle = i * .898
            c, s = math.cos(angle), math.sin(angle)
            parts.append(strand((c * .11, s * .11, .86), (c * .25, s * .25, 1.03), (c * .20, s * .20 + .03, 1.30 + .06 * (i % 3)), .058, fire, ('hips', 'flame', 'tongue'), .6, 5, 6))
        for x, y, z, r in ((.30, -.10, .82, .022), (-.27, .12, 1.36, .018), (-.33, -.06, .98, .014), (.24, .16, 1.48, .012)):
            parts.append(ball((x, y, z), r, fire, ['flame'], 6))
        return parts

    def clips(self):
        def floating(height, lean, turns=0.0):
            def pose(t):
                wave = lambda late: math.sin(2 * math.pi * t - late)
                return self.rig.pose((.03 * wave(1), 0, height + .06 * wave(0)), {'hips': (lean, 4 * wave(.6), 12 * wave(0)), 'flame': (-lean * .5 + 5 * wave(.8), 6 * wave(.2), 0),
                                                                                'tongue': (-lean * .6 + 9 * wave(1.4), 11 * wave(1), 0), 'tip': (-lean * .6 + 14 * wave(2), 16 * wave(1.8), 0)})
            return pose
        rest = floating(0, 0)(0)
        shape = lambda y, z, *turns: self.rig.pose((0, y, z), dict(zip(('hips', 'flame', 'tongue', 'tip'), turns)))
        swell = shape(.14, .16, (-20, 0, 0), (10, 0, 0), (20, 0, 0), (30, 0, 0))
        dash = shape(-.50, -.10, (58, 0, 0), (-12, 0, 0), (-24, 0, 0), (-34, 0, 0))
        flinch = shape(.20, .04, (-30, 8, 0), (24, 0, 0), (30, 0, 0), (30, 0, 0))
        out = shape(0, -.86, (0, 0, 160), (50, 0, 0), (70, 0, 0), (70, 0, 0))
        return {'wait': Clip(2.2, floating(0, 0), 10), 'walk': Clip(1.2, floating(0, 16), 12), 'run': Clip(.8, floating(-.05, 36), 14),
                'attack': keyed((0, rest), (.30, swell, 'settle'), (.44, dash, 'strike'), (.55, dash, 'even'), (.90, rest), rate=16),
                'front_damage': keyed((0, rest), (.10, flinch, 'settle'), (.45, rest), rate=14), 'dead': keyed((0, rest), (.12, flinch, 'settle'), (.80, out, 'strike'), (1.2, out, 'even'), rate=14)}
