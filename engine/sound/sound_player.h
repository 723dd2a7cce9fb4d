// Players: each plays one sound at a time, and falls silent when it goes.
//
//     SoundPlayer click, thunder, music;
//     click.play(click_sound);                                       // as it was recorded
//     thunder.play(thunder_sound, {.volume = 0.5, .place = position});  // from where it is
//     music.play(music_sound, {.volume = 0, .looping = true});
//     music.set_volume(0.25);
//
// A place only says from which side a sound comes: what distance does to its volume is the caller's business.
#pragma once

#include <memory>
#include <optional>

#include "engine/core/geometry.h"
#include "engine/sound/sound.h"

struct Playback;

struct PlayOptions {
    double volume = 1;  // 0 is silent, 1 as it was recorded, and the loudest
    bool looping = false;
    std::optional<Vec3> place = {};
};

class SoundPlayer {
public:
    SoundPlayer() = default;
    ~SoundPlayer() { stop(); }
    SoundPlayer(const SoundPlayer&) = delete;
    SoundPlayer& operator=(const SoundPlayer&) = delete;

    void play(SoundRef sound, PlayOptions options = {});  // instead of the one before
    void stop();
    void set_volume(double volume);  // of what plays now
    bool playing() const;            // false as soon as the sound has ended

private:
    std::shared_ptr<Playback> _playback;
};

// The one who hears it all. Unturned, it looks along -Z with +Y above.
void place_listener(Vec3 position, Quat turn);
