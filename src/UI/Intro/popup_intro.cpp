#include "src/UI/Intro/popup_intro.h"

#include "src/Chat/testi_gioco.h"
#include "src/UI/Intro/intro_style.h"

namespace {

constexpr Color VEIL = {0, 0, 0, 0.55f};

}  // namespace

PopupIntro& PopupIntro::popup(Control& screen, const std::string& message, Callback<> al_ok) {
    auto& made = screen.add<PopupIntro>(message);
    made.al_ok = std::move(al_ok);
    return made;
}

PopupIntro::PopupIntro(const std::string& message) : Panel({.name = "PopupIntro", .style = BoxStyle{.fill = VEIL}}) {
    add(panel{.place = centred, .min_size = {460, 0}, .style = IntroStyle::stile_pannello("ambra/panel_server.png")}(
        column{.gap = 16}(
            control{.pointer = Pointer::ignore},
            messaggio = IntroStyle::etichetta({
                .name = "Messaggio",
                .text = message,
                .font_size = 20,
                .color = IntroStyle::C_TEXT,
                .align = Align::centre,
                .wrap = true,
            }),
            ok = IntroStyle::bottone(
                "conferma",
                {
                    .name = "Ok",
                    .place = centred,
                    .min_size = {170, IntroStyle::TOCCO},
                    .text = testo("UI_OK"),
                    .font_size = 20,
                    .pressed = {this, &PopupIntro::chiudi},
                }
            )
        )
    ));
}

void PopupIntro::chiudi() {
    if (freed()) return;
    const Callback<> closed = al_ok;
    free();
    closed();
}

bool PopupIntro::esc_premuto() {
    chiudi();
    return true;
}
