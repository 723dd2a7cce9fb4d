// What the service says to its clients. Each of these is one packet; say.cpp shows its layout. What only one file says
// is written there.
//
//     line.send(say::appears(monster));
//     line.send(packet_of(GC_PARTY_REMOVE, number));
#pragma once

#include <array>

#include "engine/net/packet_writer.h"
#include "practice/service/actors.h"
#include "src/Network/opcodes.h"
#include "src/Packets/chat_fields.h"

namespace practice {

namespace say {

// ---- The way into the game ----
Bytes kingdom(int number);

struct Address {  // of a core
    std::array<u8, 4> host = {};
    u16 port = 0;
};
using Cores = std::array<Address, 5>;  // on which each character of an account plays
Bytes characters(const Account& account, const Cores& cores);
Bytes character_created(int slot, const Character& character, const Address& core);
Bytes main_character(const Player& player, int kingdom);
Bytes field_music(const Player& player, int kingdom);  // the same once more, and what one hears there
Bytes warp(Vec2 to, const Address& core);

// ---- Actors ----
Bytes appears(const Actor& actor, bool with_effect = false);
Bytes details(const Actor& person, const Outfit& outfit, int kingdom, int pk_mode = 0, u32 guild = 0);
Bytes details(const Player& player, const Player& seen_by);
Bytes look(const Player& player);
Bytes runs(u32 vid, bool it_does);  // or it walks
Bytes disappears(u32 vid);
enum Motion { STAND = 0, GO = 1, STRIKE = 2, COMBO = 3, SKILL = 0x80 };  // SKILL and its number within its class
Bytes moves(const Actor& actor, int motion, int argument = 0, int milliseconds = 0);
Bytes stands_at(const Actor& actor);  // corrects what the client thinks
enum DamageFlag : u8 { PLAIN = 0, DODGED = 4, PIERCING = 16, CRITICAL = 32 };
Bytes damage(u32 vid, int amount, DamageFlag how = PLAIN);
enum Sparkle : u8 { DRINKS_HEALTH = 1, DRINKS_MAGIC = 2, STRIKES_HARD = 5, IS_PIERCED = 6 };
Bytes sparkles(u32 vid, Sparkle how);
Bytes health(const Actor& actor);
Bytes no_target();
Bytes dies(u32 vid);
using enum Chat::Type;  // a command is for the client to follow
Bytes chat(int type, u32 vid, const std::string& text);
Bytes whisper(const std::string& from, const std::string& text);
Bytes nobody_to_whisper_to(const std::string& name);

// ---- What the player has ----
Bytes point(u32 vid, int number, i64 value);
Bytes stones_and_bonuses(const Item* item);                         // as they lie in packets; null: none
Bytes cell(int number, const Item* item, Window in = Window::bag);  // null: nothing lies in it
Bytes quickslot(int position, const Quickslot& slot);
Bytes skills(const Character& character);
Bytes skill_group(const Character& character);
Bytes affected(int affect, int point, int by, int seconds);  // a point of the character
Bytes no_longer_affected(int affect, int point);

// ---- Stories ----
Bytes script(const std::string& text, int skin);
Bytes quest(int number, const std::string& title);  // in the player's list; without a title no longer

// ---- Ground items and merchants ----
Bytes marks(const GameMap& map);  // where bosses, merchants and gates are
Bytes lies_there(const GroundItem& item);
Bytes shop(const Merchant& merchant);
enum ShopAnswer : u8 {
    SHOP_END = 1,
    SHOP_DONE = 4,
    SHOP_NO_MONEY,
    SHOP_SOLD_OUT,
    SHOP_BAG_FULL,
    SHOP_NO_SUCH_PLACE,
};
Bytes shop_answer(ShopAnswer answer);

// ---- Trades between players. `mine`: about what the hearer himself does ----
Bytes exchange_starts(u32 with);
Bytes exchange_item(bool mine, int position, const Item& item, int cell);  // from that cell of his bag
Bytes exchange_taken_back(bool mine, int position);
Bytes exchange_gold(bool mine, i64 amount);
Bytes exchange_accepted(bool mine, bool accepted);
Bytes exchange_ends();

// ---- Workshops ----
Bytes no_refinements();  // several offers follow, and then their end
Bytes refinement(int cell, u32 vnum, const Recipe& recipe, int number);
Bytes refinements_end();
Bytes cube(bool open);
Bytes cube_recipe(int number, const Recipe& recipe);
Bytes cube_result(bool well);
Bytes sashes(bool open);
Bytes sash_slot(int slot, u32 vnum);  // 0: nothing
Bytes chest(const ItemKind& chest);   // what may be in it

}  // namespace say

}  // namespace practice
