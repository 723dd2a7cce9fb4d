// Who stands in the world asks it for the ground below: `ancestor<GroundHeights>()`.
#pragma once

class StaticBody;

class GroundHeights {
public:
    virtual float calcola_altezza_terreno(float x, float z) const = 0;  // metres
    virtual StaticBody* ground_body() const = 0;  // that rays and characters meet; null: there is none

protected:
    ~GroundHeights() = default;
};
