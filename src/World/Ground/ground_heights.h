// Who stands in the world asks it for the ground below: `ancestor<GroundHeights>()`.
#pragma once

#include <glm/geometric.hpp>

#include "engine/scene/space.h"

class StaticBody;

class GroundHeights {
public:
    virtual float calcola_altezza_terreno(float x, float z) const = 0;  // metres
    virtual StaticBody* ground_body() const = 0;  // that rays and characters meet; null: there is none

protected:
    ~GroundHeights() = default;
};

// Turns what stands upright so that it stands on the ground there, as that looks from so many metres around.
inline Quat slope_at(const GroundHeights& ground, Vec3 place, float around) {
    const auto height = [&](float x, float z) { return ground.calcola_altezza_terreno(place.x + x, place.z + z); };
    const float east = height(around, 0) - height(-around, 0), south = height(0, around) - height(0, -around);
    return Quat(UP, glm::normalize(Vec3(-east, 2 * around, -south)));
}
