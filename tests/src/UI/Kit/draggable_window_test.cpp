// Windows as the player moves, raises and closes them.
#include "src/UI/Kit/draggable_window.h"

#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "tests/kit/game_test.h"

namespace {

// Drags, raises and closes windows with pointer and Escape, and checks where they end and which
// lies on top. Both windows are built at the same place, so the one added later covers the first,
// and tests about a single window hide the other. A drag goes in two steps and ends with a frame,
// after which the position is read.
struct Window : DraggableWindow {
    Window() : DraggableWindow({.place = pinned({1, 0}, {-100, 50}), .min_size = {300, 200}}) {}
    using DraggableWindow::_close_btn;
};

class DraggedTest : public GameTest {
protected:
    DraggedTest() { frame(); }
    void drag(Vec2 from, Vec2 way) {
        press(from);
        move(from + way / 2.0f);
        move(from + way);
        release(from + way);
        frame();
    }
    Layer& layer = root.add<Layer>(1);
    Window& window = layer.add<Window>();
    Window& other = layer.add<Window>();
};

TEST_F(DraggedTest, IsDraggedByItsUpperEdgeAndStaysOnTheScreen) {
    // The right edge is pinned 100 from the screen's, and the window is 300 wide: 1280 - 100 - 300
    // = 880.
    const Vec2 start = {1280 - 400, 50};
    other.visible = false;
    frame();
    drag(start + Vec2(10, 22), {-100, 0});
    EXPECT_EQ(window.position(), start);  // that was below the strip
    drag(start, {-100, 30});
    EXPECT_EQ(window.position(), start + Vec2(-100, 30));
    drag(window.position(), {5000, 5000});
    // The far corner stops at the screen's: 1280 - 300 = 980 and 720 - 200 = 520.
    EXPECT_EQ(window.position(), screen.size - window.size());
    drag(window.position(), {-5000, -5000});
    EXPECT_EQ(window.position(), Vec2());

    // The window stood at x 0 when the screen was 1280 wide. It keeps its distance from the right
    // edge, so 320 more in width move it to 320.
    screen.size = {1600, 720};  // it keeps to the edge at which it was built
    frame();
    EXPECT_EQ(window.position(), Vec2(320, 0));
}

TEST_F(DraggedTest, OneThatIsTooLargeOrScaledStaysWithinReach) {
    other.visible = false;
    // It is 200 wider than the screen, so x may go from -200 to 0. It is also 180 taller, but y
    // stays 0, because the upper edge is what it is dragged by.
    window.min_size = {1480, 900};
    window.place = top_left({});
    frame();
    drag({5, 5}, {-900, -900});
    EXPECT_EQ(window.position(), Vec2(-200, 0));
    drag({5, 5}, {900, 900});
    EXPECT_EQ(window.position(), Vec2(0, 0));

    platform.mobile = true;
    window.min_size = {300, 200};
    // Scaled by 1.5 it measures 450 by 300, so it begins at (1280 - 450) / 2 = 415 and (720 - 300)
    // / 2 = 210.
    centre_on_screen(window, 1.5f);
    frame();
    EXPECT_EQ(window.on_screen(), Vec2(415, 210));
    EXPECT_EQ(window.on_screen(window.size()), Vec2(865, 510));
    drag({420, 215}, {5000, 5000});
    EXPECT_EQ(window.on_screen(window.size()), screen.size);
    // Far too large a scale is cut so that the height leaves 12 of the screen free: 708 / 200 =
    // 3.54.
    centre_on_screen(window, 9);
    EXPECT_FLOAT_EQ(window.scale, 708 / 200.0f);
}

TEST_F(DraggedTest, TheOneThatIsShownOrGrabbedLiesOnTop) {
    const Vec2 edge = window.on_screen({5, 5});
    EXPECT_EQ(screen.hit(edge), &other);
    window.show_window();
    EXPECT_EQ(screen.hit(edge), &window);
    drag(edge, {-400, 0});
    // The first drag took the upper window away, so this one grabs the other and lays it 20 beside
    // the first. The point checked next lies in both.
    drag(edge, {-380, 0});
    EXPECT_EQ(screen.hit(edge - Vec2(370, 0)), &other);
    window.toggle_window();
    EXPECT_FALSE(window.visible);
}

TEST_F(DraggedTest, EscapePressesTheCrossOfItsBoard) {
    int closed = 0;
    window.add(Kalvo2Ui::board{.title = "Shop", .close = {&window, [&] { ++closed; }}});
    EXPECT_TRUE(window.esc_premuto());
    EXPECT_TRUE(closed == 1 && window.visible);  // the window's own handler decides
    // With the cross disabled, Escape hides the window itself and the handler isn't called again.
    window._close_btn->disabled = true;
    EXPECT_TRUE(window.esc_premuto());
    EXPECT_TRUE(closed == 1 && !window.visible);

    window.visible = true;
    other.visible = false;
    frame();
    const Vec2 before = window.position();
    // A bare window couldn't be grabbed 22 down; the board's title bar makes the strip taller.
    drag(before + Vec2(40, 29), {-50, 0});  // by the lower edge of the board's title bar
    EXPECT_EQ(window.position(), before - Vec2(50, 0));
}

TEST_F(DraggedTest, FingersMayMissTheCrossALittle) {
    platform.mobile = true;
    int closed = 0;
    other.add(Kalvo2Ui::board{.title = "Shop", .close = {&other, [&] { ++closed; }}});
    frame();
    const Vec2 corner = other._close_btn->on_screen();
    // The distance goes outwards on both axes: 0 and 9 still press the cross, 11 doesn't.
    for (const float miss : {0, 9, 11}) {
        press(corner - miss);
        release(corner - miss);
    }
    EXPECT_EQ(closed, 2);
}

TEST_F(DraggedTest, OneThatCoversTheScreenLeavesTheWorldToThePlayer) {
    other.visible = false;
    window.place = fill_parent;
    window.pointer = Pointer::ignore;
    window.add(Kalvo2Ui::board{.place = centred, .min_size = {200, 100}, .title = "Shop"}(
        column{}(label{.text = "Nothing left"}, scroll{.min_size = {100, 20}}(column{}))
    ));
    frame();
    EXPECT_FALSE(press({10, 10}));
    // The board is 200 wide around 640, so its left edge is at 540 and this point lies just
    // outside.
    EXPECT_FALSE(press({640 - 101, 360}));
    for (const float height : {320, 340, 370}) EXPECT_TRUE(press({640, height}) && release({640, height}));
}

}  // namespace
