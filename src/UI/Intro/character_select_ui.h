// Where the player chooses one of the account's characters, or wants to create one, delete one or leave.
#pragma once

#include <array>
#include <string>

#include "src/Network/character_slot.h"
#include "src/UI/Intro/character_stage.h"
#include "src/UI/Intro/text_pages.h"
#include "src/UI/Kit/escape_chain_window.h"

class ClassStats;
class KingdomRow;
class NetworkManager;
class PopupIntro;

class CharacterSelectUI : public CharacterStage, public EscapeChainWindow, public WorldInput {
public:
    static constexpr int NUM_SLOT = 5;
    CharacterSelectUI(const NetworkManager& session, const std::string& account);

    Signal<void(int slot)> character_selected;
    Signal<void(int slot)> create_character_requested;
    Signal<void(int slot, const std::string& codice)> delete_character_requested;
    Signal<> back_requested;

    void set_characters(const CharacterList& slots);
    void mostra_messaggio(const std::string& message);  // in place of an earlier one
    void set_status(const std::string& message, Color color = {});
    void riattiva();  // after a start that came to nothing
    bool esc_premuto() override;

    // ---- What its buttons do ----
    void _on_select_pressed();
    void _on_create_pressed();
    void _on_back_pressed() { back_requested.emit(); }
    void _show_delete_confirm(int slot);
    void _chiudi_conferma();

    CharacterList character_slots;  // the records are those of the game's list
    int selected_slot = -1;

private:
    std::unique_ptr<Control> slot_board(const std::string& account);
    std::unique_ptr<Control> description_board();
    std::unique_ptr<Control> main_buttons();

    const CharacterSlotRecord* character_in(int slot) const;  // null: the slot is empty
    int first_slot(bool full) const;                          // -1: there is none
    void rebuild_slots();
    std::unique_ptr<Control> slot_row(int slot);
    void press_slot(int slot, bool twice);
    void choose(int slot);
    void show_board(const CharacterSlotRecord& character);

    void _accetta_codice(int slot);
    void show_boards(bool visible);

    bool world_key(const KeyEvent& event) override;  // Enter starts, up and down choose
    void arrange() override;
    float kept_below(const Control& board, float between) const override;
    Rect arrange_figure(Rect centre) override;

    const NetworkManager& _session;
    bool _starting = false;

    Ref<KingdomRow> _kingdom;
    Ref<Column> _slots;
    std::array<Ref<Panel>, NUM_SLOT> _slot_frames;
    std::array<Ref<Label>, NUM_SLOT> _slot_names;
    Ref<Button> _create, _delete, _select;
    Ref<Grid> _main_buttons;
    Ref<Label> _status;

    Ref<Label> _class_name;
    Ref<Control> _portrait;
    Ref<PictureBox> _calligraphy;
    TextPages _pages;
    Ref<ClassStats> _stats;

    Ref<PopupIntro> _message;
    Ref<Control> _code_dialog;
    Ref<LineEdit> _code;
};
