// Motions of others by the server's numbers, and what they tell while they last.
#include "src/World/Actors/skill_motions.h"
#include "tests/kit/world_test.h"

namespace {

// Feeds the server's motion and skill numbers to another player's character and checks which clip
// each one starts, what state it brings and what the clip reports while it runs. The character has
// no real motions: each test hands it the clips it needs, with their lengths, so a missing clip
// and the moment a state ends are under control.
class EntityMotionsTest : public WorldTest {
protected:
    static constexpr int RACE = 5;

    Entity& appear() {
        // The body has to be in place before the actor, which looks for it when it appears.
        put(body_of_race(RACE), as_text(figure_file()));
        return put(5, {14, 10}, {.type = EntityType::PLAYER, .vnum = RACE});
    }
    Entity& fighter = appear();
};

TEST_F(EntityMotionsTest, NumbersHaveClips) {
    const std::pair<int, const char*> cases[] =
        {{50, "clap"}, {52, "dance1"}, {67, "dance16"}, {72, "joy"}, {102, "run"}, {131, "combo_07"}, {249, "skill49"}};
    std::map<std::string, double> clips = {{"wait", 1}, {"attack", 1}, {"dead", 1}};
    for (const auto& [_, clip] : cases) clips[clip] = 1;
    give_clips(fighter, clips);
    for (const auto& [motion, clip] : cases) {
        fighter.play_motion(motion);
        EXPECT_EQ(fighter.current_clip(), clip) << motion;
        EXPECT_EQ(fighter.get_state(), EntityState::WAITING);
    }
    // A number without a clip changes nothing, so the last one goes on.
    fighter.play_motion(75);  // none of all
    EXPECT_EQ(fighter.current_clip(), "skill49");
    fighter.play_motion(123);
    EXPECT_EQ(fighter.get_state(), EntityState::ATTACKING);
    fighter.play_motion(255);
    EXPECT_EQ(fighter.get_state(), EntityState::DEAD);
}

TEST_F(EntityMotionsTest, SkillsHaveWordsAndFinerClips) {
    put("Assets/Models/PC/motion_alias.json", R"({"1": {"charyun": {}, "charyun_3": {"gr2": "wheel"}}})");
    EXPECT_EQ(nome_motion_skill(0, 3), "skill_jeongwi");
    EXPECT_EQ(nome_motion_skill(5, 35), "skill_sangong");
    EXPECT_EQ(nome_motion_skill(0, 33), "");
    // The smallest int must neither overflow nor reach outside the table.
    EXPECT_EQ(nome_motion_skill(1, std::numeric_limits<int>::min()), "");
    EXPECT_EQ(motion_skill(5, 33, 2).eventi, "skill_charyun_3");

    // The number sent is skill plus 25 per grade: 28 is skill 3 at grade 1, 53 the same at grade
    // 2. Only the latter has an entry of its own, charyun_3, and so plays the wheel clip.
    constexpr int THIRD = 3, A_GRADE = 25;
    give_clips(fighter, {{"wait", 1}, {"skill_charyun", 0.5}, {"skill_wheel", 0.5}});
    fighter.play_skill_motion(THIRD + A_GRADE);
    EXPECT_EQ(fighter.current_clip(), "skill_charyun");
    fighter.play_skill_motion(THIRD + 2 * A_GRADE);
    EXPECT_EQ(fighter.current_clip(), "skill_wheel");
    EXPECT_EQ(fighter.get_state(), EntityState::ATTACKING);
    // Longer than the clip's 0.5 s, so the blow is over.
    play(0.6);
    EXPECT_EQ(fighter.get_state(), EntityState::WAITING);
    fighter.play_skill_motion(7);  // there is none
    EXPECT_EQ(fighter.get_state(), EntityState::WAITING);
}

TEST_F(EntityMotionsTest, AClipTellsWhenItHits) {
    give_clips(fighter, {{"wait", 1}, {"attack", 1}, {"special_2", 1}});
    std::string told;
    const double began = now();
    fighter.motion_event.connect(&root, [&](const std::string& type, const std::string& data) {
        told += fill_text("%s%s at %.1f, ", type, data, now() - began);
    });
    fighter.play_attack();
    play(1.5);
    fighter._riproduci_animazione("special_2");
    play(1);
    // Type and data are joined without a blank. The second clip starts at 1.5, so its effect comes
    // 0.3 s and its hit 0.5 s into it.
    EXPECT_EQ(told, "hit at 0.4, effectspecial_attack_2 at 1.8, hit at 2.0, ");
}

}  // namespace
