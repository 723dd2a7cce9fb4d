shader_type spatial;
// Meshes of effects.
#include "scene_mesh.glsl"
#include "effect_colors.glsl"
#ifdef VERTEX
void main() {
    place = moved(placement_at(instance_row()), mesh_position);
    show_instance(place);
    project();
}
#else
void main() { show(); }
#endif
