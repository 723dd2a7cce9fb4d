// A window that has a use for what the player clicks in his bag, for as long as it is open: a storage keeps it, a
// merchant buys it.
//
//     class SafeboxUI : public DraggableWindow, public UsesBagItems {
//         bool use_from_bag(int cell) override;
//     };
//
// Nobody registers: the bag asks the windows that are open, the topmost first. When none wants the item, the player
// picks it up.
//
// What it has taken, or can't take, it may mark there:
//
//     mark_in_bag({{3, {.tint = OFFERED}}});  // and no longer what it has marked before
#pragma once

#include "src/UI/Kit/item_grid.h"

class UsesBagItems {
public:
    virtual bool use_from_bag(int cell) = 0;  // false: not this one, or not now
    Signal<void(int cell, const CellMark& mark)> marked_in_bag;

protected:
    ~UsesBagItems() = default;

    using BagMarks = std::map<int, CellMark>;  // by cell
    void mark_in_bag(const BagMarks& marks) {
        for (const auto& [cell, earlier] : std::exchange(_marks, marks)) marked_in_bag.emit(cell, {});
        for (const auto& [cell, mark] : marks) marked_in_bag.emit(cell, mark);
    }

private:
    BagMarks _marks;
};
