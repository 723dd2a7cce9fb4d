/*
 * Paints a small picture of the ground from its tiles and heights. First each pixel gets the mean
 * colour and zone of its tiles, all of them before any is drawn, because the zones are then
 * blended with their neighbours'. A second round shades the colours by the heightmap and writes
 * the zone into alpha.
 */
#include "src/World/Ground/ground_from_afar.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace {

constexpr int TILES = 2;  // in a pixel, each way
// Zone 2 on the scale of alpha, where quotas are divided by the number of zones as well.
constexpr float ROCK = 2.0f / GROUND_ZONES;

}  // namespace

Color mean_color(const Image& picture) {
    constexpr int SAMPLES = 32;  // each way
    Vec3 sum = {};
    // Takes 32 by 32 points spread evenly, whatever the size; a smaller picture has some pixels
    // counted more than once.
    for (int i = 0; i < SAMPLES * SAMPLES; ++i) {
        const Color color = picture.color(
            i % SAMPLES * picture.width / SAMPLES,
            i / SAMPLES * picture.height / SAMPLES
        );
        sum += Vec3(color.r, color.g, color.b);
    }
    sum /= float(SAMPLES * SAMPLES);
    return {sum.r, sum.g, sum.b};
}

Image ground_from_afar(const TerrainData& ground, const std::vector<Color>& layers) {
    const Image& tiles = ground.tile_img;
    Image picture(std::max(tiles.width / TILES, 1), std::max(tiles.height / TILES, 1), Pixels::rgba8);
    std::vector<float> zones;
    for (const Json& layer : ground.meta["layer"].items()) zones.push_back(layer.get("quota", 0.0f) / GROUND_ZONES);
    // One zone for each colour, so that the same index fits both lists: those without an entry get
    // 0, and surplus ones are cut off.
    zones.resize(layers.size());
    std::vector<Vec4> pixels;
    pixels.reserve(size_t(picture.width) * size_t(picture.height));
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            Vec4 sum = {};
            for (int i = 0; i < TILES * TILES; ++i) {
                const int column = std::min(x * TILES + i % TILES, tiles.width - 1);
                const int row = std::min(y * TILES + i / TILES, tiles.height - 1);
                const int tile = tiles.bytes[size_t(row) * size_t(tiles.width) + size_t(column)];
                // Tiles count from 1. With four layers, 0 and 1 give the first and anything above
                // 4 the last. At least one colour is needed, or the clamp has no valid range.
                const size_t layer = size_t(std::clamp(tile - 1, 0, int(layers.size()) - 1));
                sum += Vec4(layers[layer].r, layers[layer].g, layers[layer].b, zones[layer]);
            }
            pixels.push_back(sum / float(TILES * TILES));
        }
    const auto pixel = [&](int x, int y) {
        x = std::clamp(x, 0, picture.width - 1), y = std::clamp(y, 0, picture.height - 1);
        return pixels[size_t(y) * size_t(picture.width) + size_t(x)];
    };
    const auto zone = [&](int x, int y) {  // with its neighbours', so that borders show no steps
        float sum = 0;
        for (int i = 0; i < 9; ++i) sum += pixel(x + i % 3 - 1, y + i / 3 - 1).a;
        return sum / 9;
    };

    const Image& points = ground.heightmap_img;
    const std::span<const f32> heights = points.numbers();
    const auto height = [&](int x, int y) {
        x = std::clamp(x, 0, points.width - 1), y = std::clamp(y, 0, points.height - 1);
        return heights[size_t(y) * size_t(points.width) + size_t(x)];
    };
    // How far a point lies above those around it.
    const auto bulge = [&](int x, int y, int reach) {
        return height(x, y) -
               (height(x - reach, y) + height(x + reach, y) + height(x, y - reach) + height(x, y + reach)) / 4;
    };
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const int column = x * points.width / picture.width, row = y * points.height / picture.height;
            // Bumps of two sizes: folds close by weigh more than the wider shape of the land.
            // Above zero is a ridge, below it a gully.
            const float relief = 0.07f * bulge(column, row, 2) + 0.03f * bulge(column, row, 7);
            // The steepness: the difference in height across four points each way, over the length
            // between them.
            const float rise = glm::length(Vec2(
                                   height(column + 2, row) - height(column - 2, row),
                                   height(column, row + 2) - height(column, row - 2)
                               )) /
                               (4 * ground.cell());
            // Slopes darken by up to 0.4, gullies by up to 0.3, and ridges lighten by up to 0.2. A
            // rise of 0.9 gives 0.2, and a relief of 0.1 brings that down to 0.1.
            const float dark = glm::smoothstep(0.4f, 1.4f, rise) * 0.4f - glm::clamp(relief, -0.3f, 0.2f);
            // Red changes most and blue least, so shade turns bluish and light warmer. Even the
            // darkest, 0.7, leaves every channel above zero.
            const Vec3 color = Vec3(pixel(x, y)) * (1.0f - dark * Vec3(1.05f, 1.0f, 0.92f));
            const float bare = ROCK * glm::smoothstep(1.7f, 2.5f, rise);  // nothing grows where it is steep
            // The larger one wins, so steep woods turn from 1/3 to 2/3 while peaks keep their 1.
            picture.set_color(x, y, {color.r, color.g, color.b, std::max(zone(x, y), bare)});
        }
    return picture;
}
