// What the account has bought in the item mall, the latest first.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/controls.h"

struct ItemShopLogRow {
    static constexpr int WHEEL_VNUM_ACQUISTO = 1;  // in place of an item: a spin of the fortune wheel

    std::string date;  // "2027-01-31 18:05:44"
    i64 time = 0;      // Unix seconds
    std::string account;
    std::string address;
    int vnum = 0;
    int count = 1;
    i64 price = 0;
    int currency = 0;
};

std::string shown_date(std::string_view date);  // "31/01/2027 18:05"

class PurchaseLog : public Scroll {
public:
    PurchaseLog();
    void show(std::vector<ItemShopLogRow> rows);

private:
    Ref<Column> _page;
};
