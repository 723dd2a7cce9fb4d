shader_type spatial;
// Leaves of trees. All corners of a card lie on its middle, and the second picture place tells where each belongs: so the
// card turns to whoever looks, and its light is that of the crown.
#include "scene_mesh.glsl"
#include "scenery.glsl"
varying float open;  // 1: free under the sky, less: deep in the crown

#ifdef VERTEX
void main() {
    place_vertex();
    open = clamp(length(mesh_normal), 0.3, 1.0);
    vec3 middle = place;
#ifdef SHADOW_PASS
    vec3 facing = to_light[0].xyz;
#else
    vec3 facing = normalize(normalize(eye.xyz - middle) + normal * 0.5);
#endif
    vec3 aside = normalize(cross(vec3(0.02, 1.0, 0.01), facing)), upright = cross(facing, aside);
    float rocking = 0.1 * sin(eye.w * 1.7 + middle.x + mesh_position.y * 0.03);
    float scale = length(placement_at(instance_row()).y.xyz);
    vec2 corner = mat2(cos(rocking), sin(rocking), -sin(rocking), cos(rocking)) * mesh_uv2 * scale;
    place = middle + aside * corner.x + upright * corner.y;
    place.xz += 0.05 * sin(eye.w * 1.1 + middle.x * 0.3 + middle.z * 0.2) * mesh_position.y * scale / 4.0;  // the wind
    project();
}
#else
uniform sampler2D composita;
uniform vec3 luce;  // of all scenery
out vec4 result;

void main() {
    vec4 own = texture(composita, uv);
    if (thickened(composita, uv, own.a) < 0.5) discard;
#ifdef SHADOW_PASS
    result = vec4(1.0);
#else
    vec3 outwards = normalize(normal);
    float lit = clamp(dot(outwards, to_light[0].xyz) * 0.65 + 0.35, 0.0, 1.0) * open * sunlit(outwards);
    float against_sun = max(dot(normalize(place - eye.xyz), to_light[0].xyz), 0.0);  // leaves let some of it through
    vec3 around = luce * mix(vec3(0.34, 0.37, 0.42), vec3(0.75, 0.78, 0.82), outwards.y * 0.5 + 0.5) * open * open;
    vec3 sun = scenery_sun() * lit * (1.35 + 0.9 * against_sun * against_sun);
    result = vec4(in_fog(own.rgb * (around + sun), place), tint.a);
#endif
}
#endif
