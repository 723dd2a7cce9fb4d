shader_type spatial;
// Spots on the ground, with an uneven edge.
#include "scene_mesh.glsl"
#include "noise.glsl"
varying vec2 own;  // how much it shines by itself, and chance
#ifdef VERTEX
void main() {
    place_vertex();
    own = instance_custom().xy;
}
#else
out vec4 result;
void main() {
    vec2 from_middle = uv * 2.0 - 1.0;
    float uneven = 0.5 * noise(from_middle * 3.0 + own.y * 50.0) + 0.25 * noise(from_middle * 9.0 + own.y * 50.0);
    float inside = 1.0 - smoothstep(0.45, 0.65, length(from_middle) - uneven * 0.5 + 0.1);
    result = vec4(in_fog(tint.rgb * (light_on(normalize(normal)) + own.x), place), tint.a * inside);
}
#endif
