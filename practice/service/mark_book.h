// The guilds' marks, in the pictures in which clients fetch them.
//
//     marks.put(guild, pixels);
//     line.send(marks.list());
#pragma once

#include <vector>

#include "engine/data/image.h"

namespace practice {

class MarkBook {
public:
    void put(u32 guild, const Image& mark);  // colours as the client sends them
    Image mark_of(u32 guild) const;          // empty: it has none

    // Packets for a client that comes for marks.
    Bytes list() const;
    Bytes blocks(u8 sheet) const;

private:
    struct Mark {
        u32 guild;
        Image image;
    };
    std::vector<Mark> _marks;  // the place in here is the mark's number
};

}  // namespace practice
