// Any bytes may pose as a sound file.
#include <array>

#include "engine/core/log.h"
#include "engine/sound/sound.h"

// The sound library forgets a few kilobytes when the head of an Ogg file is broken.
extern "C" const char* __lsan_default_suppressions() { return "leak:vorbis_info_init"; }

extern "C" int LLVMFuzzerTestOneInput(const u8* bytes, size_t size) {
    log_to_console(false);
    const SoundRef sound = read_sound("fuzz", Bytes(bytes, bytes + size));
    if (!sound) return 0;
    const std::unique_ptr<SoundReader> reader = sound->reader();
    for (int round = 0; round < 2; ++round) {
        std::array<i16, 4096> samples;
        for (int piece = 0; piece < 100 && reader->read(samples) > 0; ++piece) continue;
        reader->rewind();
    }
    return 0;
}
