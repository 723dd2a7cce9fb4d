// What is to be drawn for one picture of a 3D world, sorted so that the card is told as little as possible.
//
//     void Trail::add_to(DrawList& list) const {
//         if (list.sight.frustum.sees(middle, radius)) list.add(*_mesh, 0, *_smoke, {.place = list.place_of(*this)});
//     }
#pragma once

#include <memory>
#include <vector>

#include "engine/render/frame_data.h"
#include "engine/scene/camera.h"
#include "engine/scene/mesh.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/visual3d.h"

// Who looks at which world.
struct Sight {
    explicit Sight(const Camera& camera);
    Mat4 to_picture;  // from the world to the card's space
    Vec3 eye;
    Frustum frustum;
    u32 layers;
    const View3D* world;
    bool casting = false;  // looks for what throws shadows, from the light
};

// One of the places at which a surface is drawn.
struct Instance {
    Mat4 place = Mat4(1);
    Vec4 color = Vec4(1);  // multiplies the material's as amounts of light
    Vec4 custom = {};      // whatever the material's shader makes of it
    int first_bone = -1;   // what add_bones() gave; -1: it has no bones
};

class DrawList {
public:
    DrawList(const Sight& from, FrameData& frame_data) : sight(from), _data(frame_data) {}

    const Sight& sight;
    const Mat4& place_of(const Node3D& node) const { return node.standing(_data.picture()).world; }

    void collect();  // everything of that world that says it can be seen
    void add(const Mesh& mesh, size_t surface, const Material& material, const Instance& instance) {
        add(mesh, surface, material, std::span(&instance, 1));
    }
    void add(const Mesh& mesh, size_t surface, const Material& material, std::span<const Instance> instances);
    void add_sky(const Mesh& picture, const Material& material);  // behind everything
    int add_bones(const Skeleton& skeleton, const std::shared_ptr<const Skin>& skin);

    void sort();                                                // then the data can go to the card
    void draw(const std::vector<std::string>& switches) const;  // of all shaders, on top of the materials' own

private:
    struct Item {
        const Mesh* mesh;
        u32 surface;
        const Material* material;
        int first;  // of `_instances`; once sorted, a row of the frame's data
        int count;
        bool blended;
        bool sky;
        bool mirrored;
        float distance;  // only of blended ones
        bool same_look(const Item& other) const;
    };
    static bool before(const Item& a, const Item& b);

    FrameData& _data;
    std::vector<Item> _items;
    std::vector<Instance> _instances;
};

struct SceneFigures {  // of the last frame
    int draw_calls = 0;
    int objects = 0;
    i64 triangles = 0;
};
inline SceneFigures scene_figures;
