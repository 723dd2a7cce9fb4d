// Whoever stands on a map.
#pragma once

#include <array>
#include <optional>
#include <set>
#include <string>

#include "engine/core/wait.h"
#include "practice/service/accounts.h"

namespace practice {

class Exchange;
class GameMap;
class Line;

enum class ActorKind : u8 { MONSTER = 0, MERCHANT = 1, PLAYER = 6, PET = 10 };  // as the client counts them

// Of players, as clients count them.
enum Race : u32 { WARRIOR, ASSASSIN_WOMAN, SURA, SHAMAN_WOMAN, WARRIOR_WOMAN, ASSASSIN, SURA_WOMAN, SHAMAN, WOLFMAN };

struct Actor {
    u32 vid = 0;
    ActorKind kind = ActorKind::MONSTER;
    u32 race = 0;  // of monsters and merchants the vnum
    std::string name;
    int level = 1;
    Vec2 at = {};
    int direction = 0;  // in steps of 5 degrees
    int hp = 1, most_hp = 1;
    u64 affects = 0;      // what one sees working on it, by bits
    int party_role = -1;  // -1: it is in no party

    bool dead() const { return hp <= 0; }
    void turn_to(Vec2 place);
    void turn(int degrees) { direction = degrees / 5; }
};

struct Monster : Actor {
    const MonsterKind* type = nullptr;
    const MapKind::Pack* pack = nullptr;
    u32 prey = 0;           // the player whom it attacks
    double acts_at = 0;     // when it does something again
    double struck_at = -1;  // when its last bite began
};

inline constexpr u32 HORSE = 20104;  // what people here ride

// One of a crowd: looks like a player, and goes about.
struct Passerby : Actor {
    Outfit outfit;
    int kingdom = 1;
    bool strolls = false;  // rather than runs
    bool on_way = false;
    double acts_at = 0;
};

struct Merchant : Actor {
    static constexpr int WARES = 40;

    const MerchantKind* type = nullptr;
    const MapKind::Stand* stand = nullptr;
    double acts_at = 0;  // if it strolls
    Bag wares{WARES};    // as the shop shows them
};

struct GroundItem {
    u32 vid = 0;
    Vec2 at = {};
    Item item;  // of no kind: money
    i64 gold = 0;
};

// A character in the game. Tests bring it into any situation:
//
//     service.player("Arvid").hurt(40);
//     service.player("Arvid").warp("map_b2");
class Player : public Actor {
public:
    static constexpr u64 HUNTS_BY_ITSELF = u64(1) << 53;  // among what works on it

    Player(Line& its_line, Character& its_character, GameMap& its_map, u32 its_vid);

    Line& line;
    Character& character;
    GameMap& map;
    u32 target = 0;              // whose health it sees
    u32 mount = 0;               // what it rides; 0: it is on foot
    bool bow_drawn = false;      // it will shoot at whom it aims next
    bool longer_chains = false;  // of blows, by a skill that it switches on and off
    Outfit outfit() const;
    u32 guild() const;                   // 0: none
    const Merchant* merchant = nullptr;  // with whom it trades
    Ref<Exchange> exchange;              // with another player
    u32 looks_into = 0;                  // the shop of this character; 0: none
    std::set<u32> shown_wares = {};      // in other players' shops, by number
    double moved_at = 0;                 // when it last said where it is
    std::optional<int> asked_for = {};   // the number that it has to read from a picture before it may fight on
    struct GuildList {
        u8 tab = 0;
        u32 page = 1;
    } guild_list = {};  // the one that it has asked for last

    Bag* bag(Window place);               // its own, or its account's; null: there is no such place
    std::set<Window> open_storages = {};  // of the account
    std::map<int, Task> recoveries = {};  // by ailment, each planned for when its time is over

    // ---- What happens to it ----
    void hear(const std::string& text);
    void tell_client(const std::string& command);  // that its client follows: "ShowMeMallPassword"
    void ride(u32 what);                           // 0: it dismounts
    void hurt(int damage);
    void heal(int points);
    void kill() { hurt(hp); }
    void rise(bool in_village);
    void warp(const std::string& map_name);  // to where one starts there
    void warp(const std::string& map_name, Vec2 to);
    void travel(const std::string& map_name, Vec2 to);  // its client makes the world anew, also if it is the same map

    // ---- What it gains and loses. Each is told to the client. ----
    bool take(const Item& item);  // false: there is no room
    void put_item(int cell, const Item& item, Window in = Window::bag);
    void remove_item(int cell, u32 count, Window from = Window::bag);
    void gain_exp(i64 exp);
    // Where what lay in these cells of the bag is now; nothing: it is gone.
    void follow_on_quickslots(const std::map<int, std::optional<int>>& moved);
    void strengthen(int skill, int level, const SkillKind& how);
    void weaken(int skill);  // it no longer works on it
    bool is_strengthened(int skill) const { return _lasting.contains(skill); }
    int strength() const;  // that its lasting and passive skills add to each blow
    void wait_for(int skill, double seconds);
    double waits_for(int skill) const;  // seconds until it can use it again
    void refresh_points();              // after any change of the character's numbers
    void refresh_look();                // after a change of what it wears or rides, and of what works on it
    void recover();                     // a little, now and then
    void remember();                    // where it stands and how it is, for the next time

private:
    void tell_cell(int cell, Window in);
    bool take_soul(const Item& item);
    void offer_riding_skills();
    std::array<i64, 255> points() const;

    std::array<i64, 255> _told = {};
    bool _told_all = false;
    double _since = 0;  // when it was last remembered
    struct Lasting {
        int strength;
        int affect;
        double until;
    };
    std::map<int, Lasting> _lasting;  // by skill
    std::map<int, double> _ready_at;  // the skills that it has used
};

}  // namespace practice
