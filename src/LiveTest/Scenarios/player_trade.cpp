// Trades with another player. One client begins and gives; the other, which may be a second one of these, agrees.
//
//     --live-test-scambio=Odo:500:0    offers Odo 500 coins and what lies in cell 0 of the bag
//     --live-test-scambio=Odo:500:x    and the first thing that can be given
//     --live-test-scambio-accetta      waits for an offer
#include <boost/algorithm/string/replace.hpp>

#include "engine/net/packet.h"
#include "engine/platform/platform.h"
#include "engine/text/numbers.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/heard_line.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/Packets/item_fields.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/exchange_ui.h"

// Plays either side of a trade by using the windows as a player would, and logs what the windows
// and the server report. The tasks started at the beginning run side by side and find each other
// through the trade window: one side keeps asking until the menu entry could be pressed, the other
// waits for a question, and both go on once the window is open. Both sides end in the same loop
// that accepts until the window closes. Meanwhile each frame answers the window's own question for
// confirmation, and the server's END packet starts the comparison of the gold before and after.
class LiveTestScambio : public Scenario {
public:
    explicit LiveTestScambio(GameClient& game_client) : Scenario(game_client, "SCAMBIO") {}

private:
    struct Wanted {
        std::string partner;
        i64 gold = 0;
        std::optional<std::string> item = {};
    };

    void entered() override {
        fight_rests = true;  // whoever walks away leaves the trade
        gc.network_manager.packet_received.connect(this, &LiveTestScambio::hear);
        remember_gold();
        const std::string offer = live_test_option("--live-test-scambio=").value_or("");
        const bool accepts = live_test_option("--live-test-scambio-accetta").has_value();
        log("prove attive: scambio='%s' accetta=%s", offer, accepts);
        const std::vector<std::string> words = pieces(offer, ':');
        if (!words.empty()) {
            Wanted wanted = {.partner = words[0]};
            // An amount that cannot be read becomes 0, and then no gold is offered. "Odo:500:0"
            // gives the partner Odo, 500 and the item "0".
            if (words.size() > 1) wanted.gold = read_number<i64>(words[1]).value_or(0);
            if (words.size() > 2) wanted.item = words[2];
            // Neither task is waited for here: give sleeps until the window that begin asks for is
            // open.
            begin(wanted.partner);
            give(wanted);
        }
        if (accepts) take();
    }

    // Null while the window is not shown. The window can close during any wait, so the steps ask
    // anew after waiting instead of keeping the pointer.
    ExchangeUI* open() const { return is_shown(gc.exchange_ui) ? &*gc.exchange_ui : nullptr; }

    // ---- The one who begins ----

    Task begin(std::string partner) {
        constexpr double FIRST = 12, AGAIN = 6;
        // The first try comes at second 12, after the gold was noted at second 3. A menu that
        // could not be pressed is tried again 6 seconds later.
        for (co_await at(FIRST); !press_in_menu("", partner, "TARGET_MENU_TRADE");) co_await pause(AGAIN);
    }

    Task give(Wanted wanted) {
        co_await until([this] { return open(); });
        const double opened = clock();
        // Times count from the opening of the window: gold after 2 seconds, the item after 3.5,
        // the picture after 5, and accepting after 7, when the offer is complete.
        co_await at(opened + 2);
        if (open() && wanted.gold > 0) offer_gold(wanted.gold);
        co_await at(opened + 3.5);
        if (open() && wanted.item) offer_item(*wanted.item);
        co_await at(opened + 5);
        if (open()) photograph();
        co_await at(opened + 7);
        accept();
    }

    void offer_gold(i64 amount) {
        open()->apri_vazo();
        // The question exists only once the gold dialog was asked for, so the order of these two
        // lines matters.
        Question* question = open()->domanda_vazo();
        if (!question) return log("dialogo vazo non aperto");
        log("dialogo vazo aperto (max '/ %d'): scrivo %d e premo OK", open()->vazo_posseduti(), amount);
        question->descendant<LineEdit>()->text = std::to_string(amount);
        // The amount must be in the field before the answer is given, for the answer sends the
        // dialog off with what stands there.
        question->answer(0);
    }

    int cell_for(const std::string& wanted) const {
        // A number is taken as the cell even if nothing lies in it; other text means the first
        // item in the bag that may be given. -1 says there is none.
        if (const auto cell = read_number<int>(wanted)) return *cell;
        for (const ItemCell cell : gc.items.filled(ItemPlace::bag))
            if (gc.items.at(cell)->may_be_given()) return cell.number;
        return -1;
    }

    void offer_item(const std::string& wanted) {
        if (!gc.inventory_ui) return;
        const int cell = cell_for(wanted);
        if (cell < 0) return log("nessun oggetto scambiabile nell'inventario");
        const int vnum = gc.items.vnum_at({ItemPlace::bag, cell});
        log("tocco l'oggetto dell'inventario cella %d: %s", cell, vnum ? std::to_string(vnum) : "vuota");
        gc.inventory_ui->cells->click(cell);
        // A click that merely picked the item up would leave it in the hand. An empty hand is
        // therefore told as a click the trade has used.
        log("tocco usato dallo scambio: %s", !gc.items.in_hand);
    }

    // ---- The one who waits ----

    bool agrees() {  // if somebody asks
        // Answers while it looks, so a call has an effect: the wait in take ends with the question
        // already agreed to.
        auto* question = gc.ui_container.child<Question>();
        if (question) question->answer(0);
        return question != nullptr;
    }

    Task take() {
        constexpr double PATIENCE = 12;
        // Ends with an open window or an answered question. In the second case the window is still
        // to come, hence the second wait.
        co_await until([this] { return open() || agrees(); });
        co_await until([this] { return open(); });
        // Goes on when he has offered something, when the window closes, or after 12 seconds, so
        // an empty offer does not hold the trade up.
        co_await within(PATIENCE, [this] { return !open() || !open()->suo.empty(); });
        const double offered = clock();
        co_await at(offered + 1);
        if (open()) photograph();
        co_await at(offered + 2);
        accept();
    }

    // ---- Both ----

    void photograph() {
        const std::string account = platform.argument("--user").value_or("pg");
        // Account and running number are in the name, so that two clients with different accounts
        // keep their pictures apart.
        log("screenshot %s", take_picture(fill_text("scambio_%s_%d.png", account, ++_pictures)));
    }

    // Again, when the other has changed his offer meanwhile.
    Task accept() {
        constexpr double AGAIN = 3;
        for (; open(); co_await pause(AGAIN)) {
            // Fetched anew in each round, since the window may be gone after the pause.
            const ExchangeUI::Offer &mine = open()->mio, &his = open()->suo;
            if (mine.accetto) continue;
            constexpr auto LINE = "premo la freccia Accetta (mio %d vazo %d oggetti, suo %d vazo %d oggetti)";
            log(LINE, mine.vazo, mine.items.size(), his.vazo, his.items.size());
            open()->premi_accetta();
        }
    }

    void each_frame(double) override {
        if (!gc.exchange_ui) return;
        // This runs in each frame, so an event is told once, when it differs from the last one.
        if (gc.exchange_ui->ultimo_evento != _last_event) {
            _last_event = gc.exchange_ui->ultimo_evento;
            log("finestra: %s", _last_event);
        }
        if (Question* question = gc.exchange_ui->conferma()) {
            log("conferma '%s': premo Si'", boost::replace_all_copy(question->text(), "\n", " / "));
            question->answer(0);
        }
    }

    Task remember_gold() {
        co_await at(3);
        _gold_before = gc.points[POINT_GOLD];
        log("vazo all'inizio: %d", _gold_before);
    }

    Task tell_difference() {
        // Gives the new sum of gold three seconds to arrive. From 1000 to 500 the line then shows
        // -500.
        co_await pause(3);
        const i64 gold = gc.points[POINT_GOLD];
        log("vazo dopo lo scambio: %d (inizio %d, differenza %+d)", gold, _gold_before, gold - _gold_before);
        fight_rests = false;
    }

    // ---- What the server says meanwhile ----

    void hear(int opcode, BytesView data) {
        // The length is checked before the fields are read; a shorter packet is treated like any
        // other line.
        if (opcode == GC_EXCHANGE && data.size() >= Exchange::LEAST_LENGTH) return hear_trade({{data}});
        const HeardLine line(opcode, data);
        if (line.kind == HeardLine::information) log("server chat info: %s", line.text);
    }

    void hear_trade(const Exchange& p) {
        constexpr const char* KINDS[] =
            {"START", "ITEM_ADD", "ITEM_DEL", "GOLD_ADD", "ACCEPT", "END", "ALREADY", "LESS_GOLD"};
        // A kind beyond the eight names is shown as its number instead of reading past the table.
        const std::string kind = p.kind < std::size(KINDS) ? KINDS[p.kind] : std::to_string(p.kind);
        constexpr auto LINE = "server GC_EXCHANGE %s is_me=%d arg1=%d cella=%d quantita'=%d (%d byte)";
        log(LINE, kind, p.mine, p.value, p.position, p.count, p.length());
        if (p.kind == Exchange::END) tell_difference();
    }

    i64 _gold_before = -1;
    std::string _last_event;
    int _pictures = 0;
};

template MadeScenario made<LiveTestScambio>(GameClient& gc);
