// A village to look at and to measure: houses, trees and meadows between hills, with people in the square.
#pragma once

#include "engine/scene/camera.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"

enum class Daytime { midday, dusk, night, fog };

struct Village {
    Environment& around;
    DirectionalLight& sun;
    Camera& eye;
};

Village build_village(Node& world, Daytime daytime);
