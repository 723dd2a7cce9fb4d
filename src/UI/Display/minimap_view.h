// The small map in the corner of the screen: the map's picture, moved so that the player's place lies in the middle, and
// his mark. Where the picture can't move on, the mark does.
// GameHUD::add_minimap draws its frame; for fingers there is MinimappaKalvo2. These are the main controller's own
// fields; whoever else draws the map finds here where its picture lies.
//
//     gc._aggiorna_minimap(server_x, server_y);
#pragma once

#include "engine/core/geometry.h"
#include "engine/core/node.h"

class Control;
class MapManager;
class PictureBox;

struct MinimapView {
    Ref<Control> _minimap_view;         // shows a part of the picture
    Ref<PictureBox> _minimap_tex_rect;  // null: there is no picture
    Ref<Control> _minimap_mark;         // where the player stands
    static constexpr Vec2 VIEW_SIZE = {160, 148};
    int _minimap_base_x = 921600;  // where its upper left corner lies, in server units,
    int _minimap_base_y = 204800;
    float _minimap_map_w = 102400;  // and how far it reaches
    float _minimap_map_h = 128000;

    void _update_minimap_for_map(const MapManager& maps);  // the current one
    void _aggiorna_minimap(int server_x, int server_y);
};
