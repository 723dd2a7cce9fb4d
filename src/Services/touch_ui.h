// Whether the player uses his fingers, and not mouse and keys.
#pragma once

#include "engine/platform/platform.h"

inline bool is_touch_ui() { return platform.mobile || platform.has_argument("--touch-ui"); }
