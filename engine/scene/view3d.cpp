#include "engine/scene/view3d.h"

#include <epoxy/gl.h>

#include <glm/common.hpp>

#include "engine/render/capture.h"
#include "engine/render/card.h"
#include "engine/render/scene.h"

Vec2 ViewSettings::pixels() const { return glm::max(Vec2(1), glm::round(size * pixels_per_unit * resolution)); }

const ViewSettings& settings_of(const View3D* view) { return view ? view->settings : main_view; }

struct View3D::Drawing {
    explicit Drawing(const ViewSettings& settings) : target(settings) {
        const Vec2 pixels = settings.pixels();
        picture = std::make_shared<Texture>(int(pixels.x), int(pixels.y), Texture::Format::rgba8);
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture->id(), 0);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }
    ~Drawing() {
        if (card_there()) glDeleteFramebuffers(1, &framebuffer);
    }

    SceneTarget target;
    std::shared_ptr<Texture> picture;  // in colours as one sees them
    u32 framebuffer = 0;
};

View3D::View3D(view3d options) : Live3D(std::move(options)) { follows_parent = false; }
View3D::~View3D() = default;

std::shared_ptr<const Texture> View3D::texture() {
    _wanted = true;
    fit();
    return _drawing->picture;
}

void View3D::fit() {
    if (!_drawing || !_drawing->target.fits(settings)) _drawing = std::make_unique<Drawing>(settings);
}

void View3D::draw_if_wanted() {
    if (std::exchange(_wanted, false)) draw();
}

void View3D::draw() {
    fit();
    if (draw_world(this, _drawing->target)) _drawing->target.show(_drawing->framebuffer, settings.pixels());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Image View3D::capture() {
    draw();
    glBindFramebuffer(GL_FRAMEBUFFER, _drawing->framebuffer);
    Image image = captured(_drawing->picture->width, _drawing->picture->height);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return image;
}
