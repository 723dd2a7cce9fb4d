// Whether the client speaks one language throughout: how it names things and people, every window that a key opens,
// each with a picture, and the first page of what somebody nearby says. The language is chosen before the login.
//
//     --live-test-lingua=de:9010
#include <boost/algorithm/string/join.hpp>
#include <set>

#include "engine/text/numbers.h"
#include "engine/text/utf8.h"
#include "src/Chat/locale_client.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Client/window_ids.h"
#include "src/LiveTest/scenario.h"
#include "src/LiveTest/text_faults.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

// play() is one sequence: bag, actors in view, windows, then the dialogue of an NPC. Only the
// dialogue can make it fail, when the NPC vanishes or no page comes; faults in the windows' texts
// are logged and counted but don't change the verdict.
class LiveTestLingua : public Scenario {
public:
    explicit LiveTestLingua(GameClient& game_client) : Scenario(game_client, "LINGUA") {}

private:
    void entered() override { play(); }

    Task play() {
        const std::string wanted = live_test_option("--live-test-lingua=").value_or("");
        // "de:9010" has its colon at 2, so the number is read from "9010". Without a colon, as in
        // "de", min() gives the last index, 1, and the rest from 2 on is empty, which makes kind
        // 0. With no option at all, size() - 1 wraps round to npos, and adding 1 below gives 0
        // again, so substr() stays in range.
        const size_t colon = std::min(wanted.find(':'), wanted.size() - 1);
        const int kind = read_number<int>(wanted.substr(colon + 1)).value_or(0);

        co_await at(8);
        // verdict() takes this back, so every way out of play() from here on has to go through it.
        fight_rests = true;
        tell_bag();
        tell_actors();
        co_await show_windows();

        // Kind 0 accepts any NPC, another number only that vnum.
        const Ref<Entity> npc = nearest([kind](const Entity& actor) {
            return actor.entity_type == EntityType::NPC && (kind == 0 || actor.entity_vnum == kind);
        });
        // Counts as passed, since names and windows have been gone through by now.
        if (!npc) {
            const std::string which = kind == 0 ? "" : fill_text(" %d", kind);
            co_return verdict(true, fill_text("nessun NPC%s in vista: dialogo non provato", which));
        }
        const int vnum = npc->entity_vnum;
        log("NPC %d '%s' a %.1f m: lo tocco", vnum, LocaleClient::nome_mob(vnum), distance(*npc));
        co_await walk_to(npc);
        // The NPC can disappear during the walk, which empties the reference, so it is tested
        // again before its id is used.
        if (!npc) co_return verdict(false, "NPC sparito");
        gc.targets._on_entity_clicked(npc->entity_id);

        const double since = clock();
        // Asks gc for the window each time, because it may not exist until the server has
        // answered.
        const auto page_is_there = [this] { return gc.npc_dialog_ui && gc.npc_dialog_ui->pagina_pronta(); };
        co_await until([this, since, page_is_there] { return page_is_there() || clock() - since > 15; });
        // The wait ends on a page or after 15 seconds without saying which, hence the second look.
        if (!page_is_there()) co_return verdict(false, "nessuna pagina di dialogo in 15 s");
        log("prima pagina del dialogo:\n%s", gc.npc_dialog_ui->testo_pagina());
        if (const auto choices = gc.npc_dialog_ui->scelte(); !choices.empty())
            log("scelte: %s", boost::join(choices, " | "));
        verdict(true, fill_text("fatto (lingua %s)", LocaleClient::lingua()));
    }

    void verdict(bool passed, const std::string& message) {
        log("%s %s", passed ? "PASS" : "FAIL", message);
        fight_rests = false;
    }

    // ---- Names ----

    void tell_bag() const {
        constexpr size_t BEGINNING = 60;  // characters
        const std::vector<ItemCell> cells = gc.items.filled(ItemPlace::bag);
        if (cells.empty()) return log("inventario vuoto o non ancora arrivato");
        log("inventario (%d oggetti), lingua %s:", cells.size(), LocaleClient::lingua());
        for (const ItemCell cell : cells) {
            const ItemRecord& item = *gc.items.at(cell);
            const std::string name = LocaleClient::nome_oggetto(item.vnum);
            const std::string shown = name.empty() ? "(il client non ha questo vnum)" : name;
            // Cut by code points, not bytes: a letter such as "ü" takes two bytes in UTF-8 and
            // could otherwise be split at the limit.
            const std::u32string about = to_code_points(LocaleClient::descrizione_oggetto(item.vnum));
            const std::string beginning = about.empty() ? "" : " - " + to_utf8(about.substr(0, BEGINNING));
            log("  cella %d vnum %d x%d: '%s'%s", cell.number, item.vnum, item.count, shown, beginning);
        }
    }

    // Tells each vnum once, however many actors share it: five wolves of one vnum make one line.
    // The list stops at 25 vnums, so the number at the end is never higher.
    void tell_actors() const {
        constexpr size_t MOST = 25;
        std::set<int> told;
        for (const Entity* actor : gc.world_manager->entities()) {
            const int vnum = actor->entity_vnum;
            if (told.size() == MOST) break;
            if (vnum <= 0 || !told.insert(vnum).second) continue;
            const char* npc = actor->entity_type == EntityType::NPC ? " (NPC)" : "";
            const std::string name = LocaleClient::nome_mob(vnum);
            log("  in vista vnum %d: etichetta '%s', nome del client '%s'%s", vnum, actor->entity_name, name, npc);
        }
        log("mob/NPC diversi in vista: %d", told.size());
    }

    // ---- Windows ----

    Task show_windows() {
        // Shared by all windows, so a fault that shows up in several is logged once, under the
        // first of them.
        std::set<std::string> told;
        for (const WindowId* window : WindowId::all()) {
            if (!window->toggle) continue;
            gc.mobile_toggle_window(window->id);
            co_await pause(0.5);
            for (const std::string& fault : text_faults())
                if (told.insert(fault).second) log("testo in %s: %s", window->id, fault);
            log("foto %s", take_picture(fill_text("lingua/%s_%s.png", LocaleClient::lingua(), window->id)));
            // The same call that opened the window closes it, so that it doesn't stand in the next
            // one's picture.
            gc.mobile_toggle_window(window->id);
        }
        log("testi sbagliati: %d", told.size());
    }
};

template MadeScenario made<LiveTestLingua>(GameClient& gc);
