// Traces on the ground: footprints, blood, cracks, burns, magic. The oldest make room for new ones.
//
//     decals.spawn_decal("burn", place_of_explosion, 1.5f);
//
// Places are those of the node itself.
#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/visual3d.h"

struct decal {
    VISUAL3D_OPTIONS(Decal)
    Vec3 size = Vec3(1);  // the middle one: how far up and down it reaches
    Color color = {};
    float emission_energy = 0;
    float shape = 0;  // any number gives another one
};

// A spot with an uneven edge, that lies as the ground does. Its colour may change at any time.
class Decal : public LiveVisual3D<decal> {
public:
    using LiveVisual3D::LiveVisual3D;

private:
    void entered() override;
    void add_to(DrawList& list) const override;
    Quat _slope = {};
};

class DecalSystem : public Node3D {
public:
    static constexpr size_t MAX_DECALS = 128;

    DecalSystem() : Node3D(node3d{.name = "DecalSystem"}) {}

    Decal* spawn_decal(std::string_view kind, Vec3 position, float scale = 1);  // null: there is no such kind
    void spawn_footprint_trail(const std::vector<Vec3>& positions);
    void clear_all();
    int get_active_count() const;

private:
    Task fade(Ref<Decal> decal, double seconds);
    std::vector<Ref<Decal>> _decals;  // the oldest first
};
