"""Looks for breaches of the craft's rules in score.txt: python3 check_score.py

It can't tell whether a tune is beautiful, only where an ear would stumble.
"""
from notation import read_score, voice_range

NAMES = 'C C# D D# E F F# G G# A A# B'.split()


def name_of(pitch):
    return f'{NAMES[pitch % 12]}{pitch // 12 - 1}'


def chord_at(piece, beat):
    return next(c for c in piece.chords if c.start <= beat < c.start + c.beats)


def place(piece, beat):
    return f'bar {int(beat // piece.beats_per_bar) + 1} beat {beat % piece.beats_per_bar + 1:g}'


def written(voice):
    return [note for note in voice.notes if note.kind == 'written']


def out_of_range(piece, voice):
    low, high = voice_range(voice)
    return [f"{place(piece, n.start)}: {name_of(n.pitch)} is out of the {voice.name}'s range"
            for n in voice.notes if not low <= n.pitch <= high]


def foreign_long_notes(piece, voice):
    """A long note, or one on a bar's first beat, should belong to the chord."""
    found = []
    for note in written(voice):
        chord = chord_at(piece, note.start)
        exposed = note.beats >= 1.5 or note.start % piece.beats_per_bar == 0
        if exposed and note.pitch % 12 not in chord.tones:
            found.append(f'{place(piece, note.start)}: {voice.name} {name_of(note.pitch)} '
                         f'is foreign to {chord.name}')
    return found


def wide_leaps(piece, voice):
    """After a leap of more than a fifth the line should turn round."""
    notes, found = written(voice), []
    for a, b, c in zip(notes, notes[1:], notes[2:]):
        leap, after = b.pitch - a.pitch, c.pitch - b.pitch
        connected = a.start + a.beats == b.start and b.start + b.beats == c.start
        if connected and (abs(leap) > 12 or abs(leap) > 7 and leap * after > 0):
            found.append(f'{place(piece, b.start)}: {voice.name} leaps {leap} and goes on {after}')
    return found


def sounding(voice, beat):
    return next((n for n in written(voice) if n.start <= beat < n.start + n.beats), None)


def parallels(piece, upper, lower):
    """Fifths or octaves that move in the same direction between two written voices."""
    found = []
    starts = sorted({n.start for voice in (upper, lower) for n in written(voice)})
    for before, now in zip(starts, starts[1:]):
        a, b = sounding(upper, before), sounding(lower, before)
        c, d = sounding(upper, now), sounding(lower, now)
        if None in (a, b, c, d) or a.pitch == c.pitch or b.pitch == d.pitch:
            continue
        if abs(a.pitch - b.pitch) % 12 == abs(c.pitch - d.pitch) % 12 in (0, 7):
            found.append(f'{place(piece, now)}: parallels {upper.name} {name_of(a.pitch)}-'
                         f'{name_of(c.pitch)}, {lower.name} {name_of(b.pitch)}-{name_of(d.pitch)}')
    return found


def clashes(piece, upper, lower):
    """Semitones between two written voices that start together."""
    return [f'{place(piece, a.start)}: {upper.name} {name_of(a.pitch)} rubs {lower.name} {name_of(b.pitch)}'
            for a in written(upper) for b in written(lower)
            if a.start == b.start and (a.pitch - b.pitch) % 12 in (1, 11) and min(a.beats, b.beats) >= .5]


def rubs_with_chords(piece, voice, other):
    """A long note of the tune a semitone from a held chord's note hurts, even where both belong there."""
    return [f'{place(piece, a.start)}: {voice.name} {name_of(a.pitch)} rubs {other.name} {name_of(b.pitch)}'
            for a in written(voice) for b in other.notes
            if b.kind == 'held' and abs(a.pitch - b.pitch) % 12 == 1
            and min(a.start + a.beats, b.start + b.beats) - max(a.start, b.start) >= 1]


def check(piece):
    voices = [v for v in piece.voices.values() if written(v) and v.name != 'timpani']
    found = []
    for voice in piece.voices.values():
        found += out_of_range(piece, voice)
    for position, voice in enumerate(voices):
        if voice.name != 'bass':
            found += foreign_long_notes(piece, voice) + wide_leaps(piece, voice)
        for other in piece.voices.values():
            found += rubs_with_chords(piece, voice, other)
        for other in voices[position + 1:]:
            found += parallels(piece, voice, other) + clashes(piece, voice, other)
    return found


def share_of_silence(piece, names):
    """How much of the piece has no tune: a listener needs it."""
    beats = range(int(piece.bars() * piece.beats_per_bar))
    tunes = [v for v in piece.voices.values() if v.name in names]
    return sum(all(sounding(v, beat) is None for v in tunes) for beat in beats) / len(beats)


if __name__ == '__main__':
    TUNES = {'horn', 'flute', 'oboe', 'violins', 'clarinet', 'anglais'}
    for piece in read_score().values():
        print(f'{piece.name}: {piece.bars()} bars, no tune in {share_of_silence(piece, TUNES):.0%}')
        for line in check(piece):
            print('   ', line)
