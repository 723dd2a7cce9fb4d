// What a player has handed to people who make something of it. Until they have, it stays in his bag, and he may carry
// it away from there.
//
//     Workbench& bench = workbench_of(player);
//     bench.anvil = {cell, bag.at(cell)->kind};
//     if (const Item* sword = bench.anvil.item(player)) ...  // it still lies there
#pragma once

#include <array>

#include "practice/service/service.h"

namespace practice {

struct Handed {
    int cell = -1;
    const ItemKind* kind = nullptr;

    const Item* item(const Player& player) const {
        const Item* there = kind ? player.character.bag.at(cell) : nullptr;
        return there && there->kind == kind ? there : nullptr;
    }
};

struct Workbench : Node {
    const Merchant* owner = nullptr;  // who has his workshop open
    Handed anvil;
    std::array<Handed, 2> sashes;
};
inline Workbench& workbench_of(Player& player) {
    Workbench* known = player.line.child<Workbench>();
    return known ? *known : player.line.add<Workbench>();
}

// Whose workshop he is in; null: he has left it, and hears so.
const Merchant* owner_of(Player& player, const std::string& workshop);

u32 owned(Player& player, u32 vnum, Window in = Window::bag);
// Where he has so many: in his storage for materials, or in his bag.
std::optional<Window> place_with(Player& player, u32 vnum, u32 count);
bool can_pay(Player& player, const Recipe& recipe);  // false: he has heard what is missing
void pay(Player& player, const Recipe& recipe);

bool succeeds(int percent);  // as luck has it
void tell_result(Player& player, bool well);

}  // namespace practice
