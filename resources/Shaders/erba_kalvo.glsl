shader_type spatial;
// Tufts of grass. They are lit like the ground they stand on, so that they melt into the meadow.
#include "scene_mesh.glsl"
#include "scenery.glsl"
#include "noise.glsl"
#include "meadow.glsl"
#include "corner_light.glsl"
varying float fading;

#ifdef VERTEX
uniform sampler2D erba;  // tufts, as tuft.h tells
#ifdef EVERYWHERE  // it grows all over the map, and shows around the eye
#define centro eye.xz
#else
uniform vec2 centro;  // of the round meadow
uniform vec2 base;    // the corner of the map
uniform sampler2D tile_map;
uniform vec4 ciuffi[32];  // by the tile below: the tufts' colour, and their row
uniform float sunk;       // metres of the picture that usually are in the earth
#endif
uniform float raggio;  // in metres; there is no grass beyond
uniform float kalvo_notte;  // 1: it is night, or dark clouds hide the sky

// Where the tuft's corner lies above its place on the ground, and in its picture.
struct Corner { vec3 at; float from_left, from_top; };

// Two upright sheets that cross. In a meadow the lawn is open here, and in drifts there the grass rises out of it.
Corner upright(mat2 turned, vec2 to_eye, vec2 wind, float tall, float other, bool meadow) {
    Corner corner = Corner(mesh_position, mix(0.04, 0.96, mesh_uv.x), mesh_uv.y);
    corner.at.xz = turned * corner.at.xz;
#ifndef EVERYWHERE
    const float HEIGHT = 1.6, NEEDED = 0.4;  // metres; of what is in the earth, so much may come to light
    float shown = meadow ? 0.32 + 0.6 * tall + 0.3 * other * tall : 0.55 + 0.6 * tall + 0.25 * other;
    corner.at.xz *= 0.95 + 0.4 * tall;
    corner.at.y = (corner.from_top < 0.5 ? sunk + (HEIGHT - sunk) * shown : sunk - NEEDED) - instance_custom().w;
    corner.from_top = min(corner.from_top, 1.0 - (sunk - NEEDED / shown) / HEIGHT);
#endif
    vec2 along = normalize(corner.at.xz);
    corner.at.y -= smoothstep(0.3, 0.2, abs(along.x * to_eye.y - along.y * to_eye.x));  // from its side it were a line
    if (mesh_uv.y < 0.5) corner.at.xz += 0.1 * wind;
    return corner;
}

// A bush or flowers: two sheets, one behind the other, that turn to the eye and lean back as far as it looks down on
// them. So one sees them round from everywhere, and upright on slopes.
Corner round_plant(vec3 root, vec2 to_eye, vec2 wind, float own, float size) {
    const float ABOVE = 0.7, BELOW = 0.25, HEIGHT = 1.6;  // metres of the picture, seen from the ground
    const float EMPTY = 0.15, WIDE = 1.2;                 // at both its sides; what lies between
    bool behind = abs(mesh_position.z) > 0.0, top = mesh_uv.y < 0.5;
    float looks_down = clamp((eye.y - root.y) / distance(eye.xyz, root), 0.0, 0.7);
    float up = top ? ABOVE : -BELOW;
    vec2 aside = vec2(to_eye.y, -to_eye.x) * (mesh_uv.x - 0.5 + (behind ? 0.4 * own - 0.2 : 0.0)) * WIDE;
    vec2 back = to_eye * (up * looks_down + (behind ? 0.3 : 0.0));
    vec2 at = aside - back + (top ? 0.05 * wind : vec2(0.0));
    return Corner(size * vec3(at.x, up * sqrt(1.0 - looks_down * looks_down), at.y),
                  mix(EMPTY, 1.0 - EMPTY, mesh_uv.x), (ABOVE - up) / HEIGHT);
}

void main() {
    const float PLAIN_ONES = 5.0, ALL = 8.0, HEATH = 1.0;
    place_vertex();
    Placement instance = placement_at(instance_row());
    vec3 root = vec3(instance.x.w, instance.y.w, instance.z.w);
#ifdef EVERYWHERE
    vec2 at = root.xz;
    vec4 kind = vec4(1.0, 1.0, 1.0, 0.0);
#else
    vec2 at = root.xz - base;
    vec4 kind = ciuffi[int(texelFetch(tile_map, ivec2(at), 0).r * 255.0 + 0.5) & 31];
    root.y += instance_custom().w;
#endif
    vec4 look = instance_color();  // of this tuft, see tuft.h
    float own = look.x, other = fract(own * 37.0), tall = look.y, drift = look.z, column = instance_custom().x;
    bool meadow = kind.w < 0.5, blooms = column >= PLAIN_ONES;
    vec2 slope = instance_custom().yz;  // the way the ground faces; tufts climb with it
    vec3 facing = vec3(slope.x, sqrt(max(1.0 - dot(slope, slope), 0.2)), slope.y);
    mat2 turned = mat2(cos(6.283 * own), sin(6.283 * own), -sin(6.283 * own), cos(6.283 * own));
    vec2 to_eye = normalize(eye.xz - root.xz);
    vec2 wind = vec2(sin(eye.w * 1.9 + root.x * 0.4 + root.z * 0.3), cos(eye.w * 1.3 + root.z * 0.5));
    Corner corner;
    bool heather = kind.w == HEATH && abs(column - 4.5) > 1.0, is_round = heather || meadow && blooms;
    float size = heather ? 0.8 + 0.5 * tall : 0.55 + 0.3 * drift + 0.3 * other;
    if (is_round) corner = round_plant(root, to_eye, wind, own, size);
    else corner = upright(turned, to_eye, wind, tall, other, meadow);
#ifdef EVERYWHERE
    corner.at *= length(vec3(instance.x.x, instance.y.x, instance.z.x));  // each is as large as it was planted
#endif
    vec2 pictures = vec2(ALL, floor(ALL * float(textureSize(erba, 0).y) / float(textureSize(erba, 0).x) + 0.5));
    vec2 in_picture = vec2(corner.from_left, mix(0.01, 0.99, corner.from_top));
    uv = (vec2(column, kind.w) + in_picture) / max(pictures, 1.0);
    fading = smoothstep(0.7, 1.0, distance(root.xz, centro) / raggio);
    vec3 blade = corner.at;
    if (!is_round) blade.xz *= smoothstep(0.4, 0.9, facing.y);  // a wide one would stretch down a steep slope
    blade.y -= 1.2 * smoothstep(4.5, 2.0, distance(root, eye.xyz));  // it makes way for the eye
#ifdef PLAIN
    blade.y -= fading;  // it sinks into the ground, which costs less than to scatter it
#endif
    vec2 across = vec2(to_eye.y, -to_eye.x);
    vec2 foot = is_round ? 0.6 * dot(blade.xz, across) * across : blade.xz;  // round ones stay upright
    float climbs = -dot(slope, foot) / facing.y;
    blade.y += climbs;
    place = root + blade;
    bool spare = heather && abs(mesh_position.z) > 0.0;  // one sheet is enough for a whole bush
    if (fading >= 1.0 || spare) place = root;
#ifndef SHADOW_PASS
    float against_sun = max(dot(normalize(place - eye.xyz), to_light[0].xyz), 0.0);
    float shaded = sunlit_at(vec3(place.x, root.y + climbs + 0.15, place.z), facing);
    vec3 sun = light[0].rgb * between_clouds(place) * shaded *
               (max(dot(facing, to_light[0].xyz), 0.0) + 0.2 * against_sun * against_sun);
    vec3 around = (ambient_above.rgb + ambient_below.rgb) * (0.5 * vec3(1.28, 1.34, 1.44));  // as on the ground
    vec3 stains = meadow_tint(at);
    if (!meadow) stains = vec3(stains.g * (1.0 - 0.35 * kalvo_notte));  // ferns and heather are dark inside
    else if (blooms) stains = vec3(1.0);  // white stays white
    else stains *= pow(kind.rgb, vec3(2.2));
    light_corner(stains * (around + sun + lamplight(facing)));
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
