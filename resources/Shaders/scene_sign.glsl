shader_type spatial;
// Labels and sprites, see engine/scene/sign.h. Each instance shows a part of the picture.
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() {
    place_vertex();
    vec4 part = instance_custom();
    uv = mix(part.xy, part.zw, mesh_uv);
}
#else
#include "as_seen.glsl"
uniform sampler2D tex;
out vec4 result;

void main() {
    vec4 own = texture(tex, uv);
#ifdef LETTERS
    own.rgb = vec3(1.0);  // alpha tells how much they cover
#endif
    result = own * tint;
#ifdef IN_FOG
    result.rgb = in_fog(result.rgb, place);
#endif
#ifdef ON_TOP
    result.rgb = as_seen(result.rgb);  // the picture is finished already
#endif
}
#endif
