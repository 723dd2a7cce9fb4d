/*
 * Shows the worn items in a small window of their own. The constructor makes an empty board, and
 * follow puts the item panel on it, so it has to be called once before there is anything to see.
 */
#include "src/UI/Character/equipment_ui.h"

#include "src/Chat/testi_gioco.h"
#include "src/UI/Character/worn_items.h"
#include "src/UI/Kit/kalvo2_ui.h"

namespace {

// Column and row of each wear slot.
constexpr std::pair<WearSlot, Vec2> LIES_AT[] = {
    {WearSlot::BODY, {1, 1}},
    {WearSlot::HEAD, {0, 0}},
    {WearSlot::SHOES, {0, 4}},
    {WearSlot::WRIST, {0, 3}},
    {WearSlot::WEAPON, {0, 1}},
    {WearSlot::NECK, {0, 2}},
    {WearSlot::EAR, {2, 2}},
    {WearSlot::UNIQUE1, {2, 3}},
    {WearSlot::UNIQUE2, {2, 4}},
    {WearSlot::ARROW, {2, 0}},
    {WearSlot::SHIELD, {2, 1}},
};

// Rectangles are stored by slot number, not by table row, so the table can be in any order. One
// step is 62 across and 60 down: column 2, row 4 lies at {124, 240}.
std::vector<Rect> places() {
    constexpr float SIDE = 56;
    constexpr Vec2 STEP = {SIDE + 6, SIDE + 4};
    std::vector<Rect> all(std::size(LIES_AT));
    for (const auto& [slot, at] : LIES_AT) all[size_t(slot)] = {at * STEP, Vec2(SIDE)};
    return all;
}

}  // namespace

EquipmentUI::EquipmentUI() : DraggableWindow({.name = "EquipmentUI", .place = top_left({10, 60}), .visible = false}) {
    _board = add(Kalvo2Ui::board{
        .title = interfaccia("INVENTORY_TITLE"),
        .close = {this, &EquipmentUI::hide_window},
    });
}

void EquipmentUI::follow(PlayerItems& items) {
    _board->add(worn_items({.name = "EquipPanel", .places = places()}, items));
}
