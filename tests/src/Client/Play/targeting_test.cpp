/*
 * Checks how the client chooses a target, what it shows of it, and what the menu offers. Packets
 * are built in the test and handed straight to the packet handler, so no connection is needed and
 * their effect can be checked right after the call. The fixture puts the player and another one of
 * the same kingdom into a small world with a real display. Tests then change the client's tables
 * or the figures' state and read the panel, the menu and the target's number, where -1 stands for
 * none.
 */
#include "src/Client/Play/targeting.h"

#include "engine/net/packet_writer.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Packets/packet_handler.h"
#include "src/Player/regole_pvp.h"
#include "src/Services/locale.h"
#include "src/UI/Display/game_hud.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Ground/ground_item.h"
#include "tests/kit/find_button.h"
#include "tests/kit/test_window.h"
#include "tests/kit/world_test.h"

namespace {

class TargetingTest : public WorldTest {
protected:
    static constexpr u32 OWN = 7, OTHER = 3, WOLF = 5, MERCHANT = 6;

    TargetingTest() {
        open_test_window();  // the display has pictures
        gc.world_manager = world;
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
        // The client's manager and the test's world both keep the player's number, and they must
        // agree, or packets about him would be taken for somebody else's.
        gc.game_manager.player_id = own_vid = OWN;
        player->stato_pc.empire = 1;
        other.entity_name = "Mirela";
        other.stato_pc.empire = 1;
    }
    // Cuts the common beginning off every key and joins the rest in order: TARGET_MENU_WHISPER and
    // TARGET_MENU_TRADE become "WHISPER TRADE". The comparison thus covers the order of the
    // entries too.
    std::string menu() {
        std::string keys;
        for (const TargetMenuEntry& entry : gc.targets.aggiorna_menu_bersaglio())
            keys += (keys.empty() ? "" : " ") + entry.key.substr(std::string("TARGET_MENU_").size());
        return keys;
    }
    // A member is added, linked to his figure, and then given his role. One number serves for both
    // the member and the figure.
    void join(u32 vid, int role = STATE_NORMAL) {  // the player's party
        gc.party.add_member(vid, "");
        gc.party.link_member(vid, vid);
        gc.party.update_member(vid, role, 100, {});
    }
    // The first byte of a packet is its kind, by which the handler picks what to do.
    void tell(const Bytes& packet) { gc.packet_handler->_handle_game_packet(packet[0], packet); }
    std::string shown(const char* label) const { return *gc.game_hud->target_panel->descendant<Label>(label)->text; }

    GameClient& gc = root.add<GameClient>();
    Entity& other = put(OTHER, {12, 10});
};

TEST_F(TargetingTest, TheMenuOffersWhatIsPossible) {
    struct Case {
        const char* what;
        std::function<void()> given;
        std::string menu;
    };
    const std::string usual = "WHISPER TRADE DUEL EMOTIONS FOLLOW FRIEND INVITE_PARTY";
    // Each case is one change to the usual state, with the whole menu expected from it. At a
    // distance of 30.1, for example, TRADE is gone and the rest remains; an open fight or a war of
    // guilds leaves nothing.
    const Case cases[] = {
        {"a stranger", [] {}, usual},
        {"of no kingdom", [&] { other.stato_pc.empire = 0; }, usual},
        {"of another kingdom", [&] { other.stato_pc.empire = 2; }, "WHISPER TRADE DUEL EMOTIONS FOLLOW"},
        {"far away",
         [&] { other.put_at(player->position + Vec3(30.1f, 0, 0)); },
         "WHISPER DUEL EMOTIONS FOLLOW FRIEND INVITE_PARTY"},
        {"in another party",
         [&] { other.stato_pc.party = true; },
         "WHISPER TRADE DUEL EMOTIONS FOLLOW FRIEND JOIN_PARTY"},
        {"challenges", [&] { gc._pvp_sfide = {OTHER}; }, "WHISPER TRADE EMOTIONS FOLLOW FRIEND INVITE_PARTY ACCEPT"},
        {"wants revenge",
         [&] { gc._pvp_vendette = gc._pvp_sfide = {OTHER}; },
         "WHISPER TRADE EMOTIONS FOLLOW FRIEND INVITE_PARTY REVENGE"},
        {"challenged already",
         [&] { gc._pvp_non_sfidabili = {OTHER}; },
         "WHISPER TRADE EMOTIONS FOLLOW FRIEND INVITE_PARTY"},
        {"I am in a party", [&] { join(OWN); }, "WHISPER TRADE DUEL EMOTIONS FOLLOW FRIEND"},
        {"I lead one", [&] { join(OWN, STATE_LEADER); }, usual},
        {"he leads mine",
         [&] { join(OWN), join(OTHER, STATE_LEADER); },
         "WHISPER TRADE EMOTIONS FOLLOW FRIEND LEAVE_PARTY"},
        {"he is in mine",
         [&] { join(OWN, STATE_LEADER), join(OTHER); },
         "WHISPER TRADE EMOTIONS FOLLOW FRIEND EXCLUDE"},
        {"we fight", [&] { gc._pvp_chiavi = {RegolePvp::chiave(OWN, OTHER)}; }, ""},
        {"a duel is on", [&] { gc._duel_mode = 2; }, ""},
        {"our guilds are at war",
         [&] { player->stato_pc.guild = 5, other.stato_pc.guild = 9, gc._gvg_chiavi = {"5:9"}; },
         ""},
    };
    for (const Case& c : cases) {
        // Assigning an empty base part clears the tables inherited from it without touching the
        // rest of the client. The party is kept apart and has to be forgotten on its own.
        static_cast<CharacterTables&>(gc) = {};
        gc.party.forget();
        gc._target_entity_id = OTHER;
        // Besides the kingdom this resets guild and party, which earlier cases may have set.
        player->stato_pc = other.stato_pc = {.empire = 1};
        other.put_at(player->position + Vec3(2, 0, 0));
        c.given();
        EXPECT_EQ(menu(), c.menu) << c.what;
    }
    gc._duel_mode = 0;
    gc._target_entity_id = put(WOLF, {11, 10}, {.type = EntityType::MONSTER}).entity_id;
    EXPECT_EQ(menu(), "");
    // The note alone makes the difference: type and looks stay those of a player.
    other.notes.set(BuffCompanion());
    gc._target_entity_id = OTHER;
    EXPECT_EQ(menu(), "") << "a companion only looks like a player";
}

TEST_F(TargetingTest, TheMenuFollowsTheOtherIntoAPartyAndOutOfIt) {
    gc.targets.choose(OTHER);
    // The flags are a single byte behind the number and 27 bytes that don't matter here.
    const auto looks = [&](u8 flags) { tell(packet_of(GC_CHARACTER_UPDATE, OTHER, zeros<27>, flags, zeros<80>)); };
    constexpr u8 PARTY = 16;
    for (const auto& [flags, offered] : {std::pair(PARTY, "JOIN_PARTY"), {u8(0), "INVITE_PARTY"}}) {
        looks(flags);
        // The offered buttons are looked for after a frame, which gives the open menu the chance
        // to follow the change.
        play(FRAME);
        EXPECT_TRUE(find_button(*gc.game_hud, translated(std::string("TARGET_MENU_") + offered))) << offered;
    }
}

TEST_F(TargetingTest, TheServerTellsOfTheTarget) {
    Entity& wolf = put(WOLF, {11, 10}, {.name = "Wolf", .type = EntityType::MONSTER, .level = 12});
    const auto health = [&](u32 vid, int percent, u32 hp, u32 most) {
        tell(packet_of(GC_TARGET, vid, u8(percent), hp, most, zeros<261>));
    };
    health(WOLF, 50, 600, 1200);
    EXPECT_EQ(gc._target_entity_id, WOLF);
    EXPECT_EQ(shown("TargetName"), "Lv.12 Wolf");
    EXPECT_EQ(shown("TargetHPLabel"), "600 / 1200");
    EXPECT_EQ(wolf.max_hp, 1200);
    // Without a number of its own the health is worked out from the percentage: 1200 * 25 / 100 =
    // 300.
    health(WOLF, 25, 0, 1200);
    EXPECT_EQ(wolf.hp, 300);
    // Values beyond all bounds: a percentage of 255 and the greatest number there is, with a
    // maximum of 1. What is shown must not exceed the maximum.
    health(WOLF, 255, std::numeric_limits<u32>::max(), 1);
    EXPECT_EQ(shown("TargetHPLabel"), "1 / 1");
    // Back to 300 of 1200, from which the damage below is counted.
    health(WOLF, 25, 0, 1200);
    tell(packet_of(GC_CHARACTER_POINT_CHANGE, zeros<3>, WOLF, u8(POINT_LEVEL), zeros<8>, i64(13)));
    EXPECT_EQ(shown("TargetName"), "Lv.13 Wolf");

    const auto damage = [&](u32 vid, int flags, int amount) {
        tell(packet_of(GC_DAMAGE_INFO, vid, u8(flags), u32(amount)));
    };
    // 300 - 100 = 200. The dodged blow then leaves it there, and the healing makes it 250.
    damage(WOLF, 0, 100);
    EXPECT_EQ(shown("TargetHPLabel"), "200 / 1200");
    damage(WOLF, 4 + 32, 100);  // dodged, so it can't be critical
    damage(WOLF, 0, -50);       // healed
    EXPECT_EQ(wolf.hp, 250);
    // The figure needs this clip, or there would be nothing to play when he is hit.
    give_clips(*player, {{"damage_1", 1}});
    damage(OWN, 0, 30);
    EXPECT_EQ(player->current_clip(), "damage_1");

    // He let go of the target himself. A packet about it that comes late must not choose it again.
    gc.targets._on_target_deselected();
    health(WOLF, 10, 0, 1200);  // was on its way
    EXPECT_EQ(gc._target_entity_id, -1);
    // No figure has this number and the packet ends after the percentage, so the panel has to do
    // with a made-up name and the bare percentage.
    tell(packet_of(GC_TARGET, u32(99), u8(40)));  // nobody here
    EXPECT_EQ(shown("TargetName"), "Target_99");
    EXPECT_EQ(shown("TargetHPLabel"), "40%");
    // Number 0 from the server means that there is no target any more.
    health(0, 0, 0, 0);
    EXPECT_EQ(gc._target_entity_id, -1);
    EXPECT_FALSE(gc.game_hud->target_panel->visible);

    tell(packet_of(GC_TARGET_CREATE, u32(1), fixed_text<33>("The Old One"), u32(98), u8(0)));
    EXPECT_EQ(shown("TargetName"), "The Old One");
    // Deleted by the 1 it was created with, not by the 98 that came along.
    tell(packet_of(GC_TARGET_DELETE, u32(1)));
    EXPECT_EQ(gc._target_entity_id, -1);

    put(MERCHANT, {10, 11}, {.name = "Ilda", .type = EntityType::NPC});
    // The colour is looked at twice: after the player has chosen, and after the server has told of
    // the health. Both ways must come to the same result.
    const auto looks_like_enemy = [&](u32 vid) {
        gc.targets.choose(vid);
        const bool chosen = gc.game_hud->target_panel->descendant<Label>("TargetName")->color == GameHUD::ENEMY;
        health(vid, 100, 0, 0);
        const bool told = gc.game_hud->target_panel->descendant<Label>("TargetName")->color == GameHUD::ENEMY;
        EXPECT_EQ(chosen, told);
        return told;
    };
    EXPECT_TRUE(looks_like_enemy(WOLF));
    EXPECT_FALSE(looks_like_enemy(MERCHANT));
    EXPECT_FALSE(looks_like_enemy(OTHER));
}

TEST_F(TargetingTest, HisFrameGoesWhenThePlayerComesToAnotherPlace) {
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"to another map", [&] { gc.attacks.azzera_stato_pg(); }},
        {"to the village",
         [&] {
             constexpr u8 PLAYER = 6;
             Bytes appears = packet_of(GC_CHARACTER_ADD, OWN);
             // The packet is filled up to 36 bytes, and the byte at 21 makes the figure a player.
             // It carries the player's own number, so it is he who appears anew.
             appears.resize(36);
             appears[21] = PLAYER;
             tell(appears);
             put(WOLF, {11, 10}, {.type = EntityType::MONSTER});  // is told of again, under the same number
         }},
        {"he is gone", [&] { world->clear_entities(), play(FRAME); }},
    };
    gc.is_in_game = true;
    for (const auto& [where, comes] : ways) {
        // Put there again in every round, since the way before may have cleared the world or the
        // target.
        put(WOLF, {11, 10}, {.type = EntityType::MONSTER});
        tell(packet_of(GC_TARGET, WOLF, u8(50), u32(600), u32(1200), zeros<261>));
        EXPECT_TRUE(gc.game_hud->target_panel->visible) << where;
        comes();
        EXPECT_FALSE(gc.game_hud->target_panel->visible) << where;
        EXPECT_EQ(gc._target_entity_id, -1) << where;
    }
}

TEST_F(TargetingTest, DeathIsToldToWhomItConcerns) {
    Entity& wolf = put(WOLF, {11, 10}, {.type = EntityType::MONSTER});
    std::vector<int> delays;
    gc.character_died.connect(&root, [&](const std::vector<int>& told) { delays = told; });
    // The wolf is the target, so its death must clear the target. Nobody is told of delays,
    // though, because these concern the player's own death.
    gc._target_entity_id = WOLF;
    tell(packet_of(GC_DEAD, u32(WOLF), zeros<3>));
    EXPECT_EQ(wolf.get_state(), EntityState::DEAD);
    EXPECT_EQ(gc._target_entity_id, -1);
    EXPECT_TRUE(delays.empty());
    gc.network_manager.player_dead = true;
    // The three bytes at the end are the delays, and they arrive in the signal in the same order.
    tell(packet_of(GC_DEAD, u32(OWN), u8(5), u8(10), u8(0)));
    EXPECT_TRUE(player->morto);
    EXPECT_EQ(delays, (std::vector<int>{5, 10, 0}));
}

TEST_F(TargetingTest, FollowsAnotherPlayer) {
    // Tells whether he starts to walk within 0.6 seconds when the other is so far away. The flag
    // is cleared first, so an earlier walk can't be mistaken for a new one. At 2.4 he is near
    // enough to stay, at 6 he must go.
    const auto walks = [&](float away) {
        world->click_moving = false;
        other.put_at(player->position + Vec3(away, 0, 0));
        play(0.6);
        return world->click_moving;
    };
    gc.targets.segui_giocatore(OTHER, "Mirela");
    EXPECT_FALSE(walks(2.4f));
    EXPECT_TRUE(walks(6));
    gc.targets.segui_giocatore(OTHER, "Mirela");  // no longer
    EXPECT_FALSE(walks(6));
    gc.targets.segui_giocatore(OTHER, "Mirela");
    // Resetting the player's state ends the following as well, without a second call.
    gc.attacks.azzera_stato_pg();
    EXPECT_FALSE(walks(6));
}

}  // namespace
