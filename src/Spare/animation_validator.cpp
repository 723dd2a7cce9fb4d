/*
 * Compares the motion files in the characters' folders with a fixed list of names and keeps the
 * result as JSON. validate_all() calls checked() for each character, which gets the names from
 * motion_in(). get_summary() turns the kept report into text without reading the folders again, so
 * before the first validate_all() it returns just the title.
 */
#include "src/Spare/animation_validator.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>
#include <optional>

#include "engine/text/fill.h"
#include "engine/text/lower_case.h"
#include "src/Services/asset_io.h"

namespace {

// In lower case, since motion_in() lowers the names it finds before they are compared with these.
constexpr const char* REQUIRED[] = {
    "wait",     "walk", "run",      "damage",       "dead",          "combo_01",     "combo_02",
    "attack_2", "clap", "cheers_1", "dance_1",      "dance_2",       "dance_3",      "angry",
    "sad",      "shy",  "joy",      "fishing_wait", "fishing_catch", "fishing_fail",
};

using Names = std::vector<std::string>;

// "anim_Walk.glb": walk; nothing for what is no motion.
std::optional<std::string> motion_in(const std::string& file) {
    constexpr std::string_view BEGINNING = "anim_";
    for (const std::string_view ending : {".anim.json", ".glb"}) {
        if (!file.ends_with(ending)) continue;
        const std::string name = file.substr(0, file.size() - ending.size());
        // "Run.anim.json" gives "run". The beginning is cut off only where it is written exactly
        // so, because the test comes before the lowering.
        return lower_case(name.starts_with(BEGINNING) ? name.substr(BEGINNING.size()) : name);
    }
    return {};
}

Json checked(const std::string& character) {
    const std::string all_characters = "Assets/Characters";
    // The summary can read this entry like the others: it prints "sura_f: 0/0 (0%)" and then the
    // notice in place of missing names. Completeness is left out, and get_summary() takes 0.0 for
    // it.
    if (std::ranges::count(AssetIO::list_subdirs(all_characters), character) == 0)
        return {
            {"found", Names()},
            {"missing", Names{"DIRECTORY NOT FOUND"}},
            {"total_found", 0},
            {"total_required", 0},
        };
    Names all, found, missing;
    for (const std::string& file : AssetIO::list_dir(all_characters + "/" + character))
        if (auto motion = motion_in(file)) all.push_back(std::move(*motion));
    // Runs over the wanted names, so a motion that lies there both as .glb and as .anim.json
    // counts once. 15 of the 20 names make a completeness of 75.
    for (const char* wanted : REQUIRED) (std::ranges::count(all, wanted) > 0 ? found : missing).push_back(wanted);
    const size_t required = std::size(REQUIRED);
    return {
        {"found", found},
        {"missing", missing},
        {"extra", all},
        {"total_found", found.size()},
        {"total_required", required},
        {"completeness", 100.0 * double(found.size()) / double(required)},
    };
}

}  // namespace

const Json& AnimationValidator::validate_all() {
    _report = Json::object();
    for (const char* race : {"warrior", "assassin", "shaman", "sura"})
        for (const char* sex : {"m", "f"}) {
            const std::string character = fill_text("%s_%s", race, sex);
            _report.set(character, checked(character));
        }
    // Refers to the validator's own report: the next call changes what the caller sees, and it
    // lasts no longer than the validator.
    return _report;
}

std::string AnimationValidator::get_summary() const {
    std::string text = "=== ANIMATION VALIDATION REPORT ===\n\n";
    for (const auto& [character, entry] : _report.entries()) {
        const int found = entry.get("total_found", 0), required = entry.get("total_required", 0);
        text += fill_text("%s: %d/%d (%.0f%%)\n", character, found, required, entry.get("completeness", 0.0));
        Names missing;
        for (const Json& name : entry["missing"].items()) missing.push_back(name.as(""));
        if (!missing.empty()) text += "  Missing: " + boost::join(missing, ", ") + "\n";
        text += "\n";
    }
    return text;
}
