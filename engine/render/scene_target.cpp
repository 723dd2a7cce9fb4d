/*
 * Holds the buffers that a scene is drawn into, and turns the light in them into the colours of
 * the final picture. begin() clears them, the scene is drawn, with darkened corners if wanted, and
 * show() merges the samples, applies glow and tones, smooths edges and fits the result to the
 * framebuffer. Size, samples, transparency and format are fixed when a target is made, and fits()
 * tells when a new one is needed. Buffers for optional steps are made at their first use and then
 * kept.
 */
#include "engine/render/scene_target.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/render/card.h"
#include "engine/render/light_amounts.h"
#include "engine/render/scene.h"
#include "engine/render/shader.h"

namespace {

// Light that is brighter than white has to be kept where something makes it visible. It costs twice the memory.
Texture::Format format_for(const Finish& finish) {
    // Asked once, so the card's context has to be there at the first call.
    static const bool possible = epoxy_gl_version() >= 32 || epoxy_has_gl_extension("GL_EXT_color_buffer_float") ||
                                 epoxy_has_gl_extension("GL_EXT_color_buffer_half_float");
    // With linear tones, exposure 1 and no glow, light above white would be cut off in the end
    // anyway, so eight bits do.
    const bool wanted = finish.tones != Finish::Tones::linear || finish.exposure != 1 || finish.glow.on;
    return wanted && possible ? Texture::Format::rgba16f : Texture::Format::rgba8;
}

// True lets draw_finished() take the shader without corrections, so a new field of Finish that
// changes the picture has to be asked here too. The white point is left out because only filmic
// tones use it.
bool changes_nothing(const Finish& finish) {
    return finish.tones == Finish::Tones::linear && finish.exposure == 1 && finish.brightness == 1 &&
           finish.contrast == 1 && finish.saturation == 1 && !finish.color_table && !finish.glow.on;
}

// Attaches to whichever framebuffer is bound, so the right one has to be bound before.
u32 add_renderbuffer(GLenum attachment, GLenum format, int samples, Vec2 pixels) {
    u32 buffer = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    const int width = static_cast<int>(pixels.x), height = static_cast<int>(pixels.y);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    return buffer;
}

int possible_samples(GLenum format, int wanted) {
    GLint most = 1;  // the first answer is the largest number
    glGetInternalformativ(GL_RENDERBUFFER, format, GL_SAMPLES, 1, &most);
    // Wanting 8 where the card has at most 4 gives 4, and wanting 0 gives 1, which means no extra
    // samples.
    return std::clamp(wanted, 1, std::max(1, static_cast<int>(most)));
}

void copy(u32 from, Vec2 from_size, u32 to, Vec2 to_size) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    // Samples can only be merged between equal sizes, so a sampled framebuffer must never be
    // copied to another size here.
    const GLenum filter = from_size == to_size ? GL_NEAREST : GL_LINEAR;
    const glm::ivec2 a = from_size, b = to_size;
    glBlitFramebuffer(0, 0, a.x, a.y, 0, 0, b.x, b.y, GL_COLOR_BUFFER_BIT, filter);
}

// The shader has to be in use already, with its other uniforms set.
void redraw(Shader& shader, const TextureTarget& from, u32 to, Vec2 pixels) {
    glBindFramebuffer(GL_FRAMEBUFFER, to);
    glViewport(0, 0, GLsizei(pixels.x), GLsizei(pixels.y));
    from.texture->bind(0);
    shader.set("picture", 0);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace

// Some drivers finish preparing a shader only when it first draws, so each step is really carried
// out, but on a single point of the window.
void warm_up_last_steps() {
    const TextureTarget picture({3, 3}, Texture::Format::rgba8);  // no power of two, as most windows
    for (const char* step : {"scene_smooth_edges", "scene_enlarged"}) {
        Shader& shader = Shader::load(step);
        shader.use();
        redraw(shader, picture, 0, {1, 1});
    }
    copy(picture.framebuffer(), {3, 3}, 0, {1, 1});  // enlarged without sharpening
    // Neither smoothed nor enlarged.
    const ViewSettings small = {.size = {3, 3}, .samples = 1};
    // Filmic tones and a colour table make sure that the shader with corrections is the one
    // prepared.
    const Finish finish = {.tones = Finish::Tones::filmic, .color_table = make_color_table(Image(16, 4))};
    SceneTarget(small, finish).show(small, finish, 0, small.pixels());
}

// _light is made from _pixels and _format, so both have to be declared before it in the class.
SceneTarget::SceneTarget(const ViewSettings& settings, const Finish& finish)
    : _pixels(settings.pixels()),
      _samples(settings.used_samples()),
      _transparent(settings.transparent),
      _format(format_for(finish)),
      _light(_pixels, _format, {.srgb = true}) {
    // Has to match the format of _light, since show() merges the samples into that.
    const GLenum stored = _format == Texture::Format::rgba8 ? GL_SRGB8_ALPHA8 : GL_RGBA16F;
    const int possible = possible_samples(stored, _samples);
    if (possible > 1) {
        glGenFramebuffers(1, &_sampled_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, _sampled_framebuffer);
        _sampled_light = add_renderbuffer(GL_COLOR_ATTACHMENT0, stored, possible, _pixels);
    }
    // Goes to the sampled framebuffer if there is one, otherwise to that of _light, which has to
    // be still bound from its making. All attachments need the same number of samples.
    _depth = add_renderbuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, possible, _pixels);
}

SceneTarget::~SceneTarget() {
    if (!card_there()) return;
    // Names that are 0 are ignored, so a target without samples needs no case of its own.
    glDeleteFramebuffers(1, &_sampled_framebuffer);
    glDeleteRenderbuffers(1, &_depth);
    glDeleteRenderbuffers(1, &_sampled_light);
}

bool SceneTarget::fits(const ViewSettings& settings, const Finish& finish) const {
    // Compares the samples that were asked for, not those the card allowed; otherwise a card with
    // fewer would get a new target for every picture.
    return settings.pixels() == _pixels && settings.used_samples() == _samples &&
           settings.transparent == _transparent && format_for(finish) == _format;
}

void SceneTarget::begin(Color background) {
    _light.begin();
    if (_sampled_framebuffer) glBindFramebuffer(GL_FRAMEBUFFER, _sampled_framebuffer);
    // A transparent picture starts from no light and alpha 0, whatever the background, so that
    // only drawn things cover what lies behind it.
    const Vec3 light = _transparent ? Vec3(0) : light_seen_as(background);
    glClearColor(light.r, light.g, light.b, _transparent ? 0 : 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    _solid_things.begin(drawn_into(), _pixels);
}

void SceneTarget::darken_corners(int samples, float pixels_per_metre, const std::vector<std::string>& switches) {
    if (!_corners) _corners.emplace(_pixels);
    _corners->darken(drawn_into(), samples, pixels_per_metre, switches);
}

const TextureTarget& SceneTarget::step(std::optional<TextureTarget>& target) const {
    // Eight bits are enough here, as tones are already applied. The size never changes during the
    // target's life, so one buffer serves all its pictures.
    return target ? *target : target.emplace(_pixels, Texture::Format::rgba8);
}

// Finished on as many points as were drawn, smoothed, and then enlarged. The last step goes to the framebuffer.
void SceneTarget::show(const ViewSettings& settings, const Finish& finish, u32 framebuffer, Vec2 pixels) {
    // Everything after this reads the texture of _light, so the samples have to be merged into it
    // first.
    if (_sampled_framebuffer) copy(_sampled_framebuffer, _pixels, _light.framebuffer(), _pixels);
    // True for any other size, smaller ones too.
    const bool grows = pixels != _pixels;
    // Null means straight to the framebuffer. With smoothing and growth the path is _finished,
    // _smoothed, framebuffer; with only one of them it is _finished, framebuffer.
    const TextureTarget* drawn = settings.smooth_edges || grows ? &step(_finished) : nullptr;
    draw_finished(finish, settings.gamma, drawn ? drawn->framebuffer() : framebuffer);
    if (settings.smooth_edges) {
        const TextureTarget* smoothed = grows ? &step(_smoothed) : nullptr;
        Shader& shader = Shader::load("scene_smooth_edges");
        shader.use();
        redraw(shader, *drawn, smoothed ? smoothed->framebuffer() : framebuffer, _pixels);
        // Null if nothing grows, but then neither branch below reads it.
        drawn = smoothed;
    }
    if (grows && settings.sharpness > 0) {
        Shader& shader = Shader::load("scene_enlarged");
        shader.use();
        shader.set("sharpness", settings.sharpness);
        redraw(shader, *drawn, framebuffer, pixels);
    } else if (grows) {
        copy(drawn->framebuffer(), _pixels, framebuffer, pixels);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, int(pixels.x), int(pixels.y));
}

void SceneTarget::draw_finished(const Finish& finish, float gamma, u32 framebuffer) {
    const Texture* glow = nullptr;
    if (finish.glow.on) {
        if (!_glow) _glow.emplace(_pixels);
        glow = &_glow->of(*_light.texture, finish.glow);
    }
    // Bound only now, because making the glow binds framebuffers of its own.
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    // The scene's own size is right for the framebuffer too, since show() draws there directly
    // only if both sizes are equal.
    glViewport(0, 0, _light.texture->width, _light.texture->height);
    const bool as_it_is = changes_nothing(finish) && gamma == 1;
    Shader& shader = as_it_is ? Shader::load("scene_final") : Shader::load("scene_final", {"FINISHED"});
    shader.use();
    _light.texture->bind(0);
    shader.set("scene", 0);
    if (!as_it_is) {
        (glow ? *glow : *_light.texture).bind(1);
        shader.set("glow", 1);
        // Without glow the scene itself is bound in its place, and an intensity of 0 keeps it out
        // of the picture.
        shader.set("glow_intensity", glow ? finish.glow.intensity : 0);
        shader.set("exposure", finish.exposure);
        // 0 stands for linear tones, so a filmic white point is kept at 0.01 or more.
        shader.set("white", finish.tones == Finish::Tones::filmic ? std::max(finish.white, 0.01f) : 0);
        // Sent as its inverse: a gamma of 2 becomes 0.5, and the lower limit prevents a division
        // by zero.
        shader.set("gamma", 1 / std::max(gamma, 0.01f));
        shader.set("correction", Vec3(finish.brightness, finish.contrast, finish.saturation));
        if (finish.color_table) finish.color_table->on_card().bind(2);
        shader.set("color_table", 2);
        // 0 tells the shader that there is no table; otherwise the height is its size, 4 for a
        // table of 16 by 4.
        shader.set("table_size", finish.color_table ? float(finish.color_table->height) : 0);
    }
    glDrawArrays(GL_TRIANGLES, 0, 3);
    // The textures above were bound to other units, and later code expects the first to be active.
    glActiveTexture(GL_TEXTURE0);
}
