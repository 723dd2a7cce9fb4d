// Puts everything that stands on a map into the world: houses, trees, torches. Only what is near the player is there.
//
//     auto& objects = world.add<BuildingLoader>(maps);
//     objects.map_name = maps.current_map;
//     objects.player_place = [this] { return place_of_player(); };
//     objects.at_frame_end([&] { objects.load_and_spawn(); });
//
// The map is cut into areas of 256 m. The player's own and those around it are filled, a little in each frame, and the
// others cleared.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>

#include "engine/core/wait.h"
#include "src/World/Ground/collisioni_kalvo.h"
#include "src/World/Ground/loads_slowly.h"
#include "src/World/Objects/free_view.h"
#include "src/World/Objects/object_models.h"

class BuildingLoader : public Node3D, public EveryFrame, public LoadsSlowly {
public:
    using Area = CollisioniKalvo::Area;
    static constexpr float LATO_AREA = 256;  // metres
    static constexpr int RAGGIO_AREE = 1;    // areas on each side of the player's
    static Area area_di(float x, float z);

    explicit BuildingLoader(MapManager& maps);

    std::string map_name = "map_c1_new";
    std::function<std::optional<Vec2>()> player_place = [] { return std::nullopt; };  // world x and z
    Signal<void(double percent)> progress;                                            // of the first load

    CollisioniKalvo collisioni;

    Task load_and_spawn();  // once; ends with the first load
    Task aggiorna_aree(Area centre);
    Task spawn_all_objects();
    void clear_objects();

    bool load_objects_data();
    Task preload_models(std::set<int> only = {});  // of these numbers; empty: of all

    const std::optional<Area>& centre() const { return _centre; }  // where the player was last; nothing: not yet known

    Json _vnum_to_glb;                        // files of buildings, by number
    std::map<int, ObjectModel> _model_cache;  // by number
    std::map<Area, Ref<Node3D>> _aree;        // that are filled, or about to be
    int total_buildings_loaded = 0;
    int total_trees_loaded = 0;
    int total_effects_loaded = 0;
    int total_objects_skipped = 0;  // they have no model
    int unique_models_loaded = 0;

private:
    void update(double delta) override;

    // What a number looks like, as the map says: "d:/village/house.gr2"
    std::string source_of(int vnum) const;
    bool lacks_model(int vnum, const std::set<int>& only) const;
    void load_buildings(const std::set<int>& only);
    void load_placeholders(const std::set<int>& only);
    void free_models_but(const std::set<int>& needed);

    Vec2 place_of(const MapObjectEntry& entry) const;  // world x and z
    void _piazza(const MapObjectEntry& entry, Node3D& parent);
    bool piazza_effetto(const MapObjectEntry& entry, Node3D& parent);  // false: there is none to be played
    void put_as_the_map_says(Node3D& object, const MapObjectEntry& entry) const;
    void put_on_ground(Node3D& object, const MapObjectEntry& entry) const;
    int placed() const { return total_buildings_loaded + total_trees_loaded + total_effects_loaded; }

    std::vector<MapObjectEntry> entries_in(Area area) const;
    void clear_areas_but(const std::vector<Area>& wanted);
    Task fill_areas(std::vector<Area> areas);

    // What it is at, for reports of a crash. A milestone is written down at once, and may tell of the memory as well.
    enum Step { passing, milestone, milestone_with_memory };
    void _fase(const std::string& text, Step step = passing) const;

    // Others have to live meanwhile: `if (slice_over(part)) co_await rest();`
    bool slice_over(double part_done);
    Wait rest();

    MapManager& _maps;
    const bool _per_area;
    std::vector<MapObjectEntry> _objects;
    std::map<int, std::string> _sources;
    std::map<std::string, ObjectModel> _cache_glb;   // by file; null: it can't be read
    std::map<std::string, ObjectModel> _tree_cache;  // stand-ins, by kind
    std::set<int> _fedeli;                           // numbers that stand exactly as the map says
    i64 _base_x = 0, _base_y = 0;                    // server units

    FreeView _free_view;

    std::map<Area, std::vector<size_t>> _places_in;  // of `_objects`
    std::optional<Area> _centre;
    bool _busy = false;
    bool _first_load = false;
    double _since_check = 0;
    i64 _slice_began = 0;
};
