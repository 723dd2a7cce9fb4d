#include "practice/maker/surfaces.h"

#include <glm/common.hpp>
#include <glm/exponential.hpp>
#include <glm/geometric.hpp>

#include "engine/data/image_files.h"
#include "engine/text/fill.h"
#include "practice/maker/grid.h"
#include "practice/maker/noise.h"

namespace practice {

namespace {

constexpr int FRAMES = 30;
constexpr int SIDE = 128;
constexpr int PERIOD = 4;  // a picture is so many waves wide

Image picture(int width, int height, const std::vector<Vec3>& pixels) {
    Image image(width, height, Pixels::rgb8);
    for (int i = 0; i < int(pixels.size()); ++i) {
        const Vec3 color = glm::clamp(pixels[size_t(i)], 0.0f, 1.0f);
        image.set_color(i % width, i / width, {color.r, color.g, color.b});
    }
    return image;
}

// Light gathers in a net of lines, which moves and comes back. `turn` goes from 0 to 1.
float net(Vec2 at, float turn) {
    const float coarse = noise(at, 1, PERIOD, turn) + 0.5f * noise(at * 2.0f, 2, PERIOD * 2, -turn);
    const float fine = noise(at * 2.0f, 3, PERIOD * 2, turn) + 0.5f * noise(at * 4.0f, 4, PERIOD * 4, turn);
    const auto line = [](float value) { return std::pow(1 - std::min(std::abs(value), 1.0f), 6.0f); };
    return 0.65f * line(coarse) + 0.35f * line(fine);
}

Vec3 water(float light) { return glm::mix(Vec3(0.16f, 0.36f, 0.42f), Vec3(0.66f, 0.84f, 0.84f), light * 0.6f); }
Vec3 lava(float light) { return glm::mix(Vec3(0.16f, 0.05f, 0.03f), Vec3(1.0f, 0.62f, 0.16f), light); }

struct Mood {
    std::string_view name;
    Vec3 tint = Vec3(1);
    float contrast = 1;
    float colorful = 1;
    Vec3 darkest = Vec3(0);  // instead of black
    float depth = 1;         // below 1 dark colours come closer to the bright ones
};
constexpr Mood MOODS[] = {
    {"default"},
    {"citta", {1.02f, 1.0f, 0.97f}, 1.03f, 1.05f},
    {"dungeon", {0.97f, 0.98f, 1.05f}, 1.12f, 1.2f, {0.005f, 0.01f, 0.025f}, 0.88f},
    {"deserto", {1.06f, 1.0f, 0.9f}, 1.02f, 1.0f},
    {"neve", {0.96f, 1.0f, 1.06f}, 1.0f, 0.85f},
    {"foresta", {0.97f, 1.03f, 0.95f}, 1.03f, 1.05f},
    {"lava", {1.1f, 0.96f, 0.88f}, 1.08f, 1.05f},
    {"notte", {0.9f, 0.97f, 1.08f}, 1, 1, {0.02f, 0.035f, 0.075f}, 0.85f},
};

}  // namespace

void put_water_frames(const ContentFolder& content) {
    for (int frame = 0; frame < FRAMES; ++frame) {
        const float turn = 0.5f * float(frame) / FRAMES;  // half a turn exchanges high and low: the lines are the same
        const std::vector<float> light = grid({SIDE, SIDE}, [&](Vec2 pixel) {
            return net(pixel * float(PERIOD) / float(SIDE), turn);
        });
        const auto put = [&](std::string_view name, Vec3 (*color)(float)) {
            std::vector<Vec3> pixels;
            std::ranges::transform(light, std::back_inserter(pixels), color);
            const std::string path = fill_text("Assets/Textures/Acqua/%s/%02d.png", name, frame + 1);
            content.put(path, encode_png(picture(SIDE, SIDE, pixels)));
        };
        put("water", water);
        put("lava", lava);
    }
}

// For each red, green and blue the colour that is shown instead. Slices of equal blue lie side by side.
void put_color_tables(const ContentFolder& content) {
    constexpr int STEPS = 16;
    for (const Mood& mood : MOODS) {
        const std::vector<Vec3> pixels = grid({STEPS * STEPS, STEPS}, [&](Vec2 pixel) {
            const int x = int(pixel.x);
            const Vec3 color = Vec3(x % STEPS, pixel.y, x / STEPS) / float(STEPS - 1);
            const float grey = glm::dot(color, Vec3(0.3f, 0.59f, 0.11f));
            const Vec3 toned = ((glm::mix(Vec3(grey), color, mood.colorful) - 0.5f) * mood.contrast + 0.5f) * mood.tint;
            return mood.darkest + (1.0f - mood.darkest) * glm::pow(glm::max(toned, 0.0f), Vec3(mood.depth));
        });
        const std::string path = fill_text("Assets/Textures/LUT/lut_%s.png", mood.name);
        content.put(path, encode_png(picture(STEPS * STEPS, STEPS, pixels)));
    }
}

}  // namespace practice
