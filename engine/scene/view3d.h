// Pictures of 3D worlds: the one in the window, and those that are drawn off the screen.
//
//     View3D& preview = add(view3d{.settings = {.size = {250, 236}, .transparent = true}}(
//         camera{.position = {0, 1, 4}, .field_of_view = 30}, directional_light{}, horse->instance()
//     ));
//     preview.texture();  // for the interface
//
// What is below a View3D is a world of its own: nothing outside is seen in it, nor does its light reach outside. With
// `of_window` it shows the things and lights of the window's world instead, by a camera and an environment of its own:
//
//     View3D& from_above = add(view3d{.of_window = true}(camera{.flat_height = 120}, environment{}));
#pragma once

#include <memory>

#include "engine/data/image.h"
#include "engine/render/texture.h"
#include "engine/scene/camera.h"

// For developers: a picture can tell how it is made, rather than what things look like.
enum class Shown {
    things,
    edges,       // of all triangles
    layers,      // the brighter, the more is drawn one over the other
    brightness,  // without colour
    normals,     // the way that surfaces face: x, y and z as red, green and blue
};

// What a picture shows, and how much it may cost.
struct ViewSettings {
    Vec2 size = {1280, 720};    // in units of the interface
    float pixels_per_unit = 1;  // of the screen
    float resolution = 1;       // below 1 it is drawn smaller than shown, which costs less
    int samples = 4;            // a pixel, for smooth edges; 1: none
    bool smooth_edges = false;  // also where samples don't help: of leaves, and within pictures
    float sharpness = 0;        // of what is drawn smaller than shown; 1: as sharp as it gets
    int corner_samples = 0;     // around each point, to find corners where less light arrives; 0: they stay bright
    bool glow = true;           // bright things shine over their edges, where the world's air asks for it
    float coarse = 1;           // from afar, figures may be so many pixels off, and trees are so much sooner simple
    int shadow_pixels = 2048;   // of the sun's pictures, each way
    float shadow_reach = 1000;  // metres from the camera, even if the sun's own go further
    float undergrowth = 1;      // the part of all grass that one sees
    bool simple = false;        // materials that know a cheaper look have it, see shader_material
    float gamma = 1;            // above 1 the dark parts are brighter
    bool transparent = false;   // where nothing stands, instead of the background
    Ref<Camera> camera = {};    // null: the first one in its world
    // For machines without a graphics card, on which every pixel costs: no samples, and simple shadows and fog.
    bool plain = false;
    Shown shown = Shown::things;

    Vec2 pixels() const;         // at least one each way
    Vec2 screen_pixels() const;  // that it is shown on
    int used_samples() const { return plain ? 1 : samples; }
};
inline ViewSettings main_view;  // the window keeps its size up to date

// Plain where the processor draws, see platform.graphics; and with half of the resolution and few shadows, which is
// what most of them can draw.
void suit_main_view(std::string_view graphics);

struct view3d {
    NODE3D_OPTIONS(View3D)
    ViewSettings settings = {};
    bool of_window = false;
};

class View3D : public Live3D<view3d>, public Listed<View3D> {
public:
    explicit View3D(view3d options = {});
    ~View3D() override;

    // The latest picture, with its lowest row first. Ask for it in every frame in which it is shown: it is drawn anew
    // before the next one, and rests when nobody asks. Its colours are multiplied by their alpha.
    std::shared_ptr<const Texture> texture();
    Image capture();  // as it looks now
    void draw_if_wanted();

private:
    const View3D* own_world() const override { return this; }
    std::optional<Mat4> carried_transform() const override { return Mat4(1); }  // its world has a middle of its own

    void draw();
    void fit();

    struct Drawing;
    std::unique_ptr<Drawing> _drawing;
    bool _wanted = false;
};

const ViewSettings& settings_of(const View3D* view);  // null: of the window's
const View3D* world_shown_in(const View3D* view);     // null: the window's
