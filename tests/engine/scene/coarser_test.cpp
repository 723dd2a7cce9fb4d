// Fewer triangles for what is far away.
#include "engine/scene/coarser.h"

#include <glm/geometric.hpp>
#include <set>

#include "engine/render/draw_list.h"
#include "engine/scene/model.h"
#include "tests/kit/figure_file.h"
#include "tests/kit/scene_test.h"

namespace {

// Checks that a surface can be drawn with fewer triangles without coming apart, and that a
// captured view makes use of this. The first part looks at bare index lists, each compared with
// the one before it. The second sets the eye at several distances and reads how many triangles a
// capture has counted.
TEST(CoarserTest, KeepsTheShapeWhole) {
    const Surface ball = sphere_surface(1, 24);
    const std::vector<CoarserTriangles> lists = coarser_triangles(ball);
    ASSERT_GE(lists.size(), 2u);
    size_t before = ball.indices.size();
    float error = 0;
    for (const CoarserTriangles& list : lists) {
        // before starts with the full surface, so a list of 1000 indices must be followed by one
        // of fewer than 450.
        EXPECT_LT(list.indices.size(), before * 45 / 100);
        EXPECT_GE(list.error, error);
        before = list.indices.size(), error = list.error;
        using Place = std::tuple<int, int, int>;
        // Corners are compared by place, rounded to a ten-thousandth, since vertices at the seam
        // may share a place but not a uv. In a closed surface the two triangles at an edge walk it
        // in opposite directions.
        std::multiset<std::pair<Place, Place>> edges;
        for (size_t i = 0; i < list.indices.size(); i += 3)
            for (size_t corner = 0; corner < 3; ++corner) {
                const auto place = [&](size_t at) {
                    const Vec3 point = ball.positions[list.indices[i + at % 3]] * 1e4f;
                    return Place(std::lround(point.x), std::lround(point.y), std::lround(point.z));
                };
                const Vec2 a = ball.uv[list.indices[i + corner]], b = ball.uv[list.indices[i + (corner + 1) % 3]];
                EXPECT_LT(std::abs(a.x - b.x), 0.75f);  // nothing reaches over the seam of the picture
                edges.insert({place(corner), place(corner + 1)});
            }
        const auto has_other_side = [&](const auto& edge) {
            return edges.count({edge.second, edge.first}) == edges.count(edge);
        };
        EXPECT_TRUE(std::ranges::all_of(edges, has_other_side));  // there are no holes
    }
}

class FarFigureTest : public SceneTest {};

TEST_F(FarFigureTest, HasFewerTriangles) {
    view.add(read_model(figure_file(), "figure.glb")->instance());
    const auto triangles_from = [&](float distance) {
        eye.position.z = distance;
        scene_figures = {};
        view.capture();
        return scene_figures.triangles;
    };
    const i64 all = triangles_from(2);
    EXPECT_GT(all, 2500);
    i64 few = all;
    while (few == all) few = triangles_from(60);  // another thread is at it
    EXPECT_LT(few, all / 6);
    EXPECT_LT(triangles_from(20), all / 2);
    // Zero turns it off: the full count comes back even from 60 away.
    view.settings.coarse = 0;
    EXPECT_EQ(triangles_from(60), all);
}

}  // namespace
