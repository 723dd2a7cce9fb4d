#include "src/World/Objects/building_loader.h"

#include <boost/algorithm/string/predicate.hpp>
#include <cmath>
#include <glm/trigonometric.hpp>
#include <numbers>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/platform/platform.h"
#include "engine/render/scene.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/occluder.h"
#include "engine/text/numbers.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/Services/scene_cache.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Nature/tree_generator.h"
#include "src/World/Nature/tree_kalvo.h"
#include "src/World/Objects/object_frame.h"

namespace {

const std::string BUILDINGS = "Assets/Models/Buildings/";
const std::string OBJECTS = "Assets/Models/Objects/";

struct ConvertedFiles {
    Json by_source;  // "village/house.gr2": "house.glb"
};

// Gives an empty name for a source that isn't a .gr2 and for one that the table doesn't know.
// preload_models then leaves the number to the later passes.
std::string converted_file(const std::string& source) {
    const auto read = [] { return ConvertedFiles{AssetIO::read_json(OBJECTS + "oggetti.json")}; };
    const std::string key = AssetIO::normal_path(source);
    return key.ends_with(".gr2") ? content_table<ConvertedFiles>(read).by_source.get(key, "") : "";
}

// The case of the ending doesn't matter here: "oak.SPT" is a tree as well.
bool is_tree(const std::string& source) { return boost::iends_with(source, ".spt"); }
bool is_effect(const std::string& source) { return boost::iends_with(source, ".mse"); }

// The occluder is 85% of the box about the same centre, so that it stays within the walls: a house
// 10 wide gets one of 8.5, which leaves 0.75 on either side. At full size it could hide things
// that are seen past a corner. As a child of the house it shares its scale, so model units are
// right.
void hide_what_is_behind(Node3D& house) {
    constexpr float SMALLEST = 5;  // in the model's units
    const Box walls = box_of_meshes(house);
    const Vec3 size = walls.size();
    if (std::max({size.x, size.y, size.z}) >= SMALLEST)
        house.add(occluder{.position = walls.centre(), .size = size * 0.85f});
}

}  // namespace

// With the argument --oggetti-tutti nothing follows the player: the whole map is loaded and placed
// in one go.
BuildingLoader::BuildingLoader(MapManager& maps)
    : Node3D(node3d{.name = "BuildingLoader"}), _maps(maps), _per_area(!platform.has_argument("--oggetti-tutti")) {}

// ---- Data ----

bool BuildingLoader::load_objects_data() {
    const std::string buildings = BUILDINGS + "vnum_to_glb.json";
    if (!AssetIO::exists(buildings)) {
        log_warning("BuildingLoader: Impossibile aprire %s", buildings);
        return false;
    }
    _vnum_to_glb = AssetIO::read_json(buildings);
    if (!_vnum_to_glb.is_object()) {
        log_warning("BuildingLoader: Errore parsing vnum_to_glb.json");
        return false;
    }
    log_line("BuildingLoader: %d VNUM mappati a modelli GLB", _vnum_to_glb.size());

    std::string path = "Assets/Terrain/" + map_name + "/objects.json";
    // The second name is tried only if the first isn't there, and the check below serves whichever
    // was chosen.
    if (!AssetIO::exists(path)) path = "Assets/Terrain/kalvo2_" + map_name + "/objects.json";
    if (!AssetIO::exists(path)) {
        log_warning("BuildingLoader: Impossibile aprire %s", path);
        return false;
    }
    const Json file = AssetIO::read_json(path);
    if (!file.is_object()) {
        log_warning("BuildingLoader: Errore parsing objects.json");
        return false;
    }
    // The former objects and sources are dropped only now that the new file is known to be
    // readable; the early returns above leave them as they were.
    _objects.clear();
    for (const Json& object : file["objects"].items()) _objects.push_back(MapObjectEntry::read(object));
    _sources.clear();
    // Keys that aren't whole numbers are passed over, so one bad entry doesn't spoil the rest.
    for (const auto& [key, source] : file["vnum_model_map"].entries())
        if (const auto vnum = read_number<int>(key)) _sources[*vnum] = source.as("");

    const Vec2 base = file.get("base_position", Vec2(0));
    _base_x = std::lround(base.x);
    _base_y = std::lround(base.y);
    // The ground's own base goes before that of the file, but only if the ground is that of this
    // very map; another's would shift every object. It is in metres, so it is turned into server
    // units, like the positions in the list.
    if (const auto& ground = _maps.current_map_data; ground && _maps.current_map == map_name) {
        _base_x = std::lround(ground->base_x * METRE);
        _base_y = std::lround(ground->base_z * METRE);
    }
    log_line(
        "BuildingLoader: %d oggetti totali, base_position=(%d, %d), %d VNUM nella mappa modelli",
        _objects.size(),
        _base_x,
        _base_y,
        _sources.size()
    );
    return true;
}

// _model_cache stays as it is, so numbers that are already loaded need no second load. The
// counters start again because placed() adds them up for names and reports.
void BuildingLoader::clear_objects() {
    for (Node* child : children()) child->free_at_frame_end();
    collisioni.svuota();
    total_buildings_loaded = total_trees_loaded = total_effects_loaded = total_objects_skipped = 0;
    _objects.clear();
    _places_in.clear();
}

// ---- Models: the first kind that there is ----

std::string BuildingLoader::source_of(int vnum) const { return value_in(_sources, vnum); }

// An empty `only` asks for every number. As cached numbers are refused, preloading can be repeated
// at each change of area and costs only what is new.
bool BuildingLoader::lacks_model(int vnum, const std::set<int>& only) const {
    return !_model_cache.contains(vnum) && (only.empty() || only.contains(vnum));
}

// `only` is taken by value because the task goes on over several frames, when the caller's set may
// be gone.
Task BuildingLoader::preload_models(std::set<int> only) {
    // At least 1, as the progress is divided by it.
    const double all = double(std::max<size_t>(1, only.empty() ? _sources.size() : only.size()));
    int served = 0;
    // Walks over a copy: during rest() other code may refill _sources, and the loop's place in it
    // would be lost.
    for (const auto& [vnum, source] : std::map(_sources)) {
        const std::string file = converted_file(source);
        if (file.empty() || !lacks_model(vnum, only)) continue;
        ++served;
        // Several numbers may share a file, which is read once. The question is whether there is
        // an entry, not whether it holds a model, so a file that can't be read isn't tried again
        // for the next number.
        if (!_cache_glb.contains(file)) {
            _fase(fill_text("modello %d/%d %s", served, int(all), file));
            _cache_glb[file] = converted_object(file);
            if (_cache_glb[file]) send_to_card(*_cache_glb[file]);
            // Converted objects take the first 45% of the progress, trees the next 5% and placing
            // the other half. With 100 of 200 served this reports 22.5%.
            if (slice_over(0.45 * served / all)) co_await rest();
        }
        // If the file gave no model, the number stays without one, and load_buildings may still
        // find it a building.
        if (const ObjectModel model = _cache_glb[file]) {
            _model_cache[vnum] = model;
            _fedeli.insert(vnum);
        }
    }
    log_line(
        "BuildingLoader: %d VNUM con oggetto convertito dal GR2 (%d modelli in memoria)",
        served,
        _cache_glb.size()
    );
    load_buildings(only);
    int trees = 0;
    std::set<std::string> species;
    for (const auto& [vnum, source] : std::map(_sources)) {
        if (!is_tree(source) || !lacks_model(vnum, only)) continue;
        _fase(fill_text("albero %d %s", ++trees, source));
        // A tree made from its own source stands exactly as the map says. If there is none, or
        // making it fails, the number gets a generated one by kind, which isn't put into _fedeli
        // and so is set on the ground.
        if (ObjectModel tree = TreeKalvo::disponibile(source) ? TreeKalvo::crea(source) : nullptr) {
            send_to_card(*tree);
            _model_cache[vnum] = tree;
            _fedeli.insert(vnum);
        } else {
            const std::string kind = TreeGenerator::tipo_da_percorso(source);
            species.insert(kind);
            // A reference into the map: the first number of a kind fills the entry, and later ones
            // share that model.
            ObjectModel& known = _tree_cache[kind];
            if (!known) known = TreeGenerator::genera_albero(kind);
            _model_cache[vnum] = known;
        }
        if (slice_over(0.45 + 0.05 * trees / all)) co_await rest();
    }
    log_line("BuildingLoader: %d VNUM albero (SPT) mappati a %d tipi procedurali", trees, species.size());
    load_placeholders(only);
}

void BuildingLoader::load_buildings(const std::set<int>& only) {
    int loaded = 0;
    for (const auto& [key, file] : _vnum_to_glb.entries()) {
        const int vnum = read_number<int>(key).value_or(-1);
        const std::string path = BUILDINGS + file.as("");
        // Numbers that the map doesn't use are left out before the disk is asked. A key that can't
        // be read counts as -1 and drops out here unless the map has such a number.
        if (!_sources.contains(vnum) || !lacks_model(vnum, only) || !AssetIO::exists(path)) continue;
        const ObjectModel model = building(path);
        if (!model) continue;
        _model_cache[vnum] = model;
        ++unique_models_loaded;
        ++loaded;
    }
    log_line("BuildingLoader: %d modelli GLB caricati in cache", loaded);
}

void BuildingLoader::load_placeholders(const std::set<int>& only) {
    int served = 0;
    for (const auto& [vnum, source] : _sources) {
        if (!is_effect(source) || !lacks_model(vnum, only)) continue;
        const std::string kind = placeholder_kind(source);
        // The prefix keeps these apart from the kinds of trees, which lie in the same cache.
        ObjectModel& known = _tree_cache["fx_" + kind];
        if (!known) known = effect_placeholder(kind);
        _model_cache[vnum] = known;
        ++served;
    }
    log_line("BuildingLoader: %d VNUM effetto (MSE) con placeholder", served);
}

void BuildingLoader::free_models_but(const std::set<int>& needed) {
    const size_t dropped = std::erase_if(_model_cache, [&](const auto& entry) {
        return !needed.contains(entry.first);
    });
    const auto in_use = [&](const ObjectModel& model) {
        return model && std::ranges::any_of(_model_cache, [&](const auto& entry) { return entry.second == model; });
    };
    std::erase_if(_cache_glb, [&](const auto& entry) {
        if (in_use(entry.second)) return false;
        AssetIO::dimentica_scena(OBJECTS + entry.first);
        return true;
    });
    if (dropped > 0)
        log_line("BuildingLoader: %d modelli lontani tolti dalla memoria (%d in uso)", dropped, _model_cache.size());
}

// ---- Placing one ----

Vec2 BuildingLoader::place_of(const MapObjectEntry& entry) const {
    // The map's y runs against the world's z: a larger y gives a smaller z. Both are in server
    // units until the division.
    return Vec2(float(_base_x) + entry.position.x, float(_base_y) - entry.position.y) / METRE;
}

void BuildingLoader::_piazza(const MapObjectEntry& entry, Node3D& parent) {
    if (piazza_effetto(entry, parent)) return;
    const auto model = _model_cache.find(entry.vnum);
    if (model == _model_cache.end()) {
        ++total_objects_skipped;
        return;
    }
    // The cached model is shared by all objects of this number, so scale, place and name are set
    // on a copy.
    std::unique_ptr<Node3D> object = model->second->copy();
    object->scale = Vec3(CENTIMETRE);
    const bool exact = _fedeli.contains(entry.vnum);
    if (exact) put_as_the_map_says(*object, entry);
    else put_on_ground(*object, entry);

    const std::string source = source_of(entry.vnum);
    const char* kind = "B";
    if (is_tree(source)) kind = "T", ++total_trees_loaded;
    else if (is_effect(source) && !exact) kind = "E", ++total_effects_loaded;
    else ++total_buildings_loaded;
    // The counter was raised just before, so it tells equal numbers apart: if the first thing
    // placed is a house of number 12, it is "B_12_1".
    object->name = fill_text("%s_%d_%d", kind, entry.vnum, placed());
    // Last of all, because watch() measures the box in the world and needs the final place, scale
    // and parent.
    _free_view.watch(parent.add(std::move(object)), is_tree(source) ? FreeView::Kind::grown : FreeView::Kind::built);
}

bool BuildingLoader::piazza_effetto(const MapObjectEntry& entry, Node3D& parent) {
    const std::string source = source_of(entry.vnum);
    auto effect = is_effect(source) ? EffettoKalvo::crea(source) : nullptr;
    if (!effect) return false;
    effect->scale = Vec3(CENTIMETRE);
    put_as_the_map_says(*effect, entry);
    if (auto light = effect_light(source)) effect->add(std::move(light));
    _free_view.accompany(parent.add(std::move(effect)));
    ++total_effects_loaded;
    return true;
}

void BuildingLoader::put_as_the_map_says(Node3D& object, const MapObjectEntry& entry) const {
    const Vec2 place = place_of(entry);
    object.position = {place.x, (entry.position.z + entry.lift) / METRE, place.y};
    object.rotation = base_kalvo(entry.rotation.x, entry.rotation.y, entry.rotation.z);
}

void BuildingLoader::put_on_ground(Node3D& object, const MapObjectEntry& entry) const {
    const Vec2 place = place_of(entry);
    const auto& ground = _maps.current_map_data;
    // The ground's height replaces the map's own z, which serves only while no ground is loaded.
    // The lift is added in both cases.
    const float height = ground ? ground->height_at(place) : entry.position.z / METRE;
    object.position = {place.x, height + entry.lift / METRE, place.y};
    const Vec3 angles = glm::radians(entry.rotation);
    // Buildings of the list were made facing the other way.
    const bool listed = !_vnum_to_glb[std::to_string(entry.vnum)].is_null();
    const float turn = listed ? std::numbers::pi_v<float> : 0;
    // The factors work from right to left: z first, then x, and the turn about the upright axis
    // last. A listed building with an angle of 90 degrees is turned by 180 - 90 = 90.
    object.rotation = turn_y(turn - angles.z) * turn_x(-angles.x) * turn_z(angles.y);
    if (listed) hide_what_is_behind(object);
}
