// What all things of one picture have in common. Every colour here is an amount of light.
layout(std140) uniform Frame {
    mat4 to_picture;
    vec4 eye;  // w: seconds
    vec4 to_light[2];
    vec4 light[2];
    vec4 ambient;
    vec4 fog;        // w: 1 if there is any
    vec4 fog_range;  // begin, 1 / length, density
};

// What a dull white surface gives back.
vec3 light_on(vec3 normal) {
    vec3 sum = ambient.rgb;
    for (int i = 0; i < 2; ++i) sum += light[i].rgb * max(dot(normal, to_light[i].xyz), 0.0);
    return sum;
}

// Mixed as the eye counts: amounts of light would let the fog swallow dark things far too early.
vec3 in_fog(vec3 color, vec3 place) {
    float way = distance(place, eye.xyz);
    float thick = fog_range.z > 0.0 ? 1.0 - exp(-way * fog_range.z)
                                    : clamp((way - fog_range.x) * fog_range.y, 0.0, 1.0);
    vec3 mixed = mix(sqrt(max(color, 0.0)), sqrt(fog.rgb), thick * fog.w);
    return mixed * mixed;
}
