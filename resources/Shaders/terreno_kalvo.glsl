shader_type spatial;
// The ground of a map. Each square metre is a tile of one layer; where tiles of several layers meet, nearness decides,
// and what stands higher in the picture of its layer: so pebbles and blades reach over the border.
//
// WET maps have ground that mirrors. FLAT leaves out what costs most, for phones and simple views; PLAIN machines take
// the same way, and have their light worked out at the corners.
//
// Processors work out both sides of an if. So what is NEAR, AFAR or EVEN as a whole says so: see GroundLooks.
#include "scene_mesh.glsl"
#include "corner_light.glsl"
#include "noise.glsl"
#include "meadow.glsl"
#ifdef PLAIN
#define FLAT
#endif
#if defined(WET) && !defined(FLAT)
varying float hollow;  // where water gathers
#endif
#ifndef PLAIN
varying vec3 stained;  // this changes so slowly that corners are enough
varying float sunny;
#endif

uniform vec3 ambiente;
uniform float potenza_luce;
#ifdef NORMALS
const float USUAL_POWER = 13.0;
#else
const float USUAL_POWER = 100.0;
#endif

vec3 light_around(vec3 facing) {
    return ambiente * mix(vec3(0.72, 0.66, 0.56), vec3(1.28, 1.34, 1.44), facing.y * 0.5 + 0.5);
}
uniform vec2 afar;  // metres from the eye: where the look from afar begins, and where nothing else is left
// 1 where no blade can be told from the next.
float far_away() {
#if defined(NEAR) || !defined(LAYERS)
    return 0.0;
#elif defined(AFAR)
    return 1.0;
#else
    return smoothstep(afar.x, afar.y, distance(place, eye.xyz));
#endif
}

// 0 below the border and 1 above it, over so short a way that one sees an edge.
float past(float border, float value, float sharp) { return clamp((value - border) * sharp + 0.5, 0.0, 1.0); }

// Mountains are painted in three tones, which meet in sharp edges: in the sun, beside it and in the shade. For that
// they count as steeper than they are.
vec3 looks_to(vec3 facing, float far) { return normalize(facing * vec3(1.0 + far, 1.0, 1.0 + far)); }
vec3 sun_on(vec3 facing, float far) {
    float lit = dot(facing, to_light[0].xyz), aside = dot(facing.xz, vec2(to_light[0].z, -to_light[0].x));
    float painted = max(past(0.16, lit, 16.0) * (0.35 + 0.65 * past(-0.1, aside, 20.0)), 0.2);  // or one sees sky there
    vec3 warm = mix(vec3(1.0), vec3(1.16, 1.02, 0.84), far);
    return light[0].rgb * warm * (potenza_luce / USUAL_POWER) * mix(max(lit, 0.0), painted, far);
}

uniform sampler2D tile_map;  // 0: no layer, k + 1: layer k; and 128 more near a border, where tiles are small
uniform float parti;         // tiles in a metre, each way
uniform float steep_below;   // where a normal points up less
uniform vec4 medie[32];      // the mean colour of each layer, and how much its bright parts lie on top: 1 is usual

int tile_at(ivec2 place) {
    place = clamp(place, ivec2(0), textureSize(tile_map, 0) - 1);
    return int(texelFetch(tile_map, place, 0).r * 255.0 + 0.5);
}
int layer_of(int tile) { return max((tile & 127) - 1, 0); }

// No two places are alike, which hides that pictures repeat. Bare ground is only lighter here and darker there.
vec3 stains_on(vec3 color, vec3 stains) {
    float green = clamp(3.0 * color.g / max(color.r, color.b) - 3.4, 0.0, 1.0);
    return mix(vec3(stains.g), stains, green);
}

#ifdef VERTEX
void main() {
    place_vertex();
    // Not cut off right before the eye, or it would look below the ground.
    if (gl_Position.w > 0.0) gl_Position.z = max(gl_Position.z, -gl_Position.w);
#if defined(WET) && !defined(FLAT)
    hollow = chance(floor(uv * 0.5) + vec2(352.0, 174.0));
#endif
#ifndef PLAIN
    stained = meadow_tint(uv);
    sunny = between_clouds(place);
#elif !defined(SHADOW_PASS)
    float far = far_away();
    vec3 facing = looks_to(normal, far);
    vec3 stains = stains_on(medie[min(layer_of(tile_at(ivec2(uv * parti))), 31)].rgb, meadow_tint(uv));
    vec3 sun = sun_on(facing, far) * between_clouds(place);
    light_corner(stains * (light_around(facing) + sun + lamplight(normal)));
#endif
}
#else
out vec4 result;

#ifdef SHADOW_PASS
void main() { result = vec4(1.0); }
#else
const float REPEATS = 0.25;  // a layer's picture covers four metres

#ifdef LAYERS
uniform sampler2DArray layer_tex;
uniform sampler2D from_afar;  // all of the ground, with soft borders and its ridges
uniform vec2 tiles;           // that it covers
uniform vec4 fasce[3];        // woods, rock and peaks, which lie above each other and all the rest; w is 0: it has none
#endif
#ifdef NORMALS
uniform sampler2DArray normal_tex;
uniform float neve;           // 1: snow, which is bright and a little blue
uniform float speculare[32];  // of each layer
uniform float mirrors_from;   // so much shine on
#else
uniform float taratura;
#endif

#ifdef LAYERS
vec3 picture(int layer, vec4 slopes) {
#ifdef FLAT
    return texture(layer_tex, vec3(uv * REPEATS, layer)).rgb;
#else
    return textureGrad(layer_tex, vec3(uv * REPEATS, layer), slopes.xy, slopes.zw).rgb;
#endif
}
vec4 mean_of(int layer) { return medie[min(layer, 31)]; }
#else
vec3 picture(int layer, vec4 slopes) { return vec3(0.14, 0.16, 0.07); }
vec4 mean_of(int layer) { return vec4(0.14, 0.16, 0.07, 1.0); }
#endif

struct Ground { vec3 color; int layer; };

#ifdef EVEN
Ground ground(vec4 slopes) {
    int layer = layer_of(tile_at(ivec2(floor(uv * parti))));
    return Ground(picture(layer, slopes), layer);
}
#elif defined(FLAT)
Ground ground(vec4 slopes) {
    vec2 at = uv * parti;
    ivec2 middle = ivec2(floor(at));
    int tile = tile_at(middle), layer = layer_of(tile);
    vec3 color = picture(layer, slopes);
    if (tile < 128) return Ground(color, layer);
    // Nine tiles decide, the nearer the more: so the border is a smooth line, and nobody sees squares.
    vec2 part = at - vec2(middle);
    vec2 before = 0.5 * (1.0 - part) * (1.0 - part), after = 0.5 * part * part;
    float own = 0.0, most = 0.0;
    int other = layer;
    for (int i = 0; i < 9; ++i) {
        ivec2 side = ivec2(i % 3, i / 3) - 1;
        vec2 near = mix(mix(1.0 - before - after, after, vec2(greaterThan(side, ivec2(0)))), before,
                        vec2(lessThan(side, ivec2(0))));
        float share = near.x * near.y;
        int there = layer_of(tile_at(middle + side));
        if (there == layer) {
            own += share;
        } else if (share > most) {
            most = share;
            other = there;
        }
    }
    if (own > 0.7) return Ground(color, layer);
    return Ground(mix(picture(other, slopes), color, smoothstep(0.3, 0.7, own)), layer);
}
#else
Ground ground(vec4 slopes) {
    int own = tile_at(ivec2(floor(uv))), its_layer = layer_of(own);
    if (own < 128) return Ground(picture(its_layer, slopes), its_layer);
    // Wide bends, and clumps as large as a hand, so that covers meet in a strip a step wide.
    vec2 bent = noises(uv * 0.5) * 1.6 + noises(uv * 4.3 + 31.0) * 1.1;
    vec2 from_middle = uv + bent - 1.85;
    ivec2 tile = ivec2(floor(from_middle));
    vec2 at = smoothstep(0.0, 1.0, from_middle - vec2(tile));
    vec4 near = vec4((1.0 - at.x) * (1.0 - at.y), at.x * (1.0 - at.y), (1.0 - at.x) * at.y, at.x * at.y);
    ivec4 layers = ivec4(layer_of(tile_at(tile)), layer_of(tile_at(tile + ivec2(1, 0))),
                         layer_of(tile_at(tile + ivec2(0, 1))), layer_of(tile_at(tile + ivec2(1, 1))));
    if (layers == ivec4(layers.x)) return Ground(picture(layers.x, slopes), layers.x);

    vec3 colors[4], between = vec3(0.0);
    vec4 weight = vec4(0.0), share = vec4(0.0);
    for (int i = 0; i < 4; ++i) {
        if (i > 0 && layers[i] == layers[0] || i > 1 && layers[i] == layers[1] || i > 2 && layers[i] == layers[2]) {
            colors[i] = vec3(0.0);  // it counts with the first of its kind
            continue;
        }
        const vec3 SEEN = vec3(0.35, 0.5, 0.15);
        share[i] = dot(near, vec4(equal(layers, ivec4(layers[i]))));
        colors[i] = picture(layers[i], slopes);
        vec4 usual = mean_of(layers[i]);
        between += usual.rgb * share[i];
        float high = 1.0 + usual.w * (dot(colors[i], SEEN) / dot(usual.rgb, SEEN) - 1.0);
        weight[i] = 0.7 * share[i] + 0.7 * high * min(share[i] * 8.0, 1.0);
    }
    float top = max(max(weight.x, weight.y), max(weight.z, weight.w));
    float soft = 0.15 + min(length(slopes) / REPEATS, 0.7);  // far away no pebble can be told from the next
    weight = max(weight - top + soft, 0.0);
    weight /= dot(weight, vec4(1.0));
    int most = weight.x >= max(weight.y, max(weight.z, weight.w)) ? 0
             : weight.y >= max(weight.z, weight.w)                ? 1
             : weight.z >= weight.w                               ? 2
                                                                  : 3;
    vec3 color = colors[0] * weight.x + colors[1] * weight.y + colors[2] * weight.z + colors[3] * weight.w;
    // Grass that hangs over the edge of a path throws its shade there; what is no greener than its neighbour gets none.
    float overhang = max(between.g * color.r - color.g * between.r, 0.0) / max(color.r * between.r, 0.001);
    color *= 1.0 - min(1.1 * overhang, 0.4);
    return Ground(mix(color, between, 0.2 * smoothstep(1.0, 0.6, share[most])), layers[most]);  // trodden, and dusty
}
#endif

#if defined(LAYERS) && !defined(PLAIN)
uniform sampler2D strokes;  // see mountain_strokes.h
uniform vec2 strokes_size;  // in metres: how wide the picture is, and how tall its tallest tree; 0: no mountains

// Trees are seen wherever their foot is in a wood, and snow lies where ledges hold it. turned: the sides of its rocks.
vec3 painted_mountain(vec4 slopes, out float turned) {
    // The place on the side from which one sees the mountain. It rises outwards, or trees would lie where it is flat.
    vec2 rise = 0.12 * sign(uv - 0.5 * tiles) * place.xz;
    vec2 at = abs(normal.x) > abs(normal.z) ? vec2(place.z, place.y + rise.x) : vec2(place.x, place.y + rise.y);
    vec4 stroke = textureLod(strokes, at / strokes_size.x,
                             log2(length(slopes.xy) * float(textureSize(strokes, 0).x) / strokes_size.x));
    vec2 level = normal.xz / max(normal.y, 0.05);
    vec2 to_foot = level * min(stroke.g / max(dot(level, level), 0.05), 1.0) * strokes_size.y;
    vec4 own = textureLod(from_afar, uv / tiles, 0.0), foot = textureLod(from_afar, (uv + to_foot) / tiles, 0.0);

    float bare = foot.a * 3.0;
    float rock = past(1.5, bare, 12.0) * fasce[1].w;
    float snow = past(2.5, own.a * 3.0 + 1.7 * (stroke.b - 0.5), 12.0) * fasce[2].w;
    vec3 wood = fasce[0].rgb * mix(vec3(0.05, 0.1, 0.2), vec3(2.5, 2.1, 1.2), stroke.r);
    vec3 color = mix(own.rgb, wood, past(0.5, bare, 14.0) * fasce[0].w);
    color = mix(color, fasce[1].rgb * (2.2 * stroke.b - 0.1), rock);
    turned = (2.6 * stroke.a - 1.3) * max(rock, snow);
    return mix(color, fasce[2].rgb * (0.8 + 0.4 * stroke.b), snow);
}
#endif

// Far away nothing else has to be worked out.
Ground ground_seen(vec4 slopes, float far, out float turned) {
    turned = 0.0;
    Ground here = Ground(vec3(0.0), 0);
    if (far < 1.0) here = ground(slopes);
#ifdef LAYERS
#ifdef PLAIN
    vec4 picture = textureLod(from_afar, uv / tiles, 0.0);
    vec3 there = picture.a > 0.83 ? fasce[2].rgb : picture.a > 0.5 ? fasce[1].rgb : picture.rgb;
#else
    vec3 there = vec3(0.0);
    if (far > 0.0 && strokes_size.x > 0.0) there = painted_mountain(slopes / REPEATS, turned);
    else if (far > 0.0) there = textureLod(from_afar, uv / tiles, 0.0).rgb;
#endif
    float air = distance(place, eye.xyz);  // is blue, and hides more and more
    there *= mix(vec3(1.0), vec3(0.66, 0.86, 1.2), smoothstep(90.0, 550.0, air));
    there = mix(there, vec3(0.30, 0.37, 0.48), 0.25 * smoothstep(300.0, 800.0, air));
    here.color = mix(here.color, there, far);
#endif
    return here;
}

uniform vec3 seasonal_tint;
uniform float seasonal_tint_strength;
#if defined(WET) && !defined(FLAT)
// What wet ground mirrors: the sky, and each lamp as a long glitter. In pools (1) one sees flames, and the open sky.
vec3 mirrored(vec3 facing, vec3 to_eye, float pool) {
    float flat_look = 1.0 - abs(dot(facing, to_eye));
    vec3 open_sky = ambient_above.rgb * 0.3 + fog.rgb * (2.7 * ambient_above.g);  // none in a dungeon
    vec3 sum = mix(ambient_above.rgb * 0.35 * flat_look, open_sky, pool) * (flat_look * flat_look);
    float reach = 0.4 - 0.28 * pool, halo = 0.025 * pool, bright = 0.2 + 0.6 * pool;
    for (int i = 0; i < int(lamps.x); ++i) {
        vec3 back = reflect(-to_eye, facing), path = lamp_place[i].xyz - place;
        float near = max(1.0 - reach * dot(path, path) * lamp_place[i].w, 0.0);
        vec3 aside = path - back * max(dot(path, back), 0.0);  // of the flame, how far one looks past it
        aside.y *= 0.4;                                        // small waves draw it out
        float there = 1.0 / (1.0 + 5.0 * dot(aside, aside));
        sum += lamp_light[i].rgb * (bright * near * near * there * (there + halo));
    }
    return sum;
}
#endif

vec3 of_the_season(vec3 color) { return color * mix(vec3(1.0), seasonal_tint, seasonal_tint_strength); }

#ifdef PLAIN
void main() {
    float turned;
    vec3 own = of_the_season(ground_seen(vec4(0.0), far_away(), turned).color);
    result = vec4(in_corner_light(own * (0.35 + 0.65 * sunlit(vec3(0.0, 1.0, 0.0)))), tint.a);
}
#else
void main() {
    vec4 slopes = vec4(dFdx(uv), dFdy(uv)) * REPEATS;
    float far = far_away();
    float turned;
    Ground here = ground_seen(slopes, far, turned);
    here.color = of_the_season(here.color);
    here.color *= stains_on(here.color, stained);
    vec3 upright = normalize(normal);
    vec3 facing = looks_to(upright + vec3(upright.z, 0.0, -upright.x) * (turned * far), far);
    vec3 shine = vec3(0.0);
    float shaded = mix(sunlit(upright), 1.0, 0.4 * far) * mix(sunny, 1.0, 0.8 * far);
#ifndef FLAT
    // Steep ground has its picture from the side, larger, and lies in layers.
    float steep = 0.0;
#ifndef EVEN
    steep = smoothstep(steep_below, steep_below - 0.14, upright.y) * (1.0 - far);
#ifdef LAYERS
    vec3 right = dFdx(place) * REPEATS * 0.4, down = dFdy(place) * REPEATS * 0.4;
    if (steep > 0.0) {
        vec2 by = abs(upright.xz) / (abs(upright.x) + abs(upright.z));
        vec3 at = place * REPEATS * 0.4;
        vec3 from_side = textureGrad(layer_tex, vec3(at.zy, here.layer), right.zy, down.zy).rgb * by.x +
                         textureGrad(layer_tex, vec3(at.xy, here.layer), right.xy, down.xy).rgb * by.y;
        float high = place.y + 3.75 * noise(place.xz * 0.11) + 1.5 * noise(place.xz * 0.11 + 40.0);
        float layers = noise(vec2(high * 0.55, 3.0 + 0.05 * (place.x + place.z)));
        float gully = noise(mat2(0.8, 0.6, -0.6, 0.8) * place.xz * 0.3);
        here.color = mix(here.color, from_side * (0.72 + 0.34 * smoothstep(0.3, 0.62, layers) + 0.34 * gully), steep);
    }
#endif
#endif
#ifdef NORMALS
    if (far < 1.0) {
        vec3 bump = textureGrad(normal_tex, vec3(uv * REPEATS, here.layer), slopes.xy, slopes.zw).xyz * 2.0 - 1.0;
        facing = normalize(facing + vec3(bump.x, 0.0, bump.y) * 0.9 * (1.0 - steep) * (1.0 - far));
        vec3 to_eye = normalize(eye.xyz - place);
        float wet = speculare[min(here.layer, 31)];
        float glossy = max(dot(facing, normalize(to_eye + to_light[0].xyz)), 0.0);
        glossy *= glossy, glossy *= glossy, glossy *= glossy;
        shine = light[0].rgb * (glossy * glossy * glossy * wet * 0.25 * shaded);
#ifdef WET
        if (wet > mirrors_from) {
            float stones = 0.3 * here.color.g + 0.12 * bump.x;  // look out of the water
            float level = hollow - stones - 0.66, pool = smoothstep(0.0, 0.14, level);
            here.color *= 1.0 - 0.5 * smoothstep(-0.1, 0.03, level);  // soaked stones around it
            here.color = mix(here.color, vec3(0.02, 0.024, 0.03), 0.85 * pool);
            shine += mirrored(mix(facing, upright, 0.9 * pool), to_eye, pool) * min(wet, 1.0) * (0.4 + 0.8 * pool);
        }
#endif
        shine *= 1.0 - far;
    }
#endif
#endif
#ifdef NORMALS
    here.color = mix(here.color, dot(here.color, vec3(0.33)) * vec3(1.05, 1.12, 1.25), 0.5 * neve);
#endif
    vec3 seen = here.color * (light_around(facing) + sun_on(facing, far) * shaded + lamplight(facing)) + shine;
    result = vec4(in_fog(seen, place), tint.a);
}
#endif
#endif
#endif
