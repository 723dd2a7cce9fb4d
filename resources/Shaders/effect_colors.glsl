// What particles and meshes of effects have in common. Each instance shows one of its pictures, in its own colour, and
// vanishes in the fog.
varying vec3 shown;  // of the pictures: place, and which one
varying vec4 haze;   // in front of it: colour, and how thick
varying float soft;  // 1 / metres before something solid from which on it fades; 0: it doesn't

#ifdef VERTEX
uniform float kalvo_notte;  // 1: it is night, and what shines counts for more

vec3 as_light(vec3 seen) {
    return mix(seen / 12.92, pow((seen + 0.055) / 1.055, vec3(2.4)), step(0.04045, seen));
}

void show_instance(vec3 middle) {
    vec4 custom = instance_custom();
    shown = vec3(mesh_uv, custom.x);
    soft = custom.y;
    vec4 color = instance_color();
    vec3 path = middle - eye.xyz;
    float way = length(path);
    color.a *= smoothstep(0.3, 1.2, way);  // nobody wants his eye in the smoke
    tint = vec4(as_light(color.rgb), color.a);
    haze = vec4(fog_towards(path / way), fog_before(middle, way) * fog.w);
#ifdef ADDED
    tint.a *= (1.0 - haze.a) * (1.0 - haze.a);
    tint.rgb *= 1.0 + 2.5 * kalvo_notte;
#endif
}
#else
#include "solid_things.glsl"
uniform sampler2DArray frames;
uniform int colorop;
uniform int sorgente;  // 0: the picture says how much of it is seen, 1: all, 2: the brighter the more
out vec4 result;

vec3 operated(vec3 picture) {
    if (colorop == 2) return picture;
    if (colorop == 3) return tint.rgb;
    if (colorop == 7) return picture + tint.rgb;
    float times = colorop == 5 ? 4.6 : colorop == 6 ? 21.0 : 1.0;  // twice and four times as bright, as one sees it
    return picture * tint.rgb * times;
}

void show() {
    vec4 picture = texture(frames, shown);
    vec3 color = operated(picture.rgb);
    float opacity = sorgente == 0 ? picture.a : 1.0;
    if (sorgente == 2) color *= color;
#ifndef ADDED
    color = mix(color, haze.rgb, haze.a);
#endif
    float room = soft == 0.0 ? 1.0 : clamp(room_behind() * soft, 0.0, 1.0);
    result = vec4(color, opacity * tint.a * room);
}
#endif
