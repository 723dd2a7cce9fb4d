// Who is where on the present map, and the window that shows it.
#include "src/Chat/testi_gioco.h"
#include "src/Client/window_ids.h"
#include "src/Packets/subjects.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_registry.h"
#include "src/Services/metre.h"
#include "src/UI/Events/mappa_area_ui.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Ground/zone_names.h"
#include "src/World/Player/player.h"

namespace {

// Offsets count from the start of the mark, not of the packet.
struct Mark : Packet<22> {
    u8 kind = at(0);
    u32 vnum = at(1);
    i32 x = at(5);
    i32 y = at(9);
    i32 respawn = at(13);
    i8 alive = at(17);
    i32 back_in = at(18);  // seconds
};
// Marks follow each other from byte 5, 22 bytes each, so the third begins at 49.
struct NpcPositions : Packet<5> {
    u16 count = at(3);
    std::vector<Mark> marks = pieces<Mark>(5, count);
};
// Each packet replaces the whole list. The list is emptied and refilled in place, because the map
// window keeps a pointer to it.
void _handle_npc_positions(GameClient& gc, const NpcPositions& p) {
    gc.segni_mappa.clear();
    const auto* registry = service<AssetRegistry>();
    for (const Mark& mark : p.marks) {
        const bool known = mark.kind <= MapMarkRecord::TIPO_NPC || mark.kind == MapMarkRecord::TIPO_WARP;
        std::string name = registry ? registry->get_nome_mob(int(mark.vnum)) : "";
        // Without a registry every name is empty, and so no mark is kept at all.
        if (!known || name.empty()) continue;
        // A warp keeps only the first word of its name; a name without a space stays whole, since
        // find then gives npos and substr takes everything.
        if (mark.kind == MapMarkRecord::TIPO_WARP) name = name.substr(0, name.find(' '));
        // The packet tells the seconds left, which would go stale in the list, so the moment of
        // return is stored: 30 becomes now() + 30. Whoever is alive, or has no time given, gets 0.
        const bool returns = mark.alive == 0 && mark.back_in > 0;
        gc.segni_mappa.push_back({
            .tipo = mark.kind,
            .vnum = mark.vnum,
            .nome = name,
            .x = mark.x,
            .y = mark.y,
            .regen = mark.respawn,
            .vivo = mark.alive,
            .fine_rinascita = returns ? now() + mark.back_in : 0,
        });
    }
    // The two numbers differ when marks were skipped above.
    log_line("[SistemiExtra] GC_NPC_POSITION: %d segni (%d nel pacchetto)", gc.segni_mappa.size(), p.count);
    if (is_shown(gc.mappa_ui)) gc.mappa_ui->aggiorna();
}

const PacketSubject MARKS = {{GC_NPC_POSITION, _handle_npc_positions}};

const WindowId AREA_MAP = {"map", Key::m, &Windows::mappa_ui};

// ---- The picture of a map, and what it reaches over ----

Picture picture_of(const MapManager& maps) {
    constexpr std::string_view NEW = "_new";
    const std::string& name = maps.current_map;
    const std::string short_name = name.ends_with(NEW) ? name.substr(0, name.size() - NEW.size()) : name;
    std::vector<std::string> files;
    // The full name goes before the short one, so a picture made for "desert_new" wins over that
    // of "desert". Without the ending both names are equal and the same path is merely tried
    // twice.
    for (const std::string& one : {name, short_name})
        files.push_back(fill_text("Assets/Textures/UI/%s_atlas.png", one));
    for (const std::string& one : {name, short_name})
        files.push_back(fill_text("Assets/Textures/UI/atlas/%s/%s_atlas.png", one, one));
    if (maps.current_map_data && !maps.current_map_data->terrain_folder.empty())
        files.push_back(maps.current_map_data->terrain_folder + "/minimap.png");
    // The order of the list is the order of preference: flat atlas files, then those in a folder
    // of their own, then the terrain's minimap. If none exists the picture is empty.
    const auto there = std::ranges::find_if(files, AssetIO::exists);
    return there == files.end() ? Picture() : Picture(*there);
}

// Corner and extent start from the minimap's values and are replaced by those of the map index if
// the present map is listed there.
MappaAreaUI::Map present_map(const GameClient& gc) {
    const MapManager& maps = gc.map_manager;
    const std::string title = zone_name_key(maps.current_map);
    MappaAreaUI::Map map = {
        .name = maps.current_map,
        .title = title.empty() ? "" : testo(title),
        .picture = picture_of(maps),
        .corner = {gc._minimap_base_x, gc._minimap_base_y},
        .extent = {gc._minimap_map_w, gc._minimap_map_h},
    };
    const auto entry = std::ranges::find(maps._maps, maps.current_map, &MapIndexEntry::name);
    if (entry == maps._maps.end()) return map;
    map.corner = {entry->base_x, entry->base_y};
    // Sizes in the index are in sectors. An entry of 4 by 0 counts as 4 by 1, while a width of 0
    // leaves the minimap's extent standing.
    if (entry->size_x > 0)
        map.extent = Vec2(entry->size_x, std::max(entry->size_y, 1)) * float(MapIndexEntry::SECTOR_SIZE);
    return map;
}

}  // namespace

// The window keeps a pointer and two callbacks into gc, so gc has to outlive their use. Map and
// place are worked out anew at each call, and there is no place while there is no player.
void MappaAreaUI::wire(GameClient& gc) {
    _marks = &gc.segni_mappa;
    _present_map = [&gc] { return present_map(gc); };
    _player_place = [&gc] {
        const Player* player = gc.player();
        return player ? std::optional(from_above(player->position) * METRE) : std::nullopt;
    };
}
