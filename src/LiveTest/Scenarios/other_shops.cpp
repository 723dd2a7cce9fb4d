// The shops of other players, and the search in all of them. With ":compra" behind it, the first thing there is bought.
//
//     --live-test-mercatino=TEXT     clicks the shop with that in its owner's name or on its sign
//     --live-test-cerca=TEXT         searches an item by a part of its name, or by its number
#include <boost/algorithm/string/join.hpp>
#include <ranges>

#include "engine/text/numbers.h"
#include "engine/text/utf8.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/guilds_and_shops.h"
#include "src/Packets/market_fields.h"
#include "src/Services/items.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/offline_shop_ui.h"
#include "src/UI/Trade/shop_search_ui.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/world_manager.h"

namespace {

// Cuts at the first colon. Without one, find gives npos and substr keeps the whole: "Rossi:compra"
// and "Rossi" both give "Rossi". So the text that is searched for can't have a colon in it.
std::string text_of(const std::string& value) { return value.substr(0, value.find(':')); }
bool buys(const std::string& value) { return value.ends_with(":compra"); }

// Answer 0 is the "Accetta" of the log lines. If the purchase opened no question under the asker,
// nothing happens.
void say_yes(Node& asker) {
    if (auto* question = asker.child<Question>()) question->answer(0);
}

// ---- One shop ----

bool click_shop(LiveTestGilda& test, const std::string& value) {
    const std::string text = text_of(value), wanted = in_small_letters(text);
    // Only actors that carry a ShopSign note count as shops, so a player whose name fits but who
    // sells nothing is passed over.
    const auto is_it = [&wanted](const Entity* actor) {
        const auto* sign = actor->notes.get<ShopSign>();
        // The line break between name and sign keeps a match from running from the end of one into
        // the start of the other.
        return sign && in_small_letters(actor->entity_name + "\n" + sign->text).find(wanted) != std::string::npos;
    };
    const std::vector<Entity*> actors = test.gc.world_manager->entities();
    const auto shop = std::ranges::find_if(actors, is_it);
    if (shop == actors.end()) return test.log("MERCATINO nessun negozio con '%s' in vista", text), false;
    test.log("MERCATINO tocco il negozio '%s' (vid %d)", (*shop)->entity_name, (*shop)->entity_id);
    test.gc.targets._on_entity_clicked((*shop)->entity_id);
    return true;
}

// False only while the shop window isn't shown. Having nothing to do, because ":compra" wasn't
// asked for or nothing can be bought, counts as done and gives true.
bool buy_there(LiveTestGilda& test, const std::string& value) {
    if (!buys(value)) return true;
    if (!is_shown(test.gc.offline_shop_ui)) return false;
    OfflineShopUI& shop = *test.gc.offline_shop_ui;
    const int place = shop.primo_acquistabile();
    if (place < 0) return test.log("MERCATINO niente da comprare"), true;
    shop.chiedi_acquisto(place);
    // Asked after chiedi_acquisto, because the purchase may have opened no question; then nothing
    // is logged and say_yes does nothing.
    if (shop.child<Question>()) test.log("MERCATINO compro la cella %d: premo Accetta", place);
    say_yes(shop);
    return true;
}

// ---- All of them ----

bool search(LiveTestGilda& test, const std::string& value) {
    test.gc.mobile_toggle_window("shopsearch");
    if (!test.gc.shop_search_ui) return false;
    test.log("CERCA apro la ricerca e cerco '%s'", text_of(value));
    test.gc.shop_search_ui->cerca(text_of(value));
    return true;
}

// Works on the window that search() has opened, and gives false as long as that window is missing
// or has received nothing.
bool buy_first_hit(LiveTestGilda& test, const std::string& value) {
    if (!buys(value)) return true;
    // ricevuti has to be looked at before risultati: an empty list means "nothing found" only once
    // something has been received.
    if (!test.gc.shop_search_ui || test.gc.shop_search_ui->ricevuti == 0) return false;
    ShopSearchUI& found = *test.gc.shop_search_ui;
    if (found.risultati.empty()) return test.log("CERCA niente da comprare"), true;
    found.scegli(0);
    found.chiedi_acquisto();
    if (found.child<Question>()) test.log("CERCA compro il primo risultato: premo Accetta");
    say_yes(found);
    return true;
}

// Two rows for each option: the first opens the window, the second buys in it. The buying steps
// look for ":compra" in the value themselves, so without it they end at once.
const GuildTestSteps SHOPS = {
    {"--live-test-mercatino=", 8, 5, click_shop},
    {"--live-test-mercatino=", 12, 3, buy_there},
    {"--live-test-cerca=", 8, 10, search},
    {"--live-test-cerca=", 12, 3, buy_first_hit},
};

// ---- What the server says ----

void tell_of_shop(LiveTestGilda& test, const MarketNews& p) {
    test.log("MERCATINO server GC_OFFLINE_SHOP sub=%d (%d byte)", p.kind, p.length());
}

void tell_of_hits(LiveTestGilda& test, const MarketHits& p) {
    constexpr size_t TOLD = 5;
    std::vector<std::string> wares;
    // The first five are taken before the empty records are dropped, so fewer than five may be
    // named although the page holds more.
    for (const MarketItem& hit : p.wares | std::views::take(TOLD))
        if (const MarketItemRecord ware = hit.record(); !ware.empty())
            wares.push_back(fill_text("%s %s vazo (%s)", item_name(ware.item), grouped(ware.price), ware.buyer));
    constexpr auto LINE = "CERCA server GC_SHOPSEARCH_SET pagina=%d totale=%d in pagina=%d: %s";
    test.log(LINE, p.page, p.all, p.count, boost::join(wares, ", "));
}

const GuildTestNews NEWS = {{GC_OFFLINE_SHOP, tell_of_shop}, {GC_SHOPSEARCH_SET, tell_of_hits}};

}  // namespace
