/*
 * Turns packet and phase numbers into readable names for logs and tools. The packet names come
 * from the same rows as the enum, so a new row is named here without further work.
 */
#include "src/Network/opcodes.h"

#include <algorithm>
#include <array>

#include "engine/text/fill.h"

namespace {

constexpr auto NAMES = [] {
    std::array<std::string_view, 256> names = {};
#define PACKET(number, name, size) names[number] = #name;
#include "src/Network/server_packets.def"
#undef PACKET
    return names;
}();

}  // namespace

std::string opcode_name(u8 opcode) {
    return NAMES[opcode].empty() ? fill_text("UNKNOWN(0x%02X)", opcode) : std::string(NAMES[opcode]);
}

std::string phase_name(int phase) {
    // Phases without a case show their number: PHASE_P2P gives "UNKNOWN(9)".
    switch (phase) {
        case PHASE_CLOSE: return "CLOSE";
        case PHASE_HANDSHAKE: return "HANDSHAKE";
        case PHASE_LOGIN: return "LOGIN";
        case PHASE_SELECT: return "SELECT";
        case PHASE_LOADING: return "LOADING";
        case PHASE_GAME: return "GAME";
        case PHASE_DEAD: return "DEAD";
        case PHASE_AUTH: return "AUTH";
        default: return fill_text("UNKNOWN(%d)", phase);
    }
}

std::string Opcodes::get_opcode_name(int opcode) {
    // Other numbers stay unknown even if the table names them. The test also precedes the cast,
    // which would turn 257 into 1.
    constexpr int NAMED[] = {1, 2, 3, 4, 6, 7, 44, 250, 251, 252, 253, 255};
    return std::ranges::count(NAMED, opcode) ? opcode_name(u8(opcode)) : fill_text("UNKNOWN(0x%02X)", opcode);
}
