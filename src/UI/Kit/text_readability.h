// Reading aids: a dark rim around the letters of all labels, and a common scale of their sizes.
//
//     if (const auto saved = TextReadability::load_config()) TextReadability::set_outline_size(saved->outline_size);
//
// They reach the texts that are there when they are set, and are remembered for the next start.
#pragma once

#include <optional>

namespace TextReadability {

struct Config {
    int outline_size = 2;   // 0 to 8
    double font_scale = 1;  // 0.5 to 2.5
};

std::optional<Config> load_config();  // as it was written; none: the player has set nothing yet
void set_outline_size(int size);
void set_font_scale(double scale);
int get_outline_size();
double get_font_scale();

}  // namespace TextReadability
