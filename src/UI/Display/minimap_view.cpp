/*
 * Shows one map picture through a small fixed view and moves it under the player's mark. One
 * method picks the picture and the stretch of server coordinates it covers; the other turns a
 * server position into an offset for the picture and a place for the mark. Until a picture has
 * been loaded, position updates do nothing.
 */
#include "src/UI/Display/minimap_view.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/ui/boxes.h"
#include "src/Services/asset_io.h"
#include "src/World/Ground/map_manager.h"

void MinimapView::_update_minimap_for_map(const MapManager& maps) {
    std::string file = "Assets/Terrain/map_c1_new/minimap.png";
    const std::string folder = maps.current_map_data ? maps.current_map_data->terrain_folder : "";
    if (!folder.empty() && AssetIO::exists(folder + "/minimap.png")) {
        file = folder + "/minimap.png";
        const auto map = std::ranges::find(maps._maps, maps.current_map, &MapIndexEntry::name);
        if (map != maps._maps.end()) {
            _minimap_base_x = map->base_x;
            _minimap_base_y = map->base_y;
            _minimap_map_w = float(map->size_x * MapIndexEntry::SECTOR_SIZE);
            _minimap_map_h = float(map->size_y * MapIndexEntry::SECTOR_SIZE);
        }
    } else if (_minimap_tex_rect) {
        return;  // rather the last map than none
    }

    const Picture picture = AssetIO::picture(file);
    const Vec2 size = picture.size();
    if (size == Vec2()) return log_warning("[Minimap] Impossibile caricare minimap: %s", file);
    const Vec2 to_cover = VIEW_SIZE / size;
    // Half size, or larger if that would leave part of the view bare: 512x512 becomes 256x256,
    // while 200x200 needs 0.8 and becomes 160x160.
    const Vec2 shown = size * std::max({0.5f, to_cover.x, to_cover.y});
    if (!_minimap_tex_rect)
        _minimap_tex_rect = _minimap_view->add(picture_box{
            .name = "MinimapTexture",
            .place = top_left({}),
            .fit = Fit::cover,
        });
    _minimap_tex_rect->min_size = shown;
    _minimap_tex_rect->picture = picture;
    log_line("[Minimap] Texture caricata: %dx%d -> display %.0fx%.0f", int(size.x), int(size.y), shown.x, shown.y);
}

void MinimapView::_aggiorna_minimap(int server_x, int server_y) {
    if (!_minimap_tex_rect || !_minimap_view) return;
    const Vec2 from_corner = {float(i64(server_x) - _minimap_base_x), float(i64(server_y) - _minimap_base_y)};
    const Vec2 part = glm::clamp(from_corner / Vec2(_minimap_map_w, _minimap_map_h), 0.0f, 1.0f);
    const Vec2 picture = *_minimap_tex_rect->min_size, view = VIEW_SIZE;
    // Centres the player, then stops at the picture's edges. With a picture 256 wide the offset
    // stays between -96 and 0: at part 0.1 it would be 54 and becomes 0, so the mark goes to 26
    // instead of 80.
    const Vec2 offset = glm::round(glm::clamp(view / 2.0f - part * picture, glm::min(view - picture, 0.0f), Vec2()));
    _minimap_tex_rect->place = top_left(offset);
    _minimap_mark->place = Place{.own_point = Vec2(0.5f), .offset = glm::round(offset + part * picture)};
}
