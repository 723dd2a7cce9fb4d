// The mouse pointer, which tells what a click will do, and the ring where the player has clicked the ground.
//
//     service<CursorManager>()->set_cursor_for_entity_type(actor.type);
//     service<CursorManager>()->spawn_click_feedback(event.position);
#pragma once

#include <map>

#include "engine/core/node.h"
#include "engine/data/image.h"

enum class CursorType {
    ARROW,
    ATTACK,
    BUY,
    CAMERA,
    CHAIR,
    DOOR,
    HSIZE,
    HVSIZE,
    NO,
    PICK,
    SELL,
    TALK,
    VSIZE,
    TRANS,
    FISHING,
};

class CursorManager : public Node {
public:
    CursorManager() : Node("CursorManager") {}

    void set_cursor(CursorType kind);  // costs nothing if it is shown already
    void reset_cursor() { set_cursor(CursorType::ARROW); }
    void set_cursor_for_entity_type(int entity_type);  // 0 a player, 1 a monster, 2 a merchant, 3 an item
    void set_cursor_door() { set_cursor(CursorType::DOOR); }
    void set_cursor_buy() { set_cursor(CursorType::BUY); }
    void set_cursor_sell() { set_cursor(CursorType::SELL); }
    void set_cursor_fishing() { set_cursor(CursorType::FISHING); }
    void set_cursor_no() { set_cursor(CursorType::NO); }

    void spawn_click_feedback(Vec2 screen_pos);

private:
    void entered() override { _load_cursors(); }
    void _load_cursors();
    void show(CursorType kind) const;

    std::map<CursorType, Image> _cursor_textures;
    CursorType _current_type = CursorType::ARROW;
    Ref<class Layer> _click_feedback_layer;
};
