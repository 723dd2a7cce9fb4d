// Draws every kind of thing once, far too small to be seen, so that no frame has to wait for a shader when its first
// one appears. It takes one frame after the other, while the player still logs in.
#pragma once

#include "engine/core/wait.h"

class ShaderWarmup : public Node {
public:
    ShaderWarmup() : Node("ShaderWarmup") {}

private:
    void entered() override;
    Task warm_up();
};
