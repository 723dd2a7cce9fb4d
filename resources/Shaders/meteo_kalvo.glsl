shader_type spatial;
// Drops and flakes: each turns to the eye, and drops are drawn out along the way that they fall. The mesh only says
// where each is among those that fall together.
#include "scene_mesh.glsl"
varying vec3 shine;
#ifdef VERTEX
uniform float streaks;  // 1: drops

void main() {
    Placement instance = placement_at(instance_row());
    vec3 middle = vec3(instance.x.w, instance.y.w, instance.z.w) + mesh_position;
    vec2 corner = vec2(mesh_uv.x - 0.5, 0.5 - mesh_uv.y) * 2.0;
    float size = instance.x.x;
    vec3 towards = normalize(eye.xyz - middle);
    vec3 falling = normalize(instance_custom().xyz);
    vec3 upright = streaks > 0.5 ? -falling : normalize(upwards.xyz);
    vec3 aside = normalize(cross(upright, towards));
    vec2 stretched = mix(vec2(1.0), vec2(0.45, 2.6), streaks);
    place = middle + (aside * corner.x * stretched.x + upright * corner.y * stretched.y) * size;
    normal = towards;
    uv = mesh_uv;
    tint = vec4(1.0, 1.0, 1.0, smoothstep(1.0, 6.0, distance(eye.xyz, middle)) * (1.0 + 3.0 * streaks));
    project();
    shine = (ambient_above.rgb * 1.2 + light[0].rgb * 0.35) * (1.0 + streaks);
}
#else
uniform sampler2D tex;
out vec4 result;

void main() {
    vec4 own = texture(tex, uv);
    result = vec4(in_fog(own.rgb * shine, place), min(own.a * tint.a, 0.8));
}
#endif
