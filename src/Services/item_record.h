// An item in a cell, as the server tells of it.
#pragma once

#include <string>
#include <vector>

#include "engine/core/numbers.h"

struct ItemBonus {
    int type = 0;  // 0: none
    int value = 0;
    friend bool operator==(const ItemBonus&, const ItemBonus&) = default;
};

enum AntiFlag : u32 {  // what can't be done with it
    ANTIFLAG_GIVE = 1 << 13,
    ANTIFLAG_MYSHOP = 1 << 16,  // players can't sell it in their own shops
};

struct ItemRecord {
    int vnum = 0;  // 0: no item
    int count = 1;
    u32 flags = 0, anti_flags = 0;
    std::string name = {};          // of its own; mostly empty, and the item's number names it
    std::vector<u32> sockets = {};  // the stone in it; 1: it is empty, 0: there is none
    std::vector<ItemBonus> attrs = {};
    std::string note = {};  // what a window has to add when the pointer is on it: the price
    bool may_be_given() const { return !(anti_flags & ANTIFLAG_GIVE); }
    bool vendibile() const { return !(anti_flags & (ANTIFLAG_GIVE | ANTIFLAG_MYSHOP)); }  // in a shop of his own
    friend bool operator==(const ItemRecord&, const ItemRecord&) = default;
};
