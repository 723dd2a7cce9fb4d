// What the player types to open the storage or the mall, and to change that. Nobody else sees it: the fields are
// masked, the log doesn't tell, and both are empty the next time.
//
//     window(gc, gc.safebox_password_ui).apri(testo("PASSWORD_TITLE"), "/safebox_password ");
#pragma once

#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"

class GameClient;

class PasswordMagazzinoDialog : public DraggableWindow {
public:
    PasswordMagazzinoDialog();
    void wire(GameClient& gc);

    void apri(const std::string& title, const std::string& command);                           // what it is sent behind
    void send(const std::string& title, const std::string& command, const std::string& code);  // without asking him
    void ask_again();                                                                          // that one was wrong
    void accetta();                                                                            // what he has typed
    void hide_window() override;

    Signal<void(const std::string& message)> confirmed;
    Ref<LineEdit> campo;

private:
    std::string _title, _command;
    Ref<Kalvo2Ui::Board> _board;
};

class CambioPassword : public DraggableWindow {
public:
    CambioPassword();
    void show_window() override;

    Signal<void(const std::string& old_code, const std::string& new_code)> chosen;

private:
    void check();
    void choose();

    Ref<LineEdit> _old, _new;
    Ref<Button> _ok;
};
