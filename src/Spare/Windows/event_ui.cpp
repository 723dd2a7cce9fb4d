/*
 * Builds three tabs, for a calendar, a vote and a shop, and keeps references to the parts that
 * change later. The setters only write what the caller tells them into those parts. A vote or a
 * purchase changes nothing here: it goes out through event_action, and the caller answers with the
 * setters.
 */
#include "src/Spare/Windows/event_ui.h"

#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

EventUI::EventUI() : DraggableWindow({.name = "EventUI", .place = centred, .visible = false}) {
    add(board{.title = "Eventi", .close = {this, &EventUI::hide_window}}(tabs{
        .titles = {"Calendario", "Vote4Buff", "Gem Shop"}}(calendar(), vote(), gems())));
}

// Day 1 always stands below Monday.
std::unique_ptr<Column> EventUI::calendar() {
    constexpr const char* WEEK[] = {"Lun", "Mar", "Mer", "Gio", "Ven", "Sab", "Dom"};
    // Five weeks of seven cells. The last four, 31 to 34, have no day: they stay blank and are not
    // kept in _days.
    constexpr int CELLS = 35;
    const auto name = [&](int day) { return label{.text = WEEK[day], .font_size = 12, .align = Align::centre}; };
    const auto cell = [this](int number) {
        const std::string text = number < DAYS ? std::to_string(number + 1) : "";
        auto made = button{.min_size = {40, 32}, .text = text, .style = theme.slot}();
        if (number < DAYS) _days[number] = made.get();
        return made;
    };
    return column{}(
        grid{.columns = 7, .gap = 3}(each(std::size(WEEK), name), each(CELLS, cell)),
        label{.text = "Nessun evento selezionato", .color = GOLD}
    );
}

std::unique_ptr<Column> EventUI::vote() {
    constexpr const char* OPTIONS[] = {"EXP +30%", "DROP +20%", "Vazo +50%", "Difesa +15%"};
    const auto option = [&](int number) {
        // The number is copied, since the press comes long after this function has returned. It is
        // the option's place in OPTIONS, so a new order there changes what listeners receive.
        const auto cast = [=, this] { event_action.emit("vote", "cast", number); };
        return button{.text = OPTIONS[number], .pressed = {this, cast}};
    };
    return column{.gap = 8}(
        label{.text = "Vota per il prossimo buff del server!"},
        each(std::size(OPTIONS), option),
        _vote_timer = label{.text = "Prossimo voto tra: --:--"},
        _vote_result = label{.color = GOLD}
    );
}

std::unique_ptr<Column> EventUI::gems() {
    return column{.gap = 8}(
        _gem_balance = label{.text = "Gemme: 0", .color = GOLD},
        scroll{.min_size = {0, 180}, .share = 1}(_gem_items = column{})
    );
}

// Styles every day anew, so marks from an earlier call vanish. Days beyond the end of a short list
// count as days without an event.
void EventUI::set_events(const std::vector<bool>& has_event) {
    ButtonStyle golden = theme.slot;
    golden.normal.text = golden.hover.text = golden.normal.box.border = golden.hover.box.border = GOLD;
    for (size_t day = 0; day < _days.size(); ++day)
        _days[day]->style = day < has_event.size() && has_event[day] ? golden : theme.slot;
}

// Writes the time once and does not count down: 125 gives "02:05".
void EventUI::set_vote_timer(int seconds) {
    _vote_timer->text = fill_text("Prossimo voto tra: %02d:%02d", seconds / 60, seconds % 60);
}
void EventUI::set_vote_result(const std::string& buff_name) { _vote_result->text = "Buff attivo: " + buff_name; }
void EventUI::set_gem_balance(int gems) { _gem_balance->text = fill_text("Gemme: %d", gems); }

// Appends a row below the earlier ones. The item's id travels in the button's callback, so no list
// of items is kept.
void EventUI::add_gem_item(const std::string& item_name, int price, int item_id) {
    const auto buy = [=, this] { event_action.emit("gem", "buy", item_id); };
    _gem_items->add(row{.gap = 8}(
        label{.share = 1, .text = item_name, .ellipsis = true},
        label{.text = fill_text("%d Gem", price), .color = GOLD},
        button{.text = "Compra", .pressed = {this, buy}}
    ));
}
