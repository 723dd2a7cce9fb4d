// What everybody sees of an actor, as the server tells it.
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Network/opcodes.h"
#include "src/Packets/packet_handler.h"
#include "tests/kit/world_test.h"

namespace {

// Feeds packets about actors straight to the packet handler and looks at what becomes of the
// actors in the world and which signals they give. The tests build packets from a few fields at
// their offsets and leave the rest zero. An actor other than the player has to appear before
// packets can change it, so tests begin by letting the wolf appear.
class ActorsTest : public WorldTest {
protected:
    static constexpr u32 OWN = 1, WOLF = 5;
    static constexpr u8 WITH_EFFECT = 2, KILLER = 8;
    static constexpr u64 POISON = 1 << 3, SHIELD = 1ull << 46, APPEARING = 1 << 2;

    ActorsTest() {
        gc.world_manager = world;
        // Both must name the same vid, so that packets about it reach the player's own actor.
        gc.game_manager.player_id = own_vid = OWN;
        gc.is_in_game = true;
    }
    // Packets with these fields, and 0 for all others.
    struct Field {
        size_t at;
        Bytes bytes;
    };
    // Each field must end within the given length, since the copy does not check it.
    void tell(u8 opcode, size_t length, u32 vid, const std::vector<Field>& fields = {}) {
        Bytes packet = packet_of(opcode, vid);
        packet.resize(length);
        for (const auto& [at, bytes] : fields) std::ranges::copy(bytes, packet.begin() + long(at));
        handler._handle_game_packet(packet[0], packet);
    }
    void appear(u32 vid, u8 char_type, u64 affects, u8 flags = 0) {
        const Bytes x = packet_of(u32(1000));
        // These fields start at 21 and take 1, 2, 2, 1, 1 and 8 bytes, which ends exactly at the
        // packet's 36.
        const auto rest = packet_of(char_type, u16(101), u16(150), u8(100), flags, affects);
        tell(GC_CHARACTER_ADD, 36, vid, {{9, x}, {13, x}, {21, rest}});
    }

    GameClient gc;
    // Holds on to the client, so it stands below it and is destroyed first.
    PacketHandler handler{gc};
};

TEST_F(ActorsTest, AffectsAndLightsAreKept) {
    const std::array<u32, 3> LIGHTS = {71'001, 0, 71'003};
    const Bytes lights = packet_of(LIGHTS[0], LIGHTS[1], LIGHTS[2]);
    // SHIELD is bit 46, so affects cut to 32 bits would lose it.
    appear(WOLF, 0, POISON | SHIELD);
    for (const u32 vid : {OWN, WOLF}) {
        Actor& actor = *gc.actor(vid);
        int changes = 0;
        actor.looks_changed.connect(&root, [&] { ++changes; });
        appear(vid, vid == OWN ? 6 : 0, POISON | SHIELD);
        EXPECT_EQ(actor.affects, POISON | SHIELD) << vid;
        tell(GC_CHARACTER_UPDATE2, 52, vid, {{33, packet_of(SHIELD)}});
        EXPECT_EQ(actor.affects, SHIELD) << vid;
        tell(GC_CHARACTER_UPDATE, 288, vid, {{33, packet_of(SHIELD)}, {56, lights}});
        EXPECT_EQ(actor.shining, LIGHTS) << vid;
        // Changes the middle light alone and carries no affects, so those must stay as they were.
        tell(GC_CHAR_ADDITIONAL_INFO, 307, vid, {{79, packet_of(u32(71'002))}});
        EXPECT_EQ(actor.shining[1], 71'002u) << vid;
        EXPECT_EQ(actor.affects, SHIELD) << vid;
        tell(GC_DEAD, 8, vid);
        EXPECT_EQ(actor.affects, 0u) << vid;
        // Five packets since the listener was connected, five signals.
        EXPECT_EQ(changes, 5) << vid;
    }
}

TEST_F(ActorsTest, WhoAppearsWithAnEffectLeavesWithOne) {
    std::vector<std::string> effects;
    gc.effect_on_actor.connect(&root, [&](u32, const EffectOnActor& effect) { effects.push_back(effect.file); });
    // The flag alone and the affect alone show nothing; only the two together do.
    appear(WOLF, 0, 0, WITH_EFFECT);
    appear(WOLF, 0, APPEARING);
    EXPECT_TRUE(effects.empty());
    appear(WOLF, 0, APPEARING, WITH_EFFECT);
    tell(GC_DEAD, 8, WOLF);
    ASSERT_EQ(effects.size(), 2u);
    EXPECT_TRUE(effects[0].ends_with("monster_appear.mse"));
    EXPECT_TRUE(effects[1].ends_with("monster_die.mse"));
}

TEST_F(ActorsTest, UpdatesTellWhatHasChanged) {
    appear(WOLF, 0, 0);
    Entity& wolf = *gc.other(WOLF);
    const auto update = [this](u8 pk, size_t length) {
        // Starts at 29 and takes 18 bytes, up to 47. The PK mode is put in the last byte, which is
        // at 51 in the full packet; in the short one it lands at 47 and must not be read as the
        // mode, so the 2 from before stays.
        const Bytes state = packet_of(u16(200), u8(120), KILLER, u64(0), u32(7), i16(-30));
        tell(GC_CHARACTER_UPDATE2, length, WOLF, {{29, state}, {length - 1, {pk}}});
    };
    update(2, 52);
    EXPECT_FLOAT_EQ(wolf.move_speed, 8);
    EXPECT_EQ(wolf.server_attack_speed, 120);
    EXPECT_EQ(wolf.stato_pc.killer, true);
    EXPECT_EQ(wolf.stato_pc.guild, 7);
    EXPECT_EQ(wolf.stato_pc.alignment, -30);
    update(3, 48);  // too short to tell it
    EXPECT_EQ(wolf.stato_pc.pk, 2);
}

}  // namespace
