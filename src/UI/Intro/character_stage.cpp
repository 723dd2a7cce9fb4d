/*
 * Builds the parts common to these screens and works out their places anew in arrange(). The
 * constructor makes the background, shadow and preview but neither board: a subclass has to set
 * both before the first arrange(), which dereferences them. The subclass also takes part in the
 * layout through kept_below() and arrange_figure().
 */
#include "src/UI/Intro/character_stage.h"

#include <algorithm>

#include "src/UI/Intro/intro_style.h"
#include "src/UI/Kit/touch_ui.h"

using namespace IntroStyle;

CharacterStage::CharacterStage(const control& options) : Control(options) {
    add(_background = sfondo("select_bg.jpg"));
    add(velo(Edge::bottom, 0.35f, 0.6f));
    add(_shadow = picture_box{.picture = tex("shadow/shadow.png")});
    _preview = add<CharacterPreviewUI>();
}

void CharacterStage::arrange() {
    constexpr float LEAST_WIDTH = 290, MOST_WIDTH = 360, GAP = 12;
    constexpr float SLIMMEST = 0.4f;  // a figure is at least so wide, as a part of its height
    constexpr float LEAST_BETWEEN = 120, LEAST_ABOVE = 200;
    const Sides margins = margini_sicuri();
    const Rect room = {margins.corner(), size() - margins.both()};
    const float width = std::clamp(size().x * 0.27f, LEAST_WIDTH, MOST_WIDTH);
    const float between = room.size.x - 2 * (width + GAP);
    // What remains above the right board once it is pushed down. On a screen 700 wide without
    // margins the boards are 290 each, which leaves 700 - 2 * 302 = 96 between them: too narrow,
    // so the figure moves up here if 200 are free.
    const float on_the_right = room.size.y - kept_below(*_right_board, between) - _right_board->wanted_size().y;
    const bool stands_above = between < LEAST_BETWEEN && on_the_right >= LEAST_ABOVE;  // the right board
    for (Control* board : {&*_left_board, &*_right_board}) {
        const float room_for_it = room.size.y - kept_below(*board, between);
        const float height = std::min(board->wanted_size().y, room_for_it);
        const float x = board == _left_board ? room.position.x : room.end().x - width;
        // Halving the free height centres a board; dividing by 1 puts it all above, which pushes
        // the right board to the bottom.
        const float above = (room_for_it - height) / (stands_above && board == _right_board ? 1 : 2);
        board->place = exactly({{x, std::round(room.position.y + above)}, {width, height}});
    }

    Rect centre = room;
    centre.position.x += width + GAP;
    centre.size.x = between;
    Rect figure = arrange_figure(centre);
    if (stands_above) figure = centre = {{room.end().x - width, room.position.y}, {width, on_the_right - GAP}};
    // It leaves room below the feet, for wide steps and low blows.
    const float to_feet = std::max(120.0f, std::min(figure.size.y, centre.size.x / SLIMMEST));
    // The preview is higher than the figure by the part below its feet, so that the feet still
    // stand at the lower end of `figure`.
    const float height = to_feet / CharacterPreviewUI::FEET;
    const Vec2 preview = {std::min(centre.size.x, 0.75f * height), height};
    const float middle = centre.position.x + centre.size.x / 2;
    _preview->place = exactly({{middle - preview.x / 2, figure.end().y - to_feet}, preview});
    const Vec2 shadow = {0.9f * preview.x, 0.12f * preview.y};
    _shadow->place = exactly({{middle - shadow.x / 2, figure.end().y - 0.6f * shadow.y}, shadow});
    Control::arrange();
}
