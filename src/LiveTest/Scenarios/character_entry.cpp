/*
 * Reacts to the character lists that arrive at login. list_came looks into the wanted slot and, if
 * it is empty during character selection, starts make_character, a task that waits for the server
 * between its steps: kingdom, creation, selection. Two flags outlive the task, so one restarted by
 * a later list goes on without asking twice.
 */
#include "src/LiveTest/Scenarios/character_entry.h"

#include <algorithm>
#include <utility>

#include "src/Client/Entry/character_flow.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/live_protocol_test.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"

namespace {

constexpr int NO_KINGDOM = 0;

int number(std::string_view option, int otherwise, int least, int most) {
    // Out of range values are pulled to the nearest limit: --live-test-slot=9 gives slot 3.
    return std::clamp(Json(live_test_option(option).value_or("")).as(otherwise), least, most);
}

std::string text_of(const CharacterSlotRecord* character) {
    if (!character) return "vuoto";
    return fill_text("%s (razza %d, livello %d)", character->name, character->job, character->level);
}

}  // namespace

CharacterEntry::CharacterEntry(GameClient& game_client) : Node("CharacterEntry"), gc(game_client) {
    gc.network_manager.login_success.connect(this, &CharacterEntry::list_came);
}

// Comes twice. Only the game server's list counts: the authentication server's is always empty.
void CharacterEntry::list_came(const CharacterList& characters) {
    const int slot = number("--live-test-slot=", 0, 0, 3);
    // The list may be shorter than the slot's number; that counts as an empty slot.
    const CharacterSlotRecord* there = size_t(slot) < characters.size() ? characters[size_t(slot)].get() : nullptr;
    const int kingdom = gc.network_manager.last_empire;
    tell_live_test(fill_text("lista PG ricevuta: slot%d=%s empire=%d", slot, text_of(there), kingdom));
    // A character in any slot shows that the account has a kingdom. Once set, the flag survives
    // later lists, even empty ones.
    _has_kingdom |= std::ranges::any_of(characters, [](const auto& character) { return character != nullptr; });
    // Stops a task begun by an earlier list, so that at most one is at work.
    _making.stop();
    const auto* run = ancestor<LiveProtocolTest>();
    if (gc.is_in_game || (run && run->_done)) return;  // whoever logs in after the run wants no character from it
    if (!there && gc.network_manager.get_current_phase() == PHASE_SELECT) _making = make_character(slot);
}

Task CharacterEntry::make_character(int slot) {
    constexpr double A_MOMENT = 3;
    NetworkManager& session = gc.network_manager;
    if (!std::exchange(_has_kingdom, true)) choose_kingdom();
    // Holds until the server's answer replaces the -1 that choose_kingdom left; a kingdom known
    // before passes at once.
    co_await until([&] { return session.last_empire > NO_KINGDOM; });
    if (!std::exchange(_create_sent, true)) {
        const std::string name = live_test_option("--live-test-name=").value_or(TEST_CHAR_NAME);
        const int race = number("--live-test-razza=", 0, 0, 7);
        tell_live_test(fill_text("creo PG %s (razza %d) nello slot %d", name, race, slot));
        session.send_character_create(slot, name, race, 0);
    }
    // A restarted task comes here without sending again and waits for the character already asked
    // for.
    co_await until([=, this] { return gc.game_manager.character_in(slot); });
    tell_live_test("PG creato: " + text_of(gc.game_manager.character_in(slot)));
    co_await seconds(A_MOMENT);
    tell_live_test(fill_text("seleziono lo slot %d", slot));
    gc.characters._on_character_selected(slot);
}

void CharacterEntry::choose_kingdom() {
    int& known = gc.network_manager.last_empire;
    // Must be worked out before the next step overwrites known, which is a reference to
    // last_empire. Without that -1, an old value of 1 would end the wait in make_character too
    // early.
    const int kingdom = number("--live-test-impero=", known > NO_KINGDOM ? known : 1, 1, 3);
    known = -1;  // until the server confirms it
    tell_live_test(fill_text("account senza PG: invio CG_EMPIRE %d", kingdom));
    gc.network_manager.send_empire(kingdom);
}
