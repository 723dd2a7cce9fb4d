/*
 * Shows a row of flags and, when one other than the present language is pressed, asks over the
 * whole screen whether to change. The press goes from the flag to `_chiedi_lingua`, which builds
 * the question, and from its yes button to `_cambia_lingua`, which sets the locale and emits
 * `_changed`. `_question` holds the open question.
 */
#include "src/UI/Intro/language_flags.h"

#include "src/Chat/locale_client.h"
#include "src/Services/locale.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Kit/escape_chain_window.h"

using namespace IntroStyle;

namespace {

// Each code is part of a picture's file name and is what `set_locale` gets in the end, so a new
// one needs its pictures 0, 1 and 2.
constexpr std::string_view BANDIERE[] = {"en", "es", "it", "pl", "pt", "ro", "tr", "de", "ae"};

// Unstretched in a square that is large enough for a finger.
class Flag : public Button {
public:
    Flag(std::string_view code, Signal<> pressed)
        : Button({
              .name = fill_text("Lenguaje_%s", code),
              .min_size = {44, 44},
              .focusable = false,
              .pressed = std::move(pressed),
          }),
          _code(code),
          _active(code == LocaleClient::lingua()) {}

private:
    void draw(const Canvas& canvas) const override {
        const bool under_pointer = screen.hovered == this;
        // 2 is for the present language or a flag held down, 1 for one under the pointer, 0 for
        // the rest.
        const int number = _active || (under_pointer && screen.held == this) ? 2 : under_pointer ? 1 : 0;
        const std::string file = fill_text("Assets/Textures/UI/flags/%s_%d.png", _code, number);
        canvas.picture({{}, size()}, file, {.fit = Fit::keep});
    }

    const std::string _code;
    const bool _active;
};

}  // namespace

LanguageFlags::LanguageFlags(Control& screen, Signal<> changed)
    : Row({.name = "Bandiere", .place = centred, .gap = 8}), _screen(screen), _changed(std::move(changed)) {
    for (const std::string_view code : BANDIERE)
        add<Flag>(code, Signal<>(this, &LanguageFlags::_chiedi_lingua, std::string(code)));
}

void LanguageFlags::_chiedi_lingua(const std::string& code) {
    if (code == LocaleClient::lingua()) return;
    // Another flag may be pressed while a question is open; the old one goes, or two would lie on
    // the screen.
    if (_question) _question->free();
    const auto keep_language = [this] { _question->free(); };
    Ref<Button> yes;
    LocaleClient::forza_lingua(code);  // whoever wants another one may not read the present one
    _screen.add(
        _question = esc_chiudi{.name = "ConfermaLingua"}(
            buio(),
            tavola()(column{.gap = 16}(
                space{},
                etichetta({
                    .text = LocaleClient::testo("LOGIN_CHANGE_LANG_CONFIRM"),
                    .font_size = 20,
                    .color = C_TEXT,
                    .align = Align::centre,
                    .wrap = true,
                }),
                row{.place = centred, .gap = 14}(
                    yes = risposta(
                        "conferma",
                        LocaleClient::interfaccia("YES"),
                        {this, &LanguageFlags::_cambia_lingua, code}
                    ),
                    risposta("indietro", LocaleClient::interfaccia("NO"), {this, keep_language})
                )
            ))
        )
    );
    LocaleClient::forza_lingua("");
    screen.focus = yes;
}

void LanguageFlags::_cambia_lingua(const std::string& code) {
    _question->free();
    // The locale has to be set before `_changed` is emitted, because the game starts again in it.
    if (auto* locale = service<Locale>()) locale->set_locale(code);
    _changed.emit();
}
