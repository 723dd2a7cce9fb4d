/*
 * Lays out twelve lines of text in a panel: a headline, a few words of advice, and three pairs of
 * a title and an amount. The constructor decides by number how each line looks, and show fills in
 * the texts by the same numbers, so the two have to change together. show leaves visible as it is.
 */
#include "src/UI/Trade/wheel_limits.h"

#include "engine/text/trim.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Trade/item_shop_texts.h"

using namespace Kalvo2Ui;

namespace {

BoxStyle frame() {
    BoxStyle made = theme.panel;
    made.padding = {20, 14};
    return made;
}

}  // namespace

WheelLimits::WheelLimits() : Panel({.name = "Limiti", .place = centred, .visible = false, .style = frame()}) {
    const auto line = [this](int number) {
        const bool first = number == 0;
        // These are the places where show puts amount(0), amount(1) and amount(2).
        const bool amount = number == 5 || number == 7 || number == 9;
        return _lines[size_t(number)] = label{
                   .name = fill_text("Riga%d", number),
                   .font_size = first ? 17.0f : 13.0f,
                   .color = first || amount ? GOLD : theme.text,
                   .align = Align::centre,
                   .wrap = true,
               };
    };
    add(column{.min_size = {440, 0}, .gap = 6}(each(int(_lines.size()), line)));
    add(button{
        .place = pinned({1, 0}),
        .min_size = {26, 26},
        .text = "X",
        .pressed = {this, [this] { visible = false; }},
    });
}

void WheelLimits::show(const WheelSpendings& spendings) {
    const auto amount = [&](size_t period) {
        // The period counts from 0: day, week, month. With 50 spent of 200 the line reads 50 / 200
        // and the word for the coins.
        const auto& [spent, limit] = spendings[period];
        return fill_text("%s / %s %s", cifra(spent), cifra(limit), trimmed(semplice("WHEEL_COINS")));
    };
    const std::string lines[] = {
        semplice("WHEEL_RESPONSIBLE"),
        semplice("WHEEL_ETHICAL_MSG1"),
        semplice("WHEEL_ETHICAL_MSG2"),
        semplice("WHEEL_ETHICAL_MSG3"),
        semplice("WHEEL_DAILY_LIMIT"),
        amount(0),
        semplice("WHEEL_WEEKLY_LIMIT"),
        amount(1),
        semplice("WHEEL_MONTHLY_LIMIT"),
        amount(2),
        semplice("WHEEL_ETHICAL_FOOTER1"),
        semplice("WHEEL_ETHICAL_FOOTER2"),
    };
    // lines needs at least as many entries as _lines, as this loop runs by the latter.
    for (size_t i = 0; i < _lines.size(); ++i) _lines[i]->text = lines[i];
}
