// A message over a screen before the game. Nothing else can be used until it is closed, by its button or by Escape.
//
//     _message = PopupIntro::popup(*this, testo("SELECT_DELETED"), {this, &CharacterSelectUI::_on_message_closed});
#pragma once

#include <string>

#include "engine/ui/controls.h"
#include "src/UI/Kit/escape_chain_window.h"

class PopupIntro : public Panel, public EscapeChainWindow {
public:
    static PopupIntro& popup(Control& screen, const std::string& message, Callback<> al_ok = {});
    explicit PopupIntro(const std::string& message);

    Callback<> al_ok;  // called once, when the player has closed it; free() leaves it out
    Ref<Label> messaggio;
    Ref<Button> ok;

    void chiudi();
    bool esc_premuto() override;

private:
    void entered() override;
    bool key_input(const KeyEvent& event) override;  // Enter closes it too

    Ref<Control> _had_focus;
};
