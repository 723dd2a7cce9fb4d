// The server draws the bonuses of an item anew until they are as the player wants them. He puts items into five cells,
// and says for each what will do, in two ways. In the sixth cell the server keeps what it uses up.
//
//     window(gc, gc.switchbot_ui).show_window();  // it follows gc.switchbot and the player's items
#pragma once

#include <array>

#include "src/Player/switchbot.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;
class ItemGrid;
class Label;
class LineEdit;
class Panel;

class SwitchbotUI : public DraggableWindow {
public:
    static constexpr int SLOT_COUNT = 5, ATTR_SLOT_COUNT = Switchbot::BONUSES;

    SwitchbotUI();
    void wire(GameClient& gc);
    void follow(PlayerItems& items, Switchbot& switchbot);
    void show_window() override;

    void select_slot(int slot);
    void select_alternative(int alternative);
    void set_active(bool attiva);  // the chosen slot; what becomes of it, the server tells

    Signal<void(int slot)> start_wanted;
    Signal<void(int slot)> stop_wanted;

private:
    struct BonusRow {
        Ref<Control> row;
        Ref<Label> text;
        Ref<Button> choose, clear;
        Ref<LineEdit> value;
    };
    std::unique_ptr<Control> bonus_row(int number);

    const ItemRecord* item(int slot) const { return _items->at({ItemPlace::switchbot, slot}); }
    Switchbot::Cell& chosen() { return _switchbot->cells[size_t(_slot)]; }
    ItemBonus& wanted(int row) { return chosen().wanted[size_t(_alternative)][size_t(row)]; }

    void aggiorna();
    void show_state(int slot);
    void show_bonus(int row);
    void show_start_and_stop();

    void press(int slot);
    void put_in(int slot);
    void take_out(int slot);
    void choose_bonus(int row);
    void want(int row, ItemBonus bonus);
    void type_value(int row, const std::string& text);

    PlayerItems* _items = nullptr;
    Switchbot* _switchbot = nullptr;
    int _slot = 0;
    int _alternative = 0;
    std::array<Ref<Button>, SLOT_COUNT> _tabs;
    std::array<Ref<Panel>, Switchbot::CELLS> _states;  // coloured, behind each cell
    Ref<ItemGrid> _cells, _supply;
    Ref<Control> _choice;
    std::array<Ref<Button>, Switchbot::ALTERNATIVES> _alternatives;
    std::array<BonusRow, ATTR_SLOT_COUNT> _rows;
    Ref<Button> _start, _stop;
};
