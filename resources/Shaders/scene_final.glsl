shader_type canvas_item;
// The last step of the 3D scene: amounts of light become colours as one sees them.
varying vec2 uv;

#ifdef VERTEX
void main() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);  // one triangle covers all
    uv = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
}
#else
uniform sampler2D scene;
out vec4 result;

vec3 as_seen(vec3 light) {
    return mix(light * 12.92, 1.055 * pow(light, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, light));
}

void main() {
    vec4 light = texture(scene, uv);
    result = vec4(as_seen(light.rgb / max(light.a, 0.001)), light.a);  // half covered points have half the light
}
#endif
