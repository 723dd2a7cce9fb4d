/*
 * Decides whether two materials would be drawn alike, and holds the plain one that stands in where
 * a surface has none.
 */
#include "engine/scene/material.h"

#include <tuple>

const Material& plain_material() {
    static const StandardMaterial plain;
    return plain;
}

namespace {

auto looks(const Material& m) {
    return std::tie(m.alpha, m.two_sided, m.reads_depth, m.depth_first, m.priority, m.on_top);
}
auto looks(const StandardMaterial& m) {
    return std::tie(m.color, m.texture, m.cut_at, m.lit, m.emission, m.emission_energy, m.near_fade);
}
auto looks(const ShaderMaterial& m) {
    return std::tie(m.shader, m.switches, m.when_simple, m.throws_its_shape, m.parameters, m.others_from);
}

// False unless both are of this Kind, so a standard material never matches one with a shader, even
// if their common options agree.
template <class Kind> bool alike(const Material& a, const Material& b) {
    const auto* first = dynamic_cast<const Kind*>(&a);
    const auto* second = dynamic_cast<const Kind*>(&b);
    return first && second && looks(*first) == looks(*second);
}

}  // namespace

bool look_alike(const Material& a, const Material& b) {
    if (&a == &b) return true;
    return looks(a) == looks(b) && (alike<StandardMaterial>(a, b) || alike<ShaderMaterial>(a, b));
}
