/*
 * Paints a tree from several sides into one wide picture, without a graphics card, and returns it
 * with a card to show it on. tree_from_afar first measures all sides to get one common box, then
 * gives each side a Painter of its own, which draws the triangles with a depth buffer. corner_of
 * and each_triangle serve both passes, so what is measured is exactly what is painted. The
 * finished sides are put next to each other, all equally wide.
 */
#include "src/World/Nature/tree_picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>

namespace {

constexpr int HEIGHT = 144;

struct Corner {
    Vec3 at;  // seen from its +z
    Vec2 uv;
    float light;
};

// Leaves face whoever looks: their corners lie around the middle that all of them share.
Corner corner_of(const Surface& surface, u32 vertex, const Quat& turn) {
    const bool leaf = !surface.uv2.empty();
    // The offset is added after the turn, so a leaf faces the viewer from each side while its
    // middle moves with the tree.
    const Vec3 aside = leaf ? Vec3(surface.uv2[vertex], 0) : Vec3(0);
    const float upwards = surface.normals.empty() ? 0 : surface.normals[vertex].y;
    // A leaf's normal carries its brightness in its length, held between 0.5 and 1. Wood starts at
    // 1.2: facing up it is cut to 1, sideways it gets 0.96, and facing down 0.72.
    const float open = leaf ? std::clamp(glm::length(surface.normals[vertex]), 0.5f, 1.0f) : 1.2f;
    const Vec2 uv = surface.uv.empty() ? Vec2(0) : surface.uv[vertex];
    return {turn * surface.positions[vertex] + aside, uv, std::min(open * (0.8f + 0.2f * upwards), 1.0f)};
}

// Of many leaves most lie one behind the other, so a hundred cards are enough for a crown.
template <class Visit> void each_triangle(const Surface& surface, const Quat& turn, const Visit& visit) {
    const auto vertex = [&](int place) {
        return surface.indices.empty() ? u32(place) : surface.indices[size_t(place)];
    };
    // 450 cards give a step of 4, so cards 0, 4, 8 and so on are drawn, 113 in all. Dividing i by
    // 2 keeps the two triangles of a card together. Surfaces without uv2 are drawn whole.
    const int cards = surface.uv2.empty() ? 1 : surface.triangles() / 2, step = std::max(1, cards / 100);
    for (int i = 0; i < surface.triangles(); ++i)
        if (i / 2 % step == 0 || surface.uv2.empty())
            visit(std::array{
                corner_of(surface, vertex(3 * i), turn),
                corner_of(surface, vertex(3 * i + 1), turn),
                corner_of(surface, vertex(3 * i + 2), turn),
            });
}

float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

// Draws one side of the tree. The depth buffer starts at the lowest float, so the first triangle
// to reach a point always wins it, and larger z is nearer. finished moves the image out, so a
// painter is used up after it.
class Painter {
public:
    // A box of 600 by 900 becomes 96 by 144 points. One wider than high is squeezed to 144 by 144,
    // and the card, which has the box's real size, stretches it again. The least size of 1 avoids
    // a division by zero.
    explicit Painter(const Box& seen)
        : _seen(seen),
          _image(std::clamp(int(HEIGHT * seen.size().x / std::max(seen.size().y, 1.0f)), 1, HEIGHT), HEIGHT),
          _scale(Vec2(_image.width, HEIGHT) / glm::max(Vec2(seen.size()), 1.0f)),
          _depth(size_t(_image.width) * HEIGHT, std::numeric_limits<float>::lowest()) {}

    void paint(const std::array<Corner, 3>& corners, const Image& look, float cut_at) {
        Vec2 points[3];
        // y is turned over, because the rows of the picture count downwards from the top of the
        // box.
        for (int i = 0; i < 3; ++i)
            points[i] = Vec2(corners[i].at.x - _seen.low.x, _seen.high.y - corners[i].at.y) * _scale;
        const float area = cross(points[1] - points[0], points[2] - points[0]);
        // A triangle seen edge-on has almost no area and would make the divisions below blow up.
        if (std::abs(area) < 1e-3f) return;
        const Vec2 size = {_image.width - 1, _image.height - 1};
        const glm::ivec2 low = glm::clamp(glm::min(points[0], glm::min(points[1], points[2])), Vec2(0), size);
        const glm::ivec2 high = glm::clamp(glm::max(points[0], glm::max(points[1], points[2])), Vec2(0), size);
        for (int y = low.y; y <= high.y; ++y)
            for (int x = low.x; x <= high.x; ++x) {
                const Vec2 at = Vec2(x, y) + 0.5f;
                // b and c are the weights of the second and third corner. For (0,0), (4,0) and
                // (0,4) the area is 16, and the point (0.5, 0.5) gets b = c = 2/16, which leaves
                // 0.75 for a. Dividing by the signed area makes both windings work.
                const float b = cross(at - points[0], points[2] - points[0]) / area;
                const float c = cross(points[1] - points[0], at - points[0]) / area;
                const float a = 1 - b - c;
                if (!(a >= 0 && b >= 0 && c >= 0)) continue;
                const auto mixed = [&](auto part) {
                    return part(corners[0]) * a + part(corners[1]) * b + part(corners[2]) * c;
                };
                float& nearest = _depth[size_t(y) * size_t(_image.width) + size_t(x)];
                const float depth = mixed([](const Corner& corner) { return corner.at.z; });
                if (depth <= nearest) continue;
                const u8* texel = texel_at(look, mixed([](const Corner& corner) { return corner.uv; }));
                // A cut texel must leave the depth as it is, or the gaps between leaves would hide
                // the branches behind them. With a cut of 0.5 the limit is 127.5, so an alpha of
                // 127 is dropped and 128 stays.
                if (float(texel[3]) < cut_at * 255) continue;
                nearest = depth;
                const float light = mixed([](const Corner& corner) { return corner.light; });
                u8* point = &_image.bytes[(size_t(y) * size_t(_image.width) + size_t(x)) * 4];
                for (int i = 0; i < 3; ++i) point[i] = u8(float(texel[i]) * light);
                point[3] = 255;
            }
    }

    // What is transparent takes the tree's own colour, or its edges would turn black from afar.
    Image finished() {
        Vec3 sum = {};
        float count = 0;
        for (size_t i = 0; i < _image.bytes.size(); i += 4)
            if (_image.bytes[i + 3]) sum += Vec3(_image.bytes[i], _image.bytes[i + 1], _image.bytes[i + 2]), ++count;
        // Only the colour is filled in; alpha stays 0. If nothing was painted there is no mean to
        // take, and the loop is skipped.
        for (size_t i = 0; i < _image.bytes.size() && count > 0; i += 4)
            if (!_image.bytes[i + 3])
                for (int part = 0; part < 3; ++part) _image.bytes[i + size_t(part)] = u8(sum[part] / count);
        return std::move(_image);
    }

private:
    static const u8* texel_at(const Image& look, Vec2 uv) {
        // fract repeats the picture for coordinates outside 0 to 1, as bark needs. The minimum
        // catches a product that rounds up to the full width or height.
        const glm::ivec2 at = glm::min(
            glm::ivec2(glm::fract(uv) * Vec2(look.width, look.height)),
            glm::ivec2(look.width, look.height) - 1
        );
        return &look.bytes[(size_t(at.y) * size_t(look.width) + size_t(at.x)) * 4];
    }

    // _scale and _depth are computed from _image, and _image from _seen. Members are initialised
    // in the order of their declaration, so this order has to stay.
    const Box _seen;
    Image _image;
    const Vec2 _scale;  // points per centimetre
    std::vector<float> _depth;
};

// Built like a single leaf: four corners on one middle, with their offsets in uv2. A box of 600 by
// 900 gives offsets of 300 to either side and 450 up and down.
Surface card_around(const Box& seen) {
    Surface card;
    const Vec2 half = Vec2(seen.size()) / 2.0f;
    for (const Vec2& corner : {Vec2(0, 1), Vec2(1, 1), Vec2(1, 0), Vec2(0, 0)}) {
        card.positions.push_back({0, seen.centre().y, 0});
        card.normals.push_back(UP);
        card.uv.push_back(corner);
        card.uv2.push_back(half * Vec2(corner.x * 2 - 1, 1 - corner.y * 2));
    }
    card.indices = {0, 1, 2, 0, 2, 3};
    return card;
}

}  // namespace

TreeFromAfar tree_from_afar(const std::vector<PaintedPart>& parts) {
    // The sides cover half a turn, not a whole one; four of them would be 45 degrees apart.
    const auto turn_to = [](int side) { return turn_y(-std::numbers::pi_v<float> * float(side) / TREE_SIDES); };
    Box seen;
    for (int side = 0; side < TREE_SIDES; ++side)
        for (const PaintedPart& part : parts)
            each_triangle(part.surface, turn_to(side), [&](const auto& corners) {
                for (const Corner& corner : corners) seen.add(corner.at);
            });
    // The card turns around the trunk, which is at 0.
    seen.high.x = std::max(seen.high.x, -seen.low.x), seen.low.x = -seen.high.x;

    constexpr int SIDE = 64;  // about as fine as it will be seen
    std::vector<Image> looks;
    // looks keeps the order of parts, with an empty image where a part has no picture. Such a part
    // is left unpainted but has still counted for the box.
    for (const PaintedPart& part : parts)
        looks.push_back(
            part.look.empty() ? Image() : part.look.as(Pixels::rgba8).resized(SIDE, SIDE, Resize::bilinear)
        );
    Image all;
    for (int side = 0; side < TREE_SIDES; ++side) {
        Painter painter(seen);
        for (size_t i = 0; i < parts.size(); ++i)
            if (!looks[i].empty())
                each_triangle(parts[i].surface, turn_to(side), [&](const auto& corners) {
                    painter.paint(corners, looks[i], parts[i].cut_at);
                });
        const Image one = painter.finished();
        // The width of a side is known only once the first is finished, so the wide picture is
        // created here.
        if (all.empty()) all = Image(TREE_SIDES * one.width, one.height);
        all.put(one, side * one.width, 0);
    }
    return {std::move(all), card_around(seen)};
}
