// The pictures of skills. Each class has thirty numbers for its two branches of six, and a sheet of its own, and so
// have guilds; any other skill may have a file.
//
//     picture_box{.min_size = {32, 32}, .picture = skill_icon(skill)}
#pragma once

#include <optional>
#include <string>

#include "engine/ui/picture.h"

struct SkillIconPlace {
    std::string sheet;  // "skillwarrior.png"
    Rect part;
};
std::optional<SkillIconPlace> skill_icon_place(int skill);  // nothing: no class has such a skill

Picture skill_icon(int skill);
