/*
 * Three helpers that share no state. Two give back JSON: one the figures of the renderer, the
 * other which compressed texture formats the graphics driver offers. The third mixes two
 * environments into the active one.
 */
#include "src/Spare/render_tools.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <glm/common.hpp>

#include "engine/core/log.h"
#include "engine/data/rgb.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "src/World/render_config.h"

Json get_render_stats(const RenderConfig& render) {
    return {
        {"preset", name_of(render.get_current_preset())},
        {"fps", platform.frames_per_second},
        {"objects", scene_figures.objects},
        {"draw_calls", scene_figures.draw_calls},
        {"primitives", scene_figures.triangles},
    };
}

Json check_texture_compression() {
    // Support is asked for by extension, not by format, so formats with the same extension always
    // get the same answer: both BPTC ones, the three S3TC ones and the two RGTC ones. A null
    // extension means that no question is needed.
    constexpr std::pair<const char*, const char*> FORMATS[] = {
        {"BPTC_RGBA (BC7)", "GL_EXT_texture_compression_bptc"},
        {"BPTC_RGBF (BC6H)", "GL_EXT_texture_compression_bptc"},
        {"S3TC_DXT1 (BC1)", "GL_EXT_texture_compression_s3tc"},
        {"S3TC_DXT3 (BC2)", "GL_EXT_texture_compression_s3tc"},
        {"S3TC_DXT5 (BC3)", "GL_EXT_texture_compression_s3tc"},
        {"RGTC_R (BC4)", "GL_EXT_texture_compression_rgtc"},
        {"RGTC_RG (BC5)", "GL_EXT_texture_compression_rgtc"},
        {"ETC2_RGBA8", nullptr},  // every OpenGL ES 3 has it
        {"ASTC 4x4", "GL_KHR_texture_compression_astc_ldr"},
    };
    log_line("[RenderConfig] GPU: %s (%s)", platform.graphics_adapter, platform.graphics_maker);
    log_line("[RenderConfig] Texture compression supported formats:");
    Json formats = Json::object();
    for (const auto& [name, extension] : FORMATS) {
        // The null test has to come first; it keeps a null name from reaching the extension query.
        const bool supported = !extension || epoxy_has_gl_extension(extension);
        formats.set(name, supported);
        log_line("  %s: %s", name, supported ? "YES" : "NO");
    }
    return {{"gpu", platform.graphics_adapter}, {"vendor", platform.graphics_maker}, {"formats", formats}};
}

// Computed from the two ends and not from the present state, so calls in a row don't add up.
// Progress isn't clamped here: a value above 1 would carry the mixed numbers past the target.
void blend_environment(const environment& from, const environment& to, float progress) {
    Environment* around = environment_of();
    if (!around) return;
    // With densities 0.01 and 0.03, a progress of 0.25 gives 0.015.
    if (from.fog.on && to.fog.on) {
        around->fog.color = mixed(from.fog.color, to.fog.color, progress);
        around->fog.density = glm::mix(from.fog.density, to.fog.density, progress);
    }
    // A switch can't be mixed, so it flips just past the middle: 0.5 still takes the first
    // environment's, 0.51 the second's.
    around->fog.on = progress > 0.5f ? to.fog.on : from.fog.on;
    around->ambient = mixed(from.ambient, to.ambient, progress);
    around->ambient_energy = glm::mix(from.ambient_energy, to.ambient_energy, progress);
}
