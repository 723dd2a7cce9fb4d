"""How people fight with what they hold. Each blow has three poses: drawn back, hitting and swung out."""
import numpy as np

from poses import ARMS_DOWN, BACK, HEAVY, LUNGE, QUICK, STEADY, Style
from rig import keyed


class BareHands(Style):
    """Also walks and runs, and knows the later blows, which are the same with every weapon."""

    def learn(self):
        self.ready(3.2, **ARMS_DOWN, chest=(0, 0, -3))
        self.clips |= {'walk': self.walk(), 'run': self.run(8.4 if self.woman else 8)}
        self.blow('attack', (.14, .23, .32, .60),
                  self.wound(right=(-.26, .02, 1.26), left=(.14, -.36, 1.36)),
                  self.lunged(.08, right=(-.02, -.56, 1.42), left=(.22, -.22, 1.26)),
                  self.lunged(.08, right=(-.02, -.54, 1.41), left=(.22, -.22, 1.26)))
        self.blow('combo_05', STEADY,                          # from below
                  self.wound(right=(-.40, -.02, .92), blade=(-.4, .5, -.7)),
                  self.lunged(.08, right=(-.10, -.52, 1.26), blade=(.1, -.9, .4)),
                  self.lunged(.03, right=(.10, -.30, 1.74), blade=(.3, .1, .95)))
        around = lambda turn, right, blade: self.pose((0, -.04, -.12), LUNGE, right=right, blade=blade, chest=(8, 0, turn),
                                                      spine=(4, 0, turn * .4))
        self.blow('combo_06', STEADY,                          # from the right to the left
                  around(-40, (-.60, .00, 1.25), (-.8, .6, 0)),
                  around(10, (-.16, -.52, 1.22), (0, -1, 0)),
                  around(46, (.26, -.30, 1.16), (.9, .3, 0)))
        self.blow('combo_07', (.30, .42, .56, 1.0),            # from above, with a jump
                  self.pose((0, .02, .16), right=(-.20, .02, 1.88), blade=(0, .8, .6), chest=(-16, 0, -10)),
                  self.lunged(.24, right=(0, -.50, 1.08), blade=(.1, -.9, -.3), chest=(22, 0, 10)),
                  self.lunged(.26, right=(.10, -.38, .86), blade=(.3, -.7, -.6), chest=(26, 0, 14)))
        self.blow('combo_08', (.24, .36, .50, .95),            # with both hands, crosswise
                  self.wound(right=(-.50, .06, 1.52), blade=(-.5, .5, .7), left=(.40, -.02, 1.5)),
                  self.lunged(.20, right=(.04, -.54, 1.22), blade=(.5, -.85, 0), left=(.06, -.52, 1.30)),
                  self.lunged(.20, right=(.24, -.36, 1.02), blade=(.8, -.3, -.4), left=(-.10, -.42, 1.2)))


class Sword(Style):
    def learn(self):
        self.ready(2.4, (-.30, -.20, 1.02), (.31, -.05, .97), (.22, -.88, .30), feet=BACK, chest=(3, 0, -14), head=(0, 0, 12))
        self.blow('combo_01', STEADY,
                  self.wound(right=(-.36, .02, 1.76), blade=(-.25, .65, .7)),
                  self.lunged(right=(-.10, -.50, 1.36), blade=(.1, -.95, .25)),
                  self.lunged(right=(.20, -.40, 1.00), blade=(.65, -.45, -.55)))
        self.blow('combo_02', QUICK,
                  self.lunged(.08, right=(.22, -.30, 1.36), blade=(.85, .25, .35), chest=(4, 0, 34)),
                  self.lunged(.11, right=(-.14, -.52, 1.26), blade=(-.05, -1, .05), chest=(6, 0, 2)),
                  self.wound(right=(-.62, -.16, 1.22), blade=(-.95, .15, .10)))
        self.blow('combo_03', (.18, .28, .42, .72),            # a thrust
                  self.wound(right=(-.34, .16, 1.24), blade=(.06, -1, .02), chest=(0, 0, -36)),
                  self.lunged(.18, right=(-.06, -.62, 1.30), blade=(.0, -1, .02)),
                  self.lunged(.18, right=(-.06, -.60, 1.29), blade=(.0, -1, -.04)))
        self.blow('combo_04', HEAVY,
                  self.pose((0, .04, .10), {'left': (.12, -.12), 'right': (-.14, .10)}, right=(-.12, .02, 1.92),
                            blade=(.05, .85, .5),
                            left=(.08, -.05, 1.86), chest=(-16, 0, -8), spine=(-8, 0, 0)),
                  self.lunged(.20, right=(-.04, -.52, 1.14), blade=(0, -.92, -.30), left=(.10, -.44, 1.04), chest=(20, 0, 6)),
                  self.lunged(.24, right=(.02, -.42, .86), blade=(0, -.78, -.62), left=(.14, -.32, .82), chest=(26, 0, 8)))


class GreatSword(Style):
    def learn(self):
        def grip(place, blade):
            """Both hands on one hilt."""
            blade = np.array(blade) / np.linalg.norm(blade)
            return dict(right=place, blade=blade, left=np.array(place) - blade * .13 + (.03, 0, 0), other=blade)

        times = (.26, .40, .54, .95)
        self.ready(2.6, **grip((-.10, -.33, 1.04), (.05, -.62, .78)), feet=BACK, chest=(4, 0, -10), head=(0, 0, 8))
        self.blow('combo_01', times,
                  self.wound(**grip((-.28, -.04, 1.62), (-.35, .65, .65))),
                  self.lunged(**grip((-.02, -.46, 1.30), (.05, -.95, .2))),
                  self.lunged(.17, **grip((.22, -.34, .98), (.7, -.4, -.5))))
        self.blow('combo_02', times,
                  self.lunged(.10, chest=(6, 0, 38), **grip((.24, -.22, 1.18), (.8, .55, .15))),
                  self.lunged(.14, chest=(8, 0, 0), **grip((-.04, -.46, 1.18), (-.1, -1, .05))),
                  self.wound(**grip((-.36, -.22, 1.20), (-.9, .35, .1))))
        self.blow('combo_03', times,
                  self.wound(**grip((-.30, -.02, 1.02), (-.3, .75, -.5))),
                  self.lunged(.08, **grip((-.02, -.46, 1.25), (.1, -.9, .35))),
                  self.lunged(.02, chest=(-6, 0, 26), **grip((.12, -.26, 1.66), (.35, .1, .95))))
        self.blow('combo_04', (.34, .48, .62, 1.15),
                  self.pose((0, .04, .12), chest=(-18, 0, 0), spine=(-8, 0, 0), **grip((-.05, -.02, 1.84), (0, .9, .4))),
                  self.lunged(.24, chest=(22, 0, 4), **grip((0, -.46, 1.02), (0, -.95, -.15))),
                  self.lunged(.28, chest=(28, 0, 4), **grip((0, -.40, .84), (0, -.85, -.45))))


class Daggers(Style):
    """One in each hand."""

    def learn(self):
        fast, forward = (.13, .22, .32, .58), (0, -.9, .2)
        self.ready(2.0, (-.24, -.30, 1.12), (.26, -.24, 1.14), (.35, -.85, .25), (-.35, -.85, .25), feet=BACK, chest=(12, 0, -12),
                   spine=(6, 0, 0), head=(-12, 0, 10))
        self.blow('combo_01', fast,
                  self.wound(right=(-.46, -.06, 1.46), blade=(-.5, .1, .8), other=(-.3, -.8, .3)),
                  self.lunged(right=(-.08, -.50, 1.28), blade=(.4, -.9, 0), other=(.3, -.3, .8)),
                  self.lunged(right=(.16, -.40, 1.12), blade=(.8, -.5, -.1), left=(.34, -.10, 1.25), other=(.5, -.6, .5)))
        self.blow('combo_02', fast,
                  self.lunged(.08, left=(.48, -.04, 1.46), other=(.5, .1, .8), right=(-.20, -.20, 1.10), blade=(.2, -.9, .2),
                              chest=(6, 0, 28)),
                  self.wound(left=(.06, -.52, 1.26), other=(-.4, -.9, 0), right=(-.36, .02, 1.14), blade=forward),
                  self.wound(left=(-.16, -.40, 1.10), other=(-.8, -.5, -.1), right=(-.38, .04, 1.14), blade=forward))
        both = lambda right, left: dict(right=right, blade=(0, -1, 0), left=left, other=(-.1, -1, 0), chest=(12, 0, 6))
        self.blow('combo_03', fast,
                  self.wound(right=(-.36, .12, 1.20), blade=(0, -1, .1), left=(.34, .08, 1.22), other=(0, -1, .1)),
                  self.lunged(.18, **both((-.06, -.58, 1.24), (.16, -.50, 1.20))),
                  self.lunged(.18, **both((-.06, -.56, 1.22), (.16, -.48, 1.18))))
        self.blow('combo_04', (.22, .32, .44, .80),
                  self.pose((0, 0, .14), right=(-.40, -.02, 1.78), blade=(-.3, .3, .9), left=(.40, -.02, 1.78), other=(.3, .3, .9),
                            chest=(-12, 0, 0)),
                  self.lunged(.20, right=(-.02, -.50, 1.14), blade=(.4, -.85, -.2), left=(.10, -.50, 1.18), other=(-.4, -.85, -.2),
                              chest=(18, 0, 0)),
                  self.lunged(.22, right=(.14, -.36, .92), blade=(.7, -.4, -.5), left=(-.06, -.38, .98), other=(-.7, -.4, -.5),
                              chest=(24, 0, 0)))


class Bow(Style):
    """It is held in the left hand, and the right one draws."""

    def learn(self):
        self.ready(2.4, (-.28, -.16, 1.00), (.28, -.24, 1.04), None, (.15, -.35, .9), feet=BACK, chest=(2, 0, -18),
                   head=(0, 0, 16))
        aiming = lambda right: self.pose((0, .02, -.05), BACK, left=(.06, -.60, 1.44), other=(0, -.12, 1), right=right,
                                         bends=(-.8, .5, .35),
                                         hips=(0, 0, -20), chest=(0, 0, -62), neck=(0, 0, 34), head=(0, 0, 42))
        nocked, drawn = aiming((-.02, -.48, 1.44)), aiming((-.16, -.08, 1.48))
        self.hits['attack'] = .50
        self.clips['attack'] = keyed(
            (0, self.at_rest), (.20, nocked), (.44, drawn, 'settle'), (.50, drawn, 'even'),
            (.56, aiming((-.30, .12, 1.42)), 'settle'),
            (.66, aiming((-.30, .12, 1.40)), 'even'), (.95, self.at_rest), rate=24)


class Charm(Style):
    """A fan or a bell: it is waved rather than struck, and the free hand leads."""

    def learn(self):
        self.ready(2.6, (-.22, -.34, 1.14), (.26, -.22, 1.06), (.25, -.55, .8), chest=(0, 0, -12), head=(0, 0, 10))
        self.blow('combo_01', STEADY,
                  self.wound(right=(-.50, -.10, 1.50), blade=(-.6, .1, .8), left=(.10, -.40, 1.24)),
                  self.lunged(.06, right=(-.06, -.52, 1.34), blade=(.2, -.9, .4), left=(.40, -.10, 1.20)),
                  self.lunged(.06, right=(.20, -.42, 1.20), blade=(.8, -.5, .2), left=(.46, .04, 1.14)))
        self.blow('combo_02', STEADY,
                  self.lunged(.05, right=(.20, -.34, 1.14), blade=(.9, -.2, .2), chest=(2, 0, 28)),
                  self.lunged(.05, right=(-.16, -.52, 1.34), blade=(-.1, -.9, .3), chest=(0, 0, 0)),
                  self.wound(right=(-.58, -.20, 1.48), blade=(-.8, -.2, .6)))
        self.blow('combo_03', STEADY,
                  self.wound(right=(-.24, -.06, 1.16), blade=(0, -.6, .7), left=(.24, -.06, 1.16)),
                  self.lunged(.12, right=(-.12, -.56, 1.32), blade=(0, -.7, .7), left=(.14, -.54, 1.32), chest=(8, 0, 0)),
                  self.lunged(.12, right=(-.14, -.55, 1.34), blade=(0, -.6, .8), left=(.16, -.53, 1.34), chest=(8, 0, 0)))
        self.blow('combo_04', (.34, .46, .58, 1.05),
                  self.pose((0, .02, .04), right=(-.30, -.08, 1.84), blade=(-.2, .1, 1), left=(.30, -.08, 1.84), chest=(-12, 0, 0),
                            head=(-10, 0, 0)),
                  self.lunged(.16, right=(-.14, -.52, 1.16), blade=(0, -.9, .2), left=(.16, -.50, 1.16), chest=(16, 0, 0)),
                  self.lunged(.16, right=(-.20, -.46, 1.02), blade=(0, -.9, 0), left=(.22, -.44, 1.02), chest=(18, 0, 0)))
