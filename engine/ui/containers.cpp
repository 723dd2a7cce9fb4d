/*
 * Measures and places the children of rows, columns, wrapping rows and grids. content_size() works
 * from what the shown children want; arrange() then cuts the size the container really got into
 * cells and hands them on through lay_out_in(). A wrapping row and a grid use one helper for both
 * steps, cells() and lines(), so that measuring and placing agree on where a line breaks.
 */
#include "engine/ui/containers.h"

#include <algorithm>
#include <numeric>

namespace {

float sum(const std::vector<float>& sizes, float gap) {
    // Without children, size() - 1 would wrap around to a huge number of gaps.
    return sizes.empty() ? 0 : std::accumulate(sizes.begin(), sizes.end(), gap * float(sizes.size() - 1));
}

// Who needs more than its share gets that, and the others divide the rest.
std::vector<float> divided(std::vector<float> sizes, std::vector<float> shares, float room, float gap) {
    // Gaps and children without a share come off first. In a narrow room the rest may be negative;
    // then those with a share fall back to their wanted sizes, and the line juts out.
    float left = room - gap * float(sizes.size() - 1), all_shares = 0;
    for (size_t i = 0; i < sizes.size(); ++i) shares[i] > 0 ? all_shares += shares[i] : left -= sizes[i];
    const auto needs_more = [&](size_t i) { return shares[i] > 0 && left * shares[i] / all_shares < sizes[i]; };
    for (size_t i = 0; i < sizes.size();) {
        if (!needs_more(i)) {
            ++i;
            continue;
        }
        // With room 104, gap 4, sizes 60 and 10 and equal shares, 100 is left, 50 for each. The
        // first needs 60 and keeps it, so the second gets 40. Each restart takes one share out, so
        // the loop ends.
        left -= sizes[i];
        all_shares -= std::exchange(shares[i], 0.0f);
        i = 0;  // now others may need more too
    }
    for (size_t i = 0; i < sizes.size(); ++i)
        if (shares[i] > 0) sizes[i] = left * shares[i] / all_shares;
    return sizes;
}

// Rows and columns are the same thing along another axis.
using Axis = float Vec2::*;

Vec2 line_size(const std::vector<Control*>& children, float gap, Axis along, Axis across) {
    Vec2 total;
    for (const Control* child : children) {
        const Vec2 wanted = child->wanted_size();
        total.*along += wanted.*along + (child == children.front() ? 0 : gap);
        total.*across = std::max(total.*across, wanted.*across);
    }
    return total;
}

void arrange_line(const std::vector<Control*>& children, Vec2 room, float gap, Axis along, Axis across) {
    std::vector<float> sizes, shares;
    for (const Control* child : children) {
        sizes.push_back(child->wanted_size().*along);
        shares.push_back(child->share);
    }
    sizes = divided(std::move(sizes), std::move(shares), room.*along, gap);
    Rect cell;
    cell.size.*across = room.*across;
    for (size_t i = 0; i < children.size(); ++i) {
        cell.size.*along = sizes[i];
        children[i]->lay_out_in(cell);
        cell.position.*along += sizes[i] + gap;
    }
}

}  // namespace

Vec2 Row::content_size() const { return line_size(shown_children(), gap, &Vec2::x, &Vec2::y); }
void Row::arrange() { arrange_line(shown_children(), size(), gap, &Vec2::x, &Vec2::y); }

Vec2 Column::content_size() const { return line_size(shown_children(), gap, &Vec2::y, &Vec2::x); }
void Column::arrange() { arrange_line(shown_children(), size(), gap, &Vec2::y, &Vec2::x); }

// ---- Wrapping row ----

std::vector<Rect> WrappingRow::cells(float width) const {
    std::vector<Rect> found;
    Vec2 corner;
    float height = 0;  // of the present row
    for (const Control* child : shown_children()) {
        const Vec2 wanted = child->wanted_size();
        // A child wider than the whole row stays at its start, as corner.x is 0 there. With width
        // 100, gap 4 and children 40 wide, the second ends at 84; the third would end at 128 and
        // wraps.
        if (corner.x > 0 && corner.x + wanted.x > width) {
            corner = {0, corner.y + height + row_gap};
            height = 0;
        }
        found.push_back({corner, wanted});
        corner.x += wanted.x + gap;
        height = std::max(height, wanted.y);
    }
    return found;
}

Vec2 WrappingRow::content_size() const {
    Vec2 needed;
    // Asks for the width of the widest child, not of a full row: the width may not depend on the
    // present size, as the height does here.
    for (const Rect& cell : cells(size().x))
        needed = {std::max(needed.x, cell.size.x), std::max(needed.y, cell.end().y)};
    return needed;
}

void WrappingRow::arrange() {
    const std::vector<Rect> places = cells(size().x);
    size_t number = 0;
    for (Control* child : shown_children()) child->lay_out_in(places[number++]);
}

// ---- Grid ----

Grid::Lines Grid::lines() const {
    const std::vector<Control*> shown = shown_children();
    const size_t across = size_t(std::max(1, int(columns)));
    Lines found;
    // With fewer children than columns, the columns left empty don't exist and cost no gaps.
    found.widths.resize(std::min(across, shown.size()));
    found.shares.resize(found.widths.size());
    // Rounded up: 7 children in 3 columns make (7 + 2) / 3 = 3 lines.
    found.heights.resize((shown.size() + across - 1) / across);
    for (size_t i = 0; i < shown.size(); ++i) {
        const Vec2 wanted = shown[i]->wanted_size();
        float &width = found.widths[i % across], &height = found.heights[i / across];
        float& its_share = found.shares[i % across];
        width = std::max(width, wanted.x);
        height = std::max(height, wanted.y);
        its_share = std::max<float>(its_share, shown[i]->share);
    }
    return found;
}

Vec2 Grid::content_size() const {
    const Lines needed = lines();
    return {sum(needed.widths, gap), sum(needed.heights, row_gap)};
}

void Grid::arrange() {
    const Lines needed = lines();
    const std::vector<float> widths = divided(needed.widths, needed.shares, size().x, gap);
    size_t number = 0;
    Vec2 corner;
    for (Control* child : shown_children()) {
        // widths.size() may be less than `columns`, but then all children stand in one line, so
        // the indices still match those of lines().
        const size_t column = number % widths.size(), line = number / widths.size();
        child->lay_out_in({corner, {widths[column], needed.heights[line]}});
        corner.x += widths[column] + gap;
        if (column + 1 == widths.size()) corner = {0, corner.y + needed.heights[line] + row_gap};
        ++number;
    }
}
