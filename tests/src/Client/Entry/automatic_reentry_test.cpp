/*
 * Checks how the client finds its way back into the game after the line is lost: when it tries,
 * how long it goes on and what makes it stop. The fixture puts a client in the game with a saved
 * login and the return armed, and a scripted server in place of the socket. Tests emit the signals
 * of the network or the tree, let time pass and count the calls that reached the server.
 */
#include "src/Client/Entry/automatic_reentry.h"

#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/UI/Intro/login_ui.h"
#include "tests/kit/scripted_server.h"
#include "tests/kit/user_data_test.h"

namespace {

// In the game, with a server that can't be reached once the line is lost.
class ReentryTest : public UserDataTest {
protected:
    ReentryTest() {
        platform.arguments = {"--no-whitelist"};
        // From here on time moves only through pass and frame, so the seconds in the tests are
        // exact.
        stop_clock();
        auto scripted = std::make_unique<ScriptedServer>();
        // The network manager takes ownership below; this pointer only looks on and holds as long
        // as the socket isn't exchanged.
        server = scripted.get();
        server->reachable = false;
        gc.network_manager._socket = std::move(scripted);
        gc._last_username = "ada";
        gc._last_password = "secret";
        gc._last_char_slot = 2;
        gc.login_ui->free();
        gc.is_in_game = true;
        reentry.arma_rientro(2);
    }
    void lose_connection() { gc.network_manager.disconnected.emit("timeout"); }
    size_t attempts() const { return server->calls.size(); }

    GameClient& gc = root.add<GameClient>();
    AutomaticReentry& reentry = gc.reentry;
    ScriptedServer* server = nullptr;
};

TEST_F(ReentryTest, TriesEveryTenSecondsForTenMinutes) {
    lose_connection();
    EXPECT_EQ(gc.login_ui->testo_rientro(), "Connessione persa: rientro tra 0 s");
    pass(10);
    EXPECT_EQ(attempts(), 1u);
    EXPECT_EQ(gc.login_ui->testo_rientro(), "Server non raggiungibile: 1 s (tent. 1)");
    pass(10);
    EXPECT_EQ(attempts(), 2u);
    // Together with the 20 seconds above this makes 600, where the return is still active. The
    // next 20 end it without another attempt.
    pass(580);
    EXPECT_TRUE(reentry.rientro_attivo());
    const size_t all = attempts();
    pass(20);
    EXPECT_EQ(attempts(), all);
    EXPECT_FALSE(reentry.rientro_attivo());
    EXPECT_EQ(gc.login_ui->testo_rientro(), "");
}

TEST_F(ReentryTest, SilentAttemptIsDroppedAfterTwentySeconds) {
    lose_connection();
    server->reachable = true;
    server->answers = false;
    pass(20);
    EXPECT_EQ(attempts(), 1u);
    EXPECT_EQ(gc.login_ui->testo_rientro(), "Rientro in corso... (tentativo 1)");
    // 20 seconds until the silent attempt is dropped and 10 of waiting make 30, so at 31 the
    // second one is under way.
    pass(11);
    EXPECT_EQ(attempts(), 2u);
}

TEST_F(ReentryTest, WrongPasswordStopsItFullServerDoesNot) {
    lose_connection();
    frame();
    // A full server may have room later, while a wrong password would fail again each time.
    gc.network_manager.login_failed.emit("FULL");
    EXPECT_TRUE(reentry.rientro_attivo());
    gc.network_manager.login_failed.emit("WRONGPWD");
    EXPECT_FALSE(reentry.rientro_attivo());
}

TEST_F(ReentryTest, WhoLeavesOnPurposeStaysOut) {
    struct Case {
        const char* name;
        std::function<void()> leave;
    };
    for (const Case& c : {
             Case{"command", [&] { gc.network_manager.uscita_volontaria.emit("/logout"); }},
             Case{"cancel", [&] { lose_connection(), reentry._annulla_rientro(); }},
         }) {
        c.leave();
        // The line is lost after the player has left, which must not start a return: leaving
        // disarms it. The refused shutdown command shows the same.
        lose_connection();
        EXPECT_FALSE(reentry.rientro_attivo()) << c.name;
        EXPECT_FALSE(reentry.comando_quit_shutdown()) << c.name;
        // Leaving has disarmed the return, so the next case would pass without proving anything.
        reentry.arma_rientro(2);
    }
}

TEST_F(ReentryTest, ServerThatRestartsGetsTwentySeconds) {
    EXPECT_TRUE(reentry.comando_quit_shutdown());
    pass(19.75);
    EXPECT_EQ(attempts(), 0u);
    pass(0.5);
    EXPECT_EQ(attempts(), 1u);
}

TEST_F(ReentryTest, LongPauseInTheBackgroundCountsAsLost) {
    // The lambda holds its own share of the clock, since a reference to a local would dangle by
    // then.
    const auto time = std::make_shared<double>(1000);  // asked for once more when the client ends
    platform.unix_time = [time] { return *time; };
    // The limit is six minutes: 359 seconds are still forgiven, 360 are not.
    for (const auto& [seconds, lost] : {std::pair(359, false), {360, true}}) {
        the_tree.went_to_background.emit();
        *time += seconds;
        the_tree.came_to_foreground.emit();
        EXPECT_EQ(reentry.rientro_attivo(), lost) << seconds;
    }
}

TEST_F(ReentryTest, FailedWarpLeadsBackToo) {
    gc.network_manager.warp_failed.emit("nessuna risposta");
    // The connection wasn't reported lost here; the failed warp alone takes the player out of the
    // game and starts the return to the armed slot.
    EXPECT_TRUE(reentry.rientro_attivo());
    EXPECT_EQ(reentry.slot(), 2);
    EXPECT_FALSE(gc.is_in_game);
}

}  // namespace
