// How long the client's packets are, each with the sequence byte that ends it.
#pragma once

#include "src/Network/packet_sizes.h"

namespace practice {

// What isn't in the tables comes as one piece, marked as guessed: the line can't be read any further.
PacketSize request_size(BytesView rest);
bool ends_with_sequence_byte(u8 opcode);

}  // namespace practice
