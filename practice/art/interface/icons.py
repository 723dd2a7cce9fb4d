"""Pictures of 32 units on a side: skills, emotions, states, and the things that scenes/things.py has rendered."""
import math
import os

import numpy as np

from draw import Canvas, from_pixels, load, mix, round_glow
from signs import sign
from style import INK, RENDERS

# Grounds of the icons: (cloth, the sign upon it)
STEEL, BLOOD, EMBER, FOREST = ('#4b5363', '#f0ede6'), ('#7a2a1c', '#ffe2b0'), ('#8a4310', '#ffd98a'), ('#2f5a2c', '#dff5b8')
FROST, STORM, NIGHT, DAWN = ('#22487a', '#d6ecff'), ('#4b2f80', '#eadcff'), ('#33283f', '#d9b8ee'), ('#80651f', '#fff3c4')
ROSE, SADDLE = ('#7d3550', '#ffdfe8'), ('#5e3d22', '#ffe6bd')

# Two branches of six skills for each class, in the order of their numbers
SKILLS = {
    'warrior': ((BLOOD, ('quick-slash', 'sword-break', 'spinning-blades', 'shouting', 'boot-stomp', 'lion')),
                (STEEL, ('energy-sword', 'lightning-saber', 'sword-slice', 'shield-bash', 'heart-armor', 'terror'))),
    'assassin': ((NIGHT, ('backstab', 'spider-alt', 'thrown-daggers', 'health-potion', 'plain-dagger', 'invisible')),
                 (FOREST, ('arrow-cluster', 'flaming-arrow', 'arrow-flights', 'hunter-eyes', 'barbed-arrow', 'bowman'))),
    'sura': ((NIGHT, ('dread-skull', 'evil-book', 'shard-sword', 'soul', 'spiked-dragon-head', 'magic-shield')),
             (STORM, ('rune-sword', 'heavy-lightning', 'dragon-breath', 'edged-shield', 'beams-aura', 'supersonic-arrow'))),
    'shaman': ((EMBER, ('lightning-arc', 'lightning-storm', 'burning-meteor', 'dragon-spiral', 'fire-breath', 'wildfires')),
               (FROST, ('healing', 'shield-reflect', 'whirlwind', 'angel-wings', 'dragon-orb', 'health-increase'))),
}
GUILD_SKILLS = {'muscle-up': (0, 96), 'checked-shield': (192, 64), 'rally-the-troops': (0, 128), 'heart-plus': (32, 96),
                'wingfoot': (160, 64), 'crossed-swords': (160, 96)}                            # where each lies on its sheet
RIDING_SKILLS = {137: 'crossed-swords', 138: 'horse-head', 139: 'star-swirl'}
EMOTIONS = {
    'emotion_clap': 'high-five', 'congratulation': 'laurel-crown', 'forgive': 'prayer', 'angry': 'angry-eyes',
    'attractive': 'charm', 'sad': 'tear-tracks', 'shy': 'semi-closed-eye', 'cheerup': 'thumb-up', 'banter': 'imp-laugh',
    'joy': 'cheerful', 'emotion_cheers_1': 'beer-stein', 'emotion_cheers_2': 'wine-glass', 'dance1': 'ballerina-shoes',
    'dance2': 'music-spell', 'dance3': 'juggler', 'dance4': 'tambourine', 'dance5': 'drum', 'dance6': 'maracas',
    'emotion_kiss': 'lips', 'emotion_french_kiss': 'lovers', 'emotion_slap': 'slap'}

# What works on the player for a while and is no skill, by the numbers that the service gives
VENOM = ('#4c6a10', '#e9ff8a')
AFFECTS = {203: (VENOM, 'dread-skull'), 204: (FROST, 'hourglass'), 205: (STORM, 'star-swirl'), 228: (EMBER, 'burning-meteor'),
           229: (STORM, 'spiked-dragon-head')}


def painted_icon(name, look, size=32):
    """A bright sign that glows on a coloured ground; drawn at four times its size, or it is lost at 32 pixels."""
    cloth, light = look
    large = size * 4
    c = Canvas(large, large)
    c.box(0, 0, large, large).fill(round_glow(large * .4, large * .3, large * .85, mix(cloth, '#ffffff', 0.26), cloth,
                                              mix(cloth, INK, 0.78)))
    shape = sign(name, round(large * .84), light)
    shade = sign(name, round(large * .84), INK)
    at = large * .08
    c.paste(shade.blurred(large * .03), at, at + large * .03, opacity=0.9).paste(shape.blurred(large * .08), at, at, opacity=0.5)
    c.paste(shape, at, at)
    c.edge(0, 0, large, large, 0, (INK, 0.85), large // 32)
    return c.edge(large // 32, large // 32, large - large // 16, large - large // 16, 0, (light, 0.22), large // 32).smaller(4)


def skill_sheet(job):
    """The first branch lies in the rows 0 and 1, the second in 3 and 4; a skill every second column."""
    c = Canvas(192, 160)
    for first_row, (look, names) in zip((0, 3), SKILLS[job]):
        for i, name in enumerate(names):
            c.paste(painted_icon(name, look), i % 3 * 64, (first_row + i // 3) * 32)
    return c


def guild_skill_sheet():
    c = Canvas(224, 160)
    for name, (x, y) in GUILD_SKILLS.items():
        c.paste(painted_icon(name, DAWN), x, y)
    return c


# What is precious lies in a light of its own colour; all other things share a quiet one.
GOLDEN, RED, BLUE, GREEN, VIOLET, SILVERY = '#ffb020', '#ff4a38', '#3aa0ff', '#38d880', '#b060ff', '#c8d8ff'
LIGHTS = {GOLDEN: (110, 250, 350, 370, 510, 610, 620, 700), RED: (302, 361), BLUE: (50, 130, 150, 360, 513, 602),
          GREEN: (340, 351, 611), VIOLET: (30, 70, 230, 240, 270, 341, 371, 406, 407, 512), SILVERY: (40, 331, 85001, 85002)}
AWAKE = (10, 40, 60, 80, 100, 120, 140, 200, 220, 240, 260)     # whose ninth and last grade has a picture of its own


def light_behind(number):
    return next((colour for colour, numbers in LIGHTS.items() if number in numbers), None)


def filling(render, margin=5):
    """The thing as large as its cells allow."""
    solid = render.pixels()[..., 3] > .1
    rows, columns = np.flatnonzero(solid.any(axis=1)), np.flatnonzero(solid.any(axis=0))
    left, top, width, height = columns[0], rows[0], np.ptp(columns) + 1, np.ptp(rows) + 1
    size = min((render.width - 2 * margin) / width, (render.height - 2 * margin) / height, 1.5)
    wide, tall = width * size, height * size
    return Canvas(render.width, render.height).paste(render.part(left, top, width, height), (render.width - wide) / 2,
                                                     (render.height - tall) / 2, wide, tall)


def case(width, height, colour, strength):
    """Velvet in that colour behind a precious thing, lit in its middle, with a bright rim."""
    c = Canvas(width, height)
    c.pen.save()
    c.pen.scale(1, height / width)
    c.box(0, 0, width, width).fill(round_glow(width / 2, width / 2, width * .72, (mix(colour, '#ffffff', .35), strength),
                                              (mix(colour, INK, .25), strength * .9), (mix(colour, INK, .72), strength)))
    c.pen.restore()
    return c.edge(0, 0, width, height, 3, (colour, .95), 5).edge(5, 5, width - 10, height - 10, 3, (INK, .5), 2)


def rays(c, colour, count=14):
    """Light that breaks out behind a thing."""
    x, y, far = c.width / 2, c.height / 2, c.height * .75
    c.pen.save()
    c.box(5, 5, c.width - 10, c.height - 10)
    c.pen.clip()
    for i in range(count):
        a, b = (math.tau * (i + side) / count for side in (-.22, .22))
        c.lines((x, y), (x + far * math.cos(a), y + far * math.sin(a)), (x + far * math.cos(b), y + far * math.sin(b)))
        c.fill(round_glow(x, y, far, (colour, .75), (colour, .22), (colour, 0)))
    c.pen.restore()


def thing(number, awake=False):
    """A rendered thing with a dark outline and a bright rim. A cell has 64 pixels."""
    render = filling(load(os.path.join(RENDERS, 'items', f'{number}.png')))
    pixels = render.pixels()
    colour, solid = pixels[..., :3], pixels[..., 3]
    grey = colour.mean(axis=2, keepdims=True)
    colour[:] = (grey + (colour - grey) * 1.45) * 1.10
    from_light = np.clip(solid - np.roll(solid, (4, 4), (0, 1)), 0, 1)                         # edges to the upper left
    from_behind = np.clip(solid - np.roll(solid, (-3, -3), (0, 1)), 0, 1)
    colour += from_light[..., None] * (0.42, 0.39, 0.32) + from_behind[..., None] * (0.26, 0.15, 0.06)
    light = '#ff9a1c' if awake else light_behind(number)
    if light:
        c = case(render.width, render.height, light, .95 if awake else .62)
        if awake:
            rays(c, '#fff0a0')
    else:
        c, half = Canvas(render.width, render.height), render.width / 2
        c.pen.scale(1, render.height / render.width)
        c.ball(half, half, half).fill(round_glow(half, half, half, ('#ffdfa0', .50), ('#d89a50', .30), ('#a86a30', 0)))
        c.pen.identity_matrix()
    rim = render.tinted(0, 0, 0)
    for x, y in ((-2, 0), (2, 0), (0, -2), (0, 2), (-1, -1), (1, 1), (-1, 1), (1, -1)):
        c.paste(rim, x, y, opacity=0.8)
    c.paste(rim.blurred(4), 0, 4, opacity=0.6)
    return c.paste(from_pixels(pixels)).smaller(2)


def things():
    return sorted(int(name[:-4]) for name in os.listdir(os.path.join(RENDERS, 'items')))


# Dragon souls by their grade, from a dull one to one that is awake: (glass, light)
SOULS = (('#3d3a4a', '#8f8aa6'), ('#5a3326', '#d99a6a'), ('#8a3414', '#ffb060'), ('#a3230f', '#ffd97a'), ('#5a1f9c', '#f2d9ff'))


def dragon_soul(grade):
    """A ball of glass in golden claws; the better it is, the brighter burns what sleeps in it."""
    glass, light = SOULS[grade]
    c = Canvas(256, 256).paste(case(128, 128, light, .30 + .12 * grade), 0, 0, 256, 256)
    c.ball(128, 132, 92).fill(INK)
    c.ball(128, 132, 87).fill(round_glow(128, 150, 100, mix(glass, light, .16 * grade), glass, mix(glass, INK, .72)))
    shape = sign('spiked-dragon-head', 118, light)
    c.paste(shape.blurred(9), 69, 74, opacity=.2 + .18 * grade).paste(shape, 69, 74, opacity=.45 + .13 * grade)
    c.ball(100, 84, 22).fill(round_glow(100, 84, 22, ('#ffffff', .75), ('#ffffff', 0)))
    for side in (-1, 1):
        claw = ((128 + side * 92, 150), (128 + side * 74, 216), (128 + side * 14, 238), (128 + side * 48, 206), (128 + side * 70, 168))
        c.lines(*claw).fill('#c9973f', keep=True).line(INK, 4)
    return c.smaller(4)


def icon_files():
    for job in SKILLS:
        yield f'skill{job}', skill_sheet(job)
    yield 'newskillcommon', guild_skill_sheet()
    for number, drawing in RIDING_SKILLS.items():
        yield f'icon/skill/{number}', painted_icon(drawing, SADDLE)
    for name, drawing in EMOTIONS.items():
        yield f'icon/action/{name}', painted_icon(drawing, ROSE if 'kiss' in name else DAWN, 48)
    for number, (look, drawing) in AFFECTS.items():
        yield f'icon/affect/{number}', painted_icon(drawing, look)
    for grade in range(len(SOULS)):
        yield f'icon/item/{520 + grade}', dragon_soul(grade)
    for number in things():
        yield f'icon/item/{number}', thing(number)
    for number in AWAKE:
        yield f'icon/item/{number + 9}', thing(number, awake=True)
    yield 'icon/item/scroll_close', thing(601)
    yield 'icon/item/scroll_open', thing(603)
