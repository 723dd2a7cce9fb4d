// What gives its children their places. Inside its cell each child stands where its own `place` says: without one it
// fills the cell.
//
//     row{.gap = 8}(
//         label{.share = 1, .text = "Treasure"},              // gets what is left over
//         button{.place = centred, .text = "Take"}            // as large as it wants, half way up
//     )
#pragma once

#include "engine/ui/control.h"

// Those with a `share` divide among them what the others leave: 2 gets twice as much as 1, but nobody less than needed.
struct row {
    CONTROL_OPTIONS(Row, ignore)
    Watched<float> gap = 4;
};
class Row : public Live<row> {
    using Live::Live;
    Vec2 content_size() const override;
    void arrange() override;
};

struct column {
    CONTROL_OPTIONS(Column, ignore)
    Watched<float> gap = 4;
};
class Column : public Live<column> {
    using Live::Live;
    Vec2 content_size() const override;
    void arrange() override;
};

// Goes on below when there is no more room.
struct wrapping_row {
    CONTROL_OPTIONS(WrappingRow, ignore)
    Watched<float> gap = 4;
    Watched<float> row_gap = gap;
};
class WrappingRow : public Live<wrapping_row> {
    using Live::Live;
    Vec2 content_size() const override;
    void arrange() override;
    bool height_follows_width() const override { return true; }
    std::vector<Rect> cells(float width) const;
};

// Each column is as wide as its widest child, and gets the largest share of its children.
struct grid {
    CONTROL_OPTIONS(Grid, ignore)
    Watched<int> columns = 1;
    Watched<float> gap = 2;
    Watched<float> row_gap = gap;
};
class Grid : public Live<grid> {
    using Live::Live;
    struct Lines {
        std::vector<float> widths, shares, heights;
    };
    Lines lines() const;
    Vec2 content_size() const override;
    void arrange() override;
};

struct margin {
    CONTROL_OPTIONS(Margin, ignore)
    Watched<Sides> sides = Sides(8);
};
class Margin : public Live<margin> {
    using Live::Live;
    Sides padding() const override { return sides; }
};

// Many children at once: `grid{.columns = COLS}(each(SHOP_SLOTS, [this](int cell) { return button{...}; }))`
template <class Make> auto each(int count, Make make) {
    std::vector<decltype(make(0))> several;
    for (int i = 0; i < count; ++i) several.push_back(make(i));
    return several;
}
