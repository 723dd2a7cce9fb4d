/*
 * Edits the shop's state through change, which emits once the callback is done; remembered prices
 * are kept apart, so forget leaves them.
 */
#include "src/Player/player_shop.h"

#include <algorithm>

#include "engine/core/find.h"
#include "src/World/Actors/actor_notes.h"

std::string ShopState::testo_cartello() const { return ShopSign::read(titolo_negozio).text; }
int ShopState::stile() const { return std::clamp(ShopSign::read(titolo_negozio).style, 0, STYLES - 1); }
// 30005 gives 5, while 29999 is held at 0 and 30020 at 12.
int ShopState::modello() const { return std::clamp(int(tipo) - FIRST_MODEL, 0, MODELS - 1); }

void PlayerShop::change(const std::function<void(ShopState& shop)>& make_change) {
    make_change(_state);
    changed.emit();
}

void PlayerShop::forget() {
    change([](ShopState& shop) { shop = {}; });
}

i64 PlayerShop::prezzo_suggerito(int vnum, int count) const {
    constexpr int LARGEST_STACK = 100'000;  // the server may tell of larger ones, whose price no number holds
    return value_in(_prezzi_ricordati, vnum) * std::clamp(count, 1, LARGEST_STACK);
}

void PlayerShop::ricorda_prezzo(int vnum, i64 price, int count) {
    // The fraction is cut: 1000 for 3 is kept as 333, so 3 are later suggested at 999.
    _prezzi_ricordati[vnum] = price / std::max(1, count);
}
