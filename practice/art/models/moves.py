"""How people move. Every clip is made of a few poses; hands and feet are told where to be, in metres, and what points where.

The man's right is -x and he looks along -y. Names follow the client's: the weapon, two underscores, and the motion."""
import math

import numpy as np

from rig import STILL, Clip, Reach, degrees, keyed, mix, moved, times

ANKLE = .095
FEET = {'left': (.115, -.02), 'right': (-.115, .03)}
LUNGE = {'left': (.13, -.36), 'right': (-.15, .30)}
BACK = {'left': (.13, .05), 'right': (-.17, .26)}


class Moves:
    def __init__(self, rig, woman):
        self.rig, self.woman = rig, woman
        self.hits = {}                    # seconds until a blow lands, by the clip

    def pose(self, offset=(0, 0, -.015), feet=FEET, left=None, right=None, blade=None, other=None,
             bends=None, **turns):
        """left and right: where the wrists are; blade and other: where the things in the right and left hand point."""
        narrow = .84 if self.woman else 1
        reach = [Reach('leg' + side, (feet[word][0] * narrow, feet[word][1], ANKLE + max(0, offset[2])), (0, 0, turn))
                 for side, word, turn in (('_l', 'left', 14), ('_r', 'right', -20))]
        if left is not None:
            reach.append(Reach('arm_l', left, blade=other))
        if right is not None:
            reach.append(Reach('arm_r', right, blade=blade, bends=bends))
        return self.rig.pose(offset, turns, reach)

    # ---- standing

    def breathing(self, length, right, left, blade=None, other=None, sway=1.0, **more):
        """Stands and breathes. What is given is the middle."""
        def pose(t):
            breath, slow = math.sin(2 * math.pi * t), math.sin(2 * math.pi * t - .9)
            up = np.array((0, 0, .006 * breath))
            turns = {'spine': (1 + .8 * breath, 0, 0), 'chest': (1 - 1.6 * breath, 0, 0), 'neck': (2, 0, 0),
                     'head': (-2 + .8 * slow, 0, 2.5 * slow), 'cape': (2 + 1.5 * slow, 0, 0), 'train': (2 + 2 * breath, 0, 0)}
            for name, angles in more.items():
                if name in turns:
                    turns[name] = tuple(np.add(turns[name], angles))
            rest = {name: value for name, value in more.items() if name not in turns}
            return self.pose((.012 * sway * slow, 0, -.022 + .005 * breath), left=np.add(left, up), right=np.add(right, up),
                             blade=blade, other=other, **turns, **rest)
        return Clip(length, pose, 8)

    # ---- going

    def gait(self, length, stride, contact, lift, lean, drop, arms, rate=20):
        """stride: how far a foot goes back on the ground; contact: for which part of the time it stands there."""
        def pose(t):
            t -= .25                                           # a foot touches the ground a quarter through, the other one later
            turn = 2 * math.pi * t
            bob = math.cos(2 * turn - 2 * math.pi * contact)
            offset = (0, 0, drop - .5 * lift * .16 * bob)
            sway = 5 * math.sin(turn) if self.woman else 0
            turns = {'hips': (lean, sway, 9 * math.cos(turn)), 'spine': (lean * .3, 0, -6 * math.cos(turn)),
                     'chest': (lean * .3, 0, -13 * math.cos(turn)), 'neck': (-lean * .6, 0, 4 * math.cos(turn)),
                     'head': (-lean * .8, 0, 6 * math.cos(turn)), 'cape': (lean * 3.2 + 4 * bob, 0, 3 * math.cos(turn)),
                     'train': (lean * 1.6 + 8 * math.cos(2 * turn - 1.4), 0, 5 * math.cos(turn - .6))}
            reach = []
            for side, s, start in (('_l', 1, 0), ('_r', -1, .5)):
                u = (t + start) % 1
                if u < contact:                                # on the ground, from before to behind
                    part = u / contact
                    y, z = -stride * .46 + stride * part, 0
                    pitch = -14 * max(0, 1 - part * 4) + 42 * max(0, (part - .6) / .4) ** 1.3
                    z = .085 * max(0, (part - .6) / .4) ** 1.3
                else:
                    part = (u - contact) / (1 - contact)
                    eased = part * part * (3 - 2 * part)
                    y = stride * .54 - stride * eased
                    z = .085 * (1 - part) + lift * math.sin(math.pi * min(1, part * 1.06)) * (1.15 - .45 * part)
                    pitch = 42 + 34 * math.sin(math.pi * min(1, part * 1.7)) - 56 * eased
                reach.append(Reach('leg' + side, (s * (.085 if lift > .15 else .10), y, ANKLE + z), (pitch, 0, s * 5)))
            turns |= arms(math.cos(turn))
            return self.rig.pose(offset, turns, reach)
        return Clip(length, pose, rate)

    def run(self, right=None):
        def arms(swing):
            turns = {'arm_l': (8 + 44 * swing, 16, 0), 'arm_r': (8 - 44 * swing, -16, 0), 'fore_l': (-78 + 22 * swing, 0, 16),
                     'fore_r': (-78 - 22 * swing, 0, -16), 'hand_r': (50, 0, 0)}
            return turns | (right(swing) if right else {})
        return self.gait(.56, .92, .30, .30, 12 if not self.woman else 10, -.055, arms, 25)

    def walk(self, right=None):
        def arms(swing):
            turns = {'arm_l': (2 + 20 * swing, 12, 0), 'arm_r': (2 - 20 * swing, -12, 0), 'fore_l': (-20 + 8 * swing, 0, 8),
                     'fore_r': (-20 - 8 * swing, 0, -8)}
            return turns | (right(swing) if right else {})
        return self.gait(1.0, .62, .60, .09, 2, -.03, arms, 15)

    # ---- fighting

    def blow(self, name, ready, windup, hit, follow, times=(.20, .32, .43, .80)):
        """Draws back, strikes faster and faster, swings out and comes back."""
        self.hits[name] = times[1]
        return keyed((0, ready), (times[0], windup, 'settle'), (times[1], hit, 'strike'), (times[2], follow, 'settle'),
                     (times[2] + .06, follow, 'even'), (times[3], ready), rate=24)

    def wound(self, **more):
        """Weight on the right leg, turned away to draw back."""
        return self.pose((-.02, .07, -.07), BACK, **{'hips': (-3, 0, -16), 'spine': (-3, 0, -12), 'chest': (-4, 0, -22), 'neck': (2, 0, 20),
                                                     'head': (2, 0, 22), 'cape': (4, 0, -6), 'left': (.26, -.34, 1.28)} | more)

    def lunged(self, deep=.13, **more):
        return self.pose((0, -.10, -deep), LUNGE, **{'hips': (8, 0, 12), 'spine': (6, 0, 12), 'chest': (8, 0, 20), 'neck': (-4, 0, -18),
                                                     'head': (-6, 0, -20), 'cape': (12, 0, 8), 'train': (12, 0, 0),
                                                     'left': (.44, .16, 1.15)} | more)

    def sword(self):
        """A sword in the right hand."""
        ready = self.breathing(2.4, (-.30, -.20, 1.02), (.31, -.05, .97), (.22, -.88, .30), chest=(3, 0, -14), head=(0, 0, 12), feet=BACK)
        at = ready.pose(0)
        return {
            'wait': ready,
            'combo_01': self.blow('combo_01', at, self.wound(right=(-.36, .02, 1.76), blade=(-.25, .65, .7)),
                                  self.lunged(right=(-.10, -.50, 1.36), blade=(.1, -.95, .25)),
                                  self.lunged(right=(.20, -.40, 1.00), blade=(.65, -.45, -.55))),
            'combo_02': self.blow('combo_02', at, self.lunged(.08, right=(.22, -.30, 1.36), blade=(.85, .25, .35), chest=(4, 0, 34)),
                                  self.lunged(.11, right=(-.14, -.52, 1.26), blade=(-.05, -1, .05), chest=(6, 0, 2)),
                                  self.wound(right=(-.62, -.16, 1.22), blade=(-.95, .15, .10)), (.17, .28, .40, .72)),
            'combo_03': self.blow('combo_03', at, self.wound(right=(-.34, .16, 1.24), blade=(.06, -1, .02), chest=(0, 0, -36)),
                                  self.lunged(.18, right=(-.06, -.62, 1.30), blade=(.0, -1, .02)),
                                  self.lunged(.18, right=(-.06, -.60, 1.29), blade=(.0, -1, -.04)), (.18, .28, .42, .72)),
            'combo_04': self.blow('combo_04', at, self.pose((0, .04, .10), {'left': (.12, -.12), 'right': (-.14, .10)}, right=(-.12, .02, 1.92),
                                                            blade=(.05, .85, .5), left=(.08, -.05, 1.86), chest=(-16, 0, -8), spine=(-8, 0, 0)),
                                  self.lunged(.20, right=(-.04, -.52, 1.14), blade=(0, -.92, -.30), left=(.10, -.44, 1.04), chest=(20, 0, 6)),
                                  self.lunged(.24, right=(.02, -.42, .86), blade=(0, -.78, -.62), left=(.14, -.32, .82), chest=(26, 0, 8)),
                                  (.30, .42, .54, 1.0)),
        }

    def great_sword(self):
        """Both hands on one hilt."""
        def grips(place, blade):
            blade = np.array(blade) / np.linalg.norm(blade)
            return {'right': place, 'blade': blade, 'left': np.array(place) - blade * .13 + (.03, 0, 0), 'other': blade}
        ready = self.breathing(2.6, chest=(4, 0, -10), head=(0, 0, 8), feet=BACK, **grips((-.10, -.33, 1.04), (.05, -.62, .78)))
        at = ready.pose(0)
        times = (.26, .40, .54, .95)
        return {
            'wait': ready,
            'combo_01': self.blow('combo_01', at, self.wound(**grips((-.28, -.04, 1.62), (-.35, .65, .65))),
                                  self.lunged(**grips((-.02, -.46, 1.30), (.05, -.95, .2))),
                                  self.lunged(.17, **grips((.22, -.34, .98), (.7, -.4, -.5))), times),
            'combo_02': self.blow('combo_02', at, self.lunged(.10, chest=(6, 0, 38), **grips((.24, -.22, 1.18), (.8, .55, .15))),
                                  self.lunged(.14, chest=(8, 0, 0), **grips((-.04, -.46, 1.18), (-.1, -1, .05))),
                                  self.wound(**grips((-.36, -.22, 1.20), (-.9, .35, .1))), times),
            'combo_03': self.blow('combo_03', at, self.wound(**grips((-.30, -.02, 1.02), (-.3, .75, -.5))),
                                  self.lunged(.08, **grips((-.02, -.46, 1.25), (.1, -.9, .35))),
                                  self.lunged(.02, chest=(-6, 0, 26), **grips((.12, -.26, 1.66), (.35, .1, .95))), times),
            'combo_04': self.blow('combo_04', at, self.pose((0, .04, .12), chest=(-18, 0, 0), spine=(-8, 0, 0), **grips((-.05, -.02, 1.84), (0, .9, .4))),
                                  self.lunged(.24, chest=(22, 0, 4), **grips((0, -.46, 1.02), (0, -.95, -.15))),
                                  self.lunged(.28, chest=(28, 0, 4), **grips((0, -.40, .84), (0, -.85, -.45))), (.34, .48, .62, 1.15)),
        }

    def daggers(self):
        """One in each hand."""
        ready = self.breathing(2.0, (-.24, -.30, 1.12), (.26, -.24, 1.14), (.35, -.85, .25), (-.35, -.85, .25), feet=BACK,
                               chest=(12, 0, -12), spine=(6, 0, 0), head=(-12, 0, 10))
        at = ready.pose(0)
        fast = (.13, .22, .32, .58)
        cross = self.lunged(right=(.16, -.40, 1.12), blade=(.8, -.5, -.1), left=(.34, -.10, 1.25), other=(.5, -.6, .5))
        return {
            'wait': ready,
            'combo_01': self.blow('combo_01', at, self.wound(right=(-.46, -.06, 1.46), blade=(-.5, .1, .8), other=(-.3, -.8, .3)),
                                  self.lunged(right=(-.08, -.50, 1.28), blade=(.4, -.9, 0), other=(.3, -.3, .8)), cross, fast),
            'combo_02': self.blow('combo_02', at, self.lunged(.08, left=(.48, -.04, 1.46), other=(.5, .1, .8), right=(-.20, -.20, 1.10), blade=(.2, -.9, .2), chest=(6, 0, 28)),
                                  self.wound(left=(.06, -.52, 1.26), other=(-.4, -.9, 0), right=(-.36, .02, 1.14), blade=(0, -.9, .2)),
                                  self.wound(left=(-.16, -.40, 1.10), other=(-.8, -.5, -.1), right=(-.38, .04, 1.14), blade=(0, -.9, .2)), fast),
            'combo_03': self.blow('combo_03', at, self.wound(right=(-.36, .12, 1.20), blade=(0, -1, .1), left=(.34, .08, 1.22), other=(0, -1, .1)),
                                  self.lunged(.18, right=(-.06, -.58, 1.24), blade=(0, -1, 0), left=(.16, -.50, 1.20), other=(-.1, -1, 0), chest=(12, 0, 6)),
                                  self.lunged(.18, right=(-.06, -.56, 1.22), blade=(0, -1, 0), left=(.16, -.48, 1.18), other=(-.1, -1, 0), chest=(12, 0, 6)), fast),
            'combo_04': self.blow('combo_04', at, self.pose((0, 0, .14), right=(-.40, -.02, 1.78), blade=(-.3, .3, .9), left=(.40, -.02, 1.78), other=(.3, .3, .9), chest=(-12, 0, 0)),
                                  self.lunged(.20, right=(-.02, -.50, 1.14), blade=(.4, -.85, -.2), left=(.10, -.50, 1.18), other=(-.4, -.85, -.2), chest=(18, 0, 0)),
                                  self.lunged(.22, right=(.14, -.36, .92), blade=(.7, -.4, -.5), left=(-.06, -.38, .98), other=(-.7, -.4, -.5), chest=(24, 0, 0)), (.22, .32, .44, .80)),
        }

    def bow(self):
        ready = self.breathing(2.4, (-.28, -.16, 1.00), (.28, -.24, 1.04), None, (.15, -.35, .9), chest=(2, 0, -18), head=(0, 0, 16), feet=BACK)
        at = ready.pose(0)
        aim = lambda right, chest=-62: self.pose((0, .02, -.05), BACK, left=(.06, -.60, 1.44), other=(0, -.12, 1), right=right,
                                                 bends=(-.8, .5, .35), hips=(0, 0, -20), chest=(0, 0, chest), neck=(0, 0, 34), head=(0, 0, 42))
        self.hits['attack'] = .50
        shot = keyed((0, at), (.20, aim((-.02, -.48, 1.44))), (.44, aim((-.16, -.08, 1.48)), 'settle'), (.50, aim((-.16, -.08, 1.48)), 'even'),
                     (.56, aim((-.30, .12, 1.42)), 'settle'), (.66, aim((-.30, .12, 1.40)), 'even'), (.95, at), rate=24)
        return {'wait': ready, 'attack': shot}

    def charm(self):
        """A fan or a bell: it is waved rather than struck, and the free hand leads."""
        ready = self.breathing(2.6, (-.22, -.34, 1.14), (.26, -.22, 1.06), (.25, -.55, .8), chest=(0, 0, -12), head=(0, 0, 10))
        at = ready.pose(0)
        return {
            'wait': ready,
            'combo_01': self.blow('combo_01', at, self.wound(right=(-.50, -.10, 1.50), blade=(-.6, .1, .8), left=(.10, -.40, 1.24)),
                                  self.lunged(.06, right=(-.06, -.52, 1.34), blade=(.2, -.9, .4), left=(.40, -.10, 1.20)),
                                  self.lunged(.06, right=(.20, -.42, 1.20), blade=(.8, -.5, .2), left=(.46, .04, 1.14))),
            'combo_02': self.blow('combo_02', at, self.lunged(.05, right=(.20, -.34, 1.14), blade=(.9, -.2, .2), chest=(2, 0, 28)),
                                  self.lunged(.05, right=(-.16, -.52, 1.34), blade=(-.1, -.9, .3), chest=(0, 0, 0)),
                                  self.wound(right=(-.58, -.20, 1.48), blade=(-.8, -.2, .6))),
            'combo_03': self.blow('combo_03', at, self.wound(right=(-.24, -.06, 1.16), blade=(0, -.6, .7), left=(.24, -.06, 1.16)),
                                  self.lunged(.12, right=(-.12, -.56, 1.32), blade=(0, -.7, .7), left=(.14, -.54, 1.32), chest=(8, 0, 0)),
                                  self.lunged(.12, right=(-.14, -.55, 1.34), blade=(0, -.6, .8), left=(.16, -.53, 1.34), chest=(8, 0, 0))),
            'combo_04': self.blow('combo_04', at, self.pose((0, .02, .04), right=(-.30, -.08, 1.84), blade=(-.2, .1, 1), left=(.30, -.08, 1.84), chest=(-12, 0, 0), head=(-10, 0, 0)),
                                  self.lunged(.16, right=(-.14, -.52, 1.16), blade=(0, -.9, .2), left=(.16, -.50, 1.16), chest=(16, 0, 0)),
                                  self.lunged(.16, right=(-.20, -.46, 1.02), blade=(0, -.9, 0), left=(.22, -.44, 1.02), chest=(18, 0, 0)), (.34, .46, .58, 1.05)),
        }

    def fists(self):
        ready = self.breathing(3.2, (-.27, -.05, .945), (.27, -.03, .945), chest=(0, 0, -3))
        at = ready.pose(0)
        guard = dict(left=(.14, -.36, 1.36))
        punch = self.blow('attack', at, self.wound(right=(-.26, .02, 1.26), **guard),
                          self.lunged(.08, right=(-.02, -.56, 1.42), left=(.22, -.22, 1.26)),
                          self.lunged(.08, right=(-.02, -.54, 1.41), left=(.22, -.22, 1.26)), (.14, .23, .32, .60))
        whirl_at = lambda turn, right, blade: self.pose((0, -.04, -.12), LUNGE, right=right, blade=blade, chest=(8, 0, turn), spine=(4, 0, turn * .4))
        return {
            'wait': ready, 'walk': self.walk(), 'run': self.run(), 'attack': punch,
            'combo_05': self.blow('combo_05', at, self.wound(right=(-.40, -.02, .92), blade=(-.4, .5, -.7)),
                                  self.lunged(.08, right=(-.10, -.52, 1.26), blade=(.1, -.9, .4)),
                                  self.lunged(.03, right=(.10, -.30, 1.74), blade=(.3, .1, .95))),
            'combo_06': self.blow('combo_06', at, whirl_at(-40, (-.60, .00, 1.25), (-.8, .6, 0)), whirl_at(10, (-.16, -.52, 1.22), (0, -1, 0)),
                                  whirl_at(46, (.26, -.30, 1.16), (.9, .3, 0))),
            'combo_07': self.blow('combo_07', at, self.pose((0, .02, .16), right=(-.20, .02, 1.88), blade=(0, .8, .6), chest=(-16, 0, -10)),
                                  self.lunged(.24, right=(0, -.50, 1.08), blade=(.1, -.9, -.3), chest=(22, 0, 10)),
                                  self.lunged(.26, right=(.10, -.38, .86), blade=(.3, -.7, -.6), chest=(26, 0, 14)), (.30, .42, .56, 1.0)),
            'combo_08': self.blow('combo_08', at, self.wound(right=(-.50, .06, 1.52), blade=(-.5, .5, .7), left=(.40, -.02, 1.5)),
                                  self.lunged(.20, right=(.04, -.54, 1.22), blade=(.5, -.85, 0), left=(.06, -.52, 1.30)),
                                  self.lunged(.20, right=(.24, -.36, 1.02), blade=(.8, -.3, -.4), left=(-.10, -.42, 1.2)), (.24, .36, .50, .95)),
        }

    # ---- being hit

    def hurt(self):
        at = self.breathing(3.2, (-.27, -.05, .945), (.27, -.03, .945)).pose(0)
        front = self.pose((0, .10, -.07), BACK, hips=(-8, 0, 0), spine=(-8, 0, 8), chest=(-12, 0, 16), neck=(10, 0, 0), head=(16, 5, -12),
                          left=(.34, -.30, 1.22), right=(-.44, -.14, 1.10))
        behind = self.pose((0, -.10, -.09), LUNGE, hips=(10, 0, 0), spine=(6, 0, -8), chest=(-10, 0, -12), head=(-24, 0, 8),
                           left=(.46, .06, 1.20), right=(-.48, .10, 1.24))
        reel = lambda pose: keyed((0, at), (.08, pose, 'settle'), (.17, pose, 'even'), (.45, at), rate=20)

        stagger = self.pose((0, .02, -.24), hips=(8, 0, 0), spine=(14, 0, 6), chest=(18, 0, 10), neck=(14, 0, 0), head=(16, 0, -8),
                            left=(.12, -.26, 1.00), right=(-.30, -.18, .80))
        falling = self.rig.pose((0, .26, -.58), {'hips': (-38, 0, 6), 'thigh_l': (-58, -6, 0), 'calf_l': (88, 0, 0), 'thigh_r': (-40, 10, 0),
                                                 'calf_r': (80, 0, 0), 'spine': (6, 0, 4), 'chest': (8, 0, 6), 'neck': (18, 0, 0), 'head': (18, 0, 0),
                                                 'arm_l': (-30, -30, 0), 'fore_l': (-40, 0, 10), 'arm_r': (-24, 34, 0), 'fore_r': (-36, 0, 0),
                                                 'hand_r': (40, 0, 0), 'cape': (40, 0, 0), 'train': (20, 0, 0)})
        lying = self.rig.pose((0, .40, -.825), {'hips': (-88, 0, 8), 'thigh_l': (-26, -8, 0), 'calf_l': (40, 0, 0), 'foot_l': (10, 0, 0),
                                                'thigh_r': (-2, 12, 0), 'calf_r': (6, 0, 0), 'foot_r': (24, 0, -16), 'neck': (4, 0, 0), 'head': (-4, 0, 26),
                                                'arm_l': (4, -48, 0), 'fore_l': (-14, 0, 10), 'arm_r': (4, 30, 0), 'fore_r': (-10, 0, -20), 'hand_r': (80, 0, 0)})
        tumbling = self.rig.pose((0, -.18, -.50), {'hips': (52, 0, -6), 'thigh_l': (-70, -6, 0), 'calf_l': (74, 0, 0), 'thigh_r': (-40, 8, 0), 'calf_r': (60, 0, 0),
                                                   'chest': (-10, 0, 0), 'head': (-20, 0, 0), 'arm_l': (-80, -16, 0), 'arm_r': (-84, 16, 0), 'fore_l': (-30, 0, 0), 'fore_r': (-30, 0, 0)})
        prone = self.rig.pose((0, -.46, -.83), {'hips': (88, 0, -6), 'thigh_l': (4, -10, 0), 'calf_l': (8, 0, 0), 'foot_l': (50, 0, 0), 'thigh_r': (0, 8, 0),
                                                'calf_r': (20, 0, 0), 'foot_r': (50, 0, 0), 'chest': (-4, 0, 0), 'neck': (-12, 0, 0), 'head': (-12, 0, 40),
                                                'arm_l': (-150, -30, 0), 'fore_l': (-20, 0, 40), 'arm_r': (0, 34, 0), 'fore_r': (-8, 0, 0)})
        kneeling = self.pose((0, .06, -.42), {'left': (.14, -.20), 'right': (-.14, .16)}, hips=(12, 0, 0), spine=(14, 0, 0), chest=(16, 0, 0), head=(-16, 0, 0),
                             left=(.20, -.34, .62), right=(-.34, -.20, .40))
        bounce = mix(lying, falling, .10)
        fall = [(.34, falling, 'strike'), (.50, lying, 'strike'), (.60, bounce, 'settle'), (.70, lying, 'strike')]
        drop = [(.30, tumbling, 'strike'), (.48, prone, 'strike'), (.56, mix(prone, tumbling, .08), 'settle'), (.66, prone, 'strike')]
        later = lambda keys, by: [(time + by, *rest) for time, *rest in keys]
        return {
            'front_damage': reel(front), 'damage_1': reel(front), 'back_damage': reel(behind),
            'dead': keyed((0, at), (.14, front, 'settle'), (.40, stagger), *later(fall, .34), (1.4, lying, 'even'), rate=20),
            'back_dead': keyed((0, at), (.14, behind, 'settle'), *later(drop, .12), (1.1, prone, 'even'), rate=20),
            'damage_flying': keyed((0, at), (.10, front, 'settle'), *fall, (.9, lying, 'even'), rate=20),
            'back_damage_flying': keyed((0, at), (.10, behind, 'settle'), *drop, (.9, prone, 'even'), rate=20),
            'standup': keyed((0, lying), (.45, kneeling), (.9, at), rate=15),
            'back_standup': keyed((0, prone), (.45, kneeling), (.9, at), rate=15),
        }

    # ---- riding: the hips stay on the saddle

    def riding(self):
        seat = {'left': (.36, -.10), 'right': (-.36, -.10)}

        def rider(right=(-.10, -.36, 1.16), left=(.08, -.36, 1.14), blade=None, **turns):
            reach = [Reach('leg' + side, (s * .37, -.10, .36), (-8, 0, s * 10), bends=(s * .6, -1, .2)) for side, s in (('_l', 1), ('_r', -1))]
            reach += [Reach('arm_l', left), Reach('arm_r', right, blade=blade)]
            return self.rig.pose((0, 0, 0), turns, reach)

        def going(length, lean, strength, rate):
            def pose(t):
                wave = math.sin(2 * math.pi * t)
                return rider((-.10, -.38 - .02 * wave, 1.14), (.08, -.38 - .02 * wave, 1.12), spine=(lean + strength * wave, 0, 0),
                             chest=(lean * .6 - strength * wave, 0, 0), head=(-lean, 0, 0), cape=(lean * 2.4 + 4 * wave, 0, 0), train=(lean + 5 * wave, 0, 0))
            return Clip(length, pose, rate)
        at = rider()
        sweep = lambda name, *places: self.blow(name, at, *(rider(right, blade=blade, spine=(4, tilt, turn * .5), chest=(6, tilt, turn), head=(0, 0, -turn))
                                                            for right, blade, turn, tilt in places))
        return {
            'wait': going(2.4, 1, 1, 8), 'walk': going(1.0, 3, 3, 12), 'run': going(.5, 16, 5, 15),
            'attack': sweep('attack', ((-.46, .02, 1.72), (-.4, .6, .7), -24, 0), ((-.56, -.36, 1.20), (-.5, -.85, 0), 8, -8), ((-.50, .02, .94), (-.5, .6, -.6), -4, -10)),
            'combo_01': sweep('combo_01', ((-.46, .02, 1.72), (-.4, .6, .7), -24, 0), ((-.56, -.36, 1.20), (-.5, -.85, 0), 8, -8), ((-.50, .02, .94), (-.5, .6, -.6), -4, -10)),
            'combo_02': sweep('combo_02', ((-.48, .08, .98), (-.4, .7, -.5), -20, -6), ((-.50, -.42, 1.24), (-.3, -.95, .1), 4, -6), ((-.20, -.34, 1.70), (.1, -.1, 1), 12, 0)),
            'combo_03': sweep('combo_03', ((.10, -.18, 1.74), (.5, .5, .7), 24, 0), ((.32, -.42, 1.26), (.5, -.85, .1), 26, 8), ((.46, -.22, 1.02), (.8, .1, -.6), 30, 10)),
        }

    # ---- before the game, skills and feelings

    def scenes(self):
        at = self.breathing(3.2, (-.27, -.05, .945), (.27, -.03, .945), chest=(0, 0, -3))
        rest = at.pose(0)
        proud = self.pose((0, 0, 0), right=(-.14, -.36, 1.60), blade=(.1, -.25, 1), left=(.22, -.10, 1.02), chest=(-6, 0, 8), head=(-6, 0, 0))
        nod = self.pose((0, -.02, -.03), right=(-.08, -.30, 1.26), blade=(.5, -.2, .9), left=(.24, -.02, .96), spine=(8, 0, 0), chest=(10, 0, 0), head=(12, 0, 0))
        up = self.pose((0, 0, 0), right=(-.24, -.10, 1.90), blade=(0, -.1, 1), left=(.24, -.10, 1.90), chest=(-10, 0, 0), head=(-16, 0, 0))
        low = self.pose((0, 0, -.12), right=(-.14, -.36, 1.06), blade=(0, -.5, .8), left=(.14, -.36, 1.06), spine=(8, 0, 0), chest=(10, 0, 0))
        push = self.lunged(.16, right=(-.10, -.58, 1.34), blade=(0, -.5, .85), left=(.12, -.56, 1.34), chest=(8, 0, 0))
        drawn = self.wound(right=(-.30, .06, 1.20), blade=(0, -.5, .8), left=(.22, -.02, 1.20))
        leap = self.pose((0, -.05, .34), {'left': (.12, -.10), 'right': (-.12, .22)}, right=(-.12, .04, 1.92), blade=(0, .8, .5), left=(.06, 0, 1.86), chest=(-18, 0, 0))
        smash = self.lunged(.30, right=(0, -.46, .96), blade=(0, -.9, -.3), left=(.12, -.38, .92), chest=(26, 0, 0))

        def whirl(t):
            """Once around, with the blade held out."""
            spin = 360 * min(1, t / .8) ** 1.2
            pose = self.pose((0, 0, -.10), right=(-.62, -.16, 1.22), blade=(-.95, -.3, 0), left=(.50, -.06, 1.24), spine=(6, 0, 0), chest=(4, 0, -10))
            return self.rig_turned(mix(rest, pose, min(1, 6 * t, 5 * (1 - t))), spin)

        claps = [(.3 + .12 * i, self.pose(right=(-.05 - .09 * (i % 2), -.36, 1.30), left=(.05 + .09 * (i % 2), -.36, 1.30), head=(4, 0, 0))) for i in range(12)]

        def dance(t):
            beat, slow = math.sin(8 * math.pi * t), math.sin(4 * math.pi * t)
            feet = {'left': (.14, -.06 * max(0, slow)), 'right': (-.14, .06 * min(0, slow))}
            return self.pose((.05 * slow, 0, -.05 + .025 * beat), feet, hips=(0, 4 * slow, 10 * slow), spine=(2, -6 * slow, -6 * slow), chest=(0, -4 * slow, -10 * slow),
                             head=(4 * beat, 4 * slow, 0), right=(-.32, -.26, 1.40 + .20 * slow), left=(.32, -.26, 1.40 - .20 * slow))
        bow = self.pose((0, .08, -.03), spine=(24, 0, 0), chest=(22, 0, 0), head=(14, 0, 0), right=(-.14, -.46, .92), left=(.14, -.46, .92))
        return {
            'intro_wait': at,
            'intro_selected': keyed((0, rest), (.45, proud, 'settle'), (1.1, proud, 'even'), (1.5, nod), (1.9, nod, 'even'), (2.4, rest), rate=15),
            'skill_strike': keyed((0, rest), (.22, low), (.50, leap, 'settle'), (.68, smash, 'strike'), (.95, smash, 'even'), (1.35, rest), rate=20),
            'skill_whirl': Clip(1.0, whirl, 24),
            'skill_cast': keyed((0, rest), (.35, drawn, 'settle'), (.50, drawn, 'even'), (.62, push, 'strike'), (.95, push, 'even'), (1.3, rest), rate=20),
            'skill_bless': keyed((0, rest), (.35, low), (.75, up, 'settle'), (1.10, up, 'even'), (1.5, rest), rate=15),
            'skill_shot': Moves.bow(self)['attack'],
            'action_clap': keyed((0, rest), *claps, (2.1, rest), rate=15),
            'action_cheers_1': keyed((0, rest), (.25, low), (.45, up, 'settle'), (.65, low), (.85, up, 'settle'), (1.05, low), (1.25, up, 'settle'), (1.7, rest), rate=15),
            'action_dance_1': Clip(2.4, dance, 12),
            'action_congratulation': keyed((0, rest), (.5, bow), (1.1, bow, 'even'), (1.7, rest), rate=12),
        }

    def rig_turned(self, pose, spin):
        """The whole figure turned about its own middle."""
        turn = degrees(0, 0, spin)
        hips = np.array(self.rig.bones['hips'].start)
        place = moved(turn, (hips + pose['offset']) * (1, 1, 0)) + (0, 0, (hips + pose['offset'])[2])
        return pose | {'hips': times(turn, pose.get('hips', STILL)), 'offset': place - hips}


STYLES = {'onehand_sword': Moves.sword, 'twohand_sword': Moves.great_sword, 'dualhand_sword': Moves.daggers, 'bow': Moves.bow,
          'bell': Moves.charm, 'fan': Moves.charm, 'horse': Moves.riding}


def clips_of(rig, woman):
    """All clips of a person by their names, and of each blow how long it takes and when it lands: {mode: {blow: (length, hit)}}."""
    clips, blows = {}, {}
    for mode, make in [('general', Moves.fists), *STYLES.items()]:
        moves = Moves(rig, woman)
        made = make(moves)
        clips |= {f'{mode}__{name}': clip for name, clip in made.items()}
        blows[mode] = {name: (made[name].length, hit) for name, hit in moves.hits.items()}
    moves = Moves(rig, woman)
    mounted = {'horse_skill_wildattack': 'horse__combo_01', 'horse_skill_charge': 'horse__combo_02', 'horse_skill_splash': 'horse__combo_03'}
    return clips | {name: clips[same] for name, same in mounted.items()} | moves.hurt() | moves.scenes(), blows


# Many skills look alike. By class, the client's words for those that share a clip, skill_strike for example.
SKILLS = {
    0: {'strike': 'samyeon tanhwan daejin noegeom', 'whirl': 'palbang gigongcham', 'cast': 'gyeoksan geompung', 'bless': 'jeongwi geomgyeong gihyeol cheongeun'},
    1: {'strike': 'amseup seomjeon', 'whirl': 'gungsin charyun', 'cast': 'sangong', 'bless': 'eunhyeong gyeonggong', 'shot': 'yeonsa gwangyeok hwajo dokgigung seomgwang'},
    2: {'whirl': 'yonggwon', 'cast': 'swaeryeong pabeop maryeong hwayeom muyeong tusok mahwan', 'bless': 'gwigeom gongpo jumagap heuksin'},
    3: {'cast': 'bipabu yongpa paeryong noejeon byeorak pokroe', 'bless': 'hosin boho gicheon jeongeop kwaesok jeungryeok'},
}


def skill_aliases():
    return {job: {word: {'gr2': clip} for clip, words in clips.items() for word in words.split()} for job, clips in SKILLS.items()}


# What a body brings along for itself; the rest comes from the file that all bodies share.
OWN_CLIPS = ('intro_wait', 'intro_selected', 'general__wait', 'general__walk', 'general__run', 'general__attack', 'front_damage', 'dead')
