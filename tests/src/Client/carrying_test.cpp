// Whatever the player does with his things, however fast, he and the server agree on where they are, and none is lost
// or doubled.
#include <random>

#include "src/Client/Play/targeting.h"
#include "src/Network/network_manager.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Storage/inventario_speciale_ui.h"
#include "src/UI/Storage/safebox_ui.h"
#include "tests/kit/client_test.h"

namespace {

using practice::Bag;
using practice::Window;

// Random moves, drops, pick-ups, uses and workshop requests go out in bursts without waiting for
// answers, and after a burst two tables of the same shape are compared: one read from the client's
// item store, the other from the practice player's bags. Both are keyed by cell and hold number,
// count and sockets. A comparison means something only after settle() has returned, as answers may
// still be on their way before that. The second test also sums up things by number, in the bags
// and on the ground, and expects the sum it began with.
struct Lies {
    int vnum = 0;
    int count = 0;
    std::vector<u32> sockets = {};
    friend bool operator==(const Lies&, const Lies&) = default;
};
using Table = std::map<ItemCell, Lies>;

// Nothing when both tell the same.
std::string differences(const Table& client, const Table& server) {
    // Both tables are walked, so a thing missing on one side is found from the other. A cell with
    // 10 on the client and 9 on the server gives two entries, one for each side. Sockets count in
    // the comparison but are not printed.
    std::string found;
    for (const Table* table : {&client, &server})
        for (const auto& [cell, item] : *table) {
            const Table& other = table == &client ? server : client;
            if (const auto there = other.find(cell); there != other.end() && there->second == item) continue;
            const char* who = table == &client ? "client" : "server";
            found += fill_text("%s %d:%d %dx%d; ", who, int(cell.place), cell.number, item.vnum, item.count);
        }
    return found;
}

// Worn things have no line here, because the server keeps them in the bag's window; both tables
// treat them apart. It also means that any_cell() does not aim at them.
constexpr std::pair<ItemPlace, Window> PLACES[] = {
    {ItemPlace::bag, Window::bag},
    {ItemPlace::storage, Window::storage},
    {ItemPlace::dragon_souls, Window::dragon_souls},
    {ItemPlace::materials, Window::materials},
    {ItemPlace::stones, Window::stones},
    {ItemPlace::costumes, Window::costumes},
    {ItemPlace::mall, Window::mall},
};

class CarryingTest : public ClientTest {
protected:
    CarryingTest() {
        enter_game();
        for (const auto& [vnum, count] :
             std::map<u32, u32>{{401, 150}, {40, 1}, {100, 1}, {320, 1}, {501, 90}, {512, 7}, {85001, 1}})
            arvid().take({&service->world.items.at(vnum), count});
        open_all();
        settle();
    }

    void open_all() {
        gc.network_manager.send_chat("/safebox_password 731956");
        gc.network_manager.send_chat("/mall_password 731956");
        until([&] { return is_shown(gc.safebox_ui) && is_shown(gc.special_inventory_ui); });
    }

    // What was asked before this is answered once the slot says so.
    void settle() {
        constexpr int SLOT = 35, EMOTION = 3;
        // The value is a new number on each call, so an answer to an earlier call can't end this
        // wait.
        gc.network_manager.send_quickslot_add(SLOT, EMOTION, ++_settled);
        until([&] { return gc._quickslot_data[SLOT].value == _settled; });
    }

    Table client_table() const {
        Table table;
        const auto add = [&](ItemPlace place) {
            for (const ItemCell cell : gc.items.filled(place)) {
                const ItemRecord& item = *gc.items.at(cell);
                table[cell] = {item.vnum, item.count, {item.sockets.begin(), item.sockets.begin() + 3}};
            }
        };
        add(ItemPlace::worn);
        for (const auto& [place, window] : PLACES) add(place);
        return table;
    }
    Table server_table() {
        Table table;
        for (const auto& [place, window] : PLACES)
            for (const auto& [number, item] : arvid().bag(window)->items()) {
                // Worn things lie behind the bag's last cell: number Bag::CELLS + 4 in the bag's
                // window becomes worn cell 4, which is how the client names it.
                const bool worn = place == ItemPlace::bag && number >= Bag::CELLS;
                const ItemCell cell = worn ? ItemCell{ItemPlace::worn, number - Bag::CELLS} : ItemCell{place, number};
                table[cell] = {int(item.kind->vnum), int(item.count), {item.sockets.begin(), item.sockets.end()}};
            }
        return table;
    }
    // By number, wherever they are; stones in sockets count as well.
    std::map<int, int> all_there_is() {
        // Setting a stone takes one from the bag and writes its number into a socket, so counting
        // both places keeps the sum. Values up to GOLD_SOCKET are no stones and are passed over.
        std::map<int, int> sum;
        const auto add = [&sum](int vnum, int count, const auto& sockets) {
            sum[vnum] += count;
            for (const u32 socket : sockets)
                if (socket > practice::GOLD_SOCKET) ++sum[int(socket)];
        };
        for (const auto& [cell, item] : server_table()) add(item.vnum, item.count, item.sockets);
        for (const auto& [vid, lying] : arvid().map.ground())
            if (lying.item.kind) add(int(lying.item.kind->vnum), int(lying.item.count), lying.item.sockets);
        return sum;
    }

    int draw(int below) { return std::uniform_int_distribution(0, below - 1)(_chance); }
    ItemCell any_item() {
        // The choice is made from what the client believes, which the server may have changed
        // already. The table must not be empty, as draw(0) would have no valid range.
        const Table table = client_table();
        return std::next(table.begin(), draw(int(table.size())))->first;
    }
    ItemCell any_cell() {
        const ItemPlace place = PLACES[draw(int(std::size(PLACES)))].first;
        return {place, draw(60)};
    }
    void do_something() {
        const ItemCell item = any_item();
        const int count = gc.items.at(item)->count;
        // Of twelve equal chances seven fall to the default, a move to a random cell. The amount 1
        // + draw(count) runs from one to the whole pile as the client knows it.
        switch (draw(12)) {
            case 0: return gc.items.send_wanted.emit(item, draw(2) ? ItemPlace::bag : ItemPlace::storage);
            case 1: return use_something();
            case 2:
                // The packet carries a number without a place, so things lying elsewhere are left
                // out.
                if (item.place == ItemPlace::bag) gc.network_manager.send_item_drop(item.number, 0);
                return;
            case 3: return gc.targets._pickup_nearest_ground_item();
            case 4: return gc.items.move_wanted.emit({item, 1 + draw(count)}, any_item());
            default: return gc.items.move_wanted.emit({item, 1 + draw(count)}, any_cell());
        }
    }
    // Potions would be drunk: also one that has come into the cell before the server hears of it.
    void use_something() {
        if (draw(4)) return;
        settle();
        const ItemCell item = any_item();
        // Whole division puts 400 to 499 together: 401 / 100 is 4 and is left alone, 320 / 100 is
        // 3 and is used.
        if (gc.items.vnum_at(item) / 100 != 4) gc.items.use_wanted.emit(item);
    }

    // The smith's, the herbalist's, the weaver's, or a chest.
    void ask_for_work() {
        NetworkManager& session = gc.network_manager;
        // Just the number is kept, whatever place it came from, so a request may well name an
        // empty bag cell or another thing.
        const int cell = any_item().number;
        switch (draw(7)) {
            case 0: return session.send_refine(cell, 0, 1, draw(2));
            case 1: return session.send_sash(2 + draw(3), draw(2), 1, cell);
            case 2: return session.send_cube(3, u32(draw(3)), 1);
            case 3: return session.send_chat(fill_text("/chest_drop 1 %d %d", cell, 1 + draw(3)));
            case 4: return session.send_dragon_soul_refine(0, {{2, draw(180)}});
            case 5: return do_something();
            default: break;
        }
        const auto& people = arvid().map.merchants();
        const auto& [vid, person] = *std::next(people.begin(), draw(int(people.size())));
        // He is put beside the merchant on the server directly, without walking there.
        arvid().at = person.at;
        session.send_item_give(vid, cell, 1);
        if (draw(2)) session.send_refine(cell, 0, 1, draw(2));
    }

    // The fixed seed repeats the same draws on each run, though what they hit also depends on the
    // answers received by then.
    std::mt19937 _chance{7};
    int _settled = 0;
};

TEST_F(CarryingTest, WorkshopsLeaveBothWithTheSameTable) {
    constexpr int ACTIONS = 2000, AT_ONCE = 20;
    arvid().character.gold = 10'000'000;
    for (const auto& [vnum, count] :
         std::map<u32, u32>{{630, 150}, {505, 99}, {510, 50}, {511, 99}, {502, 50}, {503, 50}, {85002, 1}, {520, 1}})
        arvid().take({&service->world.items.at(vnum), count});
    for (int done = 1; done <= ACTIONS && !HasFailure(); ++done) {
        ask_for_work();
        if (done % AT_ONCE) continue;
        settle();
        ASSERT_EQ(differences(client_table(), server_table()), "") << "after " << done;
    }
}

TEST_F(CarryingTest, NothingIsLostOrDoubled) {
    constexpr int ACTIONS = 10000, AT_ONCE = 100, LINE_BREAKS_EVERY = 4000;
    const std::map<int, int> first = all_there_is();
    for (int done = 1; done <= ACTIONS && !HasFailure(); ++done) {
        do_something();
        if (auto* question = gc.child<Question>()) question->answer(size_t(draw(2)));  // a stone is set, or not
        // This happens at 4000 and 8000, both multiples of AT_ONCE, so the tables are compared
        // right after the return. Waiting first for the end of play keeps the second wait from
        // being met by the old connection.
        if (done % LINE_BREAKS_EVERY == 0) {
            gc.network_manager._socket->close();
            until([&] { return !playing(); });
            until([&] { return playing(); });
            open_all();
        }
        if (done % AT_ONCE) continue;
        settle();
        ASSERT_EQ(differences(client_table(), server_table()), "") << "after " << done;
        ASSERT_EQ(all_there_is(), first) << "after " << done;
    }
}

}  // namespace
