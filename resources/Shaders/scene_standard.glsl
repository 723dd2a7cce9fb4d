shader_type spatial;
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() {
    place_vertex();
}
#else
uniform sampler2D tex;
uniform vec4 color;
uniform vec3 emission;
uniform float lit;     // 0: the same in every light
uniform float solid;   // 1: nothing shines through the texture's holes
uniform float cut_at;
#if defined(NEAR_FADE) && !defined(SHADOW_PASS)
uniform vec2 near_fade;  // where it begins, 1 / length
// How much of it one sees this close. Solid things lose points instead.
float shown_near_eye() {
    float shown = clamp((distance(place, eye.xyz) - near_fade.x) * near_fade.y, 0.0, 1.0);
    if (solid < 0.5) return shown;
    float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    if (shown <= grain) discard;
    return 1.0;
}
#else
float shown_near_eye() { return 1.0; }
#endif
out vec4 result;

void main() {
#if defined(SHADOW_PASS) && !defined(CUT_OUT)
    result = vec4(1.0);
#else
    float shown = shown_near_eye();
    vec4 own = texture(tex, uv) * color;
#ifdef CUT_OUT
    if (own.a < cut_at) discard;
#endif
    vec3 outwards = normalize(gl_FrontFacing ? normal : -normal);
    vec3 seen = own.rgb * tint.rgb * mix(vec3(1.0), light_on(outwards), lit) + emission;
    result = vec4(in_fog(seen, place), mix(own.a, 1.0, solid) * tint.a * shown);
#endif
}
#endif
