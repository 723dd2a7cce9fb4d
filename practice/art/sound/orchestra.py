"""Plays the pieces of score.txt with a soundfont.

Every voice is rendered by itself and brought to its level by measurement, so the balance
doesn't depend on how loud the soundfont's instruments happen to be.
"""
import random
import struct
import subprocess
import tempfile
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import numpy as np

from sound_tools import (RATE, add_room, gain_of, loudness, make_room, peak_loudness, samples,
                         shape_spectrum, window_loudness)

SOUNDFONT = '/usr/share/sounds/sf3/MuseScore_General_Full.sf3'
LOUDNESS = -18        # LUFS of a finished piece
JINGLE_LOUDNESS = -20 # LUFS of a jingle's loudest 0.2 s, as for the effects
TAIL = 6              # seconds for the last notes to die away
LEAD = 0.25           # seconds before the first beat, for notes that start early
LOUDEST_PEAK = 0.84   # -1.5 dB
VIBRATO, EXPRESSION, PAN = 1, 11, 10  # MIDI controllers
EARLY = {'strings': .08, 'wind': .02, 'pluck': 0, 'ringing': 0}  # slow attacks start before the beat
OVERLAP = {'strings': .06, 'wind': .03, 'pluck': .1, 'ringing': .8}  # seconds a note sounds on


def bar_times(piece):
    """Second at which each bar begins, and the end."""
    return np.concatenate([[0], np.cumsum([piece.beats_per_bar * 60 / tempo for tempo in piece.tempo])])


def seconds_at(piece, beat):
    return float(np.interp(beat / piece.beats_per_bar, range(piece.bars() + 1), bar_times(piece)))


def velocity(piece, note, luck):
    """Loudness of one note: the bar's dynamics, its place in the bar and its height."""
    bar, beat = divmod(note.start, piece.beats_per_bar)
    strong = 5 if beat == 0 else 2 if beat == piece.beats_per_bar / 2 else 0 if beat % 1 == 0 else -4
    height = 0 if note.kind == 'held' else (note.pitch - 67) / 4
    return int(np.clip(piece.loudness[int(bar)] + strong + height + luck.gauss(0, 2.5), 20, 115))


def end_of(piece, voice, note):
    """Second at which a note is let go: before the same pitch comes again, for a late end would cut that."""
    again = [other.start for other in voice.notes if other.pitch == note.pitch and other.start > note.start]
    end = seconds_at(piece, note.start + note.beats) + OVERLAP[voice.options['style']]
    return min(end, seconds_at(piece, min(again)) - .04) if again else end


def swell(start, end, vibrato):
    """A long note of a wind or string player grows, then gives way; vibrato comes late."""
    events = []
    for step in range(12):
        part = step / 11
        now = start + part * (end - start)
        events.append((now, (0xB0, EXPRESSION, int(92 + 28 * np.sin(np.pi * min(part * 1.2, 1)) ** .8))))
        if now > start + .35:
            events.append((now, (0xB0, VIBRATO, int(min(1, (now - start - .35) / .8) * vibrato))))
    return events + [(end, (0xB0, VIBRATO, 0)), (end, (0xB0, EXPRESSION, 100))]


def perform(piece, voice):
    """The MIDI events of a voice as (second, bytes), played as a person would."""
    luck = random.Random(f'{piece.name} {voice.name}')
    style = voice.options['style']
    events = [(0, (0xC0, voice.options['program'])), (0, (0xB0, PAN, 64 + voice.options['pan'])),
              (0, (0xB0, EXPRESSION, 100))]
    for note in voice.notes:
        start = LEAD + seconds_at(piece, note.start) - EARLY[style] + luck.gauss(0, .006)
        end = LEAD + end_of(piece, voice, note) - EARLY[style]
        events += [(start, (0x90, note.pitch, velocity(piece, note, luck))), (end, (0x80, note.pitch, 0))]
        if style in ('wind', 'strings') and note.kind == 'written' and end - start > .9:
            events += swell(start, end - OVERLAP[style] - .02, voice.options.get('vibrato', 0))
    return sorted(events, key=lambda event: event[0])


def midi_number(value):
    """A number as MIDI files write it: seven bits a byte."""
    parts = [value & 127]
    while value := value >> 7:
        parts.insert(0, value & 127 | 128)
    return bytes(parts)


def midi_file(events, length):
    """One tick is a millisecond. The last event keeps the synthesizer going for the tail."""
    track, now = b'\x00\xff\x51\x03\x07\xa1\x20', 0  # 500 ticks in half a second
    for second, message in events + [(length, (0xB0, EXPRESSION, 100))]:
        tick = max(now, round(second * 1000))
        track += midi_number(tick - now) + bytes(message)
        now = tick
    track += b'\x00\xff\x2f\x00'
    return b'MThd' + struct.pack('>IHHH', 6, 0, 1, 500) + b'MTrk' + struct.pack('>I', len(track)) + track


def render(piece, voice, soundfont=SOUNDFONT):
    """The voice's sound without any room, as long as the piece and its tail."""
    length = bar_times(piece)[-1] + LEAD + TAIL
    with tempfile.TemporaryDirectory() as folder:
        midi, raw = Path(folder, 'voice.mid'), Path(folder, 'voice.raw')
        midi.write_bytes(midi_file(perform(piece, voice), length))
        subprocess.run(['fluidsynth', '-q', '-n', '-i', '-R', '0', '-C', '0', '-g', '0.5', '-r', str(RATE),
                        '-o', 'synth.dynamic-sample-loading=1', '-o', 'synth.cpu-cores=1',
                        '-T', 'raw', '-O', 'float', '-F', str(raw), soundfont, str(midi)],
                       check=True, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        sound = np.fromfile(raw, '<f4').reshape(-1, 2).astype(float)
    size = -(-samples(length) // 65536) * 65536  # the Fourier transform is quick at such lengths
    sound = np.pad(sound, ((0, max(0, size - len(sound))), (0, 0)))[:size]
    return dim(sound, voice.options['soft']) if 'soft' in voice.options else sound


def dim(sound, frequency):
    """Takes away up to 9 dB above the frequency: sampled violins are shrill."""
    return shape_spectrum(sound, lambda f: gain_of(-9 * f ** 2 / (f ** 2 + frequency ** 2)))


def fold(sound, length):
    """What still sounds after the end sounds on at the beginning: the loop has no seam."""
    loop = sound[:length].copy()
    rest = sound[length:]
    loop[:len(rest)] += rest
    return loop


def mix(piece, stems):
    """Dry sound of all voices and the room round them, without rumble and with a little air."""
    dry = sum(stems.values())
    far = sum(stem * piece.voices[name].options['room'] for name, stem in stems.items())
    sound = dry + add_room(far, make_room(piece.room), 1) - far
    rumble = lambda f: 1 / np.sqrt(1 + (28 / f) ** 8)
    air = lambda f: gain_of(4 * f ** 2 / (f ** 2 + 4500 ** 2))
    return shape_spectrum(sound, lambda f: rumble(f) * air(f))


def ride_the_fader(sound):
    """Halves the difference between quiet and loud passages, slowly, as an engineer's hand would."""
    window = 3
    levels = window_loudness(np.concatenate([sound, sound[:samples(window)]]), window)
    times = np.arange(len(levels)) * window / 4 + window / 2
    change = np.clip((LOUDNESS - levels) / 2, -5, 5)
    now = np.arange(len(sound)) / RATE
    return sound * gain_of(np.interp(now, times, change, period=len(sound) / RATE))[:, None]


def finish(sound):
    """Brings a loop to its loudness; quieter if a peak would clip."""
    sound = ride_the_fader(sound * gain_of(LOUDNESS - loudness(sound)))
    sound *= gain_of(LOUDNESS - loudness(sound))
    return sound * min(1, LOUDEST_PEAK / np.abs(sound).max())


def play(piece, soundfont=SOUNDFONT):
    voices = piece.voices.values()
    with ThreadPoolExecutor(2) as pool:
        sounds = pool.map(lambda voice: render(piece, voice, soundfont), voices)
    stems = {}
    for voice, sound in zip(voices, sounds):
        stems[voice.name] = sound * gain_of(-20 + voice.options['level'] - loudness(sound))
    sound = mix(piece, stems)
    if piece.loops:
        return finish(fold(sound, samples(bar_times(piece)[-1])))
    jingle = end_softly(sound[samples(LEAD - .03):], 1.95)
    return jingle * gain_of(JINGLE_LOUDNESS - peak_loudness(jingle))


def end_softly(sound, seconds):
    sound = sound[:samples(seconds)].copy()
    fade = samples(.8)
    sound[-fade:] *= (np.cos(np.linspace(0, np.pi, fade)) / 2 + .5)[:, None]
    return sound
