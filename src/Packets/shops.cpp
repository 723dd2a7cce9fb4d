// Merchants: the server opens, changes and closes their shops, and says how each deal went.
#include "src/Chat/testi_gioco.h"
#include "src/Client/bag_beside.h"
#include "src/Client/made_windows.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/Packets/subjects.h"
#include "src/Services/audio_manager.h"
#include "src/Services/items.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/shop_ui.h"

// ---- Selling ----

namespace {

// Without an audio service the call does nothing, so selling works without sound too.
void play(const char* sound, const char* reason) {
    if (auto* audio = service<AudioManager>()) audio->suona_2d(sound, reason);
}

// Runs when the player has agreed, which may be long after the question. By then the cell may be
// empty or hold something else, so it is compared with the copy taken when he was asked, and any
// difference calls the sale off.
void sell(GameClient& gc, const CarriedItem& offered, const ItemRecord& as_asked) {
    const ItemRecord* item = gc.items.at(offered.from);
    if (!item || *item != as_asked)
        return Logger::net("[Commercio] vendita annullata: la cella %d e' cambiata", offered.from.number);
    const auto [window, cell] = wire_place(offered.from);
    // What is sent is the amount offered, which the question named, not whatever the stack holds.
    gc.network_manager.send_shop_sell2(window, cell, u32(offered.count));
    play("sound/ui/money.wav", "vendi_oggetto");
}

// First step of a sale: checks the item and asks. Nothing is sent to the server before sell().
void ask_to_sell(GameClient& gc, const CarriedItem& offered) {
    const ItemRecord* item = gc.items.at(offered.from);
    if (!item) return;
    const ItemTradeEntry terms = item_trade(item->vnum);
    // An item that merchants do not take is turned down here, with a sound and a message, and no
    // question follows.
    if (terms.not_sellable) {
        play("sound/ui/loginfail.wav", "vendita_rifiutata");
        tell(*gc.shop_ui, testo("SHOP_CANNOT_SELL_ITEM"));
        return;
    }
    const std::string name = item_name(*item), paid = vazo(terms.paid_for(offered.count));
    // The amount is named only when it is more than one.
    const std::string question = offered.count > 1 ? formatta("DO_YOU_SELL_ITEM2", name, offered.count, paid)
                                                   : formatta("DO_YOU_SELL_ITEM1", name, paid);
    // The offer and the record are captured by value, since the pointer into gc.items may not hold
    // until the answer. sell() needs the old record to notice a change.
    ask(*gc.shop_ui, question, [&gc, offered, asked = *item] { sell(gc, offered, asked); });
}

}  // namespace

void ShopUI::wire(GameClient& gc) {
    _items = &gc.items;
    item_bought.connect(&gc.network_manager, &ClientPackets::send_shop_buy);
    item_offered.connect(this, [&gc](const CarriedItem& item) { ask_to_sell(gc, item); });
    shop_closed.connect(&gc.network_manager, &ClientPackets::send_shop_end);
    // The signal comes for both states, but the hint is written only when selling is turned on and
    // there is a display to write to.
    vendita_attivata.connect(this, [&gc](bool on) {
        constexpr int COMMAND = 5;  // written in grey
        if (on && gc.game_hud) gc.game_hud->add_chat_message("", testo("SHOP_SELL_INFO"), COMMAND);
    });
}

// ---- What the server tells ----

namespace {

// One item inside a longer packet: its places count from the start of the item, so the same layout
// serves the opening lists and a single update.
struct ShopItem : Packet<123> {
    u32 vnum = at(0);
    u64 price = at(4);
    u32 count = at(12);
    u32 buy_vnum = at(17);
    u32 buy_count = at(21);
    std::vector<u32> sockets = pieces<u32>(25, ITEM_SOCKETS);
    std::vector<ItemBonus> bonuses = bonuses_in(bytes(57, ITEM_BONUSES_SIZE + 7 * 3));  // the last ones at random

    Goods goods() const {
        // A vnum of 0 marks an empty cell. update() hands these empty goods on, which is how a
        // cell is told that nothing lies in it.
        if (vnum == 0) return {};
        // The shown count is at least 1, even if the number sent comes to nothing.
        Goods found = {
            .item = {.vnum = int(vnum), .count = std::max(1, pieces_in_stack(count)), .sockets = sockets, .attrs = bonuses},
            .price = price,
            .buy_vnum = int(buy_vnum),
            .buy_count = buy_count,
        };
        // Bonus places of type 0 are unused and dropped, so the position of a bonus in the list no
        // longer tells its place in the packet.
        std::erase_if(found.item.attrs, [](const ItemBonus& bonus) { return bonus.type == 0; });
        return found;
    }
};

// Shared by both ways of opening a shop. Goods are kept by cell number, so gaps remain: items in
// cells 0 and 3 give the keys 0 and 3.
void open(GameClient& gc, const std::vector<ShopItem>& items) {
    std::map<int, Goods> goods;
    for (size_t cell = 0; cell < items.size(); ++cell)
        if (items[cell].vnum > 0) goods[int(cell)] = items[cell].goods();
    Logger::shop("Shop items parsed: %d", goods.size());
    window(gc, gc.shop_ui).open_shop(goods);
    // This must follow window(), because it dereferences the shop window.
    open_bag_beside(gc, *gc.shop_ui);
}

struct Start : Packet<4> {
    std::vector<ShopItem> items = pieces<ShopItem>(8, ShopUI::SHOP_SLOTS);
};
void start(GameClient& gc, const Start& p) {
    Logger::shop("Shop START (size=%d)", p.length());
    open(gc, p.items);
}

// Only the first tab shows.
struct StartWithTabs : Packet<4> {
    u8 tabs = at(8);
    // With no tabs no items are read, and the shop opens empty. With one or more, the first
    // SHOP_SLOTS items from place 42 are taken.
    std::vector<ShopItem> items = pieces<ShopItem>(42, tabs > 0 ? ShopUI::SHOP_SLOTS : 0);
};
void start_with_tabs(GameClient& gc, const StartWithTabs& p) {
    Logger::shop("Shop START_EX (size=%d)", p.length());
    open(gc, p.items);
}

void end(GameClient& gc, const Packet<4>&) {
    Logger::shop("Shop END");
    // A shop that was never opened needs no window just to be closed.
    if (gc.shop_ui) gc.shop_ui->close_shop();
}

struct Update : Packet<128> {
    u8 cell = at(4);
    ShopItem item = pieces<ShopItem>(5, 1)[0];
};
void update(GameClient& gc, const Update& p) {
    Logger::shop("Shop UPDATE_ITEM pos=%d vnum=%d", p.cell, p.item.vnum);
    if (gc.shop_ui) gc.shop_ui->update_item(p.cell, p.item.goods());
}

void done(GameClient&, const Packet<4>&) { Logger::shop("Shop OK (acquisto/vendita riuscita)"); }

struct Answer : Packet<4> {
    // The same byte by which the table SHOP chooses its handler.
    u8 kind = at(3);
};
// Receives every kind that has no row of its own in SHOP. Those listed here become a message to
// the player, and the rest are only logged.
void refused(GameClient& gc, const Answer& p) {
    static const std::map<u8, std::string_view> REASONS = {
        {5, "NOT_ENOUGH_MONEY"},
        {6, "SOLDOUT"},
        {7, "INVENTORY_FULL"},
        {8, "INVALID_POS"},
        {11, "NOT_ENOUGH_MONEY_EX"},
        {12, "NOT_ENOUGH_COUNT"},
    };
    const auto reason = REASONS.find(p.kind);
    if (reason == REASONS.end()) return Logger::shop("Shop sub=%d (size=%d)", p.kind, p.length());
    Logger::shop("Shop %s", reason->second);
    // The key of the text is put together from the name: kind 7 gives SHOP_INVENTORY_FULL.
    tell(gc, testo(fill_text("SHOP_%s", reason->second)));
}

// GC_SHOP carries several messages in one opcode, so a second table sorts them by the byte at
// place 3 before a layout is applied.
const PacketTable<GameClient> SHOP = {
    {.kind_at = 3, .otherwise = refused},
    {{0, start}, {1, end}, {2, update}, {4, done}, {10, start_with_tabs}},
};

const PacketSubject SHOPS = {{GC_SHOP, SHOP}};

}  // namespace
