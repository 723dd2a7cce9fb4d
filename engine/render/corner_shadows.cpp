/*
 * Darkens in two passes: the first finds the shadows at half the size, the second spreads them
 * over the scene and multiplies its colours by them.
 */
#include "engine/render/corner_shadows.h"

#include <epoxy/gl.h>

#include <glm/common.hpp>

#include "engine/render/depth_picture.h"
#include "engine/render/shader.h"

CornerShadows::CornerShadows(Vec2 scene_pixels)
    : _pixels(scene_pixels), _found(glm::ceil(scene_pixels / 2.0f), Texture::Format::rgba8) {}

void CornerShadows::darken(u32 framebuffer, int samples, float pixels_per_metre, std::vector<std::string> switches)
    const {
    // Has to come before `_found.begin()`: if the depth is copied here, that leaves the scene's
    // framebuffer bound.
    DepthPicture::bind();
    _found.begin();
    Shader& finding = Shader::load("scene_corners", switches);
    finding.use();
    finding.set("samples", samples);
    finding.set("pixels_per_metre", pixels_per_metre);
    glDrawArrays(GL_TRIANGLES, 0, 3);

    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, GLsizei(_pixels.x), GLsizei(_pixels.y));
    switches.emplace_back("SPREAD");
    Shader& spreading = Shader::load("scene_corners", switches);
    spreading.use();
    _found.texture->bind(0);
    spreading.set("found", 0);
    glEnable(GL_BLEND);
    // What was there is multiplied by what the shader gives: 1 leaves it alone, 0.5 halves it.
    glBlendFunc(GL_ZERO, GL_SRC_COLOR);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDisable(GL_BLEND);
}
