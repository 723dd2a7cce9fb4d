/*
 * Repeats the last login after a lost connection until the player is back, the time is up, he
 * cancels, or a refusal is final. _rientro_armato holds the slot while all is well; _avvia_rientro
 * moves it into _rientro, which exists only while a reentry runs. _aggiorna_rientro advances the
 * common clock in every frame and begins attempts or lets them time out. Failures that the session
 * reports go through _rientro_riprogramma, which plans the next attempt.
 */
#include "src/Client/Entry/automatic_reentry.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/platform.h"
#include "src/Chat/locale_client.h"
#include "src/Client/Entry/login_flow.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Intro/login_ui.h"

namespace {

// Refusals that pass by themselves.
constexpr std::string_view RIENTRO_ERRORI_RIPROVA[] = {"ALREADY", "FULL", "SHUTDOWN", "BESAMEKEY"};

// The locale's pattern must take the same arguments as the built-in one, since _rientro_popup
// fills whichever it gets.
std::string text_or(const char* key, const char* built_in) {
    return LocaleClient::ha_testo(key) ? LocaleClient::testo(key) : built_in;
}
std::string give_up_text() { return text_or("RECONNECT_GIVEUP", "Rientro non riuscito: riprova fra poco."); }

}  // namespace

// ---- Arming ----

void AutomaticReentry::arma_rientro(int slot) {
    // A new arrival makes void what was noted about the previous departure, or the next loss would
    // be explained by it.
    _leaving_on_purpose = _plays_elsewhere = false;
    // A running reentry keeps the slot with which it began, and without credentials there would be
    // nothing to log in with.
    if (!_rientro && gc.has_credentials()) _rientro_armato = slot;
}

void AutomaticReentry::disarma_rientro(const std::string& perche) {
    if (_rientro_armato || _rientro) log_line("[RIENTRO] disarmato (%s)", perche);
    _rientro_armato.reset();
    _ferma_rientro(perche);
}

void AutomaticReentry::selection_reached() {
    // slot() also gives this value when no reentry runs, so an ordinary login is armed here too.
    // On the way back to a character, the selection is only a stage and the reentry goes on.
    if (slot() == TO_THE_SELECTION) stay_at_selection();
}

void AutomaticReentry::stay_at_selection() {
    if (_rientro) log_line("[RIENTRO] arrivato alla selezione al tentativo %d", _rientro->tentativi);
    // Stopped before arming, because arma_rientro does nothing while a reentry runs.
    _ferma_rientro("arrivato alla selezione");
    arma_rientro(TO_THE_SELECTION);
}

void AutomaticReentry::_on_uscita_volontaria(const std::string& comando) {
    disarma_rientro("comando volontario " + comando);
    _leaving_on_purpose = true;
    constexpr double SERVER_FOLLOWS = 10;  // seconds; a line that breaks later has another reason
    after(SERVER_FOLLOWS, [this] { _leaving_on_purpose = false; });
}

void AutomaticReentry::logged_in_elsewhere() {
    disarma_rientro("doppio login");
    // Makes fall_back show "ALREADY" at the login screen in place of the lost connection.
    _plays_elsewhere = true;
}

// ---- What starts it ----

void AutomaticReentry::_on_disconnected(const std::string& reason) {
    log_line("Disconnected: %s", reason);
    if (gc.network_manager._is_warping)
        return log_line("[WARP] Disconnessione intenzionale durante warp - riconnessione in corso");

    at_frame_end([this] { gc.network_manager.reset_reconnect_state(); });  // or the session would reconnect by itself
    // A break during a reentry is one more failed attempt; the window that began with the first
    // loss goes on.
    if (_rientro) return _rientro_riprogramma("server non raggiungibile: " + reason);
    // The login screen has to be there first, because _avvia_rientro shows its message on it at
    // once.
    fall_back(reason);
    _avvia_rientro("disconnessione: " + reason);
}

void AutomaticReentry::_on_warp_failed(const std::string& motivo) {
    log_line("[WARP] Teletrasporto fallito (%s): schermata di login e rientro automatico", motivo);
    fall_back(motivo);
    _avvia_rientro("teletrasporto fallito: " + motivo);
}

bool AutomaticReentry::comando_quit_shutdown() {
    if (!_rientro_armato && !_rientro) return false;
    log_line("[RIENTRO] il server si riavvia (quit Shutdown): login e rientro fra %d s", RIENTRO_RITARDO_SHUTDOWN_S);
    gc.network_manager.disconnect_from_server();
    gc.leave_game();
    gc.screens._show_login_screen();
    // If a reentry already runs, this changes nothing and its own times stay.
    _avvia_rientro("shutdown", RIENTRO_RITARDO_SHUTDOWN_S);
    return true;
}

// By the calendar: the program's own clock stands still while a phone sleeps.
void AutomaticReentry::app_in_pausa() { _pausa_dal = platform.unix_time(); }

void AutomaticReentry::app_ripresa(double secondi_pausa) {
    // Without a known beginning there is no length to work out. The beginning is forgotten below,
    // so one pause isn't counted twice.
    if (secondi_pausa < 0 && !_pausa_dal) return;
    if (secondi_pausa < 0) secondi_pausa = platform.unix_time() - *_pausa_dal;
    _pausa_dal.reset();
    log_line("[RIENTRO] app di nuovo in primo piano dopo %.0f s di pausa", secondi_pausa);

    // After 359 seconds the connection is left as it is. During a warp it is being changed anyway,
    // and outside the game there is no session to give up.
    if (secondi_pausa < RIENTRO_PAUSA_SESSIONE_CHIUSA_S || !gc.is_in_game || gc.network_manager._is_warping) return;
    constexpr auto DECLARED = "[RIENTRO] pausa oltre %d s: la sessione sul server e' chiusa, caduta dichiarata";
    log_line(DECLARED, RIENTRO_PAUSA_SESSIONE_CHIUSA_S);
    gc.network_manager.disconnect_from_server();
    _on_disconnected(fill_text("app in background per %.0f s", secondi_pausa));
}

// Who is still logging in keeps the screen, and what has been typed there.
void AutomaticReentry::fall_back(const std::string& reason) {
    if (gc.loading_overlay) gc.loading_overlay->hide_loading();
    if (!gc.login_ui) {
        gc.leave_game();
        gc.screens._show_login_screen();
    }
    // Each flag explains one loss and is used up by it. Playing elsewhere goes first; leaving on
    // purpose gets no message at all.
    if (std::exchange(_plays_elsewhere, false)) gc.login_ui->on_login_failed("ALREADY");
    else if (!std::exchange(_leaving_on_purpose, false)) gc.login.tell_loss(reason);
}

void AutomaticReentry::_avvia_rientro(const std::string& motivo, double primo_ritardo) {
    if (_rientro || !_rientro_armato || !gc.has_credentials()) return;
    // Taken out, so that nothing is armed while the reentry runs; success arms it anew.
    const int slot = *std::exchange(_rientro_armato, {});
    // With the clock at 100 and a delay of 20, the first attempt begins at 120 and the last may
    // begin at 700.
    _rientro = {.slot = slot, .fino = _rientro_t + RIENTRO_FINESTRA_S, .prossimo = _rientro_t + primo_ritardo};
    log_line("[RIENTRO] avviato (%s), slot %d, primo tentativo fra %d s", motivo, slot, primo_ritardo);
    _rientro_popup();
}

// ---- While it runs ----

void AutomaticReentry::_aggiorna_rientro(double delta) {
    _rientro_t += delta;
    // Before the test below, since a warp can fall silent when no reentry runs.
    give_up_silent_warp(delta);
    if (!_rientro) return;

    if (gc.is_in_game) {
        log_line("[RIENTRO] rientrato in gioco al tentativo %d", _rientro->tentativi);
        // Cleared before arming, which would be refused otherwise. The slot is the one last
        // played, so the next loss finds it ready.
        _rientro.reset();
        arma_rientro(gc._last_char_slot);
    } else if (_rientro->in_volo) {
        if (_rientro_t - *_rientro->in_volo <= RIENTRO_TIMEOUT_S) return;
        log_line("[RIENTRO] tentativo %d senza risposta entro %d s", _rientro->tentativi, RIENTRO_TIMEOUT_S);
        gc.network_manager.disconnect_from_server();
        _rientro_riprogramma("nessuna risposta");
    } else if (_rientro_t < _rientro->prossimo) {
        // Shown again in each waiting frame, so that the seconds count down.
        _rientro_popup();
    } else if (_rientro_t <= _rientro->fino) {
        begin_attempt();
    } else {
        constexpr auto REASON = "finestra di %d s esaurita dopo %d tentativi";
        _ferma_rientro(fill_text(REASON, RIENTRO_FINESTRA_S, _rientro->tentativi), give_up_text());
    }
}

// The other server has taken the connection, and then says nothing.
void AutomaticReentry::give_up_silent_warp(double delta) {
    // Any frame without a warp sets the count back to 0, so two short warps never add up to a
    // silent one.
    _warps_for = gc.network_manager._is_warping ? _warps_for + delta : 0;
    if (_warps_for > RIENTRO_TIMEOUT_S) gc.network_manager._warp_fallito("nessuna risposta");
}

void AutomaticReentry::begin_attempt() {
    ++_rientro->tentativi;
    // Set before the login is asked for: a failure that comes back at once has to find the attempt
    // running and clear it, not have it set again afterwards.
    _rientro->in_volo = _rientro_t;
    log_line("[RIENTRO] tentativo %d", _rientro->tentativi);
    _rientro_popup();
    gc.network_manager.disconnect_from_server();
    gc.login._on_login_requested(gc._last_username, gc._last_password);
}

// However far the attempt has come, the next one begins at the login screen, where the player can read of it.
void AutomaticReentry::_rientro_riprogramma(const std::string& perche) {
    if (!_rientro) return;
    if (!gc.login_ui) fall_back(perche);
    _rientro->in_volo.reset();
    // Counted from the failure, not from the attempt's start: one that began at 120 and failed at
    // 130 is followed by the next at 140.
    _rientro->prossimo = _rientro_t + RIENTRO_OGNI_S;
    constexpr auto FAILED = "[RIENTRO] tentativo %d fallito (%s), prossimo fra %d s";
    log_line(FAILED, _rientro->tentativi, perche, RIENTRO_OGNI_S);
    // With a window up to 700, a failure at 701 ends the reentry here. One at 695 still plans 705,
    // and _aggiorna_rientro gives up when that time comes.
    if (_rientro_t > _rientro->fino) _ferma_rientro("finestra esaurita", give_up_text());
    else _rientro_popup();
}

bool AutomaticReentry::connection_failed(const std::string& reason) {
    // False leaves it to the caller to tell the player.
    if (!_rientro || gc.is_in_game) return false;
    _rientro_riprogramma("server non raggiungibile: " + reason);
    return true;
}

bool AutomaticReentry::login_refused(const std::string& reason) {
    if (!_rientro || gc.is_in_game) return false;
    // For other reasons the same name and password would be refused again, so the reentry ends. No
    // message is passed on, and false lets the caller show the refusal itself.
    if (std::ranges::find(RIENTRO_ERRORI_RIPROVA, reason) == std::end(RIENTRO_ERRORI_RIPROVA)) {
        _ferma_rientro("login rifiutato: " + reason);
        return false;
    }
    gc.network_manager.disconnect_from_server();
    _rientro_riprogramma("login rifiutato: " + reason);
    return true;
}

// ---- How it ends ----

void AutomaticReentry::_annulla_rientro() {
    gc.network_manager.disconnect_from_server();
    // The slot was taken out when the reentry began, so nothing is armed now, and a later loss
    // starts nothing until the selection or the game is reached again.
    _ferma_rientro("annullata dal giocatore");
}

void AutomaticReentry::_ferma_rientro(const std::string& perche, const std::string& messaggio) {
    if (!_rientro) return;
    log_line("[RIENTRO] fermato (%s)", perche);
    _rientro.reset();
    // The reentry is over even without a login screen; only its message needs one.
    if (!gc.login_ui) return;
    gc.login_ui->chiudi_rientro();
    if (!messaggio.empty()) gc.login_ui->set_status(messaggio, {1, 0.45f, 0.4f});
}

void AutomaticReentry::_rientro_popup() {
    if (!_rientro || !gc.login_ui) return;
    // Rounded up, so that 0.3 seconds still show as 1. Once the time has passed, it stays at 0.
    const int wait = int(std::ceil(std::max(0.0, _rientro->prossimo - _rientro_t)));
    std::string message;
    // A running attempt goes first, because its planned time already lies behind. Without any
    // attempt yet, the text speaks of the loss, later of the server.
    if (_rientro->in_volo) {
        message = fill_text(text_or("RECONNECT_TRYING", "Rientro in corso... (tentativo %d)"), _rientro->tentativi);
    } else if (_rientro->tentativi == 0) {
        message = fill_text(text_or("RECONNECT_START", "Connessione persa: rientro tra %d s"), wait);
    } else {
        const std::string waiting = text_or("RECONNECT_WAITING", "Server non raggiungibile: %d s (tent. %d)");
        message = fill_text(waiting, wait, _rientro->tentativi);
    }
    gc.login_ui->mostra_rientro(message, {this, &AutomaticReentry::_annulla_rientro});
}
