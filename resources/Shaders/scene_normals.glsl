shader_type spatial;
// The way that surfaces face, for developers.
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() { place_vertex(); }
#else
out vec4 result;
void main() {
    vec3 color = normalize(normal) * 0.5 + 0.5;
    result = vec4(pow(color, vec3(2.2)), 1.0);
}
#endif
