"""How animals on four legs move: their feet are put where they belong, and the rest sways a little."""
import math

import numpy as np

from beasts import rig_of
from rig import EASE, Clip, Reach, degrees, keyed, moved

# When each foot touches the ground, as a part of the clip.
WALK = {'hind_l': 0, 'front_l': .25, 'hind_r': .5, 'front_r': .75}
GALLOP = {'hind_l': 0, 'hind_r': .10, 'front_l': .48, 'front_r': .60}
# Walking: seconds, and how long a step is for each metre of its height. Running: seconds, and metres in each of them.
GAITS = {'walk': (1.05, .34), 'run': (.44, 4)}

# Metres from a beast's middle to its nose, when it stands before its foe: larger ones step back for that.
BEFORE = .95
LANDS = .42                               # seconds into its attack: then its foe is hurt

LIMP = {'arm_l': (-24, 0, 0), 'fore_l': (-14, 0, 0), 'hand_l': (30, 0, 0), 'arm_r': (14, 0, 0), 'fore_r': (-20, 0, 0),
        'hand_r': (30, 0, 0),
        'thigh_l': (-18, 0, 0), 'calf_l': (14, 0, 0), 'foot_l': (10, 0, 0), 'thigh_r': (14, 0, 0), 'calf_r': (10, 0, 0)}


def during(t, begins, ends):
    """Softly from 0 to 1 and back between these parts of a clip."""
    into = min(1, max(0, (t - begins) / (ends - begins)))
    return min(1, 1.6 * math.sin(math.pi * into) ** 2)


def trodden(t, goes, returns, lasts=.05):
    """How far a foot is on its way to another place, and how high, if it steps there and back at these parts of a clip."""
    there, back = (min(1, max(0, (t - start) / lasts)) for start in (goes, returns))
    return EASE['soft'](there) - EASE['soft'](back), math.sin(math.pi * there) + math.sin(math.pi * back)


class BeastMoves:
    def __init__(self, beast):
        self.beast, self.rig = beast, rig_of(beast)
        self.tall = beast.body[3][1]
        self.room = max(0, -beast.head[-1][0] - BEFORE / beast.size) / self.tall
        self.at_rest = self.guard().pose(0)                    # before and after a blow

    def clips(self):
        gaits = GAITS | self.beast.gaits
        return {'wait': self.wait(), 'guard': self.guard(), 'walk': self.walk(*gaits['walk']), 'run': self.run(*gaits['run']),
                'attack': self.attack(), 'front_damage': self.hurt(), 'dead': self.dead()}

    def pose(self, offset=(0, 0, 0), feet=None, lifted=None, **turns):
        """All lengths count in its height. feet = {'front_l': (forward, up[, aside])} from where the foot rests, lifted: by how
        many degrees its heel is."""
        reach = []
        for leg, joints, *_ in self.beast.legs:
            for side, s in (('_l', 1), ('_r', -1)):
                forward, up, aside = (*(feet or {}).get(leg + side, (0, 0)), 0)[:3]
                pitch = (lifted or {}).get(leg + side, 0)
                ankle, toe = (np.array((0, *joint)) for joint in joints[3:])
                raised = self.beast.toes * math.sin(math.radians(pitch))
                tip = toe + (s * (joints[0] + aside * self.tall), -forward * self.tall, up * self.tall + raised)
                reach.append(Reach(leg + side, tuple(tip - moved(degrees(pitch), toe - ankle)), (pitch, 0, 0)))
        return self.rig.pose(np.array(offset) * self.tall, turns, reach)

    def wait(self):
        return self.prowl() if self.beast.prowls else self.rest()

    def rest(self):
        def pose(t):
            breath, slow = math.sin(4 * math.pi * t), math.sin(2 * math.pi * t)
            return self.pose((0, 0, -.014 + .006 * breath), neck=(4 + 2 * breath, 0, 5 * slow),
                             head=(-3 - 2 * breath, 0, 6 * slow),
                             jaw=(3 + 3 * breath, 0, 0), tail=(0, 0, 9 * slow), brush=(0, 0, 12 * math.sin(2 * math.pi * t - .8)))
        return Clip(3.0, pose, 8)

    def prowl(self):
        """Nobody takes it for a tame one: low between its shoulders, with its weight on the forelegs, it treads from foot to foot,
        sniffs the ground, and looks aside with bared teeth."""
        places = {'front_l': (.15, -.04), 'front_r': (-.08, .12), 'hind_l': (-.12, .04), 'hind_r': (.08, -.06)}
        treads = {'front_l': (.05, .56), 'front_r': (.12, .63), 'hind_l': (.16, .67), 'hind_r': (.09, .60)}
        proud = self.beast.proud

        def pose(t):
            breath, sway = math.sin(12 * math.pi * t), math.sin(4 * math.pi * t)
            sniffs, snarls, listens = during(t, .22, .50), during(t, .68, .90), during(t, .02, .16)
            nods = sniffs * math.sin(28 * math.pi * t)
            feet = {}
            for foot, (here, there) in places.items():
                part, up = trodden(t, *treads[foot])
                feet[foot] = here + (there - here) * part, .10 * up, .05
            low = .12 - .09 * proud - .008 * breath + .05 * sniffs + .03 * snarls
            return self.pose((.035 * sway, -.05 - .03 * sniffs + .05 * snarls, -low), feet,
                             hips=(6 + 4 * sniffs, 2 * sway, 4 * sway), spine=(-4, 0, -3 * sway),
                             chest=(3 + 3 * sniffs, -2 * sway, 7 * snarls),
                             neck=(30 - 24 * proud + (38 - 29 * proud) * sniffs + 3 * nods - 6 * listens, 0,
                                   16 * snarls - 12 * sniffs * sway - 9 * listens),
                             head=(-20 + 14 * proud + 2 * sniffs - 4 * nods - 6 * snarls, 8 * snarls, 22 * snarls - 14 * listens),
                             jaw=(3 + breath + 24 * snarls, 0, 0),
                             ears=(-8 - (48 - 24 * proud) * snarls + 14 * listens + 5 * nods, 0, 0),
                             tail=(-12 + 26 * snarls, 0, 13 * math.sin(6 * math.pi * t)),
                             brush=(-10 + 10 * snarls, 0, 18 * math.sin(6 * math.pi * t - 1)))
        return Clip(8.0, pose, 5)

    # ---- going

    @staticmethod
    def steps(t, stride, lift, touches, contact):
        """Where the feet are at that moment. contact: for which part of the time each stands on the ground."""
        feet, lifted = {}, {}
        for foot, touch in touches.items():
            u = (t - touch) % 1
            if u < contact:
                part = u / contact
                feet[foot], lifted[foot] = (stride * (.5 - part), 0), 24 * max(0, part - .75) / .25
            else:
                part = (u - contact) / (1 - contact)
                eased = part * part * (3 - 2 * part)
                feet[foot] = stride * (eased - .5), lift * math.sin(math.pi * part)
                lifted[foot] = 24 * (1 - part) + 40 * math.sin(math.pi * min(1, part * 1.35))
        return feet, lifted

    def walk(self, length, stride):
        def pose(t):
            sway, bob = math.sin(2 * math.pi * t), math.sin(4 * math.pi * t)
            return self.pose((0, 0, -.018 + .009 * bob), *self.steps(t, stride, .11, WALK, .64), hips=(0, 0, 4 * sway),
                             spine=(0, 0, -4 * sway), chest=(0, 0, -3 * sway), neck=(7 + 2 * bob, 0, 2 * sway),
                             head=(-5, 0, 2 * sway),
                             tail=(-4, 0, 10 * sway), brush=(0, 0, 14 * math.sin(2 * math.pi * t - 1)))
        return Clip(length, pose, 16)

    def run(self, length, speed):
        """A gallop: the back bends and stretches."""
        contact = .34
        stride = speed * contact * length / (self.tall * self.beast.size)

        def pose(t):
            rock, late = math.sin(2 * math.pi * t), math.sin(2 * math.pi * t - 1)
            return self.pose((0, 0, -.024 + .09 * math.cos(2 * math.pi * t)), *self.steps(t, stride, .20, GALLOP, contact),
                             hips=(10 * rock, 0, 0), spine=(-12 * rock, 0, 0), chest=(-3 * rock, 0, 0), neck=(6 + 8 * rock, 0, 0),
                             head=(-6 - 3 * rock, 0, 0), jaw=(12, 0, 0), tail=(-22 + 13 * rock, 0, 0),
                             brush=(-8 + 14 * late, 0, 0))
        return Clip(length, pose, 20)

    # ---- fighting

    def facing(self, offset=(0, 0, 0), feet=None, lifted=None, **turns):
        """The same as pose, with room for its head before the foe."""
        steps = {leg + side: (*(feet or {}).get(leg + side, (0, 0)), 0)[:3] for leg, *_ in self.beast.legs for side in ('_l', '_r')}
        back = {foot: (forward - self.room, up, aside) for foot, (forward, up, aside) in steps.items()}
        return self.pose(np.add(offset, (0, self.room, 0)), back, lifted, **turns)

    # How its feet stand before a foe.
    STANCE = {'front_l': (.13, 0, .06), 'front_r': (-.03, 0, .06), 'hind_l': (-.10, 0, .04), 'hind_r': (.06, 0, .04)}

    def guard(self):
        """Before its foe: low on spread legs, teeth bared, and the head beneath the shoulders, unless it is a proud one."""
        proud = self.beast.proud

        def pose(t):
            breath, slow = math.sin(4 * math.pi * t), math.sin(2 * math.pi * t)
            return self.facing((.020 * slow, .06 + .012 * breath, -.13 + .04 * proud + .010 * breath), self.STANCE,
                             hips=(5, 0, 3 * slow), spine=(-3, 0, -2 * slow), chest=(2, 0, -3 * slow),
                             neck=(30 - 24 * proud + 2 * breath, 0, -3 * slow), head=(-24 + 14 * proud - 3 * breath, 0, 4 * slow),
                             jaw=(15 + 4 * breath, 0, 0), ears=(-34 + 24 * proud, 0, 0),
                             tail=(16, 0, 7 * slow), brush=(8, 0, 10 * math.sin(2 * math.pi * t - .8)))
        return Clip(1.6, pose, 10)

    def attack(self):
        gathered = {'front_l': (.16, 0, .04), 'front_r': (.06, 0, .04), 'hind_l': (.06, 0), 'hind_r': (.14, 0)}
        low = -.20 - .06 * self.beast.proud
        crouched = self.facing((0, .34, low), self.STANCE if self.beast.proud else gathered, hips=(7, 0, 0), chest=(4, 0, 0),
                             neck=(20, 0, 0), head=(-26, 0, 0), jaw=(16, 0, 0), ears=(-50, 0, 0), tail=(-8, 0, 0))
        up, down = self.blow()
        back = [(.78, self.hop_back())] if self.beast.proud else []
        return keyed((0, self.at_rest), (.17, crouched, 'settle'), (.21, crouched, 'even'), (.34, up, 'settle'), (LANDS, down, 'strike'),
                     (.58, down, 'even'), *back, (1.0, self.at_rest), rate=25)

    def blow(self):
        """How it comes at its foe, and how it looks when it strikes."""
        if self.beast.hoof:
            return self.toss()
        if not self.beast.bites:
            return self.paw_stroke()
        return self.pounce() if self.beast.prowls else self.bite()

    def bite(self):
        """It leaps with all its length, and lands on its forefeet as the jaws close."""
        leap = self.facing((0, -.34, .08), {'front_l': (1.00, .56), 'front_r': (.84, .40), 'hind_l': (-.40, .05), 'hind_r': (-.26, .02)},
                         {'front_l': 40, 'front_r': 34, 'hind_l': 62, 'hind_r': 54}, hips=(-11, 0, 0), spine=(-2, 0, 0), chest=(2, 0, 0),
                         neck=(16, 0, 0), head=(-8, 0, 0), jaw=(50, 0, 0), ears=(-66, 0, 0), tail=(22, 0, 0), brush=(8, 0, 0))
        snap = self.facing((0, -.34, -.12), {'front_l': (.52, 0, .05), 'front_r': (.40, 0, .05), 'hind_l': (-.04, 0), 'hind_r': (.16, 0)},
                         {'hind_l': 34}, hips=(8, 0, 0), chest=(3, 0, 8), neck=(8, 0, 14), head=(-4, 14, 12), jaw=(5, 0, 0),
                         ears=(-60, 0, 0),
                         tail=(26, 0, 0))
        return leap, snap

    def pounce(self):
        """It flies at its foe with claws stretched out and jaws wide open, and lands as they close."""
        flight = self.facing((0, -.36, .42), {'front_l': (1.04, 1.16, .04), 'front_r': (.96, .92, .04), 'hind_l': (-.60, .44),
                                              'hind_r': (-.46, .34)},
                           {'front_l': 6, 'front_r': 16, 'hind_l': 84, 'hind_r': 76}, hips=(-8, 0, 0), spine=(-2, 0, 0),
                           chest=(2, 0, 0), neck=(24, 0, 0), head=(-2, 0, 0), jaw=(56, 0, 0), ears=(-66, 0, 0), tail=(26, 0, 0),
                           brush=(10, 0, 0))
        return flight, self.bite()[1]

    def hop_back(self):
        """On its way to where it stood, with its eyes on the foe."""
        feet = {'front_l': (.34, .20, .05), 'front_r': (.20, .14, .05), 'hind_l': (-.07, 0), 'hind_r': (.10, 0)}
        return self.facing((0, -.10, .02), feet, {'front_l': 30, 'front_r': 30}, hips=(-5, 0, 0), neck=(6, 0, 0), head=(-4, 0, 0),
                           jaw=(24, 0, 0), ears=(-30, 0, 0), tail=(20, 0, 0))

    def toss(self):
        """It rushes in with its head low, and throws it up: a horse all the way, others with their eyes on the foe."""
        swing = 1 if self.beast.saddle else .5
        low = self.facing((0, -.22, -.10), {'front_l': (.42, 0), 'front_r': (.20, .10), 'hind_l': (-.16, 0), 'hind_r': (.06, 0)},
                        {'hind_l': 40, 'front_r': 40}, hips=(6, 0, 0), neck=(26 * swing, 0, -8), head=(14 * swing, 0, -8), jaw=(10, 0, 0),
                        ears=(-50, 0, 0), tail=(40, 0, 0))
        high = self.facing((0, -.34, .04), {'front_l': (.44, .10), 'front_r': (.34, .04), 'hind_l': (-.10, 0), 'hind_r': (.10, 0)},
                         {'front_l': 30, 'front_r': 20, 'hind_l': 30}, hips=(-12, 0, 0), neck=(-18 * swing, 0, 14),
                         head=(-24 * swing, 12, 10), jaw=(26, 0, 0), ears=(-50, 0, 0), tail=(50, 0, 0))
        return low, high

    def paw_stroke(self):
        """It rises, and comes down with one paw before the other."""
        risen = self.facing((0, .06, .12), {'front_l': (.30, .70), 'front_r': (.75, 1.55, .10)}, {'front_l': 40, 'front_r': -60},
                          hips=(-34, 0, -10), spine=(-12, 0, -6), chest=(-4, 0, -8), neck=(20, 0, 12), head=(14, 0, 8), jaw=(42, 0, 0),
                          ears=(-40, 0, 0))
        struck = self.facing((0, -.22, -.10), {'front_l': (.12, 0), 'front_r': (.44, .04, -.16)}, hips=(4, 0, 10), spine=(4, 0, 10),
                           chest=(2, 0, 8), neck=(12, 0, -6), head=(0, 0, -6), jaw=(24, 0, 0), ears=(-40, 0, 0))
        return risen, struck

    def hurt(self):
        """Its head and shoulders are thrown aside, and the legs beneath them give."""
        struck = self.facing((.10, .20, -.15), {'front_l': (.02, .03, .16), 'front_r': (-.10, 0), 'hind_l': (-.06, 0), 'hind_r': (.02, 0)},
                           {'front_l': 30}, hips=(5, 7, 6), spine=(2, 7, 8), chest=(4, 9, 11), neck=(4, 5, 20), head=(-12, 8, 18),
                           jaw=(42, 0, 0), ears=(-70, 0, 0), tail=(-26, 0, -24), brush=(-20, 0, -20))
        reeling = self.facing((.14, .28, -.24), {'front_l': (-.06, 0, .26), 'front_r': (-.14, .10, .12), 'hind_l': (-.12, 0),
                                                 'hind_r': (-.04, 0)},
                            {'front_r': 46}, hips=(12, 6, 5), spine=(2, 6, 6), chest=(6, 7, 8), neck=(20, 4, 16), head=(-10, 6, 14),
                            jaw=(26, 0, 0), ears=(-66, 0, 0), tail=(-34, 0, -16), brush=(-24, 0, -10))
        return keyed((0, self.at_rest), (.08, struck, 'settle'), (.18, struck, 'even'), (.30, reeling), (.56, self.at_rest), rate=20)

    def dead(self):
        """Its legs give way and it falls on its side."""
        flinch = self.pose((0, .10, -.10), neck=(-16, 0, 12), head=(-10, 0, 10), jaw=(28, 0, 0))
        sinking = self.pose((0, .04, -.42), {'front_l': (-.10, 0), 'front_r': (.08, 0)}, neck=(20, 0, 0), head=(10, 0, 0),
                            jaw=(14, 0, 0),
                            hips=(0, 10, 0))
        girth = max(ring[2] for ring in self.beast.body)
        on_ground = np.array((.10 * self.tall, 0, girth * .92 - self.rig.bones['hips'].start[2]))
        lying = self.rig.pose(on_ground, LIMP | {'hips': (0, 86, 0), 'neck': (0, 6, -6), 'head': (6, 8, -6), 'jaw': (14, 0, 0)})
        bounced = self.rig.pose(on_ground + (0, 0, .04 * self.tall),
                                LIMP | {'hips': (0, 76, 0), 'neck': (0, -8, -6), 'head': (6, -6, 0), 'jaw': (20, 0, 0)})
        return keyed((0, self.at_rest), (.12, flinch, 'settle'), (.42, sinking), (.68, lying, 'strike'), (.78, bounced, 'settle'),
                     (.90, lying, 'strike'), (1.3, lying, 'even'), rate=18)
