"""How people are hit, fall, lie there and stand up again."""
from poses import ARMS_DOWN, BACK, LUNGE, Poses
from rig import keyed, mix

# On the way down and on the ground the feet no longer stand anywhere: all bones are turned by hand.
FALLING_BACK = dict(
    hips=(-38, 0, 6), thigh_l=(-58, -6, 0), calf_l=(88, 0, 0), thigh_r=(-40, 10, 0), calf_r=(80, 0, 0), spine=(6, 0, 4),
    chest=(8, 0, 6), neck=(18, 0, 0), head=(18, 0, 0), arm_l=(-30, -30, 0), fore_l=(-40, 0, 10), arm_r=(-24, 34, 0),
    fore_r=(-36, 0, 0), hand_r=(40, 0, 0), cape=(40, 0, 0), train=(20, 0, 0))
ON_THE_BACK = dict(
    hips=(-88, 0, 8), thigh_l=(-26, -8, 0), calf_l=(40, 0, 0), foot_l=(10, 0, 0), thigh_r=(-2, 12, 0), calf_r=(6, 0, 0),
    foot_r=(24, 0, -16), neck=(4, 0, 0), head=(-4, 0, 26), arm_l=(4, -48, 0), fore_l=(-14, 0, 10), arm_r=(4, 30, 0),
    fore_r=(-10, 0, -20), hand_r=(80, 0, 0))
FALLING_FORWARD = dict(
    hips=(52, 0, -6), thigh_l=(-70, -6, 0), calf_l=(74, 0, 0), thigh_r=(-40, 8, 0), calf_r=(60, 0, 0), chest=(-10, 0, 0),
    head=(-20, 0, 0), arm_l=(-80, -16, 0), arm_r=(-84, 16, 0), fore_l=(-30, 0, 0), fore_r=(-30, 0, 0))
ON_THE_FACE = dict(
    hips=(88, 0, -6), thigh_l=(4, -10, 0), calf_l=(8, 0, 0), foot_l=(50, 0, 0), thigh_r=(0, 8, 0), calf_r=(20, 0, 0),
    foot_r=(50, 0, 0), chest=(-4, 0, 0), neck=(-12, 0, 0), head=(-12, 0, 40), arm_l=(-150, -30, 0), fore_l=(-20, 0, 40),
    arm_r=(0, 34, 0), fore_r=(-8, 0, 0))


def later(keys, by):
    return [(time + by, *rest) for time, *rest in keys]


class Falling(Poses):
    def clips(self):
        standing = self.breathing(3.2, **ARMS_DOWN).pose(0)
        from_front = self.pose((0, .10, -.07), BACK, hips=(-8, 0, 0), spine=(-8, 0, 8), chest=(-12, 0, 16), neck=(10, 0, 0),
                               head=(16, 5, -12),
                               left=(.34, -.30, 1.22), right=(-.44, -.14, 1.10))
        from_behind = self.pose((0, -.10, -.09), LUNGE, hips=(10, 0, 0), spine=(6, 0, -8), chest=(-10, 0, -12), head=(-24, 0, 8),
                                left=(.46, .06, 1.20), right=(-.48, .10, 1.24))
        stagger = self.pose((0, .02, -.24), hips=(8, 0, 0), spine=(14, 0, 6), chest=(18, 0, 10), neck=(14, 0, 0), head=(16, 0, -8),
                            left=(.12, -.26, 1.00), right=(-.30, -.18, .80))
        kneeling = self.pose((0, .06, -.42), {'left': (.14, -.20), 'right': (-.14, .16)}, hips=(12, 0, 0), spine=(14, 0, 0),
                             chest=(16, 0, 0),
                             head=(-16, 0, 0), left=(.20, -.34, .62), right=(-.34, -.20, .40))
        falling, lying = self.rig.pose((0, .26, -.58), FALLING_BACK), self.rig.pose((0, .40, -.825), ON_THE_BACK)
        tumbling, prone = self.rig.pose((0, -.18, -.50), FALLING_FORWARD), self.rig.pose((0, -.46, -.83), ON_THE_FACE)
        back = [(.34, falling, 'strike'), (.50, lying, 'strike'), (.60, mix(lying, falling, .10), 'settle'),
                (.70, lying, 'strike')]
        forward = [(.30, tumbling, 'strike'), (.48, prone, 'strike'), (.56, mix(prone, tumbling, .08), 'settle'),
                   (.66, prone, 'strike')]

        def reel(pose):
            return keyed((0, standing), (.08, pose, 'settle'), (.17, pose, 'even'), (.45, standing), rate=20)

        def fall(hit, *way):
            return keyed((0, standing), (.12, hit, 'settle'), *way, (way[-1][0] + .25, way[-1][1], 'even'), rate=20)

        def rise(ground):
            return keyed((0, ground), (.45, kneeling), (.9, standing), rate=15)

        return {
            'front_damage': reel(from_front), 'damage_1': reel(from_front), 'back_damage': reel(from_behind),
            'dead': fall(from_front, (.40, stagger), *later(back, .34)), 'back_dead': fall(from_behind, *later(forward, .12)),
            'damage_flying': fall(from_front, *back), 'back_damage_flying': fall(from_behind, *forward),
            'standup': rise(lying), 'back_standup': rise(prone),
        }
