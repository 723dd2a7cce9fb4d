// Stones that are set into the sockets of weapons and armour.
//
//     if (is_stone(vnum) && takes_stones(vnum_there)) set_stone(gc, {ItemPlace::stones, 3}, {ItemPlace::bag, 7});
#pragma once

#include "src/Player/player_items.h"

class GameClient;

bool is_stone(int vnum);
bool takes_stones(int vnum);  // a weapon, or something else that one wears

// Asks the player whether he means it, for it can't be taken out again. One that doesn't fit is refused in the chat.
void set_stone(GameClient& gc, ItemCell stone, ItemCell item);

// "OK", or why it can't be: "NOT_MATCHABLE_ITEM", "NO_MATCHABLE_SOCKET", "NOT_EXIST_GOLD_SOCKET",
// "CANT_ATTACH_TO_EQUIPMENT" or "CANT".
std::string puo_incastonare(const PlayerItems& items, int stone, ItemCell item);
