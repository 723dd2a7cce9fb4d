// What the service says to those who come for the guilds' marks. A guild's number is also that of its mark.
#pragma once

#include "practice/service/together/guilds.h"

namespace practice {

namespace say {

Bytes mark_list(const std::vector<Guild*>& guilds);
Bytes mark_blocks(const std::vector<Guild*>& guilds, u8 sheet);  // as large pictures, in packed pieces

}  // namespace say

}  // namespace practice
