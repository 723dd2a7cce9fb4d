/*
 * Shows a search field, a short list of hits and the details of one of them. _search() and
 * _change_tab() emit wiki_search, and the answer comes in through set_search_results(). The row
 * buttons are made once and reused: _offset says which result the first row shows, and
 * _refresh_result_rows() has to run after a change to it or to _results. A press goes through
 * _choose() to the item or monster method, which turns the entry into a Detail for show() to write
 * into the labels.
 */
#include "src/Spare/Windows/wiki_ui.h"

#include "engine/text/trim.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

// "Spada", " - Lv." and "30" give "Spada - Lv.30"; without a level the dash goes too, and "Spada"
// is left.
std::string with(const std::string& text, const std::string& between, const std::string& more) {
    return more.empty() ? text : text + between + more;
}

std::string lines(const std::vector<WikiEntry::Stat>& stats) {
    std::string text;
    for (const auto& [name, value] : stats) text += name + ": " + value + "\n";
    return text;
}

// {"Lupo", "5"} becomes "Lupo (5%)", and a chance that wasn't filled in "Lupo (?%)". The
// substitute text is for an empty list.
std::string lines(const std::vector<WikiEntry::Chance>& chances, const std::string& otherwise) {
    std::string text;
    for (const auto& [name, chance] : chances) text += name + " (" + chance + "%)\n";
    return text.empty() ? otherwise : text;
}

}  // namespace

WikiUI::WikiUI() : DraggableWindow({.name = "WikiUI", .pointer = Pointer::ignore, .visible = false}) {
    // The button is bound to the number of its row, not to a result; _choose() adds _offset when
    // it is pressed.
    const auto hit = [this](int number) {
        Row& made = _rows[number];
        return made.button = button{.visible = false, .pressed = {this, &WikiUI::_choose, number}}(margin{
                   .sides = {8, 3}}(column{.gap = 0}(
                   made.name = label{.ellipsis = true},
                   made.info = label{.font_size = 11, .color = GREY, .ellipsis = true}
               )));
    };
    const auto enter = [this](const std::string&) { _search(); };
    const auto page = [](Ref<Label>& text) {
        return panel{.share = 1, .style = theme.field.normal}(
            scroll{}(text = label{.font_size = 12, .upright = Upright::top, .wrap = true})
        );
    };
    add(board{
        .place = centred,
        .min_size = {620, 470},
        .title = "Wiki",
        .close = {this, &WikiUI::hide_window},
    }(column{.gap = 8}(
        row{}(
            _tabs = tabs{.titles = {"Item", "Mostri"}, .changed = {this, &WikiUI::_change_tab}},
            _keyword = line_edit{.share = 1, .placeholder = "Cerca...", .submitted = {this, enter}},
            button{.text = "Cerca", .pressed = {this, &WikiUI::_search}}
        ),
        row{.share = 1, .gap = 12}(
            column{.min_size = {240, 0}}(
                button{.text = "▲", .pressed = {this, &WikiUI::_scroll, -1}},
                column{.share = 1, .gap = 3}(
                    _nothing = label{.visible = false, .text = "Nessun risultato", .color = GREY},
                    each(VISIBLE_RESULTS, hit)
                ),
                button{.text = "▼", .pressed = {this, &WikiUI::_scroll, 1}}
            ),
            column{.share = 1, .gap = 6}(
                row{.gap = 8}(
                    panel{.min_size = {44, 44}, .style = theme.field.normal}(
                        _icon = label{.font_size = 22, .color = GOLD, .align = Align::centre}
                    ),
                    column{.share = 1, .gap = 0}(
                        _title = label{.font_size = 16, .color = GOLD, .ellipsis = true},
                        _subtitle = label{.font_size = 12, .color = GREY, .ellipsis = true}
                    )
                ),
                heading("Statistiche"),
                page(_stats),
                _drops_header = heading("Dove trovarlo"),
                page(_drops)
            )
        )
    )));
}

// ---- Searching ----

void WikiUI::_search() {
    const std::string keyword = trimmed(*_keyword->text);
    if (keyword.empty()) return;
    // The old hits stay until the answer comes, shown from the top. Emitting comes last, as a
    // listener may answer within the call and its results must stand.
    _offset = 0;
    _refresh_result_rows();
    wiki_search.emit(keyword, _tabs->chosen);
}

void WikiUI::_change_tab(int tab) {
    // Items and monsters share the rows and labels, so both are emptied before the new search goes
    // out. The other way round, an immediate answer would be wiped.
    set_search_results({});
    show({});
    if (!_keyword->text->empty()) wiki_search.emit(_keyword->text, tab);
}

void WikiUI::set_search_results(const std::vector<WikiEntry>& results) {
    _results = results;
    // A place far down the old list could lie past the end of the new one and leave the rows
    // blank.
    _offset = 0;
    _refresh_result_rows();
}

void WikiUI::_refresh_result_rows() {
    _nothing->visible = _results.empty();
    for (int row = 0; row < VISIBLE_RESULTS; ++row) {
        const auto& [button, name, info] = _rows[row];
        // With 10 results and an _offset of 2 the rows show places 2 to 9. With 3 results the last
        // five rows are hidden.
        button->visible = _offset + row < int(_results.size());
        if (!button->visible) continue;
        const WikiEntry& hit = _results[_offset + row];
        name->text = hit.name;
        info->text = with(hit.type, " - Lv.", hit.level);
        button->tooltip = hit.name;
    }
}

void WikiUI::_scroll(int rows) {
    // 10 results give 2, so the lowest view is still full; 8 or fewer give 0, and the list stands
    // still.
    const int last = std::max(0, int(_results.size()) - VISIBLE_RESULTS);
    _offset = std::clamp(_offset + rows, 0, last);
    _refresh_result_rows();
}

void WikiUI::_choose(int row) {
    // In range because a row without a result is hidden. The entry doesn't say whether it is an
    // item or a monster, so the tab decides.
    const WikiEntry& hit = _results[_offset + row];
    if (_tabs->chosen == TAB_ITEMS) show_item_detail(hit);
    else show_monster_detail(hit);
}

void WikiUI::clear() {
    // Emptied first, so that _change_tab() finds no keyword and sends no search.
    _keyword->text = "";
    _tabs->chosen = TAB_ITEMS;
    _change_tab(TAB_ITEMS);
    // The empty result list set by _change_tab() has just turned this on.
    _nothing->visible = false;
    hide_window();
}

// ---- What is known ----

void WikiUI::show_item_detail(const WikiEntry& item) {
    show({
        .icon = "I",
        .title = item.name,
        .subtitle = with(item.type.empty() ? "Oggetto" : item.type, " - Livello ", item.level),
        .stats = item.stats.empty() ? "Nessuna statistica disponibile" : lines(item.stats),
        .drops = lines(item.drops, "Informazioni non disponibili"),
    });
}

void WikiUI::show_monster_detail(const WikiEntry& monster) {
    std::vector<WikiEntry::Stat> stats = {
        {"HP", monster.hp},
        {"Attacco", monster.attack},
        {"Difesa", monster.defense},
        {"Esperienza", monster.exp},
    };
    // The four lines above appear for every monster, with "?" for what wasn't given; the element
    // only when it is known.
    if (!monster.element.empty()) stats.push_back({"Elemento", monster.element});
    stats.insert(stats.end(), monster.stats.begin(), monster.stats.end());
    // Level "25" and rank "Boss" give "Mostro Lv.25 - Boss"; with neither it reads "Mostro Lv.?".
    show({
        .icon = "M",
        .title = monster.name,
        .subtitle = with("Mostro Lv." + (monster.level.empty() ? "?" : monster.level), " - ", monster.rank),
        .stats = lines(stats),
        .drops = lines(monster.drops, "Nessun drop conosciuto"),
        .drops_header = "Drop",
    });
}

// Writes all six labels, so what a caller leaves out falls back to its default instead of keeping
// the previous entry's text.
void WikiUI::show(const Detail& detail) {
    _icon->text = detail.icon;
    _title->text = detail.title;
    _subtitle->text = detail.subtitle;
    _stats->text = detail.stats;
    _drops->text = detail.drops;
    _drops_header->text = detail.drops_header;
}
