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
    const Sides margins = margini_sicuri();
    const Rect room = {margins.corner(), size() - margins.both()};
    const float width = std::clamp(size().x * 0.27f, LEAST_WIDTH, MOST_WIDTH);
    const float between = room.size.x - 2 * (width + GAP);
    for (Control* board : {&*_left_board, &*_right_board}) {
        const float room_for_it = room.size.y - kept_below(*board, between);
        const float height = std::min(board->wanted_size().y, room_for_it);
        const float x = board == _left_board ? room.position.x : room.end().x - width;
        board->place = exactly({{x, std::round(room.position.y + (room_for_it - height) / 2)}, {width, height}});
    }

    Rect centre = room;
    centre.position.x += width + GAP;
    centre.size.x = between;
    const Rect figure = arrange_figure(centre);
    // It leaves room below the feet, for wide steps and low blows.
    const float height = std::max(120.0f, figure.size.y) / CharacterPreviewUI::FEET;
    const Vec2 preview = {std::min(centre.size.x, 0.75f * height), height};
    const float middle = centre.position.x + centre.size.x / 2;
    _preview->place = exactly({{middle - preview.x / 2, figure.position.y}, preview});
    const Vec2 shadow = {0.9f * preview.x, 0.12f * preview.y};
    _shadow->place = exactly({{middle - shadow.x / 2, figure.end().y - 0.6f * shadow.y}, shadow});
    Control::arrange();
}
