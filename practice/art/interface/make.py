"""Draws every picture of the interface, under the names and in the sizes that the client reads.

    python3 make.py [WORD ...]           only pictures whose name contains one of the words

Needs what the scripts in ../scenes have rendered. The pictures go to practice/content/Assets/Textures/UI, unless one
of that name lies in resources/: those the client ships, because it shows them before there is any content. WebP files lie
beside the code that shows them, and the build puts them into the program."""
import os
import sys

from backgrounds import background_files
from before_game import before_game_files
from display import display_files
from draw import pack
from guild_board import guild_board_files
from icons import icon_files
from quests import quest_files
from side_windows import side_window_files
from style import HERE
from windows import window_files

IN_PROGRAM = os.path.join(HERE, '../../../src/UI/Social/guild_request_pictures')
FOLDERS = [os.path.join(HERE, '..', '..', content, 'Assets', 'Textures', 'UI') for content in ('../resources', 'content')]
KINDS = {'png': (before_game_files, window_files, display_files, icon_files, side_window_files,
                 quest_files), 'jpg': (background_files,), 'webp': (guild_board_files,)}


def file_of(name):
    """'intro/login_bg.jpg', where it lies or will lie."""
    if name.endswith('.webp'):
        return os.path.join(IN_PROGRAM, name)
    files = [os.path.join(folder, name) for folder in FOLDERS]
    return files[0] if os.path.exists(files[0]) else files[1]


def main(words):
    written = []
    for ending, makers in KINDS.items():
        for make in makers:
            for name, picture in make():
                if not words or any(word in name for word in words):
                    written.append(file_of(f'{name}.{ending}'))
                    picture.save(written[-1])
    pack(written)
    print(len(written), 'pictures,', sum(map(os.path.getsize, written)) // 1024, 'KB')


if __name__ == '__main__':
    main(sys.argv[1:])
