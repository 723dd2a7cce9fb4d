// The least that crowd.cpp's picture costs: one loop that poses the bones, one upload, one call for each figure.
// No nodes, no culling, no materials. Same arguments, same report.
#include <epoxy/gl.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/trigonometric.hpp>

#include "bench/frame_costs.h"
#include "engine/platform/platform.h"
#include "engine/platform/window.h"
#include "engine/render/surface_buffers.h"
#include "engine/scene/affine.h"
#include "engine/scene/model.h"
#include "tests/kit/figure_file.h"

namespace {

// Draws the crowd with direct OpenGL calls. For each frame, Crowd::pose computes the bones of
// every figure on the processor, main uploads them as one texture, and each figure is drawn with
// the uniform "first" telling where its bones begin. The vertex shader fetches them from there and
// blends them by weight. The layout is shared by all three: three texels for a bone, bones in the
// model's order, figures in the order they are drawn.
constexpr int WIDTH = 1024;  // of the texture that holds all bones

constexpr const char* VERTEX = R"(#version 300 es
precision highp float;
precision highp int;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 6) in uvec4 bones;
layout(location = 7) in vec4 weights;
uniform highp sampler2D data;
uniform mat4 to_picture;
uniform int first;
out vec3 light;
vec4 row(int i) { return texelFetch(data, ivec2(i & 1023, i >> 10), 0); }
void main() {
    vec4 x = vec4(0.0), y = vec4(0.0), z = vec4(0.0);
    for (int i = 0; i < 4; ++i) {
        int at = first + 3 * int(bones[i]);
        x += row(at) * weights[i], y += row(at + 1) * weights[i], z += row(at + 2) * weights[i];
    }
    vec4 p = vec4(position, 1.0);
    gl_Position = to_picture * vec4(dot(x, p), dot(y, p), dot(z, p), 1.0);
    light = vec3(0.4 + max(0.0, dot(vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal)), vec3(0.4, 0.8, 0.4))));
})";
constexpr const char* FRAGMENT = R"(#version 300 es
precision highp float;
in vec3 light;
out vec4 color;
void main() { color = vec4(light * vec3(0.6, 0.25, 0.12), 1.0); })";

u32 make_program() {
    const u32 program = glCreateProgram();
    for (const auto& [stage, source] : {std::pair(GL_VERTEX_SHADER, VERTEX), std::pair(GL_FRAGMENT_SHADER, FRAGMENT)}) {
        const u32 shader = glCreateShader(stage);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    // Links after the loop, as both shaders must be attached by then.
    glLinkProgram(program);
    return program;
}

struct Turns {  // of one bone, a key every thirtieth of a second
    // pose_one reads a key and the one after it, up to 29 and 30, so one second of walking needs
    // 31 keys.
    std::vector<Vec4> keys;
};

// Keeps references to the model's bones and binds, so the model must outlive it. The buffers are
// made once and reused, which keeps allocations out of the measured frames.
class Crowd {
public:
    Crowd(const Model& model, int characters)
        : _bones(*model.bones), _binds(model.skins[0]->binds), _characters(characters), _poses(_bones.list.size()) {
        // Tracks are taken in their order and later found by the bone's index, so track n has to
        // turn bone n.
        for (const Track& track : model.clips->find("walk")->tracks) _turns.push_back({track.values});
        // Rounded up to full texture lines: 20 bones and 300 figures need 18000 texels and get
        // 18432, 18 lines. The size is reckoned from the binds while pose_one writes for each
        // bone, so there must be as many of one as of the other.
        _rows.resize((3 * _binds.size() * characters + WIDTH - 1) / WIDTH * WIDTH);
    }

    // Returns its own buffer, which the next call overwrites, so the caller has to upload it
    // before that.
    const std::vector<Vec4>& pose(double time) {
        Vec4* row = _rows.data();
        for (int i = 0; i < _characters; ++i) {
            // The clip lasts one second, so the fraction is the time within it: at time 0 figure 3
            // is at 0.11.
            const double phase = time + i * 0.37;
            row = pose_one(row, float(phase - std::floor(phase)), {(i % 15 - 7) * 1.5f, 0, 6 - i / 15 * 2.4f});
        }
        return _rows;
    }

private:
    Vec4* pose_one(Vec4* row, float now, Vec3 place) {
        // At 0.51 s this gives key 15 and part 0.3. The limit matters when the fraction rounds up
        // to 1 as a float: key 29 with part 1 still stays within the 31 keys.
        const int key = std::min(int(now * 30), 29);
        const float part = now * 30 - key;
        const Mat4 root = placement(place, {}, Vec3(1));
        for (size_t bone = 0; bone < _poses.size(); ++bone) {
            const Lanes from = load_lanes(_turns[bone].keys[key]), to = load_lanes(_turns[bone].keys[key + 1]);
            const Lanes turn = from + (to - from) * part, squares = turn * turn;
            // A straight blend of two rotations is shorter than 1 in between; without this
            // division the bone would be distorted.
            const Lanes unit = turn / std::sqrt(squares[0] + squares[1] + squares[2] + squares[3]);
            const Bone& own = _bones.list[bone];
            // Only the turn comes from the clip, the position from the bone at rest. The fourth
            // number goes first, because the rotation takes w before x, y and z.
            const Mat4 moved = placement(own.rest.position, {unit[3], unit[0], unit[1], unit[2]}, Vec3(1));
            // A parent must stand before its children in the list, or they would follow the pose
            // it had in the figure before. A bone without a parent hangs on the figure's place.
            _poses[bone] = affine_product(own.parent < 0 ? root : _poses[own.parent], moved);
            // The bind goes only into what is uploaded; _poses keeps the product without it, as
            // children build on that.
            const Mat4 bound = affine_product(_poses[bone], _binds[bone].pose);
            // Matrices are indexed by column first, so this gathers row i from the four columns.
            // The pointer moves on by 3 for each bone and ends where the next figure begins.
            for (int i = 0; i < 3; ++i) *row++ = {bound[0][i], bound[1][i], bound[2][i], bound[3][i]};
        }
        return row;
    }

    const Bones& _bones;
    const std::vector<Skin::Bind>& _binds;
    const int _characters;
    std::vector<Turns> _turns;
    std::vector<Mat4> _poses;
    std::vector<Vec4> _rows;
};

}  // namespace

int main(int count, char** arguments) {
    if (count < 4) return std::fprintf(stderr, "crowd_bare CHARACTERS WIDTH HEIGHT\n"), 1;
    const int characters = std::atoi(arguments[1]);
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Window window("Crowd", {std::atoi(arguments[2]), std::atoi(arguments[3])});
    const auto model = read_model(figure_file(), "figure.glb");
    // The window comes first, since buffers need its OpenGL context.
    const SurfaceBuffers& figure = model->meshes[0]->buffers(0);
    Crowd crowd(*model, characters);

    const u32 program = make_program();
    glUseProgram(program);
    const Vec2 size = window.pixels();
    // Must stay equal to the camera in crowd.cpp, or the two programs no longer draw the same
    // view.
    const Mat4 to_picture = glm::perspective(glm::radians(55.0f), size.x / size.y, 0.05f, 4000.0f) *
                            glm::lookAt(Vec3(0, 6.5f, 17.5f), Vec3(0, 0, -4), UP);
    glUniformMatrix4fv(glGetUniformLocation(program, "to_picture"), 1, GL_FALSE, &to_picture[0][0]);
    const int first = glGetUniformLocation(program, "first");
    // This first pose only serves to learn the size, which divides evenly because Crowd fills up
    // its last line.
    const int height = int(crowd.pose(0).size()) / WIDTH, bones = int(model->bones->list.size());
    // Used in turn, so an upload goes to a texture that the two frames before didn't draw from,
    // and need not wait for them. Plain OpenGL ES 3.0 can't filter 32-bit floats, hence no
    // smoothing.
    Texture data[] = {
        {WIDTH, height, Texture::Format::rgba32f, {}, {.smooth = false}},
        {WIDTH, height, Texture::Format::rgba32f, {}, {.smooth = false}},
        {WIDTH, height, Texture::Format::rgba32f, {}, {.smooth = false}},
    };
    glEnable(GL_DEPTH_TEST);
    glClearColor(0.7f, 0.75f, 0.8f, 1);

    FrameCosts costs;
    constexpr int WARM_UP = 60, MEASURED = 300;
    for (int frame = 0; frame < WARM_UP + MEASURED; ++frame) {
        if (frame >= WARM_UP) costs.begin();
        const std::vector<Vec4>& rows = crowd.pose(frame / 60.0);
        Texture& texture = data[frame % 3];
        texture.write(0, 0, WIDTH, height, {reinterpret_cast<const u8*>(rows.data()), rows.size() * sizeof(Vec4)});
        // The shader's sampler is never set and so keeps its initial value, unit 0.
        texture.bind(0);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        for (int i = 0; i < characters; ++i) {
            // Counted in texels: with 20 bones, figure 2 begins at 120.
            glUniform1i(first, i * bones * 3);
            figure.draw(1);
        }
        window.show_picture();
        if (frame >= WARM_UP) costs.end();
    }
    Json report = {{"characters", characters}};
    costs.add_to(report);
    report.set("draw_calls", characters);
    report.set("peak_mb", double(platform.memory().peak) / 1e6);
    std::puts(report.to_text().c_str());
}
