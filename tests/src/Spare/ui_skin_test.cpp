// Looks from the older pictures, and without them.
#include "engine/files/resources.h"
#include "src/Spare/Windows/ui_skin_manager.h"
#include "tests/kit/picture_test.h"

namespace {

// Dresses a window, a button and a slot twice, first without the older pictures and then with them
// mounted. Without them the theme's own styles must stay and no border is made.
TEST_F(PictureTest, OlderSkinsDressWindowsAndButtons) {
    auto& skin = root.add<UISkinManager>();
    Panel& inside = layer.add(panel{});
    Button& buy = layer.add(button{.text = "Buy"});
    const auto all_plain = [&] {
        skin.skin_window(layer);
        skin.skin_button(buy);
        skin.skin_slot(inside);
        return inside.style == theme.panel && buy.style == theme.button && !skin.create_window_border(layer);
    };
    EXPECT_TRUE(all_plain());
    EXPECT_EQ(*layer.add(make_close_button()).text, "X");

    resources.mount("practice/content");
    // Enough that one of the four parts is no longer plain.
    EXPECT_FALSE(all_plain());
    EXPECT_NE(buy.style->pressed.box.picture, buy.style->normal.box.picture);
    EXPECT_EQ(layer.add(make_close_button()).wanted_size(), Vec2(15, 15));
    EXPECT_EQ(layer.add(make_kalvo2_panel({200, 100})).style->kept, Sides(32));
    // A binary search needs sorted names, so the list has to come in order.
    EXPECT_TRUE(std::ranges::binary_search(skin.get_available_categories(), "ishop"));
    // Unmounted again, so that later tests do not find these pictures.
    resources.unmount("practice/content");
}

}  // namespace
