/*
 * Turns game state into the packets that clients read, without changing that state. packet_of lays
 * the values one after another, and sized_packet serves for texts and other packets that carry
 * their length. The order and width of the fields are the format itself: a cast left out or a run
 * of zeros of another length shifts everything behind it. Small helpers build the pieces that
 * several packets share, and lists with fixed places are filled up with zeros.
 */
#include "practice/service/say.h"

#include <algorithm>

#include "practice/service/fighting.h"
#include "practice/service/game_map.h"
#include "src/Packets/item_fields.h"

namespace practice {

namespace say {

namespace {

constexpr u16 USUAL_SPEED = 100;
constexpr u32 CANT_BE_GIVEN = 1 << 13;

// 0 tells the client that there is no item.
u32 vnum_of(const Item* item) { return item ? item->kind->vnum : 0; }

std::array<u32, 6> parts(const Outfit& outfit) { return {outfit.body, outfit.weapon, 0, outfit.hair, outfit.sash, 0}; }

// Has to come to 72 bytes, the length that characters gives an empty slot.
Bytes slot_record(const Character& character, const Address& core) {
    const Outfit outfit = character.outfit();
    return packet_of(
        character.id,
        fixed_text<25>(character.name),
        u8(character.race),
        u8(character.level),
        u32(character.minutes),
        u8(character.st),
        u8(character.ht),
        u8(character.dx),
        u8(character.iq),
        outfit.body,
        u8(0),  // must take a new name
        u16(outfit.hair),
        u16(outfit.sash),
        zeros<12>,
        core.host,
        core.port,
        zeros<6>
    );
}

Bytes who_one_is(const Player& player) { return packet_of(player.vid, u16(player.race), fixed_text<25>(player.name)); }
// Around whoever stands at the very edge, others come to stand beyond it.
std::array<u32, 2> place(Vec2 at) {
    constexpr float FARTHEST = 4e9f;
    // Clamped before the casts, because turning a negative float, or one too great for 32 bits,
    // into u32 is undefined. -12 goes out as 0, and 4e9 still fits below 4294967295.
    const Vec2 told = glm::clamp(at, 0.0f, FARTHEST);
    return {u32(told.x), u32(told.y)};
}
Bytes place_and_side(const Player& player, int kingdom) {
    return packet_of(place(player.at), u32(0), u8(kingdom), u8(player.character.skill_group));
}

}  // namespace

// ---- The way into the game ----

Bytes kingdom(int number) { return packet_of(GC_EMPIRE, u8(number)); }

Bytes characters(const Account& account, const Cores& cores) {
    Bytes packet = packet_of(GC_LOGIN_SUCCESS_NEWSLOT);
    for (size_t slot = 0; slot < cores.size(); ++slot) {
        const Character* character = account.characters[slot].get();
        // An empty slot still takes its 72 bytes, all zero, so the slots after it stay in their
        // places.
        append(packet, character ? slot_record(*character, cores[slot]) : Bytes(72));
    }
    append(packet, zeros<93>);  // guilds and keys
    return packet;
}

Bytes character_created(int slot, const Character& character, const Address& core) {
    return packet_of(GC_PLAYER_CREATE_SUCCESS, u8(slot), slot_record(character, core));
}

Bytes main_character(const Player& player, int kingdom) {
    return packet_of(GC_MAIN_CHARACTER, who_one_is(player), place_and_side(player, kingdom));
}

Bytes field_music(const Player& player, int kingdom) {
    constexpr f32 VOLUME = 0.35f;  // of 1: one hears it behind everything else
    const auto track = fixed_text<25>(player.map.kind.music);
    return packet_of(GC_MAIN_CHARACTER4_BGM_VOL, who_one_is(player), track, VOLUME, place_and_side(player, kingdom));
}

Bytes warp(Vec2 to, const Address& core) { return packet_of(GC_WARP, place(to), core.host, core.port); }

// ---- Actors ----

Bytes appears(const Actor& actor, bool with_effect) {
    // Bits that are put together: a dead one in a party gives 1 + 16 = 17. A party_role of 0 is
    // already in a party; below 0 is in none. The direction counts in steps of five degrees, so 36
    // goes out as 180.
    constexpr u8 DEAD = 1, EFFECT = 2, IN_PARTY = 16;
    constexpr u64 APPEARING = 4;  // an affect; with it, the death has an effect too
    return packet_of(
        GC_CHARACTER_ADD,
        actor.vid,
        f32(actor.direction * 5),
        place(actor.at),
        u32(0),
        actor.kind,
        u16(actor.race),
        USUAL_SPEED,
        u8(USUAL_SPEED),
        u8((actor.dead() ? DEAD : 0) | (with_effect ? EFFECT : 0) | (actor.party_role >= 0 ? IN_PARTY : 0)),
        actor.affects | (with_effect ? APPEARING : 0)
    );
}

Bytes details(const Actor& person, const Outfit& outfit, int kingdom, int pk_mode, u32 guild) {
    return packet_of(
        GC_CHAR_ADDITIONAL_INFO,
        person.vid,
        fixed_text<25>(person.name),
        parts(outfit),
        u8(kingdom),
        guild,
        u32(person.level),
        zeros<4>,
        u16(0),  // alignment
        u8(pk_mode),
        outfit.mount,
        zeros<233>  // what isn't played here
    );
}

// The kingdom depends on who looks, so one packet can't serve for everybody around.
Bytes details(const Player& player, const Player& seen_by) {
    const int kingdom = kingdom_of(player, seen_by);
    return details(player, player.outfit(), kingdom, player.character.pk_mode, player.guild());
}

Bytes look(const Player& player) {
    constexpr u8 IN_PARTY = 16;
    Outfit outfit = player.outfit();
    // Without other hair the client is told OWN_HAIR here, while details sends the 0 as it is.
    if (outfit.hair == 0) outfit.hair = Outfit::OWN_HAIR;
    return packet_of(
        GC_CHARACTER_UPDATE,
        player.vid,
        parts(outfit),
        USUAL_SPEED,
        u8(USUAL_SPEED),
        u8(player.party_role >= 0 ? IN_PARTY : 0),
        player.affects,
        player.guild(),
        zeros<6>,  // alignment
        u8(player.character.pk_mode),
        outfit.mount,
        zeros<232>
    );
}

Bytes runs(u32 vid, bool it_does) { return packet_of(GC_WALK_MODE, vid, u8(it_does)); }

Bytes disappears(u32 vid) { return packet_of(GC_CHARACTER_DEL, vid); }

// The direction goes out in its own steps here, not in degrees as in appears.
Bytes moves(const Actor& actor, int motion, int argument, int milliseconds) {
    return packet_of(
        GC_MOVE,
        u8(motion),
        u8(argument),
        u8(actor.direction),
        actor.vid,
        place(actor.at),
        u32(0),
        u32(milliseconds)
    );
}

Bytes stands_at(const Actor& actor) { return sized_packet(GC_SYNC_POSITION, actor.vid, place(actor.at)); }

Bytes damage(u32 vid, int amount, DamageFlag how) { return packet_of(GC_DAMAGE_INFO, vid, u8(how), u32(amount)); }

Bytes sparkles(u32 vid, Sparkle how) { return packet_of(GC_SPECIAL_EFFECT, vid, u8(how)); }

Bytes health(const Actor& actor) {
    // most_hp must be above 0. The percentage is rounded down, so 1 of 300 gives 0; the exact
    // numbers go along.
    const int percent = actor.hp * 100 / actor.most_hp;
    return packet_of(GC_TARGET, actor.vid, u8(percent), u32(actor.hp), u32(actor.most_hp), zeros<261>);
}
// As long as health: 4 + 1 + 4 + 4 bytes of numbers and 261 more make 274.
Bytes no_target() { return packet_of(GC_TARGET, zeros<274>); }

Bytes dies(u32 vid) {
    constexpr std::array<u8, 3> SECONDS = {3, 5, 0};  // until it may rise here, in town, and does so by itself
    return packet_of(GC_DEAD, vid, SECONDS);
}

Bytes chat(int type, u32 vid, const std::string& text) {
    // The last 0 ends the text.
    return sized_packet(GC_CHAT, u8(type), vid, u8(0), as_bytes(text), u8(0));
}

Bytes whisper(const std::string& from, const std::string& text) {
    return sized_packet(GC_WHISPER, u8(0), fixed_text<25>(from), zeros<8>, as_bytes(text), u8(0));
}
Bytes nobody_to_whisper_to(const std::string& name) {
    return sized_packet(GC_WHISPER, u8(1), fixed_text<25>(name), zeros<8>, u8(0));
}

// ---- What the player has ----

Bytes point(u32 vid, int number, i64 value) {
    // The value is the new total, not the difference, so a repeated packet does no harm.
    return packet_of(GC_CHARACTER_POINT_CHANGE, zeros<3>, vid, u8(number), zeros<8>, value);
}

Bytes stones_and_bonuses(const Item* item) {
    // 77 bytes in all, with or without an item. A bonus takes 3 bytes: two of them fill 6, and
    // resize adds 39 zeros. More than 15 would be cut off, and the sockets must fit into the first
    // 32.
    constexpr size_t STONES = 8 * 4, BONUSES = 15 * 3;
    Bytes bytes(STONES);
    if (item) std::ranges::copy(packet_of(item->sockets), bytes.begin());
    for (const auto& [type, value] : item ? item->bonuses : Bonuses()) append(bytes, packet_of(u8(type), i16(value)));
    bytes.resize(STONES + BONUSES);
    return bytes;
}

Bytes cell(int number, const Item* item, Window in) {
    const bool storage = in == Window::storage, mall = in == Window::mall;
    // Storage and mall have a short packet of their own for an empty cell. In other windows it
    // goes out as a whole record with vnum 0.
    if (!item && (storage || mall)) return packet_of(u8(storage ? 86 : 129), u8(number));
    // The opcode depends on the window: storage and mall have their own, and the rest share 21,
    // where the next byte tells them apart.
    return packet_of(
        u8(storage ? 85 : mall ? 128 : 21),
        u8(in),
        u16(number),
        vnum_of(item),
        item ? item->count : 0,
        u32(0),
        item && item->kind->bound ? CANT_BE_GIVEN : 0,
        u8(0),
        stones_and_bonuses(item),
        zeros<72>
    );
}

Bytes quickslot(int position, const Quickslot& slot) {
    // An empty slot is told as a removal, with its position alone.
    if (slot.type == 0) return packet_of(GC_QUICKSLOT_DEL, u8(position));
    return packet_of(GC_QUICKSLOT_ADD, u8(position), slot.type, slot.value);
}

Bytes skills(const Character& character) {
    constexpr int MASTER = 20;  // from this level on one is one, and a greater one every ten levels
    Bytes packet = packet_of(GC_SKILL_LEVEL_NEW);
    // The place in the list is the skill's number, so unknown skills are sent too, with level 0.
    for (int skill = 0; skill < 255; ++skill) {
        const auto known = character.skills.find(skill);
        const int level = known == character.skills.end() ? 0 : known->second;
        // Level 19 gives grade 0, level 20 gives 2 and level 35 gives 3.
        append(packet, packet_of(u8(level < MASTER ? 0 : level / 10), u8(level), u32(0)));
    }
    return packet;
}

Bytes skill_group(const Character& character) { return packet_of(GC_SKILL_GROUP, u8(character.skill_group)); }

Bytes affected(int affect, int point, int by, int seconds) {
    return packet_of(GC_AFFECT_ADD, u32(affect), u8(point), u32(by), u32(0), u32(seconds), u32(0));
}
Bytes no_longer_affected(int affect, int point) { return packet_of(GC_AFFECT_REMOVE, u32(affect), u8(point)); }

// ---- Stories ----

Bytes script(const std::string& text, int skin) {
    // The text's length stands before it in 16 bits, so no 0 has to end it.
    return sized_packet(GC_SCRIPT, u8(skin), u16(text.size()), as_bytes(text));
}

Bytes quest(int number, const std::string& title) {
    constexpr u8 HAS_TITLE = 2;
    // The first number is the packet's whole length: 1 + 2 + 2 + 1 = 6, and 37 with the 31 bytes
    // of a title.
    if (title.empty()) return packet_of(GC_QUEST_INFO, u16(6), u16(number), u8(0));
    return packet_of(GC_QUEST_INFO, u16(37), u16(number), HAS_TITLE, fixed_text<31>(title));
}

// ---- Ground items and merchants ----

Bytes lies_there(const GroundItem& item) {
    constexpr u32 MONEY = 1;
    // What has no kind is a heap of gold.
    const u32 vnum = item.item.kind ? item.item.kind->vnum : MONEY;
    return packet_of(GC_ITEM_GROUND_ADD, place(item.at), u32(0), item.vid, vnum, zeros<85>);
}

Bytes shop(const Merchant& merchant) {
    constexpr size_t PLACE = 123;
    Bytes places(Merchant::WARES * PLACE);
    // Each ware is written at its own place, so the one at 2 starts at byte 246. Places without a
    // ware stay zero.
    for (const auto& [place, item] : merchant.wares.items())
        std::ranges::copy(packet_of(item.kind->vnum, item.kind->price, item.count), &places[size_t(place) * PLACE]);
    return sized_packet(GC_SHOP, u8(0), merchant.vid, places);
}
Bytes shop_answer(ShopAnswer answer) { return sized_packet(GC_SHOP, answer); }

// ---- Trades between players ----

namespace {

using enum ::Exchange::Kind;
// Filled up to one length whatever the news is, so callers give just the values that theirs needs.
template <class... Values> Bytes exchange(::Exchange::Kind news, bool mine, i64 value, const Values&... values) {
    constexpr size_t SIZE = 170;
    Bytes packet = packet_of(GC_EXCHANGE, news, u8(mine), value, values...);
    packet.resize(SIZE);
    return packet;
}

}  // namespace

Bytes exchange_starts(u32 with) { return exchange(START, false, with); }
Bytes exchange_item(bool mine, int position, const Item& item, int cell) {
    const u32 vnum = item.kind->vnum;
    const Bytes details = stones_and_bonuses(&item);
    return exchange(ADD_ITEM, mine, vnum, u8(0), u16(position), item.count, Window::bag, u16(cell), details);
}
// The position travels as the value itself, as does the yes or no in exchange_accepted, which
// becomes 1 or 0.
Bytes exchange_taken_back(bool mine, int position) { return exchange(REMOVE_ITEM, mine, position); }
Bytes exchange_gold(bool mine, i64 amount) { return exchange(SET_MONEY, mine, amount); }
Bytes exchange_accepted(bool mine, bool accepted) { return exchange(ACCEPT, mine, accepted); }
Bytes exchange_ends() { return exchange(END, false, 0); }

// ---- Workshops ----

namespace {

Bytes needed(const Recipe& recipe) {
    constexpr size_t MATERIALS = 5, MATERIAL = 8;
    Bytes list;
    for (const auto& [vnum, count] : recipe.needs) append(list, packet_of(vnum, count));
    // Five places of 8 bytes make 40: two materials leave 24 zeros, and a sixth would be cut off.
    list.resize(MATERIALS * MATERIAL);
    return list;
}

enum RefinePart : u8 { REFINE_CLEAR, REFINE_ADD, REFINE_OPEN = 3 };
// The 25 zeros take the room of the fields from TYPE to the recipe's number in refinement, and the
// 40 that of the materials, so the part stands at the same byte in both.
Bytes refine_part(RefinePart part) { return packet_of(GC_REFINE_INFORMATION_NEW, zeros<25>, u8(part), zeros<40>); }

// Like the exchanges, these share one length, and what a kind doesn't use is zero.
template <class... Values> Bytes cube_news(u8 kind, Values... values) {
    constexpr size_t SIZE = 183;
    Bytes packet = packet_of(GC_CUBE_RENEWAL, kind, values...);
    packet.resize(SIZE);
    return packet;
}

}  // namespace

Bytes no_refinements() { return refine_part(REFINE_CLEAR); }
Bytes refinements_end() { return refine_part(REFINE_OPEN); }
Bytes refinement(int cell, u32 vnum, const Recipe& recipe, int number) {
    constexpr u8 TYPE = 0, FROM_BAG = 1;
    const Bytes head = packet_of(GC_REFINE_INFORMATION_NEW, TYPE, u16(cell), vnum, recipe.makes, u8(0));
    // The recipe's number goes along beside the cell, so that several recipes for one item can be
    // told apart.
    return packet_of(head, u32(recipe.cost), u32(recipe.chance), FROM_BAG, u32(number), u8(REFINE_ADD), needed(recipe));
}

Bytes cube(bool open) { return cube_news(open ? 0 : 1); }
Bytes cube_recipe(int number, const Recipe& recipe) {
    return cube_news(2, u8(number), recipe.makes, recipe.count, u8(recipe.chance), needed(recipe));
}
Bytes cube_result(bool well) { return cube_news(3, u8(well)); }

Bytes sashes(bool open) { return packet_of(GC_SASH, u8(open ? 0 : 1), zeros<21>); }
// vnum 0 empties the slot. The packet is 23 bytes long, the same as in sashes.
Bytes sash_slot(int slot, u32 vnum) { return packet_of(GC_SASH, u8(vnum ? 2 : 3), u8(slot), vnum, zeros<16>); }

Bytes chest(const ItemKind& chest) {
    // The head is the opcode and three numbers of 4 bytes: the length, the chest and the count.
    // Three things inside make 13 + 24 = 37.
    constexpr u32 HEAD = 13, ENTRY = 8;
    const u32 count = u32(chest.holds.size());
    Bytes packet = packet_of(GC_CHESTDROP, HEAD + ENTRY * count, chest.vnum, count);
    for (const auto& [vnum, most] : chest.holds) append(packet, packet_of(vnum, most));
    return packet;
}

}  // namespace say

}  // namespace practice
