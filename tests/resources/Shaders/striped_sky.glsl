shader_type sky;
#include "scene_sky.glsl"
#ifdef VERTEX
void main() { place_sky(); }
#else
uniform vec3 color;
out vec4 result;
void main() { result = sky_point(color * step(0.0, direction.x)); }
#endif
