/*
 * Draws the world and the interface into a texture, reads the pixels back and compares them with a
 * stored PNG. Each picture is written to the build folder before the comparison, so a failed test
 * leaves something to look at. The comparison forgives small differences in two ways: a pixel
 * counts only beyond a certain distance in colour, and a small part of the pixels may count.
 */
#include "tests/kit/picture_test.h"

#include <epoxy/gl.h>

#include <filesystem>
#include <fstream>

#include "engine/data/image_files.h"
#include "engine/files/read_file.h"
#include "engine/render/capture.h"
#include "engine/render/scene.h"
#include "tests/kit/test_window.h"

namespace {

// Letters and edges may come out a little different with another driver or font version.
double part_that_differs(const Image& a, const Image& b) {
    constexpr int SEEN = 24;
    // Pictures of different sizes differ entirely, and the loop below relies on equal ones.
    if (a.width != b.width || a.height != b.height) return 1;
    size_t differing = 0;
    for (size_t pixel = 0; pixel < a.bytes.size(); pixel += 4) {
        int most = 0;
        // The greatest difference in red, green or blue decides, so a pixel counts once at most;
        // alpha, the fourth byte, is left out.
        for (size_t i = pixel; i < pixel + 3; ++i) most = std::max(most, std::abs(a.bytes[i] - b.bytes[i]));
        differing += most > SEEN;
    }
    return double(differing) / (double(a.width) * a.height);
}

Image stored_picture(const std::string& path) {
    // A file that can't be read becomes empty bytes, which never reach the decoder.
    const Bytes bytes = read_file(path).value_or(Bytes());
    return bytes.empty() ? Image() : decode_image(bytes).as(Pixels::rgba8);
}

}  // namespace

PictureTest::PictureTest() { open_test_window(); }

Image drawn_screen(float scale, Color background) {
    screen.pixels_per_unit = scale;
    draw_views();
    // Units become pixels, with fractions cut off: 1280 units at a scale of 1.5 are 1920 pixels.
    const int width = int(screen.size.x * scale), height = int(screen.size.y * scale);
    draw_views();
    const Texture target(width, height, Texture::Format::rgba8);
    u32 frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.id(), 0);
    glViewport(0, 0, width, height);
    glClearColor(background.r, background.g, background.b, 1);
    // The world and then the interface are drawn over this, so the background shows where neither
    // covers it.
    glClear(GL_COLOR_BUFFER_BIT);
    main_view.size = screen.size;
    main_view.pixels_per_unit = scale;
    std::unique_ptr<SceneTarget> world;
    draw_world(nullptr, world, frame, {width, height});
    screen.lay_out();
    screen.draw();
    // Must come while the framebuffer is still bound and its texture alive.
    const Image image = captured(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &frame);
    return image;
}

// The colons are needed: the member's name hides the free function, and the call would look only
// among members.
void PictureTest::expect_picture(const std::string& name, float scale) { ::expect_picture(name, draw(scale)); }

void keep_picture(const std::string& name, const Image& image) {
    std::filesystem::create_directories("build/pictures");
    const Bytes png = encode_png(image);
    std::ofstream("build/pictures/" + name + ".png", std::ios::binary) << as_text(png);
}

void expect_picture(const std::string& name, const Image& image) {
    keep_picture(name, image);
    // Of 320 x 240 pixels, 153 may differ; 154 are too many.
    constexpr double TOLERANCE = 0.002;
    EXPECT_LE(part_that_differs(image, stored_picture("tests/pictures/" + name + ".png")), TOLERANCE)
        << "see build/pictures/" << name << ".png";
}
