/*
 * Fills a grid of three columns with a name, a bar and a number for each of four values. The
 * constructor lays out the cells once and keeps references to the bars' cells and the numbers;
 * show() then replaces what is in them and can be called again for another character.
 */
#include "src/UI/Intro/class_stats.h"

#include "src/Chat/testi_gioco.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Intro/intro_tables.h"

using namespace IntroStyle;

ClassStats::ClassStats(const Keys& names, const Keys& tooltips) : Grid({.columns = 3, .gap = 12, .row_gap = 6}) {
    for (size_t i = 0; i < names.size(); ++i) {
        const std::string tooltip = tooltips[i].empty() ? "" : testo(tooltips[i]);
        // Without a tooltip the cells let the pointer through.
        const Pointer pointer = tooltip.empty() ? Pointer::ignore : Pointer::pass;
        label name = etichetta({
            .min_size = {0, 24},
            .pointer = pointer,
            .tooltip = tooltip,
            .text = interfaccia(names[i]),
            .font_size = 17,
            .color = C_TEXT_DIM,
        });
        add(std::move(name));
        add(_bars[i] = control{.min_size = {80, 18}, .share = 1, .pointer = pointer, .tooltip = tooltip});
        label number = {.min_size = {26, 0}, .font_size = 17, .color = C_GOLD_DIM, .align = Align::right};
        add(_numbers[i] = etichetta(std::move(number)));
    }
}

void ClassStats::show(const std::array<int, 4>& values, int most) {
    for (size_t i = 0; i < values.size(); ++i) {
        for (Node* old : _bars[i]->children()) old->free();
        // barra_stat() asks for a width of 120, more than the 80 of its cell; clearing that lets
        // the cell decide.
        _bars[i]->add(barra_stat(values[i], most, STAT_COLORI[i])).min_size = Vec2();
        _numbers[i]->text = std::to_string(values[i]);
    }
}
