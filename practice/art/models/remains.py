"""What lies or stands about and is painted all around: what is left of those who came before."""
import numpy as np

from folk import rusty
from paints import flat, noise, over, smooth
from pieces import Solid, both, ended, laid, tube
from weapons import shield, sword

RUST, IRON = (.36, .22, .13), (.52, .53, .55)


def bone(c):
    worn = .6 * noise(c.place, 18, 3) + .4 * noise(c.place, 60, 4)
    return over(flat((.80, .76, .62), c) * (.62 + .55 * worn)[..., None], .5 * smooth(.62, .75, noise(c.place, 24, 6)), (.34, .36, .22))


def skull():
    """Looks along -y."""
    def paint(c):
        eyes = np.hypot((abs(c.x) - .034) / .024, (c.z - .075) / .022)
        nose, teeth = np.hypot(c.x / .012, (c.z - .035) / .018), (abs(c.z - .006) < .012) & (abs(c.x % .014 - .007) < .002)
        front = smooth(-.02, -.06, c.y)
        return over(bone(c), front * np.maximum(np.maximum(smooth(1.1, .8, eyes), smooth(1.1, .8, nose)), .7 * teeth), (.07, .06, .05))
    return [tube(ended([((0, -.050, -.015), .038, .036), ((0, -.045, .030), .054, .050), ((0, -.010, .070), .072, .088),
                        ((0, .005, .115), .074, .094), ((0, .005, .155), .046, .060)]), paint, sides=9)]


def limb(start, end, thick=.014):
    """With a knob at both ends."""
    start, end = np.array(start, float), np.array(end, float)
    at = lambda t: start + (end - start) * t
    return tube(ended([(at(0), thick * 1.7), (at(.16), thick), (at(.84), thick), (at(1), thick * 1.7)]), bone, sides=4, front=(0, 0, 1))


def ribs():
    """A chest that lies on its back."""
    bow = ((.15, .02, .012), (.70, .03, .012), (1, .09, .011), (.98, .16, .010), (.74, .225, .008), (.45, .245, .006))
    bows = [tube(ended([((side * wide, y, high), thick) for side, high, thick in bow]), bone, sides=4)
            for y, wide in ((-.14, .13), (-.04, .155), (.06, .15), (.16, .13))]
    return both(bows) + [tube(ended([((0, -.22, .03), .020), ((0, .40, .02), .018)]), bone, sides=6)]


def helmet():
    """With a bar before the nose, and a comb."""
    iron = rusty(IRON, RUST)
    dome = [((0, 0, z), r, r * 1.12) for r, z in ((.100, 0), (.116, 0), (.116, .022), (.108, .030), (.106, .085), (.084, .140),
                                                   (.045, .170), (.001, .178))]
    return [tube(dome, iron, sides=10), tube(ended([((0, -.120, .03), .013, .006), ((0, -.128, -.075), .011, .006)]), iron, sides=6),
            tube([((0, -.112, .09), .008), ((0, -.05, .176), .012), ((0, .05, .176), .012), ((0, .112, .09), .008)], iron, sides=5,
                 front=(1, 0, 0))]


def fallen_guard():
    """He didn't get past the courts. His sword still stands where he struck last."""
    parts = laid(sword(.86, .036, .12, .13, (.60, .63, .68), (.52, .42, .24)), (.62, .10, .86), (168, 9, 20), 1.15)
    parts += laid(shield(), (-.52, -.12, .17), (0, -62, -24), 1.45)
    parts += laid(helmet(), (.16, -.52, .085), (-74, 12, 34), 1.15) + laid(skull(), (.02, .40, .03), (-16, 20, 28), 1.15)
    parts += laid(ribs(), (.02, .02, 0), (0, 0, 14), 1.1)
    parts += [limb((.10, -.36, .03), (.42, -.62, .02)), limb((-.12, -.38, .02), (-.26, -.78, .02)),
              limb((-.20, .16, .03), (-.34, .44, .02)),
              limb((.25, .14, .03), (.50, .32, .02), .011), limb((.40, -.70, .02), (.66, -.46, .02), .012)]
    return Solid(parts)


REMAINS = {'fallen_guard': fallen_guard}
