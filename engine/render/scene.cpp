/*
 * Makes one picture of a world: it collects what is in sight, works out light and shadows, sends
 * the data that all draws share, and then draws part after part into a target that finishes the
 * picture. The order matters, as rows have to be in the frame data before its upload, and the
 * upload has to come before the first draw that reads them. Views and the window take the same
 * path, each with a target that is kept from picture to picture. Models can also be sent to the
 * card ahead of their first picture.
 */
#include "engine/render/scene.h"

#include <optional>

#include "engine/render/card.h"
#include "engine/render/draw_list.h"
#include "engine/render/frame_block.h"
#include "engine/render/inspection.h"
#include "engine/render/quality.h"
#include "engine/render/scene_target.h"
#include "engine/render/sheets.h"
#include "engine/render/sun_shadows.h"
#include "engine/scene/environment.h"
#include "engine/scene/mesh_node.h"

namespace {

// Drawn after all solid things, so that it costs only where it is seen.
void add_sky_of(const environment& around, DrawList& list) {
    // One triangle covers the whole square from -1 to 1: its long side runs just through the
    // corner (1, 1).
    static const auto picture = make_mesh({{.positions = {{-1, -1, 0}, {3, -1, 0}, {-1, 3, 0}}}});
    static const auto gradient = make_material(shader_material{.shader = "scene_gradient_sky"});
    const auto* shader = std::get_if<std::shared_ptr<ShaderMaterial>>(&around.sky);
    const auto& material = shader ? *shader : gradient;
    // No sky at all, or a shader sky whose pointer is null, draws nothing; any other kind gets the
    // gradient.
    if (!material || std::holds_alternative<std::monostate>(around.sky)) return;
    list.add_sky(*picture, *material);
}

environment surroundings(const View3D* view, Shown shown) {
    const environment* known = environment_of(view);
    const environment around = known ? *known : environment{.background = {0, 0, 0}};
    return shown == Shown::things ? around : inspected(shown, around);
}

std::vector<std::string> switches_for(const ViewSettings& settings) {
    return settings.plain ? std::vector<std::string>{"PLAIN"} : std::vector<std::string>{};
}

}  // namespace

void draw_world(const View3D* view, std::unique_ptr<SceneTarget>& target, u32 framebuffer, Vec2 pixels) {
    const Camera* camera = active_camera(view);
    if (!camera) return;
    const ViewSettings& settings = settings_of(view);
    environment around = surroundings(view, settings.shown);
    // World, view and player must all want the glow. This is settled before the target is chosen,
    // because glow takes part in the choice of its format.
    around.finish.glow.on &= settings.glow && quality.glow;

    // Shared by all worlds, so each picture begins it anew and uploads its own rows.
    static FrameData data;
    data.begin();
    Sight sight(*camera);
    sight.look_of_all = look_of_all(settings.shown);
    sight.only_edges = settings.shown == Shown::edges;
    DrawList list(sight, data);
    list.collect();
    if (around.shows_sky && !settings.transparent) add_sky_of(around, list);
    list.sort();

    FrameBlock block = frame_block(*camera);
    put_surroundings(block, around);
    std::optional<SunShadows> shadows;
    const DirectionalLight* sun = put_lights(block, sight.world);
    const bool shaded = quality.shadows != Quality::Shadows::none && !sight.look_of_all;
    if (sun && shaded && camera->flat_height == 0) {  // maps seen from above go without
        shadows.emplace(*sun, *camera, sight, data);
        shadows->put_into(block);
    }
    // Both the list and the shadows were given this data, so it is sent only when both are set up.
    data.upload();
    send_new_letters();
    if (shadows) shadows->draw(block);
    block.upload();

    // Kept as long as size, samples, transparency and format stay the same, so that buffers aren't
    // made anew for each picture.
    if (!target || !target->fits(settings, around.finish))
        target = std::make_unique<SceneTarget>(settings, around.finish);
    target->begin(around.background);
    const std::vector<std::string> switches = switches_for(settings);
    list.draw(DrawList::Part::solid, switches);
    const bool corners = settings.corner_samples > 0 && quality.corner_shadows;
    // Only solid things are drawn by now, so thin and blended ones and the sky stay as bright as
    // they are.
    if (corners && !sight.look_of_all && camera->flat_height == 0)
        target->darken_corners(settings.corner_samples, sight.pixels_per_metre, switches);
    list.draw(DrawList::Part::thin, switches);
    list.draw(DrawList::Part::sky, switches);
    list.draw(DrawList::Part::blended, switches);
    target->show(settings, around.finish, framebuffer, pixels);
    // show() leaves the framebuffer bound at its full size, so these are drawn at that resolution,
    // and glow, tones and smoothing don't touch them.
    list.draw(DrawList::Part::on_top, switches);
}

void draw_views() {
    scene_figures = {};
    for (View3D* view : Listed<View3D>::all()) view->draw_if_wanted();
}

void draw_scene(Vec2 pixels) {
    static std::unique_ptr<SceneTarget> target;
    draw_world(nullptr, target, 0, pixels);
}

namespace {

void send_pictures(const Material& material) {
    const auto send = [](const std::shared_ptr<MaterialTexture>& picture) {
        // Asking for the texture is enough; the answer isn't needed here.
        if (picture) picture->on_card();
    };
    if (const auto* standard = dynamic_cast<const StandardMaterial*>(&material)) send(standard->texture);
    if (const auto* own = dynamic_cast<const ShaderMaterial*>(&material))
        for (const auto& [_, value] : own->parameters)
            if (const auto* picture = std::get_if<std::shared_ptr<MaterialTexture>>(&value)) send(*picture);
}

void send(const Mesh& mesh, const MeshNode& node) {
    for (size_t surface = 0; surface < mesh.surfaces.size(); ++surface) {
        mesh.buffers(surface);
        const bool own = &mesh == node.mesh.get();
        // The node's choice of materials goes by the surfaces of its own mesh, so the mesh for
        // afar brings its own materials.
        const auto material = own ? node.active_material(int(surface)) : mesh.surfaces[surface].material;
        if (material) send_pictures(*material);
    }
}

}  // namespace

void send_to_card(const Node3D& model) {
    if (!card_there()) return;
    for (const MeshNode* node : meshes_of(model))
        for (const auto& mesh : {node->mesh, node->from_afar.mesh})
            if (mesh) send(*mesh, *node);
}
