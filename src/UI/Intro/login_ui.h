// The first screen: account, password, language. It checks what was typed, tells it by `login_requested`, and shows
// what becomes of it.
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/UI/Intro/saved_accounts.h"

class NetworkManager;
class PopupIntro;

class LoginUI : public Control {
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
    void ask_password_of(const std::string& account);  // whose request didn't come from this screen

    // ---- While the game connects again by itself; to be called in every frame ----
    void mostra_rientro(const std::string& text, Callback<> cancel);
    void chiudi_rientro();  // without a call of `cancel`
    std::string testo_rientro() const;

private:
    std::unique_ptr<Control> form(const std::string& realm);
    std::unique_ptr<Control> accounts();

    void entered() override;
    void show_board();
    void begin_to_write();  // into the first field that needs it; a phone's keyboard waits for a touch
    Task log_in_by_itself();
    void _on_login_pressed();
    void _aggiorna_lista();
    void _usa_account(const std::string& name);
    void _dimentica_account(const std::string& name);

    void arrange() override;

    SavedAccounts _saved;
    std::string _pending_name;  // to be remembered if the server lets the player in

    Ref<Control> _background, _board, _accounts_rule, _accounts_column, _version, _report;
    Ref<LineEdit> _username, _password;
    Ref<Button> _connect, _remember;
    Ref<Column> _account_list;
    Ref<Label> _status;
    Ref<PopupIntro> _reentry;
};
