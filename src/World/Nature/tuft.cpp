#include "src/World/Nature/tuft.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace {

// These three are those of noise.glsl and meadow.glsl, by which the ground is painted: so high grass stands where that
// is deeper in colour.
float chance(Vec2 cell) {
    Vec3 p = glm::fract(Vec3(cell.x, cell.y, cell.x) * 0.1031f);
    p += glm::dot(p, Vec3(p.y, p.z, p.x) + 33.33f);
    return glm::fract((p.x + p.y) * p.z);
}

float noise(Vec2 place) {
    const Vec2 cell = glm::floor(place);
    const Vec2 at = glm::smoothstep(0.0f, 1.0f, place - cell);
    return glm::mix(
        glm::mix(chance(cell), chance(cell + Vec2(1, 0)), at.x),
        glm::mix(chance(cell + Vec2(0, 1)), chance(cell + Vec2(1, 1)), at.x),
        at.y
    );
}

float grass_height(Vec2 at) { return glm::smoothstep(0.22f, 0.74f, noise(at * 0.13f)); }

float another(float own) { return glm::fract(own * 37); }  // the shader draws by it, too

// Neighbours are mostly of one kind.
int picture_at(Vec2 at, float own, bool blooms) {
    const float in_bloom = glm::fract(2.7f * noise(at * 0.015f + 90.0f) + 0.25f * own);
    const float plain = glm::fract(0.4f * another(own) + 1.7f * noise(at * 0.07f + 20.0f));
    return blooms ? Tuft::PLAIN_ONES + int(Tuft::IN_BLOOM * in_bloom) : int(Tuft::PLAIN_ONES * plain);
}

}  // namespace

Tuft wild_tuft(Vec2 at, float own) {
    constexpr float SINGLE_ONES = 0.12f;  // may bloom outside of patches
    const float flowers = noise(at * 0.09f + 40.0f);
    const bool blooms = glm::fract(own * 101) < SINGLE_ONES ? flowers > 0.5f : flowers > 0.76f && another(own) > 0.55f;
    return {.picture = picture_at(at, own, blooms), .own = own, .tall = grass_height(at)};
}

float drift_of_flowers(Vec2 at, float upright) {
    const float many = noise(at * 0.045f + 40.0f) + 0.25f * noise(at * 0.19f + 7.0f);
    return glm::smoothstep(0.78f, 1.0f, many - 0.5f * (1 - glm::smoothstep(0.80f, 0.97f, upright)));
}

Tuft meadow_tuft(Vec2 at, float own, float drift, bool may_bloom) {
    constexpr float LAWN = 0.3f;  // grass that is no higher only colours the ground
    const float high = glm::max(grass_height(at), 0.6f * drift);
    const bool blooms = may_bloom && 0.42f * drift > own;
    return {
        .picture = picture_at(at, own, blooms),
        .own = own,
        .tall = (high - LAWN) / (1 - LAWN),
        .drift = drift,
    };
}

bool is_open_lawn(const Tuft& of_meadow) {
    return !of_meadow.blooms() && of_meadow.tall < 0.5f * another(of_meadow.own);
}
