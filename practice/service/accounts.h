// Who plays, and how far they have come: all that survives the service's end.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "practice/service/bag.h"
#include "practice/service/village/card_game.h"

class Json;

namespace practice {

struct Quickslot {
    static constexpr u8 EMPTY = 0, ITEM = 1, SKILL = 2;  // 3 is an emotion
    u8 type = EMPTY;
    u16 value = 0;
};

// How far somebody has come in a story.
struct QuestProgress {
    int stage = 0;
    int count = 0;
    std::string word = {};  // that he has said
};

// The shaman who goes along with somebody.
struct Companion {
    std::string name = {};  // empty: there is none
    int sex = 0;            // 0: male
    int level = 1;
    i64 exp = 0;
    int points = 0;                  // that his skills can be raised by
    std::array<int, 6> skills = {};  // levels
    std::array<int, 6> uses = {};    // 0: he uses that one
    bool summoned = false;

    int intelligence() const { return 10 + 2 * level; }
    i64 next_exp() const { return 100 * i64(level); }
};

// What others see of what somebody wears and rides, in the client's numbers. 0: nothing.
struct Outfit {
    static constexpr u32 OWN_HAIR = 1000;  // no hat: with 0, a client leaves the last one on
    u32 body = 0, weapon = 0, hair = 0, sash = 0, mount = 0;
};

struct Character {
    u32 id = 0;
    std::string name;
    int race = 0;   // 0 to 7: class and sex
    int shape = 0;  // one of two looks
    int level = 1;
    i64 exp = 0;
    i64 gold = 0;
    int hp = 0, sp = 0;
    int st = 4, ht = 4, dx = 4, iq = 4;
    int stat_points = 0, skill_points = 0;
    int skill_group = 0;  // 1 or 2, as its first skill says
    int pk_mode = 0;
    std::string partner = {};  // whom he has married
    int love = 0;
    double minutes = 0;  // played
    std::string map;
    Vec2 at = {};
    Bag bag;
    std::map<Window, Bag> storages = {};  // those of one kind of thing each, as far as he has used them
    Companion companion = {};
    std::array<Quickslot, 36> quickslots;
    std::map<int, int> skills;  // levels
    std::map<std::string, QuestProgress> quests;
    std::optional<CardGame> cards = {};     // the game that he has paid for
    std::vector<std::string> friends = {};  // by name
    bool hunts_on = false;                  // by itself, on the map to which he is on his way

    int most_hp() const { return 80 + 20 * level + 10 * ht; }
    int most_sp() const { return 40 + 10 * level + 10 * iq; }
    i64 next_exp() const { return 100 * i64(level) * (level + 1) / 2; }
    const Item* weapon() const { return bag.at(Bag::worn(WEAPON)); }
    Bag& storage(Window place);
    int defence() const;
    Outfit outfit() const;  // without a mount
};

// A new one, at the start of the first map.
std::unique_ptr<Character> new_character(const WorldFile& world, const AccountKind::Start& start);

struct Purchase {                   // in the item mall
    static constexpr u32 SPIN = 1;  // in place of an item: one of the fortune wheel
    i64 time = 0;                   // Unix seconds
    u32 vnum = 0;
    u32 count = 1;
    i64 price = 0;
    u8 currency = 0;
};

struct Account {
    const AccountKind* kind = nullptr;
    std::string name;
    int kingdom = 0;
    std::array<std::unique_ptr<Character>, 5> characters;
    std::string storage_code = {};
    Bag storage{STORAGE_ROWS * Bag::WIDTH};
    Bag mall{MALL_ROWS * Bag::WIDTH};  // bought, and not fetched yet
    i64 coins = 0;                     // of the item mall
    std::vector<Purchase> purchases = {};

    Character* character(const std::string& its_name);  // null: it has none of that name

    static constexpr int STORAGE_ROWS = 18, MALL_ROWS = 9;
};

// One for each account of the world's file. Those of the state are as they were left, the others begin.
std::map<std::string, Account> read_accounts(const WorldFile& world, const Json& state);
Json written(const std::map<std::string, Account>& accounts);

Json written(const Item& item);
std::optional<Item> read_item(const WorldFile& world, const Json& saved);  // nothing: there is no such kind any more

}  // namespace practice
