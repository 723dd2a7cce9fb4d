// Tells whether content that leans on the engine's inner parts, such as its shaders, was made for this one.
#pragma once

inline constexpr const char* ENGINE_VERSION = "1.0.0.stable";
