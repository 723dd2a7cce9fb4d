// What a control draws with, and that it is drawn only when it has to be.
#include "engine/ui/canvas.h"

#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/render/card.h"
#include "engine/text/fill.h"
#include "engine/ui/controls.h"
#include "tests/kit/picture_test.h"

namespace {

using Paint = std::function<void(const Canvas&)>;

// Draws what the test says, and counts how often.
class Painted : public Control {
public:
    explicit Painted(Vec2 place_offset, Vec2 wanted, Paint with)
        : Control(control{.place = top_left(place_offset), .min_size = wanted}), paint(std::move(with)) {}
    Paint paint;
    // Changed by draw, which is const, hence mutable. A test sets it back to 0 itself to count
    // anew.
    mutable int drawn = 0;

private:
    void draw(const Canvas& canvas) const override {
        ++drawn;
        // Without a paint function the control draws nothing but is still counted.
        if (paint) paint(canvas);
    }
};

class CanvasTest : public PictureTest {
protected:
    Painted& painted(Vec2 offset, Vec2 size, Paint paint = {}) { return layer.add<Painted>(offset, size, paint); }
};

constexpr Color GOLD = {0.81f, 0.65f, 0.37f};
constexpr Color RED = {0.79f, 0.22f, 0.17f};
constexpr Color BLUE = {0.23f, 0.44f, 0.82f};

Image checks() {
    Image image(16, 16);
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x) image.set_color(x, y, (x / 4 + y / 4) % 2 ? GOLD : Color{0.2f, 0.3f, 0.5f});
    // The red edge marks the top row and the left column, so that a picture which is mirrored,
    // turned or cut off at the wrong side cannot pass for the right one.
    for (int i = 0; i < 16; ++i) image.set_color(i, 0, RED), image.set_color(0, i, RED);
    return image;
}

void paint_shapes(const Canvas& canvas) {
    canvas.box({{10, 10}, {100, 40}}, theme.panel);
    canvas.box({{130, 10}, {100, 40}}, {.fill = BLUE, .radius = 20});
    canvas.gradient({{250, 10}, {100, 40}}, RED, {0.2f, 0, 0});
    canvas.line({370, 10}, {470, 50}, GOLD);
    canvas.line({370, 50}, {470, 50}, GOLD, 2);
    canvas.line({370, 10}, {370, 50}, GOLD);
    canvas.disc({510, 30}, 20, GOLD);
    canvas.arc({570, 30}, 18, -1.57f, 2.5f, GOLD, 4);
    canvas.polygon(std::vector<Vec2>{{620, 10}, {650, 20}, {645, 50}, {610, 45}}, RED);
    canvas.triangles(std::vector<Canvas::Point>{{{670, 50}, RED}, {{690, 10}, GOLD}, {{710, 50}, BLUE}});
}

void paint_pictures(const Canvas& canvas) {
    const Picture picture(checks());
    canvas.picture({{10, 70}, {64, 64}}, picture);
    canvas.picture({{90, 70}, {64, 64}}, picture, {.sharp = true});
    canvas.picture({{170, 70}, {100, 64}}, picture, {.fit = Fit::keep});
    canvas.picture({{290, 70}, {100, 64}}, picture, {.fit = Fit::cover});
    canvas.picture({{410, 70}, {100, 64}}, picture, {.fit = Fit::tile, .tint = {2, 2, 2, 1}});
    canvas.picture({{530, 70}, {64, 64}}, picture.part({{4, 4}, {8, 8}}), {.sharp = true});
    canvas.box({{610, 70}, {100, 64}}, {.picture = picture, .kept = 4, .tiled = true});
    canvas.picture({{400, 200}, {48, 48}}, picture, {.turn = 0.7f});
    // The two rectangles overlap from 30 to 60 across and from 150 to 170 down. All of that lies
    // within the disc, so if either of them were ignored, more of the disc would show.
    canvas.clipped({{10, 150}, {50, 30}}).clipped({{30, 140}, {50, 30}}).disc({40, 165}, 30, GOLD);
    canvas.clipped_to_circle({120, 180}, 28).picture({{80, 150}, {80, 64}}, picture, {.sharp = true});
    // The point to turn around is the middle of the picture, 176 + 24 and 156 + 24, so it turns
    // and grows in its place.
    canvas.turned({200, 180}, 1.2f, 0.4f).picture({{176, 156}, {48, 48}}, picture);
    canvas.turned({270, 180}, 1, 0.4f).box({{240, 160}, {60, 40}}, theme.button.hover.box);
    canvas.tinted({1, 1, 1, 0.4f}).box({{320, 160}, {60, 40}}, theme.button.hover.box);
}

TEST_F(CanvasTest, ShapesAndPicturesAtEveryScale) {
    screen.size = {760, 260};
    painted({}, screen.size, [](const Canvas& canvas) {
        paint_shapes(canvas);
        paint_pictures(canvas);
        const Text text({{.text = "Gümüş kılıç · Żółta łódź · ★ درع الفارس"}}, {.size = 16});
        canvas.text({400, 160}, text, {.color = GOLD, .outline = 2});
        canvas.turned({460, 190}, 1, 0.1f).text({460, 190}, text);
    });
    // The same calls are compared at half and at double scale, which shows lines, edges and
    // letters that were meant for one scale only.
    expect_picture("canvas_small", 0.5f);
    expect_picture("canvas_large", 2);
}

// As a 3D view leaves it: the lowest row first.
std::shared_ptr<const Texture> drawn_view() {
    // Row 0 is the first in memory and holds the bottom colour. A picture made from this texture
    // has to be turned over to stand upright, unlike one made from an image.
    const Color top = BLUE, bottom = GOLD;
    Image rows(1, 2);
    rows.set_color(0, 0, bottom);
    rows.set_color(0, 1, top);
    return std::make_shared<Texture>(1, 2, Texture::Format::rgba8, rows.bytes);
}

// Colours come back from the picture in steps of 1/255, about 0.004, so two steps of rounding are
// allowed. Alpha is not compared.
bool alike(Color a, Color b) {
    return std::abs(a.r - b.r) < 0.01f && std::abs(a.g - b.g) < 0.01f && std::abs(a.b - b.b) < 0.01f;
}

TEST_F(CanvasTest, ViewsStandUprightAndShadersGetTheirParameters) {
    screen.size = {120, 100};
    const Picture view(drawn_view());
    painted({}, screen.size, [&](const Canvas& canvas) {
        canvas.picture({{0, 0}, {20, 20}}, view, {.sharp = true});
        canvas.shader({{20, 0}, {100, 100}}, {"click_ring", {{"progress", 0.5f}, {"ring_color", RED}}});
    });
    const Image image = draw();
    // The two rows are stretched to 20 pixels, 10 for each, so 2 lies in the upper one and 17 in
    // the lower one.
    EXPECT_TRUE(alike(image.color(10, 2), BLUE));
    EXPECT_TRUE(alike(image.color(10, 17), GOLD));
    // The middle of the square from (20, 0) to (120, 100) stays empty, as the shader draws a ring
    // and no disc.
    EXPECT_TRUE(alike(image.color(70, 50), background));
    const Color on_ring = {(RED.r + background.r) / 2, (RED.g + background.g) / 2, (RED.b + background.b) / 2};
    EXPECT_TRUE(alike(image.color(70, 20), on_ring));  // half faded, 30 pixels from the middle
}

TEST_F(CanvasTest, MissingPictureIsLoggedOnceAndShowsNothing) {
    screen.size = {20, 20};
    painted({}, {20, 20}, [](const Canvas& canvas) {
        canvas.picture({{}, {20, 20}}, "Assets/none.png");
        canvas.box({{}, {20, 20}}, {.picture = "Assets/none.png", .kept = 4});
    });
    draw();
    // A control that has not changed is not drawn again, so without this the second drawing would
    // not ask for the file and could not show whether it is logged twice.
    screen.draw_anew();
    EXPECT_TRUE(alike(draw().color(10, 10), background));
    EXPECT_EQ(std::ranges::count_if(log, [](const auto& line) { return line.find("none.png") != line.npos; }), 1);
}

// The size decides whether a file is read at once or beside the game.
TEST_F(CanvasTest, PicturesComeFromFilesSmallAndLarge) {
    // The process number keeps tests that run at the same time out of each other's folder.
    const std::string folder = std::filesystem::temp_directory_path() / ("pictures" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    Image noise(300, 200);
    u32 chance = 1;
    // Noise hardly gets smaller as a PNG, so the file stays large, and the fixed start makes it
    // the same each time. Every byte is at least 128, while the green and blue of RED lie well
    // below that, so no pixel of the noise can be taken for the red one.
    for (u8& byte : noise.bytes) byte = u8((chance = chance * 1664525 + 1013904223) >> 24) | 128;
    noise.set_color(150, 100, RED);
    const auto save = [&](const std::string& name, const Image& image) {
        std::ofstream(folder + "/" + name, std::ios::binary) << as_text(encode_png(image));
    };
    save("small.png", checks());
    save("large.png", noise);
    resources.mount(folder);

    screen.size = {320, 200};
    painted({}, screen.size, [](const Canvas& canvas) {
        // The part from (4, 4) to (8, 8) is exactly one check, so all 16 pixels have the colour
        // found at (5, 5) in the image.
        canvas.picture({{}, {16, 16}}, {"small.png", {{4, 4}, {4, 4}}});
        canvas.picture({{20, 0}, {300, 200}}, "large.png");
    });
    // The small picture has to be there in the very first drawing. The large one is checked only
    // after waiting, at x 170, which is its pixel 150 moved by 20.
    EXPECT_TRUE(alike(draw().color(8, 8), checks().color(5, 5)));
    wait_for_pictures();
    EXPECT_TRUE(alike(draw().color(170, 100), RED));

    // Of those that follow each other, only the last ones stay.
    PictureBox& slide = layer.add(picture_box{.place = top_left({200, 0})});
    i64 after_three = 0;
    for (int i = 0; i < 8; ++i) {
        const std::string name = fill_text("slide_%d.png", i);
        save(name, noise);
        slide.picture = name;
        // The first drawing asks for the file, and the second one shows it once it has been read.
        draw();
        wait_for_pictures();
        draw();
        if (i == 2) after_three = card_memory.textures;
    }
    // All slides have the same size, so if old ones are let go, eight of them take as much memory
    // as three did.
    EXPECT_EQ(card_memory.textures, after_three);
    EXPECT_TRUE(alike(draw().color(170, 100), RED));  // nor does the one go that is shown beside them
    resources.unmount(folder);
    std::filesystem::remove_all(folder);
}

TEST_F(CanvasTest, DrawsOnlyWhatHasChanged) {
    Painted& left = painted({0, 0}, {50, 50}, [](const Canvas& canvas) { canvas.disc({25, 25}, 20, RED); });
    Painted& right = painted({60, 0}, {50, 50}, [](const Canvas& canvas) { canvas.disc({25, 25}, 20, BLUE); });
    Painted& inside = right.add<Painted>(Vec2(10, 10), Vec2(20, 20), Paint());
    // Draws once, hands out the three counts and sets them back to 0, so each call tells only what
    // that one drawing did.
    const auto drawn = [&] {
        draw();
        const std::vector<int> counts = {left.drawn, right.drawn, inside.drawn};
        left.drawn = right.drawn = inside.drawn = 0;
        return counts;
    };
    using Counts = std::vector<int>;
    EXPECT_EQ(drawn(), Counts({1, 1, 1}));
    EXPECT_EQ(drawn(), Counts({0, 0, 0}));
    left.tint = RED;
    EXPECT_EQ(drawn(), Counts({1, 0, 0}));
    right.place = top_left({70, 0});
    // The child has not changed, but it moves along with its parent and is drawn with it.
    EXPECT_EQ(drawn(), Counts({0, 1, 1}));
    left.visible = false;
    // Hiding a control makes none of the others draw again.
    EXPECT_EQ(drawn(), Counts({0, 0, 0}));
    inside.tint = RED;
    left.visible = true;
    // Only the tint of the inner control was changed, yet its parent is drawn again together with
    // it.
    EXPECT_EQ(drawn(), Counts({1, 1, 1}));

    screen.focus = &inside;
    drawn();
    // Only the upper 20 pixels stay free. The focused control reaches from 10 to 30, so it has to
    // move up to be seen.
    platform.keyboard_height = screen.size.y - 20;  // a phone's, over the lower part of it
    drawn();
    EXPECT_LT(inside.on_screen().y, 10);
    // Once it has been moved, the screen must come to rest and not draw in every frame.
    EXPECT_EQ(drawn(), Counts({0, 0, 0}));
    screen.focus = nullptr;
    drawn();
    EXPECT_EQ(inside.on_screen().y, 10);
}

// What was taken over from earlier pictures must look as if it had been drawn anew.
TEST_F(CanvasTest, LooksTheSameAsDrawnAnew) {
    std::vector<Button*> buttons;
    Grid& cells = layer.add(grid{.place = top_left({5, 5}), .columns = 10});
    for (int i = 0; i < 50; ++i) buttons.push_back(&cells.add(button{.min_size = {30, 20}}));
    screen.size = {360, 130};
    u32 chance = 7;
    // The lowest bits of such a generator repeat after a few steps, so the lower 16 are dropped
    // before the remainder is taken. The fixed start means that a failing round can be repeated.
    const auto any = [&](u32 below) { return (chance = chance * 1664525 + 1013904223) / 65536 % below; };
    for (int round = 0; round < 60; ++round) {
        Button& one = *buttons[any(50)];
        switch (any(6)) {
            case 0: one.text = std::string(any(4), 'A'); break;
            case 1: one.visible = !one.visible; break;
            case 2: one.clipping = one.clipping == Clipping::none ? Clipping::circle : Clipping::none; break;
            case 3: one.move_to_end(); break;
            case 4: one.down = !one.down; break;
            case 5: one.angle = one.angle + 0.3f; break;
        }
        // This one has to come first: it builds upon the earlier pictures, which draw_anew then
        // sets aside. Changes add up from round to round, and the first difference ends the test,
        // as later rounds would only repeat it.
        const Image taken_over = draw();
        screen.draw_anew();
        ASSERT_EQ(taken_over, draw()) << "in round " << round;
    }
}

}  // namespace
