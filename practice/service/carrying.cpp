/*
 * Moves items between cells and refuses without having changed anything. carry() first asks
 * whether the target takes such a thing at all, then tries in turn to join it to an equal stack,
 * to lay it into free cells, and to swap two whole stacks. Afterwards it renews the looks of
 * whoever wears something different now.
 */
#include "practice/service/carrying.h"

#include <algorithm>

#include "practice/service/village/companion.h"
#include "practice/service/village/drawing.h"

namespace practice {

namespace {

// What the companion wears, and what one gives him to learn and change by.
bool companion_takes(int cell, const ItemKind& kind) {
    // Cells 0 to 3 each take one sort of clothing, 4 and 5 take nothing, and from 6 on there is
    // room for what can't be worn.
    constexpr std::pair<int, WearSlot> WORN[] = {{0, SHOES}, {1, WEAPON}, {2, BODY}, {3, HEAD}};
    for (const auto& [worn_in, slot] : WORN)
        if (worn_in == cell) return kind.wear == slot;
    return cell >= 6 && !kind.wear;
}

// While its bonuses are drawn, an item stays where it is.
bool is_held(Player& player, Cell cell) {
    return cell.in == Window::switchbot && drawing_of(player).cells[size_t(cell.number)].runs;
}

bool takes(Cell cell, const Item& item) {
    const ItemKind& kind = *item.kind;
    if (cell.in == Window::companion) return companion_takes(cell.number, kind);
    if (cell.in == Window::switchbot)
        return cell.number == BonusDrawing::SCROLLS ? kind.vnum == BonusDrawing::SCROLL : item.bonuses[0].type != 0;
    if (cell.in == Window::bag || cell.in == Window::storage) return true;
    // Dragon souls lie sorted by grade, each grade in a stretch of SOULS_OF_A_GRADE cells; other
    // windows have no such rule.
    const bool of_that_grade = cell.in != Window::dragon_souls || cell.number / SOULS_OF_A_GRADE == kind.refined;
    return kind.kept_in == cell.in && of_that_grade;
}

void join(Player& player, Cell from, Cell to, u32 count) {
    const Item& there = *player.bag(to.in)->at(to.number);
    player.put_item(to.number, there.part(there.count + count), to.in);
    player.remove_item(from.number, count, from.in);
}

// Both must lie in the same bag. The exchange is tried on a copy, so a refusal leaves the real one
// as it was.
bool swap(Player& player, Cell from, Cell to) {
    const Item item = *player.bag(from.in)->at(from.number), other = *player.bag(to.in)->at(to.number);
    Bag tried = *player.bag(to.in);
    tried.remove(from.number, item.count);
    tried.remove(to.number, other.count);
    if (!tried.fits(*item.kind, to.number)) return false;
    // Laid down before the second test, so that the other one can't end up in cells that this one
    // now covers.
    tried.put(to.number, item);
    if (!tried.fits(*other.kind, from.number)) return false;
    if (to.in == Window::bag) player.follow_on_quickslots({{from.number, to.number}, {to.number, from.number}});
    player.put_item(from.number, other, from.in);
    player.put_item(to.number, item, to.in);
    return true;
}

}  // namespace

// There must be an item in the first cell. It is copied, because removing it would leave a
// reference to nothing.
bool carry(Player& player, Cell from, Cell to, u32 count) {
    const Item item = *player.bag(from.in)->at(from.number);
    const Bag& target = *player.bag(to.in);
    // Only when all of it moves within one bag does its old cell count as empty. Thus something 2
    // high can go from cell 0 to 5, which it covers itself.
    const bool same_place = from.in == to.in, whole = count == item.count;
    if (from == to || is_held(player, from) || !takes(to, item)) return false;

    const Item* there = target.at(to.number);
    if (there && is_held(player, to)) return false;
    if (there && there->joins(item) && there->count < item.kind->most) {
        // With 180 there and 200 the most, 20 of 50 join and 30 stay behind.
        join(player, from, to, std::min(count, item.kind->most - there->count));
    } else if (target.fits(*item.kind, to.number, same_place && whole ? from.number : -1)) {
        // Quickslots follow only a whole stack within the bag; after a split the rest is still in
        // the old cell.
        if (whole && same_place && to.in == Window::bag) player.follow_on_quickslots({{from.number, to.number}});
        player.remove_item(from.number, count, from.in);
        player.put_item(to.number, item.part(count), to.in);
    } else if (!there || !whole || !same_place || !swap(player, from, to)) {
        return false;
    }
    const auto is_worn = [](Cell cell) { return cell.in == Window::bag && cell.number >= Bag::CELLS; };
    if (is_worn(from) || is_worn(to)) player.refresh_look();
    // Taking something from the companion changes his looks as much as giving him something, but
    // only if he is out walking.
    if (from.in == Window::companion || to.in == Window::companion)
        if (WalkingCompanion* his = walking_companion(player)) his->dress(player.character);
    return true;
}

}  // namespace practice
