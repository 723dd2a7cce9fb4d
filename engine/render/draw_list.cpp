#include "engine/render/draw_list.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_access.hpp>
#include <glm/matrix.hpp>
#include <tuple>

#include "engine/render/material_painter.h"
#include "engine/render/surface_buffers.h"
#include "engine/scene/affine.h"
#include "engine/scene/occluder.h"
#include "engine/scene/view3d.h"

namespace {

constexpr int ROWS_PER_INSTANCE = 6;  // as Shaders/scene_mesh.glsl reads them
constexpr int ROWS_PER_BONE = 3;

// The last row of such a matrix is always 0 0 0 1.
void store_rows(Vec4* to, const Mat4& matrix) {
    for (int row = 0; row < 3; ++row) to[row] = {matrix[0][row], matrix[1][row], matrix[2][row], matrix[3][row]};
}

void store_instance(Vec4* to, const Instance& instance) {
    store_rows(to, instance.place);
    to[3] = instance.color;
    to[4] = instance.custom;
    to[5] = {instance.first_bone, 0, 0, 0};
}

// In the shadow all that is solid looks the same, so it can be drawn together.
const Material& look_in_shadow(const Material& material) {
    static const auto solid = make_material(standard_material{});
    const bool plain = dynamic_cast<const StandardMaterial*>(&material) && material.alpha == Alpha::opaque;
    return plain && !material.two_sided ? *solid : material;
}

// Between all planes, and at least so far from each.
bool lies_between(const std::vector<Vec4>& planes, Vec3 point, float distance) {
    return std::ranges::all_of(planes, [&](const Vec4& plane) { return glm::dot(plane, Vec4(point, 1)) >= distance; });
}

bool mirrors(const Mat4& place) { return glm::dot(glm::cross(Vec3(place[0]), Vec3(place[1])), Vec3(place[2])) < 0; }

}  // namespace

Sight::Sight(const Camera& camera)
    : to_picture(camera.projection() * camera.from_world()),
      eye_place(glm::inverse(camera.from_world())),
      eye(eye_place[3]),
      frustum(to_picture),
      layers(camera.layers),
      world(world_shown_in(camera.shown_in())),
      subject(camera.subject),
      pixels_per_metre(camera.projection()[1][1] * settings_of(camera.shown_in()).pixels().y / 2),
      screen_pixels_per_metre(camera.projection()[1][1] * settings_of(camera.shown_in()).screen_pixels().y / 2),
      coarse(settings_of(camera.shown_in()).coarse),
      undergrowth(settings_of(camera.shown_in()).undergrowth) {}

float Sight::depth(Vec3 place) const { return glm::dot(glm::row(to_picture, 3), Vec4(place, 1)); }

float Sight::unseen_error(Vec3 place) const { return coarse * std::max(depth(place), 0.0f) / pixels_per_metre; }

// Only the largest boxes are worth asking about.
void DrawList::find_hidden() {
    constexpr size_t MOST = 8;
    constexpr float AROUND_SUBJECT = 1.5f;
    struct Found {
        const Occluder* box;
        float size;  // on the picture
    };
    std::vector<Found> found;
    for (const Occluder* box : Listed<Occluder>::all()) {
        if (!box->in_tree()) continue;
        const Node3D::Standing& standing = box->standing(_data.picture());
        const Vec3 middle = standing.world[3];
        const float radius = glm::length(glm::mat3(standing.world) * box->size) / 2;
        if (standing.shown && standing.view == sight.world && sight.frustum.sees(middle, radius))
            found.push_back({box, radius / std::max(glm::distance(middle, sight.eye), 0.1f)});
    }
    const size_t count = std::min(found.size(), MOST);
    std::ranges::partial_sort(found, found.begin() + long(count), std::greater(), &Found::size);
    for (size_t i = 0; i < count; ++i) {
        std::vector<Vec4> planes = found[i].box->hidden_from(sight.eye);
        const bool seen_through = sight.subject && lies_between(planes, *sight.subject, -AROUND_SUBJECT);
        if (!planes.empty() && !seen_through) _hidden.push_back(std::move(planes));
    }
}

bool DrawList::sees(Vec3 centre, float radius) const {
    if (!sight.frustum.sees(centre, radius)) return false;
    return std::ranges::none_of(_hidden, [&](const auto& planes) { return lies_between(planes, centre, radius); });
}

void DrawList::collect() {
    const bool from_one_point = glm::row(sight.to_picture, 3) != Vec4(0, 0, 0, 1);
    if (from_one_point && !sight.casting) find_hidden();
    for (const Visual3D* visual : Listed<Visual3D>::all()) {
        if (!visual->in_tree() || !(visual->layers & sight.layers)) continue;
        if (sight.casting && !visual->casts_shadow) continue;
        const Node3D::Standing& standing = visual->standing(_data.picture());
        if (standing.shown && standing.view == sight.world) visual->add_to(*this);
    }
}

void DrawList::add(
    const Mesh& mesh, size_t surface, const Material& material, std::span<const Instance> instances, Vec3 middle,
    int list
) {
    if (instances.empty() || (sight.casting && material.alpha >= Alpha::blended)) return;
    const Instance& first = instances[0];
    const Material& own = sight.casting ? look_in_shadow(material) : material;
    const Material& look = sight.look_of_all ? *sight.look_of_all : own;
    _items.push_back({
        .mesh = &mesh,
        .surface = static_cast<u32>(surface),
        .list = list,
        .material = &look,
        .first = static_cast<int>(_instances.size()),
        .count = static_cast<int>(instances.size()),
        .blended = !sight.casting && (look.alpha >= Alpha::blended || first.color.a < 1),
        .sky = false,
        .mirrored = mirrors(first.place),
        .distance = glm::distance(sight.eye, middle),
    });
    _instances.insert(_instances.end(), instances.begin(), instances.end());
}

void DrawList::add_sky(const Mesh& picture, const Material& material) {
    add(picture, 0, material, Instance());
    _items.back().sky = true;
}

int DrawList::add_bones(const Skeleton& skeleton, const std::shared_ptr<const Skin>& skin) {
    Skeleton::Bound& bound = skeleton.bound(skin);
    if (std::exchange(bound.picture, _data.picture()) == _data.picture()) return bound.first_row;
    bound.first_row = _data.rows();
    const std::vector<Mat4>& bones = skeleton.bone_transforms();
    Vec4* row = _data.add(ROWS_PER_BONE * static_cast<int>(bound.bones.size())).data();
    for (size_t i = 0; i < bound.bones.size(); ++i, row += ROWS_PER_BONE) {
        const int bone = bound.bones[i];
        store_rows(row, bone < 0 ? skin->binds[i].pose : affine_product(bones[bone], skin->binds[i].pose));
    }
    return bound.first_row;
}

bool DrawList::Item::same_look(const Item& other) const {
    return mesh == other.mesh && surface == other.surface && list == other.list && material == other.material &&
           blended == other.blended && mirrored == other.mirrored;
}

DrawList::Part DrawList::Item::part() const {
    return material->on_top ? Part::on_top : blended ? Part::blended : sky ? Part::sky : Part::solid;
}

// Solid things first, equal ones together. Then the sky, which costs only where it is seen. Then what one can see
// through, from far to near, and what only adds light, which may come in any order, so equal ones together. Last what
// lies on top of the finished picture.
bool DrawList::before(const Item& a, const Item& b) {
    if (a.part() != b.part()) return a.part() < b.part();
    const auto only_adds = [](const Item& item) { return item.material->alpha == Alpha::added; };
    const auto by_look = [](const Item& item) {
        return std::tuple(item.material, item.mesh, item.surface, item.list, item.mirrored, item.distance);
    };
    if (!a.blended) return by_look(a) < by_look(b);
    if (a.material->priority != b.material->priority) return a.material->priority < b.material->priority;
    if (only_adds(a) != only_adds(b)) return only_adds(b);
    return only_adds(a) ? by_look(a) < by_look(b) : a.distance > b.distance;
}

// What is near hides what would be drawn behind it, which then costs next to nothing.
bool DrawList::nearer(const Item& a, const Item& b) {
    if (a.part() != Part::solid || b.part() != Part::solid) return a.part() < b.part();
    return std::tuple(a.material->alpha, a.distance) < std::tuple(b.material->alpha, b.distance);
}

void DrawList::sort() {
    std::ranges::stable_sort(_items, before);
    std::vector<Item> merged;
    for (Item& item : _items) {
        const int row = _data.rows();
        Vec4* to = _data.add(ROWS_PER_INSTANCE * item.count).data();
        for (int i = 0; i < item.count; ++i) store_instance(to + ROWS_PER_INSTANCE * i, _instances[item.first + i]);
        item.first = row;
        if (!merged.empty() && merged.back().same_look(item)) merged.back().count += item.count;
        else merged.push_back(item);
    }
    std::ranges::stable_sort(merged, nearer);
    _items = std::move(merged);
}

void DrawList::draw(Part part, const std::vector<std::string>& switches) const {
    const auto items = std::ranges::equal_range(_items, part, {}, &Item::part);
    if (items.empty()) return;
    MaterialPainter painter(switches);
    for (const Item& item : items) {
        const Surface& surface = item.mesh->surfaces[item.surface];
        const SurfaceBuffers& buffers = item.mesh->buffers(item.surface);
        const int bones = surface.bones.empty() ? 0 : surface.bones_per_vertex;
        painter.use({item.material, bones, item.blended, item.mirrored});
        painter.draw(buffers, item.list, item.first, item.count, sight.only_edges);
        scene_figures.draw_calls += 1;
        scene_figures.for_shadows += sight.casting;
        scene_figures.objects += item.count;
        scene_figures.triangles += i64(buffers.triangles(item.list)) * item.count;
    }
}
