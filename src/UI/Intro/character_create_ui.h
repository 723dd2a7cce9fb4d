// Where the player makes a character: its class, sex, looks and name.
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "engine/ui/controls.h"
#include "src/UI/escape_chain_window.h"

class CharacterPreviewUI;
class NetworkManager;
class PopupIntro;

class CharacterCreateUI : public Control, public EscapeChainWindow {
public:
    explicit CharacterCreateUI(const NetworkManager& session);

    // `job` is the race, 0 to 7; `shape` one of two bodies, 0 or 1.
    Signal<void(int slot, const std::string& char_name, int job, int shape)> create_confirmed;
    Signal<> create_cancelled;

    void setup(int slot);             // for a new character; whoever shows the screen calls it first
    void on_create_failed(int tipo);  // 1: the name is taken
    bool esc_premuto() override;
    void _on_cancel();
};
