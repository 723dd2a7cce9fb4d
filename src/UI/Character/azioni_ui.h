// What the player's character can do to show a feeling: alone, or with another player whom he has targeted.
//
//     AzioniUI::esegui(gc, 10);      // "/joy"
//     AzioniUI::icona(10)
//     gc.mobile_toggle_window("actions");
//
// A click does it, and the icons can be dragged to the quickslots. The character moves when the server tells him to:
// see src/Packets/emotions.cpp.
#pragma once

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class AzioniUI : public DraggableWindow {
public:
    AzioniUI();
    void wire(GameClient& gc);

    static Picture icona(int indice);  // nothing for numbers that no action has
    static std::string nome(int indice);
    static bool esegui(GameClient& gc, int indice);               // false: it can't be done now
    static bool esegui(GameClient& gc, std::string_view parola);  // "joy"

    Signal<void(int indice)> azione_scelta;
    void show_window() override;

private:
    button cell(int indice);
    void drag(int indice);

    Ref<Label> _suggerimento;
};
