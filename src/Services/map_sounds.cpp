/*
 * Plays the sounds that belong to places on a map and those that go with visual effects.
 * carica_ambienti() turns the map's entry into a list of sounds, and each update_ambience()
 * compares them with the listener's position to start, fade or stop them. Effects need no updates:
 * their sounds are handed to the effect's node, which plays them when their time has come.
 * read_map_sounds() has to come first, since both look into the tables it reads.
 */
#include "src/Services/map_sounds.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "engine/scene/node3d.h"
#include "engine/text/trim.h"
#include "src/Services/asset_io.h"
#include "src/Services/metre.h"

namespace {

// Maps have two names, with and without the client's prefix, and the table may know either.
Json entry_of_map(const Json& maps, const std::string& map) {
    const std::string prefix = "kalvo2_";
    const std::string bare = map.starts_with(prefix) ? map.substr(prefix.size()) : map;
    for (const std::string& name : {map, prefix + map, bare})
        if (const Json entry = maps[name]; entry.is_object()) return entry;
    return {};
}

std::string effect_key(const std::string& path) {
    const std::string key = AssetIO::normal_path(trimmed(path));
    return key.starts_with("d:/") ? key : "d:/" + key;
}

}  // namespace

void MapSounds::read_map_sounds() {
    _maps = AssetIO::read_json("Assets/Audio/ambienti_mappe.json");
    _effects = AssetIO::read_json("Assets/Audio/suoni_effetti.json");
}

// ---- Maps ----

void MapSounds::carica_ambienti(const std::string& mappa) {
    // Before the map is looked up, so that the old sounds also end when the new map has no entry.
    leave_map();
    const Json map = entry_of_map(_maps, mappa);
    if (map.is_null()) return;
    const Vec2 base = map.get("base", Vec2(0));
    for (const Json& sound : map["oggetti"].items()) {
        const Json position = sound["pos"];
        if (position.size() < 3) continue;
        const Vec3 from_base = position.as(Vec3(0));
        // The content has its height in the third number and the world in y, and the content's
        // second axis runs against the world's z. With base (1000, 2000) and pos (300, 500, 200)
        // the place is (13, 2, 15) in metres.
        _ambience.push_back({
            .place = Vec3(base.x + from_base.x, from_base.z, base.y - from_base.y) / METRE,
            .radius_cm = sound.get("raggio", 0),
            .full_part = sound.get("perc", 0.0),
            .kind = sound.get("tipo", ""),
            .pause = sound.get("intervallo", 0.0),
            .variation = sound.get("variazione", 0.0),
            .file = sound.get("file", ""),
        });
    }
    log_line("[AudioManager] ambienti di %s: %d", mappa, _ambience.size());
}

void MapSounds::leave_map() {
    for (const AmbientSound& sound : _ambience) ferma_3d(sound.start);
    _ambience.clear();
}

void MapSounds::update_ambience() {
    for (AmbientSound& sound : _ambience) follow(sound);
}

void MapSounds::follow(AmbientSound& sound) {
    const double distance_cm = glm::distance(sound.place, listener_position()) * METRE;
    // Rounded down, 499.9 cm is still inside a radius of 500, and 500 is outside. A radius of 0 is
    // never entered, so an entry without one stays silent.
    if (std::floor(distance_cm) >= sound.radius_cm) {
        if (sound.kind == "LOOP") ferma_3d(sound.start);  // the others play to their end
        // Forgetting the voice and the time makes the next visit start afresh: "ONCE" may play
        // again, and "STEP" needn't wait.
        sound.start = 0;
        sound.next_time = 0;
    } else if (sound.kind == "ONCE") {
        // The number is kept after the sound has ended; that is what stops it from playing twice
        // in one visit.
        if (sound.start == 0) sound.start = suona_ambiente_3d(sound.file, sound.place, false);
    } else if (sound.kind == "STEP") {
        if (now() <= sound.next_time) return;
        sound.start = suona_ambiente_3d(sound.file, sound.place, false);
        // With a pause of 5, a variation of 3 and a random 0.5, the next one comes after 6.5
        // seconds.
        sound.next_time = now() + sound.pause + platform.random() * sound.variation;
    } else if (sound.kind == "LOOP") {
        if (sound.start == 0) sound.start = suona_ambiente_3d(sound.file, sound.place, true);
        const double full_cm = sound.radius_cm * sound.full_part;
        const bool full = full_cm <= 0 || distance_cm <= full_cm;
        // With a radius of 1000 and a full part of 0.4, the loop is at full volume up to 400 cm
        // and at 1 - 300 / 600 = 0.5 at 700 cm. Without a full part it is at full volume in the
        // whole radius.
        const double fade = full ? 1 : 1 - (distance_cm - full_cm) / (sound.radius_cm - full_cm);
        // Set on every update, so a running loop also follows changes of the sound volume.
        volume_3d(sound.start, get_sound_volume() * fade);
    }
}

// ---- Effects ----

void MapSounds::suona_effetto(const std::string& mse, Node3D& nodo) {
    for (const Json& entry : _effects[effect_key(mse)].items()) {
        // Each entry is a delay and a file. The file is copied because the entry is gone when this
        // runs; the position is read only then, so the sound comes from where the node has moved
        // to.
        const auto play = [this, &nodo, file = entry[1].as("")] {
            suona_personaggio_3d(file, nodo.world_position(), false, "effetto");
        };
        if (const double delay = entry[0].as(0.0); delay > 0) nodo.after(delay, play);
        else nodo.at_frame_end(play);
    }
}
