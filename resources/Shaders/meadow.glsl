// How a meadow changes from step to step. Ground and grass ask the same, so that tufts rise out of it without a seam.
// Needs noise.glsl; places are metres from the map's corner.

// From short (0) to tall (1), in drifts some steps wide.
float grass_height(vec2 at) { return smoothstep(0.22, 0.74, noise(at * 0.13)); }

// What its green is tinted with: three greens lie side by side in broad patches, as a painter would lay them, and it is
// deeper where it stands high.
vec3 meadow_tint(vec2 at) {
    const vec3 COOL = vec3(0.60, 0.80, 0.84), FRESH = vec3(0.92, 1.04, 0.90), SUNNY = vec3(1.36, 1.22, 0.88);
    float sunny = 0.62 * noise(at * 0.055) + 0.38 * noise(at * 0.17 + 60.0);
    vec3 green = mix(mix(COOL, FRESH, smoothstep(0.30, 0.42, sunny)), SUNNY, smoothstep(0.54, 0.68, sunny));
    return green * (1.08 - 0.20 * grass_height(at));
}
