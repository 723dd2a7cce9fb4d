/*
 * Finds the motion of a skill in two steps. The race gives a class, and the skill's number within
 * that class gives a word; an alias table then says whether a finer, preferred or repeating
 * version exists. The result holds names only, and clip_of later picks the first of them that a
 * given model's library has.
 */
#include "src/World/Actors/skill_motions.h"

#include <algorithm>
#include <map>

#include "engine/core/find.h"
#include "engine/scene/animation.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"

namespace {

// By a skill's number within its class; a word for each class.
const std::map<int, std::array<const char*, 4>> MOTION_SKILL = {
    {1, {"samyeon", "amseup", "swaeryeong", "bipabu"}},
    {2, {"palbang", "gungsin", "yonggwon", "yongpa"}},
    {3, {"jeongwi", "charyun", "gwigeom", "paeryong"}},
    {4, {"geomgyeong", "eunhyeong", "gongpo", "hosin"}},
    {5, {"tanhwan", "sangong", "jumagap", "boho"}},
    {6, {"gihyeol", "seomjeon", "pabeop", "gicheon"}},
    {16, {"gigongcham", "yeonsa", "maryeong", "noejeon"}},
    {17, {"gyeoksan", "gwangyeok", "hwayeom", "byeorak"}},
    {18, {"daejin", "hwajo", "muyeong", "pokroe"}},
    {19, {"cheongeun", "gyeonggong", "heuksin", "jeongeop"}},
    {20, {"geompung", "dokgigung", "tusok", "kwaesok"}},
    {21, {"noegeom", "seomgwang", "mahwan", "jeungryeok"}},
};

struct MotionAliases {
    Json by_class;
};

Json aliases_of(int of_class) {
    const auto read = [] { return MotionAliases{AssetIO::read_json("Assets/Models/PC/motion_alias.json")}; };
    return content_table<MotionAliases>(read).by_class[std::to_string(of_class)];
}

}  // namespace

std::string nome_motion_skill(int race, int skill_id) {
    // Races 0 and 4 both belong to class 0. Skill 1 of that class gives "skill_samyeon"; a number
    // that the table lacks gives an empty name.
    const int of_class = race % 4;
    const auto* words = skill_id > 0 ? find_in(MOTION_SKILL, skill_id - SKILLS_OF_A_CLASS * of_class) : nullptr;
    return words ? std::string("skill_") + (*words)[size_t(of_class)] : "";
}

SkillMotion motion_skill(int race, int skill_id, int grado) {
    const std::string prefix = "skill_", name = nome_motion_skill(race, skill_id);
    if (name.empty()) return {};
    const Json aliases = aliases_of(race % 4);
    const auto has = [&aliases](const std::string& key) { return !aliases[key].is_null(); };
    std::string key = name.substr(prefix.size());
    // Grades count from 0 but names from 2: grade 1 looks for "samyeon_2". If that isn't listed,
    // the plain word stays.
    const std::string finer = key + "_" + std::to_string(grado + 1);
    if (grado > 0 && has(finer)) key = finer;

    // Some words may be listed only with "_target"; that entry is used when neither the finer nor
    // the plain one is there.
    const bool only_at_target = !has(key) && has(key + "_target");
    if (only_at_target) key += "_target";
    const Json entry = aliases[key], loop = entry["loop"];
    const std::string alias = entry.get("gr2", "");
    // anim keeps the plain name at every grade, while eventi follows the entry chosen: with
    // "samyeon_2" listed, grade 1 gives "skill_samyeon" and "skill_samyeon_2". Without an entry,
    // alias is empty and the loop all zeros.
    return {
        .anim = name,
        .alias = alias.empty() ? "" : prefix + alias,
        .eventi = prefix + key,
        .loop = {loop[0].as(0), loop[1].as(0.0), loop[2].as(0.0)},
    };
}

int grade_of(int level) {
    constexpr int FINER_FROM[] = {20, 30, 40};
    // Counts the thresholds reached: level 19 gives 0, 20 gives 1, 30 gives 2, and 40 or more
    // gives 3.
    return int(std::ranges::count_if(FINER_FROM, [level](int from) { return level >= from; }));
}

std::string clip_of(const SkillMotion& motion, const ClipLibrary& clips, bool rides) {
    // A riding clip is sought only by way of the alias: "skill_x" becomes "horse_skill_x". If the
    // library lacks it, the rider gets the clips used on foot.
    const std::string mounted = rides && !motion.alias.empty() ? "horse_" + motion.alias : "";
    for (const std::string& clip : {mounted, motion.alias, motion.anim})
        if (!clip.empty() && clips.find(clip)) return clip;
    return "";
}
