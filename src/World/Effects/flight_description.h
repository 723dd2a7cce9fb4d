// How something flies: an arrow, a bolt, a spell. As its file says.
//
// Lengths are centimetres, z points up, and what flies looks along its -y. Angles are degrees.
#pragma once

#include <string>
#include <vector>

#include "engine/files/json.h"

struct FlightDescription {
    struct Trail {
        bool drawn = false;
        float seconds = 1;  // until a point of it is gone
        Vec4 color = Vec4(1);
        float half_width = 10;
        bool keeps_width = false;  // rather than ending in a point
    };
    struct Attachment {
        std::string effect;
        enum class Way { ahead, beside, swinging, out_and_back } way = Way::ahead;
        float roll = 0;       // to which side it leaves the way
        float distance = 0;   // beside it
        float amplitude = 0;  // of those that swing
        float period = 1;     // seconds
        Trail trail = {};
    };

    float speed = 0;  // a second
    Vec3 acceleration = {};
    float gravity = 0;
    float roll = 0;
    float cone = 0;     // between the way to the target and the one that it takes
    bool fans = false;  // in any direction
    float range = 10000;
    int pierces = 0;  // whom it flies through
    bool aims_higher = false;
    bool follows = false;     // its target, wherever that goes
    float follows_after = 0;  // seconds
    float most_turn = 180;    // half of what it may turn in one step
    float arrival_radius = 10;
    std::string arrival_effect;
    std::vector<Attachment> attachments;
    Vec3 spin = {};  // of the attachments, a second

    static FlightDescription read(const Json& json);
};
