// A round map with the player in its middle: dots for actors, yellow ones for what quests want, and the place below.
// It shows whatever its caller tells, in any unit. Z and X change the scale.
//
//     map.update_player_position({512, 533});
//     map.add_entity(vid, int(EntityType::MONSTER), {520, 540});
//     map.minimap_clicked.connect(this, [](Vec2 place) { ... });
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/ui/controls.h"

class MinimapUI : public Control, public WorldInput {
public:
    static constexpr float MINIMAP_SIZE = 150, MINIMAP_RADIUS = 75, ENTITY_DOT_SIZE = 4;
    static constexpr float ZOOM_MIN = 0.05f, ZOOM_MAX = 0.3f, ZOOM_STEP = 0.02f, ZOOM_DEFAULT = 0.12f;

    explicit MinimapUI(const Place& where = pinned({1, 0}, {-30, 30}));

    void set_map_name(const std::string& map_name);
    void set_player_rotation(float rot);  // radians
    void update_player_position(Vec2 pos);
    Vec2 player_position = {};
    float MINIMAP_SCALE = ZOOM_DEFAULT;  // pixels for a unit

    void add_entity(int entity_id, int entity_type, Vec2 position);  // an EntityType
    void update_entity(int entity_id, Vec2 position);
    void remove_entity(int entity_id);
    void clear_entities();

    void add_quest_target(Vec2 pos, const std::string& quest_name = "");
    void clear_quest_targets();

    Signal<void(Vec2 world_position)> minimap_clicked;

private:
    struct Marker {
        Vec2 place = {};
        Ref<Panel> dot = {};
    };
    Marker marker(Vec2 place, float side, Color color, const std::string& tooltip = "");
    void put(const Marker& marker) const;
    void click(const PointerEvent& event);
    bool world_key(const KeyEvent& event) override;
    void draw(const Canvas& canvas) const override;

    Ref<Control> _disc;
    Ref<Panel> _player;
    Ref<Label> _map_name, _coordinates;
    std::map<int, Marker> _entities;
    std::vector<Marker> _quest_targets;
};
