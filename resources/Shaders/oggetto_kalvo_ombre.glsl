shader_type spatial;
// What stands on a map and never moves, where shadows can be afforded.
#define SHADOWS
#include "oggetto_kalvo.glsl"
