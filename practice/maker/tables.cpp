/*
 * Writes the client's tables of items, costumes, sashes, creatures, effects and maps from the
 * lists of the world. put_tables runs one function for each subject; these share no state and
 * build their tables in memory before they put them into the content folder. What an item counts
 * as is decided in type_of alone, so the tables of items and of effects agree about it. Names of
 * model files are mostly derived from the names of things by file_name, so whoever renames a thing
 * must rename its model too. put_map_index stands apart and needs only the maps.
 */
#include "practice/maker/tables.h"

#include <cctype>

#include "engine/text/fill.h"
#include "practice/service/together/markets.h"

namespace practice {

namespace {

// "Will-o'-the-Wisp" gives "will_o_the_wisp".
std::string file_name(std::string_view name) {
    // A run of other characters gives one underscore, and none at the beginning, but one at the
    // end stays: "Sword (old)" gives "sword_old_". Names that differ only in such characters or in
    // case share a file.
    std::string result;
    for (const char letter : name) {
        if (std::isalnum(static_cast<unsigned char>(letter))) result += static_cast<char>(std::tolower(letter));
        else if (!result.empty() && result.back() != '_') result += '_';
    }
    return result;
}

std::string upper(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::toupper(letter));
    return text;
}

// ---- Items ----

struct WornKind {
    std::string_view armor;  // as a kind of armour
    std::string_view wear;   // as a place on the body
};
// The weapon has no kind of armour because type_of answers for weapons before it looks here; its
// entry serves costumes that are worn in that place.
const std::map<WearSlot, WornKind> WORN = {
    {BODY, {"ARMOR_BODY", "WEAR_BODY"}},
    {HEAD, {"ARMOR_HEAD", "WEAR_HEAD"}},
    {SHOES, {"ARMOR_FOOTS", "WEAR_FOOTS"}},
    {WRIST, {"ARMOR_WRIST", "WEAR_WRIST"}},
    {WEAPON, {"", "WEAR_WEAPON"}},
    {NECK, {"ARMOR_NECK", "WEAR_NECK"}},
    {EAR, {"ARMOR_EAR", "WEAR_EAR"}},
    {SHIELD, {"ARMOR_SHIELD", "WEAR_SHIELD"}},
};

struct ItemType {
    std::string type;
    std::string subtype;
    std::string wear = {};
};
// The first match wins, so the order matters. Costumes come first, or one for the body would count
// as armour; weapons come before the look into WORN, which has no armour name for them. An item
// with hp that also holds others is a potion, not a gift box.
ItemType type_of(const ItemKind& item) {
    if (!item.costume.empty()) {
        const bool worn = item.wear && WORN.contains(*item.wear);
        return {"ITEM_COSTUME", "COSTUME_" + upper(item.costume), worn ? std::string(WORN.at(*item.wear).wear) : ""};
    }
    if (item.wear == WEAPON) return {"ITEM_WEAPON", "WEAPON_" + upper(item.weapon), "WEAR_WEAPON"};
    // UNIQUE1 isn't in WORN, so without this line a sash would fall through to the kinds that
    // aren't worn.
    if (item.wear == UNIQUE1) return {"ITEM_COSTUME", "COSTUME_SASH", "WEAR_UNIQUE1"};
    if (item.wear && WORN.contains(*item.wear)) {
        const WornKind& worn = WORN.at(*item.wear);
        return {"ITEM_ARMOR", std::string(worn.armor), std::string(worn.wear)};
    }
    if (item.hp || item.sp) return {"ITEM_USE", "USE_POTION"};
    if (!item.holds.empty()) return {"ITEM_GIFTBOX", ""};
    if (item.kept_in == Window::stones)
        return {"ITEM_KALVO", item.golden ? "KALVO_GOLD" : "KALVO_NORMAL", "WEAR_WEAPON|WEAR_BODY"};
    if (item.kept_in == Window::books) return {"ITEM_SKILLBOOK", ""};
    return {"ITEM_MATERIAL", "MATERIAL_LEATHER"};
}

// What they mean is a matter of its type.
std::vector<int> values_of(const ItemKind& item) {
    // There are six places for every item. A mount has its looks in the first, other costumes in
    // the fourth. For the rest, defence and sp share the second, and defence wins: 5 of it and 20
    // sp give 5. Damage from 10 to 15 fills the fourth and fifth.
    const int looks = int(item.looks);
    if (item.costume == "mount") return {looks, 0, 0, 0, 0, 0};
    if (!item.costume.empty()) return {0, 0, 0, looks, 0, 0};
    return {item.hp, item.defence ? item.defence : item.sp, 0, item.damage.least, item.damage.most, 0};
}

void put_items(const ContentFolder& content, const WorldFile& world) {
    Json prototypes = Json::object();
    Json trade = Json::object(), icons = Json::object();
    const std::string models = "Assets/Models/Weapons/", money = "1";
    Json weapons = Json::object(), in_hand = Json::object();
    // Money comes from outside the loop below, so its model is entered here.
    Json on_ground = {{money, models + "purse.glb"}};
    for (const auto& [number, item] : world.items) {
        const std::string vnum = std::to_string(number);
        const ItemType type = type_of(item);
        prototypes.set(
            vnum,
            {
                {"type", type.type},
                {"subtype", type.subtype},
                {"size", item.height},
                {"values", values_of(item)},
                {"wear", type.wear},
            }
        );
        // The terms are a list without keys, where only the order tells what a number is. These
        // zeros hold their places and are the same for all items.
        const int not_sellable = 0, not_storable = 0, many_for_one = 0;
        // Only items that borrow another's picture are listed.
        if (item.pictured_as != item.vnum)
            icons.set(vnum, fill_text("Assets/Textures/UI/icon/item/%d.png", item.pictured_as));
        const std::vector<Json> terms = {item.height, not_sellable, not_storable, many_for_one, item.paid(), type.type};
        trade.set(vnum, terms);
        const bool has_model = item.wear == WEAPON || item.wear == SHIELD;
        const std::string model = has_model ? file_name(item.name) + ".glb" : "sack.glb";
        on_ground.set(vnum, models + model);
        // Everything else lies on the ground as a sack and must not get into the two tables of
        // what is held.
        if (!has_model) continue;
        // The same model goes under two forms of the number: 19 is "weapon_00019" here and "19" in
        // the next table.
        weapons.set(fill_text("weapon_%05d", number), model);
        in_hand.set(vnum, models + model);
    }
    content.put_json("Assets/Data/item_proto.json", prototypes);
    content.put_json("Assets/Data/item_commercio.json", trade);
    content.put_json("Assets/Data/icone_item.json", icons);
    content.put_json("Assets/Models/Weapons/weapon_vnum_to_glb.json", weapons);
    content.put_json("Assets/Models/PCWeapons/weapon_models.json", in_hand);
    content.put_json("Assets/Data/drop_modelli.json", on_ground);
}

// Costumes that come in a variant for each class.
void put_costumes(const ContentFolder& content, const WorldFile& world) {
    std::string rows = "# vnum\tgroup\traces\tvalue\n";
    for (const auto& [vnum, item] : world.items) {
        u32 races = 0;
        // One bit for each race: 0 and 4 give 1 + 16 = 17. An item without races gives 0.
        for (const int race : item.races) races |= 1u << race;
        if (item.variant_of) rows += fill_text("%d\t%d\t%d\t0\n", vnum, item.variant_of, races);
    }
    content.put("Assets/Data/itemshop_costumi.txt", rows);
}

// Worn on the back. They fit everybody.
void put_sashes(const ContentFolder& content, const WorldFile& world) {
    constexpr u32 FIRST = 85000;  // is added to what others are told
    const std::vector<float> own_size = {1, 1, 1, 0, 0, 0};
    Json models = Json::object(), sizes = Json::object();
    for (const auto& [vnum, item] : world.items) {
        // A sash without looks has no number to be listed under, so it is left out.
        if (item.wear != UNIQUE1 || !item.looks) continue;
        // The key comes from the looks and not from the item's own number: looks of 3 give 85003.
        const std::string number = std::to_string(FIRST + item.looks);
        const std::string model = "Assets/Models/Sashes/" + file_name(item.name) + ".glb";
        models.set(number, {{"glb", model}});
        Json of_bodies = Json::object();
        for (const char* body : {"1", "2", "3", "4", "6", "7", "8", "9"}) of_bodies.set(body, own_size);
        sizes.set(number, of_bodies);
    }
    const Json table = {{"modelli", models}, {"scale", sizes}, {"osso", "Bip01 Spine2"}};
    content.put_json("Assets/Data/stole_client.json", table);
}

// ---- Monsters and merchants ----

// What players can sell from, by the model's number.
constexpr const char* SHOPS[] = {
    "market_stall",
    "bread_stall",
    "fish_stall",
    "cart",
    "tent",
    "barrels",
    "chopping_block",
    "vegetable_bed",
    "haystack",
    "tub_of_flowers",
    "boat",
    "well",
    "campfire",
};
// The place in SHOPS decides the model's number, so a new one belongs at the end, and MODELS must
// grow with it. One put in between would shift the numbers of all that follow.
static_assert(std::size(SHOPS) == ShopLook::MODELS);

void put_creatures(const ContentFolder& content, const WorldFile& world) {
    Json models = Json::object();  // for what one meets
    Json monsters = Json::object(), merchants = Json::object();
    std::string levels, aggressive;
    // Enters a creature twice: with its full path in the common table, and with the bare file name
    // in the table of its kind.
    const auto add = [&models](u32 vnum, Json& kind, const std::string& folder, const std::string& file) {
        models.set(std::to_string(vnum), {{"glb", "Assets/Models/" + folder + "/" + file}});
        kind.set(std::to_string(vnum), file);
    };
    for (const auto& [vnum, monster] : world.monsters) {
        add(vnum, monsters, "Monsters", file_name(monster.name) + ".glb");
        levels += fill_text("%d\t%d\n", vnum, monster.level);
        if (monster.aggressive) aggressive += fill_text("%d\n", vnum);
    }
    // Added by hand, so it gets a model here but no line among the levels.
    add(HORSE, monsters, "Monsters", "pony.glb");
    // Merchants that are things have their models in another folder, but stand in the same
    // registry as the others. The shops of players below do too.
    for (const auto& [vnum, merchant] : world.merchants)
        add(vnum, merchants, merchant.thing ? "Objects" : "NPCs", file_name(merchant.name) + ".glb");
    for (u32 i = 0; i < std::size(SHOPS); ++i)
        add(ShopLook::FIRST_MODEL + i, merchants, "Objects", std::string(SHOPS[i]) + ".glb");
    content.put_json("Assets/Models/modelli_client.json", models);
    content.put_json("Assets/Models/Monsters/mob_vnum_to_glb.json", monsters);
    content.put_json("Assets/Models/NPCs/npc_registry.json", merchants);
    content.put("Assets/Data/mob_levels.txt", levels);
    content.put("Assets/Data/mob_aggressivi.txt", aggressive);
}

// ---- Effects on players and monsters ----

void put_actor_effects(const ContentFolder& content, const WorldFile& world) {
    Json items = Json::object(), grades = Json::object();
    for (const auto& [vnum, item] : world.items) {
        const ItemType type = type_of(item);
        items.set(std::to_string(vnum), std::vector<Json>{type.type, type.subtype, 0, 0});
        // Only items with a grade other than 0 are listed.
        if (item.refined) grades.set(std::to_string(vnum), item.refined);
    }
    Json digits = Json::object();
    // Five kinds with ten digits each make 50 entries, such as "damage_7" with "damage_7.png".
    for (const char* kind : {"damage", "target", "target_crit", "target_pierce", "target_critpierce"})
        for (int digit = 0; digit < 10; ++digit) {
            const std::string name = fill_text("%s_%d", kind, digit);
            digits.set(name, name + ".png");
        }
    // Stands for the parts that this world leaves empty, so that their keys are there all the
    // same.
    const Json none = Json::object();
    content.put_json(
        "Assets/Data/effetti_attore.json",
        {
            {"razze", none},
            {"item", items},
            {"raffinamento", grades},
            {"shining", none},
            {"shining_slot", none},
            {"cifre", digits},
        }
    );
}

// Files that the client reads at its start, for things that this world doesn't have.
constexpr const char* EMPTY_TABLES[] = {
    "Tools/mob_registry.json",
    "Tools/npc_registry.json",
    "Tools/item_registry.json",
    "Tools/property_registry.json",
    "Tools/animation_registry.json",
    "Tools/map_registry.json",
    "Assets/Models/NPCs/npc2_registry.json",
    "Assets/Models/Mounts/mount_registry.json",
    "Assets/Models/Pets/pet_registry.json",
    "Assets/Models/Armors/armor_name_to_glb.json",
    "Assets/Models/PC/motion_alias.json",
    "Assets/Data/armor_vnum_to_shape.json",
    "Assets/Data/capelli_rigidi.json",
    "Assets/Data/costume_vnum_to_name.json",
    "Assets/Data/hair_vnum_to_glb.json",
    "Assets/Data/mob_scale.json",
};

}  // namespace

void put_tables(const ContentFolder& content, const WorldFile& world) {
    put_items(content, world);
    put_costumes(content, world);
    put_sashes(content, world);
    put_creatures(content, world);
    put_actor_effects(content, world);
    // This runs last, so a path that one of the functions above begins to fill must be taken out
    // of EMPTY_TABLES.
    for (const char* path : EMPTY_TABLES) content.put_json(path, Json::object());
}

void put_map_index(const ContentFolder& content, const std::vector<MapKind>& maps) {
    constexpr int SECTOR = 25600;  // server units
    std::vector<Json> index;
    std::string atlas;
    for (const MapKind& map : maps) {
        const glm::ivec2 base = map.area.position;
        // Whole sectors only, as the division drops the rest: 102400 by 128000 units are 4 by 5,
        // and 30000 units count as 1.
        const glm::ivec2 size = glm::ivec2(map.area.size) / SECTOR;
        index.push_back(
            {{"name", map.name}, {"base_x", base.x}, {"base_y", base.y}, {"size_x", size.x}, {"size_y", size.y}}
        );
        // The same five values as in the JSON index, in the same order of maps; a change to one
        // belongs in the other.
        atlas += fill_text("%s\t%d\t%d\t%d\t%d\n", map.name, base.x, base.y, size.x, size.y);
    }
    content.put_json("Assets/Data/map_index.json", Json({{"maps", index}}));
    content.put("Assets/Data/atlasinfo.txt", atlas);
}

}  // namespace practice
