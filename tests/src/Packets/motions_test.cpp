// What others do when the server says so.
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Network/opcodes.h"
#include "src/Packets/packet_handler.h"
#include "src/World/server_places.h"
#include "tests/kit/world_test.h"

namespace {

// Movement packets go through the handler with their named opcodes, and the wolf, a companion and
// the player are checked for place, state and clip. move() and sync() write the packets, and
// play() lets walks and strikes go on. The world and the own vid must be set before the first
// packet, since the player's own moves are treated differently from those of others. One test
// needs none of this and only turns a place into the numbers that are sent.
class MotionsTest : public WorldTest {
protected:
    static constexpr u32 OWN = 1, WOLF = 5;
    enum Function : u8 { STOP, MOVE, ATTACK, COMBO };

    MotionsTest() {
        gc.world_manager = world;
        gc.game_manager.player_id = own_vid = OWN;
        give_clips(wolf, {{"wait", 1}, {"run", 1}, {"attack", 0.5}});
    }
    void tell(const Bytes& packet) { handler._handle_game_packet(packet[0], packet); }
    void move(u32 vid, Function function, Vec2 to, u32 duration = 0, u8 direction = 0) {
        const u32 x = u32(to.x * 100), y = u32(to.y * 100);
        tell(packet_of(GC_MOVE, function, u8(0), direction, vid, x, y, u32(0), duration));
    }
    // The packet is cut or filled up to the announced size, so with 26 the last byte of the second
    // record is really missing.
    void sync(u16 size, const std::vector<std::array<u32, 3>>& records) {
        Bytes packet = packet_of(GC_SYNC_POSITION, size);
        for (const auto& [vid, x, y] : records) append(packet, packet_of(vid, x, y));
        packet.resize(size);
        tell(packet);
    }

    GameClient gc;
    PacketHandler handler{gc};
    Entity& wolf = put(WOLF, {14, 10}, {.name = "Wolf", .type = EntityType::MONSTER, .vnum = 101, .char_type = 0});
};

// 12.5 metres become 1250 and the height is left out. 4e7 metres would be 4,000,000,000
// centimetres, too many for a signed 32-bit number, so the value stops at 2,000,000,000.
TEST(ServerPlaces, AreToldAsFarAsTheNumbersReach) {
    const auto [x, y] = place_to_tell({12.5f, 3, 4e7f});
    EXPECT_EQ(x, 1250);
    EXPECT_EQ(y, 2'000'000'000);
}

TEST_F(MotionsTest, WhoIsFarWalksThereAndThenStrikes) {
    constexpr u8 NORTH = 36;  // half a turn
    move(WOLF, ATTACK, {14, 10.4f}, 0, NORTH);
    // 0.4 metres are not worth a walk, so the strike begins in the same moment.
    EXPECT_EQ(wolf.get_state(), EntityState::ATTACKING);
    EXPECT_FLOAT_EQ(wolf.position.z, 10.4f);
    EXPECT_FLOAT_EQ(wolf.position.y, 14 * SLOPE);
    play(0.6);

    move(WOLF, ATTACK, {14, 11}, 0, NORTH);
    // 0.6 metres have to be walked. The state changes to the strike only once the wolf has
    // arrived, with nothing more from the server.
    EXPECT_EQ(wolf.get_state(), EntityState::MOVING);
    play(0.3);
    EXPECT_EQ(wolf.get_state(), EntityState::ATTACKING);
    EXPECT_EQ(wolf.current_clip(), "attack");
    // The sign of a quaternion says nothing about the turn, hence the absolute value.
    EXPECT_NEAR(std::abs(glm::dot(wolf.rotation, turn_as_told(180))), 1, 0.001f);
}

TEST_F(MotionsTest, StopsAreWalkedTo) {
    struct Case {
        float way;
        bool walks;
    };
    // 0.4 and 51 metres end in a jump and 20 metres in a walk, which has not yet moved the wolf
    // when the place is read.
    for (const auto& [way, walks] : {Case{0.4f, false}, {20, true}, {51, false}}) {
        wolf.put_at({14, 7, 10});
        move(WOLF, STOP, {14, 10 + way});
        EXPECT_EQ(wolf.is_moving, walks) << way;
        EXPECT_FLOAT_EQ(wolf.position.z, walks ? 10 : 10 + way);
    }
    wolf.put_at({14, 7, 10});
    move(WOLF, MOVE, {16, 10}, 500);
    // The speed follows from way and duration: 2 metres in 0.5 seconds.
    EXPECT_FLOAT_EQ(wolf.move_speed, 4);
    move(OWN, MOVE, {30, 10}, 500);
    play(0.5);
    // An order for the own vid must not pull the player along.
    EXPECT_FLOAT_EQ(player->position.x, 10);
}

TEST_F(MotionsTest, CompanionsUseTheSkillsOfTheirClass) {
    constexpr u32 COMPANION = 9, FOURTH_SKILL = 94;
    // The figure for race 3 is laid out before somebody of that race is put into the world.
    put(body_of_race(3), as_text(figure_file()));
    Entity& shaman = put(COMPANION, {12, 10}, {.type = EntityType::PLAYER, .vnum = 3});
    give_clips(shaman, {{"skill_hosin", 1}});
    // The skill's number comes before the vid. Together with the race it must lead to this one
    // clip.
    tell(packet_of(GC_BUFF_NPC_USE_SKILL, FOURTH_SKILL, COMPANION, u32(35)));
    EXPECT_EQ(shaman.current_clip(), "skill_hosin");
}

TEST_F(MotionsTest, PlacesAreCorrected) {
    // 11.5 metres against 10 is a difference of 1.5, which is left alone; the 2.5 further down are
    // corrected.
    sync(15, {{OWN, 1150, 1000}});
    EXPECT_FLOAT_EQ(player->position.x, 10);  // small differences stay
    sync(26, {{OWN, 1250, 1000}, {WOLF, 9000, 1000}});
    EXPECT_FLOAT_EQ(player->position.x, 12.5f);
    EXPECT_FLOAT_EQ(wolf.position.x, 14);  // half a record
    sync(27, {{OWN, 1250, 1000}, {WOLF, 9000, 1000}});
    EXPECT_FLOAT_EQ(wolf.position.x, 90);
}

}  // namespace
