// Blows that hit, and what comes of them. Also the sign above a player's shop.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct Stun : Packet<5> {  // opcode 13
    u32 vid = at(1);
};
void _handle_stun(GameClient& gc, const Stun& p);

struct Dead : Packet<5> {  // opcode 14
    u32 vid = at(1);
    BytesView restart_delays = bytes(5, 3);  // seconds until he may rise here, in town, and does so by himself
};
void _handle_dead(GameClient& gc, const Dead& p);

struct DamageInfo : Packet<10> {  // opcode 135
    u32 vid = at(1);
    u8 flags = at(5);    // DamageFlags
    i32 amount = at(6);  // below 0 it heals
};
void _handle_damage_info(GameClient& gc, const DamageInfo& p);

struct OfflineShopSign : Packet<51> {  // opcode 48
    u32 vid = at(1);
    std::string sign = text(5, 46);  // may begin with the digit of its style
};
void _handle_offline_shop_sign(GameClient& gc, const OfflineShopSign& p);

// What an actor's sign says, as a note on it.
struct ShopSign {
    int style = 0;  // 0 to 9
    std::string text;
};
