#include "engine/render/material_painter.h"

#include <epoxy/gl.h>

#include "engine/render/frame_data.h"
#include "engine/render/light_amounts.h"
#include "engine/render/sun_shadows.h"

namespace {

void turn(GLenum what, bool on) {
    if (on) glEnable(what);
    else glDisable(what);
}

const Texture& white() {
    static const u8 pixel[] = {255, 255, 255, 255};
    static const Texture texture(1, 1, Texture::Format::rgba8, pixel);
    return texture;
}

}  // namespace

MaterialPainter::MaterialPainter(std::vector<std::string> switches) : _switches(std::move(switches)) {
    // What a mesh without normals or colours has instead.
    glVertexAttrib3f(1, 0, 1, 0);
    glVertexAttrib4f(3, 1, 1, 1, 1);
    glDepthFunc(GL_LEQUAL);
}

MaterialPainter::~MaterialPainter() {
    glBindVertexArray(0);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
    glFrontFace(GL_CCW);
    glActiveTexture(GL_TEXTURE0);
}

void MaterialPainter::use(const Job& job) {
    if (job == _job) return;
    _job = job;
    use_shader(shader_of(job));
    _next_texture = _global_textures;
    if (const auto* own = dynamic_cast<const ShaderMaterial*>(job.material)) set(own->parameters);
    else set(static_cast<const StandardMaterial&>(*job.material));
    mix_as(job);
}

Shader& MaterialPainter::shader_of(const Job& job) const {
    std::vector<std::string> switches = _switches;
    if (job.bones_per_vertex > 0) switches.push_back(job.bones_per_vertex == 8 ? "EIGHT_BONES" : "FOUR_BONES");
    if (job.material->alpha == Alpha::cut_out) switches.push_back("CUT_OUT");
    const auto* own = dynamic_cast<const ShaderMaterial*>(job.material);
    if (!own) return Shader::load("scene_standard", switches);
    switches.insert(switches.end(), own->switches.begin(), own->switches.end());
    return Shader::load(own->shader, switches);
}

void MaterialPainter::use_shader(Shader& shader) {
    if (&shader == _shader) return;
    _shader = &shader;
    shader.use();
    shader.set("frame_data", FrameData::UNIT);
    shader.set("shadow_pictures", SunShadows::UNIT);
    _first_instance = shader.place("first_instance");
    _next_texture = 0;
    set(shader_globals);
    _global_textures = _next_texture;
}

void MaterialPainter::set(const std::string& name, const ShaderValue& value) {
    if (const auto* texture = std::get_if<std::shared_ptr<MaterialTexture>>(&value)) {
        if (_shader->place(name) < 0) return;
        (*texture ? (*texture)->on_card() : white()).bind(_next_texture);
        _shader->set(name, _next_texture++);
    } else {
        std::visit(
            [&](const auto& plain) {
                if constexpr (requires { _shader->set(name, plain); }) _shader->set(name, plain);
            },
            value
        );
    }
}

void MaterialPainter::set(const ShaderValues& values) {
    for (const auto& [name, value] : values) set(name, value);
}

void MaterialPainter::set(const StandardMaterial& material) {
    _shader->set("color", Vec4(light_seen_as(material.color), material.color.a));
    _shader->set("emission", light_seen_as(material.emission) * material.emission_energy);
    _shader->set("lit", material.lit ? 1.0f : 0.0f);
    _shader->set("solid", material.alpha < Alpha::blended ? 1.0f : 0.0f);
    _shader->set("cut_at", material.cut_at);
    set("tex", material.texture);
}

void MaterialPainter::mix_as(const Job& job) const {
    const Material& material = *job.material;
    turn(GL_CULL_FACE, !material.two_sided);
    glFrontFace(job.mirrored ? GL_CW : GL_CCW);
    turn(GL_DEPTH_TEST, material.reads_depth);
    const bool fading_solid = job.blended && material.alpha < Alpha::blended;
    glDepthMask(!job.blended || fading_solid || material.depth_first);
    turn(GL_BLEND, job.blended);
    const GLenum behind = material.alpha == Alpha::added ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    glBlendFuncSeparate(GL_SRC_ALPHA, behind, GL_ONE, behind);
}

void MaterialPainter::draw(const SurfaceBuffers& buffers, int first_instance, int count) {
    glUniform1i(_first_instance, first_instance);
    if (_job.material->depth_first) {
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        buffers.draw(count);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    buffers.draw(count);
}
