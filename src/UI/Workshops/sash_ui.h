// Two sashes become one, or a sash takes in the strength of another thing: each on a page of its own.
//
//     gc.sash_ui->set_slot(SashUI::FIRST, item);  // of the page that shows
//     gc.sash_ui->clear_slot(SashUI::FIRST);
//
// The player drags or clicks things in his bag, where they stay until the server has made something of them. A click
// here takes them out again.
#pragma once

#include <array>
#include <optional>

#include "src/Player/player_items.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/uses_bag_items.h"

class GameClient;
class ItemGrid;

class SashUI : public DraggableWindow, public UsesBagItems {
public:
    enum Slot { FIRST, SECOND, RESULT };
    enum Page { COMBINE, ABSORB };

    SashUI();
    void wire(GameClient& gc);

    void set_slot(int slot, const ItemRecord& item);  // vnum 0: nothing
    void clear_slot(int slot);
    void clear();  // both pages

    Signal<void(int slot, ItemCell from)> item_placed;
    Signal<void(int slot)> item_taken;
    Signal<void(Page page)> confirmed;

private:
    struct Shown {
        Ref<ItemGrid> cells;
        Ref<Label> info;
        Ref<Button> ok;
        std::array<std::optional<ItemCell>, 2> from = {};  // where in the bag they are
    };
    std::unique_ptr<Column> page(Page number, const std::array<std::string, 3>& captions);
    Shown& shown();
    bool still_lies_there(int slot);
    void choose_page(int number);
    void receive(int slot, const CarriedItem& item);
    bool use_from_bag(int cell) override;
    void press(int slot);

    const PlayerItems* _items = nullptr;
    std::array<Shown, 2> _pages;
    Ref<Kalvo2Ui::Board> _board;
    Ref<Tabs> _tabs;
};
