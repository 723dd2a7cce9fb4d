// What an account keeps in its storage and has bought in the mall. Each opens when the player gives the code, and then
// closes again when he leaves it.
#include "engine/text/split.h"
#include "practice/service/answers.h"
#include "practice/service/carrying.h"
#include "practice/service/service.h"

namespace practice {

namespace answers {

namespace {

// Its own bags always are.
bool is_open(Player& player, Window place) {
    // Only these two need a code; for any other window there is nothing to open.
    const bool locked = place == Window::storage || place == Window::mall;
    if (!locked || player.open_storages.contains(place)) return true;
    player.line.mistake("reaches into a storage that isn't open");
    return false;
}

// Both ends are tested, since either may be a storage.
void carry_all(Player& player, Cell from, Cell to) {
    if (!is_open(player, from.in) || !is_open(player, to.in)) return;
    // The window may be a bare number out of a packet, so there may be no bag for it, at either
    // end.
    const Bag* bag = player.bag(from.in);
    const Item* item = bag ? bag->at(from.number) : nullptr;
    if (!item || !player.bag(to.in))
        return player.line.mistake("stores or fetches cell %d of window %d, which is empty", from.number, int(from.in));
    // The count of the whole stack goes along, so nothing is split here.
    if (!carry(player, from, to, item->count)) player.hear("^NO_ROOM_THERE*^");
}

// ---- Between the bag and the storage, whole stacks only ----

struct Carry : Packet<5> {
    // The cell in the storage or the mall. One layout serves three packets, and the handler
    // decides which end it is.
    u8 kept_at = at(1);
    u8 window = at(2);
    u16 cell = at(3);
};
// From the window that the packet names into the storage; check_out goes the same way backwards.
void check_in(Player& player, const Carry& p) {
    carry_all(player, {Window(p.window), p.cell}, {Window::storage, p.kept_at});
}
void check_out(Player& player, const Carry& p) {
    carry_all(player, {Window::storage, p.kept_at}, {Window(p.window), p.cell});
}
void fetch_bought(Player& player, const Carry& p) {
    carry_all(player, {Window::mall, p.kept_at}, {Window(p.window), p.cell});
}

struct MoveKept : Packet<11> {
    u16 from = at(2);
    u16 to = at(5);
    u32 count = at(7);  // 0: all of them
};
void move_kept(Player& player, const MoveKept& p) {
    if (!is_open(player, Window::storage)) return;
    const Item* item = player.bag(Window::storage)->at(p.from);
    // More than lies there is refused and not cut down to what there is.
    if (!item || p.count > item->count)
        return player.line.mistake("moves %d of cell %d of its storage", p.count, p.from);
    // Of a stack of 20, a count of 5 moves 5 and leaves 15, while 0 moves the 20.
    const u32 count = p.count ? p.count : item->count;
    if (!carry(player, {Window::storage, p.from}, {Window::storage, p.to}, count)) player.hear("^NO_ROOM_THERE*^");
}

// ---- Opening them ----

void open(Player& player, Window place, int rows, const std::string& code) {
    // A wrong code changes nothing: a storage that is already open stays so.
    if (code != player.line.account->storage_code) return player.line.send(packet_of(GC_SAFEBOX_WRONG_PASSWORD));
    // From now on is_open lets him reach into it, until the close command takes it out again.
    player.open_storages.insert(place);
    // The client first hears that the window is open and how many rows it has, and then what lies
    // in it, cell by cell.
    player.line.send(packet_of(place == Window::mall ? GC_MALL_OPEN : GC_SAFEBOX_SIZE, u8(rows)));
    for (const auto& [cell, item] : player.bag(place)->items()) player.line.send(say::cell(cell, &item, place));
}
void open_storage(Player& player, const std::string& code) {
    open(player, Window::storage, Account::STORAGE_ROWS, code);
}
void open_mall(Player& player, const std::string& code) { open(player, Window::mall, Account::MALL_ROWS, code); }

// Takes "old new", parted at the first space. A second space stays in the new code and makes it
// unfit, as do an empty one and more than six bytes.
void change_code(Player& player, const std::string& codes) {
    constexpr size_t LONGEST = 6;
    const auto [old, wanted] = halves(codes);
    // A reference, so that the assignment below changes the account itself.
    std::string& code = player.line.account->storage_code;
    const bool sound = !wanted.empty() && wanted.size() <= LONGEST && wanted.find(' ') == wanted.npos;
    // The old code is judged first: whoever doesn't know it isn't told whether the new one would
    // do.
    if (code != old) return player.line.send(packet_of(GC_SAFEBOX_WRONG_PASSWORD));
    if (!sound) return player.hear("^CODE_UNFIT*^");
    code = wanted;
    player.hear("^CODE_CHANGED*^");
}

// The window is a template parameter so that each one gives a plain function that fits the table
// of commands. Closing what isn't open does nothing.
template <Window place> void close(Player& player, const std::string&) { player.open_storages.erase(place); }

// Opens nothing yet: it has the client ask for the code, which then comes with "/mall_password".
void ask_for_mall_code(Player& player, const std::string&) { player.tell_client("ShowMeMallPassword"); }

}  // namespace

const Answers STORAGE = {
    {CG_MALL_CHECKOUT, fetch_bought},
    {CG_SAFEBOX_CHECKIN, check_in},
    {CG_SAFEBOX_CHECKOUT, check_out},
    {CG_SAFEBOX_ITEM_MOVE, move_kept},
};

const Commands STORAGES = {
    {"/safebox_password", open_storage},
    {"/safebox_close", close<Window::storage>},
    {"/safebox_change_password", change_code},
    {"/click_mall", ask_for_mall_code},
    {"/mall_password", open_mall},
    {"/mall_close", close<Window::mall>},
};

}  // namespace answers

}  // namespace practice
