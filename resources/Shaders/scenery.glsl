// What the things of a map have in common. Include it after scene_mesh.glsl.
uniform vec3 kalvo_oggetti_diffusa;  // the sun's colour on them, as the map's record has it
uniform vec3 kalvo_pos_personaggio;

vec3 scenery_sun() { return pow(kalvo_oggetti_diffusa, vec3(2.2)) * light[0].w; }

// Nothing makes way for a character whom the eye doesn't look at, as when he stands behind it.
bool is_looked_at(vec3 way) {
    float forwards = dot(way, ahead.xyz);
    return forwards > 0.0 && forwards * forwards > 0.85 * dot(way, way);
}

// Trees step aside for the player's view: 0 for what is close to the eye, or between it and the character. Near the eye
// little is enough to fill the picture, so there more of them does. What grows no higher than his hip never fills it,
// and stays unless it stands right before him.
float left_by_view(vec3 point, float left_near_eye) {
    vec3 way = kalvo_pos_personaggio + vec3(0.0, 1.2, 0.0) - eye.xyz;
    float along = dot(point - eye.xyz, way) / max(dot(way, way), 0.01);
    float aside = distance(point, eye.xyz + way * clamp(along, 0.0, 1.0)) + 40.0 * max(along - 0.85, 0.0);
    float low = smoothstep(1.6, 1.1, point.y - kalvo_pos_personaggio.y);
    float room = mix(6.0, 1.5, max(low, smoothstep(0.4, 0.8, along)));
    return min(max(left_near_eye, low), smoothstep(0.5 * room, room, aside));
}

// Houses open a window where the character stands behind them, as large as he needs on the screen, and nothing of them
// is left close to the eye, where it would fill the picture. What only hides the ground before his feet stays, such as
// a jetty. The edges are sharp: wide ones would be clouds of dots before whoever stands there.
float left_by_character(vec3 point) {
    vec3 way = kalvo_pos_personaggio + vec3(0.0, 1.0, 0.0) - eye.xyz;
    if (!is_looked_at(way)) return 1.0;
    float along = dot(point - eye.xyz, way) / max(dot(way, way), 0.01);
    float aside = distance(point, eye.xyz + way * along);
    float window = max(smoothstep(0.93, 0.95, along), smoothstep(0.97, 1.03, aside / (2.4 * max(along, 0.2))));
    window = min(window, smoothstep(0.48, 0.5, distance(point, eye.xyz) / length(way)));
    float hidden_up_to = eye.y + (point.y - eye.y) / max(along, 0.2) - kalvo_pos_personaggio.y;
    return max(window, smoothstep(0.24, 0.26, along) * (1.0 - smoothstep(0.6, 0.66, hidden_up_to)));
}

#ifdef VERTEX
// A bough goes together with the piece of the trunk that carries it, or its end would hang in the air.
float left_near_eye(vec3 point) {
    Placement tree = placement_at(instance_row());
    return smoothstep(7.5, 9.0, distance(vec3(tree.x.w, point.y, tree.z.w), eye.xyz));
}

// An arch over a path goes as a whole, with its shadow, as soon as who has walked through it would be hidden by it. It
// stays away behind the eye, or its shadow would come back into the picture.
float left_as_a_whole() {
    Placement arch = placement_at(instance_row());
    vec2 from_character = vec2(arch.x.w, arch.z.w) - kalvo_pos_personaggio.xz;
    vec2 to_eye = normalize(eye.xz - kalvo_pos_personaggio.xz + vec2(0.001, 0.0));
    float aside = abs(to_eye.x * from_character.y - to_eye.y * from_character.x);
    return max(smoothstep(3.6, 3.0, dot(from_character, to_eye)), smoothstep(4.4, 5.0, aside));
}
#else
// The opacity of a picture with holes. Far away they would swallow what is between them.
float thickened(sampler2D picture, vec2 at, float alpha) {
    vec2 texels = fwidth(at) * vec2(textureSize(picture, 0));
    return alpha * (1.0 + 0.25 * max(log2(max(texels.x, texels.y)), 0.0));
}
#endif
