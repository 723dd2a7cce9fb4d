// Water as one sees it at `place`, with its waves and what it mirrors.
#include "noise.glsl"

float waves(vec2 at) {
    return 0.6 * noise(at + eye.w * vec2(0.5, 0.3)) + 0.3 * noise(at.yx * 2.3 - eye.w * vec2(0.4, 0.7)) +
           0.15 * noise(at * 5.1 + eye.w * vec2(-0.9, 0.8));
}

// covers: how much of the ground, from 0 at the shore to 0.8 where it is deep. net: light that the waves gather there.
vec4 water(float covers, vec3 net) {
    float deep = covers / 0.8;
    vec3 way = place - eye.xyz;
    float far = length(way);
    way /= far;
    float flat_from_afar = min(1.0, 14.0 / far + 0.06);
    float here = waves(place.xz * 1.2);
    vec2 slope = vec2(waves(place.xz * 1.2 + vec2(0.2, 0.0)) - here, waves(place.xz * 1.2 + vec2(0.0, 0.2)) - here);
    slope *= flat_from_afar * mix(0.25, 1.0, smoothstep(0.1, 0.7, deep));  // shallow water is calm
    vec3 upright = normalize(vec3(slope.x, 1.0, slope.y));
    vec3 back = reflect(way, upright);
    back.y = abs(back.y);

    float shade = sunlit(vec3(0.0, 1.0, 0.0));
    vec3 lit = ambient_on(vec3(0.0, 1.0, 0.0)) * 1.3 + light[0].rgb * shade * max(to_light[0].y, 0.15);
    vec3 body = mix(vec3(0.12, 0.30, 0.27), vec3(0.02, 0.105, 0.145), deep) * lit;
    body += net * net * lit * 0.25 * (1.0 - deep * 0.7) * flat_from_afar;
    vec3 mirrored = fog_towards(back);
    float facing = 1.0 - max(dot(-way, upright), 0.0);
    float low_look = facing * facing * facing * facing;
    float mirrors = (0.03 + 0.8 * low_look * facing) * smoothstep(0.0, 0.4, deep);
    float sun = max(dot(back, to_light[0].xyz), 0.0);
    sun *= sun, sun *= sun, sun *= sun;
    // The steepest parts of waves catch it, if one looks along them.
    vec3 crest = back + 8.0 * vec3(slope.x, 0.0, slope.y);
    float spark = max(dot(crest, to_light[0].xyz), 0.0) * inversesqrt(dot(crest, crest));
    spark *= spark, spark *= spark, spark *= spark, spark *= spark, spark *= spark, spark *= spark;
    float glitter = 2.5 * spark * low_look + 0.25 * sun * sun * sun * sun * sun;
    vec3 glint = light[0].rgb * shade * glitter * smoothstep(0.0, 0.15, deep);

    float lap = deep + (here - 0.5) * 0.2 + 0.03 * sin(eye.w * 0.9 + place.x * 0.4);  // the waves at the shore
    float foam = smoothstep(0.05, 0.02, lap) * smoothstep(0.0, 0.03, deep) * smoothstep(70.0, 25.0, far) * 0.12;
    // The ground below is darker than the dry one, the more the deeper it lies.
    float wet = 0.45 * smoothstep(0.0, 0.12, deep) + 0.35 * smoothstep(0.2, 0.8, deep);
    float clear = (1.0 - covers) * (1.0 - mirrors) * (1.0 - wet);
    float alpha = mix(1.0 - clear, 1.0, foam);
    vec3 seen = body * covers * (1.0 - mirrors) + mirrored * mirrors + glint;
    seen = mix(seen / max(alpha, 0.01), lit * 0.7, foam);
    return vec4(in_fog(seen, place), alpha);
}
