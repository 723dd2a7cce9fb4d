// For small things: their light and the fog before them are worked out at their corners, and only mixed in between.
varying vec3 light_there;
varying vec3 fog_there;

#ifdef VERTEX
// With what a white thing would give back there. Call it once `place` is known.
void light_corner(vec3 light) {
    vec3 path = place - eye.xyz;
    float way = length(path), thick = fog.w * fog_before(place, way);
    light_there = sqrt(light) * (1.0 - thick);
    fog_there = sqrt(fog_towards(path / way)) * thick;
}
#else
vec3 in_corner_light(vec3 own) {
    vec3 seen = sqrt(own) * light_there + fog_there;
    return seen * seen;
}
#endif
