// What skills cost and whom they can be used on. practice/skills.json lists them by number:
//
//     "1": {"kind": "blow", "wait": 6, "with": "SWORD|TWO_HANDED"}
//
// It can be used every `wait` seconds, with these weapons only; `reach` is in centimetres.
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

void put_skills(const ContentFolder& content, const Json& skills);

}  // namespace practice
