// A sixth or seventh bonus for an item that has five or six: more materials, and things that help, make it likelier.
//
//     window(gc, gc.attr67_ui).open();  // it closes by itself when the player walks away
#pragma once

#include <functional>
#include <optional>

#include "src/Player/player_items.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/uses_bag_items.h"

class GameClient;
class ItemGrid;
class Label;

class Attr67UI : public DraggableWindow, public UsesBagItems, public EveryFrame {
public:
    Attr67UI();
    void wire(GameClient& gc);
    void follow(PlayerItems& items);
    std::function<std::optional<Vec2>()> place_of_player = [] { return std::nullopt; };  // in metres

    void open();  // empty, unless it is open already
    void hide_window() override;

    static bool _adatto(const ItemRecord& item);
    void _metti_oggetto(int cella);  // of the bag, whether it suits or not
    void click_attr_add();
    void click_material(bool su);
    void click_support(bool su);
    std::string descrivi() const;  // in a line, for the live test

    Signal<void(int materials, int supports, int support_cell, int cell)> add_wanted;  // -1: nothing helps
    Signal<> closed;

private:
    struct Chosen {
        int cell = -1;
        int vnum = 0;
    };
    std::unique_ptr<Control> item_part();
    std::unique_ptr<Control> material_part();
    std::unique_ptr<Control> counted(Ref<ItemGrid>& cell, Ref<Label>& count, void (Attr67UI::*change)(bool));
    void update(double delta) override;
    bool use_from_bag(int cell) override;
    void receive(int, const CarriedItem& item);

    void press_item(int);
    void press_support(int);
    void take_support(int cell);
    void clear_support();
    void clear();
    void _calcola();

    PlayerItems* _items = nullptr;
    std::optional<Vec2> _opened_at;
    Chosen _item, _support;
    int _materials = 0, _supports = 0;
    Ref<ItemGrid> _item_cell, _material_cell, _support_cell;
    Ref<Label> _material_count, _support_count, _total;
};
