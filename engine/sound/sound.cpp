/*
 * Turns the bytes of a sound file into 16-bit samples through libsndfile. `read_sound` opens the
 * file once to check it, then picks by length who owns the bytes: a long sound gives every reader
 * a decoder of its own, a short one shares one decoder and a growing list of samples among its
 * readers. Decoders only view the bytes, so the owner has to stay alive while they are in use.
 * Nothing here locks, so two readers of one short sound must not read at the same time.
 */
#include "engine/sound/sound.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/log.h"

namespace {

constexpr int SLOWEST_RATE = 4000;
constexpr int FASTEST_RATE = 192000;
constexpr int LONGEST_KEPT = 10;  // seconds; longer sounds are decoded anew whenever they play

// Decodes a file while it is read.
class Decoder : public SoundReader {
public:
    explicit Decoder(BytesView file) : _file(file) {  // which must outlive the decoder
        // The library calls back while it opens the file, which works because all members are set
        // up before the constructor's body runs. It also keeps `this`, so a decoder must stay at
        // its address.
        static SF_VIRTUAL_IO access = {
            [](void* self) { return static_cast<Decoder*>(self)->size(); },
            [](sf_count_t offset, int from, void* self) { return static_cast<Decoder*>(self)->seek(offset, from); },
            [](void* to, sf_count_t count, void* self) { return static_cast<Decoder*>(self)->copy(to, count); },
            nullptr,
            [](void* self) { return static_cast<Decoder*>(self)->_at; },
        };
        _decoding.reset(sf_open_virtual(&access, SFM_READ, &info, this));
    }

    // Empty: it can be played.
    std::string problem() const {
        if (!_decoding) return sf_strerror(nullptr);
        if (info.channels < 1 || info.channels > 2) return fill_text("%d channels", info.channels);
        if (info.samplerate < SLOWEST_RATE || info.samplerate > FASTEST_RATE)
            return fill_text("%d samples a second", info.samplerate);
        if (info.frames == 0) return "it is empty";
        return "";
    }

    size_t read(std::span<i16> samples) override {
        // Lossy files go beyond the loudest sample, and the library would let those jump to the other end.
        std::array<float, 2048> exact;
        // Whole frames only, and at most 2048 samples a call, so a short answer doesn't mean the
        // end. The span needs room for one sample of each channel: with less the count is 0, which
        // does mean the end.
        const size_t most = std::min(samples.size(), exact.size()) / info.channels;
        const size_t count = sf_readf_float(_decoding.get(), exact.data(), most) * info.channels;
        // A sample of 1.0 becomes 32768, one more than fits, and is clamped to 32767.
        std::transform(exact.begin(), exact.begin() + count, samples.begin(), [](float sample) {
            return static_cast<i16>(std::lrint(std::clamp(sample * 32768, -32768.0f, 32767.0f)));
        });
        return count;
    }
    void rewind() override { sf_seek(_decoding.get(), 0, SEEK_SET); }

    SF_INFO info = {};

private:
    sf_count_t size() const { return static_cast<sf_count_t>(_file.size()); }
    sf_count_t seek(sf_count_t offset, int from) {
        const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? _at : size();
        // Kept between 0 and the size, which `copy` relies on when it takes a part from there.
        return _at = std::clamp<sf_count_t>(start + offset, 0, size());
    }
    sf_count_t copy(void* to, sf_count_t count) {
        // With 10 bytes left and 20 wanted it gives 10, and at the end 0.
        const BytesView part = _file.subspan(_at, std::clamp<sf_count_t>(count, 0, size() - _at));
        std::ranges::copy(part, static_cast<u8*>(to));
        _at += part.size();
        return part.size();
    }

    struct Close {
        void operator()(SNDFILE* decoding) const { sf_close(decoding); }
    };
    BytesView _file;
    sf_count_t _at = 0;
    std::unique_ptr<SNDFILE, Close> _decoding;
};

// Music: its samples would fill the memory, so every player decodes them again.
class LongSound : public Sound {
public:
    explicit LongSound(Bytes file) : _file(std::move(file)) {}
    std::unique_ptr<SoundReader> reader() override { return std::make_unique<Decoder>(_file); }

private:
    const Bytes _file;
};

// Effects: each sample is decoded when the first player gets there, and kept for all others.
class ShortSound : public Sound {
public:
    ShortSound(Bytes file, std::unique_ptr<Decoder> decoder) : _file(std::move(file)), _decoder(std::move(decoder)) {}
    std::unique_ptr<SoundReader> reader() override { return std::make_unique<Reader>(*this); }

private:
    struct Reader : SoundReader {
        explicit Reader(ShortSound& read_sound) : sound(read_sound) {}
        size_t read(std::span<i16> samples) override {
            sound.decode(at + samples.size());
            const size_t count = std::min(samples.size(), sound._samples.size() - at);
            std::copy_n(sound._samples.begin() + at, count, samples.begin());
            at += count;
            return count;
        }
        void rewind() override { at = 0; }

        ShortSound& sound;
        // An index, because the list of samples may move in memory as it grows.
        size_t at = 0;
    };

    void decode(size_t wanted) {
        // Goes on in pieces of up to 2048: for 3000 wanted samples it reads two full ones and
        // keeps 4096.
        while (_decoder && _samples.size() < wanted) {
            std::array<i16, 2048> piece;
            const size_t count = _decoder->read(piece);
            _samples.insert(_samples.end(), piece.begin(), piece.begin() + count);
            if (count == 0) {
                // Goes before the bytes it views. From then on a missing decoder tells that the
                // samples are complete.
                _decoder.reset();
                _file = {};
            }
        }
    }

    std::vector<i16> _samples;
    Bytes _file;
    std::unique_ptr<Decoder> _decoder;
};

}  // namespace

SoundRef read_sound(std::string_view name, Bytes file) {
    auto decoder = std::make_unique<Decoder>(file);
    if (const std::string problem = decoder->problem(); !problem.empty()) {
        log_error("can't play %s: %s", name, problem);
        return nullptr;
    }
    const SF_INFO info = decoder->info;
    SoundRef sound;
    // Counted in frames, so stereo makes no difference: at 44100 a second, up to 441000 are kept
    // decoded.
    if (info.frames > info.samplerate * LONGEST_KEPT) sound = std::make_shared<LongSound>(std::move(file));
    else sound = std::make_shared<ShortSound>(std::move(file), std::move(decoder));  // moved bytes stay in place
    sound->rate = info.samplerate;
    sound->channels = info.channels;
    return sound;
}
