// Lets the player hear the mixer, for as long as it lives. Without a device, sounds play silently in real time.
#pragma once

#include "engine/core/numbers.h"

class Speakers {
public:
    Speakers();
    ~Speakers();
    Speakers(const Speakers&) = delete;
    Speakers& operator=(const Speakers&) = delete;

private:
    u32 _device = 0;
};
