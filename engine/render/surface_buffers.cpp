/*
 * Puts a surface into a vertex buffer and, if it has indices, an index buffer, and draws one of
 * several lists from them. Each list_within() runs find_coarser(), which starts the worker when no
 * surface's is running, and in a later call appends the worker's lists to the index buffer. The
 * vertices stay as they are, since all lists pick from the same ones. card_memory counts the bytes
 * until the destructor takes them off.
 */
#include "engine/render/surface_buffers.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstring>
#include <limits>
#include <utility>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/render/card.h"
#include "engine/scene/mesh.h"

namespace {

// One array of the surface, and where Shaders/scene_mesh.glsl reads it.
struct Attribute {
    GLuint place;
    int components;
    GLenum type;
    BytesView bytes;
    size_t size;  // of one vertex
};

template <class T>
Attribute attribute(GLuint place, int components, GLenum type, const std::vector<T>& values, int per_vertex = 1) {
    const BytesView bytes(reinterpret_cast<const u8*>(values.data()), values.size() * sizeof(T));
    return {place, components, type, bytes, sizeof(T) * per_vertex};
}

void read_at(GLuint place, const Attribute& attribute, size_t offset, size_t stride) {
    const void* const start = reinterpret_cast<const void*>(offset);
    const auto step = static_cast<GLsizei>(stride);
    glEnableVertexAttribArray(place);
    if (attribute.type == GL_FLOAT) glVertexAttribPointer(place, attribute.components, GL_FLOAT, GL_FALSE, step, start);
    else glVertexAttribIPointer(place, attribute.components, attribute.type, step, start);
}

// First all positions, which are often all that a shadow asks for; then the rest, vertex by vertex. So the distances
// between a vertex's values never depend on how many there are: some drivers prepare each shader anew for others.
i64 fill_vertices(const Surface& surface) {
    const int bones = surface.bones_per_vertex;
    const Attribute position = attribute(0, 3, GL_FLOAT, surface.positions);
    const Attribute rest[] = {
        attribute(1, 3, GL_FLOAT, surface.normals),
        attribute(2, 2, GL_FLOAT, surface.uv),
        attribute(3, 4, GL_FLOAT, surface.colors),
        attribute(4, 2, GL_FLOAT, surface.uv2),
        attribute(5, 4, GL_FLOAT, surface.tangents),
        attribute(6, 4, GL_UNSIGNED_SHORT, surface.bones, bones),
        attribute(7, 4, GL_FLOAT, surface.weights, bones),
    };
    // For 100 vertices with normals and uv, stride is 12 + 8 = 20: positions take bytes 0 to 1199,
    // normals start at 1200 and uv at 1212, 3200 bytes in all. An empty array takes no room, and
    // its place isn't switched on.
    size_t stride = 0;
    for (const Attribute& each : rest) stride += each.bytes.empty() ? 0 : each.size;
    const size_t begin = position.bytes.size();
    Bytes all(begin + stride * surface.positions.size());
    std::ranges::copy(position.bytes, all.begin());
    read_at(position.place, position, 0, position.size);
    size_t offset = begin;
    for (const Attribute& each : rest) {
        if (each.bytes.empty()) continue;
        // There is room for one entry per position, so no array may have more vertices than
        // positions.
        u8* to = all.data() + offset;
        for (size_t from = 0; from < each.bytes.size(); from += each.size, to += stride)
            std::memcpy(to, each.bytes.data() + from, each.size);
        read_at(each.place, each, offset, stride);
        // Of eight bones, the second four have a place of their own.
        if (each.place >= 6 && bones == 8) read_at(each.place + 2, each, offset + each.size / 2, stride);
        offset += each.size;
    }
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.size()), all.data(), GL_STATIC_DRAW);
    return i64(all.size());
}

template <class Index> i64 fill_indices(const std::vector<Index>& indices) {
    const auto size = static_cast<GLsizeiptr>(indices.size() * sizeof(Index));
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, size, indices.data(), GL_STATIC_DRAW);
    return size;
}

}  // namespace

SurfaceBuffers::SurfaceBuffers(const Surface& surface) : _surface(surface), _lists({{0, surface.triangles() * 3, 0}}) {
    constexpr int FEW = 200;
    glGenVertexArrays(1, &_layout);
    glBindVertexArray(_layout);
    glGenBuffers(1, &_vertices);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    _vertex_bytes = fill_vertices(surface);
    card_memory.buffers += _vertex_bytes;
    ++card_memory.things;
    if (!surface.indices.empty()) {
        glGenBuffers(1, &_indices);
        write_indices(surface.indices);
        if (surface.split) {
            // With 300 indices and a split at 120, the parts have 120 and 180. They are pushed
            // before any coarser list, or else FIRST_PART and OTHER_PART would name the wrong
            // ones.
            constexpr float NEVER = std::numeric_limits<float>::infinity();  // no part stands for the whole
            _lists.push_back({0, *surface.split, NEVER});
            _lists.push_back({*surface.split, int(surface.indices.size()) - *surface.split, NEVER});
        }
        if (!surface.bones.empty() && surface.triangles() > FEW) _wants_coarser = true;
    }
    glBindVertexArray(0);
}

SurfaceBuffers::~SurfaceBuffers() {
    // Or else other surfaces would ask a worker that no longer exists.
    if (_busy == &_thinning) _busy = nullptr;
    card_memory.buffers -= _vertex_bytes + _index_bytes;
    --card_memory.things;
    if (!card_there()) return;
    glDeleteVertexArrays(1, &_layout);
    glDeleteBuffers(1, &_vertices);
    glDeleteBuffers(1, &_indices);
}

void SurfaceBuffers::write_indices(const std::vector<u32>& indices) {
    // With 65535 vertices the highest index is 65534, so two bytes are enough.
    const bool small = _surface.positions.size() <= 0xffff;
    _index_type = small ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    // The binding of an index buffer belongs to the layout, so that has to be bound first.
    glBindVertexArray(_layout);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    card_memory.buffers -= _index_bytes;
    _index_bytes = small ? fill_indices(std::vector<u16>(indices.begin(), indices.end())) : fill_indices(indices);
    card_memory.buffers += _index_bytes;
}

void SurfaceBuffers::find_coarser() {
    // All surfaces share _busy, so one is thinned at a time; the others try again at their next
    // list_within().
    if (_wants_coarser && !(_busy && _busy->running())) {
        _wants_coarser = false;
        _busy = &_thinning;
        _thinning.start([this](std::stop_token stop) { _coarser = coarser_triangles(_surface, stop); });
    }
    // running() is asked first, as _coarser is the worker's until it ends.
    if (_thinning.running() || _coarser.empty()) return;
    _thinning.stop();
    std::vector<u32> indices = _surface.indices;
    // exchange() empties _coarser, so this happens once. Behind a whole of 3000 indices, lists of
    // 1200 and 300 start at 3000 and 4200.
    for (const CoarserTriangles& fewer : std::exchange(_coarser, {})) {
        _lists.push_back({int(indices.size()), int(fewer.indices.size()), fewer.error});
        indices.insert(indices.end(), fewer.indices.begin(), fewer.indices.end());
    }
    write_indices(indices);
    glBindVertexArray(0);
}

int SurfaceBuffers::list_within(float error) {
    find_coarser();
    // Goes back from the last, coarsest list; the parts of a split are passed over, as their error
    // is infinite. The error asked for must be finite and not negative, or the loop would run past
    // the first list or stop at a part.
    int list = int(_lists.size()) - 1;
    while (_lists[size_t(list)].error > error) --list;  // that of the first is 0
    return list;
}

void SurfaceBuffers::draw(int instances, int list, bool only_edges) const {
    const GLenum shape = only_edges ? GL_LINE_STRIP : GL_TRIANGLES;  // some lines too many, which nobody minds
    const auto [first, count, error] = _lists[size_t(list)];
    const size_t index_size = _index_type == GL_UNSIGNED_SHORT ? sizeof(u16) : sizeof(u32);
    glBindVertexArray(_layout);
    // Without indices there is only the whole list, from vertex 0.
    if (!_index_type) return glDrawArraysInstanced(shape, 0, count, instances);
    // GL wants bytes here: index 3000 lies at byte 6000 when each takes two.
    const void* const start = reinterpret_cast<const void*>(size_t(first) * index_size);
    glDrawElementsInstanced(shape, count, _index_type, start, instances);
}
