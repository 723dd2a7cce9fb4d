// Letters that wait for the player, in columns at the left edge of the screen. Touching one asks the server for its
// story; the letter stays until the server takes it away.
//
//     letters.aggiungi(3, "La gallina scomparsa");
//     letters.togli(3);
#pragma once

#include <map>

#include "engine/ui/controls.h"

class GameClient;
struct ScriptCommand;

class QuestLetters : public Control, public EveryFrame {
public:
    QuestLetters();
    void wire(GameClient& gc);

    void aggiungi(int idx, const std::string& letter_name);  // one that is there gets the new name
    void togli(int idx);

    Signal<void(int idx)> lettera_toccata;

private:
    void update(double delta) override;  // the letter under the pointer opens

    std::map<int, Ref<Button>> _lettere;
};

// As scripts put letters there, and take them away.
void change_letters(GameClient& gc, const ScriptCommand& command);
