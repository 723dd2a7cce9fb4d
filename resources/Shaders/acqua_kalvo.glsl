shader_type spatial;
// Lakes and lava. The colour's alpha tells how deep it is: 0 at the shore, 0.8 from a metre and a half on.
#include "scene_mesh.glsl"

#ifdef VERTEX
void main() { place_vertex(); }
#else
#include "water.glsl"
uniform sampler2D tex;   // one of thirty pictures: a net of light
uniform float lava;
out vec4 result;

void main() {
    vec3 shown = texture(tex, place.xz * 0.17).rgb;
    if (lava > 0.5) result = vec4(in_fog(shown * 1.6, place), smoothstep(0.0, 0.12, tint.a));  // it shines by itself
    else result = water(tint.a, shown);
}
#endif
