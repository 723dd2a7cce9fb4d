/*
 * Carries out small actions that a live test is asked for by option, such as using an item,
 * choosing a PvP mode or following a player. entered goes through the table CHECKS and starts the
 * method of each option given. Each method is a coroutine that waits with at for its second in the
 * world, acts through the client or the network, and logs what it did or saw. They run side by
 * side, so only their times keep them in order: what needs the outcome of the game master's
 * commands adds after_commands to its own.
 */
#include "src/LiveTest/one_shot_checks.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "src/Client/Entry/screen_flow.h"
#include "src/Client/Entry/world_assembly.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/quickslots.h"
#include "src/Client/Play/segui_bersaglio.h"
#include "src/Client/Play/shortcuts.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/live_fight.h"
#include "src/LiveTest/live_protocol_test.h"
#include "src/LiveTest/told_players.h"
#include "src/Network/network_manager.h"
#include "src/Player/skill_positions.h"
#include "src/Services/metre.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

// An option that ends with "=" needs a value. The times are seconds in the world; each command of a game master takes
// 1.5 of them, and what relies on their outcome waits so much longer.
const std::vector<OneShotChecks::Check> OneShotChecks::CHECKS = {
    {"--live-test-gm=", &OneShotChecks::give_commands},           // from 2: "item 80 1|attendi|level 20"
    {"--live-test-equip", &OneShotChecks::wear_first_items},      // 3
    {"--live-test-usa=", &OneShotChecks::use_item},               // 3: a cell of the bag
    {"--live-test-butta=", &OneShotChecks::drop_items},           // 4: cells, and 1000 of money
    {"--live-test-qs=", &OneShotChecks::fill_quickslots},         // 4 after the commands: places in the skill window
    {"--live-test-indossa=", &OneShotChecks::wear_items},         // 5 after the commands: items by number
    {"--live-test-cavalca", &OneShotChecks::ride},                // 6
    {"--live-test-scendi=", &OneShotChecks::dismount},            // then
    {"--live-test-ambiente=", &OneShotChecks::choose_air},        // 8: an option of the settings
    {"--live-test-inventario", &OneShotChecks::open_bag},         // 8
    {"--live-test-morte", &OneShotChecks::die},                   // 8
    {"--live-test-pk=", &OneShotChecks::choose_pk_mode},          // 10: 0 to 4
    {"--live-test-skill", &OneShotChecks::use_skills},            // from 10, every 5
    {"--live-test-duello=", &OneShotChecks::ask_for_duel},        // from 12, every 5: a player; "name:" only accepts
    {"--live-test-attacca=", &OneShotChecks::attack_player},      // from 12, every 5
    {"--live-test-segui=", &OneShotChecks::follow_player},        // from 12, every 3
    {"--live-test-reconnect=", &OneShotChecks::lose_connection},  // then

    {"--live-test-anim-pg", &OneShotChecks::watch_motions},      // every 3
    {"--live-test-etichette", &OneShotChecks::watch_labels},     // from 8, every 10; may say "off", or "noNpc"
    {"--live-test-mappa", &OneShotChecks::watch_map},            // from 10, every 15
    {"--live-test-texture-mob", &OneShotChecks::tell_textures},  // 12
    {"--live-test-pg", &OneShotChecks::tell_characters},         // 12
    {"--live-test-foto-pg=", &OneShotChecks::turn_around},       // from then on, every 1.5
    {"--live-test-rot-npc", &OneShotChecks::watch_npcs},         // every 15
};

namespace {

constexpr double A_COMMAND = 1.5;  // seconds

// The number given to as is the answer for text that holds none, so a mistyped cell counts as 0.
int number(const std::string& text) { return Json(text).as(0); }
double time_in(const std::string& text) { return Json(text).as(0.0); }

}  // namespace

// The commands are split here, before entered starts any check, since other checks fit their
// waiting to them.
OneShotChecks::OneShotChecks(GameClient& game_client, const LiveProtocolTest& live_test, const LiveFight& fight)
    : Scenario(game_client),
      _live_test(live_test),
      _fight(fight),
      _commands(pieces(live_test_option("--live-test-gm=").value_or(""), '|')) {}

void OneShotChecks::entered() {
    // A check gives control back at its first wait, so the loop starts all wanted ones without
    // waiting for their ends. The value is handed over as a copy because the optional is gone
    // after its turn, while the coroutine still needs the text.
    for (const Check& check : CHECKS)
        if (const auto value = live_test_option(check.option)) (this->*check.run)(*value);
}

// Out of the world, or once the verdict is told, the time stands still, and checks still waiting
// for their second don't act into a finished run.
bool OneShotChecks::clock_runs() const { return in_world() && !_live_test._done; }

// ---- Things ----

Task OneShotChecks::wear_first_items(std::string) {
    co_await at(3);
    for (const int cell : {0, 2}) gc.network_manager.send_item_use(cell);
    log("equip: usati gli oggetti delle celle 0 e 2");
}

Task OneShotChecks::use_item(std::string cell) {
    co_await at(3);
    // Sent without looking into the bag; the line below tells what was asked, not that the server
    // agreed.
    gc.network_manager.send_item_use(number(cell));
    log("usato l'oggetto della cella %s", cell);
}

Task OneShotChecks::drop_items(std::string cells) {
    constexpr int MONEY = 1000;
    co_await at(4);
    // One message serves things and money: a cell with 0 of money drops the item, and further down
    // cell 0 with 1000 drops the money alone.
    for (const std::string& cell : pieces(cells, ',')) gc.network_manager.send_item_drop(number(cell), 0);
    gc.network_manager.send_item_drop(0, MONEY);
    log("buttati a terra: celle %s e %d vazo", cells, MONEY);
}

Task OneShotChecks::wear_items(std::string vnums) {
    // Later than the commands, since these may be what puts the items into the bag.
    co_await at(5 + after_commands());
    for (const std::string& vnum : pieces(vnums, ',')) {
        // Searched from the last cell down, so of two equal items the one in the higher cell is
        // used: in cells 3 and 7, it is 7. If there is none, cell ends at -1; nothing is sent
        // then, and the line shows the -1.
        int cell = ItemCell::BAG_CELLS - 1;
        while (cell >= 0 && gc.items.vnum_at({ItemPlace::bag, cell}) != number(vnum)) --cell;
        if (cell >= 0) gc.network_manager.send_item_use(cell);
        log("indosso %s dalla cella %d", vnum, cell);
    }
}

Task OneShotChecks::open_bag(std::string) {
    co_await at(8);
    gc.mobile_toggle_window("inventory");
    log("inventario aperto");
}

// ---- Skills and horses ----

Task OneShotChecks::fill_quickslots(std::string positions) {
    co_await at(4 + after_commands());
    for (const std::string& position : pieces(positions, ',')) {
        // Slots are filled from 0 in the order of the list, so "1,4" puts place 1 into slot 0 and
        // place 4 into slot 1. use_skills reads the same count to know how many it has to go
        // through.
        const int slot = int(_quickslots++), place = number(position);
        gc.network_manager.send_quickslot_add(slot, QuickslotEntry::skill, place);
        // Only for the line below: the server is sent the place in the skill window, not the
        // number of the skill.
        const int skill = id_skill_da_posizione(gc, place);
        log("quickslot %d <- skill %d (posizione %s, gruppo %d)", slot, skill, position, gc._skill_group);
    }
}

Task OneShotChecks::use_skills(std::string) {
    // Goes on without an end of its own, at 10, 15, 20 seconds and so on.
    for (size_t used = 0;; ++used) {
        co_await at(10 + 5 * double(used));
        // At least four slots take turns, even if fewer were filled here: two filled give 0, 1, 2,
        // 3, 0, while six give 0 to 5.
        const size_t slot = used % std::max<size_t>(4, _quickslots);
        // The prey of the fight is made the game's target first, so that a skill that needs an
        // enemy finds the same one. Without prey the skill is used all the same.
        const Entity* enemy = _fight.target();
        if (enemy && gc._target_entity_id != enemy->entity_id) gc.targets._on_entity_clicked(enemy->entity_id);
        gc.quickslots._on_quickslot_used(int(slot));
        log("skill: slot %d -> id %d", slot, gc.quickslots.skill_in(int(slot)));
    }
}

Task OneShotChecks::ride(std::string) {
    co_await at(6);
    gc.child<Shortcuts>()->comando_cavallo("ride");
    log("premuto Cavalca (/ride)");
}

Task OneShotChecks::dismount(std::string when) {
    co_await at(time_in(when));
    const Player* own = gc.player();
    // Looked up before the command, which is the same for mounting and dismounting; so the line
    // tells whether he really was on a horse when it was sent.
    const bool rides = own && own->_mount_node;
    gc.child<Shortcuts>()->comando_cavallo("ride");
    log("premuto Cavalca per scendere (/ride); a cavallo=%s", rides);
}

// ---- Other players ----

Task OneShotChecks::choose_pk_mode(std::string mode) {
    // Reads the mode at the moment of the call, so the same lambda serves before and after the
    // change. A dash stands for no player or no known mode.
    const auto present = [this] {
        const Player* own = gc.player();
        return own && own->stato_pc.pk ? std::to_string(*own->stato_pc.pk) : "-";
    };
    co_await at(10);
    log("modalita' PvP richiesta: %s (attuale %s)", mode, present());
    gc.targets.cambia_pk(number(mode));
    // Eight seconds are left for the server's answer; only this second look shows whether it took
    // the mode over.
    co_await at(18);
    log("modalita' PvP dopo la risposta del server: %s", present());
}

std::vector<TargetMenuEntry> OneShotChecks::menu_of(const Entity& other) {
    // The menu is made for whoever is selected, so the selection has to come first. It stays
    // afterwards, and the fight will find another target than its own.
    gc.targets.select(other.entity_id);
    return gc.targets.aggiorna_menu_bersaglio();
}

Task OneShotChecks::ask_for_duel(std::string whom) {
    // A colon after the name changes what is wanted: with "name:" the cut name differs from the
    // whole text, the key for a new duel isn't added, and he only accepts or takes revenge. With
    // "name" alone both are equal and he asks as well.
    const std::string other_name = whom.substr(0, whom.find(':'));
    std::vector<std::string> wanted = {"TARGET_MENU_ACCEPT", "TARGET_MENU_REVENGE"};
    if (other_name == whom) wanted.push_back("TARGET_MENU_DUEL");
    // Tried again every 5 seconds, as the other may come near or send his request only later. If
    // nobody of that name is there, the round passes without a line.
    for (double next = 12;; next += 5) {
        co_await at(next);
        for (const Entity* other : actors_named(other_name)) {
            // A copy of the menu, so the loop below can go on even if an action makes the client
            // build a new one.
            const std::vector<TargetMenuEntry> menu = menu_of(*other);
            const std::vector<std::string> fights(gc._pvp_chiavi.begin(), gc._pvp_chiavi.end());
            log("menu bersaglio %s: %s (chiavi pvp %s)", other_name, keys_of(menu), Json(fights).to_text());
            for (const TargetMenuEntry& entry : menu) {
                // Entries that aren't wanted are skipped; after a press the loop goes on, so more
                // than one entry may be pressed in a round.
                if (std::ranges::count(wanted, entry.key) == 0) continue;
                log("premo %s", entry.key);
                entry.action();
            }
        }
    }
}

Task OneShotChecks::attack_player(std::string whom) {
    for (double next = 12;; next += 5) {
        co_await at(next);
        for (const Entity* other : actors_named(whom)) {
            // Only told, not obeyed: the click below is made even if the client says no, and the
            // line lets one compare its opinion with what follows.
            const bool allowed = gc.attacks._pg_attaccabile(*other);
            const std::string own = text_of(gc.player()->stato_pc), his = text_of(other->stato_pc);
            log("attacco a %s (vid %d): attaccabile=%s stato=%s io=%s", whom, other->entity_id, allowed, his, own);
            gc.targets._on_entity_clicked(other->entity_id);
        }
    }
}

Task OneShotChecks::follow_player(std::string whom) {
    // Divides the check in two: until the entry has been pressed, each round looks for it in the
    // menu; after that it only reports how the following goes.
    bool pressed = false;
    for (double next = 12;; next += 3) {
        co_await at(next);
        for (const Entity* other : actors_named(whom)) {
            const Vec3 own = gc.player()->position;
            // The difference is levelled first, so that a slope between the two doesn't add to the
            // distance told.
            const float centimetres = METRE * glm::length(levelled(other->position - own));
            if (pressed) {
                const SeguiBersaglio* follower = gc.segui_bersaglio;
                const std::string followed = follower ? std::to_string(follower->vid_seguito) : "-";
                const auto [x, y] = place_to_tell(own);
                log("segui: distanza da %s %.0f cm, seguito vid=%s, in cammino=%s, mia pos server=(%d,%d)",
                    whom,
                    centimetres,
                    followed,
                    gc.world_manager->click_moving,
                    x,
                    y);
                // Must not fall through to the menu: that would select the player again and press
                // the entry a second time in the midst of following.
                continue;
            }
            const std::vector<TargetMenuEntry> menu = menu_of(*other);
            log("segui: menu bersaglio %s: %s", whom, keys_of(menu));
            const auto follow = std::ranges::find(menu, "TARGET_MENU_FOLLOW", &TargetMenuEntry::key);
            // The menu may lack the entry at this moment; pressed stays false, and the next round
            // 3 seconds later tries again.
            if (follow == menu.end()) continue;
            log("segui: premo %s (distanza %.0f cm)", follow->key, centimetres);
            follow->action();
            pressed = true;
        }
    }
}

// ---- The game itself ----

Task OneShotChecks::give_commands(std::string) {
    // The first command goes out at 2 seconds and the others 1.5 apart. "item 80 1|attendi|level
    // 20" gives the item at 2, does nothing at 3.5 and sets the level at 5.
    double next = 2;
    for (const std::string& command : _commands) {
        co_await at(next);
        // Moved on before the test for a pause, so "attendi" uses up its 1.5 seconds like any
        // command.
        next += A_COMMAND;
        if (command == "attendi") continue;  // a pause
        log("comando GM: /%s", command);
        gc.network_manager.send_chat("/" + command);
    }
}

Task OneShotChecks::choose_air(std::string option) {
    co_await at(8);
    gc.worlds.air.scegli_ambiente(number(option), false);
    log("ambiente scelto: %s (pioggia %d)", option, gc.worlds.air.livello_pioggia);
}

// Only here: the server knows nothing of it.
Task OneShotChecks::die(std::string) {
    co_await at(8);
    // LiveFight reads this same flag, so from the next frame it treats him as dead: it drops its
    // prey and later asks for the restart as after a real death.
    gc.network_manager.player_dead = true;
    gc.world_manager->entity_dead(gc.world_manager->player_id);
    gc.screens.mostra_riavvio({3, 5, 180});
    log("morte simulata");
}

// The session notices it as it notices every lost line.
Task OneShotChecks::lose_connection(std::string when) {
    // LiveProtocolTest counts each disconnect that the network manager reports, and a single one
    // turns its verdict into FAIL.
    co_await at(time_in(when));
    log("reconnect: chiudo la connessione");
    gc.network_manager._socket->close();
}
