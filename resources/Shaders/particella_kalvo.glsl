shader_type spatial;
// Particles of effects.
#include "scene_mesh.glsl"
#include "effect_colors.glsl"
#ifdef VERTEX
void main() {
    Placement instance = placement_at(instance_row());
    place = moved(instance, mesh_position);
    show_instance(vec3(instance.x.w, instance.y.w, instance.z.w));
    project();
}
#else
void main() { show(); }
#endif
