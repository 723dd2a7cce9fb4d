shader_type sky;
#include "scene_sky.glsl"
#ifdef VERTEX
void main() { place_sky(); }
#else
#ifndef PLAIN
#include "clouds.glsl"
#endif
out vec4 result;

void main() {
    vec3 towards = normalize(direction);
    float high = 1.0 - abs(towards.y);
    float dusk = clamp(3.0 * (sky[1].r - sky[1].b), 0.0, 1.0);  // a warm horizon reaches far up
    float at_horizon = high * high * mix(high * high, 1.0, 0.5 * dusk);
    vec3 color = towards.y > 0.0 ? mix(sky[0].rgb, sky[1].rgb, at_horizon) : mix(sky[3].rgb, sky[2].rgb, at_horizon);
    float to_sun = dot(towards, to_light[0].xyz) * 0.5 + 0.5;
    float gold = at_horizon * at_horizon * (0.7 + 0.5 * to_sun) + 0.6 * pow(to_sun, 24.0);
    color += dusk * gold * sky[1].r * vec3(1.2, 0.68, 0.06);

    const float SUN = 0.0093;  // half of its width, a little larger than life
    float angle = acos(clamp(dot(towards, to_light[0].xyz), -1.0, 1.0));
    float glow = pow(clamp(1.0 - (angle - SUN) * sky_glow.x, 0.0, 1.0), sky_glow.y);
    float shine = (angle < SUN ? 1.0 : glow * 0.6) * clamp(20.0 * sky[1].r - 0.8, 0.0, 1.0);  // the moon has its own
    // However weak its light is, the sun is brighter than its sky.
    vec3 sun = light[0].rgb / max(light[0].w, 0.01) * clamp(6.0 * sky[1].r, 0.1, 1.0);
    color = mix(color, angle < SUN ? 3.0 * sun : sun, shine);
#ifdef PLAIN
    color = mix(color, fog.rgb, smoothstep(1.0, 4.0, sky_glow.z));
#else
    // Moonlight hardly reaches the clouds.
    vec3 sunlight = light[0].rgb * clamp(4.0 * sky[1].r, 0.05, 1.0) / (1.0 + 1.5 * dusk);
    if (sky_glow.z > 0.0 && towards.y > 0.02) color = under_clouds(color, towards, vec2(sky_glow.z, sky[0].w), sunlight);
#endif
    // Far hills sink into the air before them, and so does the sky behind them, but for the low sun.
    float haze = fog_over(way_in_fog(400.0, 1200.0 * towards.y)) * (1.0 - smoothstep(0.1, 0.45, towards.y));
    color = mixed_with_fog(color, fog_towards(towards), haze);
    color = mix(color, sun, haze * shine * shine);
    result = sky_point(color);
}
#endif
