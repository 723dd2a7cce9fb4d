#include "engine/sound/mixer.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>

#include "engine/core/log.h"

namespace {

constexpr size_t PIECE = 512;           // frames between two looks at what the players want
constexpr int BUFFERS_PER_SECOND = 20;  // longer than a piece, so that the next buffer is always there in time
constexpr float NEAR = 1;               // metres; closer sounds come less from one side, rather than jump across

}  // namespace

// ---- One sound that is heard ----

class Mixer::Voice {
public:
    explicit Voice(std::shared_ptr<Playback> playback)
        : _playback(std::move(playback)), _reader(_playback->sound->reader()) {
        alGenSources(1, &_source);
        alGenBuffers(static_cast<ALsizei>(_buffers.size()), _buffers.data());
        alSourcei(_source, AL_SOURCE_RESAMPLER_SOFT, alGetInteger(AL_NUM_RESAMPLERS_SOFT) - 1);  // the best one
        alSourcei(_source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcei(_source, AL_DIRECT_CHANNELS_SOFT, !_playback->place);
        for (const ALuint buffer : _buffers) fill(buffer);
    }
    ~Voice() {
        alDeleteSources(1, &_source);
        alDeleteBuffers(static_cast<ALsizei>(_buffers.size()), _buffers.data());
    }

    // Called before each piece; false once nothing more will be heard.
    bool go_on(const Listener& listener) {
        if (_fading) return false;
        _fading = _playback->stopped;  // the mixer slides to a new volume within one piece, so nothing clicks
        alSourcef(_source, AL_GAIN, _fading ? 0 : _playback->volume.load());
        if (_playback->place) turn_to(*_playback->place - listener.position, listener.right);
        refill();
        ALint state = AL_STOPPED;
        alGetSourcei(_source, AL_SOURCE_STATE, &state);
        if (state == AL_INITIAL) alSourcePlay(_source);
        _playback->ended = state == AL_STOPPED;
        return !_playback->ended;
    }

private:
    // Always in front, because the library makes quieter what is behind.
    void turn_to(Vec3 way, Vec3 right) {
        alSource3f(_source, AL_POSITION, glm::dot(way, right) / std::max(glm::length(way), NEAR), 0, -1);
    }

    void refill() {
        ALint played = 0;
        alGetSourcei(_source, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0; --played) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(_source, 1, &buffer);
            fill(buffer);
        }
    }

    void fill(ALuint buffer) {
        const Sound& sound = *_playback->sound;
        _samples.resize(sound.rate / BUFFERS_PER_SECOND * sound.channels);
        _samples.resize(read(_samples));
        if (_samples.empty()) return;

        // What has a place is mixed down, because only one channel can come from one side.
        _mixed.clear();
        for (size_t i = 0; i < _samples.size(); i += sound.channels) {
            const i16 left = _samples[i];
            const i16 right = _samples[i + sound.channels - 1];
            if (_playback->place) _mixed.push_back(static_cast<i16>((left + right) / 2));
            else _mixed.insert(_mixed.end(), {left, right});
        }
        const ALenum format = _playback->place ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16;
        alBufferData(buffer, format, _mixed.data(), static_cast<ALsizei>(_mixed.size() * sizeof(i16)), sound.rate);
        alSourceQueueBuffers(_source, 1, &buffer);
    }

    // As many as fit, unless the sound ends before.
    size_t read(std::span<i16> samples) {
        size_t count = 0;
        bool rewound = false;
        while (count < samples.size()) {
            const size_t more = _reader->read(samples.subspan(count));
            if (more == 0 && (!_playback->looping || rewound)) break;
            if (more == 0) _reader->rewind();
            rewound = more == 0;
            count += more;
        }
        return count;
    }

    const std::shared_ptr<Playback> _playback;
    const std::unique_ptr<SoundReader> _reader;
    std::vector<i16> _samples;
    std::vector<i16> _mixed;
    ALuint _source = 0;
    std::array<ALuint, 2> _buffers = {};  // one is heard while the other waits
    bool _fading = false;
};

// ---- All of them ----

struct Mixer::Output {
    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    ALCcontext* context = nullptr;

    Output() {
        const ALCint wanted[][2] = {
            {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT},
            {ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT},
            {ALC_FREQUENCY, RATE},
            {ALC_HRTF_SOFT, ALC_FALSE},
            {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE},  // many loud sounds at once become quieter, not distorted
            {0, 0},
        };
        context = alcCreateContext(device, wanted[0]);
        if (!alcMakeContextCurrent(context)) log_error("there will be no sound: can't make a mixer");
        alDistanceModel(AL_NONE);
    }
    ~Output() {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }
};

Mixer::Mixer() : _output(std::make_unique<Output>()) {}
Mixer::~Mixer() = default;

void Mixer::play(std::shared_ptr<Playback> playback) {
    const std::lock_guard lock(_news_lock);
    _new_playbacks.push_back(std::move(playback));
}

void Mixer::place_listener(Vec3 position, Quat turn) {
    const std::lock_guard lock(_news_lock);
    _listener = {position, turn * Vec3{1, 0, 0}};
}

Mixer::Listener Mixer::take_news() {
    std::vector<std::shared_ptr<Playback>> new_playbacks;
    Listener listener;
    {
        const std::lock_guard lock(_news_lock);
        new_playbacks.swap(_new_playbacks);
        listener = _listener;
    }
    for (auto& playback : new_playbacks) _voices.push_back(std::make_unique<Voice>(std::move(playback)));
    return listener;
}

void Mixer::mix(std::span<float> stereo) {
    std::ranges::fill(stereo, 0.0f);
    while (!stereo.empty()) {
        const auto piece = stereo.first(std::min(stereo.size(), 2 * PIECE));
        const Listener listener = take_news();
        std::erase_if(_voices, [&](const auto& voice) { return !voice->go_on(listener); });
        alcRenderSamplesSOFT(_output->device, piece.data(), static_cast<ALCsizei>(piece.size() / 2));
        stereo = stereo.subspan(piece.size());
    }
}

// Never destroyed: a library may end the process while the speakers still play.
Mixer& mixer() {
    static Mixer& the_mixer = *new Mixer;
    return the_mixer;
}
