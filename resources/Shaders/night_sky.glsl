shader_type spatial;
// The moon and the stars: behind everything that stands in the world, and before the air that colours the sky.
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() {
    place_vertex();
    gl_Position.z = gl_Position.w;
}
#else
#include "noise.glsl"
uniform vec3 shine;
uniform float opacity;
out vec4 result;

void main() {
    float seas = smoothstep(0.45, 0.7, noise(normal.xy * 3.0 + 5.0) * 0.7 + noise(normal.xy * 7.0) * 0.3);
    float covered = smoothstep(1.0, 3.0, sky_glow.z);  // by clouds
    result = vec4(shine * (1.0 - 0.35 * seas), opacity * (1.0 - covered));
}
#endif
