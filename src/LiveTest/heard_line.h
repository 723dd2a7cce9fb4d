// A line that the server sends to the chat, for scenarios that hear the packets:
//
//     void hear(int opcode, BytesView data) {
//         const HeardLine line(opcode, data);
//         if (line.kind == HeardLine::information) log("server: %s", line.text);
//     }
#pragma once

#include "src/Network/opcodes.h"
#include "src/Packets/chat_fields.h"

struct HeardLine {
    enum { none = -1, information = Chat::INFORMATION, command = Chat::COMMAND };
    int kind = none;  // the packet is no line of the chat
    std::string text;

    HeardLine(int opcode, BytesView packet) {
        if (opcode != GC_CHAT || packet.size() < Chat::LEAST_LENGTH) return;
        const Chat line = {{packet}};
        kind = line.type;
        text = line.said;
    }
};
