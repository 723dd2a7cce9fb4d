/*
 * Leads the player from the character list into the game, with detours for choosing a kingdom and
 * for creating or deleting a character. Signals from the screens become requests to the network
 * manager, and the `on_...` methods put the server's answers into
 * `gc.game_manager.character_slots` and show the list again. The selection screen is hidden rather
 * than freed while the kingdom or creation screen covers it, so it has to exist before those open.
 * Picks by hand and automatic ones meet in `_on_character_selected`. Small members carry what a
 * later step isn't told: the slot to create in, the slot being deleted, and whether the kingdom
 * was just chosen.
 */
#include "src/Client/Entry/character_flow.h"

#include <algorithm>
#include <utility>

#include "engine/platform/platform.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Intro/character_create_ui.h"
#include "src/UI/Intro/character_select_ui.h"
#include "src/UI/Intro/empire_select_ui.h"

namespace {

constexpr double AUTO_SELECT_S = 2;
// Compared with the session's `last_empire`: an account at this value sees the kingdom screen
// before its selection.
constexpr int NO_KINGDOM_YET = 0;

}  // namespace

// ---- The selection ----

void CharacterFlow::_show_character_select() {
    if (gc.char_select_ui) return;
    gc.screens._clear_ui();
    if (auto* audio = service<AudioManager>()) {
        audio->chiudi_login();
        audio->apri_selezione();
    }
    CharacterSelectUI& selection = gc.ui_container.add<CharacterSelectUI>(gc.network_manager, gc._last_username);
    gc.char_select_ui = selection;
    selection.character_selected.connect(this, [this](int slot) {
        // The automatic picks call `_on_character_selected` directly and so bypass this line.
        if (gc.auto_caccia) gc.auto_caccia->attiva = false;  // after a lost connection he hunts on, but only then
        _on_character_selected(slot);
    });
    selection.create_character_requested.connect(this, &CharacterFlow::_on_create_character_requested);
    selection.delete_character_requested.connect(this, &CharacterFlow::_on_delete_character_requested);
    selection.back_requested.connect(&gc.screens, &ScreenFlow::_on_back_to_login);
    // The list may still be on its way; `list_came` then fills the screen.
    if (!gc.game_manager.character_slots.empty()) selection.set_characters(gc.game_manager.character_slots);

    // A choice made during an earlier visit must not spare the player the question now.
    _kingdom_is_fresh = false;
    // Comes after the selection screen is stored in `gc`, because `_mostra_scelta_regno` hides
    // that screen.
    if (gc.network_manager.last_empire == NO_KINGDOM_YET) _mostra_scelta_regno(false);
    select_by_itself();
}

// Covers both orders of arrival: without a screen it builds one, which takes the list itself, and
// with one it refreshes the slots.
void CharacterFlow::list_came() {
    log_line("Already in SELECT phase - updating character list");
    if (!gc.char_select_ui) _show_character_select();
    else if (!gc.game_manager.character_slots.empty())
        gc.char_select_ui->set_characters(gc.game_manager.character_slots);
}

// After a lost connection, or for a login from the command line: but whoever then comes back from the game wants to
// choose. The list may come after the phase.
Task CharacterFlow::select_by_itself() {
    // Kept from before the waits, so that the checks after them ask about this very screen and not
    // about a later one.
    const Ref<CharacterSelectUI> selection = gc.char_select_ui;
    const auto list_is_there = [this] { return !gc.game_manager.character_slots.empty(); };

    if (gc.reentry.rientro_attivo()) {
        co_await until(list_is_there);
        // Both can have changed during the wait: the player may have left the selection, or the
        // re-entry may have been called off.
        if (!is_shown(selection) || !gc.reentry.rientro_attivo()) co_return;
        const int slot = gc.reentry.slot();
        log_line("[RIENTRO] selezione: rientro nello slot %d", slot);
        // The slot may turn out vacant, and then the player is left to choose for himself.
        if (gc.game_manager.character_in(slot)) _on_character_selected(slot);
        else gc.reentry.stay_at_selection();
    } else if (!gc.cmd_username.empty() && !std::exchange(_has_selected_by_itself, true)) {
        // The flag is set before the wait, so this attempt is the single one for this object, even
        // if it ends at a vacant slot or the player forestalls it.
        log_line("Auto-login mode: auto-selecting first character in 2 seconds...");
        co_await seconds(AUTO_SELECT_S);
        co_await until(list_is_there);
        // A loading overlay on show means that a character has been picked already; going on would
        // send a second selection.
        if (!is_shown(selection) || is_shown(gc.loading_overlay)) co_return;  // the player was faster
        // Without the argument the first slot is taken. Numbers outside the range move to its
        // nearer end: 7 becomes 3, and -1 becomes 0.
        const int slot = std::clamp(Json(platform.argument("--live-test-slot").value_or("0")).as(0), 0, 3);
        if (!gc.game_manager.character_in(slot))
            co_return log_line("Auto-select: slot %d vuoto, nessuna selezione", slot);
        log_line("Auto-selecting slot %d...", slot);
        _on_character_selected(slot);
    }
}

void CharacterFlow::_on_character_selected(int slot) {
    log_line("Character selected: slot %d", slot);
    // Remembered beyond this screen: a warp selects the same slot again, the re-entry is armed
    // with it, and the avatar gets its name from it.
    gc._last_char_slot = slot;
    if (auto* audio = service<AudioManager>()) audio->avvia_gioco_da_selezione();
    const CharacterSlotRecord* character = gc.game_manager.character_in(slot);
    // A slot without a record still goes to the server; the overlay just gets an empty name.
    gc.loading_overlay->show_ingresso(character ? character->name : "");
    gc.network_manager.send_character_select(slot);
}

// Brings back the hidden screen and hands it the current slots, so a character created in the
// meantime appears. Does nothing if the selection is gone.
void CharacterFlow::show_selection_again() {
    if (!gc.char_select_ui) return;
    gc.char_select_ui->visible = true;
    gc.char_select_ui->set_characters(gc.game_manager.character_slots);
}

// ---- Kingdom and creation ----

void CharacterFlow::_on_create_character_requested(int slot) {
    // The kingdom screen reports a kingdom and no slot, so `_on_regno_scelto` takes the slot from
    // here.
    _slot_creazione = slot;
    const CharacterList& slots = gc.game_manager.character_slots;
    // Vacant slots are null. Four nulls out of four make this the first character, one record
    // leaves three out of four, and an empty list counts as first too, 0 being equal to 0.
    const bool first_one = std::count(slots.begin(), slots.end(), nullptr) == std::ssize(slots);
    // Used up by this request whatever the outcome, so one early choice spares the question once.
    const bool has_just_chosen = std::exchange(_kingdom_is_fresh, false);
    if (first_one && !has_just_chosen) _mostra_scelta_regno(true);
    else _apri_creazione(slot);
}

// `riseleziona`: on the way to the first character, rather than before the selection.
void CharacterFlow::_mostra_scelta_regno(bool riseleziona) {
    // Asking again replaces the earlier screen, so two of them can't both answer.
    if (gc.empire_ui) gc.empire_ui->free();
    gc.empire_ui = gc.ui_container.add<EmpireSelectUI>();
    // The flag is captured by value, because the signal fires long after this call has returned.
    gc.empire_ui->scelto.connect(this, [=, this](int impero) { _on_regno_scelto(impero, riseleziona); });
    gc.empire_ui->uscita.connect(this, [=, this] { _on_regno_uscita(riseleziona); });
    gc.char_select_ui->visible = false;
    log_line("[INTRO] scelta del regno (riseleziona=%s)", riseleziona);
}

// The kingdom goes to the server and is also noted in the session, so that the next
// `_show_character_select` doesn't ask again.
void CharacterFlow::_on_regno_scelto(int impero, bool riseleziona) {
    log_line("[INTRO] regno scelto: %d", impero);
    gc.network_manager.send_empire(impero);
    gc.network_manager.last_empire = impero;
    gc.empire_ui->free();
    // True after a choice made before the selection; the other route goes on to the creation at
    // once and has nothing to remember.
    _kingdom_is_fresh = !riseleziona;
    if (riseleziona) _apri_creazione(_slot_creazione);
    else show_selection_again();
}

// Leaving the choice leads back to where it was opened: to the selection when a character was
// about to be created, otherwise to the login, since the selection was not yet open to the player.
void CharacterFlow::_on_regno_uscita(bool riseleziona) {
    gc.empire_ui->free();
    if (riseleziona) show_selection_again();
    else gc.screens._on_back_to_login();
}

void CharacterFlow::_apri_creazione(int slot) {
    // Built once and afterwards hidden and reused, so its signals are connected a single time;
    // `setup` points it at the new slot.
    if (!gc.char_create_ui) {
        gc.char_create_ui = gc.ui_container.add<CharacterCreateUI>(gc.network_manager);
        gc.char_create_ui->create_confirmed.connect(this, &CharacterFlow::_on_character_create_confirmed);
        gc.char_create_ui->create_cancelled.connect(this, &CharacterFlow::_on_character_create_cancelled);
    }
    gc.char_create_ui->setup(slot);
    gc.char_create_ui->visible = true;
    gc.char_select_ui->visible = false;
    log_line("[INTRO] creazione PG nello slot %d, regno %d", slot, gc.network_manager.last_empire);
}

void CharacterFlow::_on_character_create_confirmed(int slot, const std::string& char_name, int job, int shape) {
    log_line("Create character: slot=%d name=%s job=%d shape=%d", slot, char_name, job, shape);
    gc.network_manager.send_character_create(slot, char_name, job, shape);
}

void CharacterFlow::_on_character_create_cancelled() {
    gc.char_create_ui->visible = false;
    show_selection_again();
}

void CharacterFlow::on_character_created(int slot, const CharacterSlotRecord& char_data) {
    log_line("Character created in slot %d: %s", slot, char_data.name.empty() ? "?" : char_data.name);
    if (gc.char_create_ui) gc.char_create_ui->visible = false;
    CharacterList& slots = gc.game_manager.character_slots;
    // Grows the list and never shortens it: with two entries and slot 3 it becomes max(2, 4) = 4
    // long, and slot 2 stays null, which means vacant.
    slots.resize(std::max(slots.size(), size_t(slot) + 1));
    // The list gets a copy of its own, as `char_data` is just a reference to the caller's record.
    slots[size_t(slot)] = std::make_shared<CharacterSlotRecord>(char_data);
    show_selection_again();
}

void CharacterFlow::on_character_create_failed(int tipo) {
    if (gc.char_create_ui) gc.char_create_ui->on_create_failed(tipo);
}

// ---- Deleting ----

void CharacterFlow::_on_delete_character_requested(int slot, const std::string& codice) {
    log_line("Delete character: slot=%d", slot);
    // The server's answer reaches `on_character_deleted` without a slot, so it is kept here until
    // then.
    _pending_delete_slot = slot;
    gc.network_manager.send_character_delete(slot, codice);
}

void CharacterFlow::on_character_deleted() {
    // Taking the slot also resets it to -1, so a second answer can't clear the same slot again.
    const int slot = std::exchange(_pending_delete_slot, -1);
    log_line("Character deleted from slot %d", slot);
    // The lookup comes before the index, because -1 converted to `size_t` would be a huge number.
    // The entry becomes null instead of being erased, which would shift the later slots.
    if (gc.game_manager.character_in(slot)) gc.game_manager.character_slots[size_t(slot)] = nullptr;
    if (!gc.char_select_ui) return;
    gc.char_select_ui->set_characters(gc.game_manager.character_slots);
    gc.char_select_ui->mostra_messaggio(testo("SELECT_DELETED"));
}

void CharacterFlow::on_character_delete_failed() {
    if (gc.char_select_ui) gc.char_select_ui->mostra_messaggio(testo("SELECT_CAN_NOT_DELETE"));
}
