// What skills cost and whom they can be used on. practice/skills.json lists them by number:
//
//     "1": {"kind": "blow", "wait": 6, "with": "SWORD|TWO_HANDED"}
//
// It can be used every `wait` seconds, with these weapons only; `reach` is in centimetres. Some make their user
// stronger, for `lasts` seconds; one that `toggles` ends when it is used again.
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

void put_skills(const ContentFolder& content, const Json& skills);

// What the client shows of whatever works on the player for a while: a picture and the name. Those of skills are cut
// out of the sheets that lie in `pictures`.
void put_affect_icons(
    const ContentFolder& content, const Json& skills, const Json& skill_names, const Json& other_names,
    const std::filesystem::path& pictures
);

}  // namespace practice
