// Which objects are there, and how the work is spread over the frames.
#include <algorithm>
#include <cmath>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/platform/platform.h"
#include "engine/scene/scenery.h"
#include "src/Network/network_manager.h"
#include "src/Reports/crash_reporter.h"
#include "src/World/Objects/building_loader.h"

namespace {

// For the log: two areas give "[(3, 4), (4, 4)]", and none gives "[]".
std::string text_of(const std::vector<BuildingLoader::Area>& areas) {
    std::string text;
    for (const auto& [x, z] : areas) text += fill_text("%s(%d, %d)", text.empty() ? "" : ", ", x, z);
    return "[" + text + "]";
}

}  // namespace

// Rounds down and not towards zero, or the areas on both sides of 0 would fall together: x = 300
// lies in area 1, x = -1 in area -1. The clamp comes before the cast because a float too large for
// an int has no defined result.
BuildingLoader::Area BuildingLoader::area_di(float x, float z) {
    constexpr float FARTHEST = 1e8f;  // metres; damaged content may name any place
    const auto area = [=](float place) {
        return static_cast<int>(std::floor(std::clamp(place, -FARTHEST, FARTHEST) / LATO_AREA));
    };
    return {area(x), area(z)};
}

// ---- The first load ----

Task BuildingLoader::load_and_spawn() {
    log_line("BuildingLoader: Inizio caricamento mappa '%s'...", map_name);
    const i64 begin = platform.milliseconds();
    if (!load_objects_data()) {
        log_warning("BuildingLoader: Impossibile caricare dati oggetti");
        // A map whose objects can't be read counts as finished too, only with nothing placed.
        completato = true;
        co_return;
    }
    // While this is set, slice_over allows longer slices and reports progress.
    _first_load = true;
    _fase("inizio oggetti", milestone_with_memory);
    if (_per_area) {
        for (size_t i = 0; i < _objects.size(); ++i) {
            const Vec2 place = place_of(_objects[i]);
            // Keeps positions in _objects, not copies, so the two must be filled and cleared
            // together.
            _places_in[area_di(place.x, place.y)].push_back(i);
        }
        const std::optional<Vec2> player = player_place();
        // If the player's place isn't known yet, the load begins at the map's corner. update()
        // moves the areas once it is known and differs.
        const Area centre = player ? area_di(player->x, player->y) : Area(0, 0);
        log_line(
            "BuildingLoader: oggetti per area (3x3 come il client): %d aree con oggetti, PG nell'area %s",
            _places_in.size(),
            text_of({centre})
        );
        co_await aggiorna_aree(centre);
    } else {
        co_await preload_models();
        _fase("modelli caricati", milestone_with_memory);
        co_await spawn_all_objects();
    }
    _first_load = false;
    completato = true;
    _fase("oggetti piazzati", milestone_with_memory);
    log_line(
        "BuildingLoader: Completato in %d ms (%d/%d oggetti: %d edifici, %d alberi, %d effetti, %d modelli unici)",
        platform.milliseconds() - begin,
        placed(),
        _objects.size(),
        total_buildings_loaded,
        total_trees_loaded,
        total_effects_loaded,
        unique_models_loaded
    );
}

Task BuildingLoader::spawn_all_objects() {
    if (_objects.empty()) {
        log_warning("BuildingLoader: Nessun dato oggetti caricato");
        co_return;
    }
    // A key that no real area can have: area_di stays within about 390625 on either side of 0.
    constexpr Area WHOLE_MAP = {1 << 30, 1 << 30};
    collisioni.aggiungi_area(WHOLE_MAP, _objects, _base_x, _base_y);
    // A copy, because the loop rests between objects and _objects may change meanwhile.
    const std::vector<MapObjectEntry> objects = _objects;
    for (size_t i = 0; i < objects.size(); ++i) {
        // Placing fills the second half of the progress: the 50th of 200 objects stands for 62.5%.
        if (slice_over(0.5 + 0.5 * double(i + 1) / double(objects.size()))) co_await rest();
        _fase(fill_text("piazzo %d/%d vnum %d", i + 1, objects.size(), objects[i].vnum));
        _piazza(objects[i], *this);
    }
    log_line(
        "BuildingLoader: %d edifici + %d alberi + %d effetti piazzati, %d saltati (totale %d/%d)",
        total_buildings_loaded,
        total_trees_loaded,
        total_effects_loaded,
        total_objects_skipped,
        placed(),
        _objects.size()
    );
}

// ---- Areas come and go with the player ----

void BuildingLoader::update(double delta) {
    constexpr double BETWEEN_CHECKS = 0.5;
    _free_view.update(delta);
    // The time is added last in the chain, so it doesn't run while areas are being filled; the
    // half second counts from when the work is done.
    if (!_per_area || !completato || _busy || (_since_check += delta) < BETWEEN_CHECKS) return;
    _since_check = 0;
    const std::optional<Vec2> player = player_place();
    if (!player) return;
    const Area area = area_di(player->x, player->y);
    // An empty _centre equals no area, so the first known place always leads to an update.
    if (area == _centre) return;
    log_line("BuildingLoader: il PG passa nell'area %s (era %s)", text_of({area}), _centre ? text_of({*_centre}) : "");
    // Not awaited: the work goes on over the next frames, and _busy holds back another start until
    // then.
    aggiorna_aree(area);
}

// Only one runs at a time, as two would fill and clear the same areas. A call that comes too early
// is dropped, but as _centre keeps the area being served, update() sees later that the player has
// moved on.
Task BuildingLoader::aggiorna_aree(Area centre) {
    if (_busy) co_return;
    _busy = true;
    _centre = centre;
    std::vector<Area> wanted, missing;
    // For the centre (5, 5) these are the areas from 4 to 6 both ways, nine at most; those without
    // objects are left out.
    for (int z = centre.second - RAGGIO_AREE; z <= centre.second + RAGGIO_AREE; ++z)
        for (int x = centre.first - RAGGIO_AREE; x <= centre.first + RAGGIO_AREE; ++x)
            if (_places_in.contains({x, z})) wanted.emplace_back(x, z);
    clear_areas_but(wanted);
    std::ranges::copy_if(wanted, std::back_inserter(missing), [&](Area area) { return !_aree.contains(area); });

    // Taken from all wanted areas, not only the missing ones, since free_models_but drops every
    // number that isn't named here.
    std::set<int> needed;
    for (const Area& area : wanted)
        for (const MapObjectEntry& entry : entries_in(area)) needed.insert(entry.vnum);
    if (!missing.empty()) {
        const Step step = _first_load ? milestone_with_memory : milestone;
        _fase(fill_text("aree %s attorno a %s", text_of(missing), text_of({centre})), step);
        co_await preload_models(needed);
        co_await fill_areas(missing);
    }
    // After filling, because _piazza reads the cache. It also runs when nothing was missing, so
    // that walking away from objects frees their models.
    free_models_but(needed);
    _busy = false;
    _fase("aree pronte " + text_of(wanted), milestone_with_memory);
}

// Returns copies, so callers can rest while they walk through them. An area without objects gives
// an empty list.
std::vector<MapObjectEntry> BuildingLoader::entries_in(Area area) const {
    std::vector<MapObjectEntry> entries;
    for (const size_t place : value_in(_places_in, area)) entries.push_back(_objects[place]);
    return entries;
}

void BuildingLoader::clear_areas_but(const std::vector<Area>& wanted) {
    std::erase_if(_aree, [&](const auto& known) {
        if (find_in(wanted, known.first)) return false;
        collisioni.togli_area(known.first);
        // The node may already be gone by other ways; the entry and its collisions are removed all
        // the same.
        if (Node3D* node = known.second) node->free_at_frame_end();
        return true;
    });
}

Task BuildingLoader::fill_areas(std::vector<Area> areas) {
    size_t all = 0, done = 0;
    for (const Area& area : areas) {  // first of all nobody walks through what isn't seen yet
        const std::vector<MapObjectEntry> entries = entries_in(area);
        collisioni.aggiungi_area(area, entries, _base_x, _base_y);
        all += entries.size();
    }
    for (const Area& area : areas) {
        const Ref<Node3D> node = add(scenery{.name = fill_text("Area_%d_%d", area.first, area.second)});
        // Entered before it is filled, so the area can be found and cleared even while objects are
        // still being added.
        _aree[area] = node;
        for (const MapObjectEntry& entry : entries_in(area)) {
            ++done;
            if (slice_over(0.5 + 0.5 * double(done) / double(all))) co_await rest();
            // The node may have been freed during the rest. Then the whole filling ends, the
            // remaining areas included.
            if (!node) co_return;
            _fase(fill_text("piazzo %d/%d (area %d,%d)", done, all, area.first, area.second));
            _piazza(entry, *node);
        }
    }
}

// ---- What it is at ----

void BuildingLoader::_fase(const std::string& text, Step step) const {
    auto* reporter = service<CrashReporter>();
    if (reporter) reporter->fase_caricamento(map_name + ": " + text, step != passing);
    if (step != milestone_with_memory) return;
    const Json memory = reporter ? reporter->memoria() : Json();
    // Without a reporter, or without a figure, the line is still written, with "?" in its place.
    const auto figure = [&memory](const char* name) { return memory.get(name, "?"); };
    log_line(
        "BuildingLoader: [%s] memoria statica %s MB, video %s MB (texture %s, buffer %s), processo %s MB, nodi %s",
        text,
        figure("statica_mb"),
        figure("video_mb"),
        figure("texture_mb"),
        figure("buffer_mb"),
        figure("processo_mb"),
        figure("nodi")
    );
}

// ---- Sharing the time ----

bool BuildingLoader::slice_over(double part_done) {
    constexpr i64 FIRST_SLICE_MS = 120, SLICE_MS = 6;
    NetworkManager::pompa_caricamento();
    if (platform.milliseconds() - _slice_began < (_first_load ? FIRST_SLICE_MS : SLICE_MS)) return false;
    if (_first_load) progress.emit(std::clamp(part_done, 0.0, 1.0) * 100);
    return true;
}

// The clock of the next slice starts when the work is taken up again, so what others did in
// between isn't charged to it.
Wait BuildingLoader::rest() {
    return {[this](double) {
        _slice_began = platform.milliseconds();
        return true;
    }};
}
