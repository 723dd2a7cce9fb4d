shader_type spatial;
// The ground of a map, for phones.
#define FLAT
#include "terreno_kalvo.glsl"
