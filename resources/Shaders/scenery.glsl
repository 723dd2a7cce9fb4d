// What the things of a map have in common. Include it after scene_mesh.glsl.
uniform vec3 kalvo_oggetti_diffusa;  // the sun's colour on them, as the map's record has it

vec3 scenery_sun() { return pow(kalvo_oggetti_diffusa, vec3(2.2)) * light[0].w; }

#ifndef VERTEX
// The opacity of a picture with holes. Far away they would swallow what is between them.
float thickened(sampler2D picture, vec2 at, float alpha) {
    vec2 texels = fwidth(at) * vec2(textureSize(picture, 0));
    return alpha * (1.0 + 0.25 * max(log2(max(texels.x, texels.y)), 0.0));
}
#endif
