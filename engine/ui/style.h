// How controls look, as plain data.
#pragma once

#include <string>

#include "engine/core/geometry.h"

// A filled box with a border; with a texture, that is drawn instead, its corners kept whole.
struct BoxStyle {
    Color fill = {0, 0, 0, 0};
    Color border = {0, 0, 0, 0};
    float border_width = 0;
    float radius = 0;
    float padding = 0;  // between the edge and what lies inside
    std::string texture = {};
    float texture_corner = 0;
    friend bool operator==(const BoxStyle&, const BoxStyle&) = default;
};

// What controls use when their options say nothing else.
struct Theme {
    float font_size = 14;
    Color text = {0.92f, 0.9f, 0.85f};
    BoxStyle panel = {
        .fill = {0.08f, 0.06f, 0.04f}, .border = {0.55f, 0.42f, 0.15f}, .border_width = 2, .radius = 3, .padding = 8};
    BoxStyle button = {
        .fill = {0.2f, 0.16f, 0.1f}, .border = {0.55f, 0.42f, 0.15f}, .border_width = 1, .radius = 3, .padding = 6};
};
inline Theme theme;
