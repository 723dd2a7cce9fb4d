/*
 * Copies the depth of the picture being drawn into a texture, at most once after each `begin`,
 * which only notes where to copy from. `bind` is static and finds the picture through `_present`,
 * so a shader's user needs no reference to it.
 */
#include "engine/render/depth_picture.h"

#include <epoxy/gl.h>

#include "engine/render/card.h"

DepthPicture::~DepthPicture() {
    // Done even when the card is gone, or `bind` would follow a dangling pointer.
    if (_present == this) _present = nullptr;
    if (!card_there()) return;
    glDeleteTextures(1, &_texture);
    glDeleteFramebuffers(1, &_framebuffer);
}

void DepthPicture::begin(u32 framebuffer, Vec2 pixels) {
    _present = this;
    _copied = false;
    _drawn_into = framebuffer;
    _pixels = pixels;
}

void DepthPicture::bind() {
    if (!_present) return;
    if (!_present->_copied) _present->copy();
    // This unit stays the active one afterwards.
    glActiveTexture(GL_TEXTURE0 + UNIT);
    glBindTexture(GL_TEXTURE_2D, _present->_texture);
}

// Its pixels never change: a picture of another size is drawn into another target.
void DepthPicture::copy() {
    const GLint width = GLint(_pixels.x), height = GLint(_pixels.y);
    if (!_texture) {
        glGenTextures(1, &_texture);
        glActiveTexture(GL_TEXTURE0 + UNIT);
        glBindTexture(GL_TEXTURE_2D, _texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, width, height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        glGenFramebuffers(1, &_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _texture, 0);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _drawn_into);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _framebuffer);
    // Depth can only be blitted with GL_NEAREST, and between equal depth formats.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    // `bind` may be called in the middle of drawing, which then goes on where it was.
    glBindFramebuffer(GL_FRAMEBUFFER, _drawn_into);
    _copied = true;
}
