// Where one may walk on a map, where water is, and where players may not fight: a byte for each square metre.
#pragma once

#include <string>

#include "engine/core/bytes.h"

struct AttributeGrid {
    static constexpr u8 ATTR_BLOCK = 1, ATTR_WATER = 2, ATTR_BANPK = 4;
    static constexpr i64 ATTR_CELLA = 100;  // server units on each side of a cell

    i64 base_x = 0;  // in server units
    i64 base_y = 0;
    int columns = 0;
    int rows = 0;
    Bytes cells = {};  // row after row; empty: nothing is forbidden

    void read(const std::string& path);  // the cells; a damaged file leaves none
    u8 at(i64 server_x, i64 server_y) const;
};
