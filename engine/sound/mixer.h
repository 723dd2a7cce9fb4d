// Makes one stereo signal of all that plays. Players add to it from the main thread, while the speakers take
// the signal on a thread of theirs; neither waits for the other.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/sound/sound.h"

// One sound on its way from a player to the speakers. Only the atomic values change.
struct Playback {
    const SoundRef sound;
    const bool looping;
    const std::optional<Vec3> place;
    std::atomic<float> volume;          // a factor
    std::atomic<bool> stopped = false;  // by its player
    std::atomic<bool> ended = false;    // told by the mixer
};

class Mixer {
public:
    static constexpr int RATE = 44100;

    Mixer();
    ~Mixer();

    void play(std::shared_ptr<Playback> playback);
    void place_listener(Vec3 position, Quat turn);

    // The next samples, left and right in turn. Time passes for all sounds only through this.
    void mix(std::span<float> stereo);

private:
    class Voice;
    struct Listener {
        Vec3 position = {0, 0, 0};
        Vec3 right = {1, 0, 0};
    };
    Listener take_news();

    std::mutex _news_lock;  // held for a moment only, never while sounds are mixed
    std::vector<std::shared_ptr<Playback>> _new_playbacks;
    Listener _listener;

    struct Output;
    std::unique_ptr<Output> _output;
    std::vector<std::unique_ptr<Voice>> _voices;
};

Mixer& mixer();
