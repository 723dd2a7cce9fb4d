// The road from the login to the door of the game, and back, with the practice service at the other end.
#include "tests/kit/client_test.h"

#include "src/Chat/testi_gioco.h"
#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/Entry/character_flow.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Network/build_settings.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/Services/locale.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/empire_select_ui.h"
#include "src/UI/Intro/kingdom_row.h"
#include "src/UI/Intro/login_ui.h"
#include "src/World/Objects/building_loader.h"
#include "tests/kit/test_window.h"

namespace {

// The tests type names, press buttons and emit the screens' signals, then wait until the client
// has reached a certain screen or phase. Screens come and go on the way, so a pointer such as
// login_ui or char_select_ui also serves as the sign of where the player is. Two kinds of trouble
// are played: a line that is hung up, and a line or a whole service that stops being updated,
// which shows only when the client's patience ends. How far the player had got decides whether he
// has to try again, lands at the selection or is brought back into the game.
class RoadTest : public ClientTest {
protected:
    std::vector<practice::Line*> lines() const { return service->descendants<practice::Line>(); }
    void cut_the_line() {
        for (practice::Line* line : lines()) line->hang_up();
    }
    // They stay open, and nothing more is said on them.
    void fall_silent() {
        // This touches just the lines open at this moment. A connection made later is served as
        // usual, which lets the next attempt succeed.
        for (practice::Line* line : lines()) line->updating = false;
    }
    void reach_game() {
        log_in("guest", "guest");
        press_button(interfaccia("AMBRA_START"));
        until([&] { return gc.is_in_game; });
    }
    const CharacterSlotRecord* character(int slot) const { return gc.game_manager.character_in(slot); }
};

TEST_F(RoadTest, LeadsIntoTheGameAndBack) {
    reach_game();
    EXPECT_FALSE(gc.char_select_ui);
    EXPECT_TRUE(gc.loading_overlay->visible);
    gc.at<BuildingLoader>("WorldManager/BuildingLoader")->progress.emit(50);
    // Buildings at 50 show as 75 on the overlay, so their progress is only a part of what the bar
    // counts.
    EXPECT_EQ(gc.loading_overlay->window().percentage->text, "75%");
    EXPECT_GT(gc.points[POINT_MAX_HP], 0);

    gc._pvp_sfide.insert(7);
    gc.screens._on_cambia_personaggio();
    until([&] { return gc.char_select_ui; });
    EXPECT_FALSE(gc.is_in_game);
    EXPECT_FALSE(gc.loading_overlay->visible);
    EXPECT_TRUE(gc._pvp_sfide.empty());  // that was the other character's

    press_button(interfaccia("SELECT_EXIT"));
    EXPECT_TRUE(gc.login_ui);
    // Leaving by the button is the player's own wish, so no return may be waiting to carry him
    // back.
    EXPECT_FALSE(gc.reentry.rientro_armato());
    reach_game();
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(RoadTest, EveryRefusalIsToldAndTheNextTryWorks) {
    type("guest", "wrong");
    until([&] { return !gc.login_ui->is_connecting; });
    EXPECT_EQ(login_status(), translated("LOGIN_FAIL_WRONGPWD"));

    service->refuse_next_login = "FULL";
    type("guest", "guest");
    until([&] { return !gc.login_ui->is_connecting; });
    EXPECT_EQ(login_status(), translated("LOGIN_FAIL_FULL"));

    // With the service gone nobody listens at the other end, which must be told differently from a
    // refusal. The text may go on after the translated beginning, so just its start is compared.
    service->free();
    type("guest", "guest");
    until([&] { return !gc.login_ui->is_connecting; });
    EXPECT_TRUE(login_status().starts_with(translated("LOGIN_CONNECTION_FAILED"))) << login_status();
    EXPECT_EQ(*gc.login_ui->descendant<LineEdit>("UsernameInput")->text, "guest");  // what was typed stays

    service = start_service();
    // The client has to be pointed at the login port again before the try that should succeed.
    gc.network_manager.server_port = build_settings.auth_port;
    log_in("guest", "guest");
}

TEST_F(RoadTest, SilentServerEndsTheWaiting) {
    type("guest", "guest");
    // The service still exists but does nothing more, so there is no refusal and no closed line to
    // notice. The 25 seconds outlast the client's waiting, and updating must be on again before
    // the next login.
    service->updating = false;
    pass(25);
    EXPECT_FALSE(gc.login_ui->is_connecting);
    EXPECT_TRUE(login_status().starts_with(translated("LOGIN_CONNECTION_FAILED"))) << login_status();
    service->updating = true;
    log_in("guest", "guest");
}

// Before the selection the player tries again; from there on the client comes back by itself.
TEST_F(RoadTest, LineMayBeCutAnywhere) {
    for (const int phase : {PHASE_HANDSHAKE, PHASE_AUTH, PHASE_LOGIN}) {
        type("guest", "guest");
        until([&] { return gc._fase_prec == phase; });
        cut_the_line();
        until([&] { return !gc.login_ui->is_connecting; });
        EXPECT_NE(login_status(), "") << phase;
        // Without this a phase left from one round could satisfy the wait of the next before the
        // new attempt had got anywhere.
        gc._fase_prec = -1;
    }

    log_in("guest", "guest");
    cut_the_line();
    until([&] { return gc.login_ui; });
    EXPECT_NE(gc.login_ui->testo_rientro(), "");
    // The screen can be there before its characters are, so the wait asks for both; the button is
    // of use only then.
    until([&] { return gc.char_select_ui && !gc.char_select_ui->character_slots.empty(); });

    press_button(interfaccia("AMBRA_START"));
    until([&] { return gc._fase_prec == PHASE_LOADING; });
    cut_the_line();
    until([&] { return gc.login_ui; });
    // A line cut during loading leads back to the selection and not into the game, so the start
    // button has to be pressed a second time. Further down, a cut in the game itself needs no
    // button.
    until([&] { return gc.char_select_ui && !gc.char_select_ui->character_slots.empty(); });
    press_button(interfaccia("AMBRA_START"));
    until([&] { return gc.is_in_game; });

    cut_the_line();
    until([&] { return gc.login_ui; });
    until([&] { return gc.is_in_game; });
    EXPECT_EQ(gc.game_manager.player_name, "Arvid");
    frame();
    EXPECT_TRUE(gc.reentry.rientro_armato());
}

// However far an attempt to come back has got, the next one finds its way.
TEST_F(RoadTest, ReturnThatFallsSilentIsFollowedByOthers) {
    reach_game();
    // These are the points at which a return is made to fall silent: once at the selection, once
    // while loading. Both rounds begin and end in the game, so the second starts from the same
    // state as the first.
    const std::function<bool()> stages[] = {
        [&] { return gc._fase_prec == PHASE_SELECT; },
        [&] { return gc._fase_prec == PHASE_LOADING; },
    };
    for (const auto& reached : stages) {
        cut_the_line();
        until([&] { return gc.login_ui; });
        until(reached);
        fall_silent();
        // The login screen had gone when the stage was reached, so seeing it here means the client
        // has given up the silent line.
        until([&] { return gc.login_ui; });
        EXPECT_NE(gc.login_ui->testo_rientro(), "");
        until([&] { return gc.is_in_game; });
    }
    EXPECT_EQ(gc.game_manager.player_name, "Arvid");
}

TEST_F(RoadTest, ServerThatFallsSilentAfterTheChoiceIsLeft) {
    log_in("guest", "guest");
    press_button(interfaccia("AMBRA_START"));
    fall_silent();
    // After the choice of a character the client waits longer than at the login; 61 seconds are
    // enough for it to give up and log the reason.
    pass(61);
    until([&] { return gc.char_select_ui && !gc.char_select_ui->character_slots.empty(); });
    EXPECT_TRUE(logged("Disconnected: No answer"));
    press_button(interfaccia("AMBRA_START"));
    until([&] { return gc.is_in_game; });
}

TEST_F(RoadTest, AnotherLoginTakesHisPlaceForGood) {
    reach_game();
    const Client& other = PracticeTest::log_in("guest", 1);
    until([&] { return gc.login_ui; });
    EXPECT_EQ(login_status(), translated("LOGIN_FAIL_ALREADY"));
    // A client that tried to return would throw the other one out, and the two could go on taking
    // turns. The pause shows that it stays at the login.
    pass(15);
    EXPECT_TRUE(gc.login_ui && !gc.login_ui->is_connecting);
    EXPECT_TRUE(other.in_game());
}

TEST_F(RoadTest, CharacterThatIsGoneEndsTheReturnAtTheSelection) {
    reach_game();
    cut_the_line();
    // The character vanishes on the server before the client is back, so the return finds nobody
    // to enter the game with. The 25 seconds further down show that it rests at the selection.
    service->account("guest")->characters[0].reset();
    until([&] { return gc.login_ui; });
    until([&] { return gc.char_select_ui && !gc.char_select_ui->character_slots.empty(); });
    pass(25);
    EXPECT_TRUE(is_shown(gc.char_select_ui));
}

TEST_F(RoadTest, NewcomerChoosesAKingdomAndMakesACharacter) {
    type("newcomer", "newcomer");
    until([&] { return gc.empire_ui; });
    gc.empire_ui->scelto.emit(2);
    until([&] { return gc.char_select_ui->visible; });
    const auto shown = [](const Control& stage) {
        return is_shown(stage.descendant<KingdomRow>()->descendant<Label>());
    };
    EXPECT_FALSE(shown(*gc.char_select_ui)) << "it comes with the first character";
    press_button(interfaccia("SELECT_CREATE"));
    ASSERT_TRUE(is_shown(gc.char_create_ui));
    EXPECT_TRUE(shown(*gc.char_create_ui));

    // Cancelling also takes back the choice of kingdom: the next press on create leads through
    // that screen again, where leaving brings back the selection and choosing 3 leads on.
    gc.char_create_ui->create_cancelled.emit();
    press_button(interfaccia("SELECT_CREATE"));
    gc.empire_ui->uscita.emit();  // who comes again may choose again, or go back
    EXPECT_TRUE(gc.char_select_ui->visible);
    press_button(interfaccia("SELECT_CREATE"));
    gc.empire_ui->scelto.emit(3);

    ASSERT_TRUE(is_shown(gc.char_create_ui));
    EXPECT_FALSE(gc.char_select_ui->visible);
    gc.char_create_ui->create_confirmed.emit(0, "Sunna", 5, 1);
    until([&] { return character(0) != nullptr; });
    EXPECT_EQ(character(0)->name, "Sunna");
    EXPECT_FALSE(gc.char_create_ui->visible);
    EXPECT_EQ(gc.char_select_ui->character_slots[0]->name, "Sunna");

    gc.char_select_ui->delete_character_requested.emit(0, "wrong");
    // The message is the sign that the refusal has arrived; checking the slot earlier would prove
    // nothing.
    until([&] { return gc.char_select_ui->descendant<Label>("Messaggio"); });
    EXPECT_TRUE(character(0));
    gc.char_select_ui->delete_character_requested.emit(0, "1234567");
    until([&] { return !character(0); });
    EXPECT_TRUE(logged("Character deleted from slot 0"));
}

TEST_F(RoadTest, ManyLoginsLeaveNothingBehind) {
    const auto& audio = root.add<AudioManager>();
    int nodes = 0;
    for (int i = 0; i <= 10; ++i) {
        reach_game();
        gc.screens._on_logout();
        // The service's lines are nodes too and would spoil the count if they were still closing.
        until([&] { return lines().empty(); });
        // The first round may create things that stay for good, so the count is taken after it.
        // The ten rounds that follow must not add a single node.
        if (i == 0) nodes = Node::count();
    }
    EXPECT_EQ(Node::count(), nodes);
    EXPECT_EQ(audio.musica_corrente(), "bgm/login_window.mp3");
}

TEST_F(PracticeTest, CommandLineLogsInAndSelects) {
    open_test_window();
    // The arguments have to stand before the GameClient is created below, which is why this test
    // builds on PracticeTest and makes the client itself.
    platform.arguments = {
        "--no-whitelist",
        "--user=ada",
        "--username=guest",
        "--pass=guest",
        "--live-test-slot=1",
        "--dump-env",
        "--password",
        "hush",
    };
    auto& gc = root.add<GameClient>();
    until([&] { return gc.is_in_game; });
    EXPECT_EQ(gc._last_char_slot, 1);
    // The option is logged with its value left out. The word after a bare \"--password\" must not
    // appear in the log either, though the option is ignored.
    EXPECT_TRUE(logged("--pass= "));
    EXPECT_TRUE(logged("What follows \"--password\" is ignored"));
    EXPECT_FALSE(logged("hush"));
    pass(8);
    for (const char* told : {"ENV GameClient/WorldManager", "LUCE GameClient/WorldManager"}) EXPECT_TRUE(logged(told));

    gc.screens._on_cambia_personaggio();
    until([&] { return gc.char_select_ui && !gc.char_select_ui->character_slots.empty(); });
    // Time enough for the slot from the command line to be chosen again, which must not happen
    // after he has asked for another character.
    pass(3);
    EXPECT_FALSE(gc.loading_overlay->visible);  // he chooses the next one himself
}

TEST_F(PracticeTest, RefusedCommandLineIsToldOnTheLoginScreen) {
    platform.arguments = {"--no-whitelist", "--user=guest", "--pass=wrong"};
    const auto& gc = root.add<GameClient>();
    until([&] { return gc.login_ui; });
    // The text is searched for a part of the key itself and not for a translation.
    EXPECT_NE(gc.login_ui->descendant<Label>("StatusLabel")->text->find("WRONGPWD"), std::string::npos);
    EXPECT_EQ(gc.login_ui->descendant<LineEdit>("UsernameInput")->text, "guest");
}

}  // namespace
