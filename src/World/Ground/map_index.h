// Where maps lie on the server.
#pragma once

#include <string>
#include <vector>

#include "engine/core/numbers.h"

struct MapIndexEntry {
    static constexpr i64 SECTOR_SIZE = 25600;  // server units, 256 m

    std::string name = {};  // also of its terrain folder, with or without "kalvo2_" before it
    int base_x = 0;         // server units
    int base_y = 0;
    int size_x = 0;  // sectors
    int size_y = 0;

    bool holds(i64 server_x, i64 server_y) const {
        const i64 x = server_x - base_x, y = server_y - base_y;
        return x >= 0 && y >= 0 && x < size_x * SECTOR_SIZE && y < size_y * SECTOR_SIZE;
    }
};

// The first of them at that place, or null.
inline const MapIndexEntry* map_at(const std::vector<MapIndexEntry>& maps, i64 server_x, i64 server_y) {
    for (const MapIndexEntry& map : maps)
        if (map.holds(server_x, server_y)) return &map;
    return nullptr;
}
