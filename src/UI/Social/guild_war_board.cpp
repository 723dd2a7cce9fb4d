/*
 * Shows two lines, one for each side of a guild war, on a thin panel. The constructor builds marks
 * and labels, show() fills them and fits the width to the longer name, and stand_above() moves the
 * whole up past other boards in its corner. Position and contents don't depend on each other, so
 * the two can be called in either order.
 */
#include "src/UI/Social/guild_war_board.h"

#include <algorithm>

#include "engine/text/utf8.h"
#include "src/UI/Kit/touch_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr const char* TEX_THINBOARD = "Assets/Textures/UI/mobile/thinboard_9slice.png";
constexpr float HEIGHT = 50;

}  // namespace

GuildWarBoard::GuildWarBoard() : Control({.name = "GuildWarScoreBoard", .pointer = Pointer::ignore}) {
    const auto side = [this](int number) {
        return row{.gap = 6}(
            _marks[size_t(number)] = picture_box{.place = centred, .min_size = {16, 12}, .sharp = true},
            _lines[size_t(number)] = small_text("", GOLD)
        );
    };
    const BoxStyle thin = {.padding = {12, 7}, .picture = TEX_THINBOARD, .kept = 16};
    add(panel{.pointer = Pointer::ignore, .style = thin}(column{.place = pinned({0, 0.5f}), .gap = 2}(each(2, side))));
    stand_above(0);
}

void GuildWarBoard::show(const std::array<GuildWarSide, 2>& sides) {
    constexpr float WITHOUT_NAMES = 70, LETTER = 6, FOR_MEMBERS = 15;
    const auto unknown = [](const GuildWarSide& side) { return side.members == GuildWarSide::UNKNOWN; };
    // One unknown count hides both, so that the two lines keep the same form.
    const bool with_members = std::ranges::none_of(sides, unknown);
    size_t longest = 0;
    for (size_t i = 0; i < sides.size(); ++i) {
        const auto& [name, mark, points, members] = sides[i];
        _marks[i]->picture = mark;
        _lines[i]->text = with_members ? fill_text("%s(%d) %d", name, members, points)
                                       : fill_text("%s %d", name, points);
        // Counted in letters, not bytes, as an accented letter takes more than one byte in UTF-8.
        longest = std::max(longest, to_code_points(name).size());
    }
    // An estimate of 6 per letter, not a measurement: "Lupi" against "Corvi" gives 70 + 6 * 5 =
    // 100, and 115 with the members.
    min_size = {WITHOUT_NAMES + LETTER * float(longest) + (with_members ? FOR_MEMBERS : 0), HEIGHT};
}

void GuildWarBoard::stand_above(int others) {
    constexpr float FROM_THE_LEFT = 10, BETWEEN = 4, ABOVE_THE_CHAT = 238;
    scale = for_fingers(1, 1.4f);
    const float height = for_fingers(1, 0.5f), up = for_fingers(ABOVE_THE_CHAT, 25);
    // The offset is in the parent's units, while the heights here are the board's own, so they are
    // multiplied by the scale. At scale 1 and `up` 238, one other board gives -(238 + 50 + 4) =
    // -292.
    const float top = -scale * (up + float(others) * (HEIGHT + BETWEEN));
    place = Place{.parent_point = {0, height}, .offset = {FROM_THE_LEFT, top}};
}

std::string GuildWarBoard::text() const { return *_lines[0]->text + " / " + *_lines[1]->text; }
