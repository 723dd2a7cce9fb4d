#include "engine/render/frame_data.h"

#include <algorithm>

namespace {

constexpr int WIDTH = 1024;

}  // namespace

void FrameData::begin() {
    ++_picture;
    _rows.clear();
}

std::span<Vec4> FrameData::add(int count) {
    _rows.resize(_rows.size() + count);
    return std::span(_rows).last(count);
}

void FrameData::upload() {
    const int height = (rows() + WIDTH - 1) / WIDTH;
    if (height == 0) return;
    _rows.resize(size_t(WIDTH) * height);
    auto& texture = _textures[_picture % _textures.size()];
    // Some drivers prepare each shader anew for a texture whose height is a power of two, as 1 is: so it never is one.
    const int with_room = std::max(3, (height * 3 / 2) | 1);
    if (!texture || texture->height < height)
        texture = std::make_unique<Texture>(
            WIDTH,
            with_room,
            Texture::Format::rgba32f,
            BytesView(),
            TextureLook{.smooth = false}
        );
    const BytesView bytes(reinterpret_cast<const u8*>(_rows.data()), _rows.size() * sizeof(Vec4));
    texture->write(0, 0, WIDTH, height, bytes);
    texture->bind(UNIT);
}
