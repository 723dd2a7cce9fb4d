// A surface's triangles on the graphics card. Figures, of which there may be hundreds, lie there in several lists: each
// has fewer of them than the one before, see engine/scene/coarser.h. Another thread works these out for one surface
// after the other, so that nobody who arrives holds up the game; until then there is only the whole list. Of a surface
// that is split, the lists FIRST_PART and OTHER_PART have only that part.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/core/worker.h"
#include "engine/scene/coarser.h"

class SurfaceBuffers {
public:
    static constexpr int FIRST_PART = 1, OTHER_PART = 2;

    explicit SurfaceBuffers(const Surface& surface);  // which has to live as long
    ~SurfaceBuffers();
    SurfaceBuffers(const SurfaceBuffers&) = delete;
    SurfaceBuffers& operator=(const SurfaceBuffers&) = delete;

    int list_within(float error);  // the shortest that lies no further from the surface, in its units
    int triangles(int list = 0) const { return _lists[size_t(list)].count / 3; }
    void draw(int instances, int list = 0, bool only_edges = false) const;

private:
    void write_indices(const std::vector<u32>& indices);
    void find_coarser();

    const Surface& _surface;
    u32 _layout = 0;
    u32 _vertices = 0;
    u32 _indices = 0;
    struct List {
        int first, count;  // of the indices
        float error;
    };
    std::vector<List> _lists;
    u32 _index_type = 0;  // 0: the vertices as they come
    i64 _vertex_bytes = 0, _index_bytes = 0;
    bool _wants_coarser = false;
    std::vector<CoarserTriangles> _coarser;  // not on the card yet; the worker's while it runs
    Worker _thinning;
    static inline const Worker* _busy = nullptr;  // the last that was started
};
