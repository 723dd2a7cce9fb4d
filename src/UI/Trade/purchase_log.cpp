/*
 * Shows the purchases as a table of five columns in a scrolling page. PurchaseLog::show() clears
 * the page, sorts its own copy of the rows and lets the helpers above it turn each row into cells.
 * The Unix time only decides the order; what he reads is made from the date text.
 */
#include "src/UI/Trade/purchase_log.h"

#include <algorithm>

#include "engine/text/split.h"
#include "src/Chat/chat_codes.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Trade/item_shop_texts.h"

using namespace Kalvo2Ui;

namespace {

// The wheel is tested first, as its vnum stands for no item. A count of 3 adds "x3" right after
// the name, a count of 1 adds nothing.
std::string bought(const ItemShopLogRow& row) {
    if (row.vnum == ItemShopLogRow::WHEEL_VNUM_ACQUISTO) return semplice("ITEMSHOP_WHEEL_PURCHASE");
    return item_name(row.vnum) + (row.count > 1 ? fill_text("x%d", row.count) : "");
}

std::string paid(const ItemShopLogRow& row) {
    if (row.currency == ItemShopArticle::VALUTA_GETTONE) return in_tokens(row.price);
    return without_codes(formatta("PURCHASES_PRICE_TEXT", cifra(row.price)));
}

label cell(std::string text, Color color = theme.text, bool bold = false) {
    return {.share = 1, .text = std::move(text), .font_size = 13, .bold = bold, .color = color, .ellipsis = true};
}

}  // namespace

std::string shown_date(std::string_view date) {
    const std::vector<std::string_view> pieces = split(date, ' ');
    const std::vector<std::string_view> day = split(pieces[0], '-');
    // "2027-01-31" splits into 2027, 01 and 31 and is put together backwards. Without a time
    // behind it, or with other than three parts, the whole becomes "None".
    if (pieces.size() < 2 || day.size() != 3) return "None";
    const std::vector<std::string_view> time = split(pieces[1], ':');
    const std::string shown = fill_text("%s/%s/%s ", day[2], day[1], day[0]);
    return time.size() == 3 ? shown + fill_text("%s:%s", time[0], time[1]) : shown;
}

PurchaseLog::PurchaseLog() : Scroll(scroll{.name = "Registro"}) { add(_page = column{.gap = 10}); }

void PurchaseLog::show(std::vector<ItemShopLogRow> rows) {
    for (Node* old : _page->children()) old->free();
    // Rows of the same second keep the order in which they came.
    std::ranges::stable_sort(rows, std::greater(), &ItemShopLogRow::time);
    Grid& table = _page->add(grid{.columns = 5, .gap = 16, .row_gap = 7});
    for (const char* key :
         {"PURCHASES_DATE", "PURCHASES_ACCOUNTID", "PURCHASES_IP", "PURCHASES_ITEMBOUGHT", "PURCHASES_PRICE"})
        table.add(cell(semplice(key), GRIGIO_TESTO, true));
    for (const ItemShopLogRow& row : rows) {
        table.add(cell(shown_date(row.date)));
        table.add(cell(row.account));
        table.add(cell(row.address));
        table.add(cell(bought(row), GOLD));
        table.add(cell(paid(row), GOLD));
    }
    if (rows.empty()) _page->add(label{.text = semplice("TREVALO_GENERIC_LIST_EMPTY_HEADER"), .align = Align::centre});
}
