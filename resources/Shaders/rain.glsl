shader_type spatial;
// Rain that falls aslant. Near the eye one hardly sees a drop, further away many become a veil. The mesh only says where
// each drop is among those that fall together.
#include "scene_mesh.glsl"
varying vec3 shine;
#ifdef VERTEX
#include "noise.glsl"
uniform vec3 falls;  // the way
uniform float opacity;

void main() {
    Placement instance = placement_at(instance_row());
    vec3 middle = vec3(instance.x.w, instance.y.w, instance.z.w) + mesh_position * instance.x.x;
    float luck = chance(mesh_position.xz * 7.0), way = distance(eye.xyz, middle);
    vec3 along = normalize(falls + vec3(0.06, 0.0, 0.06) * (luck - 0.5));
    vec3 aside = normalize(cross(along, eye.xyz - middle));
    vec2 size = vec2(max(0.003, 0.0005 * way), mix(0.2, 0.55, luck));  // no thinner than a point of the picture
    place = middle + aside * (mesh_uv.x * 2.0 - 1.0) * size.x + along * (mesh_uv.y * 2.0 - 1.0) * size.y;
    normal = vec3(0.0, 1.0, 0.0);
    uv = mesh_uv;
    tint = vec4(1.0, 1.0, 1.0, opacity * instance_color().a * mix(0.2, 0.8, luck * luck) * smoothstep(2.0, 20.0, way));
    project();
    shine = ambient_above.rgb * 1.1 + light[0].rgb * 0.3;
}
#else
out vec4 result;

void main() {
    float soft = min(3.0 * min(uv.y, 1.0 - uv.y), 1.0);  // towards both ends
    result = vec4(in_fog(shine, place), tint.a * soft);
}
#endif
