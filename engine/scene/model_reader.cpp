/*
 * Reads a glTF file into a Model that can be put into the world many times. ModelReader goes
 * through the file's lists one after the other, and later steps look up by number what earlier
 * ones have stored. Nodes are brought into an order with parents first and get unique names, by
 * which binds, bones and tracks refer to them. The bones of all skins are gathered in one
 * skeleton, and the other nodes become parts. Whatever is wrong with the structure is thrown, and
 * read_model() turns that into a line in the log and a null.
 */
#include <algorithm>
#include <filesystem>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>

#include "engine/core/find.h"
#include "engine/core/log.h"
#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/render/light_amounts.h"
#include "engine/scene/affine.h"
#include "engine/scene/gltf_file.h"
#include "engine/scene/model.h"

namespace {

// The same -1 with which Model::Part says that it has no parent, mesh or skin, so numbers are
// passed on as they are.
constexpr int NONE = -1;

// Where a node stands relative to its parent. A full matrix goes before the separate values and is
// taken apart: the last column is the position, the lengths of the other three are the scale, and
// what is left of them is the rotation.
BonePose pose_of(const Json& node) {
    if (const Json matrix = node["matrix"]; matrix.size() == 16) {
        Mat4 place(1);
        // The file lists column after column: number 13 goes to place[3][1], the height of the
        // position.
        for (size_t i = 0; i < 16; ++i) place[i / 4][i % 4] = matrix[i].as(0.0f);
        BonePose pose = {.position = place[3]};
        for (int axis = 0; axis < 3; ++axis) {
            pose.scale[axis] = glm::length(Vec3(place[axis]));
            // An axis of length 0 stays as it is, as dividing by it would fill the pose with
            // invalid numbers.
            if (pose.scale[axis] > 0) place[axis] /= pose.scale[axis];
        }
        // A negative product means that the matrix mirrors, which no rotation can do, so one axis
        // is turned round and its scale made negative. A mirrored z comes out as a scale of (-1,
        // 1, 1) and half a turn around y.
        if (glm::dot(glm::cross(Vec3(place[0]), Vec3(place[1])), Vec3(place[2])) < 0) {
            pose.scale.x = -pose.scale.x;
            place[0] = -place[0];
        }
        pose.rotation = glm::normalize(glm::quat_cast(glm::mat3(place)));
        return pose;
    }
    // The file puts w last, while Quat takes it first.
    const Vec4 turn = node.get("rotation", Vec4(0, 0, 0, 1));
    return {
        .position = node.get("translation", Vec3(0)),
        .rotation = Quat(turn.w, turn.x, turn.y, turn.z),
        .scale = node.get("scale", Vec3(1)),
    };
}

// Without normals in the file, the surface is rounded at its edges.
std::vector<Vec3> round_normals(const Surface& surface) {
    std::vector<Vec3> normals(surface.positions.size());
    // Only corners with the same index are rounded together. Without indices each triangle has its
    // own vertices and stays flat.
    const auto corner = [&](size_t i) { return surface.indices.empty() ? static_cast<u32>(i) : surface.indices[i]; };
    for (size_t i = 0; i + 2 < size_t(surface.triangles()) * 3; i += 3) {
        const u32 a = corner(i), b = corner(i + 1), c = corner(i + 2);
        const auto& at = surface.positions;
        // Left at its length, which is twice the triangle's area, so large triangles count for
        // more in the sum.
        const Vec3 normal = glm::cross(at[b] - at[a], at[c] - at[a]);
        for (const u32 each : {a, b, c}) normals[each] += normal;
    }
    // A vertex without a triangle, or with only flattened ones, has a sum of zero that can't be
    // normalized.
    for (Vec3& normal : normals) normal = glm::length(normal) > 0 ? glm::normalize(normal) : UP;
    return normals;
}

Alpha alpha_named(std::string_view name) {
    if (name == "MASK") return Alpha::cut_out;
    return name == "BLEND" ? Alpha::blended : Alpha::opaque;
}

// Nothing for other paths, such as the weights of morph targets; read_clip() passes over those
// channels.
std::optional<Track::Moves> moves_named(std::string_view path) {
    if (path == "translation") return Track::Moves::position;
    if (path == "rotation") return Track::Moves::rotation;
    if (path == "scale") return Track::Moves::scale;
    return {};
}

// The parts of a file name each other by number; NONE for one that isn't there.
int known(int number, const auto& list) {
    return number >= 0 && number < static_cast<int>(list.size()) ? number : NONE;
}

// Reads one file into one model. read() is meant to be called once: the lists only grow, so a
// second call would add the nodes again.
class ModelReader {
public:
    ModelReader(BytesView file, const std::string& path) : _file(file), _path(path) {}

    // The order matters: materials look up textures, and surfaces look up materials. Skins need
    // the final names of the nodes and decide which nodes are bones, which make_parts() must know.
    std::shared_ptr<const Model> read() {
        _model->path = _path;
        read_nodes();
        read_textures();
        read_materials();
        read_meshes();
        read_skins();
        make_parts();
        read_clips();
        return _model;
    }

private:
    struct FileNode {
        Json json;
        std::string name;
        int parent = NONE;
        int depth = 0;
        std::vector<int> children = {};
        bool is_bone = false;
        // For a bone it is the attachment that holder() makes, and NONE until something needs one.
        int part = NONE;  // of the model
    };

    std::string place(std::string_view kind, size_t number) const {
        return fill_text("%s::%s/%d", _path, kind, number);
    }

    // ---- Nodes ----

    void read_nodes() {
        for (const Json& json : _file.json["nodes"].items())
            _nodes.push_back({.json = json, .name = json.get("name", "")});
        // Starts after all nodes are in the list, since a child may have a higher number than its
        // parent.
        for (int parent = 0; parent < count(); ++parent)
            for (const Json& item : _nodes[parent].json["children"].items()) {
                const int child = item.as(NONE);
                // A node that is named as a child twice is refused as well, even if both times by
                // the same parent.
                if (known(child, _nodes) == NONE || _nodes[child].parent != NONE)
                    throw BrokenModel("its nodes are no tree");
                _nodes[child].parent = parent;
                _nodes[parent].children.push_back(child);
            }
        // Names are given out in the order found here, so it has to come first.
        order_nodes();
        name_nodes();
    }

    // Walks down from the roots with a stack. Roots and children go on it backwards, so that the
    // first comes off first: if 0 has the children 1 and 2, and 1 has 3, the order is 0, 1, 3, 2.
    void order_nodes() {
        std::vector<int> next;
        for (int node = count() - 1; node >= 0; --node)
            if (_nodes[node].parent == NONE) next.push_back(node);
        while (!next.empty()) {
            const int node = next.back();
            next.pop_back();
            _order.push_back(node);
            // common() compares these depths to find the node above two others.
            for (const int child : _nodes[node].children) _nodes[child].depth = _nodes[node].depth + 1;
            next.insert(next.end(), _nodes[node].children.rbegin(), _nodes[node].children.rend());
        }
        // Nodes in a ring all have a parent, so the walk from the roots never gets to them and the
        // order comes out too short.
        if (_order.size() != _nodes.size()) throw BrokenModel("its nodes go round in a circle");
    }

    // Clips find bones and nodes by name, so there may be no doubles.
    void name_nodes() {
        std::set<std::string> taken;
        for (const int node : _order) {
            std::string& name = _nodes[node].name;
            if (name.empty()) name = "Node";
            const std::string wanted = name;
            // A second "Arm" becomes "Arm_2", or "Arm_3" if that is taken too. The insertion
            // itself tells whether the name was free.
            for (int number = 2; !taken.insert(name).second; ++number) name = wanted + "_" + std::to_string(number);
        }
    }

    int count() const { return static_cast<int>(_nodes.size()); }

    // ---- Looks ----

    void read_textures() {
        const std::vector<Json> images = _file.json["images"].items();
        // Several textures may use the same image; it is decoded once and shared.
        std::map<int, std::shared_ptr<MaterialTexture>> read;
        for (const Json& texture : _file.json["textures"].items()) {
            const int number = known(texture.get("source", NONE), images);
            if (number != NONE && !read.contains(number)) read[number] = read_image(images[number], number);
            // Without a known image this adds a null, kept under NONE, so that the textures after
            // it keep their numbers.
            _textures.push_back(read[number]);
        }
    }

    // An image is in a file of its own, or inside the model as a data URI or a piece of its
    // buffers. One that can't be had gives null, and the model is read without it.
    std::shared_ptr<MaterialTexture> read_image(const Json& json, int number) const {
        const std::string file = json.get("uri", "");
        const bool elsewhere = !file.empty() && !file.starts_with("data:");
        const std::string path = elsewhere ? beside_model(file) : place("image", number);
        Image image = elsewhere ? read_file(path) : decode_image(_file.embedded(json));
        if (image.empty()) return nullptr;
        const auto texture = std::make_shared<MaterialTexture>(std::move(image));
        texture->path = path;
        return texture;
    }

    std::string beside_model(const std::string& file) const {
        // For "Models/horse.glb" and "../Pictures/coat.png" this gives "Pictures/coat.png".
        return (std::filesystem::path(_path).parent_path() / file).lexically_normal().generic_string();
    }

    static Image read_file(const std::string& path) {
        const std::optional<Bytes> file = resources.read(path);
        if (!file) log_error("there is no picture %s", path);
        return file ? decode_image(*file) : Image();
    }

    void read_materials() {
        for (const Json& json : _file.json["materials"].items()) {
            const Json look = json["pbrMetallicRoughness"];
            const Vec3 emission = json.get("emissiveFactor", Vec3(0));
            const int texture = known(look["baseColorTexture"].get("index", NONE), _textures);
            // What the file leaves out gets the format's defaults, so metallic is 1 here although
            // standard_material begins with 0. For an unlit material it is enough that the
            // extension is there, whatever it contains.
            const auto material = make_material(standard_material{
                .alpha = alpha_named(json.get("alphaMode", "OPAQUE")),
                .two_sided = json.get("doubleSided", false),
                .color = seen_color(look.get("baseColorFactor", Vec4(1))),
                .texture = texture == NONE ? nullptr : _textures[texture],
                .cut_at = json.get("alphaCutoff", 0.5f),
                .lit = json["extensions"]["KHR_materials_unlit"].is_null(),
                .emission = seen_color(Vec4(emission, 1)),
                .roughness = look.get("roughnessFactor", 1.0f),
                .metallic = look.get("metallicFactor", 1.0f),
            });
            material->name = json.get("name", "");
            // The size before the material is added is its number in the file.
            material->path = place("material", _model->materials.size());
            _model->materials.push_back(material);
        }
    }

    // ---- Meshes ----

    void read_meshes() {
        for (const Json& json : _file.json["meshes"].items()) {
            std::vector<Surface> surfaces;
            // Points, lines, strips and fans are passed over. A mesh left without surfaces is
            // still stored, because nodes name meshes by their number.
            for (const Json& part : json["primitives"].items())
                if (constexpr int TRIANGLES = 4; part.get("mode", TRIANGLES) == TRIANGLES)
                    surfaces.push_back(read_surface(part));
            const auto mesh = make_mesh(std::move(surfaces));
            mesh->name = json.get("name", "");
            mesh->path = place("mesh", _model->meshes.size());
            _model->meshes.push_back(mesh);
        }
    }

    Surface read_surface(const Json& part) const {
        const Json arrays = part["attributes"];
        // An attribute that the file lacks leaves its array empty, which a Surface allows.
        const auto read = [&](auto& values, std::string_view name) {
            if (const int accessor = arrays.get(name, NONE); accessor != NONE) _file.read(accessor, values);
        };
        Surface surface;
        read(surface.positions, "POSITION");
        read(surface.normals, "NORMAL");
        read(surface.tangents, "TANGENT");
        read(surface.uv, "TEXCOORD_0");
        read(surface.uv2, "TEXCOORD_1");
        read(surface.colors, "COLOR_0");
        if (const int accessor = part.get("indices", NONE); accessor != NONE) _file.read(accessor, surface.indices);
        read_weights(surface, read);
        // A number that isn't in the list counts as no material, and the surface is then drawn
        // with plain_material().
        const int material = known(part.get("material", NONE), _model->materials);
        if (material != NONE) surface.material = _model->materials[material];
        // Must come before round_normals(), which uses the indices without looking. Arrays of
        // different lengths are found later, by the constructor of Mesh.
        if (std::ranges::any_of(surface.indices, [&](u32 i) { return i >= surface.positions.size(); }))
            throw BrokenModel("a triangle has a corner that isn't there");
        if (surface.normals.empty()) surface.normals = round_normals(surface);
        return surface;
    }

    // Brings one or two sets of four bones a vertex into the single lists of a Surface. A mesh
    // without bones passes through with 0 vertices and keeps both lists empty.
    void read_weights(Surface& surface, const auto& read) const {
        std::vector<std::array<u16, 4>> bones[2];
        std::vector<Vec4> weights[2];
        read(bones[0], "JOINTS_0");
        read(weights[0], "WEIGHTS_0");
        read(bones[1], "JOINTS_1");
        read(weights[1], "WEIGHTS_1");
        // The second set counts only if it has both bones and weights.
        const int sets = bones[1].empty() || weights[1].empty() ? 1 : 2;
        const size_t vertices = bones[0].size();
        for (int set = 0; set < sets; ++set)
            if (bones[set].size() != vertices || weights[set].size() != vertices)
                throw BrokenModel("a mesh has bones without weights");
        surface.bones_per_vertex = 4 * sets;
        for (size_t vertex = 0; vertex < vertices; ++vertex) {
            float sum = 0;
            // The sum goes over both sets, since together they have to give 1. Weights of 0.5 and
            // 0.3 add up to 0.8 and become 0.625 and 0.375.
            for (int set = 0; set < sets; ++set) sum += glm::dot(weights[set][vertex], Vec4(1));
            // All 4 or 8 bones of a vertex stand next to each other, as bones_per_vertex says.
            for (int set = 0; set < sets; ++set)
                for (int i = 0; i < 4; ++i) {
                    surface.bones.push_back(bones[set][vertex][i]);
                    // A vertex whose weights are all zero follows its first bone entirely;
                    // dividing by the sum would give no valid number.
                    surface.weights.push_back(sum > 0 ? weights[set][vertex][i] / sum : set + i == 0);
                }
        }
    }

    // ---- Bones: one skeleton holds all of them, below the last node that is above them all ----

    void read_skins() {
        std::vector<int> joints;
        for (const Json& json : _file.json["skins"].items()) {
            std::vector<Mat4> poses;
            if (const int accessor = json.get("inverseBindMatrices", NONE); accessor != NONE)
                _file.read(accessor, poses);
            auto skin = std::make_shared<Skin>();
            for (const Json& item : json["joints"].items()) {
                const int joint = item.as(NONE);
                if (known(joint, _nodes) == NONE) throw BrokenModel("a skin names a bone that isn't there");
                joints.push_back(joint);
                const size_t number = skin->binds.size();
                // A bone without a matrix in the file is bound with the identity.
                skin->binds.push_back({_nodes[joint].name, number < poses.size() ? poses[number] : Mat4(1)});
            }
            _model->skins.push_back(skin);
        }
        // Without joints the model's bones stay null, and make_parts() adds no skeleton.
        if (joints.empty()) return;
        // Begins with the parents, so that a joint itself never ends up above the bones. With Hips
        // below Armature and Spine below Hips, the parents are Armature and Hips, which have
        // Armature in common.
        _above_bones = _nodes[joints[0]].parent;
        for (const int joint : joints) _above_bones = common(_above_bones, _nodes[joint].parent);
        // Nodes between two joints become bones too, or the chain would be broken. The way up can
        // stop at a marked node, because those above it are marked already.
        for (const int joint : joints)
            for (int node = joint; node != _above_bones && !_nodes[node].is_bone; node = _nodes[node].parent)
                _nodes[node].is_bone = true;
        make_bones();
    }

    // Lifts whichever node is deeper until both are the same. Nodes under different roots end with
    // NONE, which stands for the whole model.
    int common(int a, int b) const {
        while (a != b) {
            if (a == NONE || b == NONE) return NONE;
            int& deeper = _nodes[a].depth >= _nodes[b].depth ? a : b;
            deeper = _nodes[deeper].parent;
        }
        return a;
    }

    void make_bones() {
        std::vector<Bone> bones;
        std::map<int, int> places;
        // Parents come first in _order, so a bone's parent has its place already. The topmost
        // bones find none, as the node above them is no bone, and get NONE.
        for (const int node : _order) {
            if (!_nodes[node].is_bone) continue;
            places[node] = static_cast<int>(bones.size());
            bones.push_back({
                .name = _nodes[node].name,
                .parent = value_in(places, _nodes[node].parent, NONE),
                .rest = pose_of(_nodes[node].json),
            });
        }
        _model->bones = std::make_shared<Bones>(std::move(bones));
    }

    // ---- What an instance is made of ----

    int add_part(Model::Part part) {
        // Parts are only ever added at the end, so the number returned here stays right.
        _model->parts.push_back(std::move(part));
        return static_cast<int>(_model->parts.size()) - 1;
    }

    // Makes parts of the nodes in such an order that a parent's number is lower than its
    // children's, which Model::instance() relies on. Bones live in the skeleton and get a part
    // only if they carry a mesh, or an attachment if something hangs on them.
    void make_parts() {
        // The bones have no node in common, so the skeleton hangs directly on the whole. It goes
        // in first, as attachments need its number.
        if (_model->bones && _above_bones == NONE) add_skeleton(NONE);
        for (const int number : _order) {
            FileNode& node = _nodes[number];
            const int mesh = known(node.json.get("mesh", NONE), _model->meshes);
            if (node.is_bone && mesh == NONE) continue;
            // A mesh on a bone hangs on that bone's attachment, which follows the bone; its own
            // pose would move it a second time.
            const BonePose pose = node.is_bone ? BonePose() : pose_of(node.json);
            // holder() is worked out before add_part() runs, so an attachment that it makes gets
            // the lower number.
            const int part = add_part({
                .kind = mesh == NONE ? Model::Part::Kind::plain : Model::Part::Kind::mesh,
                .name = node.name,
                .parent = holder(node.is_bone ? number : node.parent),
                .transform = placement(pose.position, pose.rotation, pose.scale),
                .mesh = mesh,
                .skin = mesh == NONE ? NONE : known(node.json.get("skin", NONE), _model->skins),
            });
            // A bone keeps the attachment as its part, so what is below it hangs on that and not
            // on the mesh.
            if (!node.is_bone) node.part = part;
            // Right after the node itself and before those below it, which may already ask
            // holder() for an attachment to the skeleton.
            if (_model->bones && number == _above_bones) add_skeleton(part);
        }
    }

    void add_skeleton(int parent) {
        _skeleton = add_part({.kind = Model::Part::Kind::skeleton, .name = "Skeleton", .parent = parent});
    }

    // What the things below a node hang on. A bone gets an attachment for them when there are any.
    int holder(int number) {
        if (number == NONE) return NONE;
        FileNode& node = _nodes[number];
        // Made when first asked for, and shared by whatever else hangs on this bone. A node that
        // is no bone has its part already, because it came earlier in _order.
        if (node.is_bone && node.part == NONE)
            node.part = add_part({
                .kind = Model::Part::Kind::attachment,
                .name = "On " + node.name,
                .parent = _skeleton,
                .bone = node.name,
            });
        return node.part;
    }

    // ---- Clips ----

    void read_clips() {
        const std::vector<Json> clips = _file.json["animations"].items();
        // The library stays null, and instances then get no AnimationPlayer.
        if (clips.empty()) return;
        auto library = std::make_shared<ClipLibrary>();
        for (const Json& json : clips) library->add(json.get("name", ""), read_clip(json));
        _model->clips = library;
    }

    // Makes one track of each channel that moves a known node in a way that tracks can hold; the
    // others are left out without an error.
    std::shared_ptr<AnimationClip> read_clip(const Json& json) const {
        auto clip = std::make_shared<AnimationClip>();
        std::map<int, int> lists;  // which accessors of times have been read already
        const Json samplers = json["samplers"];
        for (const Json& channel : json["channels"].items()) {
            const Json sampler = samplers[channel.get("sampler", size_t(-1))];
            const Json target = channel["target"];
            const int node = target.get("node", NONE);
            const std::optional<Track::Moves> moves = moves_named(target.get("path", ""));
            if (known(node, _nodes) == NONE || !moves) continue;

            // The list's number is where its times are about to go. If three channels use the same
            // accessor, it is read once and their tracks share that number.
            const auto [list, is_new] = lists.try_emplace(sampler.get("input", NONE), int(clip->times.size()));
            if (is_new) clip->times.push_back(read_times(list->first));
            Track& track = clip->tracks.emplace_back();
            track.moves = *moves;
            track.target = _nodes[node].name;
            track.times = list->second;
            track.values = read_values(sampler, moves == Track::Moves::rotation);
            track.jumps = sampler.get("interpolation", "") == "STEP";
            // Each key needs exactly one value. This counts after read_values() has taken out the
            // slopes.
            if (track.values.size() != clip->times[track.times].size()) throw BrokenModel("a clip lacks values");
        }
        clip->length = clip->last_key();
        return clip;
    }

    std::vector<float> read_times(int accessor) const {
        std::vector<float> times;
        _file.read(accessor, times);
        // Two keys at the same time are allowed; a step backwards is not.
        if (times.empty() || !std::ranges::is_sorted(times)) throw BrokenModel("a clip's times are in disorder");
        return times;
    }

    // Returns one Vec4 a key: a rotation as x, y, z, w, a position or a scale with 0 at the end.
    std::vector<Vec4> read_values(const Json& sampler, bool turns) const {
        const int accessor = sampler.get("output", NONE);
        std::vector<Vec4> values;
        if (turns) {
            _file.read(accessor, values);
        } else {
            std::vector<Vec3> points;
            _file.read(accessor, points);
            for (const Vec3& point : points) values.push_back(Vec4(point, 0));
        }
        // A cubic spline stores three entries a key. Of six, numbers 1 and 4 move to 0 and 1, and
        // the rest is cut off. Reading runs ahead of writing, so no value is lost.
        if (sampler.get("interpolation", "") != "CUBICSPLINE") return values;
        // Each value stands between two slopes, which keys that lie close together don't need.
        for (size_t i = 0; 3 * i + 1 < values.size(); ++i) values[i] = values[3 * i + 1];
        values.resize(values.size() / 3);
        return values;
    }

    const GltfFile _file;
    const std::string _path;
    std::shared_ptr<Model> _model = std::make_shared<Model>();
    std::vector<FileNode> _nodes;
    std::vector<int> _order;  // parents before their children
    // Also NONE if there are bones but no single node above them all; whether there are any is
    // told by the model's bones.
    int _above_bones = NONE;
    int _skeleton = NONE;  // its part
    std::vector<std::shared_ptr<MaterialTexture>> _textures;
};

}  // namespace

std::shared_ptr<const Model> read_model(BytesView file, const std::string& path) {
    try {
        // The reader is constructed inside the try as well, because it opens the file there. What
        // the constructor of Mesh throws also ends up below.
        return ModelReader(file, path).read();
    } catch (const std::exception& reason) {
        log_error("can't read the model %s: %s", path, reason.what());
        return nullptr;
    }
}
