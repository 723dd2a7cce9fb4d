/*
 * Plays one mesh entry of an effect: step() moves time on and decides what is shown, and add_to()
 * draws the current frame of what is shown. One frame number, led by the first geometry, serves
 * all geometries, while each runs through its textures by itself. Nothing is shown before the
 * first step() past the delay. The entry is kept as a bare pointer, so it has to outlive the
 * player; the meshes are held by the shared file.
 */
#include "src/World/Effects/mesh_player.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include "engine/render/draw_list.h"
#include "src/World/Effects/effect_looks.h"
#include "src/World/Objects/object_frame.h"

namespace {

// This also ends the loop in frames_due() when a frame time is zero and would never bring the rest
// back up.
constexpr int MOST_FRAMES_A_STEP = 20;  // the rest follows in the next steps

// The seconds that are left until the next frame, and how many frames that takes now.
int frames_due(float& to_next, float frame_time) {
    // With -0.05 left and frames of 0.04, two are due and 0.03 is left. What the limit cuts off
    // stays in to_next as a negative rest.
    if (to_next >= 0) return 0;
    int due = 0;
    for (; due < MOST_FRAMES_A_STEP && to_next < 0; ++due) to_next += frame_time;
    return due;
}

}  // namespace

MeshPlayer::MeshPlayer(const MeshEntry& entry, std::shared_ptr<const std::vector<MeshFrames>> file)
    : _entry(&entry),
      _file(std::move(file)),
      _delay(entry.delay),
      _to_next_frame(entry.frame_time),
      _passes_left(entry.passes) {
    // An entry may describe fewer looks than the file has geometries; the others get the default
    // look.
    for (size_t i = 0; i < _file->size(); ++i) {
        const MeshFrames& mesh = (*_file)[i];
        const MeshLook look = i < entry.looks.size() ? entry.looks[i] : MeshLook();
        _geometries.push_back(
            {.mesh = &mesh,
             .look = look,
             .material = mesh_look(look, mesh.textures),
             .to_next_texture = look.frame_time}
        );
    }
}

bool MeshPlayer::step(float seconds) {
    _last_step = seconds;
    // While the delay runs the player counts as alive, though nothing is shown yet.
    if ((_delay -= seconds) > 0) return true;
    _time += seconds;
    if (_geometries.empty()) return false;
    next_frames(seconds);
    for (Geometry& geometry : _geometries) next_textures(geometry, seconds);
    // When the last pass ends, _frame is back at 0 and next_textures() may just have shown a
    // geometry again, so all are hidden here.
    if (!_active)
        for (Geometry& geometry : _geometries) geometry.shown = false;
    return std::ranges::any_of(_geometries, &Geometry::shown);
}

void MeshPlayer::next_frames(float seconds) {
    const int count = int(_geometries[0].mesh->frames.size());
    if (!_active || count == 0) return;
    _to_next_frame -= seconds;
    for (int due = frames_due(_to_next_frame, _entry->frame_time); due > 0; --due) {
        if (++_frame < count) continue;
        _frame = 0;
        // With 3 passes the count goes 3, 2, 1 and the third wrap ends it. A count of 0 never
        // reaches 1, because max() holds it at 0, so it repeats without end.
        if (!_entry->repeats || _passes_left == 1) {
            _active = false;
            return;
        }
        _passes_left = std::max(_passes_left - 1, 0);
    }
}

void MeshPlayer::next_textures(Geometry& geometry, float seconds) const {
    // After a wrap _frame is below first_frame again, so a late geometry hides until its frame
    // comes round; its texture stays where it was.
    geometry.shown = geometry.active && _frame >= geometry.look.first_frame;
    const int count = int(geometry.mesh->textures.size());
    if (!geometry.shown || count == 0) return;
    geometry.to_next_texture -= seconds;
    for (int due = frames_due(geometry.to_next_texture, geometry.look.frame_time); due > 0; --due) {
        if (++geometry.texture < count) continue;
        geometry.texture = 0;
        if (geometry.look.repeats) continue;
        geometry.active = geometry.shown = false;
        return;
    }
}

// ---- Pictures ----

void MeshPlayer::add_to(DrawList& list, const Mat4& effect, float opacity) const {
    for (const Geometry& geometry : _geometries) {
        // The first geometry sets the number of frames, so one with fewer has nothing to draw for
        // the rest of a pass.
        if (!geometry.shown || !geometry.material || size_t(_frame) >= geometry.mesh->frames.size()) continue;
        const MeshFrames::Frame& frame = geometry.mesh->frames[size_t(_frame)];
        if (!frame.mesh) continue;
        const glm::mat3 axes(FRAME_AXES);
        // The turn is reckoned in the frame of the files; the axes on both sides bring it into the
        // scene's.
        Mat4 own(axes * turn_of(geometry.look, list, effect) * glm::transpose(axes));
        own[3] = Vec4(to_scene(_entry->place.at(_time)), 1);
        const Mat4 place = effect * own;
        const Box around = frame.mesh->box.moved(place);
        if (!list.sees(around.centre(), around.radius())) continue;
        const float seen = std::clamp(frame.opacity * geometry.look.opacity.at(_time), 0.0f, 1.0f);
        const Instance instance = {
            .place = place,
            .color = Vec4(geometry.look.color, (geometry.look.alpha == Alpha::opaque ? 1 : seen) * opacity),
            .custom = {geometry.texture, 0, 0, 0},
        };
        list.add(*frame.mesh, 0, *geometry.material, instance);
    }
}

// In the frame of the files.
glm::mat3 MeshPlayer::turn_of(const MeshLook& look, const DrawList& list, const Mat4& effect) const {
    using enum MeshLook::Faces;
    constexpr float STANDS_STILL = 0.001f;
    const auto eye = [&](int column) {
        // Undoing the effect's own turn keeps a mesh facing the eye however the effect stands;
        // unit() takes out its scale.
        return to_frame(unit(glm::inverse(glm::mat3(effect)) * Vec3(list.sight.eye_place[column])));
    };
    switch (look.faces) {
        case nowhere: break;
        // Swapping two axes and negating one keeps the handedness, so the mesh is turned and not
        // mirrored.
        case camera: return {eye(0), eye(2), -eye(1)};
        case upright: return {Vec3(Vec2(eye(0)), 0), Vec3(Vec2(eye(1)), 0), Vec3(0, 0, 1)};
        case ahead: {
            const Vec3 way = _entry->place.at(_time) - _entry->place.at(_time - _last_step);
            // This is a squared length: a move under about 0.03 in the last step gives no
            // direction, and the mesh stays unturned.
            if (glm::dot(way, way) > STANDS_STILL) return glm::mat3_cast(Quat(Vec3(0, -1, 0), unit(way)));
        }
    }
    return glm::mat3(1);
}

// Takes the furthest sphere of all frames, measured from the mesh's origin, so the result holds
// however turn_of() turns it.
float MeshPlayer::reach() const {
    float furthest = 0;
    for (const MeshFrames& mesh : *_file)
        for (const MeshFrames::Frame& frame : mesh.frames)
            if (frame.mesh)
                furthest = std::max(furthest, glm::length(frame.mesh->box.centre()) + frame.mesh->box.radius());
    return furthest + _entry->place.reach();
}
