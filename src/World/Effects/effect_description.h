// What an effect consists of, as its file says: groups of particles, and meshes that change from frame to frame.
//
//     const EffectDescription fire = EffectDescription::read(AssetIO::read_json("Assets/EffettiKalvo/fire.json"));
//
// Lengths are centimetres, z points up, angles are degrees, times are seconds.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/material.h"
#include "src/World/Effects/effect_curves.h"

// What happens to a texture and a colour that meet. The numbers are those of the files; others multiply as well.
enum class ColorOperation { texture_only = 2, color_only = 3, multiplied = 4, doubled = 5, fourfold = 6, added = 7 };

struct ParticleGroup {
    // ---- How they look ----
    enum class Faces { camera, upright, lying, two_upright, three_upright };
    enum class Frames { still, forward, backward, any, from_either_end };
    std::vector<std::string> textures;  // frames; none: the group isn't there at all
    Alpha alpha;
    ColorOperation color_operation;
    Faces faces;
    bool stretched;  // along their way
    Frames frames;
    float frame_time;
    bool starts_at_any_frame;

    // ---- When they are born ----
    int most;           // that live at the same time
    bool stays_behind;  // rather than moving with the effect
    float delay;
    float cycle;
    bool repeats;
    int cycles;        // of those that repeat; 0: without end
    EffectCurve rate;  // a second; all curves up to `spin` go with the time since the cycle began

    // ---- Where, and how fast ----
    enum class Shape { point, circle, box, ball };
    enum class Way { none, inwards, outwards };
    EffectTrack place;
    Shape shape;
    float radius;
    bool on_rim;
    Vec3 box;
    EffectCurve size;  // added to the radius, or to each side of the box
    Way way;           // at a hundred centimetres a second, besides
    EffectCurve direction[3];
    Vec3 scatter;       // thousands of centimetres a second
    EffectCurve speed;  // multiplies all of that

    // ---- What each has from its birth on ----
    enum class Turn { none, by_curve, forwards, backwards, either_way };
    EffectCurve life;
    EffectCurve half_width, half_height;
    float first_angle, last_angle;
    Turn turn;
    float turn_speed;
    EffectCurve spin;  // around the middle, in degrees a 60th of a second

    // ---- How each changes, from 0 at its birth to 1 at its end ----
    std::optional<EffectCurve> air;  // part of the speed that is lost in a 60th of a second
    std::optional<EffectCurve> gravity;
    EffectCurve turning;
    EffectCurve wider, higher;
    EffectCurve red, green, blue, opacity;

    bool endless() const { return repeats && cycles == 0; }
    float reach() const;  // how far from the effect any of them gets, or a bit less
};

// The look of one geometry of the mesh file.
struct MeshLook {
    Alpha alpha = Alpha::added;
    enum class Strength { alpha, full, color } strength = Strength::alpha;  // how much of the texture is mixed in
    ColorOperation color_operation = ColorOperation::multiplied;
    Vec3 color = Vec3(1);
    EffectCurve opacity = 1;
    float frame_time = 0.02f;  // of its textures
    int first_frame = 0;       // of the mesh, from which on it is shown
    bool repeats = true;       // false: gone after its last texture
    enum class Faces { nowhere, camera, upright, ahead } faces = Faces::nowhere;
};

struct MeshEntry {
    std::string file;
    std::vector<MeshLook> looks;  // of its geometries; further ones look as usual
    float delay;
    float frame_time;
    bool repeats;
    int passes;  // of those that repeat; 0: without end
    EffectTrack place;

    bool endless() const { return repeats && passes == 0; }
};

struct EffectDescription {
    std::vector<ParticleGroup> groups;
    std::vector<MeshEntry> meshes;

    static EffectDescription read(const Json& json);
    bool empty() const { return groups.empty() && meshes.empty(); }
};
