// Which clip shows a skill. Classes have words for theirs; how well a skill is known may give it a finer clip.
//
//     const SkillMotion motion = motion_skill(race, skill, grade);
//     player.play(clip_of(motion, *player.clips, rides));
#pragma once

#include <string>

#include "src/Services/skill_database.h"

class ClipLibrary;

struct SkillMotion {
    std::string anim = {};    // "skill_samyeon"; empty: the skill has no motion
    std::string alias = {};   // a clip that is preferred; mostly empty
    std::string eventi = {};  // under which its sounds and effects are listed

    struct Loop {  // a part of the clip that comes several times, in seconds
        int count = 0;
        double from = 0, to = 0;
    } loop = {};
};

std::string nome_motion_skill(int race, int skill_id);
SkillMotion motion_skill(int race, int skill_id, int grado = 0);  // 0 to 3
int grade_of(int level);                                          // of the skill: the better, the finer it looks

// Empty: the model has none. Whoever rides stays in the saddle, if there is a clip for that.
std::string clip_of(const SkillMotion& motion, const ClipLibrary& clips, bool rides);
