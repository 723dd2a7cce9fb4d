// Everything about one picture that changes from frame to frame, in a single texture: where each thing stands, and
// what its bones do. Shaders read it row by row, see Shaders/scene_mesh.glsl.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/render/texture.h"

class FrameData {
public:
    using Row = std::array<float, 4>;
    template <int COUNT> using Rows = std::array<Row, COUNT>;  // of one thing
    static constexpr int UNIT = 15;  // of the card's texture units; materials use the lower ones

    void begin();
    u64 picture() const { return _picture; }  // counts up, so that others know whether their rows are still here
    int rows() const { return _used; }
    // For so many things, to be filled before the next call.
    template <int COUNT> std::span<Rows<COUNT>> add(size_t things) {
        return {reinterpret_cast<Rows<COUNT>*>(add_rows(things * COUNT)), things};
    }
    void upload();

private:
    Row* add_rows(size_t count);

    std::vector<Row> _rows;  // it never shrinks, so that nothing is cleared before it is filled
    int _used = 0;
    // The card may still be reading the last one while the next is written.
    std::array<std::unique_ptr<Texture>, 3> _textures;
    static inline u64 _picture = 0;
};
