// Clouds under a sky. They lie on a flat ceiling, and are bright where there is less of them towards the sun.
#include "noise.glsl"
float thickness(vec2 place) {
    float sum = 0.0, share = 0.5;
    for (int i = 0; i < 5; ++i, share *= 0.5) {
        sum += share * noise(place);
        place = mat2(1.7, 1.2, -1.2, 1.7) * place + 17.0;
    }
    return sum;
}

vec2 on_ceiling(vec3 way) { return way.xz / (way.y + 0.2) * 2.1 + eye.w * 0.006; }

// How much they hide. much: see GradientSky::clouds.
float cloud_cover(float here, vec3 way, float much) {
    float edge = 0.62 - 0.12 * much;
    return smoothstep(edge, edge + 0.16, here) * min(much, 1.0) * smoothstep(0.02, 0.3, way.y) * 0.85;
}

// clouds: how much of them, and how much of a storm they are, with dark bellies.
vec3 under_clouds(vec3 color, vec3 way, vec2 clouds, vec3 sunlight) {
    vec2 place = on_ceiling(way);
    float here = thickness(place), towards_sun = thickness(place + to_light[0].xz * 0.2);
    float lit = clamp(0.65 + (here - towards_sun) * 2.6, 0.0, 1.0);
    vec3 cloud = mix(ambient_above.rgb * 1.3 + fog.rgb * 0.25, sunlight * 0.9 + ambient_above.rgb * 0.3, lit);
    cloud *= 1.0 - 0.7 * clouds.y * smoothstep(0.35, 0.6, here);
    return mix(color, cloud, cloud_cover(here, way, clouds.x));
}
