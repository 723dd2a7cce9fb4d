// A ring on the ground around whoever the player has chosen. It lies as the ground does, and turns slowly.
#pragma once

#include "engine/scene/mesh_node.h"

class SelectionRing : public MeshNode, public EveryFrame {
public:
    SelectionRing(float radius, Color color);

private:
    void update(double delta) override;
    const float _radius;
    float _turned = 0;
};
