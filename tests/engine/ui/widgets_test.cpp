// Buttons, bars, choices and containers as the player sees and uses them.
#include "engine/data/image.h"
#include "engine/ui/controls.h"
#include "engine/ui/hover_text.h"
#include "tests/kit/picture_test.h"

namespace {

constexpr Color GOLD = {0.97f, 0.87f, 0.6f};
constexpr Color RED = {0.79f, 0.22f, 0.17f};
constexpr Color BLUE = {0.23f, 0.44f, 0.82f};

// A red gem with a transparent ground.
Image gem() {
    Image image(32, 32);
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) {
            // The steps across plus the steps down from the middle, which makes a diamond: (16, 2)
            // is 14 away and painted, (16, 1) is 15 away and stays clear.
            const int away = std::abs(x - 16) + std::abs(y - 16);
            // Green grows to the right and blue towards the top, so a mirrored or turned gem can
            // be told from a plain one.
            if (away < 15) image.set_color(x, y, {0.9f, 0.2f + float(x) / 60, 0.25f + float(32 - y) / 80});
        }
    return image;
}

// Shares one gem among the tests that compare what is drawn.
class WidgetsTest : public PictureTest {
protected:
    Picture picture = Picture(gem());
};

label heading(const std::string& text) { return {.text = text, .font_size = 12, .color = {0.59f, 0.56f, 0.51f}}; }

// Puts a heading over any number of controls of different types. They are descriptions taken by
// value, so they can be moved on into the column.
template <class... Children> auto section(const std::string& title, Children... children) {
    return column{.gap = 6}(heading(title), std::move(children)...);
}

TEST_F(WidgetsTest, EveryControlInEveryState) {
    // Fixed first, as the layout and the size of the picture follow from it.
    screen.size = {940, 480};
    // Filled while the tree below is built, by the assignments inside it, and empty before that.
    Ref<Button> hovered, focused;
    Ref<DropDown> kinds;
    // The same button as it is, held down and disabled, so that each style shows all three side by
    // side.
    const auto states = [](const std::string& text, const ButtonStyle& style) {
        return row{.gap = 8}(
            button{.text = text, .style = style},
            button{.text = text + " on", .style = style, .down = true},
            button{.text = text + " off", .style = style, .disabled = true}
        );
    };
    const auto bar = [](float value, Color above, Color below) {
        return progress_bar{
            .min_size = {180, 20},
            .value = value,
            .percentage = true,
            .fill = BoxStyle{.fill = above, .fill_below = below}};
    };
    // A copy, so the check boxes that use the theme keep their own ticks.
    ButtonStyle own_ticks = theme.check_box;
    own_ticks.mark.picture_on = picture;
    // Only the upper half of the gem, which makes the state that is off look different from the
    // one that is on.
    own_ticks.mark.picture_off = picture.part({{0, 0}, {32, 16}});
    const BoxStyle gems = {.picture = picture, .tiled = true};
    // The same tiles, darkened by a tint, lie under the bar, so the part that isn't filled shows
    // them dark.
    BoxStyle dark_gems = gems;
    dark_gems.tint = {0.3f, 0.3f, 0.3f, 1};

    layer.add(row{.place = top_left({20, 16}), .gap = 40}(
        column{.gap = 14}(
            section(
                "Buttons",
                states("Normal", theme.button),
                row{.gap = 8}(hovered = button{.text = "Hover"}, focused = button{.text = "Focus"}),
                states("Flat", theme.flat_button)
            ),
            section("Check boxes", states("Names", theme.check_box)),
            section("Switches", states("Music", theme.toggle_switch)),
            section("Ticks of one's own", states("Gem", own_ticks)),
            section(
                "Icons",
                row{.gap = 8}(
                    button{.text = "Left", .icon = picture, .icon_size = {16, 16}},
                    button{.text = "Right", .icon = picture, .icon_size = {16, 16}, .icon_side = IconSide::right},
                    button{.text = "Above", .icon = picture, .icon_side = IconSide::above},
                    button{.place = centred, .min_size = {40, 40}, .icon = picture, .disabled = true},
                    button{.place = centred, .style = picture_looks(picture)}
                ),
                button{
                    .place = top_left({}),
                    .min_size = {120, 0},
                    .text = "A text that is cut at its end",
                    .align = Align::left,
                    .ellipsis = true}
            )
        ),
        column{.gap = 14}(
            section(
                "Bars",
                bar(82, {0.85f, 0.35f, 0.3f}, RED),
                bar(56, {0.4f, 0.6f, 0.95f}, BLUE),
                bar(0, RED, RED),
                progress_bar{.min_size = {180, 0}, .value = 60, .under = dark_gems, .fill = gems},
                progress_bar{.place = top_left({}), .min_size = {16, 60}, .value = 60, .upwards = true}
            ),
            section("Sliders", slider{.value = 30}, slider{.value = 100}, slider{.value = 50, .disabled = true}),
            section(
                "Choices",
                kinds = drop_down{.entries = {{.text = "Swords", .id = 1}, {.text = "Armour", .id = 2}}, .chosen = 2},
                drop_down{.entries = {{.text = "Swords", .id = 1}}, .chosen = 1, .disabled = true},
                tabs{
                    .titles = {"Things", "Members", "Log"},
                    .chosen = 1}(label{.text = "Things"}, label{.text = "Ada, Bruno", .align = Align::centre})
            )
        ),
        column{.gap = 14}(
            section(
                "Pictures",
                row{.gap = 8}(
                    picture_box{.picture = picture},
                    picture_box{.picture = picture, .mirrored = true},
                    picture_box{.min_size = {48, 32}, .picture = picture, .fit = Fit::keep},
                    picture_box{.min_size = {48, 32}, .picture = picture, .fit = Fit::cover},
                    picture_box{.picture = picture, .turn = 0.7f}
                )
            ),
            section(
                "Boxes",
                row{.gap = 8}(
                    panel{}(label{.text = "Panel"}),
                    panel{.min_size = {40, 40}, .style = BoxStyle{.fill = RED, .fill_below = BLUE}},
                    separator{},
                    panel{.min_size = {60, 40}, .style = BoxStyle{.picture = picture, .kept = 12}}
                ),
                separator{}
            ),
            section(
                "Grid",
                grid{.columns = 2, .gap = 12, .row_gap = 2}(
                    label{.text = "Level"},
                    label{.text = "12", .color = GOLD},
                    label{.text = "Founded by"},
                    label{.text = "Aldermar", .color = GOLD}
                )
            )
        )
    ));
    // Drawn once before anything is pointed at, because the button has no place on the screen
    // until it is laid out.
    draw();
    screen.focus = focused;
    move(hovered->on_screen({5, 5}));
    expect_picture("widgets");
}

TEST_F(WidgetsTest, SettingsWindow) {
    screen.size = {560, 430};
    Ref<DropDown> language;
    // The share makes the label take all the width that is left, which lines the sliders and the
    // choice up at the right.
    const auto line = [](const std::string& text) { return label{.share = 1, .text = text}; };
    const auto volume = [](float value) { return slider{.min_size = {190, 0}, .value = value}; };
    const std::vector<MenuEntry> languages = {
        {.text = "English", .id = 1},
        {.text = "Italiano", .id = 2},
        {.text = "Türkçe", .id = 3},
        {.separator = true},
        {.text = "More soon", .disabled = true},
    };
    layer.add(panel{.place = top_left({60, 30})}(column{.gap = 10}(
        label{.text = "Settings", .font_size = 18, .color = GOLD, .align = Align::centre},
        separator{},
        tabs{.titles = {"Game", "Sound", "Keys"}, .gap = 12}(column{.gap = 10}(
            row{.gap = 24}(line("Music"), volume(70)),
            row{.gap = 24}(line("Effects"), volume(40)),
            row{.gap = 24}(
                line("Language"),
                language = drop_down{.min_size = {190, 0}, .entries = languages, .chosen = 2}
            ),
            button{.text = "Show names above heads", .align = Align::left, .style = theme.check_box, .down = true},
            button{.text = "Chat in front", .align = Align::left, .style = theme.toggle_switch},
            grid{.columns = 9}(each(
                9,
                [&](int slot) {
                    // Slots 0, 4 and 8 get the gem; the others get an empty picture and show how a
                    // bare slot looks.
                    return button{.min_size = {36, 36}, .icon = slot % 4 ? Picture() : picture, .style = theme.slot};
                }
            ))
        )),
        row{.place = pinned({1, 0}),
            .gap = 8}(button{.min_size = {90, 0}, .text = "Cancel"}, button{.min_size = {90, 0}, .text = "Save"})
    )));
    draw();
    // The menu opens beside its control, which therefore has to be laid out first. The draw after
    // it lays out the menu, so that the pointer then finds an entry 50 pixels further down.
    language->open();
    draw();
    move(language->on_screen({20, 50}));
    expect_picture("settings_window", 1.5f);
}

// ---- What they do ----

// Writes down what the signals tell.
class Told : public Node {
public:
    // The first argument is given when the signal is connected and says who speaks; what the
    // signal itself carries comes after it.
    void pressed(std::string what) { all.push_back(what); }
    void toggled(std::string what, bool down) { all.push_back(what + (down ? " down" : " up")); }
    // Values are rounded to whole numbers, so that a step to 15 reads "volume 15".
    void changed(std::string what, float value) { all.push_back(fill_text("%s %.0f", what, value)); }
    void chosen(int id) { all.push_back(fill_text("chose %d", id)); }
    void dropped(std::string where, const std::any& thing) {
        // Throws if the thing isn't a std::string, so tests have to drag a std::string and not a
        // bare literal.
        all.push_back(where + " got " + std::any_cast<std::string>(thing));
    }
    // Hands the lines over and empties the list, so each check sees only what came since the last
    // one, and an empty answer proves that nothing was told.
    std::vector<std::string> taken() { return std::exchange(all, {}); }
    std::vector<std::string> all;
};
using Lines = std::vector<std::string>;

class PlayedTest : public GameTest {
protected:
    // Stops halfway, so that a control sees a movement in between as it would from a real hand.
    // Sliders tell that middle value too.
    void drag(Vec2 from, Vec2 to) {
        press(from);
        move((from + to) / 2.0f);
        move(to);
        release(to);
    }
    // Also lets the key go, so that it isn't still held when the next one comes.
    void press_key(Key key) {
        the_tree.input.key({.key = key});
        the_tree.input.key({.key = key, .pressed = false});
    }
    Layer& layer = root.add<Layer>(1);
    Told& told = root.add<Told>();
};

TEST_F(PlayedTest, AtMostOneButtonOfAGroupIsDown) {
    // Both buttons hold the same group, and it knows which of them is down.
    const auto kinds = std::make_shared<ButtonGroup>();
    const auto kind = [&](const std::string& name, bool down) {
        return button{
            .text = name,
            .down = down,
            .group = kinds,
            .toggled = {&told, &Told::toggled, name},
        };
    };
    Ref<Button> sword, bow;
    layer.add(row{.place = top_left({})}(sword = kind("sword", true), bow = kind("bow", false)));
    frame();
    click(*bow);
    // The old button is told to be up before the new one is told to be down, so a listener never
    // hears of two at once.
    EXPECT_EQ(told.taken(), Lines({"sword up", "bow down"}));
    // A group that may not be empty keeps its button down, and as nothing changed nothing is told.
    click(*bow);
    EXPECT_TRUE(bow->down);
    EXPECT_EQ(told.taken(), Lines());

    kinds->may_be_empty = true;
    click(*bow);
    EXPECT_EQ(told.taken(), Lines({"bow up"}));
    // With its last button up the group points to none.
    EXPECT_FALSE(kinds->down);
    sword->down = true;
    // Setting a button down by code lifts the other one as a click would, only without telling.
    bow->down = true;
    EXPECT_TRUE(!sword->down && kinds->down == bow);
    EXPECT_EQ(told.taken(), Lines());  // by code
}

TEST_F(PlayedTest, ButtonsArePressedByPointerAndKeysOnlyWhereTheyAre) {
    // Two pixels stretched over a button 40 wide: the left one is clear, so x = 10 misses, and the
    // right one is painted, so x = 30 hits.
    const auto half = std::make_shared<Image>(2, 1);
    half->set_color(1, 0, GOLD);
    Button& shaped = layer.add(
        button{.place = top_left({}), .min_size = {40, 20}, .shape = half, .pressed = {&told, &Told::pressed, "shaped"}}
    );
    frame();
    EXPECT_FALSE(press({10, 10}));
    EXPECT_TRUE(press({30, 10}));
    release({200, 10});  // the player has thought better of it
    EXPECT_EQ(told.taken(), Lines());
    click(shaped);
    screen.focus = &shaped;
    // Keys go by the focus and not by the shape.
    press_key(Key::space);
    EXPECT_EQ(told.taken(), Lines({"shaped", "shaped"}));
    shaped.disabled = true;
    click(shaped);
    // Calling press() directly does nothing either while the button is disabled.
    shaped.press();
    EXPECT_EQ(told.taken(), Lines());
}

TEST_F(PlayedTest, SliderGoesByStepsAndEndsAtItsEnds) {
    Slider& volume = layer.add(slider{
        .place = top_left({}),
        .min_size = {116, 20},
        .least = 10,
        .most = 30,
        .step = 5,
        .value = 10,
        .changed = {&told, &Told::changed, "volume"},
    });
    frame();
    // The stop halfway at 37 gives 15 and the end at 64 gives 20.
    drag({10, 10}, {64, 10});
    // Pressing at 60 is still 20 and tells nothing. The stop halfway at 280 is already past the
    // end and gives 30, so the move to 500 has nothing new to tell.
    drag({60, 10}, {500, 10});
    EXPECT_EQ(told.taken(), Lines({"volume 15", "volume 20", "volume 30"}));
    volume.value = 25;
    screen.focus = &volume;
    // A key moves by one step of 5. The 25 set by code isn't told, but the key starts from it.
    press_key(Key::left);
    EXPECT_EQ(told.taken(), Lines({"volume 20"}));
}

TEST_F(PlayedTest, MenusStayOnTheScreenAndClose) {
    Button& behind = layer.add(button{.pressed = {&told, &Told::pressed, "behind"}});
    auto& menu = layer.add<PopupMenu>("Menu");
    menu.entries = {{.text = "Use", .id = 7}, {.separator = true}, {.text = "Drop", .id = 8, .disabled = true}};
    menu.pressed.connect(&told, &Told::chosen);
    // Opens the menu 5 pixels from the lower right corner, where it can't fit unless it is moved.
    // Its buttons are there after the frame. The separator isn't one of them, so 0 is "Use" and 1
    // is "Drop".
    const auto opened = [&] {
        menu.open(screen.size - 5.0f);
        frame();
        return menu.descendants<Button>();
    };
    for (const Button* entry : opened()) {
        // The lower right corner of the entry, the one that would stick out first.
        const Vec2 end = entry->on_screen(entry->size());
        EXPECT_TRUE(end.x < screen.size.x && end.y < screen.size.y);
    }
    click(*opened()[1]);
    EXPECT_TRUE(menu.visible);  // that one is disabled
    click(*opened()[0]);
    EXPECT_FALSE(menu.visible);
    EXPECT_EQ(told.taken(), Lines({"chose 7"}));

    opened();
    // The click that closes the menu is used up by that: "behind" isn't among the lines checked at
    // the end.
    click(behind);  // only closes the menu
    EXPECT_FALSE(menu.visible);
    opened();
    press_key(Key::escape);
    EXPECT_FALSE(menu.visible);
    opened();
    layer.visible = false;
    // The menu needs a frame while its layer is hidden to notice it. It closes for good, so
    // showing the layer again doesn't bring it back.
    frame();
    layer.visible = true;
    EXPECT_FALSE(menu.visible);  // its window was closed meanwhile
    EXPECT_EQ(told.taken(), Lines());
}

TEST_F(PlayedTest, LongMenusScroll) {
    auto& menu = layer.add<PopupMenu>();
    // Far more entries than the screen has room for, so the last one starts below its edge.
    menu.entries.resize(100, {.text = "Member"});
    menu.open({100, 100});
    frame();
    const Button& last = *menu.descendants<Button>().back();
    EXPECT_GT(last.on_screen().y, screen.size.y);
    // Turned much further than needed; the scrolling stops at the end, with the last entry wholly
    // on the screen.
    the_tree.input.pointer({.kind = PointerEvent::wheel, .position = {120, 100}, .movement = {0, -1000}});
    frame();
    EXPECT_LT(last.on_screen(last.size()).y, screen.size.y);
}

TEST_F(PlayedTest, ChoicesAndTabsTellOnlyWhatThePlayerChose) {
    const std::vector<MenuEntry> grades = {{.text = "Leader", .id = 1}, {.text = "Member", .id = 15}};
    Ref<DropDown> grade;
    Ref<Tabs> pages;
    Ref<Label> log;
    layer.add(column{.place = top_left({})}(
        grade = drop_down{.entries = grades, .changed = {&told, &Told::chosen}},
        pages = tabs{.titles = {"Things", "Log"}, .changed = {&told, &Told::chosen}}(
            label{.text = "Sword"},
            log = label{.text = "Ada took it"}
        )
    ));
    frame();
    EXPECT_EQ(grade->text(), "");
    // The choice goes by the id and not by the place in the list: 15 is the second entry.
    grade->chosen = 15;
    EXPECT_EQ(grade->text(), "Member");
    click(*grade);
    frame();
    // The entries are found below the control only once it is open and a frame has gone by, hence
    // the click and the frame before.
    click(*grade->descendants<Button>()[0]);
    EXPECT_EQ(grade->text(), "Leader");
    EXPECT_EQ(told.taken(), Lines({"chose 1"}));

    EXPECT_FALSE(is_shown(log));
    click(pages->title(1));
    frame();
    EXPECT_TRUE(is_shown(log));
    pages->chosen = 0;
    frame();
    EXPECT_FALSE(is_shown(log));
    // This is the click on the second title. Tabs tell the index of the page where the choice
    // above told an id, and going back to page 0 by code adds no line.
    EXPECT_EQ(told.taken(), Lines({"chose 1"}));
}

class Skill : public Button {
public:
    explicit Skill(Told& told)
        : Button(button{.place = top_left({}), .min_size = {30, 30}, .pressed = {&told, &Told::pressed, "clicked"}}) {
        // Pulling the button starts a drag that carries "fire" and shows a picture at the pointer.
        // It is given as a std::string because Told casts it back to just that type.
        pulled.connect(this, [] { start_drag(std::string("fire"), picture_box{.min_size = {32, 32}}); });
    }
};

TEST_F(PlayedTest, ThingsAreDraggedToWhereTheyAreWanted) {
    layer.add<Skill>(told);
    // A place to drop things on at x, with a button inside to give it a size. With an empty
    // accepts it takes everything, as the belt does.
    const auto slot = [&](const std::string& name, float x, std::function<bool(const std::any&)> accepts) {
        return drop_area{
            .place = top_left({x, 0}),
            .accepts = std::move(accepts),
            .dropped = {&told, &Told::dropped, name}}(button{.min_size = {30, 30}});
    };
    layer.add(slot("belt", 100, {}));
    // The pointer form of any_cast gives null for another type instead of throwing, so the purse
    // refuses the string quietly.
    layer.add(slot("purse", 200, [](const std::any& thing) { return std::any_cast<int>(&thing) != nullptr; }));
    frame();
    drag({10, 10}, {110, 10});
    EXPECT_EQ(told.taken(), Lines({"belt got fire"}));
    drag({10, 10}, {210, 10});
    // Two pixels are too few for a drag, so this counts as a click. The drop on the purse before
    // it left no line at all.
    drag({10, 10}, {12, 10});
    EXPECT_EQ(told.taken(), Lines({"clicked"}));

    press({10, 10});
    move({110, 10});
    EXPECT_TRUE(is_shown(screen.dragged));
    // Taking the dragged thing away halfway calls the drag off: the release over the belt drops
    // nothing and doesn't count as a click, and the picture is gone a frame later.
    screen.dragged = nullptr;
    release({110, 10});
    EXPECT_EQ(told.taken(), Lines());
    frame();
    EXPECT_FALSE(root.child<Node>("Drag"));
}

TEST_F(PlayedTest, ContainersShareAndWrap) {
    const auto box = [](float width, float share = 0) { return control{.min_size = {width, 10}, .share = share}; };
    // Lays the container out and writes each child as "x,y+width", so that a whole layout can be
    // compared in one string.
    const auto places = [&](Control& container) {
        frame();
        std::string all;
        for (const Control* child : container.children<Control>())
            all += fill_text("%.0f,%.0f+%.0f ", child->position().x, child->position().y, child->size().x);
        return all;
    };
    // The last two numbers are measured inwards from the right and bottom edges, so negative ones
    // reach outwards. With both edges at the corner that makes a room of 100 by 50.
    const Place room = stretched({0, 0}, {0, 0}, {0, 0, -100, -50});
    // The gaps take 10 and the fixed box 10. The other 80 are split 1 to 2 into 26.7 and 53.3,
    // without adding the shares to the least widths.
    EXPECT_EQ(
        places(layer.add(row{.place = room, .gap = 5}(box(10), box(10, 1), box(20, 2)))),
        "0,0+10 15,0+27 47,0+53 "
    );
    // A third of 100 would be 33, less than the 60 that the first box needs. It keeps its 60, and
    // the other two split the remaining 40.
    EXPECT_EQ(
        places(layer.add(row{.place = room, .gap = 0}(box(60, 1), box(0, 1), box(0, 1)))),
        "0,0+60 60,0+20 80,0+20 "
    );
    // 60 + 5 + 35 fills the 100 exactly and still fits. The third box goes to the next row, at 10
    // + 2 = 12.
    EXPECT_EQ(
        places(layer.add(wrapping_row{.place = room, .gap = 5, .row_gap = 2}(box(60), box(35), box(10)))),
        "0,0+60 65,0+35 0,12+10 "
    );
    // The first column is as wide as its widest box, 30, and the one with a share gets 100 - 5 -
    // 30 = 65. Without a row_gap of its own the grid uses its gap, so the second row starts at 15.
    EXPECT_EQ(
        places(layer.add(grid{.place = room, .columns = 2, .gap = 5}(box(10), box(20, 1), box(30)))),
        "0,0+30 35,0+65 0,15+30 "
    );
}

TEST_F(PlayedTest, PlacesFollowTheWindow) {
    Control& grows = layer.add(control{.place = pinned({1, 1}, {-10, -10}), .min_size = {20, 20}});
    // On a screen of 1280 by 720 the left edge is at a quarter, 320, and the right one 8 pixels
    // before the end, at 1272, which makes it 952 wide.
    Control& strip = layer.add(control{.place = stretched({0.25f, 1}, {1, 1}, {0, -40, 8, 0})});
    frame();
    EXPECT_EQ(strip.position(), Vec2(320, 680));
    EXPECT_EQ(strip.size(), Vec2(952, 40));
    // Pinned by its lower right corner, it grows to the left and upwards: 1000 - 10 - 50 = 940.
    grows.min_size = Vec2(50, 50);
    screen.size = {1000, 600};
    frame();
    EXPECT_EQ(grows.position(), Vec2(940, 540));
    EXPECT_EQ(strip.size(), Vec2(742, 40));
}

// A window that shrinks to fit the screen puts its letters between whole pixels.
TEST_F(WidgetsTest, LettersAreWholeAtEveryScale) {
    // Wide enough to leave empty columns behind the last l; without them its ink would never be
    // added to the list.
    screen.size = {300, 40};
    Label& letters = layer.add(label{.place = top_left({10, 5}), .text = "l l l l l l l l l l", .font_size = 14});
    for (const float scale : {0.86f, 0.93f, 1.04f}) {
        letters.scale = scale;
        const Image shown = draw();
        std::vector<float> letter_inks;
        float ink = 0;
        for (int x = 0; x < shown.width; ++x) {
            float column = 0;
            // How far the column differs in red from the ground, which is read from the corner
            // pixel.
            for (int y = 0; y < shown.height; ++y) column += shown.color(x, y).r - shown.color(0, 0).r;
            // The first empty column after some ink ends a letter. The test for ink keeps the
            // other empty columns from adding letters of 0.
            if (column == 0 && ink > 0) letter_inks.push_back(std::exchange(ink, 0));
            ink += column;
        }
        // Stops the test if letters ran together or fell apart, since the comparison below needs
        // one sum for each l.
        ASSERT_EQ(letter_inks.size(), 10u);
        const auto [least, most] = std::ranges::minmax(letter_inks);
        // An l that is cut off or smeared differently has less ink than its neighbours; the
        // faintest may have 15 percent less than the strongest.
        EXPECT_GT(least, 0.85f * most) << scale;
    }
}

TEST_F(WidgetsTest, HoverTextsComeLateAndStayOnTheScreen) {
    screen.size = {300, 100};
    root.add<HoverText>();
    Control& sword = layer.add(control{.place = pinned({1, 1}), .min_size = {20, 20}, .tooltip = "Two handed sword"});
    draw();
    const Image before = draw();
    // The sword fills the last 20 pixels in the lower right corner, so this is its middle, and its
    // text has to be moved to stay on the screen.
    move({290, 90});
    frame();
    EXPECT_EQ(draw(), before);
    pass(0.5);
    EXPECT_NE(draw(), before);
    sword.tooltip = "Two handed sword\nLevel 12";  // at once, while it shows
    frame();
    expect_picture("hover_text");
    sword.visible = false;
    frame();
    EXPECT_EQ(draw(), before) << "it goes with what it explains";
    // The pointer hasn't moved, yet the text comes back after the same wait once the sword is
    // there again.
    sword.visible = true;
    frame();
    pass(0.5);
    EXPECT_NE(draw(), before);
    move({10, 10});
    frame();
    EXPECT_EQ(draw(), before);
}

TEST_F(PlayedTest, ViewsDrawOnlyWhileTheyShow) {
    int asked = 0;
    // Counts how often a texture is asked for and gives none. The first frame asks once, and the
    // frame in which the view is hidden must not ask again.
    ViewBox& view = layer.add(view_box{.texture = [&](Vec2) { return ++asked, nullptr; }});
    frame();
    view.visible = false;
    frame();
    EXPECT_EQ(asked, 1);
}

}  // namespace
