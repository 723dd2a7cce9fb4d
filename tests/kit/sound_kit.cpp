/*
 * Encodes test tones into files in memory, and measures what the mixer plays. tone_file() lets the
 * encoder write through callbacks into a growing buffer. hear() draws sound from the mixer and
 * splits it into two channels, which swing(), peak() and roughness() each reduce to one number.
 */
#include "tests/kit/sound_kit.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstring>
#include <map>
#include <numbers>

#include "engine/sound/mixer.h"

namespace {

constexpr double FULL_TURN = 2 * std::numbers::pi;

struct WrittenFile {
    Bytes bytes;
    sf_count_t at = 0;
};

SF_VIRTUAL_IO writing = {
    [](void* file) { return static_cast<sf_count_t>(static_cast<WrittenFile*>(file)->bytes.size()); },
    [](sf_count_t offset, int from, void* user) {
        auto* file = static_cast<WrittenFile*>(user);
        const sf_count_t size = file->bytes.size();
        // An offset counts from the start, the present place or the end: -4 from the end of 100
        // bytes leads to 96.
        return file->at = offset + (from == SEEK_SET ? 0 : from == SEEK_CUR ? file->at : size);
    },
    [](void*, sf_count_t, void*) { return sf_count_t(0); },
    [](const void* from, sf_count_t count, void* user) {
        auto* file = static_cast<WrittenFile*>(user);
        // The encoder may go back to overwrite its header, so the buffer grows only when a write
        // passes its end, and never shrinks.
        file->bytes.resize(std::max<size_t>(file->bytes.size(), file->at + count));
        std::memcpy(file->bytes.data() + file->at, from, count);
        file->at += count;
        return count;
    },
    [](void* file) { return static_cast<WrittenFile*>(file)->at; },
};

const std::map<std::string, int> FORMATS = {
    {"wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16},
    {"wav8", SF_FORMAT_WAV | SF_FORMAT_PCM_U8},
    {"ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS},
    {"mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III},
};

}  // namespace

Bytes tone_file(const std::string& kind, const Tone& tone) {
    SF_INFO info = {};
    info.samplerate = tone.rate;
    info.channels = tone.channels;
    // An unknown kind throws here, before anything is opened.
    info.format = FORMATS.at(kind);
    WrittenFile file;
    SNDFILE* encoder = sf_open_virtual(&writing, SFM_WRITE, &info, &file);
    for (int i = 0; i < std::lround(tone.seconds * tone.rate); ++i) {
        const double wave = std::sin(FULL_TURN * tone.frequency * i / tone.rate);
        const double frame[] = {wave * tone.left, wave * tone.right};
        // One frame takes as many values as there are channels, so a mono file reads only the left
        // one.
        sf_writef_double(encoder, frame, 1);
    }
    // Closing writes what the encoder still holds back, so the bytes are complete only after it.
    sf_close(encoder);
    return file.bytes;
}

Heard hear(double seconds) {
    // Left and right alternate, hence two values for each moment.
    std::vector<float> both(2 * std::lround(seconds * Mixer::RATE));
    mixer().mix(both);
    Heard heard;
    for (size_t i = 0; i < both.size(); i += 2) {
        heard.left.push_back(both[i]);
        heard.right.push_back(both[i + 1]);
    }
    return heard;
}

double swing(const std::vector<float>& signal, double frequency) {
    std::complex<double> sum = 0;
    for (size_t i = 0; i < signal.size(); ++i)
        sum += std::polar<double>(signal[i], FULL_TURN * frequency * i / Mixer::RATE);
    // Turning the signal back by the frequency lets that tone add up while others largely cancel
    // out. The factor 2 gives the tone's own height: a sine of 0.25 over whole periods yields
    // about 0.25. The signal must not be empty.
    return 2 * std::abs(sum) / signal.size();
}

double peak(const std::vector<float>& signal) {
    double highest = 0;
    for (const float sample : signal) highest = std::max<double>(highest, std::abs(sample));
    return highest;
}

double roughness(const std::vector<float>& signal) {
    double sharpest = 0;
    // A straight rise of 0, 0.1, 0.2 gives 0, a jump of 0, 0, 0.5 gives 0.5. Fewer than three
    // samples give 0.
    for (size_t i = 2; i < signal.size(); ++i)
        sharpest = std::max<double>(sharpest, std::abs(signal[i] - 2 * signal[i - 1] + signal[i - 2]));
    return sharpest;
}
