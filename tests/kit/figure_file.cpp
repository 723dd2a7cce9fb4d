/*
 * Builds a walking figure in memory as a binary glTF file. body() lists the bones, parents before
 * children, and everything else is derived from that list: mesh_of() wraps a tube around each
 * bone, walk_of() turns the bones, and figure_file() makes the nodes and the skin. A bone's place
 * in the list is its joint number, and its node number is two higher. Numbers go through one
 * FileWriter, whose add_list() returns the index the document refers to, so glb() has to come
 * last.
 */
#include "tests/kit/figure_file.h"

#include <array>
#include <cmath>
#include <numbers>
#include <string>

#include "engine/files/json.h"
#include "engine/scene/space.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;

// One bone and the measures of the tube around it. The parent is an index into the same list, or
// -1 for the root.
struct Limb {
    std::string name;
    int parent;
    Vec3 begin;  // in the figure's space
    Vec3 end;
    float width;
    float swing = 0;  // how far it turns to and fro while walking
};

// Adds a chain of equal bones, and gives back the last.
int add_chain(std::vector<Limb>& limbs, Limb whole, int parts) {
    // The spine, from 1.05 to 1.45 in 5 parts, gets steps of 0.08 and the names "Bip01 Spine",
    // "Bip01 Spine1" up to "Bip01 Spine4".
    const Vec3 step = (whole.end - whole.begin) / float(parts);
    for (int part = 0; part < parts; ++part) {
        const Vec3 begin = whole.begin + step * float(part);
        const std::string name = part == 0 ? whole.name : whole.name + std::to_string(part);
        // Only the first bone swings; the others hang from it and are carried along. If each
        // turned, the angles would add up and the limb would curl.
        limbs.push_back({name, whole.parent, begin, begin + step, whole.width, part == 0 ? whole.swing : 0});
        // The bone just added is the parent of the next one, and after the loop it is the result.
        whole.parent = static_cast<int>(limbs.size()) - 1;
    }
    return whole.parent;
}

std::vector<Limb> body() {
    std::vector<Limb> limbs;
    const int hips = add_chain(limbs, {"Bip01", -1, {0, 0.95f, 0}, {0, 1.05f, 0}, 0.14f}, 1);
    const int chest = add_chain(limbs, {"Bip01 Spine", hips, {0, 1.05f, 0}, {0, 1.45f, 0}, 0.16f}, 5);
    const int neck = add_chain(limbs, {"Bip01 Neck", chest, {0, 1.45f, 0}, {0, 1.55f, 0}, 0.06f}, 2);
    add_chain(limbs, {"Bip01 Head", neck, {0, 1.55f, 0}, {0, 1.8f, 0}, 0.11f}, 2);
    // The side mirrors x and also the swing: the left arm gets -0.5 and the left leg 0.6, so arm
    // and leg of one side move against each other, as do the two legs.
    for (const float side : {-1.0f, 1.0f}) {
        const std::string mark = side < 0 ? "Bip01 L " : "Bip01 R ";
        const auto at = [side](float x, float y, float z = 0) { return Vec3(side * x, y, z); };
        const int hand = add_chain(
            limbs,
            {mark + "Arm", chest, at(0.2f, 1.4f), at(0.28f, 0.85f), 0.05f, side * 0.5f},
            5
        );
        for (int finger = 0; finger < 4; ++finger) {
            // Spreads the four fingers evenly around the middle of the hand, from -0.0375 to
            // 0.0375.
            const float z = (finger - 1.5f) * 0.025f;
            add_chain(
                limbs,
                {mark + "Finger" + std::to_string(finger), hand, at(0.28f, 0.85f, z), at(0.29f, 0.74f, z), 0.012f},
                3
            );
        }
        const int leg = add_chain(
            limbs,
            {mark + "Leg", hips, at(0.1f, 0.95f), at(0.1f, 0.08f), 0.08f, side * -0.6f},
            5
        );
        add_chain(limbs, {mark + "Foot", leg, at(0.1f, 0.06f, 0.05f), at(0.1f, 0.04f, -0.18f), 0.05f}, 3);
    }
    return limbs;
}

// Collects the binary part of the file and the JSON that describes it. Every list has one view and
// one accessor with the same index, so the two vectors must grow together.
class FileWriter {
public:
    // The values are copied as they lie in memory, so T must be tightly packed and agree with type
    // and number_kind; nothing checks that.
    template <class T> int add_list(const std::vector<T>& values, const char* type, int number_kind) {
        const auto* first = reinterpret_cast<const u8*>(values.data());
        _views.push_back({{"buffer", 0}, {"byteOffset", _binary.size()}, {"byteLength", values.size() * sizeof(T)}});
        _binary.insert(_binary.end(), first, first + values.size() * sizeof(T));
        // Fills up to a multiple of four, 10 bytes to 12 for example, so that the next list starts
        // aligned. The view's length was taken before and leaves the filling out.
        _binary.resize((_binary.size() + 3) / 4 * 4);
        _lists.push_back(
            {{"bufferView", _lists.size()}, {"componentType", number_kind}, {"count", values.size()}, {"type", type}}
        );
        return static_cast<int>(_lists.size()) - 1;
    }

    Bytes glb(Json document) {
        document.set("asset", {{"version", "2.0"}});
        document.set("accessors", _lists);
        document.set("bufferViews", _views);
        document.set("buffers", std::vector<Json>{{{"byteLength", _binary.size()}}});
        std::string text = document.to_text();
        // A chunk's length must be a multiple of four too. Spaces do no harm at the end of JSON;
        // the binary part is already filled up by add_list().
        text.resize((text.size() + 3) / 4 * 4, ' ');
        Bytes file;
        const auto add = [&file](std::initializer_list<u32> numbers) {
            for (const u32 number : numbers)
                for (int byte = 0; byte < 4; ++byte) file.push_back(static_cast<u8>(number >> (8 * byte)));
        };
        const u32 text_size = text.size(), binary_size = _binary.size();
        constexpr u32 GLTF = 0x46546c67, JSON = 0x4e4f534a, BIN = 0x004e4942;
        // The 28 bytes are the file's header of 12 and two chunk headers of 8 each.
        add({GLTF, 2, 28 + text_size + binary_size, text_size, JSON});
        file.insert(file.end(), text.begin(), text.end());
        add({binary_size, BIN});
        file.insert(file.end(), _binary.begin(), _binary.end());
        return file;
    }

private:
    Bytes _binary;
    std::vector<Json> _views;
    std::vector<Json> _lists;
};

constexpr int U16 = 5123, U32 = 5125, F32 = 5126;

// Each bone gets four rings of points, joined by three rows of faces and open at the ends. With 6
// sides that makes 28 points and 36 triangles a bone.
Json mesh_of(const std::vector<Limb>& limbs, int sides, FileWriter& file) {
    constexpr int ROWS = 3;
    std::vector<Vec3> positions, normals;
    std::vector<std::array<u16, 4>> bones;
    std::vector<Vec4> weights;
    std::vector<u32> indices;
    for (size_t limb = 0; limb < limbs.size(); ++limb) {
        const Limb& each = limbs[limb];
        const Quat along = facing(each.end - each.begin);
        // A ring has one point more than it has sides: the last lies on the first, so the faces
        // need no wrapping around.
        const u32 first = positions.size(), width = sides + 1;
        for (int row = 0; row <= ROWS; ++row)
            for (int side = 0; side <= sides; ++side) {
                const float round = 2 * PI * side / sides, part = float(row) / ROWS;
                const Vec3 normal = along * Vec3(std::cos(round), std::sin(round), 0);
                // The ends are narrower than the middle: a width of 0.05 becomes 0.0375 there.
                const float thick = each.width * (row == 0 || row == ROWS ? 0.75f : 1);
                positions.push_back(each.begin + (each.end - each.begin) * part + normal * thick);
                normals.push_back(normal);
                const bool joint = row == 0 && each.parent >= 0;  // bends with the bone before it
                // These are places in the skin's list of joints, not node numbers. The root has no
                // parent and names joint 0 instead, with a weight of 0.
                bones.push_back({u16(limb), u16(std::max(0, each.parent)), 0, 0});
                weights.push_back(joint ? Vec4(0.5f, 0.5f, 0, 0) : Vec4(1, 0, 0, 0));
            }
        for (int row = 0; row < ROWS; ++row)
            for (int side = 0; side < sides; ++side) {
                // With 6 sides a ring is 7 points wide, so the first face of the first bone is
                // made of the triangles 0, 7, 1 and 1, 7, 8.
                const u32 corner = first + row * width + side;
                for (const u32 index :
                     {corner, corner + width, corner + 1, corner + 1, corner + width, corner + width + 1})
                    indices.push_back(index);
            }
    }
    return {
        {"attributes",
         {
             {"POSITION", file.add_list(positions, "VEC3", F32)},
             {"NORMAL", file.add_list(normals, "VEC3", F32)},
             {"JOINTS_0", file.add_list(bones, "VEC4", U16)},
             {"WEIGHTS_0", file.add_list(weights, "VEC4", F32)},
         }},
        {"indices", file.add_list(indices, "SCALAR", U32)},
        {"material", 0},
    };
}

Json walk_of(const std::vector<Limb>& limbs, FileWriter& file) {
    // 31 keys at 30 a second reach from 0 to exactly 1 second. The sine is back at zero there, so
    // the walk repeats without a jump.
    constexpr int KEYS = 31;
    std::vector<float> times;
    for (int key = 0; key < KEYS; ++key) times.push_back(key / 30.0f);
    const int input = file.add_list(times, "SCALAR", F32);
    std::vector<Json> samplers, channels;
    for (size_t limb = 0; limb < limbs.size(); ++limb) {
        std::vector<Vec4> turns;
        for (const float time : times) {
            const Quat turn = turn_x(std::sin(time * 2 * PI) * limbs[limb].swing);
            turns.push_back({turn.x, turn.y, turn.z, turn.w});
        }
        // The sampler's index is taken before the sampler is added, so both lists keep the same
        // order. Bones without a swing get a channel too, which holds them still.
        channels.push_back({{"sampler", samplers.size()}, {"target", {{"node", limb + 2}, {"path", "rotation"}}}});
        samplers.push_back({{"input", input}, {"output", file.add_list(turns, "VEC4", F32)}});
    }
    return {{"name", "walk"}, {"samplers", samplers}, {"channels", channels}};
}

}  // namespace

Bytes figure_file(FigureFile wanted) {
    const std::vector<Limb> limbs = body();
    FileWriter file;
    const Json mesh = {{"name", "body"}, {"primitives", std::vector<Json>{mesh_of(limbs, wanted.sides, file)}}};

    // Node 0 holds everything, 1 is the mesh, the bones follow.
    std::vector<std::vector<int>> children(limbs.size() + 2);
    // The mesh and the root bone, which is the only one without a parent.
    children[0] = {1, 2};
    std::vector<Mat4> to_bones;
    std::vector<int> joints;
    for (size_t limb = 0; limb < limbs.size(); ++limb) {
        const int node = static_cast<int>(limb) + 2;
        joints.push_back(node);
        if (limbs[limb].parent >= 0) children[limbs[limb].parent + 2].push_back(node);
        Mat4 to_bone(1);
        // Bones are not turned at rest, so the way into a bone's space is only a shift by its
        // beginning, in the matrix's last column. "Bip01" starts at a height of 0.95 and gets
        // -0.95.
        to_bone[3] = Vec4(-limbs[limb].begin, 1);
        to_bones.push_back(to_bone);
    }
    std::vector<Json> nodes = {{{"name", "Armature"}}, {{"name", "body"}, {"mesh", 0}, {"skin", 0}}};
    for (const Limb& limb : limbs) {
        // Nodes are placed relative to their parent: the neck starts at 1.45 and the last bone of
        // the spine at 1.37, which leaves 0.08.
        const Vec3 from = limb.parent < 0 ? Vec3(0) : limbs[limb.parent].begin;
        nodes.push_back({{"name", limb.name}, {"translation", limb.begin - from}});
    }
    // glTF allows no empty list of children, so the last bones of a chain go without one.
    for (size_t node = 0; node < nodes.size(); ++node)
        if (!children[node].empty()) nodes[node].set("children", children[node]);

    const Json skin = {{"joints", joints}, {"inverseBindMatrices", file.add_list(to_bones, "MAT4", F32)}};
    const Json look = {{"baseColorFactor", std::vector<float>{0.6f, 0.25f, 0.12f, 1}}};
    Json document = {
        {"nodes", nodes},
        {"meshes", std::vector<Json>{mesh}},
        {"skins", std::vector<Json>{skin}},
        {"materials", std::vector<Json>{{{"name", "cloth"}, {"pbrMetallicRoughness", look}}}},
    };
    // Without a clip its keys stay out of the binary part as well, since walk_of() is what adds
    // them.
    if (wanted.clip) document.set("animations", std::vector<Json>{walk_of(limbs, file)});
    return file.glb(document);
}
