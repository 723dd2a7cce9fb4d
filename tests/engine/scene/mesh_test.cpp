/*
 * Builds one surface of each simple body and checks the extent of its mesh box, then walks the
 * index list three at a time to compare each triangle's winding with the normal at its first
 * corner.
 */
#include "engine/scene/mesh.h"

#include <glm/geometric.hpp>

#include "tests/kit/game_test.h"

namespace {

TEST(Mesh, SimpleBodiesAreSeenFromOutside) {
    const struct {
        const char* name;
        Surface surface;
        Vec3 size;
    } bodies[] = {
        {"plane", plane_surface({2, 3}, 2), {2, 0, 3}},
        {"quad", quad_surface({2, 3}), {2, 3, 0}},
        {"box", box_surface({1, 2, 3}), {1, 2, 3}},
        {"sphere", sphere_surface(1), {2, 2, 2}},
        {"capsule", capsule_surface(1, 5), {2, 5, 2}},
        {"cone", cone_surface(1, 0, 3), {2, 3, 2}},
        {"cylinder", cone_surface(1, 1, 3), {2, 3, 2}},
    };
    for (const auto& [name, surface, size] : bodies) {
        const Vec3 difference = Mesh({surface}).box.size() - size;
        EXPECT_LT(glm::length(difference), 0.05f) << name;
        for (size_t i = 0; i < surface.indices.size(); i += 3) {
            const auto corner = [&, &points = surface.positions](int number) {
                return points[surface.indices[i + number]];
            };
            // Points to the side from which the corners run counterclockwise; a swapped pair of
            // indices would flip it against the normal.
            const Vec3 front = glm::cross(corner(1) - corner(0), corner(2) - corner(0));
            // Triangles without area give a zero cross product and pass.
            EXPECT_GE(glm::dot(front, surface.normals[surface.indices[i]]), -1e-6f) << name << " " << i;
        }
    }
}

}  // namespace
