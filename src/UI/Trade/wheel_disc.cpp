/*
 * Paints the fortune wheel from two things that it keeps: the prizes and the angle of the needle.
 * show prepares icons and texts once, so that draw only has to place them, and point_at moves the
 * needle. Both ask for a new painting through looks_changed. Sectors are numbered clockwise from
 * the top, and each is centred on its number times 36 degrees.
 */
#include "src/UI/Trade/wheel_disc.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/trigonometric.hpp>

#include "src/Services/items.h"
#include "src/UI/Trade/wheel_needle.h"
#include "src/UI/Trade/wheel_prizes.h"

namespace {

constexpr int SECTORS = WheelNeedle::SECTORS, SECTOR = 360 / SECTORS;
constexpr float MARGIN = 4;
constexpr Color RIM = {0.55f, 0.42f, 0.2f}, FACE = {0.12f, 0.1f, 0.085f}, FACE_2 = {0.16f, 0.135f, 0.11f};
constexpr Color LINE = {0.55f, 0.42f, 0.2f, 0.7f}, CHOSEN = {0.96f, 0.78f, 0.3f, 0.28f};
constexpr Color NEEDLE = {0.93f, 0.75f, 0.36f}, HUB = {0.3f, 0.22f, 0.12f};

// Zero degrees points up and the angle grows clockwise, as y grows downwards: 0 gives (0, -1) and
// 90 gives (1, 0).
Vec2 direction(float degrees) { return {std::sin(glm::radians(degrees)), -std::cos(glm::radians(degrees))}; }

void draw_wedge(const Canvas& canvas, Vec2 centre, float radius, int sector, Color color) {
    // The centre and 13 points on the rim, 3 degrees apart, span 12 * 3 = 36 degrees, just one
    // sector. Sector 1 goes from 18 to 54. Another number of sectors needs other numbers here.
    std::array<Vec2, 14> points = {centre};
    for (int i = 0; i < 13; ++i)
        points[size_t(i + 1)] = centre + direction(float(sector * SECTOR - SECTOR / 2 + i * 3)) * radius;
    canvas.polygon(points, color);
}

}  // namespace

void Disco::show(const std::vector<WheelPrize>& prizes) {
    _sectors.clear();
    for (const WheelPrize& prize : prizes) {
        if (_sectors.size() == SECTORS) break;
        const std::string count = prize.count > 1 ? fill_text("x%d", prize.count) : "";
        _sectors.push_back({prize, item_icon(prize.vnum), Text({{.text = count}}, {.size = 13, .bold = true})});
    }
    looks_changed(*this);
}

void Disco::point_at(int angle) {
    // A needle that stands still costs no new painting.
    if (std::exchange(_angle, angle) != angle) looks_changed(*this);
}

void Disco::draw(const Canvas& canvas) const {
    constexpr float NEEDLE_WIDTH = 9;
    const Vec2 centre = size() / 2.0f;
    const float radius = std::min(size().x, size().y) / 2 - MARGIN;
    canvas.disc(centre, radius + MARGIN, RIM);
    canvas.disc(centre, radius, FACE);
    for (int sector = 0; sector < SECTORS; sector += 2) draw_wedge(canvas, centre, radius, sector, FACE_2);
    // sector_at has borders of its own, which aren't evenly spaced, so the lit wedge is asked from
    // there and not reckoned from the angle: at 20 degrees it is still sector 0.
    draw_wedge(canvas, centre, radius, WheelNeedle::sector_at(_angle), CHOSEN);
    for (int sector = 0; sector < SECTORS; ++sector)
        canvas.line(centre, centre + direction(float(sector * SECTOR - SECTOR / 2)) * radius, LINE, 1.5f);
    for (int sector = 0; sector < int(_sectors.size()); ++sector) draw_sector(canvas, sector);

    // aside stands at a right angle to the needle and gives its foot a width of 18. The hub is
    // painted last and covers that foot.
    const Vec2 way = direction(float(_angle)), aside = Vec2(-way.y, way.x) * NEEDLE_WIDTH;
    canvas.polygon(std::array{centre + aside, centre + way * (0.92f * radius), centre - aside}, NEEDLE);
    canvas.disc(centre, 0.2f * radius, HUB);
}

void Disco::draw_sector(const Canvas& canvas, int number) const {
    constexpr float FRAME = 3;
    const auto& [prize, icon, count] = _sectors[size_t(number)];
    // Sizes follow the radius: with a radius of 100 the picture is 26 wide, and its middle lies 66
    // from the centre.
    const float radius = std::min(size().x, size().y) / 2 - MARGIN, side = 0.26f * radius;
    const Vec2 middle = size() / 2.0f + direction(float(number * SECTOR)) * (0.66f * radius);
    const Rect square = {middle - side / 2, Vec2(side)};
    const Color dark = color_of(prize.rarity()) * Color(0.5f, 0.5f, 0.5f);
    canvas.box({square.position - FRAME, square.size + 2 * FRAME}, {.fill = dark, .radius = 4});
    canvas.box(square, {.fill = FACE, .radius = 2});
    if (icon) canvas.picture(square, icon, {.fit = Fit::keep});
    const Vec2 below = {middle.x - count.natural_size().x / 2, square.end().y + FRAME - 2};
    canvas.text(below, count, {.color = color_of(prize.rarity()), .outline = 2});
}
