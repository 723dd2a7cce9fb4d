"""Heads without hair. They are round, with large eyes, so that one can read them from afar; a Face tells them apart."""
from dataclasses import dataclass, replace

import numpy as np

from paints import darker, flat, lighter, line, noise, over, plain, smooth
from pieces import Piece, both, ended, mirrored, tube


@dataclass(frozen=True)
class Face:
    """Sizes count from what most people have, which is 1."""
    wide: float = 1.0                     # from cheek to cheek
    jaw: float = 1.0
    chin: float = 1.0                     # how far it stands out
    nose: float = 1.0
    snub: float = 0.0                     # 1: its tip looks up; -1: it hangs
    eyes: float = 1.0
    slant: float = 0.0                    # 1: their outer corners rise; -1: they fall
    brows: float = 1.0                    # how thick
    frown: float = 0.0                    # 1: they come down to the nose, and look grim; -1: they rise there, and look kind
    lids: float = .5                      # 0: wide awake; 1: they hang over half of the eye
    looks: float = 0.0                    # 1: aside to the left, -1: to the right
    mouth: float = 1.0
    smile: float = .5                     # from .8 on it shows the teeth
    quirk: float = .4                     # how much higher the left brow is, and that end of the mouth; -1: the right ones
    freckles: float = 0.0
    stubble: float = 0.0
    age: float = 0.0                      # 1: wrinkled


FACES = {
    # honest and square
    'warrior_m': Face(wide=1.02, jaw=1.12, chin=1.4, nose=1.15, eyes=.94, brows=1.25,
                      frown=.3, lids=.4, looks=.3, mouth=1.1, smile=.6, quirk=.7, stubble=1),
    # bold
    'warrior_f': Face(wide=.98, jaw=.86, chin=1.2, snub=.3, eyes=1.02, slant=.3, brows=1.1,
                      frown=.2, lids=.4, looks=.3, mouth=1.1, smile=.8, quirk=.6, freckles=.5),
    # lean and watchful
    'assassin_m': Face(wide=.95, jaw=.96, chin=1.2, nose=1.05, eyes=.92, slant=.8, brows=1.15,
                       frown=.6, lids=.8, looks=-.6, mouth=1.1, smile=.4, quirk=1.5, stubble=.25),
    # a cat's
    'assassin_f': Face(wide=.97, jaw=.76, nose=.85, snub=.5, eyes=1.04, slant=1, brows=.9,
                       frown=.3, lids=.7, looks=-.6, mouth=1, smile=.6, quirk=1.3),
    # noble and stern
    'sura_m': Face(wide=.93, jaw=.92, chin=1.3, nose=1.2, snub=-.6, eyes=.92, slant=.6, brows=.9,
                   frown=.8, lids=.8, looks=.5, mouth=1.05, smile=.42, quirk=-1.2),
    # cool
    'sura_f': Face(wide=.94, jaw=.78, chin=1.1, nose=.95, eyes=1.02, slant=.8, brows=.8,
                   frown=.5, lids=.8, looks=.5, mouth=1.05, smile=.45, quirk=-1.2),
    # calm and kind
    'shaman_m': Face(wide=.98, jaw=.95, nose=1.1, snub=-.2, eyes=1, slant=-.3, brows=.95,
                     frown=-.3, lids=.5, looks=.3, mouth=1.1, smile=.72),
    # merry
    'shaman_f': Face(wide=1.03, jaw=.82, nose=.9, snub=.8, eyes=1.08, slant=-.2,
                     frown=-.35, lids=.3, looks=.3, mouth=1.05, smile=.92, freckles=1),
    # a rogue with charm
    'minstrel': Face(wide=.96, jaw=.93, chin=1.2, nose=1.25, snub=.6, eyes=1.05,
                     frown=-.3, lids=.45, looks=.5, mouth=1.15, smile=1, quirk=1.2),
    # rosy
    'hen_keeper': Face(wide=1.05, jaw=.92, nose=.9, snub=1, eyes=1.06, slant=-.3,
                       frown=-.3, lids=.4, looks=-.4, mouth=1.05, smile=.9, freckles=.8),
    # weathered
    'fisherman': Face(wide=1, jaw=1, nose=1.35, snub=-.5, eyes=.90, slant=-.6, brows=1.5,
                      frown=-.3, lids=.7, looks=.4, smile=.6, stubble=.7, age=.9),
    # a good-natured bear
    'woodcutter': Face(wide=1.06, jaw=1.14, nose=1.3, snub=.2, eyes=.92, brows=1.5,
                       lids=.45, looks=.4, mouth=1.1, smile=.85, stubble=1),
    # sturdy
    'porter': Face(wide=1.04, jaw=1.12, chin=1.2, nose=1.3, eyes=.94, slant=-.4, brows=1.3,
                   frown=-.2, lids=.5, looks=-.4, mouth=1.1, smile=.75, quirk=-.6, stubble=.4),
    # gruff
    'smith': Face(wide=1.04, jaw=1.16, nose=1.45, eyes=.90, brows=1.6, frown=.5, smile=.55, quirk=.8, stubble=1, age=.4),
    # jolly
    'storekeeper': Face(wide=1.07, jaw=1.12, chin=.8, nose=1.3, snub=.4, eyes=.94, slant=-.2, brows=1.3,
                        frown=-.2, looks=.3, smile=.95, quirk=.7, age=.6),
    # everybody's grandmother
    'herbalist': Face(wide=1.03, jaw=.94, nose=1.1, snub=.2, eyes=.90, slant=-.35, frown=-.25, lids=.5, looks=.3, smile=.9, age=.8),
    # proud of her work
    'weaver': Face(wide=.97, jaw=.84, nose=1.05, snub=-.2, eyes=1.02, slant=.3, brows=1.2,
                   frown=-.2, lids=.6, looks=.6, mouth=1.1, smile=.72, quirk=1),
    # nobody to meet in a wood
    'highwayman': Face(nose=.8, slant=.5, brows=1.3, frown=.9, lids=.8, looks=.5, smile=0, quirk=1),
    # without hope
    'drowned': Face(wide=.94, jaw=1.06, eyes=.96, slant=-.6, brows=1.2, frown=1, lids=.9, mouth=1.2, smile=-.9, age=.7),
}

# Where things are in a face, in metres: from its middle, and high.
EYE, BROW, NOSE, CHEEK, MOUTH, CHIN = (.0365, 1.6770), (.0370, 1.7085), (0, 1.6450), (.0520, 1.6420), (0, 1.6125), (0, 1.5890)

# height, half width, how far the front and the back lie from the middle
SKULL = [(1.5740, .022, .040, .000), (1.5755, .034, .066, .030), (1.5825, .047, .0835, .050), (1.5930, .0580, .0915, .062),
         (1.6060, .0680, .0950, .072), (1.6230, .0775, .0955, .084), (1.6430, .0850, .0950, .094), (1.6640, .0885, .0940, .102),
         (1.6860, .0890, .0940, .106), (1.7140, .0885, .0965, .109), (1.745, .0870, .0980, .110), (1.775, .0800, .0890, .102),
         (1.800, .062, .064, .082), (1.815, .036, .034, .050), (1.821, .0005, .0005, .0005)]
HEIGHTS = (1.5740, 1.5755, 1.5825, 1.5930, 1.6030, 1.6125, 1.6220, 1.6310, 1.6390, 1.6470, 1.6570, 1.6690, 1.6850, 1.7040, 1.7260,
           1.7500, 1.7750, 1.8000, 1.8150, 1.8210)
HALF = (90, 128, 164, 190, 207, 221, 233, 243, 251, 258, 264, 270)
LOOKS = np.array(HALF + tuple(540 - angle for angle in HALF[-2::-1]), float)               # denser in the face
ROUND = .88                               # a head is a little squarer than an egg


def measures(height, face):
    wide, front, behind = (np.interp(height, [row[0] for row in SKULL], [row[k] for row in SKULL]) for k in (1, 2, 3))
    cheeks = smooth(1.715, 1.660, height)
    wide = wide * (1 + (face.wide - 1) * cheeks + (face.jaw - 1) * smooth(1.645, 1.600, height))
    return wide, front, behind


def on_head(height, angle, grow=0.0, face=Face()):
    """A point of the skull, or so far above it; angle 270 is the nose."""
    wide, front, behind = measures(height, face)
    c, s = np.cos(np.radians(angle)), np.sin(np.radians(angle))
    c, s = np.sign(c) * abs(c) ** ROUND, np.sign(s) * abs(s) ** ROUND
    return np.stack([c * (wide + grow), .004 + s * (np.where(s < 0, front, behind) + grow), height + 0 * c], -1)


def nose_tip(who):
    return NOSE[1] + .0035 * who.face.snub


def cheeks(who):
    """A smile lifts them."""
    return CHEEK[0] - .002 * who.face.smile, CHEEK[1] + .0045 * who.face.smile


def features(x, z, who):
    """How far nose, lips, cheeks and chin stand out of the skull."""
    face, woman, cheek = who.face, who.woman, cheeks(who)
    bump = lambda at, size: np.exp(-((abs(x) - at[0]) / size[0]) ** 2 - ((z - at[1]) / size[1]) ** 2)
    tip, large = nose_tip(who), face.nose * (.82 if woman else 1.06)
    bridge = np.interp(z, [tip - .015, tip - .007, tip, tip + .010, tip + .032, tip + .055], [0, .011, .0205, .0165, .0065, 0])
    across = np.interp(z, [tip - .005, tip + .020], [.0125, .0090]) * (.7 + .3 * face.nose)
    return bridge * large * np.exp(-(x / across) ** 2) \
        + .0050 * large * bump((.0115, tip - .005), (.0060, .0070)) \
        - .0060 * bump(EYE, (.021, .016)) \
        + (.0010 if woman else .0040) * (1 + .5 * face.frown) * bump((.028, BROW[1] + .002), (.026, .009)) \
        + .0050 * bump((0, MOUTH[1]), (.019, .010)) \
        + .0050 * (.7 + .6 * face.smile) * face.wide * bump(cheek, (.020, .016)) \
        + (.0050 if woman else .0080) * face.chin * bump(CHIN, (.021, .012))


def in_face(x, z, who):
    """The point of the skin that lies there, seen from ahead."""
    wide, front, _ = measures(z, who.face)
    depth = np.maximum(0, 1 - np.minimum(1, abs(x) / wide) ** (2 / ROUND)) ** (ROUND / 2)
    return np.stack([x, .004 - depth * front - features(x, z, who), z], -1)


def head(who, crown=True, ears=True):
    """Without a crown it ends where hair covers it."""
    rows = []
    for height in HEIGHTS[:None if crown else -3]:
        ring = on_head(height, LOOKS, face=who.face)
        ring[:, 1] -= features(ring[:, 0], ring[:, 2], who) * smooth(-.02, -.06, ring[:, 1])
        ring[:, 2] += .022 * smooth(1.610, 1.575, height) * smooth(-.065, .030, ring[:, 1])      # the jaw rises towards the ears
        rows.append(ring)
    skin = Piece(np.array(rows), face_paint(who), ['head'], detail=(2.4, 5.0))
    ear = tube(ended([((.082, .014, 1.642), .006, .012), ((.092, .022, 1.658), .008, .019), ((.094, .028, 1.682), .005, .014)]),
               plain(reddened(who.skin, .3)), ['head'], 6)
    neck = .050 if who.woman else .062
    throat = tube([((0, .018, 1.43), neck * 1.5, .062), ((0, .020, 1.49), neck * 1.05, neck),
                   ((0, .016, 1.61), neck * .96, neck * .95)],
                  throat_paint(who), ['chest', 'neck', 'head'], 10)
    ball, lid = eye(who)
    balls = [ball, replace(mirrored(ball), twin=None)]        # both have the light on the same side
    return [skin, throat] + balls + both([lid] + [ear] * ears)


def iris(who):
    """How large it is, from its middle. Everything else in an eye counts from that."""
    return .0154 * who.face.eyes * (1.06 if who.woman else .92)


def lids(t, who):
    """The edges of the eye, from its inner corner (-1) to the outer one: how high. The upper one always covers some of the iris and
    the lower one touches it: who shows white all around it stares."""
    size, face = iris(who), who.face
    tilt = EYE[1] + (.0010 + .0026 * face.slant) * t
    below = size * (1.00 - .34 * max(face.smile, 0))          # eyes smile from below
    return tilt - below * (1 - t ** 2) ** .75, tilt + size * (.96 - .54 * face.lids) * (1 - t ** 2) ** .55


def eye(who):
    """The left one: a ball, and the upper lid with its lashes, which stands out before it."""
    across = np.linspace(-1, 1, 9)
    low, high = lids(across, who)
    x = EYE[0] + 1.56 * iris(who) * across
    ball = []
    for share in (0, .25, .55, .82, 1):
        row = in_face(x, low + share * (high - low), who)
        row[:, 1] -= .0004 + .0042 * (1 - across ** 2) * (4 * share * (1 - share)) ** .6
        ball.append(row)
    long, wing = (.0022, .0046) if who.woman else (.0012, .0014)
    corner = np.clip(across - .6, 0, 1) / .4
    lid = []
    for up, out in ((-.0006, .0012), (long * .4, .0046), (long + .0016, .0044), (.0086, -.0012)):
        row = in_face(x, high + up * (1 - .35 * across ** 2), who)
        row[:, 1] -= out * (1 - .55 * across ** 2)
        lid.append(row + np.stack([wing * corner * (up < .004), 0 * x, wing * .5 * corner * (up < .004)], -1))
    return [Piece(np.array(ball), eye_paint(who), ['head'], closed=False, detail=7),
            Piece(np.array(lid), lid_paint(who), ['head'], closed=False, detail=5)]


# ---------------------------------------------------------------- paint

def reddened(skin, share):
    if skin[0] < skin[1]:                                      # the drowned have no blood left
        return darker(skin, 1 - .3 * share)
    return tuple(np.array(skin) * (1 - share) + share * np.array((.90, .42, .34)) * (.35 + .75 * max(skin)))


def eye_paint(who):
    """Large and dark, so that it looks soft from afar; the iris is lit from below, as light falls through it, and one highlight makes
    it look alive."""
    def paint(c):
        side, z, size = np.sign(c.x.mean()), c.z, iris(who)
        middle = side * (EYE[0] - .0010) + .30 * size * who.face.looks, EYE[1] + .0003
        far = np.hypot(c.x - middle[0], z - middle[1]) / size
        coloured = over(flat(darker(who.eyes, .62), c), smooth(.25, -.85, (z - middle[1]) / size), lighter(who.eyes, .28))
        coloured = over(coloured, .85 * smooth(.74, 1, far), darker(who.eyes, .22))
        coloured = over(coloured, smooth(.56, .40, far), (.05, .035, .04))
        white = over(flat((.93, .89, .84), c), .5 * smooth(1.0, 1.7, far), (.80, .62, .55))
        painted = over(white, smooth(1.05, .95, far), coloured)
        high = lids(np.clip((abs(c.x) - EYE[0]) / (1.56 * size), -1, 1), who)[1]
        painted = over(painted, .60 * smooth(.0075, .0005, high - z), (.20, .12, .12))                # the lid's shadow
        light = np.hypot(c.x - middle[0] + .34 * size, z - middle[1] - .20 * size) / size
        painted = over(painted, smooth(.25, .15, light), (1, 1, 1))
        c.unshaded[:] = .85
        return over(painted, .7 * smooth(.0016, .0002, c.along), darker(reddened(who.skin, .4), .70))
    return paint


def lid_paint(who):
    """Lashes at its edge, and skin above them, darker towards its fold."""
    def paint(c):
        c.unshaded[:] = .80
        up = c.along / c.along.max()
        skin = over(flat(who.skin, c), .25 + .35 * smooth(.55, 1, up), shade(who))
        edge = .50 if who.woman else .44
        return over(skin, smooth(edge + .06, edge - .06, up), (.13, .08, .07))
    return paint


class Places:
    """Where one paints in a face; both halves are nearly alike."""

    def __init__(self, c):
        self.x, self.y, self.z, self.c = abs(c.x), c.y, c.z, c
        self.side = np.clip(c.x / .02, -1, 1)                 # 1: on the left
        self.front = (c.y < -.03) & (c.z > 1.53)

    def spot(self, at, size, soft=3.5):
        """An ellipse: the softer its edge, the smaller the number."""
        return np.clip((1 - np.hypot((self.x - at[0]) / size[0], (self.z - at[1]) / size[1])) * soft, 0, 1) * self.front

    def glow(self, at, size):
        return np.exp(-((self.x - at[0]) / size[0]) ** 2 - ((self.z - at[1]) / size[1]) ** 2) * self.front


def face_paint(who):
    """Few, clear features: they are read from afar."""
    def paint(c):
        painted, at = plain(who.skin, .04)(c), Places(c)
        for part in (complexion, wrinkles, stubble, nose, around_eyes, brows, mouth):
            painted = part(painted, at, who)
        hair_falls = smooth(.095, .065, at.x) * smooth(1.53, 1.57, at.z) * smooth(1.765, 1.725, at.z)      # its shadow stays
        c.unshaded[:] = .80 * at.front * hair_falls
        return painted
    return paint


def shade(who):
    return np.array(who.skin) * (.70, .50, .44)


def complexion(painted, at, who):
    """Red where the blood is near: cheeks, nose and chin."""
    red = reddened(who.skin, .75)
    painted = over(painted, .30 * smooth(1.592, 1.574, at.z), shade(who))                # below the chin
    painted = over(painted, .25 * smooth(.070, .090, at.x) * smooth(1.75, 1.70, at.z), shade(who))
    painted = over(painted, .62 * at.glow(cheeks(who), (.023, .016)), red)
    painted = over(painted, (.42 if who.woman else .50) * at.glow((0, nose_tip(who) - .002), (.014, .009)), red)
    painted = over(painted, .22 * at.glow(CHIN, (.018, .008)), red)
    return over(painted, .50 * who.face.freckles * freckles(at) * at.glow((.030, CHEEK[1] + .012), (.028, .013)), shade(who))


def freckles(at):
    """One in each square of 8 millimetres, anywhere in it."""
    square = np.stack([at.c.x, at.z], -1) / .008
    corner = np.floor(square)
    luck = np.sin(corner @ [[12.9, 39.3], [78.2, 11.1]]) * 43758.5 % 1
    return smooth(.24, .10, np.hypot(*np.moveaxis(square - corner - .25 - .5 * luck, -1, 0)))


def wrinkles(painted, at, who):
    """Beside the eyes, on the forehead, and from the nose to the mouth."""
    x, z, tip = at.x, at.z, nose_tip(who)
    from_eye = z - EYE[1]
    rays = abs(from_eye - .0045 * np.round(from_eye / .0045) - .15 * (x - .065) * np.sign(from_eye))
    rays = smooth(.0014, .0006, rays) * smooth(.060, .064, x) * smooth(.074, .068, x) * (abs(from_eye) < .009)
    forehead = sum(line(z, height + .0035 * np.cos(x * 70), .0022) for height in (1.732, 1.745)) * smooth(.050, .028, x)
    folds = line(x, .0215 + .42 * np.maximum(tip - z, 0), .0030) * smooth(1.612, 1.620, z) * smooth(tip + .002, tip - .004, z)
    return over(painted, .40 * who.face.age * (rays + forehead + folds) * at.front, shade(who))


def stubble(painted, at, who):
    """Up to the hair before the ears."""
    whiskers = .70 + .30 * noise(np.stack([at.c.x * 190, at.y * 60, at.z * 55], -1), 1, 3)
    edge = 1.6290 + .70 * np.maximum(at.x - .034, 0) + .9 * np.maximum(at.y + .035, 0)
    grown = smooth(edge + .009, edge - .008, at.z) * smooth(.030, -.008, at.y) * (1 - at.spot((0, MOUTH[1] - .0010), (.0215, .0062)))
    return over(painted, .84 * who.face.stubble * grown * whiskers, np.array(who.hair) * .85)


def nose(painted, at, who):
    """Below it lies a shade, and its tip shines."""
    tip = nose_tip(who)
    painted = over(painted, .40 * at.spot((0, tip - .0120), (.0140, .0060), 1.3), shade(who))
    painted = over(painted, .50 * at.spot((.0062, tip - .0100), (.0042, .0026), 1.6), shade(who) * .6)
    return over(painted, .30 * at.glow((0, tip + .003), (.0050, .0065)), lighter(who.skin, .8))


def around_eyes(painted, at, who):
    """The fold of the lid, and the bag below that grows with the years."""
    along = (at.x - EYE[0]) / .0224
    low, high = lids(np.clip(along, -1, 1), who)
    painted = over(painted, .30 * at.spot((EYE[0], EYE[1] + .004), (.032, .026), 1.3), shade(who))
    fold = line(at.z, high + .0062 - .0010 * along, .0020) * smooth(1.05, .7, abs(along)) * at.front
    bag = line(at.z, low - .0050, .0026) * smooth(1.0, .5, abs(along - .1)) * at.front
    return over(over(painted, .50 * fold, shade(who) * .9), (.15 + .45 * who.face.age) * bag, shade(who))


def brows(painted, at, who):
    """Full at the nose, highest above the outer half of the eye, and pointed outside."""
    face, x = who.face, at.x
    peak = .0430 if who.woman else .0460
    arch = BROW[1] + (.0040 if who.woman else .0015) + .018 * (face.eyes - 1) + .16 * face.frown * (x - .036) \
        - np.where(x < peak, 8, 22) * (x - peak) ** 2 + .0026 * face.quirk * at.side
    thick = (.0045 if who.woman else .0058) * face.brows * smooth(.070, .034, x)
    hairs = np.clip(1.5 - abs(at.z - arch) / np.maximum(thick, 1e-4), 0, 1) * smooth(.0120, .0165, x) * (thick > 5e-4) * at.front
    return over(painted, .95 * hairs, np.array(who.hair) * (.55 if max(who.hair) < .5 else .58))


def mouth(painted, at, who):
    """Soft and without outlines. Its ends rise, one more than the other; who smiles broadly shows his upper teeth."""
    x, z, skin, face = at.x, at.z, np.array(who.skin), who.face
    half = (.0205 if who.woman else .0225) * face.mouth * (1 + .26 * face.smile)
    rise = (.0010 + .0090 * face.smile) * (1 + .35 * face.quirk * at.side)
    bend = MOUTH[1] - .0012 * face.smile + rise * (x / half) ** 2
    full = np.clip(1 - (x / half) ** 2, 0, 1)
    gap = (face.smile >= .8) * (.0030 + .0075 * smooth(.7, 1, face.smile)) * full ** .7
    upper, lower = (part * full ** .6 for part in ((.0048, .0066) if who.woman else (.0030, .0050)))
    lips = smooth(bend + upper + .0014, bend + upper - .0010, z) * smooth(bend - gap - lower - .0018, bend - gap - lower + .0010, z)
    painted = over(painted, .30 * at.spot((0, MOUTH[1] - .0145 - gap.max()), (.015, .0050), 1.2), shade(who))       # below the lower lip
    painted = over(painted, (.84 if who.woman else .62) * lips * smooth(half, half - .003, x) * at.front, lip_colour(who))
    painted = over(painted, .40 * at.spot((0, MOUTH[1] - .0050 - gap.max()), (.010, .0022), 1.2), lighter(skin, .5))
    inside = smooth(bend + .0006, bend - .0006, z) * smooth(bend - gap - .0006, bend - gap + .0008, z) * (gap > .0010) * at.front
    teeth = smooth(bend - .72 * gap - .0006, bend - .72 * gap + .0006, z) * smooth(half * .96, half * .80, x)
    dark = np.array((.28, .07, .07)) * (.6 + .5 * skin)
    painted = over(painted, inside, over(flat(dark, at.c), teeth, (.95, .92, .87)))
    painted = over(painted, .90 * line(z, bend, .0019) * smooth(half + .001, half - .004, x) * at.front, dark)
    corner = np.hypot((x - half) / .0042, (z - bend) / .0042)
    return over(painted, .40 * np.clip(1.4 - 1.4 * corner, 0, 1) * at.front, shade(who))


def lip_colour(who):
    return np.array(who.skin) * ((.88, .40, .37) if who.woman else (.82, .48, .42))


def throat_paint(who):
    """The head throws its shadow on it."""
    skin = plain(who.skin)
    return lambda c: over(skin(c), .60 * smooth(1.475, 1.535, c.z), np.array(who.skin) * (.62, .44, .40))
