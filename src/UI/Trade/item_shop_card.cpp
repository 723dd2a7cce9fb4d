/*
 * Shows one article of the item shop with its price for the chosen count, and tells by signals
 * when the player wants to try or buy it. The constructor builds the controls, and refresh fills
 * them from the article and the count. Every change of the count passes through refresh, which
 * keeps it in range. The card does not watch the article: whoever changes it has to call refresh.
 */
#include "src/UI/Trade/item_shop_card.h"

#include "src/Chat/chat_codes.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Trade/item_shop_texts.h"

using namespace Kalvo2Ui;

namespace {

Vec2 size_of_card() { return is_touch_ui() ? Vec2(314, 118) : Vec2(262, 104); }
float button_height() { return for_fingers(26, 36); }

// Only the old price is struck through: a line through "(-25%)" would hide its minus.
TextRuns old_price(const std::string& price, int discount) {
    TextRuns runs;
    // The line break at the end puts the reduced price, which price_runs appends, on a line of its
    // own.
    for (TextRun run : from_chat_codes(formatta("ITEMSHOP_PRICE_WITH_DISCOUNT", price, discount) + "\n")) {
        const std::string text = run.text;
        // If a run doesn't contain the price, both ends fall on its length and the whole run stays
        // unstruck.
        const size_t begins = std::min(text.find(price), text.size());
        const size_t ends = std::min(begins + price.size(), text.size());
        // Reuses the copied run, so each piece keeps its colour. Empty pieces are dropped: "500
        // (-25%)" with the price "500" gives two runs, "500" struck and " (-25%)" plain.
        const auto add = [&](size_t from, size_t to, bool struck) {
            run.text = text.substr(from, to - from);
            run.struck = struck;
            if (from < to) runs.push_back(run);
        };
        add(0, begins, false);
        add(begins, ends, true);
        add(ends, text.size(), false);
    }
    return runs;
}

TextRuns price_runs(const ItemShopArticle& article, int count) {
    const i64 full = article.full_price(count);
    // Tokens come first, so an article sold for them is shown at its full price without a struck
    // one, whatever its discount.
    if (article.for_tokens()) return {{.text = in_tokens(full), .color = GOLD}};
    if (article.discount == 0) return from_chat_codes(in_coins(full));
    TextRuns runs = old_price(cifra(full), article.discount);
    const std::string reduced = formatta("ITEMSHOP_PRICE_ONLY_TEXT", cifra(article.price_of(count)));
    std::ranges::copy(from_chat_codes(reduced), std::back_inserter(runs));
    return runs;
}

BoxStyle frame() {
    return {
        .fill = {0, 0, 0, 0.28f},
        .border = {0.42f, 0.34f, 0.2f, 0.8f},
        .border_width = 1,
        .radius = 4,
        .padding = 6};
}

}  // namespace

ItemShopCard::ItemShopCard(std::shared_ptr<const ItemShopArticle> its_article)
    : Panel(panel{.min_size = size_of_card(), .style = frame()}), article(std::move(its_article)) {
    const int vnum = int(article->vnum);
    const auto step = [this](const char* sign, int more) {
        return button{
            .min_size = Vec2(button_height()),
            .text = sign,
            .style = theme.slot,
            .focusable = false,
            .pressed = {this, &ItemShopCard::add_to_count, more},
        };
    };
    const auto try_it = [this] { tried.emit(); };
    // Reads the count when pressed, not when the card is built.
    const auto want = [this] { wanted.emit(_count); };
    add(column{.gap = 4}(
        space{.share = 1}(
            row{.gap = 8}(
                panel{
                    .place = centred,
                    .min_size = {52, 52},
                    .pointer = Pointer::ignore,
                    .style = theme.slot.normal.box}(
                    picture_box{.place = centred, .min_size = {46, 46}, .picture = item_icon(vnum), .fit = Fit::keep}
                ),
                column{.share = 1, .gap = 1}(
                    label{.text = item_name(vnum), .font_size = for_fingers(13, 15), .color = GOLD, .ellipsis = true},
                    _price = rich_text{.font_size = for_fingers(FONT_SIZE, 14)}
                )
            ),
            button{.name = "Prova", .style = ButtonStyle(), .focusable = false, .pressed = {this, try_it}}
        ),
        row{.gap = 4}(
            step("-", -1),
            _count_label = label{.min_size = {26, 0}, .align = Align::centre},
            step("+", 1),
            space{.share = 1},
            _buy =
                button{
                    .min_size = {110, button_height()},
                    .text = semplice("ITEMSHOP_BUY"),
                    .font_size = 13,
                    .pressed = {this, want},
                }
        )
    ));
    // The count and the price have no text until this has run, so it must follow the building of
    // the controls.
    refresh();
}

void ItemShopCard::refresh() {
    // Needs most_at_once to give at least 1, as the upper bound may not lie below the lower.
    _count = std::clamp(_count, 1, article->most_at_once());
    _count_label->text = std::to_string(_count);
    _price->runs = price_runs(*article, _count);
    // Only buying is blocked; the count can still be changed and the price looked at.
    _buy->disabled = article->expired() || article->sold_out();
}

void ItemShopCard::add_to_count(int more) {
    // May step out of range for a moment: "-" at 1 gives 0, and refresh makes it 1 again.
    _count += more;
    refresh();
}
