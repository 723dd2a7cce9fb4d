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
    // What lies on the ground isn't hidden by its bumps: it counts as if it were nearer to the eye.
    float nearer = instance_custom().z;
    vec4 raised = to_picture * vec4(place + normalize(eye.xyz - place) * nearer, 1.0);
    gl_Position.z = raised.z / raised.w * gl_Position.w;
}
#else
void main() { show(); }
#endif
