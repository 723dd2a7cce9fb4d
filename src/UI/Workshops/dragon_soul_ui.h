// The player's dragon souls: five grades of 36. One of them can be refined, and up to six made to work.
//
//     window(gc, gc.dragon_soul_ui).show_window();  // it follows the player's table of items
//
// Souls are told by their key, which is their cell in that table: grade * 36 + place.
#pragma once

#include <array>

#include "src/Player/player_items.h"
#include "src/UI/Kit/draggable_window.h"

class Button;
class GameClient;
class ItemGrid;
class Label;
class Tabs;

class DragonSoulUI : public DraggableWindow {
public:
    static constexpr int NUM_GRADES = 5, DS_SLOTS_PER_GRADE = 36, MAX_ACTIVATE_SLOTS = 6;

    DragonSoulUI();
    void wire(GameClient& gc);
    void follow(PlayerItems& items);

    void choose_material(int key);                      // -1: none
    void stop_waiting() { _waits_for_result = false; }  // what comes from now on isn't the result

    Signal<void(int slot)> ds_refine_requested;
    Signal<void(const std::vector<int>& slots)> ds_activate_requested;

private:
    std::unique_ptr<Control> stored();
    std::unique_ptr<Control> refinement();
    std::unique_ptr<Control> activation();
    void choose_soul(std::function<void(int key)> chosen);
    void activate(int place, int key);
    void refine();
    void item_changed(ItemCell cell);
    const ItemRecord* soul(int key) const;

    PlayerItems* _items = nullptr;
    Ref<ItemGrid> _cells, _material, _result, _active;
    Ref<Label> _info;
    Ref<Button> _refine;
    int _refine_selected = -1;
    bool _waits_for_result = false;
    std::array<int, MAX_ACTIVATE_SLOTS> _activated;  // -1: none
};
