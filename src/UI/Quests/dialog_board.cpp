/*
 * Builds the page of a conversation out of one label per line, with pictures among them, and
 * measures how large it becomes. begin clears the old page and opens the first line; _scrivi and
 * _a_capo then work on the last entry of _righe, which has to exist by then. The running height _y
 * counts from the first line, and on_board turns it into a height on the page. _disponi measures
 * everything and show then cuts the board to the height there is, in that order.
 */
#include "src/UI/Quests/dialog_board.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Services/asset_io.h"
#include "src/Services/logger.h"

namespace {

constexpr Vec2 SIZE = {350, 300}, LETTER_SIZE = {256, 333};
constexpr int MOST_LINES = 500;  // nobody has told that long a story on one page

constexpr const char* TEX_THINBOARD = "Assets/Textures/UI/mobile/thinboard_9slice.png";

BoxStyle thin_board() {
    if (AssetIO::exists(TEX_THINBOARD)) return {.picture = TEX_THINBOARD, .kept = 16};
    return {.fill = {0, 0, 0, 0.55f}, .border = {0.45f, 0.45f, 0.45f}, .border_width = 1};
}

// Dark ink would drown in it.
float outline_of(Color ink) { return std::max({ink.r, ink.g, ink.b}) < 0.4f ? 0 : 2; }

bool is_read_from_the_right(const std::string& text) {
    return Text({{.text = text}}).paragraphs().front().right_to_left;
}

}  // namespace

DialogBoard::DialogBoard() : Panel({.name = "board", .place = top_left({}), .visible = false}) {
    constexpr float BESIDE = -12;  // where the bar of a long page stands
    add(_scroll = scroll{.place = stretched({0, 0}, {1, 1}, {0, 0, BESIDE, 0}), .follows_end = true}(_page = space{}));
}

void DialogBoard::begin(Look look) {
    clear();
    _look = look;
    style = look == BARE ? BoxStyle() : thin_board();
    _limite = look == LETTER ? 36 : 60;
    _dim_richiesta = SIZE;
    _sy = _y = _taken = 0;
    _centro = _full = false;
    // Comes after _centro is reset, since begin_line would otherwise centre the first line as the
    // last page had it.
    begin_line(false);
}

// Leaves _righe empty, so present_line and _disponi, which read its last entry, need a begin
// first.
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
    // The limit is looked at only after the whole text is added, so a piece is never split: with
    // 58 of 60 written, five more make a line of 63, and then it ends.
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
    // Side 0 gives an offset of 20, side 1 one of -20 and the middle 0, so EDGE stays free on the
    // side where the line begins.
    const float side = line.centred ? 0.5f : is_read_from_the_right(line.label->text) ? 1 : 0;
    line.label->place = pinned({side, 0}, {EDGE * (1 - 2 * side), y});
}

// ---- What lies below them ----

float DialogBoard::under_text() const {
    for (auto line = _righe.rbegin(); line != _righe.rend(); ++line)
        if (!line->label->text->empty()) return on_board(line->y) + RIGA + 1;
    return 0;
}

// _taken is a height on the page, _y one from the first line: with buttons down to 90 and text
// beginning at 20, _y becomes at least 70.
void DialogBoard::go_below() { _y = std::max(_y, _taken - on_board(0)); }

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
    // on_board adds _sy, so the lines that stand already have to be placed anew.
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
    // Shares the width evenly: two pictures on 350 have their middles at about 117 and 233.
    const float middle = _disponi().x * float(inserted.index + 1) / float(inserted.total + 1);
    _page->add(picture_box{
        .place = top_left({middle - size.x / 2, _sy + _y}),
        .min_size = size,
        .pointer = Pointer::pass,
        .tooltip = inserted.hover_text,
        .picture = inserted.picture,
    });
    // The picture's top lacks the EDGE that lines get, so taking OVERLAP off puts the next line
    // exactly at its bottom.
    _y += size.y - OVERLAP;
    if (!inserted.caption.empty()) {
        _y += CAPTION;
        present_line().text = inserted.caption;
        _a_capo(false, middle);
        if (!last) _y -= RIGA + CAPTION;
    } else if (last) {
        _y += BELOW;
    }
    // Back to the row's top for the next picture. From 40, one of height 32 with a caption goes to
    // 52, 55 and, after the break, 71; the two subtractions lead back over 52 to 40.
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
    // Labels are measured above, and a background counts through _dim_richiesta alone.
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
