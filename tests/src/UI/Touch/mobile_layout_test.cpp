/*
 * Checks how the offsets of control groups and other touch settings are kept in memory and in a
 * file. An offset is stored as given and limited to the screen when it is read. A changed offset
 * reaches the file with the next save, which setting another value also triggers.
 */
#include "src/UI/Touch/mobile_layout.h"

#include "tests/kit/user_data_test.h"

namespace {

using MobileLayoutTest = UserDataTest;

// The area ends at 1012 and 712. GROUP starts at 100 and 500 and ends at 300 and 600, so it may
// move from 12 - 100 = -88 to 1012 - 300 = 712 across, and from -488 to 112 down. WIDE cannot fit,
// and its left edge wins.
TEST_F(MobileLayoutTest, AGroupNeverLeavesTheScreen) {
    constexpr Rect AREA = {{12, 12}, {1000, 700}}, GROUP = {{100, 500}, {200, 100}}, WIDE = {{100, 500}, {1500, 100}};
    const struct {
        Vec2 stored;
        Rect rect;
        Vec2 expected;
    } cases[] = {
        {{50, -20}, GROUP, {50, -20}},
        {{-500, 500}, GROUP, {-88, 112}},
        {{2000, -2000}, GROUP, {712, -488}},
        {{-500, 0}, WIDE, {-88, 0}},
        {{500, 0}, WIDE, {-88, 0}},
    };
    for (const auto& [stored, rect, expected] : cases) {
        MobileLayout::imposta_scostamento("azioni", stored);
        EXPECT_EQ(MobileLayout::scostamento_dentro("azioni", rect, AREA), expected) << stored.x << " " << stored.y;
        EXPECT_EQ(MobileLayout::scostamento("azioni"), stored);
    }
}

TEST_F(MobileLayoutTest, TheFileKeepsWhatWasSaved) {
    const auto in_file = [](std::string_view section, std::string_view key) {
        return Settings(MobileLayout::PERCORSO).value(section, key);
    };
    Settings before(MobileLayout::PERCORSO);
    // A number where an offset belongs is read as no offset.
    before.set("layout", "menu", 7);
    before.save();
    EXPECT_EQ(MobileLayout::scostamento("menu"), Vec2());

    MobileLayout::imposta_scostamento("chat", {12.5f, -3});
    EXPECT_EQ(in_file("layout", "chat"), Json());
    MobileLayout::imposta("affect", "aperto", true);
    EXPECT_EQ(in_file("layout", "chat").as(Vec2()), Vec2(12.5f, -3));

    // Resetting clears the offsets but leaves the unfolded affects alone.
    MobileLayout::ripristina_layout();
    MobileLayout::salva();
    EXPECT_EQ(in_file("layout", "chat"), Json());
    EXPECT_TRUE(in_file("affect", "aperto").as(false));
    EXPECT_TRUE(MobileLayout::valore("affect", "aperto", false));
}

}  // namespace
