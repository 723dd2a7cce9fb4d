"""Measures finished Ogg files: python3 check_sounds.py FILE ...

seam: how sharp the bend is where the end meets the beginning, against the sharpest bend within half
a second. Below 1 nobody hears it; above 1 it clicks. Only loops have one.
"""
import sys
from pathlib import Path

import numpy as np

from sound_tools import RATE, joint_bend, loudness, peak_loudness, rate_of, read_sound


def octave_levels(sound):
    """Level of each octave from 63 Hz to 8 kHz against the strongest."""
    spectrum = np.abs(np.fft.rfft(sound.mean(axis=1))) ** 2
    frequency = np.fft.rfftfreq(len(sound), 1 / RATE)
    levels = [10 * np.log10(spectrum[(frequency > c / 2 ** .5) & (frequency < c * 2 ** .5)].sum() + 1e-9)
              for c in 63 * 2.0 ** np.arange(8)]
    return np.round(np.array(levels) - max(levels)).astype(int)


if __name__ == '__main__':
    print(f"{'file':22}{'s':>7}{'bytes':>9}{'peak dB':>8}{'LUFS':>7}{'0.2s':>7}{'seam':>6}  octaves 63 Hz..8 kHz")
    for path in map(Path, sys.argv[1:]):
        sound = read_sound(path, 2)
        seam = f'{joint_bend(read_sound(path, 2, rate_of(path))):6.2f}' if len(sound) > 10 * RATE else '     -'
        total = loudness(sound) if len(sound) > RATE / 2 else float('nan')
        print(f'{path.stem:22}{len(sound) / RATE:7.2f}{path.stat().st_size:9}'
              f'{20 * np.log10(np.abs(sound).max()):8.1f}{total:7.1f}{peak_loudness(sound):7.1f}'
              f"{seam}  {' '.join(map(str, octave_levels(sound)))}")
