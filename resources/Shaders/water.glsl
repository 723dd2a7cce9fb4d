// Water as one sees it at `place`: its ground, its depth, and the sky on it.
#include "noise.glsl"

// How steeply the waves rise each way: a swell, and ripples on it.
vec2 waves(vec2 at) {
    return 0.12 * noise_slope(at + eye.w * vec2(0.5, 0.3)) +
           0.14 * noise_slope(at.yx * 2.3 - eye.w * vec2(0.4, 0.7)).yx +
           0.08 * noise_slope(at * 5.1 + eye.w * vec2(-0.9, 0.8));
}

// metres: how deep it is. net: light that the waves gather on its ground.
vec4 water(float metres, vec3 net) {
    vec3 way = place - eye.xyz;
    float far = length(way);
    way /= far;
    vec2 slope = waves(place.xz * 1.2);
    // Calm from afar, near the shore, and below the red horizon of an evening.
    float dusk = 0.8 * smoothstep(0.8, 0.5, fog.g / max(fog.r, 0.001));
    float wavy = min(1.0, 14.0 / far + 0.06) * smoothstep(0.1, 0.8, metres) * (1.0 - 0.7 * dusk);
    vec3 upright = normalize(vec3(slope * wavy, 1.0).xzy);
    vec3 back = reflect(way, upright);
    back.y = abs(back.y);

    // Of an evening, depths are as violet as the sky above: else they would keep the blue of noon.
    float shade = sunlit(vec3(0.0, 1.0, 0.0));
    vec3 lit = ambient_on(vec3(0.0, 1.0, 0.0)) * 1.3 + light[0].rgb * shade * max(to_light[0].y, 0.15);
    vec3 depths = mix(vec3(0.018, 0.088, 0.122) * lit, fog_above.rgb * 0.23, dusk);
    vec3 ground = vec3(0.075, 0.058, 0.034) * lit * (0.6 + 6.0 * net.r);
    vec3 body = mix(ground, depths, smoothstep(0.0, 1.0, metres * vec3(2.6, 1.8, 1.8)));  // red is lost first

    float facing = 1.0 - max(dot(-way, upright), 0.0);
    float low_look = facing * facing * facing * facing;
    float mirrors = (0.03 + 0.8 * low_look * facing) * smoothstep(0.1, 0.6, metres);
    vec3 seen = mix(body, fog_towards(back), mirrors);

    // The steepest ripples catch the sun or the moon, if one looks along them.
    vec3 crest = back + 8.0 * wavy * vec3(slope.x, 0.0, slope.y);
    float spark = max(dot(crest, to_light[0].xyz), 0.0) * inversesqrt(dot(crest, crest));
    spark *= spark, spark *= spark, spark *= spark, spark *= spark, spark *= spark, spark *= spark;
    seen += light[0].rgb * shade * 2.5 * spark * low_look * wavy;

    // At its edge it only wets the ground.
    float edge = metres + 0.15 * slope.x;
    float covers = smoothstep(0.03, 0.065, edge);
    float wet = 0.33 * smoothstep(0.0, 0.03, edge);
    float alpha = mix(wet, 0.7 + 0.27 * smoothstep(0.05, 0.4, metres), covers);
    return vec4(in_fog(seen * covers, place), alpha);
}
