// For developers, who ask a view to show how its picture is made: see `Shown` in engine/scene/view3d.h.
#pragma once

#include "engine/scene/environment.h"
#include "engine/scene/view3d.h"

class Material;

// Drawn in place of every material; null: each keeps its own.
const Material* look_of_all(Shown shown);

// What has to be around a world, so that one sees only what was asked for.
environment inspected(Shown shown, const environment& around);
