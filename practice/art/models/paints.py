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


# ---------------------------------------------------------------- stuffs

def cloth(colour, hem=None, wide=.018, folds=0.0, start=None, grain=.10):
    """hem and start: the colour of a ribbon at the last and the first edge. folds: how strongly it hangs in folds."""
    def paint(c):
        shade = 1 - grain / 2 + grain * noise(c.place, 14, 3)
        if folds:
            waves = np.sin(c.around * 2 * np.pi * 9 + 2 * noise(c.place, 6, 5)) * .5 + .5
            shade = shade * (1 - folds * (1 - waves) * smooth(0, .15, c.along))
        painted = flat(colour, c) * shade[..., None]
        for edge, ribbon in ((c.left, hem), (c.along, start)):
            if ribbon is not None:
                painted = over(painted, edge < wide, np.array(ribbon))
                painted = over(painted, line(edge, wide, .003), darker(colour, .45))
        return painted
    return paint


def metal(colour, rim=None, wide=.012, start=None, inlay=None):
    """Bright above, dark at the horizon and warm below, as if it mirrored a landscape. inlay tells from the canvas where the
    rim's colour is let into it."""
    def paint(c):
        up, front = c.normal[..., 2], -c.normal[..., 1]
        painted = flat(colour, c)
        painted = over(painted, .55 * smooth(0, -.7, up), (.30, .24, .23))
        painted = over(painted, .55 * np.exp(-((up - .06) / .15) ** 2), (.24, .26, .33))
        painted = over(painted, .50 * smooth(.25, .9, up), lighter(colour, .75))
        gleam = np.clip(np.sign(c.x) * c.normal[..., 0] * .35 + front * .7 + up * .62, 0, 1) ** 22
        painted = over(painted, .65 * gleam, (1, 1, .97))
        painted = painted * (.95 + .10 * noise(c.place, 30, 2))[..., None]
        marks = [(smooth(wide + .002, wide - .002, edge), other) for edge,
                 other in ((c.left, rim), (c.along, start)) if other is not None]
        if inlay:
            marks.append((inlay(c), rim or start))
        for share, other in marks:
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
        return np.maximum(np.maximum(borders, band), sign(x, z) * front if sign else 0)
    return metal(colour, start=rim, wide=.001, inlay=inlay)


def lames(colour, rim):
    """Narrow plates that overlap."""
    return metal(colour, rim, .070, inlay=lambda c: line(c.along % .065, .030, .0045))


def laced(colour, lace):
    """Leather with a slit in front that a cord holds together."""
    hide = leather(colour)
    def paint(c):
        x, front = abs(c.x), smooth(-.02, -.06, c.y)
        cross = np.abs((c.z * 22) % 2 - 1) * .026
        painted = over(hide(c), .9 * front * smooth(.011, .006, x), darker(colour, .35))
        painted = over(painted, front * smooth(.008, .004, abs(x - cross)) * (x < .030), lace)
        return over(painted, .5 * smooth(.008, .003, abs(x - .036)) * front, lighter(colour, .25))
    return paint


def diamond(x, z):
    return smooth(1.15, .75, x / .032 + abs(z - 1.300) / .050)


def leather(colour, seams=True, studs=None):
    def paint(c):
        painted = flat(colour, c) * (.86 + .26 * noise(c.place, 24, 7))[..., None]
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


def plain(colour, grain=.08):
    return lambda c: flat(colour, c) * (1 - grain / 2 + grain * noise(c.place, 20, 1))[..., None]


def hair(colour, shine=None):
    """Strands along the piece, and a band of light on the crown."""
    def paint(c):
        strands = noise(np.stack([c.around * 26, c.along * 9, c.x * 6], -1), 1, 4)
        painted = flat(colour, c) * (.62 + .75 * strands)[..., None]
        painted = over(painted, .35 * smooth(.35, .95, c.normal[..., 2]), shine or lighter(colour, .35))
        return over(painted, .45 * smooth(.03, 0, c.left), darker(colour, .6))
    return paint


def person(canvas, colour):
    """All figures are a little darker at their feet: it draws the eye to the face."""
    return colour * (.80 + .24 * smooth(.05, 1.45, canvas.z))[..., None]
