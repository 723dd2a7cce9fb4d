// Logs the player in: with the authentication server, then by its key with the game server.
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "src/Network/character_slot.h"

class GameClient;

class LoginFlow : public Node {
public:
    static constexpr double PATIENCE_S = 20;  // with a server that says nothing

    explicit LoginFlow(GameClient& game_client) : Node("LoginFlow"), gc(game_client) {}

    void _on_login_requested(const std::string& username, const std::string& password);  // ends an earlier request
    void _auto_login();                                                                  // with the command line's name

    // ---- What the session tells ----
    void _on_connected();
    void _on_connection_failed(const std::string& reason);
    void _on_login_success(const CharacterList& characters);  // empty after the authentication
    void _on_login_failed(const std::string& reason);

    void send_key_login();                      // to the game server
    void tell_loss(const std::string& reason);  // on the login screen

private:
    Task send_credentials();
    Task lose_patience();

    GameClient& gc;
    Task _sending;
    Task _waiting;
};
