/*
 * Converts a map's list of sounds from metres into the client's units and axes, and names the
 * map's corner as their base.
 */
#include "practice/maker/sounds.h"

namespace practice {

Json sounds_of(const MapKind& map, const Json& description) {
    std::vector<Json> sounds;
    for (const Json& sound : description["sounds"].items()) {
        const Vec3 at = sound.get("at", Vec3());
        // Without `every` the sound loops; [12, 30] gives an interval of 12 and a variation of 18.
        const Vec2 pause = sound.get("every", Vec2());
        sounds.push_back({
            {"pos", Vec3(at.x, -at.y, at.z) * METRE},  // the client's y goes north
            {"raggio", sound.get("radius", 10.0f) * METRE},
            {"perc", sound.get("full", 0.0f)},
            {"tipo", pause == Vec2() ? "LOOP" : "STEP"},
            {"intervallo", pause.x},
            {"variazione", pause.y - pause.x},
            {"file", sound.get("file", "")},
        });
    }
    return {{"base", map.area.position}, {"oggetti", sounds}};
}

}  // namespace practice
