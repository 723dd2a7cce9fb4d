// Tables of the game's content that are read when somebody first asks for them, and then kept to the end.
//
//     const auto& shapes = content_table<ObjectShapes>(read_shapes);
#pragma once

#include "engine/core/tree.h"

template <class Table, class Read> const Table& content_table(Read read) {
    Notes& notes = tree().root().notes;
    const Table* known = notes.get<Table>();
    return known ? *known : notes.set(Table(read()));
}
