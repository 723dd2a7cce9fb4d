/*
 * Two masked dialogs that hand on what was typed through a signal. The first remembers a title and
 * a command, appends the code to the command and emits the whole as confirmed; ask_again opens it
 * anew with the same two. The second takes the old and the new code and lets them through as
 * chosen only if check has found both usable.
 */
#include "src/UI/Storage/storage_passwords.h"

#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr int LIMITE = 6;
constexpr float LARGER_FOR_FINGERS = 1.6f;

}  // namespace

// ---- Opening ----

PasswordMagazzinoDialog::PasswordMagazzinoDialog()
    : DraggableWindow({.name = "PasswordMagazzino", .place = centred, .visible = false}) {
    // The text it is given isn't needed, as accetta reads the field itself and serves the button
    // as well.
    const auto enter = [this](const std::string&) { accetta(); };
    _board = add(board{.title = " "}(column{.min_size = {160, 0}, .gap = 8}(
        campo =
            line_edit{.most_characters = LIMITE, .masked = true, .align = Align::centre, .submitted = {this, enter}},
        row{.place = centred, .gap = 8}(
            button{.text = interfaccia("OK"), .pressed = {this, &PasswordMagazzinoDialog::accetta}},
            button{.text = interfaccia("CANCEL"), .pressed = {this, &PasswordMagazzinoDialog::hide_window}}
        )
    )));
}

void PasswordMagazzinoDialog::apri(const std::string& title, const std::string& command) {
    _title = title, _command = command;
    ask_again();
    // Only the command's first word is logged: "/safebox_password " gives "/safebox_password".
    log_line("[PasswordMagazzino] aperta: '%s' -> %s", title, command.substr(0, command.find(' ')));
}

void PasswordMagazzinoDialog::send(const std::string& title, const std::string& command, const std::string& code) {
    // Remembered although no window opens, so that ask_again knows what to ask for if this code is
    // refused.
    _title = title, _command = command;
    // Nothing is put between the two, so the command has to bring its own blank at the end:
    // "/safebox_password " and "1234" give "/safebox_password 1234".
    confirmed.emit(command + code);
}

void PasswordMagazzinoDialog::ask_again() {
    _board->title = _title;
    campo->text = "";
    show_window();
    centre_on_screen(*this, LARGER_FOR_FINGERS);
    screen.focus = campo;
}

void PasswordMagazzinoDialog::accetta() {
    if (!visible) return;
    // A copy, taken before hide_window empties the field.
    const std::string code = campo->text;
    hide_window();
    // Six stars whatever was typed, so the log doesn't even tell the length.
    log_line("[PasswordMagazzino] inviato %s******", _command);
    confirmed.emit(_command + code);
}

void PasswordMagazzinoDialog::hide_window() {
    // Only its own focus is given up; another field may have it by now.
    if (screen.focus == campo) screen.focus = nullptr;
    campo->text = "";
    DraggableWindow::hide_window();
}

// ---- Changing ----

CambioPassword::CambioPassword() : DraggableWindow({.name = "CambioPassword", .place = centred, .visible = false}) {
    constexpr int LONGEST_OLD = 8;  // some are older than the limit
    const auto typed = [this](const std::string&) { check(); };
    const auto enter = [this](const std::string&) { choose(); };
    const auto field = [&](const char* hint, int longest) {
        return line_edit{
            .placeholder = interfaccia(hint),
            .most_characters = longest,
            .masked = true,
            .changed = {this, typed},
            .submitted = {this, enter},
        };
    };
    add(board{
        .title = interfaccia("CHANGE_PASSWORD_TITLE"),
        .close = {this, &CambioPassword::hide_window}}(column{.min_size = {200, 0}, .gap = 8}(
        _old = field("CHANGE_PASSWORD_OLD", LONGEST_OLD),
        _new = field("CHANGE_PASSWORD_NEW", LIMITE),
        row{.place = centred, .gap = 8}(
            _ok = button{.text = interfaccia("OK"), .pressed = {this, &CambioPassword::choose}},
            button{.text = interfaccia("CANCEL"), .pressed = {this, &CambioPassword::hide_window}}
        )
    )));
}

void CambioPassword::show_window() {
    _old->text = _new->text = "";
    // Both fields are empty now, so this disables OK until something is typed.
    check();
    DraggableWindow::show_window();
    centre_on_screen(*this, LARGER_FOR_FINGERS);
    screen.focus = _old;
}

// The server would take a blank for the end of the first one.
void CambioPassword::check() {
    const auto whole = [](const std::string& code) { return !code.empty() && code.find(' ') == code.npos; };
    // "12 34" and an empty code both fail, and one failing field is enough to disable OK.
    _ok->disabled = !whole(_old->text) || !whole(_new->text);
}

void CambioPassword::choose() {
    // Enter in a field comes here without the button, so its state has to be asked for.
    if (_ok->disabled) return;
    // Hiding doesn't empty these fields, so they can still be read below; show_window empties them
    // the next time.
    hide_window();
    chosen.emit(_old->text, _new->text);
}
