// What the shader of a material begins with. It places the vertices in the world:
//
//     shader_type spatial;
//     #include "scene_mesh.glsl"
//     #ifdef VERTEX
//     void main() { place_vertex(); }
//     #else
//     uniform sampler2D tex;
//     out vec4 result;
//     void main() { result = vec4(in_fog(texture(tex, uv).rgb * light_on(normalize(normal)), place), tint.a); }
//     #endif
//
// FOUR_BONES or EIGHT_BONES is set for meshes that move with bones, CUT_OUT and ADDED for these kinds of Alpha, and
// SHADOW_PASS while only the shape counts.
#include "scene_frame.glsl"
varying vec3 place;
varying vec3 normal;
varying vec2 uv;
varying vec4 tint;
#include "scene_light.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 mesh_position;
layout(location = 1) in vec3 mesh_normal;
layout(location = 2) in vec2 mesh_uv;
layout(location = 3) in vec4 mesh_color;
layout(location = 4) in vec2 mesh_uv2;
layout(location = 5) in vec4 mesh_tangent;
layout(location = 6) in uvec4 bones;
layout(location = 7) in vec4 weights;
layout(location = 8) in uvec4 more_bones;
layout(location = 9) in vec4 more_weights;

uniform sampler2D frame_data;
uniform int first_instance;
invariant gl_Position;

vec4 data_row(int row) { return texelFetch(frame_data, ivec2(row & 1023, row >> 10), 0); }

// Three rows of a matrix whose last one is 0 0 0 1.
struct Placement { vec4 x; vec4 y; vec4 z; };
Placement placement_at(int row) { return Placement(data_row(row), data_row(row + 1), data_row(row + 2)); }
vec3 moved(Placement by, vec3 point) {
    vec4 p = vec4(point, 1.0);
    return vec3(dot(by.x, p), dot(by.y, p), dot(by.z, p));
}
// Normals stay upright on things that are scaled more to one side than to another.
vec3 turned(Placement by, vec3 direction) {
    vec3 across = cross(by.y.xyz, by.z.xyz);
    float mirrored = sign(dot(by.x.xyz, across));
    return mirrored * vec3(dot(across, direction), dot(cross(by.z.xyz, by.x.xyz), direction),
                           dot(cross(by.x.xyz, by.y.xyz), direction));
}

int instance_row() { return first_instance + 6 * gl_InstanceID; }
vec4 instance_color() { return data_row(instance_row() + 3); }
vec4 instance_custom() { return data_row(instance_row() + 4); }

void add_bone(inout Placement sum, int first_row, uint bone, float weight) {
    Placement one = placement_at(first_row + 3 * int(bone));
    sum.x += one.x * weight;
    sum.y += one.y * weight;
    sum.z += one.z * weight;
}

void project() {  // again, by shaders that have moved `place`
    gl_Position = to_picture * vec4(place, 1.0);
#ifdef SHADOW_PASS
    gl_Position.z = max(gl_Position.z, -gl_Position.w);  // also what stands between the light and its picture
#endif
}

void place_vertex() {
    vec3 point = mesh_position, direction = mesh_normal;
#if defined(FOUR_BONES) || defined(EIGHT_BONES)
    int first_bone = int(data_row(instance_row() + 5).x);
    if (first_bone >= 0) {
        Placement pose = Placement(vec4(0.0), vec4(0.0), vec4(0.0));
        for (int i = 0; i < 4; ++i) add_bone(pose, first_bone, bones[i], weights[i]);
#ifdef EIGHT_BONES
        for (int i = 0; i < 4; ++i) add_bone(pose, first_bone, more_bones[i], more_weights[i]);
#endif
        point = moved(pose, point);
        direction = turned(pose, direction);
    }
#endif
    Placement instance = placement_at(instance_row());
    place = moved(instance, point);
    normal = normalize(turned(instance, direction));
    uv = mesh_uv;
    tint = mesh_color * instance_color();
    project();
}
#endif
