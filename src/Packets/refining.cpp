// What smiths offer to make of an item, and how that went.
#include "src/Client/made_windows.h"
#include "src/Client/server_commands.h"
#include "src/Network/network_manager.h"
#include "src/Packets/materials.h"
#include "src/Packets/subjects.h"
#include "src/Player/item_count.h"
#include "src/UI/Workshops/refine_ui.h"

// Both outcomes of the window go out through send_refine(), so the server gets one kind of answer
// whether the player agrees or not.
void RefineUI::wire(GameClient& gc) {
    refine_confirmed.connect(this, [&gc](const RefineRecipe& offer) {
        constexpr auto CONFIRMED = "Refine confirmed: pos=%d type=%d storage=%d index=%d";
        log_line(CONFIRMED, offer.pos, offer.type, offer.special_storage, offer.index);
        gc.network_manager.send_refine(offer.pos, offer.type, offer.special_storage, offer.index);
    });
    // Cancelling fills all four fields with 255 in place of the offer's position, type, storage
    // and index.
    refine_cancelled.connect(&gc.network_manager, &ClientPackets::send_refine, 255, 255, 255, 255);
}

namespace {

// Both refine opcodes are read with this layout. The handler of the single offer passes 0 as index
// and never looks at part.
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

void add_page(std::vector<RefineRecipe>& pages, const RefineOffer& p, int index) {
    // An offer with neither source nor result is no recipe. Leaving it out keeps the list empty,
    // which open() then recognizes.
    if (p.source == 0 && p.result == 0) return;
    pages.push_back({
        .type = p.type,
        .pos = p.cell,
        .result_vnum = int(p.result),
        .materials = materials(p.materials),
        .cost = p.cost,
        .chance = int(p.chance),
        .special_storage = p.special_storage,
        .index = index,
    });
}

// What the player has is counted now: the same pages may open again later.
void open(GameClient& gc, std::vector<RefineRecipe> pages) {
    // This also covers an OPEN that comes before any page was added.
    if (pages.empty()) return Logger::item("Refine info ignored: empty data");
    for (RefineRecipe& page : pages)
        for (Ingredient& material : page.materials) {
            // Bag and material storage are counted apart, so the window can tell the two amounts
            // from each other.
            material.have = count_of(gc.items, ItemPlace::bag, material.vnum);
            material.have_kept = count_of(gc.items, ItemPlace::materials, material.vnum);
        }
    Logger::item("Refine OPEN: %d voci (pagine)", pages.size());
    // The list is this function's own copy, so moving it away leaves the caller's pages as they
    // were.
    window(gc, gc.refine_ui).show_refine(std::move(pages));
}

void _handle_refine_info_single(GameClient& gc, const RefineOffer& p) {
    Logger::item("Refine info received (size=%d)", p.length());
    std::vector<RefineRecipe> page;
    add_page(page, p, 0);
    open(gc, std::move(page));
}

// Several pages come one by one, and then the word to show them.
void _handle_refine_info(GameClient& gc, const RefineOffer& p) {
    // A part that is none of these, such as 2, leaves only the log line. CLEAR, ADD, ADD, OPEN
    // shows two pages.
    enum { CLEAR, ADD, OPEN = 3 };
    Logger::item("Refine info received (size=%d)", p.length());
    // The pages wait in the window object between packets, so it is needed before there is
    // anything to show.
    std::vector<RefineRecipe>& pages = window(gc, gc.refine_ui).arriving;
    if (p.part == CLEAR) pages.clear();
    if (p.part == ADD) {
        add_page(pages, p, p.index);
        const std::string what = fill_text("tipo %d cella %d %d -> %d", p.type, p.cell, p.source, p.result);
        const std::string
            terms = fill_text("costo %d prob %d storage %d index %d", p.cost, p.chance, p.special_storage, p.index);
        Logger::item("Refine voce %d: %s %s", pages.size(), what, terms);
    }
    // The list is copied here and not moved, so a second OPEN without new pages shows the same
    // ones, with the player's items counted afresh.
    if (p.part == OPEN) open(gc, pages);
}

const PacketSubject REFINING = {
    {GC_REFINE_INFORMATION, _handle_refine_info_single},
    {GC_REFINE_INFORMATION_NEW, _handle_refine_info},
};

// Success and failure end alike: the window is hidden if there is one. The command's words are not
// used.
void close(GameClient& gc, const ServerCommand::Words&) {
    if (gc.refine_ui) gc.refine_ui->hide_window();
}
const ServerCommand DONE[] = {{"RefineSuceeded", 0, close}, {"RefineFailed", 0, close}};

}  // namespace
