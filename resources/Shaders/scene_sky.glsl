// What the shader of a sky begins with:
//
//     shader_type sky;
//     #include "scene_sky.glsl"
//     #ifdef VERTEX
//     void main() { place_sky(); }
//     #else
//     uniform sampler2D faccia_top;
//     out vec4 result;
//     void main() { result = sky_point(texture(faccia_top, normalize(direction).xz).rgb); }
//     #endif
#include "scene_frame.glsl"
varying vec3 direction;  // from the eye, of any length

#ifdef VERTEX
layout(location = 0) in vec3 corner;
uniform sampler2D frame_data;
uniform int first_instance;

void place_sky() {
    direction = ahead.xyz + across.xyz * corner.x + upwards.xyz * corner.y;
    gl_Position = vec4(corner.xy, 1.0, 1.0);  // behind everything
}
#else
// The finished point. Fog lies over the sky as a low layer, so the horizon is hidden first.
vec4 sky_point(vec3 light) {
    const float HIGH = 300.0;
    vec3 towards = normalize(direction);
    float way = way_in_fog(HIGH / max(towards.y, 0.01), HIGH);
    return vec4(mixed_with_fog(light, fog_towards(towards), fog_over(way) * fog_ground.z), 1.0);
}
#endif
