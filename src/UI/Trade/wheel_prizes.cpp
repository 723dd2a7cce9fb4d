/*
 * Builds the column beside the wheel and fills its three parts: prizes, odds and recent wins. The
 * constructor makes a fixed number of slots and rows and keeps references to them; afterwards the
 * show methods only change what these contain. Lists that are too long are cut off at the end, and
 * places left over are emptied, so nothing of an earlier list remains.
 */
#include "src/UI/Trade/wheel_prizes.h"

#include "engine/text/utf8.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Trade/item_shop_texts.h"
#include "src/UI/Trade/wheel_tiers.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color EMPTY = {0, 0, 0, 0.3f};

label title(std::string_view key) {
    return {.text = semplice(key), .color = GOLD, .align = Align::centre, .ellipsis = true};
}

}  // namespace

Color color_of(WheelPrize::Rarity rarity) {
    // The rarity is the index, so the order has to be that of the enum. WheelPrize::color_of holds
    // the same three colours.
    constexpr Color COLORI_RARITA[] = {{0.78f, 0.74f, 0.66f}, {0.76f, 0.62f, 0.31f}, {0.96f, 0.84f, 0.54f}};
    return COLORI_RARITA[rarity];
}

WheelPrizes::WheelPrizes() : Column({.min_size = {310, 0}, .gap = 6}) {
    const auto rarity = [](const char* before, std::string_view key, WheelPrize::Rarity which) {
        return TextRun{.text = before + semplice(key), .color = color_of(which)};
    };
    const TextRuns rarities = {
        rarity("◆ ", "WHEEL_RARITY_COMMON", WheelPrize::COMMON),
        rarity("   ◆ ", "WHEEL_RARITY_RARE", WheelPrize::RARE),
        rarity("   ◆ ", "WHEEL_RARITY_EPIC", WheelPrize::SUPER_RARE),
    };
    const auto win = [this](int number) {
        return _wins[size_t(number)] = rich_text{.min_size = {0, 18}, .font_size = 12};
    };
    add(title("WHEEL_POSSIBLE_PRIZES"));
    // slot stores its controls in _slots while the grid is being built, so show_prizes may be
    // called as soon as the constructor is done.
    add(grid{.columns = 2, .gap = 8, .row_gap = 5}(each(int(_slots.size()), [this](int i) { return slot(i); })));
    add(separator{});
    add(title("WHEEL_PROBABILITY"));
    add(_odds = label{.font_size = FONT_SIZE, .align = Align::centre, .wrap = true});
    add(rich_text{.runs = rarities, .font_size = FONT_SIZE, .align = Align::centre});
    add(separator{});
    add(title("WHEEL_RECENT_WINS"));
    add(column{.gap = 2}(each(int(_wins.size()), win)));
}

std::unique_ptr<Control> WheelPrizes::slot(int number) {
    Slot& made = _slots[size_t(number)];
    return row{.min_size = {0, 40}, .share = 1, .gap = 6}(
        made.square =
            panel{
                .place = centred,
                .min_size = {38, 38},
                .pointer = Pointer::ignore,
                .style = BoxStyle{.fill = EMPTY, .radius = 3},
            }(made.icon = picture_box{.place = centred, .min_size = {32, 32}, .fit = Fit::keep}),
        column{.share = 1, .gap = 0}(
            made.name = label{.min_size = {94, 0}, .share = 1, .font_size = 12, .ellipsis = true},
            made.count = label{.share = 1, .font_size = 12, .color = GREY, .ellipsis = true}
        )
    );
}

void WheelPrizes::show_prizes(const std::vector<WheelPrize>& prizes) {
    constexpr size_t LETTERS = 15;
    constexpr Color DARKER = {0.4f, 0.4f, 0.4f};
    for (size_t i = 0; i < _slots.size(); ++i) {
        const auto& [square, icon, name, count] = _slots[i];
        const bool filled = i < prizes.size();
        // An empty slot gets a default prize, so that the colour of the name below can be asked
        // without a special case. Its vnum of 0 is in no list, which makes it COMMON.
        const WheelPrize prize = filled ? prizes[i] : WheelPrize();
        // The square takes the colour of the rarity at 0.4 of its strength, so the icon stands
        // out: a red of 0.78 becomes about 0.31.
        square->style = BoxStyle{.fill = filled ? color_of(prize.rarity()) * DARKER : EMPTY, .radius = 3};
        icon->picture = filled ? item_icon(prize.vnum) : Picture();
        name->text = filled ? cut_to_length(item_name(prize.vnum), LETTERS) : "";
        name->color = color_of(prize.rarity());
        count->text = filled ? fill_text("x%d", prize.count) : "";
    }
}

void WheelPrizes::show_odds(int tier) {
    // The tier has to be 1, 2 or 3, as wheel_tier gives null for other numbers and the result is
    // used at once. Tier 2 shows 10% for rare and 3% for the best prizes.
    const WheelTier& shown = *wheel_tier(tier);
    _odds->text = fill_text(
        "%s | %s: %s | %s: %s",
        semplice(shown.name),
        semplice("WHEEL_RARITY_RARE"),
        shown.rare,
        semplice("WHEEL_RARITY_EPIC"),
        shown.super_rare
    );
    _odds->color = shown.color;
}

void WheelPrizes::show_wins(const std::vector<WheelWin>& wins) {
    for (size_t i = 0; i < _wins.size(); ++i) {
        if (i >= wins.size()) {
            // Rows beyond the end of the list are emptied, or they would go on showing older
            // winners.
            _wins[i]->runs = TextRuns();
            continue;
        }
        const auto& [name, prize, number] = wins[i];
        const WheelTier* tier = wheel_tier(number);
        const std::string what = cut_to_length(item_name(prize.vnum), 12);
        // A tier that wheel_tier doesn't know still gives a row, with a question mark for its
        // letter and the default colour.
        _wins[i]->runs = TextRuns{
            {.text = fill_text("[%s]", std::string(1, tier ? tier->letter : '?')),
             .color = tier ? tier->color : Color()},
            {.text = fill_text(" %s: %s x%d", cut_to_length(name, 8), what, prize.count)},
        };
    }
}

void WheelPrizes::add_win(const std::string& name, const std::string& prize, const std::string& count, Color color) {
    // Each row takes over the one below it, from the top down, and the new win goes into the last:
    // A B C D E becomes B C D E and the new one. From the bottom up, E would be copied into all
    // the others.
    for (size_t i = 1; i < _wins.size(); ++i) _wins[i - 1]->runs = *_wins[i]->runs;
    _wins.back()->runs = TextRuns{{.text = name, .color = color}, {.text = ": " + count + "x " + prize}};
}
