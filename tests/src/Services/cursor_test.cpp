// The mouse pointer, and the ring of a click.
#include "engine/data/image_files.h"
#include "src/Services/cursor_manager.h"
#include "tests/kit/content_test.h"

namespace {

// Every picture handed to the platform lands in shown together with its tip, so a call that
// changes nothing leaves no entry there.
class CursorTest : public ContentTest {
protected:
    CursorTest() {
        platform.set_pointer = [this](const Image& picture, Vec2 tip) { shown.push_back({picture, tip}); };
    }
    CursorManager& start(int width, int height) {
        Image sheet(width, height);
        // Each 32 pixel square gets its own colour, red for column / 8 and green for the row, so
        // one pixel of a cut picture tells which square it came from.
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < height; ++y) sheet.set_color(x, y, {float(x / 32) / 8, float(y / 32), 0});
        put("Assets/Textures/UI/cursor.png", as_text(encode_png(sheet)));
        return root.add<CursorManager>();
    }
    struct Pointer {
        Image picture;
        Vec2 tip;
    };
    std::vector<Pointer> shown;
};

TEST_F(CursorTest, ShowsWhatLiesUnderIt) {
    CursorManager& cursor = start(256, 64);
    EXPECT_TRUE(logged("15 cursori"));
    cursor.reset_cursor();  // it is shown already
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0].picture.color(0, 0).r, 0);
    cursor.set_cursor_for_entity_type(1);
    // Type 7 falls back to the default picture, which is sent to the platform again because type 1
    // had replaced it.
    cursor.set_cursor_for_entity_type(7);
    cursor.set_cursor(CursorType::VSIZE);
    ASSERT_EQ(shown.size(), 4u);
    EXPECT_NEAR(shown[1].picture.color(5, 5).r, 0.125, 0.01);
    EXPECT_EQ(shown[2].picture, shown[0].picture);
    EXPECT_EQ(shown[3].tip, Vec2(16, 16));
}

TEST_F(CursorTest, WhatTheSheetLacksIsTheSystemsArrow) {
    // One pixel too narrow: 234 + 22 = 256 passes 255, so cursor 14 is dropped, and 13 of the 15
    // remain.
    CursorManager& cursor = start(255, 64);
    EXPECT_TRUE(logged("13 cursori"));
    EXPECT_TRUE(logged("Rect cursore 14 fuori dai bounds (sheet: 255x64, rect: (234, 42, 22, 22))"));
    cursor.set_cursor_fishing();
    EXPECT_TRUE(shown.back().picture.empty());
}

TEST_F(CursorTest, RingsOfClicksOverlapAndGo) {
    CursorManager& cursor = root.add<CursorManager>();
    EXPECT_TRUE(logged("cursor.png non trovato"));
    cursor.spawn_click_feedback({200, 100});
    frame(0.1);
    cursor.spawn_click_feedback({210, 100});
    Layer& layer = *cursor.child<Layer>();
    frame(0.1);
    ASSERT_EQ(layer.children().size(), 2u);
    // The ring is placed 50 up and to the left of its click, and it must not catch the mouse.
    EXPECT_EQ(layer.children<Control>()[0]->on_screen(), Vec2(150, 50));
    EXPECT_FALSE(screen.hit({200, 100}));
    // The first ring is now 0.35 old and gone, the second 0.25 and still there until the next
    // frame.
    frame(0.15);
    EXPECT_EQ(layer.children().size(), 1u);
    frame(0.15);
    EXPECT_EQ(layer.children().size(), 0u);
}

}  // namespace
