// The shops of players: what lies in them, how each deal went, and what a search finds in all of them.
#include "engine/net/packet_writer.h"
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/market_fields.h"
#include "src/Packets/own_shop.h"
#include "src/Packets/subjects.h"
#include "src/Services/locale.h"
#include "src/UI/Trade/offline_shop_ui.h"
#include "src/UI/Trade/own_shop_ui.h"
#include "src/UI/Trade/shop_search_ui.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Player/player.h"

namespace {

// Shared by the shop window and the search. The owner's id and the place say what is bought; the
// text in by only marks the log line. Nothing changes here in what is shown: that waits for the
// server's answer.
void buy(GameClient& gc, const char* by, int place, const MarketItemRecord& ware) {
    gc.network_manager.send_offline_shop(MarketOrder::BUY, {}, "", ware.owner_id, place);
    const std::string_view pattern = "[%s] CG_OFFLINE_SHOP BUY owner=%d cella=%d vnum=%d prezzo=%d";
    log_line(pattern, by, ware.owner_id, place, ware.item.vnum, ware.price);
}

}  // namespace

// ---- One shop ----

void OfflineShopUI::wire(GameClient& gc) {
    item_bought.connect(this, [&gc](int place, const MarketItemRecord& ware) { buy(gc, "Mercatino", place, ware); });
    shop_left.connect(this, [&gc] {
        gc.network_manager.send_offline_shop(MarketOrder::LEAVE);
        log_line("[Mercatino] CG_OFFLINE_SHOP END");
    });
    // Asked at each call, since the player may be missing or have been replaced in the meantime.
    player_place = [&gc] { return gc.player() ? std::optional(gc.player()->position) : std::nullopt; };
}

namespace {

void start(GameClient& gc, const MarketStart& p) {
    OfflineShop shop = {
        .owner_vid = p.vid,
        .is_owner = p.own != 0,
        .titolo = p.sign,
        .visualizzazioni = p.views,
        .spettatori = p.watchers,
        .flag_slot = p.more_places,
        .oggetti = {},
    };
    // The index in the packet is the place in the shop, so empty places are stored as empty
    // records and not skipped.
    for (size_t place = 0; place < p.wares.size(); ++place) shop.oggetti[place] = p.wares[place].record();
    const auto filled = std::ranges::count_if(shop.oggetti, [](const MarketItemRecord& ware) { return !ware.empty(); });
    // Text and style are split here for the log only; the shop keeps the sign as it came, style
    // digit included.
    const ShopSign sign = ShopSign::read(p.sign);
    log_line(
        "[Mercatino] aperto: negozio vid=%d titolo='%s' (stile %d) oggetti=%d proprietario=%s viste=%d/%d",
        p.vid,
        sign.text,
        sign.style,
        filled,
        shop.is_owner,
        p.watchers,
        p.views
    );
    if (gc.own_shop_ui) gc.own_shop_ui->hide_window();  // what comes from now on is about this one
    window(gc, gc.offline_shop_ui).open_shop(shop);
}

// A MarketNews vouches for no more than its 4 bytes, so the length is checked before the same
// bytes are read as a whole MarketStart.
void start_or_too_short(GameClient& gc, const MarketNews& p) {
    if (p.length() >= MarketStart::LEAST_LENGTH) start(gc, {{p.packet}});
    else log_line("[Mercatino] START troppo corto: %d byte", p.length());
}

void end(GameClient& gc, const MarketNews&) {
    log_line("[Mercatino] chiuso dal server");
    window(gc, gc.offline_shop_ui).hide_window();
}

// Whatever has changed in the shop that he looks into, or did last.
void change(GameClient& gc, const std::function<void(OfflineShop& shop)>& make_change) {
    OfflineShopUI& ui = window(gc, gc.offline_shop_ui);
    // This is a copy: the window keeps its old state until ui.change gets the finished one, so
    // several fields change in a single step.
    OfflineShop shop = ui.shop();
    make_change(shop);
    ui.change(shop);
}

void update_item(GameClient& gc, const MarketUpdate& p) {
    // With vnum 0 this is an empty record, and storing it is what clears the place.
    const MarketItemRecord ware = p.ware[0].record();
    change(gc, [&](OfflineShop& shop) {
        // The place is a byte and can go up to 255, so it is checked before it serves as an index.
        // If it is out of range the counts, sign and places are still taken over.
        if (p.place < MARKET_PLACES) shop.oggetti[p.place] = ware;
        shop.visualizzazioni = p.views;
        shop.spettatori = p.watchers;
        shop.titolo = p.sign;
        shop.flag_slot = p.more_places;
    });
    log_line("[Mercatino] aggiornato: cella %d vnum=%d stato=%d", p.place, ware.item.vnum, int(ware.sold));
}

// This packet and the next have the same layout, one number at byte 4; only the kind tells views
// from watchers, so the table must pair each with its own handler.
void new_views(GameClient& gc, const MarketCount& p) {
    change(gc, [&](OfflineShop& shop) { shop.visualizzazioni = p.count; });
}
void new_watchers(GameClient& gc, const MarketCount& p) {
    change(gc, [&](OfflineShop& shop) { shop.spettatori = p.count; });
}
// Both numbers come in one packet and go through one change, so the window is updated once.
void new_counts(GameClient& gc, const MarketCounts& p) {
    change(gc, [&](OfflineShop& shop) { shop.visualizzazioni = p.views, shop.spettatori = p.watchers; });
}
void new_title(GameClient& gc, const MarketTitle& p) {
    change(gc, [&](OfflineShop& shop) { shop.titolo = p.sign; });
}

// Listed in the table although it only logs: otherwise a successful purchase would end up in
// refuse as an unknown kind.
void bought(GameClient&, const MarketNews&) { log_line("[Mercatino] acquisto riuscito"); }
// Does nothing on purpose of the table: money and stands that own_shop_takes has left over would
// otherwise be logged as unknown.
void of_own_shop(GameClient&, const MarketNews&) {}

// Gets every kind that the table doesn't list. Known reasons go to the chat as translated text,
// others only to the log.
void refuse(GameClient& gc, const MarketNews& p) {
    static const std::map<u8, std::string_view> REASONS = {
        {5, "SHOP_NOT_ENOUGH_MONEY"},
        {6, "SHOP_SOLDOUT"},
        {7, "SHOP_INVENTORY_FULL"},
        {8, "SHOP_INVALID_POS"},
        {9, "SHOP_SOLDOUT"},
        {19, "SHOP_ERROR_UNKNOWN"},
    };
    const auto reason = REASONS.find(p.kind);
    if (reason == REASONS.end()) return log_line("[Mercatino] sub sconosciuto %d", p.kind);
    const auto [kind, key] = *reason;
    const std::string text = kind == 19 ? translated(key, "NOT_ENOUGH_LUCKY") : translated(key);
    log_line("[Mercatino] errore dal server: %s (%s)", key, text);
    gc.chat.system_message.emit(text);
    // The purchase may have been started from the search, so that window is told too, if it
    // exists.
    if (gc.shop_search_ui) gc.shop_search_ui->acquisto_rifiutato();
}

// Byte 3 picks the handler, the same byte that MarketNews reads as its kind. A new kind needs a
// row here, or it is treated as a refusal.
const PacketTable<GameClient> SHOP = {
    {.kind_at = 3, .otherwise = refuse},
    {
        {MarketNews::START, start_or_too_short},
        {MarketNews::END, end},
        {MarketNews::UPDATE, update_item},
        {MarketNews::BOUGHT, bought},
        {MarketNews::MONEY, of_own_shop},
        {MarketNews::STANDS, of_own_shop},
        {MarketNews::VIEWS, new_views},
        {MarketNews::WATCHERS, new_watchers},
        {MarketNews::VISITS, new_counts},
        {MarketNews::TITLE, new_title},
    },
};
void hear(GameClient& gc, const MarketNews& p) {
    // The player's own shop is asked first, and only what it doesn't take reaches the shop that he
    // looks into.
    if (!own_shop_takes(gc, p.packet)) SHOP.receive(gc, p.packet);
}

}  // namespace

// ---- All of them ----

void ShopSearchUI::wire(GameClient& gc) {
    ricerca.connect(this, [&gc](int vnum, int page) {
        constexpr i64 PREZZO_MAX = 9999999999999999;
        const std::array<u8, 6> filters = {0, 40, 0, 200, 0, 0};  // what they mean, only the server knows
        // The casts settle the width of each field: page and vnum come as int, but the packet
        // wants 16 and 32 bits. A changed type would shift whatever follows it.
        const Bytes wanted = packet_of(zeros<6>, u16(page), u16(PAGE_SIZE), i64(0), PREZZO_MAX, u32(vnum));
        gc.network_manager.send_shop_search(packet_of(CG_SHOP_SEARCH, u32(0xFFFFFFFF), u32(0), filters, wanted));
    });
    // Hits come from many shops, so the place is taken from the record itself and not from its
    // position in the list.
    acquisto.connect(this, [&gc](const MarketItemRecord& ware) { buy(gc, "CercaOggetti", ware.pos, ware); });
    avviso.connect(this, [&gc](const std::string& text) { gc.chat.system_message.emit(text); });
    denaro = [&gc] { return gc.points[POINT_GOLD]; };
}

namespace {

// Empty records are left out, so hits can be fewer than the packet's count. The total over all
// pages is passed separately from p.all.
void found(GameClient& gc, const MarketHits& p) {
    std::vector<MarketItemRecord> hits;
    for (const MarketItem& ware : p.wares)
        if (ware.vnum) hits.push_back(ware.record());
    window(gc, gc.shop_search_ui).ricevi_risultati(p.page, int(p.all), hits);
}

const WindowId SEARCH = {"shopsearch", Key::none, &Windows::shop_search_ui};
const PacketSubject MARKETS = {{GC_OFFLINE_SHOP, hear}, {GC_SHOPSEARCH_SET, found}};

}  // namespace
