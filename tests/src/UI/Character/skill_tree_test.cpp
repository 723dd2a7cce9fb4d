// The window of the player's skills, told what the server would say.
#include "src/UI/Character/skill_tree_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

using SkillTreeTest = ToldClientTest;

TEST_F(SkillTreeTest, ShowsWhatCanBeLearnedInTheNewBranch) {
    const auto shines = [&](const char* learn) { return gc.skill_tree_ui->descendant<Button>(learn)->tint->r > 1; };
    gc._player_race = 0;
    gc.points.set(POINT_SKILL, 3);
    window(gc, gc.skill_tree_ui).show_window();
    EXPECT_TRUE(shines("Learn_1") && shines("Learn_16"));
    tell(GC_SKILL_GROUP, u8(2));
    EXPECT_TRUE(!shines("Learn_1") && shines("Learn_16"));
}

}  // namespace
