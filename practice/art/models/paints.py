"""What pieces are made of. Each function answers a paint: one that turns a Canvas into colours.

Colours are as one sees them, from 0 to 1. Patterns stay soft: what is small on the screen must not flicker."""
import numpy as np


def smooth(low, high, x):
    """0 below low, 1 above high, and a soft way between; low may be the higher one."""
    t = np.clip((x - low) / (high - low), 0, 1)
    return t * t * (3 - 2 * t)


def line(x, at, width):
    """1 on the line, 0 besides it."""
    return np.clip(1.5 - abs(x - at) / width, 0, 1)


def noise(place, scale, seed=0):
    """Soft clouds in space, from 0 to 1."""
    place = place * np.asarray(scale) + seed * 17.3
    corner = np.floor(place).astype(np.int64)
    part = place - corner
    part = part * part * (3 - 2 * part)
    total = 0
    for i in (0, 1):
        for j in (0, 1):
            for k in (0, 1):
                mixed = (corner[..., 0] + i) * 73856093 ^ (corner[..., 1] + j) * 19349663 ^ (corner[..., 2] + k) * 83492791
                mixed = (mixed ^ (mixed >> 13)) * 1274126177
                share = 1
                for axis, far in enumerate((i, j, k)):
                    share = share * (part[..., axis] if far else 1 - part[..., axis])
                total = total + share * ((mixed ^ (mixed >> 16)) & 0xffff) / 65535
    return total


def over(colour, share, other):
    """Paints another colour over that share of each point."""
    share = np.clip(share, 0, 1)[..., None]
    return colour * (1 - share) + np.asarray(other) * share


def flat(colour, canvas):
    return np.broadcast_to(np.array(colour, float), canvas.place.shape).copy()


def darker(colour, part=.6):
    return tuple(part * channel for channel in colour)


def lighter(colour, part=.3):
    return tuple(channel + (1 - channel) * part for channel in colour)


# ---------------------------------------------------------------- folds: how far they stand out, in metres

def hanging(c):
    """They fall from where the cloth is held, and deepen on their way."""
    long, short = (1 - abs(2 * noise(c.place * (1, 1, .10), scale, seed) - 1) for scale, seed in ((21, 5), (44, 8)))
    return (.022 * (long - .66) + .007 * (short - .62)) * smooth(-.03, .16, c.along) \
        * smooth(.95, .45, abs(c.normal[..., 2]))


def creased(c):
    """Across the limbs where they bend, and above the belt."""
    x, y, z = abs(c.x), c.y, c.z
    near = lambda height, reach: np.exp(-((z - height) / reach) ** 2)
    bent = np.where(x > .19, near(1.19, .085) + .7 * near(.99, .05) + .5 * near(1.36, .05),
                    near(1.09, .05) + near(.50, .09) + .6 * near(.86, .06))
    across = np.stack([x * 7, y * 7, (z + .35 * y - .25 * x) * 34], -1)
    return .020 * (.62 * (1 - abs(2 * noise(across, 1, 6) - 1)) - .40) * (.34 + np.minimum(bent, 1))


# ---------------------------------------------------------------- stuffs

def cloth(colour, hem=None, wide=.018, folds=0.0, start=None, grain=.10):
    """hem and start: the colour of a ribbon at the last and the first edge. folds: how strongly it hangs in folds; without them
    it lies close, and creases."""
    def paint(c):
        c.relief[:] += hanging(c) * (.6 + 1.6 * folds) if folds else creased(c)
        worn = 1 - grain / 2 + grain * noise(c.place, 14, 3)
        painted = flat(colour, c) * (worn - .10 * (folds > 0))[..., None]
        for edge, ribbon in ((c.left, hem), (c.along, start)):
            if ribbon is not None:
                painted = over(painted, edge < wide, np.array(ribbon))
                painted = over(painted, line(edge, wide + .003, .005), darker(colour, .45))
        return painted
    return paint


def metal(colour, rim=None, wide=.012, start=None, inlay=None):
    """Bright above, dark at the horizon and warm below, as if it mirrored a landscape. inlay tells from the canvas where the
    rim's colour is let into it."""
    def paint(c):
        up, front = c.normal[..., 2], -c.normal[..., 1]
        painted = flat(colour, c)
        painted = over(painted, .70 * smooth(.05, -.6, up), (.22, .18, .20))
        painted = over(painted, .62 * np.exp(-((up - .04) / .15) ** 2), (.20, .22, .31))
        painted = over(painted, .60 * smooth(.25, .9, up), lighter(colour, .80))
        flank = abs(c.normal[..., 0])                          # upright plates mirror a bright strip, and something dark beside it
        painted = over(painted, .42 * np.exp(-((flank - .38) / .13) ** 2), lighter(colour, .85))
        painted = over(painted, .50 * smooth(.55, .90, flank), darker(colour, .42))
        gleam = np.clip(np.sign(c.x) * c.normal[..., 0] * .35 + front * .7 + up * .62, 0, 1) ** 22
        painted = over(painted, .65 * gleam, (1, 1, .97))
        painted = painted * (.90 + .20 * noise(c.place * (1, 1, .4), 34, 2))[..., None]
        if rim is None and np.ptp(c.place[-1], 0).max() > .01:  # a bare edge is worn bright, and below it lies a dark line
            painted = over(painted, .55 * line(c.left, .013, .006), darker(colour, .35))
            painted = over(painted, .75 * smooth(.010, .004, c.left), lighter(colour, .7))
        marks = [(smooth(wide + .002, wide - .002, edge), other) for edge,
                 other in ((c.left, rim), (c.along, start)) if other is not None]
        if inlay:
            marks.append((inlay(c), rim or start))
        for share, other in marks:
            c.relief[:] += .004 * smooth(.2, .8, share)
            painted = over(painted, .8 * smooth(0, .5, share) * smooth(1, .5, share), darker(colour, .35))
            painted = over(painted, smooth(.45, .8, share), np.array(other) * (.80 + .45 * smooth(-.1, .9, up) + .25 * gleam)[...,
                                                                                                                              None])
        return painted
    return paint


def breastplate(colour, rim, sign=None):
    """Metal with borders of another colour at the waist and the neck, and a curved band over the chest."""
    def inlay(c):
        x, z, front = abs(c.x), c.z, smooth(-.02, -.06, c.y)
        borders = np.maximum(smooth(1.112, 1.104, z), line(z, 1.438, .007))
        band = smooth(.0125, .0045, abs(z - 1.170 - .70 * x - 1.8 * x * x)) * front
        behind = smooth(.02, .06, c.y) * smooth(.0125, .0045, np.minimum(abs(z - 1.395 + .85 * x), x + .004 * (z < 1.39)))
        return np.maximum(np.maximum(borders, np.maximum(band, behind)), sign(x, z) * front if sign else 0)

    plate = metal(colour, start=rim, wide=.001, inlay=inlay)

    def paint(c):
        """Behind, the shoulder blades stand out."""
        blades = np.exp(-((abs(c.x) - .085) / .050) ** 2 - ((c.z - 1.345) / .060) ** 2) * smooth(.02, .06, c.y)
        c.relief[:] += .016 * blades
        return plate(c)
    return paint


def lames(colour, rim):
    """Narrow plates that overlap."""
    return metal(colour, rim, .070, inlay=lambda c: line(c.along % .065, .030, .0045))


def tailored(stuff):
    """Sewn of parts, with seams in front, behind and at the sides."""
    def paint(c):
        from_front = abs(c.around - .5)
        seams = np.minimum(np.minimum(abs(from_front - .125 + .10 * (c.z - 1.25)), abs(from_front - .25)), abs(from_front - .40))
        groove = smooth(.012, .003, seams)
        c.relief[:] += .006 * (smooth(.040, .012, seams) - 1.6 * groove)
        return stuff(c) * (1 - .35 * groove)[..., None]
    return paint


def open_at_neck(stuff, skin, woman):
    """A woman's shirt has a round neck, a man's a slit."""
    def paint(c):
        depth = c.z - (1.420 + 5.5 * c.x ** 2 if woman else 1.385 + 2.6 * abs(c.x))
        front = smooth(0, -.03, c.y)
        bare = over(flat(skin, c), .45 * smooth(.012, .003, depth) + .30 * smooth(1.46, 1.50, c.z), darker(skin, .55))
        painted = over(stuff(c), .55 * front * line(depth, -.006, .009), darker(skin, .5))
        c.relief *= 1 - front * (depth > 0)
        return over(painted, front * smooth(-.004, .006, depth), bare)
    return paint


def laced(colour, lace, stuff=None):
    """Leather, or other stuff, with a slit in front that a cord holds together."""
    hide = stuff or leather(colour)
    def paint(c):
        x, front = abs(c.x), smooth(-.02, -.06, c.y)
        cross = np.abs((c.z * 20) % 2 - 1) * .028
        painted = over(hide(c), .9 * front * smooth(.014, .004, x), darker(colour, .35))
        painted = over(painted, front * smooth(.0115, .0035, abs(x - cross)) * smooth(.036, .028, x), lace)
        return over(painted, .5 * smooth(.008, .003, abs(x - .036)) * front, lighter(colour, .25))
    return paint


def diamond(x, z):
    return smooth(1.15, .75, x / .032 + abs(z - 1.300) / .050)


def leather(colour, seams=True, studs=None):
    def paint(c):
        c.relief[:] += .6 * creased(c)
        painted = flat(colour, c) * (.80 + .36 * noise(c.place, 24, 7))[..., None]
        painted = over(painted, .35 * smooth(.2, .9, c.normal[..., 2]), lighter(colour, .35))
        if seams:
            for edge in (c.left, c.along):
                painted = over(painted, .55 * line(edge, .008, .0022), lighter(colour, .35))
                painted = over(painted, .6 * (edge < .004), darker(colour, .5))
        if studs is not None:
            spots = np.hypot((c.around * 12) % 1 - .5, ((c.along - c.left) / .05))
            painted = over(painted, smooth(.22, .12, spots), studs)
        return painted
    return paint


def flapped(colour, clasp):
    """A bag of leather, whose flap is held by a clasp."""
    hide = leather(colour, seams=False)
    def paint(c):
        edge = .962 + .9 * abs(c.x - c.x.mean()) ** 1.5
        c.relief[:] += .005 * smooth(edge - .004, edge + .004, c.z)
        painted = over(hide(c), .7 * line(c.z, edge, .006), darker(colour, .4))
        return over(painted, smooth(.012, .006, np.hypot(c.x - c.x.mean(), c.z - .966)), clasp)
    return paint


def shod(upper):
    """The same boot with a dark sole, a light seam above it, and creases where the foot bends."""
    def paint(c):
        painted = upper(c)
        c.relief[:] += .006 * np.sin(c.z * 330 + c.y * 60) * np.exp(-((c.z - .10) / .035) ** 2)
        painted = over(painted, .8 * line(c.z, .033, .005), lighter((.50, .38, .26), .2))
        return over(painted, smooth(.030, .024, c.z), (.11, .08, .07))
    return paint


def plain(colour, grain=.08):
    return lambda c: flat(colour, c) * (1 - grain / 2 + grain * noise(c.place, 20, 1))[..., None]


def hair(colour):
    """Strands along the piece, and a band of light where it looks up."""
    bright = tuple(min(1, channel * 1.45 + .03) for channel in colour)

    def paint(c):
        turn = 2 * np.pi * c.around
        strands = noise(np.stack([4.5 * np.cos(turn), 4.5 * np.sin(turn), c.along * 9 + c.x * 6], -1), 1, 4)
        up = c.normal[..., 2]
        painted = flat(colour, c) * (.50 + .95 * strands)[..., None]
        painted = over(painted, .25 * smooth(.35, .95, up), bright)
        painted = over(painted, .50 * np.exp(-((up - .52 + .30 * strands) / .13) ** 2), lighter(colour, .45))
        return over(painted, .55 * smooth(.05, 0, c.left), darker(colour, .5))
    return paint


def person(canvas, colour):
    """All figures are a little darker at their feet: it draws the eye to the face. What looks down is dark and cool, what looks
    up is light and warm."""
    up = canvas.normal[..., 2] * (1 - canvas.unshaded)
    colour = colour * (.88 + .16 * smooth(.05, 1.45, canvas.z))[..., None]
    return colour * (1 + np.clip(up, 0, 1)[..., None] * (.16, .13, .06) + np.clip(up, -1, 0)[..., None] * (.34, .32, .24))
