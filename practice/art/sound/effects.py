"""The instruments of the effects: each function makes one sound from noise, resonances and air.

luck is a numpy random generator: another one gives a variation of the same sound. Sounds are made
at any level; make.py brings them all to the same loudness.
"""
import numpy as np

from sound_tools import RATE, add_room, band, make_room, samples, shape_spectrum

COIN = (1, 1.73, 2.33, 3.90, 4.10, 6.30)         # resonances of a free disc
BLADE = (1, 2.756, 5.404, 8.933, 13.34, 18.64)   # of a free bar
MARIMBA = (1, 3.93, 9.2)                         # of a bar that is hollowed out to sound sweet


# ---- Tools: everything below is built from these ----

def time_line(seconds):
    return np.arange(samples(seconds)) / RATE


def ring(resonances, seconds):
    """Resonances (frequency in Hz, seconds until it has died away, level) after one blow."""
    time = time_line(seconds)
    return sum(level * np.sin(2 * np.pi * frequency * time) * 10 ** (-3 * time / decay)
               for frequency, decay, level in resonances if frequency < 18000)


def convolve(a, b):
    length = len(a) + len(b) - 1
    size = 1 << length.bit_length()
    return np.fft.irfft(np.fft.rfft(a, size) * np.fft.rfft(b, size), size)[:length]


def strike(resonances, seconds, contact, luck, grit=.3):
    """A blow: contact is how many seconds the two things touch. Longer means softer and duller."""
    length = max(samples(contact), 2)
    blow = np.hanning(length + 2) * (1 + grit * luck.standard_normal(length + 2))
    return convolve(blow, ring(resonances, seconds))[:samples(seconds)]


def noise(seconds, low, high, luck, steepness=2):
    """Noise between two frequencies. It loops."""
    sound = shape_spectrum(luck.standard_normal(samples(seconds)), band(low, high, steepness))
    return sound / sound.std()


def burst(seconds, low, high, luck, attack=.002):
    """Noise that starts quickly and dies away within the given time."""
    time = time_line(seconds)
    return noise(seconds, low, high, luck) * np.minimum(time / attack, 1) * 10 ** (-2.5 * time / seconds)


def moving_noise(pitch, width, luck):
    """Noise of that width around a pitch that moves (Hz, one value a sample), as of air round an edge."""
    slow = shape_spectrum(luck.standard_normal((len(pitch), 2)), lambda f: 1 / (1 + (f / width) ** 4))
    turns = np.cumsum(pitch) / RATE
    turns -= np.linspace(0, turns[-1] - round(turns[-1]), len(pitch))  # whole turns: it loops
    sound = slow[:, 0] * np.cos(2 * np.pi * turns) + slow[:, 1] * np.sin(2 * np.pi * turns)
    return sound / sound.std()


def hump(length, crest=.4, sharpness=2):
    """Rises from 0 to 1 at the crest (a share of the length) and falls to 0."""
    place = np.linspace(0, 1, length)
    warped = np.where(place < crest, place / crest / 2, .5 + (place - crest) / (1 - crest) / 2)
    return np.sin(np.pi * warped) ** sharpness


def place(canvas, sound, second, level=1.0):
    """Adds a sound to the canvas; what goes over the end comes in at the beginning."""
    where = (samples(second) + np.arange(len(sound))) % len(canvas)
    np.add.at(canvas, where, level * sound)


def grains(seconds, count, low, high, luck, crest=.3, length=.004):
    """Many tiny cracks, densest round the crest: grass, grit, paper."""
    canvas = np.zeros(samples(seconds))
    for _ in range(count):
        when = luck.triangular(0, crest, .85)
        crack = burst(length * luck.uniform(.5, 2), low, high, luck, attack=.0003)
        place(canvas, crack, when * seconds, luck.lognormal(0, .6) * .5 * (1 - when))
    return canvas


def in_turn(seconds, *parts):
    """Puts parts (second, level, sound) together; whatever is longer than the canvas is cut."""
    canvas = np.zeros(samples(seconds))
    for second, level, sound in parts:
        start = samples(second)
        canvas[start:start + len(sound)] += level * sound[:len(canvas) - start]
    return canvas


def partials(base, ratios, decay, luck, spread=.01, fall=.7):
    """Resonances over a base. Each is double and slightly apart, as in any real thing: it shimmers."""
    found = []
    for number, ratio in enumerate(ratios):
        frequency = base * ratio * (1 + luck.uniform(-spread, spread))
        level = fall ** number * luck.uniform(.6, 1)
        for detune in (1, 1 + luck.uniform(.001, .005)):
            found.append((frequency * detune, decay / ratio ** .6, level))
    return found


# ---- Menus and things ----

def button_click(luck):
    """A wooden peg goes in and comes back."""
    wood = lambda tune: [(640 * tune, .05, 1), (1480 * tune, .03, .7), (2650 * tune, .02, .4), (4200 * tune, .01, .2)]
    return in_turn(.14, (0, 1, strike(wood(1), .08, .0007, luck)), (.055, .45, strike(wood(1.18), .08, .0005, luck)))


def typing_tick(luck):
    wood = [(1150, .025, 1), (2300, .016, .6), (3900, .01, .35)]
    return in_turn(.05, (0, 1, strike(wood, .04, .0005, luck)), (0, .12, burst(.012, 1500, 5000, luck, .0005)))


def coin(luck):
    """Two coins fall on each other and settle."""
    first = lambda: strike(partials(3350, COIN, .55, luck, fall=1), .6, .00012, luck)
    second = lambda: strike(partials(3910, COIN, .45, luck, fall=1), .5, .00012, luck)
    return in_turn(.75, (0, 1, first()), (.075, .7, second()), (.125, .35, first()), (.155, .2, second()))


def item_pickup(luck):
    """A hand takes something out of cloth; two soft wooden notes, D and A, say that it is yours."""
    cloth = noise(.16, 350, 2800, luck) * hump(samples(.16), .3)
    note = lambda pitch: strike(partials(pitch, MARIMBA, .45, luck, .002, .6), .45, .0007, luck, .3)
    return in_turn(.6, (0, .25, cloth), (.07, .8, note(587.3)), (.16, 1, note(880)))


def bubble(pitch, luck):
    """An air bubble in water: its pitch rises while it comes up."""
    time = time_line(.09)
    rising = pitch * (1 + 2.2 * time / .09 * luck.uniform(.1, .3))
    return np.sin(2 * np.pi * np.cumsum(rising) / RATE) * 10 ** (-3 * time / .08) * np.minimum(time / .002, 1)


def potion(luck):
    """The cork pops out, then four swallows; the emptier the bottle, the higher they sound."""
    cork = strike([(410, .07, 1), (820, .04, .5), (1900, .02, .3)], .1, .001, luck) / 20
    parts = [(0, 1.4, cork), (0, .2, burst(.03, 500, 4000, luck))]
    for swallow in range(4):
        start = .22 + swallow * .165
        parts.append((start, .05, burst(.12, 300, 1500, luck, .03)))
        for number in range(5):
            pitch = (330 + 55 * swallow) * luck.uniform(.85, 1.7)
            parts.append((start + luck.uniform(0, .06), .6 / (1 + number / 2), bubble(pitch, luck)))
    return in_turn(1.05, *parts)


def error(luck):
    """Two dull knocks on a hollow log, the second lower: no, without scolding."""
    log = lambda pitch: strike([(pitch, .16, 1), (pitch * 2.42, .08, .35), (pitch * 4.1, .04, .12)], .25, .0018, luck, .1)
    return in_turn(.42, (0, 1, log(349)), (.13, 1, log(262)))


def welcome(luck):
    """Three wooden notes go up: the door is open."""
    note = lambda pitch: strike(partials(pitch, MARIMBA, .6, luck, .002, .5), .8, .0009, luck, .2)
    return in_turn(1.0, (0, .8, note(392)), (.10, .8, note(493.9)), (.20, 1, note(587.3)))


def dismay(luck):
    """Three dull notes go down."""
    log = lambda pitch: strike([(pitch, .30, 1), (pitch * 2.42, .10, .3)], .5, .0018, luck, .1)
    return in_turn(1.0, (0, .9, log(311)), (.16, .9, log(262)), (.32, 1, log(196)))


def put_down(luck):
    """A bundle is laid on wood."""
    board = strike([(118, .12, 1), (240, .08, .6), (420, .05, .3)], .2, .003, luck)
    cloth = noise(.12, 300, 2200, luck) * hump(samples(.12), .25)
    return in_turn(.3, (0, .3, cloth), (.03, .12, board))


def jewel(luck):
    """A fine chain runs through fingers."""
    link = lambda: strike(partials(luck.uniform(4200, 7200), COIN, .18, luck, fall=.8), .2, .0001, luck)
    return in_turn(.5, *((.035 * n + luck.uniform(0, .02), luck.uniform(.3, 1) * (1 - n / 14), link()) for n in range(11)))


def draw_blade(luck):
    """Steel slides out of leather and rings."""
    length = samples(.30)
    slide = moving_noise(np.linspace(2600, 5200, length), 1400, luck) * hump(length, .75, 1.2)
    rings = strike(partials(1180, BLADE[:4], .9, luck, .004, .6), .7, .0004, luck, .2)
    return in_turn(.95, (0, .30, slide), (.24, .5, rings))


def put_on_armour(luck):
    """Plates settle on each other, a buckle closes."""
    plate = lambda: strike([(f, luck.uniform(.05, .16), luck.uniform(.3, 1))
                            for f in np.exp(luck.uniform(np.log(500), np.log(4200), 16))], .3, .0006, luck)
    leather = noise(.2, 250, 1500, luck) * hump(samples(.2), .5)
    return in_turn(.7, (0, .4, leather), (.08, .10, plate()), (.19, .07, plate()), (.34, .05, plate()),
                   (.42, .9, button_click(luck)))


def pluck_string(luck):
    """A bowstring is tried."""
    string = strike([(98 * n, .5 / n ** .5, .9 / n) for n in range(1, 12)], .6, .0012, luck, .4)
    wood = strike([(310, .06, 1), (720, .04, .6)], .1, .001, luck)
    return in_turn(.65, (0, .5, wood), (.01, 1, string))


def portal(luck):
    """Paper burns up in a breath of air, bells high above it."""
    length = samples(1.3)
    air = moving_noise(np.geomspace(300, 2400, length), 500, luck) * hump(length, .6, 1.6)
    bells = ((.12 * n, .10 + .02 * n, strike(partials(pitch, (1, 2.76, 5.4), 1.0, luck, .002, .5), 1.1, .0006, luck))
             for n, pitch in enumerate((880, 1108.7, 1318.5, 1760, 2217.5)))
    return in_turn(1.9, (0, .35, air), *bells)


def anvil(luck):
    """Two blows of the hammer, then the new edge sings."""
    blow = lambda: strike(partials(1420, (1, 1.51, 2.62, 3.9), .5, luck, .004, .8), .6, .0003, luck)
    edge = strike(partials(1760, (1, 2.0, 3.01), 1.4, luck, .001, .5), 1.4, .001, luck)
    return in_turn(1.8, (0, .7, blow()), (.26, 1, blow()), (.5, .55, edge))


def shatter(luck):
    """The blow that was one too many."""
    shards = ((.02 + luck.exponential(.12), luck.uniform(.1, .6),
               strike(partials(luck.uniform(1800, 5200), BLADE[:3], .12, luck), .15, .0002, luck)) for _ in range(16))
    return in_turn(1.1, (0, 1.5, burst(.12, 120, 900, luck)), (0, 1.2, burst(.07, 900, 6000, luck)), *shards)


def set_stone(luck):
    """A gem clicks into its setting."""
    glass = strike(partials(2093, (1, 2.32, 4.25), .9, luck, .002, .6), 1.0, .0003, luck)
    return in_turn(1.1, (0, 1, button_click(luck)), (.07, .7, glass))


def gong(luck):
    """The fight may begin."""
    metal = [(f, luck.uniform(1.2, 3.2), luck.uniform(.3, 1) * (400 / f) ** .5)
             for f in np.exp(luck.uniform(np.log(110), np.log(1900), 40))]
    return in_turn(2.6, (0, 1, strike(metal, 2.6, .006, luck)))


def firework(luck):
    """A thump far above, then sparks."""
    sparks = grains(1.3, 160, 1500, 7000, luck, .25, .005)
    return in_turn(1.8, (0, 2.2, burst(.5, 45, 220, luck, .004)), (0, .8, burst(.12, 300, 2500, luck)), (.22, 1.1, sparks))


# ---- Fighting ----

def sword_swing(luck):
    """Air tears off the blade. Its pitch follows the speed, and the tip is the fastest part."""
    seconds, tip_speed = luck.uniform(.26, .44), luck.uniform(24, 42)
    speed = hump(samples(seconds), luck.uniform(.42, .68), 1.3)
    thickness = luck.uniform(.0045, .0065)
    swish = 0
    for part in np.linspace(.4, 1, 7):
        here = part * speed
        pitch = 80 + .2 * tip_speed * here / thickness  # vortices: 0.2 x speed / thickness
        swish = swish + moving_noise(pitch, 300 * part, luck) * here ** 1.8
        swish = swish + .45 * moving_noise(2.3 * pitch, 900 * part, luck) * here ** 2.6
    return swish


def hit_flesh(luck):
    """A dull blow on a body in leather."""
    time = time_line(.2)
    body = np.sin(2 * np.pi * np.cumsum(luck.uniform(75, 95) + 90 * np.exp(-time / .02)) / RATE) * 10 ** (-3 * time / .16)
    return in_turn(.25, (0, 1.6, body), (0, .9, burst(.07, 250, 1600, luck, .001)),
                   (.004, .35, burst(.035, 1200, 4500, luck)),
                   (.012, .5, grains(.11, 14, 500, 2500, luck, .15, .009)))


def body_falls(luck):
    """Somebody heavy drops to the ground."""
    return in_turn(.4, (0, 1.4, burst(.22, 45, 260, luck, .004)), (.005, .5, burst(.09, 300, 1800, luck, .003)),
                   (.07, .35, burst(.14, 60, 400, luck, .006)), (.01, .3, grains(.25, 24, 500, 2600, luck, .2, .007)))


def hit_metal(luck):
    """A blade on a breastplate: the bar rings, the plate rattles and is damped by its wearer."""
    bar = partials(luck.uniform(430, 620), BLADE, .6, luck, .01, 1.5)
    plate = [(frequency, luck.uniform(.08, .3), luck.uniform(.3, 1.5))
             for frequency in np.exp(luck.uniform(np.log(900), np.log(8000), 28))]
    return in_turn(.8, (0, 1, strike(bar + plate, .8, .00025, luck)), (0, 4, burst(.03, 1000, 7000, luck, .0005)),
                   (0, 5, burst(.08, 120, 500, luck)), (luck.uniform(.03, .05), .3, strike(plate, .3, .0003, luck)))


def bow_shot(luck):
    """The string snaps back against the wood, and the arrow takes the air along."""
    string = strike([(142 * n, .16 / n ** .5, 1 / n) for n in range(1, 9)], .3, .0006, luck, .5)
    length = samples(.28)
    away = moving_noise(np.geomspace(3600, 1500, length), 700, luck) * hump(length, .12, 1.2)
    return in_turn(.4, (0, .5, string), (0, .8, burst(.03, 500, 3500, luck, .0005)), (.01, .5, away))


def spell(luck):
    """Something gathers in the hands, and leaves them."""
    length = samples(.9)
    gathers = moving_noise(np.geomspace(260, 1500, length), 260, luck) * hump(length, .72, 2)
    glass = lambda pitch: strike(partials(pitch, (1, 2.32, 4.25), .7, luck, .004, .6), .8, .0004, luck)
    return in_turn(1.4, (0, .5, gathers), (.62, 1.2, burst(.3, 130, 1300, luck, .004)), (.3, .3, glass(1244)), (.46, .4, glass(1661)),
                   (.62, .6, glass(2217)))


def blessing(luck):
    """Four bells, each a fifth or a fourth above the one before."""
    bell = lambda pitch: strike(partials(pitch, (1, 2.0, 2.76, 5.4), 1.3, luck, .001, .5), 1.4, .0008, luck, .1)
    return in_turn(2.0, *((.13 * n, .6 + .1 * n, bell(pitch)) for n, pitch in enumerate((440, 659.3, 880, 1318.5))))


def clap(luck):
    """Two hands."""
    palms = [(luck.uniform(.9, 1.1) * f, .03, level) for f, level in ((700, .6), (1150, 1), (2100, .7))]
    return in_turn(.16, (0, .1, strike(palms, .08, .0008, luck)), (0, .9, burst(.05, 500, 4200, luck, .0008)))


# ---- Steps: a heel, then the ball of the foot ----

def step_on(heel, sole, luck, seconds=.32):
    return in_turn(seconds, (0, 1, heel), (luck.uniform(.075, .1), luck.uniform(.35, .55), sole))


def step_grass(luck):
    foot = lambda: in_turn(.2, (0, .5, burst(.09, 90, 450, luck, .008)), (0, .7, grains(.17, 90, 700, 3800, luck, .3, .006)))
    return step_on(foot(), foot(), luck)


def step_stone(luck):
    tune = luck.uniform(.9, 1.1)
    leather = [(210 * tune, .04, .5), (640 * tune, .025, .8), (1250 * tune, .02, 1), (2300 * tune, .014, .9)]
    foot = lambda: in_turn(.16, (0, .1, strike(leather, .1, .0006, luck)), (.004, .5, grains(.1, 16, 1800, 6000, luck, .2, .003)))
    return step_on(foot(), foot(), luck)


def step_wood(luck):
    tune = luck.uniform(.88, 1.12)
    plank = [(98 * tune, .14, 1), (187 * tune, .12, .9), (305 * tune, .09, .9), (540 * tune, .06, .8), (1150 * tune, .03, .6)]
    foot = lambda: in_turn(.22, (0, .05, strike(plank, .2, .0012, luck)), (0, .5, burst(.02, 700, 3000, luck)))
    return step_on(foot(), foot(), luck)


def step_paw(luck):
    """Soft pads, and a claw in the grass."""
    return in_turn(.16, (0, .6, burst(.06, 80, 380, luck, .006)), (.004, .4, grains(.11, 26, 900, 3600, luck, .3, .004)))


def step_hoof(luck):
    """A hollow cup on trodden earth."""
    horn = strike([(f * luck.uniform(.93, 1.07), decay, level) for f, decay, level in
                   ((310, .05, 1), (540, .04, .9), (980, .025, .5), (1700, .015, .25))], .1, .0009, luck)
    return in_turn(.2, (0, .12, horn), (0, 1.1, burst(.07, 70, 300, luck, .004)), (.01, .3, grains(.1, 12, 700, 3000, luck, .2)))


def step_legs(luck):
    """Eight of them hurry over dry leaves."""
    ticks = ((.03 * n + luck.uniform(0, .015), luck.uniform(.4, 1), strike([(1900 * luck.uniform(.8, 1.3), .012, 1), (3900, .008, .6)],
                                                                        .03, .0003, luck)) for n in range(8))
    return in_turn(.3, *ticks)


def step_flop(luck):
    """A wet belly lands after a jump."""
    return in_turn(.3, (0, 1, burst(.1, 70, 420, luck, .004)), (.01, .5, burst(.08, 700, 2600, luck, .004)),
                   (.05, .4, bubble(luck.uniform(380, 620), luck)))


# ---- Voices: a throat's pulses through the resonances of a mouth ----

def throat(pitch, breath, luck, roughness=.02):
    """Air pulses of vocal folds at the given pitch (Hz, one value a sample), and breath with them."""
    unsteady = shape_spectrum(luck.standard_normal(len(pitch)), lambda f: 1 / (1 + (f / 40) ** 2))
    turns = np.cumsum(pitch * (1 + roughness * unsteady / unsteady.std())) / RATE
    phase = turns % 1
    flow = np.where(phase < .4, .5 - .5 * np.cos(np.pi * phase / .4),
                    np.where(phase < .58, np.cos(np.pi / 2 * (phase - .4) / .18), 0))
    pulses = np.diff(flow, prepend=0)
    air = noise(len(pitch) / RATE, 500, 7000, luck)
    return pulses / pulses.std() + breath * air * (.3 + flow)


def mouth(source, resonances):
    """Resonances as (frequency, width, level)."""
    return convolve(source, ring([(f, 2.2 / width, level) for f, width, level in resonances], .08))[:len(source)]


def wolf_growl(luck):
    length = samples(1.25)
    part = np.linspace(0, 1, length)
    pitch = 74 + 16 * np.sin(np.pi * part) + 3 * np.sin(2 * np.pi * 5.3 * part)
    flutter = 1 + .45 * np.sin(np.cumsum(2 * np.pi * pitch / 3) / RATE)  # every third pulse is stronger
    source = throat(pitch, .5, luck, .09) * flutter
    closed = mouth(source, [(310, 90, .8), (780, 130, 1), (1500, 220, .8), (2600, 350, .5)])
    bared = mouth(source, [(430, 100, .7), (1080, 150, 1.1), (1950, 250, 1.1), (3100, 400, .8)])
    snarl = (closed * (1 - part) + bared * part) * hump(length, .5, 1.1)
    return shape_spectrum(snarl, lambda f: (f / 400) ** .7)


def wolf_yelp(luck):
    def cry(seconds, low, high):
        length = samples(seconds)
        pitch = low + (high - low) * hump(length, .3, 1.2)
        source = throat(pitch, .25, luck, .012)
        return mouth(source, [(950, 250, 1), (1900, 350, 1.3), (3300, 500, 1)]) * hump(length, .25, .7)
    return in_turn(.55, (0, 1, cry(.24, 520, 1080)), (.29, .5, cry(.17, 480, 820)))


def roar(luck):
    """Of a bear or a tiger: the mouth opens, and the breath lasts longer than the voice."""
    length = samples(1.5)
    part = np.linspace(0, 1, length)
    pitch = luck.uniform(56, 66) * (1 + .55 * np.sin(np.pi * part ** .7))
    flutter = 1 + .5 * np.sin(np.cumsum(2 * np.pi * pitch / 2) / RATE)
    source = throat(pitch, .7, luck, .12) * flutter
    closed = mouth(source, [(220, 80, 1), (560, 120, .9), (1150, 200, .5)])
    bared = mouth(source, [(420, 110, .9), (820, 150, 1.1), (1700, 260, .8), (2700, 400, .5)])
    wide = np.sin(np.pi * part ** .8)
    return (closed * (1 - wide) + bared * wide) * hump(length, .3, .9)


def snort(luck):
    """Of a boar: twice through the nose, with a grunt in it."""
    def breath(seconds):
        length = samples(seconds)
        source = throat(np.linspace(105, 78, length), .9, luck, .10) + .8 * noise(seconds, 300, 2500, luck)
        return mouth(source, [(260, 90, 1), (900, 220, .7), (1700, 350, .4)]) * hump(length, .2, .8)
    return in_turn(.62, (0, .7, breath(.20)), (.24, 1, breath(.30)))


def squeal(luck):
    length = samples(.5)
    part = np.linspace(0, 1, length)
    pitch = luck.uniform(430, 520) * (1 + .6 * hump(length, .25, 1)) * (1 + .03 * np.sin(2 * np.pi * 22 * part))
    return mouth(throat(pitch, .5, luck, .05), [(700, 200, 1), (1500, 300, 1.1), (2600, 450, .8)]) * hump(length, .2, .8)


def croak(luck):
    """A skin that rattles, and a bag of air that hums with it."""
    pulses = [(.03 + .031 * n, .4 + .6 * np.sin(np.pi * n / 13), strike([(330, .05, 1), (610, .035, .8), (1240, .02, .4)], .09, .001,
                                                                       luck)) for n in range(14)]
    return in_turn(.62, *pulses)


def hiss(luck):
    length = samples(.8)
    air = noise(.8, 1800, 7000, luck, 1) * hump(length, .25, .9)
    return air * (1 + .35 * np.sin(2 * np.pi * 31 * np.linspace(0, .8, length)))


def groan(luck):
    """Of one who has drowned: water stands in his throat."""
    length = samples(1.0)
    part = np.linspace(0, 1, length)
    pitch = luck.uniform(62, 72) * (1.15 - .35 * part)
    source = throat(pitch, .8, luck, .11) * (1 + .4 * np.sin(2 * np.pi * 11 * part))
    return mouth(source, [(300, 80, 1), (720, 120, .7), (1900, 300, .3)]) * hump(length, .3, 1)


def whinny(luck):
    """Of a pony: high, falling, and it shivers."""
    length = samples(1.1)
    part = np.linspace(0, 1, length)
    pitch = luck.uniform(620, 700) * (1.25 - .75 * part) * (1 + .09 * np.sin(2 * np.pi * 13 * part))
    return mouth(throat(pitch, .6, luck, .05), [(900, 220, 1), (1900, 350, .9), (3100, 500, .6)]) * hump(length, .2, .9)


def whisper(luck):
    """Of a light over the moor: air that almost sings."""
    length = samples(1.1)
    part = np.linspace(0, 1, length)
    tone = luck.uniform(560, 700) * (1 + .25 * np.sin(np.pi * part) + .02 * np.sin(2 * np.pi * 6 * part))
    return (moving_noise(tone, 45, luck) + .6 * moving_noise(2.02 * tone, 60, luck)) * hump(length, .4, 1.4)


# Who calls: the pitch in Hz, and how much higher the mouth resounds than a man's.
MAN, WOMAN = (127.5, 1), (226, 1.17)


def call(who, seconds, melody, luck):
    """Without words: the mouth closes on the way. More breath than voice, so it passes for a person."""
    length = samples(seconds)
    part = np.linspace(0, 1, length)
    pitch = who[0] * luck.uniform(.902, 1.098) * melody(part)
    source = throat(pitch, .3, luck, .05) * (1 - part) ** .7 + noise(length / RATE, 500, 7000, luck) * (.2 + part)
    shaped = lambda resonances: mouth(source, [(frequency * who[1], width, level) for frequency, width, level in resonances])
    open_mouth = shaped([(690, 120, 1), (1180, 150, .9), (2500, 220, .5), (3500, 300, .35)])
    closing = shaped([(480, 120, 1), (980, 150, .6), (2350, 250, .3), (3300, 350, .2)])
    return (open_mouth * (1 - part) + closing * part) * hump(length, .15, .9)


def hurt(who, luck):
    """A short 'uh'."""
    return call(who, luck.uniform(.2, .28), lambda part: 1 + .25 * np.exp(-part / .12) - .3 * part, luck)


def effort(who, luck):
    """A 'hah' that goes with a strong blow."""
    return call(who, luck.uniform(.24, .32), lambda part: 1.35 + .35 * np.sin(np.pi * part ** .6), luck)


def last_breath(who, luck):
    return call(who, .85, lambda part: 1.35 - .65 * part ** .7, luck)


def man_hurt(luck): return hurt(MAN, luck)
def man_effort(luck): return effort(MAN, luck)
def man_dies(luck): return last_breath(MAN, luck)
def woman_hurt(luck): return hurt(WOMAN, luck)
def woman_effort(luck): return effort(WOMAN, luck)
def woman_dies(luck): return last_breath(WOMAN, luck)


# ---- Places: stereo loops; nothing in them may have an end ----

def drift(seconds, luck, changes=7):
    """A slow wandering between 0 and 1 that ends where it began."""
    turn = 2 * np.pi * time_line(seconds) / seconds
    curve = sum(luck.standard_normal() / n ** .5 * np.sin(n * turn + luck.uniform(0, 6.3)) for n in range(1, changes))
    return (curve - curve.min()) / (curve.max() - curve.min())


def both_ears(make):
    return np.stack([make(), make()], axis=1)


def pan(canvas, sound, second, side, level=1.0):
    """side is 0 for left and 1 for right."""
    place(canvas[:, 0], sound, second, level * np.cos(side * np.pi / 2))
    place(canvas[:, 1], sound, second, level * np.sin(side * np.pi / 2))


def wind(luck, seconds=15):
    gust = .25 + .75 * drift(seconds, luck)
    def ear():
        here = gust * (.8 + .4 * drift(seconds, luck))
        howl = moving_noise(260 + 330 * here, 70, luck) * here ** 2
        return (noise(seconds, 70, 380, luck, 1) * here + .28 * howl
                + .08 * noise(seconds, 1200, 4000, luck, 1) * here ** 2.5)
    return both_ears(ear)


def rain(luck, seconds=15):
    def ear():
        drops = luck.standard_normal(samples(seconds)) * (luck.random(samples(seconds)) < .06)
        far = shape_spectrum(drops, lambda f: band(350, 7000, 2)(f) * (1000 / f) ** .5)
        return far / far.std() + .35 * noise(seconds, 150, 900, luck, 1)
    canvas = both_ears(ear)
    for _ in range(int(seconds * 28)):
        near = bubble(luck.uniform(900, 3800), luck)[:samples(.03)] if luck.random() < .3 else burst(.012, 900, 5000, luck, .0004)
        pan(canvas, near * np.linspace(1, 0, len(near)), luck.uniform(0, seconds), luck.random(), luck.lognormal(-.1, .5))
    return canvas


def light_rain(luck):
    return shape_spectrum(rain(luck), lambda f: 1 / np.sqrt(1 + (f / 3200) ** 2))


def snowfall(luck):
    """Wind that snow has muffled."""
    return shape_spectrum(wind(luck), lambda f: 1 / np.sqrt(1 + (f / 420) ** 3))


def blizzard(luck, seconds=15):
    """Gusts round a corner, each with its own howl."""
    def ear():
        gust = .35 + .65 * drift(seconds, luck, 12)
        howl = moving_noise(420 + 520 * gust, 60, luck)
        ice = noise(seconds, 1500, 6000, luck, 1)
        return noise(seconds, 90, 700, luck, 1) * gust + (.5 * howl + .2 * ice) * gust ** 2
    return both_ears(ear)


def thunder(luck):
    """A crack, and its way home between the mountains."""
    seconds = 6.0
    rolls = in_turn(seconds, (0, 1.1, burst(.35, 200, 2600, luck, .01)), (.06, 1, burst(2.2, 35, 190, luck, .12)),
                    *((luck.uniform(.05, 3.2), luck.uniform(.4, 1), burst(luck.uniform(.8, 2.4), 35, 190, luck, .12))
                      for _ in range(14)))
    return rolls * np.linspace(1, 0, len(rolls)) ** 1.2


def chirp(seconds, pitches, luck):
    """One syllable of a bird: its pitch goes through the given points."""
    length = samples(seconds)
    pitch = np.interp(np.linspace(0, len(pitches) - 1, length), range(len(pitches)), pitches)
    turns = 2 * np.pi * np.cumsum(pitch * luck.uniform(.98, 1.02)) / RATE
    return (np.sin(turns) + .08 * np.sin(2 * turns)) * hump(length, .35, 1.3)


def warble(luck):
    """Falling chirps, faster and faster."""
    return [(.19 * n - .007 * n * n, .5 + .07 * n, chirp(.085, (5400 - 140 * n, 4100 - 60 * n, 4500 - 60 * n), luck))
            for n in range(luck.integers(5, 9))]


def whistle(luck):
    return [(0, 1, chirp(.26, (3500, 3560, 3480), luck)), (.34, .8, chirp(.34, (2960, 2990, 2900), luck))]


def trill(luck):
    return [(.062 * n, min(1, .3 + n / 8), chirp(.045, (4300, 5300, 4700), luck)) for n in range(luck.integers(9, 16))]


def birds(luck, seconds=15):
    """Three kinds, each at its own place and distance."""
    calls = np.zeros((samples(seconds), 2))
    for song, side, level, starts in ((warble, .25, .8, (.9, 6.2, 11.4)), (whistle, .8, .5, (3.1, 9.3)),
                                      (trill, .55, .25, (4.9, 8.1, 13.2))):
        for start in starts:
            for second, loud, syllable in song(luck):
                pan(calls, syllable, start + second, side, level * loud)
    return add_room(calls, make_room(1.1, 4500), .5)


def lake_shore(luck, seconds=15):
    """Small waves run up and drain away between pebbles."""
    canvas = both_ears(lambda: .22 * noise(seconds, 120, 900, luck, 1))
    for start in (0.4, 3.9, 7.1, 11.3):
        length, side, size = luck.uniform(3, 4.2), luck.uniform(.3, .7), luck.uniform(.6, 1)
        run = noise(length, 180, 900, luck, 2) * hump(samples(length), .35)
        foam = noise(length, 1200, 5000, luck, 1) * hump(samples(length), .5, 3)
        pan(canvas, run + .13 * foam, start, side, size)
        for _ in range(45):
            when = start + length * luck.triangular(.3, .5, 1)
            pan(canvas, bubble(luck.uniform(420, 1500), luck), when, luck.random(), luck.lognormal(-1.6, .6) * size)
    return canvas
