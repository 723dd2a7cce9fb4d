shader_type spatial;
// The moon and the stars: behind everything that stands in the world, and before the air that colours the sky.
#include "scene_mesh.glsl"
#ifdef VERTEX
void main() {
    place_vertex();
#ifdef MOON
    // A ball at the side of a wide picture looks like an egg. So this one is drawn flat, as large as in the middle.
    Placement ball = placement_at(instance_row());
    vec3 middle = vec3(ball.x.w, ball.y.w, ball.z.w), way = normalize(middle - eye.xyz), from_middle = place - middle;
    vec3 aside = normalize(cross(way, vec3(0.0, 1.0, 0.0)));
    float near = dot(way, normalize(ahead.xyz));
    place = middle + near * (dot(from_middle, aside) * normalize(across.xyz) +
                             dot(from_middle, cross(aside, way)) * normalize(upwards.xyz));
    project();
#endif
    gl_Position.z = gl_Position.w;
}
#else
#include "clouds.glsl"
uniform vec3 shine;
uniform float opacity;
out vec4 result;

void main() {
    vec3 way = normalize(place - eye.xyz), aside = normalize(cross(way, vec3(0.0, 1.0, 0.0)));
    vec2 face = vec2(dot(normal, aside), dot(normal, cross(aside, way)));  // the one that the moon shows
    float seas = smoothstep(0.45, 0.7, noise(face * 2.0 + 5.0) * 0.7 + noise(face * 5.0) * 0.3);
#ifdef PLAIN
    float covered = smoothstep(1.0, 3.0, sky_glow.z);
#else
    float covered = cloud_cover(thickness(on_ceiling(way)), way, sky_glow.z);
#endif
    result = vec4(shine * (1.0 - 0.3 * seas), opacity * (1.0 - covered));
}
#endif
