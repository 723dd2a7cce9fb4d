// A line that the server sends to the chat, for scenarios that hear the packets:
//
//     void hear(int opcode, BytesView data) {
//         const HeardLine line(opcode, data);
//         if (line.kind == HeardLine::information) log("server: %s", line.text);
//     }
#pragma once

#include "engine/net/packet.h"

struct HeardLine {
    enum { none = -1, information = 1, command = 5 };  // what people say is of other kinds
    int kind = none;                                   // none: the packet is no line of the chat
    std::string text;

    HeardLine(int opcode, BytesView packet) {
        constexpr int CHAT = 4;
        constexpr size_t KIND = 3, TEXT = 9;
        if (opcode != CHAT || packet.size() <= TEXT) return;
        kind = packet[KIND];
        text = field_text(packet.subspan(TEXT));
    }
};
