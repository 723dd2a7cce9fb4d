/*
 * Searches the players' shops for an item and buys several hits at once. Typed words become a
 * vnum, search() emits ricerca with it, and the answer enters through ricevi_risultati(), which
 * fills risultati. Pressed rows are kept in _chosen as indices into risultati, so it must be
 * cleared whenever the results are replaced. chiedi_acquisto() checks the choice and asks him;
 * compra() then emits acquisto for each ware and marks it as bought before the server has
 * answered.
 */
#include "src/UI/Trade/shop_search_ui.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/text/numbers.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/item_name_search.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color BOUGHT = {0.5f, 0.5f, 0.5f};

}  // namespace

ShopSearchUI::ShopSearchUI() : DraggableWindow({.name = "ShopSearchUI", .pointer = Pointer::ignore, .visible = false}) {
    const auto search_typed = [this] { cerca_testo(_field->text); };
    const auto choose_suggestion = [this](int row) {
        // A copy, which stays whole even if the new text in the field replaces the suggestions.
        // For the same reason the list is hidden only after the text is set.
        const ListItem chosen = (*_suggestions->items)[size_t(row)];
        _field->text = chosen.text;
        _suggested->visible = false;
        search(chosen.id, 0);
    };
    // A text equal to its key counts as not translated, and the field then shows no hint.
    const std::string hint = translated("SHOPSEARCH_SEARCH_TEXT");
    add(board{
        .place = centred,
        .min_size = {640, 480},
        .title = translated("SHOP_SEARCH_TITLE"),
        .close = {this, &ShopSearchUI::hide_window},
    }(column{.gap = 8}(
        row{.gap = 8}(
            _field =
                line_edit{
                    .share = 1,
                    .placeholder = hint == "SHOPSEARCH_SEARCH_TEXT" ? "" : hint,
                    .clear_button = true,
                    .changed = {this, &ShopSearchUI::suggest},
                    .submitted = {this, &ShopSearchUI::cerca_testo},
                },
            button{
                .name = "Cerca",
                .min_size = {110, 0},
                .text = translated("SHOPSEARCH_SEARCH_BTN"),
                .pressed = {this, search_typed},
            }
        ),
        space{.share = 1}(
            scroll{}(_rows = item_list{.several = true, .pressed = {this, &ShopSearchUI::press}}),
            _suggested =
                panel{
                    .place = stretched({0, 0}, {1, 0}),
                    .visible = false,
                }(_suggestions = item_list{.pressed = {this, choose_suggestion}})
        ),
        row{.gap = 8}(
            _back =
                button{.min_size = {36, 0}, .text = "<", .disabled = true, .pressed = {this, &ShopSearchUI::turn, -1}},
            _status = label{.share = 1, .font_size = 13, .color = GRIGIO_TESTO, .align = Align::centre},
            _on = button{.min_size = {36, 0}, .text = ">", .disabled = true, .pressed = {this, &ShopSearchUI::turn, 1}},
            button{
                .name = "Acquista",
                .min_size = {110, 0},
                .text = translated("SHOPSEARCH_BUY_BTN"),
                .pressed = {this, &ShopSearchUI::chiedi_acquisto},
            }
        )
    )));
}

// ---- Searching ----

void ShopSearchUI::suggest(const std::string& typed) {
    constexpr size_t SUGGERIMENTI = 8;
    std::vector<ListItem> items;
    for (const ItemSuggestion& one : suggest_items(typed, SUGGERIMENTI))
        items.push_back({.text = one.label, .id = one.vnum, .icon = item_icon(one.vnum)});
    // A single suggestion that he has already typed in full, in capitals or not, tells him nothing
    // new, so the list is hidden.
    const bool typed_out = items.size() == 1 && in_small_letters(items[0].text) == in_small_letters(typed);
    _suggestions->items = items;
    _suggested->visible = !items.empty() && !typed_out;
}

void ShopSearchUI::cerca(const std::string& text) {
    show_window();
    // A number is taken as the vnum itself and goes past the search by name; the field keeps its
    // text then.
    if (const auto vnum = read_number<int>(text)) return search(*vnum, 0);
    _field->text = text;
    cerca_testo(text);
}

void ShopSearchUI::cerca_testo(const std::string& text) {
    _suggested->visible = false;
    // Blank text is sent as a search too, with vnum 0.
    if (trimmed(text).empty()) return search(0, 0);
    const std::vector<ItemSuggestion> found = suggest_items(text, 1);
    if (!found.empty()) {
        _field->text = found[0].label;  // others may fit his words, too: he sees which one it was
        return search(found[0].vnum, 0);
    }
    _status->text = translated("SHOPSEARCH_NO_ITEM_NAME");
    log_line("[CercaOggetti] nessun oggetto con il nome '%s': ricerca non inviata", text);
}

void ShopSearchUI::search(int vnum, int page) {
    ricerca.emit(vnum, page);
    // Kept for turn(), which asks for another page of the same item even if he has typed something
    // else since. pagina changes only with the answer, so turning counts from the page that he
    // sees.
    ultimo_vnum = vnum;
    in_attesa = true;
    _searched_at = now();
    _status->text = translated("SHOPSEARCH_SEARCHING");
    const std::string name = item_name(vnum);
    log_line("[CercaOggetti] CG_SHOP_SEARCH vnum=%d (%s) pagina=%d", vnum, name.empty() ? "-" : name, page);
}

void ShopSearchUI::turn(int way) {
    const int page = pagina + way;
    // Forward needs a hit to begin the page with: for 25 hits at, say, 10 a page, page 2 starts at
    // 20 and is asked for, page 3 would start at 30 and is not. Back only needs a page number that
    // isn't negative.
    if (page >= 0 && (way < 0 || page * PAGE_SIZE < totale)) search(ultimo_vnum, page);
}

void ShopSearchUI::update(double) {
    constexpr double LONGEST_WAIT = 10;
    // After ten seconds without an answer the message about searching goes away. A later answer is
    // still shown, as ricevi_risultati() doesn't ask for in_attesa.
    if (!in_attesa || now() - _searched_at <= LONGEST_WAIT) return;
    in_attesa = false;
    _status->text = "";
}

void ShopSearchUI::ricevi_risultati(int page, int all, const std::vector<MarketItemRecord>& hits) {
    pagina = page;
    totale = all;
    risultati.clear();
    for (const MarketItemRecord& hit : hits) risultati.push_back({hit});
    // The row numbers in it belonged to the old results.
    _chosen.clear();
    in_attesa = false;
    ++ricevuti;
    log_line("[CercaOggetti] risultati: pagina %d, %d oggetti in pagina, %d in totale", page, hits.size(), all);
    show_hits();
    show_status();
}

// ---- What was found ----

std::string ShopSearchUI::row_text(const Hit& hit) const {
    return fill_text(
        "%s%s  -  %s  -  %s: %s",
        item_name(hit.item),
        hit.item.count > 1 ? fill_text(" x%d", hit.item.count) : "",
        vazo(hit.price),
        translated("PRIVATESHOPSEARCH_SELLER"),
        hit.buyer
    );
}

void ShopSearchUI::show_hits() {
    std::vector<ListItem> items;
    for (int row = 0; const Hit& hit : risultati) {
        ListItem item = {.text = row_text(hit), .icon = item_icon(hit.item.vnum)};
        if (hit.comprato) item.color = BOUGHT;
        // The new items replace the old ones together with their marks, so the marks are set again
        // from _chosen. row counts up here, once for each hit.
        item.selected = std::ranges::count(_chosen, row++) > 0;
        items.push_back(item);
    }
    _rows->items = items;
}

void ShopSearchUI::show_status() {
    _back->disabled = pagina == 0;
    // The same rule as in turn(). Both buttons are set before the return for an empty result, so
    // they are right in that case too.
    _on->disabled = (pagina + 1) * PAGE_SIZE >= totale;
    if (risultati.empty()) return void(_status->text = translated("SHOPSEARCH_EMPTY_RESULT"));
    // Rounds up: 25 hits at 10 a page are 2 full pages and 1 more.
    const int pages = std::max(1, totale / PAGE_SIZE + (totale % PAGE_SIZE > 0));
    _status->text = translated("SHOPSEARCH_TOTAL_FOUND", totale) + "   " +
                    translated("SHOPSEARCH_PAGE_OF", pagina + 1, pages);
}

// ---- Buying ----

void ShopSearchUI::scegli(int row) {
    if (row < 0 || row >= int(risultati.size())) return;
    // Only ever adds: calling it twice for a row leaves the row chosen, while press() would take
    // it back.
    if (std::ranges::count(_chosen, row) == 0) _chosen.push_back(row);
    _rows->select(row);
}

void ShopSearchUI::press(int row) {
    // A ware already bought loses its mark in the list again and doesn't get into _chosen.
    if (risultati[size_t(row)].comprato) return _rows->select(row, false);
    // If nothing was erased, the row wasn't chosen yet, so it is added.
    if (!std::erase(_chosen, row)) _chosen.push_back(row);
}

void ShopSearchUI::chiedi_acquisto() {
    constexpr double BETWEEN = 5;
    if (now() - _asked_at < BETWEEN) return avviso.emit(translated("SHOPSEARCH_NEED_WAIT"));
    // Set before the other checks, so an attempt that ends for lack of wares or money starts the
    // five seconds as well. One turned away for being too early doesn't prolong them.
    _asked_at = now();
    std::vector<MarketItemRecord> wares;
    i64 sum = 0;
    for (const int row : _chosen) {
        const Hit& hit = risultati[size_t(row)];
        // scegli() doesn't look at comprato, so bought wares are left out here.
        if (hit.comprato) continue;
        wares.push_back(hit);
        sum += hit.price;
    }
    if (wares.empty()) return avviso.emit(translated("SHOPSEARCH_NEED_LIST"));
    if (sum > denaro()) return avviso.emit(translated("SHOPSEARCH_NOT_ENOUGH_MONEY"));
    const std::string question = translated("SHOPSEARCH_BUY_QUESTION", wares.size(), grouped(sum));
    // The question keeps its own copy of the wares. A yes buys what it named for that sum, even if
    // new results or another choice have come meanwhile.
    ask(*this, question + "\n" + translated("OFFLINESHOP_BUY_DIALOG"), [this, wares] { compra(wares); });
}

void ShopSearchUI::compra(const std::vector<MarketItemRecord>& wares) {
    for (const MarketItemRecord& ware : wares) {
        acquisto.emit(ware);
        // Looks for the ware by its value and not by row, as the results may be others by the time
        // he answers. If it is no longer among them, nothing is marked.
        for (Hit& hit : risultati)
            if (ware == hit) hit.comprato = true;
    }
    _chosen.clear();
    show_hits();
}

// Which one it was, the server doesn't say: he may try all of them again.
void ShopSearchUI::acquisto_rifiutato() {
    // Takes back what compra() marked too early. The choice itself doesn't return, as compra() has
    // cleared _chosen, so he has to pick the wares again.
    for (Hit& hit : risultati) hit.comprato = false;
    show_hits();
}
