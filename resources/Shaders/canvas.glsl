shader_type canvas_item;
// Boxes, pictures and texts. Each way of filling a quad has a program of its own, see drawing.h.
#include "canvas_item.glsl"
#ifndef VERTEX

uniform sampler2D sheet;

// Of a rounded box; negative inside.
float distance_to_edge() {
    vec2 beyond = abs(from_middle) - box.xy + box.z;
    return length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - box.z;
}

// Never shows what lies beside the picture.
vec4 picture_at(vec2 place) {
    vec2 inside = clamp(place, picture.xy + 0.5, picture.zw - 0.5);
    return texture(sheet, inside / vec2(textureSize(sheet, 0)));
}

#if defined(TILES)
vec4 filling() { return picture_at(picture.xy + mod(at - picture.xy, picture.zw - picture.xy)); }
#elif defined(SHARP)
vec4 filling() { return picture_at(floor(at) + 0.5); }
#elif defined(REDUCED)
vec4 filling() {  // mixes what falls into one pixel of the screen
    vec2 right = dFdx(at) / 4.0, down = dFdy(at) / 4.0;
    return (picture_at(at - right - down) + picture_at(at + right - down) +
            picture_at(at - right + down) + picture_at(at + right + down)) / 4.0;
}
#else
vec4 filling() { return picture.z > 0.0 ? picture_at(at) : vec4(1); }
#endif

#if defined(SHADOW)
void main() {
    float near = clamp(1.0 - distance_to_edge() / box.w, 0.0, 1.0);
    show(color * near * near);
}
#elif defined(ARC)
void main() {
    vec2 point = vec2(abs(from_middle.x), from_middle.y);
    vec2 end = picture.xy / 32000.0;  // sine and cosine
    bool past_end = end.y * point.x > end.x * point.y;
    float away = past_end ? distance(point, end * box.z) : abs(length(point) - box.z);
    show(color * clamp(box.w - away + 0.5, 0.0, 1.0));
}
#elif defined(TURN)
void main() {
    const float TURN_ANGLE = 6.2831853;
    float angle = mod(atan(from_middle.x, -from_middle.y), TURN_ANGLE);
    float before_end = (box.w / 4000.0 * TURN_ANGLE - angle) * length(from_middle);
    show(color * filling() * clamp(before_end + 0.5, 0.0, 1.0));
}
#else
void main() {
    float away = distance_to_edge();
    float in_edge = box.w > 0.0 ? clamp(away + box.w + 0.5, 0.0, 1.0) : 0.0;
    show(mix(color * filling(), edge, in_edge) * clamp(0.5 - away, 0.0, 1.0));
}
#endif
#endif
