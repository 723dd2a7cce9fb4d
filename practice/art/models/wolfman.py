"""The ninth race: a man's bones under a wolf's skin."""
import numpy as np

from beasts import LENGTHWISE
from clothes import GOLD, bracer, pauldron, strap
from headwear import shell
from paints import cloth, darker, flat, leather, metal, noise, over, plain, smooth
from pieces import Piece, both, ended, strand, tube

BACK, BELLY, MANE = (.36, .33, .34), (.72, .66, .58), (.22, .20, .23)


def pelt(c):
    """Dark behind, pale at the chest and below the muzzle."""
    strands = .5 * noise(c.place * (3, 3, 1), 22, 1) + .5 * noise(c.place * (2, 2, .6), 60, 2)
    chest = smooth(.1, .8, -c.normal[..., 1]) * smooth(.08, .04, abs(c.x)) * (c.z < 1.53)
    throat = smooth(.15, -.45, c.normal[..., 2]) * (c.z > 1.53) * (c.y < .02)
    colour = over(flat(BACK, c), .85 * np.maximum(chest, throat), BELLY)
    colour = over(colour, .7 * smooth(.45, .95, c.normal[..., 2]) * (c.z > 1.60), MANE)
    return colour * (.74 + .50 * strands)[..., None]


def with_nose(c):
    return over(pelt(c), smooth(-.248, -.258, c.y), (.10, .09, .10))


def eye(c):
    c.unshaded[:] = .9
    return over(flat((.93, .66, .16), c), smooth(.007, .004, np.hypot(abs(c.x) - .049, (c.z - 1.716) * .8)), (.05, .04, .04))


class Hanging(Piece):
    """It is lit like the body below it: only paint and the outline tell one mass of hair from the next."""
    @property
    def normals(self):
        middles = self.rows[:, :-1].mean(1, keepdims=True)
        way = (middles[-1] - middles[0]) / np.linalg.norm(middles[-1] - middles[0])
        out = self.rows - middles
        out = out - (out @ way[0])[..., None] * way
        return out / np.maximum(np.linalg.norm(out, axis=2, keepdims=True), 1e-9)


def hanging_fur(path, points, coat, bones):
    """Long hair that ends in so many points. path = (middle, half width, half depth), from its roots to its points."""
    path = [(np.array(middle, float), *size) for middle, *size in path]
    back, luck = (path[0][0] - path[-1][0]) * .55, noise(np.arange(points)[:, None] * (3.7, 0, 0) + path[0][0] * 31, 1, 2)

    def jagged(ring, row, angles):
        if row < len(path) - 1:
            return ring
        column = np.arange(len(ring))
        tips = column % 2 == 1
        ring = ring + back * np.where(tips, .55 * luck[column // 2 % points], 1)[:, None]
        return ring + (path[row][0] - ring) * np.where(tips, 0, .13)[:, None]                  # in between, close to the skin

    def paint(c):
        """Each mass gets brighter towards its point, in long strands, and has a dark line to the next."""
        beside, towards = 1 - abs(c.around * points % 1 - .5) * 2, c.along / (c.along + c.left)
        strands = noise(np.stack([c.around * points * 3, towards * .5, 0 * towards], -1), 1, 5)
        light = .74 + .32 * smooth(.25, 1, towards) * smooth(-.3, .6, beside) + .44 * (strands - .5)
        c.unshaded[:] = .35
        return coat(c) * light[..., None]
    return Hanging(**vars(tube(path, paint, bones, 2 * points, front=(0, 0, 1), warp=jagged, detail=1.2)))


def wolf_head(who):
    skull = shell(((1.535, .012), (1.56, .020), (1.60, .024), (1.65, .026), (1.70, .022), (1.74, .020), (1.785, .018), (1.812, .014),
                   (1.830, .004), (1.834, 0)), pelt)
    muzzle = tube(ended([((0, -.030, 1.672), .098, .080), ((0, -.085, 1.672), .088, .070), ((0, -.130, 1.660), .064, .050),
                         ((0, -.190, 1.646), .046, .036), ((0, -.245, 1.640), .036, .029), ((0, -.266, 1.640), .022, .018)]),
                  with_nose, ['head'], 12, detail=1.6, **LENGTHWISE)
    jaw = tube(ended([((0, -.060, 1.606), .070, .034), ((0, -.140, 1.600), .046, .021), ((0, -.222, 1.605), .028, .012)]), pelt,
               ['head'], 10, **LENGTHWISE)
    ear = tube(ended([((.058, .005, 1.800), .032, .014), ((.074, .012, 1.852), .027, .011), ((.086, .020, 1.915), .003, .002)]), pelt,
               ['head'], 6)
    fang = tube([((.027, -.225, 1.626), .006), ((.027, -.227, 1.598), .001)], plain((.94, .91, .82)), ['head'], 4)
    ball = tube(ended([((.046, -.100, 1.716), .016, .012, (.2, -1, 0)), ((.049, -.116, 1.716), .011, .009, (.2, -1, 0))]), eye,
                ['head'], 8, detail=2, front=(0, 0, 1))
    brow = strand((.018, -.118, 1.722), (.046, -.128, 1.738), (.082, -.092, 1.742), .016, plain(MANE, .3), ['head'], .7, 4, 5)
    # Dark behind, pale below the chin.
    hair = lambda c: over(pelt(c), .8 * smooth(-.2, .7, c.normal[..., 1]), MANE)
    mane = [hanging_fur(path, points, hair, ['head', 'neck', 'chest']) for path, points in (
        ([((0, .030, 1.66), .110, .105), ((0, .045, 1.55), .175, .165), ((0, .075, 1.38), .235, .205)], 9),
        ([((0, .030, 1.80), .070, .080), ((0, .050, 1.70), .122, .118), ((0, .075, 1.50), .175, .160)], 8))]
    return [skull, muzzle, jaw] + mane + both([ear, fang, ball, brow])


def wolfman(body, look):
    pieces = [tube(body.torso(.96, 1.47, .006, 10), pelt, ['pelvis', 'spine', 'chest'], 20)]
    pieces += both([tube(body.arm(-1, 1.0, .006, 8), pelt, ['clav_l', 'arm_l', 'fore_l'], 12)]) + body.hand(plain(MANE))
    pieces += body.trousers(cloth(darker(look.cloth, .7))) + body.belt(leather((.30, .19, .13)), metal(GOLD))
    pieces += body.skirt(.34, .045, cloth(look.cloth, look.rim, .018, folds=.25), plain(darker(look.cloth, .5)), grow=.016, split=.5)
    pieces += strap(body, leather((.34, .22, .15))) + bracer(body, leather((.30, .19, .13), studs=GOLD))
    pieces += pauldron(body, look.metal, look.rim, 1.12, 2)
    return pieces + body.boots(leather((.24, .18, .15)), .60)
