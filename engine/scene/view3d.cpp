/*
 * Draws worlds into pictures off the screen, on request: texture marks the picture as wanted and
 * hands it out, and the next draw_if_wanted draws it and clears the mark, while capture draws at
 * once. A null View3D stands for the window, whose settings are in main_view.
 */
#include "engine/scene/view3d.h"

#include <epoxy/gl.h>

#include <glm/common.hpp>

#include "engine/render/capture.h"
#include "engine/render/card.h"
#include "engine/render/scene.h"

// A size of {250, 236} at half resolution gives 125 x 118 pixels.
Vec2 ViewSettings::pixels() const { return glm::max(Vec2(1), glm::round(size * pixels_per_unit * resolution)); }
Vec2 ViewSettings::screen_pixels() const { return glm::max(Vec2(1), glm::round(size * pixels_per_unit)); }

void suit_main_view(std::string_view graphics) {
    // Sets plain either way; the cheaper settings follow only where the processor draws.
    if (!(main_view.plain = drawn_by_processor(graphics))) return;
    main_view.resolution = 0.5f;
    main_view.coarse = 1.5f;
    main_view.shadow_pixels = 512;
    main_view.shadow_reach = 25;
}

const ViewSettings& settings_of(const View3D* view) { return view ? view->settings : main_view; }

const View3D* world_shown_in(const View3D* view) { return view && view->of_window ? nullptr : view; }

struct View3D::Drawing {
    explicit Drawing(Vec2 pixels) : picture(pixels, Texture::Format::rgba8) {
        // texture can hand the picture out before its first draw, so it starts out transparent.
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }

    TextureTarget picture;  // in colours as one sees them
    std::unique_ptr<SceneTarget> target;
};

View3D::View3D(view3d options) : Live3D(std::move(options)) { follows_parent = false; }
// Defined here because unique_ptr needs the complete Drawing to delete it.
View3D::~View3D() = default;

std::shared_ptr<const Texture> View3D::texture() {
    _wanted = true;
    fit();
    return _drawing->picture.texture;
}

void View3D::fit() {
    const Vec2 pixels = settings.pixels();
    // A new size replaces the whole Drawing, so textures handed out before get no further
    // pictures.
    if (!_drawing || _drawing->picture.texture->size() != pixels) _drawing = std::make_unique<Drawing>(pixels);
}

void View3D::draw_if_wanted() {
    if (std::exchange(_wanted, false)) draw();
}

void View3D::draw() {
    fit();
    draw_world(this, _drawing->target, _drawing->picture.framebuffer(), settings.pixels());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Image View3D::capture() {
    draw();
    _drawing->picture.begin();
    Image image = captured(int(settings.pixels().x), int(settings.pixels().y));
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return image;
}
