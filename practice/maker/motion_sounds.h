// What one hears when somebody moves: steps, blades, and the voices of monsters. practice/effects/voices.json names the
// sounds; the models and the times of the blows say when.
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

// `made_by_hand` is the folder with the models.
void put_motion_sounds(const ContentFolder& content, const Json& voices, const std::filesystem::path& made_by_hand);

}  // namespace practice
