/*
 * Shows the kingdom of an account, as flag and coloured name, beside the account's own name. The
 * account is fixed by the constructor, while show() can be called again whenever the kingdom
 * changes.
 */
#include "src/UI/Intro/kingdom_row.h"

#include "src/Chat/testi_gioco.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Intro/intro_tables.h"

using namespace IntroStyle;

KingdomRow::KingdomRow(const std::string& account)
    : Panel({
          .min_size = {0, 46},
          .pointer = Pointer::ignore,
          .style = stile_9("ambra/inset_290x34.png", 6, {8, 6}),
      }) {
    add(row{.gap = 10}(
        _flag = picture_box{.place = centred, .min_size = {56, 34}},
        _name = etichetta({.font_size = 18}),
        etichetta({
            .share = 1,
            .text = account,
            .font_size = 17,
            .color = C_TEXT_DIM,
            .align = Align::right,
            .ellipsis = true,
        })
    ));
    // Starts without a kingdom: flag and name stay hidden until show() gets a number from 1 to 3.
    show(0);
}

void KingdomRow::show(int kingdom) {
    const bool chosen = kingdom >= 1 && kingdom <= NUM_REGNI;
    _flag->visible = _name->visible = chosen;
    if (!chosen) return;
    const Regno& regno = REGNI[kingdom];
    _flag->picture = tex(regno.bandiera);
    _name->text = testo(regno.chiave);
    _name->color = regno.colore;
    const bool blue = regno.colore.b > regno.colore.r;  // couldn't be read on dark wood
    // Set in both cases, because the row may have shown the blue kingdom before; the dark rim is
    // the one etichetta() gives.
    _name->outline_color = blue ? Color(0.75f, 0.85f, 1, 0.9f) : Color(0, 0, 0, 0.85f);
}
