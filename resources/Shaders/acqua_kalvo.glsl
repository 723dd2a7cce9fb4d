shader_type spatial;
// Lakes and lava. The colour's alpha tells how deep it is: 0.5 at the shore, 1 from two metres on, less on land.
#include "scene_mesh.glsl"

#ifdef VERTEX
void main() { place_vertex(); }
#else
#include "water.glsl"
uniform sampler2D tex;   // one of thirty pictures: a net of light
uniform float lava;
uniform float sunk;      // by which part of two metres the water stands lower now
out vec4 result;

void main() {
    float metres = 2.0 * (2.0 * tint.a - 1.0 - sunk);
    vec3 shown = texture(tex, place.xz * 0.17).rgb;
    if (lava > 0.5) result = vec4(in_fog(shown * 1.6, place), smoothstep(0.0, 0.1, metres));  // it shines by itself
    else result = water(metres, shown);
}
#endif
