/*
 * Lets things fade that stand between the camera and its subject, and brings them back afterwards.
 * watch() measures each thing once and accompany() notes effects that may share its fate. update()
 * looks around ten times a second, which sets makes_way and collects in _moving the things to be
 * changed; in every frame it then moves those a step further. _moving holds positions in _things,
 * so it has to be built anew whenever things are removed, as look_around does.
 */
#include "src/World/Objects/free_view.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/scene/occluder.h"
#include "engine/scene/view3d.h"

namespace {

constexpr float HIP_HIGH = 1.3f;    // what is no higher hides nobody
constexpr float HIDES = 0.4f;       // the part of the character: more than a pole does
// A thing goes when it hides 0.4 of the character and comes back only below 0.28.
constexpr float STILL_GONE = 0.7f;  // of what made it go; or things would flicker

// A house or a bridge is large enough for one to stand beside it, and isn't in the way because a corner is close.
float fills_too_much(Vec3 size, FreeView::Kind kind) {
    // Of the 84 lines around the view, a house 8 wide must stop 29 before it goes, a tree or a
    // small thing only 9.
    constexpr float LARGE = 6;
    return kind == FreeView::Kind::built && std::max(size.x, size.z) > LARGE ? 0.34f : 0.1f;
}

// Boxes that merely share a face don't touch, as the comparison is strict.
bool touch(const Box& one, const Box& other) {
    return glm::all(glm::lessThan(one.low, other.high)) && glm::all(glm::lessThan(other.low, one.high));
}

}  // namespace

// The box is taken here once, in world places, so the thing must already stand where it will stay.
void FreeView::watch(Node3D& thing, Kind kind) {
    Box box;
    for (const MeshNode* mesh : meshes_of(thing))
        if (mesh->mesh) box.add(mesh->mesh->box.moved(mesh->world_transform()));
    const Vec3 size = box.size();
    // Something thin but high up, such as an arch, is kept as well, though its own height is
    // small.
    const bool hangs = !box.empty() && box.low.y > thing.world_position().y + HIP_HIGH;
    if (size.y > HIP_HIGH || hangs)
        _things.push_back({&thing, box, kind == Kind::built, hangs, fills_too_much(size, kind)});
}

void FreeView::accompany(Visual3D& effect) { _effects.emplace_back(&effect); }

void FreeView::update(double delta) {
    constexpr double BETWEEN_LOOKS = 0.1;
    const double fades_in = main_view.plain ? 0.1 : 0.25;  // a crown that fades costs twice as much without a card
    _since_look += delta;
    if (_since_look >= BETWEEN_LOOKS) _since_look = 0, look_around();
    for (const size_t place : _moving) fade(_things[place], float(delta / fades_in));
}

// `gone` moves evenly and the smoothstep only shapes what is seen: 0.25 gives a transparency of
// about 0.16. So a thing can turn back halfway without a jump.
void FreeView::fade(Thing& thing, float step) {
    const float before = thing.gone;
    thing.gone = std::clamp(before + (thing.makes_way ? step : -step), 0.0f, 1.0f);
    if (thing.gone == before || !thing.node) return;
    const float transparency = glm::smoothstep(0.0f, 1.0f, thing.gone);
    for (MeshNode* mesh : meshes_of(*thing.node)) {
        mesh->transparency = transparency;
        mesh->keeps_shadow = thing.gone > 0;
    }
    // Effects have no link to their thing; one that stands within 0.1 of it, seen from above, such
    // as a torch's flame, fades along.
    const Vec2 place = from_above(thing.node->world_position());
    for (Visual3D* effect : _effects)
        if (effect && glm::distance(from_above(effect->world_position()), place) < 0.1f)
            effect->transparency = transparency;
    // Off from the first step on, or what lies behind would stay left out while one already sees
    // through the walls.
    for (Occluder* walls : thing.node->descendants<Occluder>()) walls->visible = thing.gone == 0;
}

void FreeView::look_around() {
    std::erase_if(_things, [](const Thing& thing) { return !thing.node; });
    std::erase_if(_effects, [](const Ref<Visual3D>& effect) { return !effect; });
    std::erase_if(_bodies, [](const auto& known) { return known.first.expired(); });
    _moving.clear();
    const Camera* eye = active_camera();
    // Without a camera or a subject nothing is in the way, and all that had gone fades back.
    const std::optional<Gaze> gaze = eye && eye->subject ? std::optional<Gaze>(*eye) : std::nullopt;
    for (size_t i = 0; i < _things.size(); ++i) {
        Thing& thing = _things[i];
        // A cheap test of spheres first, so that only things near the line of sight have their
        // meshes tried.
        const bool near = gaze && glm::distance(thing.box.centre(), gaze->middle) < thing.box.radius() + gaze->reach;
        thing.makes_way = near && is_in_the_way(thing, *gaze);
    }
    take_along_what_hangs();
    // Things on their way back are included until `gone` is 0, or they would stay half
    // transparent.
    for (size_t i = 0; i < _things.size(); ++i)
        if (_things[i].makes_way || _things[i].gone > 0) _moving.push_back(i);
}

// Spreads from standing parts to hanging ones that touch them, and the other way round, so a roof
// goes with its wall and then with the next wall under it. `go` grows during the loop, hence the
// index. Two standing houses side by side don't pull each other along.
void FreeView::take_along_what_hangs() {
    std::vector<const Thing*> go;
    for (const Thing& thing : _things)
        if (thing.makes_way && thing.can_carry) go.push_back(&thing);
    for (size_t i = 0; i < go.size(); ++i)
        for (Thing& other : _things) {
            if (other.makes_way || !other.can_carry || other.hangs == go[i]->hangs || !touch(other.box, go[i]->box))
                continue;
            other.makes_way = true;
            go.push_back(&other);
        }
}

// What lies lower than his knees is like the ground, and what he leans on isn't before him.
FreeView::Gaze::Gaze(const Camera& eye) {
    constexpr float KNEES = -0.6f, LEANS = 0.6f;  // from the point that the eye looks at
    constexpr float CLOSE = 0.33f;                // of the way to him
    constexpr int COLUMNS = 12, ROWS = 7;
    const Mat4 place = eye.world_transform();
    const Vec3 begin = place[3], right = place[0], character = *eye.subject, way = character - begin;
    // At least 1.2, so that the shortening below never takes more than half of the way and nothing
    // is divided by zero.
    const float length = std::max(glm::length(way), 2 * LEANS), lowest = character.y + KNEES;
    const auto line_to = [&](Vec3 end) -> Line {
        // Cuts a line where it sinks below the knees: from 3 down to 0 with the limit at 1, it
        // ends after two thirds.
        if (end.y < lowest && begin.y > lowest) end = glm::mix(begin, end, (begin.y - lowest) / (begin.y - end.y));
        return {begin, end};
    };
    // Twelve lines to points about his body, each ending 0.6 short of him; at a distance of 6 that
    // is 90% of the way. Five stopped lines are enough to hide him.
    for (const float up : {-0.5f, -0.1f, 0.3f, 0.65f})
        for (const float aside : {-0.25f, 0.0f, 0.25f})
            at_character.push_back(line_to(begin + (way + UP * up + right * aside) * (1 - LEANS / length)));
    const Mat4 to_world = glm::inverse(eye.projection() * eye.from_world());
    for (int i = 0; i < COLUMNS * ROWS; ++i) {
        // The middles of the 12 by 7 fields, from -1 to 1: the first lies at about (-0.92, -0.86).
        const Vec2 on_picture = (Vec2(i % COLUMNS, i / COLUMNS) + 0.5f) / Vec2(COLUMNS, ROWS) * 2.0f - 1.0f;
        const Vec4 far = to_world * Vec4(on_picture, 1, 1);
        at_what_is_close.push_back(line_to(begin + unit(Vec3(far) / far.w - begin) * length * CLOSE));
    }
    middle = begin + way * 0.5f;
    reach = length * 0.5f;
}

bool FreeView::is_in_the_way(const Thing& thing, const Gaze& gaze) {
    const float enough = thing.makes_way ? STILL_GONE : 1;
    return part_hidden(gaze.at_character, *thing.node) >= enough * HIDES ||
           part_hidden(gaze.at_what_is_close, *thing.node) >= enough * thing.fills;
}

// The lines are brought into the mesh's own space, so one body serves all its copies wherever they
// stand. A line stopped by several meshes counts once. `lines` must not be empty, as its size
// divides the count.
float FreeView::part_hidden(const std::vector<Line>& lines, const Node3D& behind) {
    std::vector<bool> hidden(lines.size());
    for (const MeshNode* node : meshes_of(behind)) {
        if (!node->mesh) continue;
        const RoughBody& body = body_of(node->mesh);
        const Mat4 to_mesh = glm::inverse(node->world_transform());
        const auto there = [&](Vec3 place) { return Vec3(to_mesh * Vec4(place, 1)); };
        for (size_t i = 0; i < lines.size(); ++i)
            if (!hidden[i]) hidden[i] = body.meets(there(lines[i].from), there(lines[i].to));
    }
    return float(std::ranges::count(hidden, true)) / float(lines.size());
}

// Built at the first question and kept by mesh; look_around drops it when the mesh is gone.
const RoughBody& FreeView::body_of(const std::shared_ptr<const Mesh>& mesh) {
    const auto known = _bodies.find(mesh);
    return known != _bodies.end() ? known->second : _bodies.emplace(mesh, *mesh).first->second;
}
