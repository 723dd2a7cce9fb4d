// What the service says about the shamans who go along with players. Most of it is commands for the client.
#pragma once

#include "engine/net/packet_writer.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace say {

inline Bytes choose_companion() { return packet_of(GC_BUFF_NPC_ACTION, u8(0), zeros<16>); }  // a name for him, say
inline Bytes companion_uses(u32 vid, int skill, int level) {
    return packet_of(GC_BUFF_NPC_USE_SKILL, u32(skill), vid, u32(level));
}

}  // namespace say

}  // namespace practice
