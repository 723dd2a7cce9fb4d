// What smiths offer to make of an item, and how that went.
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Network/network_manager.h"
#include "src/Packets/materials.h"
#include "src/Packets/subjects.h"
#include "src/UI/Workshops/refine_ui.h"

void RefineUI::wire(GameClient& gc) {
    refine_confirmed.connect(this, [&gc](const RefineRecipe& offer) {
        constexpr auto CONFIRMED = "Refine confirmed: pos=%d type=%d storage=%d index=%d";
        log_line(CONFIRMED, offer.pos, offer.type, offer.special_storage, offer.index);
        gc.network_manager.send_refine(offer.pos, offer.type, offer.special_storage, offer.index);
    });
    refine_cancelled.connect(&gc.network_manager, &ClientPackets::send_refine, 255, 255, 255, 255);
}

namespace {

struct RefineOffer : Packet<27> {
    u8 type = at(1);
    u16 cell = at(2);
    u32 source = at(4);
    u32 result = at(8);
    u32 cost = at(13);
    u32 chance = at(17);
    u8 special_storage = at(21);
    i32 index = at(22);  // these two only of several pages
    u8 part = at(26);
    std::vector<NeededItem> materials = pieces<NeededItem>(27, 5);
};

void add_offer(GameClient& gc, const RefineOffer& p, int index) {
    if (p.source == 0 && p.result == 0) return;
    window(gc, gc.refine_ui)
        .arriving.push_back({
            .type = p.type,
            .pos = p.cell,
            .result_vnum = int(p.result),
            .materials = materials(gc.items, p.materials),
            .cost = p.cost,
            .chance = int(p.chance),
            .special_storage = p.special_storage,
            .index = index,
        });
}

void open(GameClient& gc) {
    if (!gc.refine_ui || gc.refine_ui->arriving.empty()) return;
    Logger::item("Refine OPEN: %d voci (pagine)", gc.refine_ui->arriving.size());
    gc.refine_ui->show_refine(gc.refine_ui->arriving);
}

void _handle_refine_info_single(GameClient& gc, const RefineOffer& p) {
    if (gc.refine_ui) gc.refine_ui->arriving.clear();
    add_offer(gc, p, 0);
    open(gc);
}

// Several pages come one by one, and then the word to show them.
void _handle_refine_info(GameClient& gc, const RefineOffer& p) {
    enum { CLEAR, ADD, OPEN = 3 };
    if (p.part == CLEAR && gc.refine_ui) gc.refine_ui->arriving.clear();
    if (p.part == ADD) add_offer(gc, p, p.index);
    if (p.part == OPEN) open(gc);
}

const PacketSubject REFINING = {
    {95, _handle_refine_info_single},
    {119, _handle_refine_info},
};

void close(GameClient& gc, const ServerCommand::Words&) {
    if (gc.refine_ui) gc.refine_ui->hide_window();
}
const ServerCommand DONE[] = {{"RefineSuceeded", 0, close}, {"RefineFailed", 0, close}};

}  // namespace
