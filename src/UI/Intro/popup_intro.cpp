/*
 * Shows a message with a single button and holds the keyboard focus for as long as it stands. The
 * button, the confirming keys and Escape all end in chiudi(), which gives the focus back, frees
 * the panel and then calls al_ok.
 */
#include "src/UI/Intro/popup_intro.h"

#include <utility>

#include "src/Chat/testi_gioco.h"
#include "src/UI/Intro/intro_style.h"

PopupIntro& PopupIntro::popup(Control& screen, const std::string& message, Callback<> al_ok) {
    auto& made = screen.add<PopupIntro>(message);
    made.al_ok = std::move(al_ok);
    return made;
}

PopupIntro::PopupIntro(const std::string& message) : Panel(IntroStyle::buio()) {
    name = "PopupIntro";
    add(IntroStyle::tavola()(column{.gap = 16}(
        space{},
        messaggio = IntroStyle::etichetta({
            .name = "Messaggio",
            .text = message,
            .font_size = 20,
            .color = IntroStyle::C_TEXT,
            .align = Align::centre,
            .wrap = true,
        }),
        row{.place = centred}(ok = IntroStyle::risposta("conferma", testo("UI_OK"), {this, &PopupIntro::chiudi}))
    )));
    ok->name = "Ok";
}

void PopupIntro::entered() { _had_focus = std::exchange(screen.focus, this); }

bool PopupIntro::key_input(const KeyEvent& event) {
    // Releases and repeats of these keys are used up as well, but only a fresh press closes.
    const bool closes = event.key == Key::enter || event.key == Key::keypad_enter || event.key == Key::space;
    if (closes && event.pressed && !event.repeated) chiudi();
    return closes;
}

void PopupIntro::chiudi() {
    // A second call finds the panel freed already, so al_ok isn't called twice.
    if (freed()) return;
    if (screen.focus == this) screen.focus = _had_focus;
    // Copied, because the member may be gone after free().
    const Callback<> closed = al_ok;
    free();
    closed();
}

bool PopupIntro::esc_premuto() {
    chiudi();
    return true;
}
