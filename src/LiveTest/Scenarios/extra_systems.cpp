// Windows beside the game: the biologist, bonuses that are drawn anew or added, the map of the area, the game of cards.
// It presses what a player would, and tells what the server says about it.
//
//     --live-test-biologo
//     --live-test-switchbot=3       with the item in that cell of the bag
//     --live-test-bonus67=3
//     --live-test-npc-mappa
//     --live-test-catchking=2       bets so many decks; one without a number
#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "engine/data/text_forms.h"
#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/game_client.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/heard_line.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/Services/metre.h"
#include "src/UI/Events/biolog_ui.h"
#include "src/UI/Events/mappa_area_ui.h"
#include "src/UI/Events/mini_game_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Workshops/attr67_ui.h"
#include "src/UI/Workshops/switchbot_ui.h"
#include "src/World/Actors/entity.h"

// Each option starts a task of its own, and several may run side by side. There is no PASS or
// FAIL: the log sets what was pressed beside what the server answered.
class ProveSistemiExtra : public Scenario {
public:
    explicit ProveSistemiExtra(GameClient& game_client) : Scenario(game_client) {}

private:
    static constexpr double START = 6;

    void entered() override {
        // Connected before the tasks start, so that no answer to them is missed.
        gc.network_manager.packet_received.connect(this, &ProveSistemiExtra::hear);
        if (live_test_option("--live-test-biologo")) bring_something();
        // Cell 0 is a real one; a negative number means that the option is absent or holds no
        // number.
        if (const int cell = cell_of("--live-test-switchbot="); cell >= 0) draw_bonuses(cell);
        if (const int cell = cell_of("--live-test-bonus67="); cell >= 0) add_bonus(cell);
        if (live_test_option("--live-test-npc-mappa")) look_at_map();
        // Here the bare option is enough: a missing or unreadable number means one deck, and
        // play_cards() brings the others into range.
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
        // After each pause the window is reached through gc again, not through the reference
        // above, which would dangle if the window had been closed and made anew.
        co_await pause(2);
        log("biologo: premo '%s' (elisir=%s pozione=%s)",
            *gc.biolog_ui->_status_text->text,
            *gc.biolog_ui->_ozut_check->down,
            *gc.biolog_ui->_unut_check->down);
        gc.biolog_ui->give_mission();
        co_await pause(4);
        log("biologo dopo la consegna: livello=%d consegnati=%s stato='%s'",
            gc.biolog_ui->bio_level,
            *gc.biolog_ui->_mission_status_text->text,
            *gc.biolog_ui->_status_text->text);
    }

    // ---- Bonuses ----

    static int cell_of(std::string_view option) {
        // An absent option and a text that is no number both end as -1, so callers need only one
        // test.
        return read_number<int>(live_test_option(option).value_or("")).value_or(-1);
    }
    // A vnum of 0 stands for an empty cell and is told in words.
    static std::string told(int vnum, const char* otherwise) { return vnum ? std::to_string(vnum) : otherwise; }
    // The pointer to member chooses the flag, so the same loop lists which cells run and which are
    // done, in the order of the cells.
    std::string flags(bool Switchbot::Cell::*flag) const {
        std::vector<bool> all;
        for (const Switchbot::Cell& cell : gc.switchbot.cells) all.push_back(cell.*flag);
        return Json(all).to_text();
    }

    // One whole round: the item goes from the bag into the first cell, one bonus is chosen, the
    // drawing is started and stopped, and the item returns. Each pause leaves time for the server,
    // and the next step goes by what then really lies there.
    Task draw_bonuses(int cell) {
        constexpr ItemCell FIRST = {ItemPlace::switchbot, 0};
        co_await at(START);
        gc.mobile_toggle_window("switchbot");
        const ItemRecord* item = gc.items.at({ItemPlace::bag, cell});
        log("switchbot: finestra aperta=%s, set di bonus ricevuti=%d; metto la cella %d (vnum %s) nella casella 0",
            is_shown(gc.switchbot_ui),
            gc.switchbot.bonus_sets.size(),
            cell,
            told(item ? item->vnum : 0, "-"));
        // The packets want window numbers, which wire_place() gives for a place. The second one is
        // needed again at the end, to take the item back.
        const int from = wire_place({ItemPlace::bag}).window, to = wire_place(FIRST).window;
        // The whole stack is moved. For an empty cell a count of 1 is sent, so the request goes
        // out and its answer can be seen.
        gc.network_manager.send_item_move(cell, 0, item ? u32(item->count) : 1, from, to);

        co_await pause(3);
        // Read from the client's items after the pause, so 0 here means that the move did not put
        // anything into the cell.
        const int vnum = gc.items.vnum_at(FIRST);
        const Switchbot::Highest possible = gc.switchbot.possible(vnum);
        log("switchbot: casella 0 = %s, set %d, bonus possibili %d",
            told(vnum, "vuota"),
            bonus_set_of(vnum),
            possible.size());
        gc.switchbot_ui->select_slot(0);
        // Must be tested before begin() is dereferenced below, as an empty cell or an item without
        // bonuses may leave nothing to choose.
        if (possible.empty()) {
            log("switchbot: nessun bonus possibile, non avvio");
        } else {
            const auto [type, highest] = *possible.begin();
            // The first possible bonus is wanted at its highest value. Writing the field tells
            // nobody, so changed has to be emitted, and both must happen before the drawing is
            // started.
            gc.switchbot.cells[0].wanted[0][0] = {type, highest};
            gc.switchbot.changed.emit();
            log("switchbot: scelgo '%s', premo %s", TestiGioco::bonus(type, highest), testo("SWITCHBOT_START"));
            gc.switchbot_ui->set_active(true);
        }

        co_await pause(5);
        log("switchbot: attivi=%s finiti=%s, premo Ferma", flags(&Switchbot::Cell::runs), flags(&Switchbot::Cell::done)
        );
        const bool lies_there = gc.items.at(FIRST) != nullptr;  // only what has bonuses finds a place
        // Stopped before it is taken out. If the cell is empty, both steps are left out.
        if (lies_there) gc.switchbot_ui->stop_wanted.emit(0);
        co_await pause(3);
        log("switchbot: attivi=%s; rimetto l'oggetto nell'inventario (uso della casella 0)",
            flags(&Switchbot::Cell::runs));
        // Using an item in this window sends it back to the bag. The first argument is the cell,
        // 0, and the second the window it lies in.
        if (lies_there) gc.network_manager.send_item_use(0, to);
    }

    Task add_bonus(int cell) {
        constexpr int WHO_ADDS_THEM = 20095;
        co_await at(START);
        // With the NPC near, a click leaves it to the server to open the window. Without him the
        // window is opened directly, so that the rest can still be tried.
        if (const Entity* npc = nearest([](const Entity& actor) { return actor.entity_vnum == WHO_ADDS_THEM; })) {
            log("bonus 6-7: tocco l'NPC %d (vid %d)", WHO_ADDS_THEM, npc->entity_id);
            gc.network_manager.send_on_click(npc->entity_id);
        } else {
            log("bonus 6-7: NPC %d non vicino, apro la finestra come se fosse arrivato GC_OPEN_67_ATTR", WHO_ADDS_THEM);
            window(gc, gc.attr67_ui).open();
        }

        co_await pause(4);
        // Both ways meet here. The window is fetched and opened again, so the steps below have one
        // even if the server did not answer the click.
        Attr67UI& shown = window(gc, gc.attr67_ui);
        shown.open();
        const ItemRecord* item = gc.items.at({ItemPlace::bag, cell});
        const std::string vnum = told(item ? item->vnum : 0, "-");
        // The item is tested first, so an empty cell is told as unsuitable and is not
        // dereferenced.
        log("bonus 6-7: cella %d vnum %s adatta=%s", cell, vnum, item && Attr67UI::_adatto(*item));
        // The item has to lie in the window before the button is pressed, since the press works on
        // what was put there.
        shown._metti_oggetto(cell);
        log("bonus 6-7: %s; premo Aggiungi bonus", shown.descrivi());
        shown.click_attr_add();

        co_await pause(4);
        log("bonus 6-7: chiudo la finestra (CG_CLOSE_67_ATTR)");
        // The window may have been closed during the pause, hence the test.
        if (gc.attr67_ui) gc.attr67_ui->hide_window();
    }

    // ---- The map of the area ----

    Task look_at_map() {
        constexpr size_t MOST = 8;
        co_await at(START);
        gc.mobile_toggle_window("map");
        // May be null if the window holds no picture; the log below tests this before it looks
        // whether a picture is set.
        const auto* picture = gc.mappa_ui->descendant<PictureBox>();
        std::vector<std::string> first;
        // At most eight marks are told, fewer if there are fewer. Their positions are whole
        // metres, as the division by an integer drops the rest.
        for (const MapMarkRecord& mark : std::span(gc.segni_mappa).first(std::min(MOST, gc.segni_mappa.size())))
            first.push_back(fill_text("%s[%d](%d,%d)", mark.nome, mark.tipo, mark.x / int(METRE), mark.y / int(METRE)));
        log("mappa dell'area: aperta=%s immagine=%s segni=%d primi: %s",
            is_shown(gc.mappa_ui),
            picture && *picture->picture,
            gc.segni_mappa.size(),
            boost::join(first, ", "));
    }

    // ---- The game of cards ----

    Task play_cards(int bet) {
        co_await at(START);
        // The window is opened even if the server has announced no event; the log tells which case
        // it was.
        log("zezur uded: evento attivo secondo il server=%s; apro la finestra", gc.ck_evento_attivo);
        MiniGameUI& game = window(gc, gc.catchking_ui);
        game.open();
        game.show_bet();
        // Brought into the allowed range before the start is pressed: 0 or a negative bet becomes
        // 1, and one that is too large becomes the maximum.
        game.bet_number = std::clamp(bet, 1, CardGameRules::CARD_SET_BET_MAX_NUM);
        game._click_start();
        // The start may be confirmed by a question inside the window. Its first button's text is
        // copied before answer(0), because the question may not outlive its answer.
        if (Question* question = game.child<Question>()) {
            const std::string yes = question->descendant<Button>()->text;
            log("zezur uded: puntata %d, premo Start e poi '%s'", game.bet_number, yes);
            question->answer(0);
        }
        co_await pause(4);
        // By now the server should have begun the game. If it has not, the deck is left alone and
        // the log points to the answer above.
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
        // The byte at index 3 exists only from four bytes on; a shorter packet is told as -1.
        const int kind = data.size() > 3 ? data[3] : -1;
        switch (opcode) {
            case GC_ITEM_DEL:
            case GC_ITEM_SET:
            case GC_ITEM_UPDATE: return hear_item(opcode, data);
            case GC_SWITCHBOT: {
                // The bytes at 5 and 6 are read, so seven are needed. With fewer both are told as
                // -1, and the length in the log shows why.
                const bool whole = data.size() > 6;
                const int what = whole ? data[5] : -1, slot = whole ? data[6] : -1;
                return log("server -> GC_SWITCHBOT sub=%d slot=%d (%d byte)", what, slot, data.size());
            }
            case GC_OPEN_67_ATTR: return log("server -> GC_OPEN_67_ATTR: finestra del bonus 6-7 aperta");
            case GC_NPC_POSITION: {
                // The count takes up the bytes 3 and 4, hence at least five. A shorter packet
                // gives -1, which differs from a true count of 0.
                const int count = data.size() < 5 ? -1 : u16(PacketField{data, 3});
                return log("server -> GC_NPC_POSITION: %d segni nel pacchetto (%d byte)", count, data.size());
            }
            case GC_MINI_GAME_CATCH_KING: {
                // Everything after the first four bytes, in hex: 10 bytes leave 6. The minimum
                // keeps subspan() within a packet that is shorter than four.
                const std::string rest = to_hex(data.subspan(std::min<size_t>(4, data.size())));
                return log("server -> GC_MINI_GAME_CATCH_KING sub=%d (%d byte): %s", kind, data.size(), rest);
            }
            // All other packets go this way, and hear_line() picks out the chat lines among them.
            default: return hear_line({opcode, data});
        }
    }

    void hear_item(int opcode, BytesView data) {
        const ItemSet p = {{data}};  // the others begin like it
        // Changes in the bag and elsewhere come by the same packets and are left out here.
        if (p.window != wire_place({ItemPlace::switchbot}).window) return;
        // The vnum is read only from GC_ITEM_SET; for the other two 0 is told.
        const u32 vnum = opcode == GC_ITEM_SET ? p.vnum : 0;
        log("server -> oggetto nella finestra SWITCHBOT: header %d cella %d vnum %d", opcode, p.cell, vnum);
    }

    void hear_line(const HeardLine& line) {
        // The first word is the command's name. Without a space find() gives npos, and substr()
        // then takes the whole line.
        const std::string word = line.text.substr(0, line.text.find(' '));
        const bool concerns = word.starts_with("bio") || word.starts_with("BINARY_Biolog") ||
                              word.find("CatchKing") != word.npos;
        // Information lines are all told, as a refusal may come in any words. Commands are told
        // only if their first word belongs to the biologist or to the cards.
        if (line.kind == HeardLine::information) log("server -> chat info: %s", line.text);
        if (line.kind == HeardLine::command && concerns) log("server -> chat comando: %s", line.text);
    }
};

template MadeScenario made<ProveSistemiExtra>(GameClient& gc);
