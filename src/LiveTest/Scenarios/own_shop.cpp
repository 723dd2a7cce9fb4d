// The life of the player's own shop: he sets one up with something from his bag, looks into it, takes the thing back,
// and closes it.
//
//     --live-test-mio-mercatino=0:1500     what lies in cell 0 of the bag, for 1500 coins
#include <boost/algorithm/string/join.hpp>

#include "engine/text/numbers.h"
#include "src/Chat/quest_text.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/heard_line.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/Packets/market_fields.h"
#include "src/Services/items.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/own_shop_ui.h"
#include "src/UI/Trade/shop_builder_ui.h"

// One long script, play(), goes through the shop's life and stops at the first step that fails,
// with a FAIL line. It acts through the windows as a player would, but judges success by
// gc.own_shop, which holds the state of the shop. hear() runs beside it and only logs, so that a
// failed step can be compared with what the server said.
class LiveTestMioMercatino : public Scenario {
public:
    explicit LiveTestMioMercatino(GameClient& game_client) : Scenario(game_client, "MIO MERCATINO") {}

private:
    // Must only run when the option is given, since its value is used without asking. "0:1500"
    // makes cell 0 and price 1500; what is missing or can't be read becomes -1 or 0, which play()
    // refuses.
    void entered() override {
        const std::vector<std::string> words = pieces(*live_test_option("--live-test-mio-mercatino="), ':');
        if (!words.empty()) _cella = read_number<int>(words[0]).value_or(-1);
        if (words.size() > 1) _prezzo = read_number<i64>(words[1]).value_or(0);
        fight_rests = true;
        // Connected before play() starts, so that the answers to its very first step are logged
        // too.
        gc.network_manager.packet_received.connect(this, &LiveTestMioMercatino::hear);
        log("prova attiva: cella %d prezzo %d", _cella, _prezzo);
        play();
    }
    bool clock_runs() const override { return true; }

    // ---- From the bag into the shop, and back ----

    Task play() {
        if (_cella < 0 || _prezzo <= 0) co_return log("FAIL argomento: serve --live-test-mio-mercatino=CELLA:PREZZO");
        co_await at(8);
        const ItemRecord* item = gc.items.at(bag_cell());
        if (!item) co_return log("FAIL nella cella %d dell'inventario non c'e' niente", _cella);
        // Kept as a number, because the thing leaves the bag and is later looked for in the shop
        // by its vnum.
        const int vnum = item->vnum;
        constexpr auto ITEM = "oggetto: cella %d vnum %d '%s' x%d vendibile=%s";
        log(ITEM, _cella, vnum, item_name(*item), item->count, item->vendibile());

        press_shop_button();
        // The same button leads to two windows: the owner's panel if he has a shop already, the
        // builder if he has none. Waiting for either tells the two cases apart without losing the
        // twelve seconds.
        co_await within(12, [this] { return panel() || builder(); });
        // A shop that was there before the test is left alone, or its goods and money would be
        // drawn into the test.
        if (panel()) co_return log("FAIL il PG ha gia' un negozio aperto: la prova non lo tocca");
        if (!builder()) co_return log("FAIL nessuna risposta al pulsante in 12 s (niente OpenOfflineShop/START)");
        log("finestra di creazione aperta (flag celle seconda pagina=%d)", gc.own_shop->flag_slot);
        // Taken before set_up(), so the time spent in the windows counts towards the twenty
        // seconds allowed.
        const double created = clock();
        co_await set_up();

        constexpr double TO_STAND = 7;
        const auto stands = [this] { return gc.own_shop->ha_negozio == 1; };
        // The state is first looked at 7 s after the builder opened, then for up to 13 s more,
        // which makes the 20 s of the message.
        co_await at(created + TO_STAND);
        co_await within(20 - TO_STAND, stands);
        if (!stands())
            co_return log("FAIL il negozio non risulta creato in 20 s (CHECK_RESULT=%d)", gc.own_shop->ha_negozio);
        log("il server conferma il negozio (CHECK_RESULT 1): lo riapro col pulsante");
        _esito.push_back("creato");

        // The button is pressed a second time on purpose: now that the shop stands, it has to lead
        // to the owner's panel instead of the builder.
        press_shop_button();
        co_await within(12, [this] { return panel(); });
        if (!panel()) co_return log("FAIL il pannello del proprietario non si e' aperto in 12 s");
        const int place = place_of(vnum);
        constexpr auto PANEL = "pannello aperto: cartello '%s' soldi %d oggetto in vetrina alla posizione %d";
        log(PANEL, gc.own_shop->titolo_negozio, gc.own_shop->soldi, place);
        if (place < 0) co_return log("FAIL l'oggetto non e' in vetrina");
        _esito.push_back("in vetrina");
        // The goods are shown page by page, so the page that holds the place is turned to before
        // the place is pressed.
        panel()->goods->show_page(place / MARKET_PAGE);
        panel()->goods->press(place);
        accept();

        const double asked = clock();
        // The place found before is watched, not the vnum: the thing counts as taken back when the
        // record at that very place is empty.
        const auto is_empty = [this, place] { return gc.own_shop->oggetti[size_t(place)].empty(); };
        // Two seconds of waiting and up to ten of watching make the 12 s of the message.
        co_await at(asked + 2);
        co_await within(10, is_empty);
        if (!is_empty()) co_return log("FAIL l'oggetto non risulta ritirato in 12 s");
        log("oggetto ritirato (UPDATE_ITEM posizione %d vuota)", place);
        _esito.push_back("ritirato");
        co_await close();

        const auto closed = [this] { return gc.own_shop->ha_negozio == 0; };
        co_await within(15, closed);
        if (closed()) _esito.push_back("chiuso");
        constexpr auto PASS = "PASS negozio chiuso (CHECK_RESULT 0): %s";
        // Both texts take the same one argument, the steps that went well. A full run ends in
        // "creato -> in vetrina -> ritirato -> chiuso"; after a failed closing the last one is
        // missing.
        log(closed() ? PASS : "FAIL il negozio non risulta chiuso in 15 s (%s)", boost::join(_esito, " -> "));
    }

    // Leaves early when a window or the item is missing, without a FAIL of its own. play() notices
    // it all the same, because the shop then doesn't stand after 20 s.
    Task set_up() {
        constexpr double LOOKS = 0.5;
        write(*builder()->descendant<LineEdit>("NameLine"), "Velmo prova");
        builder()->goods->show_page(0);
        // Pressing the first place opens a question with the things from the bag; choose_item()
        // answers it, and a second question then asks for the price.
        builder()->goods->press(0);
        if (!choose_item()) co_return;
        co_await pause(LOOKS);
        if (!dialog()) co_return log("l'oggetto non ha aperto il prezzo (non vendibile?)");
        write(*dialog()->descendant<LineEdit>("Valore"), std::to_string(_prezzo));
        log("prezzo suggerito sostituito con %d", _prezzo);
        accept();
        co_await pause(LOOKS);
        // The builder may have gone during the pause, so it is looked up again before its stock is
        // told.
        if (!builder()) co_return;
        log("vetrina pronta: %s, totale %d", told_stock(), builder()->totale());
        builder()->descendant<Button>("FirstButton")->press();
        accept();
    }

    // Money is taken out before the shop is closed. The pause gives the server time to answer, and
    // the panel is asked for again after it, since it may have been closed meanwhile.
    Task close() {
        constexpr double ANSWERS = 1;
        if (!panel()) co_return;
        if (const i64 money = gc.own_shop->soldi; money > 0) {
            log("nel negozio ci sono %d vazo: li ritiro prima", money);
            panel()->ritira_soldi();
            co_await pause(ANSWERS);
        }
        if (!panel()) co_return;
        panel()->chiudi_negozio();
        accept();
    }

    // ---- The windows ----

    ItemCell bag_cell() const { return {ItemPlace::bag, _cella}; }
    // Null when the window is missing or hidden. Ask anew after each co_await instead of keeping
    // the pointer, because windows may go while the script waits.
    OwnShopUI* panel() const { return is_shown(gc.own_shop_ui) ? &*gc.own_shop_ui : nullptr; }
    ShopBuilderUI* builder() const { return is_shown(gc.shop_builder_ui) ? &*gc.shop_builder_ui : nullptr; }

    // The first question anywhere in the interface, not just below one window. One that has been
    // answered may still hang in the tree, marked as freed, and must not be answered again in
    // place of the next.
    Question* dialog() const {
        for (Question* question : gc.ui_container.descendants<Question>())
            if (!question->freed()) return question;
        return nullptr;
    }

    // Falls back on the window's own switch when the bag has no such button, so the test can go on
    // without it.
    void press_shop_button() {
        Button* button = gc.inventory_ui ? gc.inventory_ui->descendant<Button>("OfflineShopButton") : nullptr;
        log(button ? "premo il pulsante negozio dell'inventario"
                   : "pulsante dell'inventario non trovato: premi_pulsante_negozio()");
        if (button) button->press();
        else gc.mobile_toggle_window("own_shop");
    }

    void accept() {
        if (!dialog()) return log("nessun dialogo aperto per 'Accetta'");
        log("dialogo '%s': premo 'Accetta'", dialog()->name);
        dialog()->answer(0);
    }

    // Of those that lie in his bag, in that order.
    bool choose_item() {
        // Only names the button in the log; the choice itself is made by position.
        const std::string wanted = fill_text("Inv%d", _cella);
        if (!dialog()) return log("nessun dialogo aperto per '%s'", wanted), false;
        const std::vector<ItemCell> offered = gc.items.filled(ItemPlace::bag);
        const auto item = std::ranges::find(offered, bag_cell());
        if (item == offered.end()) return log("dialogo '%s' senza il bottone '%s'", dialog()->name, wanted), false;
        log("dialogo '%s': premo '%s'", dialog()->name, wanted);
        // The answer is the item's rank among the filled cells, not its cell: with cells 0, 2 and
        // 5 filled, cell 5 is answer 2. This holds as long as the question offers the things in
        // the order of filled().
        dialog()->answer(size_t(item - offered.begin()));
        return true;
    }

    // The index in the list is also the place in the shop window. -1 if no record has this vnum;
    // of several, the first counts.
    int place_of(int vnum) const {
        const auto& wares = gc.own_shop->oggetti;
        const auto ware = std::ranges::find(wares, vnum, [](const MarketItemRecord& one) { return one.item.vnum; });
        return ware == wares.end() ? -1 : int(ware - wares.begin());
    }

    std::string told_stock() const {
        std::vector<std::string> told;
        for (const auto& [place, entry] : builder()->stock)
            told.push_back(fill_text("%d: cella %d a %d", place, entry.cella, entry.prezzo));
        return "{" + boost::join(told, ", ") + "}";
    }

    // ---- What the server says meanwhile ----

    void hear(int opcode, BytesView data) {
        if (opcode == GC_OFFLINE_SHOP && data.size() >= 4)
            log("server GC_OFFLINE_SHOP sub=%d (%d byte)%s", data[3], data.size(), remark(data));
        hear_line({opcode, data});
    }

    // Needs at least four bytes, which hear() has made sure of. Each further field is read only
    // after a check that the packet reaches that far; a short packet or another kind gives no
    // remark.
    static std::string remark(BytesView data) {
        const u8 kind = data[3];
        if (kind == MarketNews::STANDS && data.size() >= 5) return fill_text(" negozio=%d", data[4]);
        if (kind == MarketNews::START && data.size() > MarketStart::OWN_AT)
            return fill_text(" proprietario=%d", data[MarketStart::OWN_AT]);
        if (kind == MarketNews::UPDATE && data.size() >= MarketUpdate::LEAST_LENGTH) {
            const MarketUpdate p = {{data}};
            return fill_text(" posizione=%d vnum=%d", p.place, p.ware[0].vnum);
        }
        return "";
    }

    // Information lines are told raw and translated, so that one can be checked against the other.
    // Of the commands, only those about shops are told.
    void hear_line(const HeardLine& line) {
        const std::string& text = line.text;
        const auto says = [&text](std::string_view piece) { return text.find(piece) != text.npos; };
        if (line.kind == HeardLine::information) log("server chat info: %s -> %s", text, QuestText::traduci_lc(text));
        if (line.kind == HeardLine::command && (says("OfflineShop") || says("OpenBackAllItem")))
            log("server comando: %s", text);
    }

    int _cella = -1;
    i64 _prezzo = 0;
    std::vector<std::string> _esito;  // what has gone well
};

template MadeScenario made<LiveTestMioMercatino>(GameClient& gc);
