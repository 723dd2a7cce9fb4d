// The conversation with the servers, from the login to a warp, over lines that break in every way.
#include "tests/kit/session_test.h"

#include "engine/net/packet.h"
#include "src/Chat/locale_client.h"

namespace {

// ---- The whole road ----

class RoadTest : public SessionTest, public testing::WithParamInterface<size_t> {};

// Goes through login, server change, selection, loading, game and warp in one session. It runs
// twice, with the server's bytes glued together and with one byte at a time, and both must give
// the same results, since a stream keeps no packet borders.
TEST_P(RoadTest, FromTheLoginToAWarp) {
    server->bytes_at_a_time = GetParam();
    reach_authentication();
    EXPECT_EQ(server->calls, std::vector<std::string>{"game.example:31001"});
    session->send_login("ada", PASSWORD);
    const std::vector<Bytes> logins = server->heard();
    EXPECT_EQ(logins.front()[0], 255);  // the handshake's answer
    // The login packet has 260 bytes; what the server hears is filled up to whole blocks of 8,
    // hence 264.
    EXPECT_EQ(logins.back().size(), 264u);
    EXPECT_EQ(field_text(BytesView(logins.back()).subspan(32, 17)), PASSWORD);

    server->say(GC_LOGIN_KEY, LOGIN_KEY);
    server->say(GC_AUTH_SUCCESS, LOGIN_KEY, u8(1));
    listen();
    // The key from the authentication server is what opens the way to the game server. From here
    // on the session logs in with it and sends the password no more.
    EXPECT_TRUE(session->has_game_server_info());
    session->connect_to_game_server();
    pass(0.2);
    EXPECT_EQ(server->calls.back(), "game.example:14002");
    log_in_by_key();
    EXPECT_EQ(opcodes_heard(), std::vector<int>{CG_LOGIN2});
    ASSERT_EQ(characters.size(), 5u);
    // The list has a place for each of the five slots, and an empty slot is a null pointer that
    // its readers must expect.
    EXPECT_EQ(characters[0], nullptr);
    EXPECT_EQ(characters[2]->addr, "10.0.0.1");
    EXPECT_EQ(session->last_empire, 2);

    session->send_character_select(1);
    server->say(GC_PING);  // a ping in between
    server->phase(PHASE_LOADING);
    server->say(GC_MAIN_CHARACTER, u32(55), u16(4), fixed_text<25>("Ada"), u32(100), u32(200), zeros<6>);
    // Actors may already change while the world is loading; such packets must be passed on and not
    // dropped with the phase.
    server->say(GC_CHARACTER_DEL, u32(77));
    server->phase(PHASE_GAME);
    listen();
    EXPECT_EQ(opcodes_heard(), (std::vector<int>{CG_CHARACTER_SELECT, CG_PONG, CG_CLIENT_VERSION, CG_ENTERGAME}));
    // Pings, phases and the result of the authentication are dealt with by the session itself and
    // do not show up here.
    EXPECT_EQ(passed_on, (std::vector<int>{GC_LOGIN_KEY, GC_MAIN_CHARACTER, GC_CHARACTER_DEL}));
    EXPECT_EQ(session->_character_name, "Ada");

    server->say(GC_WARP, u32(500), u32(600), std::array<u8, 4>{10, 0, 0, 7}, u16(14009));
    listen();
    EXPECT_EQ(passed_on.back(), GC_WARP);
    EXPECT_EQ(server->calls.back(), "10.0.0.7:14009");
    log_in_by_key();
    EXPECT_EQ(opcodes_heard(), std::vector<int>{CG_LOGIN2});
    // A new login does not end the warp: the flag is still set, and the character's name is kept
    // for the time between the worlds.
    EXPECT_TRUE(session->_is_warping);
    EXPECT_EQ(session->_character_name, "Ada");

    // Secrets are looked for in each form a log could give them: plain text, a decimal number, and
    // hex bytes as in a printed packet.
    for (const std::string& line : log) {
        for (const std::string& secret : {std::string(PASSWORD), std::string("EF BE ED FE"), std::to_string(LOGIN_KEY)})
            EXPECT_EQ(line.find(secret), line.npos) << line;
    }
    // Changing servers closes connections on purpose, which must not be told as a loss.
    EXPECT_TRUE(events.empty());
}
INSTANTIATE_TEST_SUITE_P(Glued, RoadTest, testing::Values(0));
INSTANTIATE_TEST_SUITE_P(ByteByByte, RoadTest, testing::Values(1));

TEST_F(SessionTest, ItsLogHidesAPasswordThatStandsInTheWrongField) {
    reach_authentication();
    session->send_login("ada", PASSWORD);
    // The first login made the password known to the session, so it can be recognised when it is
    // typed as the name.
    session->send_login(PASSWORD, "ada");
    // The session is ended first, so that it is done with its log file before the test reads it.
    session->free();
    const std::string log_file = user_data.read_text("debug_output.txt");
    EXPECT_NE(log_file.find("Username: ***"), std::string::npos);
    EXPECT_EQ(log_file.find(PASSWORD), std::string::npos);
}

TEST_F(SessionTest, GarbageBetweenPacketsIsSteppedOver) {
    enter_game();
    passed_on.clear();
    server->say(GC_ATTACK, u16(0));  // no packet of any size begins like this
    server->say(GC_CHARACTER_DEL, u32(77));
    listen();
    EXPECT_EQ(passed_on, std::vector<int>{GC_CHARACTER_DEL});
}

// The phase packet and the one after it arrive in the same step. Encryption has to start right
// behind the first, in the middle of what was received, or the second would be read as garbage.
TEST_F(SessionTest, WhatFollowsTheAnnouncementOfEncryptionIsDeciphered) {
    session->connect_to_server();
    pass(0.1);
    server->phase(PHASE_AUTH);
    server->say(GC_CHARACTER_DEL, u32(77));
    step();
    EXPECT_EQ(passed_on, std::vector<int>{GC_CHARACTER_DEL});
}

// Slot 2 lies on another address than the current server. The session moves there, logs in by key
// and repeats the selection itself, without telling the list of characters again, so the player
// sees no second selection.
TEST_F(SessionTest, CharacterOnAnotherCoreIsSelectedThere) {
    reach_selection();
    server->heard();
    session->send_character_select(2);
    pass(0.2);
    EXPECT_EQ(server->calls.back(), "10.0.0.1:14003");
    characters.clear();
    log_in_by_key();
    EXPECT_EQ(opcodes_heard(), (std::vector<int>{CG_LOGIN2, CG_CHARACTER_SELECT}));
    EXPECT_TRUE(characters.empty());
}

TEST_F(SessionTest, ServersWriteInThePlayersLanguage) {
    constexpr int GERMAN = 2;
    // The language has to be set before the game is entered, because the packet that enters it
    // carries the language in its second byte.
    LocaleClient::forza_lingua("de");
    enter_game();
    const std::vector<Bytes> heard = server->heard();
    const auto entry = std::ranges::find(heard, CG_ENTERGAME, [](const Bytes& packet) { return packet[0]; });
    ASSERT_NE(entry, heard.end());
    EXPECT_EQ(entry->at(1), GERMAN);
}

// ---- The server's clock, and the bytes that both sides count ----

TEST_F(SessionTest, HandshakesAreAnsweredWithTheServersTime) {
    struct Case {
        u32 server_time;
        i32 delta;
        u32 answer;
        bool stable;  // the same delta for the third time
    };
    session->connect_to_server();
    pass(0.1);
    server->phase(PHASE_HANDSHAKE);
    // The answer is the time plus twice the delta: 1000 and -5 give 990. The sum may wrap around,
    // as -6 and 10 give 14. The delta of 0 breaks off the first run of tens, so only the last case
    // is the third equal one in a row.
    for (const auto& [time, delta, answer, stable] : std::initializer_list<Case>{
             {1000, -5, 990, false},
             {u32(-6), 10, 14, false},
             {0, 0, 0, false},
             {0, 10, 20, false},
             {0, 10, 20, false},
             {0, 10, 20, true},
         }) {
        server->say(GC_HANDSHAKE, u32(7), time, u32(delta));
        step();
        EXPECT_EQ(server->heard().back(), packet_of(CG_HANDSHAKE, u32(7), answer, u32(0)));
        EXPECT_EQ(logged("Delta stable"), stable);
    }
}

// Both sides count through the same table, so one byte too many or too few on either side would
// put all later packets out of step.
TEST_F(SessionTest, SequenceBytesBeginAnewWithEachConnection) {
    const Bytes& table = build_settings.sequence_table;
    int last = -1;
    // The sequence byte is a packet's last, before any filling, so the listener need not know the
    // layouts.
    session->packet_sent.connect(session, [&last](int, BytesView packet) { last = packet.back(); });
    reach_authentication();
    session->send_login("ada", PASSWORD);
    EXPECT_EQ(server->heard().back()[259], table[0]);
    session->send_target(1);
    EXPECT_EQ(last, table[1]);

    server->say(GC_AUTH_SUCCESS, LOGIN_KEY, u8(1));
    listen();
    session->connect_to_game_server();
    session->send_target(1);  // goes nowhere, and so takes none
    pass(0.2);
    server->phase(PHASE_HANDSHAKE);
    server->say(GC_PING);  // the answer to this one has none either
    listen();
    EXPECT_EQ(server->heard().back(), Bytes{254});
    server->phase(PHASE_LOGIN);
    listen();
    session->send_login("ada", PASSWORD);
    // Index 52 is the last byte of the login by key. It is the table's first value again: the new
    // connection started over, and neither the unsent target nor the ping's answer used one up.
    EXPECT_EQ(server->heard().back()[52], table[0]);
    session->send_empire(1);
    EXPECT_EQ(last, table[1]);
}

TEST_F(SessionTest, NothingIsSentThatWasMeantForTheLastWorld) {
    enter_game();
    for (const int phase : {PHASE_LOGIN, PHASE_SELECT, PHASE_LOADING}) {
        server->phase(phase);
        listen();
        // Throws away what the session sent by itself on the change of phase, so that only the
        // attack could be heard below.
        server->heard();
        session->send_attack(9);
        EXPECT_EQ(opcodes_heard(), std::vector<int>()) << phase;
    }
}

// ---- Refusals and losses ----

TEST_F(SessionTest, NextLoginWorksAfterARefusal) {
    reach_authentication();
    session->send_login("ada", "wrong");
    server->say(GC_AUTH_SUCCESS, u32(0), u8(3));
    listen();
    // The server hangs up after its refusal. That must not be told as a loss on top of it, nor
    // start new attempts.
    server->hang_up();
    pass(3);
    EXPECT_EQ(events, std::vector<std::string>{"refused AUTH_RESULT_3"});  // there was nothing left to lose

    reach_authentication();
    server->say(GC_AUTH_SUCCESS, u32(0), u8(3));  // the line stays open this time
    listen();
    authenticate();
    // One call for each login, three in all: the line left open by the second refusal is replaced
    // and not used again.
    EXPECT_EQ(server->calls.size(), 3u);
    EXPECT_TRUE(session->has_game_server_info());

    // The reason has a fixed width and may be padded; the leading space is gone when it is told.
    server->say(GC_LOGIN_FAILURE, fixed_text<9>(" FULL"));
    listen();
    EXPECT_EQ(events.back(), "refused FULL");
    // A refused key is worthless, so it is forgotten and the next login has to fetch a new one.
    EXPECT_EQ(session->get_login_key(), 0u);
    authenticate();
    EXPECT_TRUE(session->has_game_server_info());
}

// A remembered slot would make the next login skip the selection, as it does when moving to
// another core. Seeing all five places shows that it is gone.
TEST_F(SessionTest, SlotChosenForAnotherCoreIsForgottenWithTheSession) {
    reach_selection();
    session->send_character_select(2);
    session->disconnect_from_server();
    characters.clear();
    reach_selection();
    EXPECT_EQ(characters.size(), 5u);
}

// The listener connects again from inside the signal. The session must therefore have finished
// with the failed attempt before it tells of it, or its own cleaning up would end the new one.
TEST_F(SessionTest, LoginCanBeTriedAgainAsSoonAsItFails) {
    server->reachable = false;
    session->connection_failed.connect(session, [this](const std::string& reason) {
        events.push_back(reason);
        server->reachable = true;
        session->connect_to_server();
    });
    session->connect_to_server();
    pass(0.1);
    EXPECT_EQ(events, std::vector<std::string>{"Failed to start connection: unreachable"});
    EXPECT_EQ(server->calls.size(), 2u);
}

TEST_F(SessionTest, LossIsToldOnceAndTriedThreeTimes) {
    enter_game();
    server->reachable = false;
    server->hang_up();
    pass(15);
    EXPECT_EQ(events, (std::vector<std::string>{"Connection closed", "again 1", "again 2", "again 3", "given up"}));
    // Five calls: authentication, game, and the three attempts after the loss.
    EXPECT_EQ(server->calls.size(), 5u);
}

TEST_F(SessionTest, LogoutEndsWhateverWasUnderWay) {
    enter_game();
    session->warp_to("10.0.0.7", 14009, 1, 2);
    session->disconnect_from_server();
    pass(1);
    // Just the two calls made on entering the game. The warp had not yet dialled when the logout
    // came, and its call must not follow later.
    EXPECT_EQ(server->calls.size(), 2u);
    EXPECT_FALSE(session->_is_warping);
    EXPECT_TRUE(events.empty());
    authenticate();
    EXPECT_TRUE(session->has_game_server_info());
}

TEST_F(SessionTest, LogoutAfterARefusedWarpEndsTheWarp) {
    enter_game();
    session->warp_to("10.0.0.7", 14009, 1, 2);
    pass(0.3);
    server->say(GC_LOGIN_FAILURE, fixed_text<9>("FULL"));
    listen();
    EXPECT_TRUE(session->_is_warping);  // whoever hears of the refusal ends it
    session->disconnect_from_server();
    EXPECT_FALSE(session->_is_warping);
}

// Nobody refuses here, so only the session's own limit of 3 seconds can end the warp, and it
// clears the flag as well. The limit runs from the dialling, which comes a little after warp_to,
// so after 3 seconds nothing is told yet.
TEST_F(SessionTest, WarpToASilentCoreFailsInTime) {
    enter_game();
    server->answers = false;
    session->warp_to("10.0.0.7", 14009, 1, 2);
    pass(3);
    EXPECT_TRUE(events.empty());
    pass(0.5);
    EXPECT_EQ(events, std::vector<std::string>{"nessuna risposta da 10.0.0.7:14009 entro 3 s"});
    EXPECT_FALSE(session->_is_warping);
}

// ---- The frame's budget ----

TEST_F(SessionTest, PingsOvertakeABacklogAndNothingWaitsForLong) {
    enter_game();
    server->heard();
    // Makes each packet cost 20 ms, so that a frame's budget is used up by the first.
    session->packet_received.connect(session, [this](int, BytesView) { work_for(0.02); });
    passed_on.clear();
    for (int i = 0; i < 100; ++i) server->say(GC_CHARACTER_DEL, u32(i));
    server->say(GC_PING);
    step();
    // One frame passes on a single packet, yet the ping behind all hundred is answered in it.
    EXPECT_EQ(passed_on.size(), 1u);
    EXPECT_EQ(opcodes_heard(), std::vector<int>{CG_PONG});
    pass(0.5);
    // For half a second the budget holds the backlog back. After 1.1 seconds everything has been
    // passed on, so the age of waiting packets has to outweigh the budget.
    EXPECT_LT(passed_on.size(), 20u);
    pass(0.6);
    EXPECT_EQ(passed_on.size(), 100u);
}

TEST_F(SessionTest, LastWordsAreReadBeforeTheLossIsTold) {
    enter_game();
    session->packet_received.connect(session, [this](int, BytesView) {
        // Runs for each of the ten packets, most of which are still waiting when the server hangs
        // up.
        EXPECT_TRUE(events.empty());
        work_for(0.02);
    });
    passed_on.clear();
    for (int i = 0; i < 10; ++i) server->say(GC_CHARACTER_DEL, u32(i));
    step();
    server->hang_up();
    pass(1);
    EXPECT_EQ(passed_on.size(), 10u);
    EXPECT_EQ(events.front(), "Connection closed");
}

TEST_F(SessionTest, LongWorkLeavesANewConnectionAlone) {
    enter_game();
    server->answers = false;
    session->warp_to("10.0.0.7", 14009, 1, 2);
    pass(0.3);
    server->answers = true;
    server->phase(PHASE_HANDSHAKE);
    server->say(GC_HANDSHAKE, u32(7), u32(1000), u32(0));
    server->heard();
    // Called by long work between frames. It may meet a connection that is still being made, and
    // the handshake waiting there must be answered exactly once, neither lost nor doubled.
    session->pompa_rete();
    listen();
    EXPECT_EQ(opcodes_heard(), std::vector<int>{CG_HANDSHAKE});
}

TEST_F(SessionTest, LongWorkInAHandlerKeepsTheServerServed) {
    enter_game();
    server->heard();
    passed_on.clear();
    std::vector<int> during;
    // The handler itself pumps the network while its own packet is being handled. The ping is
    // answered during that call, and the other packet is still passed on, once.
    session->packet_received.connect_once({session, [&](int, BytesView) {
                                               server->say(GC_CHARACTER_DEL, u32(2));
                                               server->say(GC_PING);
                                               session->pompa_rete();
                                               during = opcodes_heard();
                                           }});
    server->say(GC_CHARACTER_DEL, u32(1));
    step();
    EXPECT_EQ(during, std::vector<int>{CG_PONG});
    EXPECT_EQ(passed_on.size(), 2u);
}

// ---- Movement ----

TEST_F(SessionTest, WalkingSendsAThinStreamThatEndsWithAStop) {
    enter_game();
    server->heard();
    // Twenty reports in a second become seven moves. When the reports cease, a wait follows by
    // itself, so that others do not see the player walk on.
    for (int i = 0; i < 20; ++i) {  // a second
        session->report_player_position(1000 + i * 10, 2000, 18);
        step();
    }
    pass(0.2);
    std::vector<int> functions;
    for (const Bytes& packet : server->heard())
        if (packet[0] == 7) functions.push_back(packet[1]);
    EXPECT_EQ(
        functions,
        (std::vector<int>{FUNC_MOVE, FUNC_MOVE, FUNC_MOVE, FUNC_MOVE, FUNC_MOVE, FUNC_MOVE, FUNC_MOVE, FUNC_WAIT})
    );

    server->say(GC_DEAD, u32(55));  // dead
    listen();
    // A dead player sends neither movement nor combos.
    session->report_player_position(0, 0, 0);
    session->send_combo(0, 0, 0, 14);
    EXPECT_TRUE(opcodes_heard().empty());
}

// Three packets of different sizes can introduce the player. Each one here brings a new vid, and
// the death names the newest, so the session has to learn the vid from all three.
TEST_F(SessionTest, HisDeathIsHisWhicheverPacketBringsHim) {
    enter_game();
    u32 vid = 70;
    for (const auto& [opcode, size] : {std::pair(113, 46), {137, 71}, {138, 75}}) {
        Bytes arrives = packet_of(u8(opcode), ++vid);
        // Resizing fills everything behind the opcode and the vid with zeros up to the packet's
        // full length.
        arrives.resize(size_t(size));
        server->say(arrives);
        server->say(GC_DEAD, vid, zeros<3>);
        listen();
        EXPECT_TRUE(session->player_dead) << opcode;
    }
}

TEST_F(SessionTest, MovementAndCombosShareALimitThatAStopMayBreak) {
    enter_game();
    server->heard();
    session->report_player_position(1, 2, 0);
    for (int i = 0; i < 10; ++i) session->send_combo(1, 2, 0, 13);
    session->send_combo(1, 2, 0, 22);
    std::vector<int> functions;
    for (const Bytes& packet : server->heard()) functions.push_back(packet[1]);
    // All calls come at the same moment. The walk is closed by a wait before the first combo, and
    // of the eleven combos six get through.
    EXPECT_EQ(
        functions,
        (std::vector<int>{FUNC_MOVE, FUNC_WAIT, FUNC_COMBO, FUNC_COMBO, FUNC_COMBO, FUNC_COMBO, FUNC_COMBO, FUNC_COMBO})
    );
}

TEST_F(SessionTest, AnOpenCaptchaHoldsAttacksBack) {
    enter_game();
    server->heard();
    int reminders = 0;
    session->attack_blocked_by_captcha.connect(session, [&reminders] { ++reminders; });
    session->captcha_pending = true;
    for (int i = 0; i < 11; ++i) {  // half a second each
        // Twenty-two blocked calls in 5.5 seconds cause two reminders, so they are spaced out and
        // shared by attacks and shots. Choosing a target is not held back.
        session->send_attack(9);
        session->send_shoot();
        pass(0.5);
    }
    session->send_target(9);
    EXPECT_EQ(reminders, 2);
    EXPECT_EQ(opcodes_heard(), std::vector<int>{CG_TARGET});
}

}  // namespace
