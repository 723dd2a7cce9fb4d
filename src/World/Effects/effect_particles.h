// The particles of one group of a playing effect.
//
//     EffectParticles sparks(group, particle_look(group, group.textures));
//     const bool runs = sparks.step(delta, world_transform(), EffectParticles::Watched::yes);
//     sparks.add_to(list, list.place_of(*this), 1);  // all in one draw, with those of all others of the kind
//
// They are numbers in a row, not nodes. While nobody looks at an effect without end, it rests.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/space.h"
#include "src/World/Effects/effect_description.h"

class DrawList;
struct EyeAxes;
struct PictureSides;

class EffectParticles {
public:
    static constexpr int TETTO_PARTICELLE_MOBILE = 6000;
    static inline int particelle_vive = 0;  // of all effects together; never more than that

    EffectParticles(const ParticleGroup& group, std::shared_ptr<const Material> look);
    ~EffectParticles() { clear(); }
    EffectParticles(const EffectParticles&) = delete;
    EffectParticles& operator=(const EffectParticles&) = delete;

    enum class Watched { yes, not_now, too_far };
    bool step(float seconds, const Mat4& effect, Watched watched);  // false: it is over
    // `slope` leans what lies flat, as the ground below the effect does. `nearer` to the eye by so many metres, things
    // don't hide the rest.
    void add_to(DrawList& list, const Mat4& effect, float opacity, const Mat4& slope = Mat4(1), float nearer = 0) const;
    bool is_seen(const Frustum& frustum, const Mat4& effect) const;
    bool lies() const { return _group->faces == ParticleGroup::Faces::lying; }
    void stop();  // no more are born, and only those that don't move with the effect live on
    void clear();
    int alive() const { return int(_particles.size()); }

private:
    struct Particle {  // centimetres, in the world's frame or that of the effect
        Vec3 position = {}, velocity = {};
        float life = 0, left = 0;  // seconds
        Vec2 half_size = {};
        float angle = 0, turn_speed = 0;
        int frame = 0;
        float to_next_frame = 0;
        ParticleGroup::Frames frames = ParticleGroup::Frames::still;
        Vec3 previous = {}, centre = {};
    };
    struct Now;
    struct Extent {
        Mat4 frame;  // from that of the particles to the world's
        Vec3 middle;
        float radius;
    };
    Extent extent(const Mat4& effect) const;

    void wake(const Mat4& effect);
    void count(int alive_now);
    bool advance(float seconds, const Mat4& effect, bool near);
    bool still_emits();
    bool move(Particle& particle, float seconds, const Now& now) const;
    void next_frames(Particle& particle, float seconds) const;
    int births(float seconds);
    void give_birth(int count, float seconds, const Now& now);
    Vec3 place_in_shape() const;
    Vec3 first_velocity(Vec3 from_centre, const Now& now) const;
    PictureSides sides_of(const Particle& particle, const EyeAxes& eye) const;
    Vec4 color_at(float age) const;
    int frame_count() const { return int(_group->textures.size()); }

    const ParticleGroup* _group;
    std::shared_ptr<const Material> _look;
    std::vector<Particle> _particles;  // the oldest first
    float _time;
    float _unborn = 0;  // part of a particle
    int _cycles_left;
    bool _begun = false;  // its delay is over
    bool _stopped = false;
    int _counted = 0;      // of those that are alive in all effects
    float _unwatched = 0;  // seconds
    Vec3 _left_at = {};    // where the effect was then
    std::optional<Vec3> _last_place;
    Box _around;
    float _largest = 0;
};
