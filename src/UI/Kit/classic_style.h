// The classic look of the display and the bag: dark wood in a golden frame.
//
//     panel{.style = ClassicStyle::_crea_pannello_kalvo2(0.97f)}
//     button{.text = "INV", .font_size = 10, .style = ClassicStyle::button_style()}
//
// Windows have kalvo2_ui.h.
#pragma once

#include <optional>

#include "engine/data/image.h"
#include "engine/ui/style.h"

namespace ClassicStyle {

inline constexpr Color BORDER = {0.55f, 0.42f, 0.2f};
inline constexpr Color GOLD = {0.95f, 0.82f, 0.35f};
inline constexpr Color TEXT = {0.94f, 0.9f, 0.76f};
constexpr Color faint(Color color, float alpha) { return {color.r, color.g, color.b, alpha}; }

Picture _carica_texture_ui(const std::string& path);  // nothing where there is no such file

std::optional<BoxStyle> _crea_stylebox_board();  // none: its picture is missing
ButtonStyle button_style();                      // from pictures, or flat without them

Image _genera_texture_pannello();  // the frame, 48 pixels wide
BoxStyle _crea_pannello_kalvo2(float opacity = 0.96f);

struct BarStyle {
    BoxStyle bg, fill;
};
BarStyle _crea_barra_kalvo2(Color fill, Color background);

}  // namespace ClassicStyle
