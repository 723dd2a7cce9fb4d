// What the sounds ask of the game that is being played. Its controller answers, right below the tree's root.
#pragma once

#include "engine/core/tree.h"

class Node3D;

class HeardGame {
public:
    virtual Node3D* avatar() const = 0;  // null before there is one

    // Numbers of items, 0 for an empty place.
    virtual int item_in_inventory(int cell) const = 0;
    virtual int item_worn(int wear_slot) const = 0;
    virtual int item_in_storage(int cell) const = 0;

protected:
    ~HeardGame() = default;
};

// Null before the game has a controller.
inline const HeardGame* heard_game() { return tree().root().child<HeardGame>(); }
