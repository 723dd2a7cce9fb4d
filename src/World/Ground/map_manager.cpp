/*
 * Knows where maps lie, reads their ground and answers what a cell allows. The index is read when
 * the node enters the tree. Ground comes from read_terrain, either at once or on the worker, which
 * hands the record back through the tree's queue. Cell queries share one grid, and it is replaced
 * when current_map_data points to another record than the one last examined. Whoever changes the
 * map therefore sets current_map together with a new record.
 */
#include "src/World/Ground/map_manager.h"

#include <cmath>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "src/Services/asset_io.h"
#include "src/Services/metre.h"
#include "src/World/Ground/regole_mappe.h"
#include "src/World/Ground/terreno_kalvo.h"

namespace {

const std::string INDEX = "Assets/Data/map_index.json";
const std::string TERRAIN = "Assets/Terrain/";
const std::string ATTRIBUTES = "Assets/Data/collisioni/";

// A folder of the newer format counts before any older one.
std::string terrain_folder_of(const std::string& map) {
    const std::string folders[] = {TERRAIN + map, TERRAIN + "kalvo2_" + map};
    // The file is the outer loop: "kalvo2_x" with a terreno.json wins over "x" with a
    // heightmap.png. Where both have the same file, the plain name wins.
    for (const std::string_view file : {"/terreno.json", "/heightmap.png"})
        for (const std::string& folder : folders)
            if (AssetIO::exists(folder + std::string(file))) return folder;
    return "";
}

void read_height_image(TerrainData& data) {
    data.heightmap_img = AssetIO::load_image(data.terrain_folder + "/heightmap.png").as(Pixels::one_float);
    const Image& image = data.heightmap_img;
    if (image.empty()) return log_warning("[MapManager] Impossibile caricare heightmap per '%s'", data.map_name);
    data.heightmap_tex = std::make_shared<MaterialTexture>(image, TextureLook());
    // The range must not be empty here, which the return above ensures. With a scale of 50 and an
    // offset of -10, a lowest value of 0.2 gives alt_min 0.
    const auto [lowest, highest] = std::ranges::minmax(image.numbers());
    data.alt_min = lowest * data.alt_scale + data.alt_offset;
    data.alt_max = highest * data.alt_scale + data.alt_offset;
    log_line("[MapManager] Heightmap '%s': %dx%d", data.map_name, image.width, image.height);
}

void read_splat_image(TerrainData& data) {
    // The first picture that can be read is taken; if neither can, the record simply has no splat
    // texture.
    for (const std::string file : {"splatmap_full.png", "splatmap.png"}) {
        data.splatmap_img = AssetIO::load_image(data.terrain_folder + "/" + file);
        if (data.splatmap_img.empty()) continue;
        data.splatmap_tex = std::make_shared<MaterialTexture>(data.splatmap_img, TextureLook{.mipmaps = true});
        return log_line("[MapManager] Splatmap '%s': %s", data.map_name, file);
    }
}

void read_older_folder(TerrainData& data) {
    constexpr float SECTOR = 260;  // metres; these maps were cut a little wider
    const std::string path = data.terrain_folder + "/heightmap_meta.json";
    if (!AssetIO::exists(path)) return log_warning("[MapManager] Nessun heightmap_meta.json per '%s'", data.map_name);
    const Json meta = AssetIO::read_json(path);
    if (!meta.is_object()) return log_warning("[MapManager] Errore parsing meta per '%s'", data.map_name);
    const float lowest = meta.get("altezza_min_scalata", 0.0f), highest = meta.get("altezza_max_scalata", 100.0f);
    // At least one sector each way, so the size can't become zero: 3 columns give 780 metres, 0
    // columns give 260.
    data.width = std::max(meta.get("num_colonne", 1.0f), 1.0f) * SECTOR;
    data.depth = std::max(meta.get("num_righe", 1.0f), 1.0f) * SECTOR;
    // Turns picture values into metres: 0 lands on the lowest height and 1 on the highest. The
    // defaults 0 and 100 make a scale of 1 metre and no offset.
    data.alt_scale = (highest - lowest) / METRE;
    data.alt_offset = lowest / METRE;
    // Scale and offset must be set by now, as the lowest and highest altitude are worked out from
    // them in there.
    read_height_image(data);
    read_splat_image(data);
}

std::shared_ptr<TerrainData> read_terrain(const std::string& map) {
    // Created before anything is read, so that a map without a folder still yields a record with
    // its name. The newer format replaces the whole record, name and folder included.
    auto data = std::make_shared<TerrainData>(TerrainData{.map_name = map, .terrain_folder = terrain_folder_of(map)});
    if (data->terrain_folder.empty()) log_warning("[MapManager] Nessuna cartella terrain per mappa '%s'", map);
    else if (TerrenoKalvo::disponibile(data->terrain_folder)) *data = TerrenoKalvo::carica_dati(data->terrain_folder);
    else read_older_folder(*data);
    return data;
}

// Rounds instead of cutting off: 2.56 metres held as 2.5599999 still become 256 units, not 255.
int to_server(float metres) { return static_cast<int>(std::lround(metres * METRE)); }

}  // namespace

void MapManager::entered() {
    if (!AssetIO::exists(INDEX)) return log_error("[MapManager] Impossibile aprire map_index.json: %s", INDEX);
    const Json index = AssetIO::read_json(INDEX);
    if (!index.is_object()) return log_error("[MapManager] Errore parsing map_index.json");
    // Entering the tree again would otherwise list the maps twice.
    _maps.clear();
    for (const Json& map : index["maps"].items())
        _maps.push_back({
            .name = map.get("name", ""),
            .base_x = map.get("base_x", 0),
            .base_y = map.get("base_y", 0),
            .size_x = map.get("size_x", 0),
            .size_y = map.get("size_y", 0),
        });
    log_line("[MapManager] Caricate %d mappe da map_index.json", _maps.size());
}

std::optional<MapIndexEntry> MapManager::find_map_by_server_coords(int server_x, int server_y) {
    // Set even if the index has no map there, since the client's names come from a list of their
    // own.
    nome_client = RegoleMappe::nome_client(server_x, server_y);
    const MapIndexEntry* found = map_at(_maps, server_x, server_y);
    return found ? std::optional(*found) : std::nullopt;
}

Vec2 MapManager::get_map_base_velmo(const MapIndexEntry& map) const { return Vec2(map.base_x, map.base_y) / METRE; }

// ---- Ground ----

std::shared_ptr<TerrainData> MapManager::load_terrain_data(const std::string& map) const { return read_terrain(map); }

void MapManager::load_terrain_data_async(const std::string& map, Loaded loaded) {
    // A second request during a load is served on the caller's thread, and its callback runs
    // before this method returns.
    if (_loading) {
        log_warning("[MapManager] Thread terrain gia' attivo, uso sync fallback");
        return loaded(load_terrain_data(map));
    }
    _loading = true;
    // The worker gets copies and calls a free function, so reading touches no member of the
    // manager. What does is posted to the tree.
    _worker.start([map, loaded, self = Ref(this)](std::stop_token) {
        const std::shared_ptr<TerrainData> data = read_terrain(map);
        tree().post([=] {
            // The manager may be gone by the time the record arrives; then the callback isn't
            // called.
            if (!self) return;
            // Cleared before the callback, so that this can start the next load on the worker
            // again.
            self->_loading = false;
            loaded(data);
        });
    });
}

// ---- Cells ----

void MapManager::load_terrain_attributes(const std::string& map) {
    // Noted before any return below, so that a record whose file is missing isn't looked up again
    // with the next query.
    _examined = current_map_data;
    const int base_x = _examined ? to_server(_examined->base_x) : 0;
    const int base_y = _examined ? to_server(_examined->base_z) : 0;
    // The base belongs to the key because cells are addressed in server units: the same map at
    // another place needs a new grid. A new record with the same name and base keeps the present
    // one.
    const std::string key = fill_text("%s|%d|%d", map, base_x, base_y);
    if (key == _attributes_of) return;
    _attributes_of = key;
    // The old cells go before the file is looked for; otherwise a map without one would keep the
    // previous map's blocked cells.
    _attributes = {.base_x = base_x, .base_y = base_y};

    const std::string folder = terrain_folder_of(map);
    // Named after the folder that was found, not after the map: "Assets/Terrain/kalvo2_x" leads to
    // "attr_kalvo2_x.atr".
    const std::string path = ATTRIBUTES + "attr_" + folder.substr(folder.rfind('/') + 1) + ".atr";
    if (folder.empty() || !AssetIO::exists(path))
        return log_line("[MapManager] attributi del terreno assenti per '%s' (%s): nessuna cella bloccata", map, path);
    _attributes.read(path);
    if (!_attributes.cells.empty())
        log_line(
            "[MapManager] attributi del terreno di '%s': %dx%d celle, base (%d, %d)",
            map,
            _attributes.columns,
            _attributes.rows,
            base_x,
            base_y
        );
}

u8 MapManager::get_attribute_server(int server_x, int server_y) {
    if (!current_map.empty() && current_map_data != _examined) load_terrain_attributes(current_map);
    return _attributes.at(server_x, server_y);
}

u8 MapManager::get_attribute(float world_x, float world_z) {
    return get_attribute_server(to_server(world_x), to_server(world_z));
}
