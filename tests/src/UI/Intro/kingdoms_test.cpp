/*
 * Tests the choice of a kingdom by presses and keys, and two helpers that the screens before the
 * game share: the splitting of descriptions into pages and the margins at the edges of a phone.
 * The fixture writes three plain pictures of land and fixes the random number before it adds the
 * screen, because the screen depends on both from its start. What the player chooses arrives
 * through the signal scelto and gathers in chosen.
 */
#include "engine/data/image_files.h"
#include "src/UI/Intro/empire_select_ui.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Intro/intro_tables.h"
#include "src/UI/Kit/touch_ui.h"
#include "tests/kit/content_test.h"

namespace {

// ---- Choosing a kingdom ----

class KingdomsTest : public ContentTest {
protected:
    KingdomsTest() {
        // Each kingdom is a whole square, that of the third one nearly clear at its left.
        for (const char* letter : {"a", "b", "c"}) {
            Image area(100, 100);
            for (int y = 0; y < 100; ++y)
                for (int x = 0; x < 100; ++x) area.set_color(x, y, {1, 1, 1, *letter == 'c' && x < 50 ? 0.2f : 1.0f});
            put(fill_text("Assets/Textures/UI/intro/empire/area_%s.png", letter), as_text(encode_png(area)));
        }
        // 0.5 falls into the middle third, which makes the second of three kingdoms the first one
        // shown.
        platform.random = [] { return 0.5; };  // the second one comes first
        kingdoms = root.add<Layer>(1).add<EmpireSelectUI>();
        kingdoms->scelto.connect(kingdoms, [this](int kingdom) { chosen.push_back(kingdom); });
        frame();
    }
    void press_atlas(Vec2 point) {
        const Control& atlas = *kingdoms->descendant<Painting>();
        // Points are given on a map 495 units wide and scaled to its real size. The release
        // happens elsewhere, so the press alone must choose.
        press(atlas.on_screen(point * atlas.size().x / 495.0f));
        release({});
    }
    int shown() {  // as its name on the board tells
        const std::string name = kingdoms->descendant<Label>()->text;
        return name == "EMPIRE_A" ? 1 : name == "EMPIRE_B" ? 2 : 3;
    }

    Ref<EmpireSelectUI> kingdoms;
    std::vector<int> chosen;
};

TEST_F(KingdomsTest, AreShownByTheirLandAndByArrows) {
    EXPECT_EQ(shown(), 2);
    // The two points are ten units apart, on either side of the third picture's middle. Left of it
    // the opacity is 0.2, too little to be hit; right of it, it is 1.
    press_atlas({360, 80});  // where the third one can hardly be seen
    EXPECT_EQ(shown(), 2);
    press_atlas({370, 80});
    EXPECT_EQ(shown(), 3);
    press_atlas({60, 220});
    EXPECT_EQ(shown(), 1);
    // The arrows go round: left of 1 comes 3, and right of 3 comes 1.
    the_tree.input.key({.key = Key::left});
    EXPECT_EQ(shown(), 3);
    the_tree.input.key({.key = Key::right});
    EXPECT_EQ(shown(), 1);

    the_tree.input.key({.key = Key::enter});
    the_tree.input.key({.key = Key::enter});  // the choice is made
    EXPECT_EQ(chosen, std::vector<int>({1}));
}

// ---- What all these screens say ----

TEST_F(KingdomsTest, DescriptionsComeInPages) {
    using IntroStyle::pagine_evento;
    // A line break in the file joins, [ENTER] breaks the line and [WAIT] ends the page. Other
    // marks and outer blanks vanish, and so do empty pages.
    put("Assets/Locale/it/page.txt", "[DELAY 50]Hel\r\nlo[ENTER]  world  [WAIT][WAIT]End\n[WAIT] [ENTER] ");
    EXPECT_EQ(pagine_evento("page.txt"), std::vector<std::string>({"Hello\nworld", "End"}));
    EXPECT_TRUE(pagine_evento("").empty());
    EXPECT_TRUE(pagine_evento("gone.txt").empty());
}

TEST_F(KingdomsTest, PhonesKeepTheEdgesFree) {
    // This is a corner and a size: 90 + 2310 reaches 2400, the full width of 1600 * 1.5 pixels. So
    // only the left edge needs room, 90 / 1.5 = 60 units, and the right keeps the least margin of
    // 16.
    platform.safe_area = {{90, 0}, {2310, 1080}};
    screen.size = {1600, 720};
    screen.pixels_per_unit = 1.5f;
    EXPECT_EQ(margini_sicuri().left, 16);
    platform.mobile = true;
    const Sides margins = margini_sicuri();
    EXPECT_EQ(margins.left, 60);
    EXPECT_EQ(margins.right, 16);
}

}  // namespace
