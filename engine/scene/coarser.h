// The triangles of a surface once more, in ever shorter lists: for what is so far away that nobody sees a difference.
//
//     for (const CoarserTriangles& few : coarser_triangles(figure)) add_list(few.indices);
//
// They use the surface's own vertices, so they follow the same bones and wear the same picture.
#pragma once

#include <stop_token>
#include <vector>

#include "engine/core/numbers.h"

struct Surface;

struct CoarserTriangles {
    std::vector<u32> indices;
    float error;  // how far they lie from the whole surface, in its units
};
std::vector<CoarserTriangles> coarser_triangles(const Surface& surface, std::stop_token stop = {});  // the finest first
