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


def flame(dice):
    """A tongue that licks upwards, torn by the air."""
    x, y = grid()
    x = x + (clouds(x * 0.7, y * 0.6, 3, dice, 2) - 0.5) * np.clip(0.5 + y, 0, 1.5) * 0.9
    up = np.clip((y + 0.4) / 1.3, 0, 1)
    width = np.where(y < -0.4, np.sqrt(np.clip(1 - ((y + 0.4) / 0.5) ** 2, 0, 1)), (1 - up) ** 0.75) * 0.56 + 1e-3
    body = np.clip(1 - (np.abs(x) / width) ** 2, 0, 1)
    torn = np.clip(1.5 - up * 2.2 * clouds(x * 1.2, y * 0.5, 5, dice, 3) - up * 0.5, 0, 1)
    inner = 0.55 + 0.7 * clouds(x, y * 0.7, 4, dice, 3)
    return white(body ** 0.9 * torn * inner * np.clip((y + 0.92) * 2.5, 0, 1))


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
