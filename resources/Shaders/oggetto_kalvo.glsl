shader_type spatial;
// What stands on a map and never moves, lit by the sun of its scenery. With SHADOWS it lies in those of others, too;
// with PLANT it is a tree's.
#include "scene_mesh.glsl"
#include "scenery.glsl"
varying float shines;
varying float sunny;

#ifdef VERTEX
void main() {
    place_vertex();
    sunny = between_clouds(place);
    shines = 2.0 - 2.0 * mesh_color.a;
    tint.a = instance_color().a;  // by which things fade
}
#else
uniform sampler2D tex;
uniform float ritaglio;  // points that are less opaque are left out; -1: none
uniform float kalvo_notte;  // 1: it is night, and windows and lamps shine; their corners are half as opaque
uniform vec3 kalvo_pos_personaggio;
out vec4 result;

// Walls around a court don't show while they stand between the character in there and the eye. Their opacity is below a
// half, and tells how far a normal has to be turned to point across the wall.
bool keeps_from_court() {
    float turn = 6.2832 * (2.0 - shines) / 0.9 - 3.1416;
    vec2 across = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * normal.xz;
    return dot(across, eye.xz - place.xz) * dot(across, kalvo_pos_personaggio.xz - place.xz) < 0.0;
}

void main() {
    vec4 own = texture(tex, uv);
#if defined(PLANT) && !defined(PLAIN)
    if (ritaglio > 0.0) own.a = thickened(tex, uv, own.a);  // or blades of grass would end in dots
#endif
    if (own.a < ritaglio) discard;
#ifdef SHADOW_PASS
    result = vec4(1.0);
#else
#ifdef PLANT
    vec3 outwards = normalize(normal);  // of leafy sheets both sides are lit like the ground around them
#else
    vec3 outwards = normalize(gl_FrontFacing ? normal : -normal);
#endif
    vec3 around = ambient_on(outwards) * tint.rgb;
    if (shines > 1.05 && keeps_from_court()) discard;
    float facing = max(dot(outwards, to_light[0].xyz), 0.0);
#ifdef SHADOWS
    if (facing > 0.0) facing *= sunlit(outwards);
#endif
    vec3 sun = 1.2 * scenery_sun() * sunny * facing * mix(tint.rgb, vec3(1.0), 0.7);
    vec3 seen = in_fog(own.rgb * (around + sun + lamplight(outwards)), place);
    if (shines > 0.0 && shines < 1.05) {  // one sees a light in the fog before one sees the house
        float clear = 1.0 - 0.7 * fog.w * fog_before(place, distance(place, eye.xyz));
        seen += own.rgb * vec3(3.2, 2.2, 1.1) * shines * kalvo_notte * clear;
    }
    result = vec4(seen, tint.a);
#endif
}
#endif
