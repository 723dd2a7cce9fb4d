// What all shaders of the interface share. One that fills a rectangle of its own looks like this:
//
//     shader_type canvas_item;
//     #include "canvas_item.glsl"
//     #ifndef VERTEX
//     uniform float progress;
//     void main() { show(color * step(at.x, progress)); }
//     #endif
varying vec2 at;           // 0 to 1 across the rectangle; in pixels across the texture of a picture
varying vec2 from_middle;  // in pixels
varying vec2 pixel;        // of the screen, from its top left corner
varying vec4 color;        // its tint; all colours are multiplied by their alpha
flat varying vec4 edge;
flat varying vec4 box;      // half its size, radius, width of its border
flat varying vec4 picture;  // what may be read of the texture

#ifdef VERTEX

layout(location = 0) in vec2 corner_position;
layout(location = 1) in vec2 corner_from_middle;
layout(location = 2) in vec2 corner_at;
layout(location = 3) in vec4 corner_color;
layout(location = 4) in vec4 corner_edge;
layout(location = 5) in vec4 corner_box;
layout(location = 6) in vec4 corner_picture;
uniform vec2 screen_size;

vec4 unpacked(vec4 packed_color) {
    vec4 tint = packed_color / 4096.0;
    return vec4(tint.rgb * tint.a, tint.a);
}

void main() {
    at = corner_at;
    from_middle = corner_from_middle;
    pixel = corner_position;
    color = unpacked(corner_color);
    edge = unpacked(corner_edge);
    box = corner_box / 8.0;
    picture = corner_picture;
    gl_Position = vec4(corner_position / screen_size * vec2(2, -2) + vec2(-1, 1), 0, 1);
}

#else

uniform vec3 circle;  // its middle and radius: nothing shows outside
uniform float time;   // seconds
out vec4 shown;

void show(vec4 seen) {
    float inside = clamp(circle.z - distance(pixel, circle.xy) + 0.5, 0.0, 1.0);
    shown = vec4(min(seen.rgb, seen.a), seen.a) * inside;
}

#endif
