#include "engine/render/scene_target.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/render/card.h"
#include "engine/render/light_amounts.h"
#include "engine/render/shader.h"

namespace {

u32 add_renderbuffer(GLenum attachment, GLenum format, int samples, Vec2 pixels) {
    u32 buffer = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    const int width = static_cast<int>(pixels.x), height = static_cast<int>(pixels.y);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    return buffer;
}

int possible_samples(int wanted) {
    GLint most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    return std::clamp(wanted, 1, static_cast<int>(most));
}

}  // namespace

SceneTarget::SceneTarget(const ViewSettings& settings)
    : _pixels(settings.pixels()),
      _samples(settings.samples),
      _transparent(settings.transparent),
      _light(int(_pixels.x), int(_pixels.y), Texture::Format::rgba8, {}, {.srgb = true}) {
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _light.id(), 0);
    const int possible = possible_samples(_samples);
    if (possible > 1) {
        glGenFramebuffers(1, &_sampled_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, _sampled_framebuffer);
        _sampled_light = add_renderbuffer(GL_COLOR_ATTACHMENT0, GL_SRGB8_ALPHA8, possible, _pixels);
    }
    _depth = add_renderbuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, possible, _pixels);
}

SceneTarget::~SceneTarget() {
    if (!card_there()) return;
    glDeleteFramebuffers(1, &_framebuffer);
    glDeleteFramebuffers(1, &_sampled_framebuffer);
    glDeleteRenderbuffers(1, &_depth);
    glDeleteRenderbuffers(1, &_sampled_light);
}

bool SceneTarget::fits(const ViewSettings& settings) const {
    return settings.pixels() == _pixels && settings.samples == _samples && settings.transparent == _transparent;
}

void SceneTarget::begin(Color background) {
    glBindFramebuffer(GL_FRAMEBUFFER, _sampled_framebuffer ? _sampled_framebuffer : _framebuffer);
    glViewport(0, 0, _light.width, _light.height);
    const Vec3 light = _transparent ? Vec3(0) : light_seen_as(background);
    glClearColor(light.r, light.g, light.b, _transparent ? 0 : 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void SceneTarget::show(u32 framebuffer, Vec2 pixels) {
    if (_sampled_framebuffer) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _sampled_framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _framebuffer);
        const int width = _light.width, height = _light.height;
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    Shader& shader = Shader::load("scene_final");
    shader.use();
    _light.bind(0);
    shader.set("scene", 0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}
