// The whole client against the practice service: the player learns skills, puts them on his quickslots, and uses them.
#include "src/Client/Play/skill_use.h"

#include <glm/geometric.hpp>

#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/quickslots.h"
#include "src/Network/network_manager.h"
#include "src/Services/skill_database.h"
#include "src/UI/Character/skill_tree_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"
#include "tests/kit/fight_test.h"
#include "tests/kit/picture_test.h"

namespace {

constexpr int THREE_WAY_CUT = 1, SWORD_WHIRL = 3;  // the second one needs no target

class SkillUseTest : public FightTest {
protected:
    // Writes the level into the service's record, sends the whole list, and waits until the client
    // has it. Without the wait a skill could be refused as not yet learned.
    void learn(int skill, int level = 1) {
        told().character.skills[skill] = level;
        told().line.send(practice::say::skills(told().character));
        until([&] { return gc.skills[skill].level == level; });
    }
    // The service's count, not the client's: it falls only when a skill was really accepted.
    int sp() { return told().character.sp; }
    // Reads the text that hangs at the player's own figure; without one the answer is empty.
    std::string notice() const {
        const Node* shown = own().child("CodaInfo");
        return shown ? std::string(static_cast<const Label3D*>(shown)->text) : "";
    }
    // Nothing has happened, but this was told.
    void expect_refusal(int skill, const std::string& reason) {
        const int before = sp();
        gc.skill_use.usa_skill_id(skill);
        EXPECT_EQ(notice(), testo("CANNOT_SKILL_" + reason));
        EXPECT_FALSE(own().usando_skill);
        // Gives a packet sent by mistake the time to arrive and cost something. The points may
        // grow meanwhile, so they are only required not to fall.
        play(0.2);
        EXPECT_GE(sp(), before) << reason;
    }
    void drag(const Control& from, Vec2 to) {
        const Vec2 start = from.on_screen(from.size() / 2.0f);
        press(start);
        // A small move comes first, so that the press becomes a drag before the pointer jumps to
        // its goal. Each move gets a frame of its own.
        for (const Vec2& point : {start + Vec2(9, 0), to}) move(point), frame(FRAME);
        release(to);
        frame(FRAME);
    }
    // Slots count from 0: slot(2) is the one on F3.
    const Control& slot(int index) { return *gc.game_hud->quickslots->quickslot_buttons[size_t(index)]; }
    Vec2 middle(const Control& control) { return control.on_screen(control.size() / 2.0f); }
};

// Nobody has told him how.
TEST_F(SkillUseTest, FromTheFirstPointToTheFirstSkillOnF3) {
    Entity& dog = appears(OLD_GREYBACK, {1.2f, 0});
    the_tree.input.key({.key = Key::k});
    frame();
    SkillTreeUI& skills = *gc.skill_tree_ui;
    click(*skills.descendant<Button>("Learn_1"));
    until([&] { return gc.skills[THREE_WAY_CUT].level == 1; });
    drag(*skills.descendant<Button>("Skill_1"), middle(slot(2)));
    // Waits for the service's record, which shows that the drag was sent and not merely drawn.
    until([&] { return told().character.quickslots[2].type == QuickslotEntry::skill; });

    gc._target_entity_id = dog.entity_id;
    const int before = sp();
    the_tree.input.key({.key = Key::f3});
    EXPECT_TRUE(own().usando_skill);
    until([&] { return hurt(dog); });
    EXPECT_EQ(sp(), before - SkillDatabase::get_mana_cost(THREE_WAY_CUT));
    frame();
    EXPECT_EQ(*slot(2).descendant<Label>("CooldownLabel")->text, "CD");
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

// Each step removes the cause of the refusal before it and brings in the next one. The order
// therefore also tells which reason goes first.
TEST_F(SkillUseTest, WhatIsRefusedNeitherPlaysNorCosts) {
    expect_refusal(THREE_WAY_CUT, "NOT_YET_LEARN");
    learn(THREE_WAY_CUT);
    gc._target_entity_id = -1;
    expect_refusal(THREE_WAY_CUT, "NEED_TARGET");
    // This figure is spawned in the client's world alone, with a number chosen here; the service
    // isn't asked about it.
    gc.world_manager->spawn_entity(90000, own().position.x - 1, own().position.z, {.name = "Mirela", .vnum = 3});
    gc._target_entity_id = 90000;
    expect_refusal(THREE_WAY_CUT, "CANNOT_ATTACK");
    gc._target_entity_id = appears(OLD_GREYBACK, {1, 0}).entity_id;
    // Only the client's count is lowered, so the refusal must come from the client itself. It is
    // raised again, or the next case would meet the same reason.
    gc.points.set(POINT_SP, 3);
    expect_refusal(THREE_WAY_CUT, "NOT_ENOUGH_SP");
    gc.points.set(POINT_SP, 90);
    wear(60);
    expect_refusal(THREE_WAY_CUT, "NOT_MATCHABLE_WEAPON");
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

// For people, in build/pictures: skills_window and skills_drag.
TEST_F(SkillUseTest, SkillsInPictures) {
    // These levels aren't sent here: learn() adds the fourth skill and sends them all together.
    told().character.skills = {{1, 7}, {2, 20}, {3, 33}, {5, 40}};
    learn(4, 2);
    the_tree.input.key({.key = Key::k});
    gc.skill_use.usa_skill_id(4);
    frame();
    drawn_screen();  // asks for the pictures
    wait_for_pictures();
    play(2);
    const Control& icon = *gc.skill_tree_ui->descendant<Button>("Skill_2");
    move(middle(icon));
    frame();
    keep_picture("skills_window", drawn_screen());
    // The button stays pressed until the picture is taken, so the icon is still in hand.
    press(middle(icon));
    move(middle(icon) + Vec2(9, 0));
    move(middle(slot(3)));
    frame();
    keep_picture("skills_drag", drawn_screen());
}

// Whoever presses the key again and again gets each of them as early as the service allows it.
TEST_F(SkillUseTest, WaitsAreAsLongAsTheServices) {
    learn(SWORD_WHIRL);
    told().character.iq = 500;  // he won't run out of magic
    // The most he can have is asked after his iq was raised; the other way round he would be
    // filled to the old limit.
    told().character.sp = told().character.most_sp();
    told().refresh_points();
    // The client checks the points too, so it has to hear of them before the first try.
    until([&] { return gc.points[POINT_SP] > 1000; });
    int used = 0, before = sp();
    const double wait = SkillDatabase::get_cooldown(SWORD_WHIRL), began = now();
    while (used < 3) {
        gc.skill_use.usa_skill_id(SWORD_WHIRL);
        play(FRAME);
        // A drop in the service's points marks an accepted use; tries made too early leave them
        // alone.
        used += sp() < before;
        before = sp();
    }
    // Three uses have two waits between them, as the first comes at once: with a wait of 10
    // seconds it would be 20. A client that waits too long fails here, and so does one that is let
    // through too early.
    EXPECT_NEAR(now() - began, 2 * wait, 0.1);
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(SkillUseTest, HeWalksToWhomHeCantReach) {
    learn(THREE_WAY_CUT);
    Entity& far = appears(OLD_GREYBACK, {-6, 0});
    gc._target_entity_id = far.entity_id;
    gc.skill_use.usa_skill_id(THREE_WAY_CUT);
    // Six units are too far, so the skill is kept until he has come near. Walking somewhere else
    // gives it up, which is why it has to be asked for again below.
    EXPECT_TRUE(gc.skill_use.is_queued());
    gc.world_manager->walk_to(own().position + Vec3(5, 0, 0));  // he has changed his mind
    play(0.1);
    EXPECT_FALSE(gc.skill_use.is_queued());

    gc.skill_use.usa_skill_id(THREE_WAY_CUT);
    until([&] { return own().usando_skill; });
    // Checked at the moment the skill begins: he must have walked up to the target first.
    EXPECT_LT(glm::distance(own().position, far.position), 1.7f);
    until([&] { return hurt(far); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(SkillUseTest, HeFindsHisWayAroundAHouse) {
    const Vec2 inn = {535, 499};
    stand_at(inn - Vec2(12, 0));
    play(1);  // until its walls are there
    learn(THREE_WAY_CUT);
    // He stands 12 units on one side of the inn; 24 further on is 12 units on its other side, with
    // the house between them.
    Entity& far = appears(OLD_GREYBACK, {24, 0});
    gc._target_entity_id = far.entity_id;
    gc.skill_use.usa_skill_id(THREE_WAY_CUT);
    until([&] { return hurt(far); });
}

TEST_F(SkillUseTest, RidersHaveSkillsOfTheirOwn) {
    constexpr int WILD_ATTACK = 137;
    gc.network_manager.send_chat("/skillup 1");  // and so he has a branch
    gc.network_manager.send_chat("/ride");
    // Riding is complete when the mount is there and the sixth slot, the one on F6, holds the
    // rider's skill.
    until([&] { return own()._mount_node && gc.quickslots.skill_in(5) == WILD_ATTACK; });
    Entity& beast = appears(OLD_GREYBACK, {1.2f, 0});
    gc._target_entity_id = beast.entity_id;
    the_tree.input.key({.key = Key::f6});
    EXPECT_TRUE(own().usando_skill);
    until([&] { return hurt(beast); });
    play(0.1);
    keep_picture("skills_riding", drawn_screen());
    gc.network_manager.send_chat("/unmount");
    // Getting off takes the skill away again: its level falls back to 0.
    until([&] { return gc.skills[WILD_ATTACK].level == 0; });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(SkillUseTest, FullSlotsChangePlacesAndEmptyInTheWorld) {
    // Reads type and value from the service's record, so a change counts only when it has arrived
    // there.
    const auto content = [&](int index) {
        const practice::Quickslot& slot = told().character.quickslots[size_t(index)];
        return std::pair<int, int>(slot.type, slot.value);
    };
    // Type 1 is an item and its value the cell of the bag: {1, 0} points at the first cell and
    // becomes {1, 20} when the potions move to cell 20.
    const std::pair HEALTH = {1, 0}, MAGIC = {1, 1}, NOTHING = {0, 0};
    EXPECT_EQ(content(0), HEALTH);
    EXPECT_EQ(content(1), MAGIC);
    drag(slot(0), middle(slot(1)));
    until([&] { return content(1) == HEALTH; });
    EXPECT_EQ(content(0), MAGIC);
    // 300 units above the bar there is only the world, and a slot dropped there is emptied.
    drag(slot(0), middle(slot(0)) - Vec2(0, 300));
    until([&] { return content(0) == NOTHING; });

    // A potion keeps its slot, wherever it lies in the bag.
    gc.items.move_wanted.emit({.from = {ItemPlace::bag, 0}, .count = 10}, {ItemPlace::bag, 20});
    until([&] { return content(1) == std::pair(1, 20); });
    // The client's own copy must follow as well, for F2 is pressed in the client.
    until([&] { return gc._quickslot_data[1].value == 20; });
    // Wounded first, so that the potion has something to heal.
    told().hurt(50);
    const int before = told().hp;
    the_tree.input.key({.key = Key::f2});
    until([&] { return told().hp > before; });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
