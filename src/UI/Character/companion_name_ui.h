// Asks the player what his companion is to be called, and of a new one whether it is a man or a woman.
//
//     window(gc, gc.companion_name_ui).apri_creazione(CompanionNameUI::CREATE);
#pragma once

#include <array>

#include "src/UI/Kit/draggable_window.h"

class GameClient;
class LineEdit;
namespace Kalvo2Ui {
class Board;
}

class CompanionNameUI : public DraggableWindow {
public:
    enum Azione { CREATE = 1, RENAME };  // as the server counts them

    CompanionNameUI();
    void wire(GameClient& gc);

    void apri_creazione(Azione azione);
    void prova_crea(const std::string& nome, int sesso);  // as if the player had written it, and pressed OK

    Signal<void(int azione, const std::string& nome, int sesso)> confirmed;  // 0: male
    Signal<> name_is_empty;

private:
    void confirm();

    Azione _azione = CREATE;
    Ref<Kalvo2Ui::Board> _board;
    Ref<LineEdit> _name;
    Ref<Control> _sexes;
    std::array<Ref<Button>, 2> _sex;
};
