// The bag, what is worn, what lies on the ground, and the quickslots.
#include <algorithm>

#include "practice/service/answers.h"
#include "practice/service/carrying.h"
#include "practice/service/service.h"
#include "practice/service/together/exchange.h"
#include "practice/service/village/chests.h"

namespace practice {

namespace answers {

namespace {

// The farthest that pick_up lets him reach; at exactly this distance he still gets it.
constexpr float ARM = 10 * METRE;

// Null: there is none, or it is locked. What is behind a lock has packets of its own, in answers/storage.cpp.
const Bag* open_bag(Player& player, u8 window) {
    // Other window numbers go on to player.bag, so callers have to test what comes back for null
    // before they look into a cell.
    const bool locked = Window(window) == Window::storage || Window(window) == Window::mall;
    return locked ? nullptr : player.bag(Window(window));
}

// What he can use of that cell: null when nothing is in it, which is a mistake, or when he offers it to somebody.
const Item* item_at(Player& player, u8 window, int cell) {
    const Bag* bag = open_bag(player, window);
    const Item* item = bag ? bag->at(cell) : nullptr;
    if (!item) player.line.mistake("names cell %d of window %d, which is empty", cell, window);
    // Cells of other windows are not compared with the exchange. Nearly every handler here fetches
    // its item through this function, so what is on offer can't be used, moved or dropped
    // meanwhile.
    const bool is_offered = player.exchange && Window(window) == Window::bag && player.exchange->is_offered(player, cell);
    if (is_offered) player.hear("^IS_OFFERED*^");
    return is_offered ? nullptr : item;
}

// ---- Moving ----

struct MoveItem : Packet<11> {
    u8 from_window = at(1);
    u16 from = at(2);
    u8 to_window = at(4);
    u16 to = at(5);
    u32 count = at(7);  // 0: all of them
};
void move_item(Player& player, const MoveItem& p) {
    const Item* item = item_at(player, p.from_window, p.from);
    if (!item) return;
    // Of a pile of 5, a count of 6 is refused, while 0 passes and becomes 5 below. Whether the
    // target cell can take it is left to carry.
    if (!open_bag(player, p.to_window) || p.count > item->count)
        return player.line.mistake("moves %d of %d to window %d", p.count, item->count, p.to_window);
    const Cell from = {Window(p.from_window), p.from}, to = {Window(p.to_window), p.to};
    // Putting a thing back where it was is no mistake: the comparison comes first, so carry is not
    // called and nothing is said.
    if (from != to && !carry(player, from, to, p.count ? p.count : item->count)) player.hear("^NO_ROOM_THERE*^");
}

// ---- Using ----

void take_off(Player& player, int cell) {
    // The cell must hold something; both callers have looked. The copy stays good while carry
    // changes the bag.
    const Item item = *player.character.bag.at(cell);
    const auto free = player.character.bag.place_for(item);
    if (free) carry(player, {Window::bag, cell}, {Window::bag, *free}, item.count);
    else player.hear("^NO_ROOM_THERE*^");
}

// From where others use it.
void take_back(Player& player, Cell cell) {
    // Both the window and the cell must be known to exist, as use_item has made sure through
    // item_at.
    const Item item = *player.bag(cell.in)->at(cell.number);
    const auto free = player.character.bag.place_for(item);
    if (!free || !carry(player, cell, {Window::bag, *free}, item.count)) player.hear("^NO_ROOM_THERE*^");
}

// Needs a kind that can be worn, since its wear is read untested. The new item still lies in its
// own cell while the old one is taken off, so the old one needs another free place.
void put_on(Player& player, Cell cell) {
    const int worn = Bag::worn(*player.bag(cell.in)->at(cell.number)->kind->wear);
    if (player.character.bag.at(worn)) take_off(player, worn);
    // Looks again instead of trusting take_off: without room the old item is still worn, he has
    // been told so, and the new one stays where it is.
    if (!player.character.bag.at(worn)) carry(player, cell, {Window::bag, worn}, 1);
}

struct UseItem : Packet<4> {
    u8 window = at(1);
    u16 cell = at(2);
};
// The first case that fits decides, so their order matters. What is left at the end is a drink, or
// something that has no use and is passed over silently.
void use_item(Player& player, const UseItem& p) {
    const Item* item = item_at(player, p.window, p.cell);
    if (!item || player.dead()) return;
    const ItemKind& kind = *item->kind;
    const Window in = Window(p.window);
    // Cells from CELLS on are the worn ones. This has to come before the test for wear, or a worn
    // item would be put on once more instead of taken off.
    if (in == Window::bag && p.cell >= Bag::CELLS) return take_off(player, p.cell);
    if (in == Window::switchbot || in == Window::companion) return take_back(player, {in, p.cell});
    if (kind.wear) return put_on(player, {in, p.cell});
    // Using a mount while riding gets him down, whichever mount it is: ride(0) ends the ride.
    if (kind.costume == "mount") return player.ride(player.mount ? 0 : kind.looks);
    // open_chests gets a cell but no window, so chests open only from the bag.
    if (!kind.holds.empty() && in == Window::bag) return open_chests(player, p.cell, 1);
    // What goes over the top is lost: with 950 of 1000 health, a drink of 200 leaves him at 1000.
    const int hp = std::min(player.hp + kind.hp, player.most_hp);
    const int sp = std::min(player.character.sp + kind.sp, player.character.most_sp());
    if (kind.hp == 0 && kind.sp == 0) return;
    // Refused only when neither value would rise, so that no drink is wasted. One that gives both
    // is still drunk when just one of them is full.
    if (hp == player.hp && sp == player.character.sp) return player.hear("^NOT_THIRSTY*^");
    player.hp = hp;
    player.character.sp = sp;
    player.map.tell_all(say::sparkles(player.vid, kind.hp ? say::DRINKS_HEALTH : say::DRINKS_MAGIC));
    player.remove_item(p.cell, 1, in);
    player.refresh_points();
}

// ---- Setting stones ----

// The first socket that a stone goes into; one for golden sockets needs such a one.
u32* socket_for(const ItemKind& stone, Sockets& sockets) {
    // A plain stone takes a golden socket if that comes first: with gold before silver it goes
    // into the gold one. A filled socket holds the vnum of its stone and is passed over.
    const auto suits = [&](u32 socket) { return socket == GOLD_SOCKET || (socket == SILVER_SOCKET && !stone.golden); };
    const auto socket = std::ranges::find_if(sockets, suits);
    // Points into the caller's own sockets, so writing through it sets the stone there.
    return socket == sockets.end() ? nullptr : &*socket;
}

struct UseOnItem : Packet<7> {
    u8 window = at(1);
    u16 cell = at(2);
    u8 to_window = at(4);
    u16 to = at(5);
};
void use_on_item(Player& player, const UseOnItem& p) {
    const Item* used = item_at(player, p.window, p.cell);
    // The second cell is looked up only if the first held something, so one packet doesn't report
    // two empty cells.
    const Item* there = used ? item_at(player, p.to_window, p.to) : nullptr;
    if (!there) return;
    // The item in the bag is const, so a copy gets the stone and is put in its place at the end.
    // The socket found below belongs to this copy.
    Item better = *there;
    u32* socket = used->kind->kept_in == Window::stones ? socket_for(*used->kind, better.sockets) : nullptr;
    // Only things from the stones window get a socket at all, and worn items take no stones: they
    // have to be taken off first.
    if (!socket || p.to >= Bag::CELLS)
        return player.line.mistake("sets %d into %d, where it doesn't fit", used->kind->vnum, there->kind->vnum);
    *socket = used->kind->vnum;
    // One stone is used up, even from a pile. Its vnum has been copied into the socket before its
    // cell changes.
    player.remove_item(p.cell, 1, Window(p.window));
    player.put_item(p.to, better, Window(p.to_window));
}

// ---- The ground ----

struct Drop : Packet<8> {
    u8 window = at(1);
    u16 cell = at(2);
    u32 gold = at(4);
};
void drop(Player& player, const Drop& p) {
    // An amount of gold decides what is dropped: window and cell are then ignored.
    if (p.gold > 0) {
        if (p.gold > player.character.gold) return player.line.mistake("drops money that it hasn't got");
        player.character.gold -= p.gold;
        // Money lies there with an empty item, which pick_up recognizes by its missing kind.
        player.map.drop(player.at, {}, p.gold);
        return player.refresh_points();
    }
    const Item* item = item_at(player, p.window, p.cell);
    if (!item) return;
    // Laid down before it is removed, while the pointer still leads to the full pile. There is no
    // count in the packet, so the whole pile goes.
    player.map.drop(player.at, *item);
    player.remove_item(p.cell, item->count, Window(p.window));
    // Something worn was dropped, so he looks different now.
    if (p.cell >= Bag::CELLS) player.refresh_look();
}

struct PickUp : Packet<5> {
    u32 vid = at(1);
};
void pick_up(Player& player, const PickUp& p) {
    const GroundItem* found = player.map.ground_item(p.vid);
    if (!found) return;  // somebody was faster
    if (glm::distance(found->at, player.at) > ARM) return player.hear("^TOO_FAR_AWAY*^");
    // Money has no kind and needs no room in the bag. If the bag is full, this returns before
    // anything changes and the item stays on the ground.
    if (found->item.kind && !player.take(found->item)) return player.hear("^BAG_FULL*^");
    player.character.gold += found->gold;
    // Comes after the last use of found, which belongs to the map.
    player.map.take_away(p.vid);
    player.refresh_points();
}

// ---- Quickslots ----

Quickslot* quickslot(Player& player, u8 position) {
    auto& slots = player.character.quickslots;
    if (position < slots.size()) return &slots[position];
    player.line.mistake("names quickslot %d", position);
    return nullptr;
}

// Serves adding and removing alike: removing fills the slot with an empty Quickslot. The client is
// sent the result only once the slot is set.
void fill_quickslot(Player& player, u8 position, const Quickslot& content) {
    Quickslot* slot = quickslot(player, position);
    if (!slot) return;
    *slot = content;
    player.line.send(say::quickslot(position, content));
}

struct AddQuickslot : Packet<5> {
    u8 position = at(1);
    u8 type = at(2);
    u16 value = at(3);
};
void add_quickslot(Player& player, const AddQuickslot& p) { fill_quickslot(player, p.position, {p.type, p.value}); }

struct RemoveQuickslot : Packet<2> {
    u8 position = at(1);
};
void remove_quickslot(Player& player, const RemoveQuickslot& p) { fill_quickslot(player, p.position, {}); }

struct SwapQuickslots : Packet<3> {
    u8 a = at(1);
    u8 b = at(2);
};
void swap_quickslots(Player& player, const SwapQuickslots& p) {
    // Both positions are looked up before either is tested, so two bad ones are reported as two
    // mistakes.
    Quickslot* a = quickslot(player, p.a);
    Quickslot* b = quickslot(player, p.b);
    if (!a || !b) return;
    std::swap(*a, *b);
    // Only the positions are sent; the client has to swap the contents itself.
    player.line.send(packet_of(GC_QUICKSLOT_SWAP, p.a, p.b));
}

}  // namespace

const Answers ITEMS = {
    {CG_ITEM_USE, use_item},
    {CG_ITEM_MOVE, move_item},
    {CG_ITEM_PICKUP, pick_up},
    {CG_QUICKSLOT_ADD, add_quickslot},
    {CG_QUICKSLOT_DEL, remove_quickslot},
    {CG_QUICKSLOT_SWAP, swap_quickslots},
    {CG_ITEM_USE_TO_ITEM, use_on_item},
    {CG_ITEM_DROP, drop},
};

}  // namespace answers

}  // namespace practice
