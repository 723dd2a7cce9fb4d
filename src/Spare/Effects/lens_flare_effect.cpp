/*
 * Places a flare, a glow and six ghosts in the world anew in every frame, so that they seem to
 * hang between the sun and the middle of the view. update() takes the eye and its direction from
 * the active camera and derives one strength from how directly it looks at the sun; that strength
 * and the intensity set the alpha of the sprites. Disabling hides them at once, as update() then
 * does nothing.
 */
#include "src/Spare/Effects/lens_flare_effect.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/scene/camera.h"

namespace {

struct Ghost {
    float offset;  // on the way from the sun to the middle of the view
    float pixel_size;
    Color tint;
};
constexpr Ghost GHOSTS[] = {
    {-0.4f, 0.015f, {0.6f, 0.4f, 0.9f, 0.25f}},
    {-0.15f, 0.03f, {0.9f, 0.7f, 0.3f, 0.3f}},
    {0, 0.01f, {0.5f, 0.9f, 1, 0.2f}},
    {0.25f, 0.04f, {1, 0.5f, 0.3f, 0.35f}},
    {0.55f, 0.02f, {0.4f, 0.7f, 1, 0.22f}},
    {0.9f, 0.025f, {1, 0.85f, 0.6f, 0.28f}},
};
constexpr float FLARE_OPACITY = 0.5f, GLOW_OPACITY = 0.15f;

// A round spot; `opacity` gets the way from its middle, 1 at the edge.
template <class Opacity> std::shared_ptr<MaterialTexture> spot(int size, Color color, Opacity opacity) {
    Image image(size, size);
    const float half = float(size) / 2;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // In the corners this exceeds 1, up to about 1.41. The opacities used here fall below
            // 0 there, and the clamp turns that into nothing, which makes the square picture look
            // round.
            const float away = std::hypot(float(x) - half, float(y) - half) / half;
            image.set_color(x, y, {color.r, color.g, color.b, std::clamp(opacity(away), 0.0f, 1.0f)});
        }
    return std::make_shared<MaterialTexture>(std::move(image));
}

// Without reading depth, the sprites aren't hidden by what stands before them. The priorities run
// from 100 for the flare and 99 for the glow down to 93 for the last ghost.
sprite3d before_all(std::shared_ptr<MaterialTexture> picture, Color color, float pixel_size, int priority) {
    return {
        .picture = std::move(picture),
        .color = color,
        .sign = {.pixel_size = pixel_size, .reads_depth = false, .priority = priority},
    };
}

}  // namespace

LensFlareEffect::LensFlareEffect()
    : _flare(add(before_all(
          spot(64, {1, 0.95f, 0.85f}, [](float away) { return 0.6f * (1 - away * away); }),
          {1, 0.95f, 0.8f, FLARE_OPACITY}, 0.02f, 100
      ))),
      _glow(add(before_all(
          spot(64, {1, 0.92f, 0.75f}, [](float away) { return 0.3f * (1 - away); }), {1, 0.9f, 0.7f, GLOW_OPACITY},
          0.05f, 99
      ))) {
    set_sun_direction({0.5f, -0.8f, 0.3f});
    // It fades to nothing at two thirds of the radius.
    const auto round = spot(32, {1, 1, 1}, [](float away) { return 1 - 1.5f * away; });
    for (int i = 0; i < GHOST_COUNT; ++i) {
        _ghosts[size_t(i)] = add(before_all(round, GHOSTS[i].tint, GHOSTS[i].pixel_size, 98 - i));
        _ghosts[size_t(i)]->name = "Ghost" + std::to_string(i);
    }
}

void LensFlareEffect::set_sun_direction(Vec3 direction) { _sunlight = unit(direction); }
void LensFlareEffect::set_intensity(float value) { _intensity = std::clamp(value, 0.0f, 2.0f); }
void LensFlareEffect::set_enabled(bool on) {
    _enabled = on;
    if (!on) show(false, false);
}

void LensFlareEffect::show(bool flare, bool ghosts) {
    _flare.visible = _glow.visible = flare;
    for (Sprite3D* ghost : _ghosts) ghost->visible = ghosts;
}

void LensFlareEffect::update(double) {
    constexpr float SUN_DISTANCE = 200, VIEW_DISTANCE = 100, SEEN_FROM = 0.3f, FAINT = 0.05f;
    if (!_enabled) return;
    const Camera* camera = active_camera(shown_in());
    if (!camera) return show(false, false);
    // A camera looks along its negative z axis, and the third column of its transform is the
    // positive one.
    const Vec3 eye = camera->world_position(), ahead = -unit(Vec3(camera->world_transform()[2]));
    // The sun lies against the way of its light, and at a fixed distance from the eye, so that
    // walking brings nobody nearer to it.
    const Vec3 sun = eye - _sunlight * SUN_DISTANCE, middle = eye + ahead * VIEW_DISTANCE;
    const float towards_sun = glm::dot(ahead, -_sunlight);
    if (towards_sun < 0) return show(false, false);
    // A cosine of 0.3 or less gives 0, 0.65 gives 0.5, and looking straight at the sun gives 1.
    const float strength = std::clamp((towards_sun - SEEN_FROM) / (1 - SEEN_FROM), 0.0f, 1.0f);
    show(true, strength > FAINT);
    const auto put = [](Sprite3D& sprite, Vec3 place) { sprite.set_world_transform(glm::translate(Mat4(1), place)); };
    put(_flare, sun);
    put(_glow, sun);
    _flare.color.a = strength * FLARE_OPACITY * _intensity;
    _glow.color.a = strength * GLOW_OPACITY * _intensity;
    for (int i = 0; i < GHOST_COUNT; ++i) {
        Sprite3D& ghost = *_ghosts[size_t(i)];
        put(ghost, glm::mix(sun, middle, GHOSTS[i].offset + 0.5f));
        ghost.color.a = GHOSTS[i].tint.a * strength * _intensity;
    }
}
