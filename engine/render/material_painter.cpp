/*
 * Turns a job, which is a material and the way its mesh is drawn, into a shader, its uniforms and
 * the card's mixing state, and then draws surfaces with them. use() has to come before draw(),
 * which relies on the shader, the place of first_instance and the job that use() left behind.
 * Equal jobs are skipped, so other code must not change this state while a painter is at work.
 */
#include "engine/render/material_painter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <utility>

#include "engine/core/find.h"
#include "engine/render/depth_picture.h"
#include "engine/render/light_amounts.h"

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

void bind(const MaterialTexture* texture, const Shader::Uniform& uniform) {
    (texture ? texture->on_card() : white()).bind(uniform.unit);
}

// The material's own value wins, then that of the one it borrows from, along the whole chain, and
// last the game's. The chain must not lead back to itself.
const ShaderValue* value_of(std::string_view name, const ShaderMaterial& material) {
    if (const ShaderValue* own = find_in(material.parameters, name)) return own;
    if (material.others_from) return value_of(name, *material.others_from);
    return find_in(std::as_const(shader_globals), name);
}

}  // namespace

MaterialPainter::MaterialPainter(std::vector<std::string> switches, bool simple)
    : _switches(std::move(switches)), _simple(simple) {
    // What a mesh without normals or colours has instead.
    glVertexAttrib3f(1, 0, 1, 0);
    glVertexAttrib4f(3, 1, 1, 1, 1);
    // Equal depth has to pass, because draw() may lay down depth first and then draw the same
    // triangles again.
    glDepthFunc(GL_LEQUAL);
}

MaterialPainter::~MaterialPainter() {
    glBindVertexArray(0);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    // glClear leaves depth alone while this mask is off, so the next picture needs it on.
    glDepthMask(GL_TRUE);
    glFrontFace(GL_CCW);
    glActiveTexture(GL_TEXTURE0);
}

void MaterialPainter::use(const Job& job) {
    // Materials are compared by address: one whose values change is sent again only after a
    // different job.
    if (job == _job) return;
    _job = job;
    use_shader(shader_of(job));
    if (const ShaderMaterial* own = job.material->with_shader()) set(*own);
    else set(static_cast<const StandardMaterial&>(*job.material));
    mix_as(job);
}

Shader& MaterialPainter::shader_of(const Job& job) const {
    std::vector<std::string> switches = _switches;
    if (job.bones_per_vertex > 0) switches.push_back(job.bones_per_vertex == 8 ? "EIGHT_BONES" : "FOUR_BONES");
    if (job.material->alpha == Alpha::cut_out) switches.push_back("CUT_OUT");
    if (job.material->alpha == Alpha::added) switches.push_back("ADDED");
    if (const ShaderMaterial* own = job.material->with_shader()) {
        switches.insert(switches.end(), own->switches.begin(), own->switches.end());
        if (_simple) switches.insert(switches.end(), own->when_simple.begin(), own->when_simple.end());
        return Shader::load(own->shader, switches);
    }
    if (static_cast<const StandardMaterial*>(job.material)->near_fade.end > 0) switches.push_back("NEAR_FADE");
    return Shader::load("scene_standard", switches);
}

void MaterialPainter::use_shader(Shader& shader) {
    if (&shader == _shader) return;
    _shader = &shader;
    shader.use();
    _first_instance = shader.place("first_instance");
    if (shader.place("solid_depth") >= 0) DepthPicture::bind();
}

void MaterialPainter::set(const StandardMaterial& material) {
    _shader->set("color", Vec4(light_seen_as(material.color), material.color.a));
    _shader->set("emission", light_seen_as(material.emission) * material.emission_energy);
    _shader->set("lit", material.lit ? 1.0f : 0.0f);
    // This counts on the order of Alpha: whatever comes before blended is solid. only_foremost()
    // does too.
    _shader->set("solid", material.alpha < Alpha::blended ? 1.0f : 0.0f);
    _shader->set("cut_at", material.cut_at);
    // Sent as the beginning and one over the length: 1 to 3 gives (1, 0.5). The least length keeps
    // equal ends from dividing by zero.
    if (const auto [begin, end] = material.near_fade; end > 0)
        _shader->set("near_fade", Vec2(begin, 1 / std::max(end - begin, 0.001f)));
    for (const Shader::Uniform& uniform : _shader->uniforms())
        if (uniform.name == "tex") bind(material.texture.get(), uniform);
}

// Whatever neither the material nor the game gives is 0 or white, and not what another material has left.
void MaterialPainter::set(const ShaderMaterial& material) {
    for (const Shader::Uniform& uniform : _shader->uniforms()) {
        if (uniform.name == "first_instance") continue;  // see draw()
        const ShaderValue* value = value_of(uniform.name, material);
        // A value that is no texture counts as none here, and gives white.
        if (uniform.unit >= 0) {
            const auto* texture = value ? std::get_if<std::shared_ptr<MaterialTexture>>(value) : nullptr;
            bind(texture ? texture->get() : nullptr, uniform);
        } else if (value) {
            std::visit(
                [&](const auto& plain) {
                    if constexpr (requires { Shader::set_at(uniform.place, plain); })
                        Shader::set_at(uniform.place, plain);
                },
                *value
            );
        } else {
            _shader->set_to_zero(uniform);
        }
    }
}

void MaterialPainter::mix_as(const Job& job) const {
    const Material& material = *job.material;
    turn(GL_CULL_FACE, !material.two_sided);
    // Mirroring turns the corners' order round, so without this the culling would remove the front
    // faces.
    glFrontFace(job.mirrored ? GL_CW : GL_CCW);
    turn(GL_DEPTH_TEST, material.reads_depth);
    // only_foremost() reads _job and not the parameter, so use() has to store the job before it
    // calls this.
    glDepthMask(!job.blended || only_foremost());
    turn(GL_BLEND, job.blended);
    // The second pair is for alpha. In the usual case it adds up coverage: 0.5 over 0.5 gives
    // 0.75, where GL_SRC_ALPHA would give 0.5.
    if (material.alpha == Alpha::added) glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);  // covers nothing
    else glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

// Solid things that fade don't show what is inside of them.
bool MaterialPainter::only_foremost() const {
    return _job.blended && (_job.material->alpha < Alpha::blended || _job.material->depth_first);
}

void MaterialPainter::draw(const SurfaceBuffers& buffers, int list, int first_instance, int count, bool only_edges) {
    glUniform1i(_first_instance, first_instance);
    // The first pass writes depth alone, and in the second only the nearest surface still passes
    // the depth test.
    if (only_foremost()) {
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        buffers.draw(count, list);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    buffers.draw(count, list, only_edges);
}
