"""The dragon that rises from a fire, and its wings, which beat behind it.

It is built of round limbs and thin skins, in a space where x goes to the right, y up and z to the eye; the picture
reaches from -1 to 1. All that is drawn are points on them, so many that they leave no gaps."""
import numpy as np

SIZE = 256
FINE = 4                     # points of the drawing for each of the picture, each way
BELLY, HIDE, SKIN, HORN, FIRE, TOOTH = range(6)
COLOURS = np.array([         # in the shade, in dim light, in full light
    [(.50, .08, .02), (1.0, .55, .10), (1.0, .95, .60)],
    [(.16, .01, .02), (.66, .11, .03), (1.0, .56, .16)],
    [(.30, .02, .02), (.90, .27, .03), (1.0, .72, .22)],
    [(.22, .06, .04), (.80, .50, .24), (1.0, .95, .78)],
    [(1.0, .90, .40), (1.0, .97, .70), (1.0, 1.0, .95)],
    [(.80, .60, .40), (1.0, .92, .75), (1.0, 1.0, .95)],
])
OUTLINE = .24, .03, .02
SUN = np.array((-.36, .63, .69))
FLAMES = np.array((.15, -.94, .30))    # below it


def unit(v):
    return v / np.maximum(np.linalg.norm(v, axis=-1, keepdims=True), 1e-9)


def curve(points, count):
    """Smoothly through all of them."""
    p = np.array([points[0], *points, points[-1]], float)
    t = np.linspace(0, len(points) - 1.000001, count)
    i, s = t.astype(int), (t % 1)[:, None]
    a, b, c, d = (p[i + k] for k in range(4))
    return .5 * (2 * b + (c - a) * s + (2 * a - 5 * b + 4 * c - d) * s ** 2 + (3 * b - a - 3 * c + d) * s ** 3)


class Figure:
    def __init__(self):
        self.points = []                 # x y z, where the surface looks, what it is made of, how bright that is

    def add(self, place, normal, kind, shade):
        rows = np.concatenate([place, normal, kind[..., None], shade[..., None]], -1).reshape(-1, 8)
        self.points.append(rows[rows[:, 5] > -.05])

    def limb(self, *points, kind=HIDE, front=None, plates=0):
        """Round, through points with a radius each. On the side to the `front` lies a belly of so many plates."""
        length = sum(np.linalg.norm(np.subtract(a, b)[:3]) for a, b in zip(points, points[1:]))
        way = curve(points, int(length * SIZE * FINE * .9) + 8)
        middle, radius = way[:, None, :3], np.maximum(way[:, 3], 0)
        step = np.gradient(way[:, :3], axis=0)
        ahead, gone = unit(step), np.cumsum(np.linalg.norm(step, axis=1)) / length
        side = unit(np.cross(ahead, front or (0, .1, 1)))
        angle = np.linspace(0, 2 * np.pi, int(radius.max() * SIZE * FINE * 4) + 12)[:, None]
        out = (np.cos(angle) * np.cross(side, ahead)[:, None] + np.sin(angle) * side[:, None])
        across, along = np.broadcast_arrays(angle[:, 0], gone[:, None])
        kinds, shade = np.full(across.shape, float(kind)), np.ones(across.shape)
        if plates:
            belly = np.cos(across) > .45
            scales = 1 + .16 * np.sin(along * plates * 3 * np.pi + 2.2 * np.sin(across * 6))
            shade = np.where(belly, .62 + .5 * (along * plates % 1) ** .6, scales)
            shade[np.abs(np.cos(across) - .45) < .09] *= .55
            kinds[belly] = BELLY
        thins = np.gradient(radius) / np.maximum(np.linalg.norm(step, axis=1), 1e-6)
        self.add(middle + radius[:, None, None] * out, unit(out - (thins[:, None] * ahead)[:, None]), kinds, shade)

    def skin(self, first, second):
        """Between two fingers of a wing. It hangs through, and its edge is a bow."""
        s, t = np.meshgrid(np.linspace(0, 1, 420), np.linspace(0, 1, 1100))
        bow = np.sin(np.pi * s)
        at = (t * (1 - .2 * bow) * 1999).astype(int)
        place = curve(first, 2000)[at, :3] * (1 - s)[..., None] + curve(second, 2000)[at, :3] * s[..., None]
        place[..., 2] -= .07 * bow * t
        normal = unit(np.cross(np.gradient(place, axis=0), np.gradient(place, axis=1)))
        folds = 1 - .13 * np.clip(np.sin(s * 9 + 3 * t) * np.sin(t * 13 + 2 * s), 0, 1)
        self.add(place, normal * np.sign(normal[..., 2:]), np.full(s.shape, float(SKIN)), (.42 + .62 * t) * folds)

    def picture(self):
        points = np.concatenate(self.points)
        points = points[np.argsort(points[:, 2], kind='stable')]                    # the nearest come last
        place, normal, kind, shade = points[:, :3], points[:, 3:6], points[:, 6].astype(int), points[:, 7]
        light = (.06 + .78 * np.clip(normal @ SUN, 0, 1) ** 1.3 + .42 * np.clip(normal @ FLAMES, 0, 1) + .25 * place[:, 2]) * shade
        rim = .35 * np.clip(1 - normal[:, 2], 0, 1) ** 3 * (normal[:, 1] > 0)
        step = 2 * np.clip(light + rim, 0, 1)[:, None]
        colour = COLOURS[kind, 0] * np.clip(1 - step, 0, 1) + COLOURS[kind, 1] * (1 - np.abs(1 - step)) + \
            COLOURS[kind, 2] * np.clip(step - 1, 0, 1)
        side = SIZE * FINE
        column, row = ((place[:, :2] * (1, -1) + 1) / 2 * side).astype(int).T
        inside = (np.minimum(column, row) >= 0) & (np.maximum(column, row) < side)
        drawn, depth = np.zeros((side, side, 4)), np.full((side, side), -9.)
        drawn[row[inside], column[inside]] = np.insert(colour, 3, 1, axis=1)[inside]
        depth[row[inside], column[inside]] = place[inside, 2]
        for x, y in (4, 0), (-4, 0), (0, 4), (0, -4), (3, 3), (-3, 3), (3, -3), (-3, -3):       # where it stands before something
            edge = np.roll(depth, (y, x), (0, 1)) - depth > .06
            edge[:4] = False
            drawn[edge] = (*OUTLINE, 1)
        drawn[..., :3] *= drawn[..., 3:]
        small = drawn.reshape(SIZE, FINE, SIZE, FINE, 4).mean((1, 3))
        small[..., :3] /= np.maximum(small[..., 3:], 1e-6)
        return small


def add_arm(figure, side, shoulder):
    x, y, z = shoulder
    hand = np.array((x + side * .20, y - .10, z + .24))
    figure.limb((x - side * .05, y + .06, z - .07, .01), (x, y, z, .075), (x + side * .13, y - .17, z + .07, .055), (*hand, .036))
    for spread in (-.05, 0, .05):
        figure.limb((*hand + (spread / 2, 0, 0), .026), (*hand + (spread, -.05, .05), .022), (*hand + (spread * 1.2, -.12, .04), .002),
                    kind=HORN)


def add_head(figure):
    """It looks to the right, and its mouth stands open."""
    figure.limb((-.02, .70, .26, .07), (.07, .745, .31, .098), (.19, .73, .36, .082), (.31, .675, .41, .058), (.42, .65, .45, .05),
                (.475, .64, .47, .03), (.49, .64, .48, .003))
    figure.limb((.02, .64, .27, .06), (.12, .58, .33, .05), (.25, .505, .39, .034), (.35, .475, .42, .024), (.385, .50, .43, .003))
    figure.limb((.10, .62, .33, .03), (.20, .585, .38, .03), (.28, .55, .41, .02), (.31, .56, .42, .002), kind=FIRE)      # in its throat
    figure.limb((.04, .80, .38, .01), (.13, .81, .42, .03), (.22, .765, .44, .026), (.28, .72, .45, .004))                # its brow
    figure.limb((.135, .762, .43, .004), (.165, .755, .45, .021), (.20, .738, .45, .004), kind=FIRE)                      # its eye
    figure.limb((.41, .695, .47, .004), (.435, .69, .48, .022), (.46, .675, .48, .004))                                   # a nostril
    for x, y, length in (.24, .665, .07), (.305, .638, .06), (.365, .625, .065), (.43, .62, .08):
        figure.limb((x, y, .45, .013), (x + .008, y - length, .45, .001), kind=TOOTH)
    for x, y in (.24, .535), (.30, .505), (.345, .50):
        figure.limb((x, y, .42, .010), (x, y + .045, .42, .001), kind=TOOTH)
    for z, y in (.20, .82), (.36, .79):
        figure.limb((.03, y, z, .034), (-.10, y + .08, z - .04, .03), (-.24, y + .09, z - .08, .019), (-.35, y + .16, z - .10, .002), kind=HORN)
    for x, y, length in (-.04, .68, .13), (0, .62, .11), (.05, .57, .08):
        figure.limb((x, y, .34, .024), (x - length, y - .035, .30, .002), kind=HORN)


def body():
    figure = Figure()
    trunk = ((.22, -1.1, -.1, .17), (.10, -.84, -.02, .185), (-.02, -.56, .03, .20), (-.05, -.27, .06, .205), (.01, -.04, .08, .165),
             (.05, .15, .09, .115), (.02, .33, .11, .092), (-.07, .48, .14, .083), (-.09, .62, .19, .08), (-.01, .70, .26, .07))
    figure.limb(*trunk, front=(.75, -.1, .8), plates=30)
    way = curve(trunk, 60)
    for i in range(7, 59, 4):                                                           # thorns on its back
        ahead = unit(way[i + 1, :3] - way[i - 1, :3])
        back, thick = unit(np.cross((0, 0, 1), ahead) + (0, 0, .25)), way[i, 3]
        root = way[i, :3] + back * thick * .85
        figure.limb((*root + ahead * .012, .15 * thick + .012), (*root + back * (.05 + .28 * thick) - ahead * .05, .001), kind=HORN)
    add_arm(figure, -1, (-.14, -.16, .16))
    add_arm(figure, 1, (.13, -.16, .20))
    add_head(figure)
    figure.limb((.2, -1, -.2, .1), (.52, -.86, -.1, .085), (.76, -.66, 0, .06), (.74, -.46, .02, .042), (.60, -.44, .04, .028),
                (.55, -.54, .05, .016))
    figure.limb((.55, -.52, .05, .01), (.545, -.58, .05, .045), (.56, -.68, .05, .002), kind=HORN)
    picture = figure.picture()
    picture[..., 3] *= np.clip((SIZE - 8 - np.arange(SIZE)) / 50, 0, 1)[:, None]       # below, it is lost in the fire
    return picture


def wings():
    figure = Figure()
    for side in -1, 1:
        at = lambda x, y, z, radius=0.: (side * x, y, z, radius)
        elbow, wrist = at(.30, .26, -.16, .042), at(.50, .72, -.10, .034)
        figure.limb(at(.04, -.04, -.10, .06), elbow, wrist)
        figure.limb(wrist, at(.51, .80, -.06, .018), at(.56, .88, 0, .002), kind=HORN)
        fingers = ((wrist, at(.80, .74, -.10, .024), at(.97, .46, -.05, .006)), (wrist, at(.80, .36, -.10, .02), at(.93, -.06, -.02, .006)),
                   (wrist, at(.60, .22, -.12, .02), at(.66, -.36, -.04, .006)))
        for finger in fingers:
            figure.limb(*finger)
        for first, second in zip(fingers, (*fingers[1:], (elbow, at(.18, 0, -.17), at(.08, -.42, -.14)))):
            figure.skin(first, second)
    return figure.picture()
