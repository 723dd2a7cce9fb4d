/*
 * Drives the world manager with actors, ground items, keys, clicks and server messages, then
 * checks what it did to them. The usual course is to put actors on the ground, call the world or
 * press a key, let simulated time run and compare positions, clips and signals. The ground is a
 * slope whose height is x times SLOPE, so expected heights follow from x. Signals are counted
 * through handlers connected to the root. Time matters: play runs through many frames, while
 * tree().frame passes one frame of the given length.
 */
#include "src/World/world_manager.h"

#include <glm/geometric.hpp>

#include "engine/ui/line_edit.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Ground/ground_item.h"
#include "tests/kit/world_test.h"

namespace {

// Shared by the tests as the plain living monster; a test that needs another kind writes its own
// record in place.
const EntitySpawnRecord WOLF = {.name = "Wolf", .type = EntityType::MONSTER, .vnum = 101, .char_type = 0};

class WorldManagerTest : public WorldTest {};

// An actor's number is its identity in the world. Putting a number that is already there moves the
// same object and keeps its old name, so "Bear" is not taken over. A fading actor loses its number
// at once but lives on until the fade ends, which is why a second wolf can take number 5 while the
// first is still seen.
TEST_F(WorldManagerTest, ActorsComeAndGo) {
    const Ref<Entity> wolf = put(5, {14, 10}, WOLF);
    EXPECT_EQ(wolf->position, Vec3(14, 7, 10));
    EXPECT_EQ(&put(5, {20, 10}, {.name = "Bear"}), wolf);
    EXPECT_EQ(wolf->position, Vec3(20, 10, 10));
    EXPECT_EQ(wolf->entity_name, "Wolf");

    // It fades, and meanwhile another one of that number may come.
    world->remove_entity_fade(5);
    EXPECT_FALSE(world->get_entity(5));
    const Ref<Entity> second = put(5, {14, 10}, WOLF);
    EXPECT_NE(second, wolf);
    // Half transparent after 0.33 seconds means a fade of about two thirds of a second; the next
    // 0.5 seconds outlast it, and the reference to the freed wolf turns empty.
    play(0.33);
    const MeshNode* fur = wolf->descendant<MeshNode>();
    ASSERT_TRUE(fur);
    EXPECT_NEAR(fur->transparency, 0.5, 0.1);
    play(0.5);
    EXPECT_FALSE(wolf);
    EXPECT_TRUE(second);

    // Freeing the node directly must also take it out of the world's lookup, or the number would
    // lead to a dead object.
    second->free();
    EXPECT_FALSE(world->get_entity(5));
    put(6, {14, 10}, WOLF);
    world->spawn_ground_item(9, 10, 10, "Long Sword+4", 40);
    world->clear_all_entities();
    EXPECT_TRUE(world->entities().empty());
    EXPECT_FALSE(world->ground_item(9));
    // Number 5 was freed, 6 was cleared and 77 never existed; late messages for such numbers must
    // be harmless.
    for (const u32 gone : {5u, 6u, 77u}) {  // nothing happens
        world->move_entity(gone, 1, 1);
        world->entity_damage(gone, 10, 0);
        world->entity_dead(gone);
        world->remove_entity_fade(gone);
    }
}

TEST_F(WorldManagerTest, NobodyFloatsJumpsOrOvershoots) {
    Entity& wolf = put(5, {20, 10}, WOLF);
    int arrivals = 0;
    // The last argument is the travel time in milliseconds: 6 metres in 1000 give the speed of 6
    // checked below.
    world->move_entity(5, 26, 10, 1000);
    wolf.azione_dopo_arrivo = [&] { ++arrivals; };
    EXPECT_FLOAT_EQ(wolf.move_speed, 6);
    float last = wolf.world_position().x;
    // The run takes one second, and the remaining half would reveal a second arrival call. In
    // every frame the wolf must be on the slope, not go back, and advance no more than its speed
    // allows, with a tenth to spare.
    play(1.5, [&] {
        const Vec3 seen = wolf.world_position();
        EXPECT_NEAR(seen.y, seen.x * SLOPE, 0.01f);
        EXPECT_GE(seen.x, last - 0.001f);
        EXPECT_LT(seen.x - last, 6 * FRAME * 1.1);
        last = seen.x;
    });
    EXPECT_EQ(wolf.position, Vec3(26, 13, 10));
    EXPECT_EQ(wolf.world_position(), wolf.position);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(wolf.get_state(), EntityState::MOVING);

    world->move_entity(5, 40, 10);  // the speed stays; a frame that takes long doesn't carry it beyond
    // The 14 metres take 2.33 seconds at speed 6. Three unclamped steps of a second would end at
    // 44, so the last step has to stop at the target.
    for (int i = 0; i < 4; ++i) tree().frame(1);
    EXPECT_EQ(wolf.position.x, 40);

    give_clips(wolf, {{"wait", 1}, {"run", 1}, {"attack", 1}});
    world->move_entity(5, 60, 10);
    play(0.1);
    EXPECT_EQ(wolf.current_clip(), "run");
    // The way to 60 takes over three seconds, so the stun strikes in mid-run and has to replace
    // the running clip.
    world->entity_stun(5);
    play(0.1);
    EXPECT_EQ(wolf.current_clip(), "wait");
}

TEST_F(WorldManagerTest, TheServerCorrectsPlaces) {
    struct Case {
        float away;
        bool walks;
    };
    // A correction of half a metre is applied at once, as is one of 30 metres; those of 0.6 and
    // 29.9 are walked. No frame runs after the call, so a walking wolf is still at 20. Clearing
    // the world lets the next case start from there too.
    for (const auto& [away, walks] : {Case{0.5f, false}, Case{0.6f, true}, Case{29.9f, true}, Case{30, false}}) {
        Entity& wolf = put(5, {20, 10}, WOLF);
        world->sync_entity_position(5, 20 + away, 10);
        EXPECT_EQ(wolf.is_moving, walks) << away;
        EXPECT_EQ(wolf.position.x, walks ? 20 : 20 + away);
        world->clear_all_entities();
    }
    // For the player's own number a difference of 2 metres is ignored, and one of 2.1 puts him
    // there at once, with the height taken from the ground.
    own_vid = 1;
    world->sync_entity_position(1, 12, 10);
    EXPECT_EQ(player->position.x, 10);
    world->sync_entity_position(1, 12.1f, 10);
    EXPECT_EQ(player->position, Vec3(12.1f, 12.1f * SLOPE, 10));
}

TEST_F(WorldManagerTest, DamageHurtsAndShows) {
    own_vid = 1;
    Entity& wolf = put(5, {14, 10}, WOLF);
    int hits = 0;
    world->hit.connect(&root, [&](Vec3, const std::optional<Vec3>&) { ++hits; });
    struct Case {
        int damage, flag, type, left, hits;
    };
    constexpr int CRITICAL = 5, MISS = 6;
    // The cases run in order on one wolf, so hp and hits add up. A miss costs nothing and raises
    // no signal; the third case costs 10 hp, yet the hit count stays at 1.
    for (const Case& c : {Case{10, 0, 0, 90, 1}, {10, 4, MISS, 90, 1}, {10, 2, 4, 80, 1}, {20, 32, CRITICAL, 60, 2}}) {
        world->entity_damage(5, c.damage, c.flag, c.type);
        EXPECT_EQ(wolf.hp, c.left);
        EXPECT_EQ(hits, c.hits);
    }
    // Negative damage heals: 60 becomes 75. It raises no hit signal and plays no hurt clip, so the
    // final count is 3, from the two hits before and the critical one on the player.
    world->entity_damage(5, -15, 0);
    EXPECT_EQ(wolf.hp, 75);
    give_clips(*player, {{"damage_1", 1}});
    world->entity_damage(1, -30, 0);
    EXPECT_EQ(player->current_clip(), "");
    world->entity_damage(1, 30, 32, CRITICAL);
    EXPECT_EQ(player->current_clip(), "damage_1");
    EXPECT_EQ(hits, 3);
}

// ---- The player ----

TEST_F(WorldManagerTest, KeysAndStickMoveThePlayer) {
    int told = 0;
    world->player_moved.connect(&root, [&](float, float) { ++told; });
    // The key stays down until it is released further below, so the chat check runs with W still
    // held. Walking by key also ends a walk begun by a click.
    tree().input.key({.key = Key::w});
    world->click_moving = true;
    play(0.5);
    EXPECT_NEAR(player->position.z, 6, 0.2);  // 8 metres a second, away from the camera
    EXPECT_FALSE(world->click_moving);
    // One signal per frame: half a second at 60 frames a second.
    EXPECT_EQ(told, 30);

    LineEdit& chat = root.add<Layer>(1).add(line_edit{});
    screen.focus = chat;  // who writes doesn't walk
    play(0.2);
    EXPECT_EQ(told, 30);
    screen.focus = {};
    tree().input.key({.key = Key::w, .pressed = false});

    player->put_at({50, 25, 50});
    // The stick gives only the direction here: pushed to 0.2, it still moves him 4 metres in half
    // a second, the full 8 a second.
    world->analog_move = {0.2f, 0};
    play(0.5);
    EXPECT_NEAR(player->position.x, 54, 0.2);
    EXPECT_NEAR(player->position.y, player->position.x * SLOPE, 0.01);
    player->play_dead();
    play(0.1);
    EXPECT_EQ(world->analog_move, Vec2(0));
}

TEST_F(WorldManagerTest, AWallHoldsWhoRunsAgainstIt) {
    world->add(static_body{.position = {14, 5, 10}, .shape = SolidBox{{1, 20, 20}}});
    play(FRAME);
    int told = 0;
    world->player_moved.connect(&root, [&](float, float) { ++told; });
    world->analog_move = {1, 0};
    play(2);
    // The wall is 1 metre thick around x = 14, so its near face is at 13.5 and the player's middle
    // stops 0.35 metre before it. He still counts as walking and signals in each of the 120
    // frames, though he gets no further.
    EXPECT_NEAR(player->position.x, 13.15, 0.05);
    EXPECT_TRUE(player->walks());
    EXPECT_EQ(told, 120);
}

TEST_F(WorldManagerTest, ASlowFrameIsWalkedInShortSteps) {
    world->walk_to({10, 0, 13});
    // Three metres at 8 a second need 0.375 seconds, so arrival falls inside this single frame and
    // must be noticed there.
    tree().frame(0.5);
    EXPECT_NEAR(player->position.z, 13, 0.01);  // not 14
    EXPECT_FALSE(world->click_moving);

    int told = 0;
    world->player_moved.connect(&root, [&](float, float) { ++told; });
    tree().input.key({.key = Key::w});
    tree().frame(0.5);
    // One signal per short step, not per frame: this one frame gives 15.
    EXPECT_EQ(told, 15);
    const Vec3 before = player->position;
    tree().frame(3);
    // Three seconds at full speed would be 24 metres, so the time walked in one frame has to be
    // capped.
    EXPECT_LT(glm::distance(player->position, before), 4);  // nobody leaps after a pause
    tree().input.key({.key = Key::w, .pressed = false});
}

TEST_F(WorldManagerTest, ClicksChooseWhatLiesUnderThem) {
    Entity& wolf = put(5, {10, 4}, WOLF);
    world->spawn_ground_item(9, 13, 8, "Long Sword", 40);
    play(0.1);
    std::vector<u32> actors, items;
    world->entity_clicked.connect(&root, [&](u32 vid) { actors.push_back(vid); });
    world->ground_item_clicked.connect(&root, [&](u32 vid) { items.push_back(vid); });
    // The result is dereferenced unchecked, so the place must be within the camera's picture.
    const auto on_screen = [&](Vec3 place) { return *active_camera()->on_picture(place); };
    const Vec2 fur = on_screen(wolf.position + UP), sword = on_screen(world->ground_item(9)->position);
    EXPECT_EQ(world->entita_sotto(fur), 5u);
    press(fur);
    press(sword);
    EXPECT_EQ(actors, std::vector{5u});
    EXPECT_EQ(items, std::vector{9u});

    // The window is 100 wide and high with the wolf's point at its centre. It is laid out by hand
    // because no frame runs before the press.
    Control& window = root.add<Layer>(1).add(control{.place = {.offset = fur - Vec2(50)}, .min_size = Vec2(100)});
    window.name = "Bag";
    screen.lay_out();
    press(fur);
    EXPECT_TRUE(logged("click bloccat da UI: Bag"));
    world->touch_mode = true;
    press(sword);
    // Neither the press on the window nor the one in touch mode chose anything; in touch mode
    // choosing is left to handle_tap.
    EXPECT_EQ(actors.size() + items.size(), 2);
    world->handle_tap(sword);
    EXPECT_EQ(items.size(), 2);
}

TEST_F(WorldManagerTest, TellsWhoIsNear) {
    Entity& wolf = put(5, {12, 10}, WOLF);
    Entity& dead = put(6, {13, 10}, WOLF);
    Entity& other = put(7, {14, 10}, {.name = "Mirela"});
    put(8, {40, 10}, WOLF);
    dead.die();
    other.die();
    using Actors = std::vector<Entity*>;
    // The dead are left out unless the third argument asks for them, and number 8, 30 metres away,
    // is beyond the radius. The search for players differs: it returns the dead Mirela too.
    EXPECT_EQ(world->get_entities_in_radius(player->position, 10), Actors({&wolf}));
    EXPECT_EQ(world->get_entities_in_radius(player->position, 10, true), Actors({&wolf, &dead, &other}));
    EXPECT_EQ(world->get_monsters_in_radius(player->position, 10), Actors({&wolf}));
    EXPECT_EQ(world->get_players_in_radius(player->position, 10), Actors({&other}));
}

TEST_F(WorldManagerTest, TabGoesFromOneToTheOther) {
    std::vector<u32> chosen;
    world->entity_clicked.connect(&root, [&](u32 vid) { chosen.push_back(vid); });
    const auto tab = [&] { tree().input.key({.key = Key::tab}); };
    tab();
    put(7, {61, 10}, WOLF);
    tab();
    EXPECT_TRUE(chosen.empty());
    put(5, {12, 10}, WOLF);
    tab();
    tab();
    put(6, {15, 10}, {.type = EntityType::NPC});
    tab();
    tab();
    // Number 7, 51 metres off, is too far to be chosen. Alone, 5 is chosen again and again; once
    // the NPC is there, the key goes on to 6 and then back to 5.
    EXPECT_EQ(chosen, (std::vector<u32>{5, 5, 6, 5}));

    EXPECT_EQ(world->mostro_piu_vicino(), 5u);
    EXPECT_FALSE(world->mostro_piu_vicino(2));
    world->entity_dead(5);
    // The NPC is still near, but only monsters count here, and the wolf 51 metres away is out of
    // reach.
    EXPECT_FALSE(world->mostro_piu_vicino());
    put(8, {11, 10}, {.name = "Companion"}).notes.set(BuffCompanion());
    chosen.clear();
    tab();
    tab();
    EXPECT_EQ(chosen, (std::vector<u32>{6, 6})) << "a slain beast is no target, nor is a companion";
}

TEST_F(WorldManagerTest, WhoIsFarAwayIsHidden) {
    // The player stands at z = 10, so the wolf is 101 metres away and hidden, then 99 and visible
    // again. The 0.6 seconds give the world time to notice the change.
    Entity& wolf = put(5, {10, 111}, WOLF);
    play(0.6);
    EXPECT_FALSE(wolf.visible);
    wolf.position.z = 109;
    play(0.6);
    EXPECT_TRUE(wolf.visible);
}

TEST_F(WorldManagerTest, ItemsLieOnTheSlope) {
    // Item 40 gets its model from this table, which must be in place before the item is spawned.
    put("Assets/Data/drop_modelli.json", R"({"40": "Assets/Models/Monsters/wolf.glb"})");
    world->spawn_ground_item(9, 13, 8, "Long Sword", 40);
    const Node3D& model = *world->ground_item(9)->descendant<MeshNode>()->above()->above();
    const Box box = box_of_meshes(model);
    float lowest = 9;
    for (const Vec3& corner :
         {box.low,
          box.high,
          Vec3(box.low.x, box.low.y, box.high.z),
          Vec3(box.low.x, box.high.y, box.low.z),
          Vec3(box.high.x, box.low.y, box.low.z)}) {
        // Taking the ground's height at the corner's own x gives its gap to the slope instead of
        // its world height. The smallest gap must be zero: above that the item floats, below it
        // sinks in.
        const Vec3 there = model.world_transform() * Vec4(corner, 1);
        lowest = std::min(lowest, there.y - there.x * SLOPE);
    }
    EXPECT_NEAR(lowest, 0, 0.01f);
}

// The colour follows the number at the end, so the earlier plus in "A + B +3" must not mislead it.
// The last number doesn't fit in 32 bits and must still give a colour instead of failing.
TEST(GroundItemTest, ImprovedItemsHaveColours) {
    const std::pair<const char*, Color> names[] = {
        {"Sword", {1, 1, 1}},
        {"Sword+0", {1, 1, 1}},
        {"A + B +3", {0.3f, 1, 0.3f}},
        {"Sword+4", {0.3f, 0.5f, 1}},
        {"Sword+7+9", {1, 0.6f, 0.1f}},
        {"Sword+99999999999", {1, 0.2f, 0.2f}},
    };
    for (const auto& [name, color] : names) EXPECT_EQ(GroundItem::colore_nome(name), color) << name;
}

}  // namespace
