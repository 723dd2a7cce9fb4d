#include "src/Network/opcodes.h"

#include <algorithm>
#include <iterator>

#include "src/Network/network_log.h"

std::string Opcodes::get_opcode_name(int opcode) {
    constexpr int NAMED[] = {1, 2, 3, 4, 6, 7, 44, 250, 251, 252, 253, 255};
    const bool named = std::ranges::find(NAMED, opcode) != std::end(NAMED);
    return named ? opcode_name(static_cast<u8>(opcode)) : fill_text("UNKNOWN(0x%02X)", opcode);
}

std::string Opcodes::get_phase_name(int phase) { return phase_name(phase); }
