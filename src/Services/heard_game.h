// What the sounds ask of the game that is being played. Its controller answers, right below the tree's root.
#pragma once

#include "engine/core/tree.h"
#include "src/Services/item_cell.h"

class Node3D;

class HeardGame {
public:
    virtual Node3D* avatar() const = 0;  // null before there is one

    virtual int item_at(ItemCell cell) const = 0;  // its number; 0: the cell is empty

protected:
    ~HeardGame() = default;
};

// Null before the game has a controller.
inline const HeardGame* heard_game() { return tree().root().child<HeardGame>(); }
