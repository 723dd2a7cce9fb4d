/*
 * Sets one look for a chance in percent, so that the bar and a text about it change colour at the
 * same numbers.
 */
#include "src/UI/Workshops/workshop.h"

namespace {

struct ChanceLook {
    int from;
    Color text, bar;
};
constexpr ChanceLook LIKELY = {70, {0.3f, 0.9f, 0.3f}, {0.2f, 0.6f, 0.2f}};
constexpr ChanceLook UNSURE = {40, {0.9f, 0.9f, 0.3f}, {0.6f, 0.6f, 0.15f}};
constexpr ChanceLook UNLIKELY = {0, {0.9f, 0.3f, 0.3f}, {0.6f, 0.15f, 0.15f}};

// The highest threshold reached decides: 70 and more is LIKELY, 40 to 69 UNSURE, and whatever is
// lower, even below 0, UNLIKELY.
const ChanceLook& look_of(int percent) {
    return percent >= LIKELY.from ? LIKELY : percent >= UNSURE.from ? UNSURE : UNLIKELY;
}

}  // namespace

progress_bar chance_bar() {
    return {
        .name = "ChanceBar",
        .min_size = {0, 14},
        .under = BoxStyle{.fill = {0.2f, 0.08f, 0.08f}, .border = {0, 0, 0, 0.6f}, .border_width = 1, .padding = 1},
    };
}

void show_chance(ProgressBar& bar, int percent) {
    bar.value = float(percent);
    bar.fill = BoxStyle{.fill = look_of(percent).bar};
}

Color color_of_chance(int percent) { return look_of(percent).text; }
