shader_type canvas_item;
// A finished picture on more points than it has: differences between its points grow, though none gets brighter or
// darker than its neighbours.
#include "whole_picture.glsl"

#ifdef VERTEX
void main() { cover_picture(); }
#else
uniform sampler2D picture;
uniform float sharpness;
out vec4 result;

void main() {
    vec2 point = 1.0 / vec2(textureSize(picture, 0));
    vec4 here = texture(picture, uv);
    vec4 a = texture(picture, uv - vec2(point.x, 0.0)), b = texture(picture, uv + vec2(point.x, 0.0));
    vec4 c = texture(picture, uv - vec2(0.0, point.y)), d = texture(picture, uv + vec2(0.0, point.y));
    vec4 sharp = here + (here - 0.25 * (a + b + c + d)) * 2.0 * sharpness;
    result = clamp(sharp, min(here, min(min(a, b), min(c, d))), max(here, max(max(a, b), max(c, d))));
}
#endif
