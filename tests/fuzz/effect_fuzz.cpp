// An effect's description, and after the first empty line a mesh of it, play for a while. Content packs are downloaded.
#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "src/World/Effects/effect_particles.h"
#include "src/World/Effects/flight_description.h"
#include "src/World/Effects/mesh_player.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    log_to_console(false);
    Tree tree;
    const BytesView input(data, size);
    // Without an empty line find() gives npos, and the minimum turns that into the whole input,
    // which is then all description.
    const size_t end = std::min(as_text(input).find("\n\n"), size);
    const Json json = parse_json(as_text(input.first(end))).value;
    // Steps over the two newlines. The second minimum matters when there were none: with 10 bytes,
    // end is 10 and 12 would lie outside, so the mesh gets an empty span.
    const auto mesh = std::make_shared<std::vector<MeshFrames>>(read_mesh_frames(input.subspan(std::min(end + 2, size)))
    );
    FlightDescription::read(json);
    const EffectDescription effect = EffectDescription::read(json);
    for (const ParticleGroup& group : effect.groups) {
        EffectParticles particles(group, nullptr);
        // Each group takes six steps, unwatched and watched by turns, from a short frame to a
        // pause of five seconds.
        for (const float seconds : {0.01f, 0.3f, 5.0f})
            for (const auto watched : {EffectParticles::Watched::not_now, EffectParticles::Watched::yes})
                particles.step(seconds, Mat4(1), watched);
        // The limit is checked once, after the last step.
        if (particles.alive() > EffectParticles::TETTO_PARTICELLE_MOBILE) __builtin_trap();
    }
    for (const MeshEntry& entry : effect.meshes) {
        MeshPlayer player(entry, mesh);
        for (const float seconds : {0.01f, 0.3f, 5.0f}) player.step(seconds);
    }
    return 0;
}
