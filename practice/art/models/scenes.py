"""What people do apart from fighting: they are chosen, use skills and show their feelings."""
import numpy as np

from blade_skills import BladeSkills
from dancing import Dancing
from poses import BACK, FIST_ON_HIP, Poses

# Feelings that look alike: the clip, and the client's other words for it.
SAME = {
    'action_cheers_1': 'action_cheers_2 action_cheerup action_joy', 'action_congratulation': 'action_forgive',
    'action_dance_1': 'action_dance_4', 'action_dance_2': 'action_dance_5', 'action_dance_3': 'action_dance_6',
    'action_sad': 'action_shy', 'action_banter': 'action_attractive',
    'action_kiss': ' '.join(f'action_{kiss}_with_{who}' for kiss in ('kiss', 'french_kiss') for who in ('warrior', 'assassin',
                                                                                                        'sura', 'shaman')),
}

# How each class waits to be chosen, in the order of the client's numbers.
STANCES = (
    dict(right=(-.31, -.12, .97), left=(.232, -.020, 1.075), **FIST_ON_HIP,  # sure of himself
         feet={'left': (.23, -.15), 'right': (-.07, .04)}, weight=-1, chest=(-3, 0, 8), head=(1, 0, -10)),
    dict(right=(.02, -.245, 1.215), left=(-.02, -.195, 1.165), bends=(-.7, -.5, -.5), other_bends=(.7, -.5, -.5),  # arms crossed
         feet={'left': (.07, .04), 'right': (-.21, -.14)}, weight=1, chest=(-2, 0, -6), head=(4, 0, 10)),
    dict(right=(-.28, .00, .96), left=(.29, -.28, 1.25), feet={'left': (.23, -.15), 'right': (-.08, .06)}, weight=-1,  # the demon's hand
         chest=(-5, 0, 8), head=(-3, 0, -8)),
    dict(right=(-.085, -.285, 1.200), blade=(.2, 0, 1), bends=(-1, -.1, -.6), left=(.318, -.050, .930),
         feet={'left': (.08, .02), 'right': (-.17, -.12)}, weight=1, chest=(-2, 0, 4), head=(2, 0, -6)),   # a hand on the heart
    dict(right=(-.42, -.12, 1.00), left=(.42, -.16, 1.02), feet={'left': (.20, -.16), 'right': (-.20, .10)},  # ready to leap
         spine=(8, 0, 4), chest=(8, 0, 6), neck=(-6, 0, -4), head=(-10, 0, -6)),
)


class Scenes(Poses):
    def clips(self):
        self.wait = self.idle()
        self.at_rest = self.wait.pose(0)
        feelings = self.feelings() | Dancing(self.rig, self.woman).clips()
        again = {name: feelings[clip] for clip, names in SAME.items() for name in names.split()}
        stances = {f'intro_wait_{number}': self.looking_about(self.breathing(4.2, **stance), 18 * -np.sign(stance['head'][2]))
                   for number, stance in enumerate(STANCES)}
        return {'intro_wait': self.wait, 'intro_selected': self.chosen()} | stances | self.skills() | feelings | again

    def arms_up(self):
        return self.pose((0, 0, 0), right=(-.24, -.10, 1.90), blade=(0, -.1, 1), left=(.24, -.10, 1.90), chest=(-10, 0, 0),
                         head=(-16, 0, 0))

    def gathered(self):
        return self.pose((0, 0, -.12), right=(-.14, -.36, 1.06), blade=(0, -.5, .8), left=(.14, -.36, 1.06), spine=(8, 0, 0),
                         chest=(10, 0, 0))

    def chosen(self):
        """A salute with the weapon, and a nod."""
        salute = self.pose((0, 0, 0), right=(-.14, -.36, 1.60), blade=(.1, -.25, 1), left=(.22, -.10, 1.02), chest=(-6, 0, 8),
                           head=(-6, 0, 0))
        nod = self.pose((0, -.02, -.03), right=(-.08, -.30, 1.26), blade=(.5, -.2, .9), left=(.24, -.02, .96), spine=(8, 0, 0),
                        chest=(10, 0, 0),
                        head=(12, 0, 0))
        return self.told((.45, salute, 'settle'), (1.1, salute, 'even'), (1.5, nod), (1.9, nod, 'even'), 2.4)

    # ---- skills

    def skills(self):
        return {f'skill_{name}': clip for name, clip in (BladeSkills(self.rig, self.woman).clips | self.with_magic()).items()}

    def with_magic(self):
        gathered, up = self.gathered(), self.arms_up()
        push = self.lunged(.16, right=(-.10, -.58, 1.34), blade=(0, -.5, .85), left=(.12, -.56, 1.34), chest=(8, 0, 0))
        drawn = self.wound(right=(-.30, .06, 1.20), blade=(0, -.5, .8), left=(.22, -.02, 1.20))
        roar = lambda shaken: self.pose((0, .02, -.05), BACK, right=(-.50, -.06, 1.14 + shaken), blade=(-.5, -.2, .8),
                                        left=(.48, -.06, 1.10 + shaken), spine=(-6, 0, 0), chest=(-14, 0, 0), neck=(-8, 0, 0),
                                        head=(-20 - 60 * shaken, 0, 0))
        along = lambda part: self.pose((0, 0, -.03), right=(-.26, -.34, 1.16), blade=(.95, -.25, .2),
                                       left=(-.04 + .46 * part, -.46, 1.25 + .08 * part), chest=(4, 0, -6),
                                       head=(12, 0, -10 + 26 * part))
        raised = self.pose((0, 0, .01), right=(-.14, -.30, 1.62), blade=(0, -.15, 1), left=(.24, -.16, 1.12), chest=(-8, 0, 4),
                           head=(-12, 0, 0))
        to_sky = self.pose((0, 0, 0), right=(-.28, -.20, 1.14), blade=(-.2, -.6, .7), left=(.18, -.10, 1.94), chest=(-14, 0, 12),
                           head=(-24, 0, 0))
        to_foe = self.lunged(.14, right=(-.36, -.06, 1.12), blade=(-.2, -.6, .7), left=(.06, -.60, 1.20), chest=(14, 0, -16))
        huddled = self.pose((0, 0, -.28), right=(-.08, -.28, 1.00), blade=(0, -.4, .9), left=(.08, -.28, 1.00), spine=(18, 0, 0),
                            chest=(16, 0, 0), head=(12, 0, 0))
        opened = self.pose((0, -.02, -.06), BACK, right=(-.66, -.14, 1.42), blade=(-.8, -.2, .6), left=(.66, -.14, 1.42),
                           chest=(-12, 0, 0), head=(-10, 0, 0))
        crossed = self.pose((0, .02, -.05), right=(.10, -.33, 1.40), blade=(.3, -.1, .95), left=(-.10, -.29, 1.36), chest=(4, 0, 0),
                            head=(6, 0, 0))
        held_off = self.pose((0, -.02, -.05), right=(-.24, -.48, 1.36), blade=(0, -.2, 1), left=(.24, -.48, 1.36), chest=(2, 0, 0))
        hidden = self.pose((0, .04, -.34), BACK, right=(.08, -.34, 1.10), blade=(.8, -.4, .2), left=(-.06, -.30, 1.18),
                           spine=(22, 0, 0), chest=(12, 0, 0), head=(6, 0, 0))
        return {
            'cast': self.told((.35, drawn, 'settle'), (.50, drawn, 'even'), (.62, push, 'strike'), (.95, push, 'even'), 1.3, rate=20),
            'bless': self.told((.35, gathered), (.75, up, 'settle'), (1.10, up, 'even'), 1.5),
            'cry': self.told((.30, gathered), (.46, roar(0), 'strike'), (.60, roar(.04)), (.74, roar(0)), (.88, roar(.04)), (1.02, roar(0)),
                             1.45),
            'enchant': self.told((.30, along(0)), (.90, along(1)), (1.15, raised, 'settle'), (1.40, raised, 'even'), 1.75),
            'call': self.told((.40, to_sky, 'settle'), (.72, to_sky, 'even'), (.86, to_foe, 'strike'), (1.10, to_foe, 'even'), 1.45,
                              rate=20),
            'burst': self.told((.40, huddled, 'settle'), (.56, huddled, 'even'), (.68, opened, 'strike'), (1.00, opened, 'even'), 1.4,
                               rate=20),
            'ward': self.told((.28, crossed, 'settle'), (.62, crossed, 'even'), (.80, held_off, 'settle'), (1.08, held_off, 'even'), 1.45),
            'vanish': self.told((.26, hidden, 'settle'), (.90, hidden, 'even'), 1.3),
        }

    # ---- feelings

    def feelings(self):
        gathered, up = self.gathered(), self.arms_up()
        bow = self.pose((0, .08, -.03), spine=(24, 0, 0), chest=(22, 0, 0), head=(14, 0, 0), right=(-.14, -.46, .92),
                        left=(.14, -.46, .92))
        claps = [(.3 + .12 * i, self.pose(right=(-.05 - .15 * (i % 2), -.36, 1.42), left=(.05 + .15 * (i % 2), -.36, 1.42),
                                          head=(4, 0, 0)))
                 for i in range(12)]
        fist = lambda high: self.pose((0, -.04, -.04), right=(-.26, -.34, high), left=(.30, -.10, .98), spine=(8, 0, 0),
                                      chest=(8, 0, 12), head=(-8, 0, 0))
        shakes = [(.3 + .16 * i, fist(1.62 if i % 2 else 1.46)) for i in range(6)]
        wave = lambda out: self.pose((0, 0, -.01), right=(-.36 - out, -.20, 1.74), left=(.24, -.06, .98), chest=(-2, 0, 4),
                                     head=(-4, 6, 0))
        waves = [(.4 + .22 * i, wave(.14 * (i % 2))) for i in range(6)]
        droop = self.pose((0, .02, -.04), spine=(10, 0, 0), chest=(14, 0, 0), neck=(16, 0, 0), head=(18, 0, 0),
                          right=(-.07, -.30, 1.34), left=(.27, -.06, .93))
        kiss = self.pose((0, -.10, -.02), spine=(10, 0, 0), chest=(6, 0, 0), head=(-6, 8, 0), right=(-.18, -.44, 1.32),
                         left=(.18, -.44, 1.32))
        slap = self.lunged(.02, right=(.12, -.48, 1.52), left=(.24, -.08, 1.0), chest=(2, 0, 30))
        struck = self.pose(chest=(0, 8, 24), neck=(0, 10, 14), head=(0, 14, 26), right=(-.14, -.20, 1.50), left=(.27, -.03, .945))
        return {
            'action_clap': self.told(*claps, 2.1),
            'action_cheers_1': self.told((.25, gathered), (.45, up, 'settle'), (.65, gathered), (.85, up, 'settle'),
                                         (1.05, gathered),
                                         (1.25, up, 'settle'), 1.7),
            'action_congratulation': self.told((.5, bow), (1.1, bow, 'even'), 1.7, rate=12),
            'action_angry': self.told(*shakes, 1.6),
            'action_sad': self.told((.6, droop), (2.0, droop, 'even'), 2.6, rate=10),
            'action_banter': self.told(*waves, 2.1),
            'action_kiss': self.told((.5, kiss), (1.4, kiss, 'even'), 1.9, rate=12),
            'action_slap_hit': self.told((.22, self.wound(right=(-.52, -.02, 1.50)), 'settle'), (.32, slap, 'strike'),
                                         (.5, slap, 'even'), .9, rate=20),
            'action_slap_hurt': self.told((.32, self.at_rest, 'even'), (.40, struck, 'settle'), 1.1),
        }
