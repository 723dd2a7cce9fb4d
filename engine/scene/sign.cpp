#include "engine/scene/sign.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "engine/render/draw_list.h"
#include "engine/scene/facing.h"

std::shared_ptr<const Material> sign_material(
    const std::shared_ptr<MaterialTexture>& picture, const Sign& sign, SignPicture kind
) {
    using Key = std::tuple<const MaterialTexture*, bool, int, SignPicture>;
    static std::map<Key, std::weak_ptr<const Material>> made;  // each keeps its picture, so no address comes twice
    const Key key = {picture.get(), sign.reads_depth, sign.priority, kind};
    if (const auto known = made.find(key); known != made.end())
        if (auto material = known->second.lock()) return material;

    std::vector<std::string> switches;
    if (kind == SignPicture::letters) switches.push_back("LETTERS");
    if (sign.reads_depth) switches.push_back("IN_FOG");
    const auto material = make_material(shader_material{
        .alpha = Alpha::blended,
        .two_sided = true,
        .reads_depth = sign.reads_depth,
        .priority = sign.priority,
        .shader = "scene_sign",
        .switches = switches,
        .parameters = {{"tex", picture}},
    });
    std::erase_if(made, [](const auto& entry) { return entry.second.expired(); });
    made[key] = material;
    return material;
}

Mat4 sign_place(const DrawList& list, const Visual3D& node, const Sign& sign) {
    Mat4 place = turned_to(list.sight.eye_place, list.place_of(node), Facing::eye);
    const float distance = sign.fixed_size ? std::max(0.0f, list.sight.depth(place[3])) : 1;
    place[0] *= sign.pixel_size * distance;
    place[1] *= sign.pixel_size * distance;
    place[3] += place[0] * sign.offset.x + place[1] * sign.offset.y;
    return place;
}

void add_sign(
    DrawList& list, const Mat4& place, const Material& material, std::span<const SignPart> parts, float opacity
) {
    static const Mesh square({quad_surface({1, 1})});
    static std::vector<Instance> instances;
    instances.clear();
    for (const SignPart& part : parts) {
        const Vec2 middle = part.place.position + part.place.size * 0.5f;
        Instance& instance = instances.emplace_back();
        instance.place[0] = place[0] * part.place.size.x;
        instance.place[1] = place[1] * part.place.size.y;
        instance.place[2] = place[2];
        instance.place[3] = place[3] + place[0] * middle.x - place[1] * middle.y;
        instance.color = part.color * Vec4(1, 1, 1, opacity);
        instance.custom = part.on_picture;
    }
    list.add(square, 0, material, instances, place[3]);
}
