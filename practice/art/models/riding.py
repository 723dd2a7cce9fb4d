"""How people ride, and fight from the saddle. Their hips stay where they are: the client seats them on the horse."""
import math

import numpy as np

from poses import STEADY, Style
from rig import Clip, Reach


# The legs hold on to the horse.
ASTRIDE = [Reach('leg' + side, (s * .37, -.10, .36), (-8, 0, s * 10), bends=(s * .6, -1, .2)) for side, s in (('_l', 1), ('_r', -1))]


def in_the_saddle(rig, clip):
    """What somebody does on foot, done by a rider."""
    def pose(t):
        seated = {name: turn for name, turn in clip.pose(t).items() if name != 'hips'} | {'offset': np.zeros(3)}
        for leg in ASTRIDE:
            rig.stretch(seated, leg)
        return seated
    return Clip(clip.length, pose, clip.rate)


class Rider(Style):
    def seated(self, right=(-.10, -.36, 1.16), left=(.08, -.36, 1.14), blade=None, **turns):
        return self.rig.pose((0, 0, 0), turns, ASTRIDE + [Reach('arm_l', left), Reach('arm_r', right, blade=blade)])

    def going(self, length, lean, strength, rate):
        """With the horse: strength tells how much it shakes the rider."""
        def pose(t):
            wave = math.sin(2 * math.pi * t)
            reins = -.38 - .02 * wave
            return self.seated((-.10, reins, 1.14), (.08, reins, 1.12), spine=(lean + strength * wave, 0, 0),
                               chest=(lean * .6 - strength * wave, 0, 0), head=(-lean, 0, 0), cape=(lean * 2.4 + 4 * wave, 0, 0),
                               train=(lean + 5 * wave, 0, 0))
        return Clip(length, pose, rate)

    def learn(self):
        self.clips |= {'wait': self.going(2.4, 1, 1, 8), 'walk': self.going(1.0, 3, 3, 12), 'run': self.going(.5, 16, 5, 15)}
        self.at_rest = self.seated()

        def reaching(right, blade, turn, tilt=0):
            """The rider turns and leans to the side of the blow."""
            return self.seated(right, blade=blade, spine=(4, tilt, turn * .5), chest=(6, tilt, turn), head=(0, 0, -turn))

        for name in ('attack', 'combo_01'):                    # down on the right side
            self.blow(name, STEADY,
                      reaching((-.46, .02, 1.72), (-.4, .6, .7), -24),
                      reaching((-.56, -.36, 1.20), (-.5, -.85, 0), 8, -8),
                      reaching((-.50, .02, .94), (-.5, .6, -.6), -4, -10))
        self.blow('combo_02', STEADY,                          # and up again
                  reaching((-.48, .08, .98), (-.4, .7, -.5), -20, -6),
                  reaching((-.50, -.42, 1.24), (-.3, -.95, .1), 4, -6),
                  reaching((-.20, -.34, 1.70), (.1, -.1, 1), 12))
        self.blow('combo_03', STEADY,                          # down on the left side
                  reaching((.10, -.18, 1.74), (.5, .5, .7), 24),
                  reaching((.32, -.42, 1.26), (.5, -.85, .1), 26, 8),
                  reaching((.46, -.22, 1.02), (.8, .1, -.6), 30, 10))
