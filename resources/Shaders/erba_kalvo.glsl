shader_type spatial;
// Tufts of grass. They are lit like flat ground, so that they melt into the meadow.
#include "scene_mesh.glsl"
#include "scenery.glsl"
#include "noise.glsl"
#include "corner_light.glsl"
varying float fading;

#ifdef VERTEX
#ifdef EVERYWHERE  // it grows all over the map, and shows around the eye
#define centro eye.xz
#define colore vec3(1.0)
#else
uniform vec2 centro;  // of the round meadow
uniform vec3 colore;  // of the ground below, compared with a meadow's
#endif
uniform float raggio;  // in metres; there is no grass beyond
uniform float kalvo_notte;  // 1: it is night, and thin blades catch little of the moon

void main() {
    place_vertex();
    Placement instance = placement_at(instance_row());
    vec3 root = vec3(instance.x.w, instance.y.w, instance.z.w);
    // All stand the same way; the eye wants many.
    float turn = 6.283 * chance(root.xz * 7.0);
    vec3 blade = place - root;
    blade.xz = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * blade.xz;
    if (mesh_uv.y < 0.5) blade.xz += 0.1 * vec2(sin(eye.w * 1.9 + root.x * 0.4 + root.z * 0.3), cos(eye.w * 1.3 + root.z * 0.5));
    uv = vec2(instance_custom().x + mix(0.005, 0.12, mesh_uv.x), mesh_uv.y);  // one of eight side by side
    fading = smoothstep(0.7, 1.0, distance(root.xz, centro) / raggio);
    blade.y -= 1.2 * smoothstep(4.5, 2.0, distance(root + vec3(0.0, 1.0, 0.0), eye.xyz));  // it makes way for the eye
#ifdef PLAIN
    blade.y -= fading;  // it sinks into the ground, which costs less than to scatter it
#endif
    place = root + blade;
    if (fading >= 1.0) place = root;
#ifndef SHADOW_PASS
    float against_sun = max(dot(normalize(place - eye.xyz), to_light[0].xyz), 0.0);
    vec3 sun = light[0].rgb * sunlit_at(root + vec3(0.0, 1.7, 0.0), vec3(0.0, 1.0, 0.0)) *
               (max(to_light[0].y, 0.25) + 0.35 * against_sun * against_sun);
    vec3 arrives = ambient_on(vec3(0.0, 1.0, 0.0)) + sun + lamplight(vec3(0.0, 1.0, 0.0));
    arrives *= 1.0 - 0.35 * kalvo_notte;
    light_corner(pow(colore, vec3(2.2)) * (0.8 + 0.4 * noise(root.xz * 0.045)) * arrives);
#endif
    project();
}
#else
uniform sampler2D erba;
out vec4 result;

void main() {
    vec4 own = texture(erba, uv);
#ifdef PLAIN
    if (own.a < 0.4) discard;
#else
    if (thickened(erba, uv, own.a) < 0.42 || fading > scattered()) discard;
#endif
#ifdef SHADOW_PASS
    result = vec4(1.0);
#else
    result = vec4(in_corner_light(own.rgb), tint.a);
#endif
}
#endif
