"""The rendered views as backgrounds: light that blooms, darker rims, and the game's name in the sky."""
import os

import numpy as np

from draw import from_pixels, load
from style import RENDERS
from words import word_mark

SLIDES = ('village', 'dawn', 'winter', 'woods', 'camp', 'moon', 'login')                       # for the loading screen
OWN_COLOURS = ('winter', 'woods', 'moon')                     # strong enough as they are


def soft(light, radius):
    """Spread by a bell curve, in the frequencies."""
    spread = [np.exp(-2 * (np.pi * np.fft.fftfreq(size) * radius) ** 2) for size in light.shape[:2]]
    waves = np.fft.fft2(light, axes=(0, 1)) * spread[0][:, None, None] * spread[1][None, :, None]
    return np.real(np.fft.ifft2(waves, axes=(0, 1)))


def ended_softly(light):
    """No channel ends before the others: fire would turn yellow."""
    peak = np.maximum(light.max(axis=2, keepdims=True), 1e-6)
    return light * np.where(peak < .7, 1, (1 - .3 * np.exp((.7 - peak) / .3)) / peak)


def lively(pixels, colour):
    """From black to white: haze leaves the middle of the range only. colour: how much stronger it gets."""
    grey = pixels.mean(axis=2, keepdims=True)
    dark, bright = .85 * np.percentile(grey, 1), max(np.percentile(grey, 99.5), .5)            # nights stay dark
    return np.clip((grey + (pixels - grey) * colour - dark) / (bright - dark), 0, None)


def background(view, brightness=1.0, bloom=1.0, colour=None):
    """In colour, if any is given, it uses its whole range of light."""
    pixels = load(os.path.join(RENDERS, f'{view}.png')).pixels()[..., :3]
    warm = pixels[..., :1] > pixels[..., 2:] * 1.15
    lights = np.clip(pixels - 0.62, 0, 1) * warm
    for radius, strength in ((3, 0.6), (14, 1.0), (48, 0.7)):
        pixels = pixels + bloom * strength * soft(lights, radius * pixels.shape[1] / 1280)
    if colour:
        pixels = lively(pixels, colour)
    pixels = ended_softly(pixels)
    height, width = pixels.shape[:2]
    x, y = np.meshgrid(np.linspace(-1, 1, width), np.linspace(-1, 1, height))
    pixels = pixels * (brightness * (1 - 0.20 * np.clip(x * x + y * y - 0.35, 0, 1.4)))[..., None]
    return from_pixels(np.dstack([pixels, np.ones((height, width))]))


def login_background():
    c = background('login', 1.12, colour=1.05)
    return c.paste(word_mark('QUENMAR', c.height * 0.115, c.width // 2, c.height // 5), c.width // 4, round(c.height * 0.035))


def background_files():
    yield 'intro/login_bg', login_background()
    yield 'intro/select_bg', background('select', 0.95, bloom=0.4, colour=1.15)
    for name, view in (('vorhel', 'vorhana'), ('kestiv', 'kestiv'), ('ovrin', 'ovrin')):
        yield f'intro/empire/empire_{name}', background(view, 0.90, bloom=0.3, colour=1.45)
    for number, view in enumerate(SLIDES, 1):
        slide = background(view, 0.95, bloom=0.5, colour=1.0 if view in OWN_COLOURS else 1.2)
        yield f'intro/slides/slide_{number:03d}', slide.blurred(0.5)                          # a tenth fewer bytes, and nobody sees it
