"""Tables of colours: what the air of a kind of land makes of each. Sixteen squares side by side, the bluest last."""
import numpy as np

STEPS = 16
BLUE, GREEN, RED = np.meshgrid(*[np.linspace(0, 1, STEPS)] * 3, indexing='ij')
COLOURS = np.stack([RED, GREEN, BLUE], -1)
GREY = np.array((.3, .59, .11))


def graded(lighter=1.0, gain=1.0, colourful=1.0, shade=(1, 1, 1), sun=(1, 1, 1)):
    """lighter: dark and middle tones; shade and sun: what dark and bright ones are tinted with."""
    colours = COLOURS ** (1 / lighter) * gain
    light = (colours @ GREY)[..., None]
    colours = light + (colours - light) * colourful
    return np.clip(colours * (np.array(shade) * (1 - light) + np.array(sun) * light), 0, 1)


def after_rain(colours, part):
    """Wet grass is green rather than yellow, and a little darker; what isn't greenish stays."""
    red, green, blue = np.moveaxis(COLOURS, -1, 0)
    greenish = np.clip((green - red) * 8 + .2, 0, 1) * np.clip(red - blue, 0, 1) * part
    return np.clip(colours - greenish[..., None] * np.array((1, .35, -.1)), 0, 1)


def calmer_green(colours, part):
    """Loud greens turn a little grey and yellow, so that roofs and flowers sing."""
    red, green, blue = np.moveaxis(COLOURS, -1, 0)
    loud = np.clip(green - np.maximum(red * .8, blue), 0, 1) * part
    return np.clip(colours + loud[..., None] * np.array((.16, -.10, .34)), 0, 1)


AIRS = {
    'default': calmer_green(graded(1.10, 1.03, 1.03, (.94, .99, 1.13), (1.05, 1.01, .93)), .8),
    'foresta': after_rain(graded(1.24, 1.06, 1.05, (.90, 1, 1.08), (.94, 1.02, 1.02)), .55),
    'neve': graded(1.12, 1.10, 1.08, (.95, 1, 1.08), (1.05, 1.02, .99)),
    'deserto': graded(1.04, 1.03, .93, (1.02, .98, 1.08), (1.01, 1.01, 1.03)),
    'notte': graded(1.10, 1.06, .95, (.92, .95, 1.18), (1.06, .99, .92)),
}


def air_files():
    for name, colours in AIRS.items():
        strip = np.concatenate(list(colours), 1)
        yield f'Textures/LUT/lut_{name}', np.concatenate([strip, np.ones_like(strip[..., :1])], 2)
