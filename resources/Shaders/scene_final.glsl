shader_type canvas_item;
// The last step of the 3D scene: amounts of light become colours as one sees them. With FINISHED they are worked on,
// as struct Finish says.
#include "whole_picture.glsl"

#ifdef VERTEX
void main() { cover_picture(); }
#else
uniform sampler2D scene;
out vec4 result;

#include "as_seen.glsl"

#ifdef FINISHED
uniform sampler2D glow;
uniform float glow_intensity;
uniform float exposure;
uniform float white;  // 0: linear tones
uniform vec3 correction;  // brightness, contrast, saturation
uniform float gamma;  // below 1 dark parts get brighter
uniform sampler2D color_table;
uniform float table_size;  // 0: there is none

// Much like film: a soft foot, a nearly straight middle, and bright light that never quite becomes white.
vec3 filmic(vec3 x) {
    x *= 2.0;
    return (x * (0.22 * x + 0.03) + 0.002) / (x * (0.22 * x + 0.3) + 0.06) - 0.0333;
}

vec3 from_table(vec3 color) {
    vec3 cell = color * (table_size - 1.0);
    float square = min(floor(cell.b), table_size - 2.0);
    vec2 at = (cell.rg + 0.5) / vec2(table_size * table_size, table_size);
    return mix(texture(color_table, at + vec2(square / table_size, 0.0)).rgb,
               texture(color_table, at + vec2((square + 1.0) / table_size, 0.0)).rgb, cell.b - square);
}

vec3 finished(vec3 light) {
    light = max(light + texture(glow, uv).rgb * glow_intensity, 0.0) * exposure;
    if (white > 0.0) light = max(filmic(light) / filmic(vec3(white)), 0.0);
    vec3 color = as_seen(min(light, 1.0)) * correction.x;
    color = mix(vec3(0.5), color, correction.y);
    color = clamp(mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, correction.z), 0.0, 1.0);
    if (table_size > 0.0) color = from_table(color);
    return pow(color, vec3(gamma));
}
#else
vec3 finished(vec3 light) { return as_seen(light); }
#endif

void main() {
    vec4 light = texture(scene, uv);
    // Half covered points have half the light, and the interface wants half their colour.
    result = vec4(finished(light.rgb / max(light.a, 0.001)) * light.a, light.a);
}
#endif
