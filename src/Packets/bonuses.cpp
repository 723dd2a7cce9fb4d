// The bonuses of the player's items: the server draws them anew until they are as he wants them, and adds a sixth and
// a seventh.
#include "engine/net/packet_writer.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/Packets/subjects.h"
#include "src/UI/Workshops/attr67_ui.h"
#include "src/UI/Workshops/switchbot_ui.h"
#include "src/World/Player/player.h"

// ---- Drawing them anew ----

void SwitchbotUI::wire(GameClient& gc) {
    // These values go to the server as they are, 0 to start and 1 to stop, so their order matters.
    enum { START, STOP };
    follow(gc.items, gc.switchbot);
    start_wanted.connect(this, [&gc](int slot) {
        Bytes wanted;
        // The bonuses are strung together way by way, type in one byte and value in two, with no
        // count or separator. The server can tell them apart only by their place, so empty ones
        // must be sent too.
        for (const auto& bonuses : gc.switchbot.cells[size_t(slot)].wanted)
            for (const ItemBonus& bonus : bonuses) append(wanted, packet_of(u8(bonus.type), i16(bonus.value)));
        gc.network_manager.send_switchbot(START, slot, wanted);
    });
    stop_wanted.connect(this, [&gc](int slot) { gc.network_manager.send_switchbot(STOP, slot); });
}

namespace {

const WindowId SWITCHBOT = {"switchbot", Key::f9, &Windows::switchbot_ui};

// TABLE and ITEM count only what comes after the HEAD bytes.
constexpr size_t HEAD = 7, TABLE = 220, ITEM = 86;

// Only the exact length will do: 227 bytes for the table (7 + 220) and 93 for an item (7 + 86). A
// longer packet is dropped just like a shorter one, with a line in the log.
bool has_size(const char* what, size_t length, size_t size) {
    if (length == HEAD + size) return true;
    log_line("[SistemiExtra] GC_SWITCHBOT %s: %d byte invece di %d, ignorato", what, length - HEAD, size);
    return false;
}

// The wanted bonuses end at byte 227 (47 + 180), which is just the length that tell_cells asks for
// before it uses any of these fields.
struct AllCells : Packet<HEAD> {
    std::array<u8, Switchbot::CELLS> runs = at(11);
    std::array<u8, Switchbot::CELLS> done = at(17);
    std::vector<ItemBonus> wanted = bonuses_in(bytes(47, 180));  // cell by cell, and in each way by way
};
void tell_cells(GameClient& gc, const AllCells& p) {
    if (!has_size("UPDATE", p.length(), TABLE)) return;
    // One iterator runs on through all cells and is never set back, so the loops must nest in the
    // order of the packet: cell, way, bonus.
    auto bonus = p.wanted.begin();
    for (size_t number = 0; number < p.runs.size(); ++number) {
        Switchbot::Cell& cell = gc.switchbot.cells[number];
        cell.runs = p.runs[number] != 0;
        cell.done = p.done[number] != 0;
        for (auto& bonuses : cell.wanted)
            for (ItemBonus& wanted : bonuses) wanted = *bonus++;
    }
    // The flags are widened to int so that the log shows them as a list of numbers.
    const auto told = [](const auto& flags) { return Json(std::vector<int>(flags.begin(), flags.end())).to_text(); };
    log_line("[SistemiExtra] GC_SWITCHBOT UPDATE: attivi %s finiti %s", told(p.runs), told(p.done));
    // Told only after the last cell is filled, so that listeners never see half a table.
    gc.switchbot.changed.emit();
}

struct DrawnItem : Packet<HEAD> {
    u8 cell = at(7);
    u32 vnum = at(8);
    u32 count = at(12);
    std::vector<u32> sockets = pieces<u32>(16, ITEM_SOCKETS);
    std::vector<ItemBonus> bonuses = bonuses_in(bytes(48, ITEM_BONUSES_SIZE));
};
void tell_item(GameClient& gc, const DrawnItem& p) {
    if (!has_size("UPDATE_ITEM", p.length(), ITEM)) return;
    std::string shown;
    // Only the first Switchbot::BONUSES go into the log; the item below gets them all.
    for (const auto& [type, value] : std::span(p.bonuses).first(Switchbot::BONUSES))
        shown += fill_text(" %d:%d", type, value);
    log_line("[SistemiExtra] GC_SWITCHBOT UPDATE_ITEM slot %d: count %d bonus%s", p.cell, p.count, shown);
    gc.items.change({ItemPlace::switchbot, p.cell}, [&](ItemRecord& item) {
        // An empty record takes its vnum from the packet. One that has a vnum keeps it, and only
        // its count, sockets and bonuses are replaced.
        if (item.vnum == 0) item.vnum = int(p.vnum);
        item.count = pieces_in_stack(p.count);
        item.sockets = p.sockets;
        item.attrs = p.bonuses;
    });
}

// One entry of the list: a byte and two numbers of four bytes make nine. The offsets count from
// the start of the entry, not of the packet.
struct PossibleBonus : Packet<9> {
    u8 set = at(0);
    i32 type = at(1);
    i32 highest = at(5);
};
struct BonusSets : Packet<HEAD> {
    std::vector<PossibleBonus> bonuses = pieces<PossibleBonus>(HEAD);
};
void tell_sets(GameClient& gc, const BonusSets& p) {
    auto& sets = gc.switchbot.bonus_sets;
    // The packet replaces the whole table, so sets it doesn't name are gone afterwards. If it
    // names a type twice in one set, the later value stays.
    sets.clear();
    for (const PossibleBonus& bonus : p.bonuses) sets[bonus.set][bonus.type] = bonus.highest;
    log_line("[SistemiExtra] GC_SWITCHBOT ATTRIBUTE_INFORMATION: %d set", sets.size());
}

// Byte 5, still within the head, chooses the handler: 0 for the table, 1 for an item, 2 for the
// sets.
const PacketTable<GameClient> DRAWING = {{.kind_at = 5}, {{0, tell_cells}, {1, tell_item}, {2, tell_sets}}};

}  // namespace

// ---- A sixth and a seventh ----

void Attr67UI::wire(GameClient& gc) {
    follow(gc.items);
    // Looked up at each call, since the player's character may be missing; the window then gets no
    // place at all.
    place_of_player = [&gc] {
        const Player* own = gc.player();
        return own ? std::optional(from_above(own->position)) : std::nullopt;
    };
    add_wanted.connect(&gc.network_manager, &ClientPackets::send_67_attr);
    closed.connect(&gc.network_manager, &ClientPackets::send_close_67_attr);
}

namespace {

void open_67_attr(GameClient& gc, const Packet<1>&) {
    log_line("[SistemiExtra] GC_OPEN_67_ATTR: apro la finestra del bonus 6-7");
    window(gc, gc.attr67_ui).open();
}

const PacketSubject BONUSES = {{GC_SWITCHBOT, DRAWING}, {GC_OPEN_67_ATTR, open_67_attr}};

}  // namespace
