#include "engine/render/glow_picture.h"

#include <epoxy/gl.h>

#include <glm/common.hpp>

#include "engine/render/shader.h"
#include "engine/scene/environment.h"

namespace {

constexpr int LEVELS = 5;  // the largest has a quarter of the scene's points each way: one sees no more of it

void spread(Shader& shader, const Texture& from, const TextureTarget& to) {
    to.begin();
    from.bind(0);
    shader.set("light", 0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace

GlowPicture::GlowPicture(Vec2 scene_pixels) {
    for (int level = 0; level < LEVELS; ++level) {
        const Vec2 pixels = glm::max(Vec2(1), glm::floor(scene_pixels / float(4 << level)));
        _levels.emplace_back(pixels, Texture::Format::rgba16f);
    }
}

const Texture& GlowPicture::of(const Texture& scene, const Glow& glow) const {
    Shader& shader = Shader::load("scene_glow");
    shader.use();
    shader.set("threshold", glow.threshold);
    shader.set("bloom", glow.bloom);
    shader.set("share", 1.0f);
    spread(shader, scene, _levels[0]);
    shader.set("bloom", 1.0f);  // from here on everything counts
    for (size_t i = 1; i < _levels.size(); ++i) spread(shader, *_levels[i - 1].texture, _levels[i]);

    glEnable(GL_BLEND);  // the large ones are added to the small ones
    glBlendFunc(GL_ONE, GL_ONE);
    for (size_t i = _levels.size() - 1; i > 0; --i) {
        shader.set("share", i == 1 ? 1.0f / LEVELS : 1.0f);
        spread(shader, *_levels[i].texture, _levels[i - 1]);
    }
    glDisable(GL_BLEND);
    return *_levels[0].texture;
}
