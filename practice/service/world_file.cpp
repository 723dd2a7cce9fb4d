/*
 * Builds the practice world from a JSON file and three more that lie beside it. Small readers turn
 * one JSON object each into a struct and fill in defaults; read_world_file() calls them in an
 * order that matters, since neighbours and shops need the first map, and better grades need the
 * smiths' recipes. Then holds_together() looks up the names and numbers that the parts use for
 * each other. A file that can't be read or a name that leads nowhere gives no world at all, with
 * the reasons in the log.
 */
#include "practice/service/world_file.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <set>

#include "engine/core/log.h"
#include "engine/data/cryptography.h"
#include "engine/files/json.h"
#include "engine/files/read_file.h"
#include "engine/platform/platform.h"
#include "engine/text/formula.h"
#include "engine/text/split.h"
#include "src/Guilds/mark_atlas.h"
#include "src/Services/skill_database.h"

namespace practice {

namespace {

constexpr float SECTOR = 25600;  // the side of the squares in which maps are measured
// A name's index is cast to WearSlot, so the order here has to follow that enum.
constexpr std::array<std::string_view, WEAR_SLOTS> SLOT_NAMES = {
    "body", "head", "shoes", "wrist", "weapon", "neck", "ear", "unique1", "unique2", "arrow", "shield"};

Span span(const Json& json) { return {json[0].as(0), json[1].as(0)}; }

// An empty or unknown name gives none, which means that the item can't be matched to a slot.
std::optional<WearSlot> wear_slot(const std::string& name) {
    const auto found = std::ranges::find(SLOT_NAMES, name);
    if (found == SLOT_NAMES.end()) return {};
    return WearSlot(found - SLOT_NAMES.begin());
}

constexpr std::pair<std::string_view, Window> STORAGES[] = {
    {"dragon_souls", Window::dragon_souls},
    {"materials", Window::materials},
    {"books", Window::books},
    {"stones", Window::stones},
    {"change_items", Window::change_items},
    {"costumes", Window::costumes},
};
// None for an empty or unknown name: the item then has no special storage.
std::optional<Window> storage(const std::string& name) {
    for (const auto& [known, window] : STORAGES)
        if (known == name) return window;
    return {};
}

// Rows of letters, one for each pixel; others stay empty.
Image painted(const std::vector<std::string>& rows) {
    const std::map<char, Color> PAINTS = {
        {'b', {0.1f, 0.27f, 0.5f}},
        {'o', {0.78f, 0.55f, 0.25f}},
        {'w', {0.95f, 0.93f, 0.85f}},
    };
    Image picture(16, 12);
    for (int y = 0; y < int(rows.size()); ++y)
        for (int x = 0; x < int(rows[y].size()); ++x)
            if (const auto paint = PAINTS.find(rows[y][x]); paint != PAINTS.end())
                picture.set_color(x, y, paint->second);
    return red_and_blue_swapped(std::move(picture));
}

Sockets sockets(const Json& json) { return {json[0].as(0u), json[1].as(0u), json[2].as(0u)}; }

// Reads objects whose keys are numbers in text: {"27": 3} becomes 27 -> 3. The result is sorted by
// number, whatever the order in the file.
std::map<u32, u32> numbers(const Json& json) {
    std::map<u32, u32> by_vnum;
    for (const auto& [vnum, number] : json.entries()) by_vnum[Json(vnum).as(0u)] = number.as(1u);
    return by_vnum;
}

// Places that aren't filled stay zero. Bonuses beyond the array's size are dropped, and as
// numbers() sorts by type, those are the ones with the highest types.
Bonuses bonuses(const Json& json) {
    Bonuses all = {};
    auto next = all.begin();
    for (const auto& [type, value] : numbers(json))
        if (next != all.end()) *next++ = {int(type), int(value)};
    return all;
}

// Lengths are given in metres and turned into the world's units here. The initializers have to
// keep the order in which ItemKind declares its fields.
ItemKind item(u32 vnum, const Json& json) {
    return {
        .vnum = vnum,
        .name = json.get("name", ""),
        .wear = wear_slot(json.get("wear", "")),
        .weapon = json.get("weapon", ""),
        .height = std::clamp(json.get("height", 1), 1, 3),
        .most = json.get("most", 1u),
        .price = json.get("price", i64(0)),
        .bound = json.get("bound", false),
        .damage = span(json["damage"]),
        .defence = json.get("defence", 0),
        .looks = json.get("looks", 0u),
        .reach = json.get("reach", 3.0f) * METRE,
        .hp = json.get("hp", 0),
        .sp = json.get("sp", 0),
        .sockets = sockets(json["sockets"]),
        .bonuses = bonuses(json["bonuses"]),
        .level = json.get("level", 0),
        .golden = json.get("golden", false),
        .kept_in = storage(json.get("kept_in", "")),
        .holds = numbers(json["holds"]),
        .pictured_as = json.get("pictured_as", vnum),
        .costume = json.get("costume", ""),
        .variant_of = json.get("variant_of", 0u),
        .races = json.get("races", std::vector<int>()),
    };
}

MonsterKind monster(u32 vnum, const Json& json) {
    MonsterKind kind = {
        .vnum = vnum,
        .name = json.get("name", ""),
        .level = json.get("level", 1),
        .length = json.get("length", 1.0f) * METRE,
        .hp = json.get("hp", 1),
        .damage = span(json["damage"]),
        .exp = json.get("exp", 0),
        .gold = span(json["gold"]),
        .aggressive = json.get("aggressive", false),
        .leads = json.get("leads", 0u),
        .poison = json.get("poison", 0),
        .back_after = json.get("back_after", 20.0),
    };
    // Drops are kept by item number, so an item has one chance for each monster.
    for (const auto& [drop, chance] : json["drops"].entries()) kind.drops[Json(drop).as(0u)] = chance.as(0.0);
    return kind;
}

MerchantKind merchant(u32 vnum, const Json& json) {
    return {
        .vnum = vnum,
        .name = json.get("name", ""),
        .sells = json.get("sells", std::vector<u32>()),
        .orders = json.get("orders", ""),
        .workshop = json.get("workshop", ""),
        .walks = json.get("walks", 1.0f),
        .animal = json.get("animal", false),
        .thing = json.get("thing", false),
    };
}

MapKind map(const Json& json) {
    MapKind map = {.name = json.get("name", ""), .music = json.get("music", "")};
    // The size is told in sectors: 4 by 5 becomes 102400 by 128000. The area is set before the
    // first place is asked for, because places are measured on the map.
    map.area = {json.get("base", Vec2()), json.get("size", Vec2()) * SECTOR};
    const auto place = [&map](const Json& of, std::string_view name) { return map.place(of.get(name, Vec2())); };
    map.start = place(json, "start");
    for (const Json& pack : json["monsters"].items())
        map.packs.push_back(
            {pack.get("vnum", 0u), pack.get("count", 1), place(pack, "at"), pack.get("radius", 0.0f) * METRE}
        );
    for (const Json& stand : json["merchants"].items())
        map.stands.push_back({
            .vnum = stand.get("vnum", 0u),
            .at = place(stand, "at"),
            .direction = stand.get("direction", 0),
            .radius = stand.get("radius", 0.0f) * METRE,
            .count = stand.get("count", 1),
        });
    // The arrival point stays as the file has it, since it belongs to another map that may not
    // have been read yet; read_world_file() converts it at the end.
    for (const Json& gate : json["gates"].items())
        map.gates.push_back({gate.get("vnum", 0u), place(gate, "at"), gate.get("to", ""), gate.get("arrive", Vec2())});
    return map;
}

// The position stays empty here; neighbour() sets one for those who stand in the village.
AccountKind::Start character(const Json& json) {
    return {
        .name = json.get("name", ""),
        .race = json.get("race", 0),
        .level = json.get("level", 1),
        .items = json.get("items", std::vector<u32>()),
        .gold = json.get("gold", i64(500)),
        .at = {},
    };
}

AccountKind account(const Json& json) {
    AccountKind account = {
        .password = json.get("password", ""),
        .delete_code = json.get("delete_code", ""),
        .storage_code = json.get("storage_code", ""),
        .bought = json.get("bought", std::vector<u32>()),
        .kingdom = json.get("kingdom", 0),
    };
    for (const Json& one : json["characters"].items()) account.characters.push_back(character(one));
    return account;
}

// Nobody else can log in as one.
AccountKind neighbour(const std::string& name, const Json& json, const MapKind& village) {
    // The character is read from the neighbour's own object, and its name then comes from the key
    // under which that object stands.
    AccountKind account = {.kingdom = json.get("kingdom", 1), .characters = {character(json)}, .neighbour = true};
    // Eight letters, drawn anew at each reading: a byte of 30 gives 30 % 26 = 4, an 'e'.
    for (const u8 byte : random_bytes(8)) account.password += char('a' + byte % 26);
    account.characters[0].name = name;
    account.characters[0].at = village.place(json.get("at", Vec2()));
    return account;
}

// The position is measured on the village, so that map has to be read first.
ShopKind shop(const Json& json, const MapKind& village) {
    ShopKind kind = {
        .sign = json.get("sign", ""),
        .model = json.get("model", 30000u),
        .at = village.place(json.get("at", Vec2())),
        .direction = json.get("direction", 0),
    };
    for (const Json& ware : json["wares"].items())
        kind.wares.push_back({ware.get("vnum", 0u), ware.get("count", 1u), ware.get("price", i64(1))});
    return kind;
}

SkillKind skill(const Json& json) {
    return {
        .kind = json.get("kind", ""),
        .wait = json.get("wait", 0.0),
        .reach = json.get("reach", 0.0f),
        .with = json.get("with", ""),
        .lasts = json.get("lasts", 0),
        .affect = json.get("affect", -1),
        .toggles = json.get("toggles", false),
        .cures = json.get("cures", false),
    };
}

// Keeps the order of the file. For the smiths' recipes the length of the list counts as well: it
// says how many grades add_grades() makes.
std::vector<Recipe> recipes(const Json& json) {
    std::vector<Recipe> all;
    for (const Json& one : json.items())
        all.push_back({
            .makes = one.get("makes", 0u),
            .count = one.get("count", 1u),
            .chance = one.get("chance", 100),
            .cost = one.get("cost", i64(0)),
            .needs = numbers(one["needs"]),
        });
    return all;
}

// Times are told in hours from now on.
MallKind::Offer offer(const Json& json) {
    constexpr int HOUR = 3600;
    // Offers count from the moment of reading, so reading the file again starts their time afresh.
    // With ends_in 5 an offer ends 18000 seconds from now; 0 stands for no end and is stored as
    // time 0.
    const i64 now = i64(platform.unix_time());
    const int ends = json.get("ends_in", 0);
    return {
        .category = json["in"][0].as(0),
        .subcategory = json["in"][1].as(0),
        .article =
            {
                .vnum = json.get("vnum", 0u),
                .price = json.get("price", i64(0)),
                .top = json.get("top", -1),
                .discount = json.get("discount", u8(0)),
                .time = ends ? now + ends * HOUR : 0,
                .added = now - json.get("came_before", 1000) * HOUR,
                .max = json.get("left", 1000),
                .currency = json.get("tokens", false) ? ItemShopArticle::VALUTA_GETTONE : u8(0),
            },
    };
}

MallKind mall(const Json& json) {
    const Json wheel = json["wheel"];
    MallKind mall = {.coins = json.get("coins", i64(0))};
    for (const Json& one : json["offers"].items()) {
        mall.offers.push_back(offer(one));
        // Numbered from 1 in the order of the file, as the offer has already been added when the
        // size is taken. An offer inserted further up shifts the numbers of those after it.
        mall.offers.back().article.id = u32(mall.offers.size());
    }
    // The costs' fixed size sets the number of tiers, so there is a list of prizes for each cost
    // even where the file has none. The wheel indexes both with the same tier, and
    // holds_together() finds the empty lists.
    for (size_t tier = 0; tier < mall.wheel.costs.size(); ++tier) {
        mall.wheel.costs[tier] = wheel["costs"][tier].as(i64(0));
        mall.wheel.prizes.push_back(numbers(wheel["prizes"][tier]));
    }
    mall.wheel.spins = wheel.get("spins", 0);
    mall.wheel.jackpot = wheel.get("jackpot", i64(0));
    return mall;
}

// Shared by monsters, merchants and items: the key becomes the number, and the reader gets it too,
// because the struct keeps its own copy.
template <class Kind> std::map<u32, Kind> by_vnum(const Json& json, Kind (*read)(u32, const Json&)) {
    std::map<u32, Kind> kinds;
    for (const auto& [name, value] : json.entries()) {
        const u32 vnum = Json(name).as(0u);
        kinds[vnum] = read(vnum, value);
    }
    return kinds;
}

// Nothing, with a line in the log, when it isn't there or isn't sound.
std::optional<Json> read(const std::filesystem::path& path) {
    // A file that can't be read is parsed as empty text, so that both kinds of failure end in the
    // same line of the log.
    const ParsedJson parsed = parse_json(as_text(read_file(path).value_or(Bytes())));
    if (parsed.error.empty()) return parsed.value;
    log_error("%s, line %d: %s", path.string(), parsed.row, parsed.error);
    return {};
}

// Costumes are ruled out first, so a costume worn on the body gets no grades. Dragon souls have
// their own fixed number; other weapons and body armour get as many as there are smiths' recipes.
int highest_grade(const ItemKind& kind, int of_smiths) {
    if (!kind.costume.empty()) return 0;
    if (kind.kept_in == Window::dragon_souls) return SOUL_GRADES - 1;
    return kind.wear == WEAPON || kind.wear == BODY ? of_smiths : 0;
}

// Better grades of an item have the numbers that follow its own.
void add_grades(std::map<u32, ItemKind>& items, int highest) {
    constexpr int PERCENT_A_GRADE = 8;
    // Goes through a copy, because the loop adds to items: otherwise it would come upon the new
    // grades and give them grades of their own.
    for (const auto& [vnum, kind] : std::map(items))
        for (int grade = 1; grade <= highest_grade(kind, highest); ++grade) {
            ItemKind better = kind;
            // Reckoned from the first item and not from the grade before, in whole numbers: damage
            // 50 at grade 3 becomes 50 * 124 / 100 = 62.
            const auto raise = [grade](auto& number) { number = number * (100 + PERCENT_A_GRADE * grade) / 100; };
            better.vnum += u32(grade);
            better.pictured_as += u32(grade);  // clients find the first one's picture when there is no other
            better.refined = grade;
            // Grade 3 costs four times the first price.
            better.price *= 1 + grade;
            raise(better.damage.least);
            raise(better.damage.most);
            raise(better.defence);
            // Replaces whatever the file has under that number, so the numbers after a weapon or
            // body armour have to be left free for its grades.
            items[better.vnum] = better;
        }
}

// Whatever is named somewhere has to be there.
class Check {
public:
    explicit Check(const std::string& path) : _path(path) {}
    // Takes a map or a set, as it only asks whether the key is there. It goes on after a failure,
    // so one reading logs all the missing names and not just the first.
    void named(const auto& kinds, const auto& name, std::string_view what, const std::string& by) {
        if (kinds.contains(name)) return;
        log_error("%s: %s names %s %s, which isn't there", _path, by, what, name);
        sound = false;
    }
    void that(bool holds, std::string_view otherwise) {
        if (holds) return;
        log_error("%s: %s", _path, otherwise);
        sound = false;
    }
    bool sound = true;

private:
    // A reference, so the path has to outlive the check.
    const std::string& _path;
};

// Has to run after add_grades(), so that drops, wares and recipes may name the better grades,
// which the file itself doesn't list.
bool holds_together(const WorldFile& world, const std::string& path) {
    Check check(path);
    // The maps are kept in a list; their names are gathered first, so that a gate may lead to a
    // map further down.
    std::set<std::string> maps;
    for (const MapKind& map : world.maps) maps.insert(map.name);
    for (const MapKind& map : world.maps) {
        for (const auto& pack : map.packs) check.named(world.monsters, pack.vnum, "monster", map.name);
        for (const auto& stand : map.stands) check.named(world.merchants, stand.vnum, "merchant", map.name);
        for (const auto& gate : map.gates) check.named(maps, gate.to, "map", map.name);
    }
    for (const auto& [vnum, kind] : world.monsters) {
        for (const auto& [drop, chance] : kind.drops) check.named(world.items, drop, "item", kind.name);
        // 0 means that it leads nobody.
        if (kind.leads != 0) check.named(world.monsters, kind.leads, "monster", kind.name);
    }
    for (const auto& [vnum, kind] : world.merchants)
        for (const u32 item : kind.sells) check.named(world.items, item, "item", kind.name);
    for (const auto& [name, account] : world.accounts)
        for (const auto& character : account.characters)
            for (const u32 item : character.items) check.named(world.items, item, "item", character.name);
    for (const auto& [name, account] : world.accounts)
        for (const u32 item : account.bought) check.named(world.items, item, "item", name);
    // Neighbours are kept among the accounts, so that is where the members of guilds and the
    // owners of shops are looked up.
    for (const auto& [name, people] : world.guilds)
        for (const std::string& who : people) check.named(world.accounts, who, "neighbour", name);
    for (const auto& [name, shop] : world.shops) {
        check.named(world.accounts, name, "neighbour", "a shop");
        for (const auto& ware : shop.wares) check.named(world.items, ware.vnum, "item", name);
    }
    for (const auto& items : world.first_items)
        for (const u32 item : items) check.named(world.items, item, "item", "first_items");
    for (const auto& [vnum, kind] : world.items)
        for (const auto& [held, count] : kind.holds) check.named(world.items, held, "item", kind.name);
    for (const auto* recipes : {&world.grades, &world.brews})
        for (const Recipe& recipe : *recipes) {
            // A recipe may leave out what it makes; 0 is then no item to look for.
            if (recipe.makes) check.named(world.items, recipe.makes, "item", "a recipe");
            for (const auto& [needed, count] : recipe.needs) check.named(world.items, needed, "item", "a recipe");
        }
    for (const auto* sashes : {&world.doubled_sashes, &world.armoured_sashes})
        for (const auto& [sash, better] : *sashes) {
            check.named(world.items, sash, "item", "a sash");
            check.named(world.items, better, "item", "a sash");
        }
    for (const MallKind::Offer& offer : world.mall.offers)
        check.named(world.items, offer.article.vnum, "item", "the mall");
    for (const auto& prizes : world.mall.wheel.prizes) {
        for (const auto& [prize, most] : prizes) check.named(world.items, prize, "item", "the fortune wheel");
        // Without this a draw would have nothing to choose from. With 0 spins nobody gets as far
        // as a draw, so empty tiers are allowed.
        check.that(!prizes.empty() || world.mall.wheel.spins == 0, "a tier of the fortune wheel has no prizes");
    }
    check.that(!world.maps.empty(), "there is no map");
    return check.sound;
}

}  // namespace

// The formula is worked out with k as the skill's strength at that level and cut to a whole
// number; one that can't be evaluated costs 0.
int SkillKind::price(int level) const { return int(evaluate(PRICE, "k", SkillDatabase::potenza(level)).value_or(0)); }

// With no weapon named, any hand will do, even an empty one. Otherwise one of the words between
// the bars has to match: "Sword|Bow" suits a weapon of kind "sword". Only the skill's words are
// put into lower case, so the item's have to be written that way.
bool SkillKind::suits(const ItemKind* weapon) const {
    const auto is_in_hand = [weapon](std::string_view kind) {
        return weapon && std::ranges::equal(kind, weapon->weapon, {}, [](unsigned char c) { return std::tolower(c); });
    };
    return with.empty() || std::ranges::any_of(split(with, '|'), is_in_hand);
}

// Both ends can come up. A most below least counts as least, so {5, 0} always gives 5.
int Span::draw() const { return platform.random_whole(least, std::max(least, most)); }

std::optional<WorldFile> read_world_file(const std::string& path) {
    const std::optional<Json> found = read(path);
    if (!found) return {};
    const Json& json = *found;
    WorldFile world;
    for (const auto& [name, value] : json["accounts"].entries()) world.accounts[name] = account(value);
    for (const Json& value : json["first_items"].items()) world.first_items.push_back(value.as(std::vector<u32>()));
    for (const Json& value : json["maps"].items()) world.maps.push_back(map(value));
    // Neighbours and shops stand on the first map. Without one they are skipped, and
    // holds_together() then turns the world down.
    if (!world.maps.empty()) {
        const MapKind& village = world.maps.front();
        // Comes after the players' accounts, so a neighbour of the same name replaces the account.
        for (const auto& [name, value] : json["neighbours"].entries())
            world.accounts[name] = neighbour(name, value, village);
        for (const auto& [name, value] : json["shops"].entries()) world.shops[name] = shop(value, village);
    }
    for (const auto& [name, people] : json["guilds"].entries())
        world.guilds[name] = people.as(std::vector<std::string>());
    for (const auto& [name, rows] : json["guild_marks"].entries())
        world.guild_marks[name] = painted(rows.as(std::vector<std::string>()));
    world.monsters = by_vnum(json["monsters"], monster);
    world.merchants = by_vnum(json["merchants"], merchant);
    world.items = by_vnum(json["items"], item);
    bool all_read = true;
    // A file that fails is read on as an empty one and only noted in all_read, so the others are
    // still tried and their errors logged too.
    const auto beside = [&](const char* file) {
        const std::optional<Json> other = read(std::filesystem::path(path).replace_filename(file));
        all_read &= other.has_value();
        return other.value_or(Json());
    };
    const Json workshops = beside("workshops.json");
    world.grades = recipes(workshops["grades"]);
    world.brews = recipes(workshops["brews"]);
    for (const auto& [number, set] : workshops["bonuses"].entries())
        world.bonus_sets[Json(number).as(0)] = numbers(set);
    world.doubled_sashes = numbers(workshops["doubled_sashes"]);
    world.armoured_sashes = numbers(workshops["armoured_sashes"]);
    world.mall = mall(beside("mall.json"));
    // Needs both the items and the smiths' recipes: nine recipes give a sword nine better grades.
    add_grades(world.items, int(world.grades.size()));
    for (const auto& [number, value] : beside("skills.json").entries()) world.skills[Json(number).as(0)] = skill(value);
    // The check stands first so that it runs, and logs what it finds, even when a file beside this
    // one has failed.
    if (!holds_together(world, path) || !all_read) return {};
    // A gate's end is measured on the other map.
    for (MapKind& from : world.maps)
        for (auto& gate : from.gates)
            gate.arrive = std::ranges::find(world.maps, gate.to, &MapKind::name)->place(gate.arrive);
    return world;
}

}  // namespace practice
