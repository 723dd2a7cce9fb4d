// What the player answers with on a dialog's board: a button below the lines, a field, or one of several choices.
#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Quests/dialog_board.h"

namespace {

// Glass over the board, or a shadow on a letter's paper.
ButtonStyle glass(Color shade, Color edge, Color text) {
    // The states share their colours and differ only in how opaque the fill and the border are.
    const auto box = [&](float fill, float border) {
        return BoxStyle{
            .fill = {shade.r, shade.g, shade.b, fill},
            .border = {edge.r, edge.g, edge.b, border},
            .border_width = 1,
            .radius = 3,
            .padding = {8, 2},
        };
    };
    return {
        .normal = {box(0.15f, 0.35f), text},
        .hover = {box(0.35f, 0.8f), text},
        .pressed = {box(0.08f, 0.8f), text},
        .disabled = {box(0.05f, 0.1f), text},
        .focus = box(0.15f, 0.8f),
    };
}
ButtonStyle light_button() { return glass({0.85f, 0.82f, 0.78f}, {0.97f, 0.87f, 0.6f}, {}); }
ButtonStyle dark_button() { return glass({0.12f, 0.08f, 0.04f}, {0.2f, 0.12f, 0.05f}, {0, 0, 0}); }

}  // namespace

// Places a control from the top middle of the page and remembers in `_taken` how far down the
// lowest one reaches, so that choices can start below it. `y` and the size are read before
// `options` is moved.
template <Description Options> auto& DialogBoard::put(Options options, float from_middle, float y) {
    options.place = {.parent_point = {0.5f, 0}, .offset = {from_middle, y}};
    _taken = std::max(_taken, y + options.min_size.y);
    return _page->add(std::move(options));
}

void DialogBoard::_bottone_sotto(Below kind) {
    // Indexed by `kind`, so the order must match the values of Below.
    constexpr const char* CAPTIONS[] = {"", "UI_NEXT", "UI_OK", "UI_CANCEL"};
    constexpr Vec2 BUTTON = {100, 26};
    constexpr float DISTANCE = 21;
    if (!present_line().text->empty()) _a_capo();
    go_below();
    _y += DISTANCE;
    button below = {
        .min_size = BUTTON,
        .text = testo(CAPTIONS[kind]),
        .font_size = FONT,
        .ellipsis = true,
        .style = _look == LETTER ? dark_button() : light_button(),
        .pressed = {this, [this] { pressed.emit(); }},
    };
    // Half the width to the left centres the button: 100 wide, it starts at -50. max() keeps it
    // from covering the text when that reaches further down.
    _first = put(std::move(below), -BUTTON.x / 2, std::max(_sy + _y, under_text()));
    _tipo_next = kind;
    take_keys();
}

void DialogBoard::_su_input() {
    constexpr int MOST_CHARACTERS = 30;
    constexpr float WIDTH = 200, ABOVE = 15, BELOW = 35;
    const float height = for_fingers(18, 22);
    go_below();
    _y += ABOVE;
    FieldStyle style = theme.field;
    style.normal = {
        .fill = {0.03f, 0.02f, 0.01f, 0.8f},
        .border = {0.5f, 0.4f, 0.25f},
        .border_width = 1,
        .padding = {4, 0}};
    style.focus = style.normal;
    style.focus.border = {0.97f, 0.87f, 0.6f};
    line_edit field = {
        .min_size = {WIDTH, height},
        .most_characters = MOST_CHARACTERS,
        .font_size = FONT,
        .style = style,
        .submitted = {this, [this](const std::string&) { pressed.emit(); }},
    };
    _edit = put(std::move(field), -WIDTH / 2, std::max(_sy + _y, under_text()));
    _y += BELOW;
    _bottone_sotto(BTN_DONE);
    // _bottone_sotto has just made its button the first to get the keys, so the field must be set
    // after that call.
    _first = _edit;
    take_keys();
}

void DialogBoard::take_keys() { screen.focus = _first; }

// ---- Choices ----

void DialogBoard::_domanda(std::vector<std::string> choices) {
    if (choices.empty()) return;
    if (!present_line().text->empty()) _a_capo();
    // The old page arrows join the old answers so that one loop frees them all. Any of these may
    // be empty, hence the check.
    _risposte.insert(_risposte.end(), {_btn_prec, _btn_succ});
    for (const Ref<Button>& earlier : _risposte)  // one can only answer the last question
        if (earlier) earlier->free();
    _risposte.clear();
    _scelte = std::move(choices);
    _pagina_scelte = 0;

    constexpr float HEIGHT = 26, ABOVE = 5;
    constexpr float IN_ROW = 106, ROW_STEP = 112, IN_COLUMN = 200;
    const bool letter = _look == LETTER, pages = std::ssize(_scelte) > SCELTE_PAGINA;
    float width = letter ? IN_ROW : IN_COLUMN;
    if (!letter && !pages)  // a little wider where they say more, as far as the board goes
        for (const std::string& choice : _scelte) {
            const float needed = Text({{.text = choice}}, {.size = FONT}).natural_size().x + EDGE;
            // The width only grows, to fit the longest choice. The inner max() keeps the upper
            // limit from falling below the lower one on a narrow board, which clamp() doesn't
            // allow.
            width = std::clamp(needed, width, std::max(width, _dim_richiesta.x - 2 * EDGE));
        }
    const float first = std::max(on_board(_y), _taken) + ABOVE;
    for (int i = 0; i < std::min<int>(int(_scelte.size()), SCELTE_PAGINA); ++i) {
        button choice = {
            .min_size = {width, HEIGHT},
            .font_size = FONT,
            .ellipsis = true,
            .style = letter ? dark_button() : light_button(),
            .pressed = {this, [this, i] { chosen.emit(_pagina_scelte * SCELTE_PAGINA + i); }},
        };
        // On a letter the choices stand side by side, at -112, 0 and 112 for the first three;
        // otherwise one below the other, two RIGA apart.
        const float x = letter ? ROW_STEP * float(i) - ROW_STEP : -width / 2;
        _risposte.emplace_back(put(std::move(choice), x, letter ? first : first + 2 * RIGA * float(i)));
    }

    constexpr Vec2 ARROW = {52, 26};
    constexpr float BEFORE = -164, AFTER = 112;
    const auto arrow = [&](const char* caption, float x, int by) {
        button made = {
            .min_size = ARROW,
            .text = testo(caption),
            .font_size = FONT,
            .ellipsis = true,
            .style = light_button(),
            .pressed = {this, &DialogBoard::_cambia_pagina_scelte, by},
        };
        // The height depends on the board alone, so the arrows stay put however many choices a
        // page shows. They are added without put() and don't count in `_taken`.
        made.place = {.parent_point = {0.5f, 0}, .offset = {x, _dim_richiesta.y / 2 - RIGA}};
        return made;
    };
    if (pages) {
        _page->add(_btn_prec = arrow("UI_PREVPAGE", BEFORE, -1));
        _page->add(_btn_succ = arrow("UI_NEXTPAGE", AFTER, 1));
    }
    show_choices();
    _first = _risposte.front();
    take_keys();
}

void DialogBoard::_cambia_pagina_scelte(int by) {
    // Taking 1 away first avoids an empty last page: exactly SCELTE_PAGINA choices give page 0 as
    // the last, one more gives page 1.
    const int last = (int(_scelte.size()) - 1) / SCELTE_PAGINA;
    _pagina_scelte = std::clamp(_pagina_scelte + by, 0, last);
    show_choices();
}

void DialogBoard::show_choices() {
    const size_t first = size_t(_pagina_scelte * SCELTE_PAGINA);
    for (size_t i = 0; i < _risposte.size(); ++i) {
        // On a last page that isn't full the surplus buttons are hidden. They are kept, for going
        // back needs them again.
        _risposte[i]->visible = first + i < _scelte.size();
        if (_risposte[i]->visible) _risposte[i]->text = _scelte[first + i];
    }
    if (_btn_prec) _btn_prec->visible = first > 0;
    if (_btn_succ) _btn_succ->visible = first + SCELTE_PAGINA < _scelte.size();
}

// Before the world hears them, or he would walk away.
bool DialogBoard::raw_key(const KeyEvent& event) {
    const int way = event.key == Key::up ? -1 : event.key == Key::down ? 1 : 0;
    const auto present = std::ranges::find(_risposte, screen.focus);
    // False lets the key go on to others: another key, a release, or no choice in focus.
    if (way == 0 || !event.pressed || present == _risposte.end()) return false;
    // Counts through all pages. Down from the last row of the first page gives SCELTE_PAGINA,
    // which is row 0 of the second.
    const int wanted = _pagina_scelte * SCELTE_PAGINA + int(present - _risposte.begin()) + way;
    // At either end the focus stays, but the key is still taken.
    if (wanted < 0 || wanted >= std::ssize(_scelte)) return true;
    // Turned before the focus moves, so that the button it goes to is already visible with its new
    // text.
    if (wanted / SCELTE_PAGINA != _pagina_scelte) _cambia_pagina_scelte(way);
    screen.focus = _risposte[size_t(wanted % SCELTE_PAGINA)];
    return true;
}
