/*
 * Translates an effect's JSON into plain structs, so that playing it needs no knowledge of the
 * file's keys. EffectDescription::read() walks the two lists, and read_group() and read_mesh()
 * make one entry from each element, with fallbacks for what is absent or out of range. Numbers
 * become enums through pick(), blending factors through alpha_of(). From the finished curves,
 * ParticleGroup::reach() estimates how far particles get.
 */
#include "src/World/Effects/effect_description.h"

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>

namespace {

// Factors of blending, as the files number them.
constexpr int FACTOR_ONE = 2, FACTOR_COLOR = 3, FACTOR_ALPHA = 5, FACTOR_REST_OF_ALPHA = 6;
constexpr int FACTOR_BOTH_ALPHA = 12, FACTOR_BOTH_REST_OF_ALPHA = 13;

std::optional<EffectCurve> curve_if_given(const Json& keys) {
    // An absent curve stays apart from a curve of 0: the optional is empty, and
    // EffectParticles::move() then skips that step altogether.
    return keys.size() > 0 ? std::optional(EffectCurve::read(keys, 0)) : std::nullopt;
}

// The file's number picks from the list; what it doesn't hold gives the first.
template <class Choice, size_t COUNT> Choice pick(const std::array<Choice, COUNT>& choices, int number) {
    // Both bounds are tested before the index is converted, since -1 as a size_t would be a huge
    // one.
    return number >= 0 && number < int(COUNT) ? choices[size_t(number)] : choices[0];
}

ParticleGroup::Turn turn_of(const Json& json) {
    using enum ParticleGroup::Turn;
    const auto turn = pick(std::array{none, by_curve, forwards, backwards, either_way}, json.get("rot_tipo", 0));
    // Turning at a fixed speed of 0 is no turning. By curve, the speed comes from p_rot, so
    // rot_vel has no say there.
    return turn != by_curve && json.get("rot_vel", 0.0f) == 0 ? none : turn;
}

ParticleGroup read_group(const Json& json) {
    using Faces = ParticleGroup::Faces;
    using Frames = ParticleGroup::Frames;
    using Shape = ParticleGroup::Shape;
    using Way = ParticleGroup::Way;
    // The place in the list is the file's number: 0 and 1 both face the camera, 3 lies flat, and 9
    // falls back to the first. Reordering the enum does no harm, reordering this list does.
    constexpr std::array FACES =
        {Faces::camera, Faces::camera, Faces::upright, Faces::lying, Faces::two_upright, Faces::three_upright};
    constexpr std::array FRAMES =
        {Frames::still, Frames::forward, Frames::backward, Frames::any, Frames::from_either_end};
    // The fallback decides what a missing curve means. Amounts get 0, so a group without e_rate or
    // e_life bears nothing; factors get 1 and so change nothing.
    const auto curve = [&](const char* name, float otherwise = 0) { return EffectCurve::read(json[name], otherwise); };
    // Designated initializers have to follow the order in which the struct declares its members.
    return {
        .textures = json["texture"].as(std::vector<std::string>()),
        .alpha = json.get("dst", FACTOR_ONE) == FACTOR_REST_OF_ALPHA ? Alpha::blended : Alpha::added,
        .color_operation = ColorOperation(json.get("colorop", 4)),
        .faces = pick(FACES, json.get("billboard", 1)),
        .stretched = json.get("stretch", 0) == 1,
        .frames = pick(FRAMES, json.get("tex_tipo", 0)),
        .frame_time = json.get("tex_ritardo", 0.03f),
        .starts_at_any_frame = json.get("tex_rand", 0) == 1,

        .most = std::max(0, json.get("max", 0)),
        .stays_behind = json.get("attach", 0) == 0,
        .delay = json.get("inizio", 0.0f),
        .cycle = json.get("ciclo", 0.05f),
        .repeats = json.get("ciclo_loop", 0) == 1,
        .cycles = std::max(0, json.get("loop_count", 0)),
        .rate = curve("e_rate"),

        .place = EffectTrack::read(json["posizione"]),
        .shape = pick(std::array{Shape::point, Shape::circle, Shape::box, Shape::ball}, json.get("forma", 0)),
        .radius = json.get("raggio", 0.0f),
        .on_rim = json.get("dal_bordo", 0) == 1,
        .box = json.get("dimensione", Vec3(0)),
        .size = curve("e_size"),
        .way = pick(std::array{Way::none, Way::inwards, Way::outwards}, json.get("avanzato", 0)),
        .direction = {curve("e_dx"), curve("e_dy"), curve("e_dz")},
        .scatter = json.get("direzione", Vec3(0)),
        .speed = curve("e_vel"),

        .life = curve("e_life"),
        .half_width = curve("e_sx"),
        .half_height = curve("e_sy"),
        .first_angle = json.get("rot_a", 0.0f),
        .last_angle = json.get("rot_b", 0.0f),
        .turn = turn_of(json),
        .turn_speed = json.get("rot_vel", 0.0f),
        .spin = curve("e_angvel"),

        .air = curve_if_given(json["p_aria"]),
        .gravity = curve_if_given(json["p_grav"]),
        .turning = curve("p_rot"),
        .wider = curve("p_sx", 1),
        .higher = curve("p_sy", 1),
        .red = curve("p_r", 1),
        .green = curve("p_g", 1),
        .blue = curve("p_b", 1),
        .opacity = curve("p_a", 1),
    };
}

Alpha alpha_of(const Json& json) {
    if (json.get("blend", 1) == 0) return Alpha::opaque;
    const int source = json.get("src", FACTOR_ALPHA), behind = json.get("dst", FACTOR_ONE);
    // Any one of these factors makes the mesh cover what is behind it. With src 5 and dst 2 it is
    // added to the background; with dst 6, or with src 12 whatever dst says, it is blended.
    const bool covers = source == FACTOR_BOTH_ALPHA || behind == FACTOR_REST_OF_ALPHA ||
                        behind == FACTOR_BOTH_REST_OF_ALPHA;
    return covers ? Alpha::blended : Alpha::added;
}

MeshLook read_look(const Json& json) {
    using Faces = MeshLook::Faces;
    using Strength = MeshLook::Strength;
    const Alpha alpha = alpha_of(json);
    // Without blending, src means nothing, so an opaque look falls back to the strength that goes
    // with alpha.
    const int source = alpha == Alpha::opaque ? FACTOR_ALPHA : json.get("src", FACTOR_ALPHA);
    const std::vector<float> color = json["colore"].as(std::vector<float>());
    return {
        .alpha = alpha,
        .strength = source == FACTOR_ONE     ? Strength::full
                    : source == FACTOR_COLOR ? Strength::color
                                             : Strength::alpha,
        .color_operation = ColorOperation(json.get("colorop", 4)),
        .color = color.size() < 3 ? Vec3(1) : Vec3(color[0], color[1], color[2]),
        .opacity = EffectCurve::read(json["alpha"], 1),
        .frame_time = json.get("tex_ritardo", 0.02f),
        .first_frame = json.get("tex_inizio", 0),
        .repeats = json.get("tex_loop", 1) == 1,
        .faces = pick(
            std::array{Faces::nowhere, Faces::camera, Faces::upright, Faces::ahead},
            json.get("billboard", 0)
        ),
    };
}

MeshEntry read_mesh(const Json& json) {
    std::vector<MeshLook> looks;
    // Looks are matched to the geometries of the mesh by their index, so an element must not be
    // left out, even one that holds nothing but defaults.
    for (const Json& element : json["elementi"].items()) looks.push_back(read_look(element));
    return {
        .file = json.get("file", ""),
        .looks = std::move(looks),
        .delay = json.get("inizio", 0.0f),
        .frame_time = json.get("ritardo", 0.03f),
        .repeats = json.get("loop", 0) == 1,
        .passes = std::max(0, json.get("loop_count", 0)),
        .place = EffectTrack::read(json["posizione"]),
    };
}

}  // namespace

// Adds up the furthest birthplace, the longest flight and the size of a picture. With radius 50,
// direction 1 along z, speed 100, life 2 and half sizes of 10, that is 50 + 200 + 15 = 265.
// Gravity stays out of it, so this is an estimate and no strict bound.
float ParticleGroup::reach() const {
    const float born = place.reach() + std::max(radius, glm::length(box) / 2) + size.highest();
    // These are the figures of first_velocity(): 100 for a way of its own, and scatter times 1000,
    // of which within() gives at most half to either side.
    const float own_speed = (way == Way::none ? 0 : 100) + glm::length(scatter) * 500;
    const Vec3 ahead(direction[0].highest(), direction[1].highest(), direction[2].highest());
    const float flown = (own_speed + glm::length(ahead)) * speed.highest() * life.highest();
    const float size_now = std::max(half_width.highest() * wider.highest(), half_height.highest() * higher.highest());
    // A square's corner is about 1.41 half sides from its middle, which 1.5 covers at any angle.
    return born + std::max(flown, 0.0f) + 1.5f * size_now;
}

EffectDescription EffectDescription::read(const Json& json) {
    EffectDescription read;
    for (const Json& group : json["particelle"].items()) read.groups.push_back(read_group(group));
    for (const Json& mesh : json["meshe"].items()) read.meshes.push_back(read_mesh(mesh));
    return read;
}
