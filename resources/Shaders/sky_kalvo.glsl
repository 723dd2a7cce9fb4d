shader_type sky;
// The sky of a map: six pictures around the eye, or bands of colour with clouds. The air of the ground lies over its
// horizon, so that far hills sink into it.
#include "scene_sky.glsl"
#ifdef VERTEX
void main() { place_sky(); }
#else
uniform vec3 semiassi;  // of the dome, which may be flat or high
out vec4 result;

#ifdef FACES
uniform sampler2D faccia_front;
uniform sampler2D faccia_back;
uniform sampler2D faccia_left;
uniform sampler2D faccia_right;
uniform sampler2D faccia_top;
uniform sampler2D faccia_bottom;

vec3 sky_towards(vec3 way) {
    vec3 far = abs(way);
    if (far.y >= max(far.x, far.z)) {
        vec2 at = way.xz / far.y * 0.5 + 0.5;
        return way.y > 0.0 ? texture(faccia_top, at).rgb : texture(faccia_bottom, vec2(at.x, 1.0 - at.y)).rgb;
    }
    bool ahead = far.z > far.x;
    float across = ahead ? -way.x / way.z : way.z / way.x;
    vec2 at = vec2(across, -way.y / max(far.x, far.z)) * 0.5 + 0.5;
    if (ahead) return way.z < 0.0 ? texture(faccia_front, at).rgb : texture(faccia_back, at).rgb;
    return way.x < 0.0 ? texture(faccia_left, at).rgb : texture(faccia_right, at).rgb;
}
#else
uniform vec4 colori[32];  // two a band, from the zenith down
uniform int fasce_su;
uniform int fasce_giu;

vec3 band_color(float high) {
    bool above = high >= 0.0;
    int bands = above ? fasce_su : fasce_giu;
    if (bands == 0) return fog.rgb;
    float down = (above ? 1.0 - sqrt(high) : -high) * float(bands);
    int band = min(int(down), bands - 1);
    int first = 2 * (above ? band : fasce_su + band);
    return mix(colori[first].rgb, colori[first + 1].rgb, clamp(down - float(band), 0.0, 1.0));
}

#ifndef PLAIN
#include "clouds.glsl"
uniform float cloud_density, cloud_storm;  // see clouds.glsl
#endif

vec3 sky_towards(vec3 way) {
    vec3 color = band_color(way.y);
    float near_sun = max(dot(way, to_light[0].xyz), 0.0);
    vec3 around_sun = light[0].rgb * light[0].rgb;  // the sun's colour, deepened
    color = mix(color, around_sun, 0.3 * pow(near_sun, 8.0) + 0.3 * pow(near_sun, 90.0));
#ifndef PLAIN
    if (way.y > 0.02) color = under_clouds(color, way, vec2(cloud_density, cloud_storm), light[0].rgb);
#endif
    return color + light[0].rgb * 1.5 * smoothstep(0.9997, 0.9999, near_sun);
}
#endif

void main() {
    vec3 way = normalize(normalize(direction) / semiassi);
    vec3 color = mix(sky_towards(way), fog_towards(way), (1.0 - smoothstep(0.05, 0.32, way.y)) * fog.w);
    result = sky_point(color);
}
#endif
