/*
 * Feeds point packets to the client's handler and checks what ends up in its points, both as raw
 * values and as the numbers of the status window. A full packet replaces the values together, a
 * change packet sets one of them for one vid. The fixture listens to two signals and keeps the
 * last thing they told, so a test can also see that nothing was told.
 */
#include "src/Player/player_points.h"

#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Network/opcodes.h"
#include "src/Packets/packet_handler.h"
#include "tests/kit/user_data_test.h"

namespace {

class PointsTest : public UserDataTest {
protected:
    static constexpr u32 OWN_VID = 55;

    PointsTest() {
        // Changes are compared with this id: those for another vid must not touch the player's own
        // points.
        gc.game_manager.player_id = OWN_VID;
        gc.points.exp_changed.connect(&gc, [this](i64 exp, i64 next) { told = fill_text("exp %d/%d", exp, next); });
        gc.effect_on_actor.connect(&gc, [this](u32 vid, const EffectOnActor&) { risen = vid; });
    }
    void receive(const Bytes& packet) { gc.packet_handler->_handle_game_packet(packet[0], packet); }
    // Value i goes to byte 1 + 8 * i, behind the opcode. The length cuts the packet off or fills
    // it up with zeros.
    void tell_all(const std::vector<i64>& values, size_t length) {
        Bytes packet = packet_of(GC_CHARACTER_POINTS);
        for (const i64 value : values) append(packet, value);
        packet.resize(length);
        receive(packet);
    }
    void change(u32 vid, int point, i64 value) {
        receive(packet_of(GC_CHARACTER_POINT_CHANGE, zeros<3>, vid, u8(point), zeros<8>, value));
    }

    GameClient& gc = root.add<GameClient>();
    std::string told;
    u32 risen = 0;
};

TEST_F(PointsTest, AllOfThemArriveAtOnce) {
    const std::vector<i64> values = {0, 12, 0, 40, 100, 300, 500, 20, 30};
    // Nine values need 1 + 9 * 8 = 73 bytes. With one byte less none of them is taken, not even
    // those that are complete.
    tell_all(values, 72);  // too short
    EXPECT_EQ(gc.points[POINT_LEVEL], 0);
    tell_all(values, 73);
    EXPECT_EQ(gc.points.level(), 12);
    EXPECT_EQ(told, "exp 40/100");

    told = "";
    // 2041 bytes are the opcode and 255 values. The gold, at index 11, is too large for 32 bits
    // and must arrive whole.
    tell_all({0, 13, 0, 0, 0, 300, 500, 20, 30, 0, 0, i64(1) << 40}, 2041);
    EXPECT_EQ(told, "");  // without a next level the bar stays
    EXPECT_EQ(gc.points[POINT_GOLD], i64(1) << 40);
}

TEST_F(PointsTest, SingleOnesChange) {
    // A single change is told even while the next level's value is still 0, unlike in the full
    // packet.
    change(OWN_VID, POINT_EXP, 7);
    EXPECT_EQ(told, "exp 7/0");
    change(OWN_VID, POINT_NEXT_EXP, 50);
    EXPECT_EQ(told, "exp 7/50");
    change(OWN_VID, POINT_LEVEL, 3);
    change(OWN_VID, POINT_LEVEL, 4);
    EXPECT_TRUE(logged("[LEVEL UP] 3 -> 4"));

    // Another's new level still raises the effect for his vid.
    change(77, POINT_LEVEL, 90);  // somebody else's
    EXPECT_EQ(risen, 77u);
    EXPECT_EQ(gc.points.level(), 4);
    change(OWN_VID, 255, 1);  // there is none such
}

TEST_F(PointsTest, StatusShowsWhatAFightIsLike) {
    gc.points.set(POINT_ATT_GRADE, 40);
    gc.points.set(POINT_ATT_GRADE_BONUS, 2);
    EXPECT_EQ(gc.points.status().attack, "42");
    gc.points.set(POINT_WEAPON_MIN, 5);
    // The weapon's bounds are added to the 42 from before: 42 + 5 and 42 + 9. If both bounds are
    // equal, one number is shown instead of a range.
    gc.points.set(POINT_WEAPON_MAX, 9);
    EXPECT_EQ(gc.points.status().attack, "47-51");
    gc.points.set(POINT_WEAPON_MAX, 5);
    EXPECT_EQ(gc.points.status().attack, "47");
    gc.points.set(POINT_DEF_GRADE, 30);
    gc.points.set(POINT_DEF_GRADE_BONUS, 4);
    EXPECT_EQ(gc.points.status().defence, 34);
}

}  // namespace
