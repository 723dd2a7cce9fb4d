// What people and servers say goes into the chat and above the speaker's head. Lines of the kind COMMAND are for the
// client: see server_commands.h.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct Chat : Packet<10> {  // opcode 4
    enum Type : u8 { TALK = 0, INFORMATION = 1, COMMAND = 5, SHOUT = 6 };
    u8 type = at(3);
    u32 vid = at(4);                       // 0: the server
    std::string said = text(9, length());  // players' lines begin with their name: "Ada : Ciao"
};
void _handle_chat(GameClient& gc, const Chat& p);
