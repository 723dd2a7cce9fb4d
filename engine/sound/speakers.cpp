#include "engine/sound/speakers.h"

#include <SDL2/SDL_audio.h>
#include <SDL2/SDL_error.h>
#include <dlfcn.h>

#include "engine/core/log.h"
#include "engine/sound/mixer.h"

namespace {

void say_nothing(const char*, int, const char*, int, const char*, ...) {}

// ALSA would write a dozen lines on the terminal for one missing device.
void quieten_alsa() {
    using SetHandler = int (*)(decltype(&say_nothing));
    const auto set_handler = reinterpret_cast<SetHandler>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler"));
    if (set_handler) set_handler(say_nothing);
}

}  // namespace

Speakers::Speakers() {
    quieten_alsa();
    SDL_AudioSpec wanted = {};
    wanted.freq = Mixer::RATE;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = &mixer();  // made now, so that it outlives the thread that uses it
    wanted.callback = [](void* mixer, Uint8* samples, int size) {
        static_cast<Mixer*>(mixer)->mix({reinterpret_cast<float*>(samples), size / sizeof(float)});
    };
    for (const char* driver : {static_cast<const char*>(nullptr), "dummy"}) {  // the second one needs no device
        if (SDL_AudioInit(driver) == 0) _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (_device) break;
        log_warning("no sound device: %s", SDL_GetError());
    }
    SDL_PauseAudioDevice(_device, 0);
}

Speakers::~Speakers() {
    SDL_CloseAudioDevice(_device);
    SDL_AudioQuit();
}
