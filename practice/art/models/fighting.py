"""How people fight with what they hold. Each blow has three poses: drawn back, hitting and swung out."""
import math

import numpy as np

from poses import ANKLE, ARMS_DOWN, BACK, HEAVY, QUICK, STEADY, Style
from rig import EASE, STILL, Clip, Reach, arc, keyed, mix, moved, slerp, unit

PARTS = (.25, .5, .75, 1)                                      # of a cut: there its poses are made
SPREAD = {'left': (.23, -.22), 'right': (-.28, .26)}          # feet, on guard


class Fighter(Style):
    """Puts the whole body into a blow: the weight goes from the back foot to the front one, hips and shoulders turn with it, the free
    arm goes the other way, and the head keeps looking at the foe."""

    both_hands = False                    # on one weapon

    def __init__(self, rig, woman):
        self.ends = {}                    # of the blows: how he stands then
        super().__init__(rig, woman)

    def on_guard(self, right, left, blade=None, other=None, feet=SPREAD, **leaning):
        """How he stands between blows, and before the first one: on bent knees, his weapon ready."""
        def pose(t):
            breath, slow = math.sin(2 * math.pi * t), math.sin(2 * math.pi * t - .9)
            turns = dict(hips=(5, 0, -8), spine=(5 + breath, 0, -4), chest=(4 - 1.5 * breath, 0, -10), neck=(-4, 0, 8),
                         head=(-6 + breath, 0, 14 + 1.5 * slow), cape=(3 + 2 * slow, 0, 0), train=(3 + 3 * breath, 0, 0))
            for name, angles in leaning.items():
                turns[name] = tuple(np.add(turns[name], angles))
            up = np.array((0, -.008, .012)) * breath
            return self.pose((.015 * slow, -.02, -.115 + .012 * breath), feet, np.add(left, up), np.add(right, up), blade, other, **turns)
        self.clips['guard'] = Clip(1.4, pose, 8)
        self.at_rest = pose(0)

    def on_toes(self, pose, foot, heel=30):
        """The back foot pushes off."""
        x, y = foot
        narrow = .84 if self.woman else 1
        self.rig.stretch(pose, Reach('leg_r', (x * narrow, y, ANKLE + .055), (heel, 0, -24)))
        return pose

    @staticmethod
    def carried(turns, by):
        """Hands are told where to be as if he stood upright, and go along with his body."""
        return turns | {hand: tuple(np.add(turns[hand], by)) for hand in ('left', 'right') if turns.get(hand) is not None}

    def wound(self, **more):
        """Weight on the right leg, the shoulders turned away to draw back."""
        return self.pose((-.15, .20, -.17), {'left': (.25, -.20), 'right': (-.34, .38)}, **self.carried(dict(
            hips=(-3, -5, -24), spine=(-3, -9, -13), chest=(-5, -9, -24), neck=(2, 8, 26), head=(3, 10, 30), cape=(4, 0, -10),
            left=(.22, -.42, 1.36)) | more, (-.14, .12, -.08)))

    def lunged(self, deep=.13, **more):
        """A long step into the blow, so many metres lower: the lower, the longer. His middle stays where it is, or large foes would hide
        him."""
        feet = {'left': (.27 + .3 * deep, -.20 - .65 * deep), 'right': (-.33 - .3 * deep, .50 + .80 * deep)}
        return self.on_toes(self.pose((.08, .01 - .20 * deep, -.10 - deep), feet, **self.carried(dict(
            hips=(13, 4, 14), spine=(9, 8, 12), chest=(11, 10, 20), neck=(-10, -8, -18), head=(-15, -10, -22), cape=(26, 0, 16),
            train=(20, 0, 6),
            left=(.52, .34, 1.24)) | more, (.08, .03, -.09))), feet['right'])

    def blow(self, name, times, *stages, after=None):
        """after: the blow that always goes before it, from whose end it draws back."""
        start = self.ends[after] if after else self.at_rest
        drawn, hit, out = stages
        self.hits[name], self.ends[name] = times[1], out
        self.clips[name] = keyed((0, start), (times[0], drawn, 'settle'), *self.cut(times[0], times[1], drawn, hit),
                                 *self.cut(times[1], times[2], hit, out, 'settle'), (times[2] + .10, out, 'even'),
                                 (times[3], self.at_rest), rate=24)

    def cut(self, begins, ends, start, end, ease='strike'):
        """The keys of a blade's way between two poses."""
        return [(begins + (ends - begins) * part, self.swung(start, end, EASE[ease](part)), 'even') for part in PARTS]

    def swung(self, start, end, part):
        """Between two poses, with what he holds on the shortest arc around his shoulders: so its light is a crescent."""
        pose = mix(start, end, part)
        middle = lambda pose: self.rig.standing(pose, 'chest')[0] + (0, 0, .12)
        reach = []
        for side in ('_r', '_l'):
            (first, turn), (last, other) = (self.rig.standing(pose, 'hand' + side) for pose in (start, end))
            first, last = first - middle(start), last - middle(end)
            far = np.linalg.norm(first) * (1 - part) + np.linalg.norm(last) * part
            points = [moved(hand, (0, -1, 0)) for hand in (turn, other)]
            reach.append((side, middle(pose) + along_arc(first, last, part) * far, along_arc(*points, part)))
        (_, hand, blade), (_, other_hand, other_blade) = reach
        if self.both_hands:
            other_hand, other_blade = second_grip(hand, blade), blade
        self.rig.stretch(pose, Reach('arm_r', tuple(hand), blade=tuple(blade)))
        self.rig.stretch(pose, Reach('arm_l', tuple(other_hand), blade=tuple(other_blade)))
        return pose


def along_arc(start, end, part):
    """A direction between two others."""
    start, end = unit(start), unit(end)
    return moved(slerp(STILL, arc(start, end), part), start)


def second_grip(hand, blade):
    """Where the left hand holds the hilt."""
    return np.array(hand) - np.array(blade) * .13 + (.03, 0, 0)


class BareHands(Fighter):
    """Also walks and runs, and knows the later blows, which are the same with every weapon."""

    def learn(self):
        self.ready(3.2, **ARMS_DOWN, chest=(0, 0, -3))
        self.clips['wait'] = self.looking_about(self.clips['wait'])
        self.on_guard((-.16, -.36, 1.28), (.14, -.48, 1.30), (-.15, -.45, .9))
        self.clips |= {'walk': self.walk(), 'run': self.run(8.4 if self.woman else 8)}
        self.blow('attack', (.14, .23, .32, .60),
                  self.wound(right=(-.26, .02, 1.26), left=(.14, -.36, 1.36)),
                  self.lunged(.08, right=(-.02, -.56, 1.42), left=(.22, -.22, 1.26)),
                  self.lunged(.08, right=(-.02, -.54, 1.41), left=(.22, -.22, 1.26)))
        self.blow('combo_05', STEADY,                          # from below
                  self.wound(right=(-.40, -.02, .92), blade=(-.4, .5, -.7)),
                  self.lunged(.08, right=(-.10, -.52, 1.26), blade=(.1, -.9, .4)),
                  self.lunged(.03, right=(.10, -.30, 1.74), blade=(.3, .1, .95)))
        self.blow('combo_06', STEADY,                          # from the right to the left
                  self.wound(right=(-.60, .04, 1.26), blade=(-.8, .6, .05)),
                  self.lunged(.08, right=(-.12, -.52, 1.26), blade=(0, -.97, .25)),
                  self.lunged(.10, right=(.30, -.32, 1.16), blade=(.95, .10, .05), chest=(10, 6, 36)))
        self.blow('combo_07', (.30, .42, .56, 1.0),            # from above, with a jump
                  self.pose((0, .02, .16), right=(-.20, .02, 1.88), blade=(0, .8, .6), chest=(-16, 0, -10)),
                  self.lunged(.24, right=(0, -.50, 1.08), blade=(.1, -.9, -.3), chest=(22, 0, 10)),
                  self.lunged(.26, right=(.10, -.38, .86), blade=(.3, -.7, -.6), chest=(26, 0, 14)))
        self.blow('combo_08', (.24, .36, .50, .95),            # with both hands, crosswise
                  self.wound(right=(-.50, .06, 1.52), blade=(-.5, .5, .7), left=(.40, -.02, 1.5)),
                  self.lunged(.20, right=(.04, -.54, 1.22), blade=(.5, -.85, 0), left=(.06, -.52, 1.30)),
                  self.lunged(.20, right=(.24, -.36, 1.02), blade=(.8, -.3, -.4), left=(-.10, -.42, 1.2)))


class Sword(Fighter):
    def learn(self):
        self.ready(2.4, (-.30, -.20, 1.02), (.31, -.05, .97), (.22, -.88, .30), feet=BACK, chest=(3, 0, -14), head=(0, 0, 12))
        self.on_guard((-.46, -.22, 1.14), (.34, -.44, 1.22), (-.20, -.62, .76))
        self.blow('combo_01', STEADY,                          # from the right shoulder to the left knee
                  self.wound(right=(-.40, .02, 1.74), blade=(-.45, .55, .70)),
                  self.lunged(right=(-.08, -.52, 1.42), blade=(.1, -.88, .45)),
                  self.lunged(.17, right=(.30, -.38, 1.00), blade=(.88, -.30, -.36), chest=(13, 8, 32)))
        self.blow('combo_02', QUICK,                           # back to the right, level
                  self.lunged(.07, right=(.30, -.24, 1.32), blade=(.80, .50, .25), chest=(6, 0, 40), left=(.46, -.10, 1.10)),
                  self.lunged(.11, right=(-.14, -.54, 1.28), blade=(-.05, -.97, .22), chest=(8, 0, 4)),
                  self.lunged(.09, right=(-.66, -.22, 1.26), blade=(-.92, .36, .14), hips=(8, -4, -6), spine=(6, -4, -10),
                              chest=(6, -6, -24),
                              neck=(-6, 0, 10), head=(-10, 0, 16)), after='combo_01')
        self.blow('combo_03', (.18, .28, .42, .72),            # a thrust
                  self.wound(right=(-.34, .16, 1.24), blade=(.06, -1, .02), chest=(0, 0, -36)),
                  self.lunged(.20, right=(-.06, -.70, 1.32), blade=(.0, -1, .06)),
                  self.lunged(.20, right=(-.06, -.68, 1.31), blade=(.0, -1, .02)), after='combo_02')
        self.blow('combo_04', HEAVY,                           # from above, with both feet off the ground
                  self.pose((-.02, .05, .13), {'left': (.17, -.14), 'right': (-.20, .26)}, right=(-.28, .02, 1.86), blade=(-.60, .62, .5),
                            left=(.24, -.24, 1.50), chest=(-18, 0, -8), spine=(-10, 0, 0), head=(8, 0, 4)),
                  self.lunged(.20, right=(-.04, -.54, 1.24), blade=(.06, -.90, .40), left=(.30, -.30, 1.10), chest=(18, 4, 10)),
                  self.lunged(.25, right=(.22, -.42, .94), blade=(.72, -.62, -.30), left=(.46, .16, 1.10), chest=(24, 6, 18),
                              head=(-24, -4, -18)), after='combo_03')


class GreatSword(Fighter):
    both_hands = True

    def learn(self):
        def grip(place, blade):
            """Both hands on one hilt."""
            blade = np.array(blade) / np.linalg.norm(blade)
            return dict(right=place, blade=blade, left=second_grip(place, blade), other=blade)

        times = (.26, .40, .54, .95)
        self.ready(2.6, **grip((-.10, -.33, 1.04), (.05, -.62, .78)), feet=BACK, chest=(4, 0, -10), head=(0, 0, 8))
        self.on_guard(**grip((-.26, -.20, 1.30), (-.42, .10, .90)))
        self.blow('combo_01', times,                           # from the right shoulder to the left knee
                  self.wound(**grip((-.34, .00, 1.66), (-.50, .62, .60))),
                  self.lunged(.12, **grip((-.02, -.50, 1.44), (.10, -.84, .54))),
                  self.lunged(.18, chest=(14, 8, 34), **grip((.36, -.34, .98), (.90, -.25, -.36))))
        self.blow('combo_02', times,                           # back to the right, level
                  self.lunged(.06, hips=(8, 0, 22), chest=(6, 0, 44), head=(-12, 0, -40), **grip((.36, -.14, 1.22), (.80, .58, .15))),
                  self.lunged(.14, chest=(10, 0, 4), **grip((-.06, -.54, 1.24), (-.10, -.96, .25))),
                  self.lunged(.10, hips=(8, -4, -8), spine=(6, -4, -12), chest=(6, -6, -26), neck=(-6, 0, 10), head=(-10, 0, 18),
                              **grip((-.50, -.20, 1.24), (-.90, .40, .16))), after='combo_01')
        self.blow('combo_03', times,                           # from below, up over the left shoulder
                  self.wound(**grip((-.38, .06, 1.00), (-.45, .76, -.46))),
                  self.lunged(.10, **grip((-.02, -.52, 1.20), (.10, -.92, .36))),
                  self.lunged(.00, hips=(4, 0, 16), spine=(-2, 0, 12), chest=(-8, 0, 28), cape=(14, 0, 10),
                              **grip((.22, -.24, 1.74), (.50, .22, .84))),
                  after='combo_02')
        self.blow('combo_04', (.34, .48, .62, 1.15),           # from above, with both feet off the ground
                  self.pose((-.02, .06, .16), {'left': (.17, -.16), 'right': (-.20, .28)}, hips=(-6, 0, 0), chest=(-20, 0, -6),
                            spine=(-10, 0, 0), head=(10, 0, 4), cape=(-6, 0, 0), **grip((-.20, -.02, 1.86), (-.58, .66, .48))),
                  self.lunged(.22, hips=(18, 0, 6), chest=(20, 0, 6), head=(-20, 0, -8), **grip((-.02, -.52, 1.26), (.04, -.84, .54))),
                  self.lunged(.27, hips=(22, 0, 10), chest=(26, 0, 12), head=(-26, 0, -14), **grip((.26, -.42, .92), (.72, -.62, -.30))),
                  after='combo_03')


class Daggers(Fighter):
    """One in each hand."""

    def learn(self):
        fast, forward = (.13, .22, .32, .58), (0, -.9, .2)
        self.ready(2.0, (-.24, -.30, 1.12), (.26, -.24, 1.14), (.35, -.85, .25), (-.35, -.85, .25), feet=BACK, chest=(12, 0, -12),
                   spine=(6, 0, 0), head=(-12, 0, 10))
        self.on_guard((-.42, -.26, 1.10), (.26, -.50, 1.20), (.10, -.85, .50), (-.55, -.65, .45), spine=(6, 0, 0), chest=(8, 0, -6),
                      head=(-10, 0, 4))
        self.blow('combo_01', fast,
                  self.wound(right=(-.46, -.06, 1.46), blade=(-.5, .1, .8), other=(-.3, -.8, .3)),
                  self.lunged(right=(-.08, -.50, 1.28), blade=(.4, -.9, 0), other=(.3, -.3, .8)),
                  self.lunged(right=(.16, -.40, 1.12), blade=(.8, -.5, -.1), left=(.34, -.10, 1.25), other=(.5, -.6, .5)))
        self.blow('combo_02', fast,
                  self.lunged(.08, left=(.48, -.04, 1.46), other=(.5, .1, .8), right=(-.20, -.20, 1.10), blade=(.2, -.9, .2),
                              chest=(6, 0, 28)),
                  self.wound(left=(.06, -.52, 1.26), other=(-.4, -.9, 0), right=(-.36, .02, 1.14), blade=forward),
                  self.wound(left=(-.16, -.40, 1.10), other=(-.8, -.5, -.1), right=(-.38, .04, 1.14), blade=forward), after='combo_01')
        both = lambda right, left: dict(right=right, blade=(0, -1, 0), left=left, other=(-.1, -1, 0), chest=(12, 0, 6))
        self.blow('combo_03', fast,
                  self.wound(right=(-.36, .12, 1.20), blade=(0, -1, .1), left=(.34, .08, 1.22), other=(0, -1, .1)),
                  self.lunged(.18, **both((-.06, -.58, 1.24), (.16, -.50, 1.20))),
                  self.lunged(.18, **both((-.06, -.56, 1.22), (.16, -.48, 1.18))), after='combo_02')
        self.blow('combo_04', (.22, .32, .44, .80),
                  self.pose((0, 0, .14), right=(-.40, -.02, 1.78), blade=(-.3, .3, .9), left=(.40, -.02, 1.78), other=(.3, .3, .9),
                            chest=(-12, 0, 0)),
                  self.lunged(.20, right=(-.02, -.50, 1.14), blade=(.4, -.85, -.2), left=(.10, -.50, 1.18), other=(-.4, -.85, -.2),
                              chest=(18, 0, 0)),
                  self.lunged(.22, right=(.14, -.36, .92), blade=(.7, -.4, -.5), left=(-.06, -.38, .98), other=(-.7, -.4, -.5),
                              chest=(24, 0, 0)), after='combo_03')


class Bow(Fighter):
    """It is held in the left hand, and the right one draws."""

    def learn(self):
        self.ready(2.4, (-.28, -.16, 1.00), (.28, -.24, 1.04), None, (.15, -.35, .9), feet=BACK, chest=(2, 0, -18),
                   head=(0, 0, 16))
        self.on_guard((-.20, -.22, 1.16), (.26, -.46, 1.22), None, (.25, -.25, .9))
        aiming = lambda right: self.pose((0, .02, -.05), BACK, left=(.06, -.60, 1.44), other=(0, -.12, 1), right=right,
                                         bends=(-.8, .5, .35),
                                         hips=(0, 0, -20), chest=(0, 0, -62), neck=(0, 0, 34), head=(0, 0, 42))
        nocked, drawn = aiming((-.02, -.48, 1.44)), aiming((-.16, -.08, 1.48))
        self.hits['attack'] = .50
        self.clips['attack'] = keyed(
            (0, self.at_rest), (.20, nocked), (.44, drawn, 'settle'), (.50, drawn, 'even'),
            (.56, aiming((-.30, .12, 1.42)), 'settle'),
            (.66, aiming((-.30, .12, 1.40)), 'even'), (.95, self.at_rest), rate=24)


class Charm(Fighter):
    """A fan or a bell: it is waved rather than struck, and the free hand leads."""

    def learn(self):
        self.ready(2.6, (-.22, -.34, 1.14), (.26, -.22, 1.06), (.25, -.55, .8), chest=(0, 0, -12), head=(0, 0, 10))
        self.on_guard((-.34, -.36, 1.24), (.30, -.42, 1.16), (-.10, -.45, .9))
        self.blow('combo_01', STEADY,
                  self.wound(right=(-.50, -.10, 1.50), blade=(-.6, .1, .8), left=(.10, -.40, 1.24)),
                  self.lunged(.06, right=(-.06, -.52, 1.34), blade=(.2, -.9, .4), left=(.40, -.10, 1.20)),
                  self.lunged(.06, right=(.20, -.42, 1.20), blade=(.8, -.5, .2), left=(.46, .04, 1.14)))
        self.blow('combo_02', STEADY,
                  self.lunged(.05, right=(.20, -.34, 1.14), blade=(.9, -.2, .2), chest=(2, 0, 28)),
                  self.lunged(.05, right=(-.16, -.52, 1.34), blade=(-.1, -.9, .3), chest=(0, 0, 0)),
                  self.wound(right=(-.58, -.20, 1.48), blade=(-.8, -.2, .6)), after='combo_01')
        self.blow('combo_03', STEADY,
                  self.wound(right=(-.24, -.06, 1.16), blade=(0, -.6, .7), left=(.24, -.06, 1.16)),
                  self.lunged(.12, right=(-.12, -.56, 1.32), blade=(0, -.7, .7), left=(.14, -.54, 1.32), chest=(8, 0, 0)),
                  self.lunged(.12, right=(-.14, -.55, 1.34), blade=(0, -.6, .8), left=(.16, -.53, 1.34), chest=(8, 0, 0)), after='combo_02')
        self.blow('combo_04', (.34, .46, .58, 1.05),
                  self.pose((0, .02, .04), right=(-.30, -.08, 1.84), blade=(-.2, .1, 1), left=(.30, -.08, 1.84), chest=(-12, 0, 0),
                            head=(-10, 0, 0)),
                  self.lunged(.16, right=(-.14, -.52, 1.16), blade=(0, -.9, .2), left=(.16, -.50, 1.16), chest=(16, 0, 0)),
                  self.lunged(.16, right=(-.20, -.46, 1.02), blade=(0, -.9, 0), left=(.22, -.44, 1.02), chest=(18, 0, 0)), after='combo_03')
