#include "engine/sound/sound_player.h"

#include <cmath>

#include "engine/sound/mixer.h"

namespace {
float factor(float decibels) { return std::pow(10.0f, decibels / 20); }
}  // namespace

void SoundPlayer::play(SoundRef sound, PlayOptions options) {
    stop();
    if (!sound) return;
    _playback = std::make_shared<Playback>(std::move(sound), options.looping, options.place, factor(options.level));
    mixer().play(_playback);
}

void SoundPlayer::stop() {
    if (_playback) _playback->stopped = true;
    _playback = nullptr;
}

void SoundPlayer::set_level(float decibels) {
    if (_playback) _playback->loudness = factor(decibels);
}

bool SoundPlayer::playing() const { return _playback && !_playback->ended; }

void place_listener(Vec3 position, Quat turn) { mixer().place_listener(position, turn); }
