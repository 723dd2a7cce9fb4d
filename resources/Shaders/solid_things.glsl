// For what fades where it meets something solid, rather than being cut off there: smoke, flames, glows.
//
// Read from blended materials: all solid things of the picture have been drawn by then.
uniform sampler2D solid_depth;

// Metres from this point to the solid thing behind it; below 0 it stands before.
float room_behind() {
    float depth = texelFetch(solid_depth, ivec2(gl_FragCoord.xy), 0).r;
    if (way_from_depth.z > 0.0) return (depth - gl_FragCoord.z) * way_from_depth.z;  // without perspective
    return way_from_depth.y / (2.0 * depth + way_from_depth.x) - 1.0 / gl_FragCoord.w;
}
