shader_type spatial;
// Leaves of trees. All corners of a card lie on its middle, and the second picture place tells where each belongs: so
// the card turns to whoever looks. With WHOLE_TREE there is one card, with the pictures of a tree that is far away, as
// it looks from eight sides.
#include "scene_mesh.glsl"
#include "scenery.glsl"
#include "corner_light.glsl"

#ifdef WHOLE_TREE
varying vec3 next_side;  // its place on the picture, and how much one sees of it
#endif

#ifdef VERTEX
#ifndef SHADOW_PASS
uniform vec3 luce;  // of all scenery
uniform float kalvo_notte;  // 1: it is night, and crowns stand dark against the sky

// The crown gives its light to each card, and the card is a little round itself.
vec3 light_on_leaf(vec3 outwards, vec3 middle, float open) {
    float facing = clamp(dot(outwards, to_light[0].xyz) * 0.5 + 0.5, 0.0, 1.0);
#if !defined(PLAIN) && !defined(WHOLE_TREE)
    facing *= 0.5 + 0.5 * sunlit_at(middle + to_light[0].xyz * 4.0, outwards);  // beyond its own crown
#endif
    float against_sun = max(dot(normalize(middle - eye.xyz), to_light[0].xyz), 0.0);  // leaves let some of it through
    vec3 around = luce * mix(vec3(0.42, 0.45, 0.46), vec3(0.75, 0.80, 0.86), outwards.y * 0.5 + 0.5);
    facing *= 0.25 + 0.75 * between_clouds(middle);
    vec3 sun = scenery_sun() * facing * (1.35 + 0.9 * against_sun * against_sun);
    return ((around + sun) * (1.0 - 0.4 * kalvo_notte) + lamplight(outwards)) * open;
}
#endif

#ifdef WHOLE_TREE
// Four are painted. From the other sides one sees the same, the other way round.
float on_side(int side) { return (float(side & 3) + ((side & 4) == 0 ? uv.x : 1.0 - uv.x)) / 4.0; }
#endif

void main() {
    place_vertex();
    vec3 middle = place;
    float scale = length(placement_at(instance_row()).y.xyz);
    vec2 corner = mesh_uv2 * scale;
#ifdef WHOLE_TREE
    vec3 facing = normalize(vec3(eye.x - middle.x, 0.0, eye.z - middle.z));
    vec3 aside = vec3(facing.z, 0.0, -facing.x), upright = vec3(0.0, 1.0, 0.0);
    Placement tree = placement_at(instance_row());
    vec3 own_x = vec3(tree.x.x, tree.y.x, tree.z.x), own_z = vec3(tree.x.z, tree.y.z, tree.z.z);
    float side = fract(atan(dot(own_x, facing), dot(own_z, facing)) / 6.2832) * 8.0;
    next_side = vec3(on_side(int(side) + 1), uv.y, fract(side));
    uv.x = on_side(int(side));
    vec3 outwards = normalize(aside * sign(corner.x) * 0.9 + upright * (sign(corner.y) * 0.7 + 0.15) + facing * 0.6);
    float open = 1.0;
#else
#ifdef SHADOW_PASS
    vec3 facing = to_light[0].xyz;
#else
    vec3 facing = normalize(normalize(eye.xyz - middle) + normal * 0.5);
    corner *= smoothstep(0.8, 1.6, distance(middle, eye.xyz));  // rather than that the eye cuts through it
#endif
    vec3 aside = normalize(cross(vec3(0.02, 1.0, 0.01), facing)), upright = cross(facing, aside);
    float rocking = 0.1 * sin(eye.w * 1.7 + middle.x + mesh_position.y * 0.03);
    corner = mat2(cos(rocking), sin(rocking), -sin(rocking), cos(rocking)) * corner;
    vec3 outwards = normalize(normal + (aside * corner.x + upright * corner.y) * 0.5);
    float open = clamp(length(mesh_normal), 0.3, 1.0);
#endif
    place = middle + aside * corner.x + upright * corner.y;
#ifndef WHOLE_TREE
    place.xz += 0.05 * sin(eye.w * 1.1 + middle.x * 0.3 + middle.z * 0.2) * mesh_position.y * scale / 4.0;  // the wind
#endif
#ifndef SHADOW_PASS
    light_corner(light_on_leaf(outwards, middle, open));
#endif
    project();
}
#else
uniform sampler2D composita;
out vec4 result;

void main() {
    vec4 own = texture(composita, uv);
#ifdef WHOLE_TREE
    own = mix(own, texture(composita, next_side.xy), smoothstep(0.3, 0.7, next_side.z));
#endif
#ifdef PLAIN
    if (own.a < 0.4) discard;
#else
    if (thickened(composita, uv, own.a) < 0.5) discard;
#endif
#ifdef SHADOW_PASS
    result = vec4(1.0);
#else
    result = vec4(in_corner_light(own.rgb), tint.a);
#endif
}
#endif
