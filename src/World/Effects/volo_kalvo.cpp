/*
 * Flies from a start to an actor or a place, carrying effects and drawing trails. The makers look
 * up a description by number or path; entered() aims and hangs on the effects. From then on
 * update() steers, moves, places what is carried and tests for the end, in that order. Flight is
 * reckoned in the content's frame, while trail points and carried effects are placed in the world.
 * Ending only stops the flight: update() goes on shortening the trails until it can free the node.
 */
#include "src/World/Effects/volo_kalvo.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <map>

#include "engine/core/find.h"
#include "engine/core/turn.h"
#include "engine/platform/chance.h"
#include "engine/render/draw_list.h"
#include "engine/render/light_amounts.h"
#include "engine/scene/mesh_node.h"
#include "src/Services/asset_io.h"
#include "src/Services/content_table.h"
#include "src/Services/metre.h"
#include "src/World/Actors/actor.h"
#include "src/World/Objects/object_frame.h"

namespace {

const std::string FOLDER = "Assets/EffettiKalvo/volo/";
constexpr Vec3 AHEAD = {0, -1, 0};  // of the frame

// The two indexes look alike but must stay two types, since the type is what tells content_table()
// which table is meant.
struct FlightsByType {
    Json names;
};
struct FlightsByPath {
    Json names;
};
using Descriptions = std::map<std::string, std::shared_ptr<const FlightDescription>>;

template <class Index> std::string name_in(const char* file, const std::string& key) {
    const auto read = [file] { return Index{AssetIO::read_json(FOLDER + file)}; };
    return content_table<Index>(read).names.get(key, "");
}

// Null: there is nothing in the file.
std::shared_ptr<const FlightDescription> description_of(const std::string& name) {
    // The descriptions are shared by all flights through the root's notes. A null is kept too, so
    // an empty file is read only once.
    auto& known = tree().root().notes.get_or_add<Descriptions>();
    if (const auto* found = find_in(known, name)) return *found;
    const Json file = AssetIO::read_json(FOLDER + name + ".json");
    return known[name] = file.size() == 0 ? nullptr
                                          : std::make_shared<FlightDescription>(FlightDescription::read(file));
}

Quat turn_by(float degrees, Vec3 axis) { return glm::angleAxis(glm::radians(degrees), axis); }

// Some way aside, for turns between opposite directions.
Vec3 any_aside(Vec3 way) {
    // The cross product vanishes for a vertical way, so the x axis stands in there.
    const Vec3 aside = glm::cross(way, Vec3(0, 0, 1));
    return unit(glm::dot(aside, aside) < 0.0001f ? glm::cross(way, Vec3(1, 0, 0)) : aside);
}

// Both directions must have length 1, as OPPOSITE is compared with their cosine. Opposite
// directions leave the axis open, so a half turn about some sideways axis is taken.
Quat shortest_turn(Vec3 from, Vec3 to) {
    constexpr float OPPOSITE = -0.9999f;
    return glm::dot(from, to) < OPPOSITE ? turn_by(180, any_aside(from)) : Quat(from, to);
}

// Measures to the stretch flown in a step and not just to its end, so a fast flight can't jump
// over its target. For a stretch from x = 0 to 100, a point at x = 50 and 10 aside is 10 away; one
// at x = 130 is 30 away, because part stops at 1.
float distance_to_way(Vec3 point, Vec3 from, Vec3 to) {
    const Vec3 way = to - from;
    // The square of the length, which is what the division below needs.
    const float length = glm::dot(way, way);
    const float part = length > 0 ? std::clamp(glm::dot(point - from, way) / length, 0.0f, 1.0f) : 0;
    return glm::distance(point, from + way * part);
}

}  // namespace

// ---- How one begins ----

std::unique_ptr<VoloKalvo> VoloKalvo::crea(int tipo, const Node3D* from, Node3D* to) {
    if (!from || !to) return nullptr;
    return _nuovo(name_in<FlightsByType>("voli.json", std::to_string(tipo)), from->world_position(), Ref<Node3D>(to));
}

std::unique_ptr<VoloKalvo> VoloKalvo::crea_da_msf(const std::string& path, Vec3 start, const FlightTarget& target) {
    const std::string key = AssetIO::normal_path(path);
    return _nuovo(name_in<FlightsByPath>("msf.json", key), start, target);
}

std::unique_ptr<VoloKalvo> VoloKalvo::_nuovo(const std::string& name, Vec3 start, const FlightTarget& target) {
    const auto* actor = std::get_if<Ref<Node3D>>(&target);
    // A target without a value must be refused here, because target_point() would throw on it.
    if (name.empty() || std::holds_alternative<std::monostate>(target) || (actor && !*actor)) return nullptr;
    const auto description = description_of(name);
    return description ? std::unique_ptr<VoloKalvo>(new VoloKalvo(description, start, target)) : nullptr;
}

VoloKalvo::VoloKalvo(std::shared_ptr<const FlightDescription> description, Vec3 start, FlightTarget target)
    : Visual3D(volo_kalvo{.name = "VoloKalvo", .casts_shadow = false}),
      _description(std::move(description)),
      _target(std::move(target)),
      _position(a_kalvo(start)),
      _range_left(_description->range),
      _pierces_left(_description->pierces) {
    follows_parent = false;
}

// The height is measured at the first call and kept in the actor's notes, so later poses don't
// make the aim waver. An actor without meshes counts as 1 high. The mount is asked for at each
// call, since he may get on or off meanwhile.
Vec3 VoloKalvo::centro(Node3D& actor) {
    constexpr float RIDES_HIGHER = 1.1f;
    struct CentroVolo {  // measured once
        float height;
    };
    const CentroVolo* known = actor.notes.get<CentroVolo>();
    if (!known) {
        const Box box = box_of_meshes(actor);
        known = &actor.notes.set(CentroVolo{box.empty() ? 1 : box.centre().y});
    }
    const auto* rider = dynamic_cast<const Actor*>(&actor);
    const bool rides = rider && rider->worn.mount > 0;
    return actor.world_position() + UP * (known->height + (rides ? RIDES_HIGHER : 0));
}

std::optional<Vec3> VoloKalvo::target_point() const {
    if (const Vec3* place = std::get_if<Vec3>(&_target)) return a_kalvo(*place);
    Node3D* actor = std::get<Ref<Node3D>>(_target);
    return actor ? std::optional(a_kalvo(centro(*actor))) : std::nullopt;
}

void VoloKalvo::entered() {
    constexpr float HIGHER = 50, FAN = 60;
    const std::optional<Vec3> target = target_point();
    // Nothing is carried yet, so the next update() finds nothing left to wait for and frees the
    // node.
    if (!target) return end();
    _frame = turn_by(_description->roll - 90, {0, 1, 0}) * turn_by(_description->cone, {0, 0, 1});
    if (_description->fans) {
        // The mean of two random numbers falls near 0 more often than near 60, so most flights
        // leave close to the straight way. The turn about the way before it picks the side.
        const float aside = (random_between(-FAN, FAN) + random_between(-FAN, FAN)) / 2;
        _frame = _frame * turn_by(random_between(0, 360), {0, -1, 0}) * turn_by(aside, {0, 0, 1});
    }
    const Vec3 way = unit(*target + Vec3(0, 0, _description->aims_higher ? HIGHER : 0) - _position);
    // The aim is multiplied in from the left, so roll, cone and fan stay deviations from the way
    // to the target. If the flight starts at its target there is no way, and the frame stays
    // unaimed.
    if (way != Vec3(0)) _frame = shortest_turn(AHEAD, way) * _frame;
    _velocity = _frame * (AHEAD * std::abs(_description->speed));
    _acceleration = _frame * _description->acceleration;
    carry();
}

// Must come after the frame is set, since the effects are placed by it. An attachment whose effect
// can't be made is left out, together with its trail. The pointers to attachments hold as long as
// _description does.
void VoloKalvo::carry() {
    for (const FlightDescription::Attachment& attachment : _description->attachments)
        if (auto effect = EffettoKalvo::crea(attachment.effect))
            _carried.push_back({.effect = add(std::move(effect)), .how = &attachment, .trail = {}});
    // Puts the effects at the start right away; zero seconds add no spin.
    place_carried(0);
}

// ---- On its way ----

void VoloKalvo::update(double delta) {
    // Comes before the test of _ended, because the trails have to run out after the end and this
    // is what frees the node.
    shorten_trails();
    if (_ended) return;
    const float seconds = float(delta);
    _age += seconds;
    const std::optional<Vec3> target = target_point();
    if (!target) return end();
    const bool to_actor = std::holds_alternative<Ref<Node3D>>(_target);
    if (to_actor && _description->follows && _age > _description->follows_after) follow(*target);
    const Vec3 before = move(seconds);
    place_carried(seconds);
    // Range is tested first: a flight that uses it up in the step in which it would arrive ends
    // without an arrival effect.
    if (_range_left < 0) return end();
    // _hit keeps a flight that pierces from arriving again in the next step, when it is still
    // within the radius.
    if (!_hit && distance_to_way(*target, before, _position) < _description->arrival_radius) return arrive(to_actor);
    if (!to_actor && seconds > 0 && before == _position) end();  // it stands still, and so does the place
}

// Turns velocity, acceleration and frame together, so that they keep their angles to each other
// and the speed stays the same.
void VoloKalvo::follow(Vec3 target) {
    constexpr float STRAIGHT = 0.001f;
    const Vec3 now = unit(_velocity), wanted = unit(target - _position);
    // The squared difference of two unit vectors: 0.001 is a little under 2 degrees, close enough
    // to leave alone.
    if (now == Vec3(0) || glm::dot(now - wanted, now - wanted) < STRAIGHT) return;
    Quat turn = shortest_turn(now, wanted);
    const float angle = glm::degrees(std::acos(std::clamp(glm::dot(now, wanted), -1.0f, 1.0f)));
    // The limit holds for one call and is twice most_turn: with 5 and a target 30 degrees aside,
    // it turns by 10. Above 180 there is no limit.
    if (const float most = 2 * _description->most_turn; _description->most_turn <= 180 && angle > most) {
        // Exactly opposite directions have no cross product, so any sideways axis will do.
        const Vec3 axis = unit(glm::cross(now, wanted));
        turn = turn_by(most, axis == Vec3(0) ? any_aside(now) : axis);
    }
    _velocity = turn * _velocity;
    _acceleration = turn * _acceleration;
    _frame = glm::normalize(turn * _frame);
}

Vec3 VoloKalvo::move(float seconds) {
    const Vec3 before = _position;
    // The velocity changes first and then moves the position. Gravity works along the content's
    // vertical whatever the frame, so a negative one pulls down.
    _velocity += _acceleration * seconds;
    _velocity.z += _description->gravity * seconds;
    _position += _velocity * seconds;
    // Range is the length of the path flown, so curves use it up as well.
    _range_left -= glm::distance(before, _position);
    return before;
}

void VoloKalvo::place_carried(float seconds) {
    // Spin is in degrees a second: 360 about y for 0.1 seconds turns by 36. Multiplying from the
    // right turns it about its own axes.
    if (const Vec3 turned = _description->spin * seconds; turned != Vec3(0))
        _spun = glm::normalize(
            _spun * turn_by(turned.y, {0, 1, 0}) * turn_by(turned.x, {1, 0, 0}) * turn_by(turned.z, {0, 0, 1})
        );
    const glm::mat3 axes(FRAME_AXES);
    for (Carried& carried : _carried) {
        if (!carried.effect) continue;
        const Vec3 place = to_world(place_of(carried));
        // An attachment that looks ahead keeps to the flight's frame and leaves out the spin,
        // though place_of() still lets the spin carry it round.
        const Quat turn = carried.how->way == FlightDescription::Attachment::Way::ahead ? _frame : _frame * _spun;
        Mat4 stands(axes * glm::mat3_cast(turn) * glm::transpose(axes) * CENTIMETRE);
        stands[3] = Vec4(place, 1);
        carried.effect->set_world_transform(stands);
        // The newest point goes in front; shorten_trails() and add_to() rely on that order.
        if (carried.how->trail.drawn) carried.trail.push_front({now(), place});
    }
}

// Sets the attachment aside from the way, within the frame's x and z; roll 0 leads to -z. Going
// out and back is furthest at one period, with 1/e of the amplitude: 100 gives about 37.
Vec3 VoloKalvo::place_of(const Carried& carried) const {
    using enum FlightDescription::Attachment::Way;
    const FlightDescription::Attachment& how = *carried.how;
    const float x = _age / how.period;
    const float away = how.way == beside         ? how.distance
                       : how.way == swinging     ? how.amplitude * std::sin(x * WHOLE_TURN)
                       : how.way == out_and_back ? how.amplitude * std::exp(-x) * x
                                                 : 0;
    const float roll = glm::radians(how.roll);
    return _position + _frame * _spun * Vec3(-std::sin(roll) * away, 0, -std::cos(roll) * away);
}

// ---- How one ends ----

void VoloKalvo::arrive(bool at_actor) {
    show_arrival();
    _hit = true;
    // With no pierces left the flight ends here; otherwise it flies on. At a place it ends in
    // either case.
    if (!at_actor || _pierces_left-- <= 0) end();
}

void VoloKalvo::show_arrival() {
    auto effect = parent() ? EffettoKalvo::crea(_description->arrival_effect) : nullptr;
    if (!effect) return;
    effect->position = to_world(_position);
    effect->scale = Vec3(CENTIMETRE);
    // The effect goes to the parent, so it outlives the flight.
    parent()->add(std::move(effect));
}

// What it carries may still burn out.
void VoloKalvo::end() {
    _ended = true;
    for (Carried& carried : _carried)
        if (carried.effect) carried.effect->finish();
}

void VoloKalvo::shorten_trails() {
    bool any = false;
    for (Carried& carried : _carried) {
        while (!carried.trail.empty() && now() - carried.trail.back().time > carried.how->trail.seconds)
            carried.trail.pop_back();
        // A single point draws nothing, so only two or more are worth waiting for.
        any |= carried.effect || carried.trail.size() > 1;
    }
    if (_ended && !any) free();
}

// ---- Trails ----

void VoloKalvo::add_to(DrawList& list) const {
    static const auto ribbon = make_mesh({quad_surface({2, 2})});
    static const auto scia = make_material(
        shader_material{.alpha = Alpha::added, .two_sided = true, .shader = "scia_kalvo"}
    );
    static std::vector<Instance> parts;  // kept, for its memory
    for (const Carried& carried : _carried) {
        const FlightDescription::Trail& look = carried.how->trail;
        const Vec4 color(light_seen_as({look.color.r, look.color.g, look.color.b}), look.color.a);
        parts.clear();
        for (size_t i = 1; i < carried.trail.size(); ++i) {
            const auto &newer = carried.trail[i - 1], &older = carried.trail[i];
            const Vec3 way = newer.place - older.place;
            // Square to both the piece and the line of sight, so the ribbon turns its flat side to
            // the eye.
            const Vec3 side = unit(glm::cross(way, list.sight.eye - newer.place)) * (look.half_width / METRE);
            const auto left = [&](const TrailPoint& point) {
                // The part of its time that a point still has: half a second old in a trail of 2
                // seconds gives 0.75.
                return std::clamp(1 - float(now() - point.time) / look.seconds, 0.0f, 1.0f);
            };
            const float new_part = left(newer), old_part = left(older);
            const Vec3 middle = (newer.place + older.place) * 0.5f;
            // The quad is 2 by 2, so half the way on each side of the middle spans the piece from
            // one point to the other.
            parts.push_back({
                .place = {Vec4(side, 0), Vec4(way * 0.5f, 0), Vec4(0), Vec4(middle, 1)},
                .color = color,
                .custom = {new_part, old_part, look.keeps_width, 0},
            });
        }
        if (!parts.empty()) list.add(*ribbon, 0, *scia, parts, carried.trail.front().place);
    }
}
