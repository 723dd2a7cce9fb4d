/*
 * Gathers what a sight can see and turns it into few draw calls. `collect` asks the visuals of the
 * world, which answer through `add`; `put` keeps their items and instance rows in `_found` and
 * `_instances`. `sort` then orders the items, copies their rows into the frame's data and merges
 * neighbours that look the same, and `draw` walks through one part of the result. All lists share
 * `_found` and `_instances`, so one has to be sorted before the next collects. Bones go straight
 * into the frame's data.
 */
#include "engine/render/draw_list.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_access.hpp>
#include <glm/matrix.hpp>
#include <ranges>
#include <tuple>
#include <utility>

#include "engine/render/material_painter.h"
#include "engine/render/surface_buffers.h"
#include "engine/scene/affine.h"
#include "engine/scene/occluder.h"
#include "engine/scene/view3d.h"

namespace {

using Row = FrameData::Row;

Row row_of(Vec4 values) { return {values.x, values.y, values.z, values.w}; }

// The last row of such a matrix is always 0 0 0 1.
FrameData::Rows<3> matrix_rows(const Mat4& matrix) {
    // GLM indexes the column first, so each row ends with its part of the shift, from `matrix[3]`.
    const auto row = [&](int i) { return Row{matrix[0][i], matrix[1][i], matrix[2][i], matrix[3][i]}; };
    return {row(0), row(1), row(2)};
}

// In the shadow all that is solid looks the same, so it can be drawn together.
const Material& look_in_shadow(const Material& material) {
    // Static, because items are merged only if their materials have the same address.
    static const StandardMaterial one_sided, two_sided({.two_sided = true});
    const ShaderMaterial* own = material.with_shader();
    if (material.alpha != Alpha::opaque || (own && !own->throws_its_shape)) return material;
    return material.two_sided ? two_sided : one_sided;
}

// Between all planes, and at least so far from each.
bool lies_between(const std::vector<Vec4>& planes, Vec3 point, float distance) {
    // A negative distance widens the space, and an empty list of planes contains every point.
    return std::ranges::all_of(planes, [&](const Vec4& plane) { return glm::dot(plane, Vec4(point, 1)) >= distance; });
}

// The sign of the determinant: a scale of -1, 1, 1 gives -1, which turns the winding of the
// triangles around.
bool mirrors(const Mat4& place) { return glm::dot(glm::cross(Vec3(place[0]), Vec3(place[1])), Vec3(place[2])) < 0; }

}  // namespace

// Members are initialised in the order of their declaration, so `to_picture` has to stand before
// `frustum`, and `eye_place` before `eye`. With a projection of 90 degrees from bottom to top,
// `[1][1]` is 1, and a picture 1080 pixels high has 540 pixels per metre.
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
      undergrowth(settings_of(camera.shown_in()).undergrowth),
      simple(settings_of(camera.shown_in()).simple) {}

float Sight::depth(Vec3 place) const { return glm::dot(glm::row(to_picture, 3), Vec4(place, 1)); }

// Turns pixels into metres: with `coarse` 1, a depth of 54 and 540 pixels per metre it is 0.1.
// Behind the eye it is 0.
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
        // Half the diagonal: an unscaled box of 2, 3 and 6 metres gives 7 / 2 = 3.5. The 0.1 below
        // keeps the division sound when the eye is in the middle of the box.
        const float radius = glm::length(glm::mat3(standing.world) * box->size) / 2;
        if (standing.shown && standing.view == sight.world && sight.frustum.sees(middle, radius))
            found.push_back({box, radius / std::max(glm::distance(middle, sight.eye), 0.1f)});
    }
    const size_t count = std::min(found.size(), MOST);
    std::ranges::partial_sort(found, found.begin() + long(count), std::greater(), &Found::size);
    for (size_t i = 0; i < count; ++i) {
        std::vector<Vec4> planes = found[i].box->hidden_from(sight.eye);
        // A box that hides the subject, or comes within the margin of doing so, hides nothing else
        // either.
        const bool seen_through = sight.subject && lies_between(planes, *sight.subject, -AROUND_SUBJECT);
        // No planes would count as hiding the whole world.
        if (!planes.empty() && !seen_through) _hidden.push_back(std::move(planes));
    }
}

bool DrawList::sees(Vec3 centre, float radius) const {
    if (!sight.frustum.sees(centre, radius)) return false;
    // One box has to hide the whole sphere; two that hide half of it each do not count.
    return std::ranges::none_of(_hidden, [&](const auto& planes) { return lies_between(planes, centre, radius); });
}

void DrawList::collect() {
    for (std::vector<Item>& items : _found) items.clear();
    _instances.clear();
    // Without perspective the last row is 0 0 0 1, and there is no single eye from which a box
    // could hide things.
    const bool from_one_point = glm::row(sight.to_picture, 3) != Vec4(0, 0, 0, 1);
    if (from_one_point && !sight.casting) find_hidden();
    for (const Visual3D* thing : Listed<Visual3D>::all()) ask(*thing);
}

void DrawList::ask(const Visual3D& thing) {
    if (!thing.in_tree() || !(thing.layers & sight.layers) || (sight.casting && !thing.casts_shadow)) return;
    const Node3D::Standing& standing = thing.standing(_data.picture());
    if (standing.shown && standing.view == sight.world) thing.add_to(*this);
}

void DrawList::add(
    const Mesh& mesh, size_t surface, const Material& material, std::span<const Instance> instances, Vec3 middle,
    int list
) {
    // This and the comparisons below rely on the order of the values of `Alpha`.
    if (instances.empty() || (sight.casting && material.alpha >= Alpha::blended)) return;
    const Material& own = sight.casting ? look_in_shadow(material) : material;
    const Material& look = sight.look_of_all ? *sight.look_of_all : own;
    // The first instance decides for all of them, here and for `mirrored`, so a caller should not
    // mix clear with solid ones or mirrored with others in one call.
    const bool blended = !sight.casting && (look.alpha >= Alpha::blended || instances[0].color.a < 1);
    const Item item = {
        .mesh = &mesh,
        .surface = static_cast<u32>(surface),
        .list = list,
        .material = &look,
        .blended = blended,
        .mirrored = mirrors(instances[0].place),
        .distance = glm::distance(sight.eye, middle),
    };
    const Part solid = look.thin && !sight.casting ? Part::thin : Part::solid;
    // `on_top` wins over blending, and blending over `thin`.
    put(look.on_top ? Part::on_top : blended ? Part::blended : solid, item, instances);
}

void DrawList::add_sky(const Mesh& picture, const Material& material) {
    put(Part::sky, {.mesh = &picture, .material = &material}, std::array{Instance()});
}

DrawList::InstanceRows DrawList::rows_of(const Instance& instance) {
    const auto [x, y, z] = matrix_rows(instance.place);
    // A float holds whole numbers exactly up to 16,777,216, which bounds the row of the first
    // bone.
    return {x, y, z, row_of(instance.color), row_of(instance.custom), Row{static_cast<float>(instance.first_bone)}};
}

void DrawList::put(Part part, Item item, std::span<const Instance> instances) {
    item.first = static_cast<int>(_instances.size());
    item.count = static_cast<int>(instances.size());
    _found[size_t(part)].push_back(item);
    for (const Instance& instance : instances) _instances.push_back(rows_of(instance));
}

int DrawList::add_bones(const Skeleton& skeleton, const std::shared_ptr<const Skin>& skin) {
    Skeleton::Bound& bound = skeleton.bound(skin);
    // Lists of the same picture share these rows: the first call marks the skin with the picture's
    // number and fills them, later ones return the row at once.
    if (std::exchange(bound.picture, _data.picture()) == _data.picture()) return bound.first_row;
    bound.first_row = _data.rows();
    const std::vector<Mat4>& bones = skeleton.bone_transforms();
    const auto rows = _data.add<3>(bound.bones.size());
    for (size_t i = 0; i < bound.bones.size(); ++i) {
        const int bone = bound.bones[i];
        const Mat4& bind = skin->binds[i].pose;
        // A negative index means no bone to follow, so the bind matrix stands alone.
        rows[i] = matrix_rows(bone < 0 ? bind : affine_product(bones[bone], bind));
    }
    return bound.first_row;
}

// Distance is left out, as merged items may lie anywhere.
bool DrawList::Item::same_look(const Item& other) const {
    return mesh == other.mesh && surface == other.surface && list == other.list && material == other.material &&
           blended == other.blended && mirrored == other.mirrored;
}

bool DrawList::by_look(const Item& a, const Item& b) {
    const auto order = [](const Item& item) {
        // Addresses give no meaningful order, but bring equal ones together. With distance last,
        // the nearest of a group comes first, and its distance is the one that the merged item
        // keeps.
        return std::tie(item.material, item.mesh, item.surface, item.list, item.mirrored, item.distance);
    };
    return order(a) < order(b);
}

// What one can see through comes from far to near. What only adds light may come in any order, so equal ones together.
bool DrawList::behind(const Item& a, const Item& b) {
    const auto only_adds = [](const Item& item) { return item.material->alpha == Alpha::added; };
    // Priority goes before distance: a higher one is drawn later, even if it is farther away.
    if (a.material->priority != b.material->priority) return a.material->priority < b.material->priority;
    if (only_adds(a) != only_adds(b)) return only_adds(b);
    return only_adds(a) ? by_look(a, b) : a.distance > b.distance;
}

// What is near hides what would be drawn behind it, which then costs next to nothing. The light looks from elsewhere.
bool DrawList::nearer(const Item& a, const Item& b) {
    // Alpha comes first, so the distance only decides among materials of the same kind.
    return std::tuple(a.material->alpha, a.distance) < std::tuple(b.material->alpha, b.distance);
}

void DrawList::sort() {
    for (const Part part : {Part::solid, Part::thin, Part::sky, Part::blended, Part::on_top}) {
        std::vector<Item>& items = _found[size_t(part)];
        std::vector<Item*> order;  // quicker to move about than the items
        order.reserve(items.size());
        size_t count = 0;
        for (Item& item : items) {
            order.push_back(&item);
            count += size_t(item.count);
        }
        const auto itself = [](Item* item) -> Item& { return *item; };
        // Thousands are compared, which is much quicker where the compiler knows how.
        const auto put_in_order = [&](auto comes_first) { std::ranges::stable_sort(order, comes_first, itself); };
        if (part <= Part::thin) put_in_order([](const Item& a, const Item& b) { return by_look(a, b); });
        else put_in_order([](const Item& a, const Item& b) { return behind(a, b); });
        std::vector<Item>& merged = _items[size_t(part)];
        // Taken before `add`, as this is where the new rows will begin.
        int row = _data.rows();
        auto rows = _data.add<6>(count).begin();
        for (Item& item : order | std::views::transform(itself)) {
            rows = std::ranges::copy(std::span(_instances).subspan(item.first, item.count), rows).out;
            // From here on `first` is a row of the frame's data: three instances at row 120 take
            // 18 rows, and the next item begins at 138.
            item.first = std::exchange(row, row + 6 * item.count);
            // Adding up the counts is enough, because the rows of neighbours follow each other
            // without a gap.
            if (!merged.empty() && merged.back().same_look(item)) merged.back().count += item.count;
            else merged.push_back(item);
        }
        // Moves whole items only; their rows stay, as each knows its first. Blended ones must keep
        // their order from far to near.
        if (part <= Part::thin && !sight.casting) std::ranges::stable_sort(merged, nearer);
    }
}

void DrawList::draw(Part part, const std::vector<std::string>& switches) const {
    const std::vector<Item>& items = _items[size_t(part)];
    if (items.empty()) return;
    MaterialPainter painter(switches, sight.simple && !sight.casting);
    for (const Item& item : items) {
        const Surface& surface = item.mesh->surfaces[item.surface];
        const SurfaceBuffers& buffers = item.mesh->buffers(item.surface);
        const int bones = surface.bones.empty() ? 0 : surface.bones_per_vertex;
        painter.use({item.material, bones, item.blended, item.mirrored});
        painter.draw(buffers, item.list, item.first, item.count, sight.only_edges);
        scene_figures.draw_calls += 1;
        scene_figures.for_shadows += sight.casting;
        scene_figures.objects += item.count;
        // Widened before the multiplication, so that many instances of a large mesh do not
        // overflow an int.
        scene_figures.triangles += i64(buffers.triangles(item.list)) * item.count;
    }
}
