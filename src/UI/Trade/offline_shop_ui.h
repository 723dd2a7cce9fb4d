// The shop of another player, who may be away: what lies on its two pages, and for how much.
//
//     window(gc, gc.offline_shop_ui).open_shop(shop);
//     gc.offline_shop_ui->change(shop);  // after any news of it, also while the window is closed
//
// He buys exactly what he was asked about: when that changes before he has answered, the question goes.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "src/Player/market_records.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"

class GameClient;
class Question;

struct OfflineShop {
    u32 owner_vid = 0;                                    // of the shop itself, as it stands in the world
    bool is_owner = false;                                // the player's own: he can't buy there
    std::string titolo = {};                              // as on its sign, with the style's digit
    u32 visualizzazioni = 0, spettatori = 0;              // how often it was looked into, and by how many now
    u64 flag_slot = 0;                                    // the open places of the second page
    std::array<MarketItemRecord, MARKET_PLACES> oggetti;  // by place
};

class OfflineShopUI : public DraggableWindow, public EveryFrame {
public:
    static constexpr int COLS = 5;

    OfflineShopUI();
    void wire(GameClient& gc);

    void open_shop(const OfflineShop& shop);
    void change(const OfflineShop& shop);
    const OfflineShop& shop() const { return _shop; }

    void chiedi_acquisto(int place);
    void compra(int place);
    void chiudi_negozio();           // the player leaves it; hide_window() only hides it
    int primo_acquistabile() const;  // -1: there is nothing to buy
    bool esc_premuto() override;

    Signal<void(int place, const MarketItemRecord& ware)> item_bought;
    Signal<> shop_left;
    std::function<std::optional<Vec3>()> player_place = [] { return std::optional<Vec3>(); };

private:
    void update(double delta) override;
    void show_page(int page);
    void choose(int place);
    void show_info();
    bool can_be_bought(int place) const;

    OfflineShop _shop;
    int _chosen = -1;
    int _asked = -1;  // about what lies there
    Ref<Question> _question;
    std::optional<Vec3> _opened_at;  // he himself stood there

    Ref<Kalvo2Ui::Board> _board;
    Ref<Label> _seen;
    Ref<ItemGrid> _cells;
    Ref<Tabs> _pages;
    Ref<RichText> _info;
    Ref<Button> _buy;
};
