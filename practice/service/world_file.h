// Who and what there is in the practice world. practice/world.json says it, for the service as for whoever makes the
// models, names and icons: that file is the one place to add a monster, an item or a merchant.
//
// Places in the file are metres from the map's corner; here they are server units (centimetres), like everywhere else.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"
#include "engine/data/image.h"
#include "src/Rules/item_shop_articles.h"
#include "src/Services/item_record.h"
#include "src/Services/metre.h"

namespace practice {

enum WearSlot { BODY, HEAD, SHOES, WRIST, WEAPON, NECK, EAR, UNIQUE1, UNIQUE2, ARROW, SHIELD, WEAR_SLOTS };

struct Span {  // from the least to the most, both included
    int least = 0;
    int most = 0;
    int draw() const;
};

// What an item has room for, and the stones in it, as clients know them.
using Sockets = std::array<u32, 3>;
enum Socket : u32 { NO_SOCKET, SILVER_SOCKET, GOLD_SOCKET };  // both are empty; higher numbers are stones

// Item packets name the place where a cell is. The mall has packets of its own, and no number.
enum class Window : u8 {
    mall = 0,
    bag = 1,
    dragon_souls = 2,
    storage = 4,
    materials = 6,
    books,
    stones,
    change_items,
    costumes,
    switchbot,  // whose bonuses are drawn anew
    companion = 13,
};

constexpr int SOUL_GRADES = 5, SOULS_OF_A_GRADE = 36;  // dragon souls lie by their grade

using Bonuses = std::array<ItemBonus, 7>;  // those without a type come last

struct ItemKind {
    u32 vnum = 0;
    std::string name = {};
    std::optional<WearSlot> wear = {};
    std::string weapon = {};  // its kind: "sword", "bow"
    int height = 1;           // in cells of the bag
    u32 most = 1;             // in one cell
    i64 price = 0;
    i64 paid() const { return price / 5; }  // by a merchant to whom one sells it
    bool bound = false;                     // nobody can give it to another
    Span damage = {};
    int defence = 0;
    u32 looks = 0;         // of what one puts on or rides: the number by which clients know it
    float reach = 0;       // of a weapon
    int hp = 0, sp = 0;    // what it gives back when it is used up
    int refined = 0;       // its grade: from 7 on it shines
    Sockets sockets = {};  // when it is new; so with the next
    Bonuses bonuses = {};
    int level = 0;                       // decides what a sixth bonus takes
    bool golden = false;                 // a stone that only golden sockets take
    std::optional<Window> kept_in = {};  // the special storage that takes it
    std::map<u32, u32> holds = {};       // one of these is in it, and so many of them
    u32 pictured_as = 0;                 // whose icon and model it has; mostly its own
    std::string costume = {};            // it only changes how one looks: "body", "hair" or "mount"
    u32 variant_of = 0;                  // the same costume for other races
    std::vector<int> races = {};         // whom it suits; none: everybody
};

struct MonsterKind {
    u32 vnum = 0;
    std::string name = {};
    int level = 1;
    float length = METRE;  // from its nose to its tail
    int hp = 1;
    Span damage = {};
    int exp = 0;
    Span gold = {};
    bool aggressive = false;           // attacks whoever comes near
    u32 leads = 0;                     // what beasts hunt with it
    int poison = 0;                    // how many seconds its bite goes on working
    double back_after = 0;             // seconds after its death
    std::map<u32, double> drops = {};  // item, and how probable it is
};

struct MerchantKind {  // and others who belong to a place
    u32 vnum = 0;
    std::string name = {};
    std::vector<u32> sells = {};
    std::string orders = {};    // what the client has to do when one talks to him: "ShowMeSafeboxPassword"
    std::string workshop = {};  // what they do with what one hands them: "refine", "brew" or "sashes"
    float walks = 1;            // metres a second
    bool animal = false;
    bool thing = false;  // of those that stand on the land: a chest
};

struct MapKind {
    struct Pack {  // monsters that live around the same place
        u32 vnum = 0;
        int count = 0;
        Vec2 at = {};
        float radius = 0;
    };
    struct Stand {
        u32 vnum = 0;  // of the merchant
        Vec2 at = {};
        int direction = 0;  // in degrees
        float radius = 0;   // in which they stroll
        int count = 1;
    };
    struct Gate {
        u32 vnum = 0;  // by which clients know its name
        Vec2 at = {};
        std::string to = {};
        Vec2 arrive = {};
    };
    std::string name = {};
    std::string music = {};  // a file of bgm/
    Rect area = {};
    Vec2 start = {};
    std::vector<Pack> packs = {};
    std::vector<Stand> stands = {};
    std::vector<Gate> gates = {};

    Vec2 place(Vec2 metres) const { return area.position + metres * METRE; }
};

struct AccountKind {
    struct Start {  // a character that is there from the beginning
        std::string name = {};
        int race = 0;
        int level = 1;
        std::vector<u32> items = {};
        i64 gold = 500;
        std::optional<Vec2> at = {};  // on the first map; nothing: where all begin
    };
    std::string password = {};
    std::string delete_code = {};   // what the player types to delete a character,
    std::string storage_code = {};  // and to open his storage
    std::vector<u32> bought = {};   // what waits in the mall
    int kingdom = 0;                // 0: not chosen yet
    std::vector<Start> characters = {};
    bool neighbour = false;  // played by the service itself
};

// A neighbour's own, on the first map.
struct ShopKind {
    struct Ware {
        u32 vnum = 0, count = 1;
        i64 price = 0;
    };
    std::string sign = {};  // the digit of its style, and the title
    u32 model = 30000;
    Vec2 at = {};
    int direction = 0;  // in degrees
    std::vector<Ware> wares = {};
};

struct SkillKind {
    static constexpr const char* PRICE = "8 + 100 * k";  // in SP; k is its power at a level

    std::string kind = {};  // "blow", "charge", "shot", "friend", "around", "myself" or "passive"
    double wait = 0;        // seconds until it can be used again
    float reach = 0;
    std::string with = {};  // the weapons, "SWORD|TWO_HANDED"; empty: any, or none
    int lasts = 0;          // seconds for which it makes stronger
    int affect = -1;        // the bit by which others see that; -1: they don't
    bool toggles = false;   // the next use ends it
    bool cures = false;     // poison

    int price(int level) const;
    bool suits(const ItemKind* weapon) const;
};

// What becomes of what, in the hands of those who know how.
struct Recipe {
    u32 makes = 0;
    u32 count = 1;
    int chance = 100;  // in percent
    i64 cost = 0;
    std::map<u32, u32> needs = {};
};

// What its item mall sells, and what one can win there.
struct MallKind {
    struct Offer {
        int category = 0, subcategory = 0;
        ItemShopArticle article = {};
    };
    struct Wheel {
        std::array<i64, 3> costs = {};                // in coins, by tier
        int spins = 0;                                // that one may make in a day, with tickets and with coins
        i64 jackpot = 0;                              // at the beginning
        std::vector<std::map<u32, u32>> prizes = {};  // of each tier; one of these, so many of them at most
    };
    i64 coins = 0;  // that every account begins with
    std::vector<Offer> offers = {};
    Wheel wheel = {};
};

struct WorldFile {
    std::map<std::string, AccountKind> accounts = {};
    std::map<std::string, std::vector<std::string>> guilds = {};  // neighbours; the first one leads it
    std::map<std::string, Image> guild_marks = {};                // red and blue as clients send them
    std::map<std::string, ShopKind> shops = {};                   // by neighbour
    std::vector<std::vector<u32>> first_items = {};               // of new characters, by class
    std::vector<MapKind> maps = {};
    std::map<u32, MonsterKind> monsters = {};
    std::map<u32, MerchantKind> merchants = {};
    std::map<u32, ItemKind> items = {};
    std::map<int, SkillKind> skills = {};  // from skills.json beside this file
    // From workshops.json there: what the next grade of anything takes, and what can be brewed.
    std::vector<Recipe> grades = {}, brews = {};
    std::map<int, std::map<u32, u32>> bonus_sets = {};             // the highest value of each bonus, by kind of item
    std::map<u32, u32> doubled_sashes = {}, armoured_sashes = {};  // what becomes of each, with another or a weapon
    MallKind mall = {};                                            // from mall.json there
};

// Nothing, with a line in the log for each mistake, when the world doesn't hold together.
std::optional<WorldFile> read_world_file(const std::string& path);

}  // namespace practice
