// What the server tells of the player's skills, of those who fish, and of the way to another map.
#include "engine/net/packet_writer.h"
#include "src/Client/game_client.h"
#include "src/Network/opcodes.h"
#include "src/Packets/packet_handler.h"
#include "src/Services/skill_database.h"
#include "tests/kit/world_test.h"

namespace {

// The packets go straight to a handler of the test's own, which works on a plain GameClient that
// shares the fixture's world.
class SkillPacketsTest : public WorldTest {
protected:
    static constexpr u32 OWN = 1, ADA = 5;

    SkillPacketsTest() {
        gc.world_manager = world;
        gc.game_manager.player_id = own_vid = OWN;
    }
    void tell(const Bytes& packet) { handler._handle_game_packet(packet[0], packet); }

    GameClient gc;
    // Built from gc, so it must stay declared after it.
    PacketHandler handler{gc};
};

TEST_F(SkillPacketsTest, LevelsComeAllAtOnceAndWaitsMayEndEarly) {
    constexpr u8 GRADE = 2, LEVEL = 21;
    // Records take 6 bytes: grade, level and a u32. Seventeen empty ones put the filled one at
    // index 17. The packet ends there, with 109 bytes, and is refused as a whole.
    Bytes packet = packet_of(GC_SKILL_LEVEL_NEW, zeros<6 * 17>, GRADE, LEVEL, u32(99));
    tell(packet);
    EXPECT_FALSE(gc.skills.are_known());
    // 1 byte of opcode and 255 records of 6 make 1531. The added records are zeros.
    packet.resize(1531);
    tell(packet);
    EXPECT_EQ(gc.skills[17].master_type, GRADE);
    EXPECT_EQ(gc.skills[17].level, LEVEL);
    EXPECT_EQ(gc.skills[17].next_read, 99u);
    EXPECT_EQ(SkillDatabase::own_level(17), LEVEL);

    // An end that arrives just as a cooldown starts is taken for the previous one's and ignored.
    // The same packet two seconds into a cooldown, at the end of this test, does clear it.
    gc.skills.start_cooldown(17, 30);
    tell(packet_of(GC_SKILL_COOLTIME_END, u8(17)));  // news of an earlier one
    EXPECT_EQ(gc.skills.cooling(), std::set({17}));
    pass(2);
    EXPECT_EQ(gc.skills.cooldown_left(17), 28);

    // Leaves the game and enters again under a name. Cooldowns are kept by that name: Selma finds
    // her 30 seconds again, Arvid starts with none.
    const auto come_back_as = [&](const char* name) {
        gc.leave_game();
        tell(packet_of(GC_MAIN_CHARACTER, OWN, u16(0), fixed_text<25>(name), zeros<14>));
        return gc.skills.cooldown_left(17);
    };
    EXPECT_EQ(come_back_as("Selma"), 0);
    gc.skills.start_cooldown(17, 30);
    EXPECT_EQ(come_back_as("Selma"), 30) << "the server goes on counting";
    EXPECT_EQ(come_back_as("Arvid"), 0);
    gc.skills.start_cooldown(17, 30);
    pass(2);
    tell(packet_of(GC_SKILL_COOLTIME_END, u8(17)));
    EXPECT_EQ(gc.skills.cooldown_left(17), 0);
}

TEST_F(SkillPacketsTest, WhoFishesStandsStill) {
    const Entity& ada = put(ADA, {14, 10}, {.name = "Ada"});
    // 0 begins the fishing, 3 and 4 end it. 2, and 9 as a moment without a meaning, leave the
    // state as it was, which is why the fishing is begun again before 9.
    constexpr std::pair<u8, EntityState> MOMENTS[] = {
        {0, EntityState::FISHING},
        {2, EntityState::FISHING},
        {3, EntityState::WAITING},
        {0, EntityState::FISHING},
        {9, EntityState::FISHING},
        {4, EntityState::WAITING}};
    for (const auto& [moment, state] : MOMENTS) {
        tell(packet_of(GC_FISHING, moment, ADA, u8(0)));
        // As a u8 the moment would be printed as a character, hence the int.
        EXPECT_EQ(ada.get_state(), state) << int(moment);
    }
}

TEST_F(SkillPacketsTest, BeforeAnotherMapHeForgetsWhatHeWasAboutToDo) {
    // A target and a walk under way belong to the old map; both must be gone once the warp
    // arrives.
    gc._target_entity_id = ADA;
    world->click_moving = true;
    tell(packet_of(GC_WARP, u32(100), u32(100), zeros<4>, u16(1)));
    EXPECT_EQ(gc._target_entity_id, -1);
    EXPECT_FALSE(world->click_moving);
    EXPECT_TRUE(gc._attesa_primo_character);
}

}  // namespace
