/*
 * Reads a map's grid of attribute bytes from a packed file and looks up the byte for a place given
 * in server units. The size of the grid is fixed only once the unpacked bytes match it, so at()
 * can trust its index.
 */
#include "src/World/Ground/attribute_grid.h"

#include "engine/core/log.h"
#include "engine/data/byte_reader.h"
#include "engine/data/packing.h"
#include "src/Services/asset_io.h"

void AttributeGrid::read(const std::string& path) {
    const Bytes file = AssetIO::read_bytes(path);
    ByteReader in(file);
    const std::string magic = in.text(4);
    const int stated_columns = in.u16(), stated_rows = in.u16();
    const u32 stated_size = in.u32();
    if (in.failed() || magic != "QWAT") return log_warning("[MapManager] attributi non validi: %s", path);

    constexpr size_t LARGEST = 64 << 20;  // eight kilometres square: no map is as large
    // Widened before multiplying, as two 16-bit numbers can exceed an int.
    const size_t wanted = size_t(stated_columns) * size_t(stated_rows);
    if (wanted > LARGEST) return log_warning("[MapManager] attributi non validi: %s", path);
    // More than fits the grid is damage as well, so no file makes us unpack more than that.
    const Bytes found = unpacked(in.rest(), std::min<size_t>(stated_size, wanted + 1)).value_or(Bytes());
    if (found.size() != wanted)
        return log_warning("[MapManager] attributi di %s: %d byte invece di %d", path, found.size(), wanted);
    cells = found;
    columns = stated_columns;
    rows = stated_rows;
}

u8 AttributeGrid::at(i64 server_x, i64 server_y) const {
    const i64 x = server_x - base_x, y = server_y - base_y;
    // Tested before dividing, because -50 / 100 is 0 and would pass for the first cell.
    if (x < 0 || y < 0) return 0;
    const i64 column = x / ATTR_CELLA, row = y / ATTR_CELLA;
    return column < columns && row < rows ? cells[size_t(row * columns + column)] : 0;
}
