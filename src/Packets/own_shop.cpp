// The player's own shop: how he sets it up, what he asks for while it stands, and what the server tells him of it.
#include "src/Packets/own_shop.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>

#include "engine/net/packet_writer.h"
#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/bag_beside.h"
#include "src/Client/chat_manager.h"
#include "src/Client/server_commands.h"
#include "src/Client/window_ids.h"
#include "src/Network/network_manager.h"
#include "src/Packets/market_fields.h"
#include "src/Services/items.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/offline_shop_ui.h"
#include "src/UI/Trade/own_shop_ui.h"
#include "src/UI/Trade/shop_builder_ui.h"

namespace {

template <class... Values> void log(std::string_view pattern, const Values&... values) {
    log_line("[MioMercatino] " + fill_text(pattern, values...));
}

// What he is told in the chat is kept in the log, too.
void tell_player(GameClient& gc, const std::string& text) {
    log("avviso: %s", text);
    gc.chat.system_message.emit(text);
}

// ---- What the player wants ----

using enum MarketOrder::Kind;

// The details are the bytes that belong to the order, and told is for the log alone. Nothing in
// gc.own_shop changes here: the windows show a new state only when the server's news of it
// arrives.
void ask_server(GameClient& gc, MarketOrder::Kind order, const std::string& told, const Bytes& details = {}) {
    gc.network_manager.send_offline_shop(order, details);
    log("CG_OFFLINE_SHOP %s", told);
}

// The server answers with one of his windows, or asks whether he wants everything back from a shop that has closed.
void premi_pulsante_negozio(GameClient& gc) { ask_server(gc, PRESS_BUTTON, "BUTTON"); }

// Pressing the button opens no window by itself. That is done by start or open_builder, when the
// server has answered.
const WindowId OWN_SHOP = {"own_shop", Key::none, premi_pulsante_negozio};

// The server counts these places from the end of the first page: MARKET_PAGE + 3 goes out as 3.
// The number is sent as a u8, so a place that is closed must not lie before MARKET_PAGE. One that
// is open already asks for nothing.
void open_place(GameClient& gc, int place) {
    const int number = place - MARKET_PAGE;
    if (!gc.own_shop->slot_aperto(place))
        ask_server(gc, OPEN_PLACE, fill_text("OPEN_SLOT %d", number), packet_of(u8(number)));
}

// Both the builder and the panel use this, so a closed place is asked for in the same way from
// either.
void wire_goods(GameClient& gc, OwnGoods& goods) {
    goods.follow(gc.items, gc.own_shop);
    goods.closed_place_wanted.connect(&goods, [&gc](int place) { open_place(gc, place); });
}

// False means that nothing was sent. True says only that the request went out, not that the server
// has agreed to the shop.
bool build(GameClient& gc, const NewShop& shop) {
    if (!gc.network_manager._can_send_game_packet()) return false;
    std::vector<ClientPackets::OfferedStack> stock;
    std::vector<std::string> told;
    for (const auto& [place, entry] : shop.stock) {
        stock.push_back({place, entry.cella, entry.prezzo});
        told.push_back(fill_text("cella %d->%d %d vazo", entry.cella, place, entry.prezzo));
    }
    // The window counts models from 0, and here the server wants the full number: choice 2 is sent
    // as FIRST_MODEL + 2.
    const u32 model = u32(ShopState::FIRST_MODEL + shop.model);
    gc.network_manager.send_my_offline_shop(shop.title, model, shop.style, stock);
    constexpr auto LINE = "CG_MY_OFFLINE_SHOP cartello='%d%s' modello=%d oggetti=%d: %s";
    log(LINE, shop.style, shop.title, model, stock.size(), boost::join(told, ", "));
    return true;
}

}  // namespace

void ShopBuilderUI::wire(GameClient& gc) {
    _items = &gc.items;
    wire_goods(gc, *goods);
    // The stock names its wares by their bag cells, so a change in the bag can leave an entry
    // pointing at something else. Changes in other places do not touch it.
    gc.items.changed.connect(this, [this](ItemCell cell) {
        if (cell.place == ItemPlace::bag) forget_changed();
    });
    show_bag_marks(gc, *this);
    // The colons are needed: inside this method, a plain build is the member that is being set,
    // not the function above.
    build = [&gc](const NewShop& shop) { return ::build(gc, shop); };
    // To the server this is the same LEAVE that the panel sends below. Only the log tells the two
    // apart.
    given_up.connect(this, [&gc] { ask_server(gc, LEAVE, "END (creazione chiusa)"); });
    message.connect(this, [&gc](const std::string& text) { tell_player(gc, text); });
}

void OwnShopUI::wire(GameClient& gc) {
    _shop = &gc.own_shop;
    // A function and not a value, so that the window gets the present time whenever it asks.
    _ora_server = [&gc] { return gc.server_clock.ora_server(); };
    wire_goods(gc, *goods);
    gc.own_shop.changed.connect(this, &OwnShopUI::show_shop);
    message.connect(this, [&gc](const std::string& text) { tell_player(gc, text); });

    // The window counts bag cells in one row, while the server wants a window and a cell within
    // it, which wire_place finds. The types given to packet_of set the width of each field, and
    // their order is that of the packet: changing either changes what the server reads.
    goods->offered.connect(this, [&gc](int place, int bag_cell, i64 price) {
        const auto [window, cell] = wire_place({ItemPlace::bag, bag_cell});
        const Bytes details = packet_of(u8(window), u16(cell), u8(place), price);
        constexpr auto TOLD = "ADD_ITEM cella inventario %d -> posizione %d a %d vazo";
        ask_server(gc, ADD, fill_text(TOLD, bag_cell, place, price), details);
    });
    // The ware stays in the shop's state until the server confirms with an UPDATE.
    ware_withdrawn.connect(this, [&gc](int place) {
        ask_server(gc, TAKE_BACK, fill_text("REMOVE_ITEM %d", place), packet_of(u8(place)));
    });
    // The title travels as text in an argument of its own and not in the details, so this cannot
    // go through ask_server and writes its own log line.
    title_chosen.connect(this, [&gc](const std::string& title) {
        gc.network_manager.send_offline_shop(CHANGE_TITLE, {}, title);
        log("CG_OFFLINE_SHOP CHANGE_TITLE '%s'", title);
    });
    look_chosen.connect(this, [&gc](const std::string& sign, int model, int style) {
        constexpr auto TOLD = "CHANGE_DECORATION '%s' modello=%d stile=%d";
        // Here the model goes out as counted from 0, unlike in build. FIRST_MODEL is added for the
        // log alone. The sign fills a field of 50 bytes, whatever its length.
        const Bytes details = packet_of(fixed_text<50>(sign), u8(model), u8(style));
        ask_server(gc, DECORATE, fill_text(TOLD, sign, ShopState::FIRST_MODEL + model, style), details);
    });
    time_wanted.connect(this, [&gc] { ask_server(gc, STAY_LONGER, "ADD_TIME"); });
    money_wanted.connect(this, [&gc] {
        // The sum is only for the log. The order carries no amount.
        ask_server(gc, TAKE_MONEY, fill_text("TAKE_MONEY (%d vazo)", gc.own_shop->soldi));
    });
    log_cleared.connect(this, [&gc] { ask_server(gc, CLEAR_SALES, "LOG_REMOVE"); });
    shop_ended.connect(this, [&gc] { ask_server(gc, CLOSE, "DESTROY_OFFLINE_SHOP"); });
    panel_left.connect(this, [&gc] { ask_server(gc, LEAVE, "END (pannello chiuso)"); });
}

// ---- What the server tells ----

namespace {

// A template, because START and UPDATE are different packets that name these fields alike. The end
// is kept as a moment of the server's clock, not as time left.
template <class News> void take_common_news(ShopState& shop, const News& p) {
    shop.viste = p.views;
    shop.spettatori = p.watchers;
    shop.titolo_negozio = p.sign;
    shop.soldi = p.money;
    shop.flag_slot = p.more_places;
    shop.scadenza = p.until;
    shop.tipo = p.model;
}

// Replaces wares and sales as a whole, so nothing of an earlier shop remains in them. Each sale is
// put in front of those before it: A, then B in the packet becomes B, A in the list. An entry with
// price 0 is an empty one and is skipped.
void start(GameClient& gc, const MarketStart& p) {
    gc.own_shop.change([&p](ShopState& shop) {
        // Each ware goes to the place of its index, so oggetti must have at least as many places
        // as the packet has wares.
        for (size_t place = 0; place < p.wares.size(); ++place) shop.oggetti[place] = p.wares[place].record();
        shop.registro.clear();
        for (const MarketSale& sale : p.sales)
            if (sale.price != 0) shop.registro.insert(shop.registro.begin(), sale.record());
        take_common_news(shop, p);
    });
    // Counted for the log line only. The time left there is the end minus the server's present
    // time: 1000 at 940 leaves 60.
    const auto filled = std::ranges::count_if(gc.own_shop->oggetti, [](const auto& ware) { return !ware.empty(); });
    log("server START proprietario: cartello='%s' oggetti=%d soldi=%d scade tra %ds vendite=%d",
        p.sign,
        filled,
        p.money,
        p.until - gc.server_clock.ora_server(),
        gc.own_shop->registro.size());
    // The window of a visited shop gives way to his own. From here on own_shop_takes finds the
    // panel shown and lets the other news through. The call of window must come before
    // open_bag_beside, which dereferences gc.own_shop_ui.
    if (gc.offline_shop_ui) gc.offline_shop_ui->hide_window();
    window(gc, gc.own_shop_ui).apri_pannello();
    open_bag_beside(gc, *gc.own_shop_ui);
}

// He has nothing more to say to the server: it knows. While he visits a shop, it is that one's end, and what he was
// about to put into his own stays as it is.
void end(GameClient& gc, const Packet<4>&) {
    if (is_shown(gc.shop_builder_ui) && !is_shown(gc.offline_shop_ui)) {
        log("server END: chiudo la creazione");
        gc.shop_builder_ui->hide_window();
    }
    // Checked apart from the builder: a visit to another shop keeps the builder open, but not this
    // panel.
    if (is_shown(gc.own_shop_ui)) {
        log("server END: chiudo il pannello");
        gc.own_shop_ui->hide_window();
    }
}

// Brings at most one ware and one sale. A place of MARKET_PLACES or more changes no ware, and a
// price of 0 means no sale, yet the common fields are taken in each case. The sale goes to the
// front, as in start.
void update_item(GameClient& gc, const MarketUpdate& p) {
    const MarketItemRecord ware = p.ware[0].record();
    gc.own_shop.change([&](ShopState& shop) {
        if (p.place < MARKET_PLACES) shop.oggetti[p.place] = ware;
        if (p.sale[0].price != 0) shop.registro.insert(shop.registro.begin(), p.sale[0].record());
        take_common_news(shop, p);
    });
    constexpr auto LINE = "server UPDATE_ITEM cella %d vnum=%d stato=%d soldi=%d";
    log(LINE, p.place, ware.item.vnum, int(ware.sold), p.money);
}

// The kind is the byte at 3, so a packet's own fields begin at 4.
struct Money : Packet<12> {
    i64 money = at(4);
};
void new_money(GameClient& gc, const Money& p) {
    log("server REFRESH_MONEY soldi=%d", p.money);
    gc.own_shop.change([&p](ShopState& shop) { shop.soldi = p.money; });
}

struct Stands : Packet<5> {
    u8 has_one = at(4);
};
// Reaches the state even while the panel is closed, for own_shop_takes lets it pass.
void stands(GameClient& gc, const Stands& p) {
    log("server CHECK_RESULT: negozio aperto=%d", p.has_one);
    gc.own_shop.change([&p](ShopState& shop) { shop.ha_negozio = p.has_one; });
}

// The server sends the whole count and not a difference, so it simply replaces the old one. The
// same holds for the two handlers below.
void new_views(GameClient& gc, const MarketCount& p) {
    gc.own_shop.change([&p](ShopState& shop) { shop.viste = p.count; });
}
void new_watchers(GameClient& gc, const MarketCount& p) {
    gc.own_shop.change([&p](ShopState& shop) { shop.spettatori = p.count; });
}
void new_counts(GameClient& gc, const MarketCounts& p) {
    gc.own_shop.change([&p](ShopState& shop) { shop.viste = p.views, shop.spettatori = p.watchers; });
}

void new_title(GameClient& gc, const MarketTitle& p) {
    log("server CHANGE_TITLE '%s'", p.sign);
    gc.own_shop.change([&p](ShopState& shop) { shop.titolo_negozio = p.sign; });
}

// The byte at 3 picks the row. own_shop_takes reads the same byte to decide whether a packet gets
// this far, so the two must agree.
const PacketTable<GameClient> OWN_SHOP_NEWS = {
    {.kind_at = 3},
    {
        {MarketNews::START, start},
        {MarketNews::END, end},
        {MarketNews::UPDATE, update_item},
        {MarketNews::MONEY, new_money},
        {MarketNews::STANDS, stands},
        {MarketNews::VIEWS, new_views},
        {MarketNews::WATCHERS, new_watchers},
        {MarketNews::VISITS, new_counts},
        {MarketNews::TITLE, new_title},
    },
};

}  // namespace

// Only a start says whose shop it is about. All that follows is about the one that he sees.
bool own_shop_takes(GameClient& gc, BytesView packet) {
    // The second byte means something in a START only, and is used for nothing else.
    const u8 kind = PacketField{packet, 3}, his_own = PacketField{packet, MarketStart::OWN_AT};
    // Must be read before the packet is handled. An END hides the panel, so asking afterwards
    // would give false for the very news that the panel has just taken.
    const bool sees_own = is_shown(gc.own_shop_ui);
    // A START about another's shop is left untouched for whoever handles that one.
    if (kind == MarketNews::START) return his_own && OWN_SHOP_NEWS.receive(gc, packet);
    // Without the panel only two kinds still matter: END, which may have to close the builder, and
    // STANDS, which tells whether he has a shop.
    if (!sees_own && kind != MarketNews::END && kind != MarketNews::STANDS) return false;
    // STANDS is taken here and still answered with false, so that the other side gets it as well.
    // So is an END that comes while the panel is not shown.
    return OWN_SHOP_NEWS.receive(gc, packet) && sees_own && kind != MarketNews::STANDS;
}

namespace {

using Words = ServerCommand::Words;

// The builder comes up on the server's word alone, after he has pressed the button. Here, too,
// window goes before the dereference.
void open_builder(GameClient& gc, const Words&) {
    log("server: OpenOfflineShop (creazione)");
    window(gc, gc.shop_builder_ui).apri_costruttore(".....");
    open_bag_beside(gc, *gc.shop_builder_ui);
}

// What was in a shop that stands no more. He may answer with a no, and is asked again when he next wants a shop.
void offer_all_back(GameClient& gc, const Words&) {
    log("server: OpenBackAllItem");
    ask(gc, testo("OFFLINESHOP_GET_BACK_ITEMS"), [&gc] { ask_server(gc, GET_ALL_BACK, "GET_ITEM"); }).name = "Domanda";
}

void set_open_places(GameClient& gc, const Words& words) {
    // Word 0 is the command itself. The flags are read as u64 so that all 64 bits fit. If that
    // fails, words.amount(1) decides, and without an argument the flags stay as they are.
    const u64 flags = words.size() > 1 ? read_number<u64>(words[1]).value_or(u64(words.amount(1)))
                                       : gc.own_shop->flag_slot;
    log("server: OfflineShopSetFlag %d", flags);
    gc.own_shop.change([flags](ShopState& shop) { shop.flag_slot = flags; });
}

void tell_sale(GameClient& gc, const Words& words) {
    // Word 1 is the item's number, 2 the count and 3 the price, which is why the row below asks
    // for 3 arguments. A count of 1 takes the sentence that names no count.
    const std::string item = item_name(words.number(1)), price = grouped(words.amount(3));
    const int count = words.number(2);
    tell_player(
        gc,
        count > 1 ? formatta("OFFLINESHOP_MESSAGE_WITH_COUNT", count, item, price)
                  : formatta("OFFLINESHOP_MESSAGE", item, price)
    );
}

// The button for clearing only asks. The list empties when this command comes back.
void clear_sales(GameClient& gc, const Words&) {
    gc.own_shop.change([](ShopState& shop) { shop.registro.clear(); });
}

// OfflineShopSetFlag has 0 though it reads an argument, because set_open_places copes without one.
// RefreshOfflineShop brings no data: it only makes the panel show again what is already known.
const ServerCommand OWN_SHOP_COMMANDS[] = {
    {"OpenOfflineShop", 0, open_builder},
    {"OpenBackAllItem", 0, offer_all_back},
    {"OfflineShopSetFlag", 0, set_open_places},
    {"OfflineShopSellMsg", 3, tell_sale},
    {"ClearOfflineShopLog", 0, clear_sales},
    {"RefreshOfflineShop", 0, [](GameClient& gc, const Words&) { gc.own_shop.changed.emit(); }},
};

}  // namespace
