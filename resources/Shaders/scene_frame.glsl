// What all things of one picture have in common. Every colour here is an amount of light.
//
// PLAIN is set where no graphics card helps: a uniform `if` saves nothing there, so the dear parts are left out.
layout(std140) uniform Frame {
    mat4 to_picture;
    vec4 eye;       // w: seconds
    vec4 ahead;     // to the middle of the picture, from there to its right edge, and to its upper one
    vec4 across;
    vec4 upwards;
    vec4 to_light[2];
    vec4 light[2];  // w: its energy, which is in the colour already
    vec4 ambient_above;  // on what faces up, and down
    vec4 ambient_below;
    vec4 fog;         // w: 1 if there is any
    vec4 fog_above;   // its colour high above the horizon
    vec4 fog_range;   // begin, 1 / length (of haze: how fast it thins upwards), density, how much it shines around the sun
    vec4 fog_ground;  // height, density below it, how much lies over the sky, how much of the haze one sees
    vec4 sky[4];      // top (w: how much of a storm there is), horizon, ground's horizon, ground's bottom
    vec4 sky_glow;    // 1 / its angle, how steeply it falls; clouds: 0 none, 4 nothing else; how dark their shade is
    mat4 to_shadow[4];
    vec4 cascade_ends;    // metres from the eye
    vec4 cascade_pushes;  // metres from the surface to the point that is asked for
    vec4 shadow;  // opacity, where it begins to fade, 1 / length of that, part of a cascade that passes into the next
    vec4 lamp_place[8];   // w: 1 / range^2
    vec4 lamp_light[8];   // w: how sharp the cone's edge is
    vec4 lamp_axis[8];    // w: cosine at that edge
    vec4 lamps;           // how many
    vec4 way_from_depth;  // see solid_things.glsl
};

float fog_over(float way) {
    return fog_range.z > 0.0 ? 1.0 - exp(-way * fog_range.z) : clamp((way - fog_range.x) * fog_range.y, 0.0, 1.0);
}

// Haze lies low, and mountains rise out of it into a clear sky, see `Haze` in frame_block.cpp.
float way_in_fog(float way, float rise) {
    if (fog_range.z <= 0.0) return way;
    return max(way - fog_range.x, 0.0) * fog_ground.w / (1.0 + fog_range.y * max(rise, 0.0));
}

// Mixed as the eye counts: amounts of light would let the fog swallow dark things far too early.
vec3 mixed_with_fog(vec3 color, vec3 fog_color, float thick) {
    vec3 mixed = mix(sqrt(max(color, 0.0)), sqrt(fog_color), thick * fog.w);
    return mixed * mixed;
}

vec3 fog_towards(vec3 direction) {
    vec3 color = mix(fog.rgb, fog_above.rgb, smoothstep(0.0, 0.45, direction.y));
#ifndef PLAIN
    float near_sun = max(dot(direction, to_light[0].xyz), 0.0);
    near_sun *= near_sun;
    color += light[0].rgb * fog_range.w * near_sun * near_sun;
#endif
    return color;
}

#ifdef ADDED
#define FOG_COLOR(color) vec3(0.0)  // what brightens the picture vanishes there
#else
#define FOG_COLOR(color) color
#endif

// How much of a place one doesn't see, so far away.
float fog_before(vec3 place, float way) {
    way = way_in_fog(way, place.y - eye.y);
#ifdef PLAIN
    return fog_over(way);
#else
    float thick = fog_over(way);
    if (fog_range.z <= 0.0) thick *= 1.0 - 0.32 * smoothstep(5.0, 70.0, place.y - eye.y);  // mountains keep a third
    return 1.0 - (1.0 - thick) * exp(min(place.y - fog_ground.x, 0.0) * fog_ground.y);
#endif
}

vec3 in_fog(vec3 color, vec3 place) {
#ifdef SHADOW_PASS
    return color;
#else
    vec3 path = place - eye.xyz;
    float way = length(path);
    return mixed_with_fog(color, FOG_COLOR(fog_towards(path / way)), fog_before(place, way));
#endif
}
