// What may be in a chest: the server is asked when the player examines one, and tells it once.
#include "src/Client/made_windows.h"
#include "src/Network/network_manager.h"
#include "src/Packets/subjects.h"
#include "src/Services/items.h"
#include "src/UI/Workshops/chest_drop_ui.h"

void ChestDropUI::wire(GameClient& gc) {
    apri_scrigni.connect(this, [&gc](ItemCell cell, int vnum, int count) {
        if (gc.items.vnum_at(cell) != vnum) return;  // they have gone meanwhile
        const auto [window, number] = wire_place(cell);
        gc.network_manager.send_chat(fill_text("/chest_drop %d %d %d", window, number, count));
    });
}

namespace {

struct Drop : Packet<8> {
    u32 vnum = at(0);
    u32 count = at(4);
};
struct ChestDrops : Packet<13> {
    static constexpr u32 MOST = 1000;  // each becomes a cell with a picture
    u32 chest = at(5);
    u32 count = at(9);
    std::vector<Drop> drops = pieces<Drop>(13, std::min(count, MOST));
};
void _handle_chest_drops(GameClient& gc, const ChestDrops& p) {
    Logger::item("GC_CHESTDROP scrigno %d: %d oggetti", p.chest, p.drops.size());
    if (p.drops.empty()) return;
    std::vector<ChestDropEntry>& known = gc.drop_scrigni[p.chest];
    known.clear();
    for (const Drop& drop : p.drops) known.push_back({drop.vnum, drop.count});
    window(gc, gc.chest_ui).apri(int(p.chest), known);
}

const PacketSubject CHESTS = {{GC_CHESTDROP, _handle_chest_drops}};

}  // namespace
