// A window that has a use for what the player clicks in his bag, for as long as it is open: a storage keeps it, a
// merchant buys it.
//
//     class SafeboxUI : public DraggableWindow, public UsesBagItems {
//         bool use_from_bag(int cell) override;
//     };
//
// Nobody registers: the bag asks the windows that are open, the topmost first. When none wants the item, the player
// picks it up.
#pragma once

class UsesBagItems {
public:
    virtual bool use_from_bag(int cell) = 0;  // false: not this one, or not now

protected:
    ~UsesBagItems() = default;
};
