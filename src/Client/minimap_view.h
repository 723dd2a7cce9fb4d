// The map's picture in the corner of the screen, moved so that the player's place lies in the middle. These are the
// main controller's own fields; others draw the same map with them.
//
//     gc._aggiorna_minimap(server_x, server_y);
#pragma once

#include <string>

#include "engine/ui/controls.h"
#include "src/World/map_manager.h"

struct MinimapView {
    Ref<Control> _minimap_view;           // shows a part of the picture
    Ref<PictureBox> _minimap_tex_rect;    // null: this map has none
    int _minimap_base_x = 921600;         // where the picture's upper left corner lies, in server units,
    int _minimap_base_y = 204800;
    float _minimap_map_w = 4 * 25600;     // and how far it reaches
    float _minimap_map_h = 5 * 25600;

    void _aggiorna_minimap(int server_x, int server_y);
    std::string find_minimap(const MapManager& maps);  // the current map's picture, and where it lies
};
