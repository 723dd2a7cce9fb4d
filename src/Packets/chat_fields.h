// What people and servers say, as it lies in packets.
#pragma once

#include "engine/net/packet.h"

struct Chat : Packet<10> {
    enum Type : u8 {
        TALK = 0,
        INFORMATION = 1,
        NOTICE = 2,
        PARTY = 3,
        GUILD = 4,
        COMMAND = 5,
        SHOUT = 6,
        OTHER_TALK = 7,
        BIG_NOTICE = 8,
    };
    u8 type = at(3);
    u32 vid = at(4);                       // 0: the server
    std::string said = text(9, length());  // players' lines begin with their name: "Ada : Ciao"
};

struct Whisper : Packet<37> {
    enum Type : u8 {
        ORDINARY = 0,
        NOBODY_THERE = 1,
        REFUSED = 2,
        REFUSED_BY_HIMSELF = 3,
        GAME = 4,
        GM = 5,
        ERROR = 255
    };
    u8 type = at(3);
    std::string name = line(4, 25);
    std::string said = text(37, length());
};
