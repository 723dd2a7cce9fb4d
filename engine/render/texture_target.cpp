/*
 * Pairs a texture with a framebuffer that draws into its largest size; begin() sends drawing there
 * and fits the viewport to it.
 */
#include "engine/render/texture_target.h"

#include <epoxy/gl.h>

#include "engine/render/card.h"

TextureTarget::TextureTarget(Vec2 pixels, Texture::Format format, TextureLook look)
    : texture(std::make_shared<Texture>(int(pixels.x), int(pixels.y), format, BytesView(), look)) {
    glGenFramebuffers(1, &_framebuffer);
    // It stays bound after construction, so whoever draws elsewhere next has to bind that first.
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->id(), 0);
}

TextureTarget::~TextureTarget() {
    if (card_there()) glDeleteFramebuffers(1, &_framebuffer);
}

void TextureTarget::begin() const {
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(0, 0, texture->width, texture->height);
}
