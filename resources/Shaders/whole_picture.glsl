// One triangle that covers the whole picture; `uv` is the point's place on it.
varying vec2 uv;

#ifdef VERTEX
void cover_picture() {
    vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
    uv = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
}
#endif
