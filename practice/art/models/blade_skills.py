"""Skills of those who fight with blades and bows: chains of blows in which the whole body moves."""

import numpy as np

from fighting import Bow, Fighter
from poses import BACK
from rig import STILL, Clip, degrees, mix, moved, times


class BladeSkills(Fighter):
    rate = 24

    def learn(self):
        self.on_guard((-.46, -.22, 1.14), (.34, -.44, 1.22), (-.20, -.62, .76))
        self.clips = {
            'strike': self.strike(), 'cuts': self.cuts(), 'stab': self.stab(), 'dash': self.dash(), 'whirl': Clip(1.0, self.whirl, 24),
            'shot': Bow(self.rig, self.woman).clips['attack'], 'rain': self.into_the_sky(),
        }

    def strike(self):
        """A leap, and the blade comes down with all his weight."""
        gathered = self.wound(right=(-.30, .02, .98), blade=(-.3, .7, -.4), left=(.10, -.30, 1.06), hips=(10, 0, -20), spine=(14, 0, -10),
                              chest=(12, 0, -16), head=(-20, 0, 30))
        high = self.pose((0, -.05, .42), {'left': (.14, -.16), 'right': (-.18, .34)}, right=(-.26, .06, 1.92), blade=(-.60, .62, .5),
                         left=(-.06, .02, 1.88), hips=(-8, 0, 0), spine=(-10, 0, 0), chest=(-20, 0, -6), head=(14, 0, 4), cape=(-20, 0, 0))
        smash = self.lunged(.30, right=(.14, -.46, 1.02), blade=(.62, -.76, -.20), left=(.10, -.38, .98), hips=(20, 0, 6), chest=(24, 4, 8),
                            head=(-28, 0, -10))
        return self.told((.22, gathered), (.50, high, 'settle'), *self.cut(.50, .68, high, smash), (.95, smash, 'even'), 1.35)

    def cuts(self):
        """Down to the left, back to the right, and from above."""
        drawn = self.wound(right=(-.44, .02, 1.70), blade=(-.5, .55, .66))
        to_left = self.lunged(.14, right=(.30, -.36, 1.02), blade=(.90, -.32, -.30), chest=(12, 8, 32))
        to_right = self.lunged(.10, right=(-.66, -.20, 1.26), blade=(-.94, .30, .14), hips=(8, -4, -6), spine=(6, -4, -10),
                               chest=(6, -6, -24), neck=(-6, 0, 10), head=(-10, 0, 16), left=(.40, -.10, 1.20))
        over = self.pose((-.02, .05, .14), {'left': (.17, -.14), 'right': (-.20, .26)}, right=(-.26, .02, 1.88), blade=(-.60, .62, .5),
                         left=(.20, -.20, 1.50), chest=(-18, 0, -8), spine=(-10, 0, 0), head=(8, 0, 4))
        smash = self.lunged(.25, right=(.16, -.46, .98), blade=(.60, -.76, -.24), left=(.46, .16, 1.10),
                            chest=(22, 6, 16), head=(-22, -4, -16))
        return self.told((.20, drawn, 'settle'), *self.cut(.20, .34, drawn, to_left), (.38, to_left, 'even'),
                         *self.cut(.38, .52, to_left, to_right), (.70, over), *self.cut(.70, .84, over, smash), (1.0, smash, 'even'), 1.35)

    def crouch(self):
        return self.pose((0, .14, -.34), BACK, right=(-.36, .18, .92), blade=(0, -1, .1), left=(.36, .14, .94), other=(0, -1, .1),
                         hips=(10, 0, -10), spine=(24, 0, -6), chest=(14, 0, -14), head=(-38, 0, 26))

    def stab(self):
        crouch = self.crouch()
        thrust = lambda ahead: self.lunged(.22, right=(-.04, ahead, 1.16), blade=(0, -1, .05), left=(.14, -.98 - ahead, 1.20),
                                           other=(0, -1, .05), chest=(14, 0, 60 * (-.49 - ahead)))
        return self.told((.28, crouch, 'settle'), (.40, crouch, 'even'), (.50, thrust(-.62), 'strike'), (.66, thrust(-.36), 'strike'),
                         (.82, thrust(-.62), 'strike'), (.92, thrust(-.62), 'even'), 1.25)

    def dash(self):
        crouch = self.crouch()
        charge = self.lunged(.26, right=(-.04, -.64, 1.18), blade=(0, -1, .02), left=(.46, .36, 1.14), chest=(16, 0, 16))
        return self.told((.26, crouch, 'settle'), (.38, charge, 'strike'), (.80, charge, 'even'), 1.2, rate=20)

    def whirl(self, t):
        """Once around on bent knees, leaning into the turn, with the blade held far out."""
        held_out = self.pose((.04, -.02, -.20), {'left': (.30, -.20), 'right': (-.34, .22)}, right=(-.72, -.20, 1.16),
                             blade=(-.95, -.10, .05), left=(.56, .02, 1.34), hips=(4, -7, 0), spine=(8, -8, -6),
                             chest=(8, -8, -14), neck=(-4, 8, -4), head=(-8, 12, -8),
                             cape=(34, 0, 10))
        pose = mix(self.at_rest, held_out, min(1, 6 * t, 5 * (1 - t)))
        turn, hips = degrees(0, 0, 360 * min(1, t / .8) ** 1.2), np.array(self.rig.bones['hips'].start)
        place = moved(turn, (hips + pose['offset']) * (1, 1, 0)) + (0, 0, (hips + pose['offset'])[2])
        return pose | {'hips': times(turn, pose.get('hips', STILL)), 'offset': place - hips}

    def into_the_sky(self):
        """The bow, aimed as high as the arrow flies far."""
        aiming = lambda right: self.pose((0, .04, -.05), BACK, left=(.08, -.42, 1.82), other=(0, .62, .78), right=right,
                                         bends=(-.8, .5, .35), hips=(0, 0, -20), chest=(-14, 0, -56), neck=(-8, 0, 32),
                                         head=(-18, 0, 38))
        drawn = aiming((-.14, .02, 1.52))
        return self.told((.24, aiming((.02, -.34, 1.74))), (.52, drawn, 'settle'), (.60, drawn, 'even'),
                         (.66, aiming((-.28, .20, 1.40)), 'settle'), (.85, aiming((-.28, .20, 1.38)), 'even'), 1.2, rate=20)
