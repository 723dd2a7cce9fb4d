/*
 * Splits what the camera sees into cascades by distance and draws a depth picture of each from the
 * sun. The constructor puts a ball around each part, makes a Sight of it and collects what to
 * draw; put_into() writes matrices and biases into the frame's block, and draw() fills the layers.
 * All instances share one ShadowPictures. draw() leaves its framebuffer and viewport set, so
 * whoever draws next has to set others.
 */
#include "engine/render/sun_shadows.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/render/card.h"
#include "engine/render/quality.h"
#include "engine/scene/light.h"

namespace {

// What a player has who wants simple ones.
constexpr int SIMPLE_PIXELS = 512;
constexpr float SIMPLE_DISTANCE = 25;

// One layer for each cascade.
class ShadowPictures {
public:
    ShadowPictures(int pixels, int layers) : _pixels(pixels), _layers(layers) {
        glGenTextures(1, &_texture);
        bind();
        glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_DEPTH_COMPONENT16, pixels, pixels, layers);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        // Reading then gives the result of a comparison, not the depth itself, and GL_LINEAR can
        // mix the results of neighbouring points.
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glGenFramebuffers(1, &_framebuffer);
    }
    ~ShadowPictures() {
        if (!card_there()) return;
        glDeleteTextures(1, &_texture);
        glDeleteFramebuffers(1, &_framebuffer);
    }
    ShadowPictures(const ShadowPictures&) = delete;
    ShadowPictures& operator=(const ShadowPictures&) = delete;

    // Spare layers do no harm, so going from four cascades to two keeps the texture. Otherwise a
    // new one is needed, since storage from glTexStorage3D() can't be resized.
    bool fits(int pixels, int layers) const { return pixels == _pixels && layers <= _layers; }
    void bind() const {
        glActiveTexture(GL_TEXTURE0 + SunShadows::UNIT);
        glBindTexture(GL_TEXTURE_2D_ARRAY, _texture);
    }
    void begin(int layer) const {
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, _texture, 0, layer);
        glViewport(0, 0, _pixels, _pixels);
        glClear(GL_DEPTH_BUFFER_BIT);
    }

private:
    const int _pixels;
    const int _layers;
    u32 _texture = 0;
    u32 _framebuffer = 0;
};

const ShadowPictures& shadow_pictures(int pixels, int layers) {
    static std::unique_ptr<ShadowPictures> pictures;
    if (!pictures || !pictures->fits(pixels, layers)) pictures = std::make_unique<ShadowPictures>(pixels, layers);
    return *pictures;
}

struct Ball {
    Vec3 centre;
    float radius;
};

// Around all that the camera sees from one distance to another. Its size doesn't change when the camera turns.
Ball seen_part(const Camera& camera, const Sight& sight, float from, float to) {
    const Mat4 lens = camera.projection();
    const float corner = 1 / (lens[0][0] * lens[0][0]) + 1 / (lens[1][1] * lens[1][1]);  // squared, a metre ahead
    from /= std::sqrt(1 + corner);  // in the corners of the picture less of the way leads ahead
    // The point on the axis that is equally far from the near and far corners. With from 2 after
    // the division, to 10 and corner 0.25, it lies at 7.5, and the radius is sqrt(6.25 + 25) =
    // 5.6. In a wide view it would pass the far end, so it stops there.
    const float middle = std::min(to, (from + to) / 2 * (1 + corner));
    const float radius = std::sqrt((to - middle) * (to - middle) + to * to * corner);
    const Vec3 ahead = -glm::normalize(Vec3(glm::inverse(camera.from_world())[2]));
    return {sight.eye + ahead * middle, radius};
}

// Seen from the sun. It moves by whole points of the picture, or else the edges of all shadows would crawl.
void look_at_ball(Sight& sight, const DirectionalLight& sun, const Ball& ball, float point) {
    constexpr float FAR_BEHIND = 1000;  // things there throw their shadows into the ball too
    // A turn without a shift, so the grid of points below is fixed to the world and not to the
    // camera.
    const Mat4 turned = glm::mat4_cast(glm::inverse(facing(-Vec3(sun.world_transform()[2]))));
    const Vec3 seen = turned * Vec4(ball.centre, 1);
    // With points of 0.05, 1.23 becomes 1.2. This needs a point size that stays the same while the
    // camera moves, as the radius from seen_part() gives.
    const float x = std::floor(seen.x / point) * point, y = std::floor(seen.y / point) * point, r = ball.radius;
    // The view looks towards -z, hence the signs. The picture's depth covers just the ball, while
    // the frustum reaches further towards the sun.
    sight.to_picture = glm::ortho(x - r, x + r, y - r, y + r, -seen.z - r, -seen.z + r) * turned;
    sight.frustum = Frustum(glm::ortho(x - r, x + r, y - r, y + r, -seen.z - r - FAR_BEHIND, -seen.z + r) * turned);
    sight.casting = true;
}

}  // namespace

SunShadows::SunShadows(const DirectionalLight& sun, const Camera& camera, const Sight& sight, FrameData& data)
    : _sun(sun) {
    const ViewSettings& settings = settings_of(sight.world);
    const bool simple = quality.shadows == Quality::Shadows::simple;
    _pixels = simple ? std::min(SIMPLE_PIXELS, settings.shadow_pixels) : settings.shadow_pixels;
    _distance = std::min({sun.shadow.distance, settings.shadow_reach, simple ? SIMPLE_DISTANCE : camera.far});
    // Stays above 0, as put_into() divides by a part of it.
    _distance = std::max(0.1f, _distance);
    const int count = settings.plain || simple ? 1 : std::clamp(sun.shadow.cascades, 1, int(FrameBlock::CASCADES));
    float begin = camera.near;
    for (int i = 0; i < count; ++i) {
        // Splits are shares of the distance: with 100 and splits of 0.1 and 0.3, three cascades
        // end at 10, 30 and 100.
        const float end = i == count - 1 ? _distance : _distance * sun.shadow.splits[i];
        const Ball ball = seen_part(camera, sight, begin, end);
        Cascade& cascade = _cascades.emplace_back(sight, data);
        cascade.point = 2 * ball.radius / float(_pixels);
        cascade.sight.pixels_per_metre = 1 / cascade.point;
        look_at_ball(cascade.sight, sun, ball, cascade.point);
        // The list refers to cascade.sight, which has to be complete by now.
        cascade.list.collect();
        cascade.list.sort();
        _ends.push_back(begin = end);
    }
}

void SunShadows::put_into(FrameBlock& block) const {
    const SunShadow& shadow = _sun.shadow;
    // Places without a cascade keep the full distance.
    block.cascade_ends = Vec4(_distance);
    for (size_t i = 0; i < _cascades.size(); ++i) {
        const Mat4 to_half = glm::scale(glm::translate(Mat4(1), Vec3(0.5f)), Vec3(0.5f));  // from -1..1 to 0..1
        // Depths from 0 to 1 span twice the ball's radius, so this share of them is bias times
        // point: like normal_bias, it counts in points, whatever the cascade's size.
        const float bias = shadow.bias / float(_pixels);
        block.to_shadow[i] = glm::translate(Mat4(1), Vec3(0, 0, -bias)) * to_half * _cascades[i].sight.to_picture;
        block.cascade_ends[int(i)] = _ends[i];
        block.cascade_pushes[int(i)] = shadow.normal_bias * _cascades[i].point;
    }
    // Held below the full distance, or the next line would divide by 0. Distance 100 and fade_from
    // 0.8 give 80 and 1 / 20.
    const float fade_from = _distance * std::clamp(shadow.fade_from, 0.0f, 0.99f);
    block.shadow = {shadow.opacity, fade_from, 1 / (_distance - fade_from), shadow.blended ? 0.2f : 1e-4f};
}

void SunShadows::draw(const FrameBlock& block) const {
    const ShadowPictures& pictures = shadow_pictures(_pixels, int(_cascades.size()));
    glEnable(GL_POLYGON_OFFSET_FILL);  // slopes need more room than the biases leave
    glPolygonOffset(1.5f, 3);
    for (size_t i = 0; i < _cascades.size(); ++i) {
        FrameBlock from_sun = block;
        from_sun.to_picture = _cascades[i].sight.to_picture;
        from_sun.upload();
        pictures.begin(int(i));
        _cascades[i].list.draw(DrawList::Part::solid, {"SHADOW_PASS"});
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
    // Whatever the lists have bound, the finished pictures are at UNIT from here on.
    pictures.bind();
}
