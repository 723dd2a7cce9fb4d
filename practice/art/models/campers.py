"""Who sits around the fire in the picture that is seen while the game loads: people of the game, each in one pose.

    /usr/bin/python3 campers.py [NAME...]

They go to build/art/campers, from where ../scenes/views.py takes them. Measures and angles are as in poses.py."""
import os
import sys
from dataclasses import dataclass, replace

from classes import PEOPLE, figure
from files import HEADS, write_figure, write_solid
from paints import person, plain
from pieces import Model, ended, tube
from poses import ON_LUTE
from rig import Clip, Reach
from sleeping_dog import sleeping_dog
from villagers import VILLAGERS
from weapons import in_hand
from working import Working

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', '..', 'build', 'art', 'campers')
LOG, SEAT = .46, .85                      # how high one sits, and how high that part of him is when he stands


class Seated(Working):
    """On a log, with the feet on the ground."""

    def sits(self, right, left, feet=((.17, -.46), (-.15, -.40)), blade=None, bends=None, other=None, other_bends=None, **turns):
        """feet: the left one and the right one. The hands are told where to be on who stands upright, and go with the chest."""
        legs = [Reach('leg' + side, (x, y, .095), (0, 0, s * 16), bends=(s * .25, -1, .6))
                for side, s, (x, y) in zip(('_l', '_r'), (1, -1), feet)]
        return self.holding(self.rig.pose((0, 0, LOG - SEAT), turns, legs), right, left, blade, bends, other, other_bends)

    def minstrel(self):
        """Plays, and sings to the one beside him."""
        return self.sits((-.150, -.308, 1.165), (.310, -.180, 1.265), **ON_LUTE, spine=(-2, 4, 0), chest=(-2, 5, 4),
                         neck=(-4, 4, 8), head=(-8, 8, 14))

    def shaman(self):
        """Claps to the tune, and laughs at him."""
        return self.sits((-.03, -.36, 1.24), (.035, -.35, 1.26), feet=((.11, -.42), (-.09, -.46)), spine=(6, -3, 0), chest=(4, -4, -8),
                         neck=(-2, -4, -14), head=(-4, -9, -20))

    def warrior(self):
        """Raises his mug to them."""
        return self.sits((-.30, -.38, 1.44), (.19, -.30, .98), feet=((.24, -.42), (-.20, -.50)), blade=(-.1, -.2, 1), spine=(-4, 0, 0),
                         chest=(-6, 3, -4), neck=(-2, 3, -10), head=(-8, 6, -16))

    def assassin(self):
        """Leans on her knees, and listens."""
        return self.sits((-.10, -.40, 1.06), (.13, -.40, 1.04), feet=((.18, -.36), (-.13, -.41)), spine=(16, 0, 0), chest=(12, 0, -4),
                         neck=(-12, 0, -8), head=(-14, -8, -12))


def mug():
    """Of birch, and full to the brim."""
    side = [((0, -.03, z), wide) for z, wide in ((-.075, .046), (-.070, .052), (.065, .056), (.070, .050))]
    foam = [((0, -.03, z), wide) for z, wide in ((.060, .050), (.078, .054), (.092, .038), (.098, .002))]
    return [tube(ended(side), plain((.80, .58, .34), .2), sides=12), tube(foam, plain((.96, .93, .86)), sides=12)]


@dataclass(frozen=True)
class Camper:
    who: object
    pose: callable
    holds: callable = None


def laughing(who, hands, **face):
    return replace(who, hands=hands, face=replace(who.face, looks=0, **face))


CAMPERS = {
    'minstrel': Camper(laughing(VILLAGERS['minstrel'].who, ('holds', 'plucks'), smile=1), Seated.minstrel),
    'shaman': Camper(laughing(PEOPLE['shaman_f'], ('rests', 'rests'), smile=1, lids=.6), Seated.shaman),
    'warrior': Camper(laughing(PEOPLE['warrior_m'], ('rests', 'holds'), smile=1), Seated.warrior, mug),
    'assassin': Camper(laughing(PEOPLE['assassin_f'], ('rests', 'rests'), smile=.9), Seated.assassin),
}


def main(wanted):
    for name, camper in CAMPERS.items():
        if wanted and name not in wanted:
            continue
        body, pieces = figure(camper.who)
        model = Model(pieces + (in_hand(camper.holds(), body.rig) if camper.holds else []))
        pose = camper.pose(Seated(body.rig, camper.who.woman))
        write_figure(os.path.join(FOLDER, name + '.glb'), body.rig, model, model.paint(768, finish=person),
                     {'wait': Clip(1, lambda t: pose)}, 1.0, HEADS, dressed=True)
    if not wanted or 'dog' in wanted:
        write_solid(os.path.join(FOLDER, 'dog.glb'), sleeping_dog(), 512, grain=.06, reach=.25)


if __name__ == '__main__':
    main(sys.argv[1:])
