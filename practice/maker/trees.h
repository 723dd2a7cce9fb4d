// Trees that grow from a few measures (metres, degrees), in the client's form. practice/land/trees.json:
//
//     "oak": {
//         "height": 9.5, "trunk": 0.42,              the trunk's radius
//         "limbs": 0.5,                              that of branches, as a part of the trunk's where they leave it
//         "bare": 0.28,                              the part of the height without branches
//         "crown": 4.6, "widest": 0.55,              the longest branches, and where: 0 at the bottom, 1 on top
//         "rises": 35, "droops": 0,                  how branches leave the trunk, and how far their ends hang down
//         "branches": 15, "twigs": 4,
//         "card": 1.25, "cards": 3,                  bunches of leaves: their size, and how many each twig has
//         "hangs": true,                             these are upright, and not turned by chance
//         "leaves": "oak", "bark": "oak",            whose pictures it has, if not its own
//         "snow": true                               lies on them
//     }
//     "palm": {..., "fronds": 18, "leans": 0.5}         long leaves at its top, as long as the crown is wide; bent
//     "reeds": {"sheets": 3, "width": 2, "height": 2}   upright pictures that cross each other
//     "dry_grass": {"sheets": 5, "leans": 0.4, ...}     or lean outwards by so much
//     "heather": {"bunches": 9, "card": 0.4, "width": 2, "height": 0.7}   a low bush of leaves alone
//     "poppies": {"blossoms": 10, "size": 0.2, "width": 1, "height": 0.5}   round blossoms of that size over leaves;
//                                                       the picture has these on its left, and four blossoms beside
//     "climbing_roses": {"bunches": 60, "arch": [4.2, 4], ...}   an arch with such leaves on it: its width and height
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

inline constexpr const char* TREE_PATH = "practice/%s.spt";

// The pictures of leaves and bark lie in that folder.
void put_trees(const ContentFolder& content, const Json& trees, const std::filesystem::path& pictures);

}  // namespace practice
