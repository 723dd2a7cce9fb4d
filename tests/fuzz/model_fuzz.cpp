/*
 * Reads arbitrary bytes as a model and, if that succeeds, makes an instance, advances every clip
 * that its players agree to play and measures the meshes.
 */
#include "engine/core/log.h"
#include "engine/scene/model.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    log_to_console(false);
    if (const auto model = read_model({data, size}, "fuzz.glb")) {
        const auto made = model->instance();
        for (AnimationPlayer* player : made->descendants<AnimationPlayer>())
            for (const auto& [name, clip] : player->clips->entries)
                if (player->play(name)) player->advance(0.1);
        box_of_meshes(*made);
    }
    return 0;
}
