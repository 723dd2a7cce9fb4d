// The guilds' marks as the server keeps them: large pictures with a cell for each, and a list of who has which.
//
//     atlas.marks[7] = 1281;  // guild 7 has the second cell of picture 1
//     const Image mark = atlas.mark_of(7);
//     if (mark.empty()) ...  // it has none, or its picture hasn't come yet
//
// The pictures come in packed blocks, each of which covers sixteen cells.
#pragma once

#include <map>

#include "engine/data/image.h"

class MarkAtlas {
public:
    static constexpr int MARK_W = 16, MARK_H = 12;
    static constexpr int BLOCKS = 80;  // of each picture

    std::map<u32, u16> marks;  // by guild
    static int image_of(u16 mark);

    Image mark_of(u32 guild) const;
    const std::map<int, Image>& images() const { return _images; }

    bool put_block(int image, int position, BytesView packed);  // false: it is damaged, and nothing has changed

private:
    std::map<int, Image> _images;
};

Image red_and_blue_swapped(Image image);  // of four channels: the server's order, and back
