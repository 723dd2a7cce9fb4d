// Meshes: triangles with their materials, read from a model or made by code.
//
//     auto trail = make_mesh({{.positions = points, .colors = glow, .material = smoke}});
//
// A mesh never changes, so any number of nodes may share it. To change what is shown, give the node a new one.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/notes.h"
#include "engine/core/numbers.h"
#include "engine/scene/material.h"
#include "engine/scene/space.h"

class SurfaceBuffers;

// Triangles of one material. Every array is empty, or holds one entry a vertex.
struct Surface {
    std::vector<Vec3> positions = {};
    std::vector<Vec3> normals = {};
    std::vector<Vec4> tangents = {};
    std::vector<Vec2> uv = {};
    std::vector<Vec2> uv2 = {};
    std::vector<Vec4> colors = {};  // multiply the material's as amounts of light: 0.5 gives back half as much
    int bones_per_vertex = 4;       // or 8
    std::vector<u16> bones = {};    // places in the skin's list of binds
    std::vector<f32> weights = {};  // of these bones; they add up to 1
    std::vector<u32> indices = {};  // three a triangle, counter-clockwise; empty: the vertices as they come
    std::optional<int> split = {};  // so many of these can be drawn alone, and so can the others, see SurfaceBuffers
    std::shared_ptr<Material> material = {};

    int triangles() const { return static_cast<int>((indices.empty() ? positions.size() : indices.size()) / 3); }
};

class Mesh {
public:
    explicit Mesh(std::vector<Surface> mesh_surfaces);  // arrays that don't fit together throw std::invalid_argument
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    const std::vector<Surface> surfaces;
    const Box box;
    std::string name = {};  // as its file calls it
    std::string path = {};  // where it comes from: "pony.glb::mesh/0"
    Notes notes;

    SurfaceBuffers& buffers(size_t surface) const;  // on the graphics card since the first call

private:
    mutable std::vector<std::unique_ptr<SurfaceBuffers>> _buffers;
};

inline std::shared_ptr<Mesh> make_mesh(std::vector<Surface> surfaces) {
    return std::make_shared<Mesh>(std::move(surfaces));
}

// Simple bodies around the origin.
Surface plane_surface(Vec2 size, int parts = 1);  // lies flat, face up; cut into parts x parts squares
Surface quad_surface(Vec2 size);                  // stands upright, and is seen from its +z
Surface box_surface(Vec3 size);
Surface sphere_surface(float radius, int parts = 16);
Surface capsule_surface(float radius, float height, int parts = 16);  // the height counts its round ends
Surface cone_surface(float bottom_radius, float top_radius, float height, int parts = 16);  // or a cylinder
