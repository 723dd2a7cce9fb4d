// Trades as he is asked to: he lays down something of his own when a trade begins, more of it or money at a whisper,
// and agrees once his partner does.
#include <set>

#include "engine/text/numbers.h"
#include "practice/service/bag.h"
#include "practice/service/neighbours/neighbour.h"
#include "src/Packets/item_fields.h"

namespace practice {

namespace {

enum Order { LAY_DOWN = 1, TAKE_BACK, GOLD, ACCEPT, CANCEL };

struct Belongings {
    std::set<int> cells;           // of his bag, with something in them
    std::map<int, int> laid_down;  // by position, from these cells
    bool trades = false;
};
Belongings& belongings(Neighbour& me) { return me.notes.get_or_add<Belongings>(); }

// ---- What he is asked for ----

void lay_down_next(Neighbour& me) {
    Belongings& mine = belongings(me);
    const auto is_free = [&](int cell) {
        return std::ranges::none_of(mine.laid_down, [cell](const auto& laid) { return laid.second == cell; });
    };
    const auto next = std::ranges::find_if(mine.cells, is_free);
    if (next == mine.cells.end()) return;
    int position = 0;
    while (mine.laid_down.contains(position)) position = position == 5 ? 12 : position + 1;  // tall ones have room
    mine.laid_down[position] = *next;
    me.send_exchange(LAY_DOWN, 0, position, int(Window::bag), *next);
}

void offer(Neighbour& me, const std::string& what) {
    if (!belongings(me).trades) return me.answer("Trade with me first: click me.");
    if (const auto gold = read_number<i64>(what)) me.send_exchange(GOLD, *gold);
    else lay_down_next(me);
}

void change_my_mind(Neighbour& me, const std::string&) {
    Belongings& mine = belongings(me);
    if (mine.laid_down.empty()) return offer(me, "");
    const auto [position, cell] = *mine.laid_down.rbegin();
    me.send_exchange(TAKE_BACK, 0, position);
    lay_down_next(me);
    mine.laid_down.erase(position);
}

void leave(Neighbour& me, const std::string&) { me.send_exchange(CANCEL); }

const Wishes TRADE_WISHES = {{"offer", offer}, {"swap", change_my_mind}, {"leave-trade", leave}};

// ---- What he does by himself ----

void look_into_bag(Neighbour& me, const ItemSet& p) {
    if (Window(p.window) != Window::bag || p.cell >= Bag::CELLS) return;
    if (p.vnum) belongings(me).cells.insert(p.cell);
    else belongings(me).cells.erase(p.cell);
}

void trade(Neighbour& me, const Exchange& p) {
    Belongings& own = belongings(me);
    if (p.kind == Exchange::START || p.kind == Exchange::END) own.laid_down.clear();
    if (p.kind == Exchange::START) {
        own.trades = true;
        me.soon([&me] { lay_down_next(me); });
    }
    if (p.kind == Exchange::END) own.trades = false;
    if (p.kind == Exchange::ACCEPT && !p.mine && p.value) me.soon([&me] { me.send_exchange(ACCEPT); });
}

const Manners TRADE = {{GC_ITEM_SET, look_into_bag}, {GC_EXCHANGE, trade}};

}  // namespace

}  // namespace practice
