// What is to be drawn for one picture of a 3D world, sorted so that the card is told as little as possible.
//
//     void Trail::add_to(DrawList& list) const {
//         if (list.sight.frustum.sees(middle, radius)) list.add(*_mesh, 0, *_smoke, {.place = list.place_of(*this)});
//     }
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/frame_data.h"
#include "engine/scene/camera.h"
#include "engine/scene/instance.h"
#include "engine/scene/mesh.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/visual3d.h"

// Who looks at which world.
struct Sight {
    explicit Sight(const Camera& camera);
    Mat4 to_picture;  // from the world to the card's space
    Mat4 eye_place;   // in the world
    Vec3 eye;
    Frustum frustum;
    u32 layers;
    const View3D* world;
    std::optional<Vec3> subject;            // see Camera
    float pixels_per_metre;                 // one metre before the eye
    float screen_pixels_per_metre;          // more, where the scene is drawn smaller than it is shown
    float coarse;                           // see ViewSettings
    float undergrowth;                      // likewise
    bool simple;                            // likewise
    bool casting = false;                   // looks for what throws shadows, from the light
    const Material* look_of_all = nullptr;  // in place of every material
    bool only_edges = false;

    // Things look so many times smaller there than one metre before the eye; 1 everywhere without perspective.
    float depth(Vec3 place) const;
    float unseen_error(Vec3 place) const;  // metres by which things there may be off
};

class DrawList {
public:
    DrawList(const Sight& from, FrameData& frame_data) : sight(from), _data(frame_data) {}

    const Sight& sight;
    u64 picture() const { return _data.picture(); }  // that of the sun's shadows is the same
    const Mat4& place_of(const Node3D& node) const { return node.standing(picture()).world; }

    void collect();                              // everything of that world that can be seen
    void ask(const Visual3D& thing);             // puts itself here, if it can
    bool sees(Vec3 centre, float radius) const;  // rather than that it lies outside of the picture, or behind a house
    // `list` of its triangles, see SurfaceBuffers.
    void add(const Mesh& mesh, size_t surface, const Material& material, const Instance& instance, int list = 0) {
        add(mesh, surface, material, std::span(&instance, 1), instance.place[3], list);
    }
    // `middle` tells whether blended ones lie before others or behind them.
    void add(
        const Mesh& mesh, size_t surface, const Material& material, std::span<const Instance> instances, Vec3 middle,
        int list = 0
    );
    void add_sky(const Mesh& picture, const Material& material);  // behind everything
    int add_bones(const Skeleton& skeleton, const std::shared_ptr<const Skin>& skin);

    void sort();                                            // then the data can go to the card
    enum class Part { solid, thin, sky, blended, on_top };  // in this order; the last belongs onto the finished picture
    // The switches go to all shaders, besides the materials' own.
    void draw(Part part, const std::vector<std::string>& switches) const;

private:
    struct Item {
        const Mesh* mesh;
        u32 surface;
        int list;
        const Material* material;
        int first;  // of `_instances`; once sorted, a row of the frame's data
        int count;
        bool blended;
        bool mirrored;
        float distance;
        bool same_look(const Item& other) const;
    };
    using InstanceRows = FrameData::Rows<6>;  // as Shaders/scene_mesh.glsl reads them
    static InstanceRows rows_of(const Instance& instance);
    static bool by_look(const Item& a, const Item& b);
    static bool behind(const Item& a, const Item& b);
    static bool nearer(const Item& a, const Item& b);

    void find_hidden();
    void put(Part part, Item item, std::span<const Instance> instances);

    FrameData& _data;
    using Items = std::array<std::vector<Item>, 5>;  // of each part
    std::vector<std::vector<Vec4>> _hidden;          // parts of the world, each between some planes
    Items _items;
    // Until it is sorted; the next list to collect uses their memory again.
    static inline Items _found;
    static inline std::vector<InstanceRows> _instances;
};

struct SceneFigures {  // of the last frame
    int draw_calls = 0;
    int for_shadows = 0;    // of these
    int for_interface = 0;  // besides them
    int objects = 0;
    i64 triangles = 0;
};
inline SceneFigures scene_figures;
