/*
 * Draws the map's picture with a dot for each mark, and labels beside the mark that the player
 * points at. open fetches the map, fits the picture to the screen and forgets the last pointing.
 * From then on update runs show_marks each frame while the window is visible, which keeps the
 * blinking player and the countdown moving. Dots, labels and the search for the nearest mark all
 * place marks through on_picture, so they agree at any scale.
 */
#include "src/UI/Events/mappa_area_ui.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/tree.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/metre.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr float LATO_MAX = 520;
constexpr Vec2 WITHOUT_PICTURE = {256, 256};

constexpr Color rgb(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255}; }
constexpr Color COLORE_NPC = rgb(122, 231, 93), COLORE_WARP = rgb(136, 218, 241);
constexpr Color COLORE_VIVO = rgb(80, 230, 100), COLORE_MORTO = rgb(240, 60, 60), COLORE_WAYPOINT = rgb(255, 255, 255);

// The kind decides first; vivo counts only for the rest, with 0 for dead, 1 for alive and anything
// else for white.
Color color_of(const MapMarkRecord& mark) {
    if (mark.tipo == MapMarkRecord::TIPO_NPC) return COLORE_NPC;
    if (mark.tipo == MapMarkRecord::TIPO_WARP) return COLORE_WARP;
    if (mark.vivo == 0) return COLORE_MORTO;
    return mark.vivo == 1 ? COLORE_VIVO : COLORE_WAYPOINT;
}

// An enemy with a negative vivo and a regen of 0 has nothing to tell, so show_info gives just its
// name.
bool has_state(const MapMarkRecord& mark) {
    return mark.tipo == MapMarkRecord::TIPO_NEMICO && (mark.vivo >= 0 || mark.regen != 0);
}

std::string state_of(const MapMarkRecord& mark) {
    if (mark.vivo == 1) return testo("MINIMAP_BOSS_ALIVE");
    if (mark.vivo != 0) return testo("MINIMAP_RESPAWN_10MIN");
    // Never below zero, and whole seconds: 3725 shows as 1:02:05, 125 as 2:05. The last fraction
    // of a second already counts as dead without a time.
    const int left = int(std::max(mark.fine_rinascita - now(), 0.0));
    if (left == 0) return testo("MINIMAP_BOSS_DEAD");
    const int hours = left / 3600, minutes = left / 60 % 60, seconds = left % 60;
    const std::string time = hours > 0 ? fill_text("%d:%02d:%02d", hours, minutes, seconds)
                                       : fill_text("%d:%02d", minutes, seconds);
    return formatta("MINIMAP_BOSS_RESPAWN_IN", time);
}

}  // namespace

MappaAreaUI::MappaAreaUI() : DraggableWindow({.name = "MappaAreaUI", .place = centred, .visible = false}) {
    const auto info = [] { return label{.place = top_left({}), .visible = false, .font_size = 12, .outline = 4}; };
    const auto point = [this](const PointerEvent& event) {
        _pointed = event.position;
        show_marks();
    };
    add(board{.title = " ", .close = {this, &MappaAreaUI::hide_window}}(space{}(
        _immagine = picture_box{},
        _dots =
            painting{
                .pointer = Pointer::stop,
                .paint = {this, [this](const Canvas& canvas, Vec2) { paint(canvas); }},
                .pointed = {this, point},
            },
        _state = info(),
        _name = info()
    )));
}

void MappaAreaUI::open() {
    constexpr float AROUND = 80;
    _map = _present_map();
    const Vec2 own_size = _map.picture.size(), size = own_size == Vec2() ? WITHOUT_PICTURE : own_size;
    // Only shrinks: the longer side gets at most 520, or less on a low screen. A picture 1040 wide
    // and 520 high gets 0.5 if the screen leaves room.
    _scale = std::min(1.0f, std::min(LATO_MAX, screen.size.y - AROUND) / std::max(size.x, size.y));
    _immagine->picture = _map.picture;
    _immagine->min_size = size * _scale;
    child<Board>()->title = _map.title;
    _pointed.reset();
    place = centred;
    show_marks();
    DraggableWindow::show_window();
    log_line("[SistemiExtra] mappa dell'area %s: %d segni", _map.name, _marks->size());
}

void MappaAreaUI::update(double) {
    if (!visible) return;
    // The pointer's place on the screen is turned back into one on the painting. Once the pointer
    // leaves, the last place stays and so do its labels.
    if (screen.hovered == _dots) _pointed = _dots->to_screen().undone(tree().input.pointer_position());
    show_marks();
}

// ---- The marks ----

void MappaAreaUI::show_marks() {
    looks_changed(*_dots);
    show_info(chosen());
}

const MapMarkRecord* MappaAreaUI::chosen() const {
    if (!_pointed) return nullptr;
    const MapMarkRecord* nearest = nullptr;
    // The reach shrinks with the picture, from 11 at full size to 8.5 at half. Each hit narrows
    // it, so the nearest mark wins, and the first among equals.
    float distance = 5 * _scale + 6;
    for (const MapMarkRecord& mark : *_marks) {
        const float way = glm::distance(on_picture({mark.x, mark.y}), *_pointed);
        if (way >= distance) continue;
        distance = way;
        nearest = &mark;
    }
    return nearest;
}

void MappaAreaUI::show_info(const MapMarkRecord* mark) {
    _state->visible = mark;
    _name->visible = mark && has_state(*mark);
    if (!mark) return;
    const std::string name = fill_text("%s(%d, %d)", mark->nome, mark->x / int(METRE), mark->y / int(METRE));
    // With a state, the state stands above and the name below; without one the upper label carries
    // the name and the lower is hidden.
    _state->text = has_state(*mark) ? state_of(*mark) : name;
    _state->color = color_of(*mark);
    _name->text = name;
    const auto put = [&](Label& text, float down) {
        const Vec2 wanted = on_picture({mark->x, mark->y}) + Vec2(8, down),
                   most = _immagine->size() - text.wanted_size();
        // Keeps the label inside the picture. The lower limit comes last, so a text too large for
        // it starts at the edge instead of before it. The size depends on the text, which is
        // therefore set first.
        text.place = top_left(glm::max(glm::min(wanted, most), Vec2()));
    };
    put(*_state, -12);
    put(*_name, 4);
}

void MappaAreaUI::paint(const Canvas& canvas) const {
    static constexpr Color SHADE = {0, 0, 0, 0.8f}, PLAYER = {1, 0.85f, 0.2f};
    const auto dot = [&canvas](Vec2 at, float radius, Color color) {
        canvas.disc(at, radius + 1, SHADE);
        canvas.disc(at, radius, color);
    };
    for (const MapMarkRecord& mark : *_marks)
        dot(on_picture({mark.x, mark.y}), mark.tipo == MapMarkRecord::TIPO_NEMICO ? 4 : 2.5f, color_of(mark));
    const std::optional<Vec2> player = _player_place();
    // Half a second off, then half a second on.
    const bool blinks = i64(now() * 2) % 2 == 1;
    // Marks are already measured from the map's corner; the player's place isn't, hence the
    // subtraction.
    if (player && player->x >= _map.corner.x && blinks) dot(on_picture(*player - _map.corner), 3, PLAYER);
}
