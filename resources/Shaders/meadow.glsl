// How a meadow changes from step to step. Ground and grass ask the same, so that tufts rise out of it without a seam.
// Needs noise.glsl; places are metres from the map's corner.

// From short (0) to tall (1), in drifts some steps wide.
float grass_height(vec2 at) { return smoothstep(0.22, 0.74, noise(at * 0.13)); }

// What its green is tinted with: lush and cool here, dry and warm there, and deeper where it stands high.
vec3 meadow_tint(vec2 at) {
    const vec3 LUSH = vec3(0.60, 0.80, 0.80), DRY = vec3(1.32, 1.14, 0.90);
    float dry = 0.55 * noise(at * 0.06) + 0.45 * noise(at * 0.16 + 60.0);
    return mix(LUSH, DRY, smoothstep(0.32, 0.67, dry)) * (1.1 - 0.22 * grass_height(at));
}
