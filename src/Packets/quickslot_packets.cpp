/*
 * Carries the server's three quickslot packets into gc.quickslots: adding fills a slot, deleting
 * writes an empty entry there, and swapping exchanges two slots.
 */
#include "src/Packets/quickslot_packets.h"

#include "src/Client/game_client.h"
#include "src/Client/quickslots.h"

void _handle_quickslot_add(GameClient& gc, const QuickslotAdd& p) { gc.quickslots.set(p.slot, {p.type, p.value}); }
void _handle_quickslot_del(GameClient& gc, const QuickslotDel& p) { gc.quickslots.set(p.slot, {}); }
void _handle_quickslot_swap(GameClient& gc, const QuickslotSwap& p) { gc.quickslots.swap(p.a, p.b); }
