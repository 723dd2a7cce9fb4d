shader_type spatial;
// Trails of what flies. Each instance is a part of one: its upper end is the newer one.
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() {
    vec4 ages = instance_custom();  // how much of its time is left to the upper end, and to the lower; 1: always as wide
    float left = mix(ages.x, ages.y, mesh_uv.y);
    vec3 point = mesh_position;
    point.x *= mix(left, 1.0, ages.z);
    place = moved(placement_at(instance_row()), point);
    uv = mesh_uv;
    tint = instance_color();
    tint.a *= left * (1.0 - fog_before(place, distance(place, eye.xyz)) * fog.w);
    project();
}
#else
out vec4 result;
void main() {
    float across = uv.x * 2.0 - 1.0;
    result = vec4(tint.rgb, tint.a * max(1.0 - across * across, 0.0));
}
#endif
