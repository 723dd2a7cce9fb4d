// How a number or a place changes with time, as effects and their files have it.
//
//     const EffectCurve opacity = EffectCurve::read(json["p_a"], 1);  // [[0, 0], [0.2, 1], [1, 0]]; 1 where nothing is
//     const float now = opacity.at(0.1f);                             // 0.5
//
// Before its first key and after its last one, nothing changes.
#pragma once

#include <vector>

#include "engine/files/json.h"

class EffectCurve {
public:
    EffectCurve(float constant = 0) : _keys{{0, constant}} {}
    static EffectCurve read(const Json& keys, float otherwise);

    float at(float time) const;
    float highest() const;
    bool always(float value) const { return _keys.size() == 1 && _keys[0].value == value; }

private:
    struct Key {
        float time, value;
    };
    std::vector<Key> _keys;  // at least one
};

// Straight from place to place, or along a bend.
class EffectTrack {
public:
    static EffectTrack read(const Json& keys);

    Vec3 at(float time) const;
    float reach() const;  // how far from the middle it leads

private:
    struct Key {
        float time;
        Vec3 place;
        bool bends = false;
        Vec3 control = {};  // pulls the bend that begins here
    };
    std::vector<Key> _keys;
};
