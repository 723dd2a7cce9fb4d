/*
 * Shows a merchant's goods in a grid of cells and turns what the player does into signals; the
 * trade itself is done by whoever hears them. open_shop and update_item fill _shop_items and the
 * grid together, so that the price in the text belongs to the thing in the cell. A press goes
 * through choose into _selected_slot, and _on_buy sends that number. Things from the bag take
 * another way, through use_from_bag or receive, and leave as item_offered.
 */
#include "src/UI/Trade/shop_ui.h"

#include "engine/core/find.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color CHOSEN = {1.6f, 1.5f, 0.6f};

}  // namespace

std::string Goods::price_text() const {
    // Without a buy_vnum the price is money alone, even when it is 0. With one, money is named
    // only if some is asked for as well.
    if (buy_vnum == 0) return vazo(price);
    const std::string things = fill_text("%s x%d", item_name(buy_vnum), buy_count);
    return price > 0 ? vazo(price) + " + " + things : things;
}

ShopUI::ShopUI() : DraggableWindow({.name = "ShopUI", .place = centred, .visible = false}) {
    auto& frame = add(board{.title = interfaccia("SHOP_TITLE"), .close = {this, &ShopUI::hide_window}}(column{.gap = 8}(
        _cells =
            item_grid{
                .columns = COLS,
                .rows = SHOP_SLOTS / COLS,
                .pressed = {this, &ShopUI::choose},
                .received = {this, &ShopUI::receive},
            },
        _info = rich_text{.min_size = {0, 38}, .font_size = 13, .align = Align::centre},
        row{.gap = 8}(
            button{.share = 1, .text = interfaccia("SHOP_BUY"), .pressed = {this, &ShopUI::_on_buy}},
            _sell =
                button{
                    .share = 1,
                    .text = interfaccia("SHOP_SELL"),
                    .toggled = {this, [this](bool on) { vendita_attivata.emit(on); }},
                }
        )
    )));
    frame.close_button->tooltip = interfaccia("PRIVATE_SHOP_CLOSE_BUTTON");
}

// ---- What the server tells ----

void ShopUI::open_shop(const std::map<int, Goods>& goods) {
    for (int cell = 0; cell < SHOP_SLOTS; ++cell) update_item(cell, value_in(goods, cell));
    // update_item skips cells whose goods are the same as last time, so a choice could outlive the
    // loop; it is dropped here in any case.
    choose(-1);
    show_window();
}

void ShopUI::update_item(int cell, const Goods& goods) {
    // Equal goods return early, so a repeated message doesn't take the player's choice away.
    if (cell < 0 || cell >= SHOP_SLOTS || _shop_items[size_t(cell)] == goods) return;
    _shop_items[size_t(cell)] = goods;
    ItemRecord shown = goods.item;
    shown.note = goods.price_text();
    _cells->show(cell, shown.vnum > 0 ? &shown : nullptr);
    // item_bought carries the cell but no price, so a choice must not survive a change of its
    // goods.
    if (cell == _selected_slot) choose(-1);
}

// The server ends it too, and hears of it once either way.
void ShopUI::hide_window() {
    if (!visible) return;
    choose(-1);
    // modalita_vendita reads this button, so the next shop begins with selling off.
    _sell->down = false;
    DraggableWindow::hide_window();
    shop_closed.emit();
}

// ---- What the player does ----

void ShopUI::choose(int cell) {
    // This has to come before the new number is stored, for only _selected_slot knows which cell
    // was tinted.
    _cells->mark(_selected_slot);
    _selected_slot = cell;
    const ItemRecord* item = _cells->at(cell);
    _info->runs = {};
    if (!item) return;
    _cells->mark(cell, {.tint = CHOSEN});
    const std::string price = _shop_items[size_t(cell)].price_text();
    _info->runs = {
        {.text = item_name(*item) + "\n", .bold = true, .color = GOLD},
        {.text = translated("SHOP_PRICE_QTY", price, item->count)},
    };
}

void ShopUI::_on_buy() {
    if (_selected_slot >= 0) item_bought.emit(_selected_slot);
}

bool ShopUI::use_from_bag(int cell) {
    // Outside the selling mode the click is declined with false, except on a touch screen, where
    // it offers the item without that mode. A count of 0 is offered as 1.
    if (!modalita_vendita() && !is_touch_ui()) return false;
    if (const ItemRecord* item = _items->at({ItemPlace::bag, cell}))
        item_offered.emit({{ItemPlace::bag, cell}, std::max(1, item->count)});
    return true;
}

void ShopUI::receive(int, const CarriedItem& item) {
    if (item.from.place == ItemPlace::bag) item_offered.emit(item);
}
