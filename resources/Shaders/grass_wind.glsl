shader_type spatial;
// Simple crowns that sway in the wind, more at the top than at the bottom.
#include "scene_mesh.glsl"

#ifdef VERTEX
uniform float wind_strength;
uniform float wind_speed;
uniform vec3 wind_direction;
uniform float wind_gust_frequency;
uniform float wind_gust_strength;
uniform float height_fade_exponent;
uniform float per_instance_offset;

void main() {
    place_vertex();
    Placement instance = placement_at(instance_row());
    float own = (instance.x.w + instance.z.w) * per_instance_offset;
    float wave = sin(eye.w * wind_speed + own) + wind_gust_strength * sin(eye.w * wind_gust_frequency + 0.37 * own);
    float high = pow(clamp(1.0 - mesh_uv.y, 0.0, 1.0), height_fade_exponent);
    place += normalize(wind_direction) * (0.2 * wind_strength * wave * high);
    project();
}
#else
uniform vec4 albedo_tint;
out vec4 result;

void main() {
#ifdef SHADOW_PASS
    result = vec4(1.0);
#else
    vec3 outwards = normalize(gl_FrontFacing ? normal : -normal);
    vec3 own = pow(albedo_tint.rgb, vec3(2.2)) * (0.75 + 0.25 * outwards.y);
    result = vec4(in_fog(own * light_on(outwards), place), tint.a);
#endif
}
#endif
