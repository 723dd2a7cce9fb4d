/*
 * Builds, for each race and each monster, a table from clip names to lists of sounds with their
 * times. The lengths of the clips give the times of people's steps, and the table of blows those
 * of their blades, while monsters have one sound per clip, straight from the voices. Sounds of one
 * kind take turns by a counter, so the order of the clips and blows decides who gets which.
 */
#include "practice/maker/motion_sounds.h"

#include "engine/scene/model.h"

namespace practice {

namespace {

Json sound_at(double seconds, const Json& file) { return {{"t", seconds}, {"tipo", "suono"}, {"file", file}}; }

// Feet touch the ground a quarter and three quarters through a clip.
void add_steps(Json& events, const ClipLibrary& clips, const Json& steps) {
    // Runs on from clip to clip: with three sounds, the first clip gets 0 and 1, the next 2 and 0.
    // The list must not be empty, since the turn is a rest after dividing by its size.
    size_t next = 0;
    for (const auto& [name, clip] : clips.entries) {
        // Only the ending counts, so a clip such as "sword__walk" has steps too.
        if (!name.ends_with("walk") && !name.ends_with("run")) continue;
        std::vector<Json> feet;
        for (const double part : {0.25, 0.75})
            feet.push_back(sound_at(clip->length * part, steps[next++ % steps.size()]));
        events.set(name, feet);
    }
}

// A blade is loudest a moment after its sound begins, and a moment before it hits.
void add_blows(Json& events, const Json& modes, const Json& sounds) {
    constexpr double AHEAD = 0.2;
    constexpr size_t HIT = 4;  // in the list of a blow's times
    for (const auto& [mode, blows] : modes.entries()) {
        // Starts anew for each mode, so the first blow of every mode has the same sound. This list
        // must not be empty either.
        size_t next = 0;
        for (const auto& [blow, times] : blows.entries()) {
            // A hit at 0.5 seconds is heard from 0.3 on; an early one from 0, never before the
            // clip.
            const double when = std::max(0.0, times[HIT].as(0.0) - AHEAD);
            events.set(mode + "__" + blow, std::vector<Json>{sound_at(when, sounds[next++ % sounds.size()])});
        }
    }
}

}  // namespace

void put_motion_sounds(const ContentFolder& content, const Json& voices, const std::filesystem::path& made_by_hand) {
    Json people = Json::object();
    // Without this file the table of people is still written, but empty.
    if (exists(made_by_hand / "Assets/Models/PC/pc_models.json")) {
        const Json combos = read_json_file(made_by_hand / "Assets/Data/combo_pg.json");
        for (const auto& [race, files] : read_json_file(made_by_hand / "Assets/Models/PC/pc_models.json").entries()) {
            const std::string path = files.get("body", "");
            const std::string file = read_text_file(made_by_hand / path);
            const auto model = read_model(as_bytes(file), path);
            if (!model || !model->clips) throw Mistake(path + " has no clips");
            Json events = Json::object();
            add_steps(events, *model->clips, voices["steps"]);
            add_blows(events, combos[race], voices["blows"]);
            people.set(race, events);
        }
    }
    content.put_json("Assets/Models/PC/eventi_motion.json", people);

    Json monsters = Json::object();
    for (const auto& [monster, sounds] : voices["monsters"].entries()) {
        Json events = Json::object();
        // A list of one, so that monsters' clips have the same form as people's.
        for (const auto& [clip, sound] : sounds.entries()) events.set(clip, std::vector<Json>{sound_at(0.05, sound)});
        monsters.set(monster, events);
    }
    content.put_json("Assets/Models/Monsters/eventi_motion_mob.json", monsters);
}

}  // namespace practice
