/*
 * Shortens a surface's triangle list by moving points onto neighbours, cheapest first, and notes a
 * list whenever enough triangles are gone. The constructor joins vertices at nearly equal places
 * into points, gives these the planes of their triangles and borders, and fills a queue with
 * possible moves. go_on() takes moves until one succeeds, then queues new ones around the point
 * that stayed. Outdated moves remain in the queue and are recognised by their count of changes
 * when they come up.
 */
#include "engine/scene/coarser.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>
#include <map>
#include <queue>
#include <tuple>

#include "engine/scene/mesh.h"

namespace {

// Some planes, and how far a point lies from them: no less than from the furthest of them.
class Planes {
public:
    // The normal must have length 1, or the sums are no distances. The outer product lets one
    // matrix hold all planes: dot(at, _squares * at) is the sum of the squared distances.
    void add(Vec3 normal, Vec3 point) {
        const Vec4 plane(normal, -glm::dot(normal, point));
        _squares += glm::outerProduct(plane, plane);
    }
    friend Planes operator+(const Planes& a, const Planes& b) {
        Planes sum;
        sum._squares = a._squares + b._squares;
        return sum;
    }
    float distance(Vec3 point) const {
        const Vec4 at(point, 1);
        // Distances of 3 and 4 from two planes give sqrt(9 + 16) = 5. Rounding can push a sum near
        // 0 slightly below it; its root would be NaN, which the queue of moves couldn't order.
        return std::sqrt(std::max(0.0f, glm::dot(at, _squares * at)));
    }

private:
    Mat4 _squares = Mat4(0);
};

// Moves one point after the other onto a neighbour, always where that changes the shape least. Vertices at the same
// point, with other places on the picture or other bones, move together: so neither holes nor smears arise.
class Thinning {
public:
    explicit Thinning(const Surface& surface);

    int triangles() const { return _left; }
    bool go_on();  // false: no point can go any more
    CoarserTriangles present() const;

private:
    struct Point {
        Vec3 at;
        Planes planes = {};
        std::vector<u32> triangles = {};
        // Only grows, by one for every point that moved here, so an equal sum in Move shows that
        // neither end has changed since.
        int changes = 0;
        bool gone = false;
    };
    struct Move {
        float error;
        u32 from, to;
        int changes;  // of both, when it was found
        bool operator<(const Move& other) const { return error > other.error; }
    };
    struct Triangle {
        std::array<u32, 3> vertices;
        bool gone = false;
    };

    u32 point(const Triangle& triangle, int corner) const { return _point_of[triangle.vertices[size_t(corner)]]; }
    bool has(const Triangle& triangle, u32 wanted) const {
        return point(triangle, 0) == wanted || point(triangle, 1) == wanted || point(triangle, 2) == wanted;
    }
    Vec3 normal(const Triangle& triangle, u32 moved = ~0u, Vec3 to = {}) const;
    void keep_borders();
    void find_moves(u32 around);
    bool move(u32 from, u32 to);

    std::vector<u32> _point_of;  // of each vertex
    std::vector<Point> _points;
    std::vector<Triangle> _triangles;
    std::priority_queue<Move> _moves;
    int _left = 0;
    float _error = 0;
};

Thinning::Thinning(const Surface& surface) {
    Box box;
    for (const Vec3& at : surface.positions) box.add(at);
    // Cells are a hundred-thousandth of the radius wide: for a radius of 2, fine is 50000 and a
    // cell 0.00002. The lower limit keeps a surface without extent from dividing by 0.
    const float fine = 1e5f / std::max(box.radius(), 1e-6f);  // makes whole numbers of what hardly differs
    std::map<std::tuple<long, long, long>, u32> known;
    for (const Vec3& at : surface.positions) {
        const std::tuple cell(std::lround(at.x * fine), std::lround(at.y * fine), std::lround(at.z * fine));
        const auto [place, is_new] = known.try_emplace(cell, u32(_points.size()));
        if (is_new) _points.push_back({at});
        _point_of.push_back(place->second);
    }
    for (size_t i = 0; i + 2 < surface.indices.size(); i += 3) {
        const Triangle triangle = {{surface.indices[i], surface.indices[i + 1], surface.indices[i + 2]}};
        const Vec3 across = normal(triangle);
        const float area = glm::length(across);
        // Without area there is no normal to divide by. This also drops triangles with two corners
        // in one point, so those that remain begin with three different points.
        if (area <= 0) continue;
        for (int corner = 0; corner < 3; ++corner) {
            Point& own = _points[point(triangle, corner)];
            own.planes.add(across / area, own.at);
            own.triangles.push_back(u32(_triangles.size()));
        }
        _triangles.push_back(triangle);
    }
    _left = int(_triangles.size());
    keep_borders();
    for (u32 i = 0; i < _points.size(); ++i) find_moves(i);
}

Vec3 Thinning::normal(const Triangle& triangle, u32 moved, Vec3 to) const {
    std::array<Vec3, 3> at;
    for (int corner = 0; corner < 3; ++corner) {
        const u32 own = point(triangle, corner);
        at[size_t(corner)] = own == moved ? to : _points[own].at;
    }
    return glm::cross(at[1] - at[0], at[2] - at[0]);
}

// Where the surface ends, an upright plane stands on its edge.
void Thinning::keep_borders() {
    std::map<std::pair<u32, u32>, std::pair<int, u32>> edges;  // how many triangles have it, and one of them
    const auto edge = [&](const Triangle& triangle, int corner) {
        // Sorted ends make one key for both triangles at an edge, whichever way they run along it.
        // The braces matter: this form of minmax returns values, the one with two arguments would
        // return references to temporaries.
        return std::minmax({point(triangle, corner), point(triangle, (corner + 1) % 3)});
    };
    for (u32 i = 0; i < _triangles.size(); ++i)
        for (int corner = 0; corner < 3; ++corner) {
            auto& [count, one] = edges[edge(_triangles[i], corner)];
            ++count, one = i;
        }
    for (const auto& [ends, found] : edges) {
        if (found.first != 1) continue;
        Point &a = _points[ends.first], &b = _points[ends.second];
        // This plane holds the edge and the triangle's normal, so sliding along a straight border
        // adds no error here, but leaving it within the surface does.
        const Vec3 way = b.at - a.at, upright = glm::cross(way, normal(_triangles[found.second]));
        const float length = glm::length(upright);
        if (length <= 0) continue;
        for (Point* end : {&a, &b}) end->planes.add(upright / length, end->at);
    }
}

// Queues both directions for each neighbour, with the error measured where the joined point would
// lie. An edge can be queued several times; the first move that succeeds outdates its twins.
void Thinning::find_moves(u32 around) {
    const Point& own = _points[around];
    for (const u32 number : own.triangles) {
        if (_triangles[number].gone) continue;
        for (int corner = 0; corner < 3; ++corner) {
            const u32 other = point(_triangles[number], corner);
            if (other == around) continue;
            const Planes both = own.planes + _points[other].planes;
            const int changes = own.changes + _points[other].changes;
            _moves.push({both.distance(_points[other].at), around, other, changes});
            _moves.push({both.distance(own.at), other, around, changes});
        }
    }
}

// Everything is checked before anything is changed, so false leaves the surface as it was.
bool Thinning::move(u32 from, u32 to) {
    std::map<u32, u32> vertices;  // of the first point, and what each becomes: they have a triangle in common
    for (const u32 number : _points[from].triangles) {
        const Triangle& triangle = _triangles[number];
        if (triangle.gone || !has(triangle, to)) continue;
        u32 left = 0, arrived = 0;
        for (int corner = 0; corner < 3; ++corner) {
            if (point(triangle, corner) == from) left = triangle.vertices[size_t(corner)];
            if (point(triangle, corner) == to) arrived = triangle.vertices[size_t(corner)];
        }
        vertices.try_emplace(left, arrived);
    }
    for (const u32 number : _points[from].triangles) {
        const Triangle& triangle = _triangles[number];
        if (triangle.gone || has(triangle, to)) continue;
        // A vertex at the first point that is in no shared triangle has no successor in the map;
        // then the whole move is refused.
        const bool stays = std::ranges::none_of(triangle.vertices, [&](u32 vertex) {
            return _point_of[vertex] == from && !vertices.contains(vertex);
        });
        // The product is 0 or less if the triangle would turn over, stand at a right angle to its
        // old self or lose its area.
        if (!stays || glm::dot(normal(triangle), normal(triangle, from, _points[to].at)) <= 0) return false;
    }

    for (const u32 number : _points[from].triangles) {
        Triangle& triangle = _triangles[number];
        if (triangle.gone) continue;
        if (has(triangle, to)) {
            triangle.gone = true;
            --_left;
            continue;
        }
        for (u32& vertex : triangle.vertices)
            if (_point_of[vertex] == from) vertex = vertices[vertex];
        _points[to].triangles.push_back(number);
    }
    _points[to].planes = _points[from].planes + _points[to].planes;
    ++_points[to].changes;
    _points[from].gone = true;
    // Only this list is tidied. Other points' lists may still name gone triangles, hence the
    // checks of gone wherever such a list is read.
    std::erase_if(_points[to].triangles, [this](u32 number) { return _triangles[number].gone; });
    return true;
}

bool Thinning::go_on() {
    while (!_moves.empty()) {
        const Move best = _moves.top();
        _moves.pop();
        const Point &from = _points[best.from], &to = _points[best.to];
        // Refused moves are dropped, and return only when find_moves() meets the pair again.
        if (from.gone || to.gone || from.changes + to.changes != best.changes || !move(best.from, best.to)) continue;
        _error = std::max(_error, best.error);
        find_moves(best.to);
        return true;
    }
    return false;
}

CoarserTriangles Thinning::present() const {
    CoarserTriangles all = {{}, _error};
    for (const Triangle& triangle : _triangles)
        if (!triangle.gone) all.indices.insert(all.indices.end(), triangle.vertices.begin(), triangle.vertices.end());
    return all;
}

}  // namespace

std::vector<CoarserTriangles> coarser_triangles(const Surface& surface, std::stop_token stop) {
    constexpr int FEWEST = 40;
    constexpr float EACH = 0.4f;  // of the list before
    std::vector<CoarserTriangles> lists;
    Thinning surface_left(surface);
    int before = surface_left.triangles();
    while (before > FEWEST && !stop.stop_requested() && surface_left.go_on()) {
        // From 1000 triangles, lists follow at no more than 400, 160, 64 and 25 if each limit is
        // met exactly; then before is below FEWEST and the loop ends. If moves run out in between,
        // the rest makes no list.
        if (float(surface_left.triangles()) > EACH * float(before)) continue;
        before = surface_left.triangles();
        lists.push_back(surface_left.present());
    }
    return lists;
}
