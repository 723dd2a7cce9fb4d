// Everything about one picture that changes from frame to frame, in a single texture: where each thing stands, and
// what its bones do. Shaders read it row by row, see Shaders/scene_mesh.glsl.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"
#include "engine/render/texture.h"

class FrameData {
public:
    static constexpr int UNIT = 15;  // of the card's texture units; materials use the lower ones

    void begin();
    u64 picture() const { return _picture; }  // counts up, so that others know whether their rows are still here
    int rows() const { return static_cast<int>(_rows.size()); }
    std::span<Vec4> add(int count);  // good until the next call
    void upload();

private:
    std::vector<Vec4> _rows;
    // The card may still be reading the last one while the next is written.
    std::array<std::unique_ptr<Texture>, 3> _textures;
    static inline u64 _picture = 0;
};
