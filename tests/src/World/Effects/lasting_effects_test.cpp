// What shines on whom, by the content's table.
#include "src/World/Effects/lasting_effects.h"

#include <filesystem>

#include "tests/kit/content_test.h"

namespace {

using namespace lasting_effects;

// Puts a small table of things, their refinement and their glows, and compares the effects found
// with short texts. The keys are item numbers; the same number ties an item to its entry in the
// other lists.
class LastingEffectsTest : public ContentTest {
protected:
    LastingEffectsTest() {
        put("Assets/Data/effetti_attore.json", R"({
            "item": {
                "19": ["ITEM_WEAPON", "WEAPON_SWORD", 0, 0], "295": ["ITEM_WEAPON", "WEAPON_SWORD", 0, 0],
                "1008": ["ITEM_WEAPON", "WEAPON_DAGGER", 0, 0], "2007": ["ITEM_WEAPON", "WEAPON_BOW", 0, 0],
                "3009": ["ITEM_WEAPON", "WEAPON_TWO_HANDED", 0, 0], "3012": ["ITEM_WEAPON", "WEAPON_TWO_HANDED", 0, 0],
                "5007": ["ITEM_WEAPON", "WEAPON_BELL", 0, 0], "7008": ["ITEM_WEAPON", "WEAPON_FAN", 0, 0],
                "40100": ["ITEM_COSTUME", "COSTUME_WEAPON", 1, 0],
                "12010": ["ITEM_ARMOR", "ARMOR_BODY", 0, 0], "12600": ["ITEM_ARMOR", "ARMOR_HEAD", 0, 0],
                "41000": ["ITEM_COSTUME", "COSTUME_BODY", 0, 0], "85001": ["ITEM_COSTUME", "COSTUME_SASH", 0, 0],
                "60": ["ITEM_SHINING", "", 0, 3], "61": ["ITEM_SHINING", "", 0, -1]
            },
            "raffinamento": {"19": 9, "1008": 8, "2007": 7, "3009": 9, "3012": 12, "5007": 7, "7008": 8, "12010": 8, "12600": 9},
            "shining": {"2007": ["", "moon.mse"], "7008": ["moon.mse"], "40100": ["moon.mse"], "41000": ["sun.mse"], "85001": ["star.mse"]},
            "shining_slot": {"W3": ["w3.mse", "a"], "W2003": ["w2003.mse", "a"], "W10003": ["w10003.mse", "a"], "W12003": ["w12003.mse", "b"],
                             "A3": ["a3.mse", "Bip01"], "S3": ["s3.mse", ""]}
        })");
    }
    // "sword_8_s right, sword_8_s left"
    static std::string told(const Effects& effects) {
        std::string text;
        for (const auto& [file, bone, _] : effects) {
            const std::string place = bone == "PART_WEAPON" ? "right" : bone == "PART_WEAPON_LEFT" ? "left" : bone;
            // Just the bare file name is kept, so these tests say nothing about folders or
            // endings.
            text += (text.empty() ? "" : ", ") + std::filesystem::path(file).stem().string() + " " + place;
        }
        return text;
    }
};

TEST_F(LastingEffectsTest, RefinedThingsShine) {
    // Entries differ in one respect each. 295 is a sword like 19 but has a glow by its number and
    // no refinement; 3012 is refined to 12 and shines like 9; the empty first name of 2007 is
    // skipped, while the second still goes to the left.
    const std::pair<int, const char*> WEAPONS[] = {
        {0, ""},
        {19, ""},  // of one hand: only those with a name
        {295, "armor-5-1 Bip01"},
        {1008, "sword_8_s right, sword_8_s left"},
        {2007, "sword_7_b left, moon left"},
        {3009, "sword_9 right"},
        {3012, "sword_9 right"},
        {5007, "sword_7_s right"},
        {7008, "sword_8_f right, moon right"},
        {40100, "moon right, moon left"},
    };
    for (const auto& [vnum, glows] : WEAPONS) EXPECT_EQ(told(of_weapon(vnum, false)), glows) << vnum;
    // The flag adds the left hand for the glow of the item itself, but not for that of its
    // refinement.
    EXPECT_EQ(told(of_weapon(7008, true)), "sword_8_f right, moon right, moon left");

    EXPECT_EQ(told(of_armour(12010)), "armor-4-2-1 Bip01, armor-4-2-2 Bip01, armor_8 Bip01");
    // Refined to 9, but a helmet: just what is worn on the body shines by refinement.
    EXPECT_EQ(told(of_armour(12600)), "");
    EXPECT_EQ(told(of_armour(41000)), "sun Bip01");
    // A 1 finds item 85001 in the table, so the argument counts from 85000.
    EXPECT_EQ(told(of_sash(1)), "star Bip01");
    EXPECT_EQ(told(of_sash(2014)), "dorvek_wing Bip01");
    // Zero means no sash. The largest int would overflow if 85000 were simply added to it, and has
    // to end as nothing too.
    for (const int none : {0, std::numeric_limits<int>::max()}) EXPECT_EQ(told(of_sash(none)), "");
}

TEST_F(LastingEffectsTest, ThreeThingsMakeHimShine) {
    // The place in the list picks the letter of the key, W, A or S, and the last number of the
    // item's entry is the 3 in it. The third effect has no bone, hence the space at the end.
    EXPECT_EQ(told(of_shining({60, 60, 60}, 19)), "w3 a, a3 Bip01, s3 ");
    // A dagger takes two keys, one for each hand. Item 61 has -1 for its number and 19 isn't a
    // shining thing, so both add nothing.
    EXPECT_EQ(told(of_shining({60, 61, 19}, 1008)), "w10003 a, w12003 b");
    EXPECT_EQ(told(of_shining({60, 0, 0}, 3009)), "w2003 a");
    // The first place shines on the weapon, so without one there is nothing to show.
    EXPECT_EQ(told(of_shining({60, 0, 0}, 0)), "");
}

TEST_F(LastingEffectsTest, EachClassHoldsItsWeaponsInItsOwnWay) {
    const std::pair<const char*, const char*> BY_RACE[] = {
        {"equip_right_hand", ""},
        {"equip_right", "equip_left"},
        {"equip_right", ""},
        {"equip_right", "equip_left"},
    };
    // Races 4 to 7 repeat the bones of 0 to 3, hence the remainder.
    for (int race = 0; race < 8; ++race) {
        EXPECT_EQ(weapon_bone(race, "PART_WEAPON"), BY_RACE[race % 4].first) << race;
        EXPECT_EQ(weapon_bone(race, "PART_WEAPON_LEFT"), BY_RACE[race % 4].second) << race;
    }
    for (const int race : {-1, 8}) EXPECT_EQ(weapon_bone(race, "PART_WEAPON"), "");
    // Names other than the two weapon parts are passed through, even for a race that doesn't
    // exist.
    EXPECT_EQ(weapon_bone(-1, "Bip01 Head"), "Bip01 Head");
}

}  // namespace
