/*
 * Lets one group of particles live, and draws it as instances of a single square. step() either
 * freezes the group while nobody watches or calls advance(), which moves the old particles, bears
 * new ones and then measures the cloud. is_seen() and add_to() rely on that measure through
 * extent(). Particles that stay behind are kept in the world's place and directions, the others in
 * the effect's own frame, both in centimetres. All groups share one count of living particles,
 * which count() keeps right.
 */
#include "src/World/Effects/effect_particles.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>
#include <glm/trigonometric.hpp>
#include <numbers>
#include <utility>

#include "engine/platform/chance.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/scene/affine.h"
#include "src/Services/metre.h"
#include "src/World/Effects/picture_sides.h"
#include "src/World/Objects/object_frame.h"

namespace {

constexpr float FPS_RIFERIMENTO = 60;  // what files tell for one frame is meant for one of these

// The size is that of the whole box around zero: a side of 2 gives -1 to 1.
Vec3 within(Vec3 size) {
    const float x = random_between(-size.x, size.x) / 2, y = random_between(-size.y, size.y) / 2;
    return {x, y, random_between(-size.z, size.z) / 2};
}
// The upper limit catches a product that rounds up to count, which would be one past the last.
// count has to be at least 1.
int one_of(int count) { return std::min(int(platform.random() * count), count - 1); }

// Places in the effect's own frame become places in the world's.
Mat4 in_frame_of_world(const Mat4& effect) {
    // The transpose undoes FRAME_AXES, as it does for any pure rotation.
    Mat4 turned = glm::transpose(FRAME_AXES) * effect * FRAME_AXES;
    // An effect scaled to 0.01 that stands 3 metres away gets axes of length 1 and a place of 300.
    // The last element grows as well, so users take x, y and z without dividing.
    return turned * METRE;
}

// A turn of the effect, for what lies flat.
float heading(const Mat4& matrix) {
    const Vec3 x = unit(matrix[0]), y = unit(matrix[1]), z = unit(matrix[2]);
    // z has length 1, so the root is what its y leaves to the other two. Near 0 the angle has no
    // meaning, and 0 is taken.
    const bool lies = std::sqrt(std::max(0.0f, 1 - z.y * z.y)) >= 0.00001f;
    // A turn of 30 degrees around z has x.y = 0.5 and y.y = 0.87, which gives -30.
    return lies ? glm::degrees(std::atan2(-x.y, y.y)) : 0;
}

}  // namespace

// What advance() works out once per step and hands to every move and birth of that step.
struct EffectParticles::Now {
    Mat4 matrix;  // from the effect's frame to that of the particles; for flat ones always to the world's
    bool in_world;
    Vec3 way = {};  // that the effect has gone in this step
    Vec3 spin_axis = {0, 0, 1};
    float spin = 0;  // degrees in a 60th of a second
    bool new_frames = false;
};

// The group is borrowed: its description has to outlive this object and must not move in memory.
// Time starts below zero by the delay, and advance() waits until it has passed.
EffectParticles::EffectParticles(const ParticleGroup& group, std::shared_ptr<const Material> look)
    : _group(&group), _look(std::move(look)), _time(-group.delay), _cycles_left(group.cycles) {}

void EffectParticles::stop() {
    _stopped = true;
    // Particles that stay behind may live out their lives; those bound to the effect vanish with
    // it at once.
    if (!_group->stays_behind) clear();
}

void EffectParticles::clear() {
    _particles.clear();
    count(0);
}

// ---- Time ----

bool EffectParticles::step(float seconds, const Mat4& effect, Watched watched) {
    // Only endless groups freeze. The others have to run on unseen, or they would never come to
    // their end.
    if (_group->endless() && !_stopped) {
        if (watched != Watched::yes) {
            if (_unwatched == 0) _left_at = effect[3];
            _unwatched += seconds;
            // The particles are kept, but their share of the common limit is free for others
            // meanwhile. The next advance() claims it again.
            count(0);
            return true;
        }
        if (_unwatched > 0) wake(effect);
    }
    return advance(seconds, effect, watched != Watched::too_far);
}

// Nobody has seen how they stood still. What nobody has ever seen burns as if it had done so for a while.
void EffectParticles::wake(const Mat4& effect) {
    constexpr float MOST_STEPS = 40;
    const float missed = std::exchange(_unwatched, 0);
    // Particles that stay behind are shifted by the way the effect went unseen, so the cloud is
    // around it again. Forgetting the last place keeps advance() from strewing births along that
    // way.
    const Vec3 way = a_kalvo(Vec3(effect[3]) - _left_at);
    _last_place.reset();
    if (_group->stays_behind)
        for (Particle& particle : _particles)
            for (Vec3* place : {&particle.position, &particle.previous, &particle.centre}) *place += way;
    // A group that still has particles goes on where it stood. An empty one is run ahead, but no
    // longer than its longest life, since older particles would be gone by now.
    float lived = _particles.empty() ? std::min(missed, _group->life.highest()) : 0;
    // A life of 1 second gives 20 steps of 0.05, one of 4 seconds 40 steps of 0.1.
    const float step = std::max(lived / MOST_STEPS, 0.05f);
    for (; lived > 0; lived -= step) advance(step, effect, true);
}

void EffectParticles::count(int alive_now) {
    // Adding the difference to the last report makes repeated calls harmless and spares the shared
    // total a recount.
    particelle_vive += alive_now - _counted;
    _counted = alive_now;
}

// Ends a cycle as well as answering, so it may be asked just once per step. With 3 cycles,
// _cycles_left goes 3, 2, 1, and the end of the third one gives false. An endless group starts at
// 0 and stays there.
bool EffectParticles::still_emits() {
    if (_stopped) return false;
    if (_time < _group->cycle) return true;
    if (!_group->repeats || _cycles_left == 1) return false;
    _cycles_left = std::max(_cycles_left - 1, 0);
    // What ran over the end counts for the next cycle, so cycles don't drift with the length of
    // frames.
    _time -= _group->cycle;
    return true;
}

// False means that the group is finished: nothing lives and nothing more will be born.
bool EffectParticles::advance(float seconds, const Mat4& effect, bool near) {
    _time += seconds;
    if (_time < 0 && !_stopped) return true;
    // What is shorter than a frame shows all the same, with as much as its cycle gives.
    const bool first = !std::exchange(_begun, true);
    // With a cycle of 0.01 and a first step of 0.05, time is held at 0.01, and the births below
    // are those of 0.01 seconds.
    if (first) _time = std::min(_time, _group->cycle);
    const bool emits = first ? !_stopped : still_emits();
    if (!emits && _particles.empty()) return false;

    Now now = {.matrix = Mat4(1), .in_world = _group->stays_behind};
    // What lies flat needs the world's matrix even when it moves with the effect, because
    // give_birth() takes the heading from it.
    if (now.in_world || _group->faces == ParticleGroup::Faces::lying) now.matrix = in_frame_of_world(effect);
    constexpr float LEAP = 5 * METRE;  // no way, but another place
    if (const Vec3 place = now.matrix[3]; now.in_world) {
        if (_last_place && glm::distance(place, *_last_place) < LEAP) now.way = place - *_last_place;
        _last_place = place;
    }
    now.spin = _group->spin.at(_time);
    if (now.in_world && now.spin != 0) now.spin_axis = unit(now.matrix[2]);
    now.new_frames = frame_count() > 1 && _group->frame_time > 0.000001f;

    // The old ones move before others are born, so newborn particles don't age twice. Counting in
    // between lets births() use the places that have just become free.
    std::erase_if(_particles, [&](Particle& particle) { return !move(particle, seconds, now); });
    count(alive());
    if (emits && near) give_birth(births(first ? std::min(seconds, _group->cycle) : seconds), seconds, now);
    else _unborn = 0;
    count(alive());

    // Measured after all moves and births; extent() builds on these until the next step.
    _around = {};
    _largest = 0;
    for (const Particle& particle : _particles) {
        _around.add(particle.position);
        _largest = std::max({_largest, particle.half_size.x, particle.half_size.y});
    }
    return true;
}

bool EffectParticles::move(Particle& particle, float seconds, const Now& now) const {
    particle.left -= seconds;
    if (particle.left < 0) return false;
    const float age = 1 - particle.left / particle.life;
    // The loss is meant for a 60th of a second, and the power fits it to any step: with 0.1 lost,
    // a 30th of a second leaves 0.9 squared, which is 0.81.
    if (_group->air)
        if (const float lost = _group->air->at(age); lost != 0)
            particle.velocity *= std::pow(std::max(0.0f, 1 - lost), seconds * FPS_RIFERIMENTO);
    if (_group->gravity) particle.velocity.z -= _group->gravity->at(age) * seconds;
    if (now.new_frames) next_frames(particle, seconds);
    const bool by_curve = _group->turn == ParticleGroup::Turn::by_curve;
    particle.angle += (by_curve ? _group->turning.at(age) : particle.turn_speed) * seconds;
    // Taken before the move, since stretched pictures lie along the line from here to the new
    // position.
    particle.previous = particle.position;
    particle.position += particle.velocity * seconds;
    if (now.spin != 0) {
        // A spin of 1 means 60 degrees a second, so a step of 0.05 turns by 3. The position is
        // turned but not the velocity.
        const float angle = -glm::radians(now.spin * seconds * FPS_RIFERIMENTO);
        particle.position = particle.centre +
                            glm::angleAxis(angle, now.spin_axis) * (particle.position - particle.centre);
    }
    return true;
}

void EffectParticles::next_frames(Particle& particle, float seconds) const {
    using enum ParticleGroup::Frames;
    // The countdown runs inside the condition, and not at all for still ones. move() comes here
    // only with a frame time above zero, which the division below needs.
    if (particle.frames == still || (particle.to_next_frame -= seconds) >= 0) return;
    // With 0.03 a frame and 0.07 overdue, 3 frames are due, and 0.02 remains until the next.
    const float due = std::ceil(-particle.to_next_frame / _group->frame_time);
    particle.to_next_frame += due * _group->frame_time;
    // The remainder is taken before the conversion, so a long pause can't overflow the int. Going
    // backward adds count - steps, which keeps the sum from falling below zero.
    const int count = frame_count(), steps = int(std::fmod(due, float(count)));
    if (particle.frames == any) particle.frame = one_of(count);
    else particle.frame = (particle.frame + (particle.frames == forward ? steps : count - steps)) % count;
}

// ---- Birth ----

int EffectParticles::births(float seconds) {
    // The fraction is carried over: at 25 a second and steps of 0.016, the sums are 0.4, 0.8 and
    // 1.2, so the third step bears one and keeps 0.2. The upper limit keeps the conversion to int
    // in range.
    const float wanted = std::min(std::max(0.0f, _group->rate.at(_time) * seconds + _unborn), 1e6f);
    const int whole = int(wanted);
    _unborn = wanted - float(whole);
    // Births that the group's own limit or the common one forbids are dropped, not made up for
    // later.
    return std::max(0, std::min({whole, _group->most - alive(), TETTO_PARTICELLE_MOBILE - particelle_vive}));
}

void EffectParticles::give_birth(int count, float seconds, const Now& now) {
    using Turn = ParticleGroup::Turn;
    using Frames = ParticleGroup::Frames;
    const float life = _group->life.at(_time);
    // Written this way round, the test also turns away a life that isn't a number. move() divides
    // by it.
    if (count <= 0 || !(life > 0)) return;
    const Vec3 centre = _group->place.at(_time);
    const Vec2 half_size(_group->half_width.at(_time), _group->half_height.at(_time));
    const float turned = _group->faces == ParticleGroup::Faces::lying ? heading(now.matrix) : 0;
    // Births are spread over the step: 4 in 0.04 seconds have already moved for 0.03, 0.02, 0.01
    // and 0 when they appear. Those whose life ends on the way are left out.
    for (const float apart = seconds / float(count); count > 0; --count) {
        Particle born = {.position = centre + place_in_shape(), .life = life, .left = life, .half_size = half_size};
        born.centre = centre;
        if (now.in_world) {
            const Vec3 behind = now.way * -float(platform.random());  // fast ones leave no gaps
            born.position = behind + Vec3(now.matrix * Vec4(born.position, 1));
            born.centre = behind + Vec3(now.matrix * Vec4(centre, 1));
        }
        // Position and centre were moved back by the same amount, so their difference still tells
        // the direction within the shape.
        born.velocity = first_velocity(born.position - born.centre, now);
        // Gives stretched pictures a direction before their first move.
        born.previous = born.position - born.velocity * seconds;
        born.angle = random_between(_group->first_angle, _group->last_angle) + turned;
        const bool backwards = _group->turn == Turn::backwards || (_group->turn == Turn::either_way && one_of(2));
        // Relies on the order of Turn: everything after by_curve has a speed of its own.
        if (_group->turn > Turn::by_curve) born.turn_speed = backwards ? -_group->turn_speed : _group->turn_speed;
        born.to_next_frame = _group->frame_time;
        if (frame_count() > 1) {
            born.frames = _group->frames;
            if (_group->frames == Frames::from_either_end) {
                const bool from_last = one_of(2);
                born.frames = from_last ? Frames::backward : Frames::forward;
                born.frame = from_last ? frame_count() - 1 : 0;
            }
            // Comes last because it overrides the first or last frame chosen above; the direction
            // stays.
            if (_group->starts_at_any_frame) born.frame = one_of(frame_count());
        }
        // One after the other: of those that begin together nobody would see any, if frames are as long as their lives.
        if (count == 1 || move(born, apart * float(count - 1), now)) _particles.push_back(born);
    }
}

Vec3 EffectParticles::place_in_shape() const {
    using enum ParticleGroup::Shape;
    const float more = _group->size.at(_time);
    if (_group->shape == point) return {};
    if (_group->shape == box) return within(_group->box) + more;
    // A circle has no z and lies flat in its frame, while a ball uses all three.
    const Vec3 way = unit(within({1, 1, _group->shape == ball ? 1 : 0}));
    // The distance is drawn evenly, not by area, so the middle gets denser than the edge.
    return way * ((_group->on_rim ? _group->radius : random_between(0, _group->radius)) + more);
}

Vec3 EffectParticles::first_velocity(Vec3 from_centre, const Now& now) const {
    constexpr float OWN_SPEED = 100, SCATTER = 1000;
    Vec3 velocity = {};
    if (_group->way == ParticleGroup::Way::inwards) velocity = unit(from_centre) * -OWN_SPEED;
    // At a point there is no direction away from the centre, so each axis gets -100 to 100 at
    // random.
    if (_group->way == ParticleGroup::Way::outwards)
        velocity = _group->shape == ParticleGroup::Shape::point ? within(Vec3(2 * OWN_SPEED))
                                                                : unit(from_centre) * OWN_SPEED;
    const auto& [x, y, z] = _group->direction;
    const Vec3 ahead(x.at(_time), y.at(_time), z.at(_time));
    // The 0 keeps the effect's place out of it: a direction is turned and scaled, not moved.
    velocity += now.in_world ? Vec3(now.matrix * Vec4(ahead, 0)) : ahead;
    velocity += within(glm::max(_group->scatter, 0.0f)) * SCATTER;
    // The speed multiplies everything above, so a group without e_vel stands still at first.
    return velocity * _group->speed.at(_time);
}

// ---- Pictures ----

namespace {

// Stands upright in the middle, and shows its picture to +z.
const Mesh& square() {
    // Made once and shared by all groups. Its corners are at -1 and 1, so half sizes can serve as
    // its scale.
    static const auto mesh = make_mesh({quad_surface({2, 2})});
    return *mesh;
}

EyeAxes eye_in(const DrawList& list, const Mat4& effect) {
    // The eye's axes go into the effect's frame, where the sides of pictures are worked out;
    // unit() then takes the scale away.
    const glm::mat3 back = glm::inverse(glm::mat3(effect));
    const auto axis = [&](int column) { return to_frame(unit(back * Vec3(list.sight.eye_place[column]))); };
    return {axis(0), axis(1), -axis(2)};
}

std::span<const float> turns_of(ParticleGroup::Faces faces) {
    // The arrays are static because the span merely points to them after the return.
    static constexpr float ONE[] = {0}, TWO[] = {-30, 30}, THREE[] = {0, -60, 60};
    if (faces == ParticleGroup::Faces::two_upright) return TWO;
    if (faces == ParticleGroup::Faces::three_upright) return THREE;
    return ONE;
}

}  // namespace

EffectParticles::Extent EffectParticles::extent(const Mat4& effect) const {
    // Leads from the particles' frame to the world's metres: for those that stay behind a plain
    // scale is enough, the others also follow the effect.
    const Mat4 frame = (_group->stays_behind ? glm::scale(Mat4(1), Vec3(CENTIMETRE)) : effect) * FRAME_AXES;
    // 1.5 covers the corners of a turned square; stretched pictures reach further and get 6.
    const float growth = std::max(_group->wider.highest(), _group->higher.highest()) * (_group->stretched ? 6 : 1.5f);
    return {
        .frame = frame,
        .middle = frame * Vec4(_around.centre(), 1),
        .radius = (_around.radius() + _largest * growth) * glm::length(Vec3(frame[0])),
    };
}

bool EffectParticles::is_seen(const Frustum& frustum, const Mat4& effect) const {
    if (_particles.empty()) return false;
    const Extent seen = extent(effect);
    return frustum.sees(seen.middle, seen.radius);
}

PictureSides EffectParticles::sides_of(const Particle& particle, const EyeAxes& eye) const {
    const float angle = glm::radians(particle.angle);
    // Stretching comes before everything else: the way decides the sides, and neither angle nor
    // faces has a say.
    if (_group->stretched) return along_way(eye, particle.position - particle.previous);
    if (lies()) return lying(angle);
    return _group->faces == ParticleGroup::Faces::camera ? facing_eye(eye, angle) : upright(eye, angle);
}

Vec4 EffectParticles::color_at(float age) const {
    const Vec4 color(_group->red.at(age), _group->green.at(age), _group->blue.at(age), _group->opacity.at(age));
    // Curves may leave the range from 0 to 1; this is cut before add_to() multiplies by the
    // effect's opacity.
    return glm::clamp(color, 0.0f, 1.0f);
}

void EffectParticles::add_to(DrawList& list, const Mat4& effect, float opacity, const Mat4& slope, float nearer) const {
    constexpr float SOFT_PART = 0.7f;     // of its size, from which on it fades before something solid
    constexpr float ABOVE_BUMPS = 0.45f;  // metres that what lies on the ground counts as nearer to the eye
    if (_particles.empty() || !_look) return;
    const auto [frame, centre, radius] = extent(effect);
    // Only what lies flat follows the slope of the ground.
    const Mat4 lean = lies() ? slope : Mat4(1), shown = lean * frame;
    // How many metres one unit of the particles' frame is, for the soft edge below.
    const float metre = glm::length(Vec3(shown[0]));
    const Vec3 middle = lean * Vec4(centre, 1);
    if (!list.sees(middle, radius)) return;

    const float raised = lies() ? ABOVE_BUMPS : nearer;
    // Shared by all groups and overwritten by each call, so drawing has to stay on one thread.
    static std::vector<Instance> instances;  // kept, for its memory
    instances.clear();
    const EyeAxes eye = eye_in(list, _group->stays_behind ? Mat4(1) : effect);
    for (const Particle& particle : _particles) {
        const float age = 1 - particle.left / particle.life;
        const float width = particle.half_size.x * _group->wider.at(age);
        const float height = particle.half_size.y * _group->higher.at(age);
        // One over the distance of the fade: 20 by 10 centimetres gives 0.07 metres, so about 14.
        // The lower limit prevents dividing by zero for a width of 0. What is raised towards the
        // eye doesn't fade.
        const float soft = raised > 0 ? 0 : 1 / std::max(metre * std::min(width, height) * SOFT_PART, 0.01f);
        const PictureSides sides = sides_of(particle, eye);
        // Crossed pictures become one instance for each turn, all of the same colour and frame.
        for (const float turn : turns_of(_group->faces)) {
            const auto [x, y] = sides.turned(turn);
            // The square's x takes the height and its y the width. The third column may be zero
            // since the square has no depth.
            const Mat4 place(Vec4(x * height, 0), Vec4(y * width, 0), Vec4(0), Vec4(particle.position, 1));
            instances.push_back({
                .place = affine_product(shown, place),
                .color = color_at(age) * Vec4(1, 1, 1, opacity),
                .custom = {particle.frame, soft, raised, 0},
            });
        }
    }
    // The whole group goes in as one entry, with its middle standing for the place of all.
    list.add(square(), 0, *_look, instances, middle);
}
