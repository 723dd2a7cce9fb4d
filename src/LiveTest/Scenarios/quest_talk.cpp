// Talks to somebody as a player would: walks there, clicks him, and answers each page as the command line says. Where
// that has no answer, the page stays open.
//
//     --live-test-dialogo=9010/9011:1,luna --live-test-dialogo-input=Berta
#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/predicate.hpp>
#include <deque>

#include "engine/text/numbers.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/scenario.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// Holds a conversation with an NPC by itself and ends it with one PASS or FAIL. The task play
// finds the NPC, walks to him and clicks him, then takes pages from a queue and answers them one
// by one. The pages come from the other side: each frame looks for a new dialog window and
// connects to it, and the window's signal puts each page into the queue. Both sides share the time
// of the last page, from which the patience is counted, and the end of the loop comes with the
// verdict.
constexpr double PATIENCE = 15, BETWEEN_ANSWERS = 0.8;

}  // namespace

class LiveTestDialogo : public Scenario {
public:
    explicit LiveTestDialogo(GameClient& game_client) : Scenario(game_client, "DIALOGO") {}

private:
    // A copy of what the window showed, so that it can be answered after the pause. The word in
    // waits decides which button or entry is used.
    struct Page {
        std::string text;
        std::vector<std::string> choices;
        std::string waits;  // for what
    };

    void entered() override {
        const std::string wanted = live_test_option("--live-test-dialogo=").value_or("");
        // Without a colon the whole text names NPCs and no answers follow. In "9010/9011:1,luna"
        // the colon is at 9, which gives two NPCs and the answers "1" and "luna".
        const size_t colon = std::min(wanted.find(':'), wanted.size());
        _kinds = pieces(wanted.substr(0, colon), '/');
        // The start is held to the length of the text, because substr throws when it lies beyond
        // the end.
        const std::vector<std::string> answers = pieces(wanted.substr(std::min(colon + 1, wanted.size())), ',');
        _answers.assign(answers.begin(), answers.end());
        _input = live_test_option("--live-test-dialogo-input=");
        const std::string input = _input ? "'" + *_input + "'" : "nessuno";
        log("richiesta: NPC [%s], voci [%s], input %s", boost::join(_kinds, ", "), boost::join(answers, ", "), input);
        play();
    }

    Task play() {
        constexpr double USUAL_START = 6;
        const auto start = live_test_option("--live-test-dialogo-dopo=");
        // Second 6 is used when the option is missing, and also as the fallback when its text is
        // not a number.
        co_await at(start ? Json(*start).as(USUAL_START) : USUAL_START);
        // Until now each_frame leaves the dialog window alone, so pages from before the start are
        // not queued.
        _began = fight_rests = true;
        _since = clock();
        const auto somebody = [this] {
            return nearest([this](const Entity& actor) {
                return std::ranges::count(_kinds, std::to_string(actor.entity_vnum)) > 0;
            });
        };
        // The wait ends with somebody in sight or after 15 seconds, so the search is made once
        // more to learn which it was.
        co_await until([this, somebody] { return somebody() || past(PATIENCE); });
        const Ref<Entity> npc = somebody();
        if (!npc) co_return verdict(false, fill_text("nessun NPC [%s] in vista", boost::join(_kinds, ", ")));
        const auto found = "NPC %d '%s' trovato: vid %d a %.1f m";
        log(found, npc->entity_vnum, npc->entity_name, npc->entity_id, distance(*npc));
        co_await walk_to(npc);
        // He may have left the map during the walk; the Ref then is empty and must not be used.
        if (!npc) co_return verdict(false, "NPC sparito");
        log("tocco l'NPC (distanza %.1f m)", distance(*npc));
        gc.targets._on_entity_clicked(npc->entity_id);

        // The patience starts again with the click, since the walk may have used up much of it.
        for (_since = clock(); !_over;) {
            co_await until([this] { return !_pages.empty() || past(PATIENCE); });
            if (_pages.empty()) {
                const bool open = _dialog && _dialog->pagina_pronta();
                const auto end = fill_text(
                    "nessuna pagina nuova da 15 s (pagine viste: %d, dialogo aperto: %s)",
                    _seen,
                    open
                );
                // Silence after at least one page passes, for the dialog did work; silence from
                // the start fails.
                co_return verdict(_seen > 0, end);
            }
            co_await pause(BETWEEN_ANSWERS);
            // Copied before it leaves the queue, since the answer still needs its text and
            // choices.
            const Page page = _pages.front();
            _pages.pop_front();
            answer(page);
        }
    }

    bool past(double seconds) const { return clock() - _since > seconds; }

    // ---- Pages ----

    // The window comes with the first page, and there is a new one on each map.
    void each_frame(double) override {
        // A window that is already connected is passed over, otherwise its pages would be read
        // twice.
        if (!_began || !gc.npc_dialog_ui || gc.npc_dialog_ui == _dialog) return;
        _dialog = gc.npc_dialog_ui;
        _dialog->pagina.connect(this, &LiveTestDialogo::read);
        log("finestra del dialogo agganciata");
        // A page that was ready before the connection gave no signal to this scenario, so it is
        // fetched by hand.
        if (_dialog->pagina_pronta()) read(_dialog->testo_pagina(), _dialog->scelte(), _dialog->in_attesa());
    }

    void read(const std::string& text, const std::vector<std::string>& choices, const std::string& waits) {
        log("pagina %d (attesa: %s):\n%s", ++_seen, waits, text);
        if (!choices.empty()) log("pagina %d scelte: %s", _seen, boost::join(choices, " | "));
        _pages.push_back({text, choices, waits});
        // Each page renews the patience, so a long dialog may take far more than 15 seconds in
        // all.
        _since = clock();
    }

    void answer(const Page& page) {
        if (page.waits == "scelta") return choose(page.choices);
        if (page.waits == "input") {
            // Without the option the page stays open and counts as passed; an option given with an
            // empty text is still written.
            if (!_input) {
                const auto
                    end = "richiesta di testo ([INPUT]) raggiunta: lasciata aperta (manca --live-test-dialogo-input)";
                return verdict(true, end);
            }
            log("scrivo '%s' e premo Ok (CG_QUEST_INPUT_STRING)", *_input);
            _dialog->scrivi_input(*_input);
        } else if (page.waits == "avanti") {
            log("premo Avanti (CG_SCRIPT_ANSWER 254)");
        } else if (page.waits == "annulla") {
            log("attesa di conferma: premo Interrompi (254)");
        } else if (page.waits == "fine") {
            log("ultima pagina: premo Ok (nessun pacchetto)");
            // The verdict ends the loop in play, but this branch goes on to the button below, so
            // the last page is closed too.
            verdict(true, fill_text("dialogo concluso dopo %d pagine", _seen));
        } else {
            return verdict(true, fill_text("pagina senza pulsanti (attesa '%s')", page.waits));
        }
        // Shared by the pages with a button; for "input" the text has been written just before.
        _dialog->premi_pulsante();
    }

    void choose(const std::vector<std::string>& choices) {
        // Running out of answers is a planned stop, so it passes and leaves the choice on the
        // screen.
        if (_answers.empty()) return verdict(true, "arrivato a una scelta senza voci rimaste: dialogo lasciato aperto");
        const std::string wanted = _answers.front();
        _answers.pop_front();
        const auto has_it = [&](const std::string& choice) { return boost::icontains(choice, wanted); };
        // Gives the number of choices when no text fits, which the range check below then refuses.
        const auto named = std::ranges::find_if(choices, has_it) - choices.begin();
        // A number goes before a text and counts from 0: "1" is the second choice, even if another
        // one contains a 1. "luna" takes the first choice containing it, in capitals or not.
        const i64 choice = read_number<int>(wanted).value_or(int(named));
        if (choice < 0 || choice >= std::ssize(choices))
            return verdict(false, fill_text("voce '%s' non tra le scelte [%s]", wanted, boost::join(choices, ", ")));
        log("scelgo %d '%s' (CG_SCRIPT_ANSWER %d)", choice, choices[size_t(choice)], choice);
        _dialog->scegli(int(choice));
    }

    void verdict(bool passed, const std::string& message) {
        log("%s %s", passed ? "PASS" : "FAIL", message);
        // Ends the loop in play, which looks at this before it waits for another page.
        _over = true;
        fight_rests = false;
    }

    std::vector<std::string> _kinds;
    std::deque<std::string> _answers;
    std::optional<std::string> _input;

    Ref<NPCDialogUI> _dialog;
    std::deque<Page> _pages;  // not answered yet
    int _seen = 0;
    bool _began = false;
    double _since = 0;  // of his clock
    bool _over = false;
};

template MadeScenario made<LiveTestDialogo>(GameClient& gc);
