/*
 * Answers questions about maps by the client's names for them. The name at a server position comes
 * from the atlas file, which is parsed at the first question and then kept in the notes of the
 * tree's root. The other two functions merely compare a name with fixed lists.
 */
#include "src/World/Ground/regole_mappe.h"

#include <algorithm>
#include <sstream>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/text/numbers.h"
#include "src/Services/asset_io.h"
#include "src/World/Ground/map_index.h"

namespace {

constexpr std::string_view ALWAYS_THEIR_OWN_AIR[] = {
    "kalvo2_map_deviltower1",
    "kalvo2_map_spiderdungeon",
    "kalvo2_map_spiderdungeon_02",
    "kalvo2_map_spiderdungeon_03",
    "kalvo2_map_skipia_dungeon_01",
    "kalvo2_map_skipia_dungeon_02",
    "kalvo2_map_skipia_bossdungeon",
    "kalvo2_map_spider_bossdungeon",
};
constexpr std::string_view LAVA[] = {"kalvo2_map_n_flame_dungeon_01", "kalvo2_map_n_flame_01"};

using Atlas = std::vector<MapIndexEntry>;

// A map a line: name, base x, base y, width, height.
Atlas read_atlas() {
    const std::string path = "Assets/Data/atlasinfo.txt";
    if (!AssetIO::exists(path)) log_warning("[RegoleMappe] %s mancante", path);
    Atlas maps;
    std::istringstream atlas(AssetIO::read_text(path));
    for (std::string line; std::getline(atlas, line);) {
        std::istringstream columns(line);
        std::string name, numbers[4];
        // Skips blank lines and those with fewer than five columns; further columns are ignored.
        if (!(columns >> name >> numbers[0] >> numbers[1] >> numbers[2] >> numbers[3])) continue;
        // Something that isn't a number becomes 0. A map with a width or height of 0 holds no
        // place, so it is never found.
        const auto number = [&](int column) { return read_number<int>(numbers[column]).value_or(0); };
        maps.push_back({name, number(0), number(1), number(2), number(3)});
    }
    return maps;
}

}  // namespace

std::string RegoleMappe::nome_client(i64 server_x, i64 server_y) {
    auto& atlas = tree().root().notes.get_or_add<Atlas>();
    // An atlas that came out empty is read again at the next question.
    if (atlas.empty()) atlas = read_atlas();
    const MapIndexEntry* found = map_at(atlas, server_x, server_y);
    return found ? found->name : "";
}

// The comparison is exact, so a name that isn't listed, an empty one too, gives true.
bool RegoleMappe::carica_ambiente_salvato(std::string_view client_map) {
    return std::ranges::find(ALWAYS_THEIR_OWN_AIR, client_map) == std::end(ALWAYS_THEIR_OWN_AIR);
}

bool RegoleMappe::acqua_di_lava(std::string_view client_map) {
    return std::ranges::find(LAVA, client_map) != std::end(LAVA);
}
