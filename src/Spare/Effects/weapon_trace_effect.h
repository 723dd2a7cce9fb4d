// The ribbon that a weapon leaves in the air while it swings.
//
//     trace.start_trace();
//     trace.add_point(tip_of_blade);  // in every frame of the blow
//     trace.stop_trace();             // it fades
#pragma once

#include <deque>

#include "engine/scene/mesh_node.h"

class WeaponTraceEffect : public Node3D, public EveryFrame {
public:
    static constexpr size_t MAX_POINTS = 12;
    static constexpr float TRAIL_DURATION = 0.3f;  // seconds in which it fades
    static constexpr Color USUAL = {0.8f, 0.9f, 1, 0.6f};

    WeaponTraceEffect();

    void start_trace(Color color = USUAL);
    void stop_trace();
    void add_point(Vec3 place);  // in the world; nothing happens once it has stopped

private:
    void update(double delta) override;

    std::deque<Vec3> _points;  // the oldest first
    std::shared_ptr<StandardMaterial> _look;
    MeshNode& _ribbon;
    bool _active = false;
    float _fading = 0;
};
