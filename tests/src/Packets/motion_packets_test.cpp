// What others do when the server says so.
#include "src/Packets/motion_packets.h"

#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Packets/packet_handler.h"
#include "src/World/server_places.h"
#include "tests/kit/world_test.h"

namespace {

// Movement packets are written byte by byte, with plain numbers as headers, and given to the
// handler, after which the wolf and the player are checked for place, state and clip. move() and
// sync() turn metres or records into packets, and play() lets time go by for walks and strikes.
// The wolf is a member and so exists before the constructor's body gives it clips. Its attack
// lasts 0.5, which the waiting times below build on.
class MotionPacketsTest : public WorldTest {
protected:
    static constexpr u32 OWN = 1, WOLF = 5;
    enum Function : u8 { STOP, MOVE, ATTACK, COMBO };

    MotionPacketsTest() {
        gc.world_manager = world;
        gc.game_manager.player_id = world->player_id = OWN;
        give_clips(wolf, {{"wait", 1}, {"run", 1}, {"attack", 0.5}});
    }
    void tell(const Bytes& packet) { handler._handle_game_packet(packet[0], packet); }
    // Places go out as whole centimetres without a sign, so they must not be negative.
    void move(u32 vid, Function function, Vec2 to, u32 duration = 0, u8 direction = 0) {
        const u32 x = u32(to.x * 100), y = u32(to.y * 100);
        tell(packet_of(u8(3), function, u8(0), direction, vid, x, y, u32(0), duration));
    }
    // The size is given apart from the records, so a test can announce less or more than it sends.
    // The right one is 3 + 12 for each record.
    void sync(u16 size, const std::vector<std::array<u32, 3>>& records) {
        Bytes packet = packet_of(u8(5), size);
        for (const auto& [vid, x, y] : records) append(packet, packet_of(vid, x, y));
        tell(packet);
    }

    GameClient gc;
    PacketHandler handler{gc};
    Entity& wolf = put(WOLF, {14, 10}, {.name = "Wolf", .type = EntityType::MONSTER, .vnum = 101, .char_type = 0});
};

TEST_F(MotionPacketsTest, WhoIsFarWalksThereAndThenStrikes) {
    constexpr u8 NORTH = 36;  // half a turn
    // Only 0.4 metres away: the wolf is put there and strikes at once, at the height of the ground
    // there.
    move(WOLF, ATTACK, {14, 10.4f}, 0, NORTH);
    EXPECT_EQ(wolf.get_state(), EntityState::ATTACKING);
    EXPECT_FLOAT_EQ(wolf.position.z, 10.4f);
    EXPECT_FLOAT_EQ(wolf.position.y, 14 * SLOPE);
    // Longer than the strike, so the wolf is free again before the next order.
    play(0.6);

    // From 10.4 to 11 is 0.6 metres, far enough to walk first. The strike has to wait for the
    // arrival and not get lost.
    move(WOLF, ATTACK, {14, 11}, 0, NORTH);
    EXPECT_EQ(wolf.get_state(), EntityState::MOVING);
    play(0.3);
    EXPECT_EQ(wolf.get_state(), EntityState::ATTACKING);
    EXPECT_EQ(wolf.current_clip(), "attack");
    EXPECT_NEAR(std::abs(glm::dot(wolf.rotation, turn_as_told(180))), 1, 0.001f);
}

TEST_F(MotionPacketsTest, StopsAreWalkedTo) {
    struct Case {
        float way;
        bool walks;
    };
    // A very short way and a very long one are jumped, and what lies between is walked. Who walks
    // is still at 10 right after the packet.
    for (const auto& [way, walks] : {Case{0.4f, false}, {20, true}, {51, false}}) {
        wolf.put_at({14, 7, 10});
        move(WOLF, STOP, {14, 10 + way});
        EXPECT_EQ(wolf.is_moving, walks) << way;
        EXPECT_FLOAT_EQ(wolf.position.z, walks ? 10 : 10 + way);
    }
    wolf.put_at({14, 7, 10});
    move(WOLF, MOVE, {16, 10}, 500);
    // Two metres in 500 milliseconds make 4 metres a second.
    EXPECT_FLOAT_EQ(wolf.move_speed, 4);
    // The player's own moves are not taken from the server, so he stays where he is.
    move(OWN, MOVE, {30, 10}, 500);
    play(0.5);
    EXPECT_FLOAT_EQ(player->position.x, 10);
}

TEST_F(MotionPacketsTest, PlacesAreCorrected) {
    sync(15, {{OWN, 1150, 1000}});
    EXPECT_FLOAT_EQ(player->position.x, 10);  // small differences stay
    // Two records need 27 bytes. With 26 announced the first still counts and the second does not,
    // though its bytes are there.
    sync(26, {{OWN, 1250, 1000}, {WOLF, 9000, 1000}});
    EXPECT_FLOAT_EQ(player->position.x, 12.5f);
    EXPECT_FLOAT_EQ(wolf.position.x, 14);  // half a record
    sync(27, {{OWN, 1250, 1000}, {WOLF, 9000, 1000}});
    EXPECT_FLOAT_EQ(wolf.position.x, 90);
    sync(400, {{WOLF, 1000, 1000}});
    EXPECT_FLOAT_EQ(wolf.position.x, 90);  // it says that more would come
}

TEST_F(MotionPacketsTest, UpdatesTellWhatHasChanged) {
    // Builds the packet by position: speed at byte 29, attack speed at 31, the flags at 32, guild
    // at 41, alignment at 45 and pk at 51. Cut to 45 bytes it ends before the last two, and pk
    // must keep its earlier 2.
    const auto update = [this](u32 vid, u8 pk, size_t length = 52) {
        Bytes packet = packet_of(u8(117), vid);
        packet.resize(29);
        append(packet, packet_of(u16(200), u8(120), u8(8), u32(0), u32(0), u32(7), i16(-30)));
        packet.resize(51);
        packet.push_back(pk);
        packet.resize(length);
        tell(packet);
    };
    update(WOLF, 2);
    EXPECT_FLOAT_EQ(wolf.move_speed, 8);
    EXPECT_EQ(wolf.server_attack_speed, 120);
    EXPECT_EQ(wolf.stato_pc.killer, true);
    EXPECT_EQ(wolf.stato_pc.guild, 7);
    EXPECT_EQ(wolf.stato_pc.alignment, -30);
    update(WOLF, 3, 45);  // too short to tell it
    EXPECT_EQ(wolf.stato_pc.pk, 2);
}

}  // namespace
