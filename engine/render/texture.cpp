/*
 * Keeps a picture in the card's memory: creates it with or without pixels, overwrites parts of it
 * and binds it for drawing. The constructor and write() both look up the card's constants by
 * format, check the byte count before a pointer goes to the card, and bind on a unit kept for
 * changes. The constructor adds its estimated bytes to the shared card_memory tally, and the
 * destructor takes the same amount off again.
 */
#include "engine/render/texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <stdexcept>

#include "engine/render/card.h"
#include "engine/scene/view3d.h"

namespace {

struct GlFormat {
    GLint stored;
    GLenum channels;
    GLenum type;
    int pixel_size;
};

// Only rgba8 has an sRGB variant here; for the other formats the flag changes nothing.
GlFormat gl_format(Texture::Format format, bool srgb) {
    switch (format) {
        case Texture::Format::rgba8: return {srgb ? GL_SRGB8_ALPHA8 : GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
        case Texture::Format::r8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
        case Texture::Format::r32f: return {GL_R32F, GL_RED, GL_FLOAT, 4};
        case Texture::Format::rgba16f: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 8};
        case Texture::Format::rgba32f: return {GL_RGBA32F, GL_RGBA, GL_FLOAT, 16};
    }
    throw std::logic_error("no such texture format");
}

const void* checked(BytesView pixels, int width, int height, int pixel_size, int layers = 1) {
    // Null makes glTexImage2D and glTexImage3D reserve the storage without filling it.
    if (pixels.empty()) return nullptr;
    // The exact count is demanded, as the card reads by width and height alone: 2 by 3 pixels of
    // rgba8 need 24 bytes.
    if (pixels.size() != size_t(width) * height * pixel_size * layers)
        throw std::logic_error("not as many pixels as it has");
    return pixels.data();
}

// In a place of its own, so that whatever is drawn meanwhile keeps its textures.
void bind_for_change(GLenum kind, u32 id) {
    // This unit stays the active one afterwards, so code that binds a texture has to choose its
    // unit first, as bind() does.
    constexpr int UNIT = 14;
    glActiveTexture(GL_TEXTURE0 + UNIT);
    glBindTexture(kind, id);
}

}  // namespace

Texture::Texture(int texture_width, int texture_height, Format format, BytesView pixels, TextureLook look, int layers)
    : width(texture_width),
      height(texture_height),
      _format(format),
      _look(look),
      _kind(layers > 0 ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D) {
    const GlFormat gl = gl_format(format, look.srgb);
    const void* first = checked(pixels, width, height, gl.pixel_size, std::max(1, layers));
    glGenTextures(1, &_id);
    bind_for_change(_kind, _id);
    // By default rows start at multiples of 4 bytes, so an r8 picture 3 pixels wide would be read
    // askew and past its end.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (layers > 0) glTexImage3D(_kind, 0, gl.stored, width, height, layers, 0, gl.channels, gl.type, first);
    else glTexImage2D(_kind, 0, gl.stored, width, height, 0, gl.channels, gl.type, first);
    const GLint sharp_or_smooth = look.smooth ? GL_LINEAR : GL_NEAREST;
    const GLint wrap = look.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(_kind, GL_TEXTURE_MAG_FILTER, sharp_or_smooth);
    // Without a graphics card, mixing two sizes of a picture costs as much as all else.
    const GLint smaller = main_view.plain ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(_kind, GL_TEXTURE_MIN_FILTER, look.mipmaps ? smaller : sharp_or_smooth);
    glTexParameteri(_kind, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(_kind, GL_TEXTURE_WRAP_T, wrap);
    if (look.mipmaps) glGenerateMipmap(_kind);
    _bytes = i64(width) * height * gl.pixel_size * std::max(1, layers);
    // Each smaller size has a quarter of the pixels, which adds up to about a third: 262144 bytes
    // become 349525.
    if (look.mipmaps) _bytes = _bytes * 4 / 3;
    card_memory.textures += _bytes;
    ++card_memory.things;
}

Texture::~Texture() {
    card_memory.textures -= _bytes;
    --card_memory.things;
    // The tally is corrected even when there is no card to ask; only the call to it is left out.
    if (card_there()) glDeleteTextures(1, &_id);
}

void Texture::write(int x, int y, int part_width, int part_height, BytesView pixels) {
    const GlFormat gl = gl_format(_format, _look.srgb);
    const void* first = checked(pixels, part_width, part_height, gl.pixel_size);
    bind_for_change(_kind, _id);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part_width, part_height, gl.channels, gl.type, first);
    // The smaller sizes are made anew for the whole picture, however small the written part.
    if (_look.mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(_kind, _id);
}
