// Where items find room among others: they lie in rows of cells, and a tall one covers the cells below its own.
//
//     ItemRoom room(6, 4);                          // columns and rows
//     room.put(0, 3);                               // three cells tall
//     if (const auto cell = room.place_for(2)) ...  // 1
//
// Where the rows are spread over pages, no item reaches from one to the next: nobody would see it whole.
#pragma once

#include <algorithm>
#include <optional>
#include <vector>

class ItemRoom {
public:
    ItemRoom(int columns, int rows) : ItemRoom(columns, rows, rows) {}
    ItemRoom(int columns, int rows, int rows_of_a_page)
        : _columns(columns), _page(columns * rows_of_a_page), _taken(size_t(columns * rows)) {}

    void put(int cell, int height) {
        for (const int covered : column(cell, height))
            if (covered >= 0 && covered < cells()) _taken[size_t(covered)] = true;
    }

    bool fits(int cell, int height) const {
        const auto is_free = [&](int covered) {
            const bool there = covered >= 0 && covered < cells();
            return there && covered / _page == cell / _page && !_taken[size_t(covered)];
        };
        return std::ranges::all_of(column(cell, height), is_free);
    }

    // The first cell, row by row.
    std::optional<int> place_for(int height) const {
        for (int cell = 0; cell < cells(); ++cell)
            if (fits(cell, height)) return cell;
        return {};
    }

private:
    int cells() const { return int(_taken.size()); }
    std::vector<int> column(int cell, int height) const {
        std::vector<int> covered;
        for (int row = 0; row < height; ++row) covered.push_back(cell + row * _columns);
        return covered;
    }

    int _columns, _page;
    std::vector<bool> _taken;
};
