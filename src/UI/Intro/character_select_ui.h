// Where the player chooses one of the account's characters, or wants to create, delete or leave.
#pragma once

#include <array>
#include <string>

#include "engine/ui/controls.h"
#include "src/Network/character_slot.h"
#include "src/UI/escape_chain_window.h"

class CharacterPreviewUI;
class NetworkManager;
class PopupIntro;

class CharacterSelectUI : public Control, public EscapeChainWindow {
public:
    CharacterSelectUI(const NetworkManager& session, const std::string& account);

    Signal<void(int slot)> character_selected;
    Signal<void(int slot)> create_character_requested;
    Signal<void(int slot, const std::string& codice)> delete_character_requested;
    Signal<> back_requested;

    void set_characters(const CharacterList& slots);
    void mostra_messaggio(const std::string& message);
    void set_status(const std::string& message, Color color = {});
    void riattiva();  // after a start that came to nothing
    bool esc_premuto() override;
    void _on_back_pressed();
};
