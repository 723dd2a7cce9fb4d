"""Makes all music and sounds: python3 make.py [WORD ...], only those whose name contains one of the words.

    apt-get install fluidsynth musescore-general-soundfont ffmpeg python3-numpy

A sound lies under the path by which the game asks for it, as Ogg Vorbis; the index that leads there is written too."""
import json
import sys
import zlib
from pathlib import Path

import numpy as np

import effects
import orchestra
from notation import read_score
from sound_tools import gain_of, loudness, peak_loudness, samples, shape_spectrum, write_loop, write_ogg

CONTENT = Path(__file__).resolve().parents[2] / 'content'
AUDIO = 'Assets/Audio'

MUSIC = {  # what the game asks for: a piece of score.txt
    'bgm/login_window.mp3': 'title', 'bgm/characterselect.mp3': 'fireside', 'bgm/k2bg.mp3': 'field', 'bgm/village.mp3': 'village',
    'bgm/moor.mp3': 'moor', 'bgm/fight.mp3': 'fight'}
JINGLES = {'sound/ui/quest_success.wav': 'quest_done', 'sound/effect/etc/skillup/skillup1.wav': 'level_up'}
EFFECTS = {  # an instrument of effects.py
    'sound/ui/click.wav': 'button_click', 'sound/ui/type.wav': 'typing_tick', 'sound/ui/pick.wav': 'item_pickup',
    'sound/ui/drop.wav': 'put_down', 'sound/ui/money.wav': 'coin', 'sound/ui/eat_potion.wav': 'potion',
    'sound/ui/potal_scroll.wav': 'portal', 'sound/ui/equip_ring_amulet.wav': 'jewel',
    'sound/ui/equip_metal_weapon.wav': 'draw_blade', 'sound/ui/equip_metal_armor.wav': 'put_on_armour',
    'sound/ui/equip_bow.wav': 'pluck_string', 'sound/ui/make_soket.wav': 'anvil', 'sound/ui/jaeryun_fail.wav': 'shatter',
    'sound/ui/kalvostone_insert.wav': 'set_stone', 'sound/ui/loginok.wav': 'welcome', 'sound/ui/loginfail.wav': 'error',
    'sound/effect/pc/spell.wav': 'spell', 'sound/effect/pc/blessing.wav': 'blessing',
    'sound/ui/quest_fail.wav': 'dismay', 'sound/ui/pvp.wav': 'gong', 'sound/common/etc/salute.mp3': 'firework',
    'data/sound/thunder1.mp3': 'thunder'}
VARIED = {  # the same, but several of each, numbered from 1: nobody steps twice alike
    'sound/common/fight/swing': ('sword_swing', 4), 'sound/common/fight/hit_flesh': ('hit_flesh', 3),
    'sound/common/fight/hit_metal': ('hit_metal', 3), 'sound/common/fight/fall': ('body_falls', 2),
    'sound/common/step/grass': ('step_grass', 4), 'sound/common/step/stone': ('step_stone', 4),
    'sound/common/step/wood': ('step_wood', 4), 'sound/monster/wolf/growl': ('wolf_growl', 2),
    'sound/monster/wolf/yelp': ('wolf_yelp', 2), 'sound/monster/bear/roar': ('roar', 2), 'sound/monster/boar/snort': ('snort', 1),
    'sound/monster/boar/squeal': ('squeal', 1), 'sound/monster/toad/croak': ('croak', 2), 'sound/monster/spider/hiss': ('hiss', 2),
    'sound/monster/soldier/groan': ('groan', 2), 'sound/monster/pony/whinny': ('whinny', 1), 'sound/monster/wisp/whisper': ('whisper', 2),
    'sound/common/fight/bow': ('bow_shot', 2), 'sound/common/etc/clap': ('clap', 3),
    'sound/common/step/paw': ('step_paw', 4), 'sound/common/step/hoof': ('step_hoof', 4),
    'sound/common/step/legs': ('step_legs', 2), 'sound/common/step/flop': ('step_flop', 2),
    'sound/pc/man/effort': ('man_effort', 3), 'sound/pc/man/hurt': ('man_hurt', 3), 'sound/pc/man/death': ('man_dies', 1),
    'sound/pc/woman/effort': ('woman_effort', 3), 'sound/pc/woman/hurt': ('woman_hurt', 3), 'sound/pc/woman/death': ('woman_dies', 1)}
PLACES = {  # loops
    'data/sound/rain.mp3': 'rain', 'data/sound/rain_light.mp3': 'light_rain', 'data/sound/snow.mp3': 'snowfall',
    'data/sound/blizzard.mp3': 'blizzard', 'sound/ambience/wind.wav': 'wind', 'sound/ambience/birds.wav': 'birds',
    'sound/ambience/lake.wav': 'lake_shore'}
QUIETER = {  # decibels: what sounds all the time stays in the background, and shrill things do; below 0: louder
    'thunder': -5, 'firework': -2, 'coin': 2, 'jewel': 2, 'typing_tick': 9, 'button_click': 4, 'step_grass': 8, 'step_stone': 7,
    'step_wood': 7,
    'step_paw': 11, 'step_hoof': 7, 'step_legs': 12, 'step_flop': 8, 'sword_swing': 3, 'man_effort': 3, 'woman_effort': 4, 'woman_hurt': 2,
    'clap': 4, 'whisper': 3, 'blessing': 2,
    'title': 3, 'fireside': 6}  # an even way down to the world's music, which the server wants behind everything else

EFFECT_LOUDNESS = -22  # LUFS of the loudest 0.2 s
PLACE_LOUDNESS = -26   # LUFS of the whole loop
LOUDEST_PEAK = .84     # -1.5 dB
JINGLE_QUALITY, MUSIC_QUALITY, EFFECT_QUALITY, PLACE_QUALITY = 1.5, 0, 2, 0  # Ogg Vorbis
MUSIC_RATE = 32000     # samples a second: the orchestra has nothing above 16 kHz that one could hear


def luck_for(name):
    """The same name always has the same luck, whatever else is made."""
    return np.random.default_rng(zlib.crc32(name.encode()))


def limit(sound):
    """Rounds off the peaks of blows, so that short sounds can be as loud as long ones."""
    return LOUDEST_PEAK * np.tanh(sound / LOUDEST_PEAK)


def finish(sound):
    """Removes rumble, fades in the first bit and out the last, and sets the loudness."""
    silence = np.zeros(samples(.05))
    sound = shape_spectrum(np.concatenate([sound, silence]), lambda f: 1 / np.sqrt(1 + (45 / f) ** 6))[:len(sound)]
    fade = min(len(sound) // 4, samples(.03))
    sound[-fade:] *= np.linspace(1, 0, fade)
    sound[:samples(.002)] *= np.linspace(0, 1, samples(.002))
    return limit(sound * gain_of(EFFECT_LOUDNESS - peak_loudness(sound)))


def effect(path, instrument):
    sound = finish(getattr(effects, instrument)(luck_for(path.stem)))
    write_ogg(path, sound * gain_of(-QUIETER.get(instrument, 0)), EFFECT_QUALITY)


def place(path, instrument):
    sound = getattr(effects, instrument)(luck_for(path.stem))
    write_loop(path, limit(sound * gain_of(PLACE_LOUDNESS - loudness(sound))), PLACE_QUALITY)


def jingle(path, piece):
    write_ogg(path, orchestra.play(read_score()[piece]), JINGLE_QUALITY)


def music(path, piece):
    write_loop(path, orchestra.play(read_score()[piece]) * gain_of(-QUIETER.get(piece, 0)), MUSIC_QUALITY, MUSIC_RATE)


def everything():
    """What the game asks for, how it is made, and of what."""
    for make, table in ((effect, EFFECTS), (place, PLACES), (jingle, JINGLES), (music, MUSIC)):
        for source, name in table.items():
            yield source, make, name
    for stem, (instrument, count) in VARIED.items():
        for number in range(1, count + 1):
            yield f'{stem}_{number}.wav', effect, instrument


def main(words):
    index = {}
    for source, make, name in everything():
        index[source] = f"{AUDIO}/{Path(source).with_suffix('.ogg')}"
        path = CONTENT / index[source]
        if not words or any(word in source for word in words):
            make(path, name)
            print(f'{path.stat().st_size:8} {source}', flush=True)
    (CONTENT / AUDIO / 'indice_audio.json').write_text(json.dumps(dict(sorted(index.items())), indent=1) + '\n')


if __name__ == '__main__':
    main(sys.argv[1:])
