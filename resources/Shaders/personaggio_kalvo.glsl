shader_type spatial;
// Characters. The light reaches a little around them, which keeps faces soft, and a thin rim of light from the sky lifts
// them off the ground.
#include "scene_mesh.glsl"

#ifdef VERTEX
uniform vec3 kalvo_pos_personaggio;
uniform float kalvo_pg_nascosto;  // 1: a hill stands before the player's character, which is drawn as if it didn't

void main() {
    place_vertex();
#ifndef SHADOW_PASS
    const float FORWARDS = 0.97;  // of the way to the eye; in the rest its parts keep their order
    vec3 stands = moved(placement_at(instance_row()), vec3(0.0));
    if (distance(stands.xz, kalvo_pos_personaggio.xz) < 1.0)  // and its mount, and what it carries
        gl_Position.z -= kalvo_pg_nascosto * FORWARDS * (gl_Position.z + gl_Position.w);
#endif
}
#else
uniform sampler2D tex;
uniform vec4 colore;
uniform float ritaglio;  // points that are less opaque are left out; -1: none
uniform float in_ombra;  // 1: the whole character stands in the shadow
uniform vec3 kalvo_luce_dir;     // the ways that a map's sunlight takes, on everything
uniform vec3 kalvo_luce_dir_pg;  // and on characters, which it reaches slowly once it changes
out vec4 result;

const vec3 LIVELY = vec3(1.24, 1.09, 0.92);  // skin in the blue light of the sky would look grey
const float SHARPER = -0.8;  // eyes and lips are small, and would be lost in the usual size of the picture

void main() {
    vec4 own = texture(tex, uv, SHARPER) * colore;
    if (own.a < ritaglio) discard;
#ifdef SHADOW_PASS
    result = vec4(1.0);
#else
    vec3 outwards = normalize(gl_FrontFacing ? normal : -normal);
    // Only the map's own sun: a preview has lamps of its own.
    bool on_map = dot(kalvo_luce_dir, to_light[0].xyz) < -0.999;
    vec3 to_sun = on_map ? -kalvo_luce_dir_pg : to_light[0].xyz;
    float facing = clamp(dot(outwards, to_sun) * 0.8 + 0.2, 0.0, 1.0) * (1.0 - in_ombra);
    if (facing > 0.0) facing *= sunlit(outwards);
    float rim = 1.0 - max(dot(outwards, normalize(eye.xyz - place)), 0.0);
    vec3 around = ambient_on(outwards) * LIVELY * (1.0 + 1.2 * rim * rim * rim);
    vec3 second = light[1].rgb * max(dot(outwards, to_light[1].xyz), 0.0);
    vec3 seen = own.rgb * tint.rgb * (around + light[0].rgb * facing + second + lamplight(outwards));
#ifdef SEE_THROUGH
    float alpha = own.a;
#else
    float alpha = 1.0;
#endif
    result = vec4(in_fog(seen, place), alpha * tint.a);
#endif
}
#endif
