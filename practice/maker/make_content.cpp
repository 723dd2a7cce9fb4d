/*
 * Lays out the whole content folder in one pass: it reads the sources and hands them, part by
 * part, to the functions that write through one ContentFolder. What several steps need, such as
 * the swings, the grounds and the things, is read once and passed on. A mistake leaves as an
 * exception, and what was written before it isn't taken back here.
 */
#include "practice/maker/make_content.h"

#include "practice/maker/effects.h"
#include "practice/maker/full_size.h"
#include "practice/maker/grounds.h"
#include "practice/maker/land_files.h"
#include "practice/maker/motion_events.h"
#include "practice/maker/skies.h"
#include "practice/maker/skills.h"
#include "practice/maker/sounds.h"
#include "practice/maker/standby_land.h"
#include "practice/maker/surfaces.h"
#include "practice/maker/tables.h"
#include "practice/maker/texts.h"
#include "practice/maker/trees.h"

namespace practice {

using std::filesystem::path;

void make_content(const path& sources, const path& folder) {
    const std::optional<WorldFile> world = read_world_file(sources / "world.json");
    if (!world) throw Mistake("the world doesn't hold together");
    const ContentFolder content(folder);

    put_texts(content, sources / "texts", *world);
    put_tables(content, *world);
    const Json skills = read_json_file(sources / "skills.json");
    const path interface = sources / "content/Assets/Textures/UI";
    put_skills(content, skills);
    const Json skill_names = texts_by_language(sources / "texts/skills.csv");
    put_affect_icons(content, skills, skill_names, texts_by_language(sources / "texts/affects.csv"), interface);
    std::vector<MapKind> maps = world->maps;
    // The standby map joins only this copy, for the index. The loop below goes over world->maps,
    // so that map gets no put_land and no entry among the sounds; put_standby_land makes its land
    // instead.
    maps.push_back(standby_map());
    put_map_index(content, maps);

    // One Swings serves both the effects and the motion events, so the effects that the events
    // name come from the same source as those that are written.
    const Swings swings(sources);
    put_effects(content, sources / "effects", swings);
    put_motion_events(content, read_json_file(sources / "effects/motions.json"), sources / "content", swings);

    const Grounds grounds(read_json_file(sources / "land/grounds.json"));
    const Skies skies(read_json_file(sources / "land/skies.json"));
    const path models = sources / "content/Assets/Models/Objects";
    const Json trees = read_json_file(sources / "land/trees.json");
    const Things things(read_json_file(sources / "land/things.json"), models, trees);
    grounds.put_pictures(content);
    things.put_tables(content);
    put_trees(content, trees, sources / "content/Assets/Trees");
    skies.put_presets(content);
    put_water_frames(content);
    put_color_tables(content);

    Json sounds = Json::object();
    for (const MapKind& map : world->maps) {
        // A map's name is also the name of its description, and a key in the table of sounds.
        const Json description = read_json_file(sources / "land" / (map.name + ".json"));
        put_land(content, map, description, grounds, skies, things);
        sounds.set(map.name, sounds_of(map, description));
    }
    content.put_json("Assets/Audio/ambienti_mappe.json", sounds);
    const Json standby = read_json_file(sources / "land" / (standby_map().name + ".json"));
    put_standby_land(content, standby, grounds, models / "gate.glb");

    fill_up(content, sources / "content");
    content.add_all_of(sources / "content");  // last: what somebody made by hand counts
}

}  // namespace practice
