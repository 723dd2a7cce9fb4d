"""Reads score.txt into notes. The notation is explained at the top of that file."""
import itertools
import re
from dataclasses import dataclass, field
from pathlib import Path

SCORE = Path(__file__).parent / 'score.txt'
STEPS = {'C': 0, 'D': 2, 'E': 4, 'F': 5, 'G': 7, 'A': 9, 'B': 11}
CHORDS = {'': (0, 4, 7), 'm': (0, 3, 7), '7': (0, 4, 7, 10), 'm7': (0, 3, 7, 10),
          'maj7': (0, 4, 7, 11), 'sus4': (0, 5, 7), '7sus4': (0, 5, 7, 10)}
LOUDNESS = {'p': 58, 'mp': 67, 'mf': 76, 'f': 84}  # MIDI velocities
OPTION_TYPES = {'program': int, 'level': float, 'pan': int, 'room': float, 'beats': int, 'soft': float, 'vibrato': int}


@dataclass
class Note:
    start: float  # in beats from the beginning of the piece
    beats: float
    pitch: int    # MIDI number, 60 is C4
    kind: str = 'written'  # or "pattern" or "held"


@dataclass
class Chord:
    start: float
    beats: float
    name: str
    tones: tuple  # pitch classes, 0 is C


@dataclass
class Voice:
    name: str
    options: dict
    notes: list = field(default_factory=list)


@dataclass
class Piece:
    name: str
    beats_per_bar: int
    loops: bool
    room: float  # seconds of reverb
    voices: dict = field(default_factory=dict)
    patterns: dict = field(default_factory=dict)
    chords: list = field(default_factory=list)
    tempo: list = field(default_factory=list)     # one a bar
    loudness: list = field(default_factory=list)  # one a bar

    def bars(self):
        return len(self.tempo)


def pitch_number(name):
    letter, sharp, octave = re.fullmatch(r'([A-G])(#?)(\d)', name).groups()
    return STEPS[letter] + len(sharp) + 12 * (int(octave) + 1)


def parse_options(words):
    pairs = (word.split('=') for word in words)
    return {key: OPTION_TYPES.get(key, str)(value) for key, value in pairs}


def parse_chord(name):
    """'A/E' is an A major chord; its bass note is written in the bass voice."""
    letter, sharp, kind = re.fullmatch(r'([A-G])(#?)([a-z0-9]*)', name.split('/')[0]).groups()
    root = STEPS[letter] + len(sharp)
    return tuple((root + step) % 12 for step in CHORDS[kind])


def read_score(path=SCORE):
    """All pieces of the score by name."""
    pieces, piece, system = {}, None, {}
    for line in path.read_text().splitlines() + ['']:
        if line.startswith('#'):
            continue
        words = line.split()
        if '|' in line:
            name, *cells = [cell.strip() for cell in line.strip().rstrip('|').split('|')]
            system[name] = cells
        elif system:
            add_system(piece, system)
            system = {}
        if words[:1] == ['piece']:
            options = parse_options(words[2:])
            piece = Piece(words[1], options['beats'], options.get('loop') != 'no', options['room'])
            pieces[piece.name] = piece
        elif words[:1] == ['voice']:
            piece.voices[words[1]] = Voice(words[1], parse_options(words[2:]))
        elif words[:1] == ['pattern']:
            piece.patterns[words[1]] = words[2:]
    for piece in pieces.values():
        for voice in piece.voices.values():
            voice.notes = join_held_notes(voice.notes)
    return pieces


def add_system(piece, system):
    bars, first_beat = len(system['chords']), piece.bars() * piece.beats_per_bar
    for name, target, convert in (('tempo', piece.tempo, float),
                                  ('dynamics', piece.loudness, LOUDNESS.get)):
        cells = system.pop(name)
        target += [convert(cell) for cell in (cells * bars if len(cells) == 1 else cells)]
    for bar, cell in enumerate(system.pop('chords')):
        add_chords(piece, cell.split(), first_beat + bar * piece.beats_per_bar)
    for name, cells in system.items():
        if len(cells) != bars:
            raise ValueError(f'{piece.name}: {name} has {len(cells)} bars, the chords have {bars}')
        for bar, cell in enumerate(cells):
            add_bar(piece, piece.voices[name], cell, first_beat + bar * piece.beats_per_bar)


def add_chords(piece, names, start):
    beats = piece.beats_per_bar / len(names)
    for position, name in enumerate(names):
        piece.chords.append(Chord(start + position * beats, beats, name, parse_chord(name)))


def add_bar(piece, voice, cell, start):
    if cell == '@hold':
        hold_chords(piece, voice, start)
    elif cell.startswith('@'):
        play_pattern(piece, voice, piece.patterns[cell[1:]], start)
    else:
        play_written_notes(piece, voice, cell, start)


def play_written_notes(piece, voice, cell, start):
    now = start
    for token in cell.split():
        name, _, beats = token.partition(':')
        beats = float(beats or 1)
        if name == '_':
            voice.notes[-1].beats += beats
        elif name != '-':
            voice.notes.append(Note(now, beats, pitch_number(name)))
        now += beats
    if abs(now - start - piece.beats_per_bar) > 1e-6:
        raise ValueError(f'{piece.name}, {voice.name}, bar {start / piece.beats_per_bar + 1:.0f}: '
                         f"'{cell}' has {now - start} beats")


def chords_of_bar(piece, start):
    return [chord for chord in piece.chords if start <= chord.start < start + piece.beats_per_bar]


def voice_range(voice):
    return [pitch_number(name) for name in voice.options['range'].split('-')]


def play_pattern(piece, voice, pattern, start):
    """Every number of the pattern is a step on the ladder of the chord's notes."""
    step = piece.beats_per_bar / len(pattern)
    low, high = voice_range(voice)
    for chord in chords_of_bar(piece, start):
        ladder = [pitch for pitch in range(low, high + 1) if pitch % 12 in chord.tones]
        for position, rung in enumerate(pattern):
            now = start + position * step
            if rung != '.' and chord.start <= now < chord.start + chord.beats:
                voice.notes.append(Note(now, step, ladder[int(rung)], 'pattern'))


def hold_chords(piece, voice, start):
    for chord in chords_of_bar(piece, start):
        before = [note.pitch for note in voice.notes if note.start + note.beats == chord.start]
        for pitch in lead_voices(before, chord.tones, *voice_range(voice)):
            voice.notes.append(Note(chord.start, chord.beats, pitch, 'held'))


def lead_voices(before, tones, low, high):
    """Three notes of the chord that lie nearest to the three that sounded before."""
    def effort(pitches):
        classes = {pitch % 12 for pitch in pitches}
        missing_third = 0 if tones[1] in classes else 30
        missing_colour = 0 if tones[-1] in classes else 6
        doubled = 12 * (3 - len(classes))
        crowded = 4 * sum(b - a < 3 for a, b in zip(pitches, pitches[1:]))
        motion = sum(abs(a - b) for a, b in zip(sorted(before), pitches))
        away_from_middle = 0.2 * abs(sum(pitches) / 3 - (low + high) / 2)
        return (missing_third + missing_colour + doubled + crowded + motion
                + away_from_middle + 7 * count_parallels(before, pitches))

    usable = [pitch for pitch in range(low, high + 1) if pitch % 12 in tones]
    return min(itertools.combinations(usable, 3), key=effort)


def count_parallels(before, after):
    """Pairs of voices that move together in fifths or octaves."""
    moves = list(zip(sorted(before), sorted(after)))
    return sum((b0 - a0) % 12 == (b1 - a1) % 12 and (b1 - a1) % 12 in (0, 7) and a0 != a1
               for (a0, a1), (b0, b1) in itertools.combinations(moves, 2))


def join_held_notes(notes):
    """A note of a held chord that is also in the next chord sounds on."""
    joined, ending = [], {}
    for note in notes:
        earlier = ending.get((note.pitch, note.start)) if note.kind == 'held' else None
        if earlier:
            earlier.beats += note.beats
            note = earlier
        else:
            joined.append(note)
        ending[note.pitch, note.start + note.beats] = note
    return joined
