"""Soft pictures with chance in them: smoke, flames, bursts. White, since the effects give the colour.

Each comes as several frames of the same kind, so that no two particles beside each other look the same."""
import numpy as np

SIZE = 64
FRAMES = 4


def grid(size=SIZE):
    """x and y from -1 to 1, y upwards."""
    y, x = np.mgrid[0:size, 0:size] / (size - 1) * 2 - 1
    return x, -y


def white(alpha):
    alpha = np.clip(alpha, 0, 1)
    return np.concatenate([np.ones(alpha.shape + (3,)), alpha[..., None]], 2)


def soft_chance(x, y, cells, dice):
    """Smooth noise from 0 to 1; `cells` hills across."""
    hills = dice.random((64, 64))
    u, v = (x + 1) * cells / 2 + 16, (y + 1) * cells / 2 + 16
    i, j = np.floor(u).astype(int), np.floor(v).astype(int)
    s, t = u - i, v - j
    s, t = s * s * (3 - 2 * s), t * t * (3 - 2 * t)
    at = lambda a, b: hills[b % 64, a % 64]
    return (at(i, j) * (1 - s) + at(i + 1, j) * s) * (1 - t) + (at(i, j + 1) * (1 - s) + at(i + 1, j + 1) * s) * t


def clouds(x, y, cells, dice, layers=4):
    parts = [soft_chance(x, y, cells * 2 ** layer, dice) / 2 ** layer for layer in range(layers)]
    return sum(parts) / (2 - 2 ** (1 - layers))


def smoke(dice):
    """Round billows: where the clouds are thick, their edge reaches further."""
    x, y = grid()
    billows = clouds(x, y, 2.5, dice)
    inside = np.clip(1.05 - np.hypot(x, y) - (0.5 - billows) * 1.1, 0, 1)
    return white(inside ** 0.8 * (0.45 + 0.75 * billows) * np.clip((1 - np.hypot(x, y)) * 4, 0, 1))


def tongue(x, y, aside, top, width, bend):
    """From 0 at its edge to 1 in its middle; `aside` is where its tip ends."""
    up = np.clip((y + .95) / (top + .95), 0, 1)
    middle = aside * np.sqrt(up) + bend * (np.sin(up * 5 - .6) * .5 + up * .5) * up
    half = width * np.minimum(up / .34, 1) ** .85 * (1 - np.clip((up - .18) / .82, 0, 1) ** 1.25) + 1e-4
    return np.clip(1 - np.abs(x - middle) / half, 0, 1) * (y < top)


def flame(dice):
    """Tongues that melt into each other: sharp tips, and a core that is brighter than the rest."""
    x, y = grid(128)
    side = dice.choice([-1, 1])
    x = x + (clouds(x * .8, y * .5, 4, dice, 2) - .5) * .34 * np.clip(y + .7, 0, 1)
    cool = np.ones_like(x)
    for aside, top, width, bend in ((-.05, .95, .42, .24), (.30, dice.uniform(.2, .5), .25, -.18),
                                    (-.34, dice.uniform(-.1, .3), .25, .22), (.48, dice.uniform(-.4, -.1), .17, -.22)):
        cool = cool * (1 - .92 * tongue(x, y, side * aside, top, width, side * bend))
    heat = 1 - cool
    foot = np.clip((y + .97) / .9, 0, 1)
    shown = white(np.clip(heat / .16, 0, 1) * foot * foot * (3 - 2 * foot))
    shown[..., :3] = (.26 + .55 * (heat * np.clip(.7 - .75 * y, .25, 1)) ** .9)[..., None]
    return shown


def burst(dice):
    """Where a blow hits: rays of unequal length from a bright middle."""
    x, y = grid()
    away, angle = np.hypot(x, y), np.arctan2(y, x)
    rays = np.zeros_like(away)
    for _ in range(13):
        middle, narrow, length = dice.uniform(-np.pi, np.pi), dice.uniform(9, 26), dice.uniform(0.45, 1)
        aside = np.abs((angle - middle + np.pi) % (2 * np.pi) - np.pi)
        rays = np.maximum(rays, np.clip(1 - aside * narrow * (0.15 + away), 0, 1) * np.clip(1 - away / length, 0, 1) ** 0.9)
    return white(rays * 1.1 + np.clip(1 - away / 0.4, 0, 1) ** 2)


def lightning(dice):
    """A bolt from the left edge to the right one, with a glow around it."""
    x, y = grid()
    path = np.zeros(SIZE)
    for waves in (2, 4, 8, 16):
        corners = dice.uniform(-0.5, 0.5, waves + 1) / waves ** 0.8
        corners[0] = corners[-1] = 0
        path += np.interp(np.linspace(0, waves, SIZE), range(waves + 1), corners)
    away = np.abs(y - path[None, :])
    return white(np.clip(1 - away / 0.06, 0, 1) + 0.5 * np.clip(1 - away / 0.4, 0, 1) ** 2.5)


def shard(dice):
    """A splinter of ice: two faces that meet in an edge."""
    x, y = grid()
    edge, width = dice.uniform(-0.08, 0.08), dice.uniform(0.2, 0.32)
    inside = np.clip((1 - np.abs(x) / width - np.abs(y) ** 1.3 * 0.95) * 7, 0, 1)
    face = np.where(x < edge + 0.1 * y, 0.95, 0.45)
    return white(inside * (face + 0.5 * np.clip(1 - np.abs(x - edge - 0.1 * y) * 16, 0, 1)))


def vapour_files():
    for seed, draw in {5: smoke, 6: flame, 7: burst, 9: lightning, 10: shard}.items():
        dice = np.random.default_rng(seed)
        for frame in range(FRAMES):
            yield f'EffettiKalvo/{draw.__name__}_{frame}', draw(dice)
