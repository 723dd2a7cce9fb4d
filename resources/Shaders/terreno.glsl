shader_type spatial;
// The ground of older maps: one picture tells how much there is of each of four others.
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() { place_vertex(); }
#else
uniform sampler2D texture_0;
uniform sampler2D texture_1;
uniform sampler2D texture_2;
uniform sampler2D texture_3;
uniform float texture_scala;  // how often they repeat
#ifdef SPLAT
uniform sampler2D splatmap;
#endif
uniform vec3 seasonal_tint;
uniform float seasonal_tint_strength;
out vec4 result;

void main() {
    vec4 share = vec4(0.0, 1.0, 0.0, 0.0);
#ifdef SPLAT
    share = texture(splatmap, uv);
    share /= max(dot(share, vec4(1.0)), 0.01);
#endif
    vec2 at = uv * texture_scala;
    vec3 color = texture(texture_0, at).rgb * share.r + texture(texture_1, at).rgb * share.g +
                 texture(texture_2, at).rgb * share.b + texture(texture_3, at).rgb * share.a;
    color *= mix(vec3(1.0), seasonal_tint, seasonal_tint_strength);
    result = vec4(in_fog(color * light_on(normalize(normal)), place), tint.a);
}
#endif
