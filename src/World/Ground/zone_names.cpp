/*
 * Finds the text key of a map's zone in a table, and tries again without a "_new" at the end of
 * the name.
 */
#include "src/World/Ground/zone_names.h"

#include <map>

#include "engine/core/find.h"

namespace {

// Names are compared letter for letter, so capitals and a folder such as "season1/" must be asked
// for as they stand here.
const std::map<std::string, std::string> NOMI_ZONA = {
    {"kalvo2_map_a1", "MAP_A1"},
    {"map_a2", "MAP_A2"},
    {"kalvo2_map_a3", "MAP_A3"},
    {"kalvo2_map_b1", "MAP_B1"},
    {"map_b2", "MAP_B2"},
    {"kalvo2_map_b3", "MAP_B3"},
    {"kalvo2_map_c1", "MAP_C1"},
    {"map_c2", "MAP_C2"},
    {"kalvo2_map_c3", "MAP_C3"},
    {"map_n_snowm_01", "MAP_SNOW"},
    {"kalvo2_map_n_flame_01", "MAP_FLAME"},
    {"kalvo2_map_n_desert_01", "MAP_DESERT"},
    {"kalvo2_map_milgyo", "MAP_TEMPLE"},
    {"kalvo2_map_spiderdungeon", "MAP_SPIDER"},
    {"kalvo2_map_deviltower1", "MAP_SKELTOWER"},
    {"kalvo2_map_guild_01", "MAP_AG"},
    {"kalvo2_map_guild_02", "MAP_BG"},
    {"kalvo2_map_guild_03", "MAP_CG"},
    {"kalvo2_map_trent", "MAP_TREE"},
    {"kalvo2_map_trent02", "MAP_TRENT02"},
    {"season1/kalvo2_map_WL_01", "MAP_WL"},
    {"season1/kalvo2_map_nusluck01", "MAP_NUSLUCK"},
    {"Kalvo2_map_CapeDragonHead", "MAP_CAPE"},
    {"kalvo2_map_Mt_Thunder", "MAP_THUNDER"},
    {"kalvo2_map_dawnmistwood", "MAP_DAWN"},
    {"kalvo2_map_BayBlackSand", "MAP_BAY"},
};

}  // namespace

std::string zone_name_key(const std::string& map) {
    constexpr std::string_view NEW = "_new";
    // The full name is sought first, so a "_new" map could have an entry of its own. Each further
    // call has a name four letters shorter, so the calls come to an end.
    if (const auto* known = find_in(NOMI_ZONA, map)) return *known;
    return map.ends_with(NEW) ? zone_name_key(map.substr(0, map.size() - NEW.size())) : "";
}
