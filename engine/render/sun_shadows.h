// The shadows of the sun. What its light meets first is drawn before the picture, seen from the sun: in up to four
// pictures, of which the first shows the surroundings of the camera, and each other one more of the world.
#pragma once

#include <deque>

#include "engine/render/draw_list.h"
#include "engine/render/frame_block.h"

class DirectionalLight;

class SunShadows {
public:
    static constexpr int UNIT = 13;  // of the card's texture units; materials use the lower ones

    // Whoever throws them is collected at once, so that the frame's data can go to the card.
    SunShadows(const DirectionalLight& sun, const Camera& camera, const Sight& sight, FrameData& data);

    void put_into(FrameBlock& block) const;
    void draw(const FrameBlock& block) const;

private:
    struct Cascade {
        Cascade(const Sight& from_sun, FrameData& data) : sight(from_sun), list(sight, data) {}
        Sight sight;
        DrawList list;
        float point = 0;  // metres that one point of the picture covers
    };
    const DirectionalLight& _sun;
    int _pixels;  // of each picture, each way
    float _distance;
    std::vector<float> _ends;       // of each cascade, in metres from the camera
    std::deque<Cascade> _cascades;  // they refer to themselves, so they never move
};
