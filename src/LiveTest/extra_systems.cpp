// Windows beside the game, each with its server: the biologist, the map of the area, the game of cards. It presses what
// a player would, and tells what the server says about it.
//
//     --live-test-biologo
//     --live-test-npc-mappa
//     --live-test-catchking=2       bets so many decks; one without a number
#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "engine/data/text_forms.h"
#include "engine/net/packet.h"
#include "engine/text/numbers.h"
#include "src/Client/game_client.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/UI/Events/biolog_ui.h"
#include "src/UI/Events/mappa_area_ui.h"
#include "src/UI/Events/mini_game_ui.h"
#include "src/UI/Kit/questions.h"

// Each option starts a coroutine of its own, and none waits for another: with several options the
// windows are tried side by side. hear() logs packets as they come, so the server's answers stand
// between the steps that led to them.
class ProveSistemiExtra : public Scenario {
public:
    explicit ProveSistemiExtra(GameClient& game_client) : Scenario(game_client) {}

private:
    static constexpr double START = 6;

    void entered() override {
        // Connected before the coroutines begin, so the answers to their first steps are heard as
        // well.
        gc.network_manager.packet_received.connect(this, &ProveSistemiExtra::hear);
        if (live_test_option("--live-test-biologo")) bring_something();
        if (live_test_option("--live-test-npc-mappa")) look_at_map();
        // A value that cannot be read as a number counts as one deck.
        if (const auto bet = live_test_option("--live-test-catchking")) play_cards(read_number<int>(*bet).value_or(1));
    }

    // ---- The biologist ----

    Task bring_something() {
        co_await at(START);
        gc.mobile_toggle_window("biolog");
        const BiologUI& biolog = *gc.biolog_ui;
        log("biologo: finestra aperta=%s livello=%d consegnati=%d prossima=%d stato='%s' titolo='%s'",
            is_shown(&biolog),
            biolog.bio_level,
            biolog.bio_count,
            biolog.bio_time,
            *biolog._status_text->text,
            *biolog._mission_name->text);
        // Leaves the server time to fill the window, whose texts are then logged again just before
        // the delivery.
        co_await pause(2);
        log("biologo: premo '%s' (elisir=%s pozione=%s)",
            *gc.biolog_ui->_status_text->text,
            *gc.biolog_ui->_ozut_check->down,
            *gc.biolog_ui->_unut_check->down);
        // Calls the window's own method for handing in, so the test depends on no button's place
        // on the screen.
        gc.biolog_ui->give_mission();
        co_await pause(4);
        log("biologo dopo la consegna: livello=%d consegnati=%s stato='%s'",
            gc.biolog_ui->bio_level,
            *gc.biolog_ui->_mission_status_text->text,
            *gc.biolog_ui->_status_text->text);
    }

    // ---- The map of the area ----

    Task look_at_map() {
        constexpr size_t MOST = 8;
        co_await at(START);
        gc.mobile_toggle_window("map");
        const auto* picture = gc.mappa_ui->descendant<PictureBox>();
        std::vector<std::string> first;
        // A span must not be asked for more than it has, so 3 marks give 3 and 20 give the first
        // 8. Their coordinates are logged divided by 100: 45300 becomes 453.
        for (const MapMarkRecord& mark : std::span(gc.segni_mappa).first(std::min(MOST, gc.segni_mappa.size())))
            first.push_back(fill_text("%s[%d](%d,%d)", mark.nome, mark.tipo, mark.x / 100, mark.y / 100));
        log("mappa dell'area: aperta=%s immagine=%s segni=%d primi: %s",
            is_shown(gc.mappa_ui),
            picture && *picture->picture,
            gc.segni_mappa.size(),
            boost::join(first, ", "));
    }

    // ---- The game of cards ----

    Task play_cards(int bet) {
        co_await at(START);
        log("zezur uded: evento attivo secondo il server=%s; apro la finestra", gc.ck_evento_attivo);
        MiniGameUI& game = window(gc, gc.catchking_ui);
        game.open();
        game.show_bet();
        // A bet of 0 or below becomes 1, and one above the limit becomes the limit.
        game.bet_number = std::clamp(bet, 1, CardGameRules::CARD_SET_BET_MAX_NUM);
        game._click_start();
        // Start may put a question in the window before the bet is placed. It is looked for at
        // once, without waiting a frame; if there is none, the run simply goes on.
        if (Question* question = game.child<Question>()) {
            const std::string yes = question->descendant<Button>()->text;
            log("zezur uded: puntata %d, premo Start e poi '%s'", game.bet_number, yes);
            // Answer 0 is given, and the label of the first button found is logged above it.
            question->answer(0);
        }
        co_await pause(4);
        // The deck can be touched only in a running game. Whether it runs shows after the pause,
        // once the server has had time to answer the bet.
        if (gc.catchking_ui->is_playing) {
            log("zezur uded: tocco il mazzo");
            gc.catchking_ui->click_hand_card(0);
        } else {
            log("zezur uded: partita non iniziata (vedi la risposta del server sopra)");
        }
        co_await pause(3);
        log("zezur uded: carta in mano %d, tocco la casella 0", gc.catchking_ui->hand_card_number);
        gc.catchking_ui->click_card(0);
        co_await pause(3);
        log("zezur uded: punti %s, carta in mano %d, bloccato=%s",
            gc.catchking_ui->punti(),
            gc.catchking_ui->hand_card_number,
            gc.catchking_ui->is_locked);
    }

    // ---- What the server says meanwhile ----

    void hear(int opcode, BytesView data) {
        enum { CHAT = 4, MARKS = 115, CARDS = 241 };
        // The fourth byte tells the kind. A packet of three bytes or fewer has none and gets -1,
        // which no byte can be.
        const int kind = data.size() > 3 ? data[3] : -1;
        switch (opcode) {
            case CHAT: return hear_line(kind, data);
            case MARKS: {
                // The count takes two bytes from offset 3, so it needs a packet of at least 5; a
                // shorter one is logged with -1.
                const int count = data.size() < 5 ? -1 : u16(PacketField{data, 3});
                return log("server -> GC_NPC_POSITION: %d segni nel pacchetto (%d byte)", count, data.size());
            }
            case CARDS: {
                // The start is held to the packet's length, because a subspan may not begin beyond
                // the end. A packet of 4 bytes or fewer gives an empty text.
                const std::string rest = to_hex(data.subspan(std::min<size_t>(4, data.size())));
                return log("server -> GC_MINI_GAME_CATCH_KING sub=%d (%d byte): %s", kind, data.size(), rest);
            }
        }
    }

    // Logs every line of information, but of the commands only those whose first word belongs to
    // the biologist or the cards, since the others would bury them.
    void hear_line(int kind, BytesView data) {
        enum { INFORMATION = 1, COMMAND = 5 };
        constexpr size_t TEXT = 9;
        // The text begins at byte 9, so a packet of 9 bytes or fewer carries none.
        if (data.size() <= TEXT || (kind != INFORMATION && kind != COMMAND)) return;
        const std::string line = field_text(data.subspan(TEXT));
        // Without a blank, find() gives npos and the whole line is the word.
        const std::string word = line.substr(0, line.find(' '));
        const bool concerns = word.starts_with("bio") || word.starts_with("BINARY_Biolog") ||
                              word.find("CatchKing") != word.npos;
        if (kind == INFORMATION) log("server -> chat info: %s", line);
        else if (concerns) log("server -> chat comando: %s", line);
    }
};

// Instantiated here because the class is defined in this .cpp; other code can then use it by its
// name alone.
template MadeScenario made<ProveSistemiExtra>(GameClient& gc);
