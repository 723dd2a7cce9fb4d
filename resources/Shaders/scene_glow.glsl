shader_type canvas_item;
// Spreads light over its surroundings, see GlowPicture.
#include "whole_picture.glsl"

#ifdef VERTEX
void main() { cover_picture(); }
#else
uniform sampler2D light;
uniform float threshold;  // darker light doesn't count...
uniform float bloom;      // ...but for this part of it
uniform float share;
out vec4 result;

vec3 counted(vec2 offset) {
    vec3 here = clamp(texture(light, uv + offset / vec2(textureSize(light, 0))).rgb, 0.0, 12.0);
    float brightest = max(here.r, max(here.g, here.b));
    return here * max(bloom, clamp(brightest - threshold, 0.0, 1.0));
}

void main() {
    vec3 sum = 2.0 * counted(vec2(0.0)) + counted(vec2(-1.0, -1.0)) + counted(vec2(1.0, -1.0)) +
               counted(vec2(-1.0, 1.0)) + counted(vec2(1.0, 1.0));
    result = vec4(sum / 6.0 * share, 1.0);
}
#endif
