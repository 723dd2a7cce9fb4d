// From the selection into the village, and over its hills, with the practice service at the other end. Leaves pictures
// in build/pictures, as world_...
#include <chrono>
#include <glm/geometric.hpp>
#include <thread>

#include "engine/net/packet_writer.h"
#include "engine/scene/instanced_mesh.h"
#include "src/Client/Entry/world_assembly.h"
#include "src/Packets/packet_handler.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"

namespace {

class IntoTheWorldTest : public ClientTest {
protected:
    // In metres, with the height in y; the server's flat x and y are x and z here.
    Vec3 place() const { return gc.world_manager->get_player_position(); }
};

TEST_F(IntoTheWorldTest, OneArrivesAndWalks) {
    enter_game();
    WorldManager& world = *gc.world_manager;
    const practice::Player& told = arvid();
    // The service counts in hundredths of a metre, so its place is divided by 100 before the two
    // are compared.
    EXPECT_NEAR(place().x, told.at.x / 100, 0.01f);
    EXPECT_NEAR(place().z, told.at.y / 100, 0.01f);
    EXPECT_EQ(world.player_id, told.vid);
    EXPECT_EQ(world.player_node->player_name, "Arvid");
    // The player's own character is kept in player_node and isn't listed among the entities under
    // his id.
    EXPECT_FALSE(world.get_entity(told.vid));
    EXPECT_GT(world.entities().size(), 5u);
    const auto built = [](const std::string& line) { return line.starts_with("[Player]") && line.ends_with("loaded"); };
    EXPECT_EQ(std::ranges::count_if(log, built), 1) << "once he is dressed";
    look("world_arrival");

    // He says where he goes; the service refuses what no walker can do.
    const Vec3 start = place();
    the_tree.input.hold("move_down", true);
    pass(2);
    the_tree.input.hold("move_down", false);
    // After the key is released he gets time to come to rest, so that the place the service knows
    // can be compared with the one on the screen, to within a metre.
    pass(1);
    EXPECT_GT(glm::distance(start, place()), 3);
    EXPECT_LT(glm::distance(told.at / 100.0f, Vec2(place().x, place().z)), 1);
    EXPECT_EQ(mistakes(), std::vector<std::string>());
    look("world_walked");
}

TEST_F(IntoTheWorldTest, MonstersWander) {
    enter_game();
    // The first monster in the world's list, or null. Here one must be known on arrival, as its
    // position is read at once; after the warp the same search tells whether monsters have
    // appeared again.
    const auto monster = [&]() -> Entity* {
        for (Entity* actor : gc.world_manager->entities())
            if (actor->entity_type == EntityType::MONSTER) return actor;
        return nullptr;
    };
    const Vec3 den = monster()->position;
    // He is set 6 metres beside the monster's place, turned back into the server's hundredths.
    arvid().warp("map_a2", 100.0f * Vec2(den.x, den.z + 6));
    until([&] { return glm::distance(place(), den) < 8 && monster(); });

    std::map<u32, Vec3> places;
    for (const Entity* actor : gc.world_manager->entities()) places[actor->entity_id] = actor->position;
    for (int i = 0; i < 100; ++i) {
        frame(0.05);
        // The frames advance the game's own clock; the sleep lets real time go by as well, at
        // least 100 milliseconds over the loop.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    int moved = 0;
    for (const Entity* actor : gc.world_manager->entities()) {
        // The comparison adds 1 for an actor that is now more than half a metre from where it was,
        // otherwise 0.
        moved += glm::distance(places[actor->entity_id], actor->position) > 0.5f;
        const Vec3 at = actor->position;
        EXPECT_NEAR(at.y, gc.world_manager->calcola_altezza_terreno(at.x, at.z), 0.05f) << actor->entity_name;
    }
    EXPECT_GT(moved, 3);
    look("world_monsters");
}

TEST_F(IntoTheWorldTest, GatesLeadToTheOtherMap) {
    enter_game();
    int nodes = 0;
    // The first round sets the measure and the later ones must stay near it, so a map that left
    // nodes behind at each change would show up as a growing count.
    for (int i = 0; i < 3; ++i) {
        for (const char* map : {"map_b2", "map_a2"}) {
            warp(map);
            const Vec2 told = arvid().at / 100.0f;
            EXPECT_LT(glm::distance(told, Vec2(place().x, place().z)), 0.1f);
            EXPECT_EQ(gc.children<WorldManager>().size(), 1u);
            EXPECT_EQ(gc.world_manager->player_node->player_name, "Arvid");
            if (i == 0) look(std::string("world_") + map);
        }
        // Those who stand around differ from visit to visit, so everything below Entities is taken
        // off the count. Of 5000 remaining nodes, a fiftieth allows a difference of 100.
        const int others = int(gc.world_manager->at("Entities")->descendants().size());
        if (i == 0) nodes = Node::count() - others;
        else EXPECT_NEAR(Node::count() - others, nodes, nodes / 50) << i;
    }
}

// Refused, unanswered, or with the line cut on the way: by himself he comes to where he was going.
TEST_F(IntoTheWorldTest, BrokenWaysEndInTheGameToo) {
    using enum practice::PracticeService::Login;
    enter_game();
    const std::vector<std::function<void()>> troubles = {
        [&] { service->refuse_next_login = "FULL"; },
        [&] { service->next_login = is_ignored; },
        [&] { service->next_login = ends_the_line; },
    };
    std::string map = "map_a2";
    for (const auto& trouble : troubles) {
        // The two maps take turns, so the three troubles happen on the way to map_b2, map_a2 and
        // map_b2 again.
        map = map == "map_a2" ? "map_b2" : "map_a2";
        // Set before the warp, because it applies to the next login, which the change of map
        // brings about.
        trouble();
        arvid().warp(map);
        // The login screen has to be seen first: it shows that the way really broke. From there on
        // the test gives no input until he plays on the map he was going to.
        until([&] { return gc.login_ui; });
        until([&] { return playing(map); });
        EXPECT_EQ(gc.world_manager->player_node->player_name, "Arvid");
    }
}

TEST_F(IntoTheWorldTest, AnotherMapMayTakeThePlaceOfThisOne) {
    enter_game();
    // Held from before the change, to show below that the same world takes in the new map instead
    // of being replaced by another.
    const Ref<WorldManager> world = gc.world_manager;
    const MapIndexEntry older = *std::ranges::find(gc.map_manager._maps, "map_c1_new", &MapIndexEntry::name);
    // 51200 on both axes, which is 512 metres in from the map's corner.
    const Vec2 there = Vec2(older.base_x, older.base_y) + Vec2(51200);
    gc.worlds.change_map(int(there.x), int(there.y));
    // Whoever was around is gone as soon as the change begins, before the new map is ready.
    EXPECT_TRUE(world->entities().empty());
    until([&] { return playing("map_c1_new"); });
    EXPECT_EQ(gc.world_manager, world);
    EXPECT_EQ(gc._minimap_base_x, older.base_x);
    // This map's water is built as another node than the one named AcquaKalvo, and only one of the
    // two may be there.
    EXPECT_FALSE(world->child("AcquaKalvo"));
    EXPECT_TRUE(world->child("Acqua"));
    EXPECT_GT(world->child<InstancedMesh>("FoliageGenerator")->instances.size(), 100u);
    world->set_player_position(there.x / 100, there.y / 100);
    pass(3);
    look("world_older_map");
}

// ---- What the server says, at places that are close to the limits ----

class ToldTest : public IntoTheWorldTest {
protected:
    ToldTest() { enter_game(); }
    // Hands the packet straight to the handler, as if it had just come in; its first byte says
    // which kind it is. The practice service knows nothing of it.
    void tell(const Bytes& packet) { gc.packet_handler->_handle_game_packet(packet[0], packet); }
    // The place is given in metres and sent in whole hundredths. The cut fraction can shift it by
    // up to a centimetre, hence the small tolerances in the tests.
    Bytes appears(u32 vid, Vec2 at, int type, int race) const {
        const Vec2 server = at * 100.0f;
        const auto flags_and_affects = std::array<u8, 9>();
        const u16 speed = 150;
        return packet_of(
            u8(1),
            vid,
            f32(270),
            u32(server.x),
            u32(server.y),
            u32(0),
            u8(type),
            u16(race),
            speed,
            u8(100),
            flags_and_affects
        );
    }
    Bytes moves(u32 vid, Vec2 at, int function) const {
        const Vec2 server = at * 100.0f;
        return packet_of(GC_MOVE, u8(function), u8(14), u8(54), vid, u32(server.x), u32(server.y), u32(0), u32(0));
    }
    Vec2 here() const { return {place().x, place().z}; }
};

TEST_F(ToldTest, OnlyHisOwnAppearancePlacesHim) {
    constexpr u32 OTHER = 70000;
    const u32 own = gc.game_manager.player_id;
    const Vec2 start = here();
    // Set by hand, as if he were still waiting for his own character. Another's appearance has to
    // leave it set, and his own clears it.
    gc._attesa_primo_character = true;
    tell(appears(OTHER, start + Vec2(9, 0), 6, 1));
    EXPECT_TRUE(gc._attesa_primo_character);
    EXPECT_TRUE(gc.world_manager->get_entity(OTHER));
    EXPECT_EQ(here(), start);

    tell(appears(own, start + Vec2(5, 0), 6, 4));
    EXPECT_FALSE(gc._attesa_primo_character);
    EXPECT_NEAR(here().x, start.x + 5, 0.02f);
    // The angle of 270 in the packet makes him look along negative x.
    EXPECT_NEAR(gc.world_manager->player_node->get_facing_vector().x, -1, 0.01f);

    // A small difference leaves him where he is, a larger one moves him: 2.9 metres is ignored,
    // 3.1 is obeyed, which takes him from start + 5 to start + 8.1.
    tell(appears(own, here() + Vec2(2.9f, 0), 6, 4));
    EXPECT_NEAR(here().x, start.x + 5, 0.02f);
    tell(appears(own, here() + Vec2(3.1f, 0), 6, 4));
    EXPECT_NEAR(here().x, start.x + 8.1f, 0.03f);
    EXPECT_FALSE(gc.world_manager->get_entity(OTHER));  // whoever was around the old place
}

TEST_F(ToldTest, OthersStrikeWhereTheServerSaysSo) {
    constexpr u32 WOLF = 70001;
    constexpr int WAIT = 0, ATTACK = 2;
    struct Case {
        float away;
        int function;
        bool walks;
    };
    // The cases lie on either side of the limits. A strike from 0.4 metres away sets the wolf
    // there at once, from 0.6 it walks. Without a strike it walks 20 metres, but at 51 it is
    // simply put in place.
    for (const auto& [away, function, walks] : {
             Case{0.4f, ATTACK, false},
             Case{0.6f, ATTACK, true},
             Case{0.4f, WAIT, false},
             Case{20, WAIT, true},
             Case{51, WAIT, false},
         }) {
        const Vec2 start = here();
        tell(appears(WOLF, start, 0, 101));
        Entity& wolf = *gc.world_manager->get_entity(WOLF);
        tell(moves(WOLF, start + Vec2(away, 0), function));
        EXPECT_EQ(wolf.is_moving, walks) << away;
        // No frame has run since the packet, so a wolf that walks is still at the start, and one
        // that was placed is already at its goal.
        EXPECT_NEAR(wolf.position.x, start.x + (walks ? 0 : away), 0.02f) << away;
        // The next case uses the same id and needs a wolf that starts afresh.
        wolf.free();
    }
    tell(moves(gc.game_manager.player_id, here() + Vec2(9, 0), WAIT));  // he knows himself where he walks
    EXPECT_FALSE(gc.world_manager->is_moving);
}

}  // namespace
