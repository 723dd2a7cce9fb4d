// Light on the point `place`.

// How much of the first light single clouds let through. They leave pools of light on the land, and drift over it, but
// throw no shade on what the eye looks at from near. It changes so slowly that corners are enough.
float between_clouds(vec3 point) {
    const float WIDE = 1.0 / 14.0, DEEPEST = 0.9, LOOKED_AT = 13.0;
    const vec2 AT_FIRST = vec2(12.6, 4.1), DRIFTS = vec2(0.03, 0.018);  // the middle of a world begins in the sun
    vec2 at = point.xz * WIDE + AT_FIRST + eye.w * DRIFTS;
    at += 1.3 * sin(0.53 * at.yx + vec2(0.0, 2.0));
    float thick = sin(at.x) + sin(at.y) + 0.6 * sin(1.7 * at.x - 1.1 * at.y);
    float far = smoothstep(6.0, 30.0, distance(point, eye.xyz + LOOKED_AT * ahead.xyz));
    return 1.0 - DEEPEST * sky_glow.w * far * smoothstep(-0.1, 0.8, thick);
}

// Another number from 0 to 1 for each point of the picture, evenly spread: what has to fade leaves out some of them.
#ifdef VERTEX
float scattered() { return 0.5; }
#else
float scattered() { return fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))); }
#endif

#ifdef SHADOW_PASS
float sunlit(vec3 normal) { return 1.0; }
vec3 light_on(vec3 normal) { return vec3(1.0); }
#else
uniform sampler2DArrayShadow shadow_pictures;

// In that picture of its shadow, as `texture` wants it.
vec4 in_shadow_picture(int cascade, vec3 point, vec3 normal) {
    vec4 there = to_shadow[cascade] * vec4(point + normal * cascade_pushes[cascade], 1.0);
    return vec4(there.xy, float(cascade), there.z);
}

// How much of the first light arrives: 0 in its full shadow.
float sunlit_at(vec3 point, vec3 normal) {
    float way = distance(point, eye.xyz);
#ifdef PLAIN
    float reached = texture(shadow_pictures, in_shadow_picture(0, point, normal));
#else
    if (shadow.x == 0.0 || way >= cascade_ends[3]) return 1.0;
    int cascade = int(dot(step(cascade_ends, vec4(way)), vec4(1.0)));
    float end = cascade_ends[cascade];
    float beyond = end < cascade_ends[3] ? clamp(1.0 - (end - way) / (end * shadow.w), 0.0, 1.0) : 0.0;
    vec4 here = in_shadow_picture(cascade, point, normal), next = in_shadow_picture(min(cascade + 1, 3), point, normal);
    // Nine points around it count, the nearer the more, or else shadows would have teeth where the sun only grazes what
    // they fall on. The card mixes neighbours, so four questions are enough. Where one picture passes into the next, more
    // and more of these are asked there, and count alike: to ask four of each would cost as much everywhere.
    vec2 size = vec2(textureSize(shadow_pictures, 0).xy), at = here.xy * size + 0.5;
    vec2 part = beyond > 0.0 ? vec2(0.5) : fract(at), low = 3.0 - 2.0 * part, high = 1.0 + 2.0 * part;
    vec4 sides = ((at - part).xyxy + vec4((2.0 - part) / low, part / high + 2.0) - 1.5) / size.xyxy;
    vec4 next_sides = next.xyxy + vec4(-0.75, -0.75, 0.75, 0.75) / size.xyxy;
    vec4 moved_on = vec4(greaterThan(vec4(4.0 * beyond), vec4(0.0, 1.0, 2.0, 3.0) + scattered()));
    vec4 reach = vec4(
        texture(shadow_pictures, mix(vec4(sides.xy, here.zw), vec4(next_sides.xy, next.zw), moved_on.x)),
        texture(shadow_pictures, mix(vec4(sides.zy, here.zw), vec4(next_sides.zy, next.zw), moved_on.y)),
        texture(shadow_pictures, mix(vec4(sides.xw, here.zw), vec4(next_sides.xw, next.zw), moved_on.z)),
        texture(shadow_pictures, mix(vec4(sides.zw, here.zw), vec4(next_sides.zw, next.zw), moved_on.w)));
    float reached = dot(reach, vec4(low.x, high.x, low.x, high.x) * vec4(low.yy, high.yy)) / 16.0;
#endif
    float fading = clamp((way - shadow.y) * shadow.z, 0.0, 1.0);
    return mix(1.0, reached, shadow.x * (1.0 - fading));
}

float sunlit(vec3 normal) { return sunlit_at(place, normal); }

vec3 lamplight(vec3 normal) {
    vec3 sum = vec3(0.0);
    for (int i = 0; i < int(lamps.x); ++i) {
        vec3 path = lamp_place[i].xyz - place;
        float near = max(1.0 - dot(path, path) * lamp_place[i].w, 0.0);
        vec3 to_lamp = normalize(path);
        float in_cone = clamp((dot(-to_lamp, lamp_axis[i].xyz) - lamp_axis[i].w) * lamp_light[i].w, 0.0, 1.0);
        sum += lamp_light[i].rgb * near * near * in_cone * max(dot(normal, to_lamp), 0.0);
    }
    return sum;
}

vec3 ambient_on(vec3 normal) { return mix(ambient_below.rgb, ambient_above.rgb, normal.y * 0.5 + 0.5); }

// What a dull white surface gives back.
vec3 light_on(vec3 normal) {
    vec3 around = ambient_on(normal);
    vec3 sun = light[0].rgb * max(dot(normal, to_light[0].xyz), 0.0) * sunlit(normal);
    return around + sun + light[1].rgb * max(dot(normal, to_light[1].xyz), 0.0) + lamplight(normal);
}
#endif
