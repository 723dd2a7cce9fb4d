// What the server tells of players' shops is first for the player's own one.
#pragma once

#include "engine/core/bytes.h"

class GameClient;

bool own_shop_takes(GameClient& gc, BytesView packet);  // of opcode 47; false: it is about another one, too
