"""Where the files of the practice world go, and how a figure with bones becomes one."""
import json
import os
import re

import numpy as np
from PIL import Image

from covered import without_covered
from glb import Glb
from pieces import Model
from rig import tracks

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'content')
HEADS = {'Bip01 Head': (1.32, -.033)}     # a little larger than in life, for faces are what one looks at; and on a short neck
QUALITY = 74                              # of the pictures on figures: most of it goes into folds, which forgive much


def path_to(path):
    path = os.path.join(CONTENT, path)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    return path


def write_json(path, table):
    short_list = re.compile(r'\[[^][{}]*\]')                   # stays in one line
    text = short_list.sub(lambda found: re.sub(r'\s+', ' ', found[0]), json.dumps(table, indent=1))
    with open(path_to(path), 'w') as file:
        file.write(text + '\n')


def write_picture(path, picture):
    pixels = np.rint(np.clip(picture[::-1], 0, 1) * 255).astype(np.uint8)
    Image.fromarray(pixels).save(path_to(path), quality=QUALITY, optimize=True)


def write_figure(path, rig, model=None, picture=None, clips={}, size=1.0, sizes={}, dressed=False):
    """Without a model it only has bones and clips. sizes: see Glb.skeleton. dressed: what clothes cover is left out."""
    file = Glb(size)
    skin, nodes = file.skeleton(rig.written(), sizes)
    if model:
        surface = without_covered(model.surface(rig)) if dressed else model.surface(rig)
        file.mesh('m0_body', surface, file.material('body', file.texture(picture, QUALITY)), skin)
    for name, clip in clips.items():
        file.clip(name, tracks(rig, clip), nodes)
    file.save(path_to(path))


def write_solid(path, pieces, texture, grain, reach):
    """What has no bones. texture: points along its side; grain and reach: how finely shade is drawn, and how far it falls."""
    file, model = Glb(), Model(pieces)
    picture = file.texture(model.paint(texture, grain=grain, reach=reach))
    file.mesh('solid', model.surface(), file.material('solid', picture))
    file.save(path_to(path))
