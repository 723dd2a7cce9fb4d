// Windows that only a server can fill: the special storages, a stone that is set into a weapon, and the mall behind its
// code. It does what a player's taps do, and photographs what opens.
//
//     --live-test-speciale=1        the storage of that category, from 1 to 7; without a number the stones
//     --live-test-pietra=0:5        sets the stone of that cell into the item of that cell; without them what fits
//     --live-test-mall=0            fetches what lies there, if a cell is named
//     --live-test-duello-foto       photographs each sign of a duel
#include "engine/platform/platform.h"
#include "engine/text/numbers.h"
#include "src/Client/Play/stone_setting.h"
#include "src/Client/game_client.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/heard_line.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/build_settings.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/Services/items.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Social/duel_overlay_ui.h"
#include "src/UI/Storage/inventario_speciale_ui.h"
#include "src/UI/Storage/storage_passwords.h"

namespace {

// Opens storages and the mall, sets a stone and watches duels, each begun by its own option in
// entered(). These are tasks that wait on the scenario's clock, for a pause or for a condition,
// and so run side by side. The mall is done in two halves: open_mall() sends the command and
// enters the password, and look_at_mall() starts only when hear() gets GC_MALL_OPEN. In between,
// _fetched keeps the cell to be touched. hear() also logs the item packets, so that they can be
// compared with what the windows show.
constexpr ItemPlace CATEGORIES[] = {
    ItemPlace::materials,
    ItemPlace::books,
    ItemPlace::stones,
    ItemPlace::change_items,
    ItemPlace::costumes,
    ItemPlace::storage,
    ItemPlace::mall,
};

// At most three sockets are told, fewer if the item has fewer: vnum 19, one piece, sockets 1, 0, 0
// gives "19 x1 [1 0 0]". An empty cell gives "-".
std::string told(const ItemRecord* item) {
    if (!item) return "-";
    std::string sockets;
    for (size_t i = 0; i < std::min<size_t>(3, item->sockets.size()); ++i)
        sockets += fill_text(i ? " %d" : "%d", item->sockets[i]);
    return fill_text("%d x%d [%s]", item->vnum, item->count, sockets);
}

}  // namespace

class LiveTestFinestre : public Scenario {
public:
    explicit LiveTestFinestre(GameClient& game_client) : Scenario(game_client, "FINESTRE") {}

private:
    void entered() override {
        // Connected before the tasks begin, so that the answers to what they do are heard.
        gc.network_manager.packet_received.connect(this, &LiveTestFinestre::hear);
        // Without a readable number it is 3, which is the stones.
        if (const auto category = live_test_option("--live-test-speciale"))
            open_storage(read_number<int>(*category).value_or(3));
        if (const auto cells = live_test_option("--live-test-pietra")) try_stone(*cells);
        if (live_test_option("--live-test-duello-foto")) watch_duels();
        // The cell stays empty if the option has no number, and then nothing is fetched. It is
        // read only in look_at_mall(), after the mall has opened.
        if (const auto cell = live_test_option("--live-test-mall")) open_mall(), _fetched = read_number<int>(*cell);
    }

    void photograph(const std::string& what) {
        // The account is part of the name, so clients with different accounts don't overwrite each
        // other's pictures.
        const std::string account = platform.argument("--user").value_or("");
        log("foto %s", take_picture(fill_text("finestre_%s_%s.png", account, what)));
    }

    InventarioSpecialeUI& storages() { return window(gc, gc.special_inventory_ui); }
    static void click(const Node& window, int cell) { window.descendant<ItemGrid>()->click(cell); }

    // ---- The special storages ----

    Task open_storage(int category) {
        co_await at(8);
        if (!is_shown(gc.inventory_ui)) gc.mobile_toggle_window("inventory");
        // Goes the player's way through the button if the inventory has one; otherwise the window
        // is opened directly.
        auto* button = gc.inventory_ui ? gc.inventory_ui->descendant<Button>("NewInvButton") : nullptr;
        log("NewInvButton nell'inventario: %s", button != nullptr);
        if (button) button->press();
        else storages().show_window();
        // The option counts from 1 and the array from 0. Numbers outside are pulled to the nearest
        // end: 0 becomes 1 and gives materials, 9 becomes 7 and gives the mall.
        storages().imposta_categoria(CATEGORIES[std::clamp(category, 1, int(std::size(CATEGORIES))) - 1]);
        // The first five only, without storage and mall; this relies on those two standing last in
        // CATEGORIES.
        for (const ItemPlace place : std::span(CATEGORIES).first(5)) tell_of(place);
        co_await at(10);
        photograph("speciale");
    }

    void tell_of(ItemPlace place) {
        constexpr size_t MOST = 12;
        const std::vector<ItemCell> cells = gc.items.filled(place);
        std::string items;
        // Lists at most 12 cells, while the log line counts all of them. The min is needed because
        // first() must not ask for more than there is.
        for (const ItemCell cell : std::span(cells).first(std::min(MOST, cells.size())))
            items += fill_text(" %d:%d x%d", cell.number, gc.items.vnum_at(cell), gc.items.at(cell)->count);
        log("finestra %d: %d oggetti%s", wire_place({place}).window, cells.size(), items);
    }

    // ---- A stone for a weapon ----

    Task try_stone(std::string wanted) {
        const std::vector<std::string> cells = pieces(wanted, ':');
        // A piece that is missing or no number gives nothing, and the fallback steps in: "0:5"
        // means stone cell 0 and bag cell 5, an empty text the first stone and the first item that
        // takes it.
        const auto number = [&](size_t which) {
            return which < cells.size() ? read_number<int>(cells[which]) : std::nullopt;
        };
        co_await at(12);
        const std::vector<ItemCell> stones = gc.items.filled(ItemPlace::stones);
        const ItemCell stone = {ItemPlace::stones, number(0).value_or(stones.empty() ? -1 : stones[0].number)};
        const ItemCell item = {ItemPlace::bag, number(1).value_or(item_for(gc.items.vnum_at(stone)))};
        log("pietra: cella pietre %d (%s), oggetto cella %d (%s)",
            stone.number,
            told(gc.items.at(stone)),
            item.number,
            told(gc.items.at(item)));
        // -1 stands for nothing found, and must not get as far as the page and the click below.
        if (stone.number < 0 || item.number < 0) co_return log("pietra: niente da provare");

        if (!is_shown(gc.inventory_ui)) gc.mobile_toggle_window("inventory");
        storages().show_window();
        storages().imposta_categoria(ItemPlace::stones);
        // Cell numbers run on across the pages, so the page has to be turned first. If a page held
        // 45 cells, cell 50 would be on page 1, counted from 0.
        storages().imposta_pagina(stone.number / ItemCell::PAGE);
        // The first click takes the stone in hand, which the log checks; the later click in the
        // inventory puts it to the item.
        click(storages(), stone.number);
        log("attaccato: %s", gc.items.in_hand ? told(gc.items.at(gc.items.in_hand->from)) : "-");
        gc.inventory_ui->set_page(item.number / ItemCell::PAGE);
        gc.inventory_ui->cells->click(item.number);

        co_await pause(1);
        photograph("pietra_dialogo");
        // Looked up only after the pause, and answered without another wait in between, so the
        // pointer isn't kept while other tasks run.
        Question* question = gc.child<Question>();
        log("dialogo: '%s'", question ? question->text() : "-");
        if (question) {
            log("premo Si'");
            question->answer(0);
        }
        // Leaves the server time to answer before the same cell is told again; comparing its
        // sockets with the first line shows whether the stone went in.
        co_await pause(4);
        photograph("pietra_dopo");
        const size_t left = gc.items.filled(ItemPlace::stones).size();
        log("dopo: oggetto cella %d %s; pietre rimaste %d", item.number, told(gc.items.at(item)), left);
    }

    // The first one into which it goes; -1: there is none.
    int item_for(int stone) const {
        // Both tests have to pass: the item must be of a kind that takes stones, and this stone
        // must be allowed in this cell.
        for (const ItemCell cell : gc.items.filled(ItemPlace::bag))
            if (takes_stones(gc.items.vnum_at(cell)) && puo_incastonare(gc.items, stone, cell) == "OK")
                return cell.number;
        return -1;
    }

    // ---- The mall ----

    Task open_mall() {
        co_await at(8);
        gc.network_manager.send_chat("/click_mall");
        log("inviato /click_mall");
        // The window comes in its own time after the command, so this waits for it and not for a
        // fixed second.
        co_await until([this] { return is_shown(gc.safebox_password_ui); });
        log("finestra password aperta: scrivo ****** e premo OK tra un secondo");
        gc.safebox_password_ui->campo->text = build_settings.storage_password;
        co_await pause(0.7);
        photograph("mall_password");
        // Together with the 0.7 before the photo this makes the second that the log announces.
        co_await pause(0.3);
        // Asked again, since the window may have been closed during the pauses.
        if (gc.safebox_password_ui) gc.safebox_password_ui->accetta();
    }

    Task look_at_mall() {
        co_await pause(2);
        photograph("mall_aperto");
        log("finestra visibile=%s", is_shown(gc.special_inventory_ui));
        tell_of(ItemPlace::mall);
        if (_fetched) {
            log("tocco la cella %d del mall", *_fetched);
            click(storages(), *_fetched);
        }
        co_await pause(6);
        photograph("mall_dopo");
        log("chiudo la finestra (X)");
        storages().hide_window();
    }

    // ---- Duels ----

    Task watch_duels() {
        const std::string sign = "mostro ";
        for (std::string last;;) {
            // Wakes only when the text differs from the last one, so the same event twice running
            // is logged once.
            co_await until([&] { return gc.duel_overlay_ui && gc.duel_overlay_ui->ultimo_evento != last; });
            last = gc.duel_overlay_ui->ultimo_evento;
            log("DuelFX: %s", last);
            // Takes what lies between the prefix and the first dot: in "mostro go.tga" the dot is
            // at 9, so 9 - 7 = 2 letters give "go". Without a dot the length becomes huge and
            // substr stops at the end of the text.
            if (last.starts_with(sign)) photograph_sign(last.substr(sign.size(), last.find('.') - sign.size()));
        }
    }
    // A task of its own, so that its pause doesn't hold up the watching. The name is taken by
    // value because the caller's temporary is gone by the time it resumes.
    Task photograph_sign(std::string name) {
        co_await pause(0.35);
        photograph("duello_" + name);
    }

    // ---- What the server says meanwhile ----

    void hear(int opcode, BytesView data) {
        // The byte after the first one, or -1 if the packet is shorter. It is the size for
        // GC_MALL_OPEN and the cell for GC_MALL_DEL.
        const int first = data.size() > 1 ? data[1] : -1;
        switch (opcode) {
            case GC_MALL_OPEN: log("GC_MALL_OPEN dimensione %d", first); return void(look_at_mall());
            case GC_MALL_SET: {
                const ItemSet p = {{data}};
                return log("GC_MALL_SET cella %d vnum %d x%d", p.cell, p.vnum, p.count);
            }
            case GC_MALL_DEL: return log("GC_MALL_DEL cella %d", first);
            case GC_ITEM_SET: {
                const ItemSet p = {{data}};
                const std::vector<u32>& stones = p.sockets;
                constexpr auto LINE = "GC_ITEM_SET finestra %d cella %d vnum %d x%d socket %d %d %d";
                // Expects three sockets, since at() throws when there are fewer.
                return log(LINE, p.window, p.cell, p.vnum, p.count, stones.at(0), stones.at(1), stones.at(2));
            }
            case GC_ITEM_UPDATE: {
                const ItemUpdate p = {{data}};
                return log("GC_ITEM_UPDATE finestra %d cella %d x%d", p.window, p.cell, p.count);
            }
            default: return hear_line({opcode, data});
        }
    }

    // Of the lines heard, only commands and information are logged; other kinds are dropped.
    void hear_line(const HeardLine& line) {
        if (line.kind == HeardLine::command) log("comando server: %s", line.text);
        if (line.kind == HeardLine::information) log("chat info: %s", line.text);
    }

    std::optional<int> _fetched;  // from the mall
};

// The class is defined only here, so its maker has to be instantiated here for others to link to
// it.
template MadeScenario made<LiveTestFinestre>(GameClient& gc);
