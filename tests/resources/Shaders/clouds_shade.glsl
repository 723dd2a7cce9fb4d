shader_type spatial;
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() { place_vertex(); }
#else
out vec4 result;
void main() { result = vec4(vec3(between_clouds(place)), 1.0); }
#endif
