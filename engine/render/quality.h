// What the player lets a picture cost, whatever the world's lights and air ask for. It may change at any time.
//
//     quality.shadows = Quality::Shadows::simple;
#pragma once

struct Quality {
    enum class Shadows { none, simple, fine } shadows = Shadows::fine;
    bool glow = true;
    bool corner_shadows = true;
    float sight = 1;  // 2: things keep their finer meshes, and don't vanish, until they are twice as far away
};
inline Quality quality;
