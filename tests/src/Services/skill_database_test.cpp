// What skills cost, how far they reach and who can use them, by the content's tables and without them.
#include "src/Services/skill_database.h"

#include "tests/kit/content_test.h"

namespace {

using namespace SkillDatabase;

class SkillDatabaseTest : public ContentTest {
protected:
    // Line by line: a skill's number, its price, its waiting time, its flags and its reach.
    void put_table(const std::vector<std::array<std::string, 5>>& skills, const std::string& line_end = "\n") {
        std::string table = "Number\n1\ttoo\tshort\n";
        for (const auto& [number, price, wait, flags, reach] : skills) {
            const std::string seven(7, '\t'), ten(11, '\t');
            table += number + "\t" + seven + price + "\t\t\t" + wait + "\t\t\t" + flags + ten + reach + "\t" + line_end;
        }
        put("Assets/Data/skilltable.txt", table);
    }
};

TEST_F(SkillDatabaseTest, PricesAndWaitsFollowTheLevel) {
    put_table(
        {{"1", "-3", "7.8", "", "0"}, {"2", "10 + 100 * k", "20 * k - 3", "", "0"}, {"3", "8 +", "", "", "0"}},
        "\r\n"
    );
    // The wait loses its fraction, 7.8 to 7, while a negative price is kept.
    EXPECT_EQ(get_cooldown(1), 7);
    EXPECT_EQ(get_mana_cost(1), -3);
    // k grows with the level: 0.5 at 20 gives 10 + 50 = 60 and 20 * 0.5 - 3 = 7, and 1.25 at 40
    // gives 135 and 22. Level 41 counts as 40, and levels outside the range have k = 0, where the
    // wait of -3 is raised to 0.
    constexpr std::tuple<int, int, double> BY_LEVEL[] =
        {{0, 10, 0}, {20, 60, 7}, {40, 135, 22}, {41, 135, 22}, {42, 10, 0}, {-2, 10, 0}};
    for (const auto& [level, price, wait] : BY_LEVEL) {
        EXPECT_EQ(get_mana_cost(2, level), price) << level;
        EXPECT_EQ(get_cooldown(2, level), wait) << level;
    }
    // Without a level in the call, the player's own level of the skill is used.
    livelli_pg()[2] = 20;
    EXPECT_EQ(get_mana_cost(2), 60);
    // A formula that breaks off and an empty cell both give 0.
    EXPECT_EQ(get_mana_cost(3), 0);
    EXPECT_EQ(get_cooldown(3), 0);
}

TEST_F(SkillDatabaseTest, WithoutATableTheGameKnowsItsOwnSkills) {
    EXPECT_EQ(get_cooldown(1), 3);
    EXPECT_EQ(get_mana_cost(1), 15);
    EXPECT_EQ(get_cooldown(200), 10);
    EXPECT_EQ(get_mana_cost(200), 0);
    // With no attributes to limit it, a skill works even with no weapon in hand.
    EXPECT_TRUE(arma_adatta(1, -1));
    EXPECT_FALSE(ha_flag(1, ""));

    EXPECT_EQ(get_skill(5).type, SkillType::PASSIVE);
    EXPECT_EQ(get_skill(200).max_level, 20);
    EXPECT_EQ(get_skill(1).name, "Colpo a Tre Vie");
    EXPECT_TRUE(check_prerequisite(1));
    // Skill 2 needs skill 1 at level 3, so 2 is just too low.
    livelli_pg()[1] = 2;
    EXPECT_FALSE(check_prerequisite(2));
    livelli_pg()[1] = 3;
    EXPECT_TRUE(check_prerequisite(2));
}

TEST_F(SkillDatabaseTest, NamesComeInThePlayersLanguage) {
    put("Assets/Locale/it/skilldesc.txt", "1\t\tTre colpi\n");
    EXPECT_EQ(get_skill(1).name, "Tre colpi");
    EXPECT_EQ(get_skill(1).description, "");
}

TEST_F(SkillDatabaseTest, FlagsAttributesAndWeapons) {
    put_table({{"1", "", "", "ATTACK,TOGGLE,", "500"}, {"2", "", "", "", "500"}, {"3", "", "", "", "abc"}});
    put("Assets/Data/skill_attributi.txt",
        "1\tMELEE_ATTACK|WEAPON_LIMITATION\tSWORD|SPEAR|DOUBLE_SWORD\n2\tNEED_TARGET\tSWORD\n3\tNEED_TARGET\n");
    EXPECT_TRUE(ha_flag(1, "TOGGLE"));
    EXPECT_FALSE(ha_flag(1, "toggle"));
    // Skill 1 is a melee attack and gets 170 in place of the 500 in its table; skill 2 keeps its
    // 500, and a reach that isn't a number gives 0.
    EXPECT_EQ(portata(1), 170);
    EXPECT_EQ(portata(2), 500);
    EXPECT_EQ(portata(3), 0);
    EXPECT_TRUE(ha_attributo(2, "NEED_TARGET"));
    EXPECT_FALSE(ha_attributo(3, "NEED_TARGET"));  // its line is too short

    constexpr int NONE = -1, SWORD = 0, DAGGER = 1, BOW = 2;
    // Skill 2 names SWORD too, but without WEAPON_LIMITATION the list binds nobody, so even an
    // empty hand will do.
    for (const int weapon : {NONE, BOW}) {
        EXPECT_FALSE(arma_adatta(1, weapon));
        EXPECT_TRUE(arma_adatta(2, weapon));
    }
    EXPECT_TRUE(arma_adatta(1, SWORD) && arma_adatta(1, DAGGER));
}

}  // namespace
