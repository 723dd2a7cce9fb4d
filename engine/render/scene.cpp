#include "engine/render/scene.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>

#include "engine/core/tree.h"
#include "engine/render/draw_list.h"
#include "engine/render/light_amounts.h"
#include "engine/render/sheets.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"

namespace {

constexpr size_t MOST_LIGHTS = 2;

// As Shaders/scene_frame.glsl reads it.
struct FrameBlock {
    Mat4 to_picture;
    Vec4 eye;  // w: seconds
    std::array<Vec4, MOST_LIGHTS> to_light = {};
    std::array<Vec4, MOST_LIGHTS> light = {};
    Vec4 ambient = {};
    Vec4 fog = {};        // w: 1 if there is any
    Vec4 fog_range = {};  // begin, 1 / length, density
};

void put_lights(FrameBlock& block, const View3D* view, u64 picture) {
    size_t count = 0;
    for (const DirectionalLight* light : Listed<DirectionalLight>::all()) {
        if (!light->in_tree() || count == MOST_LIGHTS) continue;
        const Node3D::Standing& standing = light->standing(picture);
        if (!standing.shown || standing.view != view) continue;
        block.to_light[count] = Vec4(glm::normalize(Vec3(standing.world[2])), 0);
        block.light[count++] = Vec4(light_sent_as(light->color) * light->energy, 0);
    }
}

void put_surroundings(FrameBlock& block, const Environment& around) {
    block.ambient = Vec4(light_sent_as(around.ambient) * around.ambient_energy, 0);
    const Fog& fog = around.fog;
    block.fog = Vec4(light_seen_as(fog.color), fog.on ? 1 : 0);
    block.fog_range = {fog.begin, 1 / std::max(0.001f, fog.end - fog.begin), fog.density, 0};
}

void upload(const FrameBlock& block) {
    static const u32 buffer = [] {
        u32 made = 0;
        glGenBuffers(1, &made);
        return made;
    }();
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer);
    glBufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_STREAM_DRAW);
}

}  // namespace

bool draw_world(const View3D* view, SceneTarget& target) {
    const Camera* camera = active_camera(view);
    if (!camera) return false;
    static FrameData data;
    data.begin();
    const Sight sight(*camera);
    DrawList list(sight, data);
    list.collect();
    list.sort();
    data.upload();
    send_new_letters();

    FrameBlock block = {.to_picture = sight.to_picture, .eye = Vec4(sight.eye, now())};
    const Environment* around = environment_of(view);
    put_lights(block, view, data.picture());
    if (around) put_surroundings(block, *around);
    upload(block);

    target.begin(around ? around->background : Color{0, 0, 0});
    list.draw();
    return true;
}

void draw_views() {
    scene_figures = {};
    for (View3D* view : Listed<View3D>::all()) view->draw_if_wanted();
}

void draw_scene(Vec2 pixels) {
    static std::unique_ptr<SceneTarget> target;
    if (!target || !target->fits(main_view)) target = std::make_unique<SceneTarget>(main_view);
    if (draw_world(nullptr, *target)) target->show(0, pixels);
}
