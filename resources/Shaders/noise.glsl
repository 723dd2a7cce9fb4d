// Smooth chance, from 0 to 1: the same at the same place for ever.
float chance(vec2 cell) {
    vec3 p = fract(vec3(cell.xyx) * 0.1031);
    p += dot(p, p.yzx + 33.33);
    return fract((p.x + p.y) * p.z);
}

float noise(vec2 place) {
    vec2 cell = floor(place), at = place - cell;
    at = at * at * (3.0 - 2.0 * at);
    return mix(mix(chance(cell), chance(cell + vec2(1.0, 0.0)), at.x),
               mix(chance(cell + vec2(0.0, 1.0)), chance(cell + vec2(1.0, 1.0)), at.x), at.y);
}

// How steeply `noise` rises each way.
vec2 noise_slope(vec2 place) {
    vec2 cell = floor(place), at = place - cell;
    float here = chance(cell), right = chance(cell + vec2(1.0, 0.0)), above = chance(cell + vec2(0.0, 1.0));
    float twist = here - right - above + chance(cell + vec2(1.0, 1.0));
    vec2 part = at * at * (3.0 - 2.0 * at);
    return 6.0 * at * (1.0 - at) * (vec2(right, above) - here + twist * part.yx);
}

// Two at once, for little more than the price of one.
vec2 chances(vec2 cell) {
    vec3 p = fract(vec3(cell.xyx) * vec3(0.1031, 0.1030, 0.0973));
    p += dot(p, p.yzx + 33.33);
    return fract((p.xx + p.yz) * p.zy);
}
vec2 noises(vec2 place) {
    vec2 cell = floor(place), at = place - cell;
    at = at * at * (3.0 - 2.0 * at);
    return mix(mix(chances(cell), chances(cell + vec2(1.0, 0.0)), at.x),
               mix(chances(cell + vec2(0.0, 1.0)), chances(cell + vec2(1.0, 1.0)), at.x), at.y);
}
