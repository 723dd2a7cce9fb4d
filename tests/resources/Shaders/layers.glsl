shader_type spatial;
// Each instance shows the layer that it asks for.
#include "scene_mesh.glsl"
varying float layer;
#ifdef VERTEX
void main() {
    place_vertex();
    layer = instance_custom().x;
}
#else
uniform sampler2DArray pictures;
out vec4 result;
#ifdef WITHOUT_PICTURE
void main() { result = tint; }
#else
void main() { result = texture(pictures, vec3(uv, layer)) * tint; }
#endif
#endif
