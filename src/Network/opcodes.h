// The names of packets and phases:
//
//     case GC_WARP: ...                 // one that the server sends
//     send(packet_of(CG_TARGET, vid));  // one that the client sends
//     opcode_name(65)                   // "GC_WARP"
//
// Each packet is a row of server_packets.def or client_packets.def, with its number and size.
#pragma once

#include <string>

#include "engine/core/node.h"
#include "engine/core/numbers.h"

#define PACKET(number, name, size) name = number,
enum ServerPacket : u8 {
#include "src/Network/server_packets.def"
};
enum ClientPacket : u8 {
#include "src/Network/client_packets.def"
};
#undef PACKET

enum EPhase {
    PHASE_CLOSE,
    PHASE_HANDSHAKE,
    PHASE_LOGIN,
    PHASE_SELECT,
    PHASE_LOADING,
    PHASE_GAME,
    PHASE_DEAD,
    PHASE_CLIENT_CONNECTING,
    PHASE_DBCLIENT,
    PHASE_P2P,
    PHASE_AUTH,  // what the authentication server has in place of the login phase
    PHASE_TEEN,
    PHASE_PASSPOD,
};

std::string opcode_name(u8 opcode);  // of the server's packets
std::string phase_name(int phase);

// The same as a service, for tools.
class Opcodes : public Node {
public:
    Opcodes() : Node("Opcodes") {}

    static std::string get_opcode_name(int opcode);  // of the server's packets that begin every conversation
    static std::string get_phase_name(int phase) { return phase_name(phase); }
};
