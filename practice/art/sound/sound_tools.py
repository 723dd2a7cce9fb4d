"""What music and effects share: spectrum, loudness, room, and Ogg files.

A sound is a numpy array of samples between -1 and 1: shape (n,) for one channel, (n, 2) for stereo.
"""
import subprocess
from concurrent.futures import ThreadPoolExecutor

import numpy as np

RATE = 44100


def samples(seconds):
    return int(round(seconds * RATE))


def shape_spectrum(sound, gain):
    """Filters by multiplying the spectrum with gain(frequency in Hz).

    The end runs into the beginning, so a loop stays a loop.
    """
    frequencies = np.fft.rfftfreq(len(sound), 1 / RATE)
    curve = gain(np.maximum(frequencies, 1))
    return np.fft.irfft((np.fft.rfft(sound, axis=0).T * curve).T, len(sound), axis=0)


def band(low, high, steepness=2):
    """Gain curve that lets pass low..high Hz with soft edges."""
    return lambda f: 1 / np.sqrt((1 + (low / f) ** (2 * steepness)) * (1 + (f / high) ** (2 * steepness)))


def hearing_curve(frequency):
    """The K weighting of ITU-R BS.1770: how much each frequency adds to loudness."""
    def biquad(b, a):
        z = np.exp(-2j * np.pi * frequency / 48000)
        return np.abs(np.polyval(b[::-1], z) / np.polyval(a[::-1], z))
    shelf = biquad((1.53512485958697, -2.69169618940638, 1.19839281085285),
                   (1, -1.69065929318241, 0.73248077421585))
    return shelf * biquad((1, -2, 1), (1, -1.99004745483398, 0.99007225036621))


def window_loudness(sound, window):
    """LUFS of windows of so many seconds, each a quarter of that after the one before."""
    size = samples(window)
    silence = np.zeros((size,) + sound.shape[1:])
    padded = np.concatenate([silence, sound, silence]) if window < .4 else sound
    weights = hearing_curve(np.maximum(np.fft.rfftfreq(size, 1 / RATE), 1)) ** 2
    starts = range(0, len(padded) - size + 1, size // 4)
    powers = [(np.abs(np.fft.rfft(padded[start:start + size], axis=0)).T ** 2 * weights).sum()
              for start in starts]
    return -0.691 + 10 * np.log10(2 * np.array(powers) / size ** 2 + 1e-12)


def loudness(sound):
    """Integrated loudness of music in LUFS: silence and near silence don't count."""
    blocks = window_loudness(sound, 0.4)
    mean = lambda values: 10 * np.log10(np.mean(10 ** (values / 10)))
    blocks = blocks[blocks > -70]
    return mean(blocks[blocks > mean(blocks) - 10])


def peak_loudness(sound):
    """Loudness of an effect: its loudest 0.2 s, about as long as the ear takes."""
    return window_loudness(sound, 0.2).max()


def gain_of(decibels):
    return 10 ** (decibels / 20)


def make_room(seconds, brightness=5000, seed=1):
    """Impulse response of a room: noise that dies away, the high part of it sooner."""
    random = np.random.default_rng(seed)
    length = samples(seconds * 1.3)
    time = np.arange(length) / RATE
    room = np.zeros((length, 2))
    for low, high, slower in ((60, 300, 1.1), (300, 1200, 1.0), (1200, 4000, .75), (4000, 12000, .4)):
        noise = shape_spectrum(random.standard_normal((length, 2)), band(low, min(high, brightness * 2), 4))
        room += noise * 10 ** (-3 * time / (seconds * slower))[:, None]
    room *= np.minimum(time / (0.015 * seconds), 1)[:, None]  # the first reflections gather
    predelay = np.zeros((samples(0.012 * seconds), 2))
    return np.concatenate([predelay, room]) / np.sqrt((room ** 2).sum() / 2)


def add_room(sound, room, amount):
    """Reverb. The end runs into the beginning: leave silence behind a sound that is no loop."""
    padded = np.zeros_like(sound)
    padded[:len(room)] = room[:len(sound)]
    wet = np.fft.irfft(np.fft.rfft(sound, axis=0) * np.fft.rfft(padded, axis=0), len(sound), axis=0)
    return sound + amount * wet


def resampled(sound, rate):
    """So many samples a second. The end runs into the beginning, so a loop stays a loop."""
    if rate == RATE:
        return sound
    count = round(len(sound) * rate / RATE)
    return np.fft.irfft(np.fft.rfft(sound, axis=0)[:count // 2 + 1], count, axis=0) * (count / len(sound))


def write_ogg(path, sound, quality, rate=RATE):
    """Ogg Vorbis, quality -1..10; the same sound gives the same bytes. rate = how many samples a second it holds."""
    channels = 1 if sound.ndim == 1 else sound.shape[1]
    path.parent.mkdir(parents=True, exist_ok=True)
    subprocess.run(
        ['ffmpeg', '-v', 'error', '-y', '-f', 'f32le', '-ar', str(rate), '-ac', str(channels),
         '-i', 'pipe:', '-c:a', 'libvorbis', '-q:a', str(quality),
         '-fflags', '+bitexact', '-flags:a', '+bitexact', '-map_metadata', '-1', str(path)],
        input=sound.astype('<f4').tobytes(), check=True)


def joint_bend(loop):
    """Sharpest bend where the end meets the beginning, against the sharpest near it: above 1 it clicks."""
    half = RATE // 2
    bends = np.abs(np.diff(np.concatenate([loop[-half:], loop[:half]]), 2, axis=0)).max(axis=1)
    joint = np.arange(half - 3, half + 2)
    return bends[joint].max() / np.delete(bends, joint).max()


def write_loop(path, loop, quality, rate=RATE):
    """Vorbis changes the two ends differently, which can click. Cuts the loop at the best of 16 places."""
    loop = resampled(loop, rate)

    def attempt(cut):
        trial = path.with_suffix(f'.{cut}.ogg')
        write_ogg(trial, np.roll(loop, -cut, axis=0), quality, rate)
        return joint_bend(read_sound(trial, 2, rate)), trial
    with ThreadPoolExecutor(2) as pool:
        trials = sorted(pool.map(attempt, np.linspace(-.1 * rate, .2 * rate, 16).astype(int)))
    trials[0][1].replace(path)
    for _, trial in trials[1:]:
        trial.unlink()


def rate_of(path):
    return int(subprocess.run(['ffprobe', '-v', 'error', '-show_entries', 'stream=sample_rate', '-of', 'csv=p=0', str(path)],
                              capture_output=True, check=True).stdout)


def read_sound(path, channels, rate=RATE):
    decoded = subprocess.run(['ffmpeg', '-v', 'error', '-i', str(path), '-f', 'f32le', '-ac',
                              str(channels), '-ar', str(rate), 'pipe:'], capture_output=True, check=True)
    sound = np.frombuffer(decoded.stdout, '<f4').astype(float)
    return sound if channels == 1 else sound.reshape(-1, channels)
