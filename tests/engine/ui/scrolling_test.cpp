// Content that is longer than its place: scrolled, followed, chosen from, and as high as its texts.
#include "engine/ui/controls.h"
#include "tests/kit/game_test.h"

namespace {

// Puts content into a place 200 wide and 100 high at the corner of the screen, so the furthest
// that it can be scrolled is its height less 100.
class ScrollingTest : public GameTest {
protected:
    // The frame lays the content out before the caller asks for sizes or positions.
    template <class Content> Scroll& area(Content content, bool follows = false) {
        Scroll& made = layer.add(
            scroll{.place = top_left({0, 0}), .min_size = {200, 100}, .follows_end = follows}(std::move(content))
        );
        frame();
        return made;
    }
    // A negative turn goes towards the end of the content, a positive one back to its start.
    void wheel(float turned) {
        the_tree.input.pointer({.kind = PointerEvent::wheel, .position = {50, 50}, .movement = {0, turned}});
    }
    void finger(TouchEvent::Kind kind, float y) { the_tree.input.touch({.kind = kind, .position = {50, y}}); }

    Layer& layer = root.add<Layer>(1);
    int presses = 0;
    // A signal bound to root that counts, for buttons that are described before they exist.
    Signal<> pressed() {
        return {&root, [this] { ++presses; }};
    }
};

TEST_F(ScrollingTest, WheelAndFingerMoveEvenWhatIsFullOfButtons) {
    // Ten rows of 50 are 500 high, so scrolling ends at 400.
    Scroll& rows = area(column{.gap = 0}(each(10, [this](int) {
        return button{.min_size = {0, 50}, .pressed = pressed()};
    })));
    wheel(-1);
    EXPECT_GT(rows.scrolled(), 0);
    wheel(100);
    EXPECT_EQ(rows.scrolled(), 0);

    finger(TouchEvent::press, 80);
    finger(TouchEvent::motion, 77);
    finger(TouchEvent::release, 77);
    EXPECT_EQ(presses, 1);  // a tap trembles a little
    finger(TouchEvent::press, 80);
    // The finger goes up by 60 and the content with it by just as much, so nothing is lost to the
    // distance that tells a drag from a tap. A frame after each step gives the movement a speed.
    for (float y = 70; y >= 20; y -= 10) finger(TouchEvent::motion, y), frame(1 / 64.0);
    EXPECT_EQ(rows.scrolled(), 60);
    finger(TouchEvent::release, 20);
    // The finger came up over a button, but a drag doesn't press it.
    EXPECT_EQ(presses, 1);
    frame(1 / 64.0);
    // The content glides on after the release, then slows down, stops before its end at 400 and no
    // longer asks for updates.
    EXPECT_GT(rows.scrolled(), 60);
    pass(5);
    EXPECT_FALSE(rows.updating);
    EXPECT_LT(rows.scrolled(), 400);
}

TEST_F(ScrollingTest, ShowsWhatIsAskedForThoughItIsNew) {
    Ref<Column> list;
    Scroll& rows = area(list = column{.gap = 0}(each(10, [](int) { return control{.min_size = {0, 50}}; })));
    const Control& last = list->add(control{.min_size = {0, 50}});
    // The new row has no position yet, so the request has to wait for the layout of the next
    // frame. Eleven rows are 550 high, which puts the last one at the bottom at 450.
    rows.show(last);
    frame();
    EXPECT_EQ(rows.scrolled(), 450);
    // This row goes from 400 to 450, just above what is seen. The view moves only as far as
    // needed, to 400.
    rows.show(*list->children<Control>()[8]);  // partly there already
    frame();
    EXPECT_EQ(rows.scrolled(), 400);
    // Asked for before the twelfth row is added, yet the end is that of the new layout: 600 - 100
    // = 500.
    rows.scroll_to(Scroll::END);
    list->add(control{.min_size = {0, 50}});
    frame();
    EXPECT_EQ(rows.scrolled(), 500);
    // Without content there is nothing to scroll, so the old offset mustn't remain.
    for (Node* child : rows.children()) child->free();
    frame();
    EXPECT_EQ(rows.scrolled(), 0);
}

TEST_F(ScrollingTest, LogFollowsItsNewestLineUntilThePlayerReadsBack) {
    Ref<RichText> log;
    Scroll& around = area(log = rich_text{}, true);
    const auto write = [&] {
        log->append({{.text = "a line that is so long that it has to be wrapped somewhere\n"}});
        frame();
    };
    // How much of the log lies below the visible 100 pixels; 0 means that its newest line is seen.
    const auto missing = [&] { return log->size().y - 100 - around.scrolled(); };
    for (int i = 0; i < 20; ++i) write();
    EXPECT_EQ(missing(), 0);
    // Scrolling back stops the following, so the next line must not move what is being read.
    // Returning to the end starts it again.
    wheel(1);
    const float read = around.scrolled();
    write();
    EXPECT_EQ(around.scrolled(), read);
    wheel(-100);
    write();
    EXPECT_EQ(missing(), 0);
    // The text is now shorter than its place, so the offset has to fall back to 0.
    log->runs = {{.text = "one"}};
    frame();
    EXPECT_EQ(log->plain(), "one");
    EXPECT_EQ(around.scrolled(), 0);
}

TEST_F(ScrollingTest, WrappedTextsPushDownWhatFollowsThem) {
    Ref<Label> text;
    Ref<Control> below;
    Panel& box = layer.add(panel{.place = top_left({0, 0})}(column{
        .min_size = {150, 0},
        .gap = 0}(text = label{.text = "short", .wrap = true}, below = control{.min_size = {0, 5}})));
    frame();
    // Taken while the text is a single line, as the measure for everything below.
    const float line = text->size().y, before = box.size().y;
    text->text = "now it is longer than the box is wide, so that it takes several lines";
    frame();
    EXPECT_GE(text->size().y, 3 * line);
    EXPECT_EQ(below->position().y, text->size().y);
    // The panel grows by just what the label grows, as the gap is 0 and the other control keeps
    // its height.
    EXPECT_EQ(box.size().y - before, text->size().y - line);
    text->most_lines = 2;
    frame();
    EXPECT_EQ(text->size().y, 2 * line);
}

TEST_F(ScrollingTest, LinksArePressedAndTheRestIsAir) {
    std::vector<std::string> links;
    // Added first, so it lies behind the text and gets only what the text lets through.
    Button& behind = layer.add(button{.place = top_left({0, 0}), .min_size = {300, 100}, .pressed = pressed()});
    RichText& text = layer.add(rich_text{.place = top_left({0, 0}), .min_size = {300, 0}});
    text.link_pressed.connect(&root, [&](const std::string& link) { links.push_back(link); });
    text.runs = {{.text = "a link: "}, {.text = "Spada+9", .link = "item:19"}};
    frame();
    // At 70 is the link and at 10 the plain text before it. The first press counts for the link
    // and the second goes through to the button. The third starts on the link and ends beside it,
    // so it counts for neither.
    press({70, 8}), release({70, 8});
    press({10, 8}), release({10, 8});
    press({70, 8}), release({10, 8});
    EXPECT_EQ(links, std::vector<std::string>{"item:19"});
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(screen.hit({200, 8}) == &behind);
}

TEST_F(ScrollingTest, ListSelectsOneOrSeveral) {
    std::vector<int> heard;
    Ref<ItemList> list;
    Scroll& around = area(list = item_list{.items = std::vector<ListItem>(30, {.text = "row"})});
    list->pressed.connect(&root, [&](int row) { heard.push_back(row); });
    const float row = list->size().y / 30;
    const auto click_row = [&](int number) {
        // The middle of the row, so that rounding can't hit its neighbour: row 1 is pressed at one
        // and a half rows.
        const Vec2 point = list->on_screen({20, (float(number) + 0.5f) * row});
        press(point), release(point);
        return list->selected();
    };
    using Rows = std::vector<int>;
    EXPECT_EQ(click_row(1), Rows{1});
    EXPECT_EQ(click_row(2), Rows{2});
    // Ten steps down from row 2 lead to row 12, and the area scrolls along to keep it in sight.
    for (int i = 0; i < 10; ++i) the_tree.input.key({.key = Key::down});
    frame();
    EXPECT_EQ(list->selected(), Rows{12});
    EXPECT_GT(around.scrolled(), 0);
    around.scroll_to(0);
    list->several = true;
    // Now a click switches only its own row and leaves the others, so row 12 stays selected and
    // the second click on 0 takes it away again.
    click_row(0);
    EXPECT_EQ(click_row(2), Rows({0, 2, 12}));
    EXPECT_EQ(click_row(0), Rows({2, 12}));
    // Each key step is told like a click: 2 clicks, 10 steps and 3 clicks more.
    EXPECT_EQ(heard.size(), 15);
    // There are only 30 rows; the call just has to come back.
    list->select(99);
}

TEST_F(ScrollingTest, BarMovesInSteps) {
    std::vector<float> heard;
    ScrollBar& bar = layer.add(
        scroll_bar{.place = top_left({0, 0}), .min_size = {8, 200}, .most = 7, .page = 13, .step = 1}
    );
    bar.moved.connect(&root, [&](float value) { heard.push_back(value); });
    frame();
    // Set by code, so it isn't in heard.
    bar.value = 2;
    // 7 + 13 = 20 units on 200 pixels make 10 pixels a unit. From value 2, 12 pixels give 3.2,
    // which becomes 3; a pixel back is still 3 and isn't told again; the far end stops at 7.
    press({4, 50});
    move({4, 62});
    move({4, 61});
    move({4, 500});
    release({4, 500});
    EXPECT_EQ(heard, (std::vector<float>{3, 7}));
    // With nowhere to go the bar lets the pointer through.
    bar.most = 0;
    EXPECT_FALSE(screen.hit({4, 50}));
}

}  // namespace
