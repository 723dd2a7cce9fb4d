"""How the drowned stand and go: bent, one shoulder low and the head forward, as if they waited for prey."""
import math

from fighting import Sword
from rig import Clip, degrees

STANCE = {'left': (.19, -.30), 'right': (-.20, .24)}
BENT = {'hips': (16, 0, -10), 'spine': (12, 8, -4), 'chest': (14, 10, -6), 'neck': (-2, -6, 8), 'head': (-26, -4, 12)}


class Lurking(Sword):
    def ready(self, *_, **__):
        """He sways, and now and then he turns his head to where he has heard something. All blows begin and end like this."""
        def pose(t):
            sway, slow = math.sin(2 * math.pi * t), math.sin(2 * math.pi * t - 1.1)
            listens = math.exp(-((t - .62) / .09) ** 2)
            leans = {'chest': (2.5 * sway, 0, 3 * slow), 'head': (3 * slow, 9 * listens, 24 * listens)}
            turns = {name: tuple(a + b for a, b in zip(angles, leans.get(name, (0, 0, 0)))) for name, angles in BENT.items()}
            return self.pose((.03 * slow, -.05, -.17 + .012 * sway), STANCE, left=(.40, -.34, .80 + .02 * slow),
                             right=(-.44, -.24, .80 + .02 * sway), blade=(-.42, -.86, -.06 + .04 * sway), cape=(14, 0, 0), **turns)
        self.clips['wait'] = Clip(4.0, pose, 8)
        self.at_rest = pose(0)

    def stooped(self, going):
        """The same steps, but the arms hang, and only the head looks ahead."""
        def pose(t):
            swing = math.cos(2 * math.pi * t)
            hangs = {'spine': (12, 5, -5 * swing), 'chest': (16, 9, -9 * swing), 'neck': (-6, -5, 4 * swing), 'head': (-28, -4, 6 * swing),
                     'arm_l': (-34 + 14 * swing, 12, 0), 'fore_l': (-26, 0, 8), 'arm_r': (-22 - 10 * swing, -20, 0), 'fore_r': (-24, 0, -8)}
            return going.pose(t) | {name: degrees(*angles) for name, angles in hangs.items()}
        return Clip(going.length, pose, going.rate)

    def walk(self):
        return self.stooped(super().walk())

    def run(self, speed=8):
        return self.stooped(super().run(speed))
