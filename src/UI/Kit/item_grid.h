// Cells with items in them. A tall item covers the cells below its own, each shows how many there are, and the pointer
// finds out what it is.
//
//     _cells = item_grid{.columns = 5, .rows = 9, .pressed = {this, &SafeboxUI::_on_cell}}
//     _cells->follow(items, ItemPlace::storage);  // it shows what the player has there, from now on
//     _cells->first = page * 45;                  // and of that, this page
//
// The player takes such items to any other cell of his, in whatever window that is: he drags them, or picks them up
// with a click and puts them down with the next. The table tells what he wants, `move_wanted`, and the windows have no
// part in it.
//
// Others show what the window says. They may take what he lets go on them, too:
//
//     _offered = item_grid{.columns = 6, .rows = 4, .received = {this, &ExchangeUI::_on_received}}
//     _offered->show(3, &item);
//
// Cells are counted row by row, from 0 to the end of the last page; a cell that is covered by an item stands for the
// item's own one.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/ui/buttons.h"
#include "engine/ui/dragging.h"
#include "src/Player/player_items.h"
#include "src/Services/tooltip_manager.h"

ButtonStyle item_cell_style();

// A click then takes the item to the other window at once, instead of picking it up: with Ctrl, and with fingers.
bool one_click_moves();

struct CellMark {  // sold, locked ...
    Color tint = {};
    std::string text = "";  // where no item lies
    friend bool operator==(const CellMark&, const CellMark&) = default;
};

constexpr int FINGER_RESTS = 0;  // in place of a button

struct item_grid {
    CONTROL_OPTIONS(ItemGrid, stop)
    int columns = 1;
    int rows = 1;
    float side = 40;
    float gap = 2;
    Watched<std::vector<Rect>> places = {};  // instead of these four: cells of any size, anywhere
    Visual<int> first = 0;                   // the cell in the upper left corner
    Visual<ButtonStyle> style = item_cell_style();
    std::string without_picture = "?";  // stands for an item that has none

    // Nobody hears it: the item is picked up. An empty cell is told, too.
    Signal<void(int cell)> pressed = {};
    // On an item: 2 right, 3 middle, or FINGER_RESTS. Nobody hears it: the finger takes a part of the stack.
    Signal<void(int cell, int button)> pressed_otherwise = {};
    Signal<void(int cell, const CarriedItem& item)> received = {};
};
class ItemGrid : public Live<item_grid>, public DropTarget, public ShowsItems, public EveryFrame {
public:
    explicit ItemGrid(item_grid options = {});

    void follow(PlayerItems& items, ItemPlace place);
    void show(int cell, const ItemRecord* item);  // null: nothing
    const ItemRecord* at(int cell) const;

    void mark(int cell, const CellMark& mark = {});  // without one it looks as usual
    void click(int cell);                            // as if the player did
    void pick_up(int cell);       // the next click puts it down; with Shift held, a part of the stack
    void pick_up_part(int cell);  // he is asked how many
    void put_back();              // what he holds or drags from here, as whenever it is hidden

private:
    struct Shown {
        ItemRecord item;
        Picture icon;
        Text count;
    };
    struct Press {
        int cell;
        Vec2 at;
        bool finger;
        double rested = 0;
    };

    // ---- Cells of the page, from 0 on; -1: none ----
    int cells() const { return places->empty() ? columns * rows : int(places->size()); }
    Rect area(int shown_as, int height = 1) const;
    int height(int shown_as) const;
    int owner(int shown_as) const;
    int under(Vec2 own_point) const;

    bool pointer_input(const PointerEvent& event) override;
    void drag(const Press& press);
    bool drop(const std::any& thing, Vec2 own_point) override;
    void put_down(const CarriedItem& item, int cell);
    void update(double delta) override;
    const ItemRecord* item_under(Vec2 own_point) const override { return at(under(own_point)); }

    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    Color tint(int cell) const;

    std::map<int, Shown> _items;
    std::map<int, CellMark> _marks;
    PlayerItems* _table = nullptr;  // whose `_place` it follows
    ItemPlace _place = ItemPlace::bag;

    std::optional<Press> _press;
    std::optional<CarriedItem> _in_hand;  // of the table, as last drawn
    bool _shown = false;                  // in the last frame
    int _hovered = -1;
    int _dragged = -1;
    Ref<Control> _ghost;  // under the pointer, while it is dragged
};
