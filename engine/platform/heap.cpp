#include "engine/platform/heap.h"

#include <malloc.h>

// Where no graphics card helps, the driver takes memory for all vertices of a draw call, and returns it afterwards. If
// it went back to the system each time, fetching it again would cost five times as much as the rest of the frame.
void keep_returned_memory() {
    constexpr int MEGABYTE = 1 << 20;
    mallopt(M_TRIM_THRESHOLD, 256 * MEGABYTE);
    mallopt(M_MMAP_THRESHOLD, 32 * MEGABYTE);
}

void give_up_returned_memory() { malloc_trim(0); }

i64 taken_memory() {
    const auto heap = mallinfo2();
    return i64(heap.uordblks + heap.hblkhd);
}
