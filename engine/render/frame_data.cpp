#include "engine/render/frame_data.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int WIDTH = 1024;

}  // namespace

void FrameData::begin() {
    ++_picture;
    _used = 0;
}

FrameData::Row* FrameData::add_rows(size_t count) {
    const int first = std::exchange(_used, _used + int(count));
    const size_t needed = size_t(_used + WIDTH);  // the texture's last line is sent whole
    if (_rows.size() < needed) _rows.resize(2 * needed);
    return &_rows[size_t(first)];
}

void FrameData::upload() {
    const int height = (rows() + WIDTH - 1) / WIDTH;
    if (height == 0) return;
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
    const BytesView bytes(reinterpret_cast<const u8*>(_rows.data()), size_t(WIDTH) * height * sizeof(Row));
    texture->write(0, 0, WIDTH, height, bytes);
    texture->bind(UNIT);
}
