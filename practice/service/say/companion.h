// What the service says about the shamans who go along with players. Most of it is commands for the client.
#pragma once

#include "engine/net/packet_writer.h"

namespace practice {

namespace say {

inline Bytes choose_companion() { return packet_of(u8(164), u8(0), zeros<16>); }  // a name for him, say
inline Bytes companion_uses(u32 vid, int skill, int level) { return packet_of(u8(165), u32(skill), vid, u32(level)); }

}  // namespace say

}  // namespace practice
