/*
 * Works out, for each race and each creature, a table from clip names to the events that happen in
 * them, in order of time. The models give the clips and their lengths, motions.json the gaits,
 * sounds and fixed moments, the tables beside the models the blows and skills, and Swings the
 * light of the blades. One Sounds is shared by all of them, people first, so the turns of numbered
 * sounds run on from model to model: another order of calls gives events other numbers.
 */
#include "practice/maker/motion_events.h"

#include <boost/algorithm/string/replace.hpp>
#include <map>

#include "engine/scene/model.h"
#include "engine/text/fill.h"

namespace practice {

namespace {

using std::filesystem::path;

// Never returns null: a model that can't be read or has no clips throws, so callers use the result
// without a check.
std::shared_ptr<ClipLibrary> clips_of(const path& made_by_hand, const std::string& model) {
    const auto read = read_model(read_needed_file(made_by_hand / model), model);
    if (!read || !read->clips) throw Mistake(model + " has no clips");
    return read->clips;
}

// Several of each, numbered from 1: nobody steps twice alike.
class Sounds {
public:
    // The index is read once; has() asks it, and not the disk, whether a sound is there.
    explicit Sounds(const path& made_by_hand)
        : _files(read_json_file(made_by_hand / "Assets/Audio/indice_audio.json")) {}

    // A sound without a number comes first and takes no turns. Otherwise, with numbers 1 to 3
    // there, four calls give 1, 2, 3, 1. The numbers must follow each other without a gap: after
    // 1, 2 and 4, the 4 is never reached.
    std::string next(const std::string& name) {
        const std::string alone = "sound/" + name + ".wav";
        if (has(alone)) return alone;
        const auto numbered = [&name](int number) { return fill_text("sound/%s_%d.wav", name, number); };
        if (!has(numbered(1))) throw Mistake("there is no sound " + name);
        // A new name starts at 0, so its first turn is number 1, which the check above has found.
        int& last = _last[name];
        last = has(numbered(last + 1)) ? last + 1 : 1;
        return numbered(last);
    }

private:
    bool has(const std::string& file) const { return !_files[file].is_null(); }
    Json _files;
    std::map<std::string, int> _last;
};

// Of one model, by its clips.
class Events {
public:
    // Keeps a reference to the sounds, which must outlive it. Voice and class are copies;
    // creatures have neither, so their sounds keep the names they were given.
    Events(Sounds& sounds, Json voice = {}, std::string of_class = "")
        : _sounds(sounds), _voice(std::move(voice)), _class(std::move(of_class)) {}

    // `seconds` count from the start of the clip. `what` is either a bare string, which means a
    // sound, or a whole event that only lacks its time.
    void add(const std::string& clip, double seconds, const Json& what) {
        Json event = what;
        // The voice may put another name in place of this one; a name it doesn't list is used as
        // it stands. Each call takes a turn of the sound, even when the same event is added again.
        if (const auto sound = what.text())
            event = {{"tipo", "suono"}, {"file", _sounds.next(_voice.get(*sound, *sound))}};
        if (const std::string effect = event.get("mse", ""); !effect.empty())
            event.set("mse", boost::replace_all_copy(effect, "CLASS", _class));
        event.set("t", seconds);
        // A multimap keeps events of the same second, in the order in which they were added.
        _by_clip[clip].emplace(seconds, event);
    }
    void add_all(const std::string& clip, const Json& moments) {
        for (const Json& moment : moments.items()) add(clip, moment[0].as(0.0), moment[1]);
    }
    void add_swings(const std::string& clip, const std::vector<Swing>& swings) {
        for (const Swing& swing : swings) add(clip, swing.begins, {{"tipo", "effetto"}, {"mse", swing.effect}});
    }
    // A gait lists, for each motion, the parts of the clip at which a foot touches the ground:
    // 0.25 and 0.75 of a clip of 0.8 seconds give 0.2 and 0.6. A motion "walk" fits the clips
    // "walk" and "sword__walk", but not "sidewalk", as the two underscores are part of the ending.
    void add_steps(const ClipLibrary& clips, const Json& gait, const Json& sound) {
        for (const auto& [name, clip] : clips.entries)
            for (const auto& [motion, touches] : gait.entries()) {
                const bool rides = name.starts_with("horse");  // that one's steps are heard
                if (rides || (name != motion && !name.ends_with("__" + motion))) continue;
                for (const Json& part : touches.items()) add(name, clip->length * part.as(0.0), sound);
            }
    }
    // The events already lie sorted by their second, so they are only copied out. A clip to which
    // nothing was added has no entry.
    Json table() const {
        Json all = Json::object();
        for (const auto& [clip, events] : _by_clip) {
            std::vector<Json> in_order;
            for (const auto& [_, event] : events) in_order.push_back(event);
            all.set(clip, in_order);
        }
        return all;
    }

private:
    Sounds& _sounds;
    Json _voice;  // who speaks has sounds of his own
    std::string _class;
    std::map<std::string, std::multimap<double, Json>> _by_clip;
};

// A blade is loudest a moment after its sound begins, and a moment before it hits. An arrow is heard as it leaves.
void add_blows(Events& events, const Json& modes, const Json& people) {
    // A hit at 0.5 seconds starts its sound at 0.3; one at 0.1 starts it at 0, as nothing can
    // begin before the clip.
    constexpr double AHEAD = 0.2;
    constexpr size_t HIT = 4;  // in the list of a blow's times
    const std::vector<std::string> strong = people["strong_blows"].as(std::vector<std::string>());
    for (const auto& [mode, blows] : modes.entries()) {
        const Json own = people["blows"][mode];
        for (const auto& [blow, times] : blows.entries()) {
            const std::string clip = mode + "__" + blow;
            const double hit = times[HIT].as(0.0), swing = std::max(0.0, hit - AHEAD);
            // A mode with a sound of its own is heard at the hit itself. The others share one
            // sound, which starts ahead of it.
            events.add(clip, own.is_null() ? swing : hit, own.is_null() ? people["blows"]["other"] : own);
            // The voice can turn "effort" into the speaker's own sound. It comes ahead of the hit
            // in every mode, also where the blow's sound doesn't.
            if (std::ranges::find(strong, blow) != strong.end()) events.add(clip, swing, "effort");
        }
    }
}

// The client looks for a skill's events under its own word. Most have those of the clip that shows them.
void add_skills(Events& events, const Json& words, const Json& skills, const Swings& swings) {
    // If the word "12" is shown by the clip "slash", the events go under "skill_12". They come
    // from the entry "12" if there is one, else from "slash"; the light of the blade comes from
    // "skill_slash" either way.
    for (const auto& [word, shown] : words.entries()) {
        const Json own = skills[word];
        const std::string clip = shown.get("gr2", "");
        events.add_all("skill_" + word, own.is_null() ? skills[clip] : own);
        events.add_swings("skill_" + word, swings.of("skill_" + clip));
    }
}

Json events_of_people(const Json& motions, Sounds& sounds, const path& made_by_hand, const Swings& swings) {
    Json all = Json::object();
    const path models = made_by_hand / "Assets/Models/PC";
    // Without the table of models there are no people, and the result is an empty object.
    if (!exists(models / "pc_models.json")) return all;
    const Json people = motions["people"];
    const Json combos = read_json_file(made_by_hand / "Assets/Data/combo_pg.json");
    const Json skills = read_json_file(models / "motion_alias.json");
    for (const auto& [race, files] : read_json_file(models / "pc_models.json").entries()) {
        const std::string moves = files.get("body", "");
        const bool woman = moves.ends_with("_f.glb");
        // Races are numbered so that the rest after dividing by 4 is the class: 1 and 5 both give
        // "1". It picks the skills and also fills in CLASS. A race that doesn't begin with a
        // number makes stoi throw.
        const std::string of_class = std::to_string(std::stoi(race) % 4);
        Events events(sounds, people["voices"][woman ? "f" : "m"], of_class);
        const std::shared_ptr<ClipLibrary> clips = clips_of(made_by_hand, moves);
        events.add_steps(*clips, motions["gaits"][people.get("gait", "")], people["steps"]);
        for (const auto& [clip, _] : clips->entries) events.add_swings(clip, swings.of(clip));
        add_blows(events, combos[race], people);
        // The words of the skills go by class, while the blows above go by race.
        add_skills(events, skills[of_class], people["skills"], swings);
        for (const auto& [clip, moments] : people["clips"].entries()) events.add_all(clip, moments);
        all.set(race, events.table());
    }
    return all;
}

// Creatures have steps and fixed moments only, without blows, skills or swings. The name in
// motions.json must be that of a model file, so a misspelt one throws instead of being left out.
Json events_of_creatures(const Json& motions, Sounds& sounds, const path& made_by_hand) {
    Json all = Json::object();
    for (const auto& [name, creature] : motions["creatures"].entries()) {
        const std::string model = "Assets/Models/Monsters/" + name + ".glb";
        if (!exists(made_by_hand / model)) throw Mistake("there is no creature " + name);
        Events events(sounds);
        const Json gait = motions["gaits"][creature.get("gait", "")];
        events.add_steps(*clips_of(made_by_hand, model), gait, creature["steps"]);
        for (const auto& [clip, moments] : creature["clips"].entries()) events.add_all(clip, moments);
        all.set(name, events.table());
    }
    return all;
}

}  // namespace

// Both tables are written even when they are empty.
void put_motion_events(
    const ContentFolder& content, const Json& motions, const path& made_by_hand, const Swings& swings
) {
    Sounds sounds(made_by_hand);
    content.put_json("Assets/Models/PC/eventi_motion.json", events_of_people(motions, sounds, made_by_hand, swings));
    const Json creatures = events_of_creatures(motions, sounds, made_by_hand);
    content.put_json("Assets/Models/Monsters/eventi_motion_mob.json", creatures);
}

}  // namespace practice
