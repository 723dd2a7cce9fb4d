// The controls as the player sees them.
#include "engine/ui/controls.h"

#include "tests/kit/picture_test.h"

namespace {

class ControlsTest : public PictureTest {};

TEST_F(ControlsTest, ButtonsShowTheirState) {
    screen.size = {470, 260};
    // These are filled while the tree below is built, so they can be used only after it.
    Ref<Button> hovered, held, focused;
    const auto slot = [](int) { return button{.min_size = {34, 34}}; };
    layer.add(panel{.place = centred}(column{.gap = 10}(
        label{.text = "Guild storage", .font_size = 18, .color = {0.97f, 0.87f, 0.6f}, .align = Align::centre},
        row{.gap = 8}(
            button{.min_size = {80, 0}, .text = "Normal"},
            hovered = button{.min_size = {80, 0}, .text = "Hover"},
            held = button{.min_size = {80, 0}, .text = "Held"},
            button{.min_size = {80, 0}, .text = "Off", .disabled = true}
        ),
        row{.gap = 8}(
            focused = button{.share = 1, .text = "Focus"},
            button{.share = 1, .text = "Down", .down = true},
            button{.share = 2, .tint = {1.6f, 1.2f, 1, 1}, .text = "Brighter"}
        ),
        grid{.columns = 10, .gap = 2}(each(20, slot)),
        row{.gap = 8}(label{.text = "Treasure"}, label{.text = "1.284.500", .color = {0.97f, 0.87f, 0.6f}})
    )));
    // Places on the screen are known only after the controls have been laid out, so one drawing
    // comes before the first on_screen.
    draw();
    screen.focus = focused;
    move(hovered->on_screen({5, 5}));
    expect_picture("controls");

    press(held->on_screen({5, 5}));
    expect_picture("controls_held", 1.5f);
}

TEST_F(ControlsTest, TurnedAndScaledControlsAreHitWhereTheyAreSeen) {
    Button& arrow = layer.add(button{.place = top_left({100, 100}), .min_size = {100, 20}});
    frame();
    // The button reaches from (100, 100) to (200, 120), so this point is near its right end.
    EXPECT_TRUE(screen.hit({195, 110}) == &arrow);
    arrow.pivot = {0.5f, 0.5f};
    // Turned around its middle, (150, 110), it now covers 140 to 160 across and 60 to 160 down.
    arrow.angle = 1.5708f;  // now it stands upright
    EXPECT_TRUE(screen.hit({150, 65}) == &arrow);
    EXPECT_FALSE(screen.hit({195, 110}));
    // At half the size 145 to 155 and 85 to 135 remain, so 65 is now outside and 90 inside.
    arrow.scale = 0.5f;
    EXPECT_FALSE(screen.hit({150, 65}));
    EXPECT_TRUE(screen.hit({150, 90}) == &arrow);
}

TEST_F(ControlsTest, LayerCoversTheScreenWhereverItStands) {
    Control& window = layer.add(control{.place = top_left({100, 100}), .min_size = {50, 50}});
    Button& menu = window.add<Layer>(5).add(button{.place = top_left({10, 10}), .min_size = {40, 20}});
    frame();
    EXPECT_TRUE(screen.hit({15, 15}) == &menu);
    // If the layer began at the corner of its window, the menu would cover this point, as it would
    // then reach from (110, 110) to (150, 130).
    EXPECT_TRUE(screen.hit({115, 115}) == &window);
    const Color seen = draw().color(30, 20);
    EXPECT_NE(seen, draw().color(130, 120));
    // The layer ignores where its window stands, but not whether it is visible.
    window.visible = false;
    EXPECT_FALSE(screen.hit({15, 15}));
    EXPECT_NE(seen, draw().color(30, 20));
}

}  // namespace
