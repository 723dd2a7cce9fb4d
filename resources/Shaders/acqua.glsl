shader_type spatial;
// The water of older maps: one plain, as deep everywhere.
#include "scene_mesh.glsl"

#ifdef VERTEX
void main() { place_vertex(); }
#else
#include "water.glsl"
out vec4 result;

void main() { result = water(1.0, vec3(0.0)); }
#endif
