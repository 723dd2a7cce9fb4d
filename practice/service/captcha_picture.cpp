/*
 * Draws three digits into an uncompressed picture, pixel by pixel, and returns the whole file as
 * bytes. Value, height and lean of each digit are drawn once, before the first pixel. Each pixel
 * then works out which digit it belongs to and which point of that digit's pattern it shows, and
 * gets a random brightness.
 */
#include "practice/service/captcha_picture.h"

#include "engine/net/packet_writer.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"

namespace practice {

namespace {

constexpr int WIDTH = 96, HEIGHT = 32;

constexpr int COLUMNS = 5, ROWS = 7;
// One string for each digit, its rows joined without a break: 7 rows of 5 make 35 characters. Only
// the commas separate digits.
constexpr std::string_view DIGITS[] = {
    " ### "
    "#   #"
    "#   #"
    "#   #"
    "#   #"
    "#   #"
    " ### ",
    "  #  "
    " ##  "
    "# #  "
    "  #  "
    "  #  "
    "  #  "
    "#####",
    " ### "
    "#   #"
    "    #"
    "  ## "
    " #   "
    "#    "
    "#####",
    " ### "
    "#   #"
    "    #"
    "  ## "
    "    #"
    "#   #"
    " ### ",
    "   # "
    "  ## "
    " # # "
    "#  # "
    "#####"
    "   # "
    "   # ",
    "#####"
    "#    "
    "#### "
    "    #"
    "    #"
    "#   #"
    " ### ",
    "  ## "
    " #   "
    "#    "
    "#### "
    "#   #"
    "#   #"
    " ### ",
    "#####"
    "    #"
    "   # "
    "  #  "
    "  #  "
    " #   "
    " #   ",
    " ### "
    "#   #"
    "#   #"
    " ### "
    "#   #"
    "#   #"
    " ### ",
    " ### "
    "#   #"
    "#   #"
    " ####"
    "    #"
    "   # "
    " ##  ",
};

bool inked(int digit, int x, int y) {
    if (x < 0 || y < 0 || x >= COLUMNS || y >= ROWS) return false;
    return DIGITS[digit][size_t(y * COLUMNS + x)] == '#';
}

}  // namespace

// Each digit leans a little and stands at a height of its own, on speckled paper.
Bytes captcha_picture(int number) {
    // A digit is 15 pixels wide and 21 high, and the three begin at 12, 40 and 68. Even the
    // lowest, at 8, ends at 29 and stays within the 32 rows.
    constexpr int POINT = 3, FROM_ONE_TO_THE_NEXT = 28, FIRST = 12;
    struct Digit {
        int value, top, lean;
    } digits[3];
    // 42 gives 0, 4 and 2; of larger numbers only the last three digits show.
    int divisor = 100;
    for (Digit& digit : digits) {
        digit = {number / divisor % 10, platform.random_whole(3, 8), platform.random_whole(-2, 2)};
        divisor /= 10;
    }
    constexpr u8 PLAIN_COLORS = 2, FROM_TOP = 32, BITS = 24;
    Bytes file = packet_of(u8(0), u8(0), PLAIN_COLORS, zeros<9>, u16(WIDTH), u16(HEIGHT), BITS, FROM_TOP);
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x) {
            // One step is added before dividing and taken off after, because division rounds
            // towards zero: x = 5 gives -1, the margin, and not the first digit.
            const int place = (x - FIRST + FROM_ONE_TO_THE_NEXT) / FROM_ONE_TO_THE_NEXT - 1;
            const Digit& digit = digits[std::clamp(place, 0, 2)];
            const int leaned = x - FIRST - place * FROM_ONE_TO_THE_NEXT + digit.lean * (y - HEIGHT / 2) / 8;
            // Tests for negative values before dividing, as -2 / 3 is 0 and would smear the first
            // column.
            const bool ink = place >= 0 && place < 3 && leaned >= 0 && y >= digit.top &&
                             inked(digit.value, leaned / POINT, (y - digit.top) / POINT);
            // Ink ranges from 5 to 95 and paper from 155 to 245, so both fit into a byte and never
            // meet.
            const int light = (ink ? 50 : 200) + platform.random_whole(-45, 45);
            append(file, packet_of(u8(light * 4 / 5), u8(light * 9 / 10), u8(light)));  // blue, green, red
        }
    return file;
}

}  // namespace practice
