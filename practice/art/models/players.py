"""The files of the players' characters, and the tables in which the client finds them."""
from dataclasses import replace

from body import Body
from classes import ARMOURS, PEOPLE, RACES, figure
from files import HEADS, write_figure, write_json, write_picture
from headwear import HATS
from moves import OWN_CLIP, clips_of, skill_aliases
from paints import person
from pieces import Model
from rig import Rig

SEXES = {'m': PEOPLE['warrior_m'], 'f': PEOPLE['warrior_f']}   # whose bones serve for what all share

# What stands in the way when one rides: balls of (radius, x, y, z, the bone that carries it, if any), in centimetres.
HORSE, HORSE_ROOM = 20104, (50, 0, 0, 110, '')


def size_of(who):
    return .95 if who.woman else 1.0


def body_path(name, shape=0):
    return f'Assets/Models/PC/{name}_{shape}.glb' if shape else f'Assets/Models/Characters/{name}_body.glb'


def colours_path(name, shape):
    return f'Assets/Models/PC/{name}_{shape}.jpg'


def hat_path(hat, sex):
    return f'Assets/Models/PC/{hat.__name__}_{sex}.glb'


def moves_path(sex):
    return f'Assets/Models/PC/moves_{sex}.glb'


def make_person(name):
    """Grand looks have a file of their own; the others only have other colours than the first."""
    who = PEOPLE[name]
    for shape, look in enumerate(who.looks):
        body, pieces = figure(who, shape)
        model = Model(pieces)
        picture = model.paint(512, finish=person)
        if shape and not look.grand:
            write_picture(colours_path(name, shape), picture)
            continue
        clips = {} if shape else {OWN_CLIP: clips_of(body.rig, who.woman)[0][OWN_CLIP]}
        write_figure(body_path(name, shape), body.rig, model, picture, clips, size_of(who), HEADS, dressed=True)


def make_moves(sex):
    who = SEXES[sex]
    rig = Body(who).rig
    write_figure(moves_path(sex), rig, clips=clips_of(rig, who.woman)[0], size=size_of(who))


def make_hat(hat, sex):
    """It hangs on a head of its own, which the client replaces by the wearer's."""
    who = SEXES[sex]
    rig = Rig({'head': replace(Body(who).rig.bones['head'], above=None)}, {})
    model = Model(hat())
    write_figure(hat_path(hat, sex), rig, model, model.paint(128, grain=.01), size=size_of(who), sizes=HEADS)


# ---------------------------------------------------------------- tables

def make_tables():
    write_json('Assets/Models/PC/pc_models.json', {race: files_of(name) for race, name in enumerate(RACES)})
    write_json('Assets/Data/combo_pg.json', {race: blow_times(PEOPLE[name]) for race, name in enumerate(RACES)})
    write_json('Assets/Data/armor_vnum_to_shape.json', ARMOURS)
    write_json('Assets/Models/PC/motion_alias.json', skill_aliases())
    write_json('Assets/Data/corpo_cavalcature.json', {'cavalcature': {HORSE: [HORSE_ROOM]}})


def files_of(name):
    who, sex = PEOPLE[name], name[-1]
    shapes = {}
    for shape, look in enumerate(who.looks):
        own_file = look.grand or not shape
        shapes[shape] = {'glb': body_path(name, shape if own_file else 0), 'tex': [] if own_file else [colours_path(name, shape)]}
    left, right = who.weapon_bones
    return {'body': moves_path(sex), 'base': body_path(name), 'forme': shapes,
            'capelli': {number: {'glb': hat_path(hat, sex), 'tex': []} for number, hat in HATS.items()},
            'armi': [right, left if left.startswith('equip') else '']}


def blow_times(who):
    """By the weapon and the blow, in seconds: how long it takes, from when the next one can be asked for, when that begins, until
    when it can be asked for, and when the blow lands."""
    windowed = 1
    _, blows = clips_of(Body(who).rig, who.woman)
    modes = {mode: {blow: [round(time, 3) for time in (length, hit * .6, hit + .14, length * .95, hit)] + [windowed]
                    for blow, (length, hit) in kinds.items()} for mode, kinds in blows.items()}
    later = {blow: times for blow, times in modes['general'].items() if blow != 'attack'}      # the same with every weapon
    for mode in [mode for mode in modes if mode not in ('general', 'horse')]:
        if 'combo_01' in modes[mode]:
            modes[mode] |= later
        modes['horse_' + mode] = modes['horse']
    return modes
