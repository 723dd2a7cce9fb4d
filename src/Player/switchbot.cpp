/*
 * Works out which set of bonuses belongs to a kind of item, and drops the wishes for a cell once
 * nothing lies in it. The item's type and subtype give the number of a set, which is the key into
 * bonus_sets; the type of a bonus is then the key within that set.
 */
#include "src/Player/switchbot.h"

#include <algorithm>
#include <string_view>

#include "engine/core/find.h"
#include "engine/text/numbers.h"
#include "src/Services/items.h"

namespace {

struct Subtype {
    std::string_view name;
    int number;
};
constexpr Subtype SUBTYPES[] = {
    {"ARMOR_BODY", 0},
    {"ARMOR_HEAD", 1},
    {"ARMOR_SHIELD", 2},
    {"ARMOR_WRIST", 3},
    {"ARMOR_FOOTS", 4},
    {"ARMOR_NECK", 5},
    {"ARMOR_EAR", 6},
    {"ARMOR_GLOVE", 7},
    {"ARMOR_PENDANT", 8},
    {"COSTUME_BODY", 0},
    {"COSTUME_HAIR", 1},
    {"COSTUME_MOUNT", 2},
    {"COSTUME_SASH", 3},
    {"COSTUME_WEAPON", 4},
    {"COSTUME_NEW_SASH", 5},
    {"COSTUME_PET", 6},
    {"COSTUME_MOUNT_SKIN", 7},
};

// By the number of the subtype, of armour as of costumes.
constexpr int SETS[] = {1, 5, 6, 2, 3, 4, 7, -1, 13};

// A subtype may be a name, a number or empty: "ARMOR_NECK" and "5" both give 5, an empty one gives
// 0, and other text gives -1, which leads to no set.
int number_of(const std::string& subtype) {
    const auto known = std::ranges::find(SUBTYPES, subtype, &Subtype::name);
    if (known != std::end(SUBTYPES)) return known->number;
    return subtype.empty() ? 0 : read_number<int>(subtype).value_or(-1);
}

}  // namespace

int bonus_set_of(int vnum) {
    constexpr int WEAPONS = 0, RINGS = 11;
    const ItemProtoEntry item = item_kind(vnum);
    if (item.type == "ITEM_WEAPON") return item.subtype == "WEAPON_ARROW" ? -1 : WEAPONS;
    if (item.type == "ITEM_NEW_RINGS") return RINGS;
    if (item.type != "ITEM_ARMOR" && item.type != "ITEM_COSTUME") return -1;
    // Armour and costumes share one table, so COSTUME_WEAPON and ARMOR_FOOTS, both 4, get set 3.
    const int number = number_of(item.subtype);
    return number >= 0 && number < std::ssize(SETS) ? SETS[number] : -1;
}

bool Switchbot::Cell::wants_anything() const {
    const auto is_wanted = [](const ItemBonus& bonus) { return bonus.type != 0 && bonus.value != 0; };
    return std::ranges::any_of(wanted, [&](const auto& bonuses) { return std::ranges::any_of(bonuses, is_wanted); });
}

Switchbot::Switchbot(PlayerItems& items) : Node("Switchbot"), _items(items) {
    _items.changed.connect(this, [this](ItemCell cell) {
        // Wishes stay as long as something lies in the cell. The number is checked before it
        // serves as an index.
        if (cell.place != ItemPlace::switchbot || cell.number >= CELLS || _items.at(cell)) return;
        cells[size_t(cell.number)].wanted = {};  // they were meant for what has gone
    });
}

Switchbot::Highest Switchbot::possible(int vnum) const { return value_in(bonus_sets, bonus_set_of(vnum)); }

int Switchbot::highest(int vnum, int type) const {
    const Highest all = possible(vnum);
    return value_in(all, type);
}

// The bonus sets stay, as they depend on the kind of item and not on the character.
void Switchbot::forget() {
    cells = {};
    changed.emit();
}
