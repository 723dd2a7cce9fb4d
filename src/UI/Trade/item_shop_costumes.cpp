/*
 * Tells which race variants a costume has and whom it suits, from a tab-separated table of vnum,
 * group and race mask. One pass over the text fills both maps, rows by vnum and vnums by group, so
 * they agree with each other. The lookups go through info, and a vnum without a row counts as its
 * own sole variant and suits everybody.
 */
#include "src/UI/Trade/item_shop_costumes.h"

#include <map>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"

namespace {

struct CostumeTable {
    std::map<int, CostumeVariantRow> rows;  // by vnum
    std::map<int, std::vector<int>> groups;
};

CostumeTable read_costumes() {
    constexpr const char* COSTUMI = "Assets/Data/itemshop_costumi.txt";
    constexpr u32 ALL_RACES = 0xFF;
    CostumeTable table;
    if (!AssetIO::exists(COSTUMI)) log_warning("ItemShopAnteprima: manca %s", COSTUMI);
    const std::string text = AssetIO::read_text(COSTUMI);
    for (const std::string_view line : split(text, '\n')) {
        const std::vector<std::string_view> columns = split(line, '\t');
        const auto number = [&](size_t column) { return read_number<int>(trimmed(columns[column])); };
        // The column count is tested before number(0), because the lambda indexes the columns
        // unchecked.
        if (line.starts_with('#') || columns.size() < 4 || !number(0)) continue;
        const int vnum = *number(0), group = number(1).value_or(0);
        // An unreadable mask becomes 0, which suits everybody; -1 becomes 0xFF, all eight bits.
        table.rows[vnum] = {group, u32(number(2).value_or(0)) & ALL_RACES};
        table.groups[group].push_back(vnum);
    }
    return table;
}

const CostumeTable& costumes() { return content_table<CostumeTable>(read_costumes); }

}  // namespace

namespace ItemShopCostumes {

std::optional<CostumeVariantRow> info(int vnum) {
    const CostumeVariantRow* row = find_in(costumes().rows, vnum);
    return row ? std::optional(*row) : std::nullopt;
}

std::vector<int> varianti(int vnum) {
    const auto row = info(vnum);
    // The group is there for at(): the pass that stored the row also filled its group.
    return row ? costumes().groups.at(row->group) : std::vector{vnum};
}

bool fits(int vnum, int race) {
    const auto row = info(vnum);
    // The shift binds tighter than the &: mask 5 (binary 101) suits races 0 and 2, not 1. The race
    // must lie within 0 to 31.
    return !row || row->race_mask == 0 || (row->race_mask >> race & 1) != 0;
}

}  // namespace ItemShopCostumes
