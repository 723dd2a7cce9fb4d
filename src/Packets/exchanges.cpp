// Trades with other players. The server opens and ends them, and tells both players each change of an offer.
#include "src/Client/bag_beside.h"
#include "src/Client/chat_manager.h"
#include "src/Client/made_windows.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/Packets/subjects.h"
#include "src/Services/touch_ui.h"
#include "src/UI/Trade/exchange_ui.h"
#include "src/World/Actors/entity.h"
#include "src/World/Player/player.h"

void ExchangeUI::wire(GameClient& gc) {
    enum { ADD_ITEM = 1, ADD_MONEY = 3, ACCEPT = 4, CANCEL = 5 };
    NetworkManager& session = gc.network_manager;
    // Accepting and cancelling carry nothing but their number, so the other arguments are bound to
    // 0 here.
    exchange_accept.connect(&session, &ClientPackets::send_exchange, ACCEPT, 0, 0, 0, 0);
    exchange_cancel.connect(&session, &ClientPackets::send_exchange, CANCEL, 0, 0, 0, 0);
    vazo_offerti.connect(this, [&session](i64 amount) { session.send_exchange(ADD_MONEY, amount); });
    item_offered.connect(this, [&session](int position, int bag_cell) {
        // The server counts cells by window, so the bag cell is translated before it is sent.
        // cell_at in add_item goes the opposite way.
        const auto [window, cell] = wire_place({ItemPlace::bag, bag_cell});
        session.send_exchange(ADD_ITEM, 0, position, window, cell);
    });
    message.connect(this, [&gc](const std::string& text) { gc.chat.system_message.emit(text); });

    _items = &gc.items;
    _points = &gc.points;
    // Asks for the player at each call instead of keeping a pointer, because he may be absent or
    // replaced while the window lives. Without him there is no place.
    _where = [&gc] {
        const Player* player = gc.player();
        return player ? std::optional(from_above(player->position)) : std::nullopt;
    };
    show_bag_marks(gc, *this);
    gc.items.changed.connect(this, [this](ItemCell cell) {
        if (cell.place == ItemPlace::bag) mark_bag();
    });
}

namespace {

ExchangeUI::Side side(const Exchange& p) { return p.mine ? ExchangeUI::MINE : ExchangeUI::HIS; }

void log_exchange(GameClient&, const Exchange& p) {
    constexpr auto LINE = "GC_EXCHANGE sub=%d is_me=%d arg1=%d cella=%d quantita'=%d";
    Logger::net(LINE, p.kind, p.mine, p.value, p.position, p.count);
}

void start(GameClient& gc, const Exchange& p) {
    // In a START packet the value is the partner's id. If he is not found, the window still opens,
    // with an empty Trader.
    const Entity* partner = gc.other(u32(p.value));
    ExchangeUI::Trader trader;
    if (partner) trader = {partner->entity_name, partner->level, partner->entity_vnum};
    window(gc, gc.exchange_ui).start_exchange(trader, gc._player_race);
    if (is_touch_ui()) open_bag_beside(gc, *gc.exchange_ui);
}

// The others only matter once it has begun.
template <void (*change)(ExchangeUI&, const Exchange&)> void tell(GameClient& gc, const Exchange& p) {
    // Unlike start, this does not ask for the window through window(), so a packet that comes
    // before any trade is dropped.
    if (gc.exchange_ui) change(*gc.exchange_ui, p);
}
void add_item(ExchangeUI& ui, const Exchange& p) {
    const std::optional<ItemCell> from = cell_at(p.from_window, p.from_cell);
    // The bag cell is passed on only if the item came from the bag; from elsewhere, or from a
    // place that cell_at does not know, the window gets none.
    const bool of_bag = from && from->place == ItemPlace::bag;
    ui.set_item(side(p), p.position, p.item(), of_bag ? std::optional(from->number) : std::nullopt);
}
// Here the value is the position within the offer, whereas add_item finds it in p.position. For
// money it is the amount, and for acceptance a yes or no.
void remove_item(ExchangeUI& ui, const Exchange& p) { ui.remove_item(side(p), int(p.value)); }
void set_money(ExchangeUI& ui, const Exchange& p) { ui.set_gold(side(p), p.value); }
// A value of 0 takes an earlier acceptance back.
void set_accepted(ExchangeUI& ui, const Exchange& p) { ui.set_accept(side(p), p.value != 0); }
void end(ExchangeUI& ui, const Exchange&) { ui.end_exchange(); }

// The kind in byte 1 picks the row. Logging stands apart in .first, so the rows need not log for
// themselves.
const PacketTable<GameClient> EXCHANGE = {
    {.kind_at = 1, .first = log_exchange},
    {
        {Exchange::START, start},
        {Exchange::ADD_ITEM, tell<add_item>},
        {Exchange::REMOVE_ITEM, tell<remove_item>},
        {Exchange::SET_MONEY, tell<set_money>},
        {Exchange::ACCEPT, tell<set_accepted>},
        {Exchange::END, tell<end>},
    },
};

const PacketSubject EXCHANGES = {{GC_EXCHANGE, EXCHANGE}};

}  // namespace
