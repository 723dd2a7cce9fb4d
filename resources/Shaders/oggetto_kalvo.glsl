shader_type spatial;
// What stands on a map and never moves, lit by the sun of its scenery. With SHADOWS it lies in those of others, too.
#include "scene_mesh.glsl"
uniform vec3 kalvo_oggetti_diffusa;  // as a map's record has it

#ifdef VERTEX
void main() { place_vertex(); }
#else
uniform sampler2D tex;
uniform float ritaglio;  // points that are less opaque are left out; -1: none
out vec4 result;

void main() {
    vec4 own = texture(tex, uv);
    if (own.a < ritaglio) discard;
#ifdef SHADOW_PASS
    result = vec4(1.0);
#else
    vec3 outwards = normalize(gl_FrontFacing ? normal : -normal);
    vec3 around = mix(ambient_below.rgb, ambient_above.rgb, outwards.y * 0.5 + 0.5) * tint.rgb;
    float facing = max(dot(outwards, to_light[0].xyz), 0.0);
#ifdef SHADOWS
    if (facing > 0.0) facing *= sunlit(outwards);
#endif
    vec3 sun = pow(kalvo_oggetti_diffusa, vec3(2.2)) * light[0].w * facing * mix(tint.rgb, vec3(1.0), 0.7);
    result = vec4(in_fog(own.rgb * (around + 1.2 * sun + lamplight(outwards)), place), tint.a);
#endif
}
#endif
