/*
 * Finds the picture of an item by its number: first in a table read from JSON, then by file names
 * made from the number.
 */
#include "src/UI/Trade/dati_commercio.h"

#include <string>

#include "engine/text/fill.h"
#include "src/Services/asset_io.h"
#include "src/World/content_table.h"

namespace {

struct ChosenIcons {
    Json by_vnum;
};

// Better grades of an item share the picture of the first one.
std::string icon_file(int vnum) {
    // 1239 tries 1239, 1230 and 1200, each in both folders before the next.
    for (const int candidate : {vnum, vnum / 10 * 10, vnum / 100 * 100})
        for (const char* pattern : {"Assets/Textures/UI/icon/item/%d.png", "Assets/Textures/Items/%05d.png"})
            if (const std::string file = fill_text(pattern, candidate); AssetIO::exists(file)) return file;
    return "";
}

}  // namespace

Picture DatiCommercio::icona(int vnum) {
    if (vnum <= 0) return {};
    const auto read = [] { return ChosenIcons{AssetIO::read_json("Assets/Data/icone_item.json")}; };
    std::string file = content_table<ChosenIcons>(read).by_vnum.get(std::to_string(vnum), "");
    // An entry whose file doesn't exist counts as none.
    if (file.empty() || !AssetIO::exists(file)) file = icon_file(vnum);
    return file.empty() ? Picture() : Picture(file);
}
