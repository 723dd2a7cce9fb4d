#include "src/Spare/Network/login_manager.h"

#include <array>

std::string LoginManager::get_phase_name() const {
    constexpr std::array NAMES = {
        "Disconnesso",
        "Connessione...",
        "Handshake",
        "Autenticazione",
        "Selezione PG",
        "Caricamento",
        "In Gioco",
    };
    return _phase >= 0 && _phase < std::ssize(NAMES) ? NAMES[_phase] : "Sconosciuto";
}

void LoginManager::set_phase(int phase) {
    _phase = phase;
    login_phase_changed.emit(get_phase_name());
}

void LoginManager::set_credentials(const std::string& user, const std::string& pass) {
    _username = user;
    _password = pass;
}

void LoginManager::on_login_success(const CharacterList& characters) {
    _phase = CHARACTER_SELECT;
    login_success.emit(characters);
}

void LoginManager::on_login_failed(const std::string& reason) {
    _phase = DISCONNECTED;
    login_failed.emit(reason);
}

void LoginManager::select_character(int slot) {
    _selected_slot = slot;
    _phase = LOADING;
    character_selected.emit(slot);
}

void LoginManager::on_entered_game() {
    _phase = IN_GAME;
    entered_game.emit();
}

void LoginManager::reset() {
    _phase = DISCONNECTED;
    _selected_slot = -1;
}
