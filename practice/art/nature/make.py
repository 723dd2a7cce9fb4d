"""Draws what grows and what glows: grass, leaves, bark, the pictures of effects, rain and snow; and the colours of the air.

    /usr/bin/python3 make.py [WORD ...]           only pictures whose name contains one of the words

The pictures go to practice/content/Assets."""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.append(os.path.join(HERE, '..', 'interface'))
from air import air_files                                      # noqa: E402
from draw import from_pixels, pack                             # noqa: E402
from glows import glow_files                                   # noqa: E402
from plants import plant_files                                 # noqa: E402
from vapours import vapour_files                               # noqa: E402

OUT = os.path.join(HERE, '..', '..', 'content', 'Assets')


def main(words):
    written = []
    for files in (plant_files, glow_files, vapour_files, air_files):
        for name, pixels in files():
            if not words or any(word in name for word in words):
                written.append(os.path.join(OUT, name + '.png'))
                from_pixels(pixels).save(written[-1])
    pack(written)
    print(len(written), 'pictures,', sum(map(os.path.getsize, written)) // 1024, 'KB')


if __name__ == '__main__':
    main(sys.argv[1:])
