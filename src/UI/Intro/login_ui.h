// The first screen: account, password, language. It checks what was typed, tells it by `login_requested`, and shows
// what becomes of it.
#pragma once

#include <string>
#include <vector>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"

class NetworkManager;
class PopupIntro;

class LoginUI : public Control, public EveryFrame {
public:
    explicit LoginUI(const NetworkManager& session);

    Signal<void(const std::string& username, const std::string& password)> login_requested;
    Signal<> reload_requested;  // the player has chosen another language: the game starts again in it

    // ---- What becomes of the request ----
    bool is_connecting = false;
    void set_connecting(bool connecting);
    void set_status(const std::string& message, Color color = {});
    void on_connected();
    void on_connection_failed(const std::string& reason);
    void on_login_failed(const std::string& reason);  // in the server's words: "WRONGPWD", "AUTH_RESULT_3"
    void on_login_success();

    // ---- While the game connects again by itself; to be called in every frame ----
    void mostra_rientro(const std::string& text, Callback<> cancel);
    void chiudi_rientro();  // without a call of `cancel`
    std::string testo_rientro() const;

private:
    void update(double delta) override;
};
