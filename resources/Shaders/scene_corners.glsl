shader_type canvas_item;
// Less light arrives where solid things meet. This finds out how much of it does, for every other point each way; with
// SPREAD it smooths what was found, and darkens the picture by it.
#include "whole_picture.glsl"

#ifdef VERTEX
void main() { cover_picture(); }
#else
#include "scene_frame.glsl"
uniform sampler2D solid_depth;
out vec4 result;

float way_to(ivec2 point) {
    point = clamp(point, ivec2(0), textureSize(solid_depth, 0) - 1);
    return way_from_depth.y / (2.0 * texelFetch(solid_depth, point, 0).r + way_from_depth.x);
}

// Points ask in different directions. So many side by side, each way, cover all of them, and are smoothed together.
#ifdef PLAIN
const int SIDE = 2;
#else
const int SIDE = 4;
#endif

// How far away something is, from 0 to 1; most of it is for what is near. Two colours keep it.
const float HALF = 8.0;  // metres
float part_of(float way) { return way / (way + HALF); }

#ifdef SPREAD
uniform sampler2D found;  // how much light arrives, and how far away that is

void main() {
    ivec2 point = ivec2(gl_FragCoord.xy), last = textureSize(found, 0) - 1;
    float way = way_to(point), part = part_of(way), sum = 0.0, count = 0.0;
    float strict = 12.0 * (way + HALF) * (way + HALF) / (HALF * way);  // a twelfth farther is another thing
    for (int i = 0; i < SIDE * SIDE; ++i) {
        ivec2 at = clamp(((point - 1) >> 1) + 1 - SIDE / 2 + ivec2(i % SIDE, i / SIDE), ivec2(0), last);
        vec3 there = texelFetch(found, at, 0).rgb;
        float alike = max(1.0 - strict * abs(there.g + there.b / 255.0 - part), 0.001);
        sum += there.r * alike;
        count += alike;
    }
    result = vec4(vec3(sum / count), 1.0);
}
#else
uniform int samples;
uniform float pixels_per_metre;  // one metre before the eye

vec3 place_of(ivec2 point) {  // from the eye
    vec2 at = (vec2(point) + 0.5) / vec2(textureSize(solid_depth, 0)) * 2.0 - 1.0;
    return way_to(point) * (ahead.xyz + at.x * across.xyz + at.y * upwards.xyz);
}

// To the neighbour that belongs to the same thing.
vec3 along(ivec2 point, ivec2 side, vec3 here) {
    vec3 onwards = place_of(point + side) - here, back = here - place_of(point - side);
    return dot(onwards, onwards) < dot(back, back) ? onwards : back;
}

void main() {
    float reach = 0.4 + 0.09 * float(samples);  // metres; few can't cover much
    ivec2 cell = ivec2(gl_FragCoord.xy), point = 2 * cell;
    vec3 here = place_of(point);
    float way = length(here), pixels = min(pixels_per_metre * reach / way, 200.0);
    vec3 outwards = normalize(cross(along(point, ivec2(1, 0), here), along(point, ivec2(0, 1), here)));
    int own = SIDE * (cell.x % SIDE) + cell.y % SIDE;
    float turn = float((5 * own) & (SIDE * SIDE - 1)) * 6.2832 / float(SIDE * SIDE), sum = 0.0;
    for (int i = 0; i < samples; ++i) {
        float angle = turn + 2.4 * float(i), far = pixels * (float(i) + 0.5) / float(samples);
        vec3 path = place_of(point + ivec2(far * vec2(cos(angle), sin(angle)))) - here;
        float near = dot(path, path);
        float above = max(dot(path, outwards) * inversesqrt(near + 0.0001) - 0.15, 0.0);
        sum += above * max(1.0 - near / (reach * reach), 0.0);
    }
    float seen = (1.0 - fog.w * fog_before(eye.xyz + here, way)) * smoothstep(1.0, 5.0, pixels);
    float light = max(1.0 - (2.0 + 0.05 * float(samples)) * seen * sum / float(samples), 0.35);
    float part = 255.0 * part_of(way_to(point));
    result = vec4(light, floor(part) / 255.0, fract(part), 1.0);
}
#endif
#endif
