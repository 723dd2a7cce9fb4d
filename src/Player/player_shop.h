// The shop of the player's character, which sells while he is away: what the server has told of it last. It outlives
// the windows.
//
//     if (gc.own_shop->soldi > 0) ...
//     gc.own_shop.changed.connect(this, &OwnShopUI::show_shop);
//
// It also remembers for how much he sells things, for as long as the game runs.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/changes.h"
#include "src/Player/market_records.h"

struct ShopState {
    static constexpr int FIRST_MODEL = 30000, MODELS = 13, STYLES = 6;

    std::array<MarketItemRecord, MARKET_PLACES> oggetti;  // by place
    std::string titolo_negozio = {};                      // as on its sign: the style's digit may stand before it
    u32 tipo = FIRST_MODEL;                               // how it looks in the world
    i64 soldi = 0;                                        // that it has taken in
    i64 scadenza = 0;                                     // when it closes, on the server's clock
    u32 viste = 0, spettatori = 0;                        // how often it was looked into, and by how many now
    u64 flag_slot = 0;                                    // the open places of the second page
    std::vector<MarketSaleLogEntry> registro = {};        // the newest first
    int ha_negozio = -1;                                  // 1: it stands, 0: he has none, -1: the server hasn't said

    std::string testo_cartello() const;  // without the digit
    int stile() const;
    int modello() const;  // 0 to 12
    bool slot_aperto(int place) const { return market_place_is_open(place, flag_slot); }
};

class PlayerShop {
public:
    const ShopState& operator*() const { return _state; }
    const ShopState* operator->() const { return &_state; }
    Changes changed;

    void change(const std::function<void(ShopState& shop)>& make_change);
    void forget();  // the next character has another one

    i64 prezzo_suggerito(int vnum, int count) const;  // 0: he hasn't sold any yet
    void ricorda_prezzo(int vnum, i64 price, int count);

private:
    ShopState _state;
    std::map<int, i64> _prezzi_ricordati;  // of one piece, by item
};
