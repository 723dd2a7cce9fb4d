/*
 * Drives a ByteReader over the input until nothing is left: one byte, modulo 6, picks the next
 * call, and the length it needs is read from what follows.
 */
#include "engine/core/geometry.h"
#include "engine/data/byte_reader.h"

// The bytes say themselves how they are read.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    ByteReader in({data, size});
    while (in.left() > 0) {
        switch (in.u8() % 6) {
            case 0: in.list<Vec3>(in.u64()); break;
            case 1: in.list<u16>(in.u8()); break;
            case 2: in.text(in.u16()); break;
            case 3: in.skip(in.u32()); break;
            case 4: in.f32(); break;
            case 5: in.i64(); break;
        }
    }
    return 0;
}
