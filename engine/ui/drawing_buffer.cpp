/*
 * Uploads a Drawing's corners and shows them with one driver call for each run. The constructor
 * records once how a Corner is laid out in memory, `write()` replaces the corners, and `show()`
 * can then be called as often as wanted. For each run `use()` sets the scissor, shader, uniforms
 * and texture before the triangles are drawn. The index list is shared by all buffers, since quads
 * are numbered the same way everywhere. All of it needs a current OpenGL context.
 */
#include "engine/ui/drawing_buffer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <glm/common.hpp>

#include "engine/core/tree.h"
#include "engine/render/draw_list.h"
#include "engine/render/shader.h"

namespace {

// Shaders/canvas.glsl makes a program of its own for each.
constexpr const char* SWITCHES[] = {"USUAL", "SHADOW", "ARC", "TILES", "TURN", "SHARP", "REDUCED"};

// Two triangles for each quad. All drawings share this list, which grows with the largest.
void bind_indices(u32 quads) {
    // The binding of an index buffer belongs to the vertex array bound at the time, so the caller
    // binds its own first. That is also why it is bound even if the list is long enough already.
    static u32 buffer = 0;
    static u32 known = 0;
    if (!buffer) glGenBuffers(1, &buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    if (quads <= known) return;
    // At least doubles, so that slowly growing drawings don't upload it each time: from 100, a
    // need for 120 makes 200.
    known = std::max(quads, 2 * known);
    std::vector<u32> indices;
    indices.reserve(6 * size_t(known));
    for (u32 first = 0; first < 4 * known; first += 4)
        for (const u32 corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    // The second quad, for example, has the indices 4, 5, 6, 4, 6, 7.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(u32)), indices.data(), GL_STATIC_DRAW);
}

void describe(GLuint place, int count, GLenum type, size_t offset) {
    glEnableVertexAttribArray(place);
    // The pointer remembers the buffer bound to GL_ARRAY_BUFFER at this moment. With GL_FALSE,
    // whole numbers reach the shader unscaled, so it has to undo the packing of colours and
    // eighths itself.
    glVertexAttribPointer(place, count, type, GL_FALSE, sizeof(Corner), reinterpret_cast<void*>(offset));
}

void set(Shader& shader, const std::string& name, const ShaderUse::Value& value) {
    if (const auto* number = std::get_if<float>(&value)) shader.set(name, *number);
    if (const auto* vector = std::get_if<Vec2>(&value)) shader.set(name, *vector);
    if (const auto* color = std::get_if<Color>(&value)) shader.set(name, Vec4(color->r, color->g, color->b, color->a));
}

void use(const DrawSettings& settings, Vec2 pixels) {
    const Clip& clip = settings.clip;
    // `end` is kept at or behind `from`: a clip wholly outside the picture becomes empty, not
    // negative, which glScissor would refuse.
    const Vec2 from = glm::clamp(clip.rect.position, Vec2(), pixels), end = glm::clamp(clip.rect.end(), from, pixels);
    // OpenGL counts from the bottom: in a picture 600 high, a clip that ends at 100 starts at 500.
    glScissor(GLint(from.x), GLint(pixels.y - end.y), GLint(end.x - from.x), GLint(end.y - from.y));

    // SWITCHES is indexed by the number of the filling, so it must keep the order of Filling.
    Shader& shader = settings.shader ? Shader::load(settings.shader->name)
                                     : Shader::load("canvas", {SWITCHES[int(settings.filling)]});
    shader.use();
    shader.set("screen_size", pixels);
    // A radius of 0 stands for no circle; a very large one is sent instead.
    shader.set("circle", Vec3(clip.middle, clip.radius > 0 ? clip.radius : 2 * Clip::BEYOND));
    if (settings.texture) settings.texture->bind(0);
    if (!settings.shader) return;
    // Only shaders of one's own get the time and parameters.
    shader.set("time", static_cast<float>(now()));
    for (const auto& [name, value] : settings.shader->parameters) set(shader, name, value);
}

}  // namespace

DrawingBuffer::DrawingBuffer() {
    glGenVertexArrays(1, &_layout);
    glGenBuffers(1, &_corners);
    glBindVertexArray(_layout);
    glBindBuffer(GL_ARRAY_BUFFER, _corners);
    describe(0, 2, GL_FLOAT, offsetof(Corner, position));
    describe(1, 2, GL_FLOAT, offsetof(Corner, from_middle));
    describe(2, 2, GL_FLOAT, offsetof(Corner, on_picture));
    describe(3, 4, GL_UNSIGNED_SHORT, offsetof(Corner, fill));
    describe(4, 4, GL_UNSIGNED_SHORT, offsetof(Corner, edge));
    describe(5, 4, GL_SHORT, offsetof(Corner, box));
    describe(6, 4, GL_SHORT, offsetof(Corner, picture));
    glBindVertexArray(0);
}

DrawingBuffer::~DrawingBuffer() {
    glDeleteVertexArrays(1, &_layout);
    glDeleteBuffers(1, &_corners);
}

void DrawingBuffer::write(const Drawing& drawing) {
    glBindBuffer(GL_ARRAY_BUFFER, _corners);
    const auto size = GLsizeiptr(drawing.corners.size() * sizeof(Corner));
    glBufferData(GL_ARRAY_BUFFER, size, drawing.corners.data(), GL_DYNAMIC_DRAW);
}

// `drawing` must be the one last written: its runs are read here, but its corners come from the
// buffer. Blending and scissor are switched off again at the end; depth test and culling stay off.
void DrawingBuffer::show(const Drawing& drawing, Vec2 pixels) const {
    glBindVertexArray(_layout);
    bind_indices(drawing.size() / 4);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);  // colours come multiplied by their alpha
    u32 first = 0;
    for (const Drawing::Run& run : drawing.runs) {
        use(run.settings, pixels);
        // Four corners make six indices. A run from corner 8 to 20 starts at index 12, which is
        // byte 48, and has 18 of them.
        const auto indices = [](u32 corner) { return corner / 4 * 6; };
        const size_t offset = indices(first) * sizeof(u32);
        glDrawElements(
            GL_TRIANGLES,
            GLsizei(indices(run.end - first)),
            GL_UNSIGNED_INT,
            reinterpret_cast<void*>(offset)
        );
        first = run.end;
        ++scene_figures.for_interface;
    }
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
    glBindVertexArray(0);
}
