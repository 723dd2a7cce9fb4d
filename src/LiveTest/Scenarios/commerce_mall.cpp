// The deals of the item mall, and what may be in a chest.
#include <boost/algorithm/string/join.hpp>

#include "src/Client/made_windows.h"
#include "src/LiveTest/Scenarios/commerce.h"
#include "src/Network/network_manager.h"
#include "src/Services/items.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Trade/fortune_wheel.h"
#include "src/UI/Trade/item_shop_card.h"
#include "src/UI/Trade/item_shop_preview.h"
#include "src/UI/Trade/item_shop_ui.h"
#include "src/UI/Workshops/chest_drop_ui.h"

// ---- The item mall ----

ItemShopUI& LiveTestCommercio::mall() const { return *gc.item_shop_ui; }

// Emits the system menu's own signal, as its button would, then waits up to 15 seconds for the
// catalogue. If none comes, the verdict is already given here, so a caller only tests has_goods()
// and returns without a second one.
Task LiveTestCommercio::open_mall() {
    window(gc, gc.system_menu).itemshop_pressed.emit();
    co_await within(15, [this] { return has_goods(); });
    if (!has_goods()) fail(fill_text("nessun catalogo (ultimo evento: %s)", _last_event));
}

// False while there is no window as well as while the catalogue is empty. The window has to be
// tested first, because mall() dereferences the pointer without asking.
bool LiveTestCommercio::has_goods() const { return gc.item_shop_ui && !mall().dati.all().empty(); }

// Looks up the article of the option by its id. A null result has already been reported as a
// failure, so callers just return. Text that is no number becomes -1, which is 4294967295 as u32,
// and is looked up like any other id.
std::shared_ptr<const ItemShopArticle> LiveTestCommercio::article() {
    auto found = mall().dati.with_id(u32(number(_value)));
    if (!found) fail(fill_text("articolo %s non nel catalogo", _value));
    return found;
}

Task LiveTestCommercio::buy_in_mall() {
    co_await open_mall();
    if (!has_goods()) co_return;
    std::vector<std::string> categories;
    // One entry for each category, its number and how many articles it has: category 3 with 12
    // articles gives "3: 12".
    for (const int category : mall().dati.categories())
        categories.push_back(fill_text("%d: %d", category, mall().dati.all_of(category).size()));
    const size_t shown = mall().articoli_visibili().size();
    log("item shop: %d articoli per categoria {%s}, saldo %d, in vetrina %d",
        mall().dati.all().size(),
        boost::join(categories, ", "),
        mall().monete,
        shown);
    // Without an article the catalogue itself is what was to be tested, so this passes and buys
    // nothing.
    if (_value.empty()) co_return verdict(true, "catalogo ricevuto");
    const auto wanted = article();
    if (!wanted) co_return;
    // Read before the request goes out, since the verdict compares the balance with it.
    const i64 had = mall().monete;
    log("compro l'articolo %s (vnum %d, prezzo %d, sconto %d, ne restano %d)",
        _value,
        wanted->vnum,
        wanted->price,
        wanted->discount,
        wanted->max);
    // The request is confirmed through a question; the half second gives it time to appear before
    // say_yes() answers.
    mall().chiedi_acquisto(*wanted, 1);
    co_await pause(0.5);
    say_yes();
    co_await pause(5);
    // The window may be gone after five seconds. The old balance then stands in for the new one,
    // which makes the verdict a failure.
    const i64 has = gc.item_shop_ui ? mall().monete : had;
    verdict(has != had, fill_text("acquisto: saldo %d -> %d, ultimo evento: %s", had, has, _last_event));
}

// The common beginning of the looks at purchases and wheel. The name is taken by value, so that it
// lives in the coroutine's own frame across the waits. Callers have to ask has_goods() again
// afterwards, as this returns to them on failure too.
Task LiveTestCommercio::open_view(std::string button) {
    co_await open_mall();
    if (!has_goods()) co_return;
    log("item shop: %d articoli, saldo %d", mall().dati.all().size(), mall().monete);
    press(mall(), button);
    co_await pause(4);
}

Task LiveTestCommercio::look_at_purchases() {
    co_await open_view("Vista_acquisti");
    if (!has_goods()) co_return;
    constexpr size_t MOST = 5;
    const bool shown = is_shown(mall().vista_registro);
    log("registro: %d righe, finestra %s", mall().registro.size(), shown ? "visibile" : "NASCOSTA");
    // At most five rows are told. The minimum is needed because first() must not ask for more than
    // the span holds: 12 rows give 5, 3 rows give 3, none gives none.
    for (const ItemShopLogRow& row : std::span(mall().registro).first(std::min(MOST, mall().registro.size())))
        log("  %s | %s | %s | vnum %d x%d | prezzo %d valuta %d",
            row.date,
            row.account,
            row.address,
            row.vnum,
            row.count,
            row.price,
            row.currency);
    // The list must have been asked for and its view be visible. The number of rows does not
    // count, so an account without purchases passes too.
    verdict(mall().registro_chiesto && shown, fill_text("registro acquisti (ultimo evento: %s)", _last_event));
}

Task LiveTestCommercio::look_at_wheel() {
    co_await open_view("Vista_ruota");
    if (!has_goods()) co_return;
    FortuneWheel& wheel = *mall().ruota;
    log("ruota: %s", wheel.descrizione());
    // The wheel counts as answered when it is visible and there are previews for its present
    // level. Nothing here spins it.
    const bool answered = is_shown(&wheel) && !wheel.anteprime[wheel.livello].empty();
    verdict(answered, fill_text("ruota aperta senza girare (ultimo evento: %s)", _last_event));
}

Task LiveTestCommercio::try_on() {
    co_await open_mall();
    // article() is asked only when there is a catalogue. Otherwise open_mall() has already failed,
    // and null leads out without another verdict.
    const auto wanted = has_goods() ? article() : nullptr;
    if (!wanted) co_return;
    log("item shop: %d articoli, saldo %d", mall().dati.all().size(), mall().monete);
    // The search by name is to bring the card among those shown, so the cards are collected only
    // after it. They are then compared by id, as a search by name may find several articles.
    mall().cerca(item_name(int(wanted->vnum)));
    const std::vector<ItemShopCard*> cards = mall().cards();
    const auto card = std::ranges::find(cards, wanted->id, [](const ItemShopCard* one) { return one->article->id; });
    if (card != cards.end()) {
        (*card)->descendant<Button>("Prova")->press();
    } else {
        log("card non nella prima pagina della ricerca: la provo direttamente");
        mall().prova_articolo(wanted);
    }
    co_await pause(4);
    // Asked again after the pause, because the lines below reach into the window.
    if (!has_goods()) co_return fail("bottega sparita");
    log("anteprima: %s", mall().anteprima->descrizione());
    verdict(mall().anteprima->shows_model(), fill_text("anteprima dell'articolo %s", _value));
}

// ---- Chests ----

Task LiveTestCommercio::look_into_chest() {
    constexpr int COMMAND = 5;
    constexpr size_t MOST = 5;
    const int vnum = number(_value);
    // cell() goes by _parts, so the bare number is put into the form that means "the first cell
    // with this": 401 becomes "v401".
    _parts = {"v" + _value};
    const auto known = [this, vnum] { return gc.drop_scrigni.find(u32(vnum)) != gc.drop_scrigni.end(); };
    // With the chest in the bag its inspection is asked for, as from the inventory. Otherwise the
    // window opens at once if the contents are known, and if not, the server is asked by a chat
    // command.
    if (const int found = cell(); found >= 0 && gc.inventory_ui) {
        log("scrigno %d nella cella %d: premo Esamina", vnum, found);
        gc.inventory_ui->item_inspected.emit(found);
    } else {
        log("scrigno %d non nell'inventario: anteprima per vnum", vnum);
        if (known()) window(gc, gc.chest_ui).apri(vnum, gc.drop_scrigni[u32(vnum)]);
        else gc.network_manager.send_chat(fill_text("/chestdrop %d", vnum), COMMAND);
    }
    co_await within(10, known);
    if (!known()) co_return fail(fill_text("nessun GC_CHESTDROP per %d (ultimo evento: %s)", vnum, _last_event));
    const std::vector<ChestDropEntry>& drops = gc.drop_scrigni[u32(vnum)];
    std::vector<std::string> first;
    for (const auto& [drop, count] : std::span(drops).first(std::min(MOST, drops.size())))
        first.push_back(fill_text("%d x%d %s", drop, count, item_name(int(drop))));
    const bool shown = is_shown(gc.chest_ui);
    const int pages = gc.chest_ui ? *gc.chest_ui->descendant<Pager>()->pages : 0;
    const auto told = "anteprima scrigno %d: %d oggetti, pagine %d, finestra visibile %s, primi: %s";
    // Only the visible window decides. The contents, and the pages, which are 0 without a window,
    // are merely told.
    verdict(shown, fill_text(told, vnum, drops.size(), pages, shown, boost::join(first, ", ")));
}
