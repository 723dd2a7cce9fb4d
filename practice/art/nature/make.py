"""Draws what grows and what glows: grass, leaves, bark, the pictures of effects, rain and snow; and the colours of the air.

    /usr/bin/python3 make.py [WORD ...]           only pictures whose name contains one of the words

The pictures go to practice/content/Assets."""
import os
import subprocess
import sys

import numpy as np
from PIL import Image

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.append(os.path.join(HERE, '..', 'interface'))
from air import air_files                                      # noqa: E402
from draw import from_pixels, pack                             # noqa: E402
from glows import glow_files                                   # noqa: E402
from plants import TUFT, plant_files                           # noqa: E402
from vapours import vapour_files                               # noqa: E402

OUT = os.path.join(HERE, '..', '..', 'content', 'Assets')


def with_few_colours(path):
    """Leaves get by with 64, and all tufts together with 96. What is transparent takes the mean colour of its square, or
    edges would turn grey from afar."""
    most = 96 if path.endswith('erba.png') else 64
    subprocess.run(['pngquant', '--force', '--nofs', '--speed', '1', '--output', path, str(most), path], check=True)
    picture = Image.open(path)
    pixels, numbers = np.asarray(picture.convert('RGBA')), np.array(picture)
    palette = np.array(picture.getpalette()[:most * 3], np.uint8).reshape(-1, 3).tolist()
    opacity = list(picture.info['transparency'].ljust(len(palette), b'\xff'))
    clear = opacity.index(0)
    side = min(*picture.size, TUFT)
    for top in range(0, picture.height, side):
        for left in range(0, picture.width, side):
            square = slice(top, top + side), slice(left, left + side)
            seen = pixels[square][pixels[square][..., 3] > 200]
            if len(seen):
                numbers[square][numbers[square] == clear] = len(palette)
                palette.append(seen[:, :3].mean(0).astype(int).tolist())
                opacity.append(0)
    painted = Image.fromarray(numbers, 'P')
    painted.putpalette(sum(palette, []))
    painted.save(path, transparency=bytes(opacity))


def main(words):
    written = []
    for files in (plant_files, glow_files, vapour_files, air_files):
        for name, pixels in files():
            if not words or any(word in name for word in words):
                written.append(os.path.join(OUT, name + '.png'))
                from_pixels(pixels).save(written[-1])
    leaves = [path for path in written if path.endswith(('_leaves.png', 'erba.png'))]
    pack([path for path in written if path not in leaves])
    for path in leaves:
        with_few_colours(path)
        subprocess.run(['optipng', '-quiet', '-o2', '-strip', 'all', path], check=True)
    print(len(written), 'pictures,', sum(map(os.path.getsize, written)) // 1024, 'KB')


if __name__ == '__main__':
    main(sys.argv[1:])
