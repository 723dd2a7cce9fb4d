/*
 * Answers from an item's number what it is called, how it looks, how tall it is and how it is
 * traded. Names come from the locale, kinds and sizes from AssetRegistry, pictures and trade data
 * from two JSON files that are loaded together. Where a source knows nothing, a fallback or an
 * empty value takes its place.
 */
#include "src/Services/items.h"

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "src/Chat/locale_client.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"

namespace {

struct ItemTables {  // by number
    Json icons, trade;
};

Json read_table(const std::string& path) {
    if (!AssetIO::exists(path)) log_warning("DatiCommercio: manca %s", path);
    return AssetIO::read_json(path);
}

const ItemTables& tables() {
    return content_table<ItemTables>([] {
        return ItemTables{read_table("Assets/Data/icone_item.json"), read_table("Assets/Data/item_commercio.json")};
    });
}

// Better grades of an item share the picture of the first one.
std::string icon_file(int vnum) {
    // For 1234 it tries 1234, 1230 and 1200, each in both folders before the next number.
    for (const int candidate : {vnum, vnum / 10 * 10, vnum / 100 * 100})
        for (const char* pattern : {"Assets/Textures/UI/icon/item/%d.png", "Assets/Textures/Items/%05d.png"})
            if (const std::string file = fill_text(pattern, candidate); AssetIO::exists(file)) return file;
    return "";
}

}  // namespace

std::string item_name(int vnum) { return LocaleClient::nome_oggetto(vnum); }

std::string item_name(const ItemRecord& item) {
    const std::string known = item_name(item.vnum);
    return known.empty() ? item.name : known;
}

// The table's file counts only if it exists; otherwise one is searched by number. Numbers up to 0
// have no picture.
Picture item_icon(int vnum) {
    if (vnum <= 0) return {};
    std::string file = tables().icons.get(std::to_string(vnum), "");
    if (file.empty() || !AssetIO::exists(file)) file = icon_file(vnum);
    return file.empty() ? Picture() : Picture(file);
}

int item_height(int vnum) {
    const auto* registry = service<AssetRegistry>();
    const bool known = registry && registry->item_proto.contains(vnum);
    return known ? registry->get_item_size(vnum) : item_trade(vnum).height;
}

ItemProtoEntry item_kind(int vnum) {
    const auto* registry = service<AssetRegistry>();
    return registry ? registry->get_item_info(vnum) : ItemProtoEntry();
}

ItemTradeEntry item_trade(int vnum) {
    const Json entry = tables().trade[std::to_string(vnum)];
    // The values are known by their position alone, so an entry with fewer than six gives the
    // defaults. A height outside 1 to 3 is pulled to the nearer end: 5 becomes 3.
    if (entry.size() < 6) return {};
    return {
        .height = std::clamp(entry[0].as(1), 1, 3),
        .not_sellable = entry[1].as(0) != 0,
        .not_storable = entry[2].as(0) != 0,
        .count_per_gold = entry[3].as(0) != 0,
        .price = entry[4].as(i64(0)),
        .type = entry[5].as(""),
    };
}
