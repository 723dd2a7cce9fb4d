// A surface's triangles on the graphics card.
#pragma once

#include "engine/core/numbers.h"

struct Surface;

class SurfaceBuffers {
public:
    explicit SurfaceBuffers(const Surface& surface);
    ~SurfaceBuffers();
    SurfaceBuffers(const SurfaceBuffers&) = delete;
    SurfaceBuffers& operator=(const SurfaceBuffers&) = delete;

    void draw(int instances, bool only_edges = false) const;

private:
    u32 _layout = 0;
    u32 _vertices = 0;
    u32 _indices = 0;
    int _count = 0;
    u32 _index_type = 0;  // 0: the vertices as they come
    i64 _bytes = 0;
};
