// An item that lies on the ground and leans as that does, with its name above it.
#pragma once

#include <string>

#include "engine/scene/node3d.h"

class GroundItem : public Node3D {
public:
    static constexpr u32 LAYER = 4;  // of the body that is clicked

    GroundItem(u32 item_vid, int item_vnum, const std::string& item_name);

    const u32 vid;
    const int vnum;

    static Color colore_nome(std::string_view item_name);  // by how often it was improved: "Long Sword+7"

private:
    void entered() override;
    Ref<Node3D> _model;  // null: it has none
};
