#include "src/World/Effects/mesh_frames.h"

#include <algorithm>

#include "engine/data/byte_reader.h"
#include "engine/data/packing.h"
#include "src/World/Objects/object_frame.h"

namespace {

constexpr u32 REUSED = 0xFFFFFFFF;  // in place of the number of vertices

struct Vertex {
    Vec3 place;
    Vec2 uv;
};

std::shared_ptr<const Mesh> mesh_of(const std::vector<Vertex>& vertices) {
    Surface surface;
    const size_t whole = vertices.size() / 3 * 3;  // triangles
    for (size_t i = 0; i < whole; ++i) {
        surface.positions.push_back(to_scene(vertices[i].place));
        surface.uv.push_back(vertices[i].uv);
    }
    return whole == 0 ? nullptr : make_mesh({std::move(surface)});
}

// A frame takes at least 8 bytes, so no count makes more of them than the file can hold.
MeshFrames read_geometry(ByteReader& in, u32 frame_count) {
    MeshFrames read;
    for (int left = in.u8(); left > 0; --left) read.textures.push_back(in.text(in.u16()));
    for (u32 i = 0; i < frame_count && !in.failed(); ++i) {
        MeshFrames::Frame frame = {.opacity = in.f32()};
        if (const u32 count = in.u32(); count != REUSED) frame.mesh = mesh_of(in.list<Vertex>(count));
        else if (const u32 earlier = in.u32(); earlier < read.frames.size()) frame.mesh = read.frames[earlier].mesh;
        if (!in.failed()) read.frames.push_back(std::move(frame));
    }
    return read;
}

}  // namespace

std::vector<MeshFrames> read_mesh_frames(BytesView file) {
    constexpr size_t LARGEST = 64 << 20, MOST_GEOMETRIES = 1000;  // more than any effect has
    Bytes body;
    if (ByteReader head(file); head.text(4) == "QWMZ") {
        const u32 size = head.u32();
        if (head.failed() || size > LARGEST) return {};
        body = unpacked(head.rest(), size).value_or(Bytes());
        file = body;
    }
    ByteReader in(file);
    const size_t geometries = std::min<size_t>(in.u32(), MOST_GEOMETRIES);
    const u32 frames = in.u32();
    std::vector<MeshFrames> read;
    if (frames == 0) return read;  // nothing to see; and such a geometry takes more memory here than there
    while (read.size() < geometries && in.left() > 0) read.push_back(read_geometry(in, frames));
    return read;
}
