// The windows that join sashes, brew by recipes and refine dragon souls.
//
// Known servers open and close the first two. How recipes arrive and what the player's wishes are sent as is settled
// here and in practice/service/answers/workshops.cpp.
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/materials.h"
#include "src/Packets/subjects.h"
#include "src/Services/items.h"
#include "src/UI/Workshops/cube_ui.h"
#include "src/UI/Workshops/dragon_soul_ui.h"
#include "src/UI/Workshops/sash_ui.h"

namespace {

// Both tables below hand packets of a kind they don't list to a handler that reads just this byte.
struct UnknownKind : Packet<2> {
    u8 kind = at(1);
};

}  // namespace

// ---- Sashes ----

void SashUI::wire(GameClient& gc) {
    // The window borrows the player's items and doesn't own them, so gc.items has to outlive it.
    _items = &gc.items;
    enum { ADD = 2, REMOVE = 3, REFINE = 4 };  // as the server's own
    NetworkManager& session = gc.network_manager;
    // The lambdas refer to the network manager itself, not to the local name, and so stay valid
    // after wire() has returned.
    item_placed.connect(this, [&session](int slot, ItemCell from) {
        // The server wants an item's place as a pair of window and cell, so the client's own
        // ItemCell is translated before it is sent.
        const auto [window, cell] = wire_place(from);
        session.send_sash(ADD, slot, window, cell);
    });
    item_taken.connect(this, [&session](int slot) { session.send_sash(REMOVE, slot); });
    confirmed.connect(this, [&session](Page page) { session.send_sash(REFINE, page); });
}

namespace {

void open_sash(GameClient& gc, const Packet<2>&) {
    Logger::net("SASH open");
    // Opening and adding go through window(), which gives a reference to work with; closing and
    // removing do nothing when there is no window.
    SashUI& ui = window(gc, gc.sash_ui);
    ui.clear();  // the server begins anew, too
    ui.show_window();
}
void close_sash(GameClient& gc, const Packet<2>&) {
    Logger::net("SASH close");
    if (gc.sash_ui) gc.sash_ui->hide_window();
}

struct SashAdd : Packet<7> {
    u8 slot = at(2);
    u32 vnum = at(3);
};
void add_to_sash(GameClient& gc, const SashAdd& p) {
    Logger::net("SASH add slot=%d vnum=%d", p.slot, p.vnum);
    // Just the vnum is told here, so the slot's other fields keep their defaults.
    window(gc, gc.sash_ui).set_slot(p.slot, {.vnum = int(p.vnum)});
}

struct SashRemove : Packet<3> {
    u8 slot = at(2);
};
void remove_from_sash(GameClient& gc, const SashRemove& p) {
    Logger::net("SASH remove slot=%d", p.slot);
    if (gc.sash_ui) gc.sash_ui->clear_slot(p.slot);
}

void refined_sash(GameClient&, const Packet<2>&) { Logger::net("SASH refined result"); }
void other_sash(GameClient&, const UnknownKind& p) { Logger::net("SASH sub=%d (non gestito)", p.kind); }

// The opcode leads to this table, and the byte at 1 picks the handler: 2 goes to add_to_sash,
// while a number not listed, such as 9, goes to other_sash.
const PacketTable<GameClient> SASH = {
    {.kind_at = 1, .otherwise = other_sash},
    {{0, open_sash}, {1, close_sash}, {2, add_to_sash}, {3, remove_from_sash}, {4, refined_sash}},
};

}  // namespace

// ---- The cube ----

void CubeUI::wire(GameClient& gc) {
    // Sends the recipe's number and a count of one, so each request asks for a single piece of
    // work.
    craft_requested.connect(this, [&gc](int recipe) {
        constexpr int CRAFT = 3, ONCE = 1;
        gc.network_manager.send_cube(CRAFT, u32(recipe), ONCE);
    });
}

namespace {

void open_cube(GameClient& gc, const Packet<2>&) {
    Logger::net("CUBE open");
    window(gc, gc.cube_ui).show_window();
}
void close_cube(GameClient& gc, const Packet<2>&) {
    Logger::net("CUBE close");
    if (gc.cube_ui) gc.cube_ui->hide_window();
}

struct CubeNews : Packet<12> {
    u8 number = at(2);  // 0: a new list begins
    u32 result = at(3);
    u32 count = at(7);
    u8 chance = at(11);
    std::vector<NeededItem> needed = pieces<NeededItem>(12, 5);
};
// Recipes come one to a packet and are put into the window singly. Number 0 empties the old list
// first, so the server has to send it before the others; if it came later, it would wipe out those
// already put.
void put_recipe(GameClient& gc, const CubeNews& p) {
    Logger::net("CUBE recipe list received (%d bytes)", p.length());
    CubeUI& cube = window(gc, gc.cube_ui);
    if (p.number == 0) cube.set_recipes({});
    // Tested after the clearing above: a packet with number 0 and result 0 thus leaves an empty
    // list, and nothing is added.
    if (p.result == 0) return;
    cube.put_recipe({
        .number = p.number,
        .result_vnum = int(p.result),
        .result_count = pieces_in_stack(p.count),
        .chance = p.chance,
        .materials = materials(p.needed),
    });
}

struct CubeResult : Packet<2> {
    u8 result = at(2);
};
void crafted(GameClient&, const CubeResult& p) { Logger::net("CUBE craft result=%d", p.result); }
void other_cube(GameClient&, const UnknownKind& p) { Logger::net("CUBE sub=%d (non gestito)", p.kind); }

const PacketTable<GameClient> CUBE = {
    {.kind_at = 1, .otherwise = other_cube},
    {{0, open_cube}, {1, close_cube}, {2, put_recipe}, {3, crafted}},
};

}  // namespace

// ---- Dragon souls ----

void DragonSoulUI::wire(GameClient& gc) {
    // These are the values sent: 0 to refine, 1 to activate. They have nothing to do with the
    // numbers of the sash window.
    enum { REFINE, ACTIVATE };
    follow(gc.items);
    // Shared by both wishes: it turns the souls' cells into pairs of window and cell, in the order
    // given, and sends them in one packet. A refinement is a list of one soul, an activation may
    // name several.
    const auto ask = [&gc](int what, const std::vector<int>& souls) {
        std::vector<std::pair<int, int>> cells;
        for (const int soul : souls) {
            const auto [window, cell] = wire_place({ItemPlace::dragon_souls, soul});
            cells.emplace_back(window, cell);
        }
        gc.network_manager.send_dragon_soul_refine(what, cells);
    };
    // ask is copied into both slots, for the local one is gone when wire() returns.
    ds_refine_requested.connect(this, [ask](int soul) { ask(REFINE, {soul}); });
    ds_activate_requested.connect(this, [ask](const std::vector<int>& souls) { ask(ACTIVATE, souls); });
}

namespace {

const WindowId SOULS = {"dragon_souls", Key::u, &Windows::dragon_soul_ui};

struct SoulResult : Packet<2> {
    u8 result = at(1);
};
// The soul itself has come before.
void end_refining(GameClient& gc) {
    if (gc.dragon_soul_ui) gc.dragon_soul_ui->stop_waiting();
}
// Whatever the result is, the waiting ends; the number itself goes no further than the log.
void refined_soul(GameClient& gc, const SoulResult& p) {
    Logger::net("GC_DRAGON_SOUL_REFINE result=%d", p.result);
    end_refining(gc);
}
// A failure told by this command ends the waiting in the same way as the result packet does.
const ServerCommand FAILED = {"RefineFailed", 0, [](GameClient& gc, const ServerCommand::Words&) { end_refining(gc); }};

// Sashes and the cube have one opcode each for many kinds of news, so a whole table stands where
// the dragon souls have a handler.
const PacketSubject WORKSHOPS = {{GC_DRAGON_SOUL_REFINE, refined_soul}, {GC_SASH, SASH}, {GC_CUBE_RENEWAL, CUBE}};

}  // namespace
