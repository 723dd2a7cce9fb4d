/*
 * Judges whether a stone fits an item and, if the player agrees, asks the server to set it.
 * set_stone() first takes the verdict of puo_incastonare(): a refusal goes to refuse(), an "OK"
 * leads to a question that shows the sockets before and after. Both go through socket_for(), so
 * the preview fills the very socket that the verdict found. All of it works on copies of the
 * sockets; the player's items don't change here.
 */
#include "src/Client/Play/stone_setting.h"

#include <algorithm>

#include "engine/text/split.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/Services/items.h"
#include "src/UI/Kit/questions.h"

namespace {

enum Socket : u32 { NONE, SILVER, GOLD };  // both are empty; higher numbers are stones

using Sockets = std::vector<u32>;

// A copy, so the caller may write into it. Of five sockets in the record the first three are
// taken, of two both.
Sockets sockets_of(const ItemRecord& item) {
    constexpr size_t FOR_STONES = 3;
    return {item.sockets.begin(), item.sockets.begin() + ptrdiff_t(std::min(item.sockets.size(), FOR_STONES))};
}

// Where it goes; the end: nowhere.
Sockets::iterator socket_for(int stone, Sockets& sockets) {
    const std::string kind = item_kind(stone).subtype;
    const bool golden = kind == "KALVO_GOLD";
    if (!golden && kind != "KALVO_NORMAL") return sockets.end();
    // The first that fits wins. An ordinary stone takes GOLD too, so of {GOLD, SILVER} it gets the
    // golden one; a golden stone passes over SILVER.
    return std::ranges::find_if(sockets, [golden](u32 socket) {
        return socket == GOLD || (socket == SILVER && !golden);
    });
}

// True if the two lists share a part, as "A|B" and "B|C" do. Empty parts don't count, or two items
// without any place would match.
bool worn_alike(const std::string& a, const std::string& b) {
    const auto places = split(b, '|');
    return std::ranges::any_of(split(a, '|'), [&](std::string_view place) {
        return !place.empty() && std::ranges::count(places, place) > 0;
    });
}

// {SILVER, NONE, GOLD} becomes "[ ], [ ]": NONE is left out, and an item without sockets gives
// "-".
std::string to_text(const Sockets& sockets) {
    std::string all;
    for (const u32 socket : sockets)
        if (socket != NONE) all += (all.empty() ? "" : ", ") + (socket <= GOLD ? "[ ]" : item_name(int(socket)));
    return all.empty() ? "-" : all;
}

void refuse(GameClient& gc, const std::string& why, int stone) {
    constexpr struct {
        std::string_view why;
        const char* text;
    } REFUSALS[] = {
        {"NOT_MATCHABLE_ITEM", "REFINE_FAILURE_CAN_NOT_ATTACH0"},
        {"NO_MATCHABLE_SOCKET", "REFINE_FAILURE_NO_SOCKET0"},
        {"NOT_EXIST_GOLD_SOCKET", "REFINE_FAILURE_NO_GOLD_SOCKET0"},
        {"CANT_ATTACH_TO_EQUIPMENT", "REFINE_FAILURE_EQUIP_ITEM"},
    };
    // "CANT" has no row here, so that answer passes without a message.
    for (const auto& [reason, text] : REFUSALS)
        if (reason == why) gc.chat.system_message.emit(formatta(text, item_name(stone)));
}

}  // namespace

bool is_stone(int vnum) { return item_kind(vnum).type == "ITEM_KALVO"; }
bool takes_stones(int vnum) {
    const std::string type = item_kind(vnum).type;
    return type == "ITEM_WEAPON" || type == "ITEM_ARMOR" || type == "ITEM_COSTUME" || type == "ITEM_ROD";
}

std::string puo_incastonare(const PlayerItems& items, int stone, ItemCell cell) {
    if (cell.place == ItemPlace::worn) return "CANT_ATTACH_TO_EQUIPMENT";
    const ItemRecord* item = items.at(cell);
    const ItemProtoEntry stones = item_kind(stone), its = item_kind(item ? item->vnum : 0);
    // An empty cell was looked up as kind 0. The *item below relies on that kind having no type,
    // so that it ends here.
    if (stones.type.empty() || its.type.empty()) return "CANT";
    if (!worn_alike(stones.wear, its.wear)) return "NOT_MATCHABLE_ITEM";
    if (its.type == "ITEM_ROD") return "CANT";
    Sockets sockets = sockets_of(*item);
    if (socket_for(stone, sockets) != sockets.end()) return "OK";
    const bool only_silver = stones.subtype == "KALVO_GOLD" && std::ranges::count(sockets, u32(SILVER)) > 0;
    return only_silver ? "NOT_EXIST_GOLD_SOCKET" : "NO_MATCHABLE_SOCKET";
}

void set_stone(GameClient& gc, ItemCell from, ItemCell to) {
    const int stone = gc.items.vnum_at(from);
    if (const std::string answer = puo_incastonare(gc.items, stone, to); answer != "OK")
        return refuse(gc, answer, stone);
    // Kept by value: when the player answers, the whole record is compared with what lies there
    // then, and if it differs nothing is sent.
    const ItemRecord item = *gc.items.at(to);
    Sockets sockets = sockets_of(item);
    // Written down before the stone goes into the copy. After "OK" socket_for() is sure to find a
    // place, so its result can be dereferenced.
    const std::string before = to_text(sockets);
    *socket_for(stone, sockets) = u32(stone);
    const std::string change = fill_text("%s: %s  ->  %s", item_name(item), before, to_text(sockets));
    const std::string question = interfaccia("ATTACH_KALVO_TITLE") + "\n" + change + "\n" +
                                 interfaccia("ATTACH_KALVO_INFO");
    ask(gc, question, [&gc, from, to, stone, item] {
        const ItemRecord* still = gc.items.at(to);
        if (gc.items.vnum_at(from) != stone || !still || *still != item) return;  // meanwhile it lies elsewhere
        const auto [window, cell] = wire_place(from);
        const auto [to_window, to_cell] = wire_place(to);
        gc.network_manager.send_item_use_to_item(cell, to_cell, window, to_window);
        if (auto* audio = service<AudioManager>())
            audio->suona_2d("sound/ui/kalvostone_insert.wav", "incastona_pietra");
    });
}
