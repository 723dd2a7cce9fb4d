// How long the server's packets are. Nothing on the wire separates them, so this table is what cuts the stream.
#pragma once

#include "engine/core/bytes.h"

struct PacketSize {
    enum Answer {
        known,
        needs_more,  // the rest of its size hasn't arrived
        invalid,     // no packet can begin here
    } answer = known;
    size_t size = 0;  // all of it, from the opcode on

    bool guessed = false;  // an opcode that no table has, whose next two bytes look like a size
};

// `rest` begins with the packet's opcode and goes on with everything that has arrived.
PacketSize packet_size(BytesView rest);
