#include "src/World/Ground/mountain_strokes.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <random>
#include <utility>

namespace mountain_strokes {

namespace {

constexpr int SIDE = 512;  // pixels

struct Chance {
    std::minstd_rand source;
    float operator()(float from, float to) {
        return from + (to - from) * float(source() - source.min()) / float(source.max() - source.min());
    }
};

// ---- Woods ----

struct Tree {
    Vec2 foot;  // metres, counted upwards
    float tall, wide, tone;
    bool round;  // or a fir

    float half_width(float up) const {  // up: a part of its height
        if (round) return wide * std::sqrt(std::max(0.0f, 1 - std::pow(2 * up - 1, 2.0f)));
        return wide * std::pow(1 - up, 0.8f) * (1.1f - 0.4f * layer(up));
    }
    float layer(float up) const { return glm::fract(up * 5); }  // of its boughs: 0 at their ends, 1 below the next
    float light(float aside, float up) const {                  // aside: from -1 to 1
        const float shaded = round ? 0.0f : 0.35f * glm::smoothstep(0.55f, 1.0f, layer(up));
        return tone * (0.08f + 0.8f * std::sqrt(up) - 0.16f * aside - shaded);
    }
};

// Whoever stands lower on the slope stands before the others.
void paint_tree(const Tree& tree, std::vector<float>& light, std::vector<float>& above_foot) {
    constexpr float METRES = WIDE / SIDE;
    const int reach = int(tree.wide * 1.1f / METRES) + 1;
    const glm::ivec2 foot = tree.foot / METRES;
    for (int y = 0; y < int(tree.tall / METRES); ++y)
        for (int x = -reach; x <= reach; ++x) {
            const float height = float(y) * METRES, up = height / tree.tall;
            const float aside = float(x) * METRES / std::max(tree.half_width(up), 0.01f);
            const size_t pixel = size_t((foot.y + y) % SIDE * SIDE + (foot.x + x + SIDE) % SIDE);
            if (std::abs(aside) > 1 || height < above_foot[pixel]) continue;
            above_foot[pixel] = height;
            light[pixel] = tree.light(aside, up);
        }
}

void paint_wood(std::vector<float>& light, std::vector<float>& above_foot) {
    constexpr int ROWS = 34, IN_ROW = 42;
    Chance chance = {};
    for (int row = 0; row < ROWS; ++row)
        for (int i = 0; i < IN_ROW; ++i) {
            const Vec2 place = {float(i) + chance(0, 1), float(row) + chance(0, 1)};
            const bool round = chance(0, 1) < 0.18f;
            const float tall = round ? chance(7, 9) : chance(8, TALLEST);
            paint_tree(
                {.foot = place / Vec2(IN_ROW, ROWS) * (WIDE - 0.01f),
                 .tall = tall,
                 .wide = round ? chance(2.8f, 3.8f) : tall * chance(0.17f, 0.24f),
                 .tone = chance(0.7f, 1.1f) * (round ? 1.12f : 1),
                 .round = round},
                light,
                above_foot
            );
        }
}

// ---- Cliffs ----

// Planes with straight edges between them, so many across and up the picture.
class Planes {
public:
    Planes(glm::ivec2 count, u32 seed) : _count(count) {
        Chance chance = {std::minstd_rand(seed)};
        std::vector<Plane> planes;
        for (int i = 0; i < count.x * count.y; ++i)
            planes.push_back({{chance(0, 1), chance(0, 1)}, chance(-1, 1), chance(-1, 1)});
        for (int y = -1; y <= count.y; ++y)  // with those beyond each side
            for (int x = -1; x <= count.x; ++x) {
                const glm::ivec2 known = (glm::ivec2(x, y) + count) % count;
                _planes.push_back(planes[size_t(known.y * count.x + known.x)]);
                _planes.back().middle += Vec2(x, y);
            }
    }
    struct Plane {
        Vec2 middle;
        float turned, tone;
    };
    struct Seen {
        const Plane &plane, &beside;
        float to_edge;  // as a part of a plane
    };
    Seen at(Vec2 place) const {  // from 0 to 1 in the picture, which repeats
        place = glm::fract(place) * Vec2(_count);
        const Plane* around = &_planes[size_t(int(place.y) * (_count.x + 2) + int(place.x))];
        const Plane *own = around, *beside = around;
        float nearest = 9, next = 9;
        for (int i = 0; i < 9; ++i) {
            const Plane& plane = around[i / 3 * (_count.x + 2) + i % 3];
            const Vec2 way = plane.middle - place;
            const float far = glm::dot(way, way);
            if (far < nearest) next = std::exchange(nearest, far), beside = std::exchange(own, &plane);
            else if (far < next) next = far, beside = &plane;
        }
        return {*own, *beside, std::sqrt(next) - std::sqrt(nearest)};
    }

private:
    glm::ivec2 _count;
    std::vector<Plane> _planes;
};

// Large planes are split into smaller ones; between them run cracks, and ledges catch the light.
Vec2 cliff(Vec2 place, const Planes& large, const Planes& small) {
    const Vec2 slanted = place + Vec2(place.y, 0);  // once around the picture, so that it still repeats
    const Planes::Seen whole = large.at(slanted), part = small.at(slanted);
    const float crack = glm::smoothstep(0.10f, 0.02f, whole.to_edge) +
                        0.4f * glm::smoothstep(0.12f, 0.03f, part.to_edge);
    const float layer = glm::fract(place.y * 16 + whole.plane.tone * 3 + 0.5f * part.plane.tone);
    const float ledge = (glm::smoothstep(0.80f, 0.95f, layer) - glm::smoothstep(0.25f, 0.0f, layer)) *
                        glm::smoothstep(-0.1f, 0.4f, part.plane.turned);
    const float tone = 0.5f + 0.08f * whole.plane.tone + 0.07f * part.plane.tone - 0.2f * crack + 0.1f * ledge;
    return {tone, 0.5f + 0.3f * whole.plane.turned + 0.2f * part.plane.turned};
}

// One that lies so near that many planes would look like crumpled paper: it has few, and these are calm. Where two meet
// at an angle runs a crack, with pieces broken off beside it; and there is a ledge here and there.
Vec2 near_cliff(Vec2 place, const Planes& large, const Planes& small) {
    const Vec2 slanted = place + Vec2(place.y, 0);
    const Planes::Seen whole = large.at(slanted), part = small.at(slanted);
    const float angle = whole.plane.turned - whole.beside.turned;
    const float crack = glm::smoothstep(0.10f, 0.02f, whole.to_edge) * glm::smoothstep(0.3f, 0.9f, std::abs(angle));
    const float broken = glm::smoothstep(0.5f, 0.2f, whole.to_edge) * glm::smoothstep(0.0f, 0.2f, part.plane.tone);
    const float layer = glm::fract(place.y * 9 + whole.plane.tone * 3);
    const float ledge = (glm::smoothstep(0.82f, 0.95f, layer) - glm::smoothstep(0.3f, 0.0f, layer)) *
                        glm::smoothstep(0.3f, 0.5f, part.plane.turned) * glm::smoothstep(0.0f, 0.25f, part.to_edge);
    const float tone = 0.5f + 0.05f * whole.plane.tone + 0.07f * broken * part.plane.turned - 0.16f * crack +
                       0.1f * ledge;
    return {tone, 0.5f + 0.3f * whole.plane.turned + 0.2f * broken * part.plane.turned};
}

}  // namespace

Image picture(bool near) {
    constexpr size_t PIXELS = size_t(SIDE) * SIDE;
    std::vector<float> light(PIXELS, 0.1f), above_foot(PIXELS, 0.0f);
    paint_wood(light, above_foot);
    const Planes large(near ? glm::ivec2(5, 3) : glm::ivec2(6, 4), 3), small({18, 11}, 8);
    const auto rock_at = near ? near_cliff : cliff;
    Image image(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const size_t pixel = size_t(y * SIDE + x);
            const Vec2 rock = rock_at(Vec2(x, y) / float(SIDE), large, small);
            image.set_color(x, y, {light[pixel], above_foot[pixel] / TALLEST, rock.x, rock.y});
        }
    return image;
}

}  // namespace mountain_strokes
