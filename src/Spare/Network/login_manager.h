// How far the player has got with logging in, in words for the screen. It only keeps what it is told, and nothing tells
// it anything: the login itself is in network_manager.h.
#pragma once

#include <string>

#include "engine/core/node.h"
#include "engine/core/signal.h"
#include "src/Network/character_slot.h"

class LoginManager : public Node {
public:
    enum LoginPhase { DISCONNECTED, CONNECTING, HANDSHAKE, AUTH, CHARACTER_SELECT, LOADING, IN_GAME };

    LoginManager() : Node("LoginManager") {}

    Signal<> login_started;
    Signal<void(const std::string& phase)> login_phase_changed;  // its name
    Signal<void(const CharacterList& characters)> login_success;
    Signal<void(const std::string& reason)> login_failed;
    Signal<void(int slot)> character_selected;
    Signal<> entered_game;

    int get_phase() const { return _phase; }
    std::string get_phase_name() const;  // "Selezione PG"
    void set_phase(int phase);
    void set_credentials(const std::string& user, const std::string& pass);

    void on_login_success(const CharacterList& characters);
    void on_login_failed(const std::string& reason);
    void select_character(int slot);
    void on_entered_game();
    void reset();  // keeps the credentials

    bool is_in_game() const { return _phase == IN_GAME; }
    bool is_selecting_character() const { return _phase == CHARACTER_SELECT; }

private:
    int _phase = DISCONNECTED;
    std::string _username, _password;
    int _selected_slot = -1;
};
