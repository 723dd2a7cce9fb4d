"""The will-o'-the-wisp: a cold flame with a face."""
import math

import numpy as np

from paints import flat, noise, over, smooth
from pieces import ball, strand, tube
from rig import Bone, Clip, Rig, keyed

BONES = ('hips', 'flame', 'tongue', 'tip')                     # one above the other


class Wisp:
    def __init__(self):
        self.rig = Rig({name: Bone(exported, above, (0, 0, .95 + .18 * i), (0, 0, 1.13 + .18 * i)) for i,
                        (name, exported, above) in enumerate(
            zip(BONES, ('Bip01', 'Flame', 'Tongue', 'Tip'), (None, *BONES)))}, {})

    def pieces(self):
        body = [((0, 0, .74), .010), ((0, 0, .79), .105), ((0, 0, .90), .175), ((0, 0, 1.02), .185), ((0, .01, 1.15), .150),
                ((0, .03, 1.30), .095), ((.02, .05, 1.46), .050), ((.04, .08, 1.62), .003)]
        parts = [tube(body, face, BONES, 14, detail=1.6)]
        for i in range(7):
            x, y = math.cos(i * .898), math.sin(i * .898)
            parts.append(strand((x * .11, y * .11, .86), (x * .25, y * .25, 1.03), (x * .20, y * .20 + .03, 1.30 + .06 * (i % 3)),
                                .058, fire,
                                BONES[:3], .6, 5, 6))
        sparks = (((.30, -.10, .82), .022), ((-.27, .12, 1.36), .018), ((-.33, -.06, .98), .014), ((.24, .16, 1.48), .012))
        return parts + [ball(place, radius, fire, ['flame'], 6) for place, radius in sparks]

    def pose(self, y, z, *turns):
        return self.rig.pose((0, y, z), dict(zip(BONES, turns)))

    def floating(self, length, height, lean, rate):
        """Each part of it follows the one below a little later."""
        def pose(t):
            wave = lambda late: math.sin(2 * math.pi * t - late)
            return self.rig.pose((.03 * wave(1), 0, height + .06 * wave(0)), {
                'hips': (lean, 4 * wave(.6), 12 * wave(0)), 'flame': (lean * -.5 + 5 * wave(.8), 6 * wave(.2), 0),
                'tongue': (lean * -.6 + 9 * wave(1.4), 11 * wave(1), 0), 'tip': (lean * -.6 + 14 * wave(2), 16 * wave(1.8), 0)})
        return Clip(length, pose, rate)

    def clips(self):
        wait = self.floating(2.2, 0, 0, 10)
        rest = wait.pose(0)
        swollen = self.pose(.14, .16, (-20, 0, 0), (10, 0, 0), (20, 0, 0), (30, 0, 0))
        dash = self.pose(-.50, -.10, (58, 0, 0), (-12, 0, 0), (-24, 0, 0), (-34, 0, 0))
        flinch = self.pose(.20, .04, (-30, 8, 0), (24, 0, 0), (30, 0, 0), (30, 0, 0))
        gone = self.pose(0, -.86, (0, 0, 160), (50, 0, 0), (70, 0, 0), (70, 0, 0))
        return {
            'wait': wait, 'walk': self.floating(1.2, 0, 16, 12), 'run': self.floating(.8, -.05, 36, 14),
            'attack': keyed((0, rest), (.30, swollen, 'settle'), (.44, dash, 'strike'), (.55, dash, 'even'), (.90, rest), rate=16),
            'front_damage': keyed((0, rest), (.10, flinch, 'settle'), (.45, rest), rate=14),
            'dead': keyed((0, rest), (.12, flinch, 'settle'), (.80, gone, 'strike'), (1.2, gone, 'even'), rate=14),
        }


# ---------------------------------------------------------------- paints

def fire(c):
    """White below and blue above; no shade falls on it."""
    c.unshaded[:] = 1
    heat = smooth(1.55, .90, c.z + .12 * noise(c.place, 9, 2))
    return over(over(flat((.14, .42, .78), c), heat, (.45, .88, .95)), smooth(.72, .95, heat), (.95, 1.0, .92))


def face(c):
    colour = fire(c)
    for x, z, wide, high in ((-.062, 1.042, .030, .042), (.062, 1.042, .030, .042), (0, .935, .032, .020)):
        colour = over(colour, smooth(1, .7, np.hypot((c.x - x) / wide, (c.z - z) / high)) * (c.y < 0), (.05, .12, .25))
    return colour
