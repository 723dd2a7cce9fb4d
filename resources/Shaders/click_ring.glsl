shader_type canvas_item;
// A ring that grows and fades where the player has clicked.
#include "canvas_item.glsl"
#ifndef VERTEX
uniform float progress;  // 0 to 1
uniform vec4 ring_color;

void main() {
    float from_ring = abs(distance(at, vec2(0.5)) - (0.1 + 0.4 * progress));
    float alpha = (1.0 - smoothstep(0.025, 0.05, from_ring)) * (1.0 - progress) * ring_color.a;
    show(color * vec4(ring_color.rgb * alpha, alpha));
}
#endif
