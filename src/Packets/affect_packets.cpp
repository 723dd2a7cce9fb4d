/*
 * Passes timed effects on to gc.affects by their type.
 */
#include "src/Packets/affect_packets.h"

#include <limits>

#include "src/Client/game_client.h"

void _handle_affect_add(GameClient& gc, const AffectAdd& p) {
    // 4294967295 seconds becomes 2147483647; cast unclamped it would be -1.
    constexpr u32 MOST = std::numeric_limits<int>::max();
    gc.affects.add(int(p.type), int(std::min(p.seconds, MOST)));
}
void _handle_affect_remove(GameClient& gc, const AffectRemove& p) { gc.affects.remove(int(p.type)); }
