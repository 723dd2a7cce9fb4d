// Between the login and the game: the player selects a character, creates and deletes some, and chooses a kingdom. The
// screens tell what he wants, this sends it, and the server's answers come back through `on_...`.
#pragma once

#include <memory>
#include <string>

#include "engine/core/wait.h"
#include "src/Network/character_slot.h"

class GameClient;

class CharacterFlow : public Node {
public:
    explicit CharacterFlow(GameClient& game_client) : Node("CharacterFlow"), gc(game_client) {}

    void _show_character_select();  // nothing while it is up
    void list_came();               // from the server
    void _on_character_selected(int slot);

    // ---- The server's answers ----
    void on_character_created(int slot, const CharacterSlotRecord& char_data);
    void on_character_create_failed(int tipo);  // 1: somebody has that name
    void on_character_deleted();
    void on_character_delete_failed();

private:
    Task select_by_itself();

    void _on_create_character_requested(int slot);
    void _mostra_scelta_regno(bool riseleziona);
    void _on_regno_scelto(int impero, bool riseleziona);
    void _on_regno_uscita(bool riseleziona);
    void _apri_creazione(int slot);
    void _on_character_create_confirmed(int slot, const std::string& char_name, int job, int shape);
    void _on_character_create_cancelled();
    void _on_delete_character_requested(int slot, const std::string& codice);
    void show_selection_again();

    GameClient& gc;
    bool _has_selected_by_itself = false;
    int _slot_creazione = 0;
    bool _kingdom_is_fresh = false;  // chosen on the way to the selection: the first character needn't ask again
    int _pending_delete_slot = -1;
};
