shader_type canvas_item;
// Finds the stairs that slanting edges have in a finished picture, and blurs them along the edge.
#include "whole_picture.glsl"

#ifdef VERTEX
void main() { cover_picture(); }
#else
uniform sampler2D picture;
out vec4 result;

float brightness(vec4 color) { return dot(color.rgb, vec3(0.3, 0.59, 0.11)); }

void main() {
    vec2 point = 1.0 / vec2(textureSize(picture, 0));
    vec4 here = texture(picture, uv);
    float own = brightness(here);
    float a = brightness(texture(picture, uv + point * vec2(-1.0, -1.0)));
    float b = brightness(texture(picture, uv + point * vec2(1.0, -1.0)));
    float c = brightness(texture(picture, uv + point * vec2(-1.0, 1.0)));
    float d = brightness(texture(picture, uv + point * vec2(1.0, 1.0)));
    float least = min(own, min(min(a, b), min(c, d))), most = max(own, max(max(a, b), max(c, d)));
    if (most - least < max(0.06, most * 0.15)) {
        result = here;
        return;
    }
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    float steep = min(abs(along.x), abs(along.y)) + max((a + b + c + d) / 32.0, 0.008);
    along = clamp(along / steep, -6.0, 6.0) * point;
    vec4 near = 0.5 * (texture(picture, uv - along / 6.0) + texture(picture, uv + along / 6.0));
    vec4 far = 0.5 * near + 0.25 * (texture(picture, uv - along / 2.0) + texture(picture, uv + along / 2.0));
    float found = brightness(far);
    result = found < least || found > most ? near : far;  // beyond the edge something else begins
}
#endif
