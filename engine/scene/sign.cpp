/*
 * Draws flat pictures that face the eye, each part as an instance of one shared square. A
 * `SeenSign` first works out place, scale and opacity; `screen_pixels` and `add` may be called
 * only if it then tests true, as the place stays unset for a sign that has faded out.
 * `sign_material` hands equal requests the same material for as long as someone holds it.
 */
#include "engine/scene/sign.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <map>
#include <tuple>

#include "engine/core/find.h"
#include "engine/render/draw_list.h"
#include "engine/scene/facing.h"

std::shared_ptr<const Material> sign_material(
    const std::shared_ptr<MaterialTexture>& picture, const Sign& sign, SignPicture kind
) {
    using Key = std::tuple<const MaterialTexture*, bool, int, SignPicture>;
    static std::map<Key, std::weak_ptr<const Material>> made;  // each keeps its picture, so no address comes twice
    const Key key = {picture.get(), sign.reads_depth, sign.priority, kind};
    if (auto known = value_in(made, key).lock()) return known;

    std::vector<std::string> switches;
    if (kind == SignPicture::letters) switches.push_back("LETTERS");
    switches.push_back(sign.reads_depth ? "IN_FOG" : "ON_TOP");
    const auto material = make_material(shader_material{
        .alpha = Alpha::blended,
        .two_sided = true,
        .reads_depth = sign.reads_depth,
        .priority = sign.priority,
        .on_top = !sign.reads_depth,
        .shader = "scene_sign",
        .switches = switches,
        .parameters = {{"tex", picture}},
    });
    // The map doesn't own the materials, so entries whose last user is gone are swept out whenever
    // a new one is made.
    std::erase_if(made, [](const auto& entry) { return entry.second.expired(); });
    made[key] = material;
    return material;
}

SeenSign::SeenSign(DrawList& list, const Visual3D& node, const Sign& sign, Vec2 size)
    : _list(list),
      _offset(sign.offset),
      _pixels_per_metre(sign.reads_depth ? list.sight.pixels_per_metre : list.sight.screen_pixels_per_metre) {
    const Mat4& place = list.place_of(node);
    const Vec3 middle = place[3];
    const float opacity = node.opacity_from(glm::distance(list.sight.eye, middle));
    if (opacity <= 0) return;  // most bars of health in a crowd
    _place = turned_to(list.sight.eye_place, place, Facing::eye);
    // Growing with depth cancels the shrinking: 0.005 metres a pixel become 0.02 at depth 4.
    // Behind the eye the factor is 0, which makes `reach` 0 and the sign unseen.
    const float times = sign.fixed_size ? std::max(0.0f, list.sight.depth(middle)) : 1;
    _place[0] *= sign.pixel_size * times;
    _place[1] *= sign.pixel_size * times;
    // Enough for every direction: 30 by 40 pixels with an offset of (0, 10) reach 50 + 10 = 60
    // pixels from the node.
    const float reach = (glm::length(size) + glm::length(_offset)) * glm::length(Vec3(_place[0]));
    if (reach > 0 && list.sight.frustum.sees(middle, reach)) _opacity = opacity;
}

float SeenSign::screen_pixels() const {
    return glm::length(Vec3(_place[1])) * _pixels_per_metre / _list.sight.depth(_place[3]);
}

void SeenSign::add(const Material& material, std::span<const SignPart> parts) const {
    static const Mesh square({quad_surface({1, 1})});
    // Keeps its memory from call to call, so calls must not overlap.
    static std::vector<Instance> instances;
    instances.clear();
    for (const SignPart& part : parts) {
        const Vec2 middle = part.place.position + part.place.size * 0.5f;
        Instance& instance = instances.emplace_back();
        instance.place[0] = _place[0] * part.place.size.x;
        instance.place[1] = _place[1] * part.place.size.y;
        instance.place[2] = _place[2];
        // Parts count downwards but the offset upwards: a part at (10, 4) of size (20, 8) has its
        // middle at (20, 8), and with offset (0, 30) lands 20 to the right and 22 up.
        instance.place[3] = _place[3] + _place[0] * (_offset.x + middle.x) + _place[1] * (_offset.y - middle.y);
        instance.color = part.color * Vec4(1, 1, 1, _opacity);
        instance.custom = part.on_picture;
    }
    _list.add(square, 0, material, instances, _place[3]);
}
