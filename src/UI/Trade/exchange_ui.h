// A trade between two players: what each of them offers, side by side, and whether he agrees.
//
//     window(gc, gc.exchange_ui).start_exchange({"Odo", 22, 2}, own_race);
//     gc.exchange_ui->set_item(ExchangeUI::HIS, 0, item);
//     gc.exchange_ui->set_accept(ExchangeUI::HIS, true);
//
// The server runs it: what the player does is only asked for, and shows once the server tells it.
//
// Nobody agrees to what he hasn't seen. After every change of the other's offer the player has to look for a moment
// before he can agree, and a question about the old offers is gone.
#pragma once

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/uses_bag_items.h"

class GameClient;
class PlayerPoints;
class Question;

class ExchangeUI : public DraggableWindow, public UsesBagItems, public EveryFrame {
public:
    static constexpr int COLUMNS = 6, ROWS = 4, EXCHANGE_ITEM_MAX_NUM = COLUMNS * ROWS;
    enum Side { HIS, MINE };

    ExchangeUI();
    void wire(GameClient& gc);

    // ---- What the server tells ----
    struct Trader {
        std::string name = {};
        int level = 0;
        int race = 0;
    };
    void start_exchange(const Trader& partner, int own_race);
    void set_item(Side side, int position, const ItemRecord& item, std::optional<int> bag_cell = {});
    void remove_item(Side side, int position);
    void set_gold(Side side, i64 amount);
    void set_accept(Side side, bool accepted);
    void end_exchange();

    struct Offer {
        std::map<int, ItemRecord> items = {};  // by position
        i64 vazo = 0;
        bool accetto = false;
        bool empty() const { return items.empty() && vazo == 0; }
    };
    Offer mio, suo;
    std::vector<std::string> registro;  // what has happened, as the player reads it
    std::string ultimo_evento;          // the last line in the program's log

    // ---- What the player does ----
    Signal<void(int position, int bag_cell)> item_offered;
    Signal<void(i64 amount)> vazo_offerti;
    Signal<> exchange_accept;
    Signal<> exchange_cancel;
    Signal<void(const std::string& text)> message;  // to him

    bool aggiungi_da_inventario(int bag_cell);  // false: it isn't for the trade
    void premi_accetta();
    void apri_vazo();
    Question* conferma() const;      // null: he isn't asked whether he gives for nothing
    Question* domanda_vazo() const;  // or how much money he offers
    i64 vazo_posseduti() const;

private:
    struct Half {
        Ref<PictureBox> face;
        Ref<Label> name, level;
        Ref<ItemGrid> cells;
    };
    std::unique_ptr<Column> half(Half& shown, std::unique_ptr<Control> money);
    Offer& offer(Side side) { return side == MINE ? mio : suo; }
    void offer_changed(Side side);
    void show_offers();
    void add_line(std::string line);
    void mark_bag();
    void accept();
    void premi_chiudi();
    void receive(int position, const CarriedItem& item);
    bool use_from_bag(int cell) override { return aggiungi_da_inventario(cell); }
    bool esc_premuto() override { return false; }  // nobody leaves a trade by mistake
    void update(double delta) override;
    void watch_distance();
    template <class... Values> void log(std::string_view pattern, const Values&... values);

    Ref<Kalvo2Ui::Board> _board;
    Half _his, _own;
    Ref<Label> _his_money;
    Ref<Button> _own_money, _arrow;
    Ref<PictureBox> _his_arrow;
    Ref<Label> _lines;
    Ref<Question> _confirmation, _money_question;

    const PlayerItems* _items = nullptr;
    const PlayerPoints* _points = nullptr;
    std::function<std::optional<Vec2>()> _where;           // the player stands, in metres

    std::string _partner;
    std::map<int, int> _locked;    // by position, the cells of the bag whose things he offers
    double _seen_at = 0;           // from then on he knows the other's offer
    bool _asked = false;           // the server has yet to hear that he agrees
    std::optional<Vec2> _started;  // there
};
