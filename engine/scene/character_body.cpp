/*
 * Moves upright capsules over ground and along walls. slide() and would_touch() each build a Walk,
 * whose constructor does the whole move: it gathers the bodies nearby, frees the capsule from what
 * it is already in, then goes in short steps. Ground sets the height of the feet and turns away a
 * climb that is too steep; walls push the capsule out. slide() then takes over the feet and the
 * contacts, and works out the velocity that is left.
 */
#include "engine/scene/character_body.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/scene/static_bodies.h"

namespace {

constexpr float LONGEST_WAY = 100;     // at once, in metres
constexpr float TOUCH = 1e-4f;         // what overlaps less doesn't matter
constexpr float STEEPEST = 1;          // rise over run
constexpr float ON_GROUND = 0.1f;      // feet as high as this still walk on it
constexpr float BELOW_GROUND = 0.5f;   // feet as deep as this are lifted onto it
constexpr float SLOPE_SAMPLE = 0.25f;  // how far around the feet the slope is felt

// A way in steps so short that none can pass through a wall.
class Walk {
public:
    Walk(const CharacterBody& character, Vec3 way) : _body(character.capsule()) {
        const float length = glm::length(way);
        // The feet then stay where they are and there are no contacts, so slide() leaves the
        // velocity alone.
        if (!StaticBodies::can_find(_body.feet) || !std::isfinite(length)) return;
        if (length > LONGEST_WAY) way *= LONGEST_WAY / length;
        // Before look_around() and the count of steps, which both depend on it; a radius of 0
        // would ask for endless steps.
        _body.radius = std::max(_body.radius, 0.05f);
        look_around(character, way);
        // No step is longer than half the radius: with a radius of 0.3, a way of 1 metre takes 7
        // steps.
        const float steps = std::max(1.0f, std::ceil(glm::length(way) / (_body.radius / 2)));
        free_from_walls(stands_on(ground_below()));
        // Being freed is no movement of its own: start and contacts begin after it, so it neither
        // adds to the velocity nor counts as a touch.
        start = _body.feet;
        contacts.clear();
        for (int i = 0; i < static_cast<int>(steps); ++i) step(way / steps);
    }

    Vec3 feet() const { return _body.feet; }
    Vec3 start = {};  // once it stood free
    std::vector<Contact> contacts;

private:
    struct Ground {
        StaticBody* body = nullptr;
        float height = 0;
    };

    void look_around(const CharacterBody& character, Vec3 way) {
        const auto take = [&](const std::vector<StaticBody*>& bodies) {
            for (StaticBody* body : bodies) {
                if (!(body->layers & character.mask) || among(character.exceptions, *body)) continue;
                (is_ground(body->shape) ? _grounds : _walls).push_back(body);
            }
        };
        const StaticBodies& bodies = static_bodies();
        take(bodies.everywhere());
        const auto cell = StaticBodies::cell_of;
        // Leaves room around the way, since walls can push the capsule aside from it.
        const Vec3 reach = Vec3(_body.radius * 2), end = _body.feet + way;
        const Vec3 low = glm::min(_body.feet, end) - reach, high = glm::max(_body.feet, end) + reach;
        for (int column = cell(low.x); column <= cell(high.x); ++column)
            for (int row = cell(low.z); row <= cell(high.z); ++row) take(bodies.in_cell(column, row));
    }

    void step(Vec3 way) {
        const Vec3 before = _body.feet;
        // Measured before moving, so that a character already caught in a wall is held back only
        // when a step takes it more than a millimetre deeper.
        const float overlap = deepest_overlap();
        const Ground ground = ground_below();
        // A way that leads upwards isn't held to the ground, or nobody could jump.
        const bool walks = way.y <= 0 && stands_on(ground);
        if (walks) {
            // Only a way that presses down touches the ground; walking level over it leaves no
            // contact.
            if (way.y < 0) touch(*ground.body, UP);
            _body.feet.y = ground.height;
            way = along_slope(ground, levelled(way));
        }
        _body.feet += way;
        free_from_walls(walks);
        // Read after the walls have had their say, as they may have moved the feet to where the
        // ground is higher or lower.
        if (walks) _body.feet.y = height_of(ground, _body.feet);
        const bool stuck = deepest_overlap() > overlap + 10 * TOUCH;
        // Takes back the whole step, its height included. The slope is checked again because a
        // wall may have pushed the feet uphill.
        if (stuck || (walks && too_steep(ground, before, _body.feet))) _body.feet = before;
        if (!walks) land();
    }

    // ---- Ground ----

    static float height_of(const Ground& ground, Vec3 point) {
        // The height is found in the body's own space and carried back by the difference in y:
        // feet at 5 in the world and 2 inside, over ground at 1.5 inside, give 4.5.
        const Vec3 inside = ground.body->to_shape(point);
        const auto height = ground_height(ground.body->shape, {inside.x, inside.z});
        return height ? *height + point.y - inside.y : ground.height;  // beyond its edge it goes on level
    }

    Ground ground_below() const {  // the highest that the feet can stand on
        Ground highest;
        for (StaticBody* body : _grounds) {
            const Vec3 inside = body->to_shape(_body.feet);
            const auto height = ground_height(body->shape, {inside.x, inside.z});
            // Turned round, so that ground whose place is no number carries nobody.
            if (!height || !(*height <= inside.y + BELOW_GROUND)) continue;
            const Ground ground = {body, *height + _body.feet.y - inside.y};
            if (!highest.body || ground.height > highest.height) highest = ground;
        }
        return highest;
    }

    bool stands_on(const Ground& ground) const { return ground.body && _body.feet.y - ground.height < ON_GROUND; }

    // The ground must have been measured at `from`, as its height is the one compared with. A rise
    // of 0.12 over a run of 0.1 is too steep; going down never is.
    static bool too_steep(const Ground& ground, Vec3 from, Vec3 to) {
        const float run = glm::length(levelled(to - from));
        return height_of(ground, to) - ground.height > run * STEEPEST + TOUCH;
    }

    Vec3 along_slope(const Ground& ground, Vec3 way) {
        const Vec3 here = _body.feet;
        if (!too_steep(ground, here, here + way)) return way;
        const auto rise = [&](Vec3 aside) { return height_of(ground, here + aside) - height_of(ground, here - aside); };
        const Vec3 uphill = {rise({SLOPE_SAMPLE, 0, 0}), 0, rise({0, 0, SLOPE_SAMPLE})};
        // Level on both sides though too steep ahead, so there is no direction to slide in.
        if (glm::length(uphill) < TOUCH) return {};
        const Vec3 wall = -glm::normalize(uphill);
        // The samples lie twice SLOPE_SAMPLE apart, which is the run that belongs to this rise:
        // 0.5 up over 0.5 gives a normal leaning 45 degrees.
        touch(*ground.body, glm::normalize(wall * glm::length(uphill) + UP * 2.0f * SLOPE_SAMPLE));
        // wall points downhill, so only the part that climbs is taken off: with wall (-1, 0, 0), a
        // way of (1, 0, 1) becomes (0, 0, 1).
        const Vec3 turned = way - wall * std::min(0.0f, glm::dot(way, wall));
        return too_steep(ground, here, here + turned) ? Vec3(0) : turned;
    }

    // For those in the air: feet that have sunk below the ground are set on it, and those above it
    // go on falling.
    void land() {
        const Ground ground = ground_below();
        if (!ground.body || _body.feet.y >= ground.height) return;
        _body.feet.y = ground.height;
        touch(*ground.body, UP);
    }

    // ---- Walls ----

    Vec3 way_out_of(const StaticBody& wall) const {
        const Capsule body = {wall.to_shape(_body.feet), _body.radius, _body.height};
        return wall.turned_to_world(way_out(wall.shape, body));
    }

    float deepest_overlap() const {
        float deepest = 0;
        for (const StaticBody* wall : _walls) deepest = std::max(deepest, glm::length(way_out_of(*wall)));
        return deepest;
    }

    // Each way out may lead into another wall, so it takes some turns to leave a corner.
    void free_from_walls(bool walks) {
        bool free = false;
        // The turns are limited because two close walls could push back and forth forever. What
        // still overlaps afterwards is caught by step().
        for (int turn = 0; turn < 8 && !free; ++turn) {
            free = true;
            for (StaticBody* wall : _walls) {
                const Vec3 out = way_out_of(*wall);
                const float overlap = glm::length(out);
                if (overlap < TOUCH) continue;
                free = false;
                touch(*wall, out / overlap);
                // Who walks is pushed sideways only, as the ground decides the height.
                _body.feet += walks ? levelled(out) : out;
            }
        }
    }

    void touch(StaticBody& body, Vec3 normal) {
        // One contact for each body, with the normal of the latest touch.
        std::erase_if(contacts, [&](const Contact& known) { return known.body == &body; });
        contacts.push_back({body, normal});
    }

    Capsule _body;
    std::vector<StaticBody*> _walls, _grounds;
};

}  // namespace

void CharacterBody::slide(double delta) {
    const auto seconds = static_cast<float>(delta);
    Walk walk(*this, velocity * seconds);
    _contacts = std::move(walk.contacts);
    const Node3D* parent = follows_parent ? above() : nullptr;
    // The walk takes place in the world, but position counts from the parent if the node follows
    // one.
    position = parent ? Vec3(glm::inverse(parent->world_transform()) * Vec4(walk.feet(), 1)) : walk.feet();
    if (_contacts.empty() || !(seconds > 0)) return;
    // Bounds the vertical speed below: who fell at -2 ends between -2 and 0, even if a ramp lifted
    // the feet.
    const float vertical = velocity.y;
    velocity = (walk.feet() - walk.start) / seconds;
    // Slopes change the height, yet they throw nobody into the air.
    velocity.y = std::clamp(velocity.y, std::min(vertical, 0.0f), std::max(vertical, 0.0f));
}

// Walks a copy of the capsule, so the character itself stays where it is.
bool CharacterBody::would_touch(Vec3 way) const { return !Walk(*this, way).contacts.empty(); }
