/*
 * Turns lists of keys from effect files into values for a moment in time. Reading drops keys that
 * are too short and keeps the others in their order; looking up walks them from the front, so
 * their times have to rise. Whoever needs a bound instead of a moment asks highest() or reach().
 */
#include "src/World/Effects/effect_curves.h"

#include <algorithm>
#include <glm/geometric.hpp>

EffectCurve EffectCurve::read(const Json& keys, float otherwise) {
    EffectCurve curve(otherwise);
    std::vector<Key> found;
    for (const Json& key : keys.items())
        if (key.size() >= 2) found.push_back({key[0].as(0.0f), key[1].as(0.0f)});
    // Without a usable key the constructor's constant stays, so there is a first key for at() and
    // highest() to read.
    if (!found.empty()) curve._keys = std::move(found);
    return curve;
}

float EffectCurve::at(float time) const {
    if (_keys.size() == 1 || time <= _keys.front().time) return _keys.front().value;
    for (size_t i = 1; i < _keys.size(); ++i) {
        const Key &from = _keys[i - 1], &to = _keys[i];
        // Two keys of the same time make a jump: with [0.5, 1] and [0.5, 3], 0.5 itself gives 1
        // and anything just after it starts from 3.
        if (to.time < time) continue;
        const float length = to.time - from.time;
        return length <= 0 ? to.value : from.value + (to.value - from.value) * (time - from.time) / length;
    }
    return _keys.back().value;
}

// Between keys the value runs straight, so no moment exceeds the highest key.
float EffectCurve::highest() const { return std::ranges::max_element(_keys, {}, &Key::value)->value; }

EffectTrack EffectTrack::read(const Json& keys) {
    EffectTrack track;
    for (const Json& key : keys.items()) {
        const std::vector<float> numbers = key.as(std::vector<float>());
        if (numbers.size() < 4) continue;
        Key& read = track._keys.emplace_back(numbers[0], Vec3(numbers[1], numbers[2], numbers[3]));
        if (numbers.size() < 8 || numbers[4] != 1) continue;
        read.bends = true;
        // The file gives the control relative to its key's place; at() and reach() need it in the
        // track's own frame.
        read.control = read.place + Vec3(numbers[5], numbers[6], numbers[7]);
    }
    return track;
}

Vec3 EffectTrack::at(float time) const {
    if (_keys.empty()) return {};
    if (_keys.size() == 1 || time <= _keys.front().time) return _keys.front().place;
    for (size_t i = 1; i < _keys.size(); ++i) {
        const Key &from = _keys[i - 1], &to = _keys[i];
        if (to.time < time) continue;
        const float f = (time - from.time) / std::max(0.0001f, to.time - from.time), left = 1 - f;
        if (!from.bends) return glm::mix(from.place, to.place, f);
        // A quadratic Bézier curve: halfway, the weights are 0.25, 0.5 and 0.25, so the control
        // pulls without being reached.
        return from.place * (left * left) + from.control * (2 * f * left) + to.place * (f * f);
    }
    return _keys.back().place;
}

// A bend stays within the triangle of its two places and its control, so the furthest of these
// points bounds the whole track.
float EffectTrack::reach() const {
    float furthest = 0;
    for (const Key& key : _keys)
        furthest = std::max({furthest, glm::length(key.place), key.bends ? glm::length(key.control) : 0});
    return furthest;
}
