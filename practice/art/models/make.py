"""Makes the models of the practice world, or only those whose names begin with a given word.

    /usr/bin/python3 make.py [NAME...]"""
import sys
import time

from animals import BEASTS
from beast_moves import BeastMoves
from beasts import pieces_of
from birds import BIRDS, BirdMoves
from classes import PEOPLE, figure
from files import HEADS, path_to, write_figure, write_solid
from folk import BANDITS, MERCHANTS
from headwear import HATS
from lair import LAIR
from moor_animals import MOOR_ANIMALS
from paints import person
from outlands import OUTLANDS
from pieces import Model
from players import SEXES, make_hat, make_moves, make_person, make_tables
from remains import REMAINS
from rocks import ROCKS
from spider import Spider
from still_animals import STILL_ANIMALS
from stone_king import save_king
from tower import TOWER
from village import THINGS
from villagers import VILLAGERS
from wayside import WAYSIDE
from weapons import WEAPONS
from wings import WINGS
from wisp import Wisp


def make_beast(name, beast):
    moves, model = BeastMoves(beast), Model(pieces_of(beast))
    write_figure(f'Assets/Models/Monsters/{name}.glb', moves.rig, model, model.paint(beast.texture, grain=.018), moves.clips(), beast.size)


def make_creature(name, kind):
    creature = kind()
    model = Model(creature.pieces())
    write_figure(f'Assets/Models/Monsters/{name}.glb', creature.rig, model, model.paint(256, grain=.018), creature.clips())


def make_bird(name, bird):
    moves = BirdMoves(bird)
    model = Model(moves.pieces())
    write_figure(f'Assets/Models/NPCs/{name}.glb', moves.rig, model, model.paint(128, grain=.006, reach=.05), moves.clips(),
                 bird.size)


def make_character(folder, name, character):
    body, pieces = figure(character.who)
    model = Model(pieces)
    write_figure(f'Assets/Models/{folder}/{name}.glb', body.rig, model, model.paint(character.texture, finish=person),
                 character.clips(body.rig), character.size, HEADS, dressed=True)


def make_solid(name, thing):
    solid = thing()
    write_solid(f'Assets/Models/Objects/{name}.glb', solid.pieces, solid.texture, .12 * solid.size, .5 * solid.size)


def make_weapon(name, pieces):
    write_solid(f'Assets/Models/Weapons/{name}.glb', pieces(), 128, grain=.006, reach=.05)


def make_wings(name, pieces):
    write_solid(f'Assets/Models/Sashes/{name}.glb', pieces(), 128, grain=.010, reach=.10)


def make_thing(name, thing, quality=None):
    made = thing()
    made.quality = quality or made.quality
    made.save(path_to(f'Assets/Models/Objects/{name}.glb'))


def jobs():
    """Each as (name, function, what it wants to know)."""
    yield from ((name, make_person, name) for name in PEOPLE)
    yield from ((f'moves_{sex}', make_moves, sex) for sex in SEXES)
    yield from ((f'{hat.__name__}_{sex}', make_hat, hat, sex) for hat in HATS.values() for sex in SEXES)
    yield from ((name, make_beast, name, beast) for name, beast in (BEASTS | MOOR_ANIMALS).items())
    yield from ((name, make_creature, name, kind) for name, kind in (('marsh_spider', Spider), ('will_o_the_wisp', Wisp)))
    yield from ((name, make_character, 'Monsters', name, character) for name, character in BANDITS.items())
    yield from ((name, make_character, 'NPCs', name, character) for name, character in (MERCHANTS | VILLAGERS).items())
    yield from ((name, make_bird, name, bird) for name, bird in BIRDS.items())
    yield from ((name, make_weapon, name, pieces) for name, pieces in WEAPONS.items())
    yield from ((name, make_wings, name, pieces) for name, pieces in WINGS.items())
    yield from ((name, make_solid, name, thing) for name, thing in (ROCKS | REMAINS | LAIR | STILL_ANIMALS).items())
    yield from ((name, make_thing, name, thing) for name, thing in (THINGS | TOWER).items())
    yield 'tower_king', save_king, path_to('Assets/Models/Objects/tower_king.glb')
    yield from ((name, make_thing, name, thing, 55) for name, thing in (OUTLANDS | WAYSIDE).items())
    yield 'tables', make_tables


def main(wanted):
    for name, make, *about in jobs():
        if not wanted or any(name.startswith(word) for word in wanted):
            start = time.time()
            make(*about)
            print(f'{name}: {time.time() - start:.1f} s')


if __name__ == '__main__':
    main(sys.argv[1:])
