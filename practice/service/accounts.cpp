/*
 * Converts accounts, with their characters, bags and purchases, to the JSON state and back, and
 * makes new ones from what the world file lists. Loading begins each account afresh from its
 * AccountKind and then lays the saved state over it, so a value that was not saved keeps its
 * starting value. Each written function has a reader that expects the same keys, so the two must
 * change together. Items and accounts point to their kinds inside the WorldFile, which therefore
 * has to outlive them and stay in place.
 */
#include "practice/service/accounts.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/files/json.h"
#include "engine/platform/platform.h"
#include "src/Rules/classes.h"

namespace practice {

namespace {

// The whole numbers of a character, as they are named in the state.
constexpr std::pair<const char*, int Character::*> NUMBERS[] = {
    {"race", &Character::race},
    {"shape", &Character::shape},
    {"level", &Character::level},
    {"hp", &Character::hp},
    {"sp", &Character::sp},
    {"st", &Character::st},
    {"ht", &Character::ht},
    {"dx", &Character::dx},
    {"iq", &Character::iq},
    {"stat_points", &Character::stat_points},
    {"skill_points", &Character::skill_points},
    {"skill_group", &Character::skill_group},
    {"pk_mode", &Character::pk_mode},
    {"love", &Character::love},
};

// The cell goes along with each item because a bag may have gaps; read_bag puts the item back into
// that same cell.
std::vector<Json> written(const Bag& bag) {
    std::vector<Json> items;
    for (const auto& [cell, item] : bag.items()) {
        items.push_back(written(item));
        items.back().set("cell", cell);
    }
    return items;
}

// What it held is gone.
void read_bag(Bag& bag, const WorldFile& world, const Json& items) {
    // Walks over a copy of the items, since remove changes the bag that is being emptied.
    for (const auto& [cell, item] : std::map(bag.items())) bag.remove(cell, item.count);
    // An item whose kind the world no longer has is skipped, and the others still keep their
    // cells.
    for (const Json& saved : items.items())
        if (const std::optional<Item> item = read_item(world, saved)) bag.put(saved.get("cell", 0), *item);
}

Json written(const Companion& companion) {
    return {
        {"name", companion.name},
        {"sex", companion.sex},
        {"level", companion.level},
        {"exp", companion.exp},
        {"points", companion.points},
        {"skills", std::vector<int>(companion.skills.begin(), companion.skills.end())},
        {"uses", std::vector<int>(companion.uses.begin(), companion.uses.end())},
        {"summoned", companion.summoned},
    };
}

Companion read_companion(const Json& json) {
    Companion companion = {
        .name = json.get("name", ""),
        .sex = json.get("sex", 0),
        .level = json.get("level", 1),
        .exp = json.get("exp", i64(0)),
        .points = json.get("points", 0),
        .summoned = json.get("summoned", false),
    };
    // Both lists are walked by the length of skills, so uses must not be the shorter array.
    for (size_t i = 0; i < companion.skills.size(); ++i) {
        companion.skills[i] = json["skills"][i].as(0);
        companion.uses[i] = json["uses"][i].as(0);
    }
    return companion;
}

Json written(const Character& character) {
    Json json = {
        {"id", character.id},
        {"name", character.name},
        {"exp", character.exp},
        {"gold", character.gold},
        {"minutes", character.minutes},
        {"map", character.map},
        {"at", character.at},
        {"partner", character.partner},
    };
    // NUMBERS drives both this loop and the one in read_character, so a new whole number of a
    // character needs just one more row there.
    for (const auto& [name, number] : NUMBERS) json.set(name, character.*number);
    std::vector<Json> quickslots;
    for (const Quickslot& slot : character.quickslots)
        quickslots.push_back({{"type", slot.type}, {"value", slot.value}});
    // JSON objects have text for keys, so skill 5 is saved under "5", and windows likewise.
    // Reading turns the text back into a number.
    Json skills = Json::object();
    for (const auto& [skill, level] : character.skills) skills.set(std::to_string(skill), level);
    json.set("items", written(character.bag));
    Json storages = Json::object();
    for (const auto& [window, bag] : character.storages) storages.set(std::to_string(int(window)), written(bag));
    json.set("storages", storages);
    json.set("quickslots", quickslots);
    json.set("skills", skills);
    Json quests = Json::object();
    // A quest at stage 0 is left out together with its count and word, and is simply absent after
    // loading.
    for (const auto& [name, quest] : character.quests)
        if (quest.stage > 0) quests.set(name, {{"stage", quest.stage}, {"count", quest.count}, {"word", quest.word}});
    json.set("quests", quests);
    if (character.cards) json.set("cards", character.cards->written());
    json.set("friends", character.friends);
    json.set("companion", written(character.companion));
    return json;
}

std::vector<Json> written(const std::vector<Purchase>& purchases) {
    std::vector<Json> rows;
    // The names are bound by position, so they must follow the order in which Purchase declares
    // its fields. Swapping two fields there would swap their values here without an error.
    for (const auto& [time, vnum, count, price, currency] : purchases)
        rows.push_back({{"time", time}, {"vnum", vnum}, {"count", count}, {"price", price}, {"currency", currency}});
    return rows;
}

std::vector<Purchase> read_purchases(const Json& rows) {
    std::vector<Purchase> purchases;
    for (const Json& row : rows.items())
        purchases.push_back({
            .time = row.get("time", i64(0)),
            .vnum = row.get("vnum", 0u),
            .count = row.get("count", 1u),
            .price = row.get("price", i64(0)),
            .currency = row.get("currency", u8(0)),
        });
    return purchases;
}

// Needs a world with at least one map; the first in the list is where everybody starts.
void go_to_start(Character& character, const WorldFile& world) {
    character.map = world.maps.front().name;
    character.at = world.maps.front().start;
}

// Builds a character from its saved state and repairs what no longer fits the world. Its place is
// checked against the maps, and items of unknown kinds are dropped by read_bag.
std::unique_ptr<Character> read_character(const WorldFile& world, const Json& json) {
    auto character = std::make_unique<Character>();
    character->id = json.get("id", 0u);
    character->name = json.get("name", "");
    character->exp = json.get("exp", i64(0));
    character->gold = json.get("gold", i64(0));
    character->minutes = json.get("minutes", 0.0);
    character->map = json.get("map", "");
    character->at = json.get("at", Vec2());
    character->partner = json.get("partner", "");
    // The world may have changed meanwhile.
    const MapKind* map = find_in(world.maps, character->map, &MapKind::name);
    // A map that is gone, or a place that is now outside its area, sends the character to the
    // start of the first map.
    if (!map || !map->area.contains(character->at)) go_to_start(*character, world);
    // The fallback is the member's present value, so a number missing from the state keeps the
    // default of a fresh Character, not zero.
    for (const auto& [name, number] : NUMBERS) character.get()->*number = json.get(name, character.get()->*number);
    read_bag(character->bag, world, json["items"]);
    // storage makes the bag with the size that belongs to the window before read_bag fills it.
    for (const auto& [window, items] : json["storages"].entries())
        read_bag(character->storage(Window(Json(window).as(0))), world, items);
    for (size_t i = 0; i < character->quickslots.size(); ++i) {
        const Json slot = json["quickslots"][i];
        character->quickslots[i] = {slot.get("type", u8(0)), slot.get("value", u16(0))};
    }
    for (const auto& [skill, level] : json["skills"].entries()) character->skills[Json(skill).as(0)] = level.as(0);
    for (const auto& [name, quest] : json["quests"].entries())
        character->quests[name] = {quest.get("stage", 0), quest.get("count", 0), quest.get("word", "")};
    if (json["cards"].is_object()) character->cards.emplace(json["cards"]);
    character->friends = json.get("friends", character->friends);
    character->companion = read_companion(json["companion"]);
    return character;
}

// As the client promises to those who create one.
void give_first_stats(Character& character) {
    // Bound by position: the table holds its values in the order ht, iq, st, dx, which differs
    // from the order in NUMBERS.
    const auto& [ht, iq, st, dx] = CLASSI[classe_di_race(character.race)].stat;
    character.ht = ht, character.iq = iq, character.st = st, character.dx = dx;
}

// An account as it is before anything was saved: the kind's kingdom and storage code, the mall's
// coins, the bought items and the starting characters. read_accounts calls this for saved accounts
// too, and overwrites the result.
Account begin(const WorldFile& world, const AccountKind& kind) {
    Account account = {.kind = &kind, .name = {}, .kingdom = kind.kingdom, .characters = {}};
    account.storage_code = kind.storage_code;
    account.coins = world.mall.coins;
    for (const u32 vnum : kind.bought) {
        const Item item = &world.items.at(vnum);
        // What finds no place in the mall is left out.
        if (const auto cell = account.mall.place_for(item)) account.mall.put(*cell, item);
    }
    // Stops at the shorter of the two lists, so starting characters beyond the account's slots are
    // ignored and spare slots stay empty.
    for (size_t slot = 0; slot < std::min(kind.characters.size(), account.characters.size()); ++slot)
        account.characters[slot] = new_character(world, kind.characters[slot]);
    return account;
}

}  // namespace

Json written(const Item& item) {
    std::vector<Json> bonuses;
    // Type 0 marks an empty place and is not written, so bonuses close up: with places 0 and 2
    // filled, two are saved and they come back in places 0 and 1.
    for (const auto& [type, value] : item.bonuses)
        if (type != 0) bonuses.push_back(std::vector<int>{type, value});
    return {
        {"vnum", item.kind->vnum},
        {"count", item.count},
        {"sockets", std::vector<u32>(item.sockets.begin(), item.sockets.end())},
        {"bonuses", bonuses},
    };
}

// Gives nothing when the world has no item of the saved vnum, which lets read_bag pass over it.
// Sockets or bonuses missing from the state stay as the new Item has them.
std::optional<Item> read_item(const WorldFile& world, const Json& saved) {
    const auto kind = world.items.find(saved.get("vnum", 0u));
    if (kind == world.items.end()) return {};
    Item item = {&kind->second, saved.get("count", 1u)};
    const auto sockets = saved.get("sockets", std::vector<u32>(item.sockets.begin(), item.sockets.end()));
    if (const Json bonuses = saved["bonuses"]; !bonuses.is_null())
        for (size_t i = 0; i < item.bonuses.size(); ++i) item.bonuses[i] = {bonuses[i][0].as(0), bonuses[i][1].as(0)};
    // Copies no more than both sides have, so a saved list of another length neither overruns the
    // array nor clears the sockets it doesn't reach.
    std::ranges::copy_n(sockets.begin(), std::min(sockets.size(), item.sockets.size()), item.sockets.begin());
    return item;
}

// Finds the bag of a window or makes it on first use. The sizes matter only at that moment, as
// try_emplace leaves an existing bag untouched. Windows other than the two special ones get 4
// pages of 9 rows, which is 36 times Bag::WIDTH cells.
Bag& Character::storage(Window place) {
    constexpr int PAGES = 4, SWITCHBOT = 6, COMPANION = 12;
    if (place == Window::switchbot) return storages.try_emplace(place, SWITCHBOT, Bag::PLACES).first->second;
    if (place == Window::companion) return storages.try_emplace(place, COMPANION, Bag::PLACES).first->second;
    return storages.try_emplace(place, PAGES * 9 * Bag::WIDTH).first->second;
}

// Compares the exact name and skips empty slots; null if nobody here is called that. The account
// keeps ownership.
Character* Account::character(const std::string& its_name) {
    for (const auto& character : characters)
        if (character && character->name == its_name) return character.get();
    return nullptr;
}

// Half of ht, rounded down, so 15 gives 7, plus the defence of items in cells from Bag::CELLS on.
// What merely lies in the lower cells adds nothing.
int Character::defence() const {
    int sum = ht / 2;
    for (const auto& [cell, item] : bag.items())
        if (cell >= Bag::CELLS) sum += item.kind->defence;
    return sum;
}

Outfit Character::outfit() const {
    const auto worn = [this](WearSlot slot) {
        // An empty slot reads as a default ItemKind, so the lines below need no check for null. It
        // is returned by value because that default lives only here.
        const Item* item = bag.at(Bag::worn(slot));
        return item ? *item->kind : ItemKind();
    };
    const u32 armour = worn(BODY).vnum;
    // Body and weapon are told by vnum, hair and sash by the looks of the item. Without armour the
    // body falls back to the character's own shape.
    return {
        .body = armour ? armour : u32(shape),
        .weapon = worn(WEAPON).vnum,
        .hair = worn(HEAD).looks,
        .sash = worn(UNIQUE1).looks,
    };
}

// Builds a character from a starting entry. The steps depend on each other: the first stats need
// the race, the entry's own place replaces the map's start, and hp and sp are filled last.
std::unique_ptr<Character> new_character(const WorldFile& world, const AccountKind::Start& start) {
    auto character = std::make_unique<Character>();
    character->id = static_cast<u32>(platform.random_whole(1, 1 << 30));
    character->name = start.name;
    character->race = start.race;
    character->level = start.level;
    give_first_stats(*character);
    character->gold = start.gold;
    // Level 1 has no stat points yet, level 10 has 27, along with 10 skill points.
    character->stat_points = 3 * (start.level - 1);
    character->skill_points = start.level;
    go_to_start(*character, world);
    // Replaces only the position; the map remains the first one, so the entry's place must be
    // meant for that map.
    character->at = start.at.value_or(character->at);
    auto quickslot = character->quickslots.begin();
    for (const u32 vnum : start.items) {
        const ItemKind& kind = world.items.at(vnum);
        // Up to ten of what can be piled: a kind with most 200 gives 10, one with most 1 gives a
        // single item.
        const Item item = {&kind, std::min(kind.most, 10u)};
        // A costume lies in the bag until he puts it on, or takes it to the weaver.
        if (kind.wear && !kind.kept_in) {
            character->bag.put(Bag::worn(*kind.wear), item);
        } else if (kind.kept_in && !kind.wear) {
            Bag& storage = character->storage(*kind.kept_in);
            storage.put(*storage.place_for(item), item);
        } else if (const auto cell = character->bag.place_for(item)) {
            character->bag.put(*cell, item);
            // Things that restore hp or sp also go on the next quickslot while there are any left.
            // The quickslot holds the cell in the bag, not the vnum.
            if ((kind.hp || kind.sp) && quickslot != character->quickslots.end())
                *quickslot++ = {Quickslot::ITEM, u16(*cell)};
        }
    }
    // After level, stats and worn items are set, so that the maxima can take them into account.
    character->hp = character->most_hp();
    character->sp = character->most_sp();
    return character;
}

// The world decides which accounts exist: saved ones that it doesn't list are not loaded.
// Neighbours begin anew each time, even if the state has something under their name.
std::map<std::string, Account> read_accounts(const WorldFile& world, const Json& state) {
    std::map<std::string, Account> accounts;
    for (const auto& [name, kind] : world.accounts) {
        Account& account = accounts[name] = begin(world, kind);
        account.name = name;
        const Json saved = state[name];
        if (saved.is_null() || kind.neighbour) continue;
        account.kingdom = saved.get("kingdom", account.kingdom);
        account.storage_code = saved.get("storage_code", account.storage_code);
        read_bag(account.storage, world, saved["storage"]);
        // read_bag empties the bag first, so without this check a state that has no mall would
        // take away the items that begin has just put there.
        if (!saved["mall"].is_null()) read_bag(account.mall, world, saved["mall"]);
        account.coins = saved.get("coins", account.coins);
        account.purchases = read_purchases(saved["purchases"]);
        for (size_t slot = 0; slot < account.characters.size(); ++slot) {
            const Json character = saved["characters"][slot];
            // A slot saved as null becomes empty even where begin had put a starting character, so
            // one that is gone doesn't return with the next load.
            account.characters[slot] = character.is_null() ? nullptr : read_character(world, character);
        }
    }
    return accounts;
}

Json written(const std::map<std::string, Account>& accounts) {
    Json state = Json::object();
    for (const auto& [name, account] : accounts) {
        std::vector<Json> characters;
        // Empty slots are written as null to keep the others at their index, which is how
        // read_accounts finds them.
        for (const auto& character : account.characters) characters.push_back(character ? written(*character) : Json());
        state.set(
            name,
            {{"kingdom", account.kingdom},
             {"characters", characters},
             {"storage_code", account.storage_code},
             {"storage", written(account.storage)},
             {"mall", written(account.mall)},
             {"coins", account.coins},
             {"purchases", written(account.purchases)}}
        );
    }
    return state;
}

}  // namespace practice
