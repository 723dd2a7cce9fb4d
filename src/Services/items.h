// What an item is called, how it looks and how much room it takes: the one way for all who show items.
//
//     picture_box{.tooltip = item_name(vnum), .picture = item_icon(vnum)}
//     if (item_kind(vnum).type == "ITEM_WEAPON") ...
//
// Numbers that nobody knows give an empty text, no picture, one cell, and no type.
#pragma once

#include "engine/ui/picture.h"
#include "src/Services/asset_registry.h"
#include "src/Services/item_record.h"

std::string item_name(int vnum);                // in the player's language
std::string item_name(const ItemRecord& item);  // what the server calls it, if its number has no name
Picture item_icon(int vnum);
int item_height(int vnum);  // 1 to 3 cells
ItemProtoEntry item_kind(int vnum);

// What merchants and keepers of storages know.
struct ItemTradeEntry {
    int height = 1;
    bool not_sellable = false;
    bool not_storable = false;
    bool count_per_gold = false;  // so many for one coin
    i64 price = 0;
    std::string type = {};

    i64 paid_for(i64 count) const {  // by a merchant
        if (!count_per_gold) return price * count;
        return price > 0 ? count / price : count;
    }
};
ItemTradeEntry item_trade(int vnum);
