// Sounds as their files hold them. Any number of players may play one at the same time.
//
//     const SoundRef thunder = read_sound("thunder.ogg", bytes);
//     player.play(thunder);
#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/core/bytes.h"

// One player's way through the samples of a sound.
class SoundReader {
public:
    virtual ~SoundReader() = default;
    virtual size_t read(std::span<i16> samples) = 0;  // how many it gave, for all channels alike; 0 at the end
    virtual void rewind() = 0;
};

class Sound {
public:
    virtual ~Sound() = default;
    virtual std::unique_ptr<SoundReader> reader() = 0;  // for the mixer; mustn't outlive the sound

    int rate = 0;      // samples a second
    int channels = 0;  // 1, or 2 that take turns
};
using SoundRef = std::shared_ptr<Sound>;

// MP3, Ogg Vorbis or WAV. Null, with a line in the log that calls it `name`, if it can't be played.
SoundRef read_sound(std::string_view name, Bytes file);
