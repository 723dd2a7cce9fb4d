/*
 * Finds the sounds of an item by its type and subtype in a table that is read from the top; one
 * row answers both for using the item and for moving or dropping it.
 */
#include "src/Services/item_sounds.h"

#include <string_view>

namespace {

constexpr const char* SILENT = "";
constexpr const char* DROP = "sound/ui/drop.wav";
constexpr const char* JEWEL = "sound/ui/equip_ring_amulet.wav";
constexpr const char* ARMOR = "sound/ui/equip_metal_armor.wav";
constexpr const char* BOW = "sound/ui/equip_bow.wav";
constexpr const char* WEAPON = "sound/ui/equip_metal_weapon.wav";
constexpr const char* POTION = "sound/ui/eat_potion.wav";
constexpr const char* PORTAL = "sound/ui/potal_scroll.wav";

constexpr std::string_view ANY = "";

// The first that fits counts.
constexpr struct {
    // Rows with a subtype must stand above the ANY row of their type, which would otherwise take
    // their items: a bow would sound like metal.
    std::string_view type, subtype;
    const char* used;
    const char* moved;
} SOUNDS[] = {
    {"ITEM_WEAPON", "WEAPON_BOW", BOW, BOW},
    {"ITEM_WEAPON", "WEAPON_ARROW", DROP, DROP},
    {"ITEM_WEAPON", "WEAPON_QUIVER", DROP, DROP},
    {"ITEM_WEAPON", ANY, WEAPON, WEAPON},
    {"ITEM_ARMOR", "ARMOR_NECK", JEWEL, JEWEL},
    {"ITEM_ARMOR", "ARMOR_EAR", JEWEL, JEWEL},
    {"ITEM_ARMOR", "ARMOR_BODY", ARMOR, ARMOR},
    {"ITEM_USE", "USE_ABILITY_UP", POTION, DROP},
    {"ITEM_USE", "USE_POTION", SILENT, DROP},  // heard once the server says that it works
    {"ITEM_USE", "USE_TALISMAN", PORTAL, DROP},
    {ANY, ANY, DROP, DROP},
};

bool fits(std::string_view wanted, std::string_view value) { return wanted == ANY || wanted == value; }

}  // namespace

ItemSounds sounds_of_item(const ItemProtoEntry& item) {
    // An ITEM_ARMOR whose subtype has no row passes the three armour rows and ends at the last
    // one, with DROP for both.
    for (const auto& [type, subtype, used, moved] : SOUNDS)
        if (fits(type, item.type) && fits(subtype, item.subtype)) return {used, moved};
    return {};
}
