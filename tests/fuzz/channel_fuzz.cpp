// The stream from a server that may say anything, in plain and enciphered.
#include <cstdint>

#include "src/Network/channel.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    Channel channel;
    Bytes packet;
    for (size_t at = 0; at < size;) {
        const size_t part = std::min<size_t>(size - at, data[at] + 1);  // arrives in pieces
        channel.receive({data + at, part});
        at += part;
        channel.next_urgent(packet, {44, 238});
        while (channel.next_packet(packet))
            if (packet[0] == 253) channel.start_encryption();
    }
    return 0;
}
