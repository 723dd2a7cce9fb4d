/*
 * Builds a 3D view with a pivot and a camera, and shows its texture in a box that fills in the
 * size. show_figure() puts a model under the pivot, on a node that carries its scale and facing,
 * and adapts its materials. Turning the pivot thus adds to the facing and leaves the model's own
 * transform alone.
 */
#include "src/UI/Kit/figure_view.h"

#include <boost/algorithm/string/predicate.hpp>

#include "engine/scene/mesh_node.h"
#include "engine/ui/boxes.h"
#include "src/Services/asset_materials.h"
#include "src/Services/metre.h"
#include "src/World/materiali_kalvo.h"

namespace {

// The light falls on it as on all characters. It is seen from both sides, and through the gaps of its hair.
void dress(const Node3D& model) {
    const auto configure = [](Material& material) {
        material.two_sided = true;
        // The cast throws for any other kind of material, so the loop below must sort those out
        // before.
        const auto& texture = dynamic_cast<const StandardMaterial&>(material).texture;
        // Only transparent textures with "hair" in their path, in whatever case, are cut out.
        if (texture && texture->transparent && boost::icontains(texture->path, "hair")) material.alpha = Alpha::cut_out;
    };
    for (MeshNode* mesh : model.descendants<MeshNode>()) {
        for (int surface = 0; mesh->mesh && surface < int(mesh->mesh->surfaces.size()); ++surface) {
            const auto material = mesh->active_material(surface);
            // Surfaces with other materials, or none, stay as they are.
            if (!std::dynamic_pointer_cast<StandardMaterial>(material)) continue;
            const auto own = AssetIO::materiale_configurato(material, "intro", configure);
            mesh->set_surface_material(surface, AmbienteKalvo::shader_personaggio(own));
        }
    }
}

}  // namespace

FigureView::FigureView(const std::string& view_name, environment air, ViewSettings settings)
    : Control(control{.name = view_name}),
      _view(add(view3d{.settings = std::move(settings)})),
      _pivot(_view.add(node3d{.name = "Pivot"})),
      _camera(_view.add(camera{.field_of_view = FIELD_OF_VIEW})) {
    _view.add(std::move(air));
    add(view_box{.texture = [this](Vec2 shown_size) {
        // Set at each request, before the texture is taken, so the picture follows a resized box
        // or a changed pixel density.
        _view.settings.size = shown_size;
        _view.settings.pixels_per_unit = screen.pixels_per_unit;
        return _view.texture();
    }});
}

void FigureView::add_light(float pitch, float turn, Color color, float energy) {
    // The pitch is applied first, then the turn about the upright axis.
    const Quat rotation = turn_y(turn * DEGREE) * turn_x(pitch * DEGREE);
    _view.add(directional_light{.rotation = rotation, .color = color, .energy = energy});
}

// The returned node is good only until the next show_figure() or clear().
Node3D& FigureView::show_figure(std::unique_ptr<Node3D> model, float facing) {
    clear();
    _figure = _pivot->add(node3d{.rotation = turn_y(facing), .scale = Vec3(CENTIMETRE)});
    Node3D& standing = _figure->add(std::move(model));
    dress(standing);
    return standing;
}

void FigureView::clear() {
    if (_figure) _figure->free();
}

void FigureView::look_at(Vec3 point, Vec3 from) {
    // Placed first, because the direction is reckoned from where the camera stands.
    _camera->position = from;
    _camera->look_at(point);
}
