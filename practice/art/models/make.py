"""Makes the models of the practice world, or only those whose names begin with a given word.

    /usr/bin/python3 make.py [NAME...]"""
import json
import os
import re
import sys
import time
from dataclasses import replace

import numpy as np
from PIL import Image

from beasts import BEASTS, Beasts, pieces_of
from body import Body
from classes import ARMOURS, PEOPLE, RACES, figure
from creatures import LURKER, TOAD, Spider, Wisp
from folk import FOLK, folk_clips
from glb import Glb
from hats import HATS
from moves import OWN_CLIPS, clips_of, skill_aliases
from paints import person
from pieces import Model
from rig import Rig, tracks
from rocks import ROCKS, save_rock
from village import THINGS
from weapons import WEAPONS, save_weapon

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'content')
HEADS = {'Bip01 Head': 1.07}                # a little larger than in life: faces are what one looks at
SEXES = {'m': 'warrior_m', 'f': 'warrior_f'}                   # whose bones serve for the clips that all share


def path_to(path):
    path = os.path.join(CONTENT, path)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    return path


def write_json(path, table):
    with open(path_to(path), 'w') as file:
        text = json.dumps(table, indent=1)
        file.write(re.sub(r'\[[^][{}]*\]', lambda list_: re.sub(r'\s+', ' ', list_[0]), text) + '\n')         # short lists in one line


def size_of(who):
    return .95 if who.woman else 1.0


def body_path(name, shape):
    return f'Assets/Models/PC/{name}_{shape}.glb' if shape else f'Assets/Models/Characters/{name}_body.glb'


def colours_path(name, shape):
    return f'Assets/Models/PC/{name}_{shape}.jpg'


def save_picture(picture, path):
    Image.fromarray(np.rint(np.clip(picture[::-1], 0, 1) * 255).astype(np.uint8)).save(path, quality=86, subsampling=0, optimize=True)


def make_person(name):
    """A file for each grand look; the others only have a texture of their own."""
    who = PEOPLE[name]
    for shape, look in enumerate(who.looks):
        body, pieces = figure(who, shape)
        model = Model(pieces)
        picture = model.paint(512, finish=person)
        if shape and not look.grand:
            save_picture(picture, path_to(colours_path(name, shape)))
            continue
        file = Glb(size_of(who))
        material = file.material(name, file.texture(picture))
        skin, nodes = file.skeleton(body.rig.written(), HEADS)
        file.mesh('m0_body', model.surface(body.rig), material, skin)
        clips, _ = clips_of(body.rig, who.woman)
        for clip in OWN_CLIPS if not shape else ():
            file.clip(clip, tracks(body.rig, clips[clip]), nodes)
        file.save(path_to(body_path(name, shape)))


def make_creature(path, size, rig, pieces, clips, side=256, finish=None, grain=.018, heads=None):
    file = Glb(size)
    model = Model(pieces)
    material = file.material('body', file.texture(model.paint(side, grain=grain, finish=finish)))
    skin, nodes = file.skeleton(rig.written(), heads or {})
    file.mesh('m0_body', model.surface(rig), material, skin)
    for name, clip in clips.items():
        file.clip(name, tracks(rig, clip), nodes)
    file.save(path_to(f'Assets/Models/{path}.glb'))


def make_beast(name):
    beast = (BEASTS | {'bog_toad': TOAD, 'reed_lurker': LURKER})[name]
    moves = Beasts(beast)
    make_creature(f'Monsters/{name}', beast.size, moves.rig, pieces_of(beast), moves.clips())


def make_oddity(name):
    creature = {'marsh_spider': Spider, 'will_o_the_wisp': Wisp}[name]()
    make_creature(f'Monsters/{name}', creature.size, creature.rig, creature.pieces(), creature.clips())


def make_folk(name):
    character = FOLK[name]
    body, pieces = figure(character.who)
    make_creature(f'{character.folder}/{name}', character.size, body.rig, pieces, folk_clips(body.rig, character), 384, person, .012, HEADS)


def make_moves(sex):
    """The clips for everybody of one sex: bones without a body."""
    who = PEOPLE[SEXES[sex]]
    rig = Body(who).rig
    file = Glb(size_of(who))
    _, nodes = file.skeleton(rig.written())
    clips, _ = clips_of(rig, who.woman)
    for name, clip in clips.items():
        file.clip(name, tracks(rig, clip), nodes)
    file.save(path_to(f'Assets/Models/PC/moves_{sex}.glb'))


def hat_path(number, sex):
    return f'Assets/Models/PC/{HATS[number].__name__}_{sex}.glb'


def make_hat(number, sex):
    """It hangs on a head of its own, which the client replaces by the wearer's."""
    who = PEOPLE[SEXES[sex]]
    bone = Body(who).rig.bones['head']
    rig = Rig({'head': replace(bone, above=None)}, {})
    model = Model(HATS[number]())
    file = Glb(size_of(who))
    material = file.material('hat', file.texture(model.paint(128, grain=.01)))
    skin, _ = file.skeleton(rig.written(), HEADS)
    file.mesh('m0_hat', model.surface(rig), material, skin)
    file.save(path_to(hat_path(number, sex)))


def make_tables():
    """What the client looks up: the files of each race, and when blows follow each other."""
    models, combos = {}, {}
    for race, name in enumerate(RACES):
        who = PEOPLE[name]
        right, left = who.weapon_bones[::-1]
        shapes = {0: {'glb': body_path(name, 0), 'tex': []}}
        for shape, look in list(enumerate(who.looks))[1:]:
            shapes[shape] = {'glb': body_path(name, shape), 'tex': []} if look.grand else {'glb': body_path(name, 0), 'tex': [colours_path(name, shape)]}
        hats = {number: {'glb': hat_path(number, name[-1]), 'tex': []} for number in HATS}
        models[race] = {'body': f'Assets/Models/PC/moves_{name[-1]}.glb', 'base': body_path(name, 0), 'forme': shapes, 'capelli': hats,
                        'armi': [right, left if left.startswith('equip') else '']}
        _, blows = clips_of(Body(who).rig, who.woman)
        times = {mode: {blow: blow_times(length, hit) for blow, (length, hit) in kinds.items()} for mode, kinds in blows.items()}
        more = {blow: numbers for blow, numbers in times['general'].items() if blow != 'attack'}       # all weapons share the later blows
        for mode in [mode for mode in times if mode not in ('general', 'horse')]:
            times[mode] |= more if 'combo_01' in times[mode] else {}
            times['horse_' + mode] = times['horse']
        combos[race] = times
    write_json('Assets/Models/PC/pc_models.json', models)
    write_json('Assets/Data/combo_pg.json', combos)
    write_json('Assets/Data/armor_vnum_to_shape.json', ARMOURS)
    write_json('Assets/Models/PC/motion_alias.json', skill_aliases())


def blow_times(length, hit):
    """Seconds: its length, from when the next blow can be asked for, when that begins, until when it can be asked for, and the hit."""
    windowed = 1
    return [round(length, 3), round(hit * .6, 3), round(hit + .14, 3), round(length * .95, 3), round(hit, 3), windowed]


def main(wanted):
    jobs = {name: lambda name=name: make_person(name) for name in PEOPLE}
    jobs |= {name: lambda name=name: make_beast(name) for name in (*BEASTS, 'bog_toad', 'reed_lurker')}
    jobs |= {name: lambda name=name: make_oddity(name) for name in ('marsh_spider', 'will_o_the_wisp')}
    jobs |= {name: lambda name=name: make_folk(name) for name in FOLK}
    jobs |= {f'moves_{sex}': lambda sex=sex: make_moves(sex) for sex in SEXES}
    jobs |= {name: lambda name=name: THINGS[name]().save(path_to(f'Assets/Models/Objects/{name}.glb')) for name in THINGS}
    jobs |= {name: lambda name=name: save_rock(name, path_to(f'Assets/Models/Objects/{name}.glb')) for name in ROCKS}
    jobs |= {name: lambda name=name: save_weapon(name, path_to(f'Assets/Models/Weapons/{name}.glb')) for name in WEAPONS}
    jobs |= {f'{HATS[number].__name__}_{sex}': lambda number=number, sex=sex: make_hat(number, sex) for number in HATS for sex in SEXES}
    jobs['tables'] = make_tables
    for name, job in jobs.items():
        if not wanted or any(name.startswith(word) for word in wanted):
            start = time.time()
            job()
            print(f'{name}: {time.time() - start:.1f} s')


if __name__ == '__main__':
    main(sys.argv[1:])
