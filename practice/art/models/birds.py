"""Hens and geese, which go about a village. Measures are in metres; they look along -y."""
import math
from dataclasses import dataclass

import numpy as np

from beasts import LENGTHWISE
from paints import flat, noise, over, plain, smooth
from pieces import ball, both, ended, strand, tube
from rig import Bone, Clip, Limb, Reach, Rig


LEG = ((.045, .01, .20), (.048, .03, .115), (.048, .005, .018), (.048, -.03, .012))     # its joints, from the hip to the toe


@dataclass(frozen=True)
class Bird:
    back: tuple                           # colours of the feathers
    breast: tuple
    tail: tuple
    bill: tuple
    comb: tuple = None
    neck: float = .13                     # how long it is
    size: float = 1.0


HEN = Bird(back=(.62, .34, .18), breast=(.80, .56, .32), tail=(.26, .17, .14), bill=(.88, .66, .28), comb=(.82, .16, .13),
           neck=.062, size=1.10)
GOOSE = Bird(back=(.90, .89, .85), breast=(.97, .96, .93), tail=(.80, .80, .78), bill=(.93, .55, .16), neck=.27, size=1.35)


class BirdMoves:
    """Its bones, pieces and clips."""

    def __init__(self, bird):
        self.bird = bird
        crown = .33 + bird.neck
        bones = {
            'hips': Bone('Bip01', None, (0, .03, .24), (0, -.08, .27)),
            'neck': Bone('Bip01 Neck', 'hips', (0, -.11, .29), (0, -.14, crown)),
            'head': Bone('Bip01 Head', 'neck', (0, -.14, crown), (0, -.22, crown)),
            'tail': Bone('Tail', 'hips', (0, .14, .29), (0, .24, .38)),
        }
        limbs = {}
        for side, s in (('_l', 1), ('_r', -1)):
            joints = [(s * x, y, z) for x, y, z in LEG]
            names = [f'{part}{side}' for part in ('thigh', 'shank', 'foot')]
            for name, above, start, end in zip(names, ('hips', *names), joints, joints[1:]):
                bones[name] = Bone(name, above, start, end)
            limbs['leg' + side] = Limb(*names, (0, 1, 0))
        self.rig = Rig(bones, limbs)

    # ---- pieces

    def pieces(self):
        bird, crown = self.bird, .33 + self.bird.neck
        feathers = plumage(bird)
        body = [((0, .17, .30), .030, .035), ((0, .12, .285), .072, .072), ((0, .03, .250), .112, .104),
                ((0, -.05, .250), .110, .106), ((0, -.11, .275), .072, .080), ((0, -.14, .305), .045, .050)]
        throat = [((0, -.10, .27), .058, .060), ((0, -.125, .33), .042, .044), ((0, -.14, crown - .03), .030, .032),
                  ((0, -.145, crown), .030, .034)]
        skull = [((0, -.112, crown + .004), .022, .024), ((0, -.142, crown + .012), .034, .036),
                 ((0, -.172, crown + .008), .026, .026)]
        bill = [((0, -.165, crown + .004), .017, .014), ((0, -.200, crown - .002), .012, .008),
                ((0, -.228, crown - .008), .002, .002)]
        wing = [((.070, -.09, .285), .016, .040), ((.098, -.01, .275), .017, .062), ((.084, .09, .280), .014, .045),
                ((.050, .18, .300), .003, .008)]
        plumes = [strand((.012 * i, .13, .29), (.022 * i, .20, .34 + .05 * up), (.026 * i, .25 + .02 * up, .35 + .09 * up), .026,
                         plain(bird.tail), ['tail'], .35, 4, 5) for i, up in ((-1, .6), (0, 1), (1, .6))]
        parts = [tube(ended(body), feathers, ['hips'], 12, **LENGTHWISE), tube(throat, feathers, ['hips', 'neck', 'head'], 9),
                 tube(ended(skull), self.face, ['head'], 9, detail=1.6, **LENGTHWISE),
                 tube(ended(bill), plain(bird.bill), ['head'], 6, **LENGTHWISE)]
        if bird.comb:
            parts += [ball((0, -.155 + .020 * i, crown + .046 - .004 * i), .014, plain(bird.comb), ['head'], 6) for i in range(3)]
            parts.append(ball((0, -.172, crown - .026), .014, plain(bird.comb), ['head'], 6))
        return parts + plumes + both([tube(ended(wing), feathers, ['hips'], 8, **LENGTHWISE), *self.leg()])

    def leg(self):
        hip, knee, ankle, toe = (np.array(place) for place in LEG)
        scales = plain(self.bird.bill)
        thigh = tube([(hip, .034), (knee, .014)], plumage(self.bird), ['thigh_l'], 7)
        shank = tube([(knee, .010), (ankle, .008)], scales, ['thigh_l', 'shank_l'], 5)
        toes = [tube([(ankle, .008), (toe + (aside, -.02, 0), .003)], scales, ['foot_l'], 4, **LENGTHWISE)
                for aside in (-.022, 0, .022)]
        return [thigh, shank] + toes

    def face(self, c):
        crown = .33 + self.bird.neck
        eye = np.clip((1 - np.hypot(c.y + .152, c.z - crown - .020) / .0085) * 4, 0, 1) * (abs(c.x) > .012)
        return over(plumage(self.bird)(c), eye, (.05, .04, .04))

    # ---- moves

    def pose(self, offset=(0, 0, 0), feet=None, **turns):
        reach = []
        for side, s in (('_l', 1), ('_r', -1)):
            forward, up = (feet or {}).get(side, (0, 0))
            reach.append(Reach('leg' + side, (s * .048, .005 - forward, .018 + up), (0, 0, 0)))
        return self.rig.pose(offset, turns, reach)

    def clips(self):
        return {'wait': Clip(6.0, self.pecking, 12), 'walk': Clip(.7, self.walking, 16)}

    def pecking(self, t):
        """It looks around, and then picks something up, three times."""
        peck = max(0, math.sin(math.pi * np.clip((t - .45) / .42, 0, 1))) ** .5
        pick = peck * (.86 + .14 * math.cos(2 * math.pi * 3 * np.clip((t - .45) / .42, 0, 1)))
        look = (1 - peck) * 34 * np.sign(math.sin(6 * math.pi * t)) * min(1, abs(3 * math.sin(6 * math.pi * t)))
        stoops = 36 + 170 * max(0, .13 - self.bird.neck)       # the shorter its neck, the deeper
        return self.pose((0, -.01 * pick, -.020 * pick), hips=(stoops * pick, 0, 0), neck=(74 * pick, 0, look * .3),
                         head=(-26 * pick, 0, look), tail=(-20 * pick, 0, 0))

    def walking(self, t):
        """Its head stays where it is for a while, and then catches up."""
        feet = {}
        for side, start in (('_l', 0), ('_r', .5)):
            u = (t + start) % 1
            part = (u - .6) / .4
            feet[side] = (.06 * (.5 - u / .6) * 2, 0) if u < .6 else (.06 * (part - .5) * 2, .05 * math.sin(math.pi * part))
        nod = (2 * t) % 1
        back = 16 * (nod if nod < .7 else (1 - nod) * .7 / .3)
        return self.pose((0, 0, .006 * math.sin(4 * math.pi * t)), feet, hips=(0, 4 * math.sin(2 * math.pi * t), 0),
                         neck=(8 - back, 0, 0), head=(back - 8, 0, 0))


def plumage(bird):
    """Lighter below, with rows of feathers."""
    def paint(c):
        rows = .5 + .5 * np.sin(c.y * 190 + 3 * np.sin(c.z * 120) + 4 * noise(c.place, 30, 3))
        colour = over(flat(bird.back, c), smooth(.25, -.35, c.normal[..., 2]) + smooth(-.06, -.12, c.y), bird.breast)
        return colour * (.80 + .16 * rows + .14 * noise(c.place, 24, 5))[..., None]
    return paint


BIRDS = {'hen': HEN, 'goose': GOOSE}
