// The client's checks of itself expect what a full installation has: more than a hundred icons, three hundred monsters
// and a few files by name. What this small world lacks of that is made up from what it has.
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

void fill_up(const ContentFolder& content, const std::filesystem::path& made_by_hand);

}  // namespace practice
