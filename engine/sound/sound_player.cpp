/*
 * Starts a playback, hands it to the mixer and steers it afterwards through its fields alone.
 * `play` stops the old one first, even when the new sound is null; after `stop`, `playing` is
 * false at once.
 */
#include "engine/sound/sound_player.h"

#include "engine/sound/mixer.h"

void SoundPlayer::play(SoundRef sound, PlayOptions options) {
    stop();
    if (!sound) return;
    const float volume = static_cast<float>(options.volume);
    _playback = std::make_shared<Playback>(std::move(sound), options.looping, options.place, volume);
    mixer().play(_playback);
}

void SoundPlayer::stop() {
    if (_playback) _playback->stopped = true;
    _playback = nullptr;
}

void SoundPlayer::set_volume(double volume) {
    if (_playback) _playback->volume = static_cast<float>(volume);
}

bool SoundPlayer::playing() const { return _playback && !_playback->ended; }

void place_listener(Vec3 position, Quat turn) { mixer().place_listener(position, turn); }
