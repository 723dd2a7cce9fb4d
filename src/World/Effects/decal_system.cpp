/*
 * Lays flat marks on the ground and limits how many there are. spawn_decal makes a node from a
 * table of kinds, removes the oldest when the limit is reached, and starts a task that fades and
 * frees the mark if its kind doesn't stay. The list holds references that turn null once a decal
 * is freed, so the code that runs later checks them before use. Each decal takes the ground's
 * slope when it enters the tree and draws itself as one tilted sheet.
 */
#include "src/World/Effects/decal_system.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/core/log.h"
#include "engine/core/turn.h"
#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/render/light_amounts.h"
#include "src/World/Ground/ground_heights.h"

namespace {

struct DecalKind {
    std::string_view name;
    Vec3 size;  // metres
    Color color;
    float emission_energy;
    double fade_time;  // seconds; 0: it stays
    bool turned = true;
};
constexpr DecalKind DECAL_CONFIG[] = {
    {"footprint", {0.4f, 0.3f, 0.6f}, {0.15f, 0.12f, 0.08f, 0.6f}, 0, 30, false},
    {"blood", {1.2f, 0.3f, 1.2f}, {0.55f, 0.05f, 0.05f, 0.85f}, 0.5f, 60},
    {"crack", {2, 0.3f, 2}, {0.15f, 0.15f, 0.15f, 0.9f}, 0, 0},
    {"burn", {1.5f, 0.3f, 1.5f}, {0.1f, 0.08f, 0.05f, 0.8f}, 0.5f, 15},
    {"magic", {2.5f, 0.3f, 2.5f}, {0.4f, 0.3f, 0.8f, 0.7f}, 0.5f, 10},
};

constexpr VisibleRange SEEN = {.end = 50, .fade = 20};

}  // namespace

// ---- One of them ----

void Decal::entered() {
    // Measured once, over half the decal's width, so ground that changes later doesn't tilt it
    // again. Without ground it keeps the slope it was made with.
    if (const auto* ground = ancestor<GroundHeights>()) _slope = slope_at(*ground, world_position(), size.x / 2);
}

void Decal::add_to(DrawList& list) const {
    constexpr float ABOVE_GROUND = 0.02f,
                    GROUND = -0.15f;  // from the node, which hangs in the middle of what it covers
    // One unit sheet and one material serve all decals; size, color and shape go along with each
    // draw.
    static const auto sheet = make_mesh({plane_surface({1, 1})});
    static const auto look = make_material(shader_material{.alpha = Alpha::blended, .shader = "decal"});
    const Mat4& stands = list.place_of(*this);
    const Vec3 middle = Vec3(stands[3]) + UP * (GROUND + ABOVE_GROUND);
    if (!list.sees(middle, glm::length(size))) return;
    const float opacity = opacity_from(glm::distance(list.sight.eye, middle));
    if (opacity <= 0) return;
    // Only the turning part of the node's transform is kept, then tilted by the slope. The
    // position is set last, so neither slope nor size can shift it.
    Mat4 place = glm::mat4_cast(_slope) * Mat4(glm::mat3(stands));
    place[0] *= size.x;
    place[2] *= size.z;
    place[3] = Vec4(middle, 1);
    const Vec4 seen(light_seen_as(color), color.a * opacity);
    list.add(*sheet, 0, *look, {.place = place, .color = seen, .custom = {emission_energy, shape, 0, 0}});
}

// ---- All of them ----

Decal* DecalSystem::spawn_decal(std::string_view wanted, Vec3 position, float scale) {
    const auto kind = std::ranges::find(DECAL_CONFIG, wanted, &DecalKind::name);
    if (kind == std::end(DECAL_CONFIG)) {
        log_warning("[DecalSystem] Tipo sconosciuto: %s", wanted);
        return nullptr;
    }
    const int earlier = get_active_count();
    if (earlier >= int(MAX_DECALS)) {
        // New decals are added at the end, so the front is the oldest.
        _decals.front()->free();
        _decals.erase(_decals.begin());
    }
    const float angle = kind->turned ? float(platform.random()) * WHOLE_TURN : 0;
    // The height offset isn't scaled, since drawing takes off the same fixed amount whatever the
    // scale.
    Decal& made = add(decal{
        .name = fill_text("Decal_%s_%d", kind->name, earlier),
        .position = position + UP * (kind->size.y / 2),
        .rotation = turn_y(angle),
        .casts_shadow = false,
        .visible_range = SEEN,
        .size = kind->size * scale,
        .color = kind->color,
        .emission_energy = kind->emission_energy,
        .shape = float(platform.random()),
    });
    _decals.push_back(made);
    // A fade time of 0 starts no task: a crack stays until newer decals push it out or all are
    // cleared.
    if (kind->fade_time > 0) fade(made, kind->fade_time);
    return &made;
}

Task DecalSystem::fade(Ref<Decal> decal, double time) {
    constexpr double FADES = 0.2;  // of its time
    // Blood, with 60 seconds, stays unchanged for 48 and thins out over the last 12.
    co_await seconds(time * (1 - FADES));
    // The decal may have been pushed out or cleared during the wait; whoever did that has also
    // taken it off the list.
    if (!decal) co_return;
    const float opacity = decal->color.a;
    const auto thin = [decal, opacity](double left) {
        // Scales the opacity from before the fade, not the current one, so it falls evenly: 0.85
        // is 0.425 halfway.
        if (decal) decal->color.a = opacity * float(left);
    };
    co_await slide(1, 0, time * FADES, thin);
    if (decal) decal->free();
    std::erase(_decals, nullptr);
}

void DecalSystem::spawn_footprint_trail(const std::vector<Vec3>& positions) {
    // Each step counts toward the limit, so a long trail can push out older marks of any kind.
    for (const Vec3& position : positions) spawn_decal("footprint", position);
}

void DecalSystem::clear_all() {
    for (const Ref<Decal>& decal : _decals)
        if (decal) decal->free();
    _decals.clear();
}

int DecalSystem::get_active_count() const {
    return int(std::ranges::count_if(_decals, [](Decal* decal) { return decal; }));
}
