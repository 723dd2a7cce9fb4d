/*
 * Builds GL programs from one source file each and sets their uniforms. load() keeps a Shader by
 * name and switches; its constructor joins HEAD, the switches and the expanded source, compiles
 * that once per stage, links, and has find_uniforms() hand out texture units. After use(), values
 * go in by name through place(), which remembers the driver's answers. A failure goes through
 * complain() and leaves _program at 0.
 */
#include "engine/render/shader.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <memory>
#include <set>
#include <sstream>

#include "engine/core/log.h"
#include "engine/files/resources.h"
#include "engine/render/card.h"
#include "engine/render/depth_picture.h"
#include "engine/render/frame_data.h"
#include "engine/render/sun_shadows.h"

namespace {

// #version has to come first, so this goes before the switches. GLSL ES has no default precision
// for floats in the fragment stage, nor for array and shadow samplers, so shaders that use them
// wouldn't compile without these lines.
constexpr std::string_view HEAD =
    "#version 300 es\n"
    "precision highp float;\n"
    "precision highp int;\n"
    "precision highp sampler2D;\n"
    "precision highp sampler2DArray;\n"
    "precision highp sampler2DShadow;\n"
    "precision highp sampler2DArrayShadow;\n";

// A shader is made for many sets of switches, but what is wrong with it is told only once.
void complain(const std::string& name, const std::string& reason) {
    // Kept by name alone: after the first report, other errors under the same name stay silent,
    // from other switches too.
    static std::set<std::string> known;
    if (known.insert(name).second) log_shader_error("%s: %s", name, reason);
}

// The source as the driver takes it, with its includes. Lines keep their numbers, for the driver's messages.
std::string for_driver(const std::string& name, const std::string& file, int depth = 0) {
    std::stringstream source(resources.read_text("Shaders/" + file));
    if (source.peek() == EOF) complain(name, "there is no file " + file);
    std::string text;
    for (std::string line; std::getline(source, line); text += "\n") {
        constexpr std::string_view INCLUDE = "#include \"";
        // The loop still adds the line break, so an empty line stands in its place.
        if (line.starts_with("shader_type")) continue;
        // The limit ends the recursion when files include each other: one that includes itself is
        // taken five times, at depth 0 to 4, and then the line is passed on as it stands.
        if (line.starts_with(INCLUDE) && depth < 4) {
            const size_t from = INCLUDE.size();
            text += for_driver(name, line.substr(from, line.find('"', from) - from), depth + 1);
        } else {
            text += line;
        }
    }
    return text;
}

// Gives 0 on failure, which glDeleteShader() ignores.
u32 compile(GLenum stage, const std::string& name, const std::string& source) {
    const u32 shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char message[2000] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    complain(name, message);
    glDeleteShader(shader);
    return 0;
}

u32 link(const std::string& name, u32 vertex, u32 fragment) {
    const u32 program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return program;
    char message[2000] = "";
    glGetProgramInfoLog(program, sizeof message, nullptr, message);
    complain(name, message);
    glDeleteProgram(program);
    return 0;
}

// Pictures that a whole frame shares, and from which of the card's texture units they are read.
struct Shared {
    std::string_view name;
    int unit;
};
// These units have to lie above those that find_uniforms() counts up from 0, or a material's
// texture would take the place of a shared one.
constexpr Shared SHARED[] = {
    {"frame_data", FrameData::UNIT}, {"shadow_pictures", SunShadows::UNIT}, {"solid_depth", DepthPicture::UNIT}};

bool is_picture(GLenum type) { return type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_ARRAY; }

}  // namespace

Shader& Shader::load(const std::string& name, const std::vector<std::string>& switches) {
    // Nothing is ever removed, so the returned reference stays good until the program ends.
    static std::unordered_map<std::string, std::unique_ptr<Shader>> loaded;
    // The order of switches counts: A, B gives the key "name A B", while B, A makes a second
    // program.
    std::string key = name;
    for (const std::string& wanted : switches) (key += ' ') += wanted;
    auto& shader = loaded[key];
    if (!shader) shader = std::make_unique<Shader>(name, switches);
    return *shader;
}

Shader::Shader(const std::string& name, const std::vector<std::string>& switches) {
    std::string head(HEAD);
    for (const std::string& wanted : switches) head += "#define " + wanted + "\n";
    // The driver counts from here, so its line numbers don't shift with the number of switches.
    const std::string source = "#line 1\n" + for_driver(name, name + ".glsl");
    const u32 vertex = compile(GL_VERTEX_SHADER, name, head + "#define VERTEX\n#define varying out\n" + source);
    const u32 fragment = compile(GL_FRAGMENT_SHADER, name, head + "#define varying in\n" + source);
    if (vertex && fragment) _program = link(name, vertex, fragment);
    // GL only marks a shader that is still attached; it goes away with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    if (_program) find_uniforms();
}

void Shader::find_uniforms() {
    // glUniform1i() acts on the program in use, so this one has to be, and it stays so afterwards.
    use();
    GLint count = 0;
    glGetProgramiv(_program, GL_ACTIVE_UNIFORMS, &count);
    int textures = 0;
    for (GLint i = 0; i < count; ++i) {
        char name[200] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(_program, GLuint(i), sizeof name, nullptr, &size, &type, name);
        const int place = glGetUniformLocation(_program, name);
        if (place < 0) continue;  // it stands in a block
        const std::string_view whole = name;
        const auto* shared = std::ranges::find(SHARED, whole, &Shared::name);
        if (shared != std::end(SHARED)) {
            glUniform1i(place, shared->unit);
            continue;
        }
        const int unit = is_picture(type) ? textures++ : -1;
        // The driver calls a list "lights[0]"; here it becomes "lights".
        _uniforms.push_back({std::string(whole.substr(0, whole.find('['))), place, type, size, unit});
        if (unit >= 0) glUniform1i(place, unit);
    }
}

Shader::~Shader() {
    if (card_there()) glDeleteProgram(_program);
}

void Shader::use() const { glUseProgram(_program); }

// Asks the driver once for each name and remembers -1 too. GL ignores values for place -1, so
// set() may name a uniform that the program doesn't read.
int Shader::place(const std::string& uniform) {
    const auto [known, is_new] = _places.try_emplace(uniform, -1);
    if (is_new && _program) known->second = glGetUniformLocation(_program, uniform.c_str());
    return known->second;
}

void Shader::set_at(int place, int value) { glUniform1i(place, value); }
void Shader::set_at(int place, float value) { glUniform1f(place, value); }
void Shader::set_at(int place, Vec2 value) { glUniform2fv(place, 1, &value.x); }
void Shader::set_at(int place, Vec3 value) { glUniform3fv(place, 1, &value.x); }
void Shader::set_at(int place, Vec4 value) { glUniform4fv(place, 1, &value.x); }
void Shader::set_at(int place, const Mat4& value) { glUniformMatrix4fv(place, 1, GL_FALSE, &value[0][0]); }
void Shader::set_at(int place, const std::vector<float>& values) {
    glUniform1fv(place, static_cast<int>(values.size()), values.data());
}
void Shader::set_at(int place, const std::vector<Vec4>& values) {
    if (!values.empty()) glUniform4fv(place, static_cast<int>(values.size()), &values[0].x);
}

void Shader::set_to_zero(const Uniform& uniform) const {
    // Room for 64 matrices of 16 floats, the largest case below. Hence size stops at 64: of a
    // longer list only the first 64 entries are cleared.
    static constexpr float zeros[16 * 64] = {};
    const int place = uniform.place, size = std::min(uniform.size, 64);
    switch (uniform.type) {
        case GL_FLOAT: return glUniform1fv(place, size, zeros);
        case GL_FLOAT_VEC2: return glUniform2fv(place, size, zeros);
        case GL_FLOAT_VEC3: return glUniform3fv(place, size, zeros);
        case GL_FLOAT_VEC4: return glUniform4fv(place, size, zeros);
        case GL_FLOAT_MAT4: return glUniformMatrix4fv(place, size, GL_FALSE, zeros);
        case GL_INT: return glUniform1i(place, 0);
        default: return;
    }
}
