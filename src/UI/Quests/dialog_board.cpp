#include "src/UI/Quests/dialog_board.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/asset_io.h"
#include "src/Services/logger.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr float RIGA = 16, FONT = 12, EDGE = 20;
constexpr Vec2 SIZE = {350, 300}, LETTER_SIZE = {256, 333};
constexpr int MOST_LINES = 500;  // nobody has told that long a story on one page

constexpr const char* TEX_THINBOARD = "Assets/Textures/UI/mobile/thinboard_9slice.png";

BoxStyle thin_board() {
    if (AssetIO::exists(TEX_THINBOARD)) return {.picture = TEX_THINBOARD, .kept = 16};
    return {.fill = {0, 0, 0, 0.55f}, .border = {0.45f, 0.45f, 0.45f}, .border_width = 1};
}

// Glass over the board, or a shadow on a letter's paper.
ButtonStyle glass(Color shade, Color edge, Color text) {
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

// Dark ink would drown in it.
float outline_of(Color ink) { return std::max({ink.r, ink.g, ink.b}) < 0.4f ? 0 : 2; }

bool is_read_from_the_right(const std::string& text) {
    return Text({{.text = text}}).paragraphs().front().right_to_left;
}

}  // namespace

DialogBoard::DialogBoard() : Panel({.name = "board", .place = top_left({}), .visible = false}) {
    constexpr float BESIDE = -12;  // where the bar of a long page stands
    add(_scroll = scroll{
            .place = stretched({0, 0}, {1, 1}, {0, 0, BESIDE, 0}),
            .follows_end = true}(_page = control{.pointer = Pointer::ignore}));
}

void DialogBoard::begin(Look look) {
    clear();
    _look = look;
    style = look == BARE ? BoxStyle() : thin_board();
    _limite = look == LETTER ? 36 : 60;
    _dim_richiesta = SIZE;
    _sy = _y = _taken = 0;
    _centro = _full = false;
    begin_line(false);
}

void DialogBoard::clear() {
    for (Node* shown : _page->children()) shown->free();
    _righe.clear();
    _scelte.clear();
    _risposte.clear();
    _tipo_next = NOTHING;
}

// ---- Lines ----

float DialogBoard::on_board(float y) const { return EDGE + _sy + y; }

void DialogBoard::begin_line(bool centred) {
    Label& shown = _page->add(label{.font_size = FONT, .color = WHITE, .outline = outline_of(WHITE)});
    _righe.push_back({.label = shown, .centred = centred || _centro});
    _lettere = 0;
}

void DialogBoard::end_line(float middle) {
    _righe.back().y = _y;
    _righe.back().middle = middle;
    place_line(_righe.back());
    _y += RIGA;
}

void DialogBoard::_a_capo(bool centred, float x) {
    if (std::ssize(_righe) == MOST_LINES && !std::exchange(_full, true))
        Logger::quest("[NPCDialog] a page has more than %d lines: the rest is left out", MOST_LINES);
    if (_full) return;
    go_below();
    end_line(x);
    begin_line(centred);
}

void DialogBoard::_scrivi(const std::string& text, Color color, bool recolours) {
    if (_full) return;
    go_below();
    Label& line = present_line();
    line.text.change([&](std::string& written) { written += text; });
    if (recolours) {
        line.color = color;
        line.outline = outline_of(color);
    }
    _lettere += int(length(text));
    if (_lettere >= _limite) _a_capo();
}

void DialogBoard::centre_lines() { _centro = _righe.back().centred = true; }

void DialogBoard::_pulisci_righe() {
    for (const Line& line : _righe) line.label->free();
    _righe.clear();
    _full = false;
    begin_line(false);
}

std::string DialogBoard::testo_pagina() const {
    std::string all;
    for (const Line& line : _righe) all += *line.label->text + "\n";
    return trimmed(all);
}

// Layouts aren't mirrored, but a line begins at the side from which one reads it.
void DialogBoard::place_line(const Line& line) {
    const float y = on_board(line.y);
    if (line.middle != 0 && !line.centred) {
        line.label->place = Place{.own_point = {0.5f, 0}, .offset = {line.middle, y}};
        return;
    }
    const float side = line.centred ? 0.5f : is_read_from_the_right(line.label->text) ? 1 : 0;
    line.label->place = pinned({side, 0}, {EDGE * (1 - 2 * side), y});
}

// ---- What lies below them ----

float DialogBoard::under_text() const {
    for (auto line = _righe.rbegin(); line != _righe.rend(); ++line)
        if (!line->label->text->empty()) return on_board(line->y) + RIGA + 1;
    return 0;
}

void DialogBoard::go_below() { _y = std::max(_y, _taken - on_board(0)); }

template <Description Options> auto& DialogBoard::put(Options options, float from_middle, float y) {
    options.place = {.parent_point = {0.5f, 0}, .offset = {from_middle, y}};
    _taken = std::max(_taken, y + options.min_size.y);
    return _page->add(std::move(options));
}

void DialogBoard::_bottone_sotto(Below kind) {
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
    _first = _edit;
    take_keys();
}

void DialogBoard::take_keys() { screen.focus = _first; }

// ---- Choices ----

void DialogBoard::_domanda(std::vector<std::string> choices) {
    if (choices.empty()) return;
    if (!present_line().text->empty()) _a_capo();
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
    const int last = (int(_scelte.size()) - 1) / SCELTE_PAGINA;
    _pagina_scelte = std::clamp(_pagina_scelte + by, 0, last);
    show_choices();
}

void DialogBoard::show_choices() {
    const size_t first = size_t(_pagina_scelte * SCELTE_PAGINA);
    for (size_t i = 0; i < _risposte.size(); ++i) {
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
    if (way == 0 || !event.pressed || present == _risposte.end()) return false;
    const int wanted = _pagina_scelte * SCELTE_PAGINA + int(present - _risposte.begin()) + way;
    if (wanted < 0 || wanted >= std::ssize(_scelte)) return true;
    if (wanted / SCELTE_PAGINA != _pagina_scelte) _cambia_pagina_scelte(way);
    screen.focus = _risposte[size_t(wanted % SCELTE_PAGINA)];
    return true;
}

// ---- Pictures ----

void DialogBoard::_immagine(const Picture& picture, Vec2 corner) {
    _page->add(picture_box{.place = top_left(corner), .picture = picture});
}

void DialogBoard::_immagine_sfondo(const Picture& picture) {
    const Vec2 size = _look == LETTER ? LETTER_SIZE : picture.size();
    auto& background = _page->add(panel{
        .place = top_left({}),
        .min_size = size,
        .pointer = Pointer::ignore,
        .style = BoxStyle{.picture = picture},
    });
    background.behind_parent = true;
    style = BoxStyle();
    _dim_richiesta = _look == LETTER ? size : glm::max(_dim_richiesta, size);
    if (_look == LETTER) _sy = 100;
    for (const Line& line : _righe) place_line(line);
}

void DialogBoard::_inserisci_immagine(const PictureInRow& inserted) {
    constexpr Vec2 EMPTY = {32, 32};
    constexpr float ABOVE = 24, OVERLAP = 20, CAPTION = 3, BELOW = 4;
    const bool last = inserted.index + 1 >= inserted.total;
    if (inserted.index == 0) {
        if (!present_line().text->empty()) _a_capo();
        go_below();
        _y += ABOVE;
    }
    const Vec2 size = inserted.picture ? inserted.picture.size() : EMPTY;
    const float middle = _disponi().x * float(inserted.index + 1) / float(inserted.total + 1);
    _page->add(picture_box{
        .place = top_left({middle - size.x / 2, _sy + _y}),
        .min_size = size,
        .pointer = Pointer::pass,
        .tooltip = inserted.hover_text,
        .picture = inserted.picture,
    });
    _y += size.y - OVERLAP;
    if (!inserted.caption.empty()) {
        _y += CAPTION;
        present_line().text = inserted.caption;
        _a_capo(false, middle);
        if (!last) _y -= RIGA + CAPTION;
    } else if (last) {
        _y += BELOW;
    }
    if (!last) _y -= size.y - OVERLAP;
}

// ---- Its size ----

Vec2 DialogBoard::_disponi() {
    constexpr float UNDER_ELEMENTS = 20;
    Vec2 size = _dim_richiesta;
    _righe.back().y = _y;
    place_line(_righe.back());
    for (const Line& line : _righe) {
        size.x = std::max(size.x, line.label->wanted_size().x + 2 * EDGE);
        size.y = std::max(size.y, on_board(line.y) + RIGA + EDGE);
    }
    for (const Control* shown : _page->children<Control>())
        if (shown->visible && !dynamic_cast<const Label*>(shown) && !shown->behind_parent)
            size.y = std::max(size.y, shown->place->offset.y + shown->wanted_size().y + UNDER_ELEMENTS);
    _page->min_size = size;
    return size;
}

void DialogBoard::show(float height) {
    min_size = Vec2(_page->min_size->x, std::min(height, _page->min_size->y));
    _scroll->clipping = height < _page->min_size->y ? Clipping::rect : Clipping::none;
}
