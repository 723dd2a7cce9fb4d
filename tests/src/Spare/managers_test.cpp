// What stands ready beside the game, though nothing calls it.
#include "engine/files/user_data.h"
#include "engine/scene/light.h"
#include "engine/scene/particle_emitter.h"
#include "src/Spare/combat_manager.h"
#include "src/Spare/key_bindings.h"
#include "src/Spare/lod_manager.h"
#include "src/Spare/npc_batcher.h"
#include "src/Spare/quest_manager.h"
#include "src/Spare/ui_manager.h"
#include "tests/kit/user_data_test.h"

namespace {

using Names = std::vector<std::string>;

class SpareManagersTest : public UserDataTest {};

TEST_F(SpareManagersTest, KeysAreKeptInTheirFile) {
    // Code 76 is Key::l and replaces the default of "quest". "dance" is no known action and stays
    // without a key, and a value that is no number leaves "skills" at its default.
    user_data.write("keybindings.cfg", "[keybindings]\nquest=76\ndance=77\nskills=\"?\"\n");
    KeyBindings bindings;
    EXPECT_EQ(bindings.get_key("quest"), Key::l);
    EXPECT_EQ(bindings.get_key("skills"), Key::k);
    EXPECT_EQ(bindings.get_key_name("dance"), "Nessuno");
    EXPECT_TRUE(bindings.is_action_pressed({.key = Key::l}, "quest"));
    // A key held down repeats, and a repeat must not set off the action again.
    EXPECT_FALSE(bindings.is_action_pressed({.key = Key::l, .repeated = true}, "quest"));
    bindings.set_key("guild", Key::x);
    bindings.reset_key("quest");
    bindings.save();
    // New objects read the file afresh, so these lines check what was saved: the changed key and
    // the restored default.
    EXPECT_EQ(KeyBindings().get_key("guild"), Key::x);
    EXPECT_EQ(KeyBindings().get_key("quest"), Key::j);
}

TEST_F(SpareManagersTest, DistanceHidesPartsAndThenTheWhole) {
    LODManager& detail = root.add<LODManager>();
    Node3D& fire = root.add(node3d{}(particle_emitter{}, lamp{}));
    detail.register_node(fire);
    // Registering twice must count once, or the totals below would be 2.
    detail.register_node(fire);
    // Moves the player along x, gives the manager half a second to look again, and counts how many
    // of the three are visible: the node, its emitter and its lamp.
    const auto seen_from = [&](float away) {
        detail.update_player_position({away, 0, 0});
        pass(0.5);
        return int(fire.visible) + fire.child<ParticleEmitter>()->visible + fire.child<Lamp>()->visible;
    };
    EXPECT_EQ(seen_from(19), 3);
    // The limits belong to the farther side: at 19 all three show, at exactly 20 one part is gone,
    // at 40 the other, and at 80 the node itself.
    EXPECT_EQ(seen_from(20), 2);
    EXPECT_EQ(seen_from(40), 1);
    EXPECT_EQ(seen_from(80), 0);
    EXPECT_EQ(detail.get_stats().hidden, 1);
    EXPECT_EQ(seen_from(5), 3);
    // The manager isn't told of the freed node. It still counts it until its next look, which must
    // notice that the node is gone and not touch it.
    fire.free();
    EXPECT_EQ(detail.get_stats().total, 1);
    pass(0.5);
    EXPECT_EQ(detail.get_stats().total, 0);
}

TEST_F(SpareManagersTest, CrowdsAreDrawnByVnum) {
    NPCBatcher& crowd = root.add<NPCBatcher>();
    const auto body = make_mesh({box_surface(Vec3(1))});
    for (int i = 0; i < 32; ++i) EXPECT_TRUE(crowd.add_npc_instance(20016, body, Mat4(1)));
    // A group holds 32 bodies of one vnum, and one more is refused. Another vnum has its own
    // group, so 20017 still fits and the total is 33.
    EXPECT_FALSE(crowd.add_npc_instance(20016, body, Mat4(1)));
    EXPECT_TRUE(crowd.add_npc_instance(20017, body, Mat4(1)));
    EXPECT_EQ(crowd.get_total_instances(), 33);
    // The bodies stand at the origin, as Mat4(1) moves nothing; from 81 away the group is hidden.
    crowd.set_player_pos({81, 0, 0});
    pass(1);
    EXPECT_FALSE(crowd.child<InstancedMesh>()->visible);
    crowd.clear_all();
    EXPECT_EQ(crowd.get_group_count(), 0);
}

TEST_F(SpareManagersTest, QuestsCountWhatTheyAskFor) {
    QuestManager quests;
    int news = 0;
    quests.quest_updated.connect(&quests, [&](int, const QuestProgress&) { ++news; });
    // The quest has no name, so it is called by its number. Its one objective asks for two of
    // target 101 and gives no kind.
    const Json info = parse_json(R"({"rewards": {"gold": 5}, "objectives": [{"target_id": 101, "count": 2}]})").value;
    EXPECT_TRUE(quests.accept_quest(7, info));
    EXPECT_FALSE(quests.accept_quest(7, info));
    // The same number as an item must not count, since an objective without a kind means monsters.
    // Of three kills just two are news, because progress stops at the count of 2.
    quests.on_item_collected(101);
    for (int wolf = 0; wolf < 3; ++wolf) quests.on_monster_killed(101);
    EXPECT_EQ(news, 2);
    ASSERT_TRUE(quests.get_quest(7));
    EXPECT_EQ(quests.get_quest(7)->name, "Quest 7");
    EXPECT_EQ(quests.get_quest(7)->state, QuestState::COMPLETED);
    // Completing hands back the rewards and ends the quest, after which progress reported for it
    // is ignored.
    EXPECT_EQ(quests.complete_quest(7).get("gold", 0), 5);
    EXPECT_TRUE(quests.is_quest_completed(7) && !quests.is_quest_active(7));
    quests.update_quest_progress(7, 0, 1);
    EXPECT_EQ(news, 2);
}

TEST_F(SpareManagersTest, BlowsAndSkillsRest) {
    CombatManager& fight = root.add<CombatManager>();
    Names said;
    int blows = 0;
    fight.combat_log.connect(&fight, [&](const std::string& line) { said.push_back(line); });
    fight.damage_dealt.connect(&fight, [&](int, int, int) { ++blows; });
    fight.attack();
    // Both calls fail, so || runs them both, and their messages come in this order. Skill 9 is
    // unknown and skill 1 needs a target, while skill 3 works without one but must then rest.
    EXPECT_FALSE(fight.use_skill(9) || fight.use_skill(1));
    EXPECT_TRUE(fight.use_skill(3));
    EXPECT_FALSE(fight.use_skill(3));
    EXPECT_EQ(
        said,
        Names(
            {"Nessun bersaglio selezionato",
             "Skill sconosciuta: 9",
             "Skill richiede un bersaglio",
             "Skill usata: Cura",
             "Skill in cooldown: 10.0s"}
        )
    );
    fight.set_target(5);
    fight.attack();
    // The second blow comes too soon after the first and is dropped. Attacking by itself adds two
    // more within the 2 seconds.
    fight.attack();
    EXPECT_EQ(blows, 1);
    fight.start_auto_attack();
    pass(2);
    EXPECT_EQ(blows, 3);
    // The death of the target ends the automatic attack, so ten more seconds bring no blow. They
    // also outlast the ten seconds that skill 3 rests.
    fight.handle_entity_death(5);
    pass(10);
    EXPECT_EQ(blows, 3);
    EXPECT_TRUE(fight.is_skill_ready(3));
}

TEST_F(SpareManagersTest, TheTopmostWindowClosesFirst) {
    UIManager windows;
    Layer& layer = root.add<Layer>(1);
    for (const char* name : {"a", "b"}) windows.register_window(name, layer.add<Control>(control{.visible = false}));
    windows.open_window("a");
    windows.open_window("b");
    // No window was registered as "c", so this opens nothing and isn't listed.
    windows.open_window("c");
    EXPECT_EQ(windows.get_open_windows(), Names({"a", "b"}));
    // The manager isn't told that "b" was hidden. Closing the topmost must pass over it and close
    // "a", or the call would seem to do nothing; after that none is left to close.
    layer.children<Control>().back()->visible = false;  // by another hand
    EXPECT_TRUE(windows.close_top_window());
    EXPECT_FALSE(windows.is_window_open("a") || windows.close_top_window());
    windows.toggle_window("a");
    windows.close_all();
    EXPECT_EQ(windows.get_open_count(), 0u);
}

}  // namespace
