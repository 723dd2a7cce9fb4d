// Dragon souls: they wake grade by grade, and lend their strength to whoever calls them.
#include <set>

#include "practice/service/answers.h"
#include "practice/service/village/workbench.h"

namespace practice {

namespace answers {

namespace {

// Improves dragon souls and turns them into strength. work_with_souls() gathers the named cells
// that really hold a soul, then hands one to wake() or all to call(), which therefore look into
// them unchecked. wake() moves a soul one grade up or down by exchanging it for the neighbouring
// vnum, and call() adds up the grades.
void wake(Player& player, int cell) {
    constexpr int CHANCE = 60;
    constexpr i64 COST = 500;
    const Item soul = *player.bag(Window::dragon_souls)->at(cell);
    const int grade = soul.kind->refined;
    if (grade + 1 == SOUL_GRADES) return player.hear("^NO_BETTER*^");
    // 500 for grade 0, 1500 for grade 2.
    const Recipe price = {.cost = COST * (grade + 1)};
    if (!can_pay(player, price)) return;
    const bool well = succeeds(CHANCE);
    // A failure at grade 0 costs only the gold, as there is no lower grade.
    if (well || grade > 0) {
        Item other = soul;
        other.kind = &player.map.service.world.items.at(soul.kind->vnum + (well ? 1 : -1));
        // Taken before the old one goes and before paying, so a lack of room costs nothing.
        if (!player.take(other)) return player.hear("^NO_ROOM_THERE*^");
        player.remove_item(cell, 1, Window::dragon_souls);
    }
    pay(player, price);
    tell_result(player, well);
}

void call(Player& player, const std::set<int>& cells) {
    constexpr int AFFECT = 229, TEN_MINUTES = 600;
    int strength = 0;
    // Grades 0 and 3 together give 1 + 4 = 5.
    for (const int cell : cells) strength += 1 + player.bag(Window::dragon_souls)->at(cell)->kind->refined;
    player.strengthen(AFFECT, strength, {.lasts = TEN_MINUTES});
}

struct SoulCell : Packet<3> {
    u8 window = at(0);
    u16 cell = at(1);
};
struct Souls : Packet<47> {
    enum Wish : u8 { WAKE, CALL };
    u8 wish = at(1);
    std::vector<SoulCell> cells = pieces<SoulCell>(2, 6);
};
void work_with_souls(Player& player, const Souls& p) {
    // As a set, a cell named twice counts once, and waking takes the lowest.
    std::set<int> cells;
    for (const SoulCell& one : p.cells)
        if (Window(one.window) == Window::dragon_souls && player.bag(Window::dragon_souls)->at(one.cell))
            cells.insert(one.cell);
    if (cells.empty()) return player.hear("^SOUL_FIRST*^");
    if (p.wish == Souls::WAKE) wake(player, *cells.begin());
    else call(player, cells);
}

const Answers SOULS = {{CG_DRAGON_SOUL_REFINE, work_with_souls}};

}  // namespace

}  // namespace answers

}  // namespace practice
