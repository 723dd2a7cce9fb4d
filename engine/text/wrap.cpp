// Breaks a shaped paragraph into lines, and gives the clusters of each their places.
#include <fribidi.h>

#include <algorithm>
#include <numeric>

#include "engine/core/log.h"
#include "engine/text/paragraph.h"

void Paragraph::wrap(const TextBox& box, int most_lines, bool more_follows) {
    const u32 count = clusters.size();
    lines.clear();
    ellipsis = {};
    for (u32 from = 0; static_cast<int>(lines.size()) < most_lines && (lines.empty() || from < count);) {
        const bool last = static_cast<int>(lines.size()) + 1 == most_lines;
        const float width = box.width - (lines.empty() ? 0 : box.hanging);
        const bool takes_rest = !box.wrap || (last && box.ellipsis);
        TextLine line = {.first = from, .end = takes_rest ? count : line_end(from, width)};
        from = line.end;
        const u32 visible_end = without_blanks(line.first, line.end);
        const bool too_long = takes_rest && fitting(line.first, visible_end, width) < visible_end;
        if (box.ellipsis && (too_long || (last && more_follows))) cut(line, width);
        place_clusters(line, width);
        lines.push_back(line);
    }
}

u32 Paragraph::fitting(u32 from, u32 end, float width) const {
    // Containers add margins and take them away again: a text must fit into exactly the width that it asked for.
    constexpr float TOLERANCE = 0.01f;
    float x = 0;
    while (from < end && x + clusters[from].width <= width + TOLERANCE) x += clusters[from++].width;
    return from;
}

u32 Paragraph::without_blanks(u32 from, u32 end) const {
    while (end > from && clusters[end - 1].blank) --end;
    return end;
}

u32 Paragraph::line_end(u32 from, float width) const {
    const u32 count = clusters.size();
    u32 end = fitting(from, count, width);
    while (end < count && clusters[end].blank) ++end;  // they hang over the edge
    if (end == count) return end;
    for (u32 begin = end; begin > from; --begin)
        if (clusters[begin].may_begin_line) return begin;
    return std::max(end, from + 1);  // a word that is longer than the line
}

void Paragraph::cut(TextLine& line, float width) {
    const u32 full = fitting(line.first, line.end, width);
    if (!clusters.empty()) ellipsis.run = clusters[std::max(full, line.first + 1) - 1].run;  // of the last that fits
    TextRun dots = runs[ellipsis.run];
    dots.text = "…";
    Paragraph shaped({dots}, font);
    ellipsis.glyphs = std::move(shaped.glyphs);
    ellipsis.width = shaped.natural_width;
    line.end = without_blanks(line.first, fitting(line.first, full, width - ellipsis.width));
}

void Paragraph::place_clusters(TextLine& line, float width) {
    const float visible = width_of(line.first, without_blanks(line.first, line.end));
    const float whole = width_of(line.first, line.end);
    // Blanks at the end hang over the edge: all those at which it was wrapped, others as far as they have no room.
    const bool wrapped = line.end < clusters.size();
    line.width = wrapped ? visible : std::min(whole, std::max(visible, width));
    float x = right_to_left ? ellipsis.width + line.width - whole : 0;
    ellipsis.x = right_to_left ? 0 : line.width;
    line.width += ellipsis.width;
    for (const u32 i : from_left_to_right(line)) {
        clusters[i].x = x;
        x += clusters[i].width;
    }
}

float Paragraph::width_of(u32 from, u32 end) const {
    float width = 0;
    for (u32 i = from; i < end; ++i) width += clusters[i].width;
    return width;
}

std::vector<int> Paragraph::from_left_to_right(const TextLine& line) const {
    const u32 count = line.end - line.first;
    std::vector<int> order(count);
    std::iota(order.begin(), order.end(), line.first);
    std::vector<FriBidiLevel> levels(count);
    std::vector<FriBidiCharType> types(count);
    for (u32 i = 0; i < count; ++i) {
        levels[i] = clusters[line.first + i].level;
        types[i] = clusters[line.first + i].blank ? FRIBIDI_TYPE_WS : FRIBIDI_TYPE_ON;
    }
    const FriBidiParType direction = right_to_left ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
    if (!fribidi_reorder_line(0, types.data(), count, 0, direction, levels.data(), nullptr, order.data()))
        log_error("can't order a line of %d letters", count);
    return order;
}
