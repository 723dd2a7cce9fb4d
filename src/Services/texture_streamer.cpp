/*
 * Reads models' textures and keeps the large ones in a list ordered by use, so that asking for one
 * again needs no reading. A hit moves to the end, which leaves the one unasked for longest at the
 * front, where it is dropped once the list grows too long. A failed read isn't remembered.
 */
#include "src/Services/texture_streamer.h"

#include <algorithm>

#include "src/Services/asset_io.h"

namespace {

// Side textures hold directions and numbers rather than colours.
constexpr TextureLook NUMBERS = {.mipmaps = true, .repeats = true};

i64 bytes_of(const MaterialTexture& texture) { return i64(texture.width) * texture.height * 4; }

}  // namespace

std::shared_ptr<MaterialTexture> TextureStreamer::load_texture_fs(const std::string& path) {
    const auto known = std::ranges::find(_kept, path, &MaterialTexture::path);
    if (known != _kept.end()) {
        std::rotate(known, known + 1, _kept.end());
        return _kept.back();
    }
    Image image = AssetIO::load_image(path);
    if (image.empty()) return nullptr;
    const auto texture = std::make_shared<MaterialTexture>(std::move(image), NUMBERS);
    texture->path = path;
    // A 512 x 512 picture has exactly 1 MiB and is kept.
    if (bytes_of(*texture) < MIN_SIZE_BYTES) return texture;
    _kept.push_back(texture);
    if (_kept.size() > MAX_ENTRIES) _kept.erase(_kept.begin());
    return texture;
}

TextureStreamer::Stats TextureStreamer::get_stats() const {
    i64 bytes = 0;
    for (const auto& texture : _kept) bytes += bytes_of(*texture);
    return {.entries = _kept.size(), .total_mb = static_cast<double>(bytes) / MIN_SIZE_BYTES};
}
